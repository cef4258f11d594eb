#pragma once

#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_RadioButton.h"

namespace zylui::drawbot {
class ImageInterface;
}

namespace zylui::controls {

// A check box or radio button that shows a picture from its owner: in a well beside its label, or
// on a button face that is down while the control is on. All of it can be hit. It tells of presses
// as its base does.
template <class Control> class ZYLUI_API UI_ImageToggleT : public Control {
public:
    void SetImageSupplyFunction(ui::ConstMessageCallback function); // gets UI_PictureSupplyMessage
    UTF8String const& GetImageBaseName() const { return mImageBaseName; } // only kept
    void SetImageBaseName(UTF8String const& name) { mImageBaseName = name; }
    bool GetDrawsLikeAButton() const { return mDrawsLikeAButton; }
    void SetDrawsLikeAButton(bool likeAButton) { this->SetLook_(likeAButton, mDrawsLikeAButton); }

    // Each frame that the control is given shrinks to its picture and the margin.
    void SetFitImageSize(bool fit) { mFitImageSize = fit; }

    using Control::UI_GetRecommendedSize;

    // UI_Node
    bool UI_HitTest(PointT<float> const& point) const override;
    void UI_SetLocalRectF(RectT<float> const& frame) override;
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const override;
    void measure(orrivan::extents_t& extents) override;

protected:
    explicit UI_ImageToggleT(float margin) // on both sides together
        : mMargin(margin)
    {
    }

    template <class T> friend class LikeAButtonDrawer;

    // On a button face with that outline, which is down while the control is on
    void DrawLikeAButton_(DrawButtonParameters params, bool isOn, drawbot::Drawbot* drawbot) const;

    // Null without one
    drawbot::ImageInterface const* GetImage() const
    {
        return this->GetSuppliedImage_(mImageSupply);
    }

private:
    PointT<float> FitToImage_(PointT<float> const& size) const; // with SetFitImageSize()

    // The well beside the label, or null for a picture alone
    drawbot::ImageInterface const* GetLabelledWell_(
        drawbot::SupplierInterface const* supplier) const;

    float mMargin;
    ui::ConstMessageCallback mImageSupply;
    UTF8String mImageBaseName;
    bool mDrawsLikeAButton = false;
    bool mFitImageSize = true;
};

extern template class UI_ImageToggleT<UI_Checkbox>;
extern template class UI_ImageToggleT<UI_RadioButton>;

} // namespace zylui::controls
