#pragma once

#include "zylui/ui/UI_SubView.h"

// How native windows lie in views. These have units of their own, and cut and hide what is in them.
namespace zylui::ui {

class OS_Window;

// In whose units a window has its place. Null in another window, and in an adapter, which has
// brought itself to whole pixels.
UI_SubView const* FindViewAround(OS_Window const& window);

// From the units of what lies in a view to the pixels of the window around it
ScaleMatrixT<float> GetMatrixToWindow(UI_SubView const& view);

// From the pixels of a window to the units of the view around it
ScaleMatrixT<float> GetMatrixToView(OS_Window const& window);

// Whether a view lies in a window and shows there, as far as that depends on views
bool IsShownInWindow(UI_Node const& view);

// The part of a node that those around it leave visible, up to the given one, in whose coordinates
// it is. Null: all of them, on the screen.
RectT<float> GetVisibleArea(UI_Node const& node, UI_Node const* within);

// Leaves of a window what its views leave visible. Windows cut what is in them by themselves.
void CutByViews(OS_Window const& window);

} // namespace zylui::ui
