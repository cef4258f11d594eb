#pragma once

#include "zylui/containers/TabItemAction.h"
#include "zylui/controls/UI_ControlView.h"
#include "zylui/ui/WeakNode.h"

namespace zylui::controls {

class UI_TabWell;

// What looks like a tab. It tells the well's owner of presses and context clicks.
class ZYLUI_API UI_TabItemBase : public UI_ControlView {
public:
    UI_TabItemBase(TabItemActionFunction actionFunction, UI_TabWell const& well);

    // Hosts may keep a tab for longer than its well. Then FindTabWell_() answers null, and
    // GetTabWell() is an error.
    UI_TabWell const& GetTabWell() const;
    UI_TabWell const* FindTabWell_() const;

    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_InvalidateOnMouseOverChange(bool) const override { return !IsDisabled(); }

protected:
    virtual int GetTabIndex() const { return UI_GetIndex(); } // that the owner is told

    TabItemActionFunction const& GetActionFunction_() const { return mActionFunction; }

private:
    TabItemActionFunction mActionFunction;
    ui::WeakNode<UI_TabWell const> mTabWell;
};

} // namespace zylui::controls
