#include "zylui/drawbot/ShapeHelpers.h"

#include "Surroundings.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/themes/Theme.h"

#include <algorithm>

namespace zylui {

using namespace drawbot;
using zylcore::geom::RoundToInt;

void GetEllipsePath(SupplierInterface const* supplier, RectT<float> const& rect, PathP* path)
{
    constexpr float kCircle = 0.5522847498308f; // brings a Bezier curve next to a quarter of one

    PointT<float> const center = rect.GetCenter();
    float const x = rect.Width() / 2 * kCircle;
    float const y = rect.Height() / 2 * kCircle;
    PointT<float> const top(center.x, rect.Top());
    PointT<float> const right(rect.Right(), center.y);
    PointT<float> const bottom(center.x, rect.Bottom());
    PointT<float> const left(rect.Left(), center.y);

    path->Init(supplier);
    PathP& ellipse = *path;
    ellipse->MoveTo(top);
    ellipse->BezierTo(OffsetPointX(top, x), OffsetPointY(right, -y), right);
    ellipse->BezierTo(OffsetPointY(right, y), OffsetPointX(bottom, x), bottom);
    ellipse->BezierTo(OffsetPointX(bottom, -x), OffsetPointY(left, y), left);
    ellipse->BezierTo(OffsetPointY(left, -y), OffsetPointX(top, -x), top);
    ellipse->ClosePath();
}

void GetRoundedRectPath(
    SupplierInterface const* supplier, RectT<float> const& rect, float radius, PathP* path)
{
    path->Init(supplier);
    PathP& outline = *path;
    if (radius <= 0) {
        outline->AddRect(rect);
        return;
    }

    // The straight parts of the edges, which shrink to a point in a small rect.
    float const radiusX = std::min(radius, rect.Width() / 2);
    float const radiusY = std::min(radius, rect.Height() / 2);
    float const left = rect.Left() + radiusX;
    float const right = rect.Right() - radiusX;
    float const upper = rect.Top() + radiusY;
    float const lower = rect.Bottom() - radiusY;

    using Point = PointT<float>;
    float const x = radiusX / 2;
    float const y = radiusY / 2;
    outline->MoveTo(Point(left, rect.Top()));
    outline->LineTo(Point(right, rect.Top()));
    outline->BezierTo(
        Point(right + x, rect.Top()), Point(rect.Right(), upper - y), Point(rect.Right(), upper));
    outline->LineTo(Point(rect.Right(), lower));
    outline->BezierTo(Point(rect.Right(), lower + y), Point(right + x, rect.Bottom()),
        Point(right, rect.Bottom()));
    outline->LineTo(Point(left, rect.Bottom()));
    outline->BezierTo(
        Point(left - x, rect.Bottom()), Point(rect.Left(), lower + y), Point(rect.Left(), lower));
    outline->LineTo(Point(rect.Left(), upper));
    outline->BezierTo(
        Point(rect.Left(), upper - y), Point(left - x, rect.Top()), Point(left, rect.Top()));
    outline->ClosePath();
}

float GetFontBaseline(FontP const& font, RectT<float> const& rect)
{
    if (Surroundings::Get().PlacesTextsByFont()) {
        float const ascent = font->GetAscent();
        return rect.Top() + ascent + (rect.Height() - (ascent + font->GetDescent())) / 2;
    }
    float const size = font->GetSize();
    return static_cast<float>(RoundToInt(rect.Top() + size * 0.9f + (rect.Height() - size) * 0.5f));
}

void StrokeRect(Drawbot* drawbot, RectT<Long32> const& rect, ColorRGBA const& color, float width)
{
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasNone);
    PathP path(drawbot->GetSupplier());
    path->AddRect(rect);
    utils::StrokePath(drawbot, path, color, width);
}

void DrawTextWithRoundedRect(Drawbot& drawbot, RectT<float> const& rect, UTF16String const& text,
    float inset, bool highlighted)
{
    constexpr float kSideMargin = 10; // stays free beside the background
    constexpr float kPaddingX = 12;
    constexpr float kPaddingY = 4;
    constexpr float kRadius = 8;

    RectT<float> const area = InsetRect(rect, inset);
    float const available = area.Width() - 2 * (kSideMargin + kPaddingX);
    if (!(available > 0))
        return;

    SupplierInterface const* const supplier = drawbot.GetSupplier();
    FontP const font(supplier, ui::GetFontName(0).c_str(), nullptr, ui::GetFontSize(0));
    auto const roundUp = [](float size) { return static_cast<float>(RoundToInt(size + 0.5f)); };
    float const textWidth = roundUp(font->MeasureStringWidth(text.c_str(), -1));
    float const height = roundUp(font->MeasureMultiLineStringHeight(text.c_str(), available, -1));
    bool const fits = available >= textWidth;
    float const width = fits ? textWidth : available;
    auto const x = static_cast<float>(RoundToInt(area.Left() + (area.Width() - width) / 2));
    auto const y = static_cast<float>(RoundToInt(area.Top() + (area.Height() - height) / 2));

    PathP background;
    GetRoundedRectPath(supplier,
        {x - kPaddingX, y - kPaddingY, width + 2 * kPaddingX, height + 2 * kPaddingY}, kRadius,
        &background);
    utils::FillPath(&drawbot, background, ui::GetColor(ui::kColorBackTabEdge));
    drawbot.GetSurface()->DrawMultiLineString(
        BrushP(supplier, ui::GetColor(highlighted ? ui::kColorText : ui::kColorTextDisabled)), font,
        text.c_str(), {x, y, available, height}, fits ? kTextLeft : kTextCenter);
}

} // namespace zylui

namespace zylui::controls {

bool DrawOutlineBoxFrame(RectT<float> const& rect, float leftInset, float topInset,
    float rightInset, float bottomInset, RectT<float> const& labelRect, float radius,
    drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> const& theme)
{
    using namespace drawbot;
    SupplierInterface const* const supplier = drawbot->GetSupplier();
    SurfaceInterface* const surface = drawbot->GetSurface();
    ScSaveSurfaceState const saved(surface);

    PathP allButLabel(supplier);
    allButLabel->AddRect(InsetRect(rect.GetUnion(labelRect), -10.f));
    allButLabel->AddRect(labelRect);
    surface->Clip(allButLabel, kFillEvenOdd);

    auto const [outside, unit] = utils::FitToPixels(surface,
        RectT<float>(rect).InsetByEdges(leftInset + 1, topInset, rightInset + 1, bottomInset + 1));
    if (outside.IsEmpty())
        return true;
    auto const stroke = [&, width = unit](RectT<float> const& line, ui::UI_Color color) {
        PathP path(supplier);
        GetRoundedRectPath(supplier, line, radius, &path);
        utils::StrokePath(drawbot, path, ui::ThemeOrDefault(theme).GetColor(color), width);
    };
    RectT<float> const line = InsetRect(outside, unit / 2);
    // The highlight shows below the line and at its sides.
    stroke({line.Left() - unit, line.Top() + unit, line.Width() + 2 * unit, line.Height()},
        ui::kColorGroupLight);
    stroke(line, ui::kColorGroupLine);
    return true;
}

} // namespace zylui::controls
