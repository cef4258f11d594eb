#pragma once

#include <string>
#include <string_view>

namespace platform {

// Between the callers' wide text and the UTF-8 of the libraries below. What is no character becomes
// U+FFFD.
std::string ToUtf8(std::wstring_view text);
std::wstring FromUtf8(std::string_view text);

// To and from the 16-bit units that memory blocks hold.
std::u16string ToUtf16(std::wstring_view text);
std::wstring FromUtf16(std::u16string_view text);

} // namespace platform
