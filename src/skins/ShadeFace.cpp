/*
 * Fills a path with a gradient of two colours or, where the supplier has no shaders enabled, with
 * one mix of them that depends on the theme's brightness.
 */
#include "skins/ShadeFace.h"

#include "zylui/drawbot/Drawbot.h"
#include "zylui/themes/Theme.h"

namespace zylui::controls {

using namespace drawbot;

void ShadeFace(Drawbot* drawbot, RectT<float> const& rect, PathP const& path,
    ColorRGBA const& first, ColorRGBA const& last, float middle, int angle)
{
    if (drawbot->GetSupplier()->GetShadersEnabled())
        utils::FillPathWithGradient(drawbot, rect, path, first, last, middle, angle);
    else
        utils::FillPath(
            drawbot, path, InterpolateColor(last, first, ui::Theme::Get().GetBrightness()));
}

} // namespace zylui::controls
