#pragma once

#include "zylui/ui/UI_SubView.h"

namespace zylui::controls {

// A page of a tab container or a panel container. Hosts derive theirs from it.
class ZYLUI_API UI_TabView : public ui::UI_SubView {
public:
    UI_TabView() { UI_SetNodeID("UI_TabView"); }

    // Of the tab or the row that the page gets when it is added
    UTF16String GetName() const { return mName; }
    void SetName(UTF16String const& name) { mName = name; }

    // UI_Node
    bool UI_WantsKeyboardFocus() const override { return true; }

    // What the page's tab is like
    virtual bool ShowClose() const { return false; }
    virtual bool ShowGripper() const { return false; }
    virtual bool AllowTabless() const { return false; }

    // AccessibleObject
    bool Acc_IsAccessible() const override { return mIsAccessible; }
    void Acc_SetIsAccessible(bool const& accessible);
    bool Acc_GetName(UTF16String& name) const override;
    bool Acc_GetRole(accessibility::Role& role) const override;

private:
    UTF16String mName;
    bool mIsAccessible = true;
};

} // namespace zylui::controls
