#pragma once

#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/drawbot/CacheInterface.h"
#include "zylui/drawbot/Drawbot.h"

namespace zylui::drawbot {

// What the painter paints, to be shown again; null when the surface makes no cache for it.
template <class Painter>
boost::intrusive_ptr<CacheInterface> PaintCache(SurfaceInterface* surface, RectT<float> const& rect,
    CachePreference preference, Painter const& painter)
{
    auto const cache = surface->PushCacheStack(rect, preference);
    zylcore::utility::ScAtEnd const pop([&] {
        zylcore::config::ErrorManager::Get().Run(
            [&] { surface->PopCacheStack(cache, preference); });
    });
    if (!cache)
        return nullptr;
    SurfaceInterface* const own = cache->GetSurface();
    SurfaceInterface* const target = own ? own : surface;
    Drawbot drawbot(target->GetSupplier(), target);
    painter(&drawbot);
    target->Flush();
    return cache;
}

} // namespace zylui::drawbot
