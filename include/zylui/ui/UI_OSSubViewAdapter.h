#pragma once

#include "zylui/ui/UI_SubView.h"

namespace zylui::ui {

class OS_Window;

// Puts a native child window, such as an edit field, into a tree of sub-views, and keeps its place,
// its visible part and its visibility in step with them. The native window is added as the child of
// GetOSViewContainer(). An OS_ViewContainer, such as an OpenGL view, needs none.
class ZYLUI_API UI_OSSubViewAdapter : public UI_SubView {
public:
    UI_OSSubViewAdapter();

    UI_SubView* GetTransformContainer() { return ChildGetAs<UI_SubView>(0, false); }
    UI_SubView const* GetTransformContainer() const { return ChildGetAs<UI_SubView>(0, false); }
    OS_Window* GetOSViewContainer() const;
    OS_Window* GetOSView() const; // the embedded window
    bool HasOSChildView() const;

protected:
    // UI_Node
    void UI_NodeChanged(NodeChange change) override;

private:
    bool IsOSChildViewValid() const;
    void SubViewParentChanged();
    void SubViewParentTransformChanged();
    void PlaceOSView_(PointT<float> const& inverseScale);

    int mPlacing = 0; // placing causes changes that would place again
};

// The part of a window that its ancestors leave visible
ZYLUI_API RectT<Long32> UI_GetGlobalVisibleRect(OS_Window const* window);

} // namespace zylui::ui
