#pragma once

#include "zylui/controls/UI_ColorChangeSupport.h"
#include "zylui/controls/UI_InteractiveControlView.h"
#include "zylui/drawbot/AbstractVisual.h"

#include <optional>

namespace zylui::controls {

// Shows one colour, as each monitor has it. A plain one is a new drawbot::UnManagedRGBA(color).
// NotifyWhenChanged() gets a UI_ControlChangedMessage for a click or Space, which leave the colour
// as it is. Without a colour only the border shows.
class ZYLUI_API UI_Swatch : public UI_InteractiveControlView, public UI_ColorChangeSupport {
public:
    using SwatchColor = boost::intrusive_ptr<drawbot::AbstractColor>;
    enum BorderState : int {
        kBorderNormal = 0,
        kBorderHighlighted = 1,
    };

    static constexpr int kNoCursor = 30;

    UI_Swatch()
    {
        UI_SetNodeID("UI_Swatch");
        SetAccessibleRole(accessibility::kRolePushButton);
    }

    SwatchColor GetValue() const { return mValue; }
    void SetValue(SwatchColor color) { SetKnownValue_(color, mValue); }

    bool GetDisplayBorder() const { return mDisplayBorder; }
    void SetDisplayBorder(bool display) { SetLook_(display, mDisplayBorder); }
    bool GetDisplayInset() const { return mDisplayInset; } // a white line within the border
    void SetDisplayInset(bool display) { SetLook_(display, mDisplayInset); }
    BorderState GetBorderState() const { return mBorderState; }
    void SetBorderState(BorderState state) { SetLook_(state, mBorderState); }
    int GetSwatchCursor() const { return mCursor; } // a number of the resource manager
    void SetSwatchCursor(int cursor) { SetLook_(cursor, mCursor); }

    // UI_Node
    bool UI_DoCursor(
        ui::UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

    // AccessibleObject
    bool Acc_GetValue(UTF16String& value) const override; // such as E57333
    bool Acc_GetDefaultActionDescription(UTF16String& description) const override;
    bool Acc_DoDefaultAction() override;

protected:
    // UI_Node
    void UI_FocusChanged(ui::FocusChangeReason reason) override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoPreMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

private:
    void DrawValue_(RectT<float> const& rect, drawbot::Drawbot* drawbot) const;

    SwatchColor mValue;
    bool mDisplayBorder = false;
    bool mDisplayInset = true;
    BorderState mBorderState = kBorderNormal;
    int mCursor = kNoCursor;
    std::optional<ui::UI_NodeManager::AddAndRemoveMouseEventFilterNode> mPress;
    bool mIsKeyPressed = false;
};

} // namespace zylui::controls
