/*
 * Borrows the device context of a surface's GDI+ graphics on first use and gives it back on
 * destruction. Until then GDI+ cannot draw through that graphics object.
 */
#include "zylui/drawbot/ScAcquireSurfaceHDC.h"

#include "zylui/drawbot/DrawingErrors.h"
#include "zylui/drawbot/OSSurfaceInterface.h"

namespace zylui::drawbot {

ScAcquireSurfaceHDC::ScAcquireSurfaceHDC(SurfaceInterface* surface)
    : mGraphics(CheckedDowncast<OSSurfaceInterface>(surface)->GetOutputGraphics())
{
}

ScAcquireSurfaceHDC::~ScAcquireSurfaceHDC()
{
    if (mDC)
        mGraphics->ReleaseHDC(mDC);
}

ScAcquireSurfaceHDC::operator HDC()
{
    if (!mDC)
        mDC = mGraphics->GetHDC();
    return mDC;
}

} // namespace zylui::drawbot
