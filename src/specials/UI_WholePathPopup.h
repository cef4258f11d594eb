#pragma once

#include "zylui/popups/UI_PopupWindow.h"
#include "zylui/ui/OS_ViewContainer.h"
#include "zylui/ui/UI_SubView.h"

namespace zylui::controls {

class UI_PathBar;
class UI_ScrollView;

void DrawPathBackground(ui::UI_Node const& view, drawbot::Drawbot* drawbot);

// The path in rows as wide as the bar, which it covers
class UI_WholePathPopup : public UI_PopupWindow {
public:
    UI_WholePathPopup(drawbot::SupplierInterface const* drawSupplier, UI_PathBar* bar);

    void Empty(); // its atoms act for those of the bar, which go
    void ShowPath(UI_PathBar const& bar); // as it is now

    // UI_Node
    bool UI_WantsKeyboardFocus() const override { return true; }

private:
    boost::intrusive_ptr<ui::UI_SubView> const mRows;
    boost::intrusive_ptr<UI_ScrollView> const mScrollView;
    boost::intrusive_ptr<ui::OS_ViewContainer> const mContent;
};

} // namespace zylui::controls
