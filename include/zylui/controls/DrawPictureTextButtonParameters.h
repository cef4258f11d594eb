#pragma once

#include "zylui/controls/DrawTextButtonParameters.h"

namespace zylui::drawbot {
class ImageInterface;
}

namespace zylui::controls {

class UI_PictureTextButton;

class ZYLUI_API DrawPictureTextButtonParameters : public DrawTextButtonParameters {
public:
    DrawPictureTextButtonParameters() = default;
    explicit DrawPictureTextButtonParameters(UI_PictureTextButton const* button);

    // DrawButtonParameters
    void SetDefaults() override;

    drawbot::ImageInterface const* GetImage() const { return mImage; } // borrowed
    void SetImage(drawbot::ImageInterface const* image) { mImage = image; }
    PointT<float> GetScale() const { return mScale; }
    void SetScale(PointT<float> scale) { mScale = scale; }

private:
    drawbot::ImageInterface const* mImage = nullptr;
    PointT<float> mScale;
};

} // namespace zylui::controls
