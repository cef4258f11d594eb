#pragma once

#include "zylui/containers/UI_ScrollView.h"

namespace zylui::controls {

// Controls that the user arranges. With Shift or Control the middle button moves the control under
// the mouse; while it is held, the arrow keys move it, too, or resize it with Caps Lock. Turning
// the wheel with the middle button held zooms. Its double click opens a menu that saves the
// arrangement in a file or takes it from one.
class ZYLUI_API UI_ControlsContainer : public UI_ScrollView {
public:
    explicit UI_ControlsContainer(
        Flags<ULong32> options = Flags<ULong32>(kScrollViewPassive)); // ScrollViewOption

    // Arranges the controls by an XML text, see RestoreControlsLayout().
    PointT<float> RestoreLayout(UTF8String const& xml);

    // Ask people for a file.
    void SaveLayoutToFileDialog();
    PointT<float> RestoreLayoutFromFileDialog(); // the size that was stored, 0 when they gave up

    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    bool UI_WantsKeyboardFocusFromAdvance() const override { return false; } // the controls do

private:
    void DoContextMenu(ui::MouseEvent const& event);
    bool Zoom_(ui::MouseEvent const& event);
    UI_ControlView* GetOutermostControl_(ui::UI_Node* target);
};

} // namespace zylui::controls
