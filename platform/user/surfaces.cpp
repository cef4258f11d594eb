// The desktop's side of top-level windows: their surfaces, and what the desktop does to them.

#include "platform/gdi/drawing.h"
#include "platform/user/window_internal.h"

#include <algorithm>
#include <optional>

namespace platform {
namespace {

using Event = Desktop::Event;

Window* FindBySurface(Desktop::Surface surface)
{
    auto const& all = GetRoot().children;
    auto const found = std::find_if(all.begin(), all.end(),
        [&](Window const* window) { return surface && window->surface == surface; });
    return found == all.end() ? nullptr : *found;
}

Desktop::Kind GetKind(Window const& window)
{
    if (!window.IsEx(WS_EX_NOACTIVATE))
        return Desktop::Kind::Normal;
    return IsClickThrough(window) ? Desktop::Kind::Tip : Desktop::Kind::Popup;
}

// A surface keeps the kind it was made with.
void RemakeSurface(Window& window)
{
    DestroySurface(window);
    if (window.Is(WS_VISIBLE)) {
        ShowSurface(window, /*activate=*/false);
        Invalidate(window, GetClientArea(window), true);
    }
}

void CreateSurface(Window& window)
{
    Desktop::SurfaceOptions options;
    options.kind = GetKind(window);
    options.perPixelAlpha = window.hasPicture || window.clearColour;
    options.bounds = window.placed = window.bounds;
    options.owner = window.owner ? window.owner->surface : 0;
    options.title = window.text;
    window.surface = Desktop::Get().Create(options);
    Desktop::Get().SetTopmost(window.surface, window.IsEx(WS_EX_TOPMOST));
    UpdateOpacity(window);
    UpdateClickThrough(window);
}

void TellLimits(Window& window)
{
    window.limitsMayDiffer = false;
    if (GetKind(window) != Desktop::Kind::Normal)
        return;
    SIZE smallest = {0, 0}, largest = {0, 0};
    if (window.Is(WS_THICKFRAME)) {
        auto const limits = GetLimits(window);
        smallest = {limits.ptMinTrackSize.x, limits.ptMinTrackSize.y};
        // As large as the screens is no limit: other screens may come at any time.
        constexpr int kAnySize = 0x7FFF;
        auto const get = [](int size, int metric) {
            return size < GetSystemMetrics(metric) ? size : kAnySize;
        };
        largest = {get(limits.ptMaxTrackSize.x, SM_CXMAXTRACK),
            get(limits.ptMaxTrackSize.y, SM_CYMAXTRACK)};
    }
    if (window.surface)
        Desktop::Get().SetLimits(window.surface, smallest, largest);
}

void PlaceNow(Window& window)
{
    if (FillsScreens(window))
        Desktop::Get().Fill(window.surface, window.bounds);
    else
        Desktop::Get().Place(window.surface, window.bounds);
}

// The desktop minimised a window. It may do so with all that belong together, one by one and in any
// order, and chooses itself who comes to the front.
void MinimiseFamily(Window& window)
{
    if (window.owner)
        return MinimiseFamily(*window.owner);
    if (window.Is(WS_MINIMIZE))
        return;
    auto const active = FindWindow(GetActiveWindow());
    auto const* first = active.get();
    while (first && first->owner)
        first = first->owner;
    if (first == &window)
        HandleFrontLost();
    ShowWindow(window.handle, SW_SHOWMINIMIZED);
}

void CloseMenus()
{
    for (auto const& window : Hold(GetRoot().children)) {
        if (window->handle)
            Send(*window, WM_CANCELMODE, 0, 0);
    }
}

int overtaken = 0; // changes of the focus that waited when the program last wished for it

// What the desktop told before that wish doesn't undo it. What has become of the wish it tells
// later.
void HandleFocusChange(Event const& event, Window* window)
{
    if (overtaken > 0) {
        --overtaken;
        return;
    }
    if (event.type == Event::Type::FocusGained)
        HandleFrontGained(window);
    else
        HandleFrontLost();
}

} // namespace

// One or several, as a film does it, which no panel shall cover
bool FillsScreens(Window const& window)
{
    if (window.Is(WS_CAPTION) || GetKind(window) != Desktop::Kind::Normal)
        return false;
    std::optional<RECT> filled;
    for (auto const& screen : Desktop::Get().GetScreens()) {
        auto const& bounds = screen.bounds;
        auto const common = Intersect(bounds, window.bounds);
        if (IsEmpty(common))
            continue;
        if (!AreSame(common, bounds))
            return false;
        filled = filled ? Unite(*filled, bounds) : bounds;
    }
    return filled && AreSame(*filled, window.bounds);
}

void ShowSurface(Window& window, bool activate)
{
    if (IsEmpty(window.bounds))
        return; // until it has a size
    if (!window.surface)
        CreateSurface(window);
    InvalidateFrame(window);
    TellLimits(window);
    if (!window.surface) // it has gone when it was asked for them
        return;
    TellModal();
    if (window.Is(WS_MAXIMIZE)) {
        Desktop::Get().Place(window.surface, window.restored); // where it goes back to
        Desktop::Get().Maximise(window.surface, true);
    } else {
        PlaceNow(window);
    }
    // Nobody is led away from another program.
    Desktop::Get().Show(window.surface, activate && !IsBehind());
    if (window.Is(WS_MAXIMIZE))
        PlaceNow(window);
    if (window.Is(WS_MINIMIZE))
        Desktop::Get().Minimise(window.surface);
    if (window.handle == GetActiveWindow()) // since it had the focus while it was hidden
        FocusSurface(window, ActivatedBy::Code);
}

void TellOwner(Window& window)
{
    if (window.surface)
        Desktop::Get().SetOwner(window.surface, window.owner ? window.owner->surface : 0);
}

// Each that people have to answer before they can go on in the window below, or that has such a
// window itself. Not the palettes that they may use meanwhile, or the desktop would lead them back
// to one of those.
void TellModal()
{
    for (auto* const window : GetRoot().children) {
        if (!window->surface || !window->owner)
            continue;
        auto const* const next =
            window->owner->Is(WS_DISABLED) ? FindActivatable(*window->owner) : nullptr;
        Desktop::Get().SetModal(window->surface, next && next == FindActivatable(*window));
    }
}

void HideSurface(Window& window)
{
    if (window.surface)
        Desktop::Get().Hide(window.surface);
}

// The window manager does it with those that it manages. They come back as they were, with the keys
// where people had them, and in front of no other program.
void ShowSurfaceWithOwner(Window& window, bool show)
{
    if (GetKind(window) == Desktop::Kind::Normal)
        return;
    if (show)
        ShowSurface(window, /*activate=*/false);
    else
        HideSurface(window);
}

void DestroySurface(Window& window)
{
    if (window.surface)
        Desktop::Get().Destroy(std::exchange(window.surface, 0));
    window.pixels.reset();
    window.changed = {};
}

void PlaceSurface(Window& window)
{
    if (!window.surface || window.Is(WS_MINIMIZE))
        return;
    window.limitsMayDiffer = true; // as at another scale
    if (AreSame(window.placed, window.bounds))
        return;
    window.placed = window.bounds;
    PlaceNow(window);
}

void TellLimits()
{
    auto const& all = GetRoot().children;
    if (std::none_of(all.begin(), all.end(), [](auto* window) { return window->limitsMayDiffer; }))
        return;
    for (auto const& window : Hold(all)) {
        if (window->handle && window->limitsMayDiffer)
            TellLimits(*window);
    }
}

// The window manager keeps owned windows above their owner, but for the popups, which it leaves
// alone.
void RestackSurface(Window& window)
{
    if (!window.surface)
        return;
    Desktop::Get().SetTopmost(window.surface, window.IsEx(WS_EX_TOPMOST));
    auto const& all = GetRoot().children;
    for (auto place = std::find(all.begin(), all.end(), &window) + 1; place != all.begin();) {
        auto const& above = **--place;
        bool const isManaged = GetKind(above) == Desktop::Kind::Normal;
        if (above.surface && above.Is(WS_VISIBLE) && (&above == &window || !isManaged))
            Desktop::Get().Raise(above.surface);
    }
}

void MinimiseSurface(Window& window, bool minimise)
{
    if (!window.surface)
        return;
    if (minimise)
        Desktop::Get().Minimise(window.surface);
    else
        Desktop::Get().Restore(window.surface);
}

void MaximiseSurface(Window& window, bool maximise)
{
    if (!window.surface)
        return;
    TellLimits(window); // window managers maximise none that has one size
    if (!window.surface) // whoever was asked for them has destroyed it
        return;
    Desktop::Get().Maximise(window.surface, maximise);
    window.placed = {}; // that is up to the desktop
}

void FocusSurface(Window& window, ActivatedBy by)
{
    if (!window.surface || by == ActivatedBy::Desktop)
        return;
    overtaken = CountFocusChanges();
    if (by == ActivatedBy::Click)
        Desktop::Get().ExpectFocus(window.surface);
    else
        Desktop::Get().Focus(window.surface);
}

bool HasDesktopFocus(Window const& window)
{
    return window.surface && Desktop::Get().HasFocus(window.surface);
}

void UpdateOpacity(Window& window)
{
    if (window.surface)
        Desktop::Get().SetOpacity(
            window.surface, window.IsEx(WS_EX_LAYERED) ? float(window.opacity) / 255 : 1);
}

void UpdateClickThrough(Window& window)
{
    if (window.surface)
        Desktop::Get().SetClickThrough(window.surface, IsClickThrough(window));
}

void HandleDesktopEvent(Event const& event)
{
    auto* const found = FindBySurface(event.surface);
    auto const window = found ? found->shared_from_this() : nullptr;
    if (event.type == Event::Type::FocusGained || event.type == Event::Type::FocusLost)
        HandleFocusChange(event, window.get());
    else if (event.type == Event::Type::PressedElsewhere)
        CloseMenus();
    else if (event.type == Event::Type::Touch)
        HandleTouch(event);
    else if (event.type >= Event::Type::FilesDragged)
        HandleForeignDrag(event);
    if (!window)
        return;

    switch (event.type) {
    case Event::Type::Exposed:
        PresentAgain(*window);
        break;
    case Event::Type::Moved:
        AcceptPlacement(*window, Desktop::Get().GetPlacement(window->surface));
        break;
    case Event::Type::Minimised:
        MinimiseFamily(*window);
        break;
    case Event::Type::Restored:
        if (window->Is(WS_MINIMIZE))
            ShowWindow(window->handle, SW_RESTORE);
        break;
    case Event::Type::CloseWished:
        if (window->Is(WS_DISABLED)) {
            Desktop::Get().Beep();
            break;
        }
        // A menu or drag ends before the program asks what becomes of its changes.
        ReleaseCapture();
        PostMessageW(nullptr, WM_NULL, 0, 0); // its loop looks up
        PostMessageW(window->handle, WM_SYSCOMMAND, SC_CLOSE, 0); // as by Alt+F4
        break;
    default:
        break;
    }
}

} // namespace platform

using namespace platform;

BOOL SetLayeredWindowAttributes(HWND handle, COLORREF key, BYTE opacity, DWORD flags)
{
    auto const window = FindWindow(handle);
    if (!window || !IsTopLevel(*window) || !window->IsEx(WS_EX_LAYERED))
        return FALSE;
    auto const before = window->clearColour;
    window->clearColour.reset();
    if (flags & LWA_COLORKEY)
        window->clearColour = ToRgb(key);
    if (before != window->clearColour)
        RemakeSurface(*window);
    window->opacity = flags & LWA_ALPHA ? opacity : 255;
    UpdateOpacity(*window);
    return TRUE;
}

BOOL UpdateLayeredWindow(HWND handle, HDC, POINT* position, SIZE* size, HDC source,
    POINT* sourcePosition, COLORREF, BLENDFUNCTION* blend, DWORD flags)
{
    auto const window = FindWindow(handle);
    auto const dc = Find<DeviceContext>(source);
    if (!window || !IsTopLevel(*window) || !window->IsEx(WS_EX_LAYERED) || !dc || !size
        || flags != ULW_ALPHA)
        return FALSE;

    Pixels pixels(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, size->cx, size->cy));
    auto const part = Intersect(MakeRect(*sourcePosition, *size), dc->visible.GetBox());
    for (int y = part.top; y < part.bottom && part.left < part.right; ++y)
        std::copy_n(GetRow(dc->pixels.get(), y) + part.left, GetWidth(part),
            GetRow(pixels.get(), y - sourcePosition->y) + part.left - sourcePosition->x);
    cairo_surface_mark_dirty(pixels.get());

    if (!std::exchange(window->hasPicture, true))
        RemakeSurface(*window);
    window->pixels = std::move(pixels);
    window->opacity = blend->SourceConstantAlpha;
    UpdateOpacity(*window);
    SetBounds(*window, MakeRect(position ? *position : GetOrigin(window->bounds), *size));
    PresentAgain(*window);
    Present();
    return TRUE;
}
