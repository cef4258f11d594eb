#pragma once

#include "zylui/drawbot/DrawingUtils.h"

namespace zylui::controls {

// As FillPathWithGradient(), for what is pressed or dragged. Where gradients are switched off, the
// brighter the theme the more it has of the first colour.
void ShadeFace(drawbot::Drawbot* drawbot, RectT<float> const& rect, drawbot::PathP const& path,
    drawbot::ColorRGBA const& first, drawbot::ColorRGBA const& last, float middle, int angle);

} // namespace zylui::controls
