#include "SuppliedPicture.h"
#include "zylui/controls/ControlTypes.h"
#include "zylui/controls/DrawPictureTextButtonParameters.h"
#include "zylui/controls/UI_DisclosureTriangleButton.h"
#include "zylui/themes/DefaultTheme.h"

#include <cmath>

namespace zylui::controls {

using namespace drawbot;

namespace {

constexpr float kBoxSize = 14;
constexpr PointT<float> kClosed[] = {{4, 3}, {10, 7}, {4, 11}};
constexpr PointT<float> kOpen[] = {{3, 5}, {11, 5}, {7, 11}};

ColorRGBA GetTriangleColor(Flags<ULong32> state, ui::Theme const& theme)
{
    bool const focused = state.IsSet(kControlStateFocused);
    if (state.IsSet(kControlStateDisabled))
        return theme.GetColor(ui::kColorButtonLabelDisabled);
    if (state.IsSet(kControlStateRollover))
        return theme.GetColor(focused ? ui::kColorFocusRing : ui::kColorButtonLabelRollover);
    if (!focused)
        return theme.GetColor(ui::kColorButtonLabel);
    ColorRGBA color = theme.GetColor(ui::kColorFocusRing);
    color.SetAlpha(theme.GetColor(ui::kColorTriangleFocusOpacity).GetAlpha());
    return color;
}

} // namespace

DrawTrianglePicture::DrawTrianglePicture(SupplierInterface const*, PointT<float> const& scale,
    bool /*isPressed*/, double elapsed, double duration, bool open)
    : mScale(scale)
    , mOpen(open)
{
    bool const turns = elapsed >= 0 && elapsed < duration;
    float const quarterTurn = open ? -90 : 90;
    mAngle = turns ? quarterTurn * static_cast<float>(std::floor(elapsed / duration * kTurnSteps_))
            / kTurnSteps_
                   : 0;
}

void DrawTrianglePicture::Draw(Flags<ULong32> state, RectT<float> const& rect,
    PointT<float> const& offset, Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
    ColorChangeMap const*) const
{
    SurfaceInterface* const surface = drawbot->GetSurface();
    ScSaveSurfaceState const saved(surface);
    PointT<float> const leftMiddle(offset.x, offset.y + rect.GetCenter().y);
    if (!TransformToPicture(surface, leftMiddle, kBoxSize, mScale))
        return;
    MatrixT<float> turn(true);
    turn.Rotate(mAngle, kBoxSize / 2, kBoxSize / 2);
    surface->Transform(turn);

    PathP path(drawbot->GetSupplier());
    auto const& corners = mOpen ? kOpen : kClosed;
    path->MoveTo(corners[0]);
    path->LineTo(corners[1]);
    path->LineTo(corners[2]);
    path->ClosePath();
    surface->SetAntiAliasPolicy(kAntiAliasHigh);
    surface->FillPath(
        BrushP(drawbot->GetSupplier(), GetTriangleColor(state, ui::ThemeOrDefault(theme))), path,
        kFillWinding);
}

void UI_DisclosureTriangleButton::DrawPicture(
    DrawPictureTextButtonParameters const& params, Drawbot* drawbot) const
{
    // It turns away from the value before the press, which is the present one until the owners have
    // heard of it.
    double const elapsed = GetAnimationTime();
    bool const isNewValue = !TellsLater_() && elapsed >= 0;
    bool const open = (GetValue() == kButtonOn) != isNewValue;
    DrawWithFace_(params,
        DrawTrianglePicture(UI_GetDrawSupplier(), params.GetScale(), IsButtonCaptured(), elapsed,
            mTwirlDuration, open),
        drawbot);
}

} // namespace zylui::controls
