#include "AnsweringPeople.h"
#include "CaptureKeeper.h"
#include "FocusKeeper.h"
#include "GetNativeWindow.h"
#include "InputHooks.h"
#include "OpenerWatch.h"
#include "PostedTouches.h"
#include "PressedRow.h"
#include "TypingKeeper.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/KeyState.h"
#include "zylui/ui/NodeAccessibility.h"
#include "zylui/ui/OS_Input.h"
#include "zylui/ui/OS_NodeTimerData.h"
#include "zylui/ui/OS_Window.h"
#include "zylui/ui/UI_NodeManager.h"
#include "zylui/ui/UI_OSSubViewAdapter.h"
#include "zylui/utility/WinConversions.h"

namespace zylui::ui {

using utility::WINtoZYL;
using zylcore::utility::HoldIfCounted;

namespace {

// What tells the restoring of a minimised window from a change of its size.
HWND sLastMinimized = nullptr;
PointT<Long32> sSizeBeforeMinimizing;

HWND sResizedByUser = nullptr; // there is one at a time

void ConfigureGestures(HWND window)
{
    constexpr DWORD kSingleFingerPans = 0x0E; // and the gutter, which holds back slow pans
    GESTURECONFIG configs[] = {
        {GID_ZOOM, GC_ZOOM, 0},
        {GID_ROTATE, GC_ROTATE, 0},
        {GID_PAN, GC_PAN_WITH_INERTIA, kSingleFingerPans},
        {GID_TWOFINGERTAP, 0, GC_TWOFINGERTAP},
        {GID_PRESSANDTAP, 0, GC_PRESSANDTAP},
    };
    SetGestureConfig(window, 0, static_cast<UINT>(std::size(configs)), configs, sizeof *configs);
}

// Other programs may send anything.
bool IsCanvas(WPARAM given)
{
    return GetDeviceCaps(reinterpret_cast<HDC>(given), LOGPIXELSX) > 0;
}

PointT<Long32> GetClientSize(HWND window)
{
    RECT rect = {};
    GetClientRect(window, &rect);
    return {rect.right, rect.bottom};
}

// What people typed in a window, or in a palette that closes with it, belongs to what the program
// may save now, unless a dialog is cancelled by that. If the window stays, they go on.
bool MayClose(OS_Window& node)
{
    HWND const window = node.GetPlatformWindow();
    HWND const active = GetActiveWindow();
    auto const focused = HoldIfCounted(UI_Node::UI_GetKeyboardFocusLeafNode());
    if (focused && focused->UI_DoPressWhileTyping(&node) != UI_Node::kPressEndsTyping)
        return true;
    OS_Window::UI_EnumerateAllWindows([&](OS_Window* each) {
        auto const keepAlive = HoldIfCounted(each);
        HWND around = each->GetPlatformWindow();
        while (around && around != window)
            around = GetParent(around);
        if (around)
            TypingKeeper::Get().End(each);
        return true;
    });

    bool isLetGo = true;
    if (node.UI_GetParentContainer()) {
        SetFocus(nullptr);
        // Whoever hears of the lost focus may have removed the window already.
        UI_Container* const container = node.UI_GetParentContainer();
        isLetGo = !container || container->ChildRequestRemove(HoldIfCounted(&node));
    }
    UI_Node const* const now = UI_Node::UI_GetKeyboardFocusLeafNode();
    bool const hasGoneUp = focused && (!now || focused->UI_IsChildOf(*now));
    if (hasGoneUp && GetActiveWindow() == active)
        FocusKeeper::Get().ReturnTo(*focused);
    return isLetGo && IsWindow(window);
}

} // namespace

LRESULT CALLBACK OS_Window::StaticOSWindowWndProc(
    HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    LRESULT result = 0;
    bool const finished = zylcore::config::ErrorManager::Get().Run(
        [&] { StaticOSWindowWndProcImpl(window, message, wParam, lParam, &result); });
    return finished ? result : 0;
}

void OS_Window::StaticOSWindowWndProcImpl(
    HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT* result)
{
    if (message == WM_NCDESTROY && sLastMinimized == window)
        sLastMinimized = nullptr;

    OS_Window* node = UI_GetWindow(window);
    if (message == WM_NCCREATE) {
        if (node)
            return; // made up: its pointer is not ours
        auto const* const creation = reinterpret_cast<CREATESTRUCTW const*>(lParam);
        node = static_cast<OS_Window*>(creation->lpCreateParams);
        if (!node)
            return; // no window comes into being
        node->UI_AttachOSWindow(window);
        ConfigureGestures(window);
    }
    if (!node) {
        *result = DefWindowProcW(window, message, wParam, lParam);
        return;
    }

    auto const keepAlive = HoldIfCounted(node);
    if (message == WM_CLOSE && FindParentNodeOfType<UI_OSSubViewAdapter>(node, true))
        return; // such as a text's own: the control around it counts on it
    if (inputHooks.watcher)
        inputHooks.watcher->RecordWindowMessage(*node, message, wParam, lParam);
    if (message == WM_DESTROY)
        TypingKeeper::Get().End(node);
    if (message == WM_CLOSE && !MayClose(*node))
        return;

    // Before a host shows another document, say, in answer to this message
    if (message == WM_ACTIVATE && LOWORD(wParam) != WA_INACTIVE) {
        if (node->IsPressed_(wParam)) // who hears what people typed may make the rows anew
            PressedRow::Get().Expect(*node);
        TypingKeeper::Get().TellBefore(*node);
        if (!IsWindow(window))
            return;
    }

    OS_Event event(window, message, wParam, lParam);
    {
        ScAnswering const answering({window, message, wParam, lParam, 0, {}});
        node->UI_HandleOSEvent(&event);
    }
    if (message == WM_DESTROY) {
        node->UI_DuringClose();
    } else if (message == WM_NCDESTROY) {
        node->UI_DetachOSWindow();
        node->UI_DispatchNodeChange(kNodeChangeNativeWindow);
        node->UI_PostClose();
    }
    *result = event.GetResult();
}

void OS_Window::UI_HandleOSEvent(OS_Event* event)
{
    if (UI_DispatchEvent(event))
        UI_DefaultHandleOSEvent(event);
}

void OS_Window::UI_DefaultHandleOSEvent(OS_Event* event)
{
    if (ClientOSEventFunc const function = UI_GetClientOSEventFunc()) {
        function(event);
        return;
    }
    // By default a turn of the wheel goes on to the window around. Up to the root they had it.
    bool const isWheel = event->GetMsg() == WM_MOUSEWHEEL || event->GetMsg() == WM_MOUSEHWHEEL;
    HWND const window = isWheel ? GetRootWindow(*this) : event->GetHWnd();
    event->SetResult(
        DefWindowProcW(window, event->GetMsg(), event->GetWParam(), event->GetLParam()));
}

bool OS_Window::UI_DispatchEvent(OS_Event* event)
{
    UI_NodeManager* const manager = UI_NodeManager::Get();
    WPARAM const wParam = event->GetWParam();
    LPARAM const lParam = event->GetLParam();

    switch (event->GetMsg()) {
    case WM_SIZE:
        HandleSize_(wParam, lParam);
        return true;
    case WM_ACTIVATE:
        HandleActivate_(event);
        return false;
    case WM_ACTIVATEAPP:
        UI_DefaultHandleOSEvent(event);
        if (manager)
            manager->SetApplicationFrontmost(wParam != 0);
        return false;
    case WM_CANCELMODE:
        popupNews.windowLeft.Tell(*this, nullptr); // for a panel of the desktop or so
        return true;
    case WM_SETFOCUS:
        UI_OSSetFocus(false);
        return true;
    case WM_KILLFOCUS:
        UI_OSKillFocus(reinterpret_cast<HWND>(wParam));
        return true;

    case WM_PAINT:
        return !UI_Paint(event);
    case WM_ERASEBKGND:
        if (!UI_SupportsDrawbot() || !IsCanvas(wParam))
            return true;
        event->SetResult(UI_PaintBackground(event));
        return false;
    case WM_PRINTCLIENT:
        return !IsCanvas(wParam) || !UI_PrintClient(reinterpret_cast<HDC>(wParam));

    case WM_SETCURSOR:
        if (HIWORD(event->GetLParam()) == WM_LBUTTONDOWN && LOWORD(event->GetLParam()) != HTCLIENT)
            popupNews.windowLeft.Tell(*this, nullptr); // for its frame, to move it or so
        return !HandleSetCursor_();
    case WM_MOUSEACTIVATE:
        return HandleMouseActivate_(event);

    case WM_KEYDOWN:
    case WM_KEYUP:
    case WM_CHAR:
    case WM_SYSKEYDOWN:
    case WM_SYSKEYUP:
    case WM_SYSCHAR:
        return !UI_DispatchKeyboardEventFromOS(event);
    case WM_IME_CHAR:
        if (!IsWindowUnicode(event->GetHWnd()))
            return true;
        SendMessageW(event->GetHWnd(), WM_CHAR, wParam, lParam);
        return false;

    case WM_GESTURE:
    case WM_TOUCH:
    case WM_TABLET_FLICK:
        return !UI_DispatchGestureFromOS(event);
    case kTouchEventMessage:
        if (auto const touch = PopPostedTouchEvent(event->GetHWnd(), wParam))
            UI_DispatchPointerEvent(*touch, true);
        return true;

    case WM_MOUSEMOVE:
    case WM_LBUTTONDOWN:
    case WM_LBUTTONUP:
    case WM_LBUTTONDBLCLK:
    case WM_RBUTTONDOWN:
    case WM_RBUTTONUP:
    case WM_RBUTTONDBLCLK:
    case WM_MBUTTONDOWN:
    case WM_MBUTTONUP:
    case WM_MBUTTONDBLCLK:
    case WM_MOUSEWHEEL:
    case WM_MOUSEHWHEEL:
    case WM_MOUSELEAVE:
        return !UI_DispatchMouseEventFromOS(event);
    case WM_CAPTURECHANGED:
        CaptureKeeper::Get().LoseSystemCapture(event->GetHWnd());
        return true;

    case WM_COMMAND:
        HandleCommand_(wParam, lParam);
        return true;
    case WM_SYSCOMMAND:
        if (wParam == SC_MINIMIZE)
            sSizeBeforeMinimizing = GetClientSize(event->GetHWnd());
        if (wParam == SC_CLOSE) // which people may do without coming to the window
            TypingKeeper::Get().TellBefore(*this);
        return true;
    case WM_TIMER:
        TypingKeeper::Get().SendBackNow();
        return !UI_DispatchPossibleTimer(OS_NodeTimerData::Find(wParam));

    case WM_GETOBJECT: {
        LRESULT result = 0;
        if (!accessibility::HandleGetObjectMessage(this, wParam, lParam, &result))
            return true;
        event->SetResult(result);
        return false;
    }

    case WM_GETMINMAXINFO:
        if (!mRequestedStructureRect)
            return true;
        reinterpret_cast<MINMAXINFO*>(lParam)->ptMaxTrackSize =
            utility::ZYLtoWIN(mRequestedStructureRect->GetSize());
        return false;
    case WM_SIZING:
        HandleSizing_(wParam, *reinterpret_cast<RECT*>(lParam));
        return true;
    case WM_ENTERSIZEMOVE:
        sResizedByUser = event->GetHWnd();
        if (manager)
            manager->BeginUserResizing(this, true);
        return true;
    case WM_DESTROY: // no other message will tell of the end
        if (sResizedByUser != event->GetHWnd())
            return true;
        [[fallthrough]];
    case WM_EXITSIZEMOVE:
        sResizedByUser = nullptr;
        if (manager)
            manager->EndUserResizing(this, true);
        return true;
    default:
        return true;
    }
}

void OS_Window::HandleSize_(WPARAM kind, LPARAM lParam)
{
    if (kind == SIZE_MINIMIZED) {
        sLastMinimized = mWindow;
        return;
    }
    PointT<Long32> const size(GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam));
    if (sLastMinimized == mWindow) {
        sLastMinimized = nullptr;
        if (size == sSizeBeforeMinimizing)
            return;
    }
    UI_SizeChanged(RectT<float>({0, 0}, PointT<float>(size)));
}

// Whether a press in it has activated it, which comes next
bool OS_Window::IsPressed_(WPARAM activation) const
{
    PointT<float> const pointer(GetGlobalMousePosition());
    return LOWORD(activation) == WA_CLICKACTIVE
        && UI_GetLocalRectF(false).Contains(UI_GlobalToLocalF(pointer));
}

void OS_Window::HandleActivate_(OS_Event* event)
{
    bool const isActivated = LOWORD(event->GetWParam()) != WA_INACTIVE;
    if (isActivated) {
        FocusKeeper::Get().NoteUse(event->GetHWnd());
        UI_ActivationChanged(LOWORD(event->GetWParam()) == WA_CLICKACTIVE ? kWindowActivatedByClick
                                                                          : kWindowActivated);
    } else {
        UI_ActivationChanged(kWindowDeactivated);
        popupNews.windowLeft.Tell(*this, reinterpret_cast<HWND>(event->GetLParam()));
    }

    // Whoever hears of it may close this window, or go on in another one.
    if (isActivated && GetActiveWindow() != event->GetHWnd())
        return;

    // The default handling gives this window the focus, which belongs to the node in it, or to a
    // control of the host's own.
    HWND const focus = GetFocus();
    bool const isInside = UI_IsChild(HoldIfCounted(UI_GetWindow(focus)))
        || (focus != event->GetHWnd() && GetOutermostWindow(focus) == event->GetHWnd());
    if (isInside && !UI_GetClientOSEventFunc())
        return;
    UI_DefaultHandleOSEvent(event);
}

// True when a node set the cursor.
bool OS_Window::HandleSetCursor_()
{
    if (!FocusKeeper::Get().GetModalWindows().empty()) {
        OS_Window const* const modal = FocusKeeper::Get().GetModalWindow();
        if (!modal || (modal != this && !modal->UI_IsChild(HoldIfCounted(this))))
            return false;
    }

    PointT<Long32> const point = utility::GlobalToLocal(mWindow, GetGlobalMousePosition());
    if (!UI_GetLocalRect(false).ContainsHalfOpen(point))
        return false;
    if (UI_DispatchCursor(PointT<float>(point), utility::GetRecentEventModKeys(), true))
        return true;
    if (UI_GetParentNode())
        return false;
    SetCursor(LoadCursorW(nullptr, IDC_ARROW));
    return true;
}

// True when the default handling decides.
bool OS_Window::HandleMouseActivate_(OS_Event* event)
{
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    if (!manager || !manager->IsSuspendingOSMouseActivates())
        return !UI_DoMouseActivate();

    auto const topLevel = reinterpret_cast<HWND>(event->GetWParam());
    if (GetForegroundWindow() == topLevel)
        return false;
    if (!manager->IsApplicationFrontmost()) {
        DWORD const thread = GetWindowThreadProcessId(topLevel, nullptr);
        auto const isOurs = [&](HWND window) {
            return GetWindowThreadProcessId(window, nullptr) == thread && IsWindowVisible(window);
        };
        HWND window = manager->GetSuspendOSMouseActivatePlatformWindow();
        if (!window)
            for (window = GetTopWindow(nullptr); window && !isOurs(window);)
                window = GetWindow(window, GW_HWNDNEXT);
        if (window)
            SetForegroundWindow(window);
    }
    event->SetResult(MA_NOACTIVATEANDEAT);
    return false;
}

// Native edit fields tell the window around them of their focus. Whoever heard of it before may
// have moved it on, or back.
void OS_Window::HandleCommand_(WPARAM wParam, LPARAM lParam)
{
    WORD const notification = HIWORD(wParam);
    if (notification != EN_SETFOCUS && notification != EN_KILLFOCUS)
        return;
    auto const control = reinterpret_cast<HWND>(lParam);
    OS_Window* const node = UI_IsOSWindowType(control) ? UI_GetWindow(control) : nullptr;
    OS_Window* const target = node ? node : this;
    bool const readOnly = (GetWindowLongW(control, GWL_STYLE) & ES_READONLY) != 0;
    bool const hasFocus = GetFocus() == control;

    if (notification == EN_KILLFOCUS) {
        if (!hasFocus)
            target->UI_OSKillFocus(nullptr);
        if (readOnly)
            ShowCaret(control);
    } else {
        if (hasFocus)
            target->UI_OSSetFocus(target == this);
        if (readOnly)
            HideCaret(control);
    }
}

void OS_Window::HandleSizing_(WPARAM edge, RECT& rect)
{
    PointT<Long32> size = WINtoZYL(rect).GetSize();
    PointT<Long32> chrome(0, 0);
    if (UI_IsClientAreaConstrainedDuringLiveResize())
        chrome = UI_GetWindowChromeSize();
    size -= chrome;
    PointT<Long32> wanted = UI_HandleConstrainDuringLiveResize(size);
    if (wanted == size)
        return;

    wanted += chrome;
    if (edge == WMSZ_LEFT || edge == WMSZ_TOPLEFT || edge == WMSZ_BOTTOMLEFT)
        rect.left = rect.right - wanted.x;
    else
        rect.right = rect.left + wanted.x;
    if (edge == WMSZ_TOP || edge == WMSZ_TOPLEFT || edge == WMSZ_TOPRIGHT)
        rect.top = rect.bottom - wanted.y;
    else
        rect.bottom = rect.top + wanted.y;
}

} // namespace zylui::ui
