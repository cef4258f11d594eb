#pragma once

#include "zylui/controls/DrawButtonFace.h"

namespace zylui::drawbot {
class SupplierInterface;
}

namespace zylui::controls {

// The triangle of a button that opens something: it points down while that is open, else to the
// right. Its left edge is at the offset.
class ZYLUI_API DrawTrianglePicture : public DrawButtonFace {
public:
    static constexpr int kTurnSteps_ = 5;

    // While it turns away from there, `elapsed` says for how long it has, in seconds. At rest that
    // is negative.
    DrawTrianglePicture(drawbot::SupplierInterface const* supplier, PointT<float> const& scale,
        bool isPressed, double elapsed, double duration, bool open);

    // DrawButtonFace
    void Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const& offset,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
        ColorChangeMap const* colorChangeMap) const override;

private:
    PointT<float> mScale;
    bool mOpen;
    float mAngle; // in degrees
};

} // namespace zylui::controls
