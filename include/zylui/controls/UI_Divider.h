#pragma once

#include "zylui/controls/UI_ControlView.h"

namespace zylui::controls {

class DrawParameters;

// An etched line between groups of controls, along the longer side of its rect.
class ZYLUI_API UI_Divider : public UI_ControlView {
public:
    UI_Divider()
    {
        UI_SetNodeID("UI_Divider");
        SetAccessibleRole(accessibility::kRoleGraphic);
    }

    static void Draw(DrawParameters const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
};

} // namespace zylui::controls
