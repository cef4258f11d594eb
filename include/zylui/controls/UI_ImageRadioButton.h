#pragma once

#include "zylui/controls/UI_RadioButton.h"

namespace zylui::drawbot {
class ImageInterface;
}

namespace zylui::controls {

class DrawImageRadioParams;

// A radio button that shows a picture from its owner: in a well beside its label, or on a button
// face that is down while the button is on. All of it can be hit.
class ZYLUI_API UI_ImageRadioButton : public UI_RadioButton {
public:
    void SetImageSupplyFunction(ui::ConstMessageCallback function); // gets UI_PictureSupplyMessage
    UTF8String const& GetImageBaseName() const { return mImageBaseName; } // for hosts
    void SetImageBaseName(UTF8String const& name) { mImageBaseName = name; }
    bool GetDrawsLikeAButton() const { return mDrawsLikeAButton; }
    void SetDrawsLikeAButton(bool likeAButton);
    bool GetBorderLess() const { return mBorderLess; }
    void SetBorderLess(bool borderLess);

    // Each frame that the button is given shrinks to its picture and a margin.
    void SetFitImageSize(bool fit) { mFitImageSize = fit; }

    RectT<Long32> GetImageRect() const;

    static void Draw(DrawImageRadioParams const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    bool UI_HitTest(PointT<float> const& point) const override;
    void UI_SetLocalRectF(RectT<float> const& frame) override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

protected:
    friend class DrawImageRadioParams;
    template <class Control> friend class LikeAButtonDrawer;

    drawbot::ImageInterface const* GetImage() const; // null without one

private:
    ui::ConstMessageCallback mImageSupply;
    UTF8String mImageBaseName;
    bool mDrawsLikeAButton = false;
    bool mBorderLess = false;
    bool mFitImageSize = true;
};

} // namespace zylui::controls
