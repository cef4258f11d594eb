// Where windows are, how large they are and whether they show.

#include "platform/gdi/drawing.h"
#include "platform/user/window_internal.h"

#include <array>

namespace platform {
namespace {

// SetState handles these two bits as one value and leaves the rest of the style alone.
constexpr DWORD kStates = WS_MINIMIZE | WS_MAXIMIZE;

// LayOut cuts the width and height of top-level windows to this; child windows keep theirs.
constexpr int kLargestSurface = 0x4000; // that the desktop makes

// Callers may ask for any place and size; with these bounds one can still calculate.
RECT MakeBounds(POINT origin, SIZE size)
{
    // Places end up within this distance of zero and sizes between zero and it, so a right edge is
    // at most 0x20000000 and an int still has room for offsets. A width of -5 becomes 0.
    constexpr int kFarthest = 0x10000000;
    auto const limit = [=](int value, int least) {
        return std::max(std::min(value, kFarthest), least);
    };
    return MakeRect({limit(origin.x, -kFarthest), limit(origin.y, -kFarthest)},
        {limit(size.cx, 0), limit(size.cy, 0)});
}

// The limits come from GetLimits, so the window's WM_GETMINMAXINFO handler runs in here. A popup
// or child without a thick frame keeps the size as it is and is not asked.
SIZE Limit(Window& window, SIZE size)
{
    if (!window.Is(WS_THICKFRAME) && (window.style & (WS_POPUP | WS_CHILD)))
        return size;
    auto const limits = GetLimits(window);
    // The minimum is applied last and wins where the two contradict: 350 with a maximum of 300 and
    // a minimum of 400 gives 400.
    return {std::max(std::min(size.cx, limits.ptMaxTrackSize.x), limits.ptMinTrackSize.x),
        std::max(std::min(size.cy, limits.ptMaxTrackSize.y), limits.ptMinTrackSize.y)};
}

// What nobody could take by its title comes to the nearest screen, such as from one that is gone.
RECT BringIntoSight(RECT const& bounds)
{
    // The probe is a line one pixel high, a grip below the top and a grip in from both sides. In a
    // narrow window left + 1 keeps it from being empty: with a grip of 16 and edges at 0 and 20 it
    // runs from 16 to 17.
    int const grip = ToPixels(16), left = bounds.left + grip, top = bounds.top + grip;
    RECT const title = {left, top, std::max<int>(bounds.right - grip, left + 1), top + 1};
    if (MonitorFromRect(&title, MONITOR_DEFAULTTONULL))
        return bounds;
    auto const work = GetWorkArea(bounds);
    auto const size = GetSize(bounds);
    // On a work area from 0 to 1920, a window 800 wide at 3000 moves to 1120. One that is larger
    // than the work area is aligned with its left or top edge, since that bound is applied last.
    return MakeRect({std::max(std::min(bounds.left, work.right - size.cx), work.left),
                        std::max(std::min(bounds.top, work.bottom - size.cy), work.top)},
        size);
}

// Owned windows hide while their owner is minimised, and so do those that they own themselves.
void ShowOwned(Window const& owner, bool show)
{
    for (auto const& window : Hold(GetRoot().children)) {
        if (window->owner != &owner)
            continue;
        // Hiding marks the windows it takes away, and showing brings back only marked ones, so a
        // window that was hidden for itself stays hidden when the owner returns.
        if (show ? window->hiddenByOwner : window->Is(WS_VISIBLE)) {
            window->style ^= WS_VISIBLE;
            window->hiddenByOwner = !show;
            ShowSurfaceWithOwner(*window, show);
            if (show)
                Invalidate(*window, GetClientArea(*window), true);
            else
                StepBack(*window);
        }
        // What a minimised window owns is hidden on its own account, and must stay so when only
        // the owner further up comes back.
        if (!window->Is(WS_MINIMIZE))
            ShowOwned(*window, show);
    }
}

// The state is WS_MINIMIZE, WS_MAXIMIZE, neither, or both for a window that will be maximised
// again.
void SetState(Window& window, DWORD state)
{
    auto const before = window.style & kStates;
    if (!IsTopLevel(window))
        return;
    if (state == before) {
        if (state == WS_MAXIMIZE) { // as a film it may have filled the screen since then
            SetBounds(window, GetWorkArea(window.bounds));
            MaximiseSurface(window, true);
        }
        return;
    }

    // Swaps just the two state bits. This has to come before SetBounds, because LayOut and
    // SendSize read them: a minimised window gets an empty client area and SIZE_MINIMIZED.
    window.style ^= before ^ state;
    auto bounds = window.bounds;
    // Neither branch runs when a maximised window is minimised with both bits set. Its bounds and
    // the restored ones stay, so that dropping WS_MINIMIZE later makes it maximised again, and a
    // further restore still finds the old place.
    if (before & ~state & WS_MAXIMIZE) {
        bounds = BringIntoSight(window.restored);
    } else if (state & ~before & WS_MAXIMIZE) {
        window.restored = bounds;
        bounds = GetWorkArea(bounds);
    }
    if ((before ^ state) & WS_MINIMIZE)
        MinimiseSurface(window, state & WS_MINIMIZE);
    if ((before ^ state) & WS_MAXIMIZE)
        MaximiseSurface(window, state & WS_MAXIMIZE);
    SetBounds(window, bounds);
    // Owned windows come back if the window was minimised before, and hide if it is now.
    if ((before ^ state) & WS_MINIMIZE)
        ShowOwned(window, before & WS_MINIMIZE);
}

// What a larger rectangle covers beyond a smaller one at the same place.
std::array<RECT, 2> GetStrips(SIZE larger, SIZE smaller)
{
    // One strip lies to the right in full height, the other below in full width; they overlap in
    // the corner. For 100 by 80 over 60 by 50 they are {60, 0, 100, 80} and {0, 50, 100, 80}.
    // Where the second size is the larger one, the strip is inverted and so covers nothing; with a
    // second size of zero both cover everything.
    return {{{smaller.cx, 0, larger.cx, larger.cy}, {0, smaller.cy, larger.cx, larger.cy}}};
}

// The bit must be off before StepBack, whose search for the next active window could otherwise
// find this one again over a disabled owner.
void Hide(Window& window)
{
    // A window that went away with its owner has no WS_VISIBLE, but still goes through here.
    // Clearing the mark keeps ShowOwned from bringing it back with the owner.
    if (!std::exchange(window.hiddenByOwner, false) && !window.Is(WS_VISIBLE))
        return;
    window.style &= ~WS_VISIBLE;
    if (IsTopLevel(window))
        HideSurface(window);
    else if (IsShown(*window.parent))
        Invalidate(*window.parent, window.bounds, true);
    StepBack(window);
}

} // namespace

// A place off all screens gets the work area of the nearest one. GetMonitorInfoW needs the
// structure's size filled in beforehand.
RECT GetWorkArea(RECT const& place)
{
    MONITORINFO screen = {sizeof(MONITORINFO), {}, {}, 0};
    GetMonitorInfoW(MonitorFromRect(&place, MONITOR_DEFAULTTONEAREST), &screen);
    return screen.rcWork;
}

// Bounds are relative to the parent's client area, so the sum goes up to the window without a
// parent, which adds nothing. With a window at 100, 100 whose client area starts at 8, 30, a child
// at 10, 10 without a frame gives 118, 140.
POINT GetClientOrigin(Window const& window)
{
    POINT origin = {0, 0};
    for (auto const* inner = &window; inner->parent; inner = inner->parent)
        origin = origin + GetOrigin(inner->bounds) + GetOrigin(inner->client);
    return origin;
}

void SendSize(Window& window)
{
    auto const size = GetSize(window.client);
    // Both bits may be set at once, and then minimised counts.
    int const state = window.Is(WS_MINIMIZE) ? SIZE_MINIMIZED
        : window.Is(WS_MAXIMIZE)             ? SIZE_MAXIMIZED
                                             : SIZE_RESTORED;
    Send(window, WM_SIZE, state, MAKELPARAM(size.cx, size.cy));
}

MINMAXINFO GetLimits(Window& window)
{
    auto const work = GetWorkArea(window.bounds);
    POINT const least = {GetSystemMetrics(SM_CXMINTRACK), GetSystemMetrics(SM_CYMINTRACK)};
    MINMAXINFO limits = {{}, {GetWidth(work), GetHeight(work)}, GetOrigin(work), least,
        {GetSystemMetrics(SM_CXMAXTRACK), GetSystemMetrics(SM_CYMAXTRACK)}};
    // The handler may overwrite any of the defaults above, so the least track size is enforced
    // only afterwards.
    Send(window, WM_GETMINMAXINFO, 0, reinterpret_cast<LPARAM>(&limits));
    if (window.Is(WS_CAPTION | WS_THICKFRAME)) { // or people could lose hold of its title
        limits.ptMinTrackSize.x = std::max(limits.ptMinTrackSize.x, least.x);
        limits.ptMinTrackSize.y = std::max(limits.ptMinTrackSize.y, least.y);
    }
    return limits;
}

RECT GetFirstBounds(DWORD style, int x, int y, int width, int height)
{
    // Only an ordinary window is given a place and a size.
    RECT bounds = {0, 0, 0, 0};
    if (!(style & (WS_POPUP | WS_CHILD))) {
        auto const work = GetWorkArea(bounds);
        auto const size = GetSize(work);
        // An eighth of the work area stays free on each side: 1920 by 1040 at 0, 0 gives 1440 by
        // 780 at 240, 130.
        bounds = MakeRect(
            {work.left + size.cx / 8, work.top + size.cy / 8}, {size.cx * 3 / 4, size.cy * 3 / 4});
    }
    // x alone decides for both coordinates and width alone for both sizes. A popup or child that
    // asks for the default gets zeros.
    return MakeBounds(x == CW_USEDEFAULT ? GetOrigin(bounds) : POINT{x, y},
        width == CW_USEDEFAULT ? GetSize(bounds) : SIZE{width, height});
}

// Only calculates and sends nothing, so SetBounds can compare old and new before any handler runs.
void LayOut(Window& window, RECT const& bounds)
{
    window.bounds = bounds;
    if (IsTopLevel(window)) {
        window.bounds.right = std::min(bounds.right, bounds.left + kLargestSurface);
        window.bounds.bottom = std::min(bounds.bottom, bounds.top + kLargestSurface);
    }
    window.client = {0, 0, 0, 0};
    if (window.Is(WS_MINIMIZE))
        return;
    auto const frame = GetFrameSizes(window);
    auto const outside = GetSize(window.bounds);
    // The client area never gets a negative size: 10 pixels outside with 8 of frame on either side
    // give a width of 0 at 8.
    window.client = {frame.left, frame.top, std::max(frame.left, outside.cx - frame.right),
        std::max(frame.top, outside.cy - frame.bottom)};
}

void AcceptPlacement(Window& window, Desktop::Placement const& placement)
{
    if (IsEmpty(placement.bounds))
        return; // the program has asked for something else since
    // The bit is flipped here rather than through SetState, which would choose bounds of its own
    // and call MaximiseSurface.
    if (placement.maximised != window.Is(WS_MAXIMIZE)) {
        if (placement.maximised)
            window.restored = placement.restored;
        window.style ^= WS_MAXIMIZE;
        InvalidateFrame(window);
    }
    window.placed = placement.bounds;
    SetBounds(window, placement.bounds);
}

// Lays the window out, moves its surface, invalidates what changed and tells the window last.
// WM_SIZE goes out only if the client size differs, and its handler may place the window anew
// without this call overwriting the result.
void SetBounds(Window& window, RECT const& wanted)
{
    auto const before = window.bounds;
    auto const clientBefore = window.client;
    LayOut(window, wanted);
    auto const bounds = window.bounds;
    auto const size = GetSize(window.client);
    auto const sizeBefore = GetSize(clientBefore);

    auto const origin = GetOrigin(bounds);
    bool const isTopLevel = IsTopLevel(window);
    if (isTopLevel && !window.surface && window.Is(WS_VISIBLE))
        ShowSurface(window, /*activate=*/false); // it was empty
    else if (isTopLevel)
        PlaceSurface(window);
    if (!AreSame(GetSize(before), GetSize(bounds)))
        InvalidateFrame(window);
    if (IsShown(window)) {
        // The pixels stay where they are unless the window moved across them.
        bool const moved = !AreSame(GetOrigin(window.client), GetOrigin(clientBefore))
            || (!isTopLevel && !AreSame(GetOrigin(before), origin));
        // A child that grows from 100 to 120 in width leaves nothing bare in its parent and gains
        // the strip from 100 to 120. If it moved, its whole old place and its whole client area
        // are invalidated.
        for (auto const& left : GetStrips(GetSize(before), moved ? SIZE{} : GetSize(bounds)))
            Invalidate(*window.parent, left + GetOrigin(before), true);
        for (auto const& gained : GetStrips(size, moved ? SIZE{} : sizeBefore))
            Invalidate(window, gained, true);
    }
    if (!AreSame(size, sizeBefore))
        SendSize(window);
}

} // namespace platform

using namespace platform;

BOOL ShowWindow(HWND handle, int command)
{
    auto const window = FindWindow(handle);
    if (!window)
        return FALSE;
    bool const wasVisible = window->Is(WS_VISIBLE);
    if (command == SW_HIDE) {
        Hide(*window);
        return wasVisible;
    }

    // The state is set while a hidden window still lacks WS_VISIBLE. Otherwise SetBounds could
    // show its surface first, and without activation.
    if (command == SW_SHOWMINIMIZED)
        SetState(*window, (window->style & kStates) | WS_MINIMIZE);
    else if (command == SW_SHOWMAXIMIZED)
        SetState(*window, WS_MAXIMIZE);
    else if (command == SW_RESTORE && window->Is(WS_MINIMIZE))
        SetState(*window, window->style & WS_MAXIMIZE);
    else if (command != SW_SHOWNA)
        SetState(*window, 0);

    bool const activates = command != SW_SHOWNA && command != SW_SHOWMINIMIZED;
    if (!wasVisible) {
        window->style |= WS_VISIBLE;
        window->hiddenByOwner = false;
        if (IsTopLevel(*window))
            ShowSurface(*window, activates);
        Invalidate(*window, GetClientArea(*window), true);
    }
    if (activates)
        ActivateShown(*window);
    else if (command == SW_SHOWMINIMIZED)
        StepBack(*window);
    // A window hears its size when it is first shown, even if nothing has changed it.
    if (IsTopLevel(*window) && !std::exchange(window->wasShown, true))
        SendSize(*window);
    return wasVisible;
}

BOOL SetWindowPos(HWND handle, HWND insertAfter, int x, int y, int width, int height, UINT flags)
{
    auto const window = FindWindow(handle);
    if (!window)
        return FALSE;

    if (!(flags & SWP_NOZORDER)) {
        Restack(*window, insertAfter);
        RestackSurface(*window);
    }
    // SWP_FRAMECHANGED alone sets the same bounds again, which makes LayOut measure the frame
    // anew.
    if (!(flags & SWP_NOMOVE) || !(flags & SWP_NOSIZE) || flags & SWP_FRAMECHANGED) {
        auto const before = window->bounds;
        SetBounds(*window,
            MakeBounds(flags & SWP_NOMOVE ? GetOrigin(before) : POINT{x, y},
                flags & SWP_NOSIZE ? GetSize(before) : Limit(*window, {width, height})));
    }
    // SW_SHOWNA leaves activation to the separate flag below.
    if (flags & SWP_SHOWWINDOW)
        ShowWindow(handle, SW_SHOWNA);
    if (!(flags & SWP_NOACTIVATE) && MayBeActivated(*window))
        Activate(*window);
    return TRUE;
}

BOOL MoveWindow(HWND handle, int x, int y, int width, int height, BOOL)
{
    return SetWindowPos(handle, nullptr, x, y, width, height, SWP_NOZORDER | SWP_NOACTIVATE);
}

int SetWindowRgn(HWND handle, HRGN regionHandle, BOOL redraw)
{
    auto const window = FindWindow(handle);
    auto const region = Find<RegionObject>(regionHandle);
    if (!window || (regionHandle && (!region || IsTopLevel(*window))))
        return FALSE;
    auto const shape = region ? std::optional(region->region) : std::nullopt;
    // On success the caller's handle is used up, even if the shape stays the same; after a failure
    // above it still belongs to the caller. A null handle takes the shape away.
    DeleteObject(regionHandle);
    if (shape == window->shape)
        return TRUE;
    window->shape = shape;
    if (redraw && IsShown(*window))
        Invalidate(*window->parent, window->bounds, true);
    return TRUE;
}

BOOL GetWindowPlacement(HWND handle, WINDOWPLACEMENT* placement)
{
    auto const window = FindWindow(handle);
    if (!window || placement->length != sizeof(WINDOWPLACEMENT))
        return FALSE;
    *placement = {sizeof(WINDOWPLACEMENT), 0, SW_SHOWNORMAL, {}, {}, window->bounds};
    if (window->Is(WS_MAXIMIZE)) {
        placement->showCmd = SW_SHOWMAXIMIZED;
        placement->rcNormalPosition = window->restored;
    } else if (FillsScreens(*window) && !IsEmpty(window->restored)) {
        placement->rcNormalPosition = window->restored;
    }
    // Comes last, so a minimised window that will be maximised again reports SW_SHOWMINIMIZED
    // along with its restored bounds.
    if (window->Is(WS_MINIMIZE))
        placement->showCmd = SW_SHOWMINIMIZED;
    return TRUE;
}

BOOL SetWindowPlacement(HWND handle, WINDOWPLACEMENT const* placement)
{
    auto const window = FindWindow(handle);
    if (!window || placement->length != sizeof(WINDOWPLACEMENT))
        return FALSE;
    auto const& wanted = placement->rcNormalPosition;
    auto const bounds =
        BringIntoSight(MakeBounds(GetOrigin(wanted), Limit(*window, GetSize(wanted))));
    // A maximised window keeps its size for now, and SetState takes the new bounds when it is
    // restored. Any other gets them before ShowWindow, so that maximising it there saves them as
    // the restored ones.
    if (window->Is(WS_MAXIMIZE))
        window->restored = bounds;
    else
        SetBounds(*window, bounds);
    ShowWindow(handle, static_cast<int>(placement->showCmd));
    return TRUE;
}

BOOL GetWindowRect(HWND handle, RECT* rect)
{
    auto const window = FindWindow(handle);
    if (!window)
        return FALSE;
    *rect = window->bounds;
    if (window->parent)
        *rect = *rect + GetClientOrigin(*window->parent);
    return TRUE;
}

BOOL GetClientRect(HWND handle, RECT* rect)
{
    auto const window = FindWindow(handle);
    if (!window)
        return FALSE;
    *rect = MakeRect({0, 0}, GetSize(window->client));
    return TRUE;
}

// A null handle means the screen. The result is the packed offset, so 0 can mean failure as well
// as no shift.
int MapWindowPoints(HWND from, HWND to, POINT* points, UINT count)
{
    auto const source = FindWindow(from ? from : GetDesktopWindow());
    auto const target = FindWindow(to ? to : GetDesktopWindow());
    if (!source || !target)
        return 0;
    auto const offset = GetClientOrigin(*source) - GetClientOrigin(*target);
    for (auto* point = points; point != points + count; ++point)
        *point = *point + offset;
    return MAKELONG(offset.x, offset.y);
}

BOOL ClientToScreen(HWND handle, POINT* point)
{
    // MapWindowPoints would take a null handle for the desktop, hence the check.
    if (!IsWindow(handle))
        return FALSE;
    MapWindowPoints(handle, nullptr, point, 1);
    return TRUE;
}

BOOL ScreenToClient(HWND handle, POINT* point)
{
    MapWindowPoints(nullptr, handle, point, 1);
    return IsWindow(handle);
}

BOOL IsWindowVisible(HWND handle)
{
    auto const window = FindWindow(handle);
    return window && IsShown(*window);
}

BOOL IsIconic(HWND handle)
{
    auto const window = FindWindow(handle);
    return window && window->Is(WS_MINIMIZE);
}

// Also true for a minimised window that will be maximised again.
BOOL IsZoomed(HWND handle)
{
    auto const window = FindWindow(handle);
    return window && window->Is(WS_MAXIMIZE);
}
