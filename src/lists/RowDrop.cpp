#include "RowDrop.h"

#include <unordered_set>

namespace zylui::controls {

RowDrop::Goal RowDrop::GetGoal(OpenedRows const& opened) const
{
    if (row)
        return {row, nullptr};
    if (gap.behind < 0 || static_cast<std::size_t>(gap.behind) >= opened.size())
        return {};
    TreeRowP above = opened[static_cast<std::size_t>(gap.behind)];
    if (above->ShowsChildRows() && !above->GetChildRows().empty() && above->GetLevel() < gap.level)
        return {above, nullptr};
    while (above->GetLevel() > gap.level)
        above = above->GetParentRow();
    return {above->GetParentRow(), above};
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
