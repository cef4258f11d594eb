#pragma once

#include "zylui/automation/MenuAction.h"

namespace zylui::automateui {

// People closed a window by its frame. In scripts it is a choice from the menus of the window that
// names no item. Each choice says whether it is one, since a path that got lost must close nothing.
class CloseWindowAction final : public MenuItemAction {
public:
    static bool IsIn(PropList const& event);

    // Action
    bool Serialize(PropList& event) const override;

    // MenuItemAction
    bool PlayAgainstNode(boost::intrusive_ptr<ui::UI_Node> node) override;
};

} // namespace zylui::automateui
