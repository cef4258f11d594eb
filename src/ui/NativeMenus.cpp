#include "zylui/ui/NativeMenus.h"

#include "GetNativeWindow.h"
#include "InputHooks.h"
#include "OpenerWatch.h"
#include "PendingCharacter.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/controls/OS_Menu.h"
#include "zylui/drawbot/GdiOwners.h"
#include "zylui/ui/UI_Node.h"
#include "zylui/ui/UI_NodeManager.h"
#include "zylui/ui/UI_ToolTipManager.h"
#include "zylui/utility/WinConversions.h"

#include <algorithm>
#include <utility>

namespace zylui::ui {

using utility::OS_Menu;

namespace {

constexpr ULong32 kNoMonitor = 0xFFFFFFFF;
constexpr UINT kAnswerChoice = TPM_RETURNCMD | TPM_NONOTIFY;

// About as wide as the system will make it, which takes long to measure. A menu that surely fits
// into the room answers that.
Long32 EstimateWidth(OS_Menu const& menu, Long32 room)
{
    NONCLIENTMETRICSW metrics = {};
    metrics.cbSize = sizeof metrics;
    SystemParametersInfoW(SPI_GETNONCLIENTMETRICS, sizeof metrics, &metrics, 0);
    constexpr std::size_t kAround = 100; // far more than marks and margins take
    std::size_t longest = 0;
    for (Long32 i = 0; i < menu.Size(); ++i)
        longest = std::max(longest, menu.GetItemText(i).size());
    auto const widestLetter = static_cast<std::size_t>(2 * std::abs(metrics.lfMenuFont.lfHeight));
    if (room > 0 && longest * widestLetter + kAround <= static_cast<std::size_t>(room))
        return room;

    drawbot::ScOwnedGdiObject<HFONT> const font(CreateFontIndirectW(&metrics.lfMenuFont));
    drawbot::ScOwnedHDC const dc(CreateCompatibleDC(nullptr));
    SelectObject(dc.Get(), font.Get());

    Long32 width = 0;
    for (Long32 i = 0; i < menu.Size(); ++i) {
        UTF16String const text = menu.GetItemText(i);
        SIZE size = {0, 0};
        GetTextExtentPoint32W(dc.Get(), text.c_str(), static_cast<int>(text.size()), &size);
        width = std::max<Long32>(width, size.cx);
    }

    MENUINFO info = {};
    info.cbSize = sizeof info;
    info.fMask = MIM_STYLE;
    GetMenuInfo(GetPlatformMenu(menu), &info);
    if (!(info.dwStyle & MNS_NOCHECK))
        width += 2 * GetSystemMetrics(SM_CXMENUCHECK);
    return width + 2 * GetSystemMetrics(SM_CXEDGE) + 18;
}

// Answers the command that people choose, and tells recorders of it. It is 0 when there was none,
// also when the node is hidden, disabled or removed meanwhile.
template <class Run> ULong32 Choose(OS_Menu const& menu, UI_Node const& node, Run const& run)
{
    OpenerWatch const watch(&const_cast<UI_Node&>(node), [] { EndMenu(); });
    auto const keepAlive = HoldIfCounted(&menu); // its owner may make another one meanwhile
    ULong32 command = 0;
    {
        auto* const outer = std::exchange(inputHooks.openPopupMenu, GetPlatformMenu(menu));
        zylcore::utility::ScAtEnd const closing([=] { inputHooks.openPopupMenu = outer; });
        command = static_cast<ULong32>(run());
    }
    if (inputHooks.watcher)
        inputHooks.watcher->RecordPopupMenu(menu, command);
    return command;
}

} // namespace

ULong32 UI_DoPopupMenu(OS_Menu& menu, UI_Node const& node, RectT<float> const& rect, bool beside)
{
    zylcore::utility::ScIncDec<int> const onscreen(&UI_NodeManager::Get()->mPopupMenuOnscreen);
    ULong32 const command = UI_DoOSPopupMenu(menu, node, rect, beside);
    return command == kNoMonitor ? 0 : command;
}

ULong32 UI_DoContextMenu(OS_Menu& menu, UI_Node const& node, PointT<float> const& point)
{
    zylcore::utility::ScIncDec<int> const onscreen(&UI_NodeManager::Get()->mPopupMenuOnscreen);
    return UI_DoOSContextMenu(menu, node, point);
}

ULong32 UI_DoOSPopupMenu(
    OS_Menu const& menu, UI_Node const& node, RectT<float> const& rect, bool beside)
{
    UI_SuspendToolTips const noTips;
    HMENU const platformMenu = GetPlatformMenu(menu);
    HWND const window = GetNativeWindow(node);

    // The key that opens the menu must not choose from it as well.
    DiscardNextMessage(WM_KEYFIRST, WM_KEYLAST);

    RectT<Long32> const button =
        RectToWholePixels(node.UI_LocalToGlobalF(rect), zylcore::geom::PixelRounding::kOutward);
    TPMPARAMS parameters = {sizeof parameters, utility::ZYLtoWIN(button)};
    UINT flags = kAnswerChoice;
    PointT<Long32> anchor(button.Right(), button.Top());
    if (!beside) {
        HMONITOR const monitor = MonitorFromRect(&parameters.rcExclude, MONITOR_DEFAULTTONULL);
        if (!monitor)
            return kNoMonitor;
        MONITORINFO info = {};
        info.cbSize = sizeof info;
        GetMonitorInfoW(monitor, &info);
        RECT const& work = info.rcWork;

        flags |= TPM_VERTICAL;
        Long32 const width = EstimateWidth(menu, work.right - button.Left());
        if (work.right - work.left >= width && work.right < button.Left() + width) {
            flags |= TPM_RIGHTALIGN;
            anchor = {std::min<Long32>(button.Right(), work.right), button.Bottom()};
        } else {
            anchor = {std::max<Long32>(button.Left(), work.left), button.Bottom()};
        }
    }
    return Choose(menu, node, [&] {
        return TrackPopupMenuEx(platformMenu, flags, anchor.x, anchor.y, window, &parameters);
    });
}

ULong32 UI_DoOSContextMenu(OS_Menu const& menu, UI_Node const& node, PointT<float> const& point)
{
    UI_SuspendToolTips const noTips;
    PointT<Long32> const place = PointToWholePixels(node.UI_LocalToGlobalF(point));
    return Choose(menu, node, [&] {
        return TrackPopupMenu(GetPlatformMenu(menu), kAnswerChoice | TPM_RIGHTBUTTON, place.x,
            place.y, 0, GetNativeWindow(node), nullptr);
    });
}

} // namespace zylui::ui
