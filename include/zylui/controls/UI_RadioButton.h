#pragma once

#include "zylui/controls/UI_Button.h"
#include "zylui/controls/UI_TextControlBase.h"

namespace zylui::controls {

class DrawRadioButtonParams;

// A round mark with a label. A press turns it on and never off: the UI_RadioGroup that it is in
// turns the others off and tells of the choice. Only the mark and its label can be hit, not the
// room behind them.
class ZYLUI_API UI_RadioButton : public UI_Button, public UI_TextControlBase {
public:
    UI_RadioButton();
    UI_RadioButton(wchar_t const* text, RadioValue value);

    static float GetDefaultButtonSize() { return 14; }

    RadioValue GetValue() const { return mValue; }
    void SetValue(RadioValue value);

    UTF16String GetText() const { return mText; }
    void SetText(wchar_t const* text) { SetLook_(UTF16String(text), mText); }
    float GetButtonSize() const { return mButtonSize; }
    void SetButtonSize(float size) { SetLook_(size, mButtonSize); }
    bool GetVerticalAlign() const { return mVerticalAlign; } // in the middle instead of at the top
    void SetVerticalAlign(bool align) { SetLook_(align, mVerticalAlign); }

    // The rects of the mark and of the label
    static std::pair<RectT<float>, RectT<float>> GetButtonTextRects(
        float buttonSize, RectT<float> const& rect, bool verticalAlign);

    static PointT<float> UI_GetRecommendedSize(
        drawbot::SupplierInterface const* supplier, UTF16String const& text, float fontSize);

    static void Draw(DrawRadioButtonParams const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    bool UI_HitTest(PointT<float> const& point) const override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const override;
    void measure(orrivan::extents_t& extents) override;
    bool UI_WantsKeyboardFocusFromAdvance() const override; // in a group, one button for all

    // AccessibleObject
    bool Acc_GetState(Flags<ULong32>& state) const override;
    bool Acc_GetDefaultActionDescription(UTF16String& description) const override;
    bool Acc_DoDefaultAction() override { return PressForReader_(false, /*interactive=*/false); }
    bool Acc_Select(Flags<ULong32> selection) override;

    // UI_TextControlBase
    void SetLabelText(UTF16String const& text) override { SetText(text.c_str()); }
    UTF16String GetLabelText() const override { return mText; }
    RectT<float> GetLabelTextRect() const override;
    float GetFontSize() const override { return GetThemeFontSize(GetFontSizeId()); }
    void TextControlPropertyChanged() override { UI_InvalidateAll(); }

    using UI_Button::SetCustomFontSize;
    virtual void SetCustomFontSize(float size) { SetCustomFontSize(GetFontSizeId(), size); }

protected:
    // UI_Button
    void SendButtonChangedMessage(Flags<unsigned char> modifiers) override;

private:
    UTF16String mText;
    float mButtonSize = GetDefaultButtonSize();
    RadioValue mValue = kRadioOff;
    bool mVerticalAlign = false;
};

} // namespace zylui::controls
