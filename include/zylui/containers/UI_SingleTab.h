#pragma once

#include "zylui/containers/UI_TabItemBase.h"

namespace zylui::controls {

class DrawTabItemParameters;

// Stands in for the tabs of a well whose only tab is tabless: a thin strip with a gripper.
class ZYLUI_API UI_SingleTab : public UI_TabItemBase {
public:
    UI_SingleTab(TabItemActionFunction actionFunction, UI_TabWell const& well);

    static void Draw(DrawTabItemParameters const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

protected:
    // UI_TabItemBase
    int GetTabIndex() const override { return 0; }

private:
    drawbot::ImageInterface const* GetGripperImage(bool vertical) const;
};

} // namespace zylui::controls
