#pragma once

#include "zylui/popups/DrawPopupParameters.h"

namespace zylui::controls {

class UI_PicturePopup;

class ZYLUI_API DrawPicturePoppupParameters : public DrawPopupParameters {
public:
    DrawPicturePoppupParameters() = default;
    explicit DrawPicturePoppupParameters(UI_PicturePopup const* popup);

    // DrawPopupParameters
    void SetDefaults() override { mPicture = Picture_(); }

    drawbot::ImageInterface const* GetImage() const { return mPicture.image; } // borrowed
    void SetImage(drawbot::ImageInterface const* image) { mPicture.image = image; }
    bool GetDrawArrow() const { return mPicture.drawArrow; }
    void SetDrawArrow(bool draw) { mPicture.drawArrow = draw; }
    PointT<float> GetScale() const { return mPicture.scale; }
    void SetScale(PointT<float> scale) { mPicture.scale = scale; }
    bool GetAlwaysLightTheme() const { return mPicture.alwaysLightTheme; }
    void SetAlwaysLightTheme(bool always) { mPicture.alwaysLightTheme = always; }

private:
    struct Picture_ {
        drawbot::ImageInterface const* image = nullptr;
        bool drawArrow = true;
        PointT<float> scale;
        bool alwaysLightTheme = false;
    };

    Picture_ mPicture;
};

} // namespace zylui::controls
