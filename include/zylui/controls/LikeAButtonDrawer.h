#pragma once

#include "zylui/controls/ControlTypes.h"
#include "zylui/controls/DrawButtonFace.h"
#include "zylui/drawbot/Drawbot.h"

#include <cmath>

namespace zylui::controls {

// Draws the picture that a control is supplied with in the middle of a button face. Lives for one
// paint of the control.
template <class Control> class LikeAButtonDrawer : public DrawButtonFace {
public:
    explicit LikeAButtonDrawer(Control const* control)
        : mControl(control)
    {
    }

    // DrawButtonFace
    void Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const& offset,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme>,
        ColorChangeMap const*) const override
    {
        drawbot::ImageInterface const* const image = mControl->GetImage();
        if (!image)
            return;
        PointT<float> const corner(
            std::floor((rect.Width() - static_cast<float>(image->GetWidth())) / 2),
            std::floor((rect.Height() - static_cast<float>(image->GetHeight())) / 2));
        float const opacity = state.IsSet(kControlStateDisabled)
            ? ui::Theme::Get().GetColor(ui::kColorDisabledOpacity).GetAlpha()
            : 1;
        drawbot::SurfaceInterface* const surface = drawbot->GetSurface();
        drawbot::ScSaveSurfaceState const saved(surface);
        surface->SetInterpolationPolicy(drawbot::kInterpolationLow);
        surface->DrawImage(*image, corner + offset, opacity);
    }

private:
    Control const* mControl;
};

} // namespace zylui::controls
