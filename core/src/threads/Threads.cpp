#include "zylcore/threads/Threads.h"

#include <atomic>

namespace zylcore::threads {

ULong32 GetCurrentThreadID()
{
    static std::atomic<ULong32> last{0};
    thread_local ULong32 const identifier = ++last;
    return identifier;
}

} // namespace zylcore::threads
