/*
 * Binds a native window to a node of the interface tree and keeps visibility, parent, place,
 * capture, focus and timers of the two in step. UI_CreateWindow makes a window, UI_AttachWindow
 * takes over an existing one, and a window property leads from the handle back to the object,
 * which is how UI_GetWindow finds it. A new parent node goes through UI_SetParent and
 * UI_SynchronizeParent to UI_MoveInto, which moves the native window. The system's focus messages
 * arrive in UI_OSSetFocus and UI_OSKillFocus. Several methods hold a reference to the object while
 * they run, since handlers they set off may release it.
 */
#include "zylui/ui/OS_Window.h"

#include "CaptureKeeper.h"
#include "FocusKeeper.h"
#include "GetNativeWindow.h"
#include "NativeInView.h"
#include "PostedTouches.h"
#include "TypingKeeper.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/KeyboardFocus.h"
#include "zylui/ui/OS_NodeTimerData.h"
#include "zylui/ui/UI_NodeManager.h"
#include "zylui/ui/UI_SubView.h"
#include "zylui/utility/WinConversions.h"

#include <cmath>
#include <optional>
#include <utility>

namespace zylui::ui {

using utility::WINtoZYL;
using utility::ZYLtoWIN;
using zylcore::geom::PixelRounding;
using zylcore::utility::HoldIfCounted;

namespace {

constexpr wchar_t kWindowClass[] = L"WimbrelLord - Window Class";
// Its value is a plain pointer to the OS_Window, so it has to be removed before the object dies.
// UI_DetachOSWindow does that.
constexpr wchar_t kWindowProperty[] = L"zylui::ui::OS_Window::property";

UI_NodeTimerData* MakeTimer(UI_Node* managerNode, UI_Node* node, Long32 timerID, float seconds)
{
    return new OS_NodeTimerData(managerNode, node, timerID, seconds);
}

// A null handle stands for the screen, on either side.
PointT<Long32> MapPoint(HWND from, HWND to, PointT<Long32> const& point)
{
    POINT result = ZYLtoWIN(point);
    MapWindowPoints(from, to, &result, 1);
    return WINtoZYL(result);
}

} // namespace

OS_Window::OS_Window()
    : mTimerManager(this, MakeTimer)
{
    UI_SetNodeID("OS_Window");
}

OS_Window::~OS_Window()
{
    FocusKeeper::Get().Forget(this);
    if (UI_NodeManager* const manager = UI_NodeManager::Get()) {
        // What the nodes in it lose now must not fall back to this window.
        zylcore::config::ErrorManager::Get().Run(
            [&] { manager->ReplaceInAllCachedNodes(this, nullptr, true); });
        manager->ForgetDyingNode_(this);
    }
    DeleteChildren();
    UI_RemoveAllTimers();
    // Detached before DestroyWindow, so that UI_GetWindow no longer finds this half destroyed
    // object for the messages sent meanwhile.
    HWND const window = UI_DetachOSWindow();
    if (!window)
        return;
    // Has to be asked before the window goes, since it cannot be the active one afterwards.
    bool const wasActive = GetActiveWindow() == window;
    DestroyWindow(window);
    if (wasActive && GetOwner() && UI_NodeManager::Get())
        zylcore::config::ErrorManager::Get().Run(
            [this] { FocusKeeper::Get().LeadIntoPanel(GetOwner()->GetPlatformWindow()); });
}

// The native window

void OS_Window::UI_Initialize(HINSTANCE instance)
{
    WNDCLASSW windowClass = {};
    // Without this style the windows would get no double click messages.
    windowClass.style = CS_DBLCLKS;
    windowClass.lpfnWndProc = StaticOSWindowWndProc;
    windowClass.hInstance = instance;
    windowClass.lpszClassName = kWindowClass;
    RegisterClassW(&windowClass);
}

void OS_Window::UI_CreateWindow(
    wchar_t const* title, HWND parent, RectT<Long32> const& rect, ULong32 style, ULong32 exStyle)
{
    // The window is bound by its first message, which carries this object.
    CreateWindowExW(exStyle, kWindowClass, title, style, rect.Left(), rect.Top(), rect.Width(),
        rect.Height(), parent, nullptr, nullptr, this);
}

void OS_Window::UI_AttachWindow(HWND window)
{
    // The property is set before the procedure is replaced, so the first message that arrives
    // there already finds the object.
    UI_AttachOSWindow(window);
    auto const procedure = reinterpret_cast<LONG_PTR>(&StaticOSWindowWndProc);
    // The call has to fit the window: setting the procedure with the W function would turn an ANSI
    // window into a Unicode one, and its messages would carry other text.
    if (IsWindowUnicode(window))
        SetWindowLongPtrW(window, GWLP_WNDPROC, procedure);
    else
        SetWindowLongPtrA(window, GWLP_WNDPROC, procedure);
}

void OS_Window::UI_AttachOSWindow(HWND window)
{
    // Attaching the same window again must not detach or destroy it, so it counts as having no
    // predecessor.
    HWND const before = mWindow == window ? nullptr : UI_DetachOSWindow();
    mWindow = window;
    SetPropW(window, kWindowProperty, this);
    UI_MoveTimers(mTimerManager, mTimerManager); // those that were set before run in it
    if (!before)
        return;
    // A moved child is no longer in the old window, so the first child is a new one on each turn.
    // A child that cannot be moved would come up forever, hence the break; it is destroyed with
    // the old window.
    while (HWND const inside = GetWindow(before, GW_CHILD))
        if (!SetParent(inside, window))
            break;
    DestroyWindow(before);
}

// Leaves the native window alive and hands it to the caller, who has to destroy it. Gives null if
// there was none, so a second call does no harm.
HWND OS_Window::UI_DetachOSWindow()
{
    HWND const window = std::exchange(mWindow, nullptr);
    if (window) {
        RemovePropW(window, kWindowProperty);
        DiscardPostedTouchEvents(window);
    }
    return window;
}

// Finding windows

OS_Window* OS_Window::UI_GetWindow(HWND window)
{
    // The property holds a raw pointer, which means nothing in another process. The thread check
    // keeps out windows of other programs and also those of other threads in this one.
    if (!window || GetWindowThreadProcessId(window, nullptr) != GetCurrentThreadId())
        return nullptr;
    return static_cast<OS_Window*>(GetPropW(window, kWindowProperty));
}

OS_Window* OS_Window::GetWindowFromMouse(PointT<Long32>& screenPoint)
{
    return UI_GetWindow(WindowFromPoint(ZYLtoWIN(screenPoint)));
}

bool OS_Window::UI_IsOSWindowType(HWND window)
{
    // Two tests are needed: an attached window has a foreign class but this procedure, while one
    // of our class that someone has subclassed has another procedure.
    if (GetWindowLongPtrW(window, GWLP_WNDPROC)
        == reinterpret_cast<LONG_PTR>(&StaticOSWindowWndProc))
        return true;
    wchar_t name[1024] = {};
    return RealGetWindowClassW(window, name, 1024) > 0 && UTF16String(name) == kWindowClass;
}

void OS_Window::UI_EnumerateAllWindows(boost::function<bool(OS_Window*)> const& function)
{
    // Captures nothing, because Windows takes a plain function pointer; the callback travels in
    // the parameter instead.
    auto const visit = [](HWND window, LPARAM parameter) -> BOOL {
        auto const& callback =
            *reinterpret_cast<boost::function<bool(OS_Window*)> const*>(parameter);
        OS_Window* const node = UI_GetWindow(window);
        // Foreign windows are skipped. A false from the callback ends the enumeration.
        return !node || callback(node);
    };
    // Reaches the top-level windows of this thread, not the child windows inside them, so the
    // searches by ID below do not find those either.
    EnumThreadWindows(GetCurrentThreadId(), visit, reinterpret_cast<LPARAM>(&function));
}

void OS_Window::UI_FindAllWindowsMatchingID(UTF8String const& id, std::vector<OS_Window*>& windows)
{
    windows.clear();
    UI_EnumerateAllWindows([&](OS_Window* window) {
        if (window->UI_GetNodeID() == id)
            windows.push_back(window);
        return true;
    });
}

OS_Window* OS_Window::UI_FindWindowFromID(UTF8String const& id)
{
    std::vector<OS_Window*> windows;
    UI_FindAllWindowsMatchingID(id, windows);
    return windows.empty() ? nullptr : windows.front();
}

OS_Window* OS_Window::UI_GetParentOSNode()
{
    // Null if there is no such parent, and also if it is not an OS_Window.
    return dynamic_cast<OS_Window*>(UI_GetParentEventRecipientNode());
}

OS_Window const* OS_Window::UI_GetParentOSNode() const
{
    return dynamic_cast<OS_Window const*>(UI_GetParentEventRecipientNode());
}

// Styles

Flags<LONG> OS_Window::UI_GetWindowStyleFlags() const
{
    return Flags<LONG>(GetWindowLongW(mWindow, GWL_STYLE));
}

Flags<LONG> OS_Window::UI_GetWindowExStyleFlags() const
{
    return Flags<LONG>(GetWindowLongW(mWindow, GWL_EXSTYLE));
}

void OS_Window::UI_SetWindowStyleFlags(Flags<LONG> flags) const
{
    SetWindowLongW(mWindow, GWL_STYLE, flags.GetValue());
}

void OS_Window::UI_SetWindowExStyleFlags(Flags<LONG> flags) const
{
    SetWindowLongW(mWindow, GWL_EXSTYLE, flags.GetValue());
}

void OS_Window::UI_SetTransparentColorKey(drawbot::ColorRGBA& key)
{
    ULong32 const colorKey = ZYLtoWIN(key);
    SetExWindowAttributes(nullptr, &colorKey);
}

void OS_Window::UI_SetOpacityAndTransparentColorKey(float opacity, drawbot::ColorRGBA& key)
{
    ULong32 const colorKey = ZYLtoWIN(key);
    SetExWindowAttributes(&opacity, &colorKey);
}

// Without an opacity the colour key is set alone and must not be null. With one, the key may be
// null.
void OS_Window::SetExWindowAttributes(float const* opacity, ULong32 const* colorKey)
{
    if (!opacity) {
        SetLayeredWindowAttributes(mWindow, *colorKey, 0, LWA_COLORKEY);
        return;
    }
    // Written this way round so that NaN is turned away too.
    if (!(*opacity >= 0 && *opacity <= 1))
        return;

    bool const transparent = *opacity < 1;
    // WS_EX_TRANSPARENT lets the mouse through to what lies below, so a window that is not fully
    // opaque takes no clicks.
    UI_SetWindowExStyleFlags(
        UI_GetWindowExStyleFlags().Set(WS_EX_LAYERED | WS_EX_TRANSPARENT, transparent));
    if (transparent) {
        // An opacity of 0.2 becomes an alpha of 51.
        auto const alpha = static_cast<BYTE>(zylcore::geom::RoundToInt(255 * *opacity));
        SetLayeredWindowAttributes(mWindow, colorKey ? *colorKey : 0, alpha,
            colorKey ? LWA_COLORKEY | LWA_ALPHA : LWA_ALPHA);
    }
}

// Shown and enabled

void OS_Window::UI_Show(bool show)
{
    HWND const window = GetPlatformWindow(true);
    // Without a change nobody is told, so repeated calls cause no extra visibility messages.
    if (!window || UI_IsShown() == show)
        return;
    auto const keepAlive = HoldIfCounted(this);
    if (!show)
        CaptureKeeper::Get().EndIn(*this); // before the system takes the mouse from it
    // SW_SHOWNA shows the window without activating it, so the user's current window stays active.
    ShowWindow(window, show ? SW_SHOWNA : SW_HIDE);
    if (!show)
        UI_EndUse();
    UI_InvalidateDrawbotCache(true);
    UI_DispatchNodeChange(kNodeChangeVisibility);
    // Comes last, when the window is visible and the nodes have heard of it.
    if (show)
        FocusKeeper::Get().ComeBackTo(*this);
}

bool OS_Window::UI_IsShown() const
{
    // WS_VISIBLE is the window's own flag and stays set inside a hidden parent.
    // UI_AreAllParentsVisible asks for the rest.
    return mWindow && UI_GetWindowStyleFlags().IsSet(WS_VISIBLE);
}

bool OS_Window::UI_AreAllParentsVisible() const
{
    UI_Node const* const parent = UI_GetParentNode();
    return UI_IsShown() && (!parent || parent->UI_AreAllParentsVisible());
}

void OS_Window::UI_DisabledStateChanged()
{
    if (mWindow)
        EnableWindow(mWindow, !UI_IsDisabled());
    UI_Node::UI_DisabledStateChanged();
}

// Parents and children

void OS_Window::UI_SetParent(UI_Container* parent)
{
    auto const keepAlive = HoldIfCounted(this);
    // Hidden while it is still in its old parent, so that it does not stand on the desktop by
    // itself. mShownBeforeDetach lets the next parent show it again.
    if (!parent && mWindow) {
        mShownBeforeDetach = UI_IsShown();
        UI_Show(false);
    }
    UI_Node::UI_SetParent(parent);
    if (UI_GetParentContainer() != parent)
        return; // moved on by someone who heard of it
    UI_SynchronizeParent();
    if (parent && mShownBeforeDetach && UI_GetParentContainer() == parent)
        UI_Show(true); // not before, when it would come up as a window of its own
}

void OS_Window::UI_SynchronizeParent()
{
    OS_Window const* const parent = UI_GetParentOSNode();
    UI_MoveInto(parent ? parent->GetPlatformWindow(true) : nullptr);
}

void OS_Window::UI_MoveInto(HWND parentWindow)
{
    // Also avoids a needless SetParent, for instance when a change of parent nodes leaves the
    // native window around it the same.
    if (!mWindow || GetParent(mWindow) == parentWindow)
        return;
    SetParent(mWindow, parentWindow);
    UI_Node* const focused =
        FocusKeeper::Get().GetPlace().leaf; // nobody any more after the manager
    // If the focus lies in this window, it is set again on the same leaf after the move.
    if (focused && UI_HasKeyboardFocus(false))
        UI_SetKeyboardFocusLeafNode(focused);
}

void OS_Window::UI_SynchronizeParentForPopupBornWindow()
{
    OS_Window const* const parent = UI_GetParentOSNode();
    if (parent && parent->GetPlatformWindow(true))
        return UI_BecomeChildWindow();
    // Kept while the window is out of everything, but dropped if it has a container without a
    // native window around, so that UI_SetParent does not show it there.
    mShownBeforeDetach =
        mShownBeforeDetach && !UI_GetParentContainer(); // there is nothing to be in
    UI_Show(false);
}

void OS_Window::UI_BecomeChildWindow()
{
    Flags<LONG> style = UI_GetWindowStyleFlags();
    // WS_POPUP and WS_CHILD exclude each other, so one has to go before the other is set.
    style.Clear(static_cast<LONG>(WS_POPUP | WS_CAPTION));
    style.Set(static_cast<LONG>(WS_CHILD | WS_CLIPSIBLINGS)); // none paints over those above it
    UI_SetWindowStyleFlags(style);
}

void OS_Window::ChildAdded(boost::intrusive_ptr<UI_Node> child)
{
    UI_Node::ChildAdded(child);
    child->UI_DispatchNodeChange(kNodeChangeNativeWindow);
}

void OS_Window::ChildRemoved(boost::intrusive_ptr<UI_Node> child)
{
    UI_Node::ChildRemoved(child);
    // Sent after the removal, so the child no longer finds this window above it. The pointer,
    // taken by value, keeps it alive until then.
    child->UI_DispatchNodeChange(kNodeChangeNativeWindow);
}

// Geometry

RectT<Long32> OS_Window::UI_GetLocalRect(bool inParent) const
{
    RECT rect = {};
    GetClientRect(mWindow, &rect);
    RectT<Long32> result = WINtoZYL(rect);
    // The client area starts at (0, 0) and is shifted to its place in the parent: 300 by 200 at
    // (20, 30) gives 20, 30 to 320, 230. Without a parent these are screen coordinates.
    if (inParent && mWindow)
        result.Offset(MapPoint(mWindow, GetParent(mWindow), {0, 0}));
    return result;
}

RectT<float> OS_Window::UI_GetLocalRectF(bool inParent) const
{
    return RectT<float>(UI_GetLocalRect(inParent));
}

void OS_Window::UI_SetLocalRect(RectT<Long32> const& frame)
{
    // This sets the outer frame, whereas UI_GetLocalRect reads the client area. The two sizes
    // agree for a window without a border.
    SetWindowPos(mWindow, nullptr, frame.Left(), frame.Top(), frame.Width(), frame.Height(),
        SWP_NOZORDER | SWP_NOACTIVATE);
}

void OS_Window::UI_SetLocalRectF(RectT<float> const& frame)
{
    UI_SetLocalRect(RectToWholePixels(frame, PixelRounding::kNearest));
}

ScaleMatrixT<float> OS_Window::UI_GetSelfToParentMatrix() const
{
    UI_Node const* const parent = UI_GetParentNode();
    if (!mWindow)
        return ScaleMatrixT<float>(true);
    if (parent && parent->UI_IsSubView())
        return GetMatrixToView(*this);
    auto const* const parentWindow = dynamic_cast<OS_Window const*>(parent);
    // If the parent is not an OS_Window, the null handle makes this a position on the screen.
    PointT<Long32> const origin =
        MapPoint(mWindow, parentWindow ? parentWindow->GetPlatformWindow() : nullptr, {0, 0});
    return {PointT<float>(origin), {1, 1}};
}

RectT<Long32> OS_Window::UI_GetGlobalStructureRect(HWND window)
{
    RECT rect = {};
    GetWindowRect(window, &rect);
    return WINtoZYL(rect);
}

RectT<Long32> OS_Window::UI_GetGlobalStructureRect() const
{
    return UI_GetGlobalStructureRect(mWindow);
}

// As long as this object lives, mRequestedStructureRect holds the rectangle being applied. The
// former value comes back at the end, so nested calls work.
OS_Window::SetGlobalStructureRect::SetGlobalStructureRect(
    OS_Window* window, RectT<Long32> const& rect)
    : mWindow(*window)
    , mBefore(std::exchange(window->mRequestedStructureRect, rect))
{
}

OS_Window::SetGlobalStructureRect::~SetGlobalStructureRect()
{
    mWindow.mRequestedStructureRect = mBefore;
}

void OS_Window::UI_SetGlobalStructureRect(RectT<Long32> const& rect)
{
    HWND const window = GetPlatformWindow(false);
    auto const keepAlive = HoldIfCounted(this);
    SetGlobalStructureRect const applied(this, rect);
    WINDOWPLACEMENT placement = {};
    placement.length = sizeof placement;
    if (UI_GetWindowExStyleFlags().IsClear(WS_EX_TOOLWINDOW) && IsZoomed(window)
        && GetWindowPlacement(window, &placement)) {
        // A maximised window is restored straight into the new rectangle; SetWindowPos alone would
        // leave it marked as maximised.
        placement.showCmd = SW_RESTORE;
        placement.rcNormalPosition = ZYLtoWIN(rect);
        SetWindowPlacement(window, &placement);
        // rcNormalPosition counts from the work area, so a taskbar at the top or left can shift
        // the result. In that case SetWindowPos below corrects it.
        if (UI_GetGlobalStructureRect() == rect)
            return;
    }
    SetWindowPos(window, nullptr, rect.Left(), rect.Top(), rect.Width(), rect.Height(),
        SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
}

void OS_Window::UI_Move(PointT<Long32> const& position)
{
    SetWindowPos(
        mWindow, nullptr, position.x, position.y, 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

// Window commands

void OS_Window::UI_SetTitle(UTF16String const& title)
{
    SetWindowTextW(mWindow, title.c_str());
}

void OS_Window::UI_Minimize(bool minimize)
{
    // SW_RESTORE also brings a maximised window back to its normal size.
    if (mWindow)
        ShowWindow(mWindow, minimize ? SW_SHOWMINIMIZED : SW_RESTORE);
}

void OS_Window::UI_Activate()
{
    if (!UI_IsShown())
        return;
    // While a dialog is open over it, the keys would reach nobody.
    OS_Window const* const dialog = FocusKeeper::Get().GetModalWindow();
    bool const rests = dialog && dialog->UI_IsShown() && !IsWindowEnabled(mWindow);
    FocusKeeper::Get().Activate(rests ? dialog->mWindow : mWindow);
}

// Capture and focus

void OS_Window::UI_SetCapture()
{
    if (mWindow)
        SetCapture(mWindow);
}

void OS_Window::UI_ReleaseCapture()
{
    // The capture may have gone to another window meanwhile, and that one keeps it.
    if (mWindow && GetCapture() == mWindow)
        ReleaseCapture();
}

void OS_Window::UI_SetKeyboardFocusWithOS()
{
    HWND const root = GetRootWindow(*this);
    // Climbs from here towards the root. If it ends at null, this window does not lie in the root
    // and the focus is not set.
    HWND around = mWindow;
    while (around && around != root)
        around = GetAncestor(around, GA_PARENT); // also of a popup that lies in another window
    if (UI_IsShown() && around && IsWindowVisible(root)) // else it gets it when it comes there
        SetFocus(mWindow);
}

void OS_Window::UI_OSSetFocus(bool fromSelf)
{
    // A panel in a window of the host's own is not activated: he gives it the keys.
    if (!fromSelf)
        return UI_Node::UI_ActivationChanged(kWindowActivated);
    // Suspended while the nodes catch up, since the native focus is already here. Optional,
    // because there may be no manager.
    std::optional<UI_NodeManager::SuspendOSFocusUpdates> suspended;
    if (UI_NodeManager* const manager = UI_NodeManager::Get())
        suspended.emplace(manager);
    UI_GainFocusUnlessContainsFocus(this);
}

void OS_Window::UI_OSKillFocus(HWND newFocus)
{
    UI_NodeManager* const manager = UI_NodeManager::Get();
    if (!manager || manager->IsUpdatingFocus() || !IsOfUse(*this))
        return; // the keeper leaves what is hidden
    UI_NodeManager::SuspendOSFocusUpdates const suspended(manager);

    // A native control of ours gets the focus for the window around it.
    HWND around = newFocus;
    // Climbs out of child windows up to the first one of ours or a top-level one. It also stops at
    // null, for which GetWindowLongW gives 0.
    while (!UI_GetWindow(around) && GetWindowLongW(around, GWL_STYLE) & static_cast<LONG>(WS_CHILD))
        around = GetParent(around);
    OS_Window* const next = UI_GetWindow(around);
    if (next && around == newFocus && next->UI_HasKeyboardFocus(/*leafOnly=*/false))
        return; // for the node in there that has it
    if (next) {
        // Reached if the focus went to a native control inside next, or to next itself while none
        // of its nodes had it.
        next->UI_GainKeyboardFocus(kFocusFromChild);
    } else if (UI_HasKeyboardFocus(/*leafOnly=*/false)) {
        manager->LeaveForNow_();
        if (around && !GetParent(around)) // it is no dialog, nor another program
            TypingKeeper::Get().TellBeforeOthers();
    }
}

bool OS_Window::UI_DoKeyboardEvent(UI_Node* target, KeyboardEvent const& event)
{
    // The outermost OS window advances the focus; one inside another answers false.
    return !UI_GetParentOSNode() && UI_DoAdvanceKeyboardFocus(target, event);
}

// Accessibility

bool OS_Window::Acc_GetPlatformWindow(HWND& window) const
{
    window = mWindow;
    return mWindow != nullptr;
}

bool OS_Window::Acc_HitTest(PointT<Long32> const& point, AccessibleObject** hit)
{
    *hit = nullptr;
    PointT<float> local(UI_GlobalToLocal(point));
    auto const [found, child] = GetChildHit(true, false, &local);
    if (found) {
        *hit = child->get();
        // A child that is not accessible itself is replaced by its accessible parent.
        if (!(*child)->Acc_IsAccessible())
            (*child)->Acc_GetParent(hit);
    }
    // True even if no child was hit; the result is null then.
    return true;
}

} // namespace zylui::ui
