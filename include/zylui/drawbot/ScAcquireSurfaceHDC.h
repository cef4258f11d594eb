#pragma once

#include "zylui/Export.h"
#include "zylui/platform/platform.h"

namespace zylui::drawbot {

class SurfaceInterface;

// Lends the device context of a surface to code that draws with GDI, in the device coordinates of
// the surface. That cannot be drawn on from the first use until the scope ends.
class ZYLUI_API ScAcquireSurfaceHDC {
public:
    explicit ScAcquireSurfaceHDC(SurfaceInterface* surface);
    virtual ~ScAcquireSurfaceHDC();
    ScAcquireSurfaceHDC(ScAcquireSurfaceHDC const&) = delete;
    ScAcquireSurfaceHDC& operator=(ScAcquireSurfaceHDC const&) = delete;

    operator HDC();

private:
    Gdiplus::Graphics* mGraphics;
    HDC mDC = nullptr;
    POINT mOrigin; // seen from the first pixel
    POINT mPreviousOrigin = {};
};

} // namespace zylui::drawbot
