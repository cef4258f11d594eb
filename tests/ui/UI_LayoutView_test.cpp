/*
 * Lays out small rows of tiles whose wanted sizes are fixed and checks where they end up. The
 * fixture supplies the view and the drawbot for AutoLayout; a test places tiles by hand, runs the
 * layout and reads the rectangles back. These are x, y, width and height, so a larger width shows
 * growth and a larger x shows that a neighbour pushed.
 */
#include "support/NodeTest.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/ui/UI_LayoutView.h"

namespace zylui::ui {
namespace {

class Tile : public UI_SubView {
public:
    explicit Tile(PointT<float> const& wanted)
        : mWanted(wanted)
    {
    }
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot*) const override { return mWanted; }

private:
    PointT<float> mWanted;
};

class LayoutViewTest : public NodeTest {
protected:
    boost::intrusive_ptr<Tile> AddTile(
        UI_Container& parent, float x, PointT<float> const& wanted = {})
    {
        // Without a given wish a tile wants 0 by 0 and still keeps its 40 by 20, since children
        // grow but don't shrink.
        return Add<Tile>(parent, {x, 0, 40, 20}, wanted);
    }

    drawbot::Drawbot drawbot{manager.GetOSDrawSupplier(), nullptr};
    boost::intrusive_ptr<UI_LayoutView> view{new UI_LayoutView};
};

TEST_F(LayoutViewTest, ChildrenGrowAndPushOn)
{
    struct {
        char const* name;
        bool margins;
        bool scale;
        // Without margins the view ends with its last tile, at 122 + 40 = 162. With them it keeps
        // the 200 - 140 = 60 it had beyond that tile, which gives 222.
        RectT<float> view;
        float height;
    } const cases[] = {
        {"with margins", true, false, {5, 5, 222, 60}, 20},
        {"without", false, false, {5, 5, 162, 20}, 20},
        {"equally high", true, true, {5, 5, 222, 60}, 20},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        view->DeleteChildren();
        view->UI_SetLocalRectF({5, 5, 200, 60});
        view->SetMaintainMargins(each.margins);
        view->SetScaleChildren(each.scale);
        // Added out of order because position decides, not the order of adding. The middle tile
        // grows from 40 to 61.5, rounded up to 62, and ends at 112; the old gap of 10 then puts
        // the last one at 122.
        auto const last = AddTile(*view, 100);
        auto const first = AddTile(*view, 0);
        auto const middle = AddTile(*view, 50, {61.5f, 10});
        view->AutoLayout(&drawbot);
        EXPECT_EQ(first->UI_GetLocalRectF(true), RectT<float>(0, 0, 40, 20));
        EXPECT_EQ(middle->UI_GetLocalRectF(true), RectT<float>(50, 0, 62, 20));
        EXPECT_EQ(last->UI_GetLocalRectF(true), RectT<float>(122, 0, 40, each.height));
        EXPECT_EQ(view->UI_GetLocalRectF(true), each.view);
    }
    view->SetLayoutMode(7);
    EXPECT_EQ(view->GetLayoutMode(), 1u);
}

TEST_F(LayoutViewTest, InnerViewsMayHaveTheirOwnWay)
{
    struct Inner : UI_LayoutView {
        void AutoLayout(drawbot::Drawbot*) override { UI_SetLocalRectF({0, 0, 90, 20}); }
    };
    // The override makes itself 90 wide, so with the gap of 10 the next tile moves from 50 to 100.
    Add<Inner>(*view, {0, 0, 40, 20});
    auto const next = AddTile(*view, 50);
    view->AutoLayout(&drawbot);
    EXPECT_EQ(next->UI_GetLocalRectF(true).Left(), 100);
}

TEST_F(LayoutViewTest, InnerViewsComeFirst)
{
    view->UI_SetLocalRectF({0, 0, 200, 60});
    // The group is no layout view and stays 40 wide whatever grows inside it, so it pushes
    // nothing. Only the direct view moves the next tile, to 50 + 60 + 10 = 120.
    auto const group = Add(*view, {0, 0, 40, 20});
    auto const inner = Add<UI_LayoutView>(*group, {0, 0, 40, 20});
    AddTile(*inner, 0, {70, 20});
    auto const direct = Add<UI_LayoutView>(*view, {50, 0, 40, 20});
    AddTile(*direct, 0, {60, 20});
    auto const next = AddTile(*view, 100);

    view->AutoLayout(&drawbot);

    EXPECT_EQ(inner->UI_GetLocalRectF(true).Width(), 70);
    EXPECT_EQ(direct->UI_GetLocalRectF(true).Width(), 60);
    EXPECT_EQ(next->UI_GetLocalRectF(true).Left(), 120);
    EXPECT_ANY_THROW(view->AutoLayout(nullptr));
    // The mark of a running layout has to be gone even after a throw.
    EXPECT_FALSE(view->UI_GetLayoutsChildren());
    // Once layout is disabled, the same null drawbot no longer throws.
    view->SetLayoutEnabled(false);
    view->AutoLayout(nullptr);
}

} // namespace
} // namespace zylui::ui
