#include "StackedRows.h"

#include <algorithm>

namespace zylui::ui {

Rows FindRows(UI_Container const& list, RectT<float> const& rect)
{
    auto const last = list.ChildEnd() - 1; // may lie over the others
    auto const first = std::partition_point(list.ChildBegin(), last, [&](auto const& row) {
        return row->UI_GetLocalRectF(true).Bottom() + kRowOverhang <= rect.Top();
    });
    auto const end = std::partition_point(first, last, [&](auto const& row) {
        return row->UI_GetLocalRectF(true).Top() - kRowOverhang < rect.Bottom();
    });
    return {first - list.ChildBegin(), end - list.ChildBegin()};
}

std::optional<RectT<float>> FindAreaInSight(UI_Node const& list)
{
    UI_Node const* const parent = list.UI_GetParentNode();
    ScaleMatrixT<float> fromParent = list.UI_GetSelfToParentMatrix();
    if (!parent || !fromParent.Invert(/*raiseIfSingular=*/false))
        return std::nullopt;
    RectT<float> area = parent->UI_GetLocalRectF(false);
    fromParent.Transform(area);
    return area;
}

} // namespace zylui::ui
