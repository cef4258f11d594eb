#include "Dismissal.h"

#include "ui/GetNativeWindow.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/KeyState.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/OS_Input.h"

#include <utility>

namespace zylui::controls {

using ui::PointerEvent;
using ui::UI_Node;
using ui::UI_NodeManager;
using zylcore::utility::HoldIfCounted;

Dismissal::Dismissal(ui::OS_PopupWindow& window, UI_Node* opener, CloseFunction close)
    : mWindow(window)
    , mOpenerNode(opener)
    , mClose(close)
    , mMouseFilter(UI_NodeManager::Get(), &window)
{
    BelongToOpener();
}

void Dismissal::BelongToOpener()
{
    UI_Node* const opener = mOpenerNode.Get();
    if (!opener || (mWindow.GetOwner() && mWindow.GetOwner() != mGivenOwner))
        return;
    auto* const owner = dynamic_cast<ui::OS_Window*>(opener->UI_GetRootNode());
    mGivenOwner = owner;
    mWindow.SetOwner(owner);
}

void Dismissal::UseOpenersTheme()
{
    UI_Node const* const opener = mOpenerNode.Get();
    if (!opener || mWindow.IsActiveThemeOwner())
        return;
    auto const theme = opener->UI_GetCurrentTheme();
    if (theme == std::exchange(mTheme, theme))
        return;
    // All that the window shows hears of it with the supplier.
    mWindow.SetThemeName(ui::Theme::GetThemeName(theme), /*updateChildren=*/false);
    mWindow.SetActiveThemeOwner(false); // the next time it may be another one
}

void Dismissal::Open()
{
    if (IsOpen())
        return;
    BelongToOpener();
    UseOpenersTheme();
    mIsPressNext = false;
    mRestingMouse.reset();
    if (utility::GetRecentEventMouseButtonState() == 0)
        mRestingMouse = ui::GetGlobalMousePosition();
    mOpener.emplace(mOpenerNode.Get(), [this] { Ask(kOpenerGone); });
    FollowWindows();
    mWindow.UI_Show(true);
}

// People may leave the program while a window of the host's own is the active one. When they leave
// the popup itself for another window, that hears of it.
void Dismissal::FollowWindows()
{
    ui::popupNews.windowLeft.Add(mWindows.Add([this](ui::OS_Window const& left, HWND next) {
        UI_Node* const opener = mOpenerNode.Get();
        bool const goesOn = &left == &mWindow || next == mWindow.GetPlatformWindow()
            || (opener && next == GetRootWindow(*opener));
        if (!goesOn)
            Ask(kLeft);
    }));
    ui::popupNews.modalBegins.Add(mWindows.Add([this] { Ask(kModalBegins); }));
    ui::popupNews.escapeInDialog.Add(mWindows.Add([this](UI_Node& dialog, bool& isUsed) {
        UI_Node* const opener = mOpenerNode.Get();
        if (isUsed || !opener || opener->UI_GetRootNode() != dialog.UI_GetRootNode())
            return;
        auto const keepAlive = HoldIfCounted(&mWindow);
        Ask(kEscape);
        isUsed = !IsOpen();
    }));
    UI_NodeManager::Get()->InstallApplicationActivationChangedFunction(
        mWindows.Add([this](bool frontmost) {
            if (!frontmost)
                Ask(kLeft);
        }));
}

bool Dismissal::Close()
{
    if (!IsOpen())
        return false;
    auto const keepAlive = HoldIfCounted(&mWindow);
    mOpener.reset();
    mWindows.Clear();
    mTheme.reset();
    mToggler.EndPopup();
    mWindow.UI_Show(false);
    return true;
}

void Dismissal::Ask(Reason reason)
{
    auto const keepAlive = HoldIfCounted(&mWindow);
    auto const close = mClose;
    if (!IsOpen() || !close)
        return;
    close(reason);
    mIsPressNext = reason == kLeft && mStopsPresses && !IsOpen(); // maybe
}

void Dismissal::Forget()
{
    mClose.clear();
    zylcore::config::ErrorManager::Get().Run([this] { Close(); });
}

bool Dismissal::HandlePreMouse(UI_Node const* target, ui::MouseEvent const& event)
{
    bool const isPress = event.IsAction(PointerEvent::kActionDown);
    if (!IsOpen())
        return isPress && mIsPressNext && !MayReopen();
    bool const isInside = target == &mWindow || (target && target->UI_IsChildOf(mWindow));
    if (isInside && event.IsAction(PointerEvent::kActionMove)) {
        if (mRestingMouse != ui::GetGlobalMousePosition())
            mRestingMouse.reset();
        return mRestingMouse.has_value();
    }
    if (isInside || !(isPress || event.IsAction(PointerEvent::kActionWheel)))
        return false;
    bool const stops = mStopsPresses;
    Ask(kPressedElsewhere);
    return stops;
}

bool Dismissal::HandleKey(ui::KeyboardEvent const& event)
{
    auto const isKey = [&event](ui::KeyboardCodeValue key) {
        return event.CompareShortcut(ui::KeyboardCode(key), Flags<unsigned char>());
    };
    bool const cancels = isKey(ui::kKeyCodeEsc);
    bool const accepts =
        isKey(ui::kKeyCodeEnter) || isKey(ui::kKeyCodeNumEnter) || isKey(ui::kKeyCodeTab);
    if (!event.IsActionKeyDown() || event.IsRepeat() || (!cancels && !accepts))
        return false;
    Ask(cancels ? kEscape : kAccepted);
    return true;
}

} // namespace zylui::controls
