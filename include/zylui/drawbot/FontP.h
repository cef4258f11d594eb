#pragma once

#include "zylui/drawbot/FontInterface.h"
#include "zylui/drawbot/SharedPImpl.h"
#include "zylui/drawbot/SupplierInterface.h"

namespace zylui::drawbot {

// The styles are "Bold", "Italic" and "Bold Italic"; any other name, or none, is the regular one.
class FontP : public utility::SharedPImpl<FontInterface> {
public:
    FontP() = default;
    FontP(SupplierInterface const* supplier, wchar_t const* faceName, wchar_t const* styleName,
        float size)
    {
        Init(supplier, faceName, styleName, size);
    }

    // Does nothing without a supplier.
    void Init(SupplierInterface const* supplier, wchar_t const* faceName, wchar_t const* styleName,
        float size)
    {
        if (supplier)
            SetImpl(supplier->NewFont(faceName, styleName, size));
    }
};

} // namespace zylui::drawbot
