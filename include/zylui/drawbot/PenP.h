/*
 * Gets a pen from a supplier, at construction or later through Init. Colour is chosen here for
 * good, since PenInterface has no setter for it, while width can still change.
 */
#pragma once

#include "zylui/drawbot/PenInterface.h"
#include "zylui/drawbot/SharedPImpl.h"
#include "zylui/drawbot/SupplierInterface.h"

namespace zylui::drawbot {

class PenP : public utility::SharedPImpl<PenInterface> {
public:
    PenP() = default;
    PenP(SupplierInterface const* supplier, ColorRGBA const& color, float width)
    {
        Init(supplier, color, width);
    }

    // Does nothing without a supplier.
    void Init(SupplierInterface const* supplier, ColorRGBA const& color, float width)
    {
        if (supplier)
            SetImpl(supplier->NewPen(color, width));
    }
};

} // namespace zylui::drawbot
