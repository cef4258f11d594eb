#include "zylui/toolbars/UI_ToolBoxT.h"

#include "UI_ToolBoxT_drag.h"
#include "ui/NameFromNodeID.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_Divider.h"
#include "zylui/toolbars/UI_ToolBoxItemT.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

template <class Value> UI_ToolBoxT<Value>::UI_ToolBoxT()
{
    UI_SetNodeID("UI_ToolBoxT");
    SetAccessibleRole(accessibility::kRoleGrouping);
    UI_SetClipToSelfEnabled(true); // its parent may have less room than the tools need
    SetToolDraggedDataType(L"ZYL/TOOLITEM");
}

template <class Value> UI_ToolBoxT<Value>::~UI_ToolBoxT() = default;

// The tools

template <class Value> void UI_ToolBoxT<Value>::SetupUIToolboxItem(Item& item)
{
    item.SetDoubleClickNotifier(mDoubleClickNotifier);
    item.SetTearOffButtonClickNotifier(mTearOffNotifier);
    item.SetWantsDragDropEvents(true);
    item.SetDragBeginNotifier(mHeard.Add([this](ui::UI_Node* dragged, ui::MouseEvent const& event) {
        UI_BeginChildDrag(dragged, event);
    }));
    item.NotifyWhenChanged(
        mHeard.Add([this](UI_ButtonChangedMessage* message) { SelectionChanged(message); }));
    item.NotifyWhenUnknownStateChanged(
        mHeard.Add([this](UI_ControlView* control) { ToolUnknownStateChanged(control); }));
}

template <class Value>
typename UI_ToolBoxT<Value>::ItemP_ UI_ToolBoxT<Value>::NewItem_(std::vector<Info_> const& tools)
{
    ItemP_ const item(new Item);
    SetupUIToolboxItem(*item);
    item->SetGroupId(static_cast<short>(mNextGroupId));
    item->AddTools(tools);
    ChildPushBack(item);
    return item;
}

template <class Value> void UI_ToolBoxT<Value>::AddGroup_(std::vector<ItemP_> items)
{
    boost::intrusive_ptr<UI_Divider> const divider(new UI_Divider);
    divider->UI_Show(true);
    ChildPushBack(divider);
    mGroups.push_back({std::move(items), divider, {mItemWidth, mItemHeight}, mDividerHeight});
    LayOut_();
}

template <class Value>
void UI_ToolBoxT<Value>::AddToolGroup(std::vector<std::vector<Info_>> const& items)
{
    if (items.empty() || items.front().empty())
        return;
    auto const keepAlive = HoldIfCounted(this);
    std::vector<ItemP_> group;
    for (std::vector<Info_> const& tools : items) {
        group.push_back(NewItem_(tools));
        if (tools.size() > 1)
            ++mNextGroupId;
    }
    EnumerateTools();
    AddGroup_(std::move(group));
}

template <class Value>
void UI_ToolBoxT<Value>::AddToolItemInGroup(Info_ const& tool, ToolItemPos const& position)
{
    if (FindToolBoxItem(tool.mToolID))
        return;
    auto const keepAlive = HoldIfCounted(this);
    ItemP_ const item = NewItem_({tool});
    EnumerateTools();
    ForgetGoneItems_(); // the position is one in what is there
    if (position.group < 0 || position.group >= NumberToolGroups()) {
        AddGroup_({item});
        return;
    }
    auto& items = mGroups[static_cast<std::size_t>(position.group)].items;
    auto const last = static_cast<Long32>(items.size());
    items.insert(items.begin() + zylcore::geom::Clamp(Long32(0), position.index, last), item);
    LayOut_();
}

template <class Value> void UI_ToolBoxT<Value>::DeleteToolItem(Info_ const& tool)
{
    ItemP_ const item = FindToolBoxItem(tool.mToolID);
    if (!item)
        return;
    auto const keepAlive = HoldIfCounted(this);
    ChildRequestRemove(item);
    EnumerateTools();
    item->DeleteTool(tool);
    RelayOutToolBox();
    if (!FindToolBoxItem(mSelectedTool))
        SetValueUnknown();
}

template <class Value>
std::vector<typename UI_ToolBoxT<Value>::ItemP_> UI_ToolBoxT<Value>::GetItems_() const
{
    std::vector<ItemP_> items;
    for (std::size_t i = 0; i < ChildSize(); ++i) {
        if (auto* const item = ChildGetAs<Item>(i, /*plain=*/true))
            items.push_back(item);
    }
    return items;
}

// Hosts may give tools to an item, and take them away. What is still true stays where it is.
template <class Value>
std::map<Value, typename UI_ToolBoxT<Value>::ItemP_>& UI_ToolBoxT<Value>::EnumerateTools()
{
    std::map<Value, ItemP_> tools;
    for (ItemP_ const& item : GetItems_()) {
        for (Info_ const& tool : item->GetToolInfoSet())
            tools.emplace(tool.mToolID, item);
    }
    for (auto entry = mTools.begin(); entry != mTools.end();) {
        auto const present = tools.find(entry->first);
        bool const isTrue = present != tools.end() && present->second == entry->second;
        entry = isTrue ? std::next(entry) : mTools.erase(entry);
    }
    mTools.merge(tools);
    return mTools;
}

template <class Value>
typename UI_ToolBoxT<Value>::ItemP_ UI_ToolBoxT<Value>::FindToolBoxItem(Value const& id) const
{
    auto const items = GetItems_();
    auto const found = std::find_if(
        items.begin(), items.end(), [&](ItemP_ const& item) { return item->HasTool_(id); });
    return found != items.end() ? *found : nullptr;
}

template <class Value> int UI_ToolBoxT<Value>::GetToolGroup(Value id) const
{
    ItemP_ const item = FindToolBoxItem(id);
    return item ? item->GetGroupId() : -1;
}

template <class Value>
std::vector<ToolBoxItemInfoT<Value>> UI_ToolBoxT<Value>::GetToolInfoSetFromGroupId(int groupId)
{
    for (ItemP_ const& item : GetItems_()) {
        if (item->GetGroupId() == groupId && item->HasSubTools())
            return item->GetToolInfoSet();
    }
    return {};
}

template <class Value>
std::vector<ToolBoxItemInfoT<Value>> UI_ToolBoxT<Value>::GetToolItemInfoSet() const
{
    std::vector<Info_> tools;
    for (ItemP_ const& item : GetItems_()) {
        if (item->GetSubToolSize() > 0)
            tools.push_back(item->GetSelectedToolInfo());
    }
    return tools;
}

template <class Value>
void UI_ToolBoxT<Value>::UpdateText_(
    Value const& id, UTF16String Info_::*part, UTF16String const& text)
{
    if (ItemP_ const item = FindToolBoxItem(id))
        item->UpdateText_(id, part, text);
}

template <class Value> UTF16String UI_ToolBoxT<Value>::GetToolTip(Value const& id) const
{
    ItemP_ const item = FindToolBoxItem(id);
    return item ? item->GetToolTip(id) : UTF16String();
}

// The choice

// Owners hear of it when all is done, for they may take out tools, choose another one or fail.
template <class Value> void UI_ToolBoxT<Value>::SetSelectedTool(Value id)
{
    auto const keepAlive = HoldIfCounted(this);
    ItemP_ const item = FindToolBoxItem(id);
    bool const isNew = mTold != id && (IsValueUnknown() || mSelectedTool != id);
    if (item) {
        mSelectedTool = id;
        item->SetSelectedTool(item->FindToolIndex(id), Flags<unsigned char>(), /*notify=*/false);
    }
    for (ItemP_ const& other : GetItems_()) {
        if (other != item && other->IsValueKnown())
            other->SetValueUnknown();
    }
    if (!item)
        return;
    SetValueKnown();
    if (!isNew)
        return;
    mTold = id;
    zylcore::utility::ScAtEnd const haveTold([this] { mTold.reset(); });
    SendValueChangedMessage();
}

template <class Value> void UI_ToolBoxT<Value>::SelectionChanged(UI_ButtonChangedMessage* message)
{
    ItemP_ const item(message->GetControlAs<Item>());
    if (item->UI_GetParentNode() != this) // it was taken out since it was pressed
        return;
    mTold.reset(); // people may choose it again
    SetSelectedTool(item->GetValue());
}

template <class Value> void UI_ToolBoxT<Value>::ToolUnknownStateChanged(UI_ControlView* control)
{
    auto const* const item = zylcore::utility::CheckedDynamicCast<Item>(control);
    if (item->IsValueUnknown() && item == FindToolBoxItem(mSelectedTool))
        SetValueUnknown();
}

template <class Value> void UI_ToolBoxT<Value>::SetValueUnknown()
{
    auto const keepAlive = HoldIfCounted(this);
    ItemP_ const item = FindToolBoxItem(mSelectedTool);
    if (item && item->IsValueKnown())
        item->SetValueUnknown(); // which comes back here
    else
        UI_ControlView::SetValueUnknown();
}

// The layout

template <class Value> void UI_ToolBoxT<Value>::SetColumns(ULong32 columns)
{
    mColumns = std::max(columns, 1u);
    RelayOutToolBox();
}

template <class Value> void UI_ToolBoxT<Value>::RelayOutToolBox()
{
    for (Group_& group : mGroups) {
        group.cell = {mItemWidth, mItemHeight};
        group.lineHeight = mDividerHeight;
    }
    LayOut_();
}

// Hosts take them out by DeleteToolItem(), or as they do any child. A group goes with its last one.
template <class Value> void UI_ToolBoxT<Value>::ForgetGoneItems_()
{
    std::vector<Group_> const before = std::exchange(mGroups, {}); // until all is done
    std::vector<boost::intrusive_ptr<UI_Divider>> dividers;
    for (Group_ group : before) {
        auto const gone = std::remove_if(group.items.begin(), group.items.end(),
            [this](ItemP_ const& item) { return item->UI_GetParentNode() != this; });
        group.items.erase(gone, group.items.end());
        if (group.items.empty())
            dividers.push_back(group.divider);
        else
            mGroups.push_back(std::move(group));
    }
    for (auto const& divider : dividers)
        ChildRequestRemove(divider);
}

// Items without visible tools and groups without items have empty frames, which hide them.
template <class Value> void UI_ToolBoxT<Value>::LayOut_()
{
    auto const keepAlive = HoldIfCounted(this);
    ForgetGoneItems_();
    if (mGroups.empty()) // tools can still be dropped into the place that it had
        return;
    std::vector<std::pair<boost::intrusive_ptr<ui::UI_Node>, RectT<float>>> frames;
    float width = 0;
    for (Group_ const& group : mGroups)
        width = std::max(width, static_cast<float>(mColumns) * group.cell.x);
    float bottom = 0;
    for (Group_ const& group : mGroups) {
        ULong32 shown = 0;
        for (ItemP_ const& item : group.items) {
            item->SetToolGroupId(static_cast<ULong32>(&group - mGroups.data()));
            RectT<float> frame;
            if (item->CountVisibleTools() > 0) {
                frame = {{static_cast<float>(shown % mColumns) * group.cell.x,
                             bottom + static_cast<float>(shown / mColumns) * group.cell.y},
                    group.cell};
                ++shown;
            }
            frames.emplace_back(item, frame);
        }
        RectT<float> line;
        if (shown > 0) {
            ULong32 const rows = (shown - 1) / mColumns + 1;
            line = {0, bottom + static_cast<float>(rows) * group.cell.y, width, group.lineHeight};
            bottom = line.Bottom();
        }
        frames.emplace_back(group.divider, line);
    }
    // Readers go through them in the same order. What others put between or behind them stays
    // there.
    int next = static_cast<int>(ChildSize());
    for (auto place = frames.rbegin(); place != frames.rend(); ++place) {
        auto const& [node, frame] = *place;
        if (node->UI_GetParentNode() != this) // a host may want no line there
            continue;
        if (node->UI_GetIndex() > next)
            ChildInsert(static_cast<std::size_t>(next), node);
        next = node->UI_GetIndex();
        node->UI_SetLocalRectF(frame);
    }
    UI_SetLocalRectF({UI_GetLocalRectF(true).GetOrigin(), {width, bottom}});
}

// Reading aloud

template <class Value> bool UI_ToolBoxT<Value>::Acc_GetName(UTF16String& name) const
{
    name = ui::GetToolTip(*this);
    return true;
}

template class UI_ToolBoxT<short>;

} // namespace zylui::controls
