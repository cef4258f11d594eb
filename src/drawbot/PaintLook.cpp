#include "PaintLook.h"

#include "zylui/drawbot/OSSupplier.h"
#include "zylui/drawbot/OSSurfaceInterface.h"

#include <typeinfo>

namespace zylui::drawbot {

void PaintOrRepeat(Drawbot* drawbot, RectT<float> const& bounds, platform::Shading shading,
    std::string_view look, std::function<void()> const& paint)
{
    SurfaceInterface& surface = *drawbot->GetSurface();
    SupplierInterface const& supplier = *drawbot->GetSupplier();
    // Those of hosts may do more than paint. Without shaders, painters go by the theme's
    // brightness.
    if (typeid(surface) == typeid(OSSurfaceInterface) && typeid(supplier) == typeid(OSSupplier)
        && supplier.GetShadersEnabled())
        static_cast<OSSurfaceInterface&>(surface).PaintOrRepeat(bounds, shading, look, paint);
    else
        paint();
}

} // namespace zylui::drawbot
