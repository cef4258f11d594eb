#include "zylui/drawbot/TruncateString.h"

#include "WritingDirection.h"

#include "zylcore/text/Text.h"
#include "zylui/drawbot/FontInterface.h"

#include <algorithm>
#include <cwchar>

namespace zylui::drawbot {

using zylcore::utility::FindCharacterStart;
using zylcore::utility::TruncateStringToNumChars;

namespace {

constexpr wchar_t kEllipsis[] = L"...";

constexpr ULong32 kFirstGuess = 64; // more characters than most labels have

// The largest count below the limit whose form fits, 0 when none does. What does not fit is looked
// for from the start, so that a long text costs no more than the part of it that is seen.
template <class Fits> ULong32 GetLargestFittingCount(ULong32 limit, Fits fits)
{
    ULong32 low = 0;
    for (ULong32 guess = kFirstGuess; guess < limit; guess *= 2) {
        if (!fits(guess)) {
            limit = guess;
            break;
        }
        low = guess + 1;
    }
    for (ULong32 left = limit - low; left > 0;) {
        ULong32 const half = left / 2;
        if (fits(low + half)) {
            low += half + 1;
            left -= half + 1;
        } else {
            left = half;
        }
    }
    return low > 0 ? low - 1 : 0;
}

UTF16String TruncatePath(FontInterface const& font, UTF16String const& text, float width)
{
    UTF16String result;
    ULong32 const count =
        GetLargestFittingCount(static_cast<ULong32>(text.size()) + 1, [&](ULong32 candidate) {
            GeneratePathEllipsisString(text, candidate, result);
            return font.MeasureStringWidth(result.c_str(), -1) < width;
        });
    GeneratePathEllipsisString(text, count, result);
    return result;
}

UTF16String TruncateEnd(FontInterface const& font, UTF16String const& text, float width)
{
    ULong32 const count =
        GetLargestFittingCount(static_cast<ULong32>(text.size()), [&](ULong32 candidate) {
            auto const end = static_cast<Long32>(FindCharacterStart(text, candidate));
            return font.MeasureStringWidth(text.c_str(), end) < width;
        });
    return text.substr(0, FindCharacterStart(text, count));
}

// The dots stand where people would read on. By itself, punctuation stands where the line ends.
UTF16String WithEllipsis(UTF16String const& text)
{
    constexpr wchar_t kLeftToRightMark = 0x200E, kRightToLeftMark = 0x200F;

    auto const letter = std::find_if(text.rbegin(), text.rend(), HasDirection);
    bool const readsLeft = letter != text.rend() && IsWrittenFromTheRight(*letter);
    UTF16String shortened = text + kEllipsis;
    if (readsLeft != BeginsAtRight(text))
        shortened += readsLeft ? kRightToLeftMark : kLeftToRightMark;
    return shortened;
}

// The dots take the place of the last character that would fit together with two of them.
UTF16String TruncateEndWithEllipsis(FontInterface const& font, UTF16String const& text, float width)
{
    UTF16String beginning;
    ULong32 const count =
        GetLargestFittingCount(static_cast<ULong32>(text.size()), [&](ULong32 candidate) {
            beginning.assign(text, 0, FindCharacterStart(text, candidate)).append(L"..");
            return font.MeasureStringWidth(beginning.c_str(), -1) < width;
        });
    std::size_t const end = FindCharacterStart(text, count);
    return end > 0 ? WithEllipsis(text.substr(0, FindCharacterStart(text, end - 1))) : L"";
}

} // namespace

bool FitsIntoWidth_(FontInterface const& font, wchar_t const* text, float width)
{
    // The last letter of a beginning may be wider than inside the whole text.
    float const tooWide = width + font.GetSize();
    auto const size = static_cast<ULong32>(std::wcslen(text));
    for (ULong32 guess = kFirstGuess; guess < size; guess *= 2) {
        if (font.MeasureStringWidth(text, static_cast<Long32>(guess)) > tooWide)
            return false;
    }
    constexpr float kLost = 0.01f; // by who adds that width to others and takes it back
    return font.MeasureStringWidth(text, -1) <= width + kLost;
}

UTF16String TruncateString(
    FontInterface const& font, wchar_t const* text, TextTruncation truncation, float width)
{
    if (!text)
        return {};
    if (FitsIntoWidth_(font, text, width))
        return text;
    if (truncation == kTruncatePathEllipsis)
        return TruncatePath(font, text, width);
    if (truncation == kTruncateEndEllipsis)
        return TruncateEndWithEllipsis(font, text, width);
    return TruncateEnd(font, text, width);
}

void GeneratePathEllipsisString(UTF16String const& source, ULong32 count, UTF16String& result)
{
    constexpr ULong32 kKeptBeginning = 7;

    result.clear();
    if (count == 0)
        return;
    if (count == source.size()) {
        result = source;
        return;
    }
    if (count > kKeptBeginning)
        result = TruncateStringToNumChars(source, kKeptBeginning, false);
    result += kEllipsis;
    if (count > result.size())
        result += TruncateStringToNumChars(source, count - result.size(), true);
}

} // namespace zylui::drawbot
