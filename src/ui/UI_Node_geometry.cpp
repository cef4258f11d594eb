#include "ChildPlaces.h"
#include "zylcore/errors/Error.h"
#include "zylui/ui/UI_Node.h"

#include <algorithm>
#include <iterator>
#include <stdexcept>

namespace zylui::ui {

using zylcore::geom::PixelRounding;

ScaleMatrixT<float> UI_Node::UI_GetSelfToRootMatrix(UI_Node const& node)
{
    return UI_GetSelfToSpecificParentMatrix(node, nullptr);
}

ScaleMatrixT<float> UI_Node::UI_GetSelfToSpecificParentMatrix(
    UI_Node const& node, UI_Node const* ancestor)
{
    ScaleMatrixT<float> matrix(true);
    UI_Node const* current = &node;
    for (; current && current != ancestor; current = current->UI_GetParentNode())
        matrix.Concat(current->UI_GetSelfToParentMatrix());
    if (current != ancestor)
        zylcore::config::ThrowError(zylcore::config::ErrorLevel::kError,
            "$$$/zylui/ui/Error/ParentNotFound=Parent not found.", 103, 7, true);
    return matrix;
}

PointT<float> UI_Node::UI_LocalToGlobalF(PointT<float> const& point) const
{
    PointT<float> result = point;
    UI_GetSelfToRootMatrix(*this).Transform(result);
    return result;
}

RectT<float> UI_Node::UI_LocalToGlobalF(RectT<float> const& rect) const
{
    RectT<float> result = rect;
    UI_GetSelfToRootMatrix(*this).Transform(result);
    return result;
}

PointT<Long32> UI_Node::UI_LocalToGlobal(PointT<Long32> const& point) const
{
    return PointToWholePixels(UI_LocalToGlobalF(PointT<float>(point)));
}

RectT<Long32> UI_Node::UI_LocalToGlobal(RectT<Long32> const& rect) const
{
    return RectToWholePixels(UI_LocalToGlobalF(RectT<float>(rect)), PixelRounding::kNearest);
}

PointT<float> UI_Node::UI_GlobalToLocalF(PointT<float> const& point) const
{
    ScaleMatrixT<float> matrix = UI_GetSelfToRootMatrix(*this);
    matrix.Invert(true);
    PointT<float> result = point;
    matrix.Transform(result);
    return result;
}

RectT<float> UI_Node::UI_GlobalToLocalF(RectT<float> const& rect) const
{
    ScaleMatrixT<float> matrix = UI_GetSelfToRootMatrix(*this);
    matrix.Invert(true);
    RectT<float> result = rect;
    matrix.Transform(result);
    return result;
}

PointT<Long32> UI_Node::UI_GlobalToLocal(PointT<Long32> const& point) const
{
    return PointToWholePixels(UI_GlobalToLocalF(PointT<float>(point)));
}

RectT<Long32> UI_Node::UI_GlobalToLocal(RectT<Long32> const& rect) const
{
    return RectToWholePixels(UI_GlobalToLocalF(RectT<float>(rect)), PixelRounding::kNearest);
}

bool UI_Node::UI_HitTest(PointT<float> const& point) const
{
    return UI_GetLocalRectF(false).ContainsHalfOpen(point);
}

std::pair<bool, UI_Container::ChildList::reverse_iterator> UI_Container::GetChildHit(
    bool recursive, bool skipNativeChildren, PointT<float>* point)
{
    constexpr float kFinger = 24; // that rows may add to their bounds

    // Only the rows of a long list are known to lie where they say. Others may answer for any
    // point.
    auto const rows = mChildrenAreStacked
        ? ChildPlaces::Find(*this, InsetRect(RectT<float>(*point, PointT<float>(0, 0)), -kFinger))
        : ChildPlaces::Indices();
    for (std::size_t i = mChildrenAreStacked ? rows.size() : mChildren.size(); i-- > 0;) {
        std::size_t const index = mChildrenAreStacked ? rows[i] : i;
        UI_Node& node = *mChildren[index];
        if ((skipNativeChildren && node.UI_ReceivesEventsFromOS()) || !node.UI_IsShown())
            continue;

        ScaleMatrixT<float> matrix = node.UI_GetSelfToParentMatrix();
        if (!matrix.Invert(false))
            continue; // scaled to nothing
        PointT<float> local = *point;
        matrix.Transform(local);
        if (!node.UI_HitTest(local))
            continue;

        *point = local;
        if (recursive) {
            auto const deeper = node.GetChildHit(true, skipNativeChildren, point);
            if (deeper.first)
                return deeper;
        }
        return {true, mChildren.rend() - static_cast<std::ptrdiff_t>(index) - 1};
    }
    return {false, mChildren.rend()};
}

void UI_Node::measure(orrivan::extents_t&)
{
    throw std::runtime_error("You must override UI_Node::measure");
}

void UI_Node::place(orrivan::place_data_t const& placement)
{
    mPlaced = true;
    mPlacement = placement;

    // The outsets are drawn too, so they belong to the frame.
    auto const& x = placement.horizontal_slice();
    auto const& y = placement.vertical_slice();
    UI_SetLocalRectF(RectT<float>(RectT<Long32>(x.position - x.outset.first,
        y.position - y.outset.first, x.length + x.outset.first + x.outset.second,
        y.length + y.outset.first + y.outset.second)));
}

orrivan::place_data_t const& UI_Node::get_placement() const
{
    if (!mPlaced) {
        auto const frame = RectToWholePixels(UI_GetLocalRectF(true), PixelRounding::kOutward);
        mPlacement.horizontal_slice().position = frame.Left();
        mPlacement.horizontal_slice().length = frame.Width();
        mPlacement.vertical_slice().position = frame.Top();
        mPlacement.vertical_slice().length = frame.Height();
    }
    return mPlacement;
}

} // namespace zylui::ui
