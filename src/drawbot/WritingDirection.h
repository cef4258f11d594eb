#pragma once

#include <string_view>
#include <utility>

namespace zylui::drawbot {

// Hebrew, Arabic and their neighbours, and the mark that makes signs belong to them
constexpr bool IsWrittenFromTheRight(wchar_t letter)
{
    return (letter >= 0x590 && letter < 0x900) || (letter >= 0xFB1D && letter < 0xFE00)
        || (letter >= 0xFE70 && letter < 0xFF00) || letter == 0x200F;
}

constexpr bool IsDigit(wchar_t letter)
{
    return letter >= L'0' && letter <= L'9';
}

// Blanks, digits and signs go with the letters around them.
constexpr bool HasDirection(wchar_t letter)
{
    constexpr std::wstring_view kSigns = L" !\"#$%&'()*+,-./:;<=>?@[\\]^_`{|}~";
    return !IsDigit(letter) && kSigns.find(letter) == kSigns.npos;
}

// Where the part of a text that is written from the right around one of its letters begins and ends
constexpr std::pair<std::size_t, std::size_t> FindPartFromTheRight(
    std::wstring_view text, std::size_t letter)
{
    auto const belongs = [&](std::size_t i) {
        return i < text.size() && (IsWrittenFromTheRight(text[i]) || !HasDirection(text[i]));
    };
    std::size_t start = letter;
    for (std::size_t i = letter; belongs(i); --i) // ends below 0 as well
        start = IsWrittenFromTheRight(text[i]) ? i : start;
    std::size_t end = letter;
    for (std::size_t i = letter; belongs(i); ++i)
        end = IsWrittenFromTheRight(text[i]) || IsDigit(text[i]) ? i + 1 : end;
    return {start, end};
}

} // namespace zylui::drawbot
