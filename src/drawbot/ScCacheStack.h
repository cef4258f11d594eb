#pragma once

#include "zylcore/errors/ErrorManager.h"
#include "zylui/drawbot/CacheInterface.h"
#include "zylui/drawbot/SurfaceInterface.h"

namespace zylui::drawbot {

// A cache that the surface is told of until it is drawn.
class ScCacheStack {
public:
    ScCacheStack(SurfaceInterface* surface, RectT<float> const& rect, CachePreference preference)
        : mSurface(surface)
        , mPreference(preference)
        , mCache(surface->PushCacheStack(rect, preference))
    {
    }
    ~ScCacheStack()
    {
        zylcore::config::ErrorManager::Get().Run(
            [this] { mSurface->PopCacheStack(mCache, mPreference); });
    }
    ScCacheStack(ScCacheStack const&) = delete;
    ScCacheStack& operator=(ScCacheStack const&) = delete;

    boost::intrusive_ptr<CacheInterface> const& Get() const { return mCache; }

private:
    SurfaceInterface* mSurface;
    CachePreference mPreference;
    boost::intrusive_ptr<CacheInterface> mCache;
};

} // namespace zylui::drawbot
