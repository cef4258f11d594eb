/*
 * Checks how a node's own coordinates relate to those around it: finding the child under a point,
 * converting to an ancestor, and the frame that comes out of a layout. The tests build small trees
 * with Add and compare exact numbers. Frames are in the coordinates of the direct parent.
 */
#include "support/NodeTest.h"
#include "support/RaisedCode.h"

namespace zylui::ui {

using UI_NodeGeometryTest = NodeTest;

TEST_F(UI_NodeGeometryTest, FindsTheTopmostChildUnderAPoint)
{
    UI_SubView panel;
    auto const below = Add(panel, {0, 0, 100, 100});
    auto const inner = Add(*below, {10, 10, 20, 20});
    auto const above = Add(panel, {20, 20, 50, 50});
    // The point comes by value because GetChildHit rewrites it into the coordinates of the child
    // it finds: (15, 15) becomes (5, 5) in inner. On a miss it stays as it was.
    auto const hit = [&](PointT<float> point, bool recursive = true) {
        auto const [found, child] = panel.GetChildHit(recursive, false, &point);
        return std::pair(found ? child->get() : nullptr, point);
    };
    using Hit = std::pair<UI_Node*, PointT<float>>;

    EXPECT_EQ(hit({20, 25}), Hit(above.get(), {0, 5}));
    EXPECT_EQ(hit({15, 15}), Hit(inner.get(), {5, 5}));
    EXPECT_EQ(hit({15, 15}, /*recursive=*/false), Hit(below.get(), {15, 15}));
    EXPECT_EQ(hit({70, 25}), Hit(below.get(), {70, 25})); // right edges belong to the neighbour
    EXPECT_EQ(hit({100, 25}), Hit(nullptr, {100, 25}));

    above->UI_SetMatrix({{0, 0}, {1, 0}}); // scaled to nothing, it covers nothing
    EXPECT_EQ(hit({20, 25}), Hit(inner.get(), {10, 15}));
}

TEST_F(UI_NodeGeometryTest, ConvertsOnlyToAncestors)
{
    UI_SubView root;
    auto const panel = Add(root, {10, 20, 100, 100});
    auto const view = Add(*panel, {5, 5, 10, 10});
    PointT<float> point(1, 1);
    // Adds the offset of view alone, 1 + 5 = 6; where panel lies in root has no part in it.
    UI_Node::UI_GetSelfToSpecificParentMatrix(*view, panel.get()).Transform(point);
    EXPECT_EQ(point, PointT<float>(6, 6));
    EXPECT_EQ(
        RaisedCode([&] { UI_Node::UI_GetSelfToSpecificParentMatrix(*panel, view.get()); }), 7);
}

TEST_F(UI_NodeGeometryTest, LayoutPlacesTheFrameAroundTheOutsets)
{
    UI_SubView view;
    view.UI_SetLocalRectF({1.5f, 2, 10, 10});
    // The left edge 1.5 goes down to 1 and the right edge 11.5 up to 12, hence a length of 11.
    EXPECT_EQ(view.get_placement().horizontal_slice().position, 1);
    EXPECT_EQ(view.get_placement().horizontal_slice().length, 11);

    orrivan::place_data_t placement;
    placement.horizontal_slice() = {100, 20, {1, 2}, {}};
    placement.vertical_slice() = {50, 30, {3, 4}, {}};
    view.place(placement);
    // Across, 20 - 1 = 19 and 100 + 1 + 2 = 103; down, 30 - 3 = 27 and 50 + 3 + 4 = 57.
    EXPECT_EQ(view.UI_GetLocalRectF(true), RectT<float>(19, 27, 103, 57));
    view.UI_SetLocalRectF({0, 0, 1, 1});
    EXPECT_EQ(view.get_placement().horizontal_slice().position, 20); // as it was placed
}

} // namespace zylui::ui
