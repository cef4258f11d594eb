/*
 * Drives a unit number field with simulated mouse, keys and popup choices, then compares its text,
 * value and messages with the expected ones. Values are in points, so 72 shows as 25.4 mm. The
 * fixture's callbacks write each message into one list together with the rounded value, and
 * PopHeard hands over what came since the last call. Tests that type click the text first, because
 * that opens the editor the keys go to.
 */
#include "zylui/numbers/UI_HotTextUnitNumber.h"

#include "support/FieldTest.h"

#include <cmath>

namespace zylui::controls {

namespace {

using ::testing::ElementsAre;
using Heard = std::vector<std::string>;

constexpr PointT<float> kText{24, 10};

class HotTextUnitNumberTest : public FieldTest {
protected:
    HotTextUnitNumberTest()
    {
        number->PushSpecialValueString("$$$/test/Auto=Auto");
        // Choices are read like typed text: item 0 is the named value, item 1 half of the present
        // value, item 2 is 72 points.
        for (wchar_t const* const item : {L"=Auto", L"50%", L"1in"})
            number->PopupListAppend(item);
        number->SetWantsKeyboardFocus(true);
        number->SetDecimalPlaces(2);
        number->SetUnits(NumberEditUnit_MM);
        number->SetValue(72);
        auto const write = [this](std::string const& what) {
            heard.push_back(what + " " + std::to_string(std::lround(number->GetValue())));
        };
        number->NotifyWhenChangedInteractively(
            Callback([=](UI_InteractiveControlChangedMessage* message) {
                // Indexed by the change message, so the order has to match that of its
                // enumerators.
                char const* const names[] = {"begin", "continue", "finish", "cancel"};
                write(names[message->GetChangeMessage()]);
            }));
        number->NotifyWhenChanged(Callback([=] { write("changed"); }));
    }

    UTF16String GetEditorText() const
    {
        // Finds the editor by its place among the children, so this depends on their order and on
        // an editor being open.
        return number->ChildGetAs<UI_TextEdit>(2, false)->GetValue();
    }

    void Choose(int item)
    {
        desk.Advance(200); // or the popup takes the click for one that closed it
        Click(*number, {151, 10});
        // Item 0 takes one press of Down, item 2 takes three.
        for (int i = 0; i <= item; ++i)
            desk.Press(VK_DOWN);
        desk.Press(VK_RETURN);
    }

    boost::intrusive_ptr<UI_HotTextUnitNumber> number =
        Show(new UI_HotTextUnitNumber(Flags<ULong32>(kUnitNumberStepper | kUnitNumberPopup)),
            {20, 20, 160, 20});
};

} // namespace

TEST_F(HotTextUnitNumberTest, TakesWhatUnitFieldsTake)
{
    // Each typed character tells of a value. "2" and "2i" count as 2 mm, or 5.67 points, written
    // as 6, until "2in" gives 144. "50%" passes through 5 mm (14) and 50 mm (142) before it means
    // half of 72. The letters of "Auto" leave the number at 72. Escape tells of the old value once
    // more and cancels, without a "changed".
    struct {
        char const* name;
        std::function<void()> work;
        wchar_t const* shown;
        Heard heard;
    } const cases[] = {
        {"a sum", [&] { desk.Type(L"2in"), desk.Press(VK_RETURN); }, L"50.8 mm",
            {"begin 72", "continue 6", "continue 6", "continue 144", "finish 144", "changed 144"}},
        {"Escape", [&] { desk.Type(L"2"), desk.Press(VK_ESCAPE); }, L"25.4 mm",
            {"begin 72", "continue 6", "continue 72", "cancel 72"}},
        {"half of it", [&] { desk.Type(L"50%"), desk.Press(VK_RETURN); }, L"12.7 mm",
            {"begin 72", "continue 14", "continue 142", "continue 36", "finish 36", "changed 36"}},
        {"a named value", [&] { desk.Type(L"Auto"), desk.Press(VK_RETURN); }, L"Auto",
            {"begin 72", "continue 72", "continue 72", "continue 72", "continue 72", "finish 72",
                "changed 72"}},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        number->SetValue(72);
        PopHeard();
        Click(*number, kText);
        EXPECT_EQ(GetEditorText(), L"25.4 mm");
        each.work();
        EXPECT_EQ(number->GetText(), each.shown);
        EXPECT_EQ(PopHeard(), each.heard);
        EXPECT_FALSE(number->IsEditingInPlace());
    }
    EXPECT_TRUE(number->IsSpecialValueSelected());
    Click(*number, kText);
    EXPECT_EQ(GetEditorText(), L"Auto");
    desk.Press(VK_RETURN);
    EXPECT_TRUE(number->IsSpecialValueSelected());
}

TEST_F(HotTextUnitNumberTest, StepsDragsAndChoices)
{
    // A step goes to the next whole millimetre: 26 mm is 73.7 points. It tells "changed" before
    // "continue", whereas typing tells it after "finish".
    Click(*number, {9, 5});
    EXPECT_EQ(number->GetText(), L"26 mm");
    EXPECT_THAT(PopHeard(), ElementsAre("begin 72", "changed 74", "continue 74", "finish 74"));

    number->SetValue(72);
    MoveTo(*number, kText);
    desk.Hold(VK_LBUTTON);
    MoveTo(*number, kText + PointT<float>(4, 0));
    EXPECT_EQ(number->GetText(), L"29 mm");
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(number->GetValue(), 72);
    PopHeard();

    Choose(1);
    EXPECT_EQ(number->GetText(), L"12.7 mm") << "half of what it was";
    EXPECT_THAT(PopHeard(), ElementsAre("begin 72", "changed 36", "continue 36", "finish 36"));
    Choose(0);
    EXPECT_EQ(number->GetText(), L"Auto");
    number->UI_GainKeyboardFocus(ui::kFocusMouse);
    desk.Press(VK_DOWN);
    EXPECT_EQ(number->GetText(), L"12 mm") << "from the number that was kept";
    for (int i = 0; i < 2; ++i) {
        Choose(2);
        EXPECT_EQ(number->GetText(), L"25.4 mm") << "also where that is the number already";
    }
}

TEST_F(HotTextUnitNumberTest, ValueOutlivesUnitsAndLooks)
{
    // Shows as a whole number of millimetres, 12 mm, which would be 34.02 points. An Enter without
    // typing must therefore keep the value and not read the rounded text back.
    double const value = 100 / 3.0;
    number->SetDecimalPlaces(0);
    number->SetValue(value);
    for (auto const unit : {NumberEditUnit_Inch, NumberEditUnit_Pica, NumberEditUnit_CM}) {
        Click(*number, kText);
        desk.Press(VK_RETURN);
        Click(*number, kText);
        desk.Type(L"1");
        desk.Press(VK_ESCAPE);
        EXPECT_EQ(number->GetValue(), value);
        number->SetUnits(unit);
        EXPECT_EQ(number->GetValue(), value);
    }
    number->SetValueUnknown();
    number->SetUnits(NumberEditUnit_MM);
    EXPECT_EQ(number->GetText(), L"-");
    Click(*number, {20, 10});
    desk.Press(VK_RETURN);
    EXPECT_TRUE(number->IsValueUnknown());
    Click(*number, {20, 10});
    desk.Type(L"1");
    desk.Press(VK_ESCAPE);
    EXPECT_TRUE(number->IsValueUnknown());
    EXPECT_EQ(number->GetValue(), value) << "from which steps go on";
}

TEST_F(HotTextUnitNumberTest, EditorLeavesRoomForLabelAndButtons)
{
    Click(*number, kText);
    // The buttons take 18 pixels at each end: 18 + 124 + 18 makes the width of 160.
    EXPECT_EQ(number->GetEditControlRectF(), RectT<float>(18, 0, 124, 20));
    desk.Press(VK_ESCAPE);
    number->SetTextLabel(L"px");
    number->SetMaxDigitsForEdit(3);
    Click(*number, kText);
    EXPECT_LT(number->GetEditControlRectF().Width(), 50);
}

TEST_F(HotTextUnitNumberTest, OwnerMayRemoveItAtAnyChoice)
{
    // A choice tells begin, changed, continue and finish, so the four rounds remove the control
    // during each of them in turn.
    for (int step = 0; step < 4; ++step) {
        number =
            Show(new UI_HotTextUnitNumber(Flags<ULong32>(kUnitNumberPopup)), {20, 60, 160, 20});
        number->PopupListAppend(L"5");
        number->PopupListAppend(L"6");
        int left = step;
        auto const remove = Callback([&] {
            if (left-- == 0) {
                content->ChildRemove(number);
                // Drops the test's own reference too, so nothing here keeps the control alive for
                // the rest of the choice.
                number.reset();
            }
        });
        number->NotifyWhenChangedInteractively(remove);
        number->NotifyWhenChanged(remove);
        Choose(1);
        EXPECT_FALSE(number);
        desk.Advance(2000);
    }
}

TEST_F(HotTextUnitNumberTest, EscapeEndsADragAlsoAfterAChangeOfUnit)
{
    MoveTo(*number, kText);
    desk.Hold(VK_LBUTTON);
    MoveTo(*number, kText + PointT<float>(10, 0));
    // The drag began at 25.4 mm. Escape must bring back 72 points, not 25.4 taken as inches.
    number->SetUnits(NumberEditUnit_Inch);
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(number->GetValue(), 72);
}

TEST_F(HotTextUnitNumberTest, AnOpenEditorTakesOnTheNewUnit)
{
    number->SetShowUnits(false);
    Click(*number, kText);
    number->SetUnits(NumberEditUnit_Inch);
    EXPECT_EQ(GetEditorText(), L"1");
    // Selects the "1" so that the 2 replaces it. Read in inches it gives 144; in the old unit it
    // would be 5.67.
    desk.Press('A', {VK_CONTROL});
    desk.Type(L"2");
    desk.Press(VK_RETURN);
    EXPECT_EQ(number->GetValue(), 144);
}

TEST_F(HotTextUnitNumberTest, MayBeReadOnly)
{
    number->SetEditTextFlags(Flags<ULong32>(kEditTextFlag_ReadOnly));
    Click(*number, kText);
    desk.Type(L"7");
    desk.Press(VK_RETURN);
    EXPECT_EQ(number->GetValue(), 72);
}

} // namespace zylui::controls
