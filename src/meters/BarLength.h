#pragma once

#include "utility/Axis.h"
#include "zylui/ui/UI_Node.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

// How far a bar reaches. It ends at a whole pixel of the screen, so a step that nobody would see
// changes nothing.
inline float GetBarLength(double scale, float fullLength, double share,
    zylcore::geom::Rounding rounding = zylcore::geom::Rounding::kDown)
{
    double const length = std::max(0.f, fullLength) * share;
    if (!(scale > 0))
        return static_cast<float>(length);
    double const half = rounding == zylcore::geom::Rounding::kNearest ? 0.5 : 0;
    return static_cast<float>(std::floor(length * scale + half) / scale);
}

// Cuts rects along bars, by distances from their quiet end, and across them. Bars grow upwards or
// to the right.
class BarAxis : public utility::Axis {
public:
    using Axis::Axis;

    float GetThickness(RectT<float> const& rect) const { return GetOther().GetLength(rect); }
    RectT<float> CutAlong(RectT<float> const& rect, float from, float to) const
    {
        return Place(rect, IsVertical() ? rect.Bottom() - to : rect.Left() + from, to - from);
    }
    RectT<float> CutAcross(RectT<float> const& rect, float from, float to) const
    {
        return GetOther().Place(rect, GetOther().GetSpan(rect).first + from, to - from);
    }
};

inline void InvalidateRect(ui::UI_Node& view, RectT<float> const& rect)
{
    if (rect.IsEmpty())
        return;
    auto const pixels = RectToWholePixels(rect, zylcore::geom::PixelRounding::kOutward);
    view.UI_Invalidate(&pixels, Flags<ULong32>());
}

// Repaints what lies between two lengths of a bar that grows to the right or upwards.
inline void InvalidateBetween(ui::UI_Node& view, bool vertical, float before, float after)
{
    if (before == after)
        return;
    auto const [shorter, longer] = std::minmax(before, after);
    InvalidateRect(view, BarAxis(vertical).CutAlong(view.UI_GetLocalRectF(false), shorter, longer));
}

} // namespace zylui::controls
