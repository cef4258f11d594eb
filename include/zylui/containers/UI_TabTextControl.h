#pragma once

#include "zylui/popups/UI_Popup.h"

namespace zylui::controls {

class UI_TabItem;

// The label of a tab. On the front tab of several views it is a popup button, else plain text.
class ZYLUI_API UI_TabTextControl : public UI_Popup {
public:
    explicit UI_TabTextControl(bool multitab);

    bool GetMultitab() const { return mMultitab; }
    void SetMultitab(bool multitab);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoCursor(ui::UI_Node*, PointT<float> const&, Flags<unsigned char>) override
    {
        return false;
    }

    // AccessibleObject. Plain text says nothing that the tab does not.
    bool Acc_IsAccessible() const override { return mMultitab; }
    bool Acc_GetName(UTF16String& name) const override { return Acc_GetValue(name); }

private:
    UI_TabItem* FindTabItem_() const; // null outside of one
    bool IsOnFrontTab_() const;
    bool IsActivePopup_() const { return mMultitab && IsOnFrontTab_(); }
    void DoMultitabPopup_();

    bool mMultitab;
    PopupToggler mPopupToggler;
};

} // namespace zylui::controls
