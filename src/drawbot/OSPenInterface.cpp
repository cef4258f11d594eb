/*
 * Wraps a GDI+ pen and translates joins and caps between the drawbot and GDI+ enumerations. The
 * constructor sets the miter limit, join and cap explicitly, so a new pen doesn't depend on the
 * GDI+ defaults.
 */
#include "zylui/drawbot/OSPenInterface.h"

namespace zylui::drawbot {

namespace {

// The tables are read in both directions, so a value may occur only once on either side.
constexpr std::pair<LineJoinType, Gdiplus::LineJoin> kLineJoins[] = {
    {kLineJoinMiter, Gdiplus::LineJoinMiter},
    {kLineJoinBevel, Gdiplus::LineJoinBevel},
    {kLineJoinRound, Gdiplus::LineJoinRound},
};

constexpr std::pair<LineCapType, Gdiplus::LineCap> kLineCaps[] = {
    {kLineCapButt, Gdiplus::LineCapFlat},
    {kLineCapRound, Gdiplus::LineCapRound},
    {kLineCapSquare, Gdiplus::LineCapSquare},
};

} // namespace

OSPenInterface::OSPenInterface(ColorRGBA const& color, float width)
    : mPen(ToGdiplus(color), width)
{
    CheckDrawingStatus(mPen.GetLastStatus());
    SetMiterLimit(3);
    SetLineJoin(kLineJoinMiter);
    SetLineCap(kLineCapButt);
}

void OSPenInterface::SetLineJoin(LineJoinType join)
{
    CheckDrawingStatus(
        mPen.SetLineJoin(Translate<Gdiplus::LineJoin>(join, kLineJoins, kUnknownLineJoinType)));
}

LineJoinType OSPenInterface::GetLineJoin() const
{
    return Translate<LineJoinType>(mPen.GetLineJoin(), kLineJoins, kUnknownLineJoinType);
}

// Both ends get the same cap, which is why GetLineCap need only ask for the start.
void OSPenInterface::SetLineCap(LineCapType cap)
{
    auto const gdiplusCap = Translate<Gdiplus::LineCap>(cap, kLineCaps, kUnknownLineCapType);
    CheckDrawingStatus(mPen.SetLineCap(gdiplusCap, gdiplusCap, Gdiplus::DashCapFlat));
}

LineCapType OSPenInterface::GetLineCap() const
{
    return Translate<LineCapType>(mPen.GetStartCap(), kLineCaps, kUnknownLineCapType);
}

// GDI+ counts dashes in pen widths: 2 and 1 on a pen of width 3 draw 6 units and skip 3.
void OSPenInterface::SetDashArray(float const* dashes, int count)
{
    CheckDrawingStatus(mPen.SetDashPattern(dashes, count));
}

void OSPenInterface::GetDashArray(int count, float* dashes) const
{
    CheckDrawingStatus(mPen.GetDashPattern(dashes, count));
}

} // namespace zylui::drawbot
