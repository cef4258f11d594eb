#pragma once

#include "zylui/platform/desktop/desktop.h"

#include <X11/Xlib.h>
#include <X11/Xutil.h>

#include <array>
#include <cstdint>
#include <vector>

namespace platform {

// Brings the picture of a window to the X server, in the colours of its screen: some have 10 bits
// for each, others 16 for all three.
class XCanvas {
public:
    static XVisualInfo FindVisual(Display* display, bool withAlpha); // for a new window

    XCanvas(Display* display, ::Window window, XVisualInfo const& visual, bool withAlpha);
    ~XCanvas();
    XCanvas(XCanvas const&) = delete;
    XCanvas& operator=(XCanvas const&) = delete;

    void Present(Desktop::Pixels const& pixels, RECT const* changed, std::size_t count);

private:
    // Of one colour in the server's pixels, by how much of it is in ours
    using Shades = std::array<std::uint32_t, 256>;

    static Shades GetShades(unsigned long mask);
    template <class Pixel> void Convert(Desktop::Pixels const& pixels, RECT const& part);
    void Put(Desktop::Pixels const& pixels, int bits, POINT from, RECT const& to);

    Display* const mDisplay;
    ::Window const mWindow;
    GC const mContext;
    bool const mHasAlpha;
    int const mDepth;
    bool const mHasOurPixels;
    Shades mReds, mGreens, mBlues;
    std::vector<char> mConverted;
};

} // namespace platform
