#pragma once

#include "platform/gdiplus/pixels.h"

#include <string>
#include <string_view>

namespace Gdiplus {

// A file may claim any size in a few bytes.
constexpr std::int64_t kMostPixels = 1 << 26;

// A kind of picture file, known by its first bytes.
struct PictureFormat {
    std::string_view signature;
    SurfacePtr (*decode)(std::string_view file);
    bool (*isWhole)(std::string_view file); // null where the decoder notices a missing end
};

PictureFormat const* FindPictureFormat(std::string_view file); // null for all that GDI+ refuses

// Premultiplied pixels. Null for bytes that are no picture, or only the beginning of one.
SurfacePtr DecodePicture(std::string_view file);

std::string EncodePng(cairo_surface_t* picture);

// These lie in libraries of their own. On some machines gdk-pixbuf hands each picture to another
// process.
extern "C" cairo_surface_t* DecodePhoto(std::string_view file);
extern "C" cairo_surface_t* DecodeWithPixbuf(std::string_view file, char const* format);

} // namespace Gdiplus
