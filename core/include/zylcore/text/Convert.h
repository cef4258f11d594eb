#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

#include <cstddef>
#include <cstring>

namespace zylcore::utility {

// Conversions never fail: each sequence that is no character becomes U+FFFD.
ZYLCORE_API UTF16String UTF8to16(UTF8String const& text);
ZYLCORE_API UTF8String UTF16to8(UTF16String const& text);

// Each byte becomes the character of the same code.
ZYLCORE_API UTF16String AsciiToUTF16(char const* text, std::size_t length);
inline UTF16String AsciiToUTF16(char const* text)
{
    return AsciiToUTF16(text, std::strlen(text));
}

// Text as 16-bit units, for the clipboard and other programs.
ZYLCORE_API std::u16string ToUTF16Units(UTF16String const& text);
ZYLCORE_API UTF16String FromUTF16Units(std::u16string const& units);

} // namespace zylcore::utility
