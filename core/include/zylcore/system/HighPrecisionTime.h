#pragma once

#include "zylcore/Export.h"

namespace zylcore::utility {

// A steady count for measuring short times.
struct ZYLCORE_API HighPrecisionTime {
    static long long GetTickCount(); // never 0
    static double GetElapsedMilliseconds(long long now, long long then);
};

} // namespace zylcore::utility
