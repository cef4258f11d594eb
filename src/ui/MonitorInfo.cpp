#include "zylui/ui/MonitorInfo.h"

#include "zylcore/proplist/Utils.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace zylui::utility {

namespace {

constexpr Long32 kTitleStrip = 10; // of a window, to take hold of it
constexpr Long32 kVisibleMargin = 100; // of a rect that was moved onto a monitor

UTF8String MonitorKey(std::size_t index)
{
    return "Monitor-" + std::to_string(index);
}

// Rects come from stored settings, too, and may hold anything. Within these bounds no sum
// overflows.
RectT<Long32> Bounded(RectT<Long32> const& rect)
{
    auto const bound = [](Long32 value) {
        return zylcore::geom::Clamp<Long32>(-0x1FFFFFFF, value, 0x1FFFFFFF);
    };
    return {bound(rect.Left()), bound(rect.Top()), bound(rect.Width()), bound(rect.Height())};
}

// The shortest way for a rect to touch another
PointT<Long32> WayToTouch(RectT<Long32> const& rect, RectT<Long32> const& other)
{
    auto const way = [](Long32 first, Long32 last, Long32 otherFirst, Long32 otherLast) {
        return first > otherLast ? otherLast - first : last < otherFirst ? otherFirst - last : 0;
    };
    return {way(rect.Left(), rect.Right(), other.Left(), other.Right()),
        way(rect.Top(), rect.Bottom(), other.Top(), other.Bottom())};
}

RectT<Long32> NearestMonitor(std::deque<RectT<Long32>> const& monitors, RectT<Long32> const& rect)
{
    RectT<Long32> nearest;
    auto smallest = std::numeric_limits<long long>::max();
    for (RectT<Long32> const& monitor : monitors) {
        PointT<double> const way(WayToTouch(rect, monitor));
        auto const distance = static_cast<long long>(std::hypot(way.x, way.y));
        if (distance < smallest) {
            smallest = distance;
            nearest = monitor;
        }
    }
    return nearest;
}

} // namespace

RectT<Long32> MoveInto(RectT<Long32> const& rect, RectT<Long32> const& monitor)
{
    using zylcore::geom::Clamp;

    PointT<Long32> const size(
        std::min(rect.Width(), monitor.Width()), std::min(rect.Height(), monitor.Height()));
    return {{Clamp(monitor.Left(), rect.Left(), monitor.Right() - size.x),
                Clamp(monitor.Top(), rect.Top(), monitor.Bottom() - size.y)},
        size};
}

ULong32 MonitorInfo::GetMonitorCount() const
{
    Update();
    return static_cast<ULong32>(mMonitors.size());
}

bool MonitorInfo::GetMonitorRect(ULong32 index, RectT<Long32>& rect) const
{
    if (index >= GetMonitorCount())
        return false;
    rect = mMonitors[index];
    return true;
}

bool MonitorInfo::GetMaxBottomRight(PointT<Long32>& point) const
{
    Update();
    for (RectT<Long32> const& monitor : mMonitors)
        point = {std::max(point.x, monitor.Right()), std::max(point.y, monitor.Bottom())};
    return !mMonitors.empty();
}

bool MonitorInfo::IsRectVisible(RectT<Long32> const& rect) const
{
    Update();
    return std::any_of(mMonitors.begin(), mMonitors.end(),
        [bounded = Bounded(rect)](
            RectT<Long32> const& monitor) { return !monitor.Intersection(bounded).IsEmpty(); });
}

bool MonitorInfo::EnsureRectIsVisible(RectT<Long32>* rect, bool wholeRect) const
{
    if (!rect)
        return false;
    RectT<Long32> needed = Bounded(*rect);
    if (!wholeRect)
        needed.SetHeight(kTitleStrip);
    if (IsRectVisible(needed))
        return false;
    RectT<Long32> monitor = GetMonitorRectFromRect(*rect);
    if (monitor.IsEmpty())
        return false;
    PointT<Long32> const way = WayToTouch(needed, monitor.InsetUniform(kVisibleMargin));
    *rect = {needed.GetOrigin() + way, rect->GetSize()};
    return true;
}

RectT<Long32> MonitorInfo::GetMonitorRectFromPoint(
    PointT<Long32> const& point, bool onlyContaining) const
{
    for (RectT<Long32> const& monitor : mMonitors) {
        if (monitor.ContainsHalfOpen(point))
            return monitor;
    }
    return onlyContaining ? RectT<Long32>() : NearestMonitor(mMonitors, Bounded({point, {0, 0}}));
}

RectT<Long32> MonitorInfo::GetMonitorRectFromRect(RectT<Long32> const& rect) const
{
    RectT<Long32> const bounded = Bounded(rect);
    RectT<Long32> best;
    long long largest = 0;
    for (RectT<Long32> const& monitor : mMonitors) {
        RectT<Long32> const common = monitor.Intersection(bounded);
        long long const area = static_cast<long long>(common.Width()) * common.Height();
        if (area > largest) {
            largest = area;
            best = monitor;
        }
    }
    return largest > 0 ? best : NearestMonitor(mMonitors, bounded);
}

void MonitorInfo::SaveToPropList(zylcore::proplist::PropList& list) const
{
    list.SetValue("NumMonitors", GetMonitorCount());
    for (std::size_t i = 0; i < mMonitors.size(); ++i)
        zylcore::proplist::utils::WriteRect32(MonitorKey(i), list, mMonitors[i]);
}

std::vector<RectT<Long32>> MonitorInfo::ReadMonitors(zylcore::proplist::PropList const& list)
{
    ULong32 count = 0;
    list.GetValue("NumMonitors", count);
    std::vector<RectT<Long32>> monitors;
    for (std::size_t i = 0; i < count; ++i) {
        RectT<Long32> monitor;
        if (!zylcore::proplist::utils::ReadRect32(MonitorKey(i), list, monitor))
            return {};
        monitors.push_back(monitor);
    }
    return monitors;
}

bool MonitorInfo::Equals(zylcore::proplist::PropList const& list) const
{
    std::vector<RectT<Long32>> const saved = ReadMonitors(list);
    return saved.size() == GetMonitorCount()
        && std::all_of(saved.begin(), saved.end(), [&](RectT<Long32> const& monitor) {
               return std::find(mMonitors.begin(), mMonitors.end(), monitor) != mMonitors.end();
           });
}

} // namespace zylui::utility
