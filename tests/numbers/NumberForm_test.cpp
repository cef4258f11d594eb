/*
 * Puts the number controls into one form and checks what happens between them and around them.
 * Moving the focus through the form must not round a value to the digits shown, and a step must
 * survive an owner who removes the control or closes its panel while hearing of it. The last test
 * counts the paints of neighbouring views. The fixture keeps its rows in the order of the
 * content's children, and the tests use one index for both, so a new control must be added through
 * Add and before any other view.
 */
#include "support/FieldTest.h"
#include "zylui/numbers/UI_AnglePicker.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/numbers/UI_HotTextUnitNumber.h"
#include "zylui/ui/OS_ViewContainer.h"

namespace zylui::controls {

// A form of all controls for numbers. Each shows its value with fewer digits than it has.
class NumberFormTest : public FieldTest {
protected:
    NumberFormTest()
    {
        Add(new UI_NumberEdit);
        Flags<ULong32> const popup(kUnitNumberStepper | kUnitNumberPopup);
        Flags<ULong32> const slider(kUnitNumberStepper | kUnitNumberSlider);
        Add(new UI_UnitNumberEdit(popup)).SetUnits(NumberEditUnit_MM);
        Add(new UI_UnitNumberEdit(slider)).SetUnits(NumberEditUnit_Pica);
        Add(new UI_HotTextNumber);
        Add(new UI_HotTextUnitNumber(popup)).SetUnits(NumberEditUnit_Inch);
        Add(new UI_AnglePicker).ShowEditBox(/*withDegreeLabel=*/false);
    }

    template <class Control> Control& Add(Control* control)
    {
        // The place follows from the number of rows so far, 30 units apart, so the row may be
        // added only after this.
        Show(control, {20, 10 + 30 * static_cast<float>(rows.size()), 120, 24});
        control->SetWantsKeyboardFocus(true);
        control->NotifyWhenChanged(OnMessage("changed"));
        rows.push_back({[control](double value) { control->SetValue(value); },
            [control] { return control->GetValue(); }});
        return *control;
    }

    struct Row {
        std::function<void(double)> set;
        std::function<double()> get;
    };
    std::vector<Row> rows;
};

TEST_F(NumberFormTest, TabChangesNoValue)
{
    // One without an end in decimals, one with more digits than are shown, and one so small that
    // it looks like 0. They are compared exactly, so reading back the displayed text would be
    // noticed.
    for (double const value : {100 / 3., -0.1234567, 1e-9}) {
        for (Row const& row : rows)
            row.set(value);
        Click(*content->ChildGet(0), {60, 12});
        for (std::size_t i = 0; i < rows.size(); ++i) {
            EXPECT_TRUE(content->ChildGet(i)->UI_HasKeyboardFocus(false));
            desk.Press(VK_TAB);
        }
        // The loop has tabbed out of the last control. This goes back into it, so that Enter is
        // tried in a field where nothing was typed.
        desk.Press(VK_TAB, {VK_SHIFT});
        desk.Press(VK_RETURN);
        for (std::size_t i = 0; i < rows.size(); ++i)
            EXPECT_EQ(rows[i].get(), value) << "row " << i;
    }
    EXPECT_THAT(PopHeard(), ::testing::IsEmpty());
}

TEST_F(NumberFormTest, AStepStaysThoughItsOwnerMakesTheFormAnewForIt)
{
    int steps = 0;
    for (Row const& row : rows) {
        // Each pass takes its control out of the form, so the next one is always the first child.
        // This pointer keeps the control alive after its removal, and row.get() below needs that.
        boost::intrusive_ptr<ui::UI_Node> const control = content->ChildGet(0);
        POINT const place = OnScreen(*control, {6, 12});
        row.set(20);
        // Remains 20 for a control that the drag does not step, and the value must then still be
        // 20.
        double told = 20;
        dynamic_cast<UI_InteractiveControlView&>(*control).NotifyWhenChangedInteractively(
            Callback([&](UI_InteractiveControlChangedMessage* message) {
                bool const isStep = message->GetChangeMessage() == message->kContinueChange;
                // Once the control is removed, further messages are ignored, so each control adds
                // at most one to the count.
                if (!isStep || !control->UI_GetParentNode())
                    return;
                ++steps;
                told = row.get();
                content->ChildRemove(control);
            }));
        desk.Drag(place, {place.x + 9, place.y});
        EXPECT_EQ(row.get(), told);
        // A control without a step is still in the form and would otherwise be the first child
        // again in the next pass.
        if (control->UI_GetParentNode())
            content->ChildRemove(control);
    }
    EXPECT_EQ(steps, 5) << "by steppers, drags and the dial";
}

TEST_F(NumberFormTest, AStepStaysThoughItsOwnerClosesAPanelWithAWindowOfItsOwn)
{
    // Hiding and removing are both tried, as either takes the panel's own window from under the
    // drag that is still going on.
    void (*const closings[])(ui::UI_Node&) = {
        [](auto& panel) { panel.UI_Show(false); },
        [](auto& panel) { panel.UI_GetParentContainer()->ChildRemove(&panel); },
    };
    for (auto const& close : closings) {
        auto const panel =
            Show(new ui::OS_ViewContainer(/*doubleBuffered=*/true), {200, 0, 80, 40});
        auto const number = NodeTest::Add<UI_HotTextNumber>(*panel, {0, 0, 80, 24});
        double told = 0;
        number->NotifyWhenChangedInteractively(
            Callback([&](UI_InteractiveControlChangedMessage* message) {
                if (message->GetChangeMessage() != message->kContinueChange)
                    return;
                told = number->GetValue();
                close(*panel);
            }));
        POINT const place = OnScreen(*number, {6, 12});
        desk.Drag(place, {place.x + 9, place.y});
        // Shows that a step was heard at all, since without one both values could be 0.
        EXPECT_GT(told, 0);
        EXPECT_EQ(number->GetValue(), told);
    }
}

TEST_F(NumberFormTest, PaintsNoMoreThanWhatChanges)
{
    struct CountingView : ui::UI_SubView {
        void UI_Draw(drawbot::Drawbot*) const override { ++paints; }
        mutable int paints = 0;
    };
    // The controls end at x = 140, so this view, which starts at 150, overlaps none of them. The
    // other one covers the area of all of them, including the three added below.
    auto const besideThem = Show(new CountingView, {150, 0, 50, 300});
    auto const underThem = Show(new CountingView, {0, 0, 150, 300});
    CustomNumberEditUnit const rulers{3};
    for (int i = 0; i < 3; ++i)
        Add(new UI_HotTextUnitNumber).SetCustomUnit(rulers);
    // Gets the first paints over with, so that the counts below contain only what the changes
    // cause.
    desk.Run();

    besideThem->paints = 0;
    // Only the six controls of the constructor: the two views are the next children, and the hot
    // texts come after those.
    for (std::size_t i = 0; i < 6; ++i) {
        MoveTo(*content->ChildGet(i), {24, 12});
        desk.Wheel(1);
        Click(*content->ChildGet(i), {24, 12});
        desk.Type(L"5");
        desk.Press(VK_RETURN);
    }
    EXPECT_EQ(besideThem->paints, 0);

    underThem->paints = 0;
    // One call changes the unit of three controls. Their repaints have to be gathered into a
    // single one, hence 1 and not 3.
    UnitHandlerRegistry::Get().SetNativeUnit(rulers, NumberEditUnit_Inch);
    desk.Run();
    EXPECT_EQ(underThem->paints, 1) << "for all together";
}

} // namespace zylui::controls
