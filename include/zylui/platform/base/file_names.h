#pragma once

#include <string>
#include <string_view>

namespace platform {

// File names are bytes, and some are no UTF-8. As text these keep each odd byte as half of a
// surrogate pair, which no real text contains alone, so that every name finds its file again.
std::string ToFileName(std::wstring_view text);
std::wstring FromFileName(std::string_view name);

} // namespace platform
