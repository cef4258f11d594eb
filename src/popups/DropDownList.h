#pragma once

#include "DropDownWindow.h"
#include "zylui/lists/UI_ListBox.h"

namespace zylui::controls {

// What the popups with a list in place of the menu have in common. The owner empties the functions
// when it dies, since hosts may keep the list.
boost::intrusive_ptr<UI_ListBox> MakeDropDownList(UI_ListBox::ItemSelectedCallback const& selected,
    UI_ListBox::ItemHandledMouseEventCallback const& handled);

// No higher than its items
PointT<float> GetDropDownListSize(UI_ListBox const& list, int width, int height);

// Follows the value of the popup. Answers whether that was another row.
bool SelectInDropDownList(UI_ListBox& list, long long row);

// Whether the press or release chose an item, rather than that it met a divider or a disabled one.
bool ChoosesFromList(ui::MouseEvent const& event);

} // namespace zylui::controls
