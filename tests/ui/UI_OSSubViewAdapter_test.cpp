/*
 * Checks that a native control stays where the views around it are drawn, through moves, scaling,
 * clipping, hiding and a change of window. The adapter is an ordinary view in the tree and owns a
 * native container, which in turn holds the control. Tests change the views and then ask for the
 * screen rectangles of container and control, so what they see has passed through all three.
 */
#include "support/NodeTest.h"
#include "zylui/ui/OS_ViewContainer.h"
#include "zylui/ui/UI_OSSubViewAdapter.h"

namespace zylui::ui {

namespace {

using Rect = RectT<Long32>;

// A native control at (20, 30), 100 x 40 large, in a view that fills a window at (100, 100).
class OSSubViewAdapterTest : public NodeTest {
protected:
    OSSubViewAdapterTest()
    {
        window->UI_Show(true);
        // Made as a popup because Windows refuses to create a child window without a parent. The
        // style becomes WS_CHILD before the container takes the control in.
        control->UI_CreateWindow(L"", nullptr, {}, WS_POPUP, 0);
        SetWindowLongW(control->GetPlatformWindow(), GWL_STYLE, static_cast<LONG>(WS_CHILD));
        adapter->GetOSViewContainer()->ChildPushBack(control);
        control->UI_Show(true);
    }

    Rect GetControlRect() const { return control->UI_GetGlobalStructureRect(); }
    Rect GetVisibleRect() const
    {
        // The container covers the part that can be seen, while the control keeps its full size
        // and may reach beyond it.
        return adapter->GetOSViewContainer()->UI_GetGlobalStructureRect();
    }
    bool IsVisible() const { return IsWindowVisible(control->GetPlatformWindow()); }

    boost::intrusive_ptr<TestWindow> const window{new TestWindow({100, 100, 400, 300})};
    boost::intrusive_ptr<UI_SubView> const view = Add(*window, {0, 0, 1000, 1000});
    boost::intrusive_ptr<UI_OSSubViewAdapter> const adapter =
        Add<UI_OSSubViewAdapter>(*view, {20, 30, 100, 40});
    boost::intrusive_ptr<OS_Window> const control{new OS_Window};
};

} // namespace

TEST_F(OSSubViewAdapterTest, ControlFollowsTheView)
{
    EXPECT_TRUE(IsVisible());
    EXPECT_EQ(GetControlRect(), Rect(120, 130, 100, 40));

    adapter->UI_SetLocalRectF({30, 30, 100, 40});
    EXPECT_EQ(GetControlRect(), Rect(130, 130, 100, 40));

    view->UI_SetLocalRectF({5, 6, 1000, 1000});
    EXPECT_EQ(GetControlRect(), Rect(135, 136, 100, 40));

    // Native windows keep their own scale, so the control takes the room that the view shows as.
    view->UI_SetMatrix({{0, 0}, {2, 2}});
    Rect const scaled = GetControlRect();
    EXPECT_EQ(scaled.GetSize(), PointT<Long32>(200, 80));
    EXPECT_EQ(adapter->UI_LocalToGlobal(Rect(0, 0, 100, 40)), scaled);

    // What lies in the control is found where it is seen.
    PointT<float> point(view->UI_GlobalToLocalF({PointT<float>(scaled.GetOrigin())}));
    // One unit in the view is two pixels in the control, hence 2,2 below: GetChildHit rewrites the
    // point in the found child's coordinates.
    point += 1;
    auto const [found, hit] = view->GetChildHit(true, false, &point);
    ASSERT_TRUE(found);
    EXPECT_EQ(*hit, control);
    EXPECT_EQ(point, PointT<float>(2, 2));

    view->UI_SetMatrix({{0, 0}, {0, 0}});
    EXPECT_FALSE(IsVisible());
}

TEST_F(OSSubViewAdapterTest, ControlIsCutWhereItsViewsEnd)
{
    auto const scrolled = Add(*view, {0, 0, 200, 200});
    view->ChildRemove(adapter);
    scrolled->ChildPushBack(adapter);

    // The control starts at 100 - 40 = 60 on the screen, and the container keeps the 60 pixels
    // from 100 on.
    adapter->UI_SetLocalRectF({-40, 30, 100, 40});
    EXPECT_EQ(GetVisibleRect(), Rect(100, 130, 60, 40));
    EXPECT_EQ(GetControlRect(), Rect(60, 130, 100, 40));
    EXPECT_EQ(UI_GetGlobalVisibleRect(control.get()), Rect(100, 130, 60, 40));

    adapter->UI_SetLocalRectF({-400, 30, 100, 40});
    EXPECT_TRUE(GetVisibleRect().IsEmpty());

    adapter->UI_SetLocalRectF({0, 30, 100, 40});
    EXPECT_EQ(GetVisibleRect(), Rect(100, 130, 100, 40));
}

TEST_F(OSSubViewAdapterTest, LargerWindowShowsMoreOfTheControl)
{
    // From 380 on, just 20 pixels of the 400 wide window are left. Widening it has to update the
    // container although the adapter's own frame stays the same.
    adapter->UI_SetLocalRectF({380, 30, 100, 40});
    window->UI_SetGlobalStructureRect({100, 100, 600, 300});
    EXPECT_EQ(GetVisibleRect(), Rect(480, 130, 100, 40));
}

TEST_F(OSSubViewAdapterTest, ControlShowsWhenAllViewsAroundItDo)
{
    adapter->UI_Show(false);
    EXPECT_FALSE(IsVisible());
    adapter->UI_Show(true);
    EXPECT_TRUE(IsVisible());

    view->UI_Show(false);
    EXPECT_FALSE(IsVisible());
    view->UI_Show(true);
    EXPECT_TRUE(IsVisible());

    window->ChildRemove(view);
    EXPECT_FALSE(IsVisible());

    boost::intrusive_ptr<TestWindow> const other(new TestWindow({500, 500, 400, 300}));
    other->UI_Show(true);
    other->ChildPushBack(view);
    EXPECT_TRUE(IsVisible());
    EXPECT_EQ(GetControlRect(), Rect(520, 530, 100, 40));
}

} // namespace zylui::ui
