#include "platform/user/characters.h"

#include <memory>
#include <unicode/brkiter.h>

namespace platform {
namespace {

using Breaks = std::unique_ptr<icu::BreakIterator>;

UChar32 GetCharacter(wchar_t unit)
{
    constexpr UChar32 kLast = 0x10FFFF, kNone = 0xFFFD;
    auto const character = static_cast<UChar32>(unit);
    return character >= 0 && character <= kLast ? character : kNone;
}

// A text as ICU has it, with one or two units for a character
class Units {
public:
    Units(wchar_t const* text, std::size_t length)
        : mText(text)
    {
        for (std::size_t i = 0; i < length; ++i)
            units.append(GetCharacter(text[i])); // which joins the two halves of a character
    }

    int FromPlace(std::size_t place) const
    {
        int passed = 0;
        for (std::size_t i = 0; i < place; ++i)
            passed += U16_LENGTH(GetCharacter(mText[i]));
        return passed;
    }
    std::size_t ToPlace(int unit) const
    {
        std::size_t place = 0;
        for (int passed = 0; passed < unit; ++place)
            passed += U16_LENGTH(GetCharacter(mText[place]));
        return place;
    }

    icu::UnicodeString units;

private:
    wchar_t const* mText;
};

} // namespace

std::size_t FindCharacterBreak(wchar_t const* text, std::size_t length, CharacterBreak which)
{
    UErrorCode status = U_ZERO_ERROR;
    thread_local Breaks const breaks(
        icu::BreakIterator::createCharacterInstance(icu::Locale::getRoot(), status));
    if (!breaks)
        return which == CharacterBreak::First ? 1 : length - 1;
    Units const converted(text, length);
    breaks->setText(converted.units);
    return converted.ToPlace(which == CharacterBreak::First
            ? breaks->following(0)
            : breaks->preceding(converted.units.length()));
}

WordEnds FindWord(wchar_t const* text, std::size_t length, std::size_t place)
{
    UErrorCode status = U_ZERO_ERROR;
    thread_local Breaks const breaks(
        icu::BreakIterator::createWordInstance(icu::Locale::getRoot(), status));
    if (!breaks)
        return {0, length};
    Units const converted(text, length);
    breaks->setText(converted.units);
    int const end = breaks->following(converted.FromPlace(place));
    return {converted.ToPlace(breaks->previous()), converted.ToPlace(end)};
}

} // namespace platform
