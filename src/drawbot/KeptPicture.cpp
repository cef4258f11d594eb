/*
 * Paints a picture once into a cache and then draws parts of it from there. The cache is renewed
 * when it no longer fits the surface or bounds, and covers all of the bounds so that later calls
 * can draw other parts.
 */
#include "zylui/drawbot/KeptPicture.h"

#include "PaintCache.h"
#include "zylui/drawbot/BitmapCacheInterface.h"
#include "zylui/drawbot/DrawingErrors.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/OSSurfaceInterface.h"

namespace zylui::drawbot {

void KeptPicture::Draw(
    Drawbot* drawbot, RectT<float> const& bounds, RectT<float> const& part, Painter const& painter)
{
    if (part.IsEmpty())
        return;
    SurfaceInterface* const surface = drawbot->GetSurface();
    if (!mCache || !mCache->IsValid(*surface, bounds)) {
        // Nothing is painted anew while the part is out of sight.
        if (!surface->IsWithinClipBounds(
                RectToWholePixels(part, zylcore::geom::PixelRounding::kOutward)))
            return;
        // Lets go of the old cache before the new one is made.
        mCache = nullptr;
        mCache = PaintCache(surface, bounds, kCacheDefault, painter);
    }

    auto* const known = Downcast<OSSurfaceInterface>(surface);
    auto const* const picture = Downcast<BitmapCacheInterface const>(mCache.get());
    if (known && picture && known->DrawPart(*picture, part))
        return;
    // The clip set next must end with this call.
    ScSaveSurfaceState const saved(surface);
    utils::ClipToRect(part, drawbot);
    if (picture) // as an image, also on a host's surface that hands caches on
        surface->SurfaceInterface::DrawCache(*picture);
    else if (mCache)
        surface->DrawCache(*mCache);
    else
        painter(drawbot); // too large to be kept
}

} // namespace zylui::drawbot
