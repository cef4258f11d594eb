#pragma once

#include "zylui/specials/TabStopClientInterface.h"
#include "zylui/utility/StringUtils.h"

namespace zylui::controls {

// For people
inline UTF16String GetTabStopName(TabStopInfo::JustificationType justification)
{
    switch (justification) {
    case TabStopInfo::kJustifyLeft:
        return utility::LocalizeString("$$$/zylui/dialogs/LeftTab=Left Tab");
    case TabStopInfo::kJustifyCenter:
        return utility::LocalizeString("$$$/zylui/dialogs/CenterTab=Center Tab");
    case TabStopInfo::kJustifyRight:
        return utility::LocalizeString("$$$/zylui/dialogs/RightTab=Right Tab");
    }
    return {};
}

} // namespace zylui::controls
