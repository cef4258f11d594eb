#pragma once

#include "zylui/containers/UI_TabView.h"

#include <utility>

namespace zylui::controls {

// Belongs into a window of its own, where its owner puts it back as soon as it comes elsewhere.
class LeavingPage : public UI_TabView {
public:
    explicit LeavingPage(UI_Node* home)
        : mHome(home)
    {
    }

protected:
    // UI_Node
    void UI_NodeChanged(NodeChange change) override
    {
        UI_TabView::UI_NodeChanged(change);
        if (change == kNodeChangeParent && mHome && UI_GetParentNode())
            std::exchange(mHome, nullptr)->ChildPushBack(this);
    }

private:
    UI_Node* mHome;
};

} // namespace zylui::controls
