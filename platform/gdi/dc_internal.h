#pragma once

#include "platform/base/handles.h"
#include "platform/gdi/regions.h"

namespace platform {

struct DeletePixels {
    void operator()(cairo_surface_t* pixels) const { cairo_surface_destroy(pixels); }
};
using Pixels = std::unique_ptr<cairo_surface_t, DeletePixels>;

// The record behind an HDC.
struct DeviceContext : HandleObject {
    Pixels pixels;
    POINT origin = {}; // of the caller's coordinates, on the pixels
    Region visible; // the only pixels it may change
};

// What DeleteObject ends.
struct GdiObject : HandleObject { };

// The record behind an HRGN.
struct RegionObject : GdiObject {
    explicit RegionObject(Region const& given)
        : region(given)
    {
    }
    Region region;
};

} // namespace platform
