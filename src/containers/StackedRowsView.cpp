#include "StackedRowsView.h"

#include "ui/StackedRows.h"
#include "zylcore/errors/ErrorManager.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace zylui::controls {

// Rows that came into sight or left it have to know, such as for a field of the system in them.
void StackedRowsView::UI_TellChildren(NodeChange change)
{
    auto const before = std::exchange(mInSight, std::nullopt);
    if (change != kNodeChangeGeometry || ChildSize() == 0) {
        UI_SubView::UI_TellChildren(change);
        return;
    }
    mInSight = ui::FindAreaInSight(*this);

    std::vector<boost::intrusive_ptr<UI_Node>> concerned;
    auto const add = [&](ui::Rows rows) {
        auto const end = std::min(rows.second, ChildSize());
        for (std::size_t i = rows.first; i < end; ++i)
            concerned.push_back(ChildGet(i));
    };
    if (before && mInSight) {
        auto const old = ui::FindRows(*this, *before), now = ui::FindRows(*this, *mInSight);
        add(old);
        add({now.first, std::min(now.second, std::max(now.first, old.first))});
        add({std::max(now.first, old.second), now.second});
        add({ChildSize() - 1, ChildSize()});
    } else {
        add(ui::kAllRows);
    }
    for (auto const& row : concerned) {
        if (row->UI_GetParentContainer() == this)
            zylcore::config::ErrorManager::Get().Run([&] { row->UI_DispatchNodeChange(change); });
    }
}

} // namespace zylui::controls
