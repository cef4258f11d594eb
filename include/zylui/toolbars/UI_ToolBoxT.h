#pragma once

#include "zylui/controls/UI_ControlView.h"
#include "zylui/toolbars/UI_ToolBoxItemT.h"
#include "zylui/ui/WeakNode.h"

#include <optional>
#include <tuple>

namespace zylui::controls {

class UI_ButtonChangedMessage;
class UI_Divider;

// A box of tools, of which one is in use: that is its value. The tools stand in groups with a line
// below each, in rows of equal cells; several tools can share a cell. The box is as large as its
// groups and keeps the place that it was given.
//
//     mTools = new UI_ToolBoxT<short>;
//     mTools->SetColumns(2);
//     mTools->AddToolGroup({{selection}, {pen, brush, eraser}, {text}});
//     mTools->NotifyWhenChanged(Callback([this] { Use(mTools->GetSelectedTool()); }));
//
// People can drag the tools to other places, and to other boxes whose host takes them there.
template <class Value> class ZYLUI_API UI_ToolBoxT : public UI_ControlView {
public:
    using Info_ = ToolBoxItemInfoT<Value>;
    using Item = UI_ToolBoxItemT<Value>;
    using ItemP_ = boost::intrusive_ptr<Item>;
    using DoubleClickNotifier = boost::shared_ptr<boost::function<void(Value)>>;
    // Gets the group id of an item, for GetToolInfoSetFromGroupId(), and its place on the screen.
    using TearOffNotifier = boost::shared_ptr<boost::function<void(short, RectT<float>)>>;

    // A group, and a place among its items
    struct ToolItemPos {
        Long32 group = -1;
        Long32 index = -1;

        friend bool operator<(ToolItemPos const& a, ToolItemPos const& b)
        {
            return std::tie(a.group, a.index) < std::tie(b.group, b.index);
        }
        friend bool operator==(ToolItemPos const& a, ToolItemPos const& b)
        {
            return std::tie(a.group, a.index) == std::tie(b.group, b.index);
        }
    };

    // What is dragged. The data of the drag are the bytes of this record, which lives until that
    // ends. Hosts may drag tools from views of their own, too.
    struct ToolItemDragRecord {
        Info_ tool;
        PointT<float> point;
        boost::intrusive_ptr<UI_ToolBoxT> source;
        ToolItemPos position; // where it was dropped in another box
    };

    // The host's part in drags
    class UI_ToolDragDropClientInterface : public virtual zylcore::utility::RefCountedObject {
    public:
        // True when the client has run the drag itself.
        virtual bool ToolDragBegin(ui::MouseEvent const& event, ToolItemDragRecord& record) = 0;
        virtual bool ToolDragEnter(ToolItemDragRecord const& record) = 0;
        virtual bool ToolDragOver(ToolItemDragRecord const& record) = 0; // true refuses the place
        virtual void ToolDragLeave(ToolItemDragRecord const& record) = 0;
        // A tool of another box, which the client puts in here and takes out there. False refuses.
        virtual bool ToolDrop(ToolItemDragRecord const& record) = 0;
    };

    UI_ToolBoxT();
    ~UI_ToolBoxT() override;

    // The tool in use; selecting one tells the change callbacks, unless they do so in answer to it.
    // One that is not here leaves none.
    Value GetSelectedTool() const { return mSelectedTool; }
    void SetSelectedTool(Value id);

    // Tools. Items with several have a group id of their own, from 0 on.
    int GetToolGroup(Value id) const; // the group id of its item, -1 without one
    std::vector<Info_> GetToolInfoSetFromGroupId(int groupId); // empty without such an item
    std::vector<Info_> GetToolItemInfoSet() const; // what each item shows
    Long32 NumberGroups() const { return mNextGroupId; }
    Long32 NumberToolGroups() const { return static_cast<Long32>(mGroups.size()); }
    // The item of each tool. The map follows the box.
    std::map<Value, ItemP_>& EnumerateTools();
    void UpdateToolTip(Value const& id, UTF16String const& text)
    {
        UpdateText_(id, &Info_::mToolTip, text);
    }
    void UpdateToolDescription(Value const& id, UTF16String const& text)
    {
        UpdateText_(id, &Info_::mDescription, text);
    }
    void UpdateToolShortcut(Value const& id, UTF16String const& text)
    {
        UpdateText_(id, &Info_::mShortcut, text);
    }
    UTF16String GetToolTip(Value const& id) const;

    // The layout. New sizes are for groups that come later, and for all from the next SetColumns()
    // or DeleteToolItem() on.
    void SetColumns(ULong32 columns);
    float GetToolBoxItemWidth() const { return mItemWidth; }
    void SetToolBoxItemWidth(float width) { mItemWidth = width; }
    float GetToolBoxItemHeight() const { return mItemHeight; }
    void SetToolBoxItemHeight(float height) { mItemHeight = height; }
    void SetDividerHeight(float height) { mDividerHeight = height; }

    // The window that palettes belong to, null when it has gone
    ui::UI_Node* GetTopLevelParentWindow() const { return mTopLevelParentWindow.Get(); }
    void SetTopLevelParentWindow(ui::UI_Node* window) { mTopLevelParentWindow = window; }

    // Items hear of the notifiers that are set when they are made.
    DoubleClickNotifier GetDoubleClickNotifier() const { return mDoubleClickNotifier; }
    void SetDoubleClickNotifier(DoubleClickNotifier notifier) { mDoubleClickNotifier = notifier; }
    void SetTearOffButtonClickNotifier(TearOffNotifier notifier) { mTearOffNotifier = notifier; }

    // Drags. Whoever allows them but no drops shows where a tool would go and refuses it.
    void SetDragDropHandler(boost::intrusive_ptr<UI_ToolDragDropClientInterface> client);
    void SetAllowToolDrag(bool allow) { mAllowToolDrag = allow; }
    void SetAllowToolDrop(bool allow) { mAllowToolDrop = allow; }
    void ShowDragFeedback(bool show) { mShowDragFeedback = show; }
    void SetToolDraggedDataType(UTF16String const& type);
    bool IsToolDragActive() const { return mToolDragActive; }

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoKeyboardEvent(ui::UI_Node*, ui::KeyboardEvent const&) override { return true; }
    bool UI_GainKeyboardFocus(ui::FocusChangeReason) override { return false; }

    // AccessibleObject
    bool Acc_ProvidesNameForSelf() const override { return true; }
    bool Acc_GetName(UTF16String& name) const override; // the tool tip

    // UI_ControlView
    void SetValueUnknown() override;

    // UI_DragDropHandler
    bool UI_WantsDragDropEvents() const override { return mAllowToolDrag || mAllowToolDrop; }
    bool UI_HandleDragEnter(
        PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect) override;
    bool UI_HandleDragOver(
        PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect) override;
    void UI_HandleDragLeave(datatransfer::OS_ReceiveData& data) override;
    bool UI_HandleDrop(
        PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect) override;

    // A position in no group begins one.
    virtual void AddToolItemInGroup(Info_ const& tool, ToolItemPos const& position);
    // Each inner list becomes one item. Nothing happens when the first one is empty.
    virtual void AddToolGroup(std::vector<std::vector<Info_>> const& items);
    virtual void DeleteToolItem(Info_ const& tool); // the whole item that has it
    virtual void UI_BeginChildDrag(
        boost::intrusive_ptr<ui::UI_Node> item, ui::MouseEvent const& event);

protected:
    enum ToolItemReorderType : int {
        kReorderByMoving_ = 1, // the items in between make way
        kReorderBySwapping_ = 2,
    };
    struct ToolItemPlacement_ {
        ItemP_ target; // null when the box shows none
        RectT<float> mark;
        bool before = false;
    };

    void SetupUIToolboxItem(Item& item);
    ItemP_ FindToolBoxItem(Value const& id) const; // null when no item has it
    ToolItemPos GetToolItemPos(ItemP_ const& item) const; // of those that show
    ToolItemPlacement_ GetToolItemPlacementData(PointT<float> const& point, bool swap) const;
    void RelayOutToolBox();
    void ReOrderChildren(ToolItemPos const& from, ToolItemPos const& to, ToolItemReorderType type);
    bool IsReorderBySwap(Flags<unsigned char> modifiers) const;

    void SelectionChanged(UI_ButtonChangedMessage* message);
    void ToolUnknownStateChanged(UI_ControlView* control);

private:
    struct Group_ {
        std::vector<ItemP_> items;
        boost::intrusive_ptr<UI_Divider> divider; // below them
        PointT<float> cell;
        float lineHeight;
    };

    friend Item;

    ItemP_ NewItem_(std::vector<Info_> const& tools);
    std::vector<ItemP_> GetItems_() const; // those of subclasses, too
    void UpdateText_(Value const& id, UTF16String Info_::*part, UTF16String const& text);
    short GetNextGroupId_() { return static_cast<short>(mNextGroupId++); }
    void AddGroup_(std::vector<ItemP_> items);
    void ForgetGoneItems_();
    void LayOut_();
    std::vector<ToolItemPos> GetPositions_() const; // of all items in groups, in their order
    ItemP_& At_(ToolItemPos const& position)
    {
        return mGroups[std::size_t(position.group)].items[std::size_t(position.index)];
    }
    ItemP_ const& At_(ToolItemPos const& position) const
    {
        return const_cast<UI_ToolBoxT*>(this)->At_(position);
    }

    std::optional<ToolItemDragRecord> GetDragged_(datatransfer::OS_ReceiveData& data) const;
    void SetDropMark_(std::optional<RectT<float>> const& mark);
    bool DropOwnTool_(ToolItemDragRecord const& record, PointT<float> const& point);
    bool DropToolOfOtherBox_(ToolItemDragRecord record, PointT<float> const& point);

    std::map<Value, ItemP_> mTools;
    std::vector<Group_> mGroups;
    Value mSelectedTool{};
    std::optional<Value> mTold; // while the owner hears of it
    ULong32 mColumns = 1;
    ui::WeakNode<ui::UI_Node> mTopLevelParentWindow;
    float mItemWidth = 24;
    float mItemHeight = 23;
    float mDividerHeight = 2;
    DoubleClickNotifier mDoubleClickNotifier;
    TearOffNotifier mTearOffNotifier;
    int mNextGroupId = 0;
    Connections mHeard; // of the items, which somebody may hold a little longer
    boost::intrusive_ptr<UI_ToolDragDropClientInterface> mClient;
    bool mShowDragFeedback = false;
    std::optional<RectT<float>> mDropMark; // while a tool is over the box
    bool mAllowToolDrag = false;
    bool mAllowToolDrop = false;
    UTF16String mToolDraggedDataType;
    bool mToolDragActive = false;
};

extern template class UI_ToolBoxT<short>;

} // namespace zylui::controls
