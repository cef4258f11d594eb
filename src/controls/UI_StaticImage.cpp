#include "zylui/controls/UI_StaticImage.h"

#include "SuppliedPicture.h"

namespace zylui::controls {

RectT<Long32> UI_StaticImage::GetImageRect() const
{
    return GetImageBounds(GetImage());
}

void UI_StaticImage::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (drawbot::ImageInterface const* const image = GetImage()) {
        float const dimming =
            UI_IsDisabled() ? GetThemeColor(ui::kColorDisabledOpacity).GetAlpha() : 1;
        Draw(*image, mAlpha * dimming, drawbot, {0, 0});
    }
    UI_Node::UI_Draw(drawbot);
}

void UI_StaticImage::Draw(drawbot::ImageInterface const& image, float alpha,
    drawbot::Drawbot* drawbot, PointT<float> topLeft)
{
    drawbot::SurfaceInterface* const surface = drawbot->GetSurface();
    drawbot::ScSaveSurfaceState const saved(surface);
    surface->SetInterpolationPolicy(drawbot::kInterpolationLow);
    surface->DrawImage(image, topLeft, alpha);
}

bool UI_StaticImage::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    bool const handled = UI_ControlView::UI_DoMouseEvent(target, event);
    return SendHoverOrPress_(event) || handled;
}

} // namespace zylui::controls
