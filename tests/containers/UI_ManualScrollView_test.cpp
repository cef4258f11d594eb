/*
 * Checks that an owner's OffsetScroll moves a manual scroll view's content past either end, while
 * a resize or a turn of the wheel leaves it in place.
 */
#include "zylui/containers/UI_ManualScrollView.h"

#include "support/ControlTest.h"

namespace zylui::controls {

TEST_F(ControlTest, AManualScrollViewIsMovedByItsOwnerAlone)
{
    auto const view = Show(new UI_ManualScrollView, {10, 10, 200, 100});
    view->SetContentRectF({0, 0, 300, 200});
    view->Update();
    auto const getPlace = [&] {
        // The content's origin in the view's coordinates, so two steps of -30 read as -60.
        return view->UI_GlobalToLocalF(view->GetContentView()->UI_LocalToGlobalF({0, 0}));
    };
    for (int i = 0; i < 2; ++i)
        view->OffsetScroll({-30, 0}, nullptr, nullptr, /*updateNow=*/true);
    EXPECT_EQ(getPlace(), PointT<float>(-60, 0));
    view->UI_SetLocalRectF({10, 10, 250, 120});
    EXPECT_EQ(getPlace(), PointT<float>(-60, 0));
    MoveTo(*view, {50, 50});
    desk.Wheel(-1);
    EXPECT_EQ(getPlace(), PointT<float>(-60, 0));
    view->OffsetScroll({1060, -900}, nullptr, nullptr, /*updateNow=*/false); // no limit
    EXPECT_EQ(getPlace(), PointT<float>(1000, -900));
}

} // namespace zylui::controls
