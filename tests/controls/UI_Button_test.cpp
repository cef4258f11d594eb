/*
 * Checks how a button turns presses of the mouse, the keyboard, mnemonics and assistive programs
 * into messages for its listeners. A simulated desk sends the input, the listeners write what they
 * hear into a shared list, and PopHeard takes that list out for comparison. The order matters: a
 * completed click says begin, changed, continue and finish, a given up one begin and cancel. Other
 * tests disturb a press halfway by disabling, moving or removing the button, setting its value, or
 * throwing from a listener. The rest covers names, tool tips, drags and the ways in which
 * subclasses change a press.
 */
#include "zylui/controls/UI_Button.h"

#include "support/ControlTest.h"
#include "support/PaintAgain.h"
#include "support/TraceRecorder.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/ui/CustomSettings.h"
#include "zylui/ui/CustomSettingsManager.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/OS_DataObject.h"
#include "zylui/ui/OS_DropTarget.h"
#include "zylui/ui/OS_ReceiveData.h"

#include <stdexcept>

namespace zylui::controls {

using ::testing::AllOf;
using ::testing::Contains;
using ::testing::Each;
using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

// Draws nothing, so that a button can be created and pressed without any look of its own.
class PlainButton : public UI_Button {
public:
    void UI_Draw(drawbot::Drawbot*) const override { }
};

class UI_ButtonTest : public ControlTest {
protected:
    // The member initializer of button has already run when this body starts, so the button exists
    // and is shown.
    UI_ButtonTest() { button->SetWantsKeyboardFocus(true); }

    // Writes "changed", "begin", "continue", "finish" and "cancel".
    void Listen()
    {
        button->NotifyWhenChanged(OnMessage("changed"));
        button->NotifyWhenChangedInteractively(
            Callback([this](UI_InteractiveControlChangedMessage* message) {
                // Indexed by the message's number, so the order here has to match that of the
                // enumeration.
                char const* const names[] = {"begin", "continue", "finish", "cancel"};
                heard.push_back(names[message->GetChangeMessage()]);
            }));
    }

    boost::intrusive_ptr<PlainButton> button = Show(new PlainButton, {10, 10, 80, 20});
};

} // namespace

// Clicks and Space say begin before changed. The default action of an assistive program says
// changed first, and a call that is not interactive says nothing but changed.
TEST_F(UI_ButtonTest, EachWayToPressItIsHeard)
{
    Listen();
    Click(*button);
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "changed", "continue", "finish")) << "click";

    desk.Press(VK_SPACE);
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "changed", "continue", "finish")) << "space";

    EXPECT_TRUE(button->Acc_DoDefaultAction());
    EXPECT_THAT(PopHeard(), ElementsAre("changed", "begin", "continue", "finish"))
        << "an assistive program";

    button->PerformAction(true, Flags<unsigned char>(), /*interactive=*/false);
    EXPECT_THAT(PopHeard(), ElementsAre("changed")) << "the program";

    // Acts at the press itself and sends neither begin nor finish, so nothing is left for the
    // release.
    button->SetNotificationOnMouseDown(true);
    desk.MoveTo({20, 20});
    desk.Hold(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), ElementsAre("changed")) << "on the press";
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), IsEmpty());

    // The press at 200,200 misses the button, which covers 10 to 90 by 10 to 30. The release at
    // 20,20 hits it and is enough by itself.
    button->SetNotificationOnMouseUp(true);
    desk.MoveTo({200, 200});
    desk.Hold(VK_LBUTTON);
    desk.MoveTo({20, 20});
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), ElementsAre("changed")) << "on a release after a press elsewhere";

    button->SetDisabled(true);
    Click(*button);
    EXPECT_THAT(PopHeard(), IsEmpty()) << "disabled";
}

// Each round presses twice, once by mouse and once by key. A spring-loaded button reports off both
// times, a toggle first on and then off.
TEST_F(UI_ButtonTest, ASpringLoadedButtonComesUpAndAToggleStays)
{
    struct {
        char const* name;
        bool springLoaded;
        ButtonValue first, second;
    } const cases[] = {
        {"spring-loaded", true, kButtonOff, kButtonOff},
        {"toggle", false, kButtonOn, kButtonOff},
    };
    std::vector<ButtonValue> values;
    button->NotifyWhenChanged(Callback([&] { values.push_back(button->GetValue()); }));

    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        button->SetSpringLoaded(c.springLoaded);
        // The listener stays for both rounds, so the values of the round before have to go.
        values.clear();

        Click(*button);
        EXPECT_EQ(button->GetDownState(), c.first == kButtonOn);
        desk.Press(VK_SPACE);
        EXPECT_EQ(button->GetDownState(), c.second == kButtonOn);

        EXPECT_THAT(values, ElementsAre(c.first, c.second));
    }
}

// Such as one that asks first, or opens a menu instead
TEST_F(UI_ButtonTest, ItComesUpThoughASubclassDoesNotActOnAPress)
{
    struct Asking : PlainButton {
        // The three switches choose what the subclass does instead of, or before, the usual
        // action. With all of them off it swallows the press, as a button does whose question was
        // answered with no.
        void PerformAction(bool value, Flags<unsigned char> modifiers, bool interactive) override
        {
            // Noted at the moment of the action: the button still has to look pressed then,
            // whatever becomes of it.
            wasDown = GetDownState();
            if (setsValue)
                SetValue(value ? kButtonOn : kButtonOff);
            if (setsDown)
                SetDownState(value);
            if (answer)
                PlainButton::PerformAction(value, modifiers, interactive);
        }
        bool answer = false;
        bool setsValue = false;
        bool setsDown = false;
        bool wasDown = false;
    };
    boost::intrusive_ptr<Asking> const asking = Show(new Asking, {10, 50, 80, 20});
    asking->SetWantsKeyboardFocus(true);
    asking->NotifyWhenChanged(OnMessage("changed"));
    // The click comes first because it also brings the focus, which the key after it needs.
    std::pair<char const*, std::function<void()>> const presses[] = {
        {"click", [&] { Click(*asking); }}, {"key", [&] { desk.Press(VK_SPACE); }},
        {"press", [&] {
             asking->SetNotificationOnMouseDown(true);
             Click(*asking);
             asking->SetNotificationOnMouseDown(false);
         }}};
    for (bool const springLoaded : {true, false}) {
        asking->SetSpringLoaded(springLoaded);
        for (auto const& [name, press] : presses) {
            SCOPED_TRACE(std::string(name) + (springLoaded ? "" : " on a toggle"));
            asking->answer = false;
            press();
            EXPECT_TRUE(asking->wasDown);
            EXPECT_FALSE(asking->GetDownState());
            EXPECT_THAT(PopHeard(), IsEmpty());

            asking->answer = true;
            press();
            // Once the base class acts, a spring-loaded button comes up again and a toggle stays
            // down.
            EXPECT_EQ(asking->GetDownState(), !springLoaded);
            EXPECT_THAT(PopHeard(), ElementsAre("changed"));
            // Puts a toggle back for the next press. SetValue tells no listener, or the next round
            // would not start with an empty list.
            asking->SetValue(kButtonOff);
        }
    }
    // The loop has left the button a toggle. From here on the subclass doesn't call the base
    // class, and the button must keep the state that the subclass sets.
    asking->answer = false;
    asking->setsValue = true;
    Click(*asking);
    EXPECT_TRUE(asking->GetDownState()) << "by itself";
    asking->SetValue(kButtonOff);
    asking->setsValue = false;
    asking->setsDown = true;
    // The first click leaves the button looking down, so the second one passes false to
    // PerformAction and brings it up.
    for (bool const isDown : {true, false}) {
        Click(*asking);
        EXPECT_EQ(asking->GetDownState(), isDown) << "by its look alone";
    }
}

// {5, 5} lies on the button and {5, 100} below it. The look follows the pointer while the capture
// lasts, and the place of the release decides between an action and a cancel.
TEST_F(UI_ButtonTest, APressFollowsThePointerAndActsOnlyOnTheButton)
{
    Listen();
    MoveTo(*button, {5, 5});
    desk.Hold(VK_LBUTTON);
    EXPECT_TRUE(button->GetDownState());
    EXPECT_TRUE(button->IsButtonCaptured());

    MoveTo(*button, {5, 100});
    EXPECT_FALSE(button->GetDownState());
    MoveTo(*button, {6, 6});
    EXPECT_TRUE(button->GetDownState());

    MoveTo(*button, {5, 100});
    desk.Release(VK_LBUTTON);
    EXPECT_FALSE(button->GetDownState());
    EXPECT_FALSE(button->IsButtonCaptured());
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "cancel"));
}

// A cancelled press must not put back the state from before it, since the owner's value is newer.
// The first half gives up a click by leaving the button, the second a held key by losing the
// focus.
TEST_F(UI_ButtonTest, APressThatCameToNothingLeavesWhatTheOwnerSetMeanwhile)
{
    button->SetSpringLoaded(false);
    MoveTo(*button, {5, 5});
    desk.Hold(VK_LBUTTON);
    button->SetValue(kButtonOn); // what it plays began by itself
    MoveTo(*button, {5, 100});
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(button->GetValue(), kButtonOn);
    EXPECT_TRUE(button->GetDownState());

    // The key reaches the button because the press above gave it the focus.
    desk.Hold(VK_SPACE);
    button->SetValue(kButtonOff); // and ended so
    button->UI_LoseKeyboardFocus();
    desk.Release(VK_SPACE);
    EXPECT_EQ(button->GetValue(), kButtonOff);
    EXPECT_FALSE(button->GetDownState());
}

// By a timer, or each time that he hears of anything
TEST_F(UI_ButtonTest, AnOwnerWhoShowsAllAgainTakesNoPressBack)
{
    bool loops = false;
    // Writes the owner's own state back to the button, also in the middle of a press. The button
    // must still aim at the opposite of that state.
    auto const showAll = [&] { button->SetValue(loops ? kButtonOn : kButtonOff); };
    button->SetSpringLoaded(false);
    // Changed is heard before continue and finish, so loops is up to date when showAll runs for
    // those. Otherwise it would set the old value again.
    button->NotifyWhenChanged(Callback([&] { loops = button->GetValue() == kButtonOn; }));
    button->NotifyWhenChangedInteractively(Callback(showAll));
    button->UI_GainKeyboardFocus(ui::kFocusRestored);
    MoveTo(*button, {5, 5});
    for (int const key : {VK_SPACE, VK_LBUTTON}) {
        // Starting from false, the first press turns looping on and the second off, for each key
        // in turn.
        for (bool const loopsNext : {true, false}) {
            desk.Hold(key);
            showAll();
            desk.Release(key);
            EXPECT_EQ(loops, loopsNext) << key;
        }
    }
}

TEST_F(UI_ButtonTest, AHeldPressRepeatsWhileThePointerIsOnTheButton)
{
    Listen();
    MoveTo(*button, {5, 5});
    desk.Hold(VK_LBUTTON);
    // 240 is still within the delay before the first repeat.
    desk.Advance(240);
    EXPECT_THAT(PopHeard(), ElementsAre("begin"));
    desk.Advance(1000);
    std::vector<std::string> const repeats = PopHeard();
    EXPECT_THAT(repeats, Each("continue"));
    // About 20 repeats in 1000 ms make one each 50 ms. One more or less depends on where the first
    // one falls.
    EXPECT_NEAR(double(repeats.size()), 20, 1);

    // Away from the button the repeats pause, but the press isn't over: it goes on once the
    // pointer is back.
    MoveTo(*button, {5, 100});
    desk.Advance(500);
    EXPECT_THAT(PopHeard(), IsEmpty());

    MoveTo(*button, {5, 5});
    desk.Release(VK_LBUTTON);
    // After repeats, the release brings no further continue between changed and finish, unlike a
    // quick click.
    EXPECT_THAT(PopHeard(), ElementsAre("changed", "finish"));
    desk.Advance(500);
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(UI_ButtonTest, AButtonThatIsDisabledWhileHeldComesUpWithoutActing)
{
    Listen();
    MoveTo(*button, {5, 5});
    desk.Hold(VK_LBUTTON);
    // The release further down finds a button that may no longer act, so the press ends in cancel
    // and changed is never heard.
    button->SetDisabled(true);
    desk.Run();
    EXPECT_FALSE(button->GetDownState());
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "cancel"));
}

TEST_F(UI_ButtonTest, AButtonThatIsDisabledAsItsChangeBeginsComesUpWithoutActing)
{
    button->SetWantsKeyboardFocus(true);
    Listen();
    // Added after Listen, so begin is written down before the button is disabled. The action that
    // would follow must then not take place.
    button->NotifyWhenChangedInteractively(Callback([this] { button->SetDisabled(true); }));
    std::function<void()> const presses[] = {
        [this] { Click(*button); },
        [this] { desk.Press(VK_SPACE); },
    };
    for (auto const& press : presses) {
        // The round before has left the button disabled, so each one enables it and gives it the
        // focus anew.
        button->SetEnabled();
        button->UI_GainKeyboardFocus(ui::kFocusRestored);
        press();
        EXPECT_FALSE(button->GetDownState());
        EXPECT_THAT(PopHeard(), ElementsAre("begin", "cancel"));
    }
}

TEST_F(UI_ButtonTest, AHeldButtonRepeatsOnInItsNewPlace)
{
    auto const panel = Show(new UI_ControlView, {0, 100, 400, 200});
    Listen();
    MoveTo(*button, {5, 5});
    desk.Hold(VK_LBUTTON);
    // The fixture's pointer keeps the button alive while it has no parent.
    content->ChildRemove(button);
    panel->ChildPushBack(button);
    // Drops begin, so that the next check sees just what comes after the move.
    PopHeard();
    desk.Advance(400);
    EXPECT_THAT(PopHeard(), AllOf(Contains("continue"), Each("continue")));

    // This time the button gets no new parent, and the release ends the press with cancel instead
    // of changed.
    panel->ChildRemove(button);
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), ElementsAre("cancel")) << "nobody can press what has gone";
}

TEST_F(UI_ButtonTest, TheMouseShowsOnlyOnWhatItPresses)
{
    boost::intrusive_ptr<UI_TextButton> const under = Show(new UI_TextButton, {10, 150, 80, 22});
    boost::intrusive_ptr<UI_TextButton> const next = Show(new UI_TextButton, {110, 150, 80, 22});
    MoveTo(*under, {5, 5});
    ASSERT_TRUE(under->UI_IsMouseOver(false));

    // The two change places without any movement of the mouse, so the press itself has to find out
    // what lies under the pointer now.
    under->UI_SetLocalRectF({110, 200, 80, 22});
    next->UI_SetLocalRectF({10, 150, 80, 22}); // under the mouse, which rests
    desk.Hold(VK_LBUTTON);
    // Both buttons have to be painted anew: one gains the look of being under the mouse and the
    // other loses it.
    EXPECT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow()));
    desk.Release(VK_LBUTTON);
    EXPECT_TRUE(next->UI_IsMouseOver(false));
    EXPECT_FALSE(under->UI_IsMouseOver(false));
}

TEST_F(UI_ButtonTest, APressThatRemovesTheButtonThroughTheFocusIsNone)
{
    auto const field = Show(new PlainButton, {10, 50, 80, 20});
    field->SetWantsKeyboardFocus(true);
    // Set anew in each round. It's still empty when the field first gets the focus, and calling it
    // then would throw.
    std::function<void()> leave;
    field->InstallFocusChangedFunction(
        Callback([&](ui::UI_Node* node, ui::FocusChangeReason reason) {
            // Acts when a click elsewhere takes the focus from the field, which happens in the
            // middle of the button's own press. Giving the field the focus with kFocusRestored
            // doesn't count.
            if (reason == ui::kFocusMouse && !node->UI_HasKeyboardFocus(false))
                leave();
        }));
    Listen();
    // Removal has to be the last way, since each round merely shows the button again and doesn't
    // add it back.
    std::function<void()> const ways[] = {
        [this] { button->UI_Show(false); },
        [this] { content->ChildRemove(button); },
    };
    for (auto const& way : ways) {
        button->UI_Show(true);
        field->UI_GainKeyboardFocus(ui::kFocusRestored);
        leave = way;
        Click(*button);
        // Not even begin is heard, because the button was gone or hidden before its press had
        // started.
        EXPECT_THAT(PopHeard(), IsEmpty());
        EXPECT_FALSE(button->GetDownState());
    }
}

TEST_F(UI_ButtonTest, AListenerMayTakeTheButtonAway)
{
    Listen();
    // Deletes the button from within its own message. The listener added after this one must still
    // be called, and the press must still run to finish.
    button->NotifyWhenChanged(Callback([&] { content->DeleteChildren(); }));
    button->NotifyWhenChanged(OnMessage("changed again"));
    // Taken beforehand, as the test gives up its pointer in the next line. After that the test
    // holds no reference that would keep the button alive during the click.
    POINT const place = OnScreen(*button, {5, 5});
    button = nullptr;

    desk.Click(place);

    EXPECT_THAT(PopHeard(), ElementsAre("begin", "changed", "changed again", "continue", "finish"));
    EXPECT_FALSE(manager.HasInputCapture());
}

TEST_F(UI_ButtonTest, AListenerThatFailsCancelsTheChange)
{
    TraceRecorder const trace;
    Listen();
    // Listen has registered first, so changed is written down before this one throws. The
    // exception turns the rest of the change into cancel.
    button->NotifyWhenChanged(Callback([] { throw std::runtime_error("no"); }));
    Click(*button);
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "changed", "cancel")) << "click";
    desk.Press(VK_SPACE);
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "changed", "cancel")) << "space";
}

TEST_F(UI_ButtonTest, AListenerThatFailsAtTheBeginningStopsNoPress)
{
    TraceRecorder const trace;
    Listen();
    // Throws just at begin, after the listener from Listen has noted it. Unlike a failure during
    // changed, this one leaves the press to go on to its end.
    button->NotifyWhenChangedInteractively(
        Callback([](UI_InteractiveControlChangedMessage* message) {
            if (message->GetChangeMessage() == message->kBeginChange)
                throw std::runtime_error("no");
        }));
    Click(*button);
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "changed", "continue", "finish")) << "click";
    desk.Press(VK_SPACE);
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "changed", "continue", "finish")) << "space";
    EXPECT_FALSE(button->GetDownState());
}

// The keyboard

TEST_F(UI_ButtonTest, AKeyActsWhenTheButtonThatItPressedStillHasTheFocus)
{
    // A second place for the focus to go to while the key is held.
    auto const other = Show(new PlainButton, {10, 50, 80, 20});
    other->SetWantsKeyboardFocus(true);
    Listen();
    button->UI_GainKeyboardFocus(ui::kFocusRestored);

    desk.Hold(VK_SPACE);
    EXPECT_TRUE(button->GetDownState());
    other->UI_GainKeyboardFocus(ui::kFocusRestored);
    EXPECT_FALSE(button->GetDownState());
    // The focus returns before the release, but the press was given up when it left. Not even
    // begin is heard, since a key sends it at the release and not when it goes down.
    button->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Release(VK_SPACE);
    EXPECT_THAT(PopHeard(), IsEmpty());

    desk.Press(VK_SPACE);
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "changed", "continue", "finish"));
}

TEST_F(UI_ButtonTest, AKeyThatIsReleasedDuringADragActs)
{
    auto const dragged = Show(new PlainButton, {10, 50, 80, 20});
    // Keeps the focus on the first button while this one is pressed with the mouse. Otherwise the
    // held key would be given up.
    dragged->SetChangeFocusOnClick(false);
    Listen();
    button->UI_GainKeyboardFocus(ui::kFocusRestored);
    MoveTo(*dragged, {5, 5});
    desk.Hold(VK_SPACE);
    desk.Hold(VK_LBUTTON);
    desk.Release(VK_SPACE);
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "changed", "continue", "finish"));
    EXPECT_FALSE(button->GetDownState());
    desk.Press(VK_SPACE);
    EXPECT_THAT(PopHeard(), IsEmpty()) << "the drag uses up new keys";
}

TEST_F(UI_ButtonTest, EscapeGivesUpTheFocusUnlessTheHostForbidsIt)
{
    for (bool const loses : {false, true}) {
        // The case that keeps the focus comes first. The setting is left at true for the check
        // after the loop.
        manager.GetCustomSettingsManager()->SetCustomSetting(
            ui::LOSE_FOCUS_FROM_BUTTON_ON_ESC, loses);
        button->UI_GainKeyboardFocus(ui::kFocusRestored);
        desk.Press(VK_ESCAPE);
        EXPECT_EQ(button->UI_HasKeyboardFocus(true), !loses);
    }

    // The release of a press that closed a dialog
    button->UI_GainKeyboardFocus(ui::kFocusRestored);
    // The setting would allow the focus to go, but a release without its press must not do it.
    desk.Release(VK_ESCAPE);
    EXPECT_TRUE(button->UI_HasKeyboardFocus(true));
}

TEST_F(UI_ButtonTest, TheMnemonicPressesIt)
{
    manager.EnableMnemonics();
    Listen();
    UTF16String label;
    EXPECT_TRUE(button->UI_ProcessStringAndSetMnemonic(L"&Open", label));
    desk.Hold(VK_MENU);
    desk.Hold('O');
    // The second Hold without a release is what a keyboard sends while a key stays down. It must
    // not press the button again.
    desk.Hold('O'); // repeats
    desk.Release('O');
    desk.Release(VK_MENU);
    // As with an assistive program, changed comes before begin.
    EXPECT_THAT(PopHeard(), ElementsAre("changed", "begin", "continue", "finish"));
    EXPECT_TRUE(button->UI_HasKeyboardFocus(true));

    button->SetSpringLoaded(false);
    for (auto const value : {kButtonOn, kButtonOff}) {
        desk.Press('O', {VK_MENU});
        EXPECT_EQ(button->GetValue(), value) << "as by any other press";
        EXPECT_EQ(button->GetDownState(), value == kButtonOn);
    }
}

TEST_F(UI_ButtonTest, AssistiveProgramsKnowItsNameAndState)
{
    UTF16String name;
    button->Acc_GetName(name);
    EXPECT_EQ(name, L"") << "Its class says nothing to people.";
    // The node's ID serves as a name while there is no tool tip, and the tool tip replaces it once
    // there is one.
    button->UI_SetNodeID("Repeat");
    button->Acc_GetName(name);
    EXPECT_EQ(name, L"Repeat");
    button->UI_SetToolTip(L"Loop", 0);
    button->Acc_GetName(name);
    EXPECT_EQ(name, L"Loop");

    platform::SetWinEventListener([&](DWORD event, HWND, LONG, LONG) {
        if (event == EVENT_OBJECT_STATECHANGE)
            heard.push_back(button->GetDownState() ? "down" : "up");
    });
    // On is set twice, but the second time changes nothing and sends no event. Three calls
    // therefore give two entries.
    for (ButtonValue const value : {kButtonOn, kButtonOn, kButtonOff})
        button->SetValue(value);
    // The listener refers to local variables and to the fixture, so it has to be gone before they
    // are.
    platform::SetWinEventListener(nullptr);
    EXPECT_THAT(PopHeard(), ElementsAre("down", "up"));

    for (bool const down : {true, false}) {
        // The state that assistive programs read follows the look of the button, even when no
        // value has been set.
        button->SetDownState(down);
        Flags<ULong32> state;
        button->Acc_GetState(state);
        EXPECT_EQ(state.IsSet(accessibility::kAccStatePressed), down);
    }
}

// Modifier keys

TEST_F(UI_ButtonTest, ToolTipsFollowTheModifierKeysThatTheyAreFor)
{
    button->UI_SetToolTip(L"Host", 0);
    button->InsertModifiedToolTip(Flags<unsigned char>(), L"Plain");
    button->InsertModifiedToolTip(Flags<unsigned char>(ui::kModKeyShift), L"With Shift");
    // The first text for a combination stays, and a second one for the same keys is ignored.
    button->InsertModifiedToolTip(Flags<unsigned char>(ui::kModKeyShift), L"Too late");
    std::vector<UTF16String> tips{button->UI_GetToolTip()};
    auto const note = [&] { tips.push_back(button->UI_GetToolTip()); };

    desk.Hold(VK_SHIFT);
    note();
    desk.Hold(VK_CONTROL);
    note();
    desk.Release(VK_SHIFT);
    note();
    desk.Release(VK_CONTROL);
    note();

    // Shift and Control together have no tip of their own and keep that for Shift. Control alone
    // falls back on the plain one. The host's tip shows until the first key and doesn't return.
    EXPECT_THAT(tips, ElementsAre(L"Host", L"With Shift", L"With Shift", L"Plain", L"Plain"));
}

// Drags

TEST_F(UI_ButtonTest, ItLooksPressedWhileItWouldTakeWhatIsDraggedOverIt)
{
    using datatransfer::OS_DataObject;
    datatransfer::OwnedInterface<OS_DataObject> const data(new OS_DataObject);
    // Four bytes: the letter a in UTF-16, low byte first, and a terminating zero, whose last byte
    // is the one that ends the literal.
    data->Put(CF_UNICODETEXT, TYMED_HGLOBAL, "a\0\0", 4);
    datatransfer::OS_DropTarget target;
    ASSERT_TRUE(target.RegisterWithWindow(&window));
    POINT const over = OnScreen(*button, {5, 5});
    POINTL const position{over.x, over.y};
    // DragEnter and Drop have the same signature, so one function can call either. The effect goes
    // in as what the source allows and comes back as what the button takes.
    auto const drag = [&](auto step) {
        DWORD effect = DROPEFFECT_COPY;
        (target.*step)(data.get(), MK_LBUTTON, position, &effect);
        return effect;
    };

    button->SetSpringLoaded(false);
    button->SetWantsDragDropEvents(true);
    // The wish alone is not enough, and neither is a pointer to an empty function. A callable one
    // has to be set.
    EXPECT_FALSE(button->UI_WantsDragDropEvents());
    button->SetDragSupportFxn(boost::make_shared<UI_Button::DragSupportFunction::element_type>());
    EXPECT_FALSE(button->UI_WantsDragDropEvents());

    bool accepts = true;
    button->SetDragSupportFxn(
        Callback([&](UI_Button::DropAction action, UI_Button::DropSupportData* support) {
            char const* const names[] = {"enter", "over", "leave", "drop"};
            // Notes the look at the time of the call: the button goes down after an accepted
            // enter, and it is back to its own state before leave or drop is told.
            heard.push_back(names[action] + std::string(button->GetDownState() ? " down" : " up"));
            UTF16String text;
            EXPECT_TRUE(support->data->GetAsText(text));
            // Leaving has no effect to choose, so the pointer is null for that action and has to
            // be checked before writing.
            EXPECT_EQ(support->effect == nullptr, action == UI_Button::kDropLeave);
            if (support->effect)
                *support->effect = datatransfer::kDropEffectCopy;
            return accepts;
        }));

    for (ButtonValue const value : {kButtonOff, kButtonOn}) {
        button->SetValue(value);
        EXPECT_EQ(drag(&IDropTarget::DragEnter), DROPEFFECT_COPY);
        EXPECT_TRUE(button->GetDownState());
        target.DragLeave();
        // Back to what the value says: up when off, down when on.
        EXPECT_EQ(button->GetDownState(), value == kButtonOn);
    }
    EXPECT_THAT(PopHeard(), ElementsAre("enter up", "leave up", "enter down", "leave down"));

    drag(&IDropTarget::DragEnter);
    // The value was on when the drag entered. Leaving must show the new value and not the look
    // from before.
    button->SetValue(kButtonOff); // what it shows closes meanwhile
    target.DragLeave();
    EXPECT_FALSE(button->GetDownState());
    PopHeard();

    drag(&IDropTarget::DragEnter);
    EXPECT_EQ(drag(&IDropTarget::Drop), DROPEFFECT_COPY);
    EXPECT_THAT(PopHeard(), ElementsAre("enter up", "drop up"));

    accepts = false;
    // The callback still writes copy as its effect, but its refusal counts for more: the source
    // gets none and the button stays up.
    EXPECT_EQ(drag(&IDropTarget::DragEnter), DROPEFFECT_NONE);
    EXPECT_FALSE(button->GetDownState());
}

TEST_F(UI_ButtonTest, ASubclassMayFollowAPressInItsOwnTime)
{
    struct Slow : PlainButton {
        bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override
        {
            // Takes over the press alone. All other events go on to the usual handling.
            if (!event.IsAction(ui::PointerEvent::kActionDown))
                return PlainButton::UI_DoMouseEvent(target, event);
            // The interval is in seconds. Within the 1100 ms that the test waits, repeats fall at
            // 500 and 1000, which gives the two continues.
            ui::UI_NodeManager::Get()->BeginInputCapture(
                new ButtonInputCapture(this, /*repeatInterval=*/0.5f, event, event.GetModKey()));
            return true;
        }
    };
    // Replaces the fixture's button before Listen, so that the listeners are attached to this one.
    button = Show(new Slow, {10, 50, 80, 20});
    Listen();
    MoveTo(*button, {5, 5});
    desk.Hold(VK_LBUTTON);
    desk.Advance(1100);
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "continue", "continue", "changed", "finish"));
}

// One that a host paints in each row of a table, say
TEST_F(UI_ButtonTest, OutsideOfWindowsItTakesThePressesThatItsHostHandsOn)
{
    // Takes the place of the button that was shown and belongs to no window, so events have to be
    // handed to it directly.
    button = new PlainButton;
    button->UI_SetLocalRectF({0, 0, 100, 20});
    button->SetNotificationOnMouseDown(true);
    Listen();
    EXPECT_TRUE(button->UI_DoMouseEvent(button.get(), ui::MakePress()));
    EXPECT_THAT(PopHeard(), ElementsAre("changed"));

    button->SetNotificationOnMouseDown(false);
    // Show did this for the other buttons. Here the test has to make it visible itself before
    // sending events through dispatch.
    button->UI_Show(true);
    button->UI_DispatchPointerEvent(ui::MakePress(), /*skipNativeChildren=*/true);
    // A release at 0,0, which is within the button's 100 by 20, so the press completes as an
    // ordinary click does.
    ui::MouseEvent const release(ui::PointerEvent::kActionUp, ui::kLeftButton, 1, {0, 0},
        Flags<unsigned char>(), {}, {0, 0}, ui::PointerEvent::kSubTypeMouse);
    button->UI_DispatchPointerEvent(release, /*skipNativeChildren=*/true);
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "changed", "continue", "finish"));
}

TEST_F(UI_ButtonTest, ASubclassHearsOfTheTipsThatKeysBring)
{
    struct Tool : PlainButton {
        // Gets the bare text each time the keys bring another tip. The "!" goes to the base class
        // alone, so a status without it shows that the inserted text is handed over and not the
        // one shown last.
        void UI_SetToolTip(UTF16String const& text, Long32 width) override
        {
            status = text;
            PlainButton::UI_SetToolTip(text + L"!", width);
        }
        UTF16String status;
    };
    auto const tool = Show(new Tool, {10, 50, 80, 20});
    tool->InsertModifiedToolTip(Flags<unsigned char>(), L"Moves it");
    tool->InsertModifiedToolTip(Flags<unsigned char>(ui::kModKeyShift), L"Copies it");
    desk.Hold(VK_SHIFT);
    EXPECT_EQ(tool->status, L"Copies it");
    desk.Release(VK_SHIFT);
    EXPECT_EQ(tool->status, L"Moves it");
}

} // namespace zylui::controls
