#include "zylcore/threads/Threads.h"

#include "platform/platform.h"
#include "zylcore/errors/ErrorManager.h"

#include <atomic>
#include <boost/weak_ptr.hpp>
#include <deque>
#include <utility>

namespace zylcore::threads {
namespace {

using Call = boost::function<void()>;

constexpr UINT kRunNextCall = WM_APP;

// While calls wait and there is a window, exactly one message is on its way to it.
struct MainThread {
    std::atomic<ULong32> identifier{0};
    std::mutex mutex;
    std::deque<Call> calls;
    HWND window = nullptr;
};

MainThread& GetMainThread()
{
    static auto& mainThread = *new MainThread; // other threads may post while the process ends
    return mainThread;
}

void RunNextCall()
{
    auto& mainThread = GetMainThread();
    Call call;
    {
        std::lock_guard const lock(mainThread.mutex);
        if (mainThread.calls.empty())
            return;
        call = std::move(mainThread.calls.front());
        mainThread.calls.pop_front();
        // Before the call runs, since it may open a dialog whose loop has to run the others.
        if (!mainThread.calls.empty())
            PostMessageW(mainThread.window, kRunNextCall, 0, 0);
    }
    config::ErrorManager::Get().Run(call);
}

LRESULT CALLBACK HandleMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message != kRunNextCall)
        return DefWindowProcW(window, message, wParam, lParam);
    RunNextCall();
    return 0;
}

HWND CreateMessageWindow()
{
    constexpr auto kClassName = L"zylcore - Main thread calls";
    static auto const windowClass = [&] {
        WNDCLASSW description = {};
        description.lpfnWndProc = HandleMessage;
        description.lpszClassName = kClassName;
        return RegisterClassW(&description);
    }();
    auto* const window = !windowClass ? nullptr
                                      : CreateWindowExW(0, kClassName, L"", 0, 0, 0, 0, 0,
                                          HWND_MESSAGE, nullptr, nullptr, nullptr);
    if (!window)
        config::ThrowError(config::ErrorLevel::kError,
            "$$$/zylcore/threads/Error/NoMainThread=The main thread cannot receive calls.", 105, 45,
            true);
    return window;
}

} // namespace

ULong32 GetCurrentThreadID()
{
    static std::atomic<ULong32> last{0};
    thread_local ULong32 const identifier = ++last;
    return identifier;
}

AsyncEventLoopAdaptor::AsyncEventLoopAdaptor()
{
    auto& mainThread = GetMainThread();
    auto* const window = CreateMessageWindow();
    std::lock_guard const lock(mainThread.mutex);
    mainThread.window = window;
    mainThread.identifier = GetCurrentThreadID();
    if (!mainThread.calls.empty())
        PostMessageW(window, kRunNextCall, 0, 0);
}

AsyncEventLoopAdaptor::~AsyncEventLoopAdaptor()
{
    auto& mainThread = GetMainThread();
    std::deque<Call> left; // destroyed outside the lock, since that may post again
    HWND window;
    {
        std::lock_guard const lock(mainThread.mutex);
        left.swap(mainThread.calls);
        window = std::exchange(mainThread.window, nullptr);
        mainThread.identifier = 0;
    }
    DestroyWindow(window);
}

void AsyncEventLoopAdaptor::Post(Call call, Long32)
{
    AsyncCallFromMainThread(std::move(call));
}

boost::shared_ptr<AsyncEventLoopAdaptor> RegisterCurrentThreadAsMainThread()
{
    static boost::weak_ptr<AsyncEventLoopAdaptor> current;
    auto adaptor = current.lock();
    if (!adaptor) {
        adaptor.reset(new AsyncEventLoopAdaptor);
        current = adaptor;
    }
    return adaptor;
}

bool CurrentThreadIsMainThread()
{
    return GetMainThread().identifier == GetCurrentThreadID();
}

void AsyncCallFromMainThread(Call call)
{
    auto& mainThread = GetMainThread();
    std::lock_guard const lock(mainThread.mutex);
    mainThread.calls.push_back(std::move(call));
    if (mainThread.window && mainThread.calls.size() == 1)
        PostMessageW(mainThread.window, kRunNextCall, 0, 0);
}

} // namespace zylcore::threads
