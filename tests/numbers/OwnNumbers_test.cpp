/*
 * Subclasses of the number fields, the hot texts and the angle dial go through simulated mouse and
 * keyboard input here, to check that the base classes respect what a subclass overrides. One
 * override may change how a value is kept, written, read or accepted; the base must then go
 * through the same virtual methods when people type, step, drag or choose from a list. Return or
 * Escape settles an entry, so many checks follow one of the two. Templates and generic lambdas
 * apply one override or scenario to several base classes.
 */
#include "support/FieldTest.h"
#include "zylui/numbers/UI_AnglePicker.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/numbers/UI_HotTextUnitNumber.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/ui/KeyboardEvent.h"

#include <cmath>

namespace zylui::controls {

using ::testing::Contains;
using ::testing::Not;

namespace {

// The owner keeps a fraction, people see percent.
template <class Number> struct Percent : Number {
    // The two overrides have to stay inverse: 0.25 is held as 25 and read as 0.25 again. A base
    // that reads through the override but writes past it, or the reverse, is off by a factor of
    // 100.
    double GetValue() const override { return Number::GetValue() / 100; }
    void SetValue(double value) override { Number::SetValue(value * 100); }
};

// Rounds each value, whoever sets it
template <class Number> struct Tens : Number {
    using Number::Number;
    // std::round takes halves away from zero. A step to 27 ends at 30, while 42 goes over 4.2 and
    // 4 to 40.
    void SetValue(double value) override { Number::SetValue(std::round(value / 10) * 10); }
};

// 5k are 5000.
template <class Number> struct Resistance : Number {
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override
    {
        bool const isKilo = event.IsActionKeyDown() && event.GetCode().GetCharacter() == L'K';
        // Multiplies the number present, so digits typed before the letter must have reached the
        // value by now: after 5 this makes 5000. The handled key is then kept from the base.
        if (isKilo)
            this->SetValue(this->GetValue() * 1000);
        return isKilo || Number::UI_DoKeyboardEvent(target, event);
    }
};

// Shows 3000 as 3k, and reads that when people have typed it.
struct Thousands : UI_NumberEdit {
    using UI_NumberEdit::UI_NumberEdit;
    void UpdateStringFromValue(bool, bool) override
    {
        // The qualified name picks the setter for text, since SetValue() of a number field takes a
        // number. Integer division drops the rest, so 3999 would show as 3k too.
        UI_TextEdit::SetValue(std::to_wstring(GetIntValue() / 1000) + L"k");
    }
    void TextEditChanged(UI_InteractiveControlChangedMessage* message) override
    {
        // Reads at the finish alone, because SetValue() rewrites the text and would disturb the
        // letters still to come. std::stoi stops at the k, so 2k gives 2 and then 2000.
        if (message->GetChangeMessage() == message->kFinishChange)
            SetValue(std::stoi(UI_TextEdit::GetValue()) * 1000);
    }
};

// 100 percent are "full".
UTF16String Read(UTF16String const& text)
{
    return text == L"full" ? L"100" : text;
}
UTF16String Write(UTF16String const& text)
{
    return text == L"100" ? L"full" : text;
}

// Numbers of hosts who derive from ours
class OwnNumbersTest : public FieldTest {
protected:
    void Enter(UI_NumberEdit& field, std::wstring const& text)
    {
        ClickText(field);
        field.SelectAll();
        desk.Type(text);
        desk.Press(VK_RETURN);
    }

    // Points are relative to their control: 152 is 8 short of the width of 160, and 11 is half the
    // height of 22.
    static constexpr RectT<float> kPlace{20, 20, 160, 22};
    static constexpr PointT<float> kHotText{5, 10};
    static constexpr PointT<float> kButton{152, 11}; // at the right end of a field
};

} // namespace

TEST_F(OwnNumbersTest, AFieldMayKeepAnotherValueThanPeopleSee)
{
    auto const test = [&](auto const& field) {
        field->SetValue(0.25);
        ClickText(*field);
        // Nothing was typed, so Return has nothing to take over. If the shown 25 went back through
        // SetValue(), the owner would read 25 instead of 0.25.
        desk.Press(VK_RETURN);
        EXPECT_EQ(field->GetValue(), 0.25) << "people have only looked";
        Enter(*field, L"50");
        EXPECT_EQ(field->GetValue(), 0.5);
        ClickText(*field);
        desk.Press(VK_UP);
        desk.Press(VK_ESCAPE);
        EXPECT_EQ(field->GetValue(), 0.5);
        content->ChildRemove(field);
    };
    test(Show(new Percent<UI_NumberEdit>, kPlace));
    test(Show(new Percent<UI_UnitNumberEdit>, kPlace));
}

TEST_F(OwnNumbersTest, HotTextMayKeepAnotherValueThanPeopleSee)
{
    auto const number = Show(new Percent<UI_HotTextUnitNumber>, kPlace);
    number->SetUnits(NumberEditUnit_Point);
    number->SetValue(0.25);
    Click(*number, kHotText);
    desk.Press(VK_RETURN);
    EXPECT_EQ(number->GetValue(), 0.25);
    MoveTo(*number, kHotText);
    desk.Hold(VK_LBUTTON);
    // Ten to the right adds 10 to the number people see, 25 to 35, so the owner reads 0.35.
    MoveTo(*number, kHotText + PointT<float>(10, 0));
    EXPECT_EQ(number->GetValue(), 0.35);
    // The button is still down here, so the release that follows must neither finish the drag nor
    // bring 0.35 back.
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(number->GetValue(), 0.25);

    desk.Hold(VK_LBUTTON);
    MoveTo(*number, kHotText);
    number->SetValue(0.7); // waits until they let go
    number->UI_Show(false);
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(number->GetValue(), 0.7);
    number->SetUnits(NumberEditUnit_MM);
    EXPECT_EQ(number->GetValue(), 0.7);
}

TEST_F(OwnNumbersTest, AFieldMayWriteAndReadItsOwnText)
{
    auto const field = Show(new Thousands, kPlace);
    field->SetValue(3000);
    EXPECT_EQ(field->GetLabelText(), L"3k");
    Enter(*field, L"2k");
    EXPECT_EQ(field->GetValue(), 2000);
    EXPECT_EQ(field->GetLabelText(), L"2k");
}

TEST_F(OwnNumbersTest, HotTextTakesWhatAnEditorOfTheHostReadsAtTheEnd)
{
    struct HotThousands : UI_HotTextNumber {
        void BeginInPlaceEdit(
            bool beginChange, ui::FocusChangeReason reason, UTF16String const& text) override
        {
            // Takes out an editor that may still be there before the new one goes in. Thousands
            // reads its text only at the finish, so the hot text has to fetch the number after
            // that, or it would miss the 2000.
            RemoveInPlaceEditControl(false);
            EditIn_(new Thousands(mNumber), beginChange, reason, text);
        }
    };
    auto const number = Show(new HotThousands, kPlace);
    number->SetValue(3000);
    Click(*number, kHotText);
    desk.Type(L"2k");
    desk.Press(VK_RETURN);
    EXPECT_EQ(number->GetValue(), 2000);
}

TEST_F(OwnNumbersTest, ANumberWithAUnitMayWriteAndReadItsOwnText)
{
    struct Field : UI_UnitNumberEdit {
        using UI_UnitNumberEdit::UI_UnitNumberEdit;
        UTF16String GetText() override { return Read(UI_TextEdit::GetValue()); }
        bool SetText(UTF16String const& text) override
        {
            UTF16String const old = UI_TextEdit::GetValue();
            UI_TextEdit::SetValue(Write(text));
            // Compares what is stored after Write(), so setting 100 while full already stands
            // there counts as no change.
            return UI_TextEdit::GetValue() != old;
        }
    };
    // The override of SetText() hides the overloads of the base; the using-declaration brings back
    // the one that takes makeValueKnown.
    struct HotText : UI_HotTextUnitNumber {
        using UI_HotText::SetText;
        using UI_HotTextUnitNumber::UI_HotTextUnitNumber;
        UTF16String GetText() override { return Read(UI_HotText::GetText()); }
        bool SetText(UTF16String const& text) override
        {
            UTF16String const old = UI_HotText::GetText();
            UI_HotText::SetText(Write(text).c_str(), /*makeValueKnown=*/true);
            return UI_HotText::GetText() != old;
        }
    };
    auto const choose = [&](auto const& number) {
        number->SetValue(50);
        number->PopupListAppend(L"full");
        Click(*number, kButton);
        desk.Press(VK_HOME);
        desk.Press(VK_RETURN);
        EXPECT_EQ(number->GetValue(), 100);
    };
    Flags<ULong32> const list(kUnitNumberPopup);
    choose(Show(new HotText(list), {20, 60, 160, 22}));
    auto const field = Show(new Field(list), kPlace);
    choose(field);
    EXPECT_EQ(field->GetLabelText(), L"full");
    // Moves away from 100 first, or the last check would pass without the typed word being read.
    field->SetValue(50);
    Enter(*field, L"full");
    EXPECT_EQ(field->GetValue(), 100);
}

TEST_F(OwnNumbersTest, SubclassesDecideOnWhatPeopleChoose)
{
    auto const field = Show(new Tens<UI_UnitNumberEdit>(Flags<ULong32>(kUnitNumberSlider)), kPlace);
    field->SetMinMaxValue(0, 50, 20);
    field->SetIncrement(7);
    Click(*field, kButton);
    // 20 and the increment of 7 make 27, which Tens rounds to 30. A slider that set the number
    // past the override would leave 27.
    desk.Press(VK_RIGHT);
    EXPECT_EQ(field->GetValue(), 30);
    desk.Press(VK_ESCAPE);

    auto const dial = Show(new Tens<UI_AnglePicker>, {20, 60, 40, 40});
    // The centre is at (20, 20), so the press lies 10 to the right and 16 below, about 32 degrees
    // short of straight down. Tens turns 148 into 150.
    Click(*dial, {30, 36}); // at 148 degrees
    EXPECT_EQ(dial->GetValue(), 150);
    dial->ShowEditBox(/*withDegreeLabel=*/false);
    Enter(*dial->ChildGetAs<UI_UnitNumberEdit>(0, false), L"42");
    EXPECT_EQ(dial->GetValue(), 40);
}

// One that checks all new values in SetValue() takes those from the editor there, too.
TEST_F(OwnNumbersTest, ASubclassMaySetWhatPeopleTypeInPlace)
{
    struct Checked : UI_HotTextNumber {
        void UpdateValueFromEdit() override
        {
            SetValue(std::min(50., GetInlineEditControl(false)->GetValue()));
        }
    };
    auto const number = Show(new Checked, kPlace);
    Click(*number, kHotText);
    desk.Type(L"72");
    // The limit of 50 holds for the hot text and not for its editor, where the 72 must stay as
    // long as people type.
    EXPECT_EQ(number->ChildGetAs<UI_TextEdit>(0, false)->GetValue(), L"72");
    desk.Press(VK_RETURN);
    EXPECT_EQ(number->GetValue(), 50);
    EXPECT_EQ(number->GetText(), L"50");
}

TEST_F(OwnNumbersTest, WhatASubclassMakesOfAKeyIsAResult)
{
    auto const test = [&](auto const& field) {
        field->SetValue(2);
        field->NotifyWhenChanged(OnMessage("changed"));
        for (auto const& [text, value] : {std::pair(L"k", 2000), std::pair(L"5k", 5000)}) {
            Click(*field, kHotText);
            // Selecting the text leaves the number alone. A single k therefore multiplies the old
            // 2, whereas in 5k the 5 first replaces the 2000 of the round before.
            desk.Press('A', {VK_CONTROL});
            desk.Type(text);
            desk.Press(VK_RETURN);
            EXPECT_EQ(field->GetValue(), value);
            EXPECT_EQ(PopHeard(), std::vector<std::string>{"changed"});
        }
        content->ChildRemove(field);
    };
    test(Show(new Resistance<UI_NumberEdit>, kPlace));
    test(Show(new Resistance<UI_HotTextNumber>, kPlace));
}

TEST_F(OwnNumbersTest, AWordInPlaceOfTheNumberStaysUntilThatChanges)
{
    boost::intrusive_ptr<UI_HotTextNumber> const number(new UI_HotTextNumber);
    number->SetText(L"Auto", /*makeValueKnown=*/true);
    Show(number.get(), kPlace);
    // The number is 0 already, so neither this nor the new maximum may replace the word. 4 is a
    // real change and does.
    number->SetValue(0);
    number->SetMaxValue(100);
    EXPECT_EQ(number->GetText(), L"Auto");
    number->SetValue(4);
    EXPECT_EQ(number->GetText(), L"4");
}

// "Auto" lies beyond either end of the range, as in a ring.
TEST_F(OwnNumbersTest, AStepOutOfANamedValueBeginsAtALimit)
{
    auto const test = [this](auto const& number) {
        number->PushSpecialValueString("$$$/test/Auto=Auto");
        number->SetMinValue(10);
        number->SetMaxValue(90);
        number->SetSpecialValue(0);
        MoveTo(*number, kHotText);
        desk.Wheel(1);
        EXPECT_EQ(number->GetValue(), 11);
        // The first step left 11, so the word is set again. Up begins at the minimum, 10 + 1, and
        // down at the maximum, 90 - 1.
        number->SetSpecialValue(0);
        desk.Wheel(-1);
        EXPECT_EQ(number->GetValue(), 89);
        content->ChildRemove(number);
    };
    test(Show(new UI_UnitNumberEdit, kPlace));
    test(Show(new UI_HotTextUnitNumber, kPlace));
}

// Such as one whose list also has "Other...", which opens a dialog that people may cancel
TEST_F(OwnNumbersTest, ASubclassDecidesWhetherAChoiceCounts)
{
    struct Field : UI_UnitNumberEdit {
        using UI_UnitNumberEdit::UI_UnitNumberEdit;
        bool PopupListChanged() override { return false; }
    };
    auto const field = Show(new Field(Flags<ULong32>(kUnitNumberPopup)), kPlace);
    field->SetValue(24);
    field->PopupListAppend(L"Other...");
    field->NotifyWhenChanged(OnMessage("changed"));
    Click(*field, kButton);
    desk.Press(VK_END);
    desk.Press(VK_RETURN);
    EXPECT_THAT(PopHeard(), Not(Contains("changed")));
    EXPECT_EQ(field->GetLabelText(), L"24");
}

TEST_F(OwnNumbersTest, AProgramMayStepTheFieldOfADial)
{
    auto const dial = Show(new UI_AnglePicker, {20, 20, 160, 40});
    dial->SetValue(10);
    dial->ShowEditBox(/*withDegreeLabel=*/false);
    auto const field = dial->ChildGetAs<UI_UnitNumberEdit>(0, false);
    // This step comes from code, without a key or a click, and the dial still has to follow: 10 +
    // 5. The lines after it check the link in both directions.
    field->IncrementValue(5, Flags<unsigned char>(), /*raiseDecimalPlaces=*/false);
    EXPECT_EQ(dial->GetValue(), 15);
    field->SetValue(30);
    EXPECT_EQ(dial->GetValue(), 30);
    dial->SetValue(40); // which nobody holds
    EXPECT_EQ(field->GetValue(), 40);
}

} // namespace zylui::controls
