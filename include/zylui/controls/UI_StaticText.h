#pragma once

#include "zylui/controls/UI_TextControlBase.h"

namespace zylui::drawbot {
class ColorRGBA;
}

namespace zylui::controls {

class DrawStaticTextParameters;

// A label: one line that is cut to its rect, or with SetIsMultiline(true) text that wraps. It names
// the control beside it for assistive programs. Only the text itself can be hit;
// NotifyWhenChanged() gets a UI_ControlChangedMessage for each press on it.
class ZYLUI_API UI_StaticText : public UI_ControlView, public UI_TextControlBase {
public:
    UI_StaticText();

    static unsigned long long GetDefaultFontName() { return 0; } // a font of the theme

    UTF16String GetValue() const { return mValue; }
    void SetValue(wchar_t const* text) { SetValue(UTF16String(text)); }
    void SetValue(UTF16String const& text);
    ControlAlignment GetAlignment() const { return mAlignment; }
    void SetAlignment(ControlAlignment alignment) { SetLook_(alignment, mAlignment); }
    bool GetIsMultiline() const { return mMultiline; }
    void SetIsMultiline(bool multiline);
    bool GetTextHasShadow() const { return mHasShadow; }
    void SetTextHasShadow(bool hasShadow) { SetLook_(hasShadow, mHasShadow); }
    bool GetEnableControlEvents() const { return mEnableControlEvents; } // for hosts
    void SetEnableControlEvents(bool enable) { mEnableControlEvents = enable; }

    // Measuring also reports where the text ends, for layouts that line up colons.
    bool UI_GetEmitLabelGuide() const { return mEmitLabelGuide; }
    void UI_SetEmitLabelGuide(bool report) { mEmitLabelGuide = report; }

    drawbot::ColorRGBA const& GetTextColor() const;
    drawbot::ColorRGBA const& GetTextShadowColor() const;
    void SetCustomTextColor(drawbot::ColorRGBA const& color, bool whileDisabled);
    void ClearCustomTextColor(bool whileDisabled);

    float GetTextWidth() const; // 0 outside a window

    // Underlines this letter while mnemonics show: the one of the control that the label is for.
    void RegisterMnemonicForDisplay(std::size_t location);

    static void Draw(DrawStaticTextParameters const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    bool UI_HitTest(PointT<float> const& point) const override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const override;
    void measure(orrivan::extents_t& extents) override; // as one line, which the label becomes
    void measure_vertical(
        orrivan::extents_t& extents, orrivan::place_data_t const& placement) override;

    // AccessibleObject
    bool Acc_ProvidesNameForOthers() const override { return true; }
    bool Acc_ProvidesNameForSelf() const override { return true; }
    bool Acc_GetName(UTF16String& name) const override;

    // UI_TextControlBase
    void SetLabelText(UTF16String const& text) override { SetValue(text); }
    UTF16String GetLabelText() const override { return mValue; }
    RectT<float> GetLabelTextRect() const override { return UI_GetLocalRectF(false); }
    float GetFontSize() const override { return GetThemeFontSize(GetFontSizeId()); }
    void SetFontStyleName(wchar_t const* style) { SetFontStyleName(UTF16String(style)); }
    void SetFontStyleName(UTF16String const& style) override { SetKnownValue_(style, mFontStyle); }
    UTF16String GetFontStyleName() const override { return mFontStyle; }
    void SetTextTruncation(drawbot::TextTruncation mode) override { SetLook_(mode, mTruncation); }
    drawbot::TextTruncation GetTextTruncation() const override { return mTruncation; }
    void TextControlPropertyChanged() override { UI_InvalidateAll(); }

    using UI_ControlView::SetCustomFontSize;
    virtual void SetCustomFontSize(float size) { SetCustomFontSize(GetFontSizeId(), size); }

    // The smallest size that wrapped text needs at no more than the present width
    virtual PointT<float> UI_GetMinimumRecommendedSize(drawbot::Drawbot* drawbot) const;

protected:
    // UI_SubView
    RectT<Long32> GetPaintedRect_() const override;

    PointT<float> GetRecommendedSize_Helper(
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme, bool minimum) const;

private:
    static constexpr int kOverhang_ = 1; // how far letters may reach out of the label

    ControlAlignment mAlignment = kAlignStart;
    UTF16String mValue;
    UTF16String mFontStyle;
    bool mMultiline = false;
    drawbot::TextTruncation mTruncation = drawbot::kTruncateEndEllipsis;
    bool mHasShadow = false;
    bool mEnableControlEvents = false;
    bool mEmitLabelGuide = false;
};

} // namespace zylui::controls
