#include "zylui/drawbot/OSImageInterface.h"

#include "zylui/drawbot/GdiplusConversions.h"

namespace zylui::drawbot {

OSImageInterface::OSImageInterface(std::unique_ptr<Gdiplus::Bitmap> bitmap)
{
    SetBitmap(std::move(bitmap), kUnableToCreateImageBuffer);
}

void OSImageInterface::SetBitmap(std::unique_ptr<Gdiplus::Bitmap> bitmap, DrawingError const& error)
{
    CheckDrawingStatus(bitmap ? bitmap->GetLastStatus() : Gdiplus::OutOfMemory, error);
    mBitmap = std::move(bitmap);
}

int OSImageInterface::GetWidth() const
{
    return AdjustForScaleRatio(static_cast<int>(mBitmap->GetWidth()));
}

int OSImageInterface::GetHeight() const
{
    return AdjustForScaleRatio(static_cast<int>(mBitmap->GetHeight()));
}

} // namespace zylui::drawbot
