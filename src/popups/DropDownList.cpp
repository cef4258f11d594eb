#include "DropDownList.h"

#include "zylui/ui/MouseEvent.h"

#include <algorithm>

namespace zylui::controls {

using ui::PointerEvent;

boost::intrusive_ptr<UI_ListBox> MakeDropDownList(UI_ListBox::ItemSelectedCallback const& selected,
    UI_ListBox::ItemHandledMouseEventCallback const& handled)
{
    boost::intrusive_ptr<UI_ListBox> const list(new UI_ListBox(
        /*horizontal=*/false, /*showCheckbox=*/false, /*trackHighlight=*/true, /*wrap=*/false));
    list->Init();
    list->SetSupportNoneSelected(true);
    list->SetSupportDeselectAllOnEmptyListClick(true);
    list->SetSupportMultipleSelections(false);
    list->SetItemSelectedCallback(selected);
    list->SetItemHandledMouseEventCallback(handled);
    list->SetDisplaysDivider(false);
    list->SetSelectableOnMouseUp(true);
    list->UI_Show(true);
    return list;
}

PointT<float> GetDropDownListSize(UI_ListBox const& list, int width, int height)
{
    return {static_cast<float>(width),
        std::min(static_cast<float>(height), list.GetMaxSize().Height())};
}

bool SelectInDropDownList(UI_ListBox& list, long long row)
{
    auto const place = static_cast<unsigned long long>(row);
    std::set<unsigned long long> wanted;
    if (list.GetItem(place))
        wanted.insert(place);
    auto const& selected = list.GetSelectedItems();
    if (wanted == selected)
        return false;
    if (wanted.empty()) // at once: the list would tell of each of its rows
        list.DeselectItem(*selected.begin(), /*replace=*/true);
    else
        list.SelectItem(place, /*replace=*/true, /*select=*/true);
    return true;
}

bool ChoosesFromList(ui::MouseEvent const& event)
{
    if (!event.IsAction(PointerEvent::kActionDown) && !event.IsAction(PointerEvent::kActionUp))
        return false;
    ui::UI_Node* const leaf = ui::UI_Node::UI_GetMouseOverLeafNode();
    auto const* item = dynamic_cast<UI_ListBoxItem*>(leaf);
    if (!item && leaf)
        item = ui::FindParentNodeOfType<UI_ListBoxItem>(leaf, /*allowNull=*/true);
    return !item || item->IsSelectable();
}

} // namespace zylui::controls
