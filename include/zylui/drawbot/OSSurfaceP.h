#pragma once

#include "zylui/Export.h"
#include "zylui/drawbot/PImpl.h"
#include "zylui/drawbot/SurfaceInterface.h"
#include "zylui/platform/platform.h"

namespace zylui::drawbot {

class SupplierInterface;

// Owns a surface on a device context, inside the update region if there is one.
class ZYLUI_API OSSurfaceP : public utility::PImpl<SurfaceInterface> {
public:
    OSSurfaceP() = default;
    OSSurfaceP(SupplierInterface const* supplier, HDC dc, HRGN updateRegion)
    {
        New(supplier, dc, updateRegion);
    }

    void New(SupplierInterface const* supplier, HDC dc, HRGN updateRegion);
};

} // namespace zylui::drawbot
