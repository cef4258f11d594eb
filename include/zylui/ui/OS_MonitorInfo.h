/*
 * Supplies the system's side of MonitorInfo: updating, and finding a rect's monitor.
 */
#pragma once

#include "zylui/platform/platform.h"
#include "zylui/ui/MonitorInfo.h"

namespace zylui::utility {

class ZYLUI_API OS_MonitorInfo : public MonitorInfo {
public:
    // True for a film that fills the screen.
    explicit OS_MonitorInfo(bool useFullMonitorArea);

    // MonitorInfo
    void Update() const override;
    void const* GetMonitorIDFromRect(RectT<Long32> const& rect) const override;
};

} // namespace zylui::utility
