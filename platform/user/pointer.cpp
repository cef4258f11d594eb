// The way of pointer input to its window.

#include "platform/gdi/drawing.h"
#include "platform/user/window_internal.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

namespace platform {
namespace {

using Event = Desktop::Event;

// Over the frame a message gets a number of its own and carries the hit code. The frame acts on it,
// no window procedure sees it.
constexpr UINT kToFrame = 0xA0 - WM_MOUSEMOVE;

HWND capture = nullptr;
std::optional<unsigned> followed; // a loop has it: the turn in which that came for a message last
HWND tracked = nullptr; // wants to know when the pointer leaves
std::optional<HWND> pointed; // by the last event without capture; none: outside of all windows

struct Press {
    HWND window = nullptr;
    HWND topLevel = nullptr; // around that one
    UINT message = 0;
    UINT button = 0; // by virtual key
    DWORD time = 0;
    POINT position = {};
};
Press lastPress;

// The deepest window at a point of a window's client area, or that window. A disabled child leaves
// the point to its parent; a disabled top-level window is found, so that nothing behind it is.
Window& FindAt(Window& window, POINT point)
{
    for (auto* const child : window.children) {
        if (!child->Is(WS_VISIBLE) || child->Is(WS_MINIMIZE) || IsClickThrough(*child)
            || !Contains(child->bounds, point))
            continue;
        if (child->shape && !GetCovered(*child).Overlaps(MakeRect(point, {1, 1})))
            continue;
        if (child->Is(WS_DISABLED))
            return IsTopLevel(*child) ? *child : window;
        auto const inner = point - GetOrigin(child->bounds);
        return Contains(child->client, inner) ? FindAt(*child, inner - GetOrigin(child->client))
                                              : *child;
    }
    return window;
}

UINT GetMessageNumber(Event const& event)
{
    if (event.type == Event::Type::PointerMove || event.type == Event::Type::PointerLeft)
        return WM_MOUSEMOVE;
    if (event.type == Event::Type::Wheel)
        return event.wheelX ? WM_MOUSEHWHEEL : WM_MOUSEWHEEL;
    auto const press = event.virtualKey == VK_LBUTTON ? WM_LBUTTONDOWN
        : event.virtualKey == VK_RBUTTON              ? WM_RBUTTONDOWN
                                                      : WM_MBUTTONDOWN;
    return press + !event.down;
}

// The window that input there is for. None over the desktop and over a disabled window.
std::shared_ptr<Window> FindTarget(POINT screen)
{
    auto& found = FindAt(GetRoot(), screen);
    return &found == &GetRoot() || found.Is(WS_DISABLED) ? nullptr : found.shared_from_this();
}

HWND FindTopLevel(HWND handle)
{
    auto const window = FindWindow(handle);
    return window ? GetTopLevel(*window).handle : nullptr;
}

bool IsAtLastPress(Event const& event)
{
    constexpr int kMissOfFinger = 5; // which is never quite still
    int const miss = event.extraInfo == kFromTouch ? ToPixels(kMissOfFinger)
                                                   : GetSystemMetrics(SM_CXDOUBLECLK) / 2;
    auto const distance = event.position - lastPress.position;
    return std::max(std::abs(distance.x), std::abs(distance.y)) <= miss;
}

bool FollowsLastPress(Event const& press)
{
    return lastPress.window && press.virtualKey == lastPress.button
        && press.time - lastPress.time <= GetDoubleClickTime() && IsAtLastPress(press);
}

// The second press of a double click belongs to the window that got the first, not to the one that
// opened under the pointer meanwhile, or came to light there.
bool IsMeantForAnotherWindow(Event const& press, HWND window)
{
    return FollowsLastPress(press) && FindTopLevel(window) != lastPress.topLevel;
}

bool CompletesDoubleClick(Event const& press, MSG const& message)
{
    bool const isSecond = FollowsLastPress(press) && message.hwnd == lastPress.window
        && message.message == lastPress.message;
    lastPress = {message.hwnd, FindTopLevel(message.hwnd), message.message, press.virtualKey,
        press.time, press.position};
    if (isSecond)
        lastPress = {}; // a third press is an ordinary one
    return isSecond;
}

// False when the press was only meant to activate the window, or not even that.
bool ActivateByPress(Window& window, LPARAM hitAndMessage)
{
    auto const top = GetTopLevel(window).shared_from_this();
    if (top->handle == GetActiveWindow())
        return true;
    auto const answer =
        Send(window, WM_MOUSEACTIVATE, reinterpret_cast<WPARAM>(top->handle), hitAndMessage);
    if (answer != MA_NOACTIVATE && answer != MA_NOACTIVATEANDEAT && MayBeActivated(*top))
        Activate(*top, ActivatedBy::Click);
    else
        EndLeftPress();
    // Whoever hears of it may open a dialog over the window.
    return answer != MA_NOACTIVATEANDEAT && MayHaveFocus(*top);
}

// To the dialog that people have to answer before, which may lie behind
void LeadFromDisabled(Window& window)
{
    Desktop::Get().Beep();
    ActivateShown(window);
}

// Who follows the pointer loses it when people press or let go while another loop runs, such as
// that of a message that came up meanwhile.
bool EndsFollowing(Event const& event)
{
    return event.type == Event::Type::Button && GetCapture() && followed
        && followed != CountTurns();
}

// Nobody holds the pointer over that window, or over none. The one it has left hears of that.
void Hover(Window* window, HWND handle, int hit)
{
    if (tracked && (handle != tracked || hit != HTCLIENT))
        PostMessageW(std::exchange(tracked, nullptr), WM_MOUSELEAVE, 0, 0);
    pointed = handle;
    HoverFrame(window, hit);
}

// A press first activates its window, and a frame acts by itself. Answers whether the event is for
// what lies in the frame.
bool PassFrame(Window& window, Event const& event, int hit, bool isPress, bool isDouble)
{
    auto const hitAndMessage = MAKELPARAM(hit, GetMessageNumber(event));
    if (isPress && !ActivateByPress(window, hitAndMessage))
        return false;
    // As they came to the window, people were asked something, and let go there.
    if (isPress && GetKeyState(static_cast<int>(event.virtualKey)) >= 0)
        return false;
    Send(window, WM_SETCURSOR, reinterpret_cast<WPARAM>(window.handle), hitAndMessage);
    bool const isOverFrame = hit != HTCLIENT;
    if (isOverFrame && isPress && event.virtualKey == VK_LBUTTON && window.handle)
        PressFrame(window, hit, event.position, isDouble);
    return !isOverFrame;
}

bool IsUnderPointer(Window const& window)
{
    auto const position = Desktop::Get().GetPointer();
    return &FindAt(GetRoot(), position) == &window
        && Contains(MakeRect(GetClientOrigin(window), GetSize(window.client)), position);
}

} // namespace

DWORD GetButtons()
{
    return (GetKeyState(VK_LBUTTON) < 0 ? MK_LBUTTON : 0)
        | (GetKeyState(VK_RBUTTON) < 0 ? MK_RBUTTON : 0)
        | (GetKeyState(VK_MBUTTON) < 0 ? MK_MBUTTON : 0);
}

bool IsOverFrame(MSG const& message)
{
    return message.message >= WM_MOUSEMOVE + kToFrame
        && message.message <= WM_MBUTTONDBLCLK + kToFrame;
}

HWND FindOwnWindow(POINT screen)
{
    auto const& found = FindAt(GetRoot(), screen);
    return &found == &GetRoot() ? nullptr : found.handle;
}

MSG AddressPointer(Event const& event)
{
    MSG message = {nullptr, GetMessageNumber(event), 0, 0, event.time, event.position};
    if (event.type == Event::Type::PointerLeft)
        return message;
    auto target = FindWindow(EndsFollowing(event) ? nullptr : GetCapture());
    if (event.type == Event::Type::Wheel) {
        message.hwnd = GetHandle(target ? target.get() : FindTarget(event.position).get());
        message.lParam = MAKELPARAM(event.position.x, event.position.y);
        return message;
    }

    if (!target) {
        target = FindTarget(event.position);
        if (!target)
            return message;
        auto const hit =
            Send(*target, WM_NCHITTEST, 0, MAKELPARAM(event.position.x, event.position.y));
        if (hit != HTCLIENT) {
            message.message += kToFrame;
            message.wParam = static_cast<WPARAM>(hit);
        }
    }
    auto const inner = event.position - GetClientOrigin(*target);
    message.hwnd = target->handle;
    message.lParam = MAKELPARAM(inner.x, inner.y);
    return message;
}

bool DeliverPointer(Event const& event, MSG& message)
{
    auto const window = FindWindow(message.hwnd);
    if (event.type == Event::Type::Wheel) {
        message.wParam = MAKEWPARAM(GetButtons(), event.wheelX ? event.wheelX : event.wheelY);
        return window != nullptr;
    }

    if (EndsFollowing(event))
        ReleaseCapture();
    bool const isPress = event.type == Event::Type::Button && event.down;
    bool const isFree = !GetCapture();
    if (!isPress && !IsAtLastPress(event))
        ForgetPress(); // that was a drag, or people went away and came back
    int const hit = IsOverFrame(message) ? static_cast<int>(message.wParam) : HTCLIENT;
    if (isFree)
        Hover(window.get(), message.hwnd, hit);
    if (isPress && isFree && IsMeantForAnotherWindow(event, message.hwnd))
        return false;
    if (!window) {
        if (event.type == Event::Type::PointerLeft || !FindOwnWindow(event.position))
            pointed.reset();
        else if (isPress)
            LeadFromDisabled(FindAt(GetRoot(), event.position));
        return false;
    }

    bool const isDouble = isPress && CompletesDoubleClick(event, message);
    if (isFree && !PassFrame(*window, event, hit, isPress, isDouble))
        return false;
    message.wParam = GetButtons();
    if (isDouble && window->type->style & CS_DBLCLKS)
        message.message += WM_LBUTTONDBLCLK - WM_LBUTTONDOWN;
    return window->handle;
}

void ForgetPress()
{
    lastPress = {};
}

bool NoticeNewTarget()
{
    if (!pointed || GetCapture()) // else the desktop need not be asked
        return false;
    auto const position = Desktop::Get().GetPointer();
    if (GetHandle(FindTarget(position).get()) == *pointed)
        return false;
    Event event;
    event.type = Event::Type::PointerMove;
    event.time = Desktop::Get().Ticks();
    event.position = position;
    PushInput(event);
    return true;
}

bool FollowPointer(Window& window, std::function<bool(MSG const&)> const& handles)
{
    SetCapture(window.handle);
    auto const holdsCapture = [&] { return window.handle && GetCapture() == window.handle; };
    auto const goesOn = [&] {
        if (holdsCapture())
            followed = CountTurns() + 1;
        return holdsCapture();
    };
    bool const ended = RunLoop(goesOn, handles);
    if (holdsCapture())
        ReleaseCapture();
    return ended;
}

bool IsInput(MSG const& message)
{
    return (message.message >= WM_KEYFIRST && message.message <= WM_KEYLAST)
        || (message.message >= WM_MOUSEMOVE && message.message <= WM_MOUSEHWHEEL);
}

} // namespace platform

using namespace platform;

HWND WindowFromPoint(POINT point)
{
    auto* const found = FindOwnWindow(point);
    return found && Desktop::Get().IsOverSurface(point) ? found : nullptr;
}

HWND GetCapture()
{
    return IsWindow(capture) ? capture : nullptr;
}

HWND SetCapture(HWND handle)
{
    auto* const previous = GetCapture();
    auto const window = FindWindow(handle);
    if (handle == previous)
        return previous;
    capture = handle;
    followed.reset();
    Desktop::Get().GrabPointer(window && GetTopLevel(*window).surface);
    SendMessageW(previous, WM_CAPTURECHANGED, 0, reinterpret_cast<LPARAM>(handle));
    return previous;
}

BOOL ReleaseCapture()
{
    SetCapture(nullptr);
    return TRUE;
}

BOOL TrackMouseEvent(TRACKMOUSEEVENT* request)
{
    auto const window = FindWindow(request->hwndTrack);
    if (!window || request->cbSize != sizeof(TRACKMOUSEEVENT) || request->dwFlags != TME_LEAVE)
        return FALSE;
    tracked = window->handle;
    if (!GetCapture() && !IsUnderPointer(*window))
        PostMessageW(std::exchange(tracked, nullptr), WM_MOUSELEAVE, 0, 0);
    return TRUE;
}

UINT GetDoubleClickTime()
{
    return Desktop::Get().GetDoubleClickTime();
}

BOOL GetCursorPos(POINT* position)
{
    *position = Desktop::Get().GetPointer();
    return TRUE;
}

BOOL SetCursorPos(int x, int y)
{
    Desktop::Get().MovePointer({x, y});
    return TRUE;
}
