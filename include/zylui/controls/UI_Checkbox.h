#pragma once

#include "zylui/controls/UI_Button.h"
#include "zylui/controls/UI_TextControlBase.h"

namespace zylui::controls {

class DrawCheckBoxParams;

// A small box with a label, which shows the mixed mark until SetChecked() or SetValue(). A
// completed press toggles the value first and tells the owners afterwards, as UI_Button does, so
// they read the new value with GetValue(). Only the box and its label can be hit, not the room
// behind them.
class ZYLUI_API UI_Checkbox : public UI_Button, public UI_TextControlBase {
public:
    UI_Checkbox();

    static float GetDefaultCheckSize() { return 14; }

    CheckboxValue GetValue() const { return mValue; }
    void SetValue(CheckboxValue value);
    bool IsChecked() const { return mValue == kCheckboxOn; } // a mixed box is not
    void SetChecked(bool checked) { SetValue(checked ? kCheckboxOn : kCheckboxOff); }

    // A tri-state box passes through the mixed value on its way from on to off.
    bool GetTriState() const { return mTriState; }
    void SetTriState(bool triState) { mTriState = triState; }

    UTF16String GetText() const { return mText; }
    void SetText(wchar_t const* text) { SetText(UTF16String(text)); }
    void SetText(UTF16String const& text) { SetLook_(text, mText); }
    float GetCheckSize() const { return mCheckSize; }
    void SetCheckSize(float size) { SetLook_(size, mCheckSize); }
    bool GetVerticalAlign() const { return mVerticalAlign; } // in the middle instead of at the top
    void SetVerticalAlign(bool align) { SetLook_(align, mVerticalAlign); }

    static void Draw(DrawCheckBoxParams const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    bool UI_HitTest(PointT<float> const& point) const override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const override;
    void measure(orrivan::extents_t& extents) override;

    // AccessibleObject
    bool Acc_GetState(Flags<ULong32>& state) const override;
    bool Acc_GetDefaultActionDescription(UTF16String& description) const override;
    bool Acc_DoDefaultAction() override { return PressForReader_(false, /*interactive=*/false); }

    // UI_TextControlBase
    void SetLabelText(UTF16String const& text) override { SetText(text); }
    UTF16String GetLabelText() const override { return mText; }
    RectT<float> GetLabelTextRect() const override;
    float GetFontSize() const override { return GetThemeFontSize(GetFontSizeId()); }
    void TextControlPropertyChanged() override { UI_InvalidateAll(); }

    virtual void ToggleState();

    using UI_Button::SetCustomFontSize;
    virtual void SetCustomFontSize(float size) { SetCustomFontSize(GetFontSizeId(), size); }

protected:
    // UI_Button
    void SendButtonChangedMessage(Flags<unsigned char> modifiers) override;

    // The rects of the box and of the label
    static std::pair<RectT<float>, RectT<float>> GetButtonTextRects(
        float checkSize, RectT<float> const& rect, bool verticalAlign);

private:
    UTF16String mText;
    float mCheckSize = GetDefaultCheckSize();
    CheckboxValue mValue = kCheckboxOff;
    bool mTriState = false;
    bool mVerticalAlign = false;
};

} // namespace zylui::controls
