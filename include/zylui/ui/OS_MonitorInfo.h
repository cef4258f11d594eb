#pragma once

#include "platform/platform.h"
#include "zylui/ui/MonitorInfo.h"

#include <list>

namespace zylui::utility {

class ZYLUI_API OS_MonitorInfo : public MonitorInfo {
public:
    explicit OS_MonitorInfo(bool useFullMonitorArea);

    // MonitorInfo
    void Update() const override;
    void const* GetMonitorIDFromRect(RectT<Long32> const& rect) const override;

private:
    static BOOL CALLBACK MonitorEnumProc(HMONITOR monitor, HDC, RECT*, LPARAM context);

    mutable std::list<MONITORINFOEXA> mKnownMonitors; // their device names are the identities
};

} // namespace zylui::utility
