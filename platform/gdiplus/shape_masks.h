#pragma once

#include "platform/gdiplus/gdiplus_internal.h"

namespace Gdiplus {

// How far a filled shape covers each pixel of the target
struct ShapeMask {
    pixman_image_t* coverage;
    RECT pixels;
};

// Interfaces fill the same few shapes all the time: the corners of buttons, thumbs, marks. Their
// edges are worked out once. None for a large shape.
std::optional<ShapeMask> FindShapeMask(
    GpPath const& path, cairo_matrix_t const& matrix, DrawingState const& state);

} // namespace Gdiplus
