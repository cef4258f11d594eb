/*
 * Ties the running time of GDI+ to the life of an object, which keeps the token from the start for
 * the shutdown.
 */
#include "zylui/utility/StartupShutdownGdiPlus.h"

#include "zylui/drawbot/DrawingErrors.h"
#include "zylui/platform/platform.h"

namespace zylui::utility {

StartupShutdownGdiPlus::StartupShutdownGdiPlus()
{
    Gdiplus::GdiplusStartupInput const input;
    // When this throws, the destructor does not run, so no shutdown follows a failed start.
    if (Gdiplus::GdiplusStartup(&mToken, &input, nullptr) != Gdiplus::Ok)
        drawbot::ThrowDrawingError(drawbot::kUnableToInitializeGdiplus);
}

StartupShutdownGdiPlus::~StartupShutdownGdiPlus()
{
    Gdiplus::GdiplusShutdown(mToken);
}

} // namespace zylui::utility
