#include "ScDrawNear.h"
#include "Surroundings.h"

#include "zylui/drawbot/DeviceGeometry.h"
#include "zylui/drawbot/ImageInterface.h"
#include "zylui/drawbot/PathP.h"
#include "zylui/drawbot/ScSaveSurfaceState.h"
#include "zylui/drawbot/SurfaceInterface.h"

#include <algorithm>
#include <cmath>

namespace zylui::drawbot {

using zylcore::geom::NearlyEqual;

namespace {

float GetShrinkFactor(ImageInterface const& image)
{
    return boost::rational_cast<float>(1 / image.GetScaleRatio());
}

// The next point from there on, to the right and down, that is a whole device pixel.
PointT<float> SnapToDevicePixel(PointT<float> const& point, MatrixT<float> const& toDevice)
{
    constexpr float kNoise = 0.001f; // of transforms that were meant to be whole

    MatrixT<float> fromDevice = toDevice;
    if (!fromDevice.Invert(false))
        return point;
    PointT<float> const pixel = MapPoint(toDevice, point);
    return MapPoint(fromDevice, {std::ceil(pixel.x - kNoise), std::ceil(pixel.y - kNoise)});
}

} // namespace

void SurfaceInterface::DrawImage(
    ImageInterface const& image, PointT<float> const& point, float opacity)
{
    PointT<float> const scale = GetTransformToScreenScale();
    auto const wanted = utility::GetImageScaleRatioFromScreenScale(std::max(scale.x, scale.y));
    ImageInterface const& version = *image.FindVariant_(wanted, true);

    RectT<float> place(point, {0, 0});
    ScDrawNear const near(this, place);
    MatrixT<float> toDevice(false);
    GetTransform(&toDevice);
    PointT<float> const corner = SnapToDevicePixel(place.GetOrigin(), toDevice);

    if (version.GetScaleRatio() == ImageInterface::kNormalRes) {
        DrawImageImpl(version, corner, opacity);
    } else {
        float const shrink = GetShrinkFactor(version);
        MatrixT<float> matrix(true);
        matrix.Scale(shrink, shrink, 0, 0);
        matrix.Translate(corner);

        ScSaveSurfaceState const saved(this);
        Transform(matrix);
        DrawImageImpl(version, {0, 0}, opacity);
    }

    if (version.GetScaleRatio() != wanted && Surroundings::Get().MarksScaledImages()) {
        PointT<float> const size(
            static_cast<float>(version.GetWidth()), static_cast<float>(version.GetHeight()));
        PaintRect(ColorRGBA(1, 0, 0, 0.25f), {corner, size});
    }
}

auto SurfaceInterface::FindPart_(ImageInterface const& image, RectT<float> const& destination,
    RectT<float> const* source) const -> std::optional<ImagePart_>
{
    RectT<float> const part = source ? *source
                                     : RectT<float>(0, 0, static_cast<float>(image.GetWidth()),
                                         static_cast<float>(image.GetHeight()));
    if (destination.IsEmpty() || part.IsEmpty())
        return {};
    PointT<float> const scale = GetTransformToScreenScale();
    auto const wanted = utility::GetImageScaleRatioFromScreenScale(
        std::max(scale.x * destination.Width() / part.Width(),
            scale.y * destination.Height() / part.Height()));
    ImageInterface const& version = *image.FindVariant_(wanted, true);
    float const pixels = 1 / GetShrinkFactor(version);
    return ImagePart_{version,
        {part.Left() * pixels, part.Top() * pixels, part.Width() * pixels, part.Height() * pixels}};
}

void SurfaceInterface::DrawImage(SupplierInterface const& supplier, ImageInterface const& image,
    RectT<float> const& destination, RectT<float> const* source, float opacity)
{
    auto const part = FindPart_(image, destination, source);
    if (!part)
        return;

    ScSaveSurfaceState const saved(this);
    PathP path(&supplier);
    path->AddRect(destination);
    Clip(path, kFillWinding);

    float const scaleX = destination.Width() / part->pixels.Width();
    float const scaleY = destination.Height() / part->pixels.Height();
    if (NearlyEqual(scaleX, 1.f, 1e-12f) && NearlyEqual(scaleY, 1.f, 1e-12f))
        SetAntiAliasPolicy(kAntiAliasNone);

    MatrixT<float> matrix(true);
    matrix.Translate({-part->pixels.Left(), -part->pixels.Top()});
    matrix.Scale(scaleX, scaleY, 0, 0);
    matrix.Translate(destination.GetOrigin());
    Transform(matrix);
    DrawImageImpl(part->version, {0, 0}, opacity);
}

} // namespace zylui::drawbot
