/*
 * Turns a knob by drag, arrow keys, wheel and the number field beside it, and checks value,
 * messages and picture. The fixture gives it a range from -135 to 135 and writes down each message
 * with the rounded value. A drag is reckoned from where the button went down, and the bounds apply
 * whenever a value is set, not when they themselves change. The last tests compare pictures to
 * find out whether the shadow is drawn and removed completely.
 */
#include "zylui/numbers/UI_Knob.h"

#include "support/ControlTest.h"
#include "support/PaintAgain.h"
#include "zylui/numbers/UI_UnitNumberEdit.h"

#include <cmath>

namespace zylui::controls {

class UI_KnobTest : public ControlTest {
protected:
    using Heard = std::vector<std::string>;

    UI_KnobTest()
    {
        // The bounds come before the value, since a new knob has no room above 0 and would turn a
        // higher value into 0.
        knob->SetMinValue(-135);
        knob->SetMaxValue(135);
        knob->SetValue(0);
        knob->SetWantsKeyboardFocus(true);
        auto const write = [this](std::string const& what) {
            heard.push_back(what + " " + std::to_string(std::lround(knob->GetValue())));
        };
        knob->NotifyWhenChanged(Callback([=] { write("changed"); }));
        knob->NotifyWhenChangedInteractively(
            Callback([=](UI_InteractiveControlChangedMessage* message) {
                char const* const names[] = {"begin", "continue", "finish", "cancel"};
                write(names[message->GetChangeMessage()]);
            }));
    }

    boost::intrusive_ptr<UI_Knob> knob = Show(new UI_Knob, {100, 100, 40, 40});
};

TEST_F(UI_KnobTest, TurnsWithTheWayOfTheMouse)
{
    // Right and up both add, so 10 right and 10 up make 20, while 10 down makes -10. Ten pixels
    // count as 100 with Shift and as 3 with Control.
    struct {
        char const* name;
        PointT<float> way;
        std::vector<int> held;
        double value;
    } const cases[] = {
        {"right", {10, 0}, {}, 10},
        {"right and up", {10, -10}, {}, 20},
        {"down", {0, 10}, {}, -10},
        {"far", {200, 0}, {}, 135},
        {"by larger steps", {10, 0}, {VK_SHIFT}, 100},
        {"by smaller steps", {10, 0}, {VK_CONTROL}, 3},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        knob->SetValue(0);
        MoveTo(*knob, {25, 15});
        for (int const key : c.held)
            desk.Hold(key);
        desk.Hold(VK_LBUTTON);
        // Pressing the button alone must not turn the knob towards the mouse.
        EXPECT_EQ(knob->GetValue(), 0);
        MoveTo(*knob, PointT<float>(25, 15) + c.way);
        EXPECT_NEAR(knob->GetValue(), c.value, 1e-9);
        // Back at the start the value is 0 again, also after the far drag that stopped at 135.
        // Adding up single moves would give 135 - 200, or -65.
        MoveTo(*knob, {25, 15});
        EXPECT_EQ(knob->GetValue(), 0);
        desk.Release(VK_LBUTTON);
        for (int const key : c.held)
            desk.Release(key);
    }
}

TEST_F(UI_KnobTest, EachGestureIsOneChange)
{
    // A click without a move still counts as a whole gesture and tells "changed" with the same
    // value.
    Click(*knob, {25, 15});
    EXPECT_EQ(PopHeard(), (Heard{"begin 0", "finish 0", "changed 0"}));
    desk.Press(VK_LEFT, {VK_SHIFT});
    EXPECT_EQ(PopHeard(), (Heard{"begin 0", "changed -10", "continue -10", "finish -10"}));

    desk.Wheel(2);
    desk.Wheel(-2);
    EXPECT_EQ(PopHeard(),
        (Heard{"begin -10", "changed -8", "continue -8", "finish -8", "begin -8", "changed -10",
            "continue -10", "finish -10"}));

    desk.Hold(VK_LBUTTON);
    MoveTo(*knob, {35, 15});
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(PopHeard(), (Heard{"begin -10", "continue 0", "continue -10", "cancel -10"}));

    knob->SetAllowIncAdjustments(false);
    desk.Press(VK_UP);
    // Allowed again first, so that only the disabled state can account for the silence that
    // follows.
    knob->SetAllowIncAdjustments(true);
    knob->SetDisabled(true);
    desk.Press(VK_UP);
    Click(*knob);
    EXPECT_EQ(PopHeard(), Heard{});
}

TEST_F(UI_KnobTest, StaysBetweenItsBounds)
{
    UI_Knob fresh;
    fresh.SetValue(50);
    EXPECT_EQ(fresh.GetValue(), 0);

    // The second round sets the minimum to 135 and the maximum to -135; the limits must hold in
    // either order.
    for (double const bound : {-135, 135}) {
        knob->SetMinValue(bound);
        knob->SetMaxValue(-bound);
        knob->SetValue(200);
        EXPECT_EQ(knob->GetValue(), 135);
        knob->SetValue(-200);
        EXPECT_EQ(knob->GetValue(), -135);
    }
    knob->SetMinValue(0);
    knob->SetMaxValue(10);
    EXPECT_EQ(knob->GetValue(), -135); // until the next value
    knob->SetValue(std::nan(""));
    EXPECT_TRUE(knob->IsValueUnknown());
    // Nothing that a program sets is told to the callbacks, not even a value that was cut to a
    // bound.
    EXPECT_EQ(PopHeard(), Heard{});
}

TEST_F(UI_KnobTest, ItsFieldKeepsToTheSameBounds)
{
    knob->UI_SetLocalRectF({100, 100, 140, 36});
    knob->ShowEditBox(/*withDegreeLabel=*/false);
    EXPECT_TRUE(knob->UI_HitTest({34, 18}));
    EXPECT_FALSE(knob->UI_HitTest({40, 18})) << "it stays round";
    auto& field = dynamic_cast<UI_UnitNumberEdit&>(*knob->UI_ChildGetFromID("UI_Knob_edit"));
    // Returns both numbers, so one comparison shows that field and knob agree.
    auto const enter = [&](std::wstring const& text) {
        Click(field, {5, 8});
        desk.Press('A', {VK_CONTROL});
        desk.Type(text);
        desk.Press(VK_RETURN);
        return std::pair(field.GetValue(), knob->GetValue());
    };
    EXPECT_EQ(enter(L"500"), std::pair(135., 135.));
    knob->SetMaxValue(45);
    EXPECT_EQ(field.GetValue(), 135); // until the next value
    // Setting a value hands the new maximum to the field, so that the 90 typed next ends at 45 in
    // both.
    knob->SetValue(0);
    EXPECT_EQ(enter(L"90"), std::pair(45., 45.));

    Click(field, {5, 8});
    PopHeard();
    desk.Press(VK_LEFT); // turns the knob, within the change of the field
    EXPECT_EQ(PopHeard(), (Heard{"begin 45", "changed 44", "continue 44", "finish 44"}));
}

TEST_F(UI_KnobTest, ADisabledOneLooksTheSameUnderTheMouse)
{
    knob->SetDisabled(true);
    desk.Run();
    MoveTo(*knob, {20, 20});
    EXPECT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow()));
}

TEST_F(UI_KnobTest, AHiddenOneTakesItsShadowAlong)
{
    knob->UI_Show(false);
    auto const before = GetPicture();
    // Moved and enlarged while hidden, so the shadow has to be cleared from the new place as well.
    knob->UI_SetLocalRectF({100, 100, 80, 80});
    knob->UI_Show(true);
    EXPECT_NE(GetPicture(), before);
    knob->UI_Show(false);
    EXPECT_EQ(GetPicture(), before);
}

TEST_F(UI_KnobTest, ShowsAllOfItsShadow)
{
    knob->UI_SetLocalRectF({100, 100, 80, 80});
    auto const shown = GetPicture();
    knob->UI_SetClipToSelfEnabled(false);
    // Without a full repaint the old picture could remain and the comparison would prove nothing.
    content->UI_InvalidateAll();
    EXPECT_EQ(GetPicture(), shown);
}

} // namespace zylui::controls
