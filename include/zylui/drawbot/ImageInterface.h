#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/Types.h"

#include <boost/intrusive_ptr.hpp>
#include <boost/rational.hpp>
#include <boost/shared_ptr.hpp>

#include <map>

namespace zylui::drawbot {

// A picture, made for one screen scale, that may carry versions of itself for other scales.
class ZYLUI_API ImageInterface : public zylcore::utility::RefCountedObject {
public:
    using Ratio_ = boost::rational<Long32>;

    static Ratio_ const kNormalRes;
    static Ratio_ const k5to4Res;
    static Ratio_ const k3to2Res;
    static Ratio_ const kDoubleRes;
    static Ratio_ const k5to2Res;
    static Ratio_ const kTripleRes;
    static Ratio_ const kQuadrupleRes;
    static Ratio_ const kPentupleRes;

    // In logical units: pixels divided by the scale ratio.
    virtual int GetWidth() const = 0;
    virtual int GetHeight() const = 0;

    Ratio_ const& GetScaleRatio() const { return mScaleRatio; }
    void SetScaleRatio(Ratio_ const& ratio); // raises unless above 0

    // The first image given for a ratio stays.
    void AppendVariant(Ratio_ const& ratio, boost::intrusive_ptr<ImageInterface> const& image);
    bool HasVariant(Ratio_ const& ratio) const { return FindVariant_(ratio, false) != nullptr; }

    // The version for the ratio, which may be this image. Without one, null or, when the nearest
    // will do, the next larger or else the largest version.
    boost::intrusive_ptr<ImageInterface> AcquireVariant(Ratio_ const& ratio, bool nearest) const;
    ImageInterface const* FindVariant_(Ratio_ const& ratio, bool nearest) const;

protected:
    int AdjustForScaleRatio(int pixels) const;

private:
    Ratio_ mScaleRatio = 1;
    boost::shared_ptr<std::map<Ratio_, boost::intrusive_ptr<ImageInterface>>> mVariants;
};

} // namespace zylui::drawbot

namespace zylui::utility {

// The one of the ratios above that suits a screen of that scale.
ZYLUI_API drawbot::ImageInterface::Ratio_ GetImageScaleRatioFromScreenScale(float scale);

} // namespace zylui::utility
