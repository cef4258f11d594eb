#include "zylui/drawbot/BasicSurfaceReferenceInterface.h"

#include "zylui/drawbot/DrawingErrors.h"
#include "zylui/drawbot/PathP.h"

namespace zylui::drawbot {

BasicSurfaceReferenceInterface::BasicSurfaceReferenceInterface(SupplierInterface const* supplier,
    SurfaceInterface* target, bool /*flag*/, RectT<Long32> const* rect)
    : SurfaceInterface(supplier)
    , mTarget(target)
    , mSaved(target)
    , mRect(rect ? *rect : RectT<Long32>())
{
    if (!mTarget)
        ThrowDrawingError(kUnableToCreateReference);
}

void BasicSurfaceReferenceInterface::ClipToReferenceSurface(SupplierInterface const* supplier)
{
    PathP path(supplier);
    path->AddRect(RectT<float>(mRect));
    mTarget->Clip(path, kFillWinding);
}

} // namespace zylui::drawbot
