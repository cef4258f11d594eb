#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

#include <boost/function.hpp>
#include <boost/shared_ptr.hpp>
#include <mutex>

namespace zylcore::threads {

using RecursiveMutex = std::recursive_mutex;

// Never given to a second thread, not even after the first has ended.
ZYLCORE_API ULong32 GetCurrentThreadID();

// Hands calls to the main thread. They run one after the other out of its message loop, modal loops
// included, and errors end there.
class ZYLCORE_API AsyncEventLoopAdaptor {
public:
    ~AsyncEventLoopAdaptor();
    AsyncEventLoopAdaptor(AsyncEventLoopAdaptor const&) = delete;
    AsyncEventLoopAdaptor& operator=(AsyncEventLoopAdaptor const&) = delete;

    // From any thread. The option is 0.
    void Post(boost::function<void()> call, Long32 option);

private:
    friend ZYLCORE_API boost::shared_ptr<AsyncEventLoopAdaptor> RegisterCurrentThreadAsMainThread();
    AsyncEventLoopAdaptor();
};

// The calling thread is the main thread until it lets go of the answer. Calls that are left then
// are destroyed without having run.
ZYLCORE_API boost::shared_ptr<AsyncEventLoopAdaptor> RegisterCurrentThreadAsMainThread();
ZYLCORE_API bool CurrentThreadIsMainThread();

// Runs a copy of the function later, on the main thread; also when called there. Before there is a
// main thread, calls wait for it.
ZYLCORE_API void AsyncCallFromMainThread(boost::function<void()> call);

} // namespace zylcore::threads
