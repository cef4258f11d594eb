/*
 * Converts between UTF-8, wide and 16-bit strings with one loop, Recode, which reads a whole
 * character from the source and appends it in the target's encoding. Malformed input becomes
 * U+FFFD and the conversion goes on. AsciiToUTF16 bypasses the loop and widens each byte by
 * itself.
 */
#include "zylcore/text/Convert.h"

#include <unicode/uchar.h>
#include <unicode/utf.h>

namespace zylcore::utility {
namespace {

constexpr char32_t kNoCharacter = 0xFFFD;

char32_t ReadCharacter(UTF8String const& text, std::size_t& index)
{
    auto const* const bytes = reinterpret_cast<unsigned char const*>(text.data());
    UChar32 character;
    U8_NEXT_OR_FFFD(bytes, index, text.size(), character);
    return static_cast<char32_t>(character);
}

// Joins the two halves of a pair, in wide text with 32-bit units too.
template <class Unit>
char32_t ReadCharacter(std::basic_string<Unit> const& text, std::size_t& index)
{
    auto const unit = static_cast<char32_t>(text[index++]);
    // The upper limit matters only for 32-bit units, as 16-bit ones can't exceed it.
    if (!U_IS_SURROGATE(unit))
        return unit <= UCHAR_MAX_VALUE ? unit : kNoCharacter;
    if (U_IS_LEAD(unit) && index < text.size()) {
        // The next unit is consumed only if it completes the pair. D83D DE00 gives U+1F600, but
        // D83D 0041 gives U+FFFD and then "A".
        auto const next = static_cast<char32_t>(text[index]);
        if (U_IS_TRAIL(next)) {
            ++index;
            return static_cast<char32_t>(U16_GET_SUPPLEMENTARY(unit, next));
        }
    }
    return kNoCharacter;
}

template <class Unit> void AppendCharacter(std::basic_string<Unit>& text, char32_t character)
{
    if (sizeof(Unit) == 4 || character < 0x80) {
        text += static_cast<Unit>(character);
    } else {
        // Four units hold the longest UTF-8 form. The unsafe macros check nothing and rely on
        // ReadCharacter to deliver valid characters.
        Unit units[4];
        std::size_t count = 0;
        if constexpr (sizeof(Unit) == 2)
            U16_APPEND_UNSAFE(units, count, character);
        else
            U8_APPEND_UNSAFE(units, count, character);
        text.append(units, count);
    }
}

template <class To, class From> To Recode(From const& text)
{
    To result;
    result.reserve(text.size());
    // ReadCharacter moves the index on by at least one unit, so the loop ends.
    for (std::size_t index = 0; index < text.size();)
        AppendCharacter(result, ReadCharacter(text, index));
    return result;
}

} // namespace

UTF16String UTF8to16(UTF8String const& text)
{
    return Recode<UTF16String>(text);
}

UTF8String UTF16to8(UTF16String const& text)
{
    return Recode<UTF8String>(text);
}

UTF16String AsciiToUTF16(char const* text, std::size_t length)
{
    // Unsigned, so that a byte such as 0xE9 widens to U+00E9 and not to a sign-extended value.
    auto const* const bytes = reinterpret_cast<unsigned char const*>(text);
    return {bytes, bytes + length};
}

std::u16string ToUTF16Units(UTF16String const& text)
{
    return Recode<std::u16string>(text);
}

UTF16String FromUTF16Units(std::u16string const& units)
{
    return Recode<UTF16String>(units);
}

} // namespace zylcore::utility
