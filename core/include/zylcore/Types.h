#pragma once

#include <string>
#include <type_traits>

namespace zylcore {

// Integers that have 32 bits on every platform. On Windows they are long itself, so that pointers to
// them and templates over them fit the system's own types there.
using Long32 = std::conditional_t<sizeof(long) == 4, long, int>;
using ULong32 = std::conditional_t<sizeof(long) == 4, unsigned long, unsigned int>;

// One unit for each character on Linux, 16-bit units on Windows.
using UTF16String = std::wstring;
using UTF8String = std::string;

} // namespace zylcore
