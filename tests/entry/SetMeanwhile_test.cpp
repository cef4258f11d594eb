/*
 * People's input is played through desk into a field or slider, and in the middle of it the owner
 * sets a value, from a key, the wheel, a button or a message. The tests then check whose value is
 * left. A panel's act runs inside the key press, while the typed text is still unfinished. Many
 * tests press Escape, Return or Tab afterwards, since a stale text or an old value comes to light
 * when the editing ends. The owner's callbacks store a value under the record that is current when
 * they are called, which makes a late message visible.
 */
#include "support/FieldTest.h"
#include "support/PanelWithKey.h"
#include "zylcore/threads/Threads.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/numbers/UI_NumberEdit.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/ui/KeyboardFocus.h"

#include <algorithm>
#include <cwctype>

// Owners who set a value while people type or hold it

namespace zylui::controls {

// It answers true for the wheel alone and leaves other mouse events unhandled. act has to be set
// before the wheel turns, since calling an empty std::function throws.
class Timeline : public UI_ControlView { // in which the wheel goes to the next clip
public:
    std::function<void()> act;

private:
    void UI_Draw(drawbot::Drawbot*) const override { }
    bool UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event) override
    {
        bool const isMeant = event.IsAction(ui::PointerEvent::kActionWheel);
        if (isMeant)
            act();
        return isMeant;
    }
};

class NextRecord : public FieldTest {
protected:
    // Two clips with a gain of 0; people type 5 for the first, and go to the second.
    void Check(std::function<void()> const& goOn)
    {
        gain->SetValue(gains[clip]);
        // The index is read when the message comes, not when people type. If the 5 were told of
        // after ShowNext(), it would land in gains[1], where the last check finds it.
        gain->NotifyWhenChanged(Callback([this] { gains[clip] = gain->GetValue(); }));
        ClickText(*gain);
        desk.Press('A', {VK_CONTROL});
        desk.Type(L"5");
        goOn();
        EXPECT_EQ(clip, 1u);
        EXPECT_EQ(gain->GetValue(), 0);
        // Return finishes whatever is still being edited, so a 5 kept behind the new value would
        // be stored for the second clip here.
        desk.Press(VK_RETURN);
        EXPECT_EQ(gains[1], 0);
    }
    // It counts up before it reads, so from 0 it shows gains[1]. Two gains leave room for one call
    // in a test.
    void ShowNext() { gain->SetValue(gains[++clip]); }

    std::vector<double> gains{0, 0};
    std::size_t clip = 0;
    boost::intrusive_ptr<ui::PanelWithKey> panel{Show(new ui::PanelWithKey, {0, 0, 300, 200})};
    boost::intrusive_ptr<UI_NumberEdit> gain{Add<UI_NumberEdit>(*panel, {10, 10, 100, 22})};
};

TEST_F(NextRecord, IsShownInAnswerToAKey)
{
    panel->act = [this] { ShowNext(); };
    Check([&] { desk.Press(VK_NEXT); });
}

TEST_F(NextRecord, IsShownInAnswerToTheWheelOverATimeline)
{
    auto const timeline = Add<Timeline>(*panel, {10, 100, 200, 30});
    timeline->act = [this] { ShowNext(); };
    Check([&] {
        // The pointer moves without a press, so no change of focus ends the typing before the
        // wheel does its work.
        MoveTo(*timeline, {50, 10});
        desk.Wheel(-1);
    });
}

TEST_F(NextRecord, AResetButtonBesideTheFieldResetsIt)
{
    auto const reset = Add<UI_TextButton>(*panel, {120, 10, 50, 22});
    // The press must not take the keys away, or the typing would be over before the reset comes.
    reset->SetChangeFocusOnClick(false);
    gain->SetLoseFocusOnPreMouse(false); // people type on after it
    gain->SetValue(0);
    // The owner had set 0 before the typing too. A field that compared the new 0 with that one,
    // and not with the typed 5, would see nothing to do and keep the 5.
    reset->NotifyWhenChanged(Callback([this] { gain->SetValue(0); }));
    ClickText(*gain);
    desk.Press('A', {VK_CONTROL});
    desk.Type(L"5");
    Click(*reset);
    EXPECT_EQ(gain->GetValue(), 0);
}

TEST_F(NextRecord, GivesWayToTheNextKeyOnceItIsLoaded)
{
    auto const name = Add<UI_TextEdit>(*panel, {10, 40, 100, 22});
    name->SetValue(L"Interview");
    panel->act = [this] { panel->UI_SetDisabled(true); };
    // One round: 5 replaces the old value, the key disables the panel, time passes, show() sets
    // what was loaded, and 7 is typed once the panel is enabled. There is no second click, so the
    // keys have to find their way back to the field.
    auto const load = [&](UI_TextEdit& field, auto const& show) {
        ClickText(field);
        desk.Press('A', {VK_CONTROL});
        desk.Type(L"5");
        desk.Press(VK_NEXT);
        desk.Advance(500);
        show();
        panel->UI_SetDisabled(false);
        desk.Type(L"7");
    };
    load(*gain, [&] { gain->SetValue(20); });
    // The loaded 20 is replaced as a whole, so neither 207 nor 57 may come out.
    EXPECT_EQ(gain->GetValue(), 7);
    load(*name, [&] { name->SetValue(L"Credits"); });
    EXPECT_EQ(name->GetValue(), L"7");
    load(*name, [] {}); // the same one: people type on in it
    EXPECT_EQ(name->GetValue(), L"57");
}

// They begin with the digit that is there.
TEST_F(NextRecord, IsBackWithEscapeWhateverPeopleType)
{
    gain->SetValue(1);
    ClickText(*gain);
    // This comes after the click, so the value to go back to is 5 and no longer 1. Typing 50
    // passes through 5, which equals the value set, and that step must not mislead Escape.
    gain->SetValue(5);
    gain->SelectAll();
    desk.Type(L"50");
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(gain->GetValue(), 5);
}

TEST_F(NextRecord, ReplacesANumberThatIsTakenAtTheEnd)
{
    gain->SetWantsInPlaceLiveUpdate(false);
    panel->act = [this] { ShowNext(); };
    Check([&] { desk.Press(VK_NEXT); });
}

TEST_F(NextRecord, ReplacesANameThatIsTyped)
{
    auto const name = Add<UI_TextEdit>(*panel, {10, 40, 100, 22});
    auto const type = [&](wchar_t const* text) {
        ClickText(*name);
        desk.Press('A', {VK_CONTROL});
        desk.Type(text);
        desk.Press(VK_NEXT);
    };
    name->SetValueUnknown(); // several are chosen, and then several others
    panel->act = [&] { name->SetValueUnknown(); };
    type(L"Intro");
    EXPECT_TRUE(name->IsValueUnknown());
    desk.Press(VK_ESCAPE);

    name->SetValueKnown();
    name->SetValue(L"Intro");
    // The owner's Scene equals the text typed at that moment. It has to count as a new value all
    // the same, or Escape would bring back Intro.
    panel->act = [&] { name->SetValue(L"Scene"); }; // as it is called already
    type(L"Scene");
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(name->GetValue(), L"Scene");
}

TEST_F(NextRecord, BeginsAtTheTopOfItsNote)
{
    auto const note = Add<UI_TextEdit>(*panel, {10, 40, 280, 100},
        Flags<ULong32>(kEditTextFlag_Multiline | kEditTextFlag_VerticalScrollBar));
    auto const getLines = [](UTF16String const& name) {
        UTF16String text;
        for (int i = 0; i < 100; ++i)
            text += name + std::to_wstring(i) + L"\r\n";
        return text;
    };
    panel->act = [&] { note->SetValue(getLines(L"Another film, scene ")); };
    // Each case leaves the note in another state before the new text comes: scrolled but not
    // edited, changed with the caret at the end, partly selected, or emptied. The lines are set
    // afresh in each round, so no case builds on the one before.
    std::pair<char const*, std::function<void()>> const cases[] = {
        {"who reads", [&] { desk.Wheel(-10); }},
        {"who writes",
            [&] {
                desk.Press(VK_END, {VK_CONTROL});
                desk.Type(L"a");
            }},
        {"who has selected some of the last", [&] { desk.Press(VK_END, {VK_SHIFT}); }},
        {"who has cleared it",
            [&] {
                desk.Press('A', {VK_CONTROL});
                desk.Press(VK_DELETE);
            }},
    };
    for (auto const& [name, act] : cases) {
        note->SetValue(getLines(L"line "));
        ClickText(*note);
        act();
        desk.Press(VK_NEXT);
        desk.Run();
        HWND edit = nullptr;
        note->Acc_GetPlatformWindow(edit);
        EXPECT_EQ(SendMessageW(edit, EM_GETFIRSTVISIBLELINE, 0, 0), 0) << name;
        // Equal ends mean a bare caret: a selection in the old text must not be carried over to
        // the new one.
        EXPECT_EQ(note->GetSelection().first, note->GetSelection().second) << name;
    }
    desk.Press(VK_ESCAPE);
}

TEST_F(NextRecord, GetsNothingOfTheLastByUndo)
{
    // After the first change the field is empty when the next text comes. After the second it
    // holds the very words with which the next text begins, and this likeness must not turn the
    // new text into a part of the typing that undo can take back.
    struct {
        char const* name;
        std::function<void()> change; // of "A wide shot"
        wchar_t const* next;
    } const cases[] = {
        {"cleared",
            [&] {
                desk.Press('A', {VK_CONTROL});
                desk.Press(VK_DELETE);
            },
            L"Another"},
        {"nearly the same",
            [&] {
                desk.Press(VK_END);
                desk.Type(L" of the hall");
            },
            L"A wide shot of the hall, again"},
    };
    for (ULong32 const flags : {ULong32(0), ULong32(kEditTextFlag_Multiline)}) {
        auto const text = Add<UI_TextEdit>(*panel, {10, 40, 280, 100}, Flags<ULong32>(flags));
        for (auto const& c : cases) {
            text->SetValue(L"A wide shot");
            panel->act = [&] { text->SetValue(c.next); };
            ClickText(*text);
            c.change();
            desk.Press(VK_NEXT);
            desk.Press('Z', {VK_CONTROL});
            EXPECT_EQ(text->GetValue(), c.next) << c.name;
        }
        desk.Press(VK_ESCAPE);
        panel->ChildRemove(text);
    }
}

TEST_F(FieldTest, ATimeIsTypedThoughItsOwnerAddsTheColons)
{
    auto const field = Show(new UI_TextEdit, {10, 10, 200, 22});
    field->NotifyWhenChangedInteractively(
        Callback([&](UI_InteractiveControlChangedMessage* message) {
            if (message->GetChangeMessage() != message->kContinueChange)
                return;
            UTF16String time;
            int digits = 0;
            for (wchar_t const sign : field->GetValue()) {
                if (sign < L'0' || sign > L'9' || digits == 8)
                    continue;
                time += sign;
                // A colon follows each full pair but the last: 96 becomes 96: and 9662 becomes
                // 96:62:, while the eighth digit ends the time. Colons already in the field were
                // skipped above, so they are not doubled.
                if (++digits % 2 == 0 && digits < 8)
                    time += L':';
            }
            // The caret has to stay behind the added colon, or the third digit would get in before
            // it.
            field->SetValue(time);
        }));
    ClickText(*field);
    desk.Type(L"96622631");
    EXPECT_EQ(field->GetValue(), L"96:62:26:31");
}

TEST_F(FieldTest, EscapeLeavesWhatAButtonHasApplied)
{
    auto const field = Show(new UI_TextEdit, {10, 10, 180, 22});
    auto const apply = Show(new UI_TextButton, {200, 10, 60, 22});
    field->SetValue(L"5");
    apply->NotifyWhenChanged(Callback([&] { ui::UI_RestoreFocus(*field); }));
    ClickText(*field);
    desk.Press('A', {VK_CONTROL});
    desk.Type(L"7");
    Click(*apply);
    // The click has already applied the 7, so there is nothing left to cancel and the 5 may not
    // return.
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(field->GetValue(), L"7");
}

TEST_F(FieldTest, UndoLeadsToNothingThatPeopleHaveCancelled)
{
    auto const field = Show(new UI_TextEdit, {10, 10, 180, 22});
    field->SetValue(L"Beach");
    // A key of 0 means that none is pressed. The first round is cancelled and the second is left
    // unfinished, so the undo below has to take back the second text and stop at Beach, without
    // leading on to the cancelled one.
    for (auto const& [text, key] : {std::pair(L" old", VK_ESCAPE), {L" new", 0}}) {
        ClickText(*field);
        desk.Press(VK_END);
        desk.Type(text);
        if (key)
            desk.Press(key);
    }
    desk.Press('Z', {VK_CONTROL});
    EXPECT_EQ(field->GetValue(), L"Beach");
}

// It waits for a worker, who shows the last name again.
TEST_F(FieldTest, AShortcutThatTakesItsTimeTakesNothingFromPeople)
{
    auto const panel = Show(new ui::PanelWithKey, {0, 0, 300, 200});
    auto const field = Add<UI_TextEdit>(*panel, {10, 10, 100, 22});
    field->SetValue(L"Reel");
    bool isShown = false;
    panel->act = [&] {
        zylcore::threads::AsyncCallFromMainThread([&] {
            field->SetValue(L"Reel");
            isShown = true;
        });
        // isShown is tested first, since GetMessageW() would otherwise wait for one more message
        // after the call has run. The lambda above uses locals by reference, and this wait keeps
        // them alive for it.
        for (MSG message; !isShown && GetMessageW(&message, nullptr, 0, 0);)
            DispatchMessageW(&message);
    };
    ClickText(*field);
    desk.Press(VK_END);
    desk.Type(L" 1");
    desk.Press(VK_NEXT);
    EXPECT_TRUE(isShown);
    // The owner had set Reel before, so it is no news here and the typed text stays. With the
    // reset button above the old value does win, but there it is set directly in the callback of
    // the click.
    EXPECT_EQ(field->GetValue(), L"Reel 1");
}

// The press has ended the typing, so the owner hears of each insert by itself.
TEST_F(FieldTest, AButtonBesideANoteInsertsASign)
{
    auto const note = Show(new UI_TextEdit, {10, 10, 180, 22});
    auto const insert = Show(new UI_TextButton, {200, 10, 60, 22});
    insert->NotifyWhenChanged(Callback([&] { note->ReplaceSelection(L"€"); }));
    ClickText(*note);
    desk.Type(L"5 ");
    Listen(*note);
    Click(*insert);
    Click(*insert);
    // The first two messages end the typed text. After them each insert has four of its own, from
    // begin to changed, although nothing is typed between the clicks.
    EXPECT_THAT(PopHeard(),
        testing::ElementsAre("finish 5 ", "changed 5 ", "begin 5 ", "continue 5 €", "finish 5 €",
            "changed 5 €", "begin 5 €", "continue 5 €€", "finish 5 €€", "changed 5 €€"));

    // This inserts from within the message about an insert. One exclamation mark in the result
    // shows that the inner insert is not announced in turn, which would go on without end.
    note->NotifyWhenChanged(Callback([&] { note->ReplaceSelection(L"!"); }));
    Click(*insert);
    EXPECT_EQ(note->GetValue(), L"5 €€€!");
}

// To find and replace, while people are in the text
TEST_F(FieldTest, AButtonInAPaletteReplacesAWord)
{
    auto const note = Show(new UI_TextEdit, {10, 10, 180, 22});
    ui::TestWindow palette({600, 0, 200, 100});
    auto const inPalette = ShowContent(palette, {200, 100});
    auto const replace = Add<UI_TextButton>(*inPalette, {10, 10, 60, 22});
    replace->NotifyWhenChanged(Callback([&] {
        note->SetSelection({0, 3});
        note->ReplaceSelection(L"blue");
    }));
    note->SetValue(L"red car");
    note->NotifyWhenChanged(Callback([&] { heard.push_back("told"); }));
    ClickText(*note);
    Click(*replace);
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"told"}) << "before the next text is found";
    EXPECT_EQ(note->GetValue(), L"blue car");
}

// A window was too small for it meanwhile.
TEST_F(FieldTest, PeopleTypeOnWhenItHasRoomAgain)
{
    auto const field = Show(new UI_TextEdit, {10, 10, 180, 22});
    Show(new UI_TextButton, {10, 40, 60, 22})->SetWantsKeyboardFocus(true);
    ClickText(*field);
    desk.Type(L"ab");
    for (float const width : {0.f, 180.f}) {
        // No click follows the return to 180, so the c reaches the end of the text only if the
        // field has both its keys and its caret back.
        field->UI_SetLocalRectF({10, 10, width, 22});
        desk.Run();
    }
    desk.Type(L"c");
    EXPECT_EQ(field->GetValue(), L"abc");
}

// As in a console or a chat, where Up brings back the last line
TEST_F(FieldTest, PeopleTypeOnBehindTheLastLine)
{
    auto const panel = Show(new ui::PanelWithKey({}, ui::kKeyCodeUpArrow), {0, 0, 300, 100});
    auto const field = Add<UI_TextEdit>(*panel, {10, 10, 200, 22});
    // The panel stays enabled here, unlike in the test of the loaded value, and the next key does
    // not replace the new text: the caret goes behind it.
    panel->act = [&] { field->SetValue(L"ls"); };
    ClickText(*field);
    desk.Press(VK_UP);
    desk.Type(L" -l");
    EXPECT_EQ(field->GetValue(), L"ls -l");
}

// He counts the letters in the first line, as people type.
TEST_F(FieldTest, UndoBringsBackWhatPeopleDeletedThoughTheOwnerWritesElsewhere)
{
    auto const note =
        Show(new UI_TextEdit(Flags<ULong32>(kEditTextFlag_Multiline)), {10, 10, 300, 100});
    note->SetValue(L"0\r\n");
    note->NotifyWhenChangedInteractively(
        Callback([&](UI_InteractiveControlChangedMessage* message) {
            UTF16String const text = note->GetValue();
            // end is the length of the first line, and the 2 below is its line break. With one
            // digit, the break and 18 letters the text has 21 signs, and 21 - 1 - 2 gives 18. The
            // first line must keep its break, as the count relies on finding it.
            std::size_t const end = text.find(L'\r');
            if (message->GetChangeMessage() == message->kContinueChange)
                note->SetValue(std::to_wstring(text.size() - end - 2) + text.substr(end));
        }));
    ClickText(*note);
    desk.Press(VK_END, {VK_CONTROL});
    desk.Type(L"An hour of writing");
    desk.Press(VK_HOME, {VK_SHIFT});
    desk.Press(VK_DELETE);
    desk.Press('Z', {VK_CONTROL});
    EXPECT_EQ(note->GetValue(), L"18\r\nAn hour of writing");
    content->ChildRemove(note);
}

TEST_F(FieldTest, UndoBringsBackWhatPeopleTypedOverThoughTheOwnerMakesCapitalsOfIt)
{
    auto const field = Show(new UI_TextEdit, {10, 10, 200, 22});
    field->NotifyWhenChangedInteractively(Callback([&] {
        UTF16String text = field->GetValue();
        std::transform(text.begin(), text.end(), text.begin(), std::towupper);
        field->SetValue(text);
    }));
    ClickText(*field);
    desk.Type(L"scene 12");
    desk.Press('A', {VK_CONTROL});
    desk.Type(L"s");
    // One undo has to take back both the s and the capital that the owner made of it, and so reach
    // the text that was selected.
    desk.Press('Z', {VK_CONTROL});
    EXPECT_EQ(field->GetValue(), L"SCENE 12");
    content->ChildRemove(field);
}

// A value is lost when a control ends with one that its owner neither set nor was told of. What he
// sets himself is noted by hand in the tests, beside the call.
class LostValue : public FieldTest {
protected:
    // What the owner believes, who goes by what he set and what NotifyWhenChanged() tells him
    template <class Control, class Value> void Follow(Control& control, Value& known)
    {
        control.NotifyWhenChanged(Callback([&] { known = control.GetValue(); }));
    }
};

TEST_F(LostValue, OfASliderWithEscape)
{
    auto const slider = Show(new UI_Slider(kSliderPointsUp), {0, 0, 200, 20});
    slider->SetExtent({0, 100});
    slider->SetValue(0);
    double known = 0;
    Follow(*slider, known);
    MoveTo(*slider, {100, 10});
    desk.Hold(VK_LBUTTON);
    // The press began at 0. An Escape that went back there without a message would leave the
    // slider at 0 while the owner believes in 35.
    slider->SetValue(known = 35); // a preset has been loaded
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(slider->GetValue(), known);
}

// Two clips are chosen, of which their owner tells again and again that they differ.
TEST_F(LostValue, OfASliderThatHadNone)
{
    auto const slider = Show(new UI_Slider(kSliderPointsUp), {0, 0, 200, 20});
    slider->SetExtent({0, 100});
    slider->SetValue(10);
    slider->SetValueUnknown();
    slider->NotifyWhenChanged(OnMessage("changed"));
    MoveTo(*slider, {100, 10});
    desk.Hold(VK_LBUTTON);
    MoveTo(*slider, {120, 10});
    // This comes in the middle of the drag. Neither the old 10 nor the value under the pointer may
    // be left when the drag is cancelled.
    slider->SetValueUnknown();
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    EXPECT_TRUE(slider->IsValueUnknown());
    EXPECT_EQ(PopHeard(), std::vector<std::string>());
}

TEST_F(LostValue, OfAFieldThatHadNone)
{
    auto const field = Show(new UI_TextEdit, {0, 0, 140, 22});
    Show(new UI_TextEdit, {0, 100, 140, 22});
    field->SetValueUnknown(); // several clips are chosen
    ClickText(*field);
    // The field had no value at the click. Leaving it with nothing typed must keep the empty name
    // that was set meanwhile.
    field->SetValueKnown(); // now one without a name is
    field->SetValue(L"");
    desk.Press(VK_TAB);
    EXPECT_EQ(field->GetValue(), L"");
}

} // namespace zylui::controls
