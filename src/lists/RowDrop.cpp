#include "zylui/lists/RowDrop.h"

#include <unordered_set>

namespace zylui::controls {

void RowDrop::SetGap(RowGap const& found, OpenedRows const& opened)
{
    gap = found;
    above = gap.behind < 0 ? nullptr : opened[static_cast<std::size_t>(gap.behind)];
}

RowGap RowDrop::GetGap(OpenedRows const& opened) const
{
    if (!above)
        return gap;
    std::size_t const place = opened.Find(above.get());
    return place == OpenedRows::kNone ? RowGap() : RowGap{static_cast<Long32>(place), gap.level};
}

RowDrop::Goal RowDrop::GetGoal(OpenedRows const& opened) const
{
    if (row)
        return {row, nullptr};
    auto const [behind, level] = GetGap(opened);
    if (behind < 0 || static_cast<std::size_t>(behind) >= opened.size())
        return {};
    TreeRowP after = opened[static_cast<std::size_t>(behind)];
    if (after->ShowsChildRows_() && !after->GetChildRows().empty() && after->GetLevel() < level)
        return {after, nullptr};
    while (after->GetLevel() > level)
        after = after->GetParentRow();
    return {after->GetParentRow(), after};
}

bool RowDrop::IsDragged(TreeRowP const& row, std::vector<UI_MultiColumnTreeRow*> const& dragged)
{
    return std::any_of(dragged.begin(), dragged.end(),
        [&row](auto const* other) { return other == row || other->IsADescendent(row); });
}

TreeRows RowDrop::GetBranches(
    std::vector<UI_MultiColumnTreeRow*> const& dragged, OpenedRows const& opened)
{
    std::unordered_set<UI_MultiColumnTreeRow const*> const all(dragged.begin(), dragged.end());
    TreeRows rows;
    for (auto const& row : opened.GetBranches()) {
        bool const isDragged = all.count(row.get()) > 0;
        if (isDragged && (rows.empty() || !rows.back()->IsADescendent(row)))
            rows.push_back(row);
    }
    return rows;
}

} // namespace zylui::controls
