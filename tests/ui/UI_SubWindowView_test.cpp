/*
 * Exercises a view that carries a native child window. The window takes its place, visibility and
 * parent from the view's position in the node tree, hands its mouse events to a proxy, and dies
 * with the view unless it was released. The fixture nests the view in a panel in a shown window,
 * so expected screen positions are sums of the three origins.
 */
#include "support/NodeTest.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/SubWindow.h"
#include "zylui/ui/UI_SubWindowView.h"

#include <gmock/gmock.h>

namespace zylui::ui {

using ::testing::ElementsAre;

namespace {

class UI_SubWindowViewTest : public NodeTest {
protected:
    UI_SubWindowViewTest() { window.UI_Show(true); }

    static RectT<Long32> GetPlace(HWND native)
    {
        return OS_Window::UI_GetGlobalStructureRect(native);
    }

    TestWindow window; // at 100, 100
    boost::intrusive_ptr<UI_SubView> panel = Add(window, {10, 10, 200, 200});
    boost::intrusive_ptr<UI_SubWindowView> view = Add<UI_SubWindowView>(*panel, {5, 5, 50.5f, 50});
};

} // namespace

TEST_F(UI_SubWindowViewTest, TheWindowFollowsTheView)
{
    HWND const native = view->GetPlatformWindow();
    EXPECT_EQ(GetParent(native), window.GetPlatformWindow());
    // 100 + 10 + 5 = 115. The right edge, 115 + 50.5 = 165.5, comes out at 166, hence the width of
    // 51.
    EXPECT_EQ(GetPlace(native), RectT<Long32>(115, 115, 51, 50));
    EXPECT_TRUE(IsWindowVisible(native));
    panel->UI_SetLocalRectF({20, 10, 200, 200});
    EXPECT_EQ(GetPlace(native), RectT<Long32>(125, 115, 51, 50));
    panel->UI_Show(false);
    EXPECT_FALSE(IsWindowVisible(native));
    view->UI_Show(false);
    // Showing the view is not enough while its panel is still hidden.
    view->UI_Show(true);
    EXPECT_FALSE(IsWindowVisible(native));

    TestWindow other({600, 100, 200, 200});
    other.UI_Show(true);
    panel->UI_Show(true);
    // The same native window moves to the other parent: 600 + 20 + 5 = 625.
    other.ChildPushBack(panel);
    EXPECT_EQ(GetParent(native), other.GetPlatformWindow());
    EXPECT_EQ(GetPlace(native), RectT<Long32>(625, 115, 51, 50));
    EXPECT_TRUE(IsWindowVisible(native));
}

// Until a film has its first picture, say
TEST_F(UI_SubWindowViewTest, AHiddenWindowStaysHiddenWhenThePanelScrolls)
{
    // Hidden through the system, without the view being told, so a move of the view must not show
    // it again.
    ShowWindow(view->GetPlatformWindow(), SW_HIDE);
    panel->UI_SetLocalRectF({20, 10, 200, 200});
    EXPECT_FALSE(IsWindowVisible(view->GetPlatformWindow()));
}

TEST_F(UI_SubWindowViewTest, TheWindowEndsWhereThePanelDoes)
{
    panel->UI_SetLocalRectF({10, 10, 30, 200});
    // The panel's right edge is at 100 + 10 + 30 = 140, which cuts the window off there.
    EXPECT_EQ(WindowFromPoint({139, 120}), view->GetPlatformWindow());
    EXPECT_EQ(WindowFromPoint({141, 120}), window.GetPlatformWindow());
}

TEST_F(UI_SubWindowViewTest, GetsItsWindowWhenItsTreeReachesOne)
{
    boost::intrusive_ptr<UI_SubView> const tree(new UI_SubView);
    tree->UI_SetLocalRectF({0, 0, 100, 100});
    tree->UI_Show(true);
    auto const late = Add<UI_SubWindowView>(*tree, {10, 10, 20, 20});
    EXPECT_EQ(late->GetPlatformWindow(), nullptr);
    panel->ChildPushBack(tree);
    ASSERT_NE(late->GetPlatformWindow(), nullptr);
    EXPECT_EQ(GetPlace(late->GetPlatformWindow()), RectT<Long32>(120, 120, 20, 20));
}

TEST_F(UI_SubWindowViewTest, AProxyGetsWhatHappensInTheWindow)
{
    struct Proxy : UI_SubView {
        bool UI_DoMouseEvent(UI_Node*, MouseEvent const& event) override
        {
            if (event.IsLeftButtonSingleDown())
                press = event.GetPosition();
            return true;
        }
        PointT<float> press;
    };
    auto proxy = Add<Proxy>(window, {0, 0, 10, 10});
    view->SetProxy(proxy.get());
    // The proxy gets the point in its own coordinates: 120 - 100 = 20, not 120 - 115 = 5.
    desk.Click({120, 130});
    EXPECT_EQ(proxy->press, PointT<float>(20, 30));
    // The proxy lies outside the panel, so the panel's scale does not enter: 135 - 100 = 35.
    panel->UI_SetMatrix({{0, 0}, {2, 2}});
    desk.Click({135, 140});
    EXPECT_EQ(proxy->press, PointT<float>(35, 40));

    window.ChildRemove(proxy);
    proxy = nullptr;
    desk.Click({120, 130}); // goes to no dead node
}

TEST_F(UI_SubWindowViewTest, LeavesAReleasedWindowToItsOwner)
{
    HWND const released = view->GetPlatformWindow();
    view->ReleaseWindowOwnership();
    panel->ChildRemove(view);
    // The panel's reference and the fixture's must both go before the view dies.
    view = nullptr;
    EXPECT_TRUE(IsWindow(released));
    EXPECT_EQ(OS_Window::UI_GetWindow(released), nullptr);
    DestroyWindow(released);

    // The pointer that Add returns ends with this statement, which leaves the view to the panel.
    HWND const owned = Add<UI_SubWindowView>(*panel, {5, 5, 50, 50})->GetPlatformWindow();
    panel->DeleteChildren();
    EXPECT_FALSE(IsWindow(owned));
}

} // namespace zylui::ui
