#pragma once

#include "zylui/ui/UI_Node.h"

#include <algorithm>
#include <cmath>
#include <utility>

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

// Cuts rects along bars, by distances from their quiet end, and across them. Bars grow upwards or
// to the right.
class BarAxis {
public:
    explicit BarAxis(bool isVertical)
        : mIsVertical(isVertical)
    {
    }

    float GetLength(RectT<float> const& rect) const
    {
        return mIsVertical ? rect.Height() : rect.Width();
    }
    float GetThickness(RectT<float> const& rect) const
    {
        return mIsVertical ? rect.Width() : rect.Height();
    }
    RectT<float> CutAlong(RectT<float> const& rect, float from, float to) const
    {
        return mIsVertical ? RectT<float>(rect.Left(), rect.Bottom() - to, rect.Width(), to - from)
                           : RectT<float>(rect.Left() + from, rect.Top(), to - from, rect.Height());
    }
    RectT<float> CutAcross(RectT<float> const& rect, float from, float to) const
    {
        return mIsVertical ? RectT<float>(rect.Left() + from, rect.Top(), to - from, rect.Height())
                           : RectT<float>(rect.Left(), rect.Top() + from, rect.Width(), to - from);
    }

    // Where a rect begins and ends along the bars, from the left or the top
    std::pair<float, float> GetSpan(RectT<float> const& rect) const
    {
        return mIsVertical ? std::pair(rect.Top(), rect.Bottom())
                           : std::pair(rect.Left(), rect.Right());
    }
    RectT<float> WithSpan(RectT<float> rect, float first, float last) const
    {
        if (mIsVertical)
            rect.SetEdges(rect.Left(), first, rect.Right(), last);
        else
            rect.SetEdges(first, rect.Top(), last, rect.Bottom());
        return rect;
    }

private:
    bool mIsVertical;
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
    InvalidateRect(view,
        BarAxis(vertical).CutAlong(
            view.UI_GetLocalRectF(false), std::floor(shorter), std::floor(longer) + 1));
}

} // namespace zylui::controls
