#include "platform/desktop/canvas.h"

#include "platform/base/rects.h"

#include <X11/extensions/Xfixes.h>
#include <X11/extensions/shapeconst.h>

#include <string>

namespace platform {
namespace {

constexpr unsigned long kOurRed = 0xFF0000, kOurGreen = 0xFF00, kOurBlue = 0xFF;

bool HasCompositor(Display* display)
{
    auto const name = "_NET_WM_CM_S" + std::to_string(DefaultScreen(display));
    return XGetSelectionOwner(display, XInternAtom(display, name.c_str(), False)) != None;
}

// What of a picture can be seen. The rest would be black without a compositor.
XserverRegion FindShape(Display* display, Desktop::Pixels const& pixels)
{
    constexpr std::uint32_t kHalf = 0x80000000; // of the alpha

    std::vector<XRectangle> runs;
    for (int y = 0; y < pixels.height; ++y) {
        auto const* const row = reinterpret_cast<std::uint32_t const*>(
            static_cast<char const*>(pixels.bytes) + y * pixels.stride);
        for (int x = 0; x < pixels.width; ++x) {
            if (row[x] < kHalf)
                continue;
            if (x == 0 || row[x - 1] < kHalf)
                runs.push_back({static_cast<short>(x), static_cast<short>(y), 0, 1});
            ++runs.back().width;
        }
    }
    return XFixesCreateRegion(display, runs.data(), static_cast<int>(runs.size()));
}

// A compositor may come and go.
void CutOut(Display* display, ::Window window, Desktop::Pixels const& pixels, bool isBlended)
{
    auto const shape = isBlended ? None : FindShape(display, pixels);
    XFixesSetWindowShapeRegion(display, window, ShapeBounding, 0, 0, shape);
    if (shape)
        XFixesDestroyRegion(display, shape);
}

} // namespace

// Windows of another depth than their screen stay black there, but for those with alpha.
XVisualInfo XCanvas::FindVisual(Display* display, bool withAlpha)
{
    auto const screen = DefaultScreen(display);
    XVisualInfo found = {};
    for (int const depth : {withAlpha ? 32 : 0, DefaultDepth(display, screen)})
        if (depth && XMatchVisualInfo(display, screen, depth, TrueColor, &found))
            return found;
    found.visual = DefaultVisual(display, screen);
    found.depth = DefaultDepth(display, screen);
    return found;
}

XCanvas::XCanvas(Display* display, ::Window window, XVisualInfo const& visual, bool withAlpha)
    : mDisplay(display)
    , mWindow(window)
    , mContext(XCreateGC(display, window, 0, nullptr))
    , mHasAlpha(withAlpha)
    , mDepth(visual.depth)
    , mHasOurPixels(visual.visual->red_mask == kOurRed && visual.visual->green_mask == kOurGreen
          && visual.visual->blue_mask == kOurBlue)
    , mReds(GetShades(visual.visual->red_mask))
    , mGreens(GetShades(visual.visual->green_mask))
    , mBlues(GetShades(visual.visual->blue_mask))
{
}

XCanvas::~XCanvas()
{
    XFreeGC(mDisplay, mContext);
}

XCanvas::Shades XCanvas::GetShades(unsigned long mask)
{
    Shades shades = {};
    auto const step = mask & (~mask + 1); // its lowest bit
    auto const most = step ? mask / step : 0;
    for (std::size_t i = 0; i < shades.size(); ++i)
        shades[i] = static_cast<std::uint32_t>((i * most + 127) / 255 * step);
    return shades;
}

void XCanvas::Present(Desktop::Pixels const& pixels, RECT const* changed, std::size_t count)
{
    if (mHasAlpha)
        CutOut(mDisplay, mWindow, pixels, mDepth == 32 && HasCompositor(mDisplay));
    RECT const whole = {0, 0, pixels.width, pixels.height};
    for (auto const* rect = changed; rect != changed + count; ++rect) {
        auto const part = Intersect(*rect, whole);
        if (IsEmpty(part))
            continue;
        if (mHasOurPixels)
            Put(pixels, 32, GetOrigin(part), part);
        else if (mDepth > 16)
            Convert<std::uint32_t>(pixels, part);
        else
            Convert<std::uint16_t>(pixels, part);
    }
    XFlush(mDisplay);
}

template <class Pixel> void XCanvas::Convert(Desktop::Pixels const& pixels, RECT const& part)
{
    constexpr int kAlignment = 4; // of rows, for the server
    int const width = GetWidth(part), height = GetHeight(part);
    int const stride =
        (width * static_cast<int>(sizeof(Pixel)) + kAlignment - 1) / kAlignment * kAlignment;
    mConverted.resize(static_cast<std::size_t>(stride) * static_cast<std::size_t>(height));
    for (int y = 0; y < height; ++y) {
        auto const* const from =
            reinterpret_cast<std::uint32_t const*>(static_cast<char const*>(pixels.bytes)
                + static_cast<std::ptrdiff_t>(part.top + y) * pixels.stride)
            + part.left;
        auto* const to =
            reinterpret_cast<Pixel*>(mConverted.data() + static_cast<std::ptrdiff_t>(y) * stride);
        for (int x = 0; x < width; ++x)
            to[x] = static_cast<Pixel>(mReds[from[x] >> 16 & 0xFF] | mGreens[from[x] >> 8 & 0xFF]
                | mBlues[from[x] & 0xFF]);
    }
    Put({mConverted.data(), width, height, stride}, 8 * sizeof(Pixel), {0, 0}, part);
}

void XCanvas::Put(Desktop::Pixels const& pixels, int bits, POINT from, RECT const& to)
{
    XImage image = {};
    image.width = pixels.width;
    image.height = pixels.height;
    image.format = ZPixmap;
    image.data = static_cast<char*>(const_cast<void*>(pixels.bytes));
    image.byte_order = __BYTE_ORDER__ == __ORDER_LITTLE_ENDIAN__ ? LSBFirst : MSBFirst;
    image.bitmap_bit_order = image.byte_order;
    image.bitmap_unit = image.bitmap_pad = 32;
    image.bits_per_pixel = bits;
    image.depth = mDepth;
    image.bytes_per_line = pixels.stride;
    XInitImage(&image);
    XPutImage(mDisplay, mWindow, mContext, &image, from.x, from.y, to.left, to.top,
        static_cast<unsigned>(GetWidth(to)), static_cast<unsigned>(GetHeight(to)));
}

} // namespace platform
