/*
 * Types, pastes and steps in fields while their owners interfere: a listener writes values, units
 * or text back in the middle of an entry. The tests check that the typed text survives such
 * answers, that Return takes the number typed and Escape the one from before, and that a finished
 * entry is told once. The fixture shows a plain number field for each test; a field with a unit
 * exists only after CreateLength(). Letters typed without Return leave the entry open, which is
 * the state that several tests need.
 */
#include "support/FieldTest.h"
#include "zylcore/numbers/Numbers.h"
#include "zylui/numbers/UI_HotTextUnitNumber.h"

#include <algorithm>

namespace zylui::controls {

// People type into fields whose owners answer each message.
class TypingTest : public FieldTest {
protected:
    void TypeOver(UI_TextEdit& field, std::wstring const& text)
    {
        ClickText(field);
        field.SelectAll();
        desk.Type(text);
    }
    void Enter(UI_TextEdit& field, std::wstring const& text)
    {
        TypeOver(field, text);
        desk.Press(VK_RETURN);
    }

    // Runs the answer at each continue message only, not at begin, finish or cancel. The listener
    // outlives this call, so it holds its own copy of the function; whatever that refers to must
    // live as long as the field.
    void AnswerSteps(UI_TextEdit& field, std::function<void()> const& answer)
    {
        field.NotifyWhenChangedInteractively(
            Callback([answer](UI_InteractiveControlChangedMessage* message) {
                if (message->GetChangeMessage() == message->kContinueChange)
                    answer();
            }));
    }

    // Takes the last field away first, as both would lie at the same place. The reference returned
    // is good until the next call, and length is null before the first one.
    UI_UnitNumberEdit& CreateLength(NumberEditUnit unit, int places = 0)
    {
        if (length)
            content->ChildRemove(length);
        length = Show(new UI_UnitNumberEdit(Flags<ULong32>(kUnitNumberPopup)), {20, 60, 160, 22});
        length->SetUnits(unit);
        length->SetDecimalPlaces(places);
        return *length;
    }

    boost::intrusive_ptr<UI_NumberEdit> number = Show(new UI_NumberEdit, {20, 20, 160, 22});
    boost::intrusive_ptr<UI_UnitNumberEdit> length;
};

TEST_F(TypingTest, OwnersMayAnswerAsTheyLikeInThePunctuationOfTheUser)
{
    // Each owner would spoil the text if the field displayed every answer. With a lower limit of
    // 0.1, the first letter of 0.15 is answered with 0.1 while 0 must stay in the field; a float
    // turns 2.27 into about 2.26999998. The late owner uses std::exchange to send back the number
    // of the message before, so its first answer is 0.
    struct {
        char const* name;
        std::function<void(UI_NumberEdit& field)> answer;
    } const owners[] = {
        {"writes back what it hears", [](auto& field) { field.SetValue(field.GetValue()); }},
        {"keeps floats", [](auto& field) { field.SetValue(static_cast<float>(field.GetValue())); }},
        {"has not heard the last letter yet",
            [last = 0.](
                auto& field) mutable { field.SetValue(std::exchange(last, field.GetValue())); }},
        {"has a range of its own",
            [](auto& field) { field.SetValue(std::clamp(field.GetValue(), 0.1, 1e6)); }},
        {"sets the range", [](auto& field) { field.SetMinMaxValue(0.1, 1e6, field.GetValue()); }},
        {"brings its panel up to date",
            [](auto& field) {
                // The number stays the same here, but each of these calls could write the text
                // anew from it and so lose what is half typed.
                field.SetDecimalPlaces(2);
                field.SetFormatFlags(field.GetFormatFlags());
                field.SetAllowEmptyNumberField(false);
                if (auto* const unitField = dynamic_cast<UI_UnitNumberEdit*>(&field)) {
                    unitField->SetShowUnits(true);
                    unitField->SetUnits(unitField->GetUnits());
                }
            }},
    };
    for (auto const& owner : owners) {
        for (int unit = NumberEditUnit_NoUnit; unit <= NumberEditUnit_CM; ++unit) {
            auto& field = CreateLength(NumberEditUnit(unit), 2);
            // The copy gives the late owner a fresh memory of 0 for each unit; calling the
            // function in the table would carry its last number over from the unit before.
            auto const answer = owner.answer;
            field.NotifyWhenChangedInteractively(Callback([&] { answer(field); }));
            for (wchar_t const* const text : {L"0.15", L"2.27", L"1005", L"50.5"}) {
                SCOPED_TRACE(testing::Message() << owner.name << ", " << unit << ", " << text);
                UTF16String const typed = Translate(text);
                TypeOver(field, typed);
                EXPECT_EQ(field.GetLabelText(), typed);
                desk.Press(VK_RETURN);
                // Reads the expected number from the untranslated text, which has a decimal point.
                // The tolerance leaves room for the owner that rounds to float.
                EXPECT_NEAR(field.GetValueInDisplayUnits(), std::stod(text), 1e-4);
            }
        }
    }
    EXPECT_EQ(desk.GetBeeps(), 0);
}

// A paste is told twice.
TEST_F(TypingTest, AnAnswerToWhatIsPastedIsNotTyped)
{
    auto const text = Show(new UI_TextEdit, {20, 100, 160, 22});
    auto& field = CreateLength(NumberEditUnit_NoUnit);
    field.SetValue(12.345);
    // The first of the two messages turns the pasted 1 into inches. 1 / 72 shows as 0 without
    // decimals, and so does 12.345 / 72, so the field cannot tell from its text what happened.
    // Were 0 in read as typed at the second message, the value would become 0.
    AnswerSteps(field, [&] { field.SetUnits(NumberEditUnit_Inch); });
    AnswerSteps(*text, [&] { text->SetValueUnknown(); });

    desk.SetClipboardText(L"1");
    for (UI_TextEdit* const each : {text.get(), static_cast<UI_TextEdit*>(&field)}) {
        ClickText(*each);
        each->SelectAll();
        desk.Press('V', {VK_CONTROL});
    }
    EXPECT_EQ(field.GetLabelText(), L"0 in"); // as both numbers show
    EXPECT_EQ(field.GetValue(), 1);
    desk.Press(VK_RETURN);
    EXPECT_EQ(field.GetValue(), 1);
    EXPECT_TRUE(text->IsValueUnknown());
}

// Several things are selected, and a step moves each of them.
TEST_F(TypingTest, OnlyEscapeTakesBackWhatTheOwnerAnswersWithUnknown)
{
    CreateLength(NumberEditUnit_NoUnit); // for Tab
    AnswerSteps(*number, [&] { number->SetValueUnknown(); });
    int told = 0;
    number->NotifyWhenChanged(Callback([&] { ++told; }));
    for (bool const isTyped : {false, true}) {
        for (int const key : {VK_TAB, VK_RETURN, VK_ESCAPE}) {
            SCOPED_TRACE(testing::Message() << (isTyped ? "typed, " : "step, ") << key);
            number->SetValue(5);
            told = 0;
            // An empty text only brings the focus and selects all; the arrow then steps from 5 to
            // 6. Both ways thus reach 6, and one set of expectations fits them.
            TypeOver(*number, isTyped ? L"6" : L"");
            if (!isTyped)
                desk.Press(VK_UP);
            desk.Press(key);
            EXPECT_EQ(told, key == VK_ESCAPE ? 0 : 1);
            EXPECT_EQ(number->IsValueUnknown(), key != VK_ESCAPE);
            // Unknown hides the number but does not erase it: 6 is still there after Tab and
            // Return.
            EXPECT_EQ(number->GetValue(), key == VK_ESCAPE ? 5 : 6);
        }
    }
}

TEST_F(TypingTest, WhatWasTypedIsAResultThoughTheUnitChangesMeanwhile)
{
    CreateLength(NumberEditUnit_Point);
    length->SetValue(5);
    int told = 0;
    length->NotifyWhenChanged(Callback([&] { ++told; }));
    TypeOver(*length, L"6");
    // Changes the unit while the 6 is still open, which writes the text anew. Return must still
    // see that 6 differs from the 5 of the beginning.
    length->SetUnits(NumberEditUnit_Inch);
    desk.Press(VK_RETURN);
    EXPECT_EQ(told, 1);
}

TEST_F(TypingTest, WhatEnterAcceptsIsAResultThoughEscapeTakesBackTheRest)
{
    number->SetValue(5);
    number->SetFinishesOnEnter(false);
    number->NotifyWhenChanged(OnMessage("changed"));
    Enter(*number, L"7");
    // Here Return accepts the 7 but leaves the entry open, so nothing is told yet. Escape then
    // drops only the 9 and ends the entry, and 7 against the first 5 is one change.
    EXPECT_TRUE(PopHeard().empty());
    number->SelectAll();
    desk.Type(L"9");
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(number->GetValue(), 7);
    EXPECT_EQ(PopHeard(), std::vector<std::string>{"changed"});
}

TEST_F(TypingTest, TheNumberFromBeforeIsNoNewOneToWhoKeepsPeopleInTheField)
{
    CreateLength(NumberEditUnit_NoUnit); // for Tab
    AnswerSteps(*number, [&] { number->UI_GainKeyboardFocus(ui::kFocusAdvance); });
    number->NotifyWhenChanged(OnMessage("changed"));
    ClickText(*number);
    desk.Press(VK_UP);
    // The step has made 1, but the text can no longer be read as a number. Leaving therefore goes
    // back to the 0 from the beginning, which is no change to tell.
    desk.Type(L"b"); // is no number
    desk.Press(VK_TAB);
    EXPECT_EQ(number->GetValue(), 0);
    EXPECT_TRUE(heard.empty());
}

TEST_F(TypingTest, TheLastNumberTypedCounts)
{
    TypeOver(*number, L"3.4");
    Enter(*number, L"3");
    EXPECT_EQ(number->GetValue(), 3);

    Enter(CreateLength(NumberEditUnit_Inch), L"1");
    // Without decimals 1.25 inches look like 1, so comparing texts would miss the new number. 1.25
    // * 72 gives 90.
    Enter(*length, L"1.25");
    EXPECT_EQ(length->GetValue(), 90) << "though it looks like the old one";

    length->SetUnits(NumberEditUnit_MM);
    // 25 mm and one inch, 25.4 mm, both show as 25 here. The choice has to set exactly 72 and not
    // stop because the text looks the same.
    length->SetValueInDisplayUnits(25);
    length->PopupListAppend(L"1in");
    Click(*length, {152, 11});
    desk.Press(VK_DOWN);
    desk.Press(VK_RETURN);
    EXPECT_EQ(length->GetValue(), 72) << "chosen from the list";
}

TEST_F(TypingTest, PlainAndUnitFieldsTakeTheSamePunctuationOfTheUser)
{
    // The fourth line of digits is a sum, 1,000.5 + .5 = 1001, and the wide characters are 10 + 2.
    // 1.2.3 is not a number: its 7 is what was entered just before it, which has to stay.
    struct {
        wchar_t const* text;
        double value;
    } const cases[] = {
        {L"1,234.5", 1234.5}, {L"3,5", 3.5}, // a group has three digits
        {L"1.2.3", 7}, {L"\u00A012\u202F", 12}, // as copied from documents
        {L"\u06F1\u06F2", 12}, {L"\u0661\u0662", 12}, {L"\u09E7\u09E8", 12}, // of other keyboards
        {L"\u06F1\u066C\u06F0\u06F0\u06F0\u066B\u06F5+\u066B5", 1001},
        {L"\uFF11\uFF10\uFF0B\uFF12", 12}, // of an input method
        {L"\u200E\u2212\u06F5", -5}, // as Persian programs write it
    };
    CreateLength(NumberEditUnit_MM);
    for (UI_NumberEdit* const field : {number.get(), static_cast<UI_NumberEdit*>(length.get())}) {
        for (auto const& each : cases) {
            SCOPED_TRACE(each.text);
            Enter(*field, L"7");
            Enter(*field, Translate(each.text));
            // GetValue() counts in points whatever the unit, so the field in millimetres is
            // compared through its display units.
            UI_UnitNumberEdit const* const unitField = dynamic_cast<UI_UnitNumberEdit*>(field);
            EXPECT_NEAR(unitField ? unitField->GetValueInDisplayUnits() : field->GetValue(),
                each.value, 1e-9);
        }
    }
    Enter(*length, L"12\u00A0mm");
    EXPECT_EQ(length->GetValueInDisplayUnits(), 12);
}

TEST_F(TypingTest, DigitsTypedAfterALookAtAnotherProgramGoBehindTheOthers)
{
    CreateLength(NumberEditUnit_MM, 1).SetWantsKeyboardFocus(true);
    TypeOver(*length, L"12");
    desk.SwitchAway(); // to copy the rest from there
    desk.SwitchBack();
    // The focus comes back with the caret behind 12. Had the return selected the text, the 3 would
    // replace it and give 3 instead of 123.
    desk.Type(L"3");
    desk.Press(VK_RETURN);
    EXPECT_NEAR(length->GetValueInDisplayUnits(), 123, 1e-9);
}

TEST_F(TypingTest, ANumberTypedAfterAStepOrAChoiceReplacesIt)
{
    struct {
        char const* name;
        ULong32 child;
        PointT<float> place;
        std::vector<int> keys;
    } const cases[] = {
        {"arrow", kUnitNumberStepper, {8, 6}, {}},
        {"list", kUnitNumberPopup, {152, 12}, {VK_DOWN, VK_RETURN}},
        {"slider", kUnitNumberSlider, {152, 12}, {VK_RIGHT, VK_RETURN}},
    };
    for (auto const& c : cases) {
        auto const field = Show(new UI_UnitNumberEdit(Flags<ULong32>(c.child)), {20, 100, 160, 24});
        field->SetUnits(NumberEditUnit_MM);
        field->SetDecimalPlaces(1);
        // The range is wide enough for 40 mm, about 113 points, so a wrong result cannot come from
        // a limit.
        field->SetMinMaxValue(0, 1000, 72);
        field->PopupListAppend(L"5 mm");
        ClickText(*field);
        Click(*field, c.place);
        for (int const key : c.keys)
            desk.Press(key);
        // Typed with no selecting by the test: the step or choice itself must leave the text
        // selected, or 40 would join the digits there.
        desk.Type(L"40");
        desk.Press(VK_RETURN);
        EXPECT_NEAR(field->GetValueInDisplayUnits(), 40, 1e-9) << c.name;
        content->ChildRemove(field);
    }
}

// Playback goes on, or a linked fader moves.
TEST_F(TypingTest, TheOwnersNewValueIsWhatAnAnswerDiffersFromAndEscapeShows)
{
    auto const hot = Show(new UI_HotTextNumber, {20, 100, 160, 22});
    auto const text = Show(new UI_TextEdit, {20, 140, 160, 22});
    auto const check = [&](auto& field, auto const& old, auto const& present) {
        std::vector<std::decay_t<decltype(field.GetValue())>> told;
        field.NotifyWhenChanged(Callback([&] { told.push_back(field.GetValue()); }));
        for (int const key : {VK_RETURN, VK_ESCAPE}) {
            field.SetValue(old);
            Click(field, {6, 11});
            desk.Press('A', {VK_CONTROL});
            desk.Type(L"1");
            // From here on 36 counts as the old number. The 10 typed next equals the one from the
            // beginning but differs from 36, so Return tells it, while Escape shows 36. Over both
            // rounds that makes one message.
            field.SetValue(present);
            desk.Press('A', {VK_CONTROL});
            desk.Type(L"10");
            desk.Press(key);
            EXPECT_EQ(field.GetValue(), key == VK_RETURN ? old : present);
        }
        EXPECT_EQ(told.size(), 1);
    };
    check(*number, 10., 36.);
    check(*hot, 10., 36.);
    check(*text, UTF16String(L"10"), UTF16String(L"36"));
}

TEST_F(TypingTest, StaysThoughTheOwnerSetsTheTextThatHeKnows)
{
    auto const text = Show(new UI_TextEdit, {20, 100, 160, 22});
    for (UI_TextEdit* const field : {text.get(), static_cast<UI_TextEdit*>(number.get())}) {
        field->SetLabelText(L"35");
        ClickText(*field);
        desk.Press('A', {VK_CONTROL});
        desk.Type(L"42");
        // Repeats the text the owner set last, so it brings nothing new and 42 stays with its
        // caret. A field that obeyed would end with 351 or 1.
        field->SetLabelText(L"35");
        desk.Type(L"1");
        EXPECT_EQ(field->GetLabelText(), L"421");
        field->SetLabelText(L"36");
        EXPECT_EQ(field->GetLabelText(), L"36") << "which is news";
    }
}

TEST_F(TypingTest, ANumberThatComesIntoAnEmptyFieldGivesWayToTheTyped)
{
    for (UI_NumberEdit* const field :
        {number.get(), static_cast<UI_NumberEdit*>(&CreateLength({}))}) {
        field->SetValueUnknown();
        field->UI_GainKeyboardFocus(ui::kFocusAdvance);
        // The number arrives when the focus is already there, so nothing has selected it yet.
        // Unless the field does so, the 7 would join the 36.
        field->SetValue(36);
        desk.Type(L"7");
        EXPECT_EQ(field->GetValue(), 7);
    }
}

// An inch goes in tenths, also where no decimals show.
TEST_F(TypingTest, StepsFinerThanTheTextGoOn)
{
    auto const step = [&](auto* newControl, PointT<float> const& text) {
        auto const control = Show(newControl, {20, 100, 160, 22});
        control->SetUnits(NumberEditUnit_Inch);
        // Ten clicks of 0.1 make 1 inch and the wheel adds another tenth. Going on from the text
        // would fail at the first click, since 0.1 shows as 0 and each step would begin there
        // again.
        for (int i = 0; i < 10; ++i)
            Click(*control, {9, 5}); // the stepper
        MoveTo(*control, text);
        desk.Wheel(1);
        EXPECT_NEAR(control->GetValueInDisplayUnits(), 1.1, 1e-9);
        content->ChildRemove(control);
    };
    Flags<ULong32> const stepper(kUnitNumberStepper);
    step(new UI_UnitNumberEdit(stepper), {60, 11});
    step(new UI_HotTextUnitNumber(stepper), {22, 11});
}

// People let go of Shift while the program is still busy with something else.
TEST_F(TypingTest, AStepIsAsLargeAsItsClickSaid)
{
    auto const stepped =
        Show(new UI_UnitNumberEdit(Flags<ULong32>(kUnitNumberStepper)), {20, 100, 160, 22});
    desk.Later([&] {
        desk.Hold(VK_SHIFT);
        // Shift makes a step of 10 instead of 1. It has to come from the click, because the key is
        // up again by the time the step is made.
        Click(*stepped, {9, 5});
        desk.Release(VK_SHIFT);
    });
    // Queued behind the click, this message ends the loop below once the input has been handled.
    // The loop also ends when GetMessageW returns 0 for WM_QUIT or -1 for an error.
    desk.Later([&] { PostMessageW(window.GetPlatformWindow(), WM_NULL, 0, 0); });
    for (MSG message = {};
         GetMessageW(&message, nullptr, 0, 0) > 0 && message.message != WM_NULL;) {
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
    EXPECT_EQ(stepped->GetValue(), 10);
}

} // namespace zylui::controls
