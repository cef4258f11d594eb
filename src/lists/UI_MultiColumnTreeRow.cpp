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
    while (!mCellViews.empty())
        PopCellView(static_cast<ULong32>(mCellViews.size() - 1));
}

UI_MultiColumnTreeRow* UI_MultiColumnTreeRow::FindLiveRow_(unsigned long long address)
{
    auto* const row = reinterpret_cast<UI_MultiColumnTreeRow*>(address);
    return GetLiveRows().count(row) > 0 ? row : nullptr;
}

UI_MultiColumnTree* UI_MultiColumnTreeRow::GetTree_() const
{
    return mTree.Get();
}

// The rows in this one

bool UI_MultiColumnTreeRow::IsADescendent(TreeRowP const& row) const
{
    UI_MultiColumnTreeRow const* above = row ? row->GetParent_() : nullptr;
    while (above && above != this)
        above = above->GetParent_();
    return above;
}

ULong32 UI_MultiColumnTreeRow::GetLevel() const
{
    ULong32 level = 0;
    for (UI_MultiColumnTreeRow const* row = GetParent_(); row; row = row->GetParent_())
        ++level;
    return level;
}

Long32 UI_MultiColumnTreeRow::InsertChildRow(TreeRowP const& child, TreeRowP const& after)
{
    return mChildRows.Insert(child, after) ? GetChildRowIndex(child) : -1;
}

Long32 UI_MultiColumnTreeRow::AppendChildRow(TreeRowP const& child)
{
    return InsertChildRow(child, mChildRows.empty() ? nullptr : mChildRows.back());
}

bool UI_MultiColumnTreeRow::RemoveChildRow(TreeRowP const& child)
{
    return child && child->GetParent_() == this && SiblingRows::Erase(*child);
}

// Derived rows may do more, so each is asked while all still lie where they did. One call goes
// through all, however deep they lie.
void UI_MultiColumnTreeRow::RemoveAllChildRows()
{
    if (mIsLeaving)
        return;
    TreeRows const rows = mChildRows.GetBranches();
    for (auto const& row : rows)
        row->mIsLeaving = true;
    for (auto const& row : rows) {
        if (row->mNode.siblings) // or someone has taken it out
            row->RemoveAllChildRows();
    }
    mChildRows.clear();
    for (auto const& row : rows) {
        row->mIsLeaving = false;
        if (!row->mNode.siblings) // or it was put elsewhere
            row->mChildRows.clear();
    }
}

// Cells

RectT<float> UI_MultiColumnTreeRow::GetCellRect(ULong32 column) const
{
    UI_MultiColumnTree const* const tree = GetTree_();
    return tree ? tree->GetCellRect(*this, column) : RectT<float>();
}

// A new row gets its views with the next paint, or as soon as a host asks for them.
bool UI_MultiColumnTreeRow::HasCellViews() const
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    if (UI_MultiColumnTree* const tree = mCellViews.empty() ? GetTree_() : nullptr)
        tree->ShowNewRows_();
    return !mCellViews.empty();
}

boost::intrusive_ptr<ui::UI_SubView> UI_MultiColumnTreeRow::GetCustomChild() const
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    return HasCellViews() ? mCustomChild : nullptr;
}

boost::intrusive_ptr<ui::UI_SubView> UI_MultiColumnTreeRow::GetCellView(ULong32 column) const
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    return HasCellViews() ? FindCellView_(column) : nullptr;
}

boost::intrusive_ptr<ui::UI_SubView> UI_MultiColumnTreeRow::FindCellView_(ULong32 column) const
{
    return column < mCellViews.size() ? mCellViews[column] : nullptr;
}

bool UI_MultiColumnTreeRow::HasPart_(ui::UI_Node const& part) const
{
    auto const* const cell = ui::FindParentNodeOfType<CellView const>(&part, /*allowNull=*/true);
    return (cell && cell->GetTreeRow() == this)
        || (mCustomChild && part.UI_IsChildOf(*mCustomChild));
}

bool UI_MultiColumnTreeRow::IsAround_(ui::UI_Node const& part) const
{
    return &part == mSpinner || &part == mCustomChild || HasPart_(part)
        || std::find(mCellViews.begin(), mCellViews.end(), &part) != mCellViews.end();
}

ULong32 UI_MultiColumnTreeRow::GetCellViewIndex(CellView const& view) const
{
    auto const found = std::find(mCellViews.begin(), mCellViews.end(), &view);
    return found == mCellViews.end() ? kNoColumn : static_cast<ULong32>(found - mCellViews.begin());
}

void UI_MultiColumnTreeRow::SetCellRect(ULong32 column, RectT<float> const& rect)
{
    if (auto const view = FindCellView_(column))
        view->UI_SetLocalRectF(rect);
}

void UI_MultiColumnTreeRow::SetCellView(ULong32 column, boost::intrusive_ptr<ui::UI_SubView> view)
{
    if (column >= mCellViews.size())
        mCellViews.resize(column + 1);
    mCellViews[column] = view;
}

boost::intrusive_ptr<ui::UI_SubView> UI_MultiColumnTreeRow::PopCellView(ULong32 column)
{
    auto const view = FindCellView_(column);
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
