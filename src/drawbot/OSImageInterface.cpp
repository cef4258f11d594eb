/*
 * Holds the bitmap behind an image. SetBitmap_ takes it over only after its status has passed, and
 * treats null as lack of memory.
 */
#include "zylui/drawbot/OSImageInterface.h"

#include "zylui/drawbot/GdiplusConversions.h"

namespace zylui::drawbot {

OSImageInterface::OSImageInterface(std::unique_ptr<Gdiplus::Bitmap> bitmap)
{
    SetBitmap_(std::move(bitmap), kUnableToCreateImageBuffer);
}

void OSImageInterface::SetBitmap_(
    std::unique_ptr<Gdiplus::Bitmap> bitmap, DrawingError const& error)
{
    CheckDrawingStatus(bitmap ? bitmap->GetLastStatus() : Gdiplus::OutOfMemory, error);
    mBitmap = std::move(bitmap);
}

} // namespace zylui::drawbot
