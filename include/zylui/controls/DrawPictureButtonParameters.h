#pragma once

#include "zylui/controls/DrawButtonParameters.h"

namespace zylui::drawbot {
class ImageInterface;
}

namespace zylui::controls {

class UI_PictureButton;

class ZYLUI_API DrawPictureButtonParameters : public DrawButtonParameters {
public:
    DrawPictureButtonParameters() = default;
    explicit DrawPictureButtonParameters(UI_PictureButton const* button);

    // DrawButtonParameters
    void SetDefaults() override { mPicture = {}; }

    drawbot::ImageInterface const* GetImage() const { return mPicture.image; } // borrowed
    void SetImage(drawbot::ImageInterface const* image) { mPicture.image = image; }
    PointT<float> GetScale() const { return mPicture.scale; }
    void SetScale(PointT<float> scale) { mPicture.scale = scale; }
    float GetAlpha() const { return mPicture.alpha; }
    void SetAlpha(float alpha) { mPicture.alpha = alpha; }

private:
    struct {
        drawbot::ImageInterface const* image = nullptr;
        PointT<float> scale;
        float alpha = 1;
    } mPicture;
};

} // namespace zylui::controls
