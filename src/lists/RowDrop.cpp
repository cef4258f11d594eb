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
    if (after->ShowsChildRows() && !after->GetChildRows().empty() && after->GetLevel() < level)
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
    std::vector<std::pair<std::size_t, TreeRowP>> branches; // by the place where people see them
    for (TreeRowP const row : dragged) {
        TreeRowP above = row->GetParentRow();
        std::size_t place = opened.Find(row.get());
        while (above && all.count(above.get()) == 0) {
            if (place == OpenedRows::kNone)
                place = opened.Find(above.get());
            above = above->GetParentRow();
        }
        if (!above)
            branches.emplace_back(place, row);
    }
    std::stable_sort(branches.begin(), branches.end(),
        [](auto const& a, auto const& b) { return a.first < b.first; });
    TreeRows rows;
    for (auto const& [place, row] : branches)
        rows.push_back(row);
    return rows;
}

} // namespace zylui::controls
