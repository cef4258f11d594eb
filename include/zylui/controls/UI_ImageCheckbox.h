#pragma once

#include "zylui/controls/UI_Checkbox.h"

namespace zylui::drawbot {
class ImageInterface;
}

namespace zylui::controls {

class DrawImageCheckboxParams;

// A check box that shows a picture from its owner: in a well beside its label, or on a button face
// that is down while the box is on. All of it can be hit.
class ZYLUI_API UI_ImageCheckbox : public UI_Checkbox {
public:
    void SetImageSupplyFunction(ui::ConstMessageCallback function); // gets UI_PictureSupplyMessage
    UTF8String const& GetImageBaseName() const { return mImageBaseName; } // for hosts
    void SetImageBaseName(UTF8String const& name) { mImageBaseName = name; }
    bool GetDrawsLikeAButton() const { return mDrawsLikeAButton; }
    void SetDrawsLikeAButton(bool likeAButton);

    // Each frame that the box is given shrinks to its picture.
    void SetFitImageSize(bool fit) { mFitImageSize = fit; }

    static void Draw(DrawImageCheckboxParams const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    bool UI_HitTest(PointT<float> const& point) const override;
    void UI_SetLocalRectF(RectT<float> const& frame) override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

protected:
    friend class DrawImageCheckboxParams;
    template <class Control> friend class LikeAButtonDrawer;

    drawbot::ImageInterface const* GetImage() const; // null without one

private:
    ui::ConstMessageCallback mImageSupply;
    UTF8String mImageBaseName;
    bool mDrawsLikeAButton = false;
    bool mFitImageSize = true;
};

} // namespace zylui::controls
