#pragma once

#include "zylui/toolbars/ToolBarItem.h"
#include "zylui/toolbars/UI_PictureButtonWrapper.h"

namespace zylui::utility {
class DrawbotImageResourceCache;
class ResourceManager;
} // namespace zylui::utility

namespace zylui::controls {

// A tool that is a button. In the palette it also stands for a control of the host's.
class ZYLUI_API PictureToolBarItem : public ToolBarItem {
public:
    using GetImageFunction =
        boost::shared_ptr<boost::function<void(UI_PictureSupplyMessage*, UTF16String const&)>>;
    using GetTooltipFunction = boost::shared_ptr<boost::function<void(ULong32, UTF16String&)>>;

    // What the tools of a bar have in common: where their pictures and tips come from
    struct Source_ {
        utility::ResourceManager const* resources = nullptr;
        utility::DrawbotImageResourceCache* images = nullptr;
        GetImageFunction getImage; // in place of these
        GetTooltipFunction getTooltip; // in place of the records' own
    };

    PictureToolBarItem(UTF16String const& toolBarID, utility::ResourceManager const* resources,
        utility::DrawbotImageResourceCache* images);

    void SetSource_(Source_ const& source) { mSource = source; }
    void SetGetImageFunction(GetImageFunction const& function);
    void SetGetTooltipFunction(GetTooltipFunction const& function)
    {
        mSource.getTooltip = function;
    }
    void NotifyWhenChanged(ui::MessageCallback callback);
    void SetDragSupportFxn(UI_Button::DragSupportFunction const& function);
    void SetWantsDragDropEvents(bool wants) { mPictureButton->SetWantsDragDropEvents(wants); }
    boost::intrusive_ptr<UI_PictureButtonWrapper> GetPictureButton() const
    {
        return mPictureButton;
    }

    // ToolBarItem
    bool IsEnabled() override { return WasEnabled_() && mPictureButton->IsEnabled(); }
    void Enable(bool enable) override;
    bool GetDownState() const override { return mPictureButton->GetValue() == kButtonOn; }
    void SetDownState(bool down) override;
    void ToggleDownState() override { SetDown_(!GetDownState()); }
    void SetSpringLoaded(bool springLoaded) override;
    void SetDownColor(drawbot::ColorRGBA color) override;
    UTF16String GetToolTip() override;
    void SetColorChangeMap(ColorChangeMap const& map, bool setDownColor) override;
    void ResetColors() override;
    void SetDrawPictureButtonsPlain() override;
    void SetInactiveEdges(float top, float bottom, float left, float right) override;
    void SetEditingMode(bool editing) override;

    virtual void SetControlSize(RectT<float> const& size);

protected:
    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    void UI_SizeChanged(RectT<float> const& bounds) override;

    // What the mouse does on the button comes here first, and goes on to the button from there.
    bool PictureButtonMouseEventHandler(
        ui::UI_Node* target, ui::MouseEvent const& event, bool& handled);

private:
    using KeyboardFilter_ = ui::UI_NodeManager::AddAndRemoveKeyboardEventFilterNode;

    void SetDown_(bool down);
    void EnableButton_();
    void GetImage(UI_PictureSupplyMessage* message) const;
    void DrawImageWithName(UI_PictureSupplyMessage* message, UTF16String const& name) const;
    void SetDragImage_(datatransfer::OS_SendData& data) override;

    boost::intrusive_ptr<UI_PictureButtonWrapper> const mPictureButton;
    Source_ mSource;
    KeyboardFilter_ const mKeyboardFilter; // for functions that hosts install on the tool
    std::optional<drawbot::ColorRGBA> mDownColor; // else that of the theme
    bool mIsOnButton = false; // the event that the tool has just now
    Connections mHeard; // of the button, which others may hold for longer
};

} // namespace zylui::controls
