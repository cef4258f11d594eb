#pragma once

#include "zylui/drawbot/SharedPImpl.h"
#include "zylui/drawbot/SupplierInterface.h"
#include "zylui/drawbot/SurfaceInterface.h"

namespace zylui::drawbot {

class SurfaceP : public utility::SharedPImpl<SurfaceInterface> {
public:
    SurfaceP() = default;

    // A picture of that many pixels.
    SurfaceP(SupplierInterface const* supplier, Long32 width, Long32 height, bool flag)
    {
        Init(supplier, width, height, flag);
    }

    // A layer that draws into the source, see SupplierInterface::NewReferenceSurface.
    SurfaceP(SupplierInterface const* supplier, SurfaceInterface* source, bool onDevice,
        RectT<Long32> const* bounds = nullptr)
    {
        Init(supplier, source, onDevice, bounds);
    }

    // These do nothing without a supplier.
    void Init(SupplierInterface const* supplier, Long32 width, Long32 height, bool flag)
    {
        if (supplier)
            SetImpl(supplier->NewOffscreenSurface(width, height, flag));
    }
    void Init(SupplierInterface const* supplier, SurfaceInterface* source, bool onDevice,
        RectT<Long32> const* bounds = nullptr)
    {
        if (supplier)
            SetImpl(supplier->NewReferenceSurface(source, onDevice, bounds));
    }
};

} // namespace zylui::drawbot
