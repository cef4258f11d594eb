#pragma once

#include "zylui/controls/DrawButtonFace.h"
#include "zylui/drawbot/Drawbot.h"

namespace zylui::controls {

// Lets the surface draw in the units of a picture of that size, whose left edge has its middle at
// the point. A negative x scale mirrors it to the other side. False: it is too small to be seen.
bool TransformToPicture(drawbot::SurfaceInterface* surface, PointT<float> const& leftMiddle,
    float height, PointT<float> const& scale);

// A picture on the face of a button, in the middle of its height.
class DrawButtonPicture : public DrawButtonFace {
public:
    enum Place {
        kInTheMiddle, // moved by the offset
        kAtTheOffset,
    };

    DrawButtonPicture(
        drawbot::ImageInterface const* image, PointT<float> const& scale, float alpha, Place place)
        : mImage(image)
        , mScale(scale)
        , mAlpha(alpha)
        , mPlace(place)
    {
    }

    // DrawButtonFace
    void Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const& offset,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
        ColorChangeMap const* colorChangeMap) const override;

private:
    drawbot::ImageInterface const* mImage;
    PointT<float> mScale;
    float mAlpha;
    Place mPlace;
};

} // namespace zylui::controls
