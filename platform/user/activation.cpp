// Which window is active, which one has the focus, and whether the program is in front.

#include "platform/user/window_internal.h"

#include <algorithm>

namespace platform {
namespace {

// A program that has just started may come to the front by itself. Once another one has taken the
// front, the desktop has to give it back.
enum class Place { Starting, InFront, Behind };
Place programPlace = Place::Starting;

HWND active = nullptr;
HWND highlighted = nullptr; // by its frame: the active one, or the last before a menu
HWND focus = nullptr;
HWND resumed = nullptr; // will be active when the program comes back
bool isLeftToOthers = false; // who closed a window and are about to give back the one below
bool isPressLeft = false; // people held a button when they went to another program

HWND IfAlive(HWND window)
{
    return IsWindow(window) ? window : nullptr;
}

// A menu in a window of its own leaves the highlight where it is.
HWND SetActive(HWND next)
{
    auto const isMenu = [](Window const& window) {
        return window.IsEx(WS_EX_NOACTIVATE) && !window.Is(WS_CAPTION);
    };
    auto const window = FindWindow(next);
    if (!window || !isMenu(*window)) {
        for (auto* const handle : {std::exchange(highlighted, next), next}) {
            if (auto const changed = FindWindow(handle))
                InvalidateFrame(*changed);
        }
    }
    return std::exchange(active, next);
}

void TellAll(bool inFront)
{
    for (auto const& window : Hold(GetRoot().children)) {
        if (window->handle)
            Send(*window, WM_ACTIVATEAPP, inFront, 0);
    }
}

void MoveFocus(HWND next)
{
    if (next == GetFocus())
        return;
    CommitDraft();
    auto* const previous = GetFocus();
    focus = next;
    SendMessageW(previous, WM_KILLFOCUS, reinterpret_cast<WPARAM>(next), 0);
    if (focus == next)
        SendMessageW(next, WM_SETFOCUS, reinterpret_cast<WPARAM>(previous), 0);
}

void BringToFront(Window& window)
{
    if (window.owner)
        BringToFront(*window.owner);
    Restack(window, nullptr);
}

bool HasInside(Window const& window, HWND inner)
{
    auto const found = FindWindow(inner);
    return found && IsInside(*found, window);
}

// Where people were last, rather than in a palette that lies above all
Window* FindLastActive(Window const* except)
{
    Window* last = nullptr;
    for (auto* const other : GetRoot().children) {
        bool const isLater = !last || other->lastActive > last->lastActive;
        if (other != except && isLater && MayBeActivated(*other))
            last = other;
    }
    return last;
}

Window* ChooseNextActive(Window const& window)
{
    auto* owner = window.owner;
    while (owner && !owner->Is(WS_VISIBLE)) // as when they close together
        owner = owner->owner;
    auto* const heir = owner ? FindActivatable(*owner) : nullptr;
    bool const isForOthers = !heir && owner && owner->Is(WS_DISABLED);
    isLeftToOthers |= isForOthers;
    return heir || isForOthers ? heir : FindLastActive(&window);
}

// Where people go on who want to be in that window. A dialog may wait for another one over the same
// owner.
Window* FindNextFrom(Window& wanted)
{
    auto* next = FindActivatable(wanted);
    for (auto* window = &wanted; !next && window->Is(WS_DISABLED) && window->owner;) {
        window = window->owner;
        next = FindActivatable(*window);
    }
    return next;
}

// Without a window people can't come back to the program. The next one comes as its first did, such
// as after a picture that shows while it loads.
void StartAnewIfGone()
{
    auto const& all = GetRoot().children;
    bool const isGone = std::none_of(all.begin(), all.end(), [](Window const* window) {
        return window->Is(WS_VISIBLE) && !window->IsEx(WS_EX_NOACTIVATE);
    });
    if (isGone && programPlace == Place::Behind)
        programPlace = Place::Starting;
}

} // namespace

bool MayHaveFocus(Window const& window)
{
    auto const* enabled = &window;
    while (enabled->parent && !(enabled->style & (WS_DISABLED | WS_MINIMIZE)))
        enabled = enabled->parent;
    return enabled == &GetRoot();
}

bool MayBeActivated(Window const& window)
{
    return IsTopLevel(window) && window.Is(WS_VISIBLE) && !window.IsEx(WS_EX_NOACTIVATE)
        && !(window.style & (WS_DISABLED | WS_MINIMIZE));
}

// Palettes that were made meanwhile lie above the dialog, but people have not been there.
Window* FindActivatable(Window& window)
{
    if (MayBeActivated(window))
        return &window;
    if (!window.Is(WS_DISABLED))
        return nullptr;
    Window* last = nullptr;
    for (auto* const other : GetRoot().children) {
        bool const isOver = other->owner == &window && other->Is(WS_VISIBLE);
        auto* const dialog = isOver ? FindActivatable(*other) : nullptr;
        if (dialog && dialog->lastActive > (last ? last->lastActive : 0))
            last = dialog;
    }
    return last;
}

void Activate(Window& window, ActivatedBy by)
{
    auto const keepAlive = window.shared_from_this();
    auto* const next = window.handle;
    if (programPlace == Place::Behind && by == ActivatedBy::Click)
        programPlace = Place::Starting; // the desktop follows, but tells of it later
    static unsigned activations = 0;
    window.lastActive = ++activations;
    TellModal();
    if (programPlace == Place::Behind) {
        resumed = next;
        return;
    }
    auto* const previous = GetActiveWindow();
    if (next == previous)
        return;

    // On record before any message, so that a handler which sets the focus starts no second
    // activation.
    SetActive(next);
    BringToFront(window);
    FocusSurface(window, by);
    if (std::exchange(programPlace, Place::InFront) == Place::Starting)
        TellAll(true);
    SendMessageW(previous, WM_ACTIVATE, WA_INACTIVE, reinterpret_cast<LPARAM>(next));
    if (active == next)
        SendMessageW(next, WM_ACTIVATE, by == ActivatedBy::Click ? WA_CLICKACTIVE : WA_ACTIVE,
            reinterpret_cast<LPARAM>(previous));
    if (GetActiveWindow() == next && !HasInside(window, GetFocus()))
        MoveFocus(next);
}

void StepBack(Window& window)
{
    if (HasInside(window, GetCapture()))
        ReleaseCapture();
    if (!window.handle)
        return;

    if (resumed == window.handle)
        resumed = GetHandle(ChooseNextActive(window));
    if (active == window.handle) {
        if (auto* const next = ChooseNextActive(window)) {
            Activate(*next);
        } else {
            SetActive(nullptr);
            Send(window, WM_ACTIVATE, WA_INACTIVE, 0);
        }
    }
    if (HasInside(window, GetFocus()))
        MoveFocus(IsTopLevel(window) ? nullptr : GetHandle(window.parent));
    StartAnewIfGone();
}

bool LeadPeopleOn()
{
    if (programPlace != Place::InFront || !std::exchange(isLeftToOthers, false))
        return false;
    auto* const next = GetActiveWindow() ? nullptr : FindLastActive(nullptr);
    if (next)
        Activate(*next);
    return next;
}

bool ActivateShown(Window& window)
{
    auto* const next = FindNextFrom(window);
    if (next)
        Activate(*next);
    return next;
}

void HandleFrontGained(Window* chosen)
{
    bool const returns = programPlace == Place::Behind;
    if (returns)
        programPlace = Place::Starting;
    auto* next = chosen ? FindNextFrom(*chosen) : nullptr;
    auto const last = FindWindow(returns && !next ? resumed : nullptr);
    if (last) // even a popup, which has opened meanwhile
        next = last->Is(WS_VISIBLE) && MayHaveFocus(*last) ? last.get() : FindActivatable(*last);
    if (next) {
        // People may have left the chosen one since the desktop told of it.
        bool const leadsOn = next != chosen && (!chosen || HasDesktopFocus(*chosen));
        if (leadsOn && next->handle == GetActiveWindow())
            return FocusSurface(*next, ActivatedBy::Code); // they pressed the owner of a dialog
        return Activate(*next, leadsOn ? ActivatedBy::Code : ActivatedBy::Desktop);
    }
    // Also with windows that are all disabled: whoever waits for people gives them back.
    if (returns && std::exchange(programPlace, Place::InFront) == Place::Starting)
        TellAll(true);
}

void HandleFrontLost()
{
    if (programPlace != Place::InFront)
        return;
    programPlace = Place::Behind;
    isPressLeft = GetButtons() != 0;
    EndMenu();
    if (!GetButtons()) // else people drag something, and go on: only the keys go elsewhere
        ReleaseCapture();
    PostMessageW(nullptr, WM_NULL, 0, 0); // a menu that waits for its end sees it
    resumed = SetActive(nullptr);
    // Whoever hears of it may show a message, within which people come back.
    SendMessageW(resumed, WM_ACTIVATE, WA_INACTIVE, 0);
    if (programPlace == Place::Behind)
        TellAll(false);
    if (programPlace == Place::Behind)
        MoveFocus(nullptr);
    StartAnewIfGone();
}

bool IsBehind()
{
    return programPlace == Place::Behind;
}

bool IsPressLeft()
{
    return IsBehind() && isPressLeft;
}

void EndLeftPress()
{
    isPressLeft = false;
}

bool IsHighlighted(Window const& window)
{
    return window.handle && window.handle == highlighted;
}

HWND GetKeyTarget()
{
    for (HWND const window : {GetFocus(), GetActiveWindow()}) {
        if (window)
            return window;
    }
    return GetCapture(); // a menu over a disabled window
}

} // namespace platform

using namespace platform;

BOOL EnableWindow(HWND handle, BOOL enable)
{
    auto const window = FindWindow(handle);
    if (!window)
        return FALSE;
    bool const wasDisabled = window->Is(WS_DISABLED);
    window->style = enable ? window->style & ~WS_DISABLED : window->style | WS_DISABLED;
    if (IsTopLevel(*window))
        TellModal();
    if (enable)
        return wasDisabled;
    if (HasInside(*window, GetCapture()))
        ReleaseCapture();
    if (HasInside(*window, GetFocus()))
        MoveFocus(nullptr);
    return wasDisabled;
}

BOOL IsWindowEnabled(HWND handle)
{
    auto const window = FindWindow(handle);
    return window && !window->Is(WS_DISABLED);
}

HWND GetActiveWindow()
{
    return IfAlive(active);
}

HWND SetActiveWindow(HWND handle)
{
    auto* const previous = GetActiveWindow();
    auto const window = FindWindow(handle);
    if (!window || !IsTopLevel(*window))
        return nullptr;
    Activate(*window);
    return previous;
}

HWND GetForegroundWindow()
{
    return GetActiveWindow();
}

BOOL SetForegroundWindow(HWND handle)
{
    auto const window = FindWindow(handle);
    if (!window || !IsTopLevel(*window))
        return FALSE;
    if (programPlace == Place::Behind)
        programPlace = Place::Starting;
    Activate(*window);
    return TRUE;
}

HWND GetFocus()
{
    return IfAlive(focus);
}

HWND SetFocus(HWND handle)
{
    auto* const previous = GetFocus();
    auto const window = FindWindow(handle);
    if (handle && (!window || !MayHaveFocus(*window)))
        return nullptr;
    if (window) {
        auto const top = GetTopLevel(*window).shared_from_this();
        Activate(*top);
        if (active != top->handle)
            return nullptr;
    }
    MoveFocus(handle);
    return previous;
}
