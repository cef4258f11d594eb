/*
 * Provides a layout item and a group whose inputs are plain fields and whose results can be read
 * back. A test sets sizes and children, calls Arrange on an item or a group and then looks at
 * where each Box was put and how often. Changing a field tells the layout nothing, so a test has
 * to invalidate or arrange afterwards.
 */
#pragma once

#include "zylui/layout/ArrangementSet.h"
#include "zylui/layout/DynamicGroup.h"
#include "zylui/layout/Single.h"

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

namespace zylui::arrange {

// A thing of a fixed size, which remembers where it was put.
class Box : public Single {
public:
    explicit Box(PointT<float> const& itsSize)
        : IArrangeable(nullptr)
        , Single(nullptr)
        , size(itsSize)
    {
    }

    float PreferredWidth() override { return size.x; }
    float PreferredHeight() override { return size.y; }
    bool HorizontallyExpandable() const override { return grows; }
    bool VerticallyExpandable() const override { return grows; }
    // Caps the answer of the base class: with widest at 60, an answer of 100 becomes 60.
    float ExpandedWidth(float width) const override
    {
        return std::min(Single::ExpandedWidth(width), widest);
    }
    float LeftMargin() const override { return margin.x; }
    float RightMargin() const override { return margin.x; }
    float TopMargin() const override { return margin.y; }
    float BottomMargin() const override { return margin.y; }
    // Place and count are up to date before the callback runs, so it can read them. The callback
    // may change the tree, but the Box has to outlive it. The whole rect is reported as used, even
    // where size is smaller.
    PointT<float> ArrangeSelf(RectT<float> const& rect) override
    {
        place = rect;
        ++placings;
        if (whenPlaced)
            whenPlaced();
        return rect.GetSize();
    }

    PointT<float> size;
    // x holds for left and right alike, y for top and bottom.
    PointT<float> margin;
    bool grows = false;
    float widest = 10000;
    RectT<float> place;
    int placings = 0;
    std::function<void()> whenPlaced;
};

// A group of items that the test holds
class TestGroup : public DefaultGroup<DynamicGroup> {
public:
    // The children are in place before the type is set, so a group made at that point can already
    // visit them.
    explicit TestGroup(std::vector<IArrangeable*> items = {},
        GroupArrangementType type = GroupArrangementType::Row)
        : children(std::move(items))
    {
        SetArrangementType(type, nullptr);
    }

    // Stops at the first child for which the visitor returns false and passes that on. An empty
    // group gives true.
    bool VisitChildren(boost::function<bool(IArrangeable const&)> visitor) const override
    {
        return std::all_of(
            children.begin(), children.end(), [&](auto* child) { return visitor(*child); });
    }
    bool VisitChildren(boost::function<bool(IArrangeable&)> visitor) override
    {
        return std::all_of(
            children.begin(), children.end(), [&](auto* child) { return visitor(*child); });
    }
    ISeparator* BuildSeparator() override { return makeSeparator ? makeSeparator() : nullptr; }
    void Position(PointT<float> const& topLeft) override { position = topLeft; }
    void SetDimensions(PointT<float> const& size) override { dimensions = size; }

    // The group itself, as an item
    impl::AbstractArrangeableGroup& Item() { return *GetHostedGroup_(); }
    PointT<float> Arrange(RectT<float> const& rect) { return GetHostedGroup_()->Arrange(rect); }

    // Borrowed, so a test that destroys a child early has to take it out of here first.
    std::vector<IArrangeable*> children;
    std::function<ISeparator*()> makeSeparator;
    PointT<float> position;
    PointT<float> dimensions;
};

// Pairs of least width and least height, in the order of the set.
inline std::vector<std::pair<float, float>> GetSizes(ArrangementSet const& set)
{
    std::vector<std::pair<float, float>> sizes;
    for (std::size_t i = 0; i < set.Size(); ++i)
        sizes.emplace_back(set.At(i)->MinWidth(), set.At(i)->MinHeight());
    return sizes;
}

} // namespace zylui::arrange
