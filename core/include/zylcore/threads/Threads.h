#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

#include <mutex>

namespace zylcore::threads {

using RecursiveMutex = std::recursive_mutex;

// Never given to a second thread, not even after the first has ended.
ZYLCORE_API ULong32 GetCurrentThreadID();

} // namespace zylcore::threads
