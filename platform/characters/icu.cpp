#include "platform/user/characters.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <unicode/brkiter.h>
#include <unicode/ubidi.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>
#include <vector>

namespace platform {
namespace {

constexpr std::uint32_t kLast = 0x10FFFF, kNone = 0xFFFD;

UChar32 Get(wchar_t character)
{
    auto const code = static_cast<std::uint32_t>(character); // on some machines it has a sign
    return static_cast<UChar32>(code <= kLast ? code : kNone);
}

// ICU counts units of 16 bits, of which a character may have two.
icu::UnicodeString ToUnits(std::wstring_view text)
{
    icu::UnicodeString units;
    auto* const buffer = units.getBuffer(static_cast<std::int32_t>(2 * text.size()));
    std::int32_t length = 0;
    for (wchar_t const character : text)
        U16_APPEND_UNSAFE(buffer, length, Get(character)); // halves of a pair meet again
    units.releaseBuffer(length);
    return units;
}

std::int32_t ToUnit(std::wstring_view text, std::size_t place)
{
    auto const isLong = [](wchar_t c) { return U16_LENGTH(Get(c)) > 1; };
    auto const* const start = text.data();
    return static_cast<std::int32_t>(place + std::count_if(start, start + place, isLong));
}

std::size_t ToPlace(std::wstring_view text, std::int32_t unit)
{
    std::size_t place = 0;
    for (std::int32_t passed = 0; passed < unit; ++place)
        passed += U16_LENGTH(Get(text[place]));
    return place;
}

// Each mark of these stands for itself when it is typed, and is taken back so.
bool HasSigns(UChar32 base)
{
    constexpr std::array kOthers = {USCRIPT_COMMON, USCRIPT_INHERITED, USCRIPT_LATIN, USCRIPT_GREEK,
        USCRIPT_CYRILLIC, USCRIPT_HIRAGANA, USCRIPT_KATAKANA, USCRIPT_HANGUL};
    UErrorCode status = U_ZERO_ERROR;
    return std::find(kOthers.begin(), kOthers.end(), uscript_getScript(base, &status))
        == kOthers.end();
}

// Odd ones run to the left, and the higher ones lie within the others.
std::vector<UBiDiLevel> FindLevels(std::wstring_view text, UBiDiLevel paragraph)
{
    UErrorCode status = U_ZERO_ERROR;
    std::unique_ptr<UBiDi, decltype(&ubidi_close)> const order(ubidi_open(), ubidi_close);
    auto const units = ToUnits(text);
    ubidi_setPara(order.get(), units.getBuffer(), units.length(), paragraph, nullptr, &status);
    auto const* const levels = ubidi_getLevels(order.get(), &status);
    if (U_FAILURE(status))
        return {};
    return {levels, levels + units.length()};
}

// Whether the first letter of a part runs otherwise than its paragraph. What stands before it, such
// as a number, may run as the letters on both sides.
template <class Iterator> bool BeginsAgainst(bool runsRight, Iterator start, Iterator end)
{
    for (; start != end; ++start) {
        switch (u_charDirection(Get(*start))) {
        case U_LEFT_TO_RIGHT:
            return !runsRight;
        case U_RIGHT_TO_LEFT:
        case U_RIGHT_TO_LEFT_ARABIC:
            return runsRight;
        case U_EUROPEAN_NUMBER:
        case U_ARABIC_NUMBER:
        case U_WHITE_SPACE_NEUTRAL:
            break;
        default:
            return false; // or something else
        }
    }
    return false;
}

int GetJoining(wchar_t letter)
{
    return u_getIntPropertyValue(Get(letter), UCHAR_JOINING_TYPE);
}

// As letters of an Arabic word are, whatever marks they carry
bool AreJoined(std::wstring_view before, std::wstring_view behind)
{
    auto const isMark = [](wchar_t c) { return GetJoining(c) == U_JT_TRANSPARENT; };
    auto const last = std::find_if_not(before.rbegin(), before.rend(), isMark);
    auto const next = std::find_if_not(behind.begin(), behind.end(), isMark);
    if (last == before.rend() || next == behind.end())
        return false;
    auto const joins = [](wchar_t c, UJoiningType oneSide) {
        auto const type = GetJoining(c);
        return type == oneSide || type == U_JT_DUAL_JOINING || type == U_JT_JOIN_CAUSING;
    };
    return joins(*last, U_JT_LEFT_JOINING) && joins(*next, U_JT_RIGHT_JOINING);
}

using MakeBreaks = icu::BreakIterator*(icu::Locale const&, UErrorCode&);

// Null if the library's data are missing
template <MakeBreaks* kMake> icu::BreakIterator* FindBreaks(icu::UnicodeString const& units)
{
    UErrorCode status = U_ZERO_ERROR;
    thread_local std::unique_ptr<icu::BreakIterator> const breaks(
        kMake(icu::Locale::getRoot(), status));
    if (breaks)
        breaks->setText(units);
    return breaks.get();
}

constexpr auto FindLetters = FindBreaks<icu::BreakIterator::createCharacterInstance>;
constexpr auto FindWords = FindBreaks<icu::BreakIterator::createWordInstance>;

// An emoji is one by itself.
bool IsBehindWord(icu::BreakIterator const& breaks, icu::UnicodeString const& units)
{
    constexpr UChar32 kAsEmoji = 0xFE0F;
    auto const last = units.char32At(breaks.current() - 1);
    return breaks.getRuleStatus() >= UBRK_WORD_NONE_LIMIT || last == kAsEmoji
        || u_hasBinaryProperty(last, UCHAR_EMOJI_PRESENTATION);
}

class AllCharacters : public Characters {
public:
    std::size_t FindBreak(std::wstring_view text, CharacterBreak which) const override
    {
        auto const units = ToUnits(text);
        auto* const breaks = FindLetters(units);
        if (!breaks)
            return Characters::FindBreak(text, which);
        if (which == CharacterBreak::First)
            return ToPlace(text, breaks->following(0));
        auto const place = ToPlace(text, breaks->preceding(units.length()));
        bool const takesSign = which == CharacterBreak::LastSign && HasSigns(Get(text[place]));
        return takesSign ? text.size() - 1 : place;
    }

    Word FindWord(std::wstring_view text, std::size_t place) const override
    {
        auto const units = ToUnits(text);
        auto* const breaks = FindWords(units);
        if (!breaks || place >= text.size())
            return Characters::FindWord(text, place);
        auto const end = breaks->following(ToUnit(text, place));
        bool const isWord = IsBehindWord(*breaks, units);
        return {{ToPlace(text, breaks->previous()), ToPlace(text, end)}, isWord};
    }

    std::size_t FindNextWord(std::wstring_view text, std::size_t place) const override
    {
        auto const units = ToUnits(text);
        auto* const breaks = FindWords(units);
        if (!breaks || place >= text.size())
            return Characters::FindNextWord(text, place);
        auto start = breaks->following(ToUnit(text, place));
        while (breaks->next() != icu::BreakIterator::DONE && !IsBehindWord(*breaks, units))
            start = breaks->current();
        return ToPlace(text, start);
    }

    std::size_t FindPreviousWord(std::wstring_view text, std::size_t place) const override
    {
        auto const units = ToUnits(text);
        auto* const breaks = FindWords(units);
        if (!breaks)
            return Characters::FindPreviousWord(text, place);
        breaks->isBoundary(ToUnit(text, place)); // goes there, or on to the next one
        while (breaks->current() > 0 && !IsBehindWord(*breaks, units))
            breaks->previous();
        return breaks->current() > 0 ? ToPlace(text, breaks->previous()) : 0;
    }

    bool RunsRight(std::wstring_view paragraph) const override
    {
        auto const units = ToUnits(paragraph);
        return ubidi_getBaseDirection(units.getBuffer(), units.length()) != UBIDI_RTL;
    }

    bool MayPart(std::wstring_view before, std::wstring_view behind, bool runsRight) const override
    {
        // Most places lie between two words, and most of those need no closer look.
        if (BeginsAgainst(runsRight, before.rbegin(), before.rend())
            && BeginsAgainst(runsRight, behind.begin(), behind.end()))
            return false;
        if (AreJoined(before, behind))
            return false;

        UBiDiLevel const own = runsRight ? 0 : 1;
        auto parts = FindLevels(before, own);
        auto const place = parts.size();
        auto const second = FindLevels(behind, own);
        parts.insert(parts.end(), second.begin(), second.end());
        if (parts != FindLevels(std::wstring(before).append(behind), own))
            return false;
        return second.empty() || !place || parts[place - 1] == own || parts[place] == own;
    }
};

} // namespace

extern "C" Characters const* GetAllCharacters()
{
    static AllCharacters const all;
    return &all;
}

} // namespace platform
