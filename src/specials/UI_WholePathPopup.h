#pragma once

#include "zylui/popups/UI_PopupWindow.h"

namespace zylui::controls {

class UI_PathBar;

void DrawPathBackground(ui::UI_Node const& view, drawbot::Drawbot* drawbot);

// The path as it is now, in rows as wide as the bar, which it covers
class UI_WholePathPopup : public UI_PopupWindow {
public:
    UI_WholePathPopup(drawbot::SupplierInterface const* drawSupplier, UI_PathBar* bar);

    // UI_Node
    bool UI_WantsKeyboardFocus() const override { return true; }
};

} // namespace zylui::controls
