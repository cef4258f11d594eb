#pragma once

#include "platform/gdiplus/gdiplus_internal.h"

namespace Gdiplus {

// Draws a line so that each pixel looks the same whichever part of it is painted. One of many
// pieces, such as a waveform, is drawn in columns, each with the pieces that show there. So a
// narrow part costs little. Answers false when cairo does the same by itself.
bool DrawStroke(GpGraphics& graphics, GpPen const& pen, double width, GpPath const& path);

} // namespace Gdiplus
