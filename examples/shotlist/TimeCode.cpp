#include "TimeCode.h"

#include <cwchar>
#include <regex>

namespace shotlist {

std::wstring ToTimeCode(double seconds)
{
    long const frames = std::lround(seconds * kFramesPerSecond);
    long const wholeSeconds = frames / kFramesPerSecond;
    wchar_t text[40];
    std::swprintf(text, std::size(text), L"%ld:%02ld:%02ld", wholeSeconds / 60, wholeSeconds % 60,
        frames % kFramesPerSecond);
    return text;
}

TimeCodeEdit::TimeCodeEdit()
{
    constexpr int kLongest = 60 * 60 * kFramesPerSecond;
    SetMinMaxValue(0, kLongest, 0);
    UpdateStringFromValue(/*sendTextChange=*/false, /*force=*/true);
}

bool TimeCodeEdit::TakeTypedText(std::wstring const& text, bool atEnd)
{
    static std::wregex const timeCode(L"\\s*(?:(?:(\\d{1,4}):)?(\\d{1,4}):)?(\\d{1,6})\\s*");
    std::wsmatch parts;
    if (!std::regex_match(text, parts, timeCode))
        return UI_NumberEdit::TakeTypedText(text, atEnd);
    auto const get = [&parts](std::size_t part) {
        return parts[part].matched ? std::stol(parts[part]) : 0;
    };
    long const frames = (get(1) * 60 + get(2)) * kFramesPerSecond + get(3);
    return UI_NumberEdit::TakeTypedText(std::to_wstring(frames), atEnd);
}

} // namespace shotlist
