#include "StackedRowsView.h"

#include "ui/ChildPlaces.h"
#include "ui/StackedRows.h"
#include "zylcore/errors/ErrorManager.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace zylui::controls {

void StackedRowsView::SetStacked(bool isStacked)
{
    mIsStacked = isStacked;
    ui::ChildPlaces::SetStacked(*this, isStacked);
}

// Rows that came into sight or left it have to know, such as for a field of the system in them.
void StackedRowsView::UI_TellChildren(NodeChange change)
{
    bool const isMove = change == kNodeChangeGeometry && ChildSize() > 0 && mIsStacked;
    auto const before = std::exchange(mInSight, isMove ? ui::FindAreaInSight(*this) : std::nullopt);
    if (!before || !mInSight) {
        UI_SubView::UI_TellChildren(change);
        return;
    }
    std::vector<boost::intrusive_ptr<UI_Node>> concerned;
    auto const add = [&](std::size_t first, std::size_t end) {
        for (; first < end; ++first)
            concerned.push_back(ChildGet(first));
    };
    auto const old = ui::FindRows(*this, *before), now = ui::FindRows(*this, *mInSight);
    add(old.first, old.second);
    add(now.first, std::min(now.second, old.first));
    add(std::max(now.first, old.second), now.second);
    add(ChildSize() - 1, ChildSize());
    for (auto const& row : concerned) {
        if (row->UI_GetParentContainer() == this)
            zylcore::config::ErrorManager::Get().Run([&] { row->UI_DispatchNodeChange(change); });
    }
}

} // namespace zylui::controls
