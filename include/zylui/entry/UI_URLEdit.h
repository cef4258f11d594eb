#pragma once

#include "zylui/entry/UI_TextEdit.h"

namespace zylui::controls {

class UI_ButtonChangedMessage;
class UI_PictureButton;

// A field for a web address, with a button beside it that opens it in the browser. Control and
// Enter do the same. Screen readers see the field and the button.
class ZYLUI_API UI_URLEdit : public UI_ControlView {
public:
    explicit UI_URLEdit(Flags<ULong32> editFlags = Flags<ULong32>()); // always one line
    ~UI_URLEdit() override;

    UTF16String GetValue() const { return mTextEdit->GetValue(); }
    void SetValue(UTF16String text);
    bool IsValueUnknown() const { return mTextEdit->IsValueUnknown(); }
    bool IsValueKnown() const { return !IsValueUnknown(); }

    // Gets a UI_ControlChangedMessage for a new address, which names the text field in it.
    void NotifyWhenChanged(ui::MessageCallback callback);

    void SetButtonWantsKeyboardFocus(bool wants);

    // UI_Node
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    bool UI_GainKeyboardFocus(ui::FocusChangeReason reason) override;

    // UI_ControlView
    void SetValueUnknown() override;

    // AccessibleObject
    bool Acc_IsAccessible() const override { return false; }

private:
    void OnButtonClicked(UI_ButtonChangedMessage* message);

    boost::intrusive_ptr<UI_TextEdit> mTextEdit;
    boost::intrusive_ptr<UI_PictureButton> mGoButton;
    Connections mHeard;
};

} // namespace zylui::controls
