#include "KnownRow.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/lists/IterateOpenedRows.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"
#include "zylui/ui/DataTypes.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/OS_ReceiveData.h"
#include "zylui/ui/OS_SendData.h"

#include <cmath>
#include <cstring>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

RowDrop::Goal GetDropGoal(UI_MultiColumnTree::DropSupportData const& data, OpenedRows const& opened)
{
    return RowDrop{data.overRow, {data.betweenRowIndex, data.level}}.GetGoal(opened);
}

// What a drag carries
std::vector<unsigned char> GetAddresses(TreeRowList const& rows)
{
    std::vector<unsigned char> bytes;
    for (TreeRowP const& row : rows) {
        auto const address = reinterpret_cast<unsigned long long>(row.get());
        auto const* const first = reinterpret_cast<unsigned char const*>(&address);
        bytes.insert(bytes.end(), first, first + sizeof address);
    }
    return bytes;
}

} // namespace

void UI_MultiColumnTree::OnSelectedRowsBeingDragged(ui::MouseEvent const& event)
{
    using namespace datatransfer;

    auto const keepAlive = HoldIfCounted(this);
    RecallSelection_(); // the owner may have filled the tree anew since the press
    if (NotifySelectedRowsBeingDragged(event) || !mAllowRowDragging || !IsAnyRowSelected())
        return;
    KeepSelection_();
    mPlaces->dragged = mSelection.GetRows(); // alive until the drop
    zylcore::utility::ScAtEnd const dropped([this] { mPlaces->dragged.clear(); });
    std::vector<unsigned char> const bytes = GetAddresses(mPlaces->dragged);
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
        if (auto* const row = UI_MultiColumnTreeRow::FindLiveRow_(address))
            rows.push_back(row);
    }
}

bool UI_MultiColumnTree::IsDropValid(
    DropSupportData const& data, std::vector<UI_MultiColumnTreeRow*> const& rows)
{
    if (data.overRow)
        return AcceptsRows_(*data.overRow) && !RowDrop::IsDragged(data.overRow, rows);
    if (data.betweenRowIndex < 0)
        return data.betweenRowIndex == kBeforeFirstRow;
    auto const [parent, after] = GetDropGoal(data, mOpenedRows);
    return !RowDrop::IsDragged(after ? after : parent, rows);
}

// Only where people can see them again
bool UI_MultiColumnTree::AcceptsRows_(UI_MultiColumnTreeRow const& row) const
{
    return mAllowChildren && row.GetCanHaveChildren() && !row.HasCustomChild();
}

// Empty when something else is dragged
std::vector<unsigned char> UI_MultiColumnTree::GetDragBytes_(datatransfer::OS_ReceiveData& data)
{
    std::vector<unsigned char> bytes;
    if (!data.GetAsBytes(mRowsDraggedDataType, bytes))
        return {};
    TreeRowList& dragged = mPlaces->dragged;
    if (dragged.empty()) // from elsewhere
        return bytes;
    bool const haveGone = std::none_of(
        dragged.begin(), dragged.end(), [this](auto const& row) { return IsInTree_(row); });
    if (haveGone && RecallSelection_()) // since the owner has filled the tree anew
        dragged = mSelection.GetRows();
    return GetAddresses(dragged);
}

// The tree's own rows, if they may go there
std::vector<UI_MultiColumnTreeRow*> UI_MultiColumnTree::GetRowsToDrop_(DropSupportData const& data)
{
    std::vector<unsigned char> const bytes = GetDragBytes_(*data.receiveData);
    std::vector<UI_MultiColumnTreeRow*> rows;
    if (!bytes.empty())
        GetRowsBeingDragged(bytes, rows);
    auto const isElsewhere = [this](auto* row) { return !IsInTree_(row); };
    rows.erase(std::remove_if(rows.begin(), rows.end(), isElsewhere), rows.end());
    bool const isThere = !data.overRow || IsInTree_(data.overRow); // or it went during the drag
    if (rows.empty() || !isThere || !IsDropValid(data, rows))
        return {};
    // Subclasses have rules of their own, but in itself a row would be lost.
    auto const [parent, after] = GetDropGoal(data, mOpenedRows);
    if (RowDrop::IsDragged(after ? after : parent, rows))
        return {};
    return rows;
}

// Receiving

bool UI_MultiColumnTree::AcceptDrag_(DropAction action, DropSupportData data)
{
    auto const keepAlive = HoldIfCounted(this);
    if (!NotifyDropSupport(action, &data)) {
        if (data.overRow && !AcceptsRows_(*data.overRow))
            FindPlaceToDrop_(data);
        if (!GetRowsToDrop_(data).empty()) {
            *data.dropEffect = datatransfer::kDropEffectMove;
            data.accepted = true;
            ShowDragFeedback(true);
        }
    }
    mDrop.isAccepted = data.accepted;
    return data.accepted;
}

UI_MultiColumnTree::DropSupportData UI_MultiColumnTree::GetDropSupportData_(
    PointT<float> const& point, datatransfer::OS_ReceiveData& data, Long32& effect) const
{
    auto const [behind, level] = mDrop.passed ? RowGap() : mDrop.GetGap(mOpenedRows);
    return {point, &data, &effect, mDrop.passed ? mDrop.passed : mDrop.row, behind, false, level};
}

void UI_MultiColumnTree::FindPlaceToDrop_(DropSupportData& data)
{
    if (mDrop.row && !AcceptsRows_(*mDrop.row))
        PassOverRow_(data.point);
    auto const [behind, level] = mDrop.GetGap(mOpenedRows);
    data.overRow = mDrop.row;
    data.betweenRowIndex = behind;
    data.level = level;
}

bool UI_MultiColumnTree::UI_WantsDragDropEvents() const
{
    return mHooks->dropped && *mHooks->dropped;
}

bool UI_MultiColumnTree::UI_HandleDragEnter(
    PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect)
{
    ForgetDropPlace_();
    mDrop.isInside = mSupportDragOverRow;
    if (mSupportDragOverRow && mInnerView)
        FindDropPlace_(point); // a quick hand lets go here
    return AcceptDrag_(DragEnter, GetDropSupportData_(point, data, effect));
}

bool UI_MultiColumnTree::UI_HandleDragOver(
    PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect)
{
    auto const getMark = [this] {
        return std::tuple(mDrop.isAccepted, mDrop.row, mDrop.gap.behind, mDrop.gap.level);
    };
    auto const before = getMark();
    if (mSupportDragOverRow && mInnerView)
        FollowDrag_(point);
    bool const accepted = AcceptDrag_(DragOver, GetDropSupportData_(point, data, effect));
    if (before != getMark() && mInnerView)
        mInnerView->UI_InvalidateAll();
    return accepted;
}

void UI_MultiColumnTree::UI_HandleDragLeave(datatransfer::OS_ReceiveData&)
{
    ForgetDropPlace_();
    if (!NotifyDropSupport(DragLeave, nullptr))
        ShowDragFeedback(false);
}

bool UI_MultiColumnTree::UI_HandleDrop(
    PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect)
{
    RecallDropPlace_();
    DropSupportData support = GetDropSupportData_(point, data, effect);
    DropSupportData own = support;
    FindPlaceToDrop_(own);
    ForgetDropPlace_();
    ShowDragFeedback(false);
    if (NotifyDropSupport(Drop, &support)) {
        ShowDragFeedback(false); // owners may mark the place for a drop as for the way there
        return support.accepted;
    }
    if (support.overRow && !AcceptsRows_(*support.overRow))
        support = own;
    TreeRows const rows = RowDrop::GetBranches(GetRowsToDrop_(support), mOpenedRows);
    if (rows.empty())
        return false;
    MoveRows_(rows, support);
    effect = datatransfer::kDropEffectMove;
    return true;
}

void UI_MultiColumnTree::ForgetDropPlace_()
{
    mDrop = {};
    if (mInnerView)
        mInnerView->UI_InvalidateAll();
}

// What is dropped goes beside a row that takes none, on the side of the mouse.
void UI_MultiColumnTree::PassOverRow_(PointT<float> const& point)
{
    TreeRowP const row = mDrop.passed = std::exchange(mDrop.row, nullptr);
    std::size_t const place = mOpenedRows.Find(row.get());
    if (place == OpenedRows::kNone)
        return;
    float const y = mInnerView->UI_GlobalToLocalF(UI_LocalToGlobalF(point)).y;
    bool const isAbove = y < row->GetCellRect(0).GetCenter().y;
    mDrop.SetGap(mOpenedRows.GetGapBeside(place, isAbove), mOpenedRows);
    KeepDropPlace_();
}

// That of the mark between two rows, which shows in which row it lies
float UI_MultiColumnTree::GetDropIndent_() const
{
    TreeRowP const parent = mDrop.GetGoal(mOpenedRows).parent;
    return parent ? static_cast<float>(parent->GetLevel() + 1) * mDefaultHierarchyIndent : 0;
}

// Answers where in the content the mouse is.
PointT<float> UI_MultiColumnTree::FindDropPlace_(PointT<float> const& point)
{
    PointT<float> place = mInnerView->UI_GlobalToLocalF(UI_LocalToGlobalF(point));
    place = {std::round(place.x), std::round(place.y)};
    IterateOpenedRows const hit(mInnerView, place);
    mDrop.passed = nullptr;
    mDrop.row = hit.GetMouseHitRow();
    mDrop.SetGap(hit.GetMouseHitGap(), mOpenedRows);
    KeepDropPlace_();
    return place;
}

// Finds the place under the mouse, and scrolls: to the whole of the row there, and further near the
// upper and the lower edge, but then not at the next step of the drag.
void UI_MultiColumnTree::FollowDrag_(PointT<float> const& point)
{
    PointT<float> const place = FindDropPlace_(point);
    if (std::exchange(mDrop.hasScrolled, false))
        return;
    float const margin = mDragBetweenRowsEdgeTolerance + 2;
    RectT<float> viewed = mScrollView->GetViewedContentRectF();
    if (mDrop.row) {
        RectT<float> const row = mDrop.row->GetCellRect(0);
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
    mDrop.hasScrolled = way != 0;
    mScrollView->ScrollIntoView(viewed.Offset(0, way), /*updateNow=*/true);
}

// What was selected still is where it can be seen. Owners hear of the selection in any case: that
// is how they know of the move.
void UI_MultiColumnTree::MoveRows_(TreeRows const& rows, DropSupportData const& data)
{
    auto [parent, after] = GetDropGoal(data, mOpenedRows);
    std::size_t const selected = mSelection.GetRows().size();
    for (auto const& row : rows)
        DetachRow_(*row);
    for (auto const& row : rows) {
        InsertRow(row, parent, after, /*noLayout=*/true, /*noSort=*/true);
        after = row;
    }
    mPlaces->edges = {};
    ForgetSelection_(); // to be known by the groups in which they lie now
    mSelection.RemoveIf([this](auto const& row) { return GetOpenedRowIndex(row) < 0; });
    if (mSelection.GetRows().size() != selected)
        ClearCellSelection();
    LayoutAfterInsertRow(nullptr, /*noSort=*/!data.overRow);
    mScrolledPlace.Forget(); // what people saw first may have moved
    KnowPaintedRows_(); // or they would not stay there when the owner fills the tree in answer
    FinishSelecting_(/*silent=*/false);
    SelectRowIfNeeded_(rows.front());
}

} // namespace zylui::controls
