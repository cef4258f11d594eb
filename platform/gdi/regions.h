#pragma once

#include "platform/base/rects.h"

#include <cairo.h>

#include <memory>
#include <vector>

namespace platform {

// A set of whole pixels.
class Region {
public:
    Region();
    Region(RECT const& rect);
    Region(Region const& other);
    Region(Region&&) = default;
    Region& operator=(Region other);

    bool IsEmpty() const;
    bool Overlaps(RECT const& rect) const;
    RECT GetBox() const;
    std::vector<RECT> GetRects() const; // in bands from the top, each from the left

    void Add(Region const& other);
    void Subtract(Region const& other);
    void Intersect(Region const& other);
    void Move(POINT by);

private:
    struct Deleter {
        void operator()(cairo_region_t* region) const { cairo_region_destroy(region); }
    };
    std::unique_ptr<cairo_region_t, Deleter> mRegion;
};

} // namespace platform
