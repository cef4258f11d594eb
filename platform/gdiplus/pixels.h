#pragma once

#include "platform/base/types.h"

#include <cairo.h>
#include <pixman.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <utility>

namespace Gdiplus {

template <auto Release> struct Releaser {
    template <class Object> void operator()(Object* object) const { Release(object); }
};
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

// The pixel that a coordinate falls on. A hair's breadth decides nothing: halves always go down.
inline int RoundToPixel(double value)
{
    return static_cast<int>(std::ceil(value - 0.502));
}

inline bool IsInvertible(cairo_matrix_t const& m)
{
    auto const determinant = m.xx * m.yy - m.xy * m.yx;
    return determinant != 0 && std::isfinite(determinant) && std::isfinite(m.x0 + m.y0);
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

    double red, green, blue, alpha;
};

inline pixman_color_t ToPixmanColor(DWORD argb)
{
    Channels const c(argb);
    // Cuts the range into equal parts like cairo, so that both ways give the same pixels.
    auto const convert = [](double value) {
        auto const scaled = static_cast<unsigned>(value * 65536);
        return static_cast<std::uint16_t>(scaled - (scaled >> 16));
    };
    return {convert(c.red * c.alpha), convert(c.green * c.alpha), convert(c.blue * c.alpha),
        convert(c.alpha)};
}

// The pixels from x1 to before x2 in the rows from y1 to before y2.
using Box = pixman_box32_t;

inline Box Intersect(Box const& a, Box const& b)
{
    return {std::max(a.x1, b.x1), std::max(a.y1, b.y1), std::min(a.x2, b.x2), std::min(a.y2, b.y2)};
}
inline bool IsEmpty(Box const& box)
{
    return box.x1 >= box.x2 || box.y1 >= box.y2;
}

// A set of whole pixels. Copies allocate only when it consists of several boxes.
class PixelRegion {
public:
    PixelRegion() { pixman_region32_init(&mRegion); }
    explicit PixelRegion(Box const& box)
        : PixelRegion(&box, 1)
    {
    }
    PixelRegion(Box const* boxes, int count) { pixman_region32_init_rects(&mRegion, boxes, count); }
    // The pixels that are set in a picture of single bits.
    explicit PixelRegion(pixman_image_t* bits) { pixman_region32_init_from_image(&mRegion, bits); }
    PixelRegion(PixelRegion const& other)
        : PixelRegion()
    {
        pixman_region32_copy(&mRegion, &other.mRegion);
    }
    PixelRegion(PixelRegion&& other) noexcept
        : PixelRegion()
    {
        std::swap(mRegion, other.mRegion);
    }
    PixelRegion& operator=(PixelRegion other) noexcept
    {
        std::swap(mRegion, other.mRegion);
        return *this;
    }
    ~PixelRegion() { pixman_region32_fini(&mRegion); }

    Box const& Bounds() const { return mRegion.extents; }
    bool IsEmpty() const { return !pixman_region32_not_empty(&mRegion); }
    Box const* begin() const { return pixman_region32_rectangles(&mRegion, nullptr); }
    Box const* end() const { return begin() + pixman_region32_n_rects(&mRegion); }

    void Intersect(PixelRegion const& other)
    {
        pixman_region32_intersect(&mRegion, &mRegion, &other.mRegion);
    }
    void Translate(int x, int y) { pixman_region32_translate(&mRegion, x, y); }

    friend bool operator==(PixelRegion const& a, PixelRegion const& b)
    {
        return pixman_region32_equal(&a.mRegion, &b.mRegion);
    }

private:
    pixman_region32_t mRegion;
};

} // namespace Gdiplus
