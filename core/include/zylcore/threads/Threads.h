#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

#include <boost/function.hpp>
#include <boost/shared_ptr.hpp>
#include <functional>
#include <mutex>
#include <utility>

namespace zylcore::threads {

using RecursiveMutex = std::recursive_mutex;

// Never given to a second thread, not even after the first has ended.
ZYLCORE_API ULong32 GetCurrentThreadID();

// Hands calls to the main thread. They run one after the other out of its message loop, modal loops
// included, and errors end there. Input gets its turn every few milliseconds. Painting and timers
// take turns with the calls.
class ZYLCORE_API AsyncEventLoopAdaptor {
public:
    // From any thread, also after the main thread has ended. The option is 0.
    void Post(boost::function<void()> call, Long32 option);
};

// The calling thread is the main thread until the last holder lets go of the answer. Calls that are
// left then are destroyed on it without having run.
ZYLCORE_API boost::shared_ptr<AsyncEventLoopAdaptor> RegisterCurrentThreadAsMainThread();
ZYLCORE_API bool CurrentThreadIsMainThread();
ZYLCORE_API bool CurrentThreadWasLastMainThread(); // or is it

// Runs a copy of the function later, on the main thread; also when called there. Before there is a
// main thread, calls wait for it. What a thread hands over with its call dies on the main thread: a
// boost::function would leave a copy behind.
ZYLCORE_API void AsyncCallFromMainThread(std::function<void()> call);
ZYLCORE_API int CountRunningCalls(); // one within a dialog that another has opened
ZYLCORE_API bool IsRunningOwnCall(); // that the main thread has made, and no other one

// Destroys a value on the main thread, for threads that may be the last to hold a node by it. That
// one does so at once also after its end: a plug-in may be unloaded then.
template <class T> void DestroyOnMainThread(T value)
{
    if (!CurrentThreadWasLastMainThread())
        AsyncCallFromMainThread([value = std::move(value)] {});
}

} // namespace zylcore::threads
