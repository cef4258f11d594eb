#pragma once

#include "zylui/toolbars/PictureToolBarItem.h"
#include "zylui/toolbars/PopupWindowViewContainer.h"
#include "zylui/toolbars/UI_ToolBarBase.h"
#include "zylui/ui/OS_PopupWindow.h"

namespace zylui::controls {

class PaletteView;
class UI_Divider;
class UI_TextButton;

// The button editor: a palette of all tools, to be dragged onto the tool bar below it. The tool bar
// opens it and does what its buttons ask for.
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
    bool IsCancelled() const { return mCancelled; }

    // UI_Node
    bool UI_DoPreKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

    // UI_Window
    void UI_PostClose() override; // the rest of the window must not wait for it

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

private:
    boost::intrusive_ptr<UI_TextButton> AddButton(
        char const* text, float width, boost::function<void()> press);
    void Close(bool cancelled);

    bool mCancelled = false;
    ui::UI_NodeManager::AddAndRemoveKeyboardEventFilterNode const mKeyboardFilter;
    Connections mHeard;
    UI_ToolBarBase::ClosingFunction const mClosing;
    boost::intrusive_ptr<PopupWindowViewContainer> const mContainer;
    boost::intrusive_ptr<PaletteView> const mPalette;
    boost::intrusive_ptr<UI_Divider> const mDivider;
    boost::intrusive_ptr<UI_TextButton> mResetButton; // null when there is nothing to go back to
    boost::intrusive_ptr<UI_TextButton> mCancelButton;
    boost::intrusive_ptr<UI_TextButton> mOKButton;
};

} // namespace zylui::controls
