#pragma once

#include "zylui/controls/UI_TextButton.h"
#include "zylui/ui/WeakNode.h"

namespace zylui::controls {

class UI_PathBar;

// Shows that there are more atoms at one end of a path bar, and opens the whole path.
class UI_PathEllipses : public UI_TextButton {
public:
    explicit UI_PathEllipses(UI_PathBar* pathBar);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

private:
    ui::WeakNode<UI_PathBar> mPathBar;
};

} // namespace zylui::controls
