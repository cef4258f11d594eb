#pragma once

#include "zylui/ui/OS_ScaledView.h"

namespace zylui::ui {

// The window that hosts a tree of sub-views: the content of dialogs, popups and embedded native
// controls. Its native window exists from the start and moves into whatever window it is put in.
class ZYLUI_API OS_ViewContainer : public OS_ScaledView {
public:
    explicit OS_ViewContainer(bool doubleBuffered);
    ~OS_ViewContainer() override;

    // UI_Node
    void UI_SetLocalRect(RectT<Long32> const& frame) override;
    void UI_SetLocalRectF(RectT<float> const& frame) override;
    bool UI_SupportsDrawbot() const override { return true; }
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

    // OS_Window
    void UI_SynchronizeParent() override;

    bool UI_GetDoubleBuffered() const { return mDoubleBuffered; }

private:
    bool mDoubleBuffered;
    RectT<float> mRequestedRect{0, 0, 0, 0}; // applied again in each new parent
};

} // namespace zylui::ui
