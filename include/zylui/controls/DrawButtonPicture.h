#pragma once

#include "zylui/controls/DrawButtonFace.h"

namespace zylui::drawbot {
class ImageInterface;
}

namespace zylui::controls {

// A borrowed picture in the middle of any button's face, moved by the offset. A negative scale
// mirrors it.
class ZYLUI_API DrawButtonPicture : public DrawButtonFace {
public:
    DrawButtonPicture(PointT<float> const& scale, drawbot::ImageInterface const* image)
        : mScale(scale)
        , mImage(image)
    {
    }

    void SetAlpha(float alpha) { mAlpha = alpha; }

    // DrawButtonFace
    void Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const& offset,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
        ColorChangeMap const* colorChangeMap) const override;

private:
    PointT<float> mScale;
    drawbot::ImageInterface const* mImage;
    float mAlpha = 1;
};

// Likewise beside a label: its left edge is at the offset.
class ZYLUI_API DrawPTButtonPicture : public DrawButtonFace {
public:
    DrawPTButtonPicture(PointT<float> const& scale, drawbot::ImageInterface const* image)
        : mScale(scale)
        , mImage(image)
    {
    }

    // DrawButtonFace
    void Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const& offset,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
        ColorChangeMap const* colorChangeMap) const override;

private:
    PointT<float> mScale;
    drawbot::ImageInterface const* mImage;
};

} // namespace zylui::controls
