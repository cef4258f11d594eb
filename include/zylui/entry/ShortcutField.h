#pragma once

#include "zylui/controls/UI_InteractiveControlView.h"
#include "zylui/ui/UI_NodeManager.h"

#include <optional>

namespace zylui::controls {

// Takes a keyboard shortcut: the next key that people press, with the modifier keys they hold, but
// never one with Space. After a click it uses all keys, Tab and Escape too, until a press anywhere
// else takes the focus away. People who come by Tab begin with Space; then it takes one shortcut,
// or none if they press Space again, and Tab goes on. NotifyWhenChanged() gets a
// UI_ControlChangedMessage for each shortcut.
class ZYLUI_API ShortcutField : public UI_InteractiveControlView {
public:
    ShortcutField();

    // False without a shortcut, whose key is 0.
    bool GetKeyboardCode(ui::KeyboardCode& key, Flags<unsigned char>& modifiers) const;
    void SetKeyboardCode(ui::KeyboardCode const& key, Flags<unsigned char> const& modifiers);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoPreMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

    // AccessibleObject
    bool Acc_GetValue(UTF16String& value) const override;

protected:
    // UI_Node
    void UI_FocusChanged(ui::FocusChangeReason reason) override;

    void SendChangedMessage() { FinishedUserChange(); }
    void UpdateColors() { UI_InvalidateAll(); } // kept for hosts
    void DrawBackground(
        drawbot::Drawbot* drawbot, RectT<float> const& rect, Flags<ULong32> state) const;
    void DrawText(drawbot::Drawbot* drawbot, RectT<float> const& rect, Flags<ULong32> state) const;

private:
    // It takes all keys, also when people come back to it from another window. If they came by Tab,
    // it waits for Space, asks for a shortcut, and has one until the key is let go.
    enum State_ { kTakesAll_, kWaits_, kAsks_, kHasOne_ };

    void SetState_(State_ state);
    UTF16String GetShownText_() const;

    ui::KeyboardCode mKey = 0;
    Flags<unsigned char> mModifiers;
    State_ mState = kTakesAll_;
    std::optional<ui::UI_NodeManager::AddAndRemoveMouseEventFilterNode> mPresses; // with the focus
};

} // namespace zylui::controls
