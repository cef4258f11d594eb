#pragma once

#include "zylui/controls/UI_PictureButton.h"
#include "zylui/toolbars/ToolBoxItemInfoT.h"

#include <memory>

namespace zylui::controls {

template <class Value> class ToolPopups;
template <class Value> class ZYLUI_API UI_ToolBoxT; // clang goes by the first declaration

// A button of a tool box, with one tool or with several behind each other. It shows the selected
// one, which each press chooses again. The others are in a menu that opens when people hold the
// button or press it with the right one, and that can be torn off as a palette; a press with Alt
// takes the next tool.
//
// NotifyWhenChanged() gets a UI_ButtonChangedMessage for each choice, the same tool included. The
// value is unknown while no tool of the item is the one in use.
template <class Value> class ZYLUI_API UI_ToolBoxItemT : public UI_PictureButton {
public:
    using Info_ = ToolBoxItemInfoT<Value>;
    using DoubleClickNotifier = boost::shared_ptr<boost::function<void(Value)>>;
    using DragBeginNotifier =
        boost::shared_ptr<boost::function<void(ui::UI_Node*, ui::MouseEvent const&)>>;
    // Gets the group id and the place of the item on the screen, and replaces the palette.
    using TearOffNotifier = boost::shared_ptr<boost::function<void(short, RectT<float>)>>;

    UI_ToolBoxItemT();
    ~UI_ToolBoxItemT() override;

    void AddTool(Info_ const& tool);
    void AddTools(std::vector<Info_> const& tools);
    void DeleteTool(Info_ const& tool); // the one with its identifier

    // The selected tool, -1 without any. Setting tells nobody.
    Value GetValue() const { return mTools.empty() ? Value(-1) : mTools[mSelectedIndex].mToolID; }
    void SetValue(Value const& id);

    bool HasTool_(Value const& id) const;
    // Operations with the identifier of a tool throw a std::runtime_error when there is none.
    Info_ GetToolInfo(Value const& id) { return mTools[FindToolIndex(id)]; }
    void SetToolInfo(Value const& id, Info_ const& tool);
    ULong32 GetSelectedToolIndex() const { return static_cast<ULong32>(mSelectedIndex); }
    Info_ GetSelectedToolInfo() { return GetToolInfo(GetValue()); }
    ULong32 CountVisibleTools() const;
    ULong32 GetSubToolSize() const { return static_cast<ULong32>(mTools.size()); }
    bool HasSubTools() const { return mTools.size() > 1; }
    std::vector<Info_> GetToolInfoSet() { return mTools; }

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
    UTF16String GetToolTip(Value const& id) { return mTools[FindToolIndex(id)].mToolTip; }

    // For the box that has the item: the index of its group, and its own number
    ULong32 GetToolGroupId() const { return mToolGroupId; }
    void SetToolGroupId(ULong32 id) { mToolGroupId = id; }
    short GetGroupId() const { return mGroupId; }
    void SetGroupId(short id) { mGroupId = id; }

    void SetDoubleClickNotifier(DoubleClickNotifier notifier) { mDoubleClickNotifier = notifier; }
    void SetDragBeginNotifier(DragBeginNotifier notifier) { mDragBeginNotifier = notifier; }
    void SetTearOffButtonClickNotifier(TearOffNotifier notifier) { mTearOffNotifier = notifier; }
    void DoDragBegin(ui::MouseEvent const& event);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

    // AccessibleObject
    bool Acc_GetName(UTF16String& name) const override;

    // UI_ControlView
    void SetValueUnknown() override;

protected:
    // UI_Button
    void SendButtonChangedMessage(Flags<unsigned char> modifiers) override;

    // UI_Node
    void UI_DisabledStateChanged() override;

private:
    template <class> friend class ToolBoxDelayCapture;
    template <class> friend class ToolPopups;
    using Box_ = UI_ToolBoxT<Value>;
    friend Box_;

    Box_* GetBox_(); // null without one
    static utility::ResourceManager const& GetResources_(Info_ const& tool);
    static utility::DrawbotImageResourceCache const& GetImages_(Info_ const& tool);

    std::size_t FindToolIndex(Value const& id) const;
    void UpdateText_(Value const& id, UTF16String Info_::*part, UTF16String const& text);
    void SetSelectedTool(std::size_t index, Flags<unsigned char> modifiers, bool notify);
    void PressTools_(ui::MouseEvent const& event);
    void ToolChanged_(std::size_t index);
    void UpdateToolTip();

    void DrawTool_(UI_PictureSupplyMessage* message, std::size_t index, bool rollover) const;

    void ChooseTool_(Long32 index);

    std::vector<Info_> mTools;
    std::size_t mSelectedIndex = 0;
    ULong32 mToolGroupId = 0;
    short mGroupId = 0;
    DoubleClickNotifier mDoubleClickNotifier;
    DragBeginNotifier mDragBeginNotifier;
    TearOffNotifier mTearOffNotifier;
    std::unique_ptr<ToolPopups<Value>> mPopups; // its menu and palette
};

extern template class UI_ToolBoxItemT<short>;

} // namespace zylui::controls
