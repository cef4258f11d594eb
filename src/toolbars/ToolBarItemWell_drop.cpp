#include "ToolDrag.h"
#include "ui/Cursor.h"
#include "zylui/toolbars/ToolBarItemWell.h"
#include "zylui/ui/DataTypes.h"
#include "zylui/ui/OS_ReceiveData.h"

#include <algorithm>
#include <limits>

namespace zylui::controls {

namespace {

bool HasTool(datatransfer::OS_ReceiveData& data)
{
    return data.DataAvailable(kDraggedPictureItem) || data.DataAvailable(kDraggedSpacerItem);
}

} // namespace

// What is dragged over the well. Until the drop the records stay as they are: the layout leaves a
// gap where the tool would go.

bool ToolBarItemWell::UI_HandleDragEnter(
    PointT<float>, datatransfer::OS_ReceiveData& data, Long32& effect)
{
    if (!HasTool(data))
        return false;
    ui::DisplayCursor(mEditingMode ? ui::kOpenHandCursor : mNoDropCursorID);
    effect = datatransfer::kDropEffectMove;
    return mEditingMode;
}

std::optional<ToolBarItemWell::DraggedTool_> ToolBarItemWell::ReadDraggedTool_(
    datatransfer::OS_ReceiveData& data) const
{
    UTF16String text;
    bool const isPicture = data.GetAsString(kDraggedPictureItem, text);
    if (!mEditingMode || (!isPicture && !data.GetAsString(kDraggedSpacerItem, text)))
        return std::nullopt;
    auto const tool = std::find_if(mItemsInfo->begin(), mItemsInfo->end(),
        [&](Tool_ const& t) { return MakeToolText(t->GetToolID(), mToolBarID) == text; });
    if (tool == mItemsInfo->end())
        return std::nullopt;
    return DraggedTool_{
        *tool, isPicture ? datatransfer::kDropEffectMove : datatransfer::kDropEffectCopy};
}

bool ToolBarItemWell::UI_HandleDragOver(
    PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect)
{
    auto const dragged = ReadDraggedTool_(data);
    if (!dragged)
        return false;
    effect = dragged->effect;
    Place_ place = CalculateGridPosition(point);
    bool const makesRoom = place.tool && place.tool != dragged->tool;
    place.tool = nullptr;
    place.bounds = {{0, 0}, GetToolSize_(*dragged->tool, /*useCalculated=*/false)};
    ShowGap_(makesRoom ? std::optional(place) : std::nullopt);
    return true;
}

void ToolBarItemWell::UI_HandleDragLeave(datatransfer::OS_ReceiveData&)
{
    ui::DisplayCursor(ui::kArrowCursor);
    ShowGap_(std::nullopt);
}

void ToolBarItemWell::ShowGap_(std::optional<Place_> const& gap)
{
    auto const getColumn = [](std::optional<Place_> const& place) {
        return place ? std::optional(std::pair(place->row, place->column)) : std::nullopt;
    };
    if (getColumn(gap) == getColumn(mGap))
        return;
    mGap = gap;
    RepositionToolBarItems();
}

bool ToolBarItemWell::UI_HandleDrop(
    PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect)
{
    auto const dragged = ReadDraggedTool_(data);
    UI_HandleDragLeave(data);
    if (!dragged)
        return false;
    effect = dragged->effect;
    Place_ place = CalculateGridPosition(point);
    if (place.tool == dragged->tool)
        return true;

    // From now on all of them stand where people see them.
    place.tool = nullptr;
    std::vector<Place_> const places = GetPlaces_(place);
    Tool_ tool = dragged->tool;
    if (!tool->IsActiveControl() && tool->GetToolbarItemType() == ToolBarItemInfo::kSpacer) {
        tool = ToolBarItemInfo::CreateToolBarSpacer(0, 0); // the palette keeps its own
        mItemsInfo->push_back(tool);
    }
    for (Place_ const& shown : places) {
        if (shown.tool == tool)
            continue;
        ToolBarItemInfo& placed = shown.tool ? *shown.tool : *tool;
        placed.SetRow(shown.row);
        placed.SetColumn(shown.column);
    }
    tool->SetActiveControl(true);
    UpdatedToolBarItems();
    return true;
}

// A space is gone for good, any other tool is offered in the palette again.
void ToolBarItemWell::ToolBarItemDraggedOut(boost::intrusive_ptr<ToolBarItemInfo> tool)
{
    POINT position{};
    GetCursorPos(&position);
    PointT<float> const pointer(static_cast<float>(position.x), static_cast<float>(position.y));
    UI_Node const* const bar = UI_GetParentNode();
    bool const isOut = bar && !bar->UI_HitTest(bar->UI_GlobalToLocalF(pointer));
    auto const found = std::find(mItemsInfo->begin(), mItemsInfo->end(), tool);
    if (!mEditingMode || !isOut || found == mItemsInfo->end() || !tool->IsActiveControl())
        return;
    tool->SetActiveControl(false);
    if (tool->GetToolbarItemType() == ToolBarItemInfo::kSpacer)
        mItemsInfo->erase(found);
    UpdatedToolBarItems();
}

// Columns

// The tool at the point. Beside all of them the column is the first or the last one that can be.
ToolBarItemWell::Place_ ToolBarItemWell::CalculateGridPosition(PointT<float> const& point) const
{
    ULong32 row = 0;
    while (row + 1 < GetNumRows() && point.y >= GetRowTop(row + 1))
        ++row;
    for (Place_ const& place : GetPlaces_(/*gap=*/std::nullopt)) {
        if (place.row == row && place.bounds.ContainsHalfOpen(point))
            return place;
    }
    using Limits = std::numeric_limits<Long32>;
    bool const isLeft = IsCentred_(row) && !GetShownTools_(row).empty()
        && point.x < UI_GetLocalRectF(false).Width() / 2;
    return {nullptr, row, isLeft ? Limits::min() : Limits::max(), {}};
}

} // namespace zylui::controls
