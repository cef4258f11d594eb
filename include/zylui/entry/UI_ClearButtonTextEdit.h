#pragma once

#include "zylui/entry/UI_TextEdit.h"

namespace zylui::controls {

class UI_ButtonChangedMessage;
class UI_ControlChangedMessage;
class UI_PictureButton;
class UI_PictureSupplyMessage;

// A text field with a small button at its end that empties it. The button is there while there is a
// text to clear, and its press is told as a changed value.
class ZYLUI_API UI_ClearButtonTextEdit : public UI_TextEdit {
public:
    explicit UI_ClearButtonTextEdit(Flags<ULong32> editFlags = Flags<ULong32>(), // EditTextFlag
        EditTextAlignment alignment = kEditTextAlignment_Left, bool = false);
    ~UI_ClearButtonTextEdit() override;

    static constexpr float GetDefaultClearButtonSize() { return 15; }
    static constexpr PointT<float> GetDefaultClearButtonDownOffset() { return {1, 1}; }

    void EditTextChanged(UI_ControlChangedMessage*) { ShowHideButton(); }
    void EditTextChangedInteractively(UI_InteractiveControlChangedMessage*) { ShowHideButton(); }

    // UI_TextEdit
    void SetValueOverride(UTF16String const&) override { ShowHideButton(); }

    virtual void ButtonChanged(UI_ButtonChangedMessage*) { SetValueByUser_(UTF16String()); }
    virtual void GetClearButtonImage(UI_PictureSupplyMessage* message);
    virtual void SetClearButtonSize(float size) { mClearButtonSize = size; } // of the next layout
    virtual void SetClearButtonDownOffset(PointT<float> const& offset); // of the picture
    virtual void SetClearButtonToolTip(UTF16String const& text, Long32 width);

protected:
    void PlaceClearButton_(RectT<float> const& frame); // beside the text
    float GetClearButtonSize_() const { return mClearButtonSize; }

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

    // UI_ControlView
    void KnownValueStateChanged() override;

private:
    void ShowHideButton();

    float mClearButtonSize = GetDefaultClearButtonSize();
    boost::intrusive_ptr<UI_PictureButton> mClearButton;
    Connections mHeard;
};

} // namespace zylui::controls
