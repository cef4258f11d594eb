#pragma once

#include "zylui/Mutable.h"
#include "zylui/containers/TabItemAction.h"
#include "zylui/ui/UI_SubView.h"

#include <map>

namespace zylui::controls {

class UI_PictureSupplyMessage;
class UI_StaticImage;
class UI_TabWell;
class UI_TabWellFlyoutButton;

// The piece at the right end of a tab well: a button for the owner's menu, and a gripper.
class ZYLUI_API UI_TabWellFlyout : public ui::UI_SubView {
public:
    explicit UI_TabWellFlyout(TabItemActionFunction actionFunction);
    ~UI_TabWellFlyout() override;

    UI_TabWell* GetTabWell() { return Mutable(std::as_const(*this).GetTabWell()); }
    UI_TabWell const* GetTabWell() const;
    UI_TabWellFlyoutButton* GetTabWellFlyoutButton()
    {
        return Mutable(std::as_const(*this).GetTabWellFlyoutButton());
    }
    UI_TabWellFlyoutButton const* GetTabWellFlyoutButton() const;
    UI_StaticImage* GetTabWellGripper()
    {
        return Mutable(std::as_const(*this).GetTabWellGripper());
    }
    UI_StaticImage const* GetTabWellGripper() const;

    RectT<Long32> GetGlobalGripperRect() const; // in pixels of the screen

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

protected:
    void Layout(RectT<float> const& bounds);
    static void GetGripperImage(UI_PictureSupplyMessage* message);

    // The flags are those of the well, TabWellDrawFlag.
    static void Draw(RectT<float> const& rect, Flags<ULong32> flags, drawbot::Drawbot* drawbot,
        boost::intrusive_ptr<ui::Theme> theme);

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

    // UI_Container
    void ChildAdded(boost::intrusive_ptr<ui::UI_Node> child) override;
    void ChildRemoved(boost::intrusive_ptr<ui::UI_Node> child) override;

private:
    TabItemActionFunction mActionFunction;
    std::map<ui::UI_Node const*, Connections> mHeard; // of each button
};

} // namespace zylui::controls
