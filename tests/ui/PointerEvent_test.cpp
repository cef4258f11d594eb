/*
 * Checks pointer events as plain values: which button, click and drag questions they answer, how a
 * wheel event picks its axis, and what survives cloning or gathering into a multi-touch event. Two
 * factories build the events directly, without sending them to a node. Construction has a side
 * effect that the counting test relies on: making a press reports it to the registry of the
 * fixture's manager, so even a discarded temporary counts. One test leaves the fixture out to show
 * that a press can also be made without a manager.
 */
#include "support/NodeTest.h"
#include "zylui/ui/GestureEvent.h"
#include "zylui/ui/KeyboardCode.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/MultiTouchEvent.h"

namespace zylui::ui {

using utility::InteractionRegistry;

namespace {

class PointerEventTest : public NodeTest {
protected:
    static MouseEvent MakeMouse(PointerEvent::Action action, int button, int clickCount = 1,
        PointT<Long32> const& wheel = {0, 0}, unsigned char modifiers = 0)
    {
        return {action, button, clickCount, {1, 2}, Flags<unsigned char>(modifiers), {}, wheel,
            PointerEvent::kSubTypeMouse};
    }

    static TouchEvent MakeTouch(PointerEvent::Action action, float x, int touchID)
    {
        return {action, {x, 0}, Flags<unsigned char>(), {}, touchID, false, false, false,
            PointerEvent::kSubTypeTouch};
    }

    unsigned long long Count(InteractionRegistry::Interaction kind)
    {
        return manager.GetInteractionRegistry().GetInteractionCount(kind);
    }
};

} // namespace

TEST_F(PointerEventTest, TellsButtonsAndClicks)
{
    MouseEvent const press = MakeMouse(PointerEvent::kActionDown, kRightButton);
    EXPECT_TRUE(press.IsContextMenuClick());
    EXPECT_FALSE(press.IsLeftButtonSingleDown());

    // The click count decides between the two: a right press with count 1 asks for the context
    // menu, with count 2 it is a double click and no longer does.
    MouseEvent const doubleClick = MakeMouse(PointerEvent::kActionDown, kRightButton, 2);
    EXPECT_TRUE(doubleClick.IsRightButtonDoubleClick());
    EXPECT_FALSE(doubleClick.IsContextMenuClick());

    // A drag ends with a release of the button that began it. Neither a release of the other
    // button nor a move with the same button will do.
    MouseEvent release = MakeMouse(PointerEvent::kActionUp, kRightButton);
    EXPECT_TRUE(release.IsEndDragEvent(press));
    release.SetPhysicalButton(kLeftButton);
    EXPECT_FALSE(release.IsEndDragEvent(press));
    EXPECT_FALSE(MakeMouse(PointerEvent::kActionMove, kRightButton).IsEndDragEvent(press));
}

TEST_F(PointerEventTest, TellsTheWheelsAxis)
{
    // Vertical movement wins when both axes have a value: {3, -2} gives -2 on the vertical axis.
    // Shift turns {0, 1} into a horizontal scroll, yet axis and delta still describe the physical
    // wheel.
    struct {
        PointT<Long32> delta;
        unsigned char modifiers;
        MouseEvent::WheelAxis axis;
        Long32 notches;
        bool horizontal;
    } const cases[] = {
        {{0, 0}, 0, MouseEvent::kWheelVertical, 0, false},
        {{3, 0}, 0, MouseEvent::kWheelHorizontal, 3, true},
        {{3, -2}, 0, MouseEvent::kWheelVertical, -2, false},
        {{0, 1}, kModKeyShift, MouseEvent::kWheelVertical, 1, true},
    };
    for (auto const& c : cases) {
        MouseEvent const event = MakeMouse(PointerEvent::kActionWheel, 0, 0, c.delta, c.modifiers);
        EXPECT_EQ(event.GetMouseWheelAxis(), c.axis);
        EXPECT_EQ(event.GetMouseWheelDelta(), c.notches);
        EXPECT_EQ(event.IsHorizontalScroll(), c.horizontal);
    }
}

TEST_F(PointerEventTest, CountsPressesButNeitherCopiesNorOtherEvents)
{
    MouseEvent const press = MakeMouse(PointerEvent::kActionDown, kLeftButton);
    // The clone, the release and the touch must leave the mouse count at the 1 from the press
    // above.
    boost::shared_ptr<PointerEvent> const copy = press.Clone();
    MakeMouse(PointerEvent::kActionUp, kLeftButton);
    MakeTouch(PointerEvent::kActionDown, 0, 1);
    EXPECT_EQ(Count(InteractionRegistry::kInteractionMouse), 1u);
    EXPECT_EQ(Count(InteractionRegistry::kInteractionTouch), 1u);
    EXPECT_EQ(Count(InteractionRegistry::kInteractionPen), 0u);

    {
        // Counting resumes when this object leaves the block, so the press inside is lost and the
        // next one brings the count to 2.
        utility::ScPauseResumeInteractionRegistry const paused;
        MakeMouse(PointerEvent::kActionDown, kLeftButton);
    }
    EXPECT_EQ(Count(InteractionRegistry::kInteractionMouse), 1u);
    MakeMouse(PointerEvent::kActionDown, kLeftButton);
    EXPECT_EQ(Count(InteractionRegistry::kInteractionMouse), 2u);
}

TEST(PointerEventAloneTest, PressesNeedNoNodeManager)
{
    platform::TestDesk const desk;
    EXPECT_TRUE(MakePress().IsLeftButtonSingleDown());
}

TEST_F(PointerEventTest, HoldsAllTouchesByIdentifier)
{
    // The same identifier comes twice, at x 20 and x 10. The event's own position is that of its
    // first argument, while the lookup finds the listed touch.
    MultiTouchEvent const event(MakeTouch(PointerEvent::kActionMove, 20, 1),
        {{1, MakeTouch(PointerEvent::kActionMove, 10, 1)}});
    EXPECT_EQ(event.GetPosition().x, 20);
    EXPECT_EQ(event.GetTouchEventByID(1)->GetPosition().x, 10);
    EXPECT_EQ(event.GetTouchEventByID(2), nullptr);

    // Identifier 2 is not in the list passed on, so the triggering touch itself joins it and the
    // size becomes 2.
    MultiTouchEvent const second(
        MakeTouch(PointerEvent::kActionMove, 30, 2), event.GetAllTouchEvents());
    EXPECT_EQ(second.GetAllTouchEvents().size(), 2u);
    EXPECT_EQ(second.GetTouchEventByID(2)->GetPosition().x, 30);
}

TEST_F(PointerEventTest, ClonesKeepTheirClassAndValues)
{
    auto const gesture = GestureEvent::CreateMagnifyGestureEvent(PointerEvent::kActionMagnify,
        {5, 6}, Flags<unsigned char>(kModKeyAlt), {}, PointerEvent::kSubTypeMouse, 0.25f);
    boost::shared_ptr<PointerEvent> const copy = gesture->Clone();

    auto const* const same = GestureEvent::GetGestureEventForPointerEvent(copy.get());
    ASSERT_NE(same, nullptr);
    EXPECT_EQ(same->GetMagnificationAmount(), 0.25f);
    EXPECT_EQ(same->GetPosition(), PointT<float>(5, 6));
    EXPECT_TRUE(same->GetModKey().IsSet(kModKeyAlt));
    // The mouse subtype does not make the copy a MouseEvent; its class decides.
    EXPECT_EQ(MouseEvent::GetMouseEventForPointerEvent(copy.get()), nullptr);
}

} // namespace zylui::ui
