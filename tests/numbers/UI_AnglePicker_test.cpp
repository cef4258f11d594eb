#include "zylui/numbers/UI_AnglePicker.h"

#include "support/ControlTest.h"

#include <cmath>

namespace zylui::controls {

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

class AnglePickerTest : public ControlTest {
protected:
    AnglePickerTest()
    {
        auto const write = [this](std::string const& what) {
            heard.push_back(what + " "
                + (picker->IsValueUnknown() ? "?"
                                            : std::to_string(std::lround(picker->GetValue()))));
        };
        picker->NotifyWhenChangedInteractively(
            MakeMessageHandler<UI_InteractiveControlChangedMessage>([=](auto* message) {
                char const* const names[] = {"begin", "continue", "finish", "cancel"};
                write(names[message->GetChangeMessage()]);
            }));
        picker->NotifyWhenChanged(OnMessage([=] { write("changed"); }));
    }

    boost::intrusive_ptr<UI_AnglePicker> picker = Show(new UI_AnglePicker, {20, 20, 40, 40});
};

constexpr PointT<float> kRight{35, 20}, kTop{20, 5}, kLeft{5, 20}, kBottom{20, 35};

} // namespace

TEST_F(AnglePickerTest, PointsWhereItIsPressed)
{
    struct {
        PointT<float> place;
        double clockwise, counterclockwise;
    } const cases[] = {{kRight, 90, 270}, {kTop, 360, 0}, {kLeft, 270, 90}, {kBottom, 180, 180}};
    for (auto const& each : cases) {
        picker->SetRotationDirection(false);
        Click(*picker, each.place);
        EXPECT_NEAR(picker->GetValue(), each.clockwise, 1e-4);
        picker->SetRotationDirection(true);
        Click(*picker, each.place);
        EXPECT_NEAR(picker->GetValue(), each.counterclockwise, 1e-4);
    }
    picker->SetRotationDirection(false);
    picker->SetOrigin(-360);
    Click(*picker, kBottom);
    EXPECT_NEAR(picker->GetValue(), 90, 1e-4);
    picker->SetOrigin(450);
    picker->SetValueRange(-180, 180);
    Click(*picker, kLeft);
    EXPECT_NEAR(picker->GetValue(), -90, 1e-4);
}

TEST_F(AnglePickerTest, EachGestureIsOneChange)
{
    MoveTo(*picker, kRight);
    desk.Hold(VK_LBUTTON);
    MoveTo(*picker, kBottom);
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(TakeHeard(),
        ElementsAre("begin ?", "continue 90", "continue 180", "continue ?", "cancel ?"));

    Click(*picker, kRight);
    EXPECT_THAT(TakeHeard(), ElementsAre("begin ?", "continue 90", "finish 90", "changed 90"));
    desk.Wheel(3);
    EXPECT_THAT(TakeHeard(), ElementsAre("begin 90", "continue 93", "finish 93", "changed 93"));
    picker->SetWantsKeyboardFocus(true);
    picker->UI_GainKeyboardFocus(ui::kFocusMouse);
    desk.Press(VK_DOWN, {VK_SHIFT});
    EXPECT_THAT(TakeHeard(), ElementsAre("begin 93", "changed 83", "continue 83", "finish 83"));
    picker->SetAllowIncAdjustments(false);
    desk.Press(VK_UP);
    desk.Wheel(1);
    EXPECT_THAT(TakeHeard(), IsEmpty());
}

TEST_F(AnglePickerTest, TellsOfAValueThatItMoves)
{
    picker->SetValueRange(0, 360);
    picker->SetValue(90);
    EXPECT_THAT(TakeHeard(), IsEmpty());
    picker->SetValue(400);
    EXPECT_THAT(TakeHeard(), ElementsAre("changed 360", "begin 360", "continue 360", "finish 360"));

    picker->NotifyWhenChanged(OnMessage([&] { picker->SetValue(400); }));
    picker->SetValue(400);
    EXPECT_EQ(picker->GetValue(), 360);
}

TEST_F(AnglePickerTest, OnlyItsDiscIsPressed)
{
    EXPECT_FALSE(picker->UI_HitTest({3, 3}));
    EXPECT_TRUE(picker->UI_HitTest({20, 1}));
    picker->UI_SetLocalRectF({20, 20, 0, 40});
    EXPECT_FALSE(picker->UI_HitTest({0, 20}));
}

} // namespace zylui::controls
