#include "zylui/drawbot/DrawingErrors.h"

#include "zylcore/errors/ErrorManager.h"
#include "zylui/drawbot/SharedPImpl.h"
#include "zylui/platform/platform.h"

namespace zylui::drawbot {

using zylcore::config::ErrorLevel;
using zylcore::config::ReplacementValue;

void ThrowDrawingError(DrawingError const& error)
{
    zylcore::config::ThrowError(
        ErrorLevel::kError, error.key, kDrawingErrorCategory, error.code, true);
}

void RaiseDrawingError(char const* key, Long32 code, ReplacementValue const& r0,
    ReplacementValue const& r1, ReplacementValue const& r2, ReplacementValue const& r3)
{
    bool const report = GetSystemMetrics(SM_REMOTESESSION) == 0;
    zylcore::config::ThrowError(
        ErrorLevel::kError, key, kDrawingErrorCategory, code, report, r0, r1, r2, r3);
}

void ReportCaughtError()
{
    zylcore::config::ErrorManager::Get().Run([] { throw; });
}

} // namespace zylui::drawbot

namespace zylui::utility {

void ThrowEmptyHandle()
{
    drawbot::ThrowDrawingError(drawbot::kUnspecifiedError);
}

} // namespace zylui::utility
