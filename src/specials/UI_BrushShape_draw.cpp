#include "zylui/controls/DrawParameters.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/specials/UI_BrushShape.h"

#include <cmath>

namespace zylui::controls {

using namespace drawbot;

namespace {

constexpr double kRadians = 3.14159265358979323846 / 180;
constexpr float kQuestionMarkSize = 10;

// A way on the screen; angles are counterclockwise from the right.
PointT<float> GetWay(double angle, double length)
{
    return {static_cast<float>(std::cos(angle * kRadians) * length),
        static_cast<float>(-std::sin(angle * kRadians) * length)};
}

void AddLine(PathP& path, PointT<float> const& from, PointT<float> const& to)
{
    path->MoveTo(from);
    path->LineTo(to);
}

} // namespace

void UI_BrushShape::UI_Draw(Drawbot* drawbot) const
{
    constexpr double kBarbAngle = 30;
    constexpr double kGuideBeyondHandle = 8;
    constexpr float kHandleRadius = 2.5f;
    ColorRGBA const black(0, 1);

    if (IsDisabled())
        return;
    SurfaceInterface* const surface = drawbot->GetSurface();
    SupplierInterface const* const supplier = drawbot->GetSupplier();
    ScSaveSurfaceState const saved(surface);
    surface->SetAntiAliasPolicy(kAntiAliasHigh);

    RectT<float> const bounds = UI_GetLocalRectF(false);
    utils::DrawRect(drawbot, utils::FitToPixels(surface, bounds).rect, ColorRGBA(1, 1));
    bool const isFocused = DrawParameters(this).IsFocused();
    if (mShowBorder || isFocused)
        utils::DrawOutline(drawbot, bounds, isFocused ? GetThemeColor(ui::kColorFocusRing) : black);
    auto const drawQuestionMark = [&](PointT<float> const& place, float fontSize) {
        utils::DrawString(drawbot, GetThemeFontName(0), black, L"?",
            {place.x, place.y, kQuestionMarkSize, kQuestionMarkSize}, fontSize, kTextLeft,
            kTruncateEndEllipsis, /*displayMnemonics=*/false, /*allowMnemonics=*/false,
            utils::kNoMnemonic, /*fontStyle=*/nullptr);
    };

    // The arrow along the long axis, and a line along the short one
    double const angle = mAngle.number;
    double const diameter = GetDiameter_();
    PointT<float> const center = GetCenter();
    PointT<float> const arrow = GetWay(angle, diameter * 7 / 16);
    PointT<float> const tip = center + arrow;
    PointT<float> const barb = tip - GetWay(angle - kBarbAngle, diameter / 10);
    double const shortAxis = std::floor((GetShortAxis_() + 4) / 8);
    PointT<float> const guide = GetWay(angle + 90, shortAxis + kGuideBeyondHandle);
    PathP lines(supplier);
    AddLine(lines, center - arrow, tip);
    AddLine(lines, tip, tip - GetWay(angle + kBarbAngle, diameter / 10));
    AddLine(lines, tip, barb);
    AddLine(lines, center - guide, center + guide);
    surface->StrokePath(PenP(supplier, ColorRGBA(0.5f, 1), 0.8f), lines);
    if (!mAngle.isKnown)
        drawQuestionMark({barb.x, barb.y - kQuestionMarkSize}, 12);

    PointT<float> const handle = GetWay(angle + 90, shortAxis);
    for (PointT<float> const& place : {center + handle, center - handle}) {
        PathP disc;
        GetEllipsePath(
            supplier, InsetRect(RectT<float>(place, PointT<float>()), -kHandleRadius), &disc);
        surface->FillPath(BrushP(supplier, black), disc, kFillWinding);
    }
    if (!mRoundness.isKnown)
        drawQuestionMark(center - handle + PointT<float>(5, 0), GetThemeFontSize(0));

    auto const halfLong = static_cast<float>(GetRadius());
    auto const halfShort = static_cast<float>(shortAxis);
    MatrixT<float> turn(true);
    surface->Transform(turn.Rotate(static_cast<float>(-angle), center));
    PathP ellipse;
    GetEllipsePath(supplier,
        {center.x - halfLong, center.y - halfShort, 2 * halfLong, 2 * halfShort}, &ellipse);
    surface->StrokePath(PenP(supplier, black, 1), ellipse);
}

} // namespace zylui::controls
