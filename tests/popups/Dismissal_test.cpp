/*
 * Takes menus, popup lists, a slider and a path bar through the ways in which what they have
 * opened should close, stay or open again. The fixture keeps them hidden in one table. A test
 * shows one at a time, presses it at the place given there and asks FindOpen whether a popup
 * window is shown. Input and program switches go through the desk, and results are read from the
 * focus, the active window, the popup's value and the messages heard. A test that opens the same
 * control again calls WaitUntilPopupsReopen first, and a round puts back what it changed because
 * the next one uses the same nodes.
 */
#include "support/PopupTest.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/UI_Dialog.h"
#include "zylui/popups/UI_PicturePopupListBox.h"
#include "zylui/popups/UI_PopupListBox.h"
#include "zylui/popups/UI_PopupSlider.h"
#include "zylui/popups/UI_PopupWindow.h"
#include "zylui/specials/UI_PathBar.h"
#include "zylui/ui/OS_PopupWindow.h"

namespace zylui::controls {

// All that opens beside a control closes by the same rules, whoever has written it.
class DismissalTest : public PopupTest {
protected:
    // One row of the table that the tests loop over. The two flags hold the differences between
    // the kinds that the first test has to allow for. The node is held by a counted reference, so
    // it outlives its removal from the panel.
    struct Opener {
        char const* name;
        boost::intrusive_ptr<ui::UI_Node> node;
        // Counted from the corner of the node itself, as Click takes it.
        PointT<float> place; // to press
        bool stopsPresses = false; // rather than letting them through to what lies there
        // With this set, a key that means nothing to the popup closes it too, where the other
        // kinds stay open.
        bool takesAnyKey = false;
    };

    DismissalTest()
    {
        auto const menu = ShowPopup();
        menu->SetShouldUseCustomDrawnMenu(true);
        auto const pictures = ShowPopup<UI_PicturePopupListBox>();
        for (auto const* text : {L"Red", L"Green"})
            pictures->GetPopupList()->AppendItem(text);
        auto const bar = Show(new UI_PathBar, {100, 50, 120, 24});
        bar->UI_SetWantsKeyboardFocus(true);
        // Lives to the end of the constructor, so the twelve atoms are added while it is in force.
        UI_ScUpdatePathBar const update(bar.get());
        // Twelve folders in 120 units leave 10 for each, less than their names need, and the last
        // one is the folder shown as depressed.
        for (int i = 0; i < 12; ++i)
            bar->AddPathAtom(manager.GetOSDrawSupplier(), L"Folder " + std::to_wstring(i), nullptr,
                nullptr, /*hasArrow=*/false, /*depressed=*/i == 11);
        openers = {{"menu", menu, {110, 10}, /*stopsPresses=*/true},
            {"list", ShowPopup<UI_PopupListBox>(160, 100), {110, 10}},
            {"list of pictures", pictures, {110, 10}},
            {"slider", ShowPopup<UI_PopupSlider>(150, 16), {110, 10}},
            {"whole path", bar, {5, 10}, /*stopsPresses=*/false, /*takesAnyKey=*/true}};
        // They stay hidden until a test shows the one whose turn it is.
        for (Opener const& opener : openers)
            opener.node->UI_Show(false);
        // Tells whether the press that closes a popup also reaches the button beneath it.
        elsewhere->NotifyWhenChanged(Callback([this] { ++presses; }));
        // The call replaces the whole style, so WS_VISIBLE has to be given again beside the
        // caption, which the "title bar" case needs as something to press.
        SetWindowLongW(window.GetPlatformWindow(), GWL_STYLE, WS_CAPTION | WS_VISIBLE);
        // A changed frame style takes effect once SetWindowPos is called with SWP_FRAMECHANGED;
        // the other flags keep size, place and order as they are.
        SetWindowPos(window.GetPlatformWindow(), nullptr, 0, 0, 0, 0,
            SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER | SWP_FRAMECHANGED);
    }

    // Goes through the toolkit's windows and returns one that is a popup window and shown, or
    // null. Popup windows that exist but are hidden do not count. The pointer is borrowed and is
    // of use just while that window lives.
    static ui::OS_Window* FindOpen()
    {
        ui::OS_Window* found = nullptr;
        ui::OS_Window::UI_EnumerateAllWindows([&](ui::OS_Window* each) {
            if (dynamic_cast<ui::OS_PopupWindow*>(each) && each->UI_IsShown())
                found = each;
            // False once one is found, which asks the enumeration to end there.
            return !found;
        });
        return found;
    }
    static bool IsAnyOpen() { return FindOpen() != nullptr; }

    std::vector<Opener> openers;
    // Default initializers run before the body of the constructor, so the button is there when the
    // callback is attached to it.
    boost::intrusive_ptr<UI_TextButton> elsewhere = Show(new UI_TextButton, {250, 200, 100, 22});
    int presses = 0;
};

// Tries each way of turning elsewhere on each opener. A round opens the popup, acts, compares what
// is open, focused and active with the expected outcome, and then restores the panel for the next
// round.
TEST_F(DismissalTest, AllCloseWhenPeopleTurnElsewhere)
{
    ui::TestWindow other({500, 500, 100, 100}); // a palette of the program
    // For a top-level window this index sets the owner, so the palette belongs to the test window
    // and lies above it.
    SetWindowLongPtrW(other.GetPlatformWindow(), GWLP_HWNDPARENT,
        reinterpret_cast<LONG_PTR>(window.GetPlatformWindow()));
    other.UI_Show(true);
    // Showing the palette may have moved the activation, and the rounds begin with the main window
    // active.
    window.UI_Activate();
    // The first two mean that the popup closes, with the focus on the opener or away from it.
    // kStaysOpen gives way to takesAnyKey, whereas kStaysAnyway holds for each kind.
    enum After { kFocusBack, kFocusElsewhere, kStaysOpen, kStaysAnyway };
    struct {
        char const* name;
        std::function<void(Opener const&)> act;
        After after;
    } const cases[] = {
        {"press", [&](auto&) { Click(*elsewhere); }, kFocusBack},
        {"right press",
            [&](auto&) {
                desk.Click(OnScreen(*elsewhere, {5, 5}), 1, VK_RBUTTON);
            },
            kFocusBack},
        {"wheel",
            [&](auto&) {
                MoveTo(*elsewhere, {5, 5});
                desk.Wheel(1);
            },
            kFocusBack},
        {"press on what opened it", [&](auto& opener) { Click(*opener.node, opener.place); },
            kFocusBack},
        {"Escape", [&](auto&) { desk.Press(VK_ESCAPE); }, kFocusBack},
        {"Tab", [&](auto&) { desk.Press(VK_TAB); }, kFocusBack},
        {"disabled for a moment",
            [&](auto& opener) {
                // Both calls come before the desk runs again, so a popup must not close at the
                // first of them for good. The "disabled" case below leaves out the second call and
                // expects the popup to close.
                opener.node->UI_SetDisabled(true);
                opener.node->UI_SetDisabled(false);
            },
            kStaysAnyway},
        {"a key without a meaning", [&](auto&) { desk.Press(VK_F5); }, kStaysOpen},
        {"another program",
            [&](auto&) {
                // The popup has to be gone while the other program is in front, not just after the
                // return, hence the check between the two switches.
                desk.SwitchAway();
                EXPECT_FALSE(IsAnyOpen());
                desk.SwitchBack();
            },
            kFocusBack},
        {"title bar",
            [&](auto&) {
                desk.Click({50, 10});
            },
            kFocusBack},
        {"another window", [&](auto&) { other.UI_Activate(); }, kFocusElsewhere},
        {"hidden", [&](auto& opener) { opener.node->UI_Show(false); }, kFocusElsewhere},
        {"disabled", [&](auto& opener) { opener.node->UI_SetDisabled(true); }, kFocusElsewhere},
        {"removed", [&](auto& opener) { content->ChildRemove(opener.node); }, kFocusElsewhere},
        {"its page is hidden", [&](auto&) { content->UI_Show(false); }, kFocusElsewhere},
    };
    for (Opener const& opener : openers) {
        for (auto const& c : cases) {
            SCOPED_TRACE(std::string(opener.name) + ": " + c.name);
            opener.node->UI_Show(true);
            Click(*opener.node, opener.place);
            ASSERT_TRUE(IsAnyOpen());
            presses = 0;
            c.act(opener);
            desk.Run();
            // F5 with the menu open gives kStaysOpen and takesAnyKey false, so it stays. With the
            // whole path the same key gives false, and the checks below then expect the focus back
            // on the bar.
            bool const stays =
                c.after == kStaysAnyway || (c.after == kStaysOpen && !opener.takesAnyKey);
            EXPECT_EQ(IsAnyOpen(), stays);
            if (!stays) {
                EXPECT_EQ(opener.node->UI_HasKeyboardFocus(false), c.after != kFocusElsewhere);
                // Activating the palette is the one case that may leave it active; after the
                // others a popup must not have handed the activation to it.
                EXPECT_EQ(GetActiveWindow() == other.GetPlatformWindow(),
                    std::string(c.name) == "another window");
            }
            // The address picks out the first case, the plain press on the button. The menu stops
            // that press, so 0 is expected, while for the others !stopsPresses is 1 and the button
            // counts one press.
            if (&c == cases) {
                EXPECT_EQ(presses, !opener.stopsPresses);
            }

            // Closes what the case has left open. The lines after it undo hiding the page,
            // removing the opener, disabling it and activating another window, whichever of them
            // took place.
            desk.Press(VK_ESCAPE);
            WaitUntilPopupsReopen();
            content->UI_Show(true);
            // The reference in the table has kept the removed node alive, so it can go back into
            // the panel.
            if (!opener.node->UI_GetParentNode())
                content->ChildPushBack(opener.node);
            opener.node->UI_SetDisabled(false);
            window.UI_Activate();
        }
        opener.node->UI_Show(false);
    }
}

// They chose there before, say, and open it again by a key only to look.
TEST_F(DismissalTest, AMouseThatRestsWhereAKeyOpensItPointsAtNothing)
{
    for (Opener const& opener : openers) {
        // Null for the path bar, which is no UI_Popup and has no value to compare. The slider is
        // skipped because it has no rows to point at.
        auto* const popup = dynamic_cast<UI_Popup*>(opener.node.get());
        if (!popup || dynamic_cast<UI_PopupSlider*>(popup))
            continue;
        SCOPED_TRACE(opener.name);
        popup->UI_Show(true);
        PointT<float> const secondRow(20, 46);
        // The value starts at 0. In the first pass the mouse rests where the second row appears,
        // and Return must leave 0. In the second it moves by one unit within that row, and Return
        // must choose row 1.
        for (bool const moves : {false, true}) {
            WaitUntilPopupsReopen();
            MoveTo(*popup, secondRow);
            // Gives the focus without a click, so that Space is what opens the popup.
            popup->UI_GainKeyboardFocus(ui::kFocusMouse);
            desk.Press(VK_SPACE);
            EXPECT_TRUE(IsAnyOpen());
            if (moves)
                MoveTo(*popup, secondRow + PointT<float>(1, 0));
            desk.Press(VK_RETURN);
            EXPECT_EQ(popup->GetValue(), moves);
        }
        popup->UI_Show(false);
    }
}

// The system destroys what is open with the window that it belongs to.
TEST_F(DismissalTest, AllOpenAgainInTheNextWindow)
{
    for (Opener const& opener : openers) {
        SCOPED_TRACE(opener.name);
        ui::TestWindow first({500, 0, 400, 300});
        first.UI_Show(true);
        first.UI_Activate();
        // The opener changes windows, so its popup is opened from a window that is about to go.
        content->ChildRemove(opener.node);
        first.ChildPushBack(opener.node);
        opener.node->UI_Show(true);
        Click(*opener.node, opener.place);
        EXPECT_TRUE(IsAnyOpen());
        // Destroys the system's window while the TestWindow object lives on, which is why the
        // opener can still be removed from it below.
        DestroyWindow(first.GetPlatformWindow());
        EXPECT_FALSE(IsAnyOpen());

        WaitUntilPopupsReopen();
        first.ChildRemove(opener.node);
        content->ChildPushBack(opener.node);
        window.UI_Activate();
        // An opener that held on to the popup of the destroyed window would show nothing here.
        Click(*opener.node, opener.place);
        EXPECT_TRUE(IsAnyOpen());
        desk.Press(VK_ESCAPE);
        WaitUntilPopupsReopen();
        opener.node->UI_Show(false);
    }
}

// A visit without a choice must end with "cancel" and leave the value at 0, however it ends.
TEST_F(DismissalTest, WhoOnlyLooksOrChangesTheirMindChangesNothing)
{
    struct {
        char const* name;
        std::function<void()> act;
    } const cases[] = {
        {"a press elsewhere", [&] { Click(*elsewhere); }},
        {"another program",
            [&] {
                desk.SwitchAway();
                desk.SwitchBack();
            }},
        {"keys and Escape",
            [&] {
                desk.Press(VK_DOWN);
                desk.Press(VK_DOWN);
                desk.Press(VK_ESCAPE);
            }},
    };
    for (Opener const& opener : openers) {
        auto* const popup = dynamic_cast<UI_Popup*>(opener.node.get());
        if (!popup)
            continue;
        popup->UI_Show(true);
        popup->SetValue(0);
        for (auto const& c : cases) {
            SCOPED_TRACE(std::string(opener.name) + ": " + c.name);
            // Drops what SetValue or the round before has told, so that told holds the messages of
            // this visit.
            PopHeard();
            Click(*popup, opener.place);
            c.act();
            Heard const told = PopHeard();
            EXPECT_EQ(told.back(), "cancel");
            // Rules out a change to the value that was there already. Other values may be told on
            // the way, as long as the visit ends with "cancel" and 0.
            EXPECT_THAT(told, ::testing::Not(::testing::Contains("changed 0")));
            EXPECT_EQ(popup->GetValue(), 0);
            WaitUntilPopupsReopen();
        }
        popup->UI_Show(false);
    }
}

// Such as to a preview. A slider is of no use without the keys.
TEST_F(DismissalTest, MenusAndListsOpenThoughTheirOwnerTurnsElsewhereAsPeopleBegin)
{
    // Without this the button could not take the focus that the callback gives it.
    elsewhere->SetWantsKeyboardFocus(true);
    for (Opener const& opener : openers) {
        auto* const popup = dynamic_cast<UI_Popup*>(opener.node.get());
        bool const leavesFocusAlone = dynamic_cast<UI_PicturePopupListBox*>(popup);
        if (!popup || leavesFocusAlone)
            continue;
        SCOPED_TRACE(opener.name);
        popup->UI_Show(true);
        // Takes the focus away in the middle of opening, as the change begins and before the press
        // has been dealt with.
        popup->NotifyWhenChangedInteractively(
            Callback([&](UI_InteractiveControlChangedMessage* message) {
                if (message->GetChangeMessage() == message->kBeginChange)
                    elsewhere->UI_GainKeyboardFocus(ui::kFocusRestored);
            }));
        Click(*popup, opener.place);
        // Menu and list must be open in spite of the lost focus, the slider must not.
        EXPECT_EQ(IsAnyOpen(), !dynamic_cast<UI_PopupSlider*>(popup));
        popup->UI_Show(false);
        desk.Run();
    }
}

// Whatever the dialog lies over, people come back to the window where the popup was open.
TEST_F(DismissalTest, MayEndWithADialogWhenPeopleGoToAnotherProgram)
{
    ui::TestWindow other({500, 500, 100, 100});
    other.UI_Show(true);
    for (Opener const& opener : openers) {
        auto* const popup = dynamic_cast<UI_Popup*>(opener.node.get());
        if (!popup)
            continue;
        popup->UI_Show(true);
        for (bool const endsBefore : {true, false}) { // people come back
            SCOPED_TRACE(std::string(opener.name) + (endsBefore ? ", ends before" : ""));
            window.UI_Activate();
            boost::intrusive_ptr<ui::UI_Dialog> const dialog(new ui::UI_Dialog(
                manager.GetOSDrawSupplier(), L"", {0, 0}, {100, 100}, false, &other, true));
            // Declared after the dialog and therefore destroyed before it, because the callback
            // refers to the dialog of this pass.
            Connections ends;
            popup->NotifyWhenChangedInteractively(
                ends.Add([&](UI_InteractiveControlChangedMessage* message) {
                    // Switching away cancels the popup, so the dialog begins in the middle of the
                    // program losing its activation.
                    if (message->GetChangeMessage() == message->kCancelChange)
                        dialog->BeginModal();
                }));
            Click(*popup, opener.place);
            desk.SwitchAway();
            if (endsBefore)
                dialog->EndModal();
            desk.SwitchBack();
            // A dialog that still runs is active on return. If it ended while the program was
            // away, the window with the popup has to be.
            EXPECT_EQ(GetActiveWindow() == dialog->GetPlatformWindow(), !endsBefore);
            // Ends the dialog that is still running in the second pass; in the first it has ended
            // already, and the call must change nothing.
            dialog->EndModal();
            EXPECT_EQ(GetActiveWindow(), window.GetPlatformWindow());
            EXPECT_TRUE(popup->UI_HasKeyboardFocus(false));
            WaitUntilPopupsReopen();
        }
        popup->UI_Show(false);
    }
}

// Opening a second popup has to close the first, since both belong to the same parent.
TEST_F(DismissalTest, AParentHasOnePopupAtATime)
{
    struct Parent : ui::UI_SubView, UI_PopupParent { };
    auto const parent = Show(new Parent, {0, 0, 50, 20});
    boost::intrusive_ptr<UI_PopupWindow> const first(
        new UI_PopupWindow(manager.GetOSDrawSupplier(), parent.get()));
    boost::intrusive_ptr<UI_PopupWindow> const second(
        new UI_PopupWindow(manager.GetOSDrawSupplier(), parent.get()));
    parent->OpenPopup(first);
    parent->OpenPopup(second);
    EXPECT_FALSE(first->UI_IsShown());
    EXPECT_TRUE(second->UI_IsShown());
    // Opening the one that is open already must not count as a replacement and close it.
    parent->OpenPopup(second);
    EXPECT_TRUE(second->UI_IsShown());
}

TEST_F(DismissalTest, AllOpenInTheThemeOfTheirPanel)
{
    auto const theme = DarkenPanel();
    for (Opener const& opener : openers) {
        SCOPED_TRACE(opener.name);
        opener.node->UI_Show(true);
        Click(*opener.node, opener.place);
        ui::OS_Window* const popup = FindOpen();
        // Stops the test here, since the lines below use the pointer.
        ASSERT_TRUE(popup);
        EXPECT_EQ(popup->UI_GetCurrentTheme(), theme);
        // The content is checked beside the window, as a theme set on the window alone would leave
        // the rows in another one.
        EXPECT_EQ(popup->ChildGet(0)->UI_GetCurrentTheme(), theme);
        desk.Press(VK_ESCAPE);
        opener.node->UI_Show(false);
    }
}

} // namespace zylui::controls
