#include "zylui/automation/ActionSerializer.h"

#include "NumberedKeys.h"
#include "ReadAction.h"
#include "zylcore/files/Paths.h"
#include "zylcore/proplist/Utils.h"
#include "zylcore/text/Convert.h"
#include "zylcore/tracing/Trace.h"

namespace zylui::automateui {

using zylcore::debug::DebugTrace;
using zylcore::proplist::PropList;
using zylcore::utility::UTF16to8;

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
    if (!zylcore::filesupport::FileExists(path)) {
        DebugTrace("There is no script " + UTF16to8(path) + ".\n");
        return false;
    }
    PropList script;
    zylcore::proplist::utils::LoadPropList(path, script);
    PropList const* const headerList = script.GetSubList("ScriptHeader");
    PropList const* const events = script.GetSubList("EventList");
    if (!headerList || !events)
        DebugTrace(UTF16to8(path) + " is no script.\n");
    if (!headerList)
        return false;
    header = {0, {}, {}, {}};
    headerList->GetValue("VersionInfo", header.version);
    headerList->GetValue("CreationTime", header.creationTime);
    headerList->GetValue("CreationOS", header.creationOS);
    headerList->GetValue("CreationOSVersion", header.creationOSVersion);

    if (!events)
        return false;
    for (int number = 1;; ++number) {
        UTF8String const key = GetNumberedKey("Event-", number, 3);
        PropList const* const event = events->GetSubList(key);
        if (!event) {
            if (std::size_t const left = events->GetValues().size() - actions.size())
                DebugTrace("The script has no " + key + ", which leaves out " + std::to_string(left)
                    + " more.\n");
            return true;
        }
        boost::intrusive_ptr<Action> action;
        ReadResult const result = ReadAction(*event, action);
        if (result == ReadResult::kNone) {
            DebugTrace("The script breaks off at " + key + ".\n");
            return false;
        }
        if (result == ReadResult::kPart)
            DebugTrace(key + " of the script is not complete, or makes no sense.\n");
        actions.push_back(action);
    }
}

} // namespace zylui::automateui
