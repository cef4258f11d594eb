#include "platform/user/characters.h"

#include <memory>
#include <unicode/brkiter.h>

namespace platform {

std::size_t FindCharacterBreak(wchar_t const* text, std::size_t length, CharacterBreak which)
{
    UErrorCode status = U_ZERO_ERROR;
    thread_local std::unique_ptr<icu::BreakIterator> const breaks(
        icu::BreakIterator::createCharacterInstance(icu::Locale::getRoot(), status));
    if (!breaks)
        return which == CharacterBreak::First ? 1 : length - 1;
    constexpr UChar32 kLast = 0x10FFFF, kNone = 0xFFFD;
    auto const get = [&](std::size_t i) {
        auto const character = static_cast<UChar32>(text[i]);
        return character >= 0 && character <= kLast ? character : kNone;
    };
    icu::UnicodeString units;
    for (std::size_t i = 0; i < length; ++i)
        units.append(get(i)); // which joins the two halves of a character
    breaks->setText(units);
    int const place =
        which == CharacterBreak::First ? breaks->following(0) : breaks->preceding(units.length());
    std::size_t index = 0;
    for (int passed = 0; passed < place; ++index)
        passed += U16_LENGTH(get(index));
    return index;
}

} // namespace platform
