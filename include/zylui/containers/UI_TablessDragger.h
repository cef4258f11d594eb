#pragma once

#include "zylui/containers/TabItemAction.h"
#include "zylui/ui/UI_SubView.h"

namespace zylui::controls {

class UI_PictureSupplyMessage;

// A handle for panels without tabs, placed by the host. A press on it is told as that of a tab.
class ZYLUI_API UI_TablessDragger : public ui::UI_SubView {
public:
    explicit UI_TablessDragger(TabItemActionFunction actionFunction);

    void SetTabItemActionFunction(TabItemActionFunction function) { mActionFunction = function; }

    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

protected:
    static void GetGripperImage(UI_PictureSupplyMessage* message);

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

private:
    TabItemActionFunction mActionFunction;
};

} // namespace zylui::controls
