#pragma once

#include "platform/base/handles.h"

#include <cairo.h>

#include <memory>

namespace platform {

struct DeleteRegion {
    void operator()(cairo_region_t* region) const { cairo_region_destroy(region); }
};
using Region = std::unique_ptr<cairo_region_t, DeleteRegion>;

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

} // namespace platform
