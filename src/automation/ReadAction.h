#pragma once

#include "zylui/automation/Action.h"

namespace zylui::automateui {

enum class ReadResult {
    kNone, // no kind that is known
    kPart, // something is missing, or makes no sense
    kWhole,
};

ReadResult ReadAction(Action::PropList const& event, boost::intrusive_ptr<Action>& action);

} // namespace zylui::automateui
