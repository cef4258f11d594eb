#include "platform/user/characters.h"

#include <memory>
#include <unicode/brkiter.h>

namespace platform {

std::size_t FindCharacterBreak(wchar_t const* text, std::size_t length, CharacterBreak which)
{
    UErrorCode status = U_ZERO_ERROR;
    std::unique_ptr<icu::BreakIterator> const breaks(
        icu::BreakIterator::createCharacterInstance(icu::Locale::getRoot(), status));
    if (U_FAILURE(status))
        return which == CharacterBreak::First ? 1 : length - 1;
    static_assert(sizeof(wchar_t) == sizeof(UChar32));
    auto const units = icu::UnicodeString::fromUTF32(
        reinterpret_cast<UChar32 const*>(text), static_cast<int32_t>(length));
    breaks->setText(units);
    int const place =
        which == CharacterBreak::First ? breaks->following(0) : breaks->preceding(units.length());
    return static_cast<std::size_t>(units.countChar32(0, place));
}

} // namespace platform
