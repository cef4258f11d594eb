#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

#include <deque>
#include <vector>

namespace zylcore::proplist {
class PropList;
}

namespace zylui::utility {

// The screens and what a window's rect has to do with them, in whole pixels of all screens
// together. Index 0 is the primary monitor.
class ZYLUI_API MonitorInfo {
public:
    explicit MonitorInfo(bool useFullMonitorArea)
        : mUseFullMonitorArea(useFullMonitorArea)
    {
    }
    virtual ~MonitorInfo() = default;
    MonitorInfo(MonitorInfo const&) = delete;
    MonitorInfo& operator=(MonitorInfo const&) = delete;

    // Looks at the screens again, as most of the calls below do.
    virtual void Update() const { mMonitors.clear(); }
    virtual bool IsRectVisible(RectT<Long32> const& rect) const;

    // Moves a rect that cannot be seen onto the nearest monitor. Unless the whole rect counts, its
    // top strip must show. True when it moved.
    virtual bool EnsureRectIsVisible(RectT<Long32>* rect, bool wholeRect) const;

    // The same for rects on the same monitor
    virtual void const* GetMonitorIDFromRect(RectT<Long32> const& rect) const = 0;

    ULong32 GetMonitorCount() const;
    bool GetMonitorRect(ULong32 index, RectT<Long32>& rect) const;
    bool GetMaxBottomRight(PointT<Long32>& point) const; // never below the given point

    // The monitor that holds the point or most of the rect, else the nearest. They use the list of
    // the last Update().
    RectT<Long32> GetMonitorRectFromPoint(PointT<Long32> const& point, bool onlyContaining) const;
    RectT<Long32> GetMonitorRectFromRect(RectT<Long32> const& rect) const;

    void SaveToPropList(zylcore::proplist::PropList& list) const;
    bool Equals(zylcore::proplist::PropList const& list) const; // in any order

    // What SaveToPropList() wrote, nothing when some of it is missing
    static std::vector<RectT<Long32>> ReadMonitors(zylcore::proplist::PropList const& list);

protected:
    mutable std::deque<RectT<Long32>> mMonitors;
    bool mUseFullMonitorArea; // else without the task bar
};

// The rect moved as little as it takes to lie on the monitor, and cut where it is larger.
ZYLUI_API RectT<Long32> MoveInto(RectT<Long32> const& rect, RectT<Long32> const& monitor);

} // namespace zylui::utility
