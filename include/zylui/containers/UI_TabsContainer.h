#pragma once

#include "zylui/ui/UI_SubView.h"

namespace zylui::controls {

class UI_TabItem;
class UI_TabWell;

// Holds the tabs of a well in their order. While one has the focus, the arrow keys bring its
// neighbours to the front.
class ZYLUI_API UI_TabsContainer : public ui::UI_SubView {
public:
    UI_TabsContainer() { UI_SetNodeID("UI_TabsContainer"); }

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

    // AccessibleObject
    bool Acc_IsAccessible() const override { return true; }
    bool Acc_ProvidesNameForSelf() const override { return true; }
    bool Acc_GetName(UTF16String& name) const override; // the identifier that a host gave it
    bool Acc_GetRole(accessibility::Role& role) const override;

private:
    friend class UI_TabItem;
    friend class UI_TabWell;

    UI_TabWell& GetTabWell() const;
    void LeadKeysToFrontmost_(); // when a tab has had them
    void ReturnKeysFromPanel_(); // when people have closed that by a key
    void GiveKeysToFrontmost_();
    // Whether the Tab key stops at this tab: at the one with the focus, else at the front one, else
    // at the first. From there the arrow keys lead on.
    bool IsTabStop_(UI_TabItem const& tab) const;
};

} // namespace zylui::controls
