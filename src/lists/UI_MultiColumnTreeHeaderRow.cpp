#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"

#include "MoveElement.h"
#include "zylcore/errors/Contract.h"
#include "zylcore/localization/Localizer.h"
#include "zylui/drawbot/FontP.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/UI_NodeManager.h"
#include "zylui/utility/StringUtils.h"

namespace zylui::controls {

using zylcore::geom::PixelRounding;
using zylcore::utility::HoldIfCounted;

namespace {

UTF16String Fold(UTF16String text)
{
    std::transform(text.begin(), text.end(), text.begin(), utility::ToLowerAscii);
    return text;
}

} // namespace

UI_MultiColumnTreeHeaderRow::UI_MultiColumnTreeHeaderRow(UI_MultiColumnTree* tree)
{
    UI_SetNodeID("UI_MultiColumnTreeHeaderRow");
    UI_SetLayoutBinding(Flags<unsigned char>(kBindRightEdge));
    if (!tree)
        return;
    mTree = tree;
    tree->SetHeaderRow(this); // which holds it from here on
    for (ULong32 i = 0; i < tree->GetNumberOfColumns(); ++i) {
        mColumnOrder.push_back(mNextColumnID);
        mColumns[mNextColumnID++];
    }
    mSortColumn = GetColumnAt(0);
    mIsRowLess = mHeard.Add([this](auto* a, auto* b) { return OnSortIsRowLess(a, b); });
    tree->SetRowSortingFunction(mIsRowLess);
}

UI_MultiColumnTree* UI_MultiColumnTreeHeaderRow::GetParentTree() const
{
    return mTree.Get();
}

// Columns

ULong32 UI_MultiColumnTreeHeaderRow::GetColumnAt(ULong32 index) const
{
    return index < mColumnOrder.size() ? mColumnOrder[index] : kInvalidColumnID;
}

Long32 UI_MultiColumnTreeHeaderRow::GetIndexOfColumn(ULong32 columnID) const
{
    auto const found = std::find(mColumnOrder.begin(), mColumnOrder.end(), columnID);
    return found == mColumnOrder.end() ? -1 : static_cast<Long32>(found - mColumnOrder.begin());
}

ULong32 UI_MultiColumnTreeHeaderRow::InsertColumn(
    UTF16String const& name, ULong32 afterColumnID, ULong32 columnID)
{
    ZYL_REQUIRE(mTree);
    Long32 const before = GetIndexOfColumn(afterColumnID);
    if (GetIndexOfColumn(columnID) >= 0 || (afterColumnID != kInvalidColumnID && before < 0))
        return kInvalidColumnID;
    if (columnID == kInvalidColumnID) {
        while (GetIndexOfColumn(mNextColumnID) >= 0)
            ++mNextColumnID;
        columnID = mNextColumnID++;
    }

    auto const keepAlive = HoldIfCounted(this);
    mColumnOrder.insert(mColumnOrder.begin() + (before + 1), columnID);
    mColumns[columnID].name = name;
    if (mSortColumn == kInvalidColumnID)
        mSortColumn = columnID;

    GetParentTree()->InsertColumn(static_cast<ULong32>(before + 1), GetCountOfColumns());
    UI_InvalidateAll();
    return columnID;
}

ULong32 UI_MultiColumnTreeHeaderRow::AppendColumn(UTF16String const& name, ULong32 columnID)
{
    return InsertColumn(name, GetColumnAt(GetCountOfColumns() - 1), columnID);
}

void UI_MultiColumnTreeHeaderRow::RemoveColumn(ULong32 columnID)
{
    if (GetIndexOfColumn(columnID) < 0)
        return;
    auto const keepAlive = HoldIfCounted(this);
    MoveColumn(columnID, -1, /*silently=*/true);
    mColumnOrder.pop_back();
    mColumns.erase(columnID);
    if (UI_MultiColumnTree* const tree = GetParentTree())
        tree->RemoveColumn(GetCountOfColumns());
    if (mSortColumn == columnID) {
        mSortColumn = GetColumnAt(0);
        SortTree();
    }
    UI_InvalidateAll();
}

void UI_MultiColumnTreeHeaderRow::MoveColumn(ULong32 columnID, Long32 newIndex, bool silently)
{
    Long32 const index = GetIndexOfColumn(columnID);
    if (index < 0 || index == newIndex)
        return;
    auto const keepAlive = HoldIfCounted(this);
    MoveElement(mColumnOrder, static_cast<std::size_t>(index), static_cast<std::size_t>(newIndex));
    if (UI_MultiColumnTree* const tree = GetParentTree())
        tree->MoveColumn(static_cast<ULong32>(index), newIndex, silently);
    UI_InvalidateAll();
}

UTF16String UI_MultiColumnTreeHeaderRow::GetColumnName(ULong32 columnID) const
{
    auto const found = mColumns.find(columnID);
    return found == mColumns.end() ? UTF16String() : found->second.name;
}

void UI_MultiColumnTreeHeaderRow::SetColumnName(ULong32 columnID, UTF16String const& name)
{
    auto const found = mColumns.find(columnID);
    if (found != mColumns.end())
        SetAndInvalidateIfChanged(*this, name, found->second.name);
}

void UI_MultiColumnTreeHeaderRow::SetColumnAlignment(
    ULong32 columnID, drawbot::TextAlignment alignment)
{
    auto const found = mColumns.find(columnID);
    if (found != mColumns.end())
        SetAndInvalidateIfChanged(*this, alignment, found->second.alignment);
}

float UI_MultiColumnTreeHeaderRow::GetColumnWidth(ULong32 columnID) const
{
    UI_MultiColumnTree const* const tree = GetParentTree();
    Long32 const index = GetIndexOfColumn(columnID);
    return tree && index >= 0 ? tree->GetColumnWidth(static_cast<ULong32>(index)) : 0;
}

void UI_MultiColumnTreeHeaderRow::SetColumnWidth(ULong32 columnID, float width)
{
    UI_MultiColumnTree* const tree = GetParentTree();
    Long32 const index = GetIndexOfColumn(columnID);
    if (tree && index >= 0)
        tree->SetColumnWidth(static_cast<ULong32>(index), width);
}

float UI_MultiColumnTreeHeaderRow::GetColumnAllowedMinimumWidth(ULong32 columnID) const
{
    auto const found = mColumns.find(columnID);
    return found == mColumns.end() ? -1 : found->second.minimumWidth;
}

void UI_MultiColumnTreeHeaderRow::SetColumnAllowedMinimumWidth(ULong32 columnID, float width)
{
    auto const found = mColumns.find(columnID);
    if (found != mColumns.end())
        found->second.minimumWidth = width;
}

void UI_MultiColumnTreeHeaderRow::SetHiddenColumnSeparators(std::vector<ULong32> const& columnIDs)
{
    SetAndInvalidateIfChanged(*this, columnIDs, mHiddenSeparators);
}

void UI_MultiColumnTreeHeaderRow::ResizeColumnToFitContents(ULong32 columnID)
{
    constexpr float kRoomBehind = 2;

    UI_MultiColumnTree* const tree = GetParentTree();
    auto const keepTree = HoldIfCounted(tree);
    if (!mBestFitWidthCallback || !*mBestFitWidthCallback || !tree
        || GetIndexOfColumn(columnID) < 0)
        return;
    auto const keepAlive = HoldIfCounted(this);
    float width = CallFunction(mBestFitWidthCallback, columnID);
    if (GetColumnAt(tree->GetDrawSpinnerBeforeColumn()) == columnID) {
        float const indents = tree->GetOpenedRowsSpinnerColumnMinWidth();
        bool const isEmpty = indents == 0 && tree->GetAllowChildren();
        width += isEmpty ? tree->GetDefaultHierarchyIndent() : indents;
    }
    UTF16String const title = GetColumnName(columnID);
    if (!title.empty())
        width = std::max(width, GetIndent_(columnID) + MeasureTitle_(title));
    if (width >= 0)
        SetColumnWidth(columnID, width + kRoomBehind);
}

// Sorting

void UI_MultiColumnTreeHeaderRow::SortTree()
{
    if (UI_MultiColumnTree* const tree = GetParentTree())
        tree->SortTree();
}

void UI_MultiColumnTreeHeaderRow::SetSortColumn(ULong32 columnID)
{
    if (GetIndexOfColumn(columnID) < 0)
        return;
    auto const keepAlive = HoldIfCounted(this);
    mSortColumn = columnID;
    SortTree();
    UI_InvalidateAll();
}

void UI_MultiColumnTreeHeaderRow::SetSortDirection(bool ascending)
{
    auto const keepAlive = HoldIfCounted(this);
    if (SetAndInvalidateIfChanged(*this, ascending, mSortAscending))
        SortTree();
}

void UI_MultiColumnTreeHeaderRow::ShowSortIndicator(bool show)
{
    SetAndInvalidateIfChanged(*this, show, mShowSortIndicator);
}

void UI_MultiColumnTreeHeaderRow::SortByTitle_(ULong32 columnID)
{
    if (columnID == mSortColumn)
        SetSortDirection(!mSortAscending);
    else
        SetSortColumn(columnID);
}

bool UI_MultiColumnTreeHeaderRow::OnSortIsRowLess(
    UI_MultiColumnTreeRow* a, UI_MultiColumnTreeRow* b)
{
    UI_MultiColumnTree* const tree = GetParentTree();
    Long32 const index = GetIndexOfColumn(mSortColumn);
    if (!tree || index < 0)
        return false;
    auto const column = static_cast<ULong32>(index);
    UTF16String const textA = Fold(tree->GetCellSortData(a, column));
    UTF16String const textB = Fold(tree->GetCellSortData(b, column));
    return mSortAscending ? textA < textB : textB < textA;
}

void UI_MultiColumnTreeHeaderRow::SortByTexts_(TreeRows& rows) const
{
    UI_MultiColumnTree* const tree = GetParentTree();
    Long32 const index = GetIndexOfColumn(mSortColumn);
    if (!tree || index < 0)
        return;
    using Entry = std::pair<UTF16String, TreeRowP>;
    std::vector<Entry> sorted;
    sorted.reserve(rows.size());
    for (TreeRowP const& row : rows)
        sorted.emplace_back(Fold(tree->AskForSortText_(row, static_cast<ULong32>(index))), row);
    std::stable_sort(sorted.begin(), sorted.end(), [this](Entry const& a, Entry const& b) {
        return mSortAscending ? a.first < b.first : b.first < a.first;
    });
    std::transform(sorted.begin(), sorted.end(), rows.begin(),
        [](Entry& entry) { return std::move(entry.second); });
}

// What users may do

void UI_MultiColumnTreeHeaderRow::SetAllowColumnMovingByUser(bool allow, bool allowFirst)
{
    mAllowColumnMoving = allow;
    mAllowFirstColumnMove = allowFirst;
}

void UI_MultiColumnTreeHeaderRow::SetAllowColumnResizingByUser(bool allow, bool allowFirst)
{
    mAllowColumnResizing = allow;
    mAllowFirstColumnResize = allowFirst;
}

bool UI_MultiColumnTreeHeaderRow::IsMovable_(ULong32 columnID) const
{
    return mAllowUserColumnMove && mAllowColumnMoving
        && (mAllowFirstColumnMove || GetIndexOfColumn(columnID) > 0);
}

bool UI_MultiColumnTreeHeaderRow::IsResizable_(ULong32 columnID) const
{
    return mAllowColumnResizing && (mAllowFirstColumnResize || GetIndexOfColumn(columnID) > 0);
}

// Accessibility. The columns are known by the order of their IDs, which stays when they move.

class UI_MultiColumnTreeHeaderRow::ColumnHeaderAccHelper : public accessibility::AccessibleObject {
public:
    ColumnHeaderAccHelper(UI_MultiColumnTreeHeaderRow* header, ULong32 index)
        : mHeader(header)
        , mIndex(index)
    {
    }

    bool Acc_GetParent(AccessibleObject** parent) override
    {
        *parent = mHeader;
        return true;
    }
    bool Acc_GetChildCount(ULong32& count) const override
    {
        count = 0;
        return true;
    }
    bool Acc_GetGlobalLocation(RectT<Long32>& rect) const override
    {
        rect = RectToWholePixels(mHeader->UI_LocalToGlobalF(mHeader->GetColumnRect(GetColumn())),
            PixelRounding::kNearest);
        return true;
    }
    bool Acc_GetName(UTF16String& name) const override
    {
        if (ULong32 const column = GetColumn())
            name = mHeader->GetColumnName(column);
        return true;
    }
    bool Acc_GetRole(accessibility::Role& role) const override
    {
        role = accessibility::kRoleColumnHeader;
        return true;
    }
    bool Acc_GetState(Flags<ULong32>&) const override { return true; }
    bool Acc_GetDefaultActionDescription(UTF16String& description) const override
    {
        description = zylcore::config::Localizer::Get().Localize(
            "$$$/zylui/accessibility/defaultActionForTreeHeader/Click=Click");
        return true;
    }
    bool Acc_DoDefaultAction() override
    {
        mHeader->SortByTitle_(GetColumn());
        return true;
    }

private:
    ULong32 GetColumn() const
    {
        auto const& columns = mHeader->mColumns;
        return mIndex < columns.size() ? std::next(columns.begin(), mIndex)->first
                                       : kInvalidColumnID;
    }

    UI_MultiColumnTreeHeaderRow* mHeader;
    ULong32 mIndex;
};

bool UI_MultiColumnTreeHeaderRow::Acc_GetRole(accessibility::Role& role) const
{
    role = accessibility::kRoleList;
    return true;
}

bool UI_MultiColumnTreeHeaderRow::Acc_GetChildCount(ULong32& count) const
{
    count = GetCountOfColumns();
    return true;
}

bool UI_MultiColumnTreeHeaderRow::Acc_GetChildFromIndex(
    ULong32 index, accessibility::AccessibleObject** child)
{
    *child = nullptr;
    if (index >= GetCountOfColumns())
        return false;
    auto& helper = mColumnAccHelpers[index];
    if (!helper)
        helper = boost::make_shared<ColumnHeaderAccHelper>(this, index);
    *child = helper.get();
    return true;
}

} // namespace zylui::controls
