/*
 * Decodes a picture in memory through a stream that GDI+ reads. The file type goes unused, since
 * GDI+ recognises the format from the data.
 */
#include "zylui/drawbot/OSImageFileInterface.h"

#include "zylui/drawbot/GdiplusConversions.h"

namespace zylui::drawbot {

OSImageFileInterface::OSImageFileInterface(
    ImageFileType, unsigned char const* data, std::size_t size)
    : mStream(data, data ? size : 0)
{
    if (!data || size == 0)
        ThrowDrawingError(kInvalidImageFile);
    SetBitmap_(std::make_unique<Gdiplus::Bitmap>(&mStream), kUnableToReadImageFile);
}

} // namespace zylui::drawbot
