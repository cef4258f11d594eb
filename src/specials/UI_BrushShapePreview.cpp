#include "zylui/specials/UI_BrushShapePreview.h"

#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/ShapeHelpers.h"

#include <cmath>

namespace zylui::controls {

using namespace drawbot;

UI_BrushShapePreview::UI_BrushShapePreview(double angle, double roundness, double diameter,
    double angleVariation, double roundnessVariation, double diameterVariation, bool showVariation)
    : mAngle(angle)
    , mRoundness(roundness)
    , mDiameter(diameter)
    , mAngleVariation(angleVariation)
    , mRoundnessVariation(roundnessVariation)
    , mDiameterVariation(diameterVariation)
    , mShowVariation(showVariation)
{
    UI_SetNodeID("UI_BrushShapePreview");
    UI_SetClipToSelfEnabled(true);
}

void UI_BrushShapePreview::SetScaleChangedNotifyFunction(ScaleChangedFunction const& function)
{
    mScaleChanged = function;
}

// Painting

void UI_BrushShapePreview::UI_Draw(Drawbot* drawbot) const
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this); // the owner hears of the scale
    RectT<float> const bounds = UI_GetLocalRectF(false);
    if (mShowBorder)
        utils::DrawOutline(drawbot, bounds, GetThemeColor(ui::kColorBrushFrame));
    auto const [frame, unit] = utils::FitToPixels(drawbot->GetSurface(), bounds);
    utils::DrawRect(drawbot, InsetRect(frame, unit), GetThemeColor(ui::kColorBrushBackground));

    mScale = ComputeScale(
        mDiameter + std::abs(mDiameterVariation), {bounds.Width() / 3, bounds.Height()});
    CallFunction(mScaleChanged, mScale);

    PointT<float> const center = bounds.GetCenter();
    DrawShape(center.x, center.y, mRoundness, mAngle, mDiameter, mScale,
        GetThemeColor(ui::kColorBrushTip), drawbot);
    if (!mShowVariation)
        return;
    for (int const side : {-1, 1})
        DrawShape(center.x + side * bounds.Width() / 3, center.y,
            mRoundness + side * mRoundnessVariation, mAngle + side * mAngleVariation,
            mDiameter + side * mDiameterVariation, mScale, GetThemeColor(ui::kColorBrushVariation),
            drawbot);
}

void UI_BrushShapePreview::DrawShape(double x, double y, double roundness, double angle,
    double diameter, double scale, ColorRGBA const& color, Drawbot* drawbot) const
{
    if (!(diameter > 0))
        return;
    SurfaceInterface* const surface = drawbot->GetSurface();
    ScSaveSurfaceState const saved(surface);
    surface->SetAntiAliasPolicy(kAntiAliasHigh);
    PointT<float> const center(static_cast<float>(x), static_cast<float>(y));
    MatrixT<float> turn(true);
    surface->Transform(turn.Rotate(static_cast<float>(-angle), center));

    auto const longAxis = static_cast<float>(diameter * scale);
    float const shortAxis = longAxis * static_cast<float>(std::clamp(roundness, 0., 100.) / 100);
    PathP ellipse;
    GetEllipsePath(drawbot->GetSupplier(),
        {center.x - longAxis / 2, center.y - shortAxis / 2, longAxis, shortAxis}, &ellipse);
    surface->FillPath(BrushP(drawbot->GetSupplier(), color), ellipse, kFillWinding);
}

// The largest half, quarter, eighth ... that fits
double UI_BrushShapePreview::ComputeScale(double needed, PointT<float> const& available) const
{
    constexpr double kMargins = 6;

    double const room = std::min(available.x, available.y) - kMargins;
    return room > 0 && needed > room ? std::ldexp(1, std::ilogb(room / needed)) : 1;
}

} // namespace zylui::controls
