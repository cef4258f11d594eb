/*
 * Runs a modal welcome screen and reports how it ended as an action id. Callers first fill it with
 * buttons, check boxes, recent files and key commands, then call ExecDlog, which waits in RunModal
 * and returns mResult. The exit button, buttons with an id, recent files and matching keys go
 * through End_, which stores the id and posts the close. ExecDlog lets go of mDialog when done, so
 * one object shows its window once. The program can also end the running screen through a pointer
 * kept at file level.
 */
#include "zylui/panels/ZYLWelcomeDlog.h"

#include "ZYLWelcomeDlogImpl.h"
#include "zylcore/objects/ScAtEnd.h"

namespace zylui::sharedui {
namespace {

ZYLWelcomeDlog* runningScreen = nullptr;

} // namespace

ZYLWelcomeDlog::ZYLWelcomeDlog(utility::ResourceManager const* resources, ui::OS_Window* parent,
    UTF16String const& title, UTF16String const& topImageName, UTF16String const& bottomImageName,
    UTF16String const& exitButtonLabel, UTF16String const& recentHeading, WelcomeDlgVersion version,
    UTF16String const& rightTopHeading, UTF16String const& rightBottomHeading, float brightness,
    UTF16String const& extraHeading)
    : mDialog(new ZYLWelcomeDlogImpl(resources, parent,
        {title, topImageName, bottomImageName, exitButtonLabel, recentHeading, rightTopHeading,
            rightBottomHeading, extraHeading},
        version, brightness))
    , mVersion(version)
{
    mDialog->SetKeyHandler(
        mHeard.Add([this](ui::KeyboardEvent const& event) { return HandleKeyCommand(event); }));
    mDialog->GetExitButton().NotifyWhenChanged(mHeard.Add([this] { End_(mExitActionId); }));
}

ZYLWelcomeDlog::~ZYLWelcomeDlog() = default;

// The end

void ZYLWelcomeDlog::End_(long actionId)
{
    // Once the window has closed or ExecDlog has let it go, a late call no longer changes the
    // result.
    if (!mDialog || mDialog->IsClosed())
        return;
    mResult = actionId;
    mDialog->PostClose();
}

// Actions

void ZYLWelcomeDlog::AddActionBtn(UTF16String const& label, UTF16String const& imageName,
    long actionId, UTF16String const& toolTip, WelcomeDlgBtnPlace const& place)
{
    AddActionBtn(
        label, imageName, mHeard.Add([this, actionId] { End_(actionId); }), toolTip, place);
}

void ZYLWelcomeDlog::AddActionBtn(UTF16String const& label, UTF16String const& imageName,
    ActionCallback const& callback, UTF16String const& toolTip, WelcomeDlgBtnPlace const& place)
{
    if (ButtonArea* const area = mDialog ? mDialog->GetButtonArea(place) : nullptr)
        area->AddButton(label, imageName, toolTip)->NotifyWhenChanged(callback);
}

void ZYLWelcomeDlog::RemoveActionButtons(WelcomeDlgBtnPlace const& place)
{
    if (ButtonArea* const area = mDialog ? mDialog->GetButtonArea(place) : nullptr)
        area->RemoveAllButtons();
}

void ZYLWelcomeDlog::UpdateActionButtonsImage(WelcomeDlgBtnPlace const& place,
    UTF16String const& newImageName, UTF16String const& oldImageName)
{
    if (ButtonArea* const area = mDialog ? mDialog->GetButtonArea(place) : nullptr)
        area->SetButtonsImage(newImageName, oldImageName);
}

void ZYLWelcomeDlog::AddCheckbox(UTF16String const& label, bool const& checked,
    ActionCallback const& callback, UTF16String const& toolTip)
{
    if (mDialog)
        mDialog->AddCheckbox(label, checked, toolTip)->NotifyWhenChanged(callback);
}

void ZYLWelcomeDlog::SetExitActionId(long actionId)
{
    // The id is read when the button is pressed, so it can still change while the screen is up. An
    // id of 0 hides the button.
    mExitActionId = actionId;
    if (mDialog)
        mDialog->GetExitButton().UI_Show(actionId != 0);
}

void ZYLWelcomeDlog::AddKeyCommand(long actionId, ui::KeyboardCodeValue key,
    ui::KeyboardEvent::Action action, Flags<unsigned char> modifiers)
{
    mKeyCommands.push_back({actionId, key, action, modifiers});
}

bool ZYLWelcomeDlog::HandleKeyCommand(ui::KeyboardEvent const& event)
{
    // The first match wins, so of two commands with the same shortcut the one added earlier
    // counts.
    auto const command = std::find_if(
        mKeyCommands.begin(), mKeyCommands.end(), [&event](KeyCommand_ const& candidate) {
            return event.GetAction() == candidate.action
                && event.CompareShortcut(candidate.key, candidate.modifiers);
        });
    if (command == mKeyCommands.end())
        return false;
    End_(command->actionId);
    return true;
}

// Recent files

void ZYLWelcomeDlog::SetMRUList(
    MRUList const& items, long actionId, drawbot::TextTruncation truncation)
{
    MRUListWithToolTips withToolTips;
    // {path, name} becomes {path, {path, name}}: the path serves as the tool tip and as the value
    // a choice returns, the name as the text of the button.
    for (auto const& item : items)
        withToolTips.push_back({item.first, item});
    SetMRUList(withToolTips, actionId, truncation);
}

void ZYLWelcomeDlog::SetMRUList(
    MRUListWithToolTips const& items, long actionId, drawbot::TextTruncation truncation)
{
    mMRUActionId = actionId;
    if (!mDialog)
        return;
    mDialog->RemoveRecentFiles();
    for (auto const& item : items) {
        // The path is copied into the callback because the list may be gone when a file is chosen,
        // as withToolTips of the other overload is.
        auto const choose = [this, path = item.second.first] {
            mSelectedMRUItem = path;
            End_(mMRUActionId);
        };
        mDialog->AddRecentFile(item.second.second, item.first, truncation)
            ->NotifyWhenChanged(mHeard.Add(choose));
    }
}

void ZYLWelcomeDlog::GetSelectedMRUItem(UTF16String& path) const
{
    // Any other result leaves path untouched. The recent files need an id of their own, or another
    // action with the same id would pass for a choice here.
    if (mResult == mMRUActionId)
        path = mSelectedMRUItem;
}

// Running

bool ZYLWelcomeDlog::SetCustomDrawFunction(ui::UI_Node::DrawFunction const& function)
{
    if (!mDialog)
        return false;
    auto const container = mDialog->GetViewContainer();
    for (std::size_t i = 0; i < container->ChildSize(); ++i)
        container->ChildGet(i)->UI_SetCustomDrawFunction(function);
    return true;
}

void ZYLWelcomeDlog::UpdateLayout(bool positionWindow)
{
    if (mDialog)
        mDialog->UpdateLayout(positionWindow);
}

long ZYLWelcomeDlog::ExecDlog()
{
    if (auto const dialog = mDialog) {
        // The previous pointer comes back at the end, so a screen run from within another hands
        // back to the outer one.
        auto* const before = std::exchange(runningScreen, this);
        zylcore::utility::ScAtEnd const ended([before] { runningScreen = before; });
        dialog->UpdateLayout(/*positionWindow=*/true);
        dialog->RunModal();
        ui::UI_NodeManager::Get()->EndInputCapture(/*cancel=*/true);
        // The local copy holds the window until runningScreen is restored. A second ExecDlog skips
        // this block and returns the old result.
        mDialog = nullptr;
    }
    return mResult;
}

bool ZYLWelcomeDlog::WelcomeScreenIsRunning()
{
    return runningScreen != nullptr;
}

void ZYLWelcomeDlog::TerminateRunningWelcomeScreen(long actionId)
{
    if (!runningScreen)
        return;
    boost::intrusive_ptr<ZYLWelcomeDlogImpl> const dialog = runningScreen->mDialog;
    // Stores nothing when the window has already closed, hence the assignment after it.
    runningScreen->End_(actionId);
    runningScreen->mResult = actionId; // what the program says last counts
    dialog->UI_Show(false);
}

} // namespace zylui::sharedui
