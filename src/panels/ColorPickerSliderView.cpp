#include "zylui/panels/ColorPickerSliderView.h"

#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/panels/ColorPickerCaptures.h"

namespace zylui::sharedui {

ColorPickerSliderView::ColorPickerSliderView(bool isCustomControl, float width, float height)
    : ColorPickerGradientView("$$$/zylui/sharedui/ColorPicker/SliderName=Color Slider", {18, 256},
        /*border=*/8, isCustomControl, {width, height})
{
    SetColor({0, 1});
}

boost::intrusive_ptr<ui::InputCapture> ColorPickerSliderView::NewCapture_(
    ui::MouseEvent const& press)
{
    return new ColorPickerSliderCapture(this, press);
}

void ColorPickerSliderView::UI_Draw(drawbot::Drawbot* drawbot) const
{
    constexpr float kTriangle = 4; // half as high as its base
    constexpr float kGap = 3; // between the gradient and a tip

    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    DrawGradient_(/*frameWidth=*/2, drawbot);

    drawbot::PenP const pen(drawbot->GetSupplier(), GetLineColor_(), 1.75f);
    // Where the gradient is a little wider, to end at whole pixels, the triangles stay in the view.
    RectT<float> const tips = InsetRect(UI_GetLocalRectF(false), GetBorder() - kGap);
    float const y = GetMarker_().y;
    for (float const towards : {1.f, -1.f}) {
        float const tip = towards > 0 ? tips.Left() : tips.Right();
        drawbot::PathP triangle(drawbot->GetSupplier());
        float const base = tip - towards * kTriangle;
        utils::FormPolygon(triangle, {{base, y - kTriangle}, {base, y + kTriangle}, {tip, y}});
        drawbot->GetSurface()->StrokePath(pen, triangle);
    }
}

} // namespace zylui::sharedui
