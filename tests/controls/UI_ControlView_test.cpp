/*
 * Tests what controls inherit from their base class: state flags for painting, notifications,
 * keyboard focus and mnemonics, along with the toggler that keeps a popup from reopening. Input
 * mostly comes from a simulated desk, which moves the mouse, presses keys and advances the time.
 * For mnemonics the order matters: the manager must have them enabled before a label is processed,
 * processing stores the letter in the control, and a later key press may then move the focus
 * there.
 */
#include "zylui/controls/UI_ControlView.h"

#include "support/ControlTest.h"
#include "support/PaintAgain.h"
#include "zylui/controls/PopupToggler.h"
#include "zylui/controls/UI_TestingSupport.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/ui/InputCapture.h"

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

// A bare control that makes inherited members callable from the tests. It reports each mouse event
// it gets as a hover and leaves the event unhandled by returning false.
class PlainControl : public UI_ControlView {
public:
    using UI_ControlView::FilterKeyboardEvents_;
    using UI_ControlView::ForwardControlMessageFromChild;
    using UI_ControlView::SendControlMessage;
    using UI_ControlView::SendHover;
    using UI_ControlView::SetValueKnown;

    bool UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event) override
    {
        SendHover(event);
        return false;
    }
    // While this control has the focus, a letter without Alt may serve as a mnemonic unless
    // takesLetters is set, which makes it behave like a text field.
    bool UI_AllowsSingleKeyMnemonic() const override { return !takesLetters; }

    bool takesLetters = false;
};

class UI_ControlViewTest : public ControlTest {
protected:
    boost::intrusive_ptr<PlainControl> control = Show(new PlainControl, {10, 10, 80, 20});
    // Lies below the first control without touching it, at 50 to 70 against 10 to 30, so the mouse
    // is over one of them at most.
    boost::intrusive_ptr<PlainControl> other = Show(new PlainControl, {10, 50, 80, 20});
};

} // namespace

TEST_F(UI_ControlViewTest, TheStateSaysHowToPaint)
{
    using S = Flags<ULong32>;
    control->SetWantsKeyboardFocus(true);
    // Wanting the focus is not having it, so no flag is set yet.
    EXPECT_EQ(control->GetControlState(true), S());

    MoveTo(*control, {5, 5});
    control->SetDownState(true);
    control->UI_GainKeyboardFocus(ui::kFocusMouse);
    S const all(kControlStateDown | kControlStateRollover | kControlStateFocused);
    EXPECT_EQ(control->GetControlState(true), all);

    // Hides only the focus flag; the control keeps the focus, as the call with false shows further
    // down.
    control->SetSuppressFocusDrawing(true);
    EXPECT_EQ(control->GetControlState(true), S(kControlStateDown | kControlStateRollover));

    // While another control holds the mouse, rollover is left out of the state for painting.
    // Passing false gives the flags without either of these adjustments.
    manager.BeginInputCapture(new ui::InputCapture(other, ui::MakePress()));
    EXPECT_EQ(control->GetControlState(true), S(kControlStateDown));
    EXPECT_EQ(control->GetControlState(false), all);
    manager.EndInputCapture(true);

    control->SetDisabled(true);
    // The mouse is still over the control and the capture has ended, but a disabled control shows
    // no rollover. Down stays.
    EXPECT_EQ(control->GetControlState(true), S(kControlStateDown | kControlStateDisabled));
}

TEST_F(UI_ControlViewTest, TheMouseShowsNowhereElseDuringADrag)
{
    auto const button = Show(new UI_TextButton, {100, 10, 80, 20});
    MoveTo(*button, {5, 5});
    // The capture takes the rollover from the button although the mouse has not moved, so the
    // button has to be repainted without any mouse event of its own.
    manager.BeginInputCapture(new ui::InputCapture(other, ui::MakePress()));
    EXPECT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow()));
}

TEST_F(UI_ControlViewTest, OwnersHearWhetherTheValueIsKnownOnlyWhenThatChanges)
{
    int heardTimes = 0;
    control->NotifyWhenUnknownStateChanged(Callback([&](UI_ControlView*) { ++heardTimes; }));
    EXPECT_TRUE(control->IsValueUnknown());
    control->SetValueKnown();
    // The value is already known here, so this call must not notify again.
    control->SetValueKnown();
    EXPECT_EQ(heardTimes, 1);
    control->NotifyWhenUnknownStateChanged(
        boost::make_shared<boost::function<void(UI_ControlView*)>>());
    control->SetValueUnknown();
    EXPECT_TRUE(control->IsValueUnknown());
}

TEST_F(UI_ControlViewTest, HoverListenersHearMovesOverTheControl)
{
    control->NotifyHover(Callback([&](UI_HoverMessage* message) {
        heard.push_back(message->IsAction(ui::PointerEvent::kActionMove) ? "move" : "other");
    }));
    MoveTo(*control, {5, 5});
    EXPECT_THAT(PopHeard(), ::testing::Contains("move"));
    desk.Hold(VK_LBUTTON);
    desk.Release(VK_LBUTTON);
    // The press and release reach the control and are sent on as hovers too, but they must not
    // pass for moves.
    EXPECT_THAT(PopHeard(), ::testing::Not(::testing::Contains("move")));
}

TEST_F(UI_ControlViewTest, AParentPassesOnItsChildsMessageAsItsOwn)
{
    std::vector<UI_ControlView*> subjects;
    auto const note = [&] {
        return Callback(
            [&](UI_ControlMessage* message) { subjects.push_back(message->GetControl()); });
    };
    control->NotifyWhenChanged(note());
    // Forwarding happens in the middle of delivery: other announces the message as its own before
    // the remaining listeners of control get their turn.
    control->NotifyWhenChanged(Callback([&](UI_ControlChangedMessage* message) {
        other->ForwardControlMessageFromChild(message);
    }));
    // Registered after the forwarding listener to show that the message names control again once
    // other has finished with it.
    control->NotifyWhenChanged(note());
    other->NotifyWhenChanged(note());

    UI_TestingSupport::SendControlValueChangeMessage(control.get());

    EXPECT_THAT(subjects, ElementsAre(control.get(), other.get(), control.get()));
}

TEST_F(UI_ControlViewTest, SubclassesSendAMessageToOneHandler)
{
    UI_ControlChangedMessage message(*control);
    // Having no handler is allowed and does nothing.
    PlainControl::SendControlMessage(nullptr, &message);
    PlainControl::SendControlMessage(
        Callback([this](UI_ControlChangedMessage*) { heard.push_back("changed"); }), &message);
    EXPECT_THAT(PopHeard(), ElementsAre("changed"));
}

TEST_F(UI_ControlViewTest, AMessageOfAnotherClassDoesNotReachTheHandler)
{
    // The parameter type of a callback decides which messages it gets. The message sent below is
    // not a button message, so this handler is skipped while the one after it is still called.
    control->NotifyWhenChanged(Callback([](UI_ButtonChangedMessage*) { FAIL(); }));
    control->NotifyWhenChanged(OnMessage("the next one"));
    UI_TestingSupport::SendControlValueChangeMessage(control.get());
    EXPECT_THAT(PopHeard(), ElementsAre("the next one"));
}

TEST_F(UI_ControlViewTest, APictureMessageNamesTheControlsOwnSupplier)
{
    UI_PictureSupplyMessage message(
        Flags<ULong32>(), *control, Flags<unsigned char>(), /*supplier=*/nullptr);
    // With no supplier given, the message falls back on the one the control draws with, here that
    // of its parent.
    EXPECT_EQ(message.GetDrawSupplier(), content->UI_GetDrawSupplier());
    EXPECT_NE(message.GetDrawSupplier(), nullptr);
    message.SetSubject(nullptr);
    // Without a subject there is no control to name, and asking for it throws instead of returning
    // null.
    EXPECT_THROW(message.GetControl(), std::exception);
}

TEST_F(UI_ControlViewTest, AFocusThatIsGivenUpGoesToNoOtherControl)
{
    control->SetWantsKeyboardFocus(true);
    other->SetWantsKeyboardFocus(true);
    control->UI_GainKeyboardFocus(ui::kFocusMouse);
    // kFocusLost tells of a focus being given up, so it is refused even by a control that wants
    // the focus, and the present holder keeps it.
    EXPECT_FALSE(other->UI_GainKeyboardFocus(ui::kFocusLost));
    EXPECT_TRUE(control->UI_HasKeyboardFocus(true));
}

// Mnemonics

TEST_F(UI_ControlViewTest, ALabelNamesItsMnemonic)
{
    constexpr std::size_t kNone = UTF16String::npos;
    struct {
        wchar_t const* label;
        // The plain call finds only a letter marked by a single &. With -1 the other call also
        // accepts a letter in brackets, or else takes the first one; an index of 0 or more names
        // the character itself, so 2 in "open" gives E.
        int index; // of the call for many formats; -2 for the plain one
        wchar_t const* displayed;
        wchar_t letter; // 0 for none
        // Counts in the displayed text, where && has become one character: the P of "Cut & paste"
        // is at 6. A letter in brackets is not displayed and counts in the label instead, so the S
        // of "Save As (S)" is at 9 although only 8 characters are shown.
        std::size_t location;
    } const cases[] = {
        {L"&Open", -2, L"Open", L'O', 0},
        {L"Save &as", -2, L"Save as", L'A', 5},
        {L"Cut && &paste", -2, L"Cut & paste", L'P', 6},
        {L"L&\u00f6schen", -2, L"L\u00f6schen", L'\u00d6', 1},
        {L"&\u0130leri", -2, L"\u0130leri", L'I', 0},
        {L"Open", -2, L"Open", 0, kNone},
        {L"Save && &quit", -1, L"Save & quit", L'Q', 7},
        {L"Save As (S)", -1, L"Save As ", L'S', 9},
        {L"Q&&A", -1, L"Q&A", L'Q', 0},
        {L"open", -1, L"open", L'O', 0},
        {L"open", 2, L"open", L'E', 2},
        {L"", -1, L"", 0, kNone},
    };
    manager.EnableMnemonics();
    for (auto const& c : cases) {
        SCOPED_TRACE(::testing::PrintToString(std::wstring(c.label)));
        PlainControl fresh;
        // The control lives on the stack, so letting go of the last reference must not delete it.
        fresh.SetNeverDelete();
        UTF16String displayed = c.label;
        wchar_t letter = 0;
        // Both calls get the same string as label and result, so they have to work in place.
        bool const found = c.index == -2
            ? fresh.UI_ProcessStringAndSetMnemonic(displayed, displayed)
            : fresh.UI_ProcessStringAndSetMnemonicInMultiFormat(
                displayed, displayed, letter, c.index);
        EXPECT_EQ(found, c.letter != 0);
        EXPECT_EQ(displayed, c.displayed);
        EXPECT_EQ(
            fresh.GetMnemonicKeyCode(), ui::KeyboardCode::CreateFromKeyboardChar(c.letter, false));
        EXPECT_EQ(fresh.GetMnemonicLocation(), c.location);
        UTF16String shortcut;
        fresh.Acc_GetKeyboardShortcut(shortcut);
        EXPECT_EQ(shortcut, c.letter ? UTF16String(L"Alt+") + c.letter : UTF16String());
    }

    UTF16String displayed;
    control->UI_ProcessStringAndSetMnemonic(L"&Open", displayed);
    // A new label without a mark must also clear the letter of the old one.
    control->UI_ProcessStringAndSetMnemonic(L"Open", displayed);
    EXPECT_EQ(control->GetMnemonicKeyCode(), ui::KeyboardCode());

    manager.DisableMnemonics();
    EXPECT_FALSE(control->UI_ProcessStringAndSetMnemonic(L"&Open", displayed));
    // With mnemonics disabled the label comes back untouched, & included.
    EXPECT_EQ(displayed, L"&Open");
}

TEST_F(UI_ControlViewTest, TheMnemonicGivesTheFocus)
{
    manager.EnableMnemonics();
    UTF16String label;
    control->UI_ProcessStringAndSetMnemonic(L"&Open", label);
    other->SetWantsKeyboardFocus(true);
    // Control moves into a panel so that one row can hide it through its parent. The fixture's
    // pointer keeps it alive while it has no parent.
    auto const panel = Add(*content, {0, 0, 100, 40});
    content->ChildRemove(control);
    panel->ChildPushBack(control);

    struct {
        char const* name;
        std::initializer_list<int> heldKeys;
        // Without Alt the letter counts only if the focused control does not take letters itself.
        // Control rules the mnemonic out even then.
        bool otherTakesLetters, disabled, inHiddenPanel, expected;
    } const cases[] = {
        {"with Alt", {VK_MENU}, true, false, false, true},
        {"alone", {}, false, false, false, true},
        {"alone, where letters are typed", {}, true, false, false, false},
        {"with Control", {VK_CONTROL}, false, false, false, false},
        {"disabled", {VK_MENU}, false, true, false, false},
        {"in a hidden panel", {VK_MENU}, false, false, true, false},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        control->SetDisabled(c.disabled);
        panel->UI_Show(!c.inHiddenPanel);
        other->takesLetters = c.otherTakesLetters;
        // Takes the focus back before each press; otherwise a row that expects false would still
        // find it where the previous row had put it.
        other->UI_GainKeyboardFocus(ui::kFocusRestored);
        desk.Press('O', c.heldKeys);
        EXPECT_EQ(control->UI_HasKeyboardFocus(true), c.expected);
    }
}

TEST_F(UI_ControlViewTest, AMnemonicIsNotForTheKeysOfOtherWindows)
{
    manager.EnableMnemonics();
    UTF16String label;
    control->UI_ProcessStringAndSetMnemonic(L"&Open", label);
    ui::TestWindow dialog;
    // This control does not take letters, so only its being in another window keeps the bare O
    // from working as a mnemonic.
    auto const focused = Add<PlainControl>(dialog, {0, 0, 80, 20});
    focused->SetWantsKeyboardFocus(true);
    dialog.UI_Show(true);
    dialog.UI_Activate();
    focused->UI_GainKeyboardFocus(ui::kFocusRestored);

    desk.Press('O');
    desk.Press('O', {VK_MENU});
    EXPECT_TRUE(focused->UI_HasKeyboardFocus(true));
    // Processing a label does not by itself make a control want the focus, and the keys pressed in
    // the dialog have not changed that.
    EXPECT_FALSE(control->GetWantsKeyboardFocus());
}

TEST_F(UI_ControlViewTest, AltShowsTheMnemonicsUntilTheViewTurnsThemOff)
{
    manager.EnableMnemonics();
    other->SetWantsKeyboardFocus(true);
    other->UI_GainKeyboardFocus(ui::kFocusRestored);
    // Must come before Alt is pressed: the focus is with other, yet control has to notice the key.
    control->FilterKeyboardEvents_();
    desk.Press(VK_MENU);
    EXPECT_TRUE(control->GetDisplayMnemonic());

    auto const panel = Add<ui::UI_SubView>(*content, {0, 0, 10, 10});
    content->ChildRemove(control);
    panel->ChildPushBack(control);
    // Called on the parent, which is why control was moved there; the setting has to reach the
    // children.
    panel->UI_TurnMnemonicsOnOffForAllChildren(false);
    EXPECT_FALSE(control->GetDisplayMnemonic());
}

TEST_F(UI_ControlViewTest, TheClickThatClosedAPopupDoesNotOpenItAgain)
{
    PopupToggler toggler;
    EXPECT_TRUE(toggler.DoPopup());
    toggler.EndPopup();
    desk.Advance(50);
    // Refused 50 after the popup ended and allowed at 50 + 100 = 150, so the limit lies between
    // the two.
    EXPECT_FALSE(toggler.DoPopup());
    desk.Advance(100);
    EXPECT_TRUE(toggler.DoPopup());
}

TEST_F(UI_ControlViewTest, ASubclassSaysWhichLetterIsItsOwnAndMarksIt)
{
    // Supplies its own letter, which wins over the one marked in the label, and draws its own
    // mark. UI_Draw is const and only copies isMarked, so showsMark tells what the latest painting
    // showed.
    struct Record : PlainControl {
        ui::KeyboardCode GetMnemonicKeyCode() const override
        {
            return ui::KeyboardCode::CreateFromKeyboardChar(L'R', false);
        }
        void UI_TurnOnMnemonicDisplay() override { isMarked = true; }
        void UI_Draw(drawbot::Drawbot*) const override { showsMark = isMarked; }

        bool isMarked = false;
        mutable bool showsMark = false;
    };
    manager.EnableMnemonics();
    auto const record = Show(new Record, {10, 90, 80, 20});
    UTF16String text;
    record->UI_ProcessStringAndSetMnemonic(L"&Tape", text);
    record->Acc_GetKeyboardShortcut(text);
    EXPECT_EQ(text, L"Alt+R");
    // Gets the first painting out of the way, unmarked. The mark can then show only if pressing
    // Alt has asked for another one.
    desk.Run();
    desk.Press('T', {VK_MENU});
    desk.Run();
    EXPECT_TRUE(record->showsMark);
    // T is marked in the label, but the control's own letter is R, so only R moves the focus.
    EXPECT_FALSE(record->UI_HasKeyboardFocus(true));
    desk.Press('R', {VK_MENU});
    EXPECT_TRUE(record->UI_HasKeyboardFocus(true));
}

} // namespace zylui::controls
