#include "zylui/lists/UI_MultiColumnTree.h"

#include <cstring>

namespace zylui::controls {

// A drag carries the addresses of its rows.
void UI_MultiColumnTree::GetRowsBeingDragged(
    std::vector<unsigned char> const& bytes, std::vector<UI_MultiColumnTreeRow*>& rows)
{
    unsigned long long address = 0;
    rows.clear();
    for (std::size_t i = 0; i + sizeof address <= bytes.size(); i += sizeof address) {
        std::memcpy(&address, bytes.data() + i, sizeof address);
        if (auto* const row = UI_MultiColumnTreeRow::FindLiveRow(address))
            rows.push_back(row);
    }
}

bool UI_MultiColumnTree::IsDropValid(
    DropSupportData const& data, std::vector<UI_MultiColumnTreeRow*> const& rows)
{
    auto const isDragged = [&rows](TreeRowP const& target) {
        return std::any_of(rows.begin(), rows.end(),
            [&](auto const* row) { return row == target || row->IsADescendent(target); });
    };
    if (data.overRow)
        return data.overRow->GetCanHaveChildren() && !isDragged(data.overRow);
    if (data.betweenRowIndex < 0)
        return data.betweenRowIndex == kBeforeFirstRow;
    return !isDragged(GetOpenedRow(static_cast<ULong32>(data.betweenRowIndex)));
}

} // namespace zylui::controls
