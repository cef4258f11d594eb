#include "zylui/drawbot/KeptPicture.h"

#include "PaintCache.h"
#include "zylui/drawbot/DrawingUtils.h"

namespace zylui::drawbot {

void KeptPicture::Draw(
    Drawbot* drawbot, RectT<float> const& bounds, RectT<float> const& part, Painter const& painter)
{
    SurfaceInterface* const surface = drawbot->GetSurface();
    if (part.IsEmpty()
        || !surface->IsWithinClipBounds(
            RectToWholePixels(part, zylcore::geom::PixelRounding::kOutward)))
        return;
    if (!mCache || !mCache->IsValid(*surface, bounds)) {
        mCache = nullptr;
        mCache = PaintCache(surface, bounds, kCacheDefault, painter);
    }

    ScSaveSurfaceState const saved(surface);
    utils::ClipToRect(part, drawbot);
    if (mCache)
        surface->DrawCache(*mCache);
    else
        painter(drawbot); // too large to be kept
}

} // namespace zylui::drawbot
