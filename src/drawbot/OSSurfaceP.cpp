#include "zylui/drawbot/OSSurfaceP.h"

#include "zylui/drawbot/DrawingErrors.h"
#include "zylui/drawbot/OSSupplier.h"

namespace zylui::drawbot {

void OSSurfaceP::New(SupplierInterface const* supplier, HDC dc, HRGN updateRegion)
{
    Reset_(CheckedDowncast<OSSupplier const>(supplier)->NewWindowSurface(dc, updateRegion, true));
}

} // namespace zylui::drawbot
