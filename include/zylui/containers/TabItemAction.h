#pragma once

#include "zylui/Types.h"

#include <boost/function.hpp>
#include <boost/shared_ptr.hpp>

namespace zylui::controls {

// What people did with a tab well, and what it did itself. None of it changes the front tab: the
// owner decides that and calls SetFrontmost().
enum TabItemAction : int {
    kTabItemAction_Select = 0, // pressed, also on its gripper
    kTabItemAction_DragHover = 1, // a drag rests on the tab; repeated
    kTabItemAction_GripperPress = 2, // the one beside the flyout
    kTabItemAction_Close = 3,
    kTabItemAction_MultitabMenu = 4,
    kTabItemAction_FlyoutMenu = 5, // the owner shows its menu before it returns
    kTabItemAction_BecameFrontmost = 7, // comes before the other one's loss
    kTabItemAction_LostFrontmost = 8,
    kTabItemAction_ToggleLock = 9,
    kTabItemAction_ContextMenu = 10,
    kTabItemAction_WheelSelect = 11,
};

// Hears of everything in a well, with the tab's index. The rect is in pixels of the screen: the
// control that a menu belongs to, or the pointer's place with a size of 0. It may be null.
using TabItemActionFunction = boost::shared_ptr<
    boost::function<void(TabItemAction action, int index, RectT<Long32> const* rect)>>;

} // namespace zylui::controls
