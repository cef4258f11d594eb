#include "zylui/ui/OS_Dialog.h"

#include "CustomSetting.h"
#include "DropShadow.h"
#include "FocusKeeper.h"
#include "GetNativeWindow.h"
#include "MessageLoop.h"
#include "ModalOwners.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/dialogs/UI_DialogViewContainer.h"
#include "zylui/drawbot/ScAcquireSurfaceHDC.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/OS_Input.h"
#include "zylui/ui/OS_MonitorInfo.h"
#include "zylui/utility/WinConversions.h"

#include <algorithm>
#include <utility>

namespace zylui::ui {

using zylcore::config::ErrorManager;
using zylcore::geom::Rounding;
using zylcore::geom::RoundToInt;
using zylcore::utility::HoldIfCounted;

namespace {

ULong32 GetUsualStyle(bool resizable)
{
    ULong32 style = WS_POPUP | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | WS_CAPTION | DS_MODALFRAME;
    if (GetCustomSetting(SHOW_CLOSEBOX_ON_MODAL_DIALOGS, true))
        style |= WS_SYSMENU;
    if (resizable)
        style |= WS_THICKFRAME;
    if (resizable && GetCustomSetting(SHOW_MAXIMIZEBOX_ON_MODAL_DIALOGS, false))
        style |= WS_MAXIMIZEBOX;
    return style;
}

struct WindowStyles {
    ULong32 style, exStyle;
};

WindowStyles GetStyles(bool resizable, bool frameless, ULong32 wanted, Flags<ULong32> flags)
{
    if (flags.IsSet(OS_Dialog::kDialogPopup))
        return {WS_POPUP | WS_CLIPSIBLINGS | WS_CLIPCHILDREN,
            WS_EX_NOACTIVATE | WS_EX_CONTROLPARENT | WS_EX_TOPMOST};
    if (flags.IsSet(OS_Dialog::kDialogToolWindow))
        return {
            WS_POPUP | WS_CAPTION | WS_SYSMENU | (resizable ? WS_THICKFRAME : 0), WS_EX_TOOLWINDOW};
    if (frameless)
        return {wanted ? wanted : WS_POPUP | WS_CLIPSIBLINGS, WS_EX_CONTROLPARENT};
    return {wanted ? wanted : GetUsualStyle(resizable),
        WS_EX_CONTROLPARENT | WS_EX_WINDOWEDGE
            | (flags.IsSet(OS_Dialog::kDialogModalFrame) ? WS_EX_DLGMODALFRAME : 0)};
}

// Towards zero, and with room for the frame
PointT<Long32> Truncate(PointT<float> const& size)
{
    auto const truncate = [](float value) {
        Long32 const whole = RoundToInt(value, value < 0 ? Rounding::kUp : Rounding::kDown);
        return zylcore::geom::Clamp<Long32>(-0x40000000, whole, 0x3FFFFFFF);
    };
    return {truncate(size.x), truncate(size.y)};
}

// A limit of the whole window for one of the content, at the present scale of the interface. Where
// the content has none, that of the system counts.
PointT<Long32> GetLimit(
    OS_Dialog const& dialog, PointT<Long32> const& content, int systemWidth, int systemHeight)
{
    if (content == PointT<Long32>(0, 0))
        return {GetSystemMetrics(systemWidth), GetSystemMetrics(systemHeight)};
    PointT<float> size(content);
    dialog.GetViewContainer()->UI_GetScaleMatrix().Transform(size);
    return Truncate(size) + dialog.UI_GetWindowChromeSize();
}

PointT<Long32> GetSmallest(OS_Dialog const& dialog, PointT<Long32> const& content)
{
    return GetLimit(dialog, content, SM_CXMINTRACK, SM_CYMINTRACK);
}

PointT<Long32> GetLargest(OS_Dialog const& dialog, PointT<Long32> const& content)
{
    return GetLimit(dialog, content, SM_CXMAXTRACK, SM_CYMAXTRACK);
}

void CenterOver(RectT<Long32> const& place, RectT<Long32>& rect)
{
    rect = {{place.Left() + (place.Width() - rect.Width()) / 2,
                place.Top() + (place.Height() - rect.Height()) / 2},
        rect.GetSize()};
}

// What the edges and corners from HTLEFT to HTBOTTOMRIGHT become
constexpr LRESULT kWithFixedWidth[] = {
    HTBORDER, HTBORDER, HTTOP, HTTOP, HTTOP, HTBOTTOM, HTBOTTOM, HTBOTTOM};
constexpr LRESULT kWithFixedHeight[] = {
    HTLEFT, HTRIGHT, HTBORDER, HTLEFT, HTRIGHT, HTBORDER, HTLEFT, HTRIGHT};

LRESULT RestrictSizing(LRESULT hit, LRESULT const* restricted)
{
    return hit >= HTLEFT && hit <= HTBOTTOMRIGHT ? restricted[hit - HTLEFT] : hit;
}

// The window around a node, or the node if it is the outermost window itself. Anything else is an
// error.
HWND FindOwnerWindow(DialogParent const& parent)
{
    if (!parent.node)
        return parent.window;
    auto const* const around = FindParentNodeOfType<OS_Window const>(parent.node, true);
    return (around ? around : zylcore::utility::CheckedDynamicCast<OS_Window>(parent.node))
        ->GetPlatformWindow();
}

// ModalLoop() looks after each message whether the dialog is over.
void WakeLoop(HWND dialog)
{
    PostMessageW(dialog, WM_NULL, 0, 0); // also without a window
}

} // namespace

OS_Dialog::OS_Dialog(UTF16String const& title, PointT<float> position, PointT<float> size,
    bool resizable, DialogParent parent, bool center, bool frameless, bool themedBackground,
    bool doubleBuffered, ULong32 style, Flags<ULong32> flags, ViewContainerFactory)
    : OS_DialogBase(FindOwnerWindow(parent))
{
    UI_SetNodeID("OS_Dialog");

    // A template that says so would have to name a font.
    constexpr ULong32 kNamesFont = 0x40;
    auto const [dialogStyle, exStyle] = GetStyles(resizable, frameless, style & ~kNamesFont, flags);

    // The extended form, without help, items, menu, class and title; the position comes later.
    alignas(DWORD) WORD const box[16] = {1, 0xFFFF, 0, 0, LOWORD(exStyle), HIWORD(exStyle),
        LOWORD(dialogStyle), HIWORD(dialogStyle)};
    CreateDialogIndirectParamW(nullptr, reinterpret_cast<DLGTEMPLATE const*>(box), mParentWindow,
        DialogProc_, reinterpret_cast<LPARAM>(this));
    HWND const window = GetPlatformWindow();
    if (!window) {
        mClosePosted = true; // no one could close it
        return;
    }

    UI_SetTitle(title);
    PointT<Long32> const origin = Truncate(position);
    PointT<Long32> const extent = Truncate(size);
    SetWindowPos(window, nullptr, origin.x, origin.y, extent.x, extent.y,
        SWP_NOZORDER | SWP_NOACTIVATE | SWP_NOOWNERZORDER);
    if (center)
        Center();
    if (flags.IsSet(kDialogPopup))
        AddDropShadow(window);

    mViewContainer = new UI_DialogViewContainer(frameless || !themedBackground, doubleBuffered);
    OS_Dialog::SetContentSize(size);
    mViewContainer->UI_Show(true);
    ChildPushBack(mViewContainer);
}

OS_Dialog::~OS_Dialog()
{
    ErrorManager::Get().Run([this] { OS_Dialog::EndModal(); });
    SetOwner(GetDialogParent()); // where people go on
}

// The first message binds the window, which from then on has the procedure of all others.
INT_PTR CALLBACK OS_Dialog::DialogProc_(HWND window, UINT message, WPARAM, LPARAM lParam)
{
    if (message == WM_INITDIALOG)
        reinterpret_cast<OS_Dialog*>(lParam)->UI_AttachWindow(window);
    return FALSE;
}

boost::intrusive_ptr<OS_ViewContainer> OS_Dialog::GetViewContainer() const
{
    return mViewContainer;
}

// Messages

void OS_Dialog::UI_HandleOSEvent(OS_Event* event)
{
    switch (event->GetMsg()) {
    case WM_CLOSE:
        OnCloseButton();
        return;
    case WM_GETMINMAXINFO: {
        if (UI_IsMinimized())
            return; // its frame is another one
        auto& limits = *reinterpret_cast<MINMAXINFO*>(event->GetLParam());
        limits.ptMinTrackSize = utility::ZYLtoWIN(GetSmallest(*this, mMinimumSize));
        limits.ptMaxTrackSize = utility::ZYLtoWIN(GetLargest(*this, mMaximumSize));
        return;
    }
    case WM_NCHITTEST: {
        LRESULT hit = DefWindowProcW(
            event->GetHWnd(), event->GetMsg(), event->GetWParam(), event->GetLParam());
        PointT<Long32> const smallest = GetSmallest(*this, mMinimumSize);
        PointT<Long32> const largest = GetLargest(*this, mMaximumSize);
        if (smallest.x == largest.x)
            hit = RestrictSizing(hit, kWithFixedWidth);
        if (smallest.y == largest.y)
            hit = RestrictSizing(hit, kWithFixedHeight);
        event->SetResult(hit);
        return;
    }
    case WM_ACTIVATE:
        if (LOWORD(event->GetWParam()) == WA_INACTIVE)
            GoIfLeft_();
        break;
    case WM_ACTIVATEAPP:
        if (mModal || mRuns)
            WakeLoop(GetPlatformWindow());
        break;
    case WM_CHAR:
        if (UI_GetKeyboardEventFromOSEvent(event).IsRepeat())
            break;
        if (event->GetWParam() == VK_RETURN)
            OnReturnKey();
        else if (event->GetWParam() == VK_ESCAPE)
            OnEscapeKey();
        else
            break;
        return;
    default:
        break;
    }
    OS_Window::UI_HandleOSEvent(event);
}

bool OS_Dialog::UI_PaintBackground(OS_Event* event)
{
    drawbot::SupplierInterface const* const supplier = UI_GetDrawSupplier();
    if (!supplier)
        return false;
    drawbot::SurfaceP surface;
    surface.SetImpl(supplier->NewWindowSurface(
        reinterpret_cast<HDC>(event->GetWParam()), /*updateRegion=*/nullptr, true));
    surface->PaintRect(GetColor(kColorWindow), UI_GetLocalRectF(false));
    return true;
}

// Whatever a subclass paints there
void OS_Dialog::PaintBehind_(drawbot::SurfaceInterface* content)
{
    drawbot::ScAcquireSurfaceHDC dc(content);
    OS_Event event(
        GetPlatformWindow(), WM_ERASEBKGND, reinterpret_cast<WPARAM>(static_cast<HDC>(dc)), 0);
    UI_PaintBackground(&event);
}

// Modal dialogs

void OS_Dialog::RunModal()
{
    auto const keepAlive = HoldIfCounted(this);
    mRuns = true;
    // When anything below throws, EndModal() still enables the owners again.
    zylcore::utility::ScAtEnd const ending(
        [this] { ErrorManager::Get().Run([this] { EndRun_(); }); });
    BeginModal();
    ModalLoop();
}

void OS_Dialog::EndRun_()
{
    if (std::exchange(mRuns, false))
        EndModal();
}

void OS_Dialog::BeginModal()
{
    bool const isOver = mClosePosted && !std::exchange(mHasOpened, true); // nothing to ask, say
    if (mModal || isOver)
        return;
    mModal = true; // from here on EndModal has something to undo
    UI_NodeManager* const manager = UI_NodeManager::Get();
    manager->PushModalWindow(this);
    if (!mModal) // whose owner heard that a menu ended
        return manager->PopModalWindow(this);
    HWND const window = GetPlatformWindow();
    if (mParentWindow)
        DisableModalOwners(this, GetParent(window), window, DisabledLook::Dimmed);
    else
        StandInFront_();
    LetPeopleUse(window); // a dialog that opened before may have disabled it
    if (mModal) // else those who heard of it ended it
        UI_Show(true);
    if (mModal && ActivatesWindowOnBeginModal())
        UI_Activate();
}

void OS_Dialog::EndModal()
{
    auto const keepAlive = HoldIfCounted(this);
    if (mViewContainer)
        mViewContainer->DialogEnds_();
    if (!std::exchange(mModal, false))
        return;
    // It goes before anybody hears where people go on, who may ask them the next question. While it
    // is the active window, hiding it would lead them to its owner, so there it goes as they leave.
    bool const wasHidden = !UI_IsShown();
    mGoesWhenLeft = GetActiveWindow() == GetPlatformWindow();
    if (!mGoesWhenLeft)
        ErrorManager::Get().Run([this] { UI_Show(false); });
    RestoreModalOwners(this);
    LetOthersStandInFront_();
    ErrorManager::Get().Run([=] { FocusKeeper::Get().LeadBackFrom(this, wasHidden); });
    ErrorManager::Get().Run([this] { GoIfLeft_(); });
}

void OS_Dialog::GoIfLeft_()
{
    if (std::exchange(mGoesWhenLeft, false))
        UI_Show(false);
}

// A dialog over nothing stays in front of the one that people were in, which they may still use.
// That waits for it.
void OS_Dialog::StandInFront_()
{
    auto const& open = FocusKeeper::Get().GetModalWindows();
    HWND const before = open.back().windowBefore;
    for (auto const& modal : open) {
        if (modal.window && modal.window != this && modal.window->GetPlatformWindow() == before)
            SetSystemOwner(GetPlatformWindow(), before);
    }
}

// The system destroys a window with its owner.
void OS_Dialog::LetOthersStandInFront_()
{
    HWND const window = GetPlatformWindow();
    for (auto const& modal : FocusKeeper::Get().GetModalWindows()) {
        auto const* const other = dynamic_cast<OS_Dialog const*>(modal.window);
        if (other && !other->mParentWindow && GetParent(other->GetPlatformWindow()) == window)
            SetSystemOwner(other->GetPlatformWindow(), GetParent(window));
    }
    if (!mParentWindow)
        SetSystemOwner(window, nullptr);
}

// When the host hides the dialog, as it does with a palette, ModalLoop() ends: people could use no
// window any more. When the owner is minimised or another program is in front, the dialog is only
// hidden for a while.
bool OS_Dialog::WasHidden_() const
{
    HWND owner = GetParent(GetPlatformWindow());
    while (owner && !IsIconic(owner))
        owner = GetParent(owner);
    return !UI_IsShown() && !owner && UI_NodeManager::GetConst()->IsApplicationFrontmost();
}

void OS_Dialog::ModalLoop()
{
    // A subclass may leave the owner in use, and begin without that.
    bool const wasModal = mModal;
    RunMessagesUntil([=] { return mClosePosted || (wasModal && !mModal) || WasHidden_(); });
}

void OS_Dialog::ModalDuring()
{
    constexpr int kMostMessages = 1000;
    auto const keepAlive = HoldIfCounted(this);
    MSG message = {};
    for (int i = 0; i < kMostMessages && !mClosePosted; ++i) {
        if (!PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE))
            return;
        if (message.message == WM_QUIT) {
            mClosePosted = true; // ends the loop of the host
            PostQuitMessage(static_cast<int>(message.wParam));
            return;
        }
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
}

// People are done with it at once, though the loop of a dialog that opened later may still run. A
// host that called BeginModal() also ends it, when all that was begun there is taken back.
void OS_Dialog::PostClose()
{
    auto const keepAlive = HoldIfCounted(this);
    mClosePosted = true;
    if (mModal)
        EndMenu(); // has a loop of its own
    if (mRuns)
        EndRun_();
    else if (mViewContainer) // its host ends it
        mViewContainer->DialogEnds_();
    WakeLoop(GetPlatformWindow());
}

void OS_Dialog::UI_Show(bool show)
{
    auto const keepAlive = HoldIfCounted(this); // who hears of it may let go
    bool const opensAgain = show && std::exchange(mHasOpened, true);
    if (opensAgain && GetPlatformWindow() && std::exchange(mClosePosted, false))
        mViewContainer->SetResponse(UI_DialogViewContainer::kResponseNone);
    if (!show && mViewContainer)
        mViewContainer->DialogEnds_();
    bool const leadsBack = !show && GetPlatformWindow() && GetActiveWindow() == GetPlatformWindow();
    OS_Window::UI_Show(show);
    if (leadsBack)
        FocusKeeper::Get().LeadIntoPanel(mParentWindow);
    if (!show && (mModal || mRuns))
        WakeLoop(GetPlatformWindow());
}

void OS_Dialog::UI_PostClose()
{
    OS_Dialog::PostClose();
    OS_Dialog::EndModal();
    OS_Window::UI_PostClose();
}

// Place and size

RectT<Long32> OS_Dialog::GetMiddle_() const
{
    utility::OS_MonitorInfo const monitors(/*useFullMonitorArea=*/false);
    RectT<Long32> rect = UI_GetGlobalStructureRect();
    RectT<Long32> monitor;
    if (IsWindow(mParentWindow) && !IsIconic(mParentWindow)) {
        CenterOver(UI_GetGlobalStructureRect(mParentWindow), rect);
        monitor = monitors.GetMonitorRectFromRect(rect);
        if (monitor.Intersection(rect) != rect && monitor.Width() >= rect.Width()
            && monitor.Height() >= rect.Height())
            CenterOver(monitor, rect);
        monitors.EnsureRectIsVisible(&rect, false);
    } else if (monitors.GetMonitorRect(0, monitor)) {
        rect.Offset(monitor.GetCenter() - rect.GetCenter());
    }
    return rect;
}

void OS_Dialog::Center()
{
    UI_SetGlobalStructureRect(GetMiddle_());
}

void OS_Dialog::UI_SizeChanged(RectT<float> const& bounds)
{
    OS_Window::UI_SizeChanged(bounds);
    if (auto const container = GetViewContainer())
        container->UI_SetLocalRectF(bounds);
}

void OS_Dialog::UI_NodeChanged(NodeChange change)
{
    OS_Window::UI_NodeChanged(change);
    if (change != kNodeChangeTransform || !mViewContainer)
        return;
    PointT<float> size = UI_GetLocalRectF(false).GetSize();
    size.x /= mScale.GetScaleX();
    size.y /= mScale.GetScaleY();
    SetContentSize(size);
    MoveIntoSight_();
}

// All of it, with its buttons: it may have grown, or the screen shrunk.
void OS_Dialog::MoveIntoSight_()
{
    utility::OS_MonitorInfo const monitors(/*useFullMonitorArea=*/false);
    RectT<Long32> const rect = UI_GetGlobalStructureRect();
    auto const seen = utility::MoveInto(rect, monitors.GetMonitorRectFromRect(rect));
    if (seen.GetOrigin() != rect.GetOrigin())
        UI_Move(seen.GetOrigin());
}

void OS_Dialog::SetContentSize(PointT<float> size)
{
    if (!mViewContainer)
        return;
    mScale = mViewContainer->UI_GetScaleMatrix();
    mScale.Transform(size);
    PointT<Long32> const growth = Truncate(size - UI_GetLocalRectF(false).GetSize());
    RectT<Long32> const rect = UI_GetGlobalStructureRect();
    UI_SetGlobalStructureRect({rect.GetOrigin(), rect.GetSize() + growth});
    mViewContainer->UI_SetLocalRectF(UI_GetLocalRectF(false));
}

PointT<float> OS_Dialog::GetMinimumSize() const
{
    return mMinimumSize == PointT<Long32>(0, 0)
        ? PointT<float>(GetSmallest(*this, mMinimumSize) - UI_GetWindowChromeSize())
        : PointT<float>(mMinimumSize);
}

void OS_Dialog::SetMinimumSize(PointT<float> size)
{
    if (mViewContainer)
        mMinimumSize = Truncate(size);
}

PointT<float> OS_Dialog::GetMaximumSize() const
{
    return mMaximumSize == PointT<Long32>(0, 0)
        ? PointT<float>(GetLargest(*this, mMaximumSize) - UI_GetWindowChromeSize())
        : PointT<float>(mMaximumSize);
}

void OS_Dialog::SetMaximumSize(PointT<float> size)
{
    if (mViewContainer)
        mMaximumSize = Truncate(size);
}

} // namespace zylui::ui
