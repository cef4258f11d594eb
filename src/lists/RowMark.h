#pragma once

#include "zylui/lists/UI_MultiColumnTree.h"

#include <functional>

namespace zylui::controls {

// By which a row is known again, also when the owner has filled the tree anew: what it says, and
// what those around it say. A row without a text has its ID, and 0 stands for none.
inline long long GetRowMark(UI_MultiColumnTree& tree, TreeRowP const& row)
{
    UTF16String path;
    for (TreeRowP part = row; part; part = part->GetParentRow()) {
        UTF16String name = tree.GetAccessibleCellData(part, tree.GetDrawSpinnerBeforeColumn());
        if (name.empty())
            name = tree.GetCellSortData(part, 0);
        if (name.empty())
            return row->Acc_GetUniqueID();
        path += name + L'\n';
    }
    return path.empty() ? 0 : static_cast<long long>(std::hash<UTF16String>()(path));
}

} // namespace zylui::controls
