#pragma once

#include "platform/base/rects.h"

#include <cairo.h>
#include <pixman.h>

#include <vector>

namespace platform {

// A set of whole pixels. Copies allocate only when it has more than one rectangle.
class Region {
public:
    Region() { pixman_region32_init(&mRegion); }
    Region(RECT const& rect);
    explicit Region(std::vector<RECT> const& rects); // which may overlap
    explicit Region(cairo_surface_t* bits); // the pixels that are set in a CAIRO_FORMAT_A1 picture
    Region(Region const& other);
    Region(Region&& other) noexcept;
    Region& operator=(Region other) noexcept;
    ~Region() { pixman_region32_fini(&mRegion); }

    bool IsEmpty() const { return !pixman_region32_not_empty(&mRegion); }
    bool Overlaps(RECT const& rect) const;
    int GetComplexity() const; // as callers are told: NULLREGION, SIMPLEREGION, COMPLEXREGION
    RECT GetBox() const;
    std::vector<RECT> GetRects() const; // in bands from the top, each from the left

    template <class Visit> void ForEachRect(Visit const& visit) const
    {
        int count = 0;
        auto const* const boxes = pixman_region32_rectangles(&mRegion, &count);
        for (int i = 0; i < count; ++i)
            visit(RECT{boxes[i].x1, boxes[i].y1, boxes[i].x2, boxes[i].y2});
    }

    void Add(Region const& other);
    void Subtract(Region const& other);
    void Intersect(Region const& other);
    void Move(POINT by);

    friend bool operator==(Region const& a, Region const& b)
    {
        return pixman_region32_equal(&a.mRegion, &b.mRegion);
    }

private:
    bool Cut(Region const& region, RECT const& rect);

    pixman_region32_t mRegion;
};

} // namespace platform
