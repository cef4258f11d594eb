#pragma once

#include "zylcore/Types.h"

#include <array>
#include <cstddef>
#include <utility>
#include <vector>

// What the parties of measure-and-place layout tell each other. Everything is in whole pixels, once
// for each axis: index 0 is horizontal, 1 vertical. Pairs hold the leading side (left, top) first.
namespace orrivan {

// How large an object would like to be.
struct extents_t {
    struct slice_t {
        zylcore::Long32 length = 0;
        std::pair<zylcore::Long32, zylcore::Long32> outset; // what is drawn beyond the box
        std::pair<zylcore::Long32, zylcore::Long32> frame; // the border around its children
        std::pair<zylcore::Long32, zylcore::Long32> spare; // for measurers
        std::vector<zylcore::Long32> guide_set; // such as a baseline, from the leading edge
    };

    slice_t& operator[](std::size_t axis) { return slices[axis]; }
    slice_t const& operator[](std::size_t axis) const { return slices[axis]; }
    slice_t& horizontal_slice() { return slices[0]; }
    slice_t const& horizontal_slice() const { return slices[0]; }
    slice_t& vertical_slice() { return slices[1]; }
    slice_t const& vertical_slice() const { return slices[1]; }

    zylcore::Long32& width() { return slices[0].length; }
    zylcore::Long32 width() const { return slices[0].length; }
    zylcore::Long32& height() { return slices[1].length; }
    zylcore::Long32 height() const { return slices[1].length; }

    std::array<slice_t, 2> slices;
};

// Where it is put.
struct place_data_t {
    struct slice_t {
        zylcore::Long32 length = 0;
        zylcore::Long32 position = 0;
        std::pair<zylcore::Long32, zylcore::Long32> outset;
        std::vector<zylcore::Long32> guide_set;
    };

    slice_t& operator[](std::size_t axis) { return slices[axis]; }
    slice_t const& operator[](std::size_t axis) const { return slices[axis]; }
    slice_t& horizontal_slice() { return slices[0]; }
    slice_t const& horizontal_slice() const { return slices[0]; }
    slice_t& vertical_slice() { return slices[1]; }
    slice_t const& vertical_slice() const { return slices[1]; }

    std::array<slice_t, 2> slices;
};

} // namespace orrivan
