/*
 * Works a brush shape control with the mouse and the keyboard and checks its angle, its roundness
 * and the messages on the way. The fixture turns each message into text such as "continue
 * -45/100", with the angle before the slash and the roundness after it. Presses on a handle change
 * the roundness and presses elsewhere turn the shape; either way the messages run from begin to
 * finish or cancel. Places are in units of the control with y going down, while angles grow
 * counterclockwise, so the lower right is at -45 degrees.
 */
#include "zylui/specials/UI_BrushShape.h"

#include "support/ControlTest.h"

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

class BrushShapeTest : public ControlTest {
protected:
    // Member initializers run before this body, so there is a shape to listen to.
    BrushShapeTest()
    {
        Listen([this](std::string const& what) { heard.push_back(what); });
    }

    // Hears of each message with the values of that moment.
    void Listen(std::function<void(std::string const&)> listener)
    {
        // Keeps a copy of the listener but looks up the shape when a message comes. A test that
        // puts a new control into shape has to call Listen again, as the new one has no callbacks
        // yet.
        auto const tell = [=](std::string const& what) {
            listener(what + " " + GetText(shape->IsAngleknown() != 0, shape->GetAngle()) + "/"
                + GetText(shape->IsRoundnessKnown(), shape->GetRoundness()));
        };
        shape->NotifyWhenChangedInteractively(
            Callback([=](UI_InteractiveControlChangedMessage* message) {
                // The message value is the index, so the names have to stay in the order of the
                // enumerators.
                char const* const names[] = {"begin", "continue", "finish", "cancel"};
                tell(names[message->GetChangeMessage()]);
            }));
        shape->NotifyWhenChanged(Callback([=] { tell("changed"); }));
    }

    static std::string GetText(bool isKnown, double value)
    {
        return isKnown ? std::to_string(std::lround(value)) : "?";
    }

    // The centre is at 24.5, 24.5 and the ellipse 30.625 long.
    boost::intrusive_ptr<UI_BrushShape> shape = Show(new UI_BrushShape, {20, 20, 50, 50});
};

TEST_F(BrushShapeTest, PressesTurnItAndDragsGoOn)
{
    MoveTo(*shape, {44, 44});
    desk.Hold(VK_LBUTTON);
    MoveTo(*shape, {5, 44});
    desk.Release(VK_LBUTTON);
    // The press alone already turns the shape, so one "continue" comes before the mouse moves. In
    // a drag "changed" follows "finish".
    EXPECT_THAT(PopHeard(),
        ElementsAre("begin 0/100", "continue -45/100", "continue -135/100", "finish -135/100",
            "changed -135/100"));

    for (float const scale : {1.5f, 2.f}) {
        SetScale(*shape, scale);
        Click(*shape, {44, 5});
        EXPECT_NEAR(shape->GetAngle(), 45, 1);
    }
}

TEST_F(BrushShapeTest, HandlesChangeTheRoundness)
{
    // Only the distance from the centre across the angle counts: from 24.5 to 18 is 6.5, and 6.5 /
    // 15.3125 is 42.449 percent, however far the mouse went sideways. An end beyond the rim gives
    // 100, and one half a unit from the centre gives 3.265.
    struct {
        double angle;
        PointT<float> handle, end;
        double roundness;
    } const cases[] = {
        {0, {24, 9}, {40, 18}, 42.449},
        {90, {40, 24}, {31, 0}, 42.449},
        {45, {35, 35}, {44, 44}, 100},
        {-180, {24, 40}, {0, 25}, 3.265},
    };
    for (auto const& each : cases) {
        shape->SetAngle(each.angle);
        // Full roundness puts the handles on the rim, which is where the cases press.
        shape->SetRoundness(100);
        desk.Drag(OnScreen(*shape, each.handle), OnScreen(*shape, each.end));
        EXPECT_NEAR(shape->GetRoundness(), each.roundness, 0.001);
        EXPECT_EQ(shape->GetAngle(), each.angle);
    }
}

TEST_F(BrushShapeTest, ShiftTakesSteps)
{
    shape->SetRoundness(0); // the handles are out of the way
    desk.Hold(VK_SHIFT);
    // The steps are 15 degrees wide, so 30 turns into 45 at 37.5.
    Click(*shape, {44, 10}); // 37 degrees
    EXPECT_EQ(shape->GetAngle(), 30);
    Click(*shape, {44, 9}); // 38 degrees
    EXPECT_EQ(shape->GetAngle(), 45);

    shape->SetAngle(0);
    // At a roundness of 0 the handles are at the centre. The drag ends 7.5 from it, and 7.5 /
    // 15.3125 is 49 percent, which Shift takes to 50.
    desk.Drag(OnScreen(*shape, {24, 24}), OnScreen(*shape, {24, 32}));
    EXPECT_EQ(shape->GetRoundness(), 50);
}

TEST_F(BrushShapeTest, ArrowKeysTurnAndFlattenIt)
{
    shape->SetWantsKeyboardFocus(true);
    auto const before = GetPicture();
    desk.Press(VK_TAB);
    EXPECT_NE(GetPicture(), before);
    shape->SetAngle(179);
    desk.Press(VK_RIGHT);
    // With the keys "changed" comes before "continue", unlike in a drag. The call of SetAngle
    // above is not heard.
    EXPECT_THAT(PopHeard(),
        ElementsAre("begin 179/100", "changed 180/100", "continue 180/100", "finish 180/100"));
    desk.Press(VK_RIGHT); // on round the circle
    desk.Press(VK_LEFT, {VK_SHIFT});
    desk.Press(VK_DOWN, {VK_SHIFT});
    desk.Press(VK_DOWN);
    // 180 goes on to -179, and Shift with Left takes 15 off, which makes -194 or 166. The two
    // presses of Down take 11 off the roundness.
    EXPECT_EQ(PopHeard().back(), "finish 166/89");
    shape->SetRoundness(100);
    desk.Press(VK_UP); // no further
    // At the limit the change is cancelled, and no "changed" follows.
    EXPECT_THAT(PopHeard(), ElementsAre("begin 166/100", "cancel 166/100"));
}

TEST_F(BrushShapeTest, ACancelledDragGivesBackTheValue)
{
    shape->SetRoundnessUnknown();
    MoveTo(*shape, {24, 9});
    desk.Hold(VK_LBUTTON);
    MoveTo(*shape, {24, 24});
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    // Escape brings back the unknown state and not just some number, and says so in a "continue"
    // before the "cancel". The release after it is not heard.
    EXPECT_THAT(PopHeard(), ElementsAre("begin 0/?", "continue 0/3", "continue 0/?", "cancel 0/?"));
}

TEST_F(BrushShapeTest, APressOnWhatAnUnknownValueHidesSetsIt)
{
    SetScale(*shape, 2); // brings the centre to a whole pixel
    auto const known = GetPicture();
    shape->SetAngleUnknown();
    EXPECT_NE(GetPicture(), known);
    Click(*shape, {44.5f, 24.5f});
    EXPECT_EQ(GetPicture(), known);
    // The angle is 0 as before, but going from unknown to known counts as a change.
    EXPECT_EQ(PopHeard().back(), "changed 0/100");
}

TEST_F(BrushShapeTest, KeepsValuesWithinTheirRange)
{
    EXPECT_FALSE(shape->SetAngle(0));
    EXPECT_FALSE(shape->SetAngle(std::nan("")));
    // 200 is cut to 180 and not turned round to -160. The result tells whether the value changed,
    // which is why 0 and NaN give false above.
    EXPECT_TRUE(shape->SetAngle(200));
    EXPECT_EQ(shape->GetAngle(), 180);
    EXPECT_TRUE(shape->SetRoundness(-5));
    EXPECT_EQ(shape->GetRoundness(), 0);
}

TEST_F(BrushShapeTest, DisabledItIsBlank)
{
    shape->SetDisabled(true);
    auto const blank = GetPicture();
    Click(*shape, {44.5f, 44.5f});
    EXPECT_THAT(PopHeard(), IsEmpty());
    content->ChildRemove(shape);
    // The window looks the same without the control, so it paints nothing while disabled.
    EXPECT_EQ(GetPicture(), blank);
}

TEST_F(BrushShapeTest, OwnersMayRemoveItFromEachMessage)
{
    // The drag sends five messages: begin, a continue for the press, another for the move, finish
    // and changed. Each round removes the shape at a different one.
    for (std::size_t last = 1; last <= 5; ++last) {
        shape = Show(new UI_BrushShape, {20, 20, 50, 50});
        std::size_t count = 0;
        Listen([&](std::string const&) {
            if (++count == last)
                content->ChildRemove(shape);
        });
        desk.Drag(OnScreen(*shape, {44.5f, 44.5f}), OnScreen(*shape, {4.5f, 44.5f}));
        EXPECT_GE(count, last);
        // A shape that goes in the middle of a drag must not keep the mouse.
        EXPECT_FALSE(manager.HasInputCapture());
    }
}

// A dialog of the owner gets the release, say.
TEST_F(BrushShapeTest, APressThatEndsWithinItsOwnersDragsNothing)
{
    std::function<void()> const answers[] = {
        [this] { desk.Release(VK_LBUTTON); },
        [this] { shape->SetDisabled(true); },
        [this] { shape->UI_Show(false); },
    };
    for (auto const& answer : answers) {
        SCOPED_TRACE(&answer - answers);
        shape = Show(new UI_BrushShape, {20, 20, 50, 50});
        shape->NotifyWhenChangedInteractively(
            Callback([&](UI_InteractiveControlChangedMessage* message) {
                // The first continue comes from the press itself, so the answer is given before
                // the mouse moves.
                if (message->GetChangeMessage() == message->kContinueChange)
                    answer();
            }));
        MoveTo(*shape, {44, 44});
        desk.Hold(VK_LBUTTON);
        MoveTo(*shape, {5, 5});
        desk.Release(VK_LBUTTON);
        // -45 is from the press. Had the drag gone on to 5, 5, the angle would be 135.
        EXPECT_NEAR(shape->GetAngle(), -45, 1);
    }
}

TEST_F(BrushShapeTest, FollowsItsSize)
{
    // Centres lie in the middle of a pixel, as 29.5 for a width of 60, except at a width of 0. The
    // radius is 0.625 times the smaller coordinate of the centre: 24.5 * 0.625 = 15.3125.
    struct {
        PointT<float> size, center;
        double radius;
    } const cases[] = {
        {{60, 50}, {29.5f, 24.5f}, 15.3125},
        {{49.9f, 61}, {24.5f, 30.5f}, 15.3125},
        {{0, 40}, {0, 19.5f}, 0},
        {{1, 1}, {0.5f, 0.5f}, 0.3125},
    };
    for (auto const& each : cases) {
        shape->UI_SetLocalRectF({{20, 20}, each.size});
        EXPECT_EQ(shape->GetCenter(), each.center);
        EXPECT_EQ(shape->GetRadius(), each.radius);
        // Makes the control paint at this size, even with no width; the picture itself is not
        // compared.
        GetPicture();
    }
}

TEST_F(BrushShapeTest, ASubclassBeginsTheDragItself)
{
    class RoundnessOnly : public UI_BrushShape {
        bool UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event) override
        {
            if (!event.IsAction(ui::PointerEvent::kActionDown))
                return false;
            // The capture handles the drag from here on, which is why the override may turn down
            // all but the press. The flag makes it change the roundness although 40, 40 is not on
            // a handle.
            ui::UI_NodeManager::Get()->BeginInputCapture(
                new BrushShapeCapture(this, event, /*changesRoundness=*/true));
            return true;
        }
    };
    auto const round = Show(new RoundnessOnly, {100, 20, 50, 50});
    desk.Drag(OnScreen(*round, {40, 40}), OnScreen(*round, {40, 24}));
    EXPECT_LT(round->GetRoundness(), 10);
    EXPECT_EQ(round->GetAngle(), 0);
}

} // namespace zylui::controls
