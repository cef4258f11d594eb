#pragma once

#include "zylui/platform/gdiplus/gdiplus.h"

#include <functional>
#include <string_view>

namespace platform {

// The way that gradients run. Further along it they are mixed a little different.
enum class Shading { kAcross, kDown };

// Paints within the bounds, or copies what was painted lately, where it would turn out the same:
// there are the same pixels, transform, clip and modes, and the look says whatever else the painter
// goes by. He takes the first pixel to lie at the corner.
void PaintOrRepeat(Gdiplus::Graphics const& graphics, POINT corner, Gdiplus::RectF const& bounds,
    Shading shading, std::string_view look, std::function<void()> const& paint);

} // namespace platform
