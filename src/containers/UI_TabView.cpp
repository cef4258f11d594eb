#include "zylui/containers/UI_TabView.h"

namespace zylui::controls {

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
