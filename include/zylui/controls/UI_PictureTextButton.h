#pragma once

#include "zylui/controls/DrawButtonPicture.h"
#include "zylui/controls/UI_TextButton.h"

namespace zylui::controls {

class DrawPictureTextButtonParameters;

// A push button with a picture, which it asks its owner for, beside its label. Idle, it shows no
// frame, unless SetDisplayBorderAlways(true). It tells of presses as UI_Button does.
class ZYLUI_API UI_PictureTextButton : public UI_TextButton {
public:
    enum Style_ : ULong32 {
        kStyleTextFirst = 1,
    };

    UI_PictureTextButton();

    // It gets a UI_PictureSupplyMessage.
    void SetImageSupplyFunction(ui::ConstMessageCallback supply) { SetLook_(supply, mImageSupply); }
    bool HasImageSupplyFunction() const { return mImageSupply != nullptr; }

    Flags<ULong32> GetStyle() const { return mStyle; }
    void SetStyle(Flags<ULong32> const& style) { SetLook_(style, mStyle); }
    float GetSpacingBetweenPictureAndText() const { return mSpacing; }
    void SetSpacingBetweenPictureAndText(float spacing) { SetLook_(spacing, mSpacing); }
    PointT<float> GetScale() const { return mScale; } // a negative x mirrors the picture
    void SetScale(PointT<float> const& scale) { SetLook_(scale, mScale); }
    float GetPictureVerticalOffset() const { return mPictureVerticalOffset; }
    void SetPictureVerticalOffset(float offset) { mPictureVerticalOffset = offset; }

    // Of picture and label together
    void SetImageAndTextAlignment(drawbot::TextAlignment alignment) { mAlignment = alignment; }
    // Moves a picture that comes first, and the label with it, to the left.
    void SetImageOffsetAdjustment(PointT<float> const& adjustment) { mAdjustment = adjustment; }

    static PointT<float> UI_GetRecommendedSize(drawbot::SupplierInterface const* supplier,
        drawbot::ImageInterface const* image, UTF16String const& text, float fontSize,
        float spacing);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const override;
    void measure(orrivan::extents_t& extents) override;

    // UI_TextControlBase
    RectT<float> GetLabelTextRect() const override;

    UTF8String const& GetImageBaseName() const { return mImageBaseName; } // only kept
    virtual void SetImageBaseName(UTF8String const& name) { mImageBaseName = name; }
    virtual RectT<Long32> GetImageRect() const;

protected:
    friend class DrawPictureTextButtonParameters;

    virtual void DrawPicture(
        DrawPictureTextButtonParameters const& params, drawbot::Drawbot* drawbot) const;

    // Null without one
    drawbot::ImageInterface const* GetImage() const { return GetSuppliedImage_(mImageSupply); }
    void ComputeTextAndImageOffsets(PointT<float>& text, PointT<float>& image) const;

private:
    float GetLabelWidth_() const;

    Flags<ULong32> mStyle;
    float mSpacing = 2;
    float mPictureVerticalOffset = 0;
    PointT<float> mScale{1, 1};
    ui::ConstMessageCallback mImageSupply;
    UTF8String mImageBaseName;
    drawbot::TextAlignment mAlignment = drawbot::kTextCenter;
    PointT<float> mAdjustment;
};

} // namespace zylui::controls
