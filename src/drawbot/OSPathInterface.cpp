/*
 * Builds a GDI+ path out of moves, lines, curves, rectangles and arcs. GDI+ segments need both of
 * their ends, so the current point is tracked here, along with the start of the figure and whether
 * anything followed the last move. The path also remembers whether it was built from whole
 * coordinates alone, which decides how a surface strokes it.
 */
#include "zylui/drawbot/OSPathInterface.h"

#include "zylui/drawbot/GdiplusConversions.h"

namespace zylui::drawbot {

OSPathInterface::OSPathInterface()
    : mPath(Gdiplus::FillModeWinding)
{
    CheckDrawingStatus(mPath.GetLastStatus());
}

// The fill mode is stored in the one shared path, so a later call with another type also changes
// what an earlier pointer shows. Ask again for each drawing.
Gdiplus::GraphicsPath const* OSPathInterface::GetPath(FillType type) const
{
    if (type != kFillEvenOdd && type != kFillWinding)
        ThrowDrawingError(kUnknownFillType);
    mPath.SetFillMode(type == kFillWinding ? Gdiplus::FillModeWinding : Gdiplus::FillModeAlternate);
    return &mPath;
}

// The float overloads clear mIntegral. Restoring it lets whole coordinates pass through them
// unnoticed, while a path that was already fractional stays so.
template <class Add> void OSPathInterface::KeepIntegral_(Add const& add)
{
    bool const wasIntegral = mIntegral;
    add();
    mIntegral = wasIntegral;
}

void OSPathInterface::MoveTo(PointT<Long32> const& point)
{
    KeepIntegral_([&] { PathInterface::MoveTo(point); });
}

// A figure that has come back to its start is closed, any other is left open.
void OSPathInterface::MoveTo(PointT<float> const& point)
{
    // After lines from (0, 0) over (4, 0) and (4, 4) back to (0, 0), closing joins the ends where
    // an open figure would show two caps. mJustMoved rules out two moves in a row, where the
    // points are equal though nothing was drawn.
    bool const isBackAtStart = !mJustMoved && mCurrentPoint == mFigureStart;
    CheckDrawingStatus(isBackAtStart ? mPath.CloseFigure() : mPath.StartFigure());
    mIntegral = false;
    mJustMoved = true;
    mFigureStart = mCurrentPoint = point;
}

void OSPathInterface::LineTo(PointT<Long32> const& point)
{
    KeepIntegral_([&] { PathInterface::LineTo(point); });
}

void OSPathInterface::LineTo(PointT<float> const& point)
{
    mIntegral = false;
    mJustMoved = false;
    CheckDrawingStatus(mPath.AddLine(ToGdiplus(mCurrentPoint), ToGdiplus(point)));
    mCurrentPoint = point;
}

void OSPathInterface::BezierTo(
    PointT<Long32> const& control1, PointT<Long32> const& control2, PointT<Long32> const& end)
{
    KeepIntegral_([&] { PathInterface::BezierTo(control1, control2, end); });
}

void OSPathInterface::BezierTo(
    PointT<float> const& control1, PointT<float> const& control2, PointT<float> const& end)
{
    mIntegral = false;
    mJustMoved = false;
    CheckDrawingStatus(mPath.AddBezier(
        ToGdiplus(mCurrentPoint), ToGdiplus(control1), ToGdiplus(control2), ToGdiplus(end)));
    mCurrentPoint = end;
}

void OSPathInterface::AddRect(RectT<Long32> const& rect)
{
    KeepIntegral_([&] { PathInterface::AddRect(rect); });
}

void OSPathInterface::AddRect(RectT<float> const& rect)
{
    mIntegral = false;
    mJustMoved = false;
    CheckDrawingStatus(mPath.AddRectangle(ToGdiplus(rect)));
    // A rectangle is a closed figure, so drawing goes on from its origin.
    mFigureStart = mCurrentPoint = rect.GetOrigin();
}

void OSPathInterface::AddArc(
    PointT<float> const& center, float radius, float startAngle, float sweepAngle)
{
    // GDI+ refuses an arc without size, so only the line to the centre remains.
    if (radius == 0) {
        LineTo(center);
        return;
    }

    // The line makes the figure begin at the centre, from where GDI+ leads it to the arc.
    Gdiplus::PointF const middle = ToGdiplus(center);
    if (mJustMoved)
        CheckDrawingStatus(mPath.AddLine(middle, middle));
    mIntegral = false;
    mJustMoved = false;
    CheckDrawingStatus(mPath.AddArc(
        {center.x - radius, center.y - radius, 2 * radius, 2 * radius}, startAngle, sweepAngle));

    // The end of the arc is read back from GDI+: centre (0, 0), radius 10, start 0 and sweep 90
    // end at about (0, 10).
    Gdiplus::PointF last;
    if (mPath.GetLastPoint(&last) == Gdiplus::Ok)
        mCurrentPoint = {last.X, last.Y};
}

void OSPathInterface::ClosePath()
{
    mJustMoved = false;
    CheckDrawingStatus(mPath.CloseFigure());
    // The next segment starts where the closed figure began.
    mCurrentPoint = mFigureStart;
}

} // namespace zylui::drawbot
