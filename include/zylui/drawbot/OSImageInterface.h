#pragma once

#include "zylui/drawbot/ImageInterface.h"
#include "zylui/platform/platform.h"

#include <memory>

namespace zylui::drawbot {

struct DrawingError;

class ZYLUI_API OSImageInterface : public ImageInterface {
public:
    explicit OSImageInterface(std::unique_ptr<Gdiplus::Bitmap> bitmap);

    Gdiplus::Bitmap* GetBitmap() const { return mBitmap.get(); }

    // ImageInterface
    int GetWidth() const override { return AdjustForScaleRatio(int(mBitmap->GetWidth())); }
    int GetHeight() const override { return AdjustForScaleRatio(int(mBitmap->GetHeight())); }

protected:
    OSImageInterface() = default;

    // Raises the error when GDI+ could not make the bitmap.
    void SetBitmap_(std::unique_ptr<Gdiplus::Bitmap> bitmap, DrawingError const& error);

    // For classes that hold what the bitmap reads from, before they let it go.
    void ReleaseBitmap_() { mBitmap.reset(); }

private:
    std::unique_ptr<Gdiplus::Bitmap> mBitmap;
};

} // namespace zylui::drawbot
