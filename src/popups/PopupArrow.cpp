#include "PopupArrow.h"

#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/themes/Theme.h"

namespace zylui::controls {

using namespace drawbot;

namespace {

constexpr float kArrowLength = 5;

struct Triangle {
    PointT<float> first, second, last;

    PathP GetPath(SupplierInterface const* supplier, float dy) const
    {
        PathP path(supplier);
        path->MoveTo(OffsetPointY(first, dy));
        path->LineTo(OffsetPointY(second, dy));
        path->LineTo(OffsetPointY(last, dy));
        path->ClosePath();
        return path;
    }
};

Triangle GetTriangle(RectT<float> const& area, bool pointsRight)
{
    auto const getTop = [&](float height) {
        auto const top = zylcore::geom::RoundToInt(area.Top() + (area.Height() - height) / 2);
        return static_cast<float>(top);
    };
    float const right = area.Right() - (area.Width() - kPopupArrowWidth) / 2;
    if (pointsRight) {
        float const left = right - kArrowLength;
        float const top = getTop(kPopupArrowWidth);
        return {{right, area.GetCenter().y}, {left, top}, {left, top + kPopupArrowWidth}};
    }
    float const top = getTop(kArrowLength);
    return {{right, top}, {right - kPopupArrowWidth, top},
        {right - kPopupArrowWidth / 2, top + kArrowLength}};
}

} // namespace

float GetPopupArrowShadowOffset(ui::Theme const& theme)
{
    return theme.GetIconType() == ui::kIconsForLightTheme ? 2.f : -1.f;
}

void DrawPopupTriangle(Drawbot* drawbot, RectT<float> const& area, bool pointsRight,
    PopupArrowColors const& colors, float shadowOffset)
{
    Triangle const arrow = GetTriangle(area, pointsRight);
    SupplierInterface const* const supplier = drawbot->GetSupplier();
    drawbot->GetSurface()->FillPath(
        BrushP(supplier, colors.shadow), arrow.GetPath(supplier, shadowOffset), kFillWinding);
    utils::HandleGradient(drawbot, arrow.GetPath(supplier, 0), arrow.last,
        {arrow.last.x, arrow.first.y}, colors.tip, colors.back);
}

void DrawPopupDivider(Drawbot* drawbot, RectT<float> const& rect, ColorRGBA const& color,
    ColorRGBA const& edgeColor, bool hasLastEdge)
{
    auto const [place, unit] = utils::FitToPixels(drawbot->GetSurface(), rect);
    RectT<float> line = place;
    line.SetWidth(unit);
    for (ColorRGBA const* const each : {&edgeColor, &color, &edgeColor}) {
        drawbot->GetSurface()->PaintRect(*each, line);
        line.Offset(unit, 0);
        if (each == &color && !hasLastEdge)
            break;
    }
}

} // namespace zylui::controls
