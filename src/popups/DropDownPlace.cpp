#include "DropDownPlace.h"

#include "zylui/ui/OS_MonitorInfo.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::controls {

using zylcore::geom::Clamp;

namespace {

// Where it fits on neither side, the window is cut, unless next to nothing would be left of it.
bool IsAbove(bool prefersAbove, Long32 height, Long32 roomAbove, Long32 roomBelow, Long32 least)
{
    Long32 const room = prefersAbove ? roomAbove : roomBelow;
    Long32 const otherRoom = prefersAbove ? roomBelow : roomAbove;
    bool const changesSide =
        height > room && (height <= otherRoom || (room < least && room < otherRoom));
    return prefersAbove != changesSide;
}

RectT<Long32> FitToMonitor(RectT<Long32> const& control, PointT<Long32> size,
    DropDownPlace const& place, RectT<Long32> const& monitor)
{
    Long32 const roomAbove = control.Top() - monitor.Top();
    Long32 const roomBelow = monitor.Bottom() - control.Bottom();
    bool const isAbove =
        IsAbove(place.isAbove, size.y, roomAbove, roomBelow, /*least=*/monitor.Height() / 4);
    Long32 const room = Clamp<Long32>(0, isAbove ? roomAbove : roomBelow, monitor.Height());
    size = {Clamp<Long32>(0, size.x, monitor.Width()), Clamp<Long32>(0, size.y, room)};

    Long32 const left = place.isAtRight ? control.Right() - size.x : control.Left();
    Long32 const top = isAbove ? control.Top() - size.y : control.Bottom();
    return utility::MoveInto({left, top, size.x, size.y}, monitor);
}

} // namespace

RectT<Long32> FindDropDownPlace(ui::UI_Node const& control, DropDownPlace const& place)
{
    using zylcore::geom::PixelRounding;

    RectT<Long32> const anchor = RectToWholePixels(
        control.UI_LocalToGlobalF(control.UI_GetLocalRectF(false)), PixelRounding::kNearest);
    RectT<float> size({0, 0}, place.size);
    ui::UI_NodeManager::GetConst()->GetScaleMatrix().Transform(size);
    utility::OS_MonitorInfo const monitors(/*useFullMonitorArea=*/false);
    return FitToMonitor(anchor, RectToWholePixels(size, PixelRounding::kOutward).GetSize(), place,
        monitors.GetMonitorRectFromRect(anchor));
}

} // namespace zylui::controls
