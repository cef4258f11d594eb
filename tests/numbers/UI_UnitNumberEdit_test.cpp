#include "zylui/numbers/UI_UnitNumberEdit.h"

#include "support/FieldTest.h"

#include <cmath>

namespace zylui::controls {

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

constexpr double kMillimetre = 720 / 254.0;

class UnitNumberEditTest : public FieldTest {
protected:
    UI_UnitNumberEdit& Create(NumberEditUnit unit, double points, int places = 2)
    {
        if (field)
            content->ChildRemove(field);
        field = Show(new UI_UnitNumberEdit(Flags<ULong32>(kUnitNumberStepper | kUnitNumberPopup)),
            {20, 20, 160, 22});
        field->SetUnits(unit);
        field->SetDecimalPlaces(places);
        field->SetValue(points);
        field->NotifyWhenChangedInteractively(
            MakeMessageHandler<UI_InteractiveControlChangedMessage>([this](auto* message) {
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

TEST_F(UnitNumberEditTest, TakesExpressions)
{
    struct {
        NumberEditUnit unit;
        wchar_t const* typed;
        double points;
        wchar_t const* shown;
    } const cases[] = {
        {NumberEditUnit_MM, L"12", 12 * kMillimetre, L"12.00 mm"},
        {NumberEditUnit_MM, L"1in + 6pt", 78, L"27.52 mm"},
        {NumberEditUnit_MM, L"50%", 36, L"12.70 mm"},
        {NumberEditUnit_MM, L"1 +", 72, L"25.40 mm"},
        {NumberEditUnit_MM, L"nonsense", 72, L"25.40 mm"},
        {NumberEditUnit_Inch, L"2\"", 144, L"2.00 in"},
        {NumberEditUnit_Pica, L"3p6", 42, L"3p6.00"},
        {NumberEditUnit_Pica, L"-0p6", -6, L"-0p6.00"},
        {NumberEditUnit_Percent, L"50", 50, L"50.00%"},
        {NumberEditUnit_NoUnit, L"3+4", 7, L"7.00"},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(UTF16String(each.typed).c_str());
        Create(each.unit, 72);
        Enter(each.typed);
        EXPECT_NEAR(field->GetValue(), each.points, 1e-9);
        EXPECT_EQ(GetText(), each.shown);
    }
    EXPECT_EQ(desk.GetBeeps(), 2);
}

TEST_F(UnitNumberEditTest, ValueOutlivesUnitsAndLooks)
{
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
    field->SetValueUnknown();
    field->SetUnits(NumberEditUnit_MM);
    EXPECT_TRUE(field->IsValueUnknown());

    CustomNumberEditUnit const rulers{7};
    UnitHandlerRegistry::Get().SetNativeUnit(rulers, NumberEditUnit_Inch);
    Create(NumberEditUnit_MM, 72).SetCustomUnit(rulers);
    EXPECT_EQ(GetText(), L"1.00 in");
    UnitHandlerRegistry::Get().SetNativeUnit(rulers, NumberEditUnit_CM);
    EXPECT_EQ(GetText(), L"2.54 cm");
    content->ChildRemove(field);
    field.reset();
    UnitHandlerRegistry::Get().SetNativeUnit(rulers, NumberEditUnit_MM); // nobody is there
}

TEST_F(UnitNumberEditTest, SpecialValuesStandInPlaceOfTheNumber)
{
    Create(NumberEditUnit_Point, 12, 0).PushSpecialValueString("$$$/test/Auto=Auto");
    std::vector<long> states;
    field->NotifySpecialStateChange(boost::make_shared<boost::function<void(long)>>(
        [&](long state) { states.push_back(state); }));
    Enter(L"Auto");
    EXPECT_TRUE(field->IsSpecialValueSelected());
    EXPECT_EQ(GetText(), L"Auto");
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
    field->SetValue(13);
    EXPECT_EQ(GetText(), L"13 pt");
    EXPECT_THROW(field->SetSpecialValue(5), std::out_of_range);
}

TEST_F(UnitNumberEditTest, StepperAndPopupChangeIt)
{
    Create(NumberEditUnit_Point, 12, 0).PushSpecialValueString("$$$/test/Auto=Auto");
    for (wchar_t const* const item : {L"=Auto", L"24 pt", L"1in"})
        field->PopupListAppend(item);
    EXPECT_EQ(field->PopupListItemAt(0), L"Auto");

    Click(*field, {9, 6});
    EXPECT_EQ(GetText(), L"13 pt");
    EXPECT_THAT(TakeHeard(), ElementsAre("begin", "continue", "changed", "finish"));
    ClickText(*field);
    desk.Press(VK_UP);
    desk.Press(VK_UP);
    Click(*field, {9, 17});
    desk.Press(VK_RETURN);
    EXPECT_THAT(
        TakeHeard(), ElementsAre("begin", "continue", "continue", "continue", "finish", "changed"));

    auto const choose = [&](int item) {
        desk.Advance(200); // or the popup takes the click for one that closed it
        Click(*field, {152, 11});
        for (int i = 0; i <= item; ++i)
            desk.Press(VK_DOWN);
        desk.Press(VK_RETURN);
    };
    choose(2);
    EXPECT_EQ(GetText(), L"72 pt");
    EXPECT_THAT(TakeHeard(), ElementsAre("begin", "continue", "finish", "changed"));
    choose(0);
    EXPECT_EQ(GetText(), L"Auto");
}

} // namespace zylui::controls
