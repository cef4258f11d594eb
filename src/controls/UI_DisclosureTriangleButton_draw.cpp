#include "DrawButtonPicture.h"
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

class DrawTrianglePicture : public DrawButtonFace {
public:
    DrawTrianglePicture(PointT<float> const& scale, bool open, float angle)
        : mScale(scale)
        , mOpen(open)
        , mAngle(angle)
    {
    }

    void Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const& offset,
        Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
        ColorChangeMap const*) const override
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
            BrushP(drawbot->GetSupplier(), GetTriangleColor(state, ui::ThemeOrDefault(theme))),
            path, kFillWinding);
    }

private:
    PointT<float> mScale;
    bool mOpen;
    float mAngle;
};

} // namespace

void UI_DisclosureTriangleButton::DrawPicture(
    DrawPictureTextButtonParameters const& params, Drawbot* drawbot) const
{
    // Until the owners have heard of it, the value is the one from before the press.
    bool const open = GetValue() == kButtonOn;
    double const elapsed = GetAnimationTime();
    float step =
        elapsed < 0 ? 0 : static_cast<float>(std::floor(elapsed / mTwirlDuration * kTwirlSteps_));
    if (mHasTold && elapsed >= 0)
        step = kTwirlSteps_ - step; // towards that value, not away from it
    float const quarterTurn = open ? -90 : 90;

    DrawTrianglePicture const triangle(params.GetScale(), open, quarterTurn * step / kTwirlSteps_);
    DrawWithFace_(params, triangle, drawbot);
}

} // namespace zylui::controls
