/*
 * Tests a number field that keeps lengths in points and shows them in a chosen unit, with an
 * optional stepper, popup list and drop-down slider. Create replaces the fixture's field and
 * records its messages; tests then type, click, turn the wheel or drag, and check the value, the
 * shown text and the order of the messages. Many of them guard one rule: showing, rounding or
 * changing units must not alter the stored value. Others cover limits, special values that stand
 * in for a number, owners that write while people edit, and subclasses.
 */
#include "zylui/numbers/UI_UnitNumberEdit.h"

#include "support/FieldTest.h"
#include "support/FindView.h"
#include "zylcore/numbers/Numbers.h"
#include "zylui/popups/UI_PopupSlider.h"
#include "zylui/sliders/UI_Slider.h"

#include <cmath>

namespace zylui::controls {

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

// One millimetre in points: 72 / 25.4, written with whole numbers.
constexpr double kMillimetre = 720 / 254.0;

class UnitNumberEditTest : public FieldTest {
protected:
    // Listeners come last, so the setup leaves nothing in heard. A reference from an earlier call
    // must not be used after the next, which removes that field.
    UI_UnitNumberEdit& Create(NumberEditUnit unit, double points, int places = 2,
        ULong32 children = kUnitNumberStepper | kUnitNumberPopup)
    {
        if (field)
            content->ChildRemove(field);
        field = Show(new UI_UnitNumberEdit(Flags<ULong32>(children)), {20, 20, 160, 22});
        field->SetUnits(unit);
        field->SetDecimalPlaces(places);
        field->SetValue(points);
        field->NotifyWhenChangedInteractively(
            Callback([this](UI_InteractiveControlChangedMessage* message) {
                char const* const names[] = {"begin", "continue", "finish", "cancel"};
                heard.push_back(names[message->GetChangeMessage()]);
            }));
        field->NotifyWhenChanged(OnMessage("changed"));
        return *field;
    }

    UTF16String GetText() const { return field->GetLabelText(); }

    void Enter(std::wstring const& text)
    {
        ClickText(*field);
        field->SelectAll();
        desk.Type(text);
        desk.Press(VK_RETURN);
    }

    boost::intrusive_ptr<UI_UnitNumberEdit> field;
};

} // namespace

TEST_F(UnitNumberEditTest, TakesEachUnitInThePunctuationOfTheUser)
{
    // Each case starts at 72 points. In millimetres 1in + 6pt is 78 points, or 27.52 mm, and 50%
    // is half of the 72 that was there. "1 +" and "nonsense" are refused, which leaves 72 and
    // gives the two beeps. 3p6.5 is 3 * 12 + 6.5 = 42.5 points, and a Q or Ha is a quarter of a
    // millimetre.
    struct {
        NumberEditUnit unit;
        wchar_t const* typed;
        double points;
        wchar_t const* shown;
        // A step goes to the next whole step of the unit, not a fixed way from the number: 12.5 mm
        // goes to 13 and 3p6.5 to 4p0. Inches step by 1/8, so 2.5 gives 2.625, shown as 2.63.
        wchar_t const* stepped; // with the next press on the upper arrow
    } const cases[] = {
        {NumberEditUnit_NoUnit, L"3+4.5", 7.5, L"7.50", L"8.00"},
        {NumberEditUnit_NoUnit, L"1,234.5", 1234.5, L"1234.50", L"1235.00"},
        {NumberEditUnit_NoUnit, L"50 %", 50, L"50.00", L"51.00"},
        {NumberEditUnit_Point, L"1.5", 1.5, L"1.50 pt", L"2.00 pt"},
        {NumberEditUnit_Point, L"1,000.5 points", 1000.5, L"1000.50 pt", L"1001.00 pt"},
        {NumberEditUnit_Inch, L"2.5\"", 180, L"2.50 in", L"2.63 in"},
        {NumberEditUnit_Inch, L"1in + 36pt", 108, L"1.50 in", L"1.63 in"},
        {NumberEditUnit_MM, L"12.5", 12.5 * kMillimetre, L"12.50 mm", L"13.00 mm"},
        {NumberEditUnit_MM, L"1in + 6pt", 78, L"27.52 mm", L"28.00 mm"},
        {NumberEditUnit_MM, L"50%", 36, L"12.70 mm", L"13.00 mm"},
        {NumberEditUnit_MM, L"1 +", 72, L"25.40 mm", L"26.00 mm"},
        {NumberEditUnit_MM, L"nonsense", 72, L"25.40 mm", L"26.00 mm"},
        {NumberEditUnit_CM, L"2.54 centimetres", 72, L"2.54 cm", L"3.00 cm"},
        {NumberEditUnit_Pica, L"3p6.5", 42.5, L"3p6.50", L"4p0.00"},
        {NumberEditUnit_Pica, L"-0p6", -6, L"-0p6.00", L"0p0.00"},
        {NumberEditUnit_Percent, L"50.5", 50.5, L"50.50%", L"51.00%"},
        {NumberEditUnit_Degree, L"22.5\u00B0 * 2", 45, L"45.00\u00B0", L"46.00\u00B0"},
        {NumberEditUnit_Q, L"4.5q", 4.5 * kMillimetre / 4, L"4.50 Q", L"5.00 Q"},
        {NumberEditUnit_Ha, L"4.5 ha", 4.5 * kMillimetre / 4, L"4.50 H", L"5.00 H"},
        {NumberEditUnit_Pixel, L"10.5 px", 10.5, L"10.50 px", L"11.00 px"},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(UTF16String(each.typed).c_str());
        Create(each.unit, 72);
        Enter(Translate(each.typed));
        EXPECT_NEAR(field->GetValue(), each.points, 1e-9);
        EXPECT_EQ(GetText(), Translate(each.shown));
        Click(*field, {9, 6});
        EXPECT_EQ(GetText(), Translate(each.stepped));
    }
    EXPECT_EQ(desk.GetBeeps(), 2);
}

TEST_F(UnitNumberEditTest, MayDoWithoutThePunctuationOfTheUser)
{
    auto& plain = Create(NumberEditUnit_Point, 1);
    plain.SetFormatFlags(plain.GetFormatFlags().Set(zylcore::utility::kFormatNoLocalization));
    Enter(L"1,234,567.5");
    EXPECT_EQ(plain.GetValue(), 1234567.5);
}

TEST_F(UnitNumberEditTest, ValueOutlivesUnitsAndLooks)
{
    // 100 / 3 points are 11.76 mm, shown without decimals as 12 mm, which would read back as 34.02
    // points. So Return with nothing typed and Escape after typing have to keep the number itself
    // instead of reading the text.
    double const value = 100 / 3.0;
    Create(NumberEditUnit_MM, value, 0).SetMinValue(0);
    for (auto const unit : {NumberEditUnit_Inch, NumberEditUnit_Pica, NumberEditUnit_CM}) {
        ClickText(*field);
        desk.Press(VK_RETURN);
        ClickText(*field);
        desk.Type(L"1");
        desk.Press(VK_ESCAPE);
        EXPECT_EQ(field->GetValue(), value);
        field->SetUnits(unit);
        EXPECT_EQ(field->GetValue(), value);
        EXPECT_EQ(field->GetMinValue(), 0);
    }
    EXPECT_EQ(field->GetMaxValue(), std::numeric_limits<double>::max());

    field->SetMinMaxValue(72, 144, 108);
    EXPECT_EQ(field->GetMinValue(), 72);
    EXPECT_EQ(field->GetMaxValue(), 144);
    EXPECT_EQ(field->GetValue(), 108);

    field->SetMinMaxValue(0, value, value);
    for (int unit = NumberEditUnit_Point; unit <= NumberEditUnit_Ha; ++unit) {
        field->SetUnits(NumberEditUnit(unit));
        EXPECT_EQ(field->GetValue(), value) << "at its limit";
        EXPECT_EQ(field->GetMaxValue(), value);
    }
    field->SetValueUnknown();
    field->SetUnits(NumberEditUnit_MM);
    EXPECT_TRUE(field->IsValueUnknown());

    // A custom unit stands for the native unit that the registry gives it. The field follows a new
    // assignment as long as it uses the custom unit; SetUnits ends that, and SetCustomUnit takes
    // it up again.
    CustomNumberEditUnit const rulers{7};
    UnitHandlerRegistry::Get().SetNativeUnit(rulers, NumberEditUnit_Inch);
    Create(NumberEditUnit_MM, 72).SetCustomUnit(rulers);
    EXPECT_EQ(GetText(), L"1.00 in");
    UnitHandlerRegistry::Get().SetNativeUnit(rulers, NumberEditUnit_CM);
    EXPECT_EQ(GetText(), L"2.54 cm");
    field->SetUnits(NumberEditUnit_Point);
    UnitHandlerRegistry::Get().SetNativeUnit(rulers, NumberEditUnit_Inch);
    EXPECT_EQ(GetText(), L"72.00 pt");
    field->SetCustomUnit(rulers);
    EXPECT_EQ(GetText(), L"1.00 in") << "follows once more";
    // Both pointers go, from the window and the fixture, so the registry has to have let go of the
    // field by the next assignment.
    content->ChildRemove(field);
    field.reset();
    UnitHandlerRegistry::Get().SetNativeUnit(rulers, NumberEditUnit_MM); // nobody is there
}

TEST_F(UnitNumberEditTest, StopsExactlyAtItsLimits)
{
    Create(NumberEditUnit_MM, 0);
    // These limits are no whole millimetres, so a stop worked out in the unit could miss them in
    // the last digit. Both ways there are tried: a value that is too great, and steps of the wheel
    // past the end.
    for (double limit = 5.1; limit < 10; limit += 0.7) {
        field->SetMinMaxValue(-limit, limit, 0);
        field->SetValue(1000);
        EXPECT_EQ(field->GetValue(), limit);
        MoveTo(*field, GetTextOf(*field));
        desk.Wheel(-100);
        EXPECT_EQ(field->GetValue(), -limit);
    }
}

TEST_F(UnitNumberEditTest, FollowsTheOwnerWhilePeopleEdit)
{
    // Nothing was typed that Escape could undo.
    Create(NumberEditUnit_MM, 72).PushSpecialValueString("$$$/test/Auto=Auto");
    // Escape has to leave the owner's latest state, not the one in which the edit began. The cases
    // run in order on one field; an unknown value shows as no text.
    struct {
        std::function<void()> change;
        wchar_t const* text;
    } const changes[] = {
        {[&] { field->SetValue(144); }, L"50.80 mm"},
        {[&] { field->SetSpecialValue(0); }, L"Auto"},
        {[&] { field->SetValue(72); }, L"25.40 mm"},
        {[&] { field->SetValueUnknown(); }, L""},
        {[&] { field->SetValue(72); }, L"25.40 mm"},
    };
    for (auto const& each : changes) {
        ClickText(*field);
        each.change();
        desk.Press(VK_ESCAPE);
        EXPECT_EQ(GetText(), each.text);
    }

    ClickText(*field);
    for (int i = 1; i < 20; ++i) // not each length is the same to the last digit in millimetres
        field->SetValue(i / 7.0);
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(field->GetValue(), 19 / 7.0);
    field->SetValue(72);

    ClickText(*field);
    field->SelectAll();
    desk.Type(L"5");
    // The unfinished 5 mm are shown in the new unit, 5 / 25.4 = 0.20 in. Escape drops them but not
    // the unit, so the 72 from before the edit shows as 1.00 in.
    field->SetUnits(NumberEditUnit_Inch);
    EXPECT_EQ(GetText(), L"0.20 in");
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(GetText(), L"1.00 in");
    field->SetUnits(NumberEditUnit_MM);

    // Many owners write back what they hear.
    field->NotifyWhenChangedInteractively(Callback([&] { field->SetValue(field->GetValue()); }));
    ClickText(*field);
    field->SelectAll();
    desk.Type(L"2");
    // Writing back the value in the middle of typing must not turn the text into 2.00 mm, or the
    // next keys would land behind that.
    EXPECT_EQ(GetText(), L"2");
    desk.Type(L"5.4");
    EXPECT_EQ(GetText(), L"25.4");
    desk.Press(VK_RETURN);
    EXPECT_EQ(field->GetValue(), 72);
}

TEST_F(UnitNumberEditTest, StepsAreThoseOfTheUnit)
{
    // Increments are in the shown unit. Without a unit the owner's 5 counts; an inch with two
    // places steps by an eighth, and a pica without places by 1/12, which is one point. The last
    // case shows that the owner's step outlives the units between.
    struct {
        NumberEditUnit unit;
        int places;
        double increment;
    } const cases[] = {
        {NumberEditUnit_NoUnit, 0, 5}, // the owner's
        {NumberEditUnit_NoUnit, 2, 5},
        {NumberEditUnit_Inch, 1, 0.1},
        {NumberEditUnit_Inch, 2, 0.125},
        {NumberEditUnit_Inch, 4, 1},
        {NumberEditUnit_Pica, 0, 1 / 12.0},
        {NumberEditUnit_NoUnit, 0, 5},
    };
    Create(NumberEditUnit_NoUnit, 0, 0).SetIncrement(5);
    UI_NumberEdit& plain = *field;
    for (auto const& each : cases) {
        field->SetUnits(each.unit);
        plain.SetDecimalPlaces(each.places);
        EXPECT_EQ(field->GetIncrement(), each.increment) << each.unit << ", " << each.places;
    }
}

TEST_F(UnitNumberEditTest, SubclassesMaySayWhatAStepIs)
{
    class Doubling : public UI_UnitNumberEdit {
    public:
        using UI_UnitNumberEdit::UI_UnitNumberEdit;
        // The arrow has to come through this override: 12 doubles to 24, where a plain step would
        // give 13.
        void IncrementValue(double steps, Flags<unsigned char>, bool) override
        {
            SetValue(steps > 0 ? GetValue() * 2 : GetValue() / 2);
        }
    };
    auto const doubling = Show(new Doubling(Flags<ULong32>(kUnitNumberStepper)), {20, 20, 160, 22});
    doubling->SetValue(12);
    Click(*doubling, {9, 6});
    EXPECT_EQ(doubling->GetValue(), 24);
}

TEST_F(UnitNumberEditTest, MayLeaveTheFocusToItsParent)
{
    Create(NumberEditUnit_MM, 72).SetPrefersToNotRetainFocus(true);
    auto const parent = Show(new UI_ControlView, {0, 0, 200, 100});
    parent->SetWantsKeyboardFocus(true);
    content->ChildRemove(field);
    parent->ChildPushBack(field);
    EXPECT_FALSE(field->UI_GainKeyboardFocus(ui::kFocusMouse));
    EXPECT_TRUE(parent->UI_HasKeyboardFocus(true));
    EXPECT_TRUE(field->UI_GainKeyboardFocus(ui::kFocusAdvance));
    EXPECT_TRUE(field->UI_HasKeyboardFocus(false));
    field.reset();
}

TEST_F(UnitNumberEditTest, SpecialValuesStandInPlaceOfTheNumber)
{
    Create(NumberEditUnit_Point, 12, 0).PushSpecialValueString("$$$/test/Auto=Auto");
    std::vector<long> states;
    field->NotifySpecialStateChange(Callback([&](long state) { states.push_back(state); }));
    Enter(L"Auto");
    EXPECT_TRUE(field->IsSpecialValueSelected());
    EXPECT_EQ(GetText(), L"Auto");
    // A special value covers the number without losing it: 12 stays behind Auto, and a press of Up
    // later goes on from it to 13.
    EXPECT_EQ(field->GetValue(), 12);

    field->SetUnits(NumberEditUnit_MM);
    EXPECT_EQ(GetText(), L"Auto");
    field->SetUnits(NumberEditUnit_Point);
    ClickText(*field);
    desk.Type(L"5");
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(GetText(), L"Auto");
    ClickText(*field);
    desk.Press(VK_UP);
    desk.Press(VK_RETURN);
    EXPECT_EQ(GetText(), L"13 pt") << "from the number that was kept";
    EXPECT_FALSE(field->IsSpecialValueSelected());
    EXPECT_EQ(states.front(), 0);
    EXPECT_EQ(states.back(), -1);
    field->SetSpecialValue(0);
    EXPECT_EQ(GetText(), L"Auto");
    // 13 is already the number kept behind Auto, so setting it changes no value but still has to
    // end the special one.
    field->SetValue(13);
    EXPECT_EQ(GetText(), L"13 pt");
    EXPECT_THROW(field->SetSpecialValue(5), std::out_of_range);
}

TEST_F(UnitNumberEditTest, KeysWheelAndDragsStepItInItsUnit)
{
    Create(NumberEditUnit_MM, 72, 0).SetModifiedScrubbing(true);
    MoveTo(*field, {60, 11});
    desk.Wheel(1);
    EXPECT_EQ(GetText(), L"26 mm");
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "changed", "continue", "finish"));

    // With Ctrl, each unit of the drag is one step: 4 to the right take 26 to 30.
    desk.Hold(VK_CONTROL);
    desk.Hold(VK_LBUTTON);
    MoveTo(*field, {64, 11});
    desk.Release(VK_LBUTTON);
    desk.Release(VK_CONTROL);
    EXPECT_EQ(GetText(), L"30 mm");
    // The release ends the drag and opens an edit of the text, hence the second begin. Shift makes
    // a step ten times as large, 30 down to 20, and that edit finishes with Return.
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "continue", "finish", "changed", "begin"));
    desk.Press(VK_DOWN, {VK_SHIFT});
    desk.Press(VK_RETURN);
    EXPECT_THAT(PopHeard(), ElementsAre("continue", "finish", "changed"));
    double const value = field->GetValue();
    EXPECT_NEAR(value, 20 * kMillimetre, 1e-9);

    desk.Hold(VK_CONTROL);
    desk.Hold(VK_LBUTTON);
    MoveTo(*field, {84, 11});
    // Changes the unit in the middle of a drag; Escape still has to restore the exact points from
    // before it.
    field->SetUnits(NumberEditUnit_Inch);
    EXPECT_NE(field->GetValue(), value);
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(field->GetValue(), value);
    desk.Release(VK_LBUTTON);
    desk.Release(VK_CONTROL);
}

TEST_F(UnitNumberEditTest, StepperAndPopupChangeIt)
{
    Create(NumberEditUnit_Point, 12, 0).PushSpecialValueString("$$$/test/Auto=Auto");
    for (wchar_t const* const item : {L"=Auto", L"24 pt", L"1in"})
        field->PopupListAppend(item);
    EXPECT_EQ(field->PopupListItemAt(0), L"Auto");

    Click(*field, {9, 6});
    EXPECT_EQ(GetText(), L"13 pt");
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "changed", "continue", "finish"));
    // Two keys and the arrow belong to the edit that the click on the text began: one begin and
    // finish, three continues, and changed only after Return. Without an open edit, the click on
    // the arrow above makes a change of its own.
    ClickText(*field);
    desk.Press(VK_UP);
    desk.Press(VK_UP);
    Click(*field, {9, 17});
    desk.Press(VK_RETURN);
    EXPECT_THAT(
        PopHeard(), ElementsAre("begin", "continue", "continue", "continue", "finish", "changed"));

    auto const choose = [&](int item) {
        desk.Advance(200); // or the popup takes the click for one that closed it
        Click(*field, {152, 11});
        // The first Down goes to item 0, so item n takes n + 1 presses.
        for (int i = 0; i <= item; ++i)
            desk.Press(VK_DOWN);
        desk.Press(VK_RETURN);
    };
    choose(2);
    EXPECT_EQ(GetText(), L"72 pt");
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "changed", "continue", "finish"));
    choose(0);
    EXPECT_EQ(GetText(), L"Auto");
}

TEST_F(UnitNumberEditTest, AChoiceEndsThoughItsOwnerFails)
{
    Create(NumberEditUnit_Point, 12, 0);
    // The fixture's listener is called too. The second round shows that the exception left no
    // change open, since begin comes again.
    field->NotifyWhenChanged(Callback([] { throw std::runtime_error("expected"); }));
    for (wchar_t const* const text : {L"24 pt", L"48 pt"}) {
        EXPECT_THROW(field->Acc_PutValue(text), std::runtime_error);
        EXPECT_THAT(PopHeard(), ElementsAre("begin", "continue", "finish", "changed"));
    }
}

TEST_F(UnitNumberEditTest, ASliderDropsDownBetweenTwoLimits)
{
    Create(NumberEditUnit_Point, 20, 1, kUnitNumberSlider).SetMinValue(0);
    field->PushSpecialValueString("$$$/test/Auto=Auto");
    auto const slider = field->GetPopupSlider();
    auto const open = [&] {
        desk.Advance(200); // or the button takes the click for one that closed it
        Click(*field, {152, 11});
        return slider->UI_IsShown();
    };
    // With a least value alone the slider has no range and stays closed.
    EXPECT_FALSE(open());
    UTF16String spoken;
    EXPECT_TRUE(FindView<UI_PopupSlider>(*field)->Acc_GetValue(spoken));
    EXPECT_EQ(spoken, L"20") << "as it will open";
    field->SetMaxValue(50);
    ASSERT_TRUE(open());
    EXPECT_EQ(slider->GetExtent(), (std::pair<double, double>(0, 50)));
    desk.Press(VK_RIGHT);
    EXPECT_EQ(GetText(), L"21.0 pt");
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "changed", "continue", "finish"));
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(GetText(), L"20.0 pt");

    open();
    // The owner's 40 arrives while the slider is open, so the next key counts from 40 and not from
    // the 20 it opened with.
    field->SetValue(40);
    desk.Press(VK_RIGHT);
    EXPECT_EQ(GetText(), L"41.0 pt") << "from where the owner has set it";
    desk.Press(VK_RETURN);

    field->SetValueUnknown();
    open();
    desk.Press(VK_LEFT);
    EXPECT_TRUE(field->IsValueKnown());
    desk.Press(VK_ESCAPE);
    EXPECT_TRUE(field->IsValueUnknown());

    field->SetSpecialValue(0);
    open();
    desk.Press(VK_RIGHT);
    desk.Press(VK_RETURN);
    EXPECT_EQ(GetText(), L"Auto");

    field->SetIncrement(2);
    EXPECT_EQ(slider->GetLineSize(), 2);
    EXPECT_EQ(slider->GetPageSize(), 20);
}

// Where people are in another window for a while, its owner hears of each result at once.
TEST_F(UnitNumberEditTest, ASliderGoesOnFromWhatPeopleType)
{
    Create(NumberEditUnit_Point, 20, 0, kUnitNumberSlider).SetMinMaxValue(0, 50, 20);
    ClickText(*field);
    field->SelectAll();
    desk.Type(L"3");
    // The click on the button goes on with the edit of the typed 3, so no finish comes. The slider
    // starts from 3, each key is heard as changed at once, and after Return a later Escape goes
    // back to the slider's 5, not to 20.
    Click(*field, {152, 11});
    EXPECT_THAT(PopHeard(), ElementsAre("begin", "continue"));
    for (int const value : {4, 5}) {
        desk.Press(VK_RIGHT);
        EXPECT_EQ(field->GetIntValue(), value);
        EXPECT_EQ(PopHeard().back(), "changed");
    }
    desk.Press(VK_RETURN);
    desk.Type(L"7");
    EXPECT_EQ(GetText(), L"7") << "back in the field";
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(field->GetValue(), 5);
}

// A host's field, which keeps a text beside it
TEST_F(UnitNumberEditTest, SubclassesReadAndWriteTextsAsItDoes)
{
    class Field : public UI_UnitNumberEdit {
    public:
        using UI_UnitNumberEdit::GetErrorFlag_;
        using UI_UnitNumberEdit::UpdateFromString;
        using UI_UnitNumberEdit::UpdateFromValue;

        UTF16String beside;

    protected:
        // Called when the unit changes. The base class goes first, so that the text beside the
        // field is written in the new unit.
        void DisplayUnitsChanged() override
        {
            UI_UnitNumberEdit::DisplayUnitsChanged();
            GetStringFromValue(beside);
        }
    };
    auto const own = Show(new Field, {20, 20, 160, 22});
    own->SetDecimalPlaces(1);
    own->SetMaxValue(144);
    own->SetValue(72);
    own->SetUnits(NumberEditUnit_Inch);
    EXPECT_EQ(own->beside, L"1.0 in");

    UTF16String shown;
    // Numbers here are in the shown unit: 1.5 means inches, not points.
    EXPECT_TRUE(own->UpdateFromValue(1.5, shown));
    EXPECT_EQ(shown, L"1.5 in");
    EXPECT_TRUE(own->UpdateFromString(L"36pt", shown));
    EXPECT_EQ(shown, L"0.5 in");
    EXPECT_FALSE(own->GetErrorFlag_());
    // 3 in are 216 points, above the limit of 144, so the text becomes 2.0 in. The call still
    // returns true; the error flag tells of the correction.
    EXPECT_TRUE(own->UpdateFromString(L"3 in", shown));
    EXPECT_EQ(shown, L"2.0 in") << "the limit";
    EXPECT_TRUE(own->GetErrorFlag_());
    EXPECT_EQ(own->GetValue(), 144);
}

} // namespace zylui::controls
