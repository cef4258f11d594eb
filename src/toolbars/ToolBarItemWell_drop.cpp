#include "ToolDrag.h"
#include "zylui/resources/ResourceManager.h"
#include "zylui/toolbars/ToolBarItemWell.h"
#include "zylui/ui/DataTypes.h"
#include "zylui/ui/OS_ReceiveData.h"

#include <algorithm>
#include <limits>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

constexpr int kCursorAfterDrag = 0;
constexpr int kDropCursor = 13;

void DisplayToolCursor(int id)
{
    ui::UI_NodeManager::GetConst()->GetResourceManager()->DisplayCursor(id);
}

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
    DisplayToolCursor(mEditingMode ? kDropCursor : mNoDropCursorID);
    effect = datatransfer::kDropEffectMove;
    return mEditingMode;
}

std::optional<ToolBarItemWell::DraggedTool> ToolBarItemWell::ReadDraggedTool(
    datatransfer::OS_ReceiveData& data) const
{
    UTF16String text;
    bool const isPicture = data.GetAsString(kDraggedPictureItem, text);
    if (!mEditingMode || (!isPicture && !data.GetAsString(kDraggedSpacerItem, text)))
        return std::nullopt;
    auto const id = ReadToolText(text, mToolBarID);
    auto const tool = std::find_if(mItemsInfo->begin(), mItemsInfo->end(),
        [&id](Tool const& t) { return t->GetToolID() == id; });
    if (tool == mItemsInfo->end())
        return std::nullopt;
    return DraggedTool{
        *tool, isPicture ? datatransfer::kDropEffectMove : datatransfer::kDropEffectCopy};
}

bool ToolBarItemWell::UI_HandleDragOver(
    PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect)
{
    auto const dragged = ReadDraggedTool(data);
    if (!dragged)
        return false;
    effect = dragged->effect;
    Place place = CalculateGridPosition(point);
    bool const makesRoom = place.tool && place.tool != dragged->tool;
    place.tool = nullptr;
    place.bounds = {{0, 0}, GetToolSize(*dragged->tool, /*useCalculated=*/false)};
    ShowGap(makesRoom ? std::optional(place) : std::nullopt);
    return true;
}

void ToolBarItemWell::UI_HandleDragLeave(datatransfer::OS_ReceiveData&)
{
    DisplayToolCursor(kCursorAfterDrag);
    ShowGap(std::nullopt);
}

void ToolBarItemWell::ShowGap(std::optional<Place> const& gap)
{
    auto const getColumn = [](std::optional<Place> const& place) {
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
    auto const dragged = ReadDraggedTool(data);
    UI_HandleDragLeave(data);
    if (!dragged)
        return false;
    effect = dragged->effect;
    Place const place = CalculateGridPosition(point);
    if (place.tool == dragged->tool)
        return true;

    Long32 column = place.column;
    if (place.tool)
        ShiftToolsOut(place.row, column);
    else
        column = FindLastFreeColumn(place.row, /*toRight=*/column >= 0);
    Tool tool = dragged->tool;
    ULong32 const oldRow = tool->GetRow();
    bool const isMove = tool->IsActiveControl();
    if (!isMove && tool->GetToolbarItemType() == ToolBarItemInfo::kSpacer) {
        tool = ToolBarItemInfo::CreateToolBarSpacer(0, 0); // the palette keeps its own
        mItemsInfo->push_back(tool);
    }
    tool->SetActiveControl(true);
    tool->SetRow(place.row);
    tool->SetColumn(column);
    if (isMove && oldRow != place.row)
        CompactToolBarItems(oldRow);
    CompactToolBarItems(place.row);
    UpdatedToolBarItems();
    return true;
}

// A space is gone for good, any other tool is offered in the palette again.
void ToolBarItemWell::ToolBarItemDraggedOut(boost::intrusive_ptr<ToolBarItemInfo> tool)
{
    auto const keepAlive = HoldIfCounted(this);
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
    ShiftToolsIn(tool->GetRow(), tool->GetColumn());
    UpdatedToolBarItems();
}

// Columns

// The tool at the point. Beside all of them the column is the first or the last one that there is.
ToolBarItemWell::Place ToolBarItemWell::CalculateGridPosition(PointT<float> const& point) const
{
    ULong32 row = 0;
    while (row + 1 < GetNumRows() && point.y >= GetRowTop(row + 1))
        ++row;
    for (Place const& place : GetPlaces(/*gap=*/std::nullopt)) {
        if (place.row == row && place.bounds.ContainsHalfOpen(point))
            return place;
    }
    using Limits = std::numeric_limits<Long32>;
    bool const isLeft = IsCentred(row) && point.x < UI_GetLocalRectF(false).Width() / 2;
    return {nullptr, row, isLeft ? Limits::min() : Limits::max(), {}};
}

Long32 ToolBarItemWell::FindLastFreeColumn(ULong32 row, bool toRight) const
{
    ToolBarItemsInfo const tools = GetShownTools(row);
    if (tools.empty())
        return 0;
    return toRight ? tools.back()->GetColumn() + 1 : tools.front()->GetColumn() - 1;
}

// Moves the tool of the column, and those that stand right behind it, one away from the middle.
void ToolBarItemWell::ShiftToolsOut(ULong32 row, Long32 column) const
{
    ToolBarItemsInfo tools = GetShownTools(row);
    Long32 const step = column < 0 ? -1 : 1;
    if (column < 0)
        std::reverse(tools.begin(), tools.end());
    Long32 next = column;
    for (Tool const& tool : tools) {
        Long32 const distance = (tool->GetColumn() - next) * step;
        if (distance > 0)
            break; // the gap takes them up
        if ((tool->GetColumn() - column) * step < 0)
            continue;
        tool->SetColumn(tool->GetColumn() + step);
        next = tool->GetColumn();
    }
}

void ToolBarItemWell::ShiftToolsIn(ULong32 row, Long32 column) const
{
    for (Tool const& tool : GetShownTools(row)) {
        Long32 const own = tool->GetColumn();
        if (column >= 0 && own >= column)
            tool->SetColumn(own - 1);
        else if (column < 0 && own <= column)
            tool->SetColumn(own + 1);
    }
}

// Closes the gaps. Columns 0 and -1, and the outermost tool of a side, stay where they are. Rows on
// one side of the middle wander off with time, and then begin anew in the same place.
void ToolBarItemWell::CompactToolBarItems(ULong32 row) const
{
    constexpr Long32 kFarColumn = 50;

    ToolBarItemsInfo const tools = GetShownTools(row);
    for (std::size_t i = tools.size(); i-- > 1;) {
        Long32 const column = std::min(tools[i]->GetColumn() - 1, -1);
        if (tools[i - 1]->GetColumn() < column)
            tools[i - 1]->SetColumn(column);
    }
    for (std::size_t i = 1; i < tools.size(); ++i) {
        Long32 const column = std::max(tools[i - 1]->GetColumn() + 1, 0);
        if (tools[i]->GetColumn() > column)
            tools[i]->SetColumn(column);
    }
    if (tools.empty())
        return;
    Long32 const way = tools.front()->GetColumn() > kFarColumn ? tools.front()->GetColumn()
        : tools.back()->GetColumn() < -kFarColumn              ? tools.back()->GetColumn() + 1
                                                               : 0;
    for (Tool const& tool : tools)
        tool->SetColumn(tool->GetColumn() - way);
}

} // namespace zylui::controls
