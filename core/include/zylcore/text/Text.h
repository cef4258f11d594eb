#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

#include <initializer_list>

namespace zylcore::utility {

// The line separator of multi-line texts: "\r\n" for type 0, "\r" for type 1.
ZYLCORE_API UTF16String GetLineEnding(int type);

// Puts the values in place of "@0" to "@9", or of another mark with a digit; nothing where there is
// no value. Marks inside the values stay.
ZYLCORE_API UTF16String ReplaceInString(
    UTF16String const& pattern, std::initializer_list<UTF16String> values, wchar_t mark = L'@');

} // namespace zylcore::utility
