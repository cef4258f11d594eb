/*
 * Lists the monitors' rectangles, the primary one first, and gives monitors identities that last
 * while the program runs. Update empties the list and refills it through a system callback.
 */
#include "zylui/ui/OS_MonitorInfo.h"

#include "zylui/utility/WinConversions.h"

#include <set>
#include <string>

namespace zylui::utility {

namespace {

struct Enumeration {
    std::deque<RectT<Long32>>& monitors;
    bool wholeMonitors;
};

bool IsTaskBarShown()
{
    HWND const taskBar = FindWindowA("Shell_TrayWnd", nullptr);
    return taskBar && IsWindowVisible(taskBar);
}

} // namespace

OS_MonitorInfo::OS_MonitorInfo(bool useFullMonitorArea)
    : MonitorInfo(useFullMonitorArea)
{
    OS_MonitorInfo::Update();
}

void OS_MonitorInfo::Update() const
{
    mMonitors.clear();
    // Work areas are taken only if whole monitors were not asked for and the task bar is visible.
    Enumeration enumeration{mMonitors, mUseFullMonitorArea || !IsTaskBarShown()};
    auto const add = [](HMONITOR monitor, HDC, RECT*, LPARAM context) -> BOOL {
        // The address of the local enumeration travels through LPARAM. It stays valid because
        // EnumDisplayMonitors makes its callbacks before it returns.
        auto& [monitors, wholeMonitors] = *reinterpret_cast<Enumeration*>(context);
        MONITORINFO info = {};
        info.cbSize = sizeof info;
        // TRUE goes on to the next monitor, so one that cannot be described is merely left out.
        if (!GetMonitorInfoW(monitor, &info))
            return TRUE;
        RectT<Long32> const rect = WINtoZYL(wholeMonitors ? info.rcMonitor : info.rcWork);
        monitors.insert(
            info.dwFlags & MONITORINFOF_PRIMARY ? monitors.begin() : monitors.end(), rect);
        return TRUE;
    };
    EnumDisplayMonitors(nullptr, nullptr, add, reinterpret_cast<LPARAM>(&enumeration));
}

void const* OS_MonitorInfo::GetMonitorIDFromRect(RectT<Long32> const& rect) const
{
    RECT const searched = ZYLtoWIN(rect);
    MONITORINFOEXA info = {};
    info.cbSize = sizeof info;
    GetMonitorInfoA(MonitorFromRect(&searched, MONITOR_DEFAULTTONEAREST), &info);

    // Their device names are the identities, which hosts remember. A place may get another monitor.
    static std::set<std::string> names;
    // Elements of a set do not move, so the pointer stays valid, and the same name gives the same
    // pointer again.
    return names.insert(info.szDevice).first->c_str();
}

} // namespace zylui::utility
