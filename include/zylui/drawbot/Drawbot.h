#pragma once

// The one header that painters include: the drawing context and everything that is drawn with.

#include "zylui/Export.h"
#include "zylui/drawbot/BrushP.h"
#include "zylui/drawbot/FontP.h"
#include "zylui/drawbot/ImageP.h"
#include "zylui/drawbot/LinearShaderP.h"
#include "zylui/drawbot/PathP.h"
#include "zylui/drawbot/PenP.h"
#include "zylui/drawbot/ScSaveSurfaceState.h"
#include "zylui/drawbot/SupplierInterface.h"
#include "zylui/drawbot/SurfaceInterface.h"

namespace zylui::drawbot {

// What a node is given to draw with: the surface, and the supplier of the objects that suit it.
// Both are borrowed.
class ZYLUI_API Drawbot {
public:
    Drawbot(SupplierInterface const* supplier, SurfaceInterface* surface)
        : mSupplier(supplier)
        , mSurface(surface)
    {
    }
    virtual ~Drawbot() = default;

    SupplierInterface const* GetSupplier() const { return mSupplier; }
    SupplierInterface const* GetSupplierInterface() const { return mSupplier; }
    SurfaceInterface* GetSurface() const { return mSurface; }

private:
    SupplierInterface const* mSupplier;
    SurfaceInterface* mSurface;
};

} // namespace zylui::drawbot
