#include "CaptureKeeper.h"
#include "FocusKeeper.h"
#include "InputHooks.h"
#include "KeysInRow.h"
#include "PendingCharacter.h"
#include "PostedTouches.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/ui/GestureEvent.h"
#include "zylui/ui/KeyState.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/OS_Input.h"
#include "zylui/ui/OS_Window.h"
#include "zylui/ui/TouchCapture.h"
#include "zylui/utility/WinConversions.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <utility>

namespace zylui::ui {

using utility::WINtoZYL;
using zylcore::utility::HoldIfCounted;

namespace {

bool isTouchTaken = false; // by a node, of those that are being handled

// Mouse events that the system makes of touches and pens carry a mark; its low 7 bits are free.
PointerEvent::SubType GetSubType()
{
    switch (static_cast<ULong32>(GetMessageExtraInfo()) & ~0x7Fu) {
    case 0xFF515780:
        return PointerEvent::kSubTypeTouch;
    case 0xFF515700:
        return PointerEvent::kSubTypePen;
    default:
        return PointerEvent::kSubTypeMouse;
    }
}

int GetHeldButtons(WPARAM keys)
{
    return ((keys & MK_LBUTTON) ? kLeftButton : 0) | ((keys & MK_MBUTTON) ? kMiddleButton : 0)
        | ((keys & MK_RBUTTON) ? kRightButton : 0);
}

PointT<Long32> GetPoint(LPARAM lParam)
{
    return {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
}

constexpr struct ButtonMessage {
    UINT message;
    PointerEvent::Action action;
    int button;
    int clickCount;
} kButtonMessages[] = {
    {WM_LBUTTONDOWN, PointerEvent::kActionDown, kLeftButton, 1},
    {WM_LBUTTONUP, PointerEvent::kActionUp, kLeftButton, 1},
    {WM_LBUTTONDBLCLK, PointerEvent::kActionDown, kLeftButton, 2},
    {WM_RBUTTONDOWN, PointerEvent::kActionDown, kRightButton, 1},
    {WM_RBUTTONUP, PointerEvent::kActionUp, kRightButton, 1},
    {WM_RBUTTONDBLCLK, PointerEvent::kActionDown, kRightButton, 2},
    {WM_MBUTTONDOWN, PointerEvent::kActionDown, kMiddleButton, 1},
    {WM_MBUTTONUP, PointerEvent::kActionUp, kMiddleButton, 1},
    {WM_MBUTTONDBLCLK, PointerEvent::kActionDown, kMiddleButton, 2},
};

// At least one whole notch for any turn
int GetWheelSteps(WPARAM wParam)
{
    constexpr int kNotch = 120;
    int const delta = GET_WHEEL_DELTA_WPARAM(wParam);
    int const steps = delta / kNotch;
    return steps != 0 || delta == 0 ? steps : delta > 0 ? 1 : -1;
}

MouseEvent MakeMouseEvent(PointerEvent::Action action, int buttons, int clickCount,
    PointT<float> const& position, OS_Event const& event, PointT<Long32> const& wheelDelta = {0, 0})
{
    return {action, buttons, clickCount, position, utility::GetRecentEventModKeys(), event,
        wheelDelta, GetSubType()};
}

void AskForMouseLeave(HWND window)
{
    TRACKMOUSEEVENT request = {sizeof request, TME_LEAVE, window, HOVER_DEFAULT};
    TrackMouseEvent(&request);
}

// Of two presses in a row. A finger is never quite still.
bool AreNear(PointT<Long32> const& one, PointT<Long32> const& other)
{
    int const share = GetSubType() == PointerEvent::kSubTypeTouch ? 1 : 2;
    return std::abs(one.x - other.x) <= GetSystemMetrics(SM_CXDOUBLECLK) / share
        && std::abs(one.y - other.y) <= GetSystemMetrics(SM_CYDOUBLECLK) / share;
}

// The window under a point of the screen that takes input there, else the one that got the message.
OS_Window* GetTarget(PointT<Long32> screenPoint, OS_Window* receiver)
{
    OS_Window* const window = OS_Window::GetWindowFromMouse(screenPoint);
    return window && IsWindowEnabled(window->GetPlatformWindow()) ? window : receiver;
}

} // namespace

PointT<Long32> GetGlobalMousePosition()
{
    POINT position = {};
    GetCursorPos(&position);
    return WINtoZYL(position);
}

// Mouse

bool OS_Window::UI_DispatchMouseEventFromOS(OS_Event* event)
{
    switch (event->GetMsg()) {
    case WM_MOUSELEAVE:
        HandleMouseLeave_(*event);
        return true;
    case WM_MOUSEMOVE:
        return HandleMouseMove_(*event);
    case WM_MOUSEWHEEL:
    case WM_MOUSEHWHEEL:
        return HandleMouseWheel_(*event);
    default:
        break;
    }

    auto const known = std::find_if(std::begin(kButtonMessages), std::end(kButtonMessages),
        [=](ButtonMessage const& each) { return each.message == event->GetMsg(); });
    if (known == std::end(kButtonMessages))
        return false;
    auto const keepAlive = HoldIfCounted(this);
    AskForMouseLeave(mWindow); // there may have been no move
    PointT<Long32> const point = GetPoint(event->GetLParam());
    PointT<float> const position(point);
    if (known->action == PointerEvent::kActionDown) {
        CaptureKeeper::Get().NotePress();
        // Something else may have come under the mouse since it moved last.
        UI_UpdateMouseOverState(
            MakeMouseEvent(PointerEvent::kActionMouseOver, known->button, 0, position, *event));
        UI_SilenceToolTip();
        FocusKeeper::Get().HandlePress(*this);
    }
    int const clicks = UI_GetClickCount(known->clickCount, known->action, known->button, point);
    return UI_DispatchPointerEvent(
        MakeMouseEvent(known->action, known->button, clicks, position, *event), true);
}

bool OS_Window::HandleMouseMove_(OS_Event const& event)
{
    auto const keepAlive = HoldIfCounted(this);
    PointT<Long32> const point = GetPoint(event.GetLParam());
    PointT<float> const position(point);
    int const buttons = GetHeldButtons(event.GetWParam());

    AskForMouseLeave(mWindow);
    MouseEvent const over =
        MakeMouseEvent(PointerEvent::kActionMouseOver, buttons, 0, position, event);
    UI_UpdateMouseOverState(over);

    // A newer move makes this one worthless, unless a button went down or came up before it.
    MSG next;
    if (PeekMessageW(&next, event.GetHWnd(), WM_MOUSEMOVE, WM_MOUSEHWHEEL, PM_NOREMOVE)
        && next.message == WM_MOUSEMOVE)
        return false;

    int const clicks = UI_GetClickCount(0, PointerEvent::kActionMove, buttons, point);
    return UI_DispatchPointerEvent(MouseEvent(PointerEvent::kActionMove, buttons, clicks, position,
                                       over.GetModKey(), event, {0, 0}, over.GetSubType()),
        true);
}

bool OS_Window::HandleMouseWheel_(OS_Event const& event)
{
    PointT<Long32> const screenPoint = GetPoint(event.GetLParam());
    OS_Window* const target = GetTarget(screenPoint, this);
    auto const keepAlive = HoldIfCounted(target);

    bool const horizontal = event.GetMsg() == WM_MOUSEHWHEEL;
    int const steps = GetWheelSteps(event.GetWParam());
    PointT<Long32> const delta = horizontal ? PointT<Long32>(-steps, 0) : PointT<Long32>(0, steps);
    int const buttons = horizontal ? 0 : GetHeldButtons(event.GetWParam());
    int const clicks =
        target->UI_GetClickCount(0, PointerEvent::kActionWheel, buttons, screenPoint);
    return target->UI_DispatchPointerEvent(
        MakeMouseEvent(PointerEvent::kActionWheel, buttons, clicks,
            target->UI_GlobalToLocalF(PointT<float>(screenPoint)), event, delta),
        false);
}

void OS_Window::HandleMouseLeave_(OS_Event const& event)
{
    PointT<Long32> screenPoint = GetGlobalMousePosition();
    OS_Window* const entered = GetWindowFromMouse(screenPoint);
    UI_Node* const leaf = UI_GetMouseOverLeafNode();
    if (!entered && !leaf)
        return;
    // What is around a field is left with it, and so is another window that a drag went over.
    UI_Node* const target = entered ? entered : leaf->UI_GetRootNode();
    auto const keepAlive = HoldIfCounted(target);
    MouseEvent const over = MakeMouseEvent(PointerEvent::kActionMouseOver, 0, 0,
        target->UI_GlobalToLocalF(PointT<float>(screenPoint)), event);
    if (entered)
        entered->UI_UpdateMouseOverState(over);
    else
        UI_MouseExited(&over, target);
}

int OS_Window::UI_GetClickCount(
    int clickCount, PointerEvent::Action action, int buttons, PointT<Long32> const& point)
{
    auto const isButton = [](PointerEvent::Action a) {
        return a == PointerEvent::kActionDown || a == PointerEvent::kActionUp;
    };
    auto const now = utility::OS_Time::GetLastMessageTime();
    bool const inTime =
        mLastEventTime.IsValid() && now - mLastEventTime < GetDoubleClickTime() * 0.001;
    if (!inTime)
        mClickCount = 1; // the next press does not go on with what was before
    if (inTime && isButton(mLastAction)) {
        bool const isNear = AreNear(point, mLastPressPoint);
        if (action == PointerEvent::kActionMove && (mClickCount <= 2 || isNear))
            return mClickCount;

        // The system counts to two. A press elsewhere begins anew.
        if (buttons == mLastButtons && mClickCount != 1) {
            if (action == PointerEvent::kActionUp)
                clickCount = mClickCount;
            else if (action == PointerEvent::kActionDown && isNear)
                clickCount = mClickCount + 1;
        }
    }

    mLastEventTime = now;
    mLastAction = action;
    mLastButtons = buttons;
    if (action == PointerEvent::kActionDown) {
        mLastPressPoint = point;
        mClickCount = clickCount;
    }
    return clickCount;
}

// Keyboard

namespace {

// Any program may send a character that is none.
KeyboardEvent::Action GetKeyAction(OS_Event const& event)
{
    constexpr WPARAM kLastCharacter = 0x10FFFF;
    switch (event.GetMsg()) {
    case WM_KEYDOWN:
    case WM_SYSKEYDOWN:
        return KeyboardEvent::kActionKeyDown;
    case WM_KEYUP:
    case WM_SYSKEYUP:
        return KeyboardEvent::kActionKeyUp;
    case WM_CHAR:
    case WM_SYSCHAR:
        return event.GetWParam() > kLastCharacter ? KeyboardEvent::kActionNone
                                                  : KeyboardEvent::kActionChar;
    case WM_DEADCHAR:
    case WM_SYSDEADCHAR:
        return KeyboardEvent::kActionDeadChar;
    default:
        return KeyboardEvent::kActionNone;
    }
}

} // namespace

bool OS_Window::UI_DispatchKeyboardEventFromOS(OS_Event* event)
{
    if (GetKeyAction(*event) == KeyboardEvent::kActionNone)
        return true;
    // Modifier keys may have a tip of their own, or go with a click.
    WPARAM const key = event->GetWParam();
    if (event->GetMsg() == WM_KEYDOWN && key != VK_SHIFT && key != VK_CONTROL
        && key != VK_CAPITAL) {
        UI_SilenceToolTip();
        // Once, or an owner who hears of it and makes all anew would have the key go in circles.
        static bool isSentOn = false;
        if (!std::exchange(isSentOn, false) && KeysInRow::Get().Recall(/*bringsIntoView=*/true)
            && GetFocus() != event->GetHWnd()) {
            DiscardPendingCharacter(); // it is for a field there
            isSentOn = PostMessageW(GetFocus(), WM_KEYDOWN, key, event->GetLParam());
            return isSentOn;
        }
    }
    if (event->GetMsg() == WM_KEYDOWN || event->GetMsg() == WM_SYSKEYDOWN)
        FocusKeeper::Get().HandlePress(*this);
    UI_Node* const leaf = UI_GetKeyboardFocusLeafNode();
    return UI_DispatchKeyboardEvent(leaf ? leaf : this, UI_GetKeyboardEventFromOSEvent(event));
}

bool UI_IsKeyboardOSEvent(OS_Event const* event)
{
    return event->GetMsg() >= WM_KEYDOWN && event->GetMsg() <= WM_SYSDEADCHAR;
}

namespace {

// With Num Lock on, Shift turns the keypad's digits into the navigation keys below them; they are
// meant as digits. 0 for other keys.
int FindDigitKey(int navigationKey)
{
    constexpr int kBelow[] = {
        VK_INSERT, VK_END, VK_DOWN, VK_NEXT, VK_LEFT, VK_CLEAR, VK_RIGHT, VK_HOME, VK_UP, VK_PRIOR};
    auto const* const found = std::find(std::begin(kBelow), std::end(kBelow), navigationKey);
    if (found != std::end(kBelow))
        return VK_NUMPAD0 + static_cast<int>(found - kBelow);
    return navigationKey == VK_DELETE ? VK_DECIMAL : 0;
}

constexpr LPARAM kExtended = 1 << 24;

// Some keys have the code of another one behind that prefix.
UINT GetScanCode(LPARAM lParam)
{
    return static_cast<UINT>((lParam >> 16 & 0xFF) | (lParam & kExtended ? 0xE000 : 0));
}

// What a key types, whatever Ctrl and Alt make of it
wchar_t GetTyped(UINT key, UINT scanCode)
{
    constexpr UINT kKeepAccent = 4; // for the next letter
    constexpr BYTE kHeld = 0x80;
    std::array<BYTE, 256> states = {};
    states[VK_SHIFT] = utility::IsKeyDown(VK_SHIFT, false) ? kHeld : 0;
    states[VK_CONTROL] = states[VK_MENU] = utility::IsKeyDown(VK_RMENU, false) ? kHeld : 0; // AltGr
    states[VK_CAPITAL] = utility::IsKeyToggled(VK_CAPITAL);
    std::array<wchar_t, 4> text = {};
    ToUnicode(
        key, scanCode, states.data(), text.data(), static_cast<int>(text.size()), kKeepAccent);
    return text.front();
}

} // namespace

KeyboardEvent UI_GetKeyboardEventFromOSEvent(OS_Event const* event)
{
    constexpr LPARAM kRepeated = 1 << 30;
    LPARAM const lParam = event->GetLParam();
    KeyboardEvent::Action const action = GetKeyAction(*event);
    bool const isKey =
        action == KeyboardEvent::kActionKeyDown || action == KeyboardEvent::kActionKeyUp;
    Flags<unsigned char> modifiers = utility::GetRecentEventModKeys();

    int key = -1;
    wchar_t character = 0;
    wchar_t typed = 0;
    if (isKey) {
        key = static_cast<int>(event->GetWParam());
        character = static_cast<wchar_t>(MapVirtualKeyW(static_cast<UINT>(key), MAPVK_VK_TO_CHAR));
        typed = GetTyped(static_cast<UINT>(key), GetScanCode(lParam));
    } else if (action != KeyboardEvent::kActionNone) {
        character = static_cast<wchar_t>(event->GetWParam());
        key = static_cast<int>(MapVirtualKeyW(GetScanCode(lParam), MAPVK_VSC_TO_VK));
        if (utility::IsKeyDown(VK_RMENU, false))
            modifiers.Clear(kModKeyControl); // AltGr comes as Ctrl and Alt
        bool const isControlCharacter = character < 32 || character == 127;
        if (modifiers.IsSet(kModKeyControl) && isControlCharacter)
            character = static_cast<wchar_t>(key);
    }

    if ((lParam & kExtended) && key != VK_SHIFT && key != VK_CONTROL && key != VK_MENU)
        key = -key;
    if (int const digit = isKey && utility::IsKeyToggled(VK_NUMLOCK) ? FindDigitKey(key) : 0) {
        key = digit;
        character = typed =
            static_cast<wchar_t>(MapVirtualKeyW(static_cast<UINT>(key), MAPVK_VK_TO_CHAR));
        modifiers.Set(kModKeyShift);
    }
    if (inputHooks.played.key == key && inputHooks.played.text) {
        (isKey ? typed : character) = inputHooks.played.text;
        if (action == KeyboardEvent::kActionKeyUp)
            inputHooks.played = {};
    }
    bool const repeat = action != KeyboardEvent::kActionKeyUp && (lParam & kRepeated) != 0;
    auto const code = static_cast<short>(key);
    if (!isKey) // a character has the code of its key, whatever Shift makes of that
        return {action, character, code, modifiers, repeat, *event};
    return {action, character, typed, code, modifiers, repeat, *event};
}

KeyboardEvent UI_GetKeyboardEventsFromOSEvent(OS_Event const* event, KeyboardEvent*)
{
    return UI_GetKeyboardEventFromOSEvent(event);
}

// Touches and gestures

bool OS_Window::UI_DispatchGestureFromOS(OS_Event* event)
{
    switch (event->GetMsg()) {
    case WM_TOUCH:
        return HandleTouch_(*event);
    case WM_GESTURE:
        return HandleGesture_(*event);
    default:
        return HandleFlick_(*event);
    }
}

bool OS_Window::HandleTouch_(OS_Event const& event)
{
    constexpr UINT kMostTouches = 256;
    auto const handle = reinterpret_cast<HTOUCHINPUT>(event.GetLParam());
    UINT const count = std::min<UINT>(LOWORD(event.GetWParam()), kMostTouches);
    std::vector<TOUCHINPUT> inputs(count);
    if (!GetTouchInputInfo(handle, count, inputs.data(), sizeof(TOUCHINPUT)))
        return false;

    MultiTouchEvent::TouchMap touches;
    for (TOUCHINPUT const& input : inputs) {
        auto const has = [&](DWORD flag) { return (input.dwFlags & flag) != 0; };
        PointerEvent::Action const action = has(TOUCHEVENTF_DOWN) ? PointerEvent::kActionDown
            : has(TOUCHEVENTF_MOVE)                               ? PointerEvent::kActionMove
            : has(TOUCHEVENTF_UP)                                 ? PointerEvent::kActionUp
            : has(TOUCHEVENTF_INRANGE)                            ? PointerEvent::kActionHover
                                                                  : PointerEvent::kActionNone;
        PointT<float> const position(
            static_cast<float>(input.x) / 100, static_cast<float>(input.y) / 100);
        auto const id = static_cast<int>(input.dwID);
        touches.emplace(id,
            TouchEvent(action, position, utility::GetRecentEventModKeys(), event, id,
                has(TOUCHEVENTF_PRIMARY), has(TOUCHEVENTF_NOCOALESCE), has(TOUCHEVENTF_PALM),
                PointerEvent::kSubTypeTouch));
    }
    if (touches.empty())
        return false;
    isTouchTaken = false;
    UI_DispatchTouchEvent(MultiTouchEvent(touches.begin()->second, touches));

    // A finger that no node takes as it goes down is the mouse until it comes up, wherever it
    // moves. The system makes that of it, and knows which one it was.
    bool const isForSystem = std::any_of(touches.begin(), touches.end(), [](auto const& touch) {
        return touch.second.GetAction() != PointerEvent::kActionDown
            || !(isTouchTaken
                || CaptureKeeper::Get().FindActive<TouchCapture>(
                    CaptureKeeper::kTouch, touch.first));
    });
    if (!isForSystem)
        CloseTouchInputHandle(handle);
    return !isForSystem;
}

bool OS_Window::HandleGesture_(OS_Event const& event)
{
    auto const handle = reinterpret_cast<HGESTUREINFO>(event.GetLParam());
    GESTUREINFO info = {};
    info.cbSize = sizeof info;
    if (!GetGestureInfo(handle, &info))
        return false;

    PointT<Long32> const screenPoint(info.ptsLocation.x, info.ptsLocation.y);
    OS_Window* const target = GetTarget(screenPoint, this);
    auto const keepAlive = HoldIfCounted(target);
    PointT<float> const position = target->UI_GlobalToLocalF(PointT<float>(screenPoint));
    auto const modifiers = utility::GetRecentEventModKeys();
    auto const amount = static_cast<ULong32>(info.ullArguments);
    bool const begins = info.dwFlags == GF_BEGIN;

    std::unique_ptr<GestureEvent> gesture;
    switch (info.dwID) {
    case GID_BEGIN:
    case GID_END:
        gesture = std::make_unique<GestureEvent>(info.dwID == GID_BEGIN
                ? PointerEvent::kActionGestureBegin
                : PointerEvent::kActionGestureEnd,
            position, modifiers, event, PointerEvent::kSubTypeMouse);
        break;
    case GID_ZOOM: {
        ULong32 const last = std::exchange(mLastZoomDistance, amount);
        if (!begins && last != 0)
            gesture = GestureEvent::CreateMagnifyGestureEvent(PointerEvent::kActionMagnify,
                position, modifiers, event, PointerEvent::kSubTypeMouse,
                static_cast<float>(amount) / static_cast<float>(last) - 1);
        break;
    }
    case GID_PAN:
        if (!begins)
            gesture = GestureEvent::CreateScrollGestureEvent(PointerEvent::kActionScroll, position,
                modifiers, event, PointerEvent::kSubTypeMouse, mLastGesturePoint - screenPoint);
        break;
    case GID_ROTATE: {
        // The whole range of the number is two turns.
        constexpr double kDegrees = 720.0 / 65535.0;
        ULong32 const last = std::exchange(mLastRotation, amount);
        if (!begins)
            gesture = GestureEvent::CreateRotateGestureEvent(PointerEvent::kActionRotate, position,
                modifiers, event, PointerEvent::kSubTypeMouse,
                static_cast<float>((static_cast<double>(amount) - last) * kDegrees));
        break;
    }
    default:
        break;
    }
    mLastGesturePoint = screenPoint;
    if (!gesture)
        return false;
    bool handled = true;
    zylcore::utility::ScAtEnd const close([&] {
        if (handled) // else the default handling does
            CloseGestureInfoHandle(handle);
    });
    return handled = target->UI_DispatchPointerEvent(*gesture, true);
}

bool OS_Window::HandleFlick_(OS_Event const& event)
{
    PointT<Long32> const screenPoint = GetPoint(event.GetLParam());
    OS_Window* const target = GetTarget(screenPoint, this);
    auto const keepAlive = HoldIfCounted(target);

    GestureEvent::SwipeDirection direction = GestureEvent::kSwipeRight;
    switch (event.GetWParam() >> 5 & 7) {
    case 2:
        direction = GestureEvent::kSwipeUp;
        break;
    case 4:
        direction = GestureEvent::kSwipeLeft;
        break;
    case 6:
        direction = GestureEvent::kSwipeDown;
        break;
    default: // to the right, and the diagonal ones
        break;
    }
    auto const gesture = GestureEvent::CreateSwipeGestureEvent(PointerEvent::kActionSwipe,
        target->UI_GlobalToLocalF(PointT<float>(screenPoint)), utility::GetRecentEventModKeys(),
        event, PointerEvent::kSubTypeMouse, direction);
    return target->UI_DispatchPointerEvent(*gesture, true);
}

void OS_Window::DispatchTouchEventToNode(
    MultiTouchEvent const& event, boost::intrusive_ptr<UI_Node> node)
{
    HWND window = nullptr;
    if (node) {
        OS_Window const* target = dynamic_cast<OS_Window*>(node.get());
        if (!target)
            target = FindParentNodeOfType<OS_Window>(node.get(), true);
        window = target ? target->GetPlatformWindow() : nullptr;
    } else {
        window = WindowFromPoint(utility::ZYLtoWIN(PointToWholePixels(event.GetPosition())));
        if (!IsWindowEnabled(window))
            window = nullptr;
    }
    if (!window)
        return;

    // A window of this thread gets it at once, that of another in its own time.
    OS_Window* const target = UI_GetWindow(window);
    auto const keepAlive = HoldIfCounted(target);
    DWORD process = 0; // other programs have windows of the same class
    GetWindowThreadProcessId(window, &process);
    if (target)
        isTouchTaken |= target->UI_DispatchPointerEvent(event, true);
    else if (process == GetCurrentProcessId() && UI_IsOSWindowType(window))
        PostTouchEvent(window, event);
}

} // namespace zylui::ui
