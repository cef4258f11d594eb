#pragma once

#include "zylui/popups/UI_IconFlyoutMenu.h"

namespace zylui::controls {

class UI_PictureButton;

// A menu with a narrow button along its right edge, with which the user asks for its contents as a
// floating panel. The tear-off callback gets a UI_ButtonChangedMessage then; the owner closes the
// menu and opens that panel. The menu opens beside its anchor.
class ZYLUI_API UI_IconFlyoutMenuWithTearOff : public UI_IconFlyoutMenu {
public:
    UI_IconFlyoutMenuWithTearOff(ui::MessageCallback menuCallback,
        ui::MessageCallback tearOffCallback, drawbot::SupplierInterface const* drawSupplier,
        boost::intrusive_ptr<ui::UI_Node> owner);

    void AddButtons(Rows& rows);

    // In node units, from the next AddButtons() on
    Long32 GetTearOffButtonWidth() const { return mTearOffButtonWidth; }
    void SetTearOffButtonWidth(Long32 width) { mTearOffButtonWidth = width; }

    void PutImageIcon(UI_PictureSupplyMessage* message);

protected:
    ui::UI_SubView* GetTearOffButtonContainer() const { return mTearOffButtonContainer; }

    // UI_IconFlyoutMenu
    ui::UI_Container const* GetIconFlyoutMenuItemContainer() const override { return mItemView; }
    ui::UI_Container* GetIconFlyoutMenuItemContainer() override { return mItemView; }

private:
    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

    ui::UI_SubView* AddView_(char const* id);
    void AddTearOffButton_();

    Long32 mTearOffButtonWidth = 10;
    ui::UI_SubView* mItemView; // the tree holds both
    ui::UI_SubView* mTearOffButtonContainer;
    ui::MessageCallback mTearOffCallback;
    Connections mHeard;
};

} // namespace zylui::controls
