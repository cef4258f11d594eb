#include "dialogs/SystemWindow.h"

#include "ui/InputHooks.h"
#include "ui/PendingCharacter.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/OS_MonitorInfo.h"

#include <algorithm>

namespace zylui::dialogs {
namespace {

// The first click of a double click may change what the button does, and the second one is not
// meant for that.
class Button : public controls::UI_TextButton {
public:
    bool UI_DoMouseEvent(UI_Node* target, ui::MouseEvent const& event) override
    {
        return event.GetClickCount() > 1 || UI_TextButton::UI_DoMouseEvent(target, event);
    }
};

} // namespace

SystemWindow::SystemWindow(
    UTF16String const& title, PointT<float> const& size, bool resizable, HWND owner)
    : UI_Dialog(ui::UI_NodeManager::Get()->GetOSDrawSupplier(), title, {0, 0}, size, resizable,
        owner, /*center=*/true)
    , mModal(ScNativeModal::Find(owner))
    , mKeyboardFilter(ui::UI_NodeManager::Get(), this)
{
    SetContentSize(size);
    Position();
    StayInSight();
}

SystemWindow::~SystemWindow()
{
    SetSeen(true);
}

void SystemWindow::SetSeen(bool isSeen)
{
    auto& unseen = ui::inputHooks.systemWindows;
    unseen.erase(std::remove(unseen.begin(), unseen.end(), this), unseen.end());
    if (!isSeen)
        unseen.push_back(this);
}

void SystemWindow::Run()
{
    SetSeen(false);
    if (mModal)
        mModal->Begin(GetPlatformWindow());
    RunModal();
    SetSeen(true);
}

boost::intrusive_ptr<controls::UI_TextButton> SystemWindow::AddButton(
    char const* text, RectT<float> const& frame)
{
    auto const button = Add<controls::UI_TextButton>(new Button, frame);
    button->SetText(platform::GetText(text));
    button->SetWantsKeyboardFocus(true);
    return button;
}

void SystemWindow::StayInSight()
{
    utility::OS_MonitorInfo const monitors(/*useFullMonitorArea=*/false);
    auto const place = UI_GetGlobalStructureRect();
    UI_SetGlobalStructureRect(utility::MoveInto(place, monitors.GetMonitorRectFromRect(place)));
}

// The scale of the interface may change while people look.
void SystemWindow::UI_NodeChanged(NodeChange change)
{
    UI_Dialog::UI_NodeChanged(change);
    if (change == kNodeChangeTransform)
        StayInSight();
}

// A key that is still held since before the window opened does nothing in it. Nor does any that is
// held accept or end it.
bool SystemWindow::UI_DoPreKeyboardEvent(UI_Node* target, ui::KeyboardEvent const& event)
{
    if (!event.IsActionKeyDown() || target->UI_GetRootNode() != this)
        return false;
    mHasKeys |= !event.IsRepeat();
    if (mHasKeys)
        return event.IsRepeat()
            && (event.CompareCode(ui::kKeyCodeEnter) || event.CompareCode(ui::kKeyCodeNumEnter)
                || event.CompareCode(ui::kKeyCodeEsc));
    ui::DiscardPendingCharacter();
    return true;
}

void SystemWindow::PostClose()
{
    if (mModal)
        mModal->End(); // though its call returns later
    UI_Dialog::PostClose();
}

} // namespace zylui::dialogs
