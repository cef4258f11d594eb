// Timers of windows. Their messages are made when nothing else waits.

#include "platform/user/window_internal.h"

#include <algorithm>

namespace platform {
namespace {

constexpr UINT kShortestPeriod = 10;

struct Timer {
    HWND window;
    UINT_PTR identifier;
    DWORD period;
    DWORD due;
};

std::vector<Timer> timers;

int GetWait(Timer const& timer)
{
    return static_cast<int>(timer.due - Desktop::Get().Ticks()); // the clock may wrap around
}

MSG MakeTick(Timer const& timer)
{
    return {timer.window, WM_TIMER, timer.identifier, 0, Desktop::Get().Ticks(), {}};
}

Timer* FindNext(MessageFilter const& filter)
{
    Timer* next = nullptr;
    for (auto& timer : timers) {
        if ((!next || static_cast<int>(timer.due - next->due) < 0)
            && filter.Accepts(MakeTick(timer)))
            next = &timer;
    }
    return next;
}

std::vector<Timer>::iterator FindTimer(HWND window, UINT_PTR identifier)
{
    return std::find_if(timers.begin(), timers.end(), [&](Timer const& timer) {
        return timer.window == window && timer.identifier == identifier;
    });
}

} // namespace

void ForgetTimers(HWND window)
{
    timers.erase(std::remove_if(timers.begin(), timers.end(),
                     [&](Timer const& timer) { return timer.window == window; }),
        timers.end());
}

int GetTimerWait(MessageFilter const& filter)
{
    auto const* const next = FindNext(filter);
    return next ? std::max(GetWait(*next), 0) : -1;
}

bool FindTick(MessageFilter const& filter, bool remove, MSG& message)
{
    auto* const next = FindNext(filter);
    if (!next || GetWait(*next) > 0)
        return false;
    message = MakeTick(*next);
    message.time = Desktop::Get().Ticks();
    if (remove)
        next->due = message.time + next->period;
    return true;
}

} // namespace platform

using namespace platform;

UINT_PTR SetTimer(HWND window, UINT_PTR identifier, UINT milliseconds, TIMERPROC callback)
{
    if (!IsWindow(window) || callback)
        return 0;
    auto timer = FindTimer(window, identifier);
    if (timer == timers.end())
        timer = timers.insert(timer, {window, identifier, 0, 0});
    timer->period = std::max(milliseconds, kShortestPeriod);
    // Without a period, the first tick comes as soon as nothing else waits.
    timer->due = Desktop::Get().Ticks() + (milliseconds ? timer->period : 0);
    return identifier;
}

BOOL KillTimer(HWND window, UINT_PTR identifier)
{
    auto const timer = FindTimer(window, identifier);
    if (timer == timers.end())
        return FALSE;
    timers.erase(timer);
    return TRUE;
}
