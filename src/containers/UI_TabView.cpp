#include "zylui/containers/UI_TabView.h"

#include "ui/TreeVersion.h"

namespace zylui::controls {

void UI_TabView::Acc_SetIsAccessible(bool const& accessible)
{
    mIsAccessible = accessible;
    ++ui::treeVersion;
}

bool UI_TabView::Acc_GetName(UTF16String& name) const
{
    name = mName;
    return true;
}

bool UI_TabView::Acc_GetRole(accessibility::Role& role) const
{
    role = accessibility::kRolePropertyPage;
    return true;
}

} // namespace zylui::controls
