#pragma once

#include "platform/base/rects.h"
#include "platform/base/releaser.h"

#include <cairo.h>
#include <pixman.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <cwchar>
#include <iterator>
#include <memory>

namespace Gdiplus {

using platform::Releaser;
using SurfacePtr = std::unique_ptr<cairo_surface_t, Releaser<cairo_surface_destroy>>;
using ContextPtr = std::unique_ptr<cairo_t, Releaser<cairo_destroy>>;
using PatternPtr = std::unique_ptr<cairo_pattern_t, Releaser<cairo_pattern_destroy>>;
using PixmanPtr = std::unique_ptr<pixman_image_t, Releaser<pixman_image_unref>>;

// A surface's memory as pixman sees it.
inline PixmanPtr ToPixman(cairo_surface_t* surface)
{
    auto const getFormat = [&] {
        switch (cairo_image_surface_get_format(surface)) {
        case CAIRO_FORMAT_A1:
            return PIXMAN_a1;
        case CAIRO_FORMAT_A8:
            return PIXMAN_a8;
        case CAIRO_FORMAT_RGB24:
            return PIXMAN_x8r8g8b8;
        default:
            return PIXMAN_a8r8g8b8;
        }
    };
    return PixmanPtr(pixman_image_create_bits(getFormat(), cairo_image_surface_get_width(surface),
        cairo_image_surface_get_height(surface),
        reinterpret_cast<DWORD*>(cairo_image_surface_get_data(surface)),
        cairo_image_surface_get_stride(surface)));
}

inline RECT GetBounds(cairo_surface_t* surface)
{
    return {0, 0, cairo_image_surface_get_width(surface), cairo_image_surface_get_height(surface)};
}

// Cairo's fixed-point numbers end a little further out.
constexpr double kFarthestPixel = 1 << 22;

// From there on its soft edges get inexact, while surfaces are smaller by far.
constexpr double kFarthestExactPixel = 1 << 17;

// What is no number lies far out as well.
inline double Limit(double value, double farthest)
{
    return std::min(farthest, std::max(-farthest, value));
}
inline double LimitPixel(double value)
{
    return Limit(value, kFarthestPixel);
}

// The pixel that a coordinate falls on. A hair's breadth decides nothing: halves always go down.
inline int RoundToPixel(double value)
{
    return static_cast<int>(std::ceil(LimitPixel(value) - 0.502));
}

// The memory of a mask as cairo sees it
inline SurfacePtr ToCairo(pixman_image_t* mask)
{
    return SurfacePtr(
        cairo_image_surface_create_for_data(reinterpret_cast<BYTE*>(pixman_image_get_data(mask)),
            CAIRO_FORMAT_A8, pixman_image_get_width(mask), pixman_image_get_height(mask),
            pixman_image_get_stride(mask)));
}

struct Box {
    double left, top, right, bottom;
};

// Around what the matrix makes of a box
inline Box Transform(Box const& box, cairo_matrix_t const& matrix)
{
    Box bounds{INFINITY, INFINITY, -INFINITY, -INFINITY};
    for (double const cornerX : {box.left, box.right}) {
        for (double const cornerY : {box.top, box.bottom}) {
            auto const x = matrix.xx * cornerX + matrix.xy * cornerY + matrix.x0;
            auto const y = matrix.yx * cornerX + matrix.yy * cornerY + matrix.y0;
            bounds = {std::min(bounds.left, x), std::min(bounds.top, y), std::max(bounds.right, x),
                std::max(bounds.bottom, y)};
        }
    }
    return bounds;
}

inline bool IsInvertible(cairo_matrix_t const& m)
{
    auto const determinant = m.xx * m.yy - m.xy * m.yx;
    return determinant != 0 && std::isfinite(determinant) && std::isfinite(m.x0 + m.y0);
}

// Whether pixman's fixed-point numbers hold the scale between pixels and a picture or gradient, and
// how far they are moved. One that they do not hold would spoil the surface for good.
inline bool SuitsPatterns(cairo_matrix_t m, double farthest = kFarthestPixel)
{
    constexpr double limit = 1 << 14;
    auto const fits = [&] {
        return std::max({std::abs(m.xx), std::abs(m.xy), std::abs(m.yx), std::abs(m.yy)}) < limit;
    };
    return fits() && std::max(std::abs(m.x0), std::abs(m.y0)) < farthest
        && cairo_matrix_invert(&m) == CAIRO_STATUS_SUCCESS && fits();
}

// Multiplies the other channels by alpha, as cairo and pixman want them.
inline DWORD Premultiply(DWORD argb)
{
    auto const alpha = argb >> 24;
    if (alpha == 255)
        return argb;
    auto const scale = [&](unsigned shift) {
        auto const product = (argb >> shift & 0xFF) * alpha + 128;
        return (product + (product >> 8)) >> 8 << shift;
    };
    return alpha << 24 | scale(16) | scale(8) | scale(0);
}

inline DWORD Unpremultiply(DWORD argb)
{
    auto const alpha = argb >> 24;
    if (alpha == 255 || alpha == 0)
        return argb;
    auto const scale = [&](unsigned shift) {
        return std::min(((argb >> shift & 0xFF) * 255 + alpha / 2) / alpha, 255u) << shift;
    };
    return alpha << 24 | scale(16) | scale(8) | scale(0);
}

// A colour's channels from 0 to 1, not multiplied by alpha.
struct Channels {
    explicit Channels(DWORD argb)
        : red((argb >> 16 & 0xFF) / 255.0)
        , green((argb >> 8 & 0xFF) / 255.0)
        , blue((argb & 0xFF) / 255.0)
        , alpha((argb >> 24) / 255.0)
    {
    }

    bool operator==(Channels const& other) const
    {
        return red == other.red && green == other.green && blue == other.blue
            && alpha == other.alpha;
    }

    double red, green, blue, alpha;
};

inline pixman_color_t ToPixmanColor(DWORD argb)
{
    Channels const c(argb);
    // Rounds like cairo, so that both ways give the same pixels.
    auto const convert = [](double value) {
        return static_cast<std::uint16_t>(value * 0xFFFF + 0.5);
    };
    return {convert(c.red * c.alpha), convert(c.green * c.alpha), convert(c.blue * c.alpha),
        convert(c.alpha)};
}

// What cairo and pixman fill with, which is up to 1 darker than Premultiply() has it for pictures.
inline DWORD ToPixel(DWORD argb)
{
    auto const color = ToPixmanColor(argb);
    auto const convert = [](DWORD channel, unsigned shift) { return channel >> 8 << shift; };
    return convert(color.alpha, 24) | convert(color.red, 16) | convert(color.green, 8)
        | convert(color.blue, 0);
}

// As cairo does: it mixes gradients exactly, and a single colour a little less so.
enum Rounding : DWORD { HalvesDown = 0x7F, HalvesUp = 0x80 };

// A share of a colour, which is multiplied by alpha, over a pixel
inline DWORD Mix(DWORD color, DWORD share, DWORD pixel, Rounding half)
{
    using Spread = std::uint64_t; // each channel with room for a product
    constexpr Spread kChannels = 0x00FF00FF00FF00FF;
    auto const spread = [](Spread all) { return (all | all << 24) & kChannels; };
    auto const scale = [=](Spread channels, Spread by) {
        auto const product = channels * by + half * Spread{0x0001000100010001};
        return (product + (product >> 8 & kChannels)) >> 8 & kChannels;
    };
    auto const above = scale(spread(color), share);
    auto const mixed = above + scale(spread(pixel), 255 - (above >> 48));
    return static_cast<DWORD>(mixed | mixed >> 24);
}

inline void FillRow(DWORD* first, DWORD* last, DWORD color)
{
    // The C library picks the widest stores that the processor has.
    static_assert(sizeof(wchar_t) == sizeof(DWORD));
    std::wmemset(reinterpret_cast<wchar_t*>(first), static_cast<wchar_t>(color),
        static_cast<std::size_t>(last - first));
}

// The whole colour over the pixels of a row
inline void PutOver(DWORD* first, DWORD* last, DWORD color)
{
    constexpr int kStep = 4; // pixels, which compilers mix at a time

    // Most rows lie on one colour, for which it is mixed only once.
    auto const size = static_cast<std::size_t>(last - first) * sizeof(color);
    if (size > 0 && std::memcmp(first, first + 1, size - sizeof(color)) == 0)
        return FillRow(first, last, Mix(color, 255, *first, HalvesUp));

    auto const below = static_cast<std::uint16_t>(255 - (color >> 24));
    BYTE above[kStep * sizeof(color)];
    for (std::size_t i = 0; i < std::size(above); i += sizeof(color))
        std::memcpy(above + i, &color, sizeof(color));
    for (; last - first >= kStep; first += kStep) {
        auto* const channels = reinterpret_cast<BYTE*>(first);
        for (std::size_t i = 0; i < std::size(above); ++i) {
            auto const product = static_cast<std::uint16_t>(channels[i] * below + HalvesUp);
            auto const rest = static_cast<std::uint16_t>(DWORD{product} * 0x101 >> 16);
            channels[i] = static_cast<BYTE>(above[i] + rest);
        }
    }
    for (; first != last; ++first)
        *first = Mix(color, 255, *first, HalvesUp);
}

} // namespace Gdiplus
