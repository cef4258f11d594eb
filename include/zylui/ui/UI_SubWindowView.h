#pragma once

#include "zylui/ui/UI_SubView.h"

namespace zylui::ui {

class SubWindow;

// A view that is a native child window: for native controls, video or a host's own rendering. The
// window follows the view's place, visibility and root window.
class ZYLUI_API UI_SubWindowView : public UI_SubView {
public:
    using SubWindowFactory =
        boost::shared_ptr<boost::function<boost::intrusive_ptr<SubWindow>(UI_SubWindowView* view)>>;

    explicit UI_SubWindowView(SubWindowFactory factory = SubWindowFactory());
    ~UI_SubWindowView() override;

    // UI_Node
    void UI_SetParent(UI_Container* parent) override;

    virtual HWND GetPlatformWindow(bool = false) const;

    void SetProxy(UI_Node* proxy); // gets the events of the window
    void ReleaseWindowOwnership() { mOwnershipReleased = true; } // who takes it destroys the window

protected:
    // UI_Node
    void UI_NodeChanged(NodeChange change) override;

    void CreateSubWindow();
    void CheckRootWindowChanged();
    void SyncSubWindowBounds();

private:
    boost::intrusive_ptr<SubWindow> mSubWindow;
    bool mOwnershipReleased = false;
    SubWindowFactory mFactory;
};

} // namespace zylui::ui
