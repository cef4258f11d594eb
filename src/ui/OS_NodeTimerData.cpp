/*
 * Runs a node's timer as a system timer on the manager node's window. The constructor registers
 * the object under a new ID, Find leads from that ID back to it, and the destructor stops the
 * timer and removes the entry, so an ID that arrives late finds null.
 */
#include "zylui/ui/OS_NodeTimerData.h"

#include "zylui/ui/OS_Window.h"

#include <algorithm>
#include <map>

namespace zylui::ui {

namespace {

std::map<UINT_PTR, OS_NodeTimerData*>& GetRunningTimers()
{
    // Never deleted, so timers that are destroyed while the program exits still find the map.
    static auto& timers = *new std::map<UINT_PTR, OS_NodeTimerData*>;
    return timers;
}

UINT ToMilliseconds(float seconds)
{
    constexpr double kLongest = 0x7FFFFFFF; // beyond it the system takes the shortest instead
    // 0.25 seconds give 250. Zero, negative values and NaN fail the comparison and give 1.
    return seconds > 0.001f ? static_cast<UINT>(std::min(seconds * 1000.0, kLongest)) : 1;
}

UINT_PTR MakeSystemTimerID()
{
    static UINT_PTR last = 0x10000; // native controls number their own timers from 1
    return ++last;
}

} // namespace

OS_NodeTimerData::OS_NodeTimerData(
    UI_Node* managerNode, UI_Node* node, Long32 timerID, float seconds)
    : UI_NodeTimerData(node, timerID, seconds)
    , mManagerNode(managerNode)
    , mSystemID(MakeSystemTimerID())
{
    GetRunningTimers().emplace(mSystemID, this);
    // Without a platform window the object is registered, but no system timer runs.
    if (HWND const window = static_cast<OS_Window*>(managerNode)->GetPlatformWindow())
        SetTimer(window, mSystemID, ToMilliseconds(seconds), nullptr);
}

OS_NodeTimerData::~OS_NodeTimerData()
{
    if (HWND const window = static_cast<OS_Window*>(mManagerNode)->GetPlatformWindow())
        KillTimer(window, mSystemID);
    GetRunningTimers().erase(mSystemID);
}

OS_NodeTimerData* OS_NodeTimerData::Find(UINT_PTR systemID)
{
    auto const& timers = GetRunningTimers();
    auto const found = timers.find(systemID);
    return found != timers.end() ? found->second : nullptr;
}

} // namespace zylui::ui
