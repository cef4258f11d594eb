#pragma once

#include "zylui/drawbot/DrawingUtils.h"

namespace zylui::controls {

// As utils::FillPathWithGradient(), except where gradients are switched off: there a brighter theme
// gives more of the first colour instead of the last.
void ShadeFace(drawbot::Drawbot* drawbot, RectT<float> const& rect, drawbot::PathP const& path,
    drawbot::ColorRGBA const& first, drawbot::ColorRGBA const& last, float middle, int angle);

} // namespace zylui::controls
