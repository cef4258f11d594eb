#include "zylui/controls/DrawParameters.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/specials/UI_TabStop.h"

#include <algorithm>
#include <cmath>
#include <string>

namespace zylui::controls {

using namespace drawbot;

void UI_TabStop::UI_Draw(Drawbot* drawbot) const
{
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasNormal);
    UI_ClipToSelf(drawbot);
    utils::DrawRect(drawbot, UI_GetLocalRectF(false), GetThemeColor(ui::kColorRuler));
    DrawScale_(drawbot);
    constexpr float kTop = 1; // below the ring of the focus
    for (int i = 0; HasTabStop_(i); ++i) {
        TabStopInfo const stop = mClient->GetTabStop(i);
        if (stop.position < 0)
            continue;
        bool const isHeld = i == mHoverIndex;
        if (isHeld)
            utils::DrawRect(drawbot, {stop.position * GetZoom() - 2, kTop, 10, 10},
                GetThemeColor(ui::kColorListHighlight));
        DrawMarker_(drawbot, stop, GetZoom(), kTop,
            GetThemeColor(isHeld ? ui::kColorListTextHighlighted : ui::kColorRulerMark));
    }
    if (DrawParameters(this).IsFocused())
        utils::DrawOutline(drawbot, UI_GetLocalRectF(false), GetThemeColor(ui::kColorFocusRing));
    UI_ControlView::UI_Draw(drawbot);
}

// Every second tick is longer, and every tenth has the number of its unit.
void UI_TabStop::DrawScale_(Drawbot* drawbot) const
{
    RectT<float> const bounds = UI_GetLocalRectF(false);
    float const line = GetRulerTopBounds().Bottom();
    int const room = static_cast<int>(std::clamp(bounds.Height(), 0.f, 1e6f)) - 12;
    SurfaceInterface* const surface = drawbot->GetSurface();
    PathP lines(drawbot->GetSupplier());
    lines->MoveTo(PointT<float>(bounds.Left(), line));
    lines->LineTo(PointT<float>(bounds.Right(), line));

    // The unit of the ticks keeps them some pixels apart. Only what shows is drawn, the numbers to
    // the right of their ticks included.
    double const zoom = GetZoom();
    double const unitsPerTick = 5 * std::max(1., std::trunc(1 / zoom));
    double const pixelsPerTick = unitsPerTick * zoom;
    RectT<float> const shown(surface->GetClipBounds());
    double const end = std::min(bounds.Width(), shown.Right() + 1); // ticks have soft edges
    double const first = std::max(0., std::floor(shown.Left() / pixelsPerTick) - 10);

    FontP const font(
        drawbot->GetSupplier(), GetThemeFontName(1).c_str(), nullptr, GetThemeFontSize(1));
    BrushP const brush(drawbot->GetSupplier(), GetThemeColor(ui::kColorRulerMark));
    for (double tick = first; room > 0 && tick * pixelsPerTick < end; ++tick) {
        bool const isMajor = std::fmod(tick, 10) == 0;
        bool const isMiddle = std::fmod(tick, 2) == 0;
        int const length = isMajor ? room : isMiddle ? room * 3 / 10 : room / 5;
        float const x = static_cast<float>(std::trunc(tick * pixelsPerTick));
        if (x >= 1) {
            lines->MoveTo(PointT<float>(x, bounds.Bottom()));
            lines->LineTo(PointT<float>(x, bounds.Bottom() - static_cast<float>(length)));
        }
        if (!isMajor)
            continue;
        RectT<float> const label(x + 2, bounds.Bottom() - static_cast<float>(length) + 1,
            static_cast<float>(10 * unitsPerTick + 1),
            static_cast<float>(room - room * 3 / 10 + 1));
        surface->DrawString(brush, font,
            std::to_wstring(static_cast<long long>(tick * unitsPerTick)).c_str(),
            {label.Left(), GetFontBaseline(font, label)}, kTextLeft, kTruncateNone, 0);
    }
    surface->SetAntiAliasPolicy(kAntiAliasNone);
    surface->StrokePath(PenP(drawbot->GetSupplier(), GetThemeColor(ui::kColorRulerMark), 1), lines);
}

void UI_TabStop::DrawTabStopMarker(
    Drawbot* drawbot, TabStopInfo const& stop, float zoom, float top, bool white)
{
    DrawMarker_(drawbot, stop, zoom, top, ColorRGBA(white ? 1 : 0, 1));
}

// An arrow down to the scale, with a flag to the side that the text runs to
void UI_TabStop::DrawMarker_(
    Drawbot* drawbot, TabStopInfo const& stop, float zoom, float top, ColorRGBA const& color)
{
    PointT<float> const origin(stop.position * zoom, top);
    PenP const pen(drawbot->GetSupplier(), color, 1);
    auto const stroke = [&](std::initializer_list<PointT<float>> points) {
        PathP path(drawbot->GetSupplier());
        path->MoveTo(origin + *points.begin());
        for (auto const* point = points.begin() + 1; point != points.end(); ++point)
            path->LineTo(origin + *point);
        drawbot->GetSurface()->StrokePath(pen, path);
    };
    if (stop.justification == TabStopInfo::kJustifyCenter)
        stroke({{3, 2}, {3, 9}, {1, 7}});
    else
        stroke({{stop.justification == TabStopInfo::kJustifyLeft ? 5.f : 1.f, 1}, {3, 1}, {3, 9},
            {1, 7}});
    stroke({{3, 9}, {5, 7}});
}

} // namespace zylui::controls
