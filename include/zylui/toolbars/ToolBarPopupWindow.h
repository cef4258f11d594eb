#pragma once

#include "zylui/dialogs/UI_DialogViewContainer.h"
#include "zylui/toolbars/PictureToolBarItem.h"
#include "zylui/toolbars/UI_ToolBarBase.h"
#include "zylui/ui/OS_PopupWindow.h"

namespace zylui::controls {

class PaletteView;
class UI_Divider;

// The button editor: a dialog with all tools, to be dragged onto the tool bar below it. The tool
// bar opens it and does what its buttons ask for.
class ZYLUI_API ToolBarPopupWindow : public ui::OS_PopupWindow {
public:
    ToolBarPopupWindow(UTF16String const& toolBarID, drawbot::SupplierInterface const* drawSupplier,
        UI_ToolBarBase* owner, utility::ResourceManager const* resources,
        PictureToolBarItem::GetImageFunction getImage,
        PictureToolBarItem::GetTooltipFunction getTooltip,
        utility::DrawbotImageResourceCache* images, ToolBarItemsInfo const& items,
        boost::shared_ptr<boost::function<void()>> reset, bool showResetButton);

    void SetItems(ToolBarItemsInfo const& items);
    PointT<Long32> GetPreferredSize() const; // in units of the interface
    bool IsCancelled() const;

    // UI_Node
    void UI_Show(bool show) override;
    void UI_HandleOSEvent(ui::OS_Event* event) override;
    bool UI_DoPreKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

    // UI_Window
    void UI_Activate() override;

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

private:
    boost::intrusive_ptr<UI_Button> AddButton_(char const* text, float width);

    ui::UI_NodeManager::AddAndRemoveKeyboardEventFilterNode const mKeyboardFilter;
    Connections mHeard;
    boost::intrusive_ptr<ui::UI_DialogViewContainer> const mContainer;
    boost::intrusive_ptr<PaletteView> const mPalette;
    boost::intrusive_ptr<UI_Divider> const mDivider;
    boost::intrusive_ptr<UI_Button> mResetButton; // null when there is nothing to go back to
    boost::intrusive_ptr<UI_Button> mOKButton;
    boost::intrusive_ptr<UI_Button> mCancelButton;
};

} // namespace zylui::controls
