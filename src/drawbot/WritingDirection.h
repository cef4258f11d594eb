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

// Whether a line begins at its right, where its first letter does
constexpr bool BeginsAtRight(std::wstring_view line)
{
    for (wchar_t const letter : line) {
        if (HasDirection(letter))
            return IsWrittenFromTheRight(letter);
    }
    return false;
}

// Where the part of a line that is written like one of its letters, and around it, begins and ends
constexpr std::pair<std::size_t, std::size_t> FindPartLike(
    std::wstring_view line, std::size_t letter)
{
    bool const fromRight = IsWrittenFromTheRight(line[letter]);
    auto const isLike = [&](std::size_t i) {
        return HasDirection(line[i]) && IsWrittenFromTheRight(line[i]) == fromRight;
    };
    auto const belongs = [&](std::size_t i) {
        return i < line.size() && (isLike(i) || !HasDirection(line[i]));
    };
    std::size_t start = letter;
    for (std::size_t i = letter; belongs(i); --i) // ends below 0 as well
        start = isLike(i) ? i : start;
    std::size_t end = letter + 1;
    for (std::size_t i = end; belongs(i); ++i)
        end = isLike(i) || IsDigit(line[i]) ? i + 1 : end;
    return {start, end};
}

} // namespace zylui::drawbot
