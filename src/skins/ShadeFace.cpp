#include "skins/ShadeFace.h"

#include "zylui/drawbot/Drawbot.h"
#include "zylui/themes/Theme.h"

namespace zylui::controls {

using namespace drawbot;

void ShadeFace(Drawbot* drawbot, RectT<float> const& rect, PathP const& path,
    ColorRGBA const& first, ColorRGBA const& last, float middle, int angle)
{
    SupplierInterface const* const supplier = drawbot->GetSupplier();
    if (supplier->GetShadersEnabled()) {
        utils::FillPathWithGradient(drawbot, rect, path, first, last, middle, angle);
        return;
    }
    ColorRGBA const mix = InterpolateColor(last, first, ui::Theme::Get().GetBrightness());
    drawbot->GetSurface()->FillPath(BrushP(supplier, mix), path, kFillWinding);
}

} // namespace zylui::controls
