#include "zylui/drawbot/SurfaceInterface.h"

#include "zylui/drawbot/BitmapCacheInterface.h"
#include "zylui/drawbot/DrawingErrors.h"
#include "zylui/drawbot/ImageInterface.h"

#include <cmath>

namespace zylui::drawbot {

namespace {

ULong32 redrawDebugFlashDelay = 0;

// Moves an edge towards the last place it may take, as long as the strip that it leaves behind is
// hidden. isVisible(from, to) tells about the strip between two places.
template <class IsVisible> Long32 MoveOverHidden(Long32 edge, Long32 last, IsVisible isVisible)
{
    Long32 const step = edge < last ? 1 : -1;
    while (edge != last) {
        Long32 const middle = edge + (last - edge + step) / 2;
        if (isVisible(edge, middle))
            last = middle - step;
        else
            edge = middle;
    }
    return edge;
}

float GetRowLength(MatrixT<float> const& matrix, int row)
{
    return std::hypot(matrix[row][0], matrix[row][1], matrix[row][2]);
}

} // namespace

boost::intrusive_ptr<CacheInterface> SurfaceInterface::PushCacheStack(
    RectT<float> const& rect, CachePreference)
{
    boost::intrusive_ptr<CacheInterface> const cache(new BitmapCacheInterface(*this, rect));
    return cache->GetSurface() ? cache : nullptr;
}

void SurfaceInterface::PopCacheStack(boost::intrusive_ptr<CacheInterface>, CachePreference) { }

PointT<float> SurfaceInterface::GetTransformToScreenScale() const
{
    MatrixT<float> toScreen(false);
    GetTransformToScreen(&toScreen);
    return {GetRowLength(toScreen, 0), GetRowLength(toScreen, 1)};
}

RectT<Long32> SurfaceInterface::GetMinimumClipBounds(RectT<Long32> const& rect) const
{
    return GetMinimumHorizontalClipBounds(GetMinimumVerticalClipBounds(rect));
}

// A rect that is hidden as a whole keeps its last column or row.
RectT<Long32> SurfaceInterface::GetMinimumHorizontalClipBounds(RectT<Long32> const& rect) const
{
    if (rect.IsEmpty())
        return rect;
    auto const isVisible = [&](Long32 from, Long32 to) {
        return IsWithinClipBounds(
            {std::min(from, to), rect.Top(), std::abs(to - from), rect.Height()});
    };
    Long32 const left = MoveOverHidden(rect.Left(), rect.Right() - 1, isVisible);
    Long32 const right = MoveOverHidden(rect.Right(), left + 1, isVisible);
    return {left, rect.Top(), right - left, rect.Height()};
}

RectT<Long32> SurfaceInterface::GetMinimumVerticalClipBounds(RectT<Long32> const& rect) const
{
    if (rect.IsEmpty())
        return rect;
    auto const isVisible = [&](Long32 from, Long32 to) {
        return IsWithinClipBounds(
            {rect.Left(), std::min(from, to), rect.Width(), std::abs(to - from)});
    };
    Long32 const top = MoveOverHidden(rect.Top(), rect.Bottom() - 1, isVisible);
    Long32 const bottom = MoveOverHidden(rect.Bottom(), top + 1, isVisible);
    return {rect.Left(), top, rect.Width(), bottom - top};
}

bool SurfaceInterface::IsWithinClipBounds(RectT<Long32> const& rect) const
{
    return !rect.Intersection(GetClipBounds()).IsEmpty();
}

void SurfaceInterface::DrawCache(CacheInterface const& cache)
{
    auto const& bitmapCache = *CheckedDowncast<BitmapCacheInterface const>(&cache);
    SurfaceInterface* const surface = cache.GetSurface();
    if (!surface)
        return;
    boost::intrusive_ptr<ImageInterface> const image = surface->GetSurfaceImage();
    MatrixT<float> fromPicture = bitmapCache.GetSurfaceTransform();
    if (!image || !fromPicture.Invert(false))
        return;

    ScSaveSurfaceState const saved(this);
    Transform(fromPicture);
    DrawImageImpl(*image, {0, 0}, 1);
}

void SetRedrawDebugFlashDelay(ULong32 milliseconds)
{
    redrawDebugFlashDelay = milliseconds;
}

ULong32 GetRedrawDebugFlashDelay()
{
    return redrawDebugFlashDelay;
}

} // namespace zylui::drawbot
