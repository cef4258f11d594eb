#include "zylui/drawbot/PaintedArea.h"

#include "zylui/drawbot/OSSurfaceInterface.h"

namespace zylui::drawbot {

namespace {

bool MayHaveGaps(SurfaceInterface const& surface)
{
    auto const* const known = dynamic_cast<OSSurfaceInterface const*>(&surface);
    return !known || known->HasGaps();
}

} // namespace

PaintedArea::PaintedArea(SurfaceInterface const& surface)
    : mSurface(surface)
    , mBounds(surface.GetClipBounds())
    , mMayHaveGaps(MayHaveGaps(surface))
{
}

} // namespace zylui::drawbot
