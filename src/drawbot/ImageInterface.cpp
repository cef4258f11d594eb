/*
 * Lets one image carry versions of itself for other pixel densities and picks the one that suits a
 * screen. AppendVariant gives a version its ratio and files it under that, AcquireVariant searches
 * the image itself and its versions, and GetImageScaleRatioFromScreenScale turns a screen's scale
 * into one of the fixed ratios. One lock guards the versions of all images.
 */
#include "zylui/drawbot/ImageInterface.h"

#include "zylui/drawbot/DrawingErrors.h"

#include <boost/smart_ptr/make_shared.hpp>

#include <mutex>

namespace zylui::drawbot {

namespace {

std::mutex variantsMutex; // of all images: a thread may add a version while another one paints

} // namespace

ImageInterface::Ratio_ const ImageInterface::kNormalRes(1);
ImageInterface::Ratio_ const ImageInterface::k5to4Res(5, 4);
ImageInterface::Ratio_ const ImageInterface::k3to2Res(3, 2);
ImageInterface::Ratio_ const ImageInterface::kDoubleRes(2);
ImageInterface::Ratio_ const ImageInterface::k5to2Res(5, 2);
ImageInterface::Ratio_ const ImageInterface::kTripleRes(3);
ImageInterface::Ratio_ const ImageInterface::kQuadrupleRes(4);
ImageInterface::Ratio_ const ImageInterface::kPentupleRes(5);

void ImageInterface::SetScaleRatio(Ratio_ const& ratio)
{
    if (ratio <= 0)
        ThrowDrawingError(kUnspecifiedError);
    mScaleRatio = ratio;
}

int ImageInterface::AdjustForScaleRatio(int pixels) const
{
    // Multiplies first to lose less in the whole-number division, which drops the rest: at 3/2, 30
    // pixels give 20 and 25 give 16. SetScaleRatio keeps the divisor from being 0.
    return pixels * mScaleRatio.denominator() / mScaleRatio.numerator();
}

void ImageInterface::AppendVariant(
    Ratio_ const& ratio, boost::intrusive_ptr<ImageInterface> const& image)
{
    image->SetScaleRatio(ratio);
    std::lock_guard const lock(variantsMutex);
    if (!mVariants)
        mVariants = boost::make_shared<std::map<Ratio_, boost::intrusive_ptr<ImageInterface>>>();
    // If the ratio is already taken, the earlier version stays.
    mVariants->emplace(ratio, image);
}

boost::intrusive_ptr<ImageInterface> ImageInterface::AcquireVariant(
    Ratio_ const& ratio, bool nearest) const
{
    return const_cast<ImageInterface*>(FindVariant_(ratio, nearest));
}

ImageInterface const* ImageInterface::FindVariant_(Ratio_ const& ratio, bool nearest) const
{
    if (ratio == mScaleRatio)
        return this;
    std::lock_guard const lock(variantsMutex);
    if (!mVariants)
        return nearest ? this : nullptr;

    auto const next = mVariants->lower_bound(ratio);
    if (next != mVariants->end() && next->first == ratio)
        return next->second.get();
    if (!nearest)
        return nullptr;

    // Takes the smallest ratio above the wanted one, or else the largest there is. With an own
    // ratio of 2 and versions of 1 and 3, asking for 3/2 gives this image and asking for 4 gives
    // the version of 3.
    bool const ownIsAbove = mScaleRatio > ratio;
    if (next != mVariants->end())
        return ownIsAbove && mScaleRatio <= next->first ? this : next->second.get();
    auto const largest = mVariants->rbegin();
    return ownIsAbove || mScaleRatio >= largest->first ? this : largest->second.get();
}

} // namespace zylui::drawbot

namespace zylui::utility {

drawbot::ImageInterface::Ratio_ GetImageScaleRatioFromScreenScale(float scale)
{
    using drawbot::ImageInterface;
    // Each limit lies midway between two neighbouring ratios and belongs to the upper one, so
    // 1.125 gives 5/4. The order must ascend, as the first match wins.
    struct {
        float below;
        ImageInterface::Ratio_ const& ratio;
    } const steps[] = {
        {1.125f, ImageInterface::kNormalRes},
        {1.375f, ImageInterface::k5to4Res},
        {1.75f, ImageInterface::k3to2Res},
        {2.25f, ImageInterface::kDoubleRes},
        {2.75f, ImageInterface::k5to2Res},
        {3.5f, ImageInterface::kTripleRes},
        {4.5f, ImageInterface::kQuadrupleRes},
    };
    for (auto const& step : steps) {
        if (scale < step.below)
            return step.ratio;
    }
    return ImageInterface::kPentupleRes;
}

} // namespace zylui::utility
