#include "zylui/containers/UI_TabItemBase.h"

#include "TabActions.h"
#include "zylui/containers/UI_TabWell.h"

namespace zylui::controls {

UI_TabItemBase::UI_TabItemBase(TabItemActionFunction actionFunction, UI_TabWell const& well)
    : mActionFunction(actionFunction)
    , mTabWell(&well)
{
}

UI_TabWell const& UI_TabItemBase::GetTabWell() const
{
    return *zylcore::utility::CheckedDynamicCast<UI_TabWell const>(FindTabWell_());
}

UI_TabWell const* UI_TabItemBase::FindTabWell_() const
{
    return mTabWell.Get();
}

bool UI_TabItemBase::UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event)
{
    bool const isPress =
        event.IsAction(ui::PointerEvent::kActionDown) && event.IsButton(ui::kLeftButton);
    if (IsDisabled() || (!isPress && !event.IsContextMenuClick()))
        return false;
    SendTabItemAction(mActionFunction, isPress ? kTabItemAction_Select : kTabItemAction_ContextMenu,
        GetTabIndex(), GetGlobalPointer(*this, event));
    return true;
}

} // namespace zylui::controls
