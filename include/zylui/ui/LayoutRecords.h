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

// Where an object goes within its container. Along the flow, those aligned to the trailing edge
// have to come last. Guides, such as baselines, are lined up with those of the siblings.
enum alignment_t : zylcore::Long32 {
    align_lead = 0,
    align_trail = 1,
    align_middle = 2,
    align_scaled = 3, // along the flow: the farther back it begins, the farther it slides
    align_lead_fill = 4, // these take a share of the surplus
    align_trail_fill = 5,
    align_inherit = 6, // as the container wants its children
};

struct layout_attributes_placement_t {
    enum placement_t : zylcore::Long32 {
        placement_leaf = 0, // no container
        placement_column = 1,
        placement_row = 2,
        placement_overlay = 3, // children lie over each other
    };
};

// How an object wants to be laid out, and how it lays out its children.
struct placeable_attributes_t : layout_attributes_placement_t {
    struct axis_attributes_t {
        alignment_t alignment = align_inherit;
        bool suppress_guides = false;
        bool equal_guide_gaps = false; // for the guides along a container's flow
        std::pair<zylcore::Long32, zylcore::Long32> margin; // around its children
        alignment_t child_alignment = align_lead;
    };

    extents_t extents; // as last measured
    zylcore::Long32 indent = 0; // from the side to which it is aligned across the flow
    bool own_space = true; // its children's positions are relative to it
    std::vector<zylcore::Long32> spacing{
        0, 10}; // before each child; the last one holds for the rest
    std::array<axis_attributes_t, 2> axis;
    placement_t placement = placement_leaf;
};

} // namespace orrivan
