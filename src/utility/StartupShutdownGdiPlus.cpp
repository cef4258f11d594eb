#include "zylui/utility/StartupShutdownGdiPlus.h"

#include "platform/platform.h"
#include "zylui/drawbot/DrawingErrors.h"

namespace zylui::utility {

StartupShutdownGdiPlus::StartupShutdownGdiPlus()
{
    Gdiplus::GdiplusStartupInput const input;
    if (Gdiplus::GdiplusStartup(&mToken, &input, nullptr) != Gdiplus::Ok)
        drawbot::ThrowDrawingError(drawbot::kUnableToInitializeGdiplus);
}

StartupShutdownGdiPlus::~StartupShutdownGdiPlus()
{
    Gdiplus::GdiplusShutdown(mToken);
}

} // namespace zylui::utility
