/*
 * Shows a tooltip in a native tooltip control that is tracked, which means that this code places
 * and shows it instead of the control's own hover logic. Both constructors run Create_, which
 * makes the window, registers one tool, sets the width for wrapping and activates it. GetLocation
 * works out the place from the fixed mLocation or from the pointer, and SetLocation and
 * UpdateTooltipText send the window there again.
 */
#include "zylui/ui/OS_ToolTip_WIN.h"

#include "GetNativeWindow.h"
#include "zylui/drawbot/GdiOwners.h"
#include "zylui/ui/OS_Input.h"
#include "zylui/ui/OS_MonitorInfo.h"
#include "zylui/ui/UI_NodeManager.h"
#include "zylui/utility/WinConversions.h"

#include <cmath>

namespace zylui::ui {

namespace {

constexpr UINT kToolInfoSize = 64; // without the last field, which older systems do not know

// The control knows a tool by hwnd and uId, here the parent of the tip and 0, so an info made for
// an update names the tool that Create_ has added. It borrows the characters of text and must not
// outlive them.
TOOLINFOW MakeToolInfo(HWND tip, PointT<Long32> const& position, UTF16String const& text)
{
    TOOLINFOW info = {};
    info.cbSize = kToolInfoSize;
    info.uFlags = TTF_IDISHWND | TTF_TRACK | TTF_ABSOLUTE;
    info.hwnd = GetParent(tip);
    info.rect.left = position.x;
    info.rect.top = position.y;
    info.lpszText = const_cast<LPWSTR>(text.c_str());
    return info;
}

void Track(HWND tip, PointT<Long32> const& position)
{
    SendMessageW(tip, TTM_TRACKPOSITION, 0, MAKELPARAM(position.x, position.y));
}

// Starts at the pointer and has the size of the cursor's picture. Without a cursor it is empty and
// contains no point.
RectT<Long32> GetCursorRect()
{
    PointT<Long32> const pointer = GetGlobalMousePosition();
    ICONINFO icon = {};
    HCURSOR const cursor = GetCursor();
    if (!cursor || !GetIconInfo(cursor, &icon))
        return {pointer, {0, 0}};
    // GetIconInfo makes new bitmaps that the caller has to delete.
    drawbot::ScOwnedGdiObject<HBITMAP> const mask(icon.hbmMask);
    drawbot::ScOwnedGdiObject<HBITMAP> const color(icon.hbmColor);
    BITMAP bitmap = {};
    GetObjectW(color.Get() ? color.Get() : mask.Get(), sizeof bitmap, &bitmap);

    // Without colours the mask holds two pictures, one above the other.
    return {pointer, {bitmap.bmWidth, color.Get() ? bitmap.bmHeight : bitmap.bmHeight / 2}};
}

} // namespace

OS_ToolTip_WIN::OS_ToolTip_WIN(UTF16String const& text, UI_Node const* owner, Long32 width)
    : UI_ToolTip(text, owner, width)
{
    Create_();
}

OS_ToolTip_WIN::OS_ToolTip_WIN(
    UTF16String const& text, UI_Node const* owner, PointT<float> const& location, Long32 width)
    : UI_ToolTip(text, owner, location, width)
{
    Create_();
}

OS_ToolTip_WIN::~OS_ToolTip_WIN()
{
    DestroyWindow(mWindow);
}

void OS_ToolTip_WIN::Create_()
{
    if (!mOwner)
        zylcore::utility::ThrowInvalidTypeConversion(); // as for an owner in no window
    PointT<Long32> const start = GetLocation(); // off the screen until the size is known
    HWND const window = CreateWindowExW(WS_EX_TOPMOST, L"tooltips_class32", nullptr,
        WS_POPUP | TTS_NOPREFIX | TTS_ALWAYSTIP, start.x, start.y,
        mWidth == 0 ? CW_USEDEFAULT : mWidth, CW_USEDEFAULT, GetNativeWindow(*mOwner), nullptr,
        nullptr, nullptr);
    if (!window)
        ThrowGenericToolTipError();

    TOOLINFOW info = MakeToolInfo(window, start, mText);
    if (!SendMessageW(window, TTM_ADDTOOLW, 0, reinterpret_cast<LPARAM>(&info))) {
        // mWindow is not set yet, and no destructor runs for an object whose constructor throws.
        DestroyWindow(window);
        ThrowGenericToolTipError();
    }
    // From here on GetLocation measures the window instead of giving the place off the screen.
    mWindow = window;
    if (mWidth > 0) {
        float const scale = UI_NodeManager::GetConst()->GetScaleMatrix().GetScaleX();
        // Lines wrap at this width in pixels: 200 at a scale of 1.5 gives 300.
        SendMessageW(window, TTM_SETMAXTIPWIDTH, 0, std::lround(float(mWidth) * scale));
    }
    Track(window, start);
    SendMessageW(window, TTM_TRACKACTIVATE, TRUE, reinterpret_cast<LPARAM>(&info));
    // Its size is known once it is shown, so now it can come to the pointer. A fixed location was
    // already right.
    if (!mLocation)
        Track(window, GetLocation());
}

PointT<Long32> OS_ToolTip_WIN::GetLocation() const
{
    if (mLocation) {
        PointT<Long32> location = PointToWholePixels(*mLocation);
        RectT<Long32> const cursor = GetCursorRect();
        // A tip under the cursor would be covered by it. With the pointer at (100, 100) and a
        // cursor 32 high, (110, 110) becomes (110, 132).
        if (cursor.ContainsHalfOpen(location))
            location.y = cursor.Bottom();
        return location;
    }

    utility::OS_MonitorInfo const monitors(false);
    if (!mWindow) {
        PointT<Long32> corner(0, 0);
        if (!monitors.GetMaxBottomRight(corner))
            return {100000, 100000};
        return corner + PointT<Long32>(100, 100);
    }

    PointT<Long32> const pointer = GetGlobalMousePosition();
    PointT<Long32> location = pointer + mTrackingOffset;
    RectT<Long32> const monitor = monitors.GetMonitorRectFromPoint(pointer, false);
    PointT<Long32> const size = OS_Window::UI_GetGlobalStructureRect(mWindow).GetSize();
    // With a monitor that ends at 1080, the pointer at y 1060, an offset of 20 and a height of 20,
    // the tip would end at 1100, so it goes to 1060 - 20 - 6 = 1034.
    if (location.y + size.y > monitor.Bottom())
        location.y = pointer.y - size.y - 6; // above the pointer and clear of it
    // What has no room there either is seen from its beginning.
    return utility::MoveInto({location, size}, monitor).GetOrigin();
}

void OS_ToolTip_WIN::SetLocation(PointT<float> const& location)
{
    UI_ToolTip::SetLocation(location);
    Track(mWindow, GetLocation());
}

void OS_ToolTip_WIN::UpdateTooltipText(UTF16String const& text)
{
    if (text != mText) {
        mText = text;
        TOOLINFOW info = MakeToolInfo(mWindow, {}, mText);
        SendMessageW(mWindow, TTM_UPDATETIPTEXTW, 0, reinterpret_cast<LPARAM>(&info));
    }
    // Runs for unchanged text too, so a tip without a fixed location follows the pointer.
    Track(mWindow, GetLocation()); // for its new size
}

} // namespace zylui::ui
