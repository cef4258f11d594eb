#include "zylui/automation/ActionSerializer.h"

#include "NumberedKeys.h"
#include "zylcore/files/Paths.h"
#include "zylcore/proplist/Utils.h"
#include "zylcore/tracing/Trace.h"

namespace zylui::automateui {

using zylcore::proplist::PropList;

void ActionSerializer::Serialize(
    Actions const& actions, UTF16String const& path, ScriptHeaderData const& header)
{
    PropList script;
    PropList& headerList = script.NewSubList("ScriptHeader");
    headerList.SetValue("VersionInfo", header.version);
    headerList.SetValue("CreationTime", header.creationTime);
    headerList.SetValue("CreationOS", header.creationOS);
    headerList.SetValue("CreationOSVersion", header.creationOSVersion);

    PropList& events = script.NewSubList("EventList");
    int number = 0;
    for (auto const& action : actions)
        action->Serialize(events.NewSubList(GetNumberedKey("Event-", ++number, 3)));
    zylcore::proplist::utils::SavePropList(path, script);
}

bool ActionSerializer::Deserialize(UTF16String const& path, Actions& actions)
{
    ScriptHeaderData header;
    return Deserialize(path, actions, header);
}

bool ActionSerializer::Deserialize(
    UTF16String const& path, Actions& actions, ScriptHeaderData& header)
{
    actions.clear();
    if (!zylcore::filesupport::FileExists(path))
        return false;
    PropList script;
    zylcore::proplist::utils::LoadPropList(path, script);
    PropList const* const headerList = script.GetSubList("ScriptHeader");
    if (!headerList)
        return false;
    header = {0, {}, {}, {}};
    headerList->GetValue("VersionInfo", header.version);
    headerList->GetValue("CreationTime", header.creationTime);
    headerList->GetValue("CreationOS", header.creationOS);
    headerList->GetValue("CreationOSVersion", header.creationOSVersion);

    PropList const* const events = script.GetSubList("EventList");
    if (!events)
        return false;
    for (int number = 1;; ++number) {
        UTF8String const key = GetNumberedKey("Event-", number, 3);
        PropList const* const event = events->GetSubList(key);
        if (!event)
            return true;
        boost::intrusive_ptr<Action> action;
        if (!Action::DeserializeUnknownAction(*event, action)) {
            zylcore::debug::DebugTrace("The script breaks off at " + key + ".\n");
            return false;
        }
        actions.push_back(action);
    }
}

} // namespace zylui::automateui
