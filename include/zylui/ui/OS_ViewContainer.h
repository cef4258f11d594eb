#pragma once

#include "zylui/ui/OS_ScaledView.h"

namespace zylui::ui {

// The window that hosts a tree of sub-views: the content of dialogs, popups and embedded native
// controls. Its native window exists from the start and moves into whatever window it is put in.
//
// In a view it lies as any other node does: its frame is in the units of that view, and it moves,
// scrolls and hides with it and ends where the views around it do. Only other windows are seen
// above it. In another window its frame is in pixels, as its own bounds always are.
class ZYLUI_API OS_ViewContainer : public OS_ScaledView {
public:
    explicit OS_ViewContainer(bool doubleBuffered);
    ~OS_ViewContainer() override;

    // UI_Node
    RectT<Long32> UI_GetLocalRect(bool inParent) const override;
    RectT<float> UI_GetLocalRectF(bool inParent) const override;
    void UI_SetLocalRect(RectT<Long32> const& frame) override;
    void UI_SetLocalRectF(RectT<float> const& frame) override;
    bool UI_SupportsDrawbot() const override { return true; }
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

    // OS_Window
    void UI_SynchronizeParent() override;

    bool UI_GetDoubleBuffered() const { return mDoubleBuffered; }

protected:
    // UI_Node
    void UI_NodeChanged(NodeChange change) override;

private:
    void Place_();

    bool mDoubleBuffered;
    RectT<float> mRequestedRect{0, 0, 0, 0}; // applied again in each new parent
};

} // namespace zylui::ui
