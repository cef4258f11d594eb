#include "zylui/drawbot/ScAcquireSurfaceHDC.h"

#include "zylui/drawbot/DrawingErrors.h"
#include "zylui/drawbot/OSSurfaceInterface.h"
#include "zylui/utility/WinConversions.h"

namespace zylui::drawbot {

ScAcquireSurfaceHDC::ScAcquireSurfaceHDC(SurfaceInterface* surface)
    : mGraphics(CheckedDowncast<OSSurfaceInterface>(surface)->GetOutputGraphics())
    , mOrigin(utility::ZYLtoWIN(-static_cast<OSSurfaceInterface const*>(surface)->GetPixelOrigin()))
{
}

ScAcquireSurfaceHDC::~ScAcquireSurfaceHDC()
{
    if (!mDC)
        return;
    SetViewportOrgEx(mDC, mPreviousOrigin.x, mPreviousOrigin.y, nullptr);
    mGraphics->ReleaseHDC(mDC);
}

ScAcquireSurfaceHDC::operator HDC()
{
    if (!mDC) {
        mDC = mGraphics->GetHDC();
        SetViewportOrgEx(mDC, mOrigin.x, mOrigin.y, &mPreviousOrigin);
    }
    return mDC;
}

} // namespace zylui::drawbot
