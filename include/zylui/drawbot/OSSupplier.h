#pragma once

#include "zylui/drawbot/SupplierInterface.h"

#include <memory>

namespace zylui::drawbot {

class MeasuringContext;

// Makes drawing objects over GDI+, which the host has started with StartupShutdownGdiPlus. Surfaces
// point back to their supplier and must not outlive it.
class ZYLUI_API OSSupplier : public SupplierInterface {
protected:
    OSSupplier();
    ~OSSupplier() override;

private:
    friend class OSFontInterface;

    std::shared_ptr<MeasuringContext> mMeasuringContext; // what its fonts measure on
};

// A supplier without an owner yet.
ZYLUI_API SupplierInterface* NewOSSupplier();

} // namespace zylui::drawbot
