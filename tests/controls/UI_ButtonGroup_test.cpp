/*
 * Checks how a button group lays out its children and how an owner-drawn button calls its painter.
 * The group gives each button its own size and lines up the visible ones, while children of other
 * kinds keep their rectangles and take no place in the row. Hiding, showing or removing a button
 * moves those after it, unless the owner has placed them by hand.
 */
#include "zylui/controls/UI_ButtonGroup.h"

#include "support/ControlTest.h"
#include "zylui/controls/UI_OwnerDrawButton.h"

namespace zylui::controls {

namespace {

class UI_ButtonGroupTest : public ControlTest { };

} // namespace

TEST_F(UI_ButtonGroupTest, ButtonsGetItsSizeAndLoseTheirFrames)
{
    auto const group = Show(new UI_ButtonGroup(40, 20, false), {0, 0, 200, 20});
    // The odd rectangle is there to be overwritten: the button ends up at 0,0 with 40 by 20, while
    // the label, which is no button, keeps its sevens.
    auto const button = Add<UI_OwnerDrawButton>(*group, {7, 7, 7, 7});
    auto const label = Add<UI_ControlView>(*group, {7, 7, 7, 7});
    EXPECT_EQ(button->UI_GetLocalRectF(true), RectT<float>(0, 0, 40, 20));
    EXPECT_EQ(button->GetStrokeSizes(), std::pair(0.f, 0.f));
    EXPECT_FALSE(button->ShouldInsetUndrawnSpace());
    EXPECT_EQ(label->UI_GetLocalRectF(true), RectT<float>(7, 7, 7, 7));
}

TEST_F(UI_ButtonGroupTest, ButtonsStandSideBySide)
{
    auto const group = Show(new UI_ButtonGroup(40, 20, false), {0, 0, 200, 20});
    auto const first = Add<UI_OwnerDrawButton>(*group, {});
    Add<UI_ControlView>(*group, {7, 7, 7, 7});
    auto const second = Add<UI_OwnerDrawButton>(*group, {});
    auto const third = Add<UI_OwnerDrawButton>(*group, {});
    // Neighbours overlap by 1, so each step is 40 - 1 = 39 and the third stands at 78. The plain
    // view added in between does not count.
    EXPECT_EQ(second->UI_GetLocalRectF(true), RectT<float>(39, 0, 40, 20));
    EXPECT_EQ(third->UI_GetLocalRectF(true), RectT<float>(78, 0, 40, 20));
    second->UI_Show(false);
    EXPECT_EQ(third->UI_GetLocalRectF(true), RectT<float>(39, 0, 40, 20));
    second->UI_Show(true);
    EXPECT_EQ(third->UI_GetLocalRectF(true), RectT<float>(78, 0, 40, 20));
    group->ChildRemove(first);
    EXPECT_EQ(third->UI_GetLocalRectF(true), RectT<float>(39, 0, 40, 20));
}

TEST_F(UI_ButtonGroupTest, AnOwnerPaintsItsButtonByItself)
{
    auto const button = Show(new UI_OwnerDrawButton, {10, 10, 40, 20});
    button->NotifyWhenChanged(OnMessage("changed"));
    // The button holds a shared pointer to a function that is still empty. Filling it later
    // through the same pointer is enough, without setting it again.
    auto const painter = boost::make_shared<UI_OwnerDrawButton::DrawFunction::element_type>();
    button->SetOwnerDrawFunction(painter);
    desk.Run(); // paints nothing yet

    *painter = [&](boost::intrusive_ptr<UI_OwnerDrawButton> const& painted, drawbot::Drawbot*) {
        EXPECT_EQ(painted, button);
        heard.push_back(painted->GetDownState() ? "down" : "up");
    };
    MoveTo(*button, {5, 5});
    desk.Hold(VK_LBUTTON);
    // Contains and not an exact list, because the number of repaints during a press is not fixed.
    EXPECT_THAT(PopHeard(), ::testing::Contains("down"));
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), ::testing::IsSupersetOf({"changed", "up"}));
}

TEST_F(UI_ButtonGroupTest, ButtonsStayWhereTheirOwnerHasPutThem)
{
    auto const group = Show(new UI_ButtonGroup(40, 20), {0, 0, 200, 100});
    auto const hidden = Add<UI_OwnerDrawButton>(*group, {});
    auto const below = Add<UI_OwnerDrawButton>(*group, {});
    auto const last = Add<UI_OwnerDrawButton>(*group, {});
    below->UI_SetLocalRectF({0, 30, 60, 20});
    hidden->UI_Show(false);
    EXPECT_EQ(below->UI_GetLocalRectF(true), RectT<float>(0, 30, 60, 20));
    // The hidden button gives up its place, but the one moved by hand still counts in the row. The
    // last is therefore second, at 39.
    EXPECT_EQ(last->UI_GetLocalRectF(true), RectT<float>(39, 0, 40, 20));
}

} // namespace zylui::controls
