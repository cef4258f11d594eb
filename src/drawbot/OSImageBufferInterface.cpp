/*
 * Presents pixels in memory as a GDI+ bitmap. The layout picks a row of the format table, the
 * sizes are checked against it, and the base class takes the finished bitmap.
 */
#include "zylui/drawbot/OSImageBufferInterface.h"

#include "zylui/drawbot/DrawbotTypes.h"
#include "zylui/drawbot/GdiplusConversions.h"

namespace zylui::drawbot {

namespace {

struct BufferFormat {
    PixelLayout layout;
    Gdiplus::PixelFormat gdiplus;
    int bytesPerPixel;
};

BufferFormat const& GetBufferFormat(int layout)
{
    using namespace Gdiplus;
    static constexpr BufferFormat formats[] = {
        {kPixelBGR, PixelFormat24bppRGB, 3},
        {kPixelBGRX, PixelFormat32bppRGB, 4},
        {kPixelBGRA, PixelFormat32bppARGB, 4},
        {kPixelBGRAPremultiplied, PixelFormat32bppPARGB, 4},
    };
    for (BufferFormat const& format : formats) {
        if (format.layout == layout)
            return format;
    }
    ThrowDrawingError(kUnsupportedPixelFormat);
}

} // namespace

// GDI+ draws from the caller's memory without copying it, so mKeeper holds on to the owner of that
// memory. With null data GDI+ allocates the pixels itself.
OSImageBufferInterface::OSImageBufferInterface(int width, int height, int rowBytes, int pixelLayout,
    void* data, boost::intrusive_ptr<DataDeleter> keeper)
    : mKeeper(std::move(keeper))
{
    BufferFormat const& format = GetBufferFormat(pixelLayout);
    // Dividing avoids an overflow of width times bytes: for 10 pixels of 3 bytes, 29 / 3 = 9 is
    // too short and 30 / 3 = 10 fits.
    if (width <= 0 || height <= 0 || (data && rowBytes / format.bytesPerPixel < width))
        ThrowDrawingError(kUnableToCreateImageBuffer);
    SetBitmap_(std::make_unique<Gdiplus::Bitmap>(
                   width, height, rowBytes, format.gdiplus, static_cast<BYTE*>(data)),
        kUnableToCreateImageBuffer);
}

} // namespace zylui::drawbot
