// Monitors, measures and settings of the system.

#include "platform/base/rects.h"
#include "platform/base/text.h"
#include "platform/gdi/drawing.h"
#include "zylui/platform/desktop/desktop.h"
#include "zylui/platform/desktop/settings.h"
#include "zylui/platform/user/user.h"

#include <cstring>

namespace platform {
namespace {

// Monitors are numbered from 1 in the order in which the desktop names them.
HMONITOR ToHandle(std::size_t index)
{
    return reinterpret_cast<HMONITOR>(index + 1);
}

long long GetArea(RECT const& rect)
{
    return IsEmpty(rect) ? 0 : static_cast<long long>(GetWidth(rect)) * GetHeight(rect);
}

long long GetSquaredDistance(RECT const& a, RECT const& b)
{
    long long const x = std::max({b.left - a.right, a.left - b.right, 0});
    long long const y = std::max({b.top - a.bottom, a.top - b.bottom, 0});
    return x * x + y * y;
}

SIZE GetSizeOfAllScreens()
{
    RECT all = {};
    for (auto const& screen : Desktop::Get().GetScreens())
        all = Unite(all, screen.bounds);
    return GetSize(all);
}

SIZE GetSizeOfPrimaryScreen()
{
    for (auto const& screen : Desktop::Get().GetScreens())
        if (screen.primary)
            return GetSize(screen.bounds);
    return {0, 0};
}

BOOL GetMetrics(NONCLIENTMETRICSW& metrics)
{
    if (metrics.cbSize != sizeof metrics)
        return FALSE;
    metrics = {};
    metrics.cbSize = sizeof metrics;
    metrics.lfCaptionFont = metrics.lfSmCaptionFont = metrics.lfMenuFont = GetSystemFont();
    metrics.lfStatusFont = metrics.lfMessageFont = GetSystemFont();
    return TRUE;
}

} // namespace
} // namespace platform

using namespace platform;

BOOL EnumDisplayMonitors(HDC dc, RECT const* clip, MONITORENUMPROC callback, LPARAM parameter)
{
    auto const screens = Desktop::Get().GetScreens();
    for (std::size_t i = 0; i < screens.size(); ++i) {
        auto bounds = clip ? Intersect(screens[i].bounds, *clip) : screens[i].bounds;
        if (!IsEmpty(bounds) && !callback(ToHandle(i), dc, &bounds, parameter))
            return FALSE;
    }
    return TRUE;
}

HMONITOR MonitorFromRect(RECT const* rect, DWORD flags)
{
    auto const screens = Desktop::Get().GetScreens();
    auto const wanted = IsEmpty(*rect) ? MakeRect(GetOrigin(*rect), {1, 1}) : *rect;
    HMONITOR found = nullptr;
    long long largest = 0;
    for (std::size_t i = 0; i < screens.size(); ++i) {
        auto const area = GetArea(Intersect(screens[i].bounds, wanted));
        if (area > largest) {
            largest = area;
            found = ToHandle(i);
        }
    }
    if (found || flags != MONITOR_DEFAULTTONEAREST)
        return found;

    auto const nearest =
        std::min_element(screens.begin(), screens.end(), [&](auto const& a, auto const& b) {
            return GetSquaredDistance(a.bounds, *rect) < GetSquaredDistance(b.bounds, *rect);
        });
    return ToHandle(static_cast<std::size_t>(nearest - screens.begin()));
}

BOOL GetMonitorInfoA(HMONITOR monitor, MONITORINFO* info)
{
    auto const screens = Desktop::Get().GetScreens();
    auto const index = reinterpret_cast<std::size_t>(monitor) - 1;
    bool const isNamed = info->cbSize == sizeof(MONITORINFOEXA);
    if (index >= screens.size() || (!isNamed && info->cbSize != sizeof(MONITORINFO)))
        return FALSE;
    auto const& screen = screens[index];
    info->rcMonitor = screen.bounds;
    info->rcWork = screen.workArea;
    info->dwFlags = screen.primary ? MONITORINFOF_PRIMARY : 0;
    if (isNamed) {
        auto& device = static_cast<MONITORINFOEXA*>(info)->szDevice;
        std::strncpy(device, ToUtf8(screen.name).c_str(), sizeof device - 1);
        device[sizeof device - 1] = 0;
    }
    return TRUE;
}

BOOL GetMonitorInfoW(HMONITOR monitor, MONITORINFO* info)
{
    return info->cbSize == sizeof(MONITORINFO) && GetMonitorInfoA(monitor, info);
}

int GetDeviceCaps(HDC dc, int index)
{
    return Find<DeviceContext>(dc) && index == LOGPIXELSX ? Desktop::Get().GetResolution() : 0;
}

int GetSystemMetrics(int index)
{
    auto const& settings = GetSystemSettings();
    switch (index) {
    case SM_CXSCREEN:
        return GetSizeOfPrimaryScreen().cx;
    case SM_CYSCREEN:
        return GetSizeOfPrimaryScreen().cy;
    case SM_SWAPBUTTON:
        return settings.buttonsSwapped;
    case SM_CXMINTRACK:
        return ToPixels(148); // a title bar with its boxes
    case SM_CYMINTRACK:
        return ToPixels(39);
    case SM_CXMAXTRACK: // the frame may stand out on either side
        return GetSizeOfAllScreens().cx + 20;
    case SM_CYMAXTRACK:
        return GetSizeOfAllScreens().cy + 20;
    case SM_CXDOUBLECLK:
    case SM_CYDOUBLECLK:
        return ToPixels(4);
    case SM_CXEDGE:
        return 2;
    case SM_CXMENUCHECK:
    case SM_CYMENUCHECK:
        return ToPixels(15);
    case SM_DIGITIZER:
        return Desktop::Get().HasTouchScreen() ? NID_READY | NID_INTEGRATED_TOUCH : 0;
    case SM_REMOTESESSION:
        return settings.remoteSession;
    default:
        return 0;
    }
}

BOOL SystemParametersInfoW(UINT action, UINT, LPVOID data, UINT)
{
    auto const& settings = GetSystemSettings();
    switch (action) {
    case SPI_GETNONCLIENTMETRICS:
        return GetMetrics(*static_cast<NONCLIENTMETRICSW*>(data));
    case SPI_GETFONTSMOOTHING:
        *static_cast<BOOL*>(data) = settings.fontsSmoothed;
        return TRUE;
    case SPI_GETFONTSMOOTHINGTYPE:
        *static_cast<UINT*>(data) =
            settings.subpixelFonts ? FE_FONTSMOOTHINGCLEARTYPE : FE_FONTSMOOTHINGSTANDARD;
        return TRUE;
    case SPI_GETWHEELSCROLLLINES:
        *static_cast<UINT*>(data) = settings.wheelScrollLines;
        return TRUE;
    case SPI_GETKEYBOARDCUES:
        *static_cast<BOOL*>(data) = settings.keyboardCues;
        return TRUE;
    default:
        return FALSE;
    }
}

// Callers look for one foreign window, to know whether it shows. The desktop's stands in for it.
HWND FindWindowA(LPCSTR className, LPCSTR)
{
    bool const isTaskBar = className && !std::strcmp(className, "Shell_TrayWnd");
    return isTaskBar && GetSystemSettings().taskBarShown ? GetDesktopWindow() : nullptr;
}

DWORD GetSysColor(int index)
{
    return index == COLOR_HOTLIGHT ? 0xCC6600 : 0;
}

BOOL MessageBeep(UINT)
{
    Desktop::Get().Beep();
    return TRUE;
}
