#include "zylcore/threads/Threads.h"

#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/platform/platform.h"

#include <algorithm>
#include <atomic>
#include <boost/make_shared.hpp>
#include <boost/weak_ptr.hpp>
#include <chrono>
#include <deque>
#include <utility>

namespace zylcore::threads {
namespace {

using Call = std::function<void()>;

constexpr UINT kRunNextCall = WM_APP;
constexpr UINT kEndMainThread = WM_APP + 1;
constexpr UINT_PTR kLetOthersThrough = 1; // a timer, which comes when nothing else waits

// While calls wait and there is a window, exactly one message or timer is on its way to it.
struct MainThread {
    std::atomic<ULong32> identifier{0}; // also after its end
    std::atomic<bool> isRunning{false};
    std::mutex mutex;
    std::deque<std::pair<Call, bool>> calls; // and whether it made them itself
    HWND window = nullptr;
};

MainThread& GetMainThread()
{
    static auto& mainThread = *new MainThread; // other threads may post while the process ends
    return mainThread;
}

HWND GetMainThreadWindow()
{
    std::lock_guard const lock(GetMainThread().mutex);
    return GetMainThread().window;
}

int runningCalls = 0;
bool isOwnCall = false; // the innermost one that runs

void RunNextCall()
{
    auto& mainThread = GetMainThread();
    std::pair<Call, bool> next;
    {
        std::lock_guard const lock(mainThread.mutex);
        if (mainThread.calls.empty())
            return;
        next = std::move(mainThread.calls.front());
        mainThread.calls.pop_front();
        // Before the call runs, since it may open a dialog whose loop has to run the others.
        if (!mainThread.calls.empty())
            PostMessageW(mainThread.window, kRunNextCall, 0, 0);
    }
    utility::ScIncDec<int> const running(&runningCalls);
    utility::ScAtEnd const done(
        [before = std::exchange(isOwnCall, next.second)] { isOwnCall = before; });
    config::ErrorManager::Get().Run([&] { next.first(); });
}

bool IsWaiting(UINT first, UINT last)
{
    MSG waiting;
    return PeekMessageW(&waiting, nullptr, first, last, PM_NOREMOVE);
}

// Posted messages come before input, painting and timers, which calls that never end would hold up.
// Looking after each call would cost a paint for each that changes something. Input never waits for
// long. A film leaves out pictures when there is no time for all. Calls can't be left out, so they
// go on for as long as the others took.
class Turns {
public:
    bool IsThatOfOthers()
    {
        auto const now = Clock::now();
        if (now - mLastLook < std::chrono::milliseconds(5))
            return false;
        mLastLook = now;
        return now - mBegun >= mOthersTook
            ? IsWaiting(1, kRunNextCall - 1)
            : IsWaiting(WM_PAINT + 1, WM_TIMER - 1) || IsWaiting(WM_TIMER + 1, kRunNextCall - 1);
    }

    void Begin() // that of calls
    {
        constexpr Clock::duration kLongest = std::chrono::milliseconds(100);
        mBegun = Clock::now();
        mOthersTook = std::min(mBegun - mLastLook, kLongest);
        mLastLook = mBegun;
    }

private:
    using Clock = std::chrono::steady_clock;

    Clock::time_point mLastLook, mBegun;
    Clock::duration mOthersTook{};
};
Turns turns;

// Ends the one that has the window, and not another that came since. What is bound to the calls
// that are left, such as nodes, dies on the main thread.
void EndMainThread(HWND window)
{
    auto& mainThread = GetMainThread();
    decltype(mainThread.calls) left; // destroyed outside the lock, since that may post again
    {
        std::lock_guard const lock(mainThread.mutex);
        if (window == mainThread.window) {
            left.swap(mainThread.calls);
            mainThread.window = nullptr;
            mainThread.isRunning = false;
        }
    }
    DestroyWindow(window);
}

LRESULT CALLBACK HandleMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case kRunNextCall:
        if (turns.IsThatOfOthers())
            SetTimer(window, kLetOthersThrough, 0, nullptr);
        else
            RunNextCall();
        return 0;
    case WM_TIMER:
        KillTimer(window, kLetOthersThrough);
        turns.Begin();
        RunNextCall();
        return 0;
    case kEndMainThread:
        EndMainThread(window);
        return 0;
    default:
        return DefWindowProcW(window, message, wParam, lParam);
    }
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

class MainThreadRegistration {
public:
    MainThreadRegistration()
    {
        if (auto* const former = GetMainThreadWindow()) // another thread lets go of it just now
            EndMainThread(former);
        mWindow = CreateMessageWindow();
        auto& mainThread = GetMainThread();
        std::lock_guard const lock(mainThread.mutex);
        mainThread.window = mWindow;
        mainThread.identifier = GetCurrentThreadID();
        mainThread.isRunning = true;
        if (!mainThread.calls.empty())
            PostMessageW(mWindow, kRunNextCall, 0, 0);
    }
    ~MainThreadRegistration()
    {
        if (CurrentThreadIsMainThread())
            EndMainThread(mWindow);
        else
            PostMessageW(mWindow, kEndMainThread, 0, 0);
    }
    MainThreadRegistration(MainThreadRegistration const&) = delete;
    MainThreadRegistration& operator=(MainThreadRegistration const&) = delete;

    AsyncEventLoopAdaptor adaptor;

private:
    HWND mWindow = nullptr;
};

} // namespace

ULong32 GetCurrentThreadID()
{
    static std::atomic<ULong32> last{0};
    thread_local ULong32 const identifier = ++last;
    return identifier;
}

void AsyncEventLoopAdaptor::Post(boost::function<void()> call, Long32)
{
    AsyncCallFromMainThread(std::move(call));
}

boost::shared_ptr<AsyncEventLoopAdaptor> RegisterCurrentThreadAsMainThread()
{
    static boost::weak_ptr<MainThreadRegistration> current;
    auto registration = current.lock();
    if (!registration) {
        registration = boost::make_shared<MainThreadRegistration>();
        current = registration;
    }
    return {registration, &registration->adaptor};
}

bool CurrentThreadIsMainThread()
{
    return GetMainThread().isRunning && CurrentThreadWasLastMainThread();
}

bool CurrentThreadWasLastMainThread()
{
    return GetMainThread().identifier == GetCurrentThreadID();
}

void AsyncCallFromMainThread(Call call)
{
    auto& mainThread = GetMainThread();
    std::lock_guard const lock(mainThread.mutex);
    mainThread.calls.emplace_back(std::move(call), CurrentThreadWasLastMainThread());
    if (mainThread.window && mainThread.calls.size() == 1)
        PostMessageW(mainThread.window, kRunNextCall, 0, 0);
}

int CountRunningCalls()
{
    return runningCalls;
}

bool IsRunningOwnCall()
{
    return isOwnCall;
}

} // namespace zylcore::threads
