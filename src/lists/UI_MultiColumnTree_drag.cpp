#include "zylui/lists/IterateOpenedRows.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"
#include "zylui/ui/DataTypes.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/OS_ReceiveData.h"
#include "zylui/ui/OS_SendData.h"

#include <cmath>
#include <cstring>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

// A drag carries the addresses of its rows.

void UI_MultiColumnTree::OnSelectedRowsBeingDragged(ui::MouseEvent const& event)
{
    using namespace datatransfer;

    auto const keepAlive = HoldIfCounted(this);
    if (NotifySelectedRowsBeingDragged(event) || !mAllowRowDragging || !IsAnyRowSelected())
        return;
    TreeRowList const rows = mSelectedRows; // alive until the drop
    std::vector<unsigned char> bytes;
    for (auto const& row : rows) {
        auto const address = reinterpret_cast<unsigned long long>(row.get());
        auto const* const first = reinterpret_cast<unsigned char const*>(&address);
        bytes.insert(bytes.end(), first, first + sizeof address);
    }
    OS_SendData data(event.GetOSEvent());
    data.PutAsBytes(mRowsDraggedDataType, bytes.data(), static_cast<ULong32>(bytes.size()));
    if (mDragImage.GetImpl())
        data.SetDragImage(mDragImage, {0, 0});
    Long32 effect = kDropEffectNone;
    data.DoDragAndDrop(kDropEffectCopy | kDropEffectMove | kDropEffectLink, &effect);
}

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
        return TakesRows(*data.overRow) && !isDragged(data.overRow);
    if (data.betweenRowIndex < 0)
        return data.betweenRowIndex == kBeforeFirstRow;
    auto const [parent, after] = GetDropGoal(data);
    return !isDragged(after ? after : parent);
}

// Only where people can see them again
bool UI_MultiColumnTree::TakesRows(UI_MultiColumnTreeRow const& row) const
{
    return mAllowChildren && row.GetCanHaveChildren() && !row.HasCustomChild();
}

UI_MultiColumnTree::DropGoal UI_MultiColumnTree::GetDropGoal(DropSupportData const& data) const
{
    if (data.overRow)
        return {data.overRow, nullptr};
    TreeRowP row = data.betweenRowIndex < 0
        ? nullptr
        : GetOpenedRow(static_cast<ULong32>(data.betweenRowIndex));
    if (!row)
        return {};
    if (row->ShowsChildRows() && !row->GetChildRows().empty() && row->GetLevel() < data.level)
        return {row, nullptr};
    while (row->GetLevel() > data.level)
        row = row->GetParentRow();
    return {row->GetParentRow(), row};
}

// The tree's own rows, if they may go there. What is in one of them goes with it.
TreeRows UI_MultiColumnTree::GetRowsToDrop(DropSupportData const& data)
{
    std::vector<unsigned char> bytes;
    std::vector<UI_MultiColumnTreeRow*> rows;
    if (data.receiveData->GetAsBytes(mRowsDraggedDataType, bytes))
        GetRowsBeingDragged(bytes, rows);
    auto const isElsewhere = [this](auto* row) { return !IsInTree(row); };
    rows.erase(std::remove_if(rows.begin(), rows.end(), isElsewhere), rows.end());
    if (!IsDropValid(data, rows))
        return {};
    RowSet const all(rows.begin(), rows.end());
    TreeRows branches;
    std::copy_if(rows.begin(), rows.end(), std::back_inserter(branches),
        [&all](auto const* row) { return !IsInBranch(row->mParentRow, all); });
    return branches;
}

// Receiving

bool UI_MultiColumnTree::UI_WantsDragDropEvents() const
{
    return mDropSupportCallback && *mDropSupportCallback;
}

bool UI_MultiColumnTree::AcceptDrag(DropAction action, DropSupportData data)
{
    auto const keepAlive = HoldIfCounted(this);
    if (!NotifyDropSupport(action, &data)) {
        if (data.overRow && !TakesRows(*data.overRow)) {
            PassOverRow(data.point);
            data = GetDropSupportData(data.point, *data.receiveData, *data.dropEffect);
        }
        if (!GetRowsToDrop(data).empty()) {
            *data.dropEffect = datatransfer::kDropEffectMove;
            data.accepted = true;
            ShowDragFeedback(true);
        }
    }
    mDragDropValid = data.accepted;
    return data.accepted;
}

UI_MultiColumnTree::DropSupportData UI_MultiColumnTree::GetDropSupportData(
    PointT<float> const& point, datatransfer::OS_ReceiveData& data, Long32& effect) const
{
    return {point, &data, &effect, mDragOverRow, mDropGap.behind, false, mDropGap.level};
}

bool UI_MultiColumnTree::UI_HandleDragEnter(
    PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect)
{
    ForgetDropPlace();
    mDragInside = mSupportDragOverRow;
    if (mSupportDragOverRow && mInnerView)
        FindDropPlace(point); // a quick hand lets go here
    return AcceptDrag(DragEnter, GetDropSupportData(point, data, effect));
}

bool UI_MultiColumnTree::UI_HandleDragOver(
    PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect)
{
    auto const getMark = [this] {
        return std::tuple(mDragDropValid, mDragOverRow, mDropGap.behind, mDropGap.level);
    };
    auto const before = getMark();
    if (mSupportDragOverRow && mInnerView)
        FollowDrag(point);
    bool const accepted = AcceptDrag(DragOver, GetDropSupportData(point, data, effect));
    if (before != getMark() && mInnerView)
        mInnerView->UI_InvalidateAll();
    return accepted;
}

void UI_MultiColumnTree::UI_HandleDragLeave(datatransfer::OS_ReceiveData&)
{
    ForgetDropPlace();
    NotifyDropSupport(DragLeave, nullptr);
    ShowDragFeedback(false);
}

bool UI_MultiColumnTree::UI_HandleDrop(
    PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect)
{
    DropSupportData support = GetDropSupportData(point, data, effect);
    ForgetDropPlace();
    ShowDragFeedback(false);
    if (NotifyDropSupport(Drop, &support))
        return support.accepted;
    TreeRows const rows = GetRowsToDrop(support);
    if (rows.empty())
        return false;
    MoveRows(rows, support);
    effect = datatransfer::kDropEffectMove;
    return true;
}

void UI_MultiColumnTree::ForgetDropPlace()
{
    mDragInside = false;
    mDragAutoScrolled = false;
    mDragOverRow = nullptr;
    mDropGap = {};
    if (mInnerView)
        mInnerView->UI_InvalidateAll();
}

// What is dropped goes beside a row that takes none, on the side of the mouse.
void UI_MultiColumnTree::PassOverRow(PointT<float> const& point)
{
    TreeRowP const row = std::exchange(mDragOverRow, nullptr);
    std::size_t const place = mOpenedRows.Find(row.get());
    if (place == OpenedRows::kNone)
        return;
    float const y = mInnerView->UI_GlobalToLocalF(UI_LocalToGlobalF(point)).y;
    mDropGap = mOpenedRows.GetGapBeside(place, y < row->GetCellRect(0).GetCenter().y);
}

// That of the mark between two rows, which shows in which row it lies
float UI_MultiColumnTree::GetDropIndent() const
{
    DropSupportData const gap{
        {}, nullptr, nullptr, nullptr, mDropGap.behind, false, mDropGap.level};
    TreeRowP const parent = GetDropGoal(gap).parent;
    return parent ? static_cast<float>(parent->GetLevel() + 1) * mDefaultHierarchyIndent : 0;
}

// Answers where in the content the mouse is.
PointT<float> UI_MultiColumnTree::FindDropPlace(PointT<float> const& point)
{
    PointT<float> place = mInnerView->UI_GlobalToLocalF(UI_LocalToGlobalF(point));
    place = {std::round(place.x), std::round(place.y)};
    IterateOpenedRows const hit(mInnerView, place);
    mDragOverRow = hit.GetMouseHitRow();
    mDropGap = hit.GetMouseHitGap();
    return place;
}

// Finds the place under the mouse, and scrolls: to the whole of the row there, and further near the
// upper and the lower edge, but then not at the next step of the drag.
void UI_MultiColumnTree::FollowDrag(PointT<float> const& point)
{
    PointT<float> const place = FindDropPlace(point);
    if (std::exchange(mDragAutoScrolled, false))
        return;
    float const margin = mDragBetweenRowsEdgeTolerance + 2;
    RectT<float> viewed = mScrollView->GetViewedContentRectF();
    if (mDragOverRow) {
        RectT<float> const row = mDragOverRow->GetCellRect(0);
        if (row.Top() < viewed.Top())
            viewed.Offset(0, row.Top() - viewed.Top());
        else if (row.Bottom() > viewed.Bottom())
            viewed.Offset(0, row.Bottom() - viewed.Bottom());
    }
    float way = 0;
    if (place.y <= viewed.Top() + margin)
        way = -mRowHeight;
    else if (place.y >= viewed.Bottom() - margin)
        way = mRowHeight;
    mDragAutoScrolled = way != 0;
    mScrollView->ScrollIntoView(viewed.Offset(0, way), /*updateNow=*/true);
}

// Each row goes to the same place, so the last one comes to lie first. What was selected still is
// where it can be seen. Owners hear of the selection in any case: that is how they know of the
// move.
void UI_MultiColumnTree::MoveRows(TreeRows const& rows, DropSupportData const& data)
{
    auto const [parent, after] = GetDropGoal(data);
    TreeRowList const selected = mSelectedRows;
    TakeRowsOut(rows);
    for (auto const& row : rows)
        InsertRow(row, parent, after, /*noLayout=*/true, /*noSort=*/true);
    DeselectRowsIf([this](auto const& row) { return GetOpenedRowIndex(row) < 0; });
    LayoutAfterInsertRow(nullptr, /*noSort=*/!data.overRow);
    NotifyOfSelectionChanged(selected);
    SelectRowIfNeeded(rows.front());
}

} // namespace zylui::controls
