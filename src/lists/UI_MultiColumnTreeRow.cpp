#include "zylui/lists/UI_MultiColumnTreeRow.h"

#include "MoveElement.h"
#include "zylui/controls/UI_DisclosureTriangleButton.h"
#include "zylui/lists/CellView.h"
#include "zylui/lists/UI_MultiColumnTree.h"

#include <unordered_set>

namespace zylui::controls {

namespace {

// Of the whole program. Rows may outlive everything else.
auto& GetLiveRows()
{
    static auto* const rows = new std::unordered_set<UI_MultiColumnTreeRow*>;
    return *rows;
}

} // namespace

UI_MultiColumnTreeRow::UI_MultiColumnTreeRow(bool isOpen, UI_MultiColumnTree* tree)
    : mTree(tree)
    , mIsOpen(isOpen)
{
    GetLiveRows().insert(this);
}

UI_MultiColumnTreeRow::~UI_MultiColumnTreeRow()
{
    GetLiveRows().erase(this);
    UI_MultiColumnTreeRow::RemoveAllChildRows();
    while (HasCellViews())
        PopCellView(static_cast<ULong32>(mCellViews.size() - 1));
}

UI_MultiColumnTreeRow* UI_MultiColumnTreeRow::FindLiveRow(unsigned long long address)
{
    auto* const row = reinterpret_cast<UI_MultiColumnTreeRow*>(address);
    return GetLiveRows().count(row) > 0 ? row : nullptr;
}

UI_MultiColumnTree* UI_MultiColumnTreeRow::GetTree() const
{
    return mTree.Get();
}

// The rows in this one

TreeRowP UI_MultiColumnTreeRow::GetChildRow(ULong32 index) const
{
    return index < mChildRows.size() ? mChildRows[index] : nullptr;
}

Long32 UI_MultiColumnTreeRow::Find(TreeRows const& rows, TreeRowP const& row)
{
    bool const isLast = !rows.empty() && rows.back() == row;
    auto const found = isLast ? rows.end() - 1 : std::find(rows.begin(), rows.end(), row);
    return found == rows.end() ? -1 : static_cast<Long32>(found - rows.begin());
}

bool UI_MultiColumnTreeRow::IsADescendent(TreeRowP const& row) const
{
    UI_MultiColumnTreeRow const* above = row ? row->mParentRow : nullptr;
    while (above && above != this)
        above = above->mParentRow;
    return above;
}

ULong32 UI_MultiColumnTreeRow::GetLevel() const
{
    ULong32 level = 0;
    for (UI_MultiColumnTreeRow const* row = mParentRow; row; row = row->mParentRow)
        ++level;
    return level;
}

void UI_MultiColumnTreeRow::AddChild(TreeRows::const_iterator place, TreeRowP const& child)
{
    child->mParentRow = this;
    child->mIsPlaced = true;
    mChildRows.insert(place, child);
}

Long32 UI_MultiColumnTreeRow::InsertChildRow(TreeRowP const& child, TreeRowP const& after)
{
    Long32 const before = after ? GetChildRowIndex(after) : -1;
    if (!child || (after && before < 0))
        return -1;
    AddChild(mChildRows.begin() + (before + 1), child);
    return before + 1;
}

Long32 UI_MultiColumnTreeRow::AppendChildRow(TreeRowP const& child)
{
    if (!child)
        return -1;
    AddChild(mChildRows.end(), child);
    return static_cast<Long32>(mChildRows.size() - 1);
}

bool UI_MultiColumnTreeRow::RemoveChildRow(TreeRowP const& child)
{
    Long32 const index = GetChildRowIndex(child);
    if (!child || index < 0)
        return false;
    child->mParentRow = nullptr;
    child->mIsPlaced = false;
    mChildRows.erase(mChildRows.begin() + index);
    return true;
}

void UI_MultiColumnTreeRow::RemoveAllChildRows()
{
    TreeRows const children = std::exchange(mChildRows, {});
    for (auto const& child : children) {
        child->RemoveAllChildRows();
        child->mParentRow = nullptr;
        child->mIsPlaced = false;
    }
}

// Cells

RectT<float> UI_MultiColumnTreeRow::GetCellRect(ULong32 column) const
{
    UI_MultiColumnTree const* const tree = GetTree();
    return tree ? tree->GetCellRect(*this, column) : RectT<float>();
}

boost::intrusive_ptr<ui::UI_SubView> UI_MultiColumnTreeRow::GetCellView(ULong32 column) const
{
    return column < mCellViews.size() ? mCellViews[column] : nullptr;
}

ULong32 UI_MultiColumnTreeRow::GetCellViewIndex(CellView const& view) const
{
    auto const found = std::find(mCellViews.begin(), mCellViews.end(), &view);
    return found == mCellViews.end() ? kNoColumn : static_cast<ULong32>(found - mCellViews.begin());
}

void UI_MultiColumnTreeRow::SetCellView(ULong32 column, boost::intrusive_ptr<ui::UI_SubView> view)
{
    if (column >= mCellViews.size())
        mCellViews.resize(column + 1);
    mCellViews[column] = view;
}

boost::intrusive_ptr<ui::UI_SubView> UI_MultiColumnTreeRow::PopCellView(ULong32 column)
{
    auto const view = GetCellView(column);
    if (column < mCellViews.size())
        mCellViews[column] = nullptr;
    while (!mCellViews.empty() && !mCellViews.back())
        mCellViews.pop_back();
    if (auto* const cell = dynamic_cast<CellView*>(view.get()))
        cell->SetTreeRow(nullptr);
    return view;
}

void UI_MultiColumnTreeRow::MoveCell(ULong32 from, ULong32 to)
{
    MoveElement(mCellViews, from, to);
}

} // namespace zylui::controls
