#pragma once

#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/OSSupplier.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/utility/StartupShutdownGdiPlus.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace zylui::drawbot {

constexpr ColorRGBA kRed(1, 0, 0, 1);
constexpr ColorRGBA kGreen(0, 1, 0, 1);
constexpr ColorRGBA kBlue(0, 0, 1, 1);
constexpr ColorRGBA kBlack(0, 1);
constexpr ColorRGBA kWhite(1, 1);

// A picture in memory that can be compared as text, one letter for each pixel: "." for transparent,
// "#" and "o" for black and white, "r", "g" and "b" for pure colours, "+" for all between.
class Picture {
public:
    Picture(SupplierInterface const* supplier, int pictureWidth, int pictureHeight)
        : width(pictureWidth)
        , pixels(static_cast<std::size_t>(pictureWidth) * pictureHeight)
    {
        surface.SetImpl(supplier->NewBufferSurface(width, pictureHeight, width * 4,
            kPixelBGRAPremultiplied, pixels.data(), nullptr));
    }

    SurfaceInterface* operator->() { return surface.GetMutableImpl(); }

    std::string AsText()
    {
        surface->Flush();
        std::string text;
        for (std::size_t i = 0; i < pixels.size(); ++i) {
            text += ToLetter(pixels[i]);
            if ((i + 1) % width == 0)
                text += '\n';
        }
        return text;
    }

    int width;
    std::vector<unsigned> pixels;
    SurfaceP surface;

private:
    static char ToLetter(unsigned pixel)
    {
        switch (pixel) {
        case 0:
            return '.';
        case 0xFF000000:
            return '#';
        case 0xFFFFFFFF:
            return 'o';
        case 0xFFFF0000:
            return 'r';
        case 0xFF00FF00:
            return 'g';
        case 0xFF0000FF:
            return 'b';
        default:
            return '+';
        }
    }
};

// Gives a supplier that draws with GDI+.
class PictureTest : public testing::Test {
private:
    utility::StartupShutdownGdiPlus mGdiplus;

protected:
    boost::intrusive_ptr<SupplierInterface> supplier{NewOSSupplier()};
};

} // namespace zylui::drawbot
