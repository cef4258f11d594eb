#include "platform/user/characters.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <memory>
#include <unicode/brkiter.h>
#include <unicode/ubidi.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>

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

    unsigned char FindLevels(std::wstring_view line, unsigned char* levels) const override
    {
        UErrorCode status = U_ZERO_ERROR;
        std::unique_ptr<UBiDi, decltype(&ubidi_close)> const order(ubidi_open(), ubidi_close);
        auto units = ToUnits(line);
        // In a field of one line, what ends others is a blank.
        for (std::int32_t i = 0; i < units.length(); ++i) {
            if (u_charDirection(units[i]) == U_BLOCK_SEPARATOR)
                units.setCharAt(i, u' ');
        }
        ubidi_setPara(
            order.get(), units.getBuffer(), units.length(), UBIDI_DEFAULT_LTR, nullptr, &status);
        auto const* const found = ubidi_getLevels(order.get(), &status);
        if (U_FAILURE(status))
            return Characters::FindLevels(line, levels);
        std::int32_t unit = 0;
        for (wchar_t const character : line) {
            *levels++ = found[unit];
            unit += U16_LENGTH(Get(character));
        }
        return ubidi_getParaLevel(order.get());
    }

    void Order(unsigned char const* levels, std::size_t count, int* fromLeft) const override
    {
        ubidi_reorderVisual(levels, static_cast<std::int32_t>(count), fromLeft);
    }

    bool RunAlike(wchar_t letter, wchar_t other) const override
    {
        auto const direction = u_charDirection(Get(letter));
        return direction == u_charDirection(Get(other))
            && (direction == U_LEFT_TO_RIGHT || direction == U_RIGHT_TO_LEFT
                || direction == U_RIGHT_TO_LEFT_ARABIC);
    }
};

} // namespace

extern "C" Characters const* GetAllCharacters()
{
    static AllCharacters const all;
    return &all;
}

} // namespace platform
