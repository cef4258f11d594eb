#pragma once

#include "zylui/controls/UI_Button.h"
#include "zylui/controls/UI_TextControlBase.h"

namespace zylui::controls {

// A button that looks like a link. It tells of presses as UI_Button does.
class ZYLUI_API UI_HotTextButton : public UI_Button, public UI_TextControlBase {
public:
    UI_HotTextButton();

    UTF16String GetText() const { return mText; }
    void SetText(wchar_t const* text) { SetLook_(UTF16String(text), mText); }

    static PointT<float> UI_GetRecommendedSize(drawbot::SupplierInterface const* supplier,
        boost::intrusive_ptr<ui::Theme> theme, UTF16String const& text, float fontSize);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoCursor(
        ui::UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers) override;
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const override;
    void measure(orrivan::extents_t& extents) override;

    // UI_TextControlBase
    UTF16String GetLabelText() const override { return mText; }
    RectT<float> GetLabelTextRect() const override { return UI_GetLocalRectF(false); }
    float GetFontSize() const override { return GetThemeFontSize(GetFontSizeId()); }
    void SetTextTruncation(drawbot::TextTruncation mode) override { SetLook_(mode, mTruncation); }
    drawbot::TextTruncation GetTextTruncation() const override { return mTruncation; }
    void TextControlPropertyChanged() override { UI_InvalidateAll(); }

    using UI_Button::SetCustomFontSize;
    virtual void SetCustomFontSize(float size) { SetCustomFontSize(GetFontSizeId(), size); }
    virtual PointT<float> UI_GetRecommendedSize(drawbot::SupplierInterface const* supplier) const;

private:
    UTF16String mText;
    drawbot::TextTruncation mTruncation = drawbot::kTruncateEndEllipsis;
};

} // namespace zylui::controls
