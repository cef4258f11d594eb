/*
 * Owns one aligned block of pixel rows: the constructor pads the row length, refuses bad sizes and
 * allocates, and the destructor frees.
 */
#include "zylui/drawbot/MemBuffer.h"

#include "zylui/drawbot/DrawingErrors.h"
#include "zylui/drawbot/RetryOnLowMemory.h"

#include <algorithm>
#include <new>

namespace zylui::drawbot {

// Rows are rounded up to a multiple of alignment: 5 pixels of 3 channels at alignment 4 take (15 +
// 3) & -4 = 16 bytes.
MemBuffer::MemBuffer(short width, short height, short channels, unsigned short alignment)
    : mWidth(width)
    , mHeight(height)
    , mChannels(channels)
    , mAlignment(alignment)
    , mRowBytes((width * channels + alignment - 1) & -alignment)
{
    // The rounding mask works for powers of two only.
    bool const isPowerOfTwo = alignment > 0 && (alignment & (alignment - 1)) == 0;
    if (width < 0 || height < 0 || channels <= 0 || !isPowerOfTwo)
        ThrowDrawingError(kUnableToCreateImageBuffer);

    RetryOnLowMemory(
        zylcore::config::ErrorManager::Get(), GetDataSize(),
        [this] {
            mData =
                static_cast<char*>(::operator new (GetDataSize(), std::align_val_t{mAlignment}));
        },
        3);
}

// Aligned memory has to be freed with the alignment it was allocated with.
MemBuffer::~MemBuffer()
{
    ::operator delete (mData, std::align_val_t{mAlignment});
}

void MemBuffer::SwapColorChannels()
{
    // Reversing four bytes is its own inverse, so a second call undoes the first.
    if (mChannels != 4)
        return;
    for (int y = 0; y < mHeight; ++y) {
        char* pixel = mData + static_cast<std::size_t>(y) * mRowBytes;
        for (int x = 0; x < mWidth; ++x, pixel += 4)
            std::reverse(pixel, pixel + 4);
    }
}

} // namespace zylui::drawbot
