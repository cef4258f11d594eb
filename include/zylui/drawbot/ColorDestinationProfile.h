#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/drawbot/DrawbotTypes.h"

namespace zylui::drawbot {

// Where colours are converted for: a monitor and the form of its pixels.
class ZYLUI_API ColorDestinationProfile {
public:
    virtual ~ColorDestinationProfile() = default;

    // As told by MonitorInfo; null for no monitor in particular.
    void const* GetDisplayID() const { return mDisplayID; }
    void SetDisplayID(void const* id) { mDisplayID = id; }

    PixelLayout GetPixelLayout() const { return mPixelLayout; }
    void SetPixelLayout(PixelLayout layout) { mPixelLayout = layout; }

    ULong32 GetDepth() const { return mDepth; } // bits of a channel
    void SetDepth(ULong32 depth) { mDepth = depth; }

    int GetBytesPerPixel() const
    {
        bool const hasThree = mDepth / 8 * ULong32(mPixelLayout) == 0 || mPixelLayout == kPixelBGR;
        return hasThree ? 3 : 4;
    }

private:
    void const* mDisplayID = nullptr;
    PixelLayout mPixelLayout = kPixelARGB;
    ULong32 mDepth = 8;
};

// An image is converted in parts. Both rects are in its pixels.
class ZYLUI_API ImageDestinationProfile : public ColorDestinationProfile {
public:
    RectT<Long32> const& GetBounds() const { return mBounds; } // of the whole image
    void SetBounds(RectT<Long32> const& bounds) { mBounds = bounds; }

    RectT<Long32> const& GetSubregion() const { return mSubregion; } // to be written now
    void SetSubregion(RectT<Long32> const& subregion) { mSubregion = subregion; }

private:
    RectT<Long32> mBounds;
    RectT<Long32> mSubregion;
};

} // namespace zylui::drawbot
