#include "zylui/ui/DefaultCursorSupport.h"

namespace zylui::datatransfer {
namespace {

bool defaultCursorSupport = false;

} // namespace

void SetDefaultCursorSupport(bool supported)
{
    defaultCursorSupport = supported;
}

bool GetDefaultCursorSupport()
{
    return defaultCursorSupport;
}

} // namespace zylui::datatransfer
