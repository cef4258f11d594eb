#pragma once

#include "zylui/controls/UI_StaticText.h"

namespace zylui::controls {

class UI_ButtonChangedMessage;
class UI_Checkbox;
class UI_ListBox;

// One line of a list box: a label, perhaps with a check box, or whatever a host puts into it. An
// item changes no selection by itself. It asks its list, which then tells it how to look.
class ZYLUI_API UI_ListBoxItem : public ui::UI_SubView {
public:
    using RequestSelectionChange = boost::shared_ptr<boost::function<void(
        boost::intrusive_ptr<UI_ListBoxItem>, Flags<unsigned char> modifiers, bool select)>>;
    using RequestHighlightChange =
        boost::shared_ptr<boost::function<void(boost::intrusive_ptr<UI_ListBoxItem>, bool)>>;
    using CheckboxNotify = boost::shared_ptr<boost::function<void(CheckboxValue)>>;
    using SizeChangeNotify = boost::shared_ptr<
        boost::function<void(boost::intrusive_ptr<UI_ListBoxItem>, RectT<float> const&)>>;
    using HandledMouseEventNotify = boost::shared_ptr<boost::function<void(ui::MouseEvent const&)>>;

    explicit UI_ListBoxItem(bool hasCheckbox);
    ~UI_ListBoxItem() override;

    boost::intrusive_ptr<UI_StaticText> GetItemLabel() const { return mLabel; } // null: has none

    bool IsSelected() const { return mSelected; }
    bool IsHighlighted() const { return mHighlighted; }

    // Lists pass over an item that is not selectable, and its looks stay as they are.
    bool IsSelectable() const { return mSelectable; }
    void SetSelectable(bool selectable) { mSelectable = selectable; }

    CheckboxValue GetCheckboxState() const; // on without a check box
    void ToggleCheckboxState(); // as if by the user

    // Each in place of the last one. The list box uses all but the one for the check box.
    void SetRequestSelectionChangeNotify(RequestSelectionChange const& notify)
    {
        mRequestSelectionChange = notify;
    }
    void SetRequestHighlightChangeNotify(RequestHighlightChange const& notify)
    {
        mRequestHighlightChange = notify;
    }
    void SetRequestCheckboxNotify(CheckboxNotify const& notify) { mCheckboxNotify = notify; }
    void SetSizeChangeNotify(SizeChangeNotify const& notify) { mSizeChangeNotify = notify; }
    void SetHandledMouseEventNotify(HandledMouseEventNotify const& notify)
    {
        mHandledMouseEventNotify = notify;
    }

    // UI_Node. Who asks where an item lies has it placed first. It acts on a press when it is first
    // offered, so that its check box gets it, too.
    RectT<float> UI_GetLocalRectF(bool inParent) const override;
    void UI_SetLocalRectF(RectT<float> const& frame) override;
    ScaleMatrixT<float> UI_GetSelfToParentMatrix() const override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    void UI_Invalidate(RectT<Long32> const* rect, Flags<ULong32> flags) override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_WantsKeyboardFocus() const override;
    void UI_SetToolTip(UTF16String const& text, Long32 width = 400) override; // also on the label
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const override;

    // AccessibleObject
    bool Acc_IsAccessible() const override { return true; }
    bool Acc_ProvidesNameForSelf() const override { return true; }
    bool Acc_GetName(UTF16String& name) const override;
    bool Acc_GetRole(accessibility::Role& role) const override;
    bool Acc_GetState(Flags<ULong32>& state) const override;
    bool Acc_IsSelected(bool& selected) const override;
    bool Acc_Select(Flags<ULong32> selection) override;

    virtual void Init(UTF16String const& text); // makes the label and the check box
    virtual void SetSelected(bool selected);
    virtual void SetHighlighted(bool highlighted);
    virtual void SetCheckboxState(CheckboxValue const& value);
    virtual void SetSelectionColor(ui::UI_Color id) { mSelectionColor = id; }
    virtual void SetHighlightColor(ui::UI_Color id) { mHighlightColor = id; }

protected:
    virtual void CheckboxChanged(UI_ButtonChangedMessage* message); // null when it was no click
    virtual void UpdateSize(RectT<float> const& bounds);
    // Paints the ground and colors the label. A subclass may then give that another color.
    virtual void DrawItem(drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme) const;

    // UI_Node
    RectT<Long32> GetPaintedRect_() const override; // with accents that reach out of it
    void UI_SizeChanged(RectT<float> const& bounds) override;
    void UI_MouseOverChanged() override;
    void UI_NodeChanged(NodeChange change) override;

private:
    friend class UI_ListBox;

    void LetGo_(); // of the selection, though it may no longer be selectable
    float GetLabelLeft_() const;
    bool IsSelectingPress_(ui::MouseEvent const& event) const;
    void RequestSelection_(ui::MouseEvent const& press);
    bool HasControlAt_(PointT<float> point) const;
    bool Handle_(ui::MouseEvent const& event);

    UI_ListBox* mList = nullptr; // which has it
    ui::UI_Color mSelectionColor = ui::kColorListSelection;
    ui::UI_Color mHighlightColor = ui::kColorListHighlight;
    bool mSelected = false;
    bool mHighlighted = false;
    boost::intrusive_ptr<UI_StaticText> mLabel;
    boost::intrusive_ptr<UI_Checkbox> mCheckbox;
    bool mHasCheckbox;
    bool mSelectable = true;
    mutable int mColoringLabel = 0; // for the paint that is under way
    RequestSelectionChange mRequestSelectionChange;
    RequestHighlightChange mRequestHighlightChange;
    CheckboxNotify mCheckboxNotify;
    SizeChangeNotify mSizeChangeNotify;
    HandledMouseEventNotify mHandledMouseEventNotify;
    Connections mHeard;
};

} // namespace zylui::controls
