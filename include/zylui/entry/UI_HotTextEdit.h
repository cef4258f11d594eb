#pragma once

#include "zylui/entry/UI_HotEditControlBaseT.h"

namespace zylui::controls {

// Hot text that turns into a field when it is clicked or people are led there by keys or by their
// program. Its text is its value, of which it tells as a UI_TextEdit does.
class ZYLUI_API UI_HotTextEdit : public UI_HotEditControlBaseT<UI_TextEdit> {
public:
    // Of the next editing; 0 for any number
    void SetMaximumCharacters(ULong32 count) { mMaximumCharacters = count; }

    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_WantsKeyboardFocus() const override { return IsEnabled(); }
    bool UI_GainKeyboardFocus(ui::FocusChangeReason reason) override;

    // UI_HotText
    void SetText(wchar_t const* text, bool makeValueKnown) override; // in the editor, too

    // UI_HotEditControlBaseT
    void BeginInPlaceEdit(
        bool beginChange, ui::FocusChangeReason reason, UTF16String const& initialText) override;
    RectT<float> GetEditControlRectF() override { return UI_GetLocalRectF(false); }

    void UpdateEditFromValue() override;
    void UpdateValueFromEdit() override;
    void UpdateStringFromValue() override;

private:
    ULong32 mMaximumCharacters = 0;
};

} // namespace zylui::controls
