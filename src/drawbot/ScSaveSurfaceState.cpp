#include "zylui/drawbot/ScSaveSurfaceState.h"

#include "zylui/drawbot/DrawingErrors.h"
#include "zylui/drawbot/SurfaceInterface.h"

namespace zylui::drawbot {

ScSaveSurfaceState::ScSaveSurfaceState(SurfaceInterface* surface)
    : mSurface(surface)
{
    if (mSurface)
        mSurface->PushStateStack();
}

ScSaveSurfaceState::~ScSaveSurfaceState()
{
    if (!mSurface)
        return;
    try {
        mSurface->PopStateStack();
    } catch (...) {
        ReportCaughtError();
    }
}

} // namespace zylui::drawbot
