#pragma once

#include "platform/platform.h"
#include "zylui/drawbot/ImageInterface.h"

#include <memory>

namespace zylui::drawbot {

class ZYLUI_API OSImageInterface : public ImageInterface {
public:
    explicit OSImageInterface(std::unique_ptr<Gdiplus::Bitmap> bitmap);

    Gdiplus::Bitmap* GetBitmap() const { return mBitmap.get(); }

    // ImageInterface
    int GetWidth() const override;
    int GetHeight() const override;

protected:
    OSImageInterface() = default;

    std::unique_ptr<Gdiplus::Bitmap> mBitmap;
};

} // namespace zylui::drawbot
