#pragma once

#include "platform/gdiplus/gdiplus_internal.h"

namespace Gdiplus {

// How far a filled shape covers each pixel of the target
struct ShapeMask {
    // Neighbours in a row that are covered, all of them as a whole or all in part
    struct Run {
        int row, start, end; // from the corner
        int shares; // where those of its pixels begin, or kWhole
    };
    static constexpr int kWhole = -1;

    struct Coverage {
        std::vector<Run> runs; // from the top, and from the left
        std::vector<BYTE> shares;
    };

    Coverage const& coverage;
    RECT pixels; // around it
};

// Interfaces fill the same few shapes all the time: the corners of buttons, thumbs, marks. Their
// edges are worked out once. None for a large shape, or for one that comes for the first time.
std::optional<ShapeMask> FindShapeMask(
    GpPath const& path, cairo_matrix_t const& matrix, DrawingState const& state);

} // namespace Gdiplus
