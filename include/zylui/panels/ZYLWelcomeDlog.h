#pragma once

#include "zylui/drawbot/DrawbotTypes.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/MessageT.h"
#include "zylui/ui/OS_Window.h"

#include <list>

namespace zylui::utility {
class ResourceManager;
}

namespace zylui::sharedui {

class ZYLWelcomeDlogImpl;

enum WelcomeDlgVersion : int {
    kWelcomeTiles = 0, // large pictures side by side, recent files in the upper picture
    kWelcomeRows = 1, // two columns of small pictures with their labels
};

// Where a button stands among the rows. Tiles have one place for all.
enum WelcomeDlgBtnPlace : int {
    kWelcomeLeft = 0, // below the first heading
    kWelcomeRightTop = 1,
    kWelcomeRightBottom = 2,
    kWelcomeBesideCheckboxes = 3,
    kWelcomeExtra = 4, // with an extra heading only
};

// What people see when the program has started: a choice of things to begin with.
//
//     sharedui::ZYLWelcomeDlog welcome(resources, window, L"Welcome", L"Header", L"Footer",
//         L"Exit", L"Recent projects", sharedui::kWelcomeTiles);
//     welcome.AddActionBtn(L"New project", L"New", kNewProject, L"", sharedui::kWelcomeLeft);
//     welcome.SetMRUList(recent, kOpenRecent, drawbot::kTruncatePathEllipsis);
//     welcome.SetExitActionId(kExit);
//     Begin(welcome.ExecDlog()); // with what people have chosen
//
// It runs once. Calls that change it do nothing afterwards.
class ZYLUI_API ZYLWelcomeDlog {
public:
    using ActionCallback = ui::MessageCallback; // gets a UI_ButtonChangedMessage
    using MRUList = std::list<std::pair<UTF16String, UTF16String>>; // path and text
    using MRUListWithToolTips =
        std::list<std::pair<UTF16String, std::pair<UTF16String, UTF16String>>>; // and the tip first

    // The last headings are for rows. A brightness from 0 to 1 takes the place of the theme's.
    ZYLWelcomeDlog(utility::ResourceManager const* resources, ui::OS_Window* parent,
        UTF16String const& title, UTF16String const& topImageName,
        UTF16String const& bottomImageName, UTF16String const& exitButtonLabel,
        UTF16String const& recentHeading, WelcomeDlgVersion version,
        UTF16String const& rightTopHeading = UTF16String(),
        UTF16String const& rightBottomHeading = UTF16String(), float brightness = -1,
        UTF16String const& extraHeading = UTF16String());
    ~ZYLWelcomeDlog();

    WelcomeDlgVersion GetDialogVersion() const { return mVersion; }

    // Buttons that end it with their number, or call the host and leave it open
    void AddActionBtn(UTF16String const& label, UTF16String const& imageName, long actionId,
        UTF16String const& toolTip, WelcomeDlgBtnPlace const& place);
    void AddActionBtn(UTF16String const& label, UTF16String const& imageName,
        ActionCallback const& callback, UTF16String const& toolTip,
        WelcomeDlgBtnPlace const& place);
    void RemoveActionButtons(WelcomeDlgBtnPlace const& place);
    // Those that show the old picture, or all without an old one
    void UpdateActionButtonsImage(WelcomeDlgBtnPlace const& place, UTF16String const& newImageName,
        UTF16String const& oldImageName);

    void AddCheckbox(UTF16String const& label, bool const& checked, ActionCallback const& callback,
        UTF16String const& toolTip);
    void SetExitActionId(long actionId); // 0: no exit button
    void AddKeyCommand(long actionId, ui::KeyboardCodeValue key, ui::KeyboardEvent::Action action,
        Flags<unsigned char> modifiers); // the first one of a key counts

    // Recent files in place of the earlier ones. Among rows, which leave no room for them, add a
    // button for each.
    void SetMRUList(MRUList const& items, long actionId, drawbot::TextTruncation truncation);
    void SetMRUList(
        MRUListWithToolTips const& items, long actionId, drawbot::TextTruncation truncation);
    void GetSelectedMRUItem(UTF16String& path) const; // leaves it when none was chosen

    // Paints what is there now. False once it has run.
    bool SetCustomDrawFunction(ui::UI_Node::DrawFunction const& function);
    void UpdateLayout(bool positionWindow);

    long ExecDlog(); // the number of what ended it, 0 for the close box and Return

    static bool WelcomeScreenIsRunning();
    static void TerminateRunningWelcomeScreen(long actionId);

private:
    struct KeyCommand_ {
        long actionId;
        ui::KeyboardCode key;
        ui::KeyboardEvent::Action action;
        Flags<unsigned char> modifiers;
    };

    void End_(long actionId);
    bool HandleKeyCommand(ui::KeyboardEvent const& event);

    boost::intrusive_ptr<ZYLWelcomeDlogImpl> mDialog; // null once it has run
    long mExitActionId = 0;
    long mMRUActionId = 0;
    long mResult = 0;
    UTF16String mSelectedMRUItem;
    std::list<KeyCommand_> mKeyCommands;
    WelcomeDlgVersion mVersion;
    Connections mHeard;
};

} // namespace zylui::sharedui
