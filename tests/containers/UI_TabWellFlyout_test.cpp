/*
 * Presses the flyout button and the panel around it on a simulated desktop and compares what the
 * owner hears with the text expected. onAction runs inside the owner's call, so it plays the part
 * of an open menu. PopHeard empties the record as it returns it, so each check sees only what came
 * since the last one.
 */
#include "zylui/containers/UI_TabWellFlyout.h"

#include "support/TabWellTest.h"
#include "zylui/containers/UI_TabWellFlyoutButton.h"

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

class UI_TabWellFlyoutTest : public TabWellTest {
protected:
    UI_TabWellFlyoutTest()
    {
        AddTabs({L"Rushes", L"Effects"});
        PopHeard();
    }

    UI_TabWellFlyoutButton& GetButton() { return *well->GetFlyout()->GetTabWellFlyoutButton(); }
};

} // namespace

TEST_F(UI_TabWellFlyoutTest, ThePressOpensTheOwnersMenu)
{
    onAction = [&](TabItemAction, int) {
        EXPECT_EQ(GetButton().GetValue(), kButtonOn);
        // The pause in which a press is ignored counts from the closing of the menu. If it counted
        // from the press, these 1000 would use it up and the click that closes the menu would open
        // it again.
        desk.Advance(1000); // people choose
    };
    MoveTo(GetButton(), {5, 5});
    desk.Hold(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), ElementsAre("open menu of 0"));
    EXPECT_EQ(place, GetButton().UI_LocalToGlobal(GetButton().UI_GetLocalRect(false)));
    EXPECT_EQ(GetButton().GetValue(), kButtonOff);
    desk.Release(VK_LBUTTON);

    desk.Press(VK_LBUTTON); // the click that closed the menu
    EXPECT_THAT(PopHeard(), IsEmpty());
    desk.Advance(101);
    // An owner that throws must leave the button off as well, and the pause has to begin all the
    // same, as the ignored press after it shows.
    onAction = [](TabItemAction, int) { throw std::runtime_error("no menu"); };
    desk.Press(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), ElementsAre("open menu of 0"));
    EXPECT_EQ(GetButton().GetValue(), kButtonOff);
    desk.Press(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), IsEmpty());

    onAction = nullptr;
    desk.Advance(1000);
    GetButton().SetDisabled(true);
    desk.Press(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(UI_TabWellFlyoutTest, ThePressBesideTheButtonIsForTheWholePanel)
{
    POINT const point = OnScreen(*well->GetFlyout(), {34, 8});
    desk.Click(point);
    EXPECT_THAT(PopHeard(), ElementsAre("grip 0"));
    // The panel hands over the bare point as an empty rectangle, whereas the button hands over its
    // whole area.
    EXPECT_EQ(place, RectT<Long32>(point.x, point.y, 0, 0));
    RectT<Long32> const gripper = well->GetFlyout()->GetGlobalGripperRect();
    EXPECT_EQ(gripper.GetOrigin(), well->GetFlyout()->UI_LocalToGlobal(PointT<Long32>(32, 5)));
    EXPECT_FALSE(gripper.IsEmpty());
}

TEST_F(UI_TabWellFlyoutTest, TheMenuMayCloseTheWell)
{
    // The well goes while its button is still handling the press. GetButton goes through well, so
    // it can't be called after this.
    onAction = [&](TabItemAction, int) {
        content->ChildRemove(well);
        well = nullptr;
    };
    Click(GetButton());
    EXPECT_THAT(PopHeard(), ElementsAre("open menu of 0"));
    EXPECT_FALSE(well);
}

} // namespace zylui::controls
