#pragma once

#include "zylui/Types.h"
#include "zylui/utility/OS_Time.h"

namespace zylui::ui {

// Two presses in a row make a double click when the second one, whose message is handled now, comes
// soon and near the first. A finger is never quite still.
bool ComesSoonAfter(utility::OS_Time const& press); // false for none
bool AreNear(PointT<Long32> const& one, PointT<Long32> const& other);

} // namespace zylui::ui
