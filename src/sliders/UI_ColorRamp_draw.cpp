#include "zylui/drawbot/ColorManagement.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/sliders/DrawColorRampParameters.h"
#include "zylui/sliders/DrawSliderThumbParameters.h"
#include "zylui/sliders/RampImages.h"
#include "zylui/sliders/UI_ColorRamp.h"

namespace zylui::controls {

using drawbot::Drawbot;

DrawColorRampParameters::DrawColorRampParameters(UI_ColorRamp const* ramp)
    : DrawSliderParameters(ramp)
    , mGradient(ramp->mGradient)
{
    RectT<float> const track = ramp->GetTrackRect_();
    mGlobalOffset =
        ramp->UI_LocalToGlobal(RectToWholePixels(track, zylcore::geom::PixelRounding::kOutward))
            .GetOrigin();
    SetSlideableRectFR(track);
    SetSliderDirection(ramp->IsHorizontal() ? kSliderPointsUp : kSliderPointsRight);
}

void UI_ColorRamp::UI_Draw(Drawbot* drawbot) const
{
    DrawColorRampParameters params(this);
    params.SetZeroPoint(GetZeroPoint());
    params.SetBorderColor(
        GetThemeColor(UI_GetColorFromChangeMap(ui::kColorStrongOutline, &GetColorChangeMap())));
    if (!mGradient)
        params.SetGradient(new GrayscaleRampImage(IsVertical(), /*inverted=*/false));
    DrawSlider(params, drawbot);
    if (IsValueKnown())
        DrawThumb(drawbot);
    for (std::size_t i = 0; i < ChildSize(); ++i) {
        if (ChildGet(i) != GetSliderThumb())
            UI_DispatchDrawToChild(ChildGet(i).get(), drawbot);
    }
}

void UI_ColorRamp::DrawThumb(Drawbot* drawbot) const
{
    ColorChangeMap colors = GetColorChangeMap(); // what the host replaced stays so
    if (mThumbColor != 0) {
        ui::UI_Color const own =
            mThumbColor == 1 ? ui::kColorRampThumbDark : ui::kColorRampThumbLight;
        for (ui::UI_Color const shade : {ui::kColorSliderThumbOutline, ui::kColorSliderThumbFace}) {
            colors.emplace(shade, own);
            colors.emplace(shade + 1, own);
        }
    }
    DrawSliderThumbParameters params;
    params.SetControlState(GetControlState(/*forDrawing=*/true));
    params.SetSliderDirection(IsHorizontal() ? kSliderPointsUp : kSliderPointsRight);
    params.SetRectF(GetThumbRect());
    params.SetTheme(UI_GetCurrentTheme());
    params.SetColorChangeMap(&colors);
    UI_Slider::DrawThumb(params, drawbot);
}

void UI_ColorRamp::DrawSlider(DrawColorRampParameters const& params, Drawbot* drawbot)
{
    // The lines run through the places where the tip of the thumb stands, which the frame touches.
    bool const horizontal = IsHorizontalSliderDirection(params.GetSliderDirection());
    RectT<float> const& track = params.GetSlideableRectFR();
    RectT<float> const outline = horizontal
        ? RectT<float>(track.Left() - 0.5f, track.Top(), track.Width() + 1, track.Height() + 1)
        : RectT<float>(track.Left() - 1, track.Top() - 0.5f, track.Width() + 1, track.Height() + 1);
    auto const [frame, unit] = utils::FitToPixels(drawbot->GetSurface(), outline);
    RectT<float> const inside = InsetRect(frame, unit);
    if (inside.IsEmpty())
        return;

    bool const known = !params.GetValueUnknown();
    if (known && params.GetGradient())
        PaintColorManagedImage(*drawbot, inside, params.GetGlobalOffset(), params.GetGradient());
    bool const showsFocus = !known && params.IsFocused(); // which the thumb does otherwise
    utils::DrawOutline(drawbot, frame,
        showsFocus ? params.GetColor(ui::kColorSliderThumbFocus) : params.GetBorderColor(), 0,
        utils::kAllEdges, 1);
    if (!known)
        return;

    auto const drawLine = [&, &inside = inside, &unit = unit](float place, float part) {
        RectT<float> line = horizontal
            ? RectT<float>(outline.Left() + track.Width() * place,
                inside.Bottom() - inside.Height() * part, 1, inside.Height() * part)
            : RectT<float>(
                inside.Left(), outline.Top() + track.Height() * place, inside.Width() * part, 1);
        line = utils::FitToPixels(drawbot->GetSurface(), line).rect;
        utils::DrawRect(drawbot, horizontal ? line.SetWidth(unit) : line.SetHeight(unit),
            params.GetBorderColor());
    };
    if (params.GetZeroPoint() > 0)
        drawLine(params.GetZeroPoint(), 1);
    for (float const tick : params.GetTicks()) {
        if (tick > 0 && tick < 1) // the frame marks the ends
            drawLine(tick, 0.5f);
    }
}

} // namespace zylui::controls
