#include "zylui/automation/MenuItemId.h"

#include "HoldNode.h"

namespace zylui::automateui {

using utility::OS_Menu;

namespace {

template <class Matches> Long32 FindMenuItem(OS_Menu const& menu, Matches const& matches)
{
    for (Long32 i = 0; i < menu.Size(); ++i) {
        if (matches(i))
            return i;
    }
    return MenuItemId::kNotFound;
}

} // namespace

Long32 MenuItemStringId::GetIndex(OS_Menu const& menu) const
{
    return FindMenuItem(menu, [&](Long32 i) { return menu.GetItemText(i) == mText; });
}

Long32 MenuItemIndexId::GetIndex(OS_Menu const& menu) const
{
    return mIndex >= 0 && mIndex < menu.Size() ? mIndex : kNotFound;
}

Long32 MenuItemCommandId::GetIndex(OS_Menu const& menu) const
{
    return FindMenuItem(menu, [&](Long32 i) { return menu.GetItemID(i) == mCommand; });
}

boost::intrusive_ptr<MenuItemId> MultiMenuItemId::GetFinalItemId() const
{
    return mItems.empty() ? nullptr : mItems.back();
}

boost::intrusive_ptr<OS_Menu> MultiMenuItemId::GetNestedParentMenu(OS_Menu const& menu) const
{
    auto inner = HoldNode(const_cast<OS_Menu&>(menu)); // with the texts that it gives
    for (auto item = mItems.begin(); inner && item != mItems.end() && item + 1 != mItems.end();
         ++item) {
        Long32 const index = (*item)->GetIndex(*inner);
        inner = index == MenuItemId::kNotFound ? nullptr : inner->GetItemSubMenu(index);
    }
    return inner;
}

} // namespace zylui::automateui
