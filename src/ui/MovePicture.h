#pragma once

#include "zylui/ui/UI_SubView.h"

namespace zylui::ui {

// Moves what a window shows in a view, between two places in the view's units, and marks what that
// leaves. Answers false where something lies over it or a place is none of whole pixels: then all
// of it has to be painted. What lies behind must look the same everywhere.
bool MovePicture(UI_SubView const& view, PointT<float> const& from, PointT<float> const& to);

// Of windows, now. What they paint anew is no longer marked, and does not show yet.
extern int paintsUnderWay;

} // namespace zylui::ui
