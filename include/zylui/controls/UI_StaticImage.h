#pragma once

#include "zylui/controls/UI_ControlView.h"

namespace zylui::drawbot {
class ImageInterface;
}

namespace zylui::controls {

// A picture that it asks its owner for at each paint, in its own size: of a larger one, call
// UI_SetClipToSelfEnabled(true) to show only what fits. NotifyWhenChanged() gets a
// UI_ControlChangedMessage for each press on it.
class ZYLUI_API UI_StaticImage : public UI_ControlView {
public:
    UI_StaticImage()
    {
        UI_SetNodeID("UI_StaticImage");
        SetAccessibleRole(accessibility::kRoleGraphic);
    }

    // It gets a UI_PictureSupplyMessage.
    void SetImageSupplyFunction(ui::ConstMessageCallback supply) { SetLook_(supply, mImageSupply); }
    float GetAlpha() const { return mAlpha; }
    void SetAlpha(float alpha) { SetLook_(alpha, mAlpha); }
    UTF8String const& GetImageName() const { return mImageName; } // for hosts
    void SetImageName(UTF8String const& name) { mImageName = name; }
    PointT<float> GetImageOffset() const { return mImageOffset; } // for hosts
    void SetImageOffset(PointT<float> offset) { mImageOffset = offset; }

    // Null without one
    drawbot::ImageInterface const* GetImage() const { return GetSuppliedImage_(mImageSupply); }
    RectT<Long32> GetImageRect() const;

    static void Draw(drawbot::ImageInterface const& image, float alpha, drawbot::Drawbot* drawbot,
        PointT<float> topLeft);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

private:
    ui::ConstMessageCallback mImageSupply;
    float mAlpha = 1;
    UTF8String mImageName;
    PointT<float> mImageOffset;
};

} // namespace zylui::controls
