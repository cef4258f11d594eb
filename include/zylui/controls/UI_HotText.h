#pragma once

#include "zylui/controls/UI_ColorChangeSupport.h"
#include "zylui/controls/UI_InteractiveControlView.h"
#include "zylui/controls/UI_TextControlBase.h"

namespace zylui::controls {

class DrawHotTextParameters;

// Text that looks like a link, with an optional label such as a unit behind it. What happens when
// it is clicked, and what owners hear of it, is up to its subclasses.
class ZYLUI_API UI_HotText : public UI_InteractiveControlView,
                             public UI_TextControlBase,
                             public UI_ColorChangeSupport {
public:
    UI_HotText();

    UTF16String GetText() const { return mText; }
    virtual void SetText(wchar_t const* text, bool makeValueKnown);
    UTF16String GetTextLabel() const { return mLabel; }
    void SetTextLabel(wchar_t const* label) { SetLook_(UTF16String(label), mLabel); }
    UTF16String GetFontStyle() const { return mFontStyle; }
    void SetFontStyle(UTF16String const& style) { SetLook_(style, mFontStyle); }
    ControlAlignment GetAlignment() const { return mAlignment; }
    void SetAlignment(ControlAlignment alignment) { SetLook_(alignment, mAlignment); }
    // With 0 a quarter of the font size
    void SetLabelSpacing(float spacing) { SetLook_(spacing, mLabelSpacing); }

    // The place of text and label together, and of each. Empty without a text or a supplier; the
    // label, the style and the results may be null.
    static RectT<float> UI_TextRectStatic(RectT<float> const& bounds, ControlAlignment alignment,
        wchar_t const* text, wchar_t const* label, float fontSize,
        drawbot::SupplierInterface const* supplier, boost::intrusive_ptr<ui::Theme> theme,
        RectT<float>* textRect, RectT<float>* labelRect, wchar_t const* fontStyle,
        float labelSpacing);

    static void Draw(DrawHotTextParameters const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    bool UI_HitTest(PointT<float> const& point) const override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoCursor(
        ui::UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers) override;
    bool UI_InvalidateOnMouseOverChange(bool) const override { return !IsDisabled(); }
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const override;
    void measure(orrivan::extents_t& extents) override;

    // AccessibleObject
    bool Acc_GetValue(UTF16String& value) const override;

    // UI_TextControlBase
    void SetLabelText(UTF16String const& label) override { SetTextLabel(label.c_str()); }
    UTF16String GetLabelText() const override { return mLabel; }
    RectT<float> GetLabelTextRect() const override { return UI_GetLocalRectF(false); }
    float GetFontSize() const override { return GetThemeFontSize(GetFontSizeId()); }
    void SetFontStyleName(UTF16String const& style) override { SetFontStyle(style); }
    UTF16String GetFontStyleName() const override { return mFontStyle; }
    void SetTextTruncation(drawbot::TextTruncation mode) override { mTruncation = mode; }
    drawbot::TextTruncation GetTextTruncation() const override { return mTruncation; }
    void TextControlPropertyChanged() override { UI_InvalidateAll(); }

    using UI_InteractiveControlView::SetCustomFontSize;
    virtual void SetCustomFontSize(float size) { SetCustomFontSize(GetFontSizeId(), size); }
    virtual RectT<float> GetTextDrawableRect() const { return UI_GetLocalRectF(false); }

protected:
    friend class DrawHotTextParameters;

    // As UI_TextRectStatic, with the gap that a label has by itself
    RectT<float> UI_TextRect(RectT<float>* textRect, RectT<float>* labelRect) const;

private:
    RectT<float> GetTextRect_(drawbot::SupplierInterface const* supplier, RectT<float>* textRect,
        RectT<float>* labelRect) const;

    ControlAlignment mAlignment = kAlignStart;
    UTF16String mText;
    UTF16String mLabel;
    float mLabelSpacing = 0;
    UTF16String mFontStyle;
    drawbot::TextTruncation mTruncation = drawbot::kTruncateNone;
};

} // namespace zylui::controls
