#pragma once

#include "zylui/drawbot/CacheInterface.h"
#include "zylui/drawbot/DrawbotTypes.h"
#include "zylui/drawbot/ScSaveSurfaceState.h"
#include "zylui/drawbot/SurfaceInterface.h"

#include <optional>
#include <typeinfo>

namespace zylui::drawbot {

// Drawing kept as a picture in device pixels. It is drawn in the coordinates that the source
// surface had when the cache was made.
class ZYLUI_API BitmapCacheInterface : public CacheInterface {
public:
    BitmapCacheInterface(SurfaceInterface const& source, RectT<float> const& rect);

    RectT<Long32> const& GetSurfaceDestRect() const { return mDestRect; }

    // From the coordinates drawn in to the pixels of the picture.
    MatrixT<float> const& GetSurfaceTransform() const { return mSurfaceTransform; }

    // CacheInterface
    SurfaceInterface* GetSurface() const override { return mSurface.get(); }

    // Stays true when the surface has only moved by whole pixels since.
    bool IsValid(SurfaceInterface const& surface, RectT<float> const& rect) const override;

private:
    boost::intrusive_ptr<SurfaceInterface> mSurface;
    RectT<float> mRect;
    RectT<Long32> mDestRect;
    MatrixT<float> mSurfaceTransform{true};
    std::type_info const* mSupplierType;
    AntiAliasPolicy mAntiAliasPolicy;
    InterpolationPolicy mInterpolationPolicy;
    std::optional<ScSaveSurfaceState> mState;
};

} // namespace zylui::drawbot
