#include "zylui/panels/ColorPickerSquareView.h"

#include "ColorChannels.h"
#include "ui/Cursor.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/panels/ColorPickerCaptures.h"

namespace zylui::sharedui {

ColorPickerSquareView::ColorPickerSquareView(bool isCustomControl, float height, float width)
    : ColorPickerGradientView("$$$/zylui/sharedui/ColorPicker/SquareName=Color Field", {256, 256},
        /*border=*/2, isCustomControl, {width, height})
{
    SetColor({0, 1});
}

ColorPickerAxes ColorPickerSquareView::GetAxes_() const
{
    return kSquareAxes[GetMode()];
}

boost::intrusive_ptr<ui::InputCapture> ColorPickerSquareView::NewCapture_(
    ui::MouseEvent const& press)
{
    return new ColorPickerSquareCapture(this, press);
}

void ColorPickerSquareView::UI_Draw(drawbot::Drawbot* drawbot) const
{
    constexpr float kRadius = 5.25f;

    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    RectT<float> const picture = DrawGradient_(/*frameWidth=*/1, drawbot);

    // The ring shows on every colour, and ends at the edge.
    utils::ClipToRect(picture, drawbot);
    double const luminance = 0.299 * GetChannel_(kColorPickerRed)
        + 0.587 * GetChannel_(kColorPickerGreen) + 0.114 * GetChannel_(kColorPickerBlue);
    drawbot::PathP ring(drawbot->GetSupplier());
    ring->AddArc(GetMarker_(), kRadius, 0, 360);
    utils::StrokePath(drawbot, ring, {luminance >= 0.5 ? 0.f : 1.f, IsDisabled() ? 0.25f : 1}, 1);
}

bool ColorPickerSquareView::ShowCursor_() const
{
    return ui::DisplayCursor(ui::kSmallRingCursor);
}

bool ColorPickerSquareView::UI_DoCursor(
    ui::UI_Node* target, PointT<float> const& point, Flags<unsigned char>)
{
    return target == this && !IsDisabled()
        && InsetRect(UI_GetLocalRectF(false), GetBorder()).ContainsHalfOpen(point) && ShowCursor_();
}

} // namespace zylui::sharedui
