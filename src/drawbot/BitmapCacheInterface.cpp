#include "zylui/drawbot/BitmapCacheInterface.h"

#include "zylcore/errors/Error.h"
#include "zylui/drawbot/DeviceGeometry.h"
#include "zylui/drawbot/SupplierInterface.h"

#include <cmath>

namespace zylui::drawbot {

namespace {

float GetFraction(float value)
{
    return value - std::floor(value);
}

// Equal but for a movement by whole pixels.
bool FallAlikeOnPixels(MatrixT<float> const& a, MatrixT<float> const& b)
{
    for (int row = 0; row < 2; ++row) {
        for (int column = 0; column < 3; ++column) {
            if (a[row][column] != b[row][column])
                return false;
        }
    }
    return GetFraction(a[2][0]) == GetFraction(b[2][0])
        && GetFraction(a[2][1]) == GetFraction(b[2][1]) && a[2][2] == b[2][2];
}

} // namespace

BitmapCacheInterface::BitmapCacheInterface(SurfaceInterface const& source, RectT<float> const& rect)
    : mRect(rect)
    , mSupplierType(&typeid(*source.GetSupplier()))
    , mAntiAliasPolicy(source.GetAntiAliasPolicy())
    , mInterpolationPolicy(source.GetInterpolationPolicy())
{
    source.GetTransform(&mSurfaceTransform);
    mDestRect = GetDeviceRect(mSurfaceTransform, rect);
    constexpr long long kMostPixels = 1 << 26; // 256 MB. Views that are zoomed in may have any size
    if (mDestRect.IsEmpty()
        || static_cast<long long>(mDestRect.Width()) * mDestRect.Height() > kMostPixels)
        return; // and what it was for gets painted each time

    mSurfaceTransform.Translate(
        static_cast<float>(-mDestRect.Left()), static_cast<float>(-mDestRect.Top()));
    try {
        mSurface =
            source.GetSupplier()->NewOffscreenSurface(mDestRect.Width(), mDestRect.Height(), false);
    } catch (zylcore::config::Error const&) {
        return; // too large as well
    }
    mSurface->SetAntiAliasPolicy(mAntiAliasPolicy);
    mSurface->SetInterpolationPolicy(mInterpolationPolicy);
    mSurface->Transform(mSurfaceTransform);
    mState.emplace(mSurface.get());
}

bool BitmapCacheInterface::IsValid(SurfaceInterface const& surface, RectT<float> const& rect) const
{
    if (typeid(*surface.GetSupplier()) != *mSupplierType || rect != mRect
        || surface.GetAntiAliasPolicy() != mAntiAliasPolicy
        || surface.GetInterpolationPolicy() != mInterpolationPolicy)
        return false;
    MatrixT<float> transform(false);
    surface.GetTransform(&transform);
    return FallAlikeOnPixels(transform, mSurfaceTransform);
}

} // namespace zylui::drawbot
