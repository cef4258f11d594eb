#pragma once

#include "zylui/drawbot/BrushInterface.h"
#include "zylui/drawbot/SharedPImpl.h"
#include "zylui/drawbot/SupplierInterface.h"

namespace zylui::drawbot {

class BrushP : public utility::SharedPImpl<BrushInterface> {
public:
    BrushP() = default;
    BrushP(SupplierInterface const* supplier, ColorRGBA const& color) { Init(supplier, color); }

    // Does nothing without a supplier.
    void Init(SupplierInterface const* supplier, ColorRGBA const& color)
    {
        if (supplier)
            SetImpl(supplier->NewSolidBrush(color));
    }
};

} // namespace zylui::drawbot
