// Fingers on the screen. A window that registered for them gets touch messages. What it leaves to
// the system, and all in any other window, is served as if the first finger were the left button.

#include "platform/user/window_internal.h"

#include <map>
#include <optional>

namespace platform {
namespace {

using Event = Desktop::Event;

constexpr auto kRegistered = L"zylui.touch";

struct TouchInput : HandleObject {
    TOUCHINPUT const input;
    Event const event;

    TouchInput(TOUCHINPUT const& made, Event const& reported)
        : input(made)
        , event(reported)
    {
    }
};

struct Gesture : HandleObject {
    GESTUREINFO info;

    explicit Gesture(GESTUREINFO const& made)
        : info(made)
    {
    }
};

struct Finger {
    HWND window; // that was touched; the finger stays with it
    bool primary;
};
std::map<DWORD, Finger> fingers;
std::optional<DWORD> leftToSystem; // the finger that a registered window did not want

void PushPointer(Event event, Event::Type type)
{
    event.type = type;
    event.virtualKey = VK_LBUTTON;
    event.down = event.phase != Event::TouchPhase::Up;
    event.modifiers = Event::kAsBefore;
    event.extraInfo = kFromTouch;
    PushInput(event);
}

void PushLeftButton(Event const& event)
{
    PushPointer(event, Event::Type::PointerMove);
    if (event.phase != Event::TouchPhase::Move)
        PushPointer(event, Event::Type::Button);
}

DWORD GetFlags(Event::TouchPhase phase)
{
    switch (phase) {
    case Event::TouchPhase::Down:
        return TOUCHEVENTF_DOWN | TOUCHEVENTF_INRANGE;
    case Event::TouchPhase::Move:
        return TOUCHEVENTF_MOVE | TOUCHEVENTF_INRANGE;
    default:
        return TOUCHEVENTF_UP;
    }
}

} // namespace

void HandleTouch(Event const& event)
{
    if (event.phase == Event::TouchPhase::Down) {
        bool const primary = fingers.empty();
        fingers[event.touchId] = {FindOwnWindow(event.position), primary};
    }
    auto const found = fingers.find(event.touchId);
    if (found == fingers.end())
        return;
    auto const finger = found->second;
    if (event.phase == Event::TouchPhase::Up)
        fingers.erase(found);

    if (!IsTouchWindow(finger.window, nullptr)) {
        if (finger.primary)
            PushLeftButton(event);
        return;
    }
    TOUCHINPUT input = {};
    input.x = event.position.x * 100;
    input.y = event.position.y * 100;
    input.dwID = event.touchId;
    input.dwFlags = GetFlags(event.phase) | (finger.primary ? TOUCHEVENTF_PRIMARY : 0);
    input.dwTime = event.time;
    auto* const handle = AddHandle(std::make_shared<TouchInput>(input, event));
    if (!PostMessageW(finger.window, WM_TOUCH, 1, reinterpret_cast<LPARAM>(handle)))
        RemoveHandle(handle);
}

void HandleTouchByDefault(HTOUCHINPUT touch)
{
    auto const found = Find<TouchInput>(touch);
    if (!found)
        return;
    RemoveHandle(touch);
    Event const& event = found->event;
    if (event.phase == Event::TouchPhase::Down && found->input.dwFlags & TOUCHEVENTF_PRIMARY)
        leftToSystem = event.touchId;
    if (leftToSystem != event.touchId)
        return;
    PushLeftButton(event);
    if (event.phase == Event::TouchPhase::Up)
        leftToSystem.reset();
}

void PostGesture(HWND window, GESTUREINFO info)
{
    info.cbSize = sizeof info;
    info.hwndTarget = window;
    auto* const handle = AddHandle(std::make_shared<Gesture>(info));
    PostMessageW(window, WM_GESTURE, info.dwID, reinterpret_cast<LPARAM>(handle));
}

} // namespace platform

using namespace platform;

BOOL RegisterTouchWindow(HWND window, ULONG flags)
{
    // Not the flags alone: a property of 0 would read as none.
    return SetPropW(window, kRegistered, reinterpret_cast<HANDLE>(std::uintptr_t{flags} + 1));
}

BOOL UnregisterTouchWindow(HWND window)
{
    return RemovePropW(window, kRegistered) != nullptr;
}

BOOL IsTouchWindow(HWND window, ULONG* flags)
{
    auto const registered = reinterpret_cast<std::uintptr_t>(GetPropW(window, kRegistered));
    if (registered && flags)
        *flags = static_cast<ULONG>(registered - 1);
    return registered != 0;
}

BOOL GetTouchInputInfo(HTOUCHINPUT touch, UINT count, TOUCHINPUT* inputs, int size)
{
    auto const found = Find<TouchInput>(touch);
    if (!found || !count || size != sizeof(TOUCHINPUT))
        return FALSE;
    *inputs = found->input;
    return TRUE;
}

BOOL CloseTouchInputHandle(HTOUCHINPUT touch)
{
    return Find<TouchInput>(touch) && RemoveHandle(touch);
}

// Gestures are made by tests, which see to it that they send what a window asked for.
BOOL SetGestureConfig(HWND window, DWORD, UINT, GESTURECONFIG*, UINT size)
{
    return IsWindow(window) && size == sizeof(GESTURECONFIG);
}

BOOL GetGestureInfo(HGESTUREINFO gesture, GESTUREINFO* info)
{
    auto const found = Find<Gesture>(gesture);
    if (!found || info->cbSize != sizeof(GESTUREINFO))
        return FALSE;
    *info = found->info;
    return TRUE;
}

BOOL CloseGestureInfoHandle(HGESTUREINFO gesture)
{
    return Find<Gesture>(gesture) && RemoveHandle(gesture);
}
