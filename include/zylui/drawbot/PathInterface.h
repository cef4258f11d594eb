#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/Types.h"

namespace zylui::drawbot {

// An outline that only grows. A path made from whole numbers alone keeps its edges on whole pixels
// when it is drawn without anti-aliasing.
class ZYLUI_API PathInterface : public zylcore::utility::RefCountedObject {
public:
    virtual void MoveTo(PointT<Long32> const& point) { MoveTo(PointT<float>(point)); }
    virtual void MoveTo(PointT<float> const& point) = 0;
    virtual void LineTo(PointT<Long32> const& point) { LineTo(PointT<float>(point)); }
    virtual void LineTo(PointT<float> const& point) = 0;
    virtual void BezierTo(
        PointT<Long32> const& control1, PointT<Long32> const& control2, PointT<Long32> const& end)
    {
        BezierTo(PointT<float>(control1), PointT<float>(control2), PointT<float>(end));
    }
    virtual void BezierTo(
        PointT<float> const& control1, PointT<float> const& control2, PointT<float> const& end) = 0;
    virtual void AddRect(RectT<Long32> const& rect) { AddRect(RectT<float>(rect)); }
    virtual void AddRect(RectT<float> const& rect) = 0;

    // Angles are in degrees, clockwise from the positive x axis. An arc right after a MoveTo begins
    // at its centre and so outlines a slice of a pie.
    virtual void AddArc(
        PointT<float> const& center, float radius, float startAngle, float sweepAngle) = 0;
    virtual void ClosePath() = 0;
};

} // namespace zylui::drawbot
