/*
 * Puts a number field through typing, sums, arrow keys, wheel and drags, and checks its text, its
 * value and the order of its messages. Create makes a new field for each case and attaches
 * callbacks that write down every message with the value read at that moment. Editing begins with
 * a click or a step and ends with "finish" or "cancel"; "changed" is told only if the number
 * differs or was unknown before. Later tests let the owner interfere from within a callback: it
 * sets values or texts, moves the focus, throws, or removes the field.
 */
#include "zylui/numbers/UI_NumberEdit.h"

#include "support/FieldTest.h"
#include "support/PanelWithKey.h"
#include "zylcore/numbers/Numbers.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/ui/KeyboardFocus.h"

#include <cmath>
#include <stdexcept>

namespace zylui::controls {

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using Heard = std::vector<std::string>;

// Owners write down what they hear with the value that they then read.
class NumberEditTest : public FieldTest {
protected:
    // Replaces the field of the case before, so the returned reference is good only until the next
    // call. Places and value are set before the callbacks are attached, which keeps them out of
    // the list. What was heard earlier stays there until PopHeard.
    UI_NumberEdit& Create(double value = 0, int places = 0, ULong32 flags = 0)
    {
        if (field)
            content->ChildRemove(field);
        field = Show(new UI_NumberEdit(Flags<ULong32>(flags)), {20, 20, 200, 22});
        field->SetDecimalPlaces(places);
        field->SetValue(value);
        auto const write = [this](std::string const& what) {
            double const number = field->GetValue();
            // Asks for the unknown state first, because a field may keep a number beneath it. An
            // empty field has NaN as its value and is written as "none"; other numbers get up to
            // six places, so 25.4321 is seen in full though the field shows 25.4.
            heard.push_back(what + " "
                + (field->IsValueUnknown() ? "?"
                        : std::isnan(number)
                        ? "none"
                        : zylcore::utility::UTF16to8(zylcore::utility::NumberToString(number, 0, 6,
                            Flags<unsigned short>(zylcore::utility::kFormatNoTrailingZeros)))));
        };
        field->NotifyWhenChangedInteractively(
            Callback([=](UI_InteractiveControlChangedMessage* message) {
                char const* const names[] = {"begin", "continue", "finish", "cancel"};
                // Steps arrive as a message of a derived class whose kind is still "continue". The
                // cast gives null for the others, which are then named by their kind, in the order
                // of the enumerators.
                bool const isStep =
                    dynamic_cast<UI_InteractiveNumberEditControlChangedMessage*>(message);
                write(isStep ? "step" : names[message->GetChangeMessage()]);
            }));
        field->NotifyWhenChanged(Callback([=] { write("changed"); }));
        return *field;
    }

    // Asks the base class for the text, since GetValue of the number field itself returns the
    // number.
    UTF16String GetText() const { return field->UI_TextEdit::GetValue(); }

    void Enter(std::wstring const& text)
    {
        ClickText(*field);
        field->SelectAll();
        // Typing an empty text would press no key and leave the selected number in place.
        if (text.empty())
            desk.Press(VK_DELETE);
        desk.Type(text);
        desk.Press(VK_RETURN);
    }

    boost::intrusive_ptr<UI_NumberEdit> field;
    boost::intrusive_ptr<UI_TextEdit> next = Show(new UI_TextEdit, {20, 60, 200, 22});
};

} // namespace

TEST_F(NumberEditTest, TakesNumbersAndSums)
{
    // Each case starts at 4.25 with a maximum of 100. A sum that breaks off, like "(2+3", or a
    // word brings 4.25 back, but a unit alone counts as an empty field and gives 0. The percent
    // sign has no effect here: "50 %" is 50. 1234 is cut to 100, and 0 gets no sign.
    struct {
        wchar_t const* typed;
        double value;
        wchar_t const* shown;
    } const cases[] = {
        {L"7", 7, L"+7.00 cm"},
        {L"-7.5", -7.5, L"-7.50 cm"},
        {L"+7", 7, L"+7.00 cm"},
        {L"0", 0, L"0.00 cm"},
        {L"2*3", 6, L"+6.00 cm"},
        {L"2 + 3 cm", 5, L"+5.00 cm"},
        {L"5cm", 5, L"+5.00 cm"},
        {L"CM 5", 5, L"+5.00 cm"},
        {L"50 %", 50, L"+50.00 cm"},
        {L"(2+3", 4.25, L"+4.25 cm"},
        {L"abc", 4.25, L"+4.25 cm"},
        {L"4.25", 4.25, L"+4.25 cm"},
        {L"cm", 0, L"0.00 cm"},
        {L"", 0, L"0.00 cm"},
        {L"1234", 100, L"+100.00 cm"},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(UTF16String(each.typed).c_str());
        Create(4.25, 2);
        field->SetMaxValue(100);
        field->SetAlwaysShowSign(true);
        field->SetInlineUnit(L"cm", false);
        EXPECT_EQ(GetText(), L"+4.25 cm");
        Enter(each.typed);
        EXPECT_EQ(field->GetValue(), each.value);
        EXPECT_EQ(GetText(), each.shown);
    }
    // Goes on with the field of the last case, which holds 100.
    field->SetInlineUnit(L"cm", true);
    EXPECT_EQ(GetText(), L"cm +100.00");
    field->SetInlineUnit(L"", true);
    EXPECT_EQ(GetText(), L"+100.00");
}

TEST_F(NumberEditTest, StepsInThePunctuationOfTheUser)
{
    Create(0, 2);
    // Translate puts the separators into the user's form. The thousands separator is accepted in
    // what is typed but does not come back in the result.
    Enter(Translate(L"1,000.25*2"));
    EXPECT_EQ(field->GetValue(), 2000.5);
    EXPECT_EQ(GetText(), Translate(L"2000.50"));
    ClickText(*field);
    // Up goes to the next whole number, from 2000.50 to 2001; with Control it adds a tenth.
    desk.Press(VK_UP);
    EXPECT_EQ(GetText(), Translate(L"2001.00"));
    desk.Press(VK_UP, {VK_CONTROL});
    EXPECT_EQ(GetText(), Translate(L"2001.10"));
}

TEST_F(NumberEditTest, OwnerHearsOfEachStep)
{
    // In "1*2" the unfinished "1*" still counts as 1. Emptying the field leaves the value alone
    // until Tab turns it into 0. The equals sign puts "4.0" in place of the sum, and a further 1
    // makes it 4.01. From 25.4321, Up leads to 26, Shift+Up to the next ten, 30, and Control+Down
    // to 29.9. Whoever only looks must leave 25.4321 as it is, not the 25.4 that shows.
    struct {
        char const* name;
        std::function<void()> work;
        Heard heard;
    } const cases[] = {
        {"type and press Enter",
            [&] {
                desk.Type(L"1*2");
                desk.Press(VK_RETURN);
            },
            {"continue 1", "continue 1", "continue 2", "finish 2", "changed 2"}},
        {"type and press Escape",
            [&] {
                desk.Type(L"1");
                desk.Press(VK_ESCAPE);
            },
            {"continue 1", "continue 25.4321", "cancel 25.4321"}},
        {"empty it", [&] { desk.Press(VK_DELETE), desk.Press(VK_TAB); },
            {"continue 25.4321", "continue 0", "finish 0", "changed 0"}},
        {"ask for the result",
            [&] {
                desk.Type(L"8/2=");
                EXPECT_EQ(GetText(), L"4.0");
                desk.Type(L"1");
                desk.Press(VK_RETURN);
            },
            {"continue 8", "continue 8", "continue 4", "continue 4", "continue 4.01", "finish 4.01",
                "changed 4.01"}},
        {"arrow keys",
            [&] {
                desk.Press(VK_UP);
                desk.Press(VK_UP, {VK_SHIFT});
                desk.Press(VK_DOWN, {VK_CONTROL});
                desk.Press(VK_TAB);
            },
            {"step 26", "step 30", "step 29.9", "finish 29.9", "changed 29.9"}},
        {"arrow key and Escape", [&] { desk.Press(VK_UP), desk.Press(VK_ESCAPE); },
            {"step 26", "continue 25.4321", "cancel 25.4321"}},
        {"only look", [&] { desk.Press(VK_TAB); }, {"finish 25.4321"}},
        {"only look and press Enter", [&] { desk.Press(VK_RETURN); }, {"finish 25.4321"}},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        Create(25.4321, 1);
        ClickText(*field);
        field->SelectAll();
        // Taken out here, so that the lists of the cases start after the click.
        EXPECT_THAT(PopHeard(), ElementsAre("begin 25.4321"));
        each.work();
        EXPECT_EQ(PopHeard(), each.heard);
        EXPECT_FALSE(field->UI_HasKeyboardFocus(false));
    }
}

TEST_F(NumberEditTest, UnknownValueWaitsForANumber)
{
    // Nonsense such as "5(" counts as 5 while it is typed, but Enter brings the unknown state
    // back. Typing 3 tells "changed" although 3 is the number kept beneath, because the value was
    // unknown until then. A step also starts from that number, hence 4.
    struct {
        char const* name;
        std::function<void()> work;
        Heard heard;
    } const cases[] = {
        {"leave", [&] { desk.Press(VK_TAB); }, {"cancel ?"}},
        {"Enter", [&] { desk.Press(VK_RETURN); }, {"finish ?"}},
        {"type and delete",
            [&] {
                desk.Type(L"5");
                desk.Press(VK_BACK);
                desk.Press(VK_RETURN);
            },
            {"continue 5", "continue ?", "cancel ?"}},
        {"type and press Escape", [&] { desk.Type(L"5"), desk.Press(VK_ESCAPE); },
            {"continue 5", "continue ?", "cancel ?"}},
        {"type a blank", [&] { desk.Type(L" "), desk.Press(VK_TAB); }, {"finish ?"}},
        {"type nonsense", [&] { desk.Type(L"5("), desk.Press(VK_RETURN); },
            {"continue 5", "continue 5", "continue ?", "finish ?"}},
        {"type", [&] { desk.Type(L"3"), desk.Press(VK_RETURN); },
            {"continue 3", "finish 3", "changed 3"}},
        {"step", [&] { desk.Press(VK_UP), desk.Press(VK_RETURN); },
            {"step 4", "finish 4", "changed 4"}},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        Create(3);
        field->SetValueUnknown();
        EXPECT_EQ(GetText(), L"");
        ClickText(*field);
        EXPECT_THAT(PopHeard(), ElementsAre("begin ?"));
        each.work();
        EXPECT_EQ(PopHeard(), each.heard);
        field->SetValue(72);
        EXPECT_EQ(GetText(), L"72") << "such as that of the next selection";
    }
}

TEST_F(NumberEditTest, ANewFieldSaysWhatItsSubclassShows)
{
    // A virtual call in the constructor of the base class does not reach this override, so the
    // first text has to be fetched later, yet before anyone asks for it.
    struct Percent : UI_NumberEdit {
        UTF16String GetShownText_() const override { return UI_NumberEdit::GetShownText_() + L"%"; }
    };
    struct HotPercent : UI_HotTextNumber {
        UTF16String GetShownText_() const override
        {
            return UI_HotTextNumber::GetShownText_() + L"%";
        }
    };
    boost::intrusive_ptr<Percent> const percent(new Percent);
    boost::intrusive_ptr<HotPercent> const hot(new HotPercent);
    // Asked before the fields are in a window, and once more after that.
    EXPECT_EQ(percent->GetLabelText(), L"0%");
    EXPECT_EQ(hot->GetText(), L"0%");
    Show(percent.get(), {10, 10, 100, 20});
    Show(hot.get(), {10, 40, 100, 20});
    EXPECT_EQ(percent->GetLabelText(), L"0%");
    EXPECT_EQ(hot->GetText(), L"0%");
}

// People empty the field, save and type on.
TEST_F(NumberEditTest, WhatComesInPlaceOfNothingGivesWayToWhatPeopleType)
{
    Create(5);
    ClickText(*field);
    desk.Press(VK_BACK);
    {
        utility::KeyFocusLock const goesOn;
        // Ending the edit puts a 0 into the empty field. The 8 has to replace it; added to it, the
        // text would be "08" or "80".
        ui::UI_Node::UI_GetKeyboardFocusLeafNode()->UI_LoseKeyboardFocus();
    }
    desk.Type(L"8");
    EXPECT_EQ(GetText(), L"8");
}

TEST_F(NumberEditTest, AProgramMayStepItWithoutTheFocus)
{
    Create(5).IncrementValue(1, Flags<unsigned char>(), /*raiseDecimalPlaces=*/false);
    // Only the step is told: there is no edit that could begin or finish.
    EXPECT_THAT(PopHeard(), ElementsAre("step 6"));
}

TEST_F(NumberEditTest, WheelStepsWithoutTheFocus)
{
    Create(5).SetMaxValue(6);
    MoveTo(*field, GetTextOf(*field));
    desk.Wheel(1);
    // Without the focus each turn of the wheel is a complete change of its own, with "changed"
    // ahead of the step. During an edit, as further down, the wheel tells only the step, and
    // "finish" waits for Enter.
    EXPECT_THAT(PopHeard(), ElementsAre("begin 5", "changed 6", "step 6", "finish 6"));
    desk.Wheel(1);
    EXPECT_THAT(PopHeard(), ElementsAre("begin 6", "cancel 6")) << "at the limit";
    ClickText(*field);
    PopHeard();
    desk.Wheel(-2);
    desk.Press(VK_RETURN);
    EXPECT_THAT(PopHeard(), ElementsAre("step 4", "finish 4", "changed 4"));
}

TEST_F(NumberEditTest, UndoLeadsNoFurtherBackThanToTheLastStep)
{
    ClickText(Create(20));
    field->SelectAll();
    desk.Type(L"35");
    desk.Press(VK_RETURN);
    ClickText(*field);
    desk.Press(VK_UP);
    // A step clears what could be undone. Otherwise this would bring back the 35 or the 20 from
    // before.
    desk.Press('Z', {VK_CONTROL});
    EXPECT_EQ(GetText(), L"36");
    desk.Wheel(1);
    desk.Press('Z', {VK_CONTROL});
    EXPECT_EQ(GetText(), L"37");
}

TEST_F(NumberEditTest, TellsOfTheWheelAtOnceThoughPeopleWillTypeOnLater)
{
    ClickText(Create(5));
    ui::TestWindow other({500, 0, 100, 100});
    other.UI_Show(true);
    // Another window becomes the active one, which ends the edit in the field. The wheel still
    // reaches the field under the mouse, and its change has to be complete at once instead of
    // waiting for people to return.
    other.UI_Activate();
    PopHeard();
    MoveTo(*field, {50, 10});
    desk.Wheel(1);
    EXPECT_THAT(PopHeard(), ElementsAre("begin 5", "step 6", "finish 6", "changed 6"));
}

TEST_F(NumberEditTest, ControlAndDragChangesTheValue)
{
    // Leaves the button and Control down, so that a test can act in mid-drag; release has to
    // follow. The places are distances from the start, not from each other.
    auto const drag = [&](std::initializer_list<PointT<float>> way) {
        PointT<float> const start = GetTextOf(*field);
        MoveTo(*field, start);
        desk.Hold(VK_CONTROL);
        desk.Hold(VK_LBUTTON);
        for (auto const& place : way)
            MoveTo(*field, start + place);
    };
    auto const release = [&] {
        desk.Release(VK_LBUTTON);
        desk.Release(VK_CONTROL);
    };
    Create(5.4).SetModifiedScrubbing(true);
    // The first 3 pixels are too few to start a drag. The next one leads from 5.4 to 6, and two
    // more to 8.
    drag({{3, 0}, {4, 0}, {6, 0}});
    EXPECT_THAT(PopHeard(), ElementsAre("begin 5.4", "step 6", "step 8"));
    release();
    // The second "begin" shows that the field stays open for typing after the drag. Enter then
    // finishes without a "changed".
    EXPECT_THAT(PopHeard(), ElementsAre("finish 8", "changed 8", "begin 8"));
    desk.Press(VK_RETURN);
    EXPECT_THAT(PopHeard(), ElementsAre("finish 8"));

    drag({{-4, 0}});
    // Control goes up first, since Ctrl+Escape means something else to Windows than Escape alone.
    desk.Release(VK_CONTROL);
    desk.Press(VK_ESCAPE);
    release();
    EXPECT_THAT(PopHeard(), ElementsAre("begin 8", "step 4", "continue 8", "cancel 8", "begin 8"));
    desk.Press(VK_RETURN);
    PopHeard();

    drag({{10, 10}}); // neither up nor down
    release();
    EXPECT_THAT(PopHeard(), ElementsAre("begin 8", "finish 8", "begin 8"));
    desk.Press(VK_RETURN);

    field->SetHorizontalScrubbyFactor(0.5);
    // Eight pixels at half a unit each make 4, from 8 to 12. Rounding each small move by itself
    // would lose or double the halves.
    drag({{4, 0}, {5, 0}, {6, 0}, {7, 0}, {8, 0}});
    release();
    EXPECT_EQ(field->GetValue(), 12) << "slow drags go as far as quick ones";

    field->SetValueUnknown();
    // One pixel is not a drag yet, so the unknown value must not turn into a number.
    drag({{1, 0}});
    release();
    EXPECT_TRUE(field->IsValueUnknown());

    desk.Press(VK_RETURN);
    drag({{10, 0}});
    desk.Release(VK_CONTROL);
    desk.Press(VK_ESCAPE);
    release();
    EXPECT_TRUE(field->IsValueUnknown());

    field->SetValue(5);
    drag({{10, 0}});
    // The owner changes the value while the button is down; letting go must not put the dragged
    // number back.
    field->SetValueUnknown();
    release();
    EXPECT_TRUE(field->IsValueUnknown()) << "as its owner says";
}

TEST_F(NumberEditTest, ADragThatADisabledFieldBreaksOffKeepsWhatWasTold)
{
    Create(5).SetModifiedScrubbing(true);
    MoveTo(*field, {50, 11});
    desk.Hold(VK_CONTROL);
    desk.Hold(VK_LBUTTON);
    MoveTo(*field, {65, 11});
    // The steps were told already, so the drag ends with "finish" and "changed" at 20 and does not
    // go back to 5. No new edit begins, as the field is disabled.
    field->SetDisabled(true);
    desk.Release(VK_LBUTTON);
    desk.Release(VK_CONTROL);
    EXPECT_THAT(PopHeard(), ElementsAre("begin 5", "step 20", "finish 20", "changed 20"));
    EXPECT_FALSE(field->Acc_PutValue(L"9"));
    EXPECT_EQ(field->GetValue(), 20);
}

// Many keep it on the document. The editing ends with it, the drag goes on.
TEST_F(NumberEditTest, OwnerMayTakeTheFocusDuringADrag)
{
    Create(5).SetModifiedScrubbing(true);
    // Adds a listener beside the one from Create, which goes on writing.
    field->NotifyWhenChangedInteractively(
        Callback([&](UI_InteractiveControlChangedMessage* message) {
            if (message->GetChangeMessage() == message->kContinueChange)
                next->UI_GainKeyboardFocus(ui::kFocusMouse);
        }));
    MoveTo(*field, {50, 11});
    desk.Hold(VK_CONTROL);
    desk.Hold(VK_LBUTTON);
    MoveTo(*field, {55, 11});
    // The focus is gone since the first step, so this move begins a new edit at 10 and ends it
    // again at 15.
    MoveTo(*field, {60, 11});
    desk.Release(VK_LBUTTON);
    desk.Release(VK_CONTROL);
    EXPECT_THAT(PopHeard(),
        ElementsAre("begin 5", "step 10", "finish 10", "changed 10", "begin 10", "step 15",
            "finish 15", "changed 15"));
}

TEST_F(NumberEditTest, AnOwnerWhoHearsOfAStepMayLetPeopleTypeThere)
{
    // The step is complete before the new edit begins at 6, so Escape leads back to 6 and not to
    // 5.
    Create(5).NotifyWhenChangedInteractively(
        Callback([&](UI_InteractiveControlChangedMessage* message) {
            if (message->GetChangeMessage() == message->kContinueChange)
                field->UI_GainKeyboardFocus(ui::kFocusRestored);
        }));
    MoveTo(*field, GetTextOf(*field));
    desk.Wheel(1);
    desk.Type(L"7");
    desk.Press(VK_ESCAPE);
    EXPECT_THAT(PopHeard(),
        ElementsAre("begin 5", "changed 6", "step 6", "finish 6", "begin 6", "continue 7",
            "continue 6", "cancel 6"));
}

TEST_F(NumberEditTest, AnOwnerMayAnswerAStepWithATextWhereverPeopleAre)
{
    Create(5).NotifyWhenChangedInteractively(
        Callback([&](UI_InteractiveControlChangedMessage* message) {
            if (message->GetChangeMessage() == message->kContinueChange)
                field->UI_TextEdit::SetValue(L"7");
        }));
    MoveTo(*field, GetTextOf(*field));
    desk.Wheel(1);
    EXPECT_EQ(GetText(), L"7");
    EXPECT_EQ(field->GetValue(), 7);
}

// As in a form that keeps all its fields as texts
TEST_F(NumberEditTest, ATextThatItsOwnerSetsIsItsNumber)
{
    UI_TextEdit& text = Create(7);
    text.SetValue(L"5");
    EXPECT_EQ(field->GetValue(), 5);
    ClickText(*field);
    desk.Press(VK_UP);
    EXPECT_EQ(GetText(), L"6");
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(GetText(), L"5");
    // No number, but the text stays as the owner wrote it.
    text.SetValue(L"none");
    EXPECT_EQ(GetText(), L"none");
    // Should the number still be 5 from before, the text has to change nevertheless.
    text.SetValue(L"5");
    EXPECT_EQ(GetText(), L"5");
}

TEST_F(NumberEditTest, ReadOnlyFieldTakesNoSteps)
{
    Create(5, 0, kEditTextFlag_ReadOnly).SetModifiedScrubbing(true);
    ClickText(*field);
    // Arrow key, wheel and drag are tried in turn, as each of them could change the value without
    // typing.
    desk.Press(VK_UP);
    desk.Wheel(1);
    desk.Hold(VK_CONTROL);
    desk.Drag(OnScreen(*field, {50, 10}), OnScreen(*field, {80, 10}));
    desk.Release(VK_CONTROL);
    EXPECT_EQ(field->GetValue(), 5);
}

TEST_F(NumberEditTest, MayStayEmpty)
{
    Create(5).SetAllowEmptyNumberField(true);
    Enter(L"");
    EXPECT_THAT(PopHeard(), ElementsAre("begin 5", "continue none", "finish none", "changed none"));
    EXPECT_EQ(GetText(), L"");
    Enter(L"abc");
    // NaN equals nothing, itself included, so EXPECT_EQ could not be used. The nonsense brought
    // back the empty state, and the step after it counts from 0.
    EXPECT_TRUE(std::isnan(field->GetValue()));
    ClickText(*field);
    desk.Press(VK_UP);
    EXPECT_EQ(field->GetValue(), 1);
}

TEST_F(NumberEditTest, ShowsNumbersOutsideTheLimits)
{
    Create(5).SetUseErrorState(true);
    field->SetMaxValue(100);
    ClickText(*field);
    field->SelectAll();
    desk.Type(L"500");
    EXPECT_TRUE(field->GetErrorState());
    // Leaves "50", which is within the limit and clears the mark at once. The 0 makes it 500
    // again, and Enter cuts that to 100 with a single beep.
    desk.Press(VK_BACK);
    EXPECT_FALSE(field->GetErrorState());
    desk.Type(L"0");
    desk.Press(VK_RETURN);
    EXPECT_EQ(GetText(), L"100");
    EXPECT_FALSE(field->GetErrorState());
    EXPECT_EQ(desk.GetBeeps(), 1);

    // What the owner sets past a limit is the value that he knows, and leaves the field to people.
    field->SetMinMaxValue(0, 10, 0);
    ClickText(*field);
    // Steps from 0 to 1, which is then the text that the owner's -3 must not replace.
    desk.Press(VK_UP);
    field->SetValue(-3);
    EXPECT_EQ(GetText(), L"1");
    EXPECT_FALSE(field->GetErrorState());
}

TEST_F(NumberEditTest, TheMarkOfAnOwnerWhoChecksTheResultStays)
{
    // No maximum is set, so only the owner decides about the mark. Edits that change nothing do
    // not call it again, and therefore must not clear the mark themselves.
    Create(5).NotifyWhenChanged(Callback([&] { field->SetErrorState(field->GetValue() > 100); }));
    Enter(L"500");
    for (int const key : {VK_RETURN, VK_ESCAPE, VK_TAB}) {
        ClickText(*field);
        desk.Press(key);
        EXPECT_TRUE(field->GetErrorState()) << key;
    }
    Enter(L"50");
    EXPECT_FALSE(field->GetErrorState());
}

TEST_F(NumberEditTest, AnOwnerWhoSendsPeopleBackMayCorrectTheNumber)
{
    Create(10).NotifyWhenChanged(Callback([&] {
        // Also ends the exchange: the corrected 100 passes here and is not sent back again.
        if (field->GetValue() <= 100)
            return;
        field->SetValue(100);
        ui::UI_RestoreFocus(*field);
    }));
    ClickText(*field);
    field->SelectAll();
    desk.Type(L"400");
    desk.Press(VK_TAB);
    // Lets the focus return before the second Tab leaves the field again.
    desk.Run();
    desk.Press(VK_TAB);
    EXPECT_EQ(field->GetValue(), 100);
}

TEST_F(NumberEditTest, PeopleGoOnInHalfANumber)
{
    field = Show(new UI_NumberEdit, {20, 20, 200, 22});
    field->NotifyWhenChanged(Callback([&] {
        if (field->GetValue() == 4)
            ui::UI_RestoreFocus(*field);
    }));
    ClickText(*field);
    field->SelectAll();
    // Counts as 4, for which the owner sends people back. The text must keep its decimal point
    // with the caret behind it, so that the 5 makes 4.5.
    desk.Type(Translate(L"4."));
    desk.Press(VK_TAB);
    desk.Run();
    desk.Type(L"5");
    desk.Press(VK_TAB);
    EXPECT_EQ(field->GetValue(), 4.5);
}

TEST_F(NumberEditTest, SubclassesSayWhatShowsFromTheStart)
{
    struct Hours : UI_NumberEdit {
        UTF16String GetShownText_() const override
        {
            return std::to_wstring(GetIntValue()) + L":00";
        }
    };
    // Reads the text of the editor itself; no value was set that could have brought it up to date.
    EXPECT_EQ(Show(new Hours, {20, 20, 200, 22})->UI_TextEdit::GetValue(), L"0:00");

    struct HotHours : UI_HotTextNumber {
        UTF16String GetShownText_() const override { return L"0:00"; }
    };
    EXPECT_EQ(Show(new HotHours, {20, 20, 200, 22})->GetText(), L"0:00");
}

TEST_F(NumberEditTest, FiltersWhatIsTyped)
{
    Create(5).SetNumericInput(true);
    // The letters a, b and x are refused with a beep each, which leaves "1+(2)".
    Enter(L"a1b+x(2)");
    EXPECT_EQ(field->GetValue(), 3);
    EXPECT_EQ(desk.GetBeeps(), 3);
}

TEST_F(NumberEditTest, FollowsTheOwnerWhilePeopleEdit)
{
    Create(5.5);
    ClickText(*field);
    field->SetValue(7.5);
    // Escape has to lead to the owner's 7.5, not to the 5.5 with which the edit began.
    desk.Type(L"1");
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(field->GetValue(), 7.5);

    // An owner that takes no more than 30
    Create(0).NotifyWhenChangedInteractively(
        Callback([&] { field->SetValue(std::min(field->GetValue(), 30.)); }));
    // The owner answers 38 with 30 while the text is being typed. Enter must not read the 38 once
    // more and undo that.
    Enter(L"38");
    EXPECT_EQ(field->GetValue(), 30);
    PopHeard();

    // The value comes at the end only.
    Create(5).SetWantsInPlaceLiveUpdate(false);
    Enter(L"12");
    EXPECT_THAT(
        PopHeard(), ElementsAre("begin 5", "continue 5", "continue 5", "finish 12", "changed 12"));
}

// As with Page Down, where the next record has the same number
TEST_F(NumberEditTest, ShowsWhatAKeyBringsThoughThatIsItsNumber)
{
    // Looks up the field only when the key comes, so one panel serves the fields of all rounds.
    auto const panel = Show(new ui::PanelWithKey([this] { field->SetValue(5); }), {0, 0, 400, 300});
    // In each case the number is 5 by the time the key is pressed, but the text may be empty or
    // "5+". A SetValue that did nothing for an equal number would leave such a text standing.
    struct {
        double before;
        std::function<void()> change; // after which the number is 5
    } const cases[] = {
        {5, [&] { desk.Press(VK_DELETE); }},
        {4, [&] { desk.Type(L"5+"); }},
        {4, [&] { desk.Type(L"5"); }},
        {4, [&] { desk.Press(VK_UP); }},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(&each - cases);
        Create(each.before);
        panel->ChildPushBack(field);
        ClickText(*field);
        field->SelectAll();
        each.change();
        desk.Press(VK_NEXT);
        EXPECT_EQ(GetText(), L"5");
        // Replaces the text, and Escape then has to return to the 5 of the new record, not to the
        // 4 from before.
        desk.Type(L"7");
        desk.Press(VK_ESCAPE);
        EXPECT_EQ(field->GetValue(), 5);
        panel->ChildRemove(field);
        // The field belonged to the panel. Were it still set, the next Create would try to remove
        // it from the content instead.
        field = nullptr;
    }
}

TEST_F(NumberEditTest, OwnerMayFailWhenTheLastNumberComesBack)
{
    Create(5).NotifyWhenChangedInteractively(
        Callback([&](UI_InteractiveControlChangedMessage* message) {
            // Enter finds "4(" incomplete and tells of 5 again, where this throws. The "finish"
            // must follow all the same, or the owner would wait for the end of the edit.
            if (message->GetChangeMessage() == message->kContinueChange && field->GetValue() == 5)
                throw std::runtime_error("expected");
        }));
    Enter(L"4(");
    EXPECT_THAT(
        PopHeard(), ElementsAre("begin 5", "continue 4", "continue 4", "continue 5", "finish 5"));
}

TEST_F(NumberEditTest, OwnerMayRemoveItAtAnyStep)
{
    // The removal falls in turn on the click, the arrow key, the wheel and the "finish" of Enter.
    // The keys that follow then find no field, which has to do no harm.
    for (int step = 0; step < 4; ++step) {
        Create(5).SetModifiedScrubbing(true);
        int left = step;
        auto const remove = Callback([&] {
            if (left-- == 0)
                content->ChildRemove(field);
        });
        field->NotifyWhenChangedInteractively(remove);
        field->NotifyWhenChanged(remove);
        ClickText(*field);
        desk.Press(VK_UP);
        desk.Wheel(1);
        desk.Press(VK_RETURN);
        // The test still holds a reference, so the field can be asked after its removal.
        EXPECT_EQ(field->UI_GetParentNode(), nullptr);
    }
}

} // namespace zylui::controls
