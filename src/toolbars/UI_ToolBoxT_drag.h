#pragma once

#include "zylcore/objects/ScAtEnd.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/toolbars/UI_ToolBoxItemT.h"
#include "zylui/toolbars/UI_ToolBoxT.h"
#include "zylui/ui/KeyState.h"
#include "zylui/ui/OS_ReceiveData.h"
#include "zylui/ui/OS_SendData.h"
#include "zylui/ui/UI_ToolTipManager.h"

// Tools on their way within a box, and from one box to another.
namespace zylui::controls {

template <class Value> void UI_ToolBoxT<Value>::SetToolDraggedDataType(UTF16String const& type)
{
    mToolDraggedDataType = type;
    datatransfer::RegisterCustomDataType(type);
}

template <class Value>
void UI_ToolBoxT<Value>::SetDragDropHandler(
    boost::intrusive_ptr<UI_ToolDragDropClientInterface> client)
{
    mClient = client;
}

// The source

template <class Value>
void UI_ToolBoxT<Value>::UI_BeginChildDrag(
    boost::intrusive_ptr<ui::UI_Node> item, ui::MouseEvent const& event)
{
    if (!mAllowToolDrag)
        return;
    boost::intrusive_ptr<UI_ToolBoxT> const keepAlive(this);
    ToolItemDragRecord record;
    zylcore::utility::ScAtEnd const endDrag([this] { mToolDragActive = false; });
    mToolDragActive = true;
    if (auto const client = mClient; client && client->ToolDragBegin(event, record))
        return;

    record = ToolItemDragRecord();
    record.tool = zylcore::utility::CheckedDynamicCast<Item>(item.get())->GetSelectedToolInfo();
    record.source = this;
    datatransfer::OS_SendData data(event.GetOSEvent());
    data.PutAsBytes(mToolDraggedDataType, reinterpret_cast<unsigned char const*>(&record),
        static_cast<ULong32>(sizeof record));
    ui::UI_SuspendToolTips const noToolTips;
    Long32 effect = datatransfer::kDropEffectNone;
    data.DoDragAndDrop(datatransfer::kDropEffectCopy, &effect);
}

// The target

// The record has objects of this program, so nobody else can send one. The data may have grown on
// their way.
template <class Value>
std::optional<typename UI_ToolBoxT<Value>::ToolItemDragRecord> UI_ToolBoxT<Value>::GetDragged_(
    datatransfer::OS_ReceiveData& data) const
{
    std::vector<unsigned char> bytes;
    if (!data.IsDraggedHere_() || !data.GetAsBytes(mToolDraggedDataType, bytes)
        || bytes.size() < sizeof(ToolItemDragRecord))
        return std::nullopt;
    alignas(ToolItemDragRecord) unsigned char record[sizeof(ToolItemDragRecord)];
    std::copy_n(bytes.begin(), sizeof record, record);
    return *reinterpret_cast<ToolItemDragRecord const*>(record);
}

template <class Value>
void UI_ToolBoxT<Value>::SetDropMark_(std::optional<RectT<float>> const& mark)
{
    SetAndInvalidateIfChanged(*this, mark, mDropMark);
}

// People may let go before the next move.
template <class Value>
bool UI_ToolBoxT<Value>::UI_HandleDragEnter(
    PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect)
{
    auto const record = GetDragged_(data);
    auto const client = mClient;
    if (!record || !mAllowToolDrag || (client && !client->ToolDragEnter(*record)))
        return false;
    return UI_HandleDragOver(point, data, effect);
}

template <class Value>
bool UI_ToolBoxT<Value>::UI_HandleDragOver(
    PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect)
{
    auto const record = GetDragged_(data);
    auto const client = mClient;
    if (!record || !mAllowToolDrag || (client && client->ToolDragOver(*record))) {
        SetDropMark_(std::nullopt);
        return false;
    }
    bool const isOwn = record->source == this;
    auto const placement =
        GetToolItemPlacementData(point, isOwn && IsReorderBySwap(utility::GetCurrentModKeys()));
    SetDropMark_(placement.mark);
    ItemP_ const item = FindToolBoxItem(record->tool.mToolID);
    if (isOwn ? !item || item == placement.target : item != nullptr)
        return false;
    effect = datatransfer::kDropEffectCopy;
    return true;
}

template <class Value>
void UI_ToolBoxT<Value>::UI_HandleDragLeave(datatransfer::OS_ReceiveData& data)
{
    SetDropMark_(std::nullopt);
    auto const record = GetDragged_(data);
    auto const client = mClient;
    if (record && mAllowToolDrag && client)
        client->ToolDragLeave(*record);
}

template <class Value>
bool UI_ToolBoxT<Value>::UI_HandleDrop(
    PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect)
{
    SetDropMark_(std::nullopt);
    auto const record = GetDragged_(data);
    if (!record || !mAllowToolDrop)
        return false;
    bool const isDropped =
        record->source == this ? DropOwnTool_(*record, point) : DropToolOfOtherBox_(*record, point);
    effect = isDropped ? datatransfer::kDropEffectCopy : datatransfer::kDropEffectNone;
    return true;
}

template <class Value>
bool UI_ToolBoxT<Value>::DropOwnTool_(ToolItemDragRecord const& record, PointT<float> const& point)
{
    bool const swaps = IsReorderBySwap(utility::GetCurrentModKeys());
    auto const placement = GetToolItemPlacementData(point, swaps);
    ToolItemPos const from = GetToolItemPos(FindToolBoxItem(record.tool.mToolID));
    ToolItemPos to = GetToolItemPos(placement.target);
    if (from.group < 0 || to.group < 0) // the tool was taken out meanwhile
        return false;

    // The tool leaves a gap behind, which the others close.
    auto const positions = GetPositions_();
    auto const target = std::find(positions.begin(), positions.end(), to);
    if (from < to && placement.before)
        to = *std::prev(target);
    else if (to < from && !placement.before && !swaps)
        to = *std::next(target);
    ReOrderChildren(from, to, swaps ? kReorderBySwapping_ : kReorderByMoving_);
    RelayOutToolBox();
    return true;
}

template <class Value>
bool UI_ToolBoxT<Value>::DropToolOfOtherBox_(ToolItemDragRecord record, PointT<float> const& point)
{
    auto const placement = GetToolItemPlacementData(point, /*swap=*/false);
    record.position = GetToolItemPos(placement.target);
    if (placement.target && !placement.before)
        ++record.position.index;
    auto const client = mClient;
    return client && client->ToolDrop(record);
}

// Places

template <class Value>
bool UI_ToolBoxT<Value>::IsReorderBySwap(Flags<unsigned char> modifiers) const
{
    return modifiers.IsSet(ui::kModKeyAlt);
}

// The item under the point, or else the last one. The mark is that item, or the line before or
// behind it where the tool would go.
template <class Value>
typename UI_ToolBoxT<Value>::ToolItemPlacement_ UI_ToolBoxT<Value>::GetToolItemPlacementData(
    PointT<float> const& point, bool swap) const
{
    constexpr float kLineWidth = 2;

    ToolItemPlacement_ placement;
    bool isHit = false;
    for (ToolItemPos const& position : GetPositions_()) {
        ItemP_ const& item = At_(position);
        if (isHit || item->CountVisibleTools() == 0)
            continue;
        placement.target = item;
        isHit = item->UI_GetLocalRectF(true).Contains(point);
    }
    if (!placement.target)
        return placement;

    RectT<float> const rect = placement.target->UI_GetLocalRectF(true);
    placement.mark = rect;
    if (swap)
        return placement;
    bool const isColumn = mColumns == 1;
    PointT<float> const center = rect.GetCenter();
    placement.before = isHit && (isColumn ? point.y <= center.y : point.x <= center.x);
    if (isColumn) {
        placement.mark.SetHeight(kLineWidth);
        placement.mark.Offset(0, placement.before ? 0 : rect.Height());
    } else {
        placement.mark.SetWidth(kLineWidth);
        placement.mark.Offset(placement.before ? 0 : rect.Width(), 0);
    }
    float const overhang = placement.mark.Right() - UI_GetLocalRectF(false).Width();
    placement.mark.Offset(-std::max(overhang, 0.f), 0);
    return placement;
}

template <class Value>
std::vector<typename UI_ToolBoxT<Value>::ToolItemPos> UI_ToolBoxT<Value>::GetPositions_() const
{
    std::vector<ToolItemPos> positions;
    for (std::size_t group = 0; group < mGroups.size(); ++group) {
        for (std::size_t index = 0; index < mGroups[group].items.size(); ++index)
            positions.push_back({static_cast<Long32>(group), static_cast<Long32>(index)});
    }
    return positions;
}

template <class Value>
typename UI_ToolBoxT<Value>::ToolItemPos UI_ToolBoxT<Value>::GetToolItemPos(
    ItemP_ const& item) const
{
    for (ToolItemPos const& position : GetPositions_()) {
        if (At_(position) == item && item->CountVisibleTools() > 0)
            return position;
    }
    return {};
}

// The groups keep their sizes: what is moved out of one moves others into it.
template <class Value>
void UI_ToolBoxT<Value>::ReOrderChildren(
    ToolItemPos const& from, ToolItemPos const& to, ToolItemReorderType type)
{
    auto const positions = GetPositions_();
    auto const swap = [this](ToolItemPos const& a, ToolItemPos const& b) { At_(a).swap(At_(b)); };
    auto place = std::find(positions.begin(), positions.end(), from);
    auto const last = std::find(positions.begin(), positions.end(), to);
    if (type == kReorderBySwapping_)
        swap(from, to);
    while (type == kReorderByMoving_ && place != last) {
        auto const next = place < last ? std::next(place) : std::prev(place);
        swap(*place, *next);
        place = next;
    }
}

template <class Value> void UI_ToolBoxT<Value>::UI_Draw(drawbot::Drawbot* drawbot) const
{
    UI_ControlView::UI_Draw(drawbot);
    if (mShowDragFeedback && mDropMark && !mDropMark->IsEmpty())
        utils::DrawOutline(drawbot, *mDropMark, GetThemeColor(ui::kColorToolDropMark), 0,
            utils::kAllEdges, /*width=*/1);
}

} // namespace zylui::controls
