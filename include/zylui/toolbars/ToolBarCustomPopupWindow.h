#pragma once

#include "zylui/toolbars/PopupWindowViewContainer.h"
#include "zylui/toolbars/UI_ToolBarBase.h"
#include "zylui/ui/OS_PopupWindow.h"

namespace zylui::controls {

// The settings of one tool. Hosts derive from it, put their controls into the container and hand
// the panel to UI_ToolBar::ShowToolSettingsDialog().
class ZYLUI_API ToolBarCustomPopupWindow : public ui::OS_PopupWindow {
public:
    ToolBarCustomPopupWindow(UTF16String const& toolBarID,
        drawbot::SupplierInterface const* drawSupplier, UI_ToolBarBase* owner,
        ULong32 const& toolID);

    virtual PointT<Long32> GetPreferredSize(); // in units of the interface

    // UI_Node
    void UI_Show(bool show) override;
    void UI_HandleOSEvent(ui::OS_Event* event) override;

protected:
    UTF16String const& GetToolBarID() const { return mToolBarID; }
    ULong32 GetToolID() const { return mToolID; }
    boost::intrusive_ptr<PopupWindowViewContainer> GetContainer() const { return mContainer; }
    void CloseWindow() { CallFunction(mClosing); }

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

private:
    friend class UI_ToolBar;

    UTF16String const mToolBarID;
    ULong32 const mToolID;
    UI_ToolBarBase::ClosingFunction const mClosing;
    boost::intrusive_ptr<PopupWindowViewContainer> const mContainer;
    UI_ToolBarBase::ClosingFunction mShownOrHidden; // tells the tool bar that has it
};

} // namespace zylui::controls
