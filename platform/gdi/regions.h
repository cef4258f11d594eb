#pragma once

#include "platform/base/rects.h"

#include <cairo.h>
#include <pixman.h>

#include <vector>

namespace platform {

// A set of whole pixels. Copies allocate only when it has more than one rectangle.
class Region {
public:
    // Its rectangles lie in bands, and each of them cuts those beside it in its band. Where many
    // things lie side by side, such as the bars of meters, they stay whole in columns.
    enum Bands { kRows, kColumns };

    Region() { pixman_region32_init(&mRegion); }
    Region(RECT const& rect);
    explicit Region(std::vector<RECT> const& rects, Bands bands = kRows); // which may overlap
    explicit Region(cairo_surface_t* bits); // the pixels that are set in a CAIRO_FORMAT_A1 picture
    Region(Region const& other);
    Region(Region&& other) noexcept;
    Region& operator=(Region other) noexcept;
    ~Region() { pixman_region32_fini(&mRegion); }

    bool IsEmpty() const { return !pixman_region32_not_empty(&mRegion); }
    bool Overlaps(RECT const& rect) const;
    int GetComplexity() const; // as callers are told: NULLREGION, SIMPLEREGION, COMPLEXREGION
    RECT GetBox() const;
    std::vector<RECT> GetRects() const; // in rows from the top, or columns from the left

    template <class Visit> void ForEachRect(Visit const& visit) const
    {
        int count = 0;
        auto const* const boxes = pixman_region32_rectangles(&mRegion, &count);
        for (int i = 0; i < count; ++i)
            visit(FromBox(boxes[i]));
    }

    void Add(Region const& other);
    void Subtract(Region const& other);
    void Intersect(Region const& other);
    void Move(POINT by);

    friend bool operator==(Region const& a, Region const& b);

private:
    using Combination = pixman_bool_t(
        pixman_region32_t*, pixman_region32_t const*, pixman_region32_t const*);

    pixman_box32_t ToBox(RECT const& rect) const
    {
        return mBands == kRows ? pixman_box32_t{rect.left, rect.top, rect.right, rect.bottom}
                               : pixman_box32_t{rect.top, rect.left, rect.bottom, rect.right};
    }
    RECT FromBox(pixman_box32_t const& box) const
    {
        return mBands == kRows ? RECT{box.x1, box.y1, box.x2, box.y2}
                               : RECT{box.y1, box.x1, box.y2, box.x2};
    }
    Region InBands(Bands bands) const;
    void Combine(Region const& other, Combination* combine);
    bool Cut(Region const& region, RECT const& rect);

    pixman_region32_t mRegion; // knows only rows, so columns have their x and y exchanged there
    Bands mBands = kRows;
};

} // namespace platform
