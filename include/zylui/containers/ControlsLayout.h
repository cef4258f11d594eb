#pragma once

#include "zylcore/proplist/PropList.h"
#include "zylui/Export.h"
#include "zylui/Types.h"

namespace zylui::controls {

class UI_ControlsContainer;

// The arrangement of the controls in a container: its scale and the frame of each control, by
// place.
ZYLUI_API void SaveControlsLayout(
    UI_ControlsContainer const& container, zylcore::proplist::PropList& list);

// Answers the size that the container had. A list that is no such arrangement raises an error and
// changes nothing.
ZYLUI_API PointT<float> RestoreControlsLayout(
    zylcore::proplist::PropList const& list, UI_ControlsContainer& container);

} // namespace zylui::controls
