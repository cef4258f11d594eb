/*
 * Changes case, accents and line endings of wide strings, shortens them, fills in placeholders,
 * and reads ampersand markers, hex digits and numbers. Case is changed unit by unit through
 * Unicode.h, so lengths stay the same. LocateSingleAmpersandInString and StripDisplayString share
 * IsHiddenAmpersand, which makes a displayed position found by one fit the text produced by the
 * other.
 */
#include "zylcore/text/Text.h"

#include "Characters.h"
#include "Unicode.h"
#include "zylui/platform/platform.h"

#include <algorithm>
#include <limits>

namespace zylcore::utility {
namespace {

// Whether the unit begins a mnemonic's marker or a pair of ampersands, and so is not shown itself.
bool IsHiddenAmpersand(UTF16String const& text, std::size_t index)
{
    // An ampersand at the end or before a blank is ordinary text, as in "Q & A".
    return text[index] == L'&' && index + 1 < text.size() && !IsBlank(text[index + 1]);
}

} // namespace

void ToLowerCase(UTF16String& text)
{
    std::transform(text.begin(), text.end(), text.begin(), ToLower);
}

void ToUpperCase(UTF16String& text)
{
    std::transform(text.begin(), text.end(), text.begin(), ToUpper);
}

void ToTitleCase(UTF16String& text)
{
    // Only the first unit after white space changes, and the rest keep their case: "hELLO wORLD"
    // becomes "HELLO WORLD".
    bool inWord = false;
    for (auto& unit : text) {
        if (!inWord)
            unit = ToTitle(unit);
        inWord = !IsWhiteSpace(unit);
    }
}

UTF16String LowerCase(UTF16String text)
{
    ToLowerCase(text);
    return text;
}

UTF16String FoldCase(UTF16String text)
{
    std::transform(text.begin(), text.end(), text.begin(), Fold);
    return text;
}

bool EqualIgnoringCase(UTF16String const& a, UTF16String const& b)
{
    // Strings of different lengths are never equal here, since units are compared one to one.
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
        [](wchar_t left, wchar_t right) { return left == right || Fold(left) == Fold(right); });
}

UTF16String JoinAccents(UTF16String text)
{
    // Counts the units kept so far, which are written over the start of the same string. Since an
    // accent joins the last kept unit, a letter followed by two accents can shrink to one unit.
    std::size_t size = 0;
    for (auto const unit : text) {
        if (wchar_t const both = size > 0 ? Join(text[size - 1], unit) : L'\0')
            text[size - 1] = both;
        else
            text[size++] = unit;
    }
    text.resize(size);
    return text;
}

UTF16String GetLineEnding(int type)
{
    return type == 0 ? L"\r\n" : L"\r";
}

void ConvertLineEndings(int type, UTF16String& text)
{
    UTF16String const ending = GetLineEnding(type);
    UTF16String result;
    result.reserve(text.size());
    for (std::size_t i = 0; i < text.size(); ++i) {
        // Steps onto the line feed of a pair, so that the pair yields one ending and not two.
        // "a\r\nb\rc" has two line endings.
        if (text[i] == L'\r' && i + 1 < text.size() && text[i + 1] == L'\n')
            ++i;
        if (text[i] == L'\r' || text[i] == L'\n')
            result += ending;
        else
            result += text[i];
    }
    text = std::move(result);
}

std::size_t FindCharacterStart(UTF16String const& text, std::size_t index)
{
    auto const* const start = text.c_str();
    // Stepping back from just behind the index gives the index itself if a character starts there,
    // or else the start of the character it falls into.
    return static_cast<std::size_t>(CharPrevW(start, start + index + 1) - start);
}

UTF16String TruncateStringToNumChars(UTF16String const& text, std::size_t count, bool fromEnd)
{
    if (count >= text.size())
        return text;
    auto cut = FindCharacterStart(text, fromEnd ? text.size() - count : count);
    // Moving the cut back is right for the front part, but makes the end part too long. With 4
    // units and a count of 2, a cut moved from 2 to 1 would keep 3, so it goes on to the next
    // character.
    if (fromEnd && text.size() - cut > count)
        cut = static_cast<std::size_t>(CharNextW(text.c_str() + cut) - text.c_str());
    return fromEnd ? text.substr(cut) : text.substr(0, cut);
}

UTF16String ReplaceInString(
    UTF16String const& pattern, std::initializer_list<UTF16String> values, wchar_t mark)
{
    UTF16String result;
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        if (pattern[i] != mark || i + 1 == pattern.size() || !IsDigit(pattern[i + 1])) {
            result += pattern[i];
            continue;
        }
        // Just one digit is read, so with the mark '%', "%12" is value 1 followed by "2". A
        // placeholder without a value vanishes, and inserted values are not searched for marks.
        auto const index = static_cast<std::size_t>(pattern[++i] - L'0');
        if (index < values.size())
            result += values.begin()[index];
    }
    return result;
}

std::size_t LocateSingleAmpersandInString(UTF16String const& text, bool inDisplayedText)
{
    // Counts units as shown, where a pair of ampersands is one. In "A&&B&C" the marker is at 4 in
    // the text and at 3 in what is displayed.
    std::size_t displayed = 0;
    for (std::size_t i = 0; i < text.size(); ++i, ++displayed) {
        if (!IsHiddenAmpersand(text, i))
            continue;
        if (text[i + 1] != L'&')
            return inDisplayedText ? displayed : i;
        ++i;
    }
    return UTF16String::npos;
}

void StripDisplayString(UTF16String& text)
{
    UTF16String result;
    result.reserve(text.size());
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (IsHiddenAmpersand(text, i))
            ++i;
        // After a hidden ampersand the next unit is copied untested, so "&&" leaves one "&".
        result += text[i];
    }
    text = std::move(result);
}

void ValidateForHex(UTF16String& text)
{
    auto const isOther = [](wchar_t unit) {
        return !IsDigit(unit) && !(unit >= L'a' && unit <= L'f') && !(unit >= L'A' && unit <= L'F');
    };
    // The digits left close up and keep their case: "#1a-2G" becomes "1a2".
    text.erase(std::remove_if(text.begin(), text.end(), isOther), text.end());
}

ULong32 ReadUnsigned(UTF16String const& text)
{
    unsigned long long number = 0;
    // Reading stops at the first unit that isn't a digit: " 42px" gives 42, while "-5" and empty
    // text give 0.
    auto unit = std::find_if_not(text.begin(), text.end(), IsBlank);
    for (; unit != text.end() && IsDigit(*unit); ++unit) {
        number = number * 10 + static_cast<unsigned>(*unit - L'0');
        // Checked after each digit, so the wider number can't overflow itself, however long the
        // text.
        if (number > std::numeric_limits<ULong32>::max())
            return 0;
    }
    return static_cast<ULong32>(number);
}

} // namespace zylcore::utility
