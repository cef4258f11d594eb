#include "zylui/automation/Action.h"

#include "CloseWindowAction.h"
#include "ReadAction.h"

#include "zylui/automation/KeyboardAction.h"
#include "zylui/automation/MenuAction.h"
#include "zylui/automation/MouseAction.h"

#include <cmath>

namespace zylui::automateui {

ReadResult ReadAction(Action::PropList const& event, boost::intrusive_ptr<Action>& action)
{
    if (event.GetSubList(KeyboardAction::kKey))
        action = new KeyboardAction;
    else if (event.GetSubList(MouseAction::kKey))
        action = new MouseAction;
    else if (CloseWindowAction::IsIn(event))
        action = new CloseWindowAction;
    else if (event.GetSubList(MenuItemAction::kKey))
        action = new MenuItemAction;
    else if (event.GetSubList(ContextMenuItemAction::kKey))
        action = new ContextMenuItemAction;
    else
        return ReadResult::kNone;
    return action->Deserialize(event) ? ReadResult::kWhole : ReadResult::kPart;
}

bool Action::DeserializeUnknownAction(PropList const& event, boost::intrusive_ptr<Action>& action)
{
    return ReadAction(event, action) != ReadResult::kNone;
}

Action::PropList& Action::WriteEvent_(PropList& event, UTF8String const& kind) const
{
    event.SetValue("Timestamp", mTimestamp);
    mNodeIdentifier.Serialize(event.NewSubList("NodeID"));
    return event.NewSubList(kind);
}

Action::PropList const* Action::ReadEvent_(PropList const& event, UTF8String const& kind)
{
    double timestamp = 0;
    if (!event.GetValue("Timestamp", timestamp) || !std::isfinite(timestamp))
        return nullptr;
    mTimestamp = timestamp;
    PropList const* const node = event.GetSubList("NodeID");
    return node && mNodeIdentifier.Deserialize(*node) ? event.GetSubList(kind) : nullptr;
}

} // namespace zylui::automateui
