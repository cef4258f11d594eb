/*
 * GDI+ draws straight into a vector of pixels through the arrow operator, and the getters read
 * that same vector.
 */
#pragma once

#include "zylui/platform/platform.h"

#include <cmath>
#include <string>
#include <vector>

// A small white picture to draw on, compared as text: '.' for white, '#' for black, and for greys
// how many tenths of the pixel are covered.
class Canvas {
public:
    Canvas(int width, int height)
        : mWidth(width)
        , mPixels(std::size_t(width) * height, 0xFFFFFFFF)
        , mBitmap(width, height, width * 4, Gdiplus::PixelFormat32bppPARGB,
              reinterpret_cast<BYTE*>(mPixels.data()))
        , mGraphics(&mBitmap)
    {
    }

    Gdiplus::Graphics* operator->() { return &mGraphics; }

    Gdiplus::ARGB At(int x, int y) const { return mPixels.at(std::size_t(y) * mWidth + x); }
    std::vector<Gdiplus::ARGB> const& GetPixels() const { return mPixels; }

    std::string GetText() const
    {
        std::string text;
        for (std::size_t i = 0; i < mPixels.size(); ++i) {
            if (i % mWidth == 0)
                text += '\n';
            // Only the lowest byte, blue, is read. A value of 128 gives 127 / 25.5, rounded to 5;
            // 243 and above become '.', 12 and below '#'.
            auto const covered = std::lround((255 - (mPixels[i] & 0xFF)) / 25.5);
            text += covered == 0 ? '.' : covered == 10 ? '#' : static_cast<char>('0' + covered);
        }
        return text;
    }

private:
    struct StartedDrawing {
        StartedDrawing()
        {
            Gdiplus::GdiplusStartupInput const input;
            Gdiplus::GdiplusStartup(&token, &input, nullptr);
        }
        ~StartedDrawing() { Gdiplus::GdiplusShutdown(token); }
        ULONG_PTR token = 0;
    };

    // Members are built in this order and destroyed in reverse: GDI+ has to run before the bitmap
    // exists and until it is gone, and the pixels must outlive the bitmap that uses them.
    StartedDrawing mStarted;
    int mWidth;
    std::vector<Gdiplus::ARGB> mPixels;
    Gdiplus::Bitmap mBitmap;
    Gdiplus::Graphics mGraphics;
};
