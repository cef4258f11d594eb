#pragma once

#include "zylui/controls/DrawTextButtonParameters.h"

namespace zylui::controls {

// Paints a button of a path bar, which is flat until it is pressed or the mouse is over it.
void DrawPathFace(DrawTextButtonParameters& params, bool isRaised, drawbot::Drawbot* drawbot);

} // namespace zylui::controls
