#include "zylui/panels/ColorPickerSquareView.h"

#include "ColorChannels.h"
#include "ui/Cursor.h"
#include "zylcore/localization/Localizer.h"
#include "zylui/drawbot/DrawingUtils.h"

namespace zylui::sharedui {

ColorPickerSquareView::ColorPickerSquareView(bool isCustomControl, float height, float width)
    : ColorPickerGradientView({256, 256}, /*border=*/2, isCustomControl, {width, height})
{
}

ColorPickerAxes ColorPickerSquareView::GetAxes() const
{
    return kSquareAxes[GetMode()];
}

bool ColorPickerSquareView::Acc_GetName(UTF16String& name) const
{
    name = zylcore::config::Localizer::Get().Localize(
        "$$$/zylui/sharedui/ColorPicker/SquareName=Color Field");
    return true;
}

void ColorPickerSquareView::UI_Draw(drawbot::Drawbot* drawbot) const
{
    constexpr float kRadius = 5.25f;

    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    RectT<float> const picture = DrawGradient(/*frameWidth=*/1, drawbot);

    // The ring shows on every colour, and ends at the edge.
    utils::ClipToRect(picture, drawbot);
    double const luminance = 0.299 * GetChannel(kColorPickerRed)
        + 0.587 * GetChannel(kColorPickerGreen) + 0.114 * GetChannel(kColorPickerBlue);
    drawbot::PathP ring(drawbot->GetSupplier());
    ring->AddArc(GetMarker(), kRadius, 0, 360);
    drawbot->GetSurface()->StrokePath(
        drawbot::PenP(drawbot->GetSupplier(),
            drawbot::ColorRGBA(luminance >= 0.5 ? 0 : 1, IsDisabled() ? 0.25f : 1), 1),
        ring);
}

bool ColorPickerSquareView::ShowCursor() const
{
    return ui::DisplayCursor(ui::kSmallRingCursor);
}

bool ColorPickerSquareView::UI_DoCursor(
    ui::UI_Node* target, PointT<float> const& point, Flags<unsigned char>)
{
    return target == this && !IsDisabled()
        && InsetRect(UI_GetLocalRectF(false), GetBorder()).Contains(point) && ShowCursor();
}

} // namespace zylui::sharedui
