/*
 * Gets a path from a supplier, either at construction or later through Init; until that succeeds
 * the holder has no path.
 */
#pragma once

#include "zylui/drawbot/PathInterface.h"
#include "zylui/drawbot/SharedPImpl.h"
#include "zylui/drawbot/SupplierInterface.h"

namespace zylui::drawbot {

class PathP : public utility::SharedPImpl<PathInterface> {
public:
    PathP() = default;
    explicit PathP(SupplierInterface const* supplier) { Init(supplier); }

    // Does nothing without a supplier.
    void Init(SupplierInterface const* supplier)
    {
        if (supplier)
            SetImpl(supplier->NewPath());
    }
};

} // namespace zylui::drawbot
