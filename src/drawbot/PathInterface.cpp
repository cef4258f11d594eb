#include "zylui/drawbot/PathInterface.h"

namespace zylui::drawbot {

void PathInterface::MoveTo(PointT<Long32> const& point)
{
    MoveTo(PointT<float>(point));
}

void PathInterface::LineTo(PointT<Long32> const& point)
{
    LineTo(PointT<float>(point));
}

void PathInterface::BezierTo(
    PointT<Long32> const& control1, PointT<Long32> const& control2, PointT<Long32> const& end)
{
    BezierTo(PointT<float>(control1), PointT<float>(control2), PointT<float>(end));
}

void PathInterface::AddRect(RectT<Long32> const& rect)
{
    AddRect(RectT<float>(rect));
}

} // namespace zylui::drawbot
