#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"

namespace zylui::controls {

using namespace accessibility;

bool UI_MultiColumnTree::Acc_GetName(UTF16String& name) const
{
    name.clear();
    return true;
}

bool UI_MultiColumnTree::Acc_GetRole(Role& role) const
{
    role = kRoleOutline;
    return true;
}

bool UI_MultiColumnTree::Acc_GetState(Flags<ULong32>& state) const
{
    state.Set(kAccStateMultiSelectable, GetSupportMultipleSelections());
    return UI_Node::Acc_GetState(state);
}

bool UI_MultiColumnTree::Acc_GetChildCount(ULong32& count) const
{
    count = 0;
    if (mScrollView)
        mScrollView->Acc_GetChildCount(count);
    count += static_cast<ULong32>(mOpenedRows.size()) + (mHeaderRow ? 1 : 0);
    return true;
}

bool UI_MultiColumnTree::Acc_GetChildFromIndex(ULong32 index, AccessibleObject** child)
{
    auto const rows = static_cast<ULong32>(mOpenedRows.size());
    ULong32 bars = 0;
    *child = GetOpenedRow(index).get();
    if (index >= rows && mScrollView) {
        mScrollView->Acc_GetChildCount(bars);
        mScrollView->Acc_GetChildFromIndex(index - rows, child);
    }
    if (mHeaderRow && index == rows + bars)
        *child = mHeaderRow.get();
    return *child != nullptr;
}

bool UI_MultiColumnTree::Acc_GetIndexOfChild(AccessibleObject* child, ULong32& index)
{
    Long32 const place = GetOpenedRowIndex(dynamic_cast<UI_MultiColumnTreeRow*>(child));
    if (place >= 0)
        index = static_cast<ULong32>(place);
    return place >= 0;
}

// Of the many rows only those in view are searched, and the one that the focus is on.
bool UI_MultiColumnTree::Acc_GetChildByID(long long id, AccessibleObject** child)
{
    *child = nullptr;
    for (auto const& row : mVisibleRows) {
        if (row->Acc_GetUniqueID() == id)
            *child = row.get();
        else if (!row->mCellViews.empty())
            row->Acc_GetChildByID(id, child);
        if (*child)
            return true;
    }
    TreeRowList const& selected = mSelection.GetRows();
    if (!selected.empty() && selected.front()->Acc_GetUniqueID() == id)
        *child = selected.front().get();
    return *child != nullptr;
}

bool UI_MultiColumnTree::Acc_GetSelectedChildren(std::vector<AccessibleObject*>& selected)
{
    for (auto const& row : mSelection.GetRows())
        selected.push_back(row.get());
    return !selected.empty();
}

} // namespace zylui::controls
