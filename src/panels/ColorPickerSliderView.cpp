#include "zylui/panels/ColorPickerSliderView.h"

#include "ColorChannels.h"
#include "zylcore/localization/Localizer.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/panels/UI_ColorPickerControlsContainer.h"

namespace zylui::sharedui {

using zylcore::geom::Clamp;

ColorPickerSliderView::ColorPickerSliderView(bool isCustomControl, float width, float height)
    : ColorPickerGradientView({18, 256}, /*border=*/8, isCustomControl, {width, height})
{
}

// Hues show at full strength, whatever the colour.
ColorPickerGradientView::Runs ColorPickerSliderView::GetRuns() const
{
    if (GetMode() == kColorPickerHue)
        return {RunDown(kColorPickerHue), {1, 0, 0}, {1, 0, 0}};
    int const first = IsHSB(GetMode()) ? kColorPickerHue : kColorPickerRed;
    Runs runs;
    for (int i = 0; i < 3; ++i)
        runs[i] = first + i == GetMode() ? RunDown(first + i) : Keep(first + i);
    return runs;
}

PointT<float> ColorPickerSliderView::Confine(PointT<float> const& point) const
{
    RectT<float> const inside = InsetRect(UI_GetLocalRectF(false), GetBorder());
    return {0, Clamp(inside.Top(), point.y, inside.Bottom() - 1)};
}

void ColorPickerSliderView::Pick(
    UI_ColorPickerControlsContainer& panel, PointT<float> const& point) const
{
    panel.Pick(&UI_ColorPickerControlsContainer::SetSliderViewCoords, point);
}

bool ColorPickerSliderView::Acc_GetName(UTF16String& name) const
{
    name = zylcore::config::Localizer::Get().Localize(
        "$$$/zylui/sharedui/ColorPicker/SliderName=Color Slider");
    return true;
}

void ColorPickerSliderView::UI_Draw(drawbot::Drawbot* drawbot) const
{
    constexpr float kTriangle = 4; // half as high as its base
    constexpr float kGap = 3; // between the picture and a tip

    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    RectT<float> const picture = DrawGradient(/*frameWidth=*/2, drawbot);

    drawbot::PenP const pen(drawbot->GetSupplier(), GetLineColor(), 1.75f);
    float const y = GetMarker().y;
    for (float const towards : {1.f, -1.f}) {
        float const tip = towards > 0 ? picture.Left() - kGap : picture.Right() + kGap;
        drawbot::PathP triangle(drawbot->GetSupplier());
        triangle->MoveTo(PointT<float>(tip - towards * kTriangle, y - kTriangle));
        triangle->LineTo(PointT<float>(tip - towards * kTriangle, y + kTriangle));
        triangle->LineTo(PointT<float>(tip, y));
        triangle->ClosePath();
        drawbot->GetSurface()->StrokePath(pen, triangle);
    }
}

} // namespace zylui::sharedui
