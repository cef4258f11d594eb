#pragma once

#include "zylui/controls/UI_Button.h"
#include "zylui/controls/UI_TextControlBase.h"

namespace zylui::controls {

class DrawTextButtonParameters;

// A push button with a label. Enter presses it too while it has the focus. It tells of presses as
// UI_Button does. For a letter that presses it with Alt, see UI_ControlView: "&" is a plain sign.
class ZYLUI_API UI_TextButton : public UI_Button, public UI_TextControlBase {
public:
    UI_TextButton();

    UTF16String GetText() const { return mText; }
    void SetText(wchar_t const* text) { SetText(UTF16String(text)); }
    void SetText(UTF16String const& text);

    // Another label for while these modifier keys are held
    void InsertModifiedName(Flags<unsigned char> modifiers, UTF16String const& name);

    // From the side that the label is aligned to
    float GetTextIndent() const { return mTextIndent; }
    void SetTextIndent(float indent) { SetLook_(indent, mTextIndent); }

    static PointT<float> UI_GetRecommendedSize(
        drawbot::SupplierInterface const* supplier, UTF16String const& text, float fontSize);

    static void Draw(DrawTextButtonParameters const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const override;
    void measure(orrivan::extents_t& extents) override;

    // UI_TextControlBase
    void SetLabelText(UTF16String const& text) override;
    UTF16String GetLabelText() const override { return mText; }
    RectT<float> GetLabelTextRect() const override { return UI_GetLocalRectF(false); }
    float GetFontSize() const override { return GetThemeFontSize(GetFontSizeId()); }
    void SetTextAlignment(drawbot::TextAlignment alignment) override;
    drawbot::TextAlignment GetTextAlignment() const override { return mTextAlignment; }
    void TextControlPropertyChanged() override { UI_InvalidateAll(); }

    using UI_Button::SetCustomFontSize;
    virtual void SetCustomFontSize(float size) { SetCustomFontSize(GetFontSizeId(), size); }

protected:
    // UI_Button
    void ModKeyChanged(Flags<unsigned char> modifiers) override;

private:
    UTF16String mText;
    drawbot::TextAlignment mTextAlignment = drawbot::kTextCenter;
    float mTextIndent = 2;
    ModKeyChoiceT<UTF16String> mNames;
};

} // namespace zylui::controls
