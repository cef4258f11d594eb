#pragma once

#include "zylui/ui/OS_Dialog.h"
#include "zylui/ui/OS_MonitorInfo.h"

namespace zylui::dialogs {

// Of the screen that a dialog is on, in the units of its content
inline PointT<float> GetScreenSize(ui::OS_Dialog const& dialog)
{
    RectT<float> screen(utility::OS_MonitorInfo(/*useFullMonitorArea=*/false)
                            .GetMonitorRectFromRect(dialog.UI_GetGlobalStructureRect()));
    dialog.GetViewContainer()->UI_GetInverseScaleMatrix().Transform(screen);
    return screen.GetSize();
}

} // namespace zylui::dialogs
