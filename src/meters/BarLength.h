#pragma once

#include "zylui/ui/UI_Node.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

// How far a bar reaches. It ends at a whole pixel of the screen, so a step that nobody would see
// changes nothing.
inline float GetBarLength(ui::UI_Node const& view, float fullLength, double share,
    zylcore::geom::Rounding rounding = zylcore::geom::Rounding::kDown)
{
    double const length = std::max(0.f, fullLength) * share;
    double const scale = view.GetViewScaleFactor();
    if (!(scale > 0))
        return static_cast<float>(length);
    double const half = rounding == zylcore::geom::Rounding::kNearest ? 0.5 : 0;
    return static_cast<float>(std::floor(length * scale + half) / scale);
}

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
    RectT<float> changed = view.UI_GetLocalRectF(false);
    if (vertical)
        changed.SetEdges(changed.Left(), changed.Bottom() - std::floor(longer) - 1, changed.Right(),
            changed.Bottom() - std::floor(shorter));
    else
        changed.SetEdges(changed.Left() + std::floor(shorter), changed.Top(),
            changed.Left() + std::floor(longer) + 1, changed.Bottom());
    InvalidateRect(view, changed);
}

} // namespace zylui::controls
