#include "zylui/drawbot/GdiplusConversions.h"

#include "zylcore/values/Math.h"

namespace zylui::drawbot {

using zylcore::geom::Clamp;
using zylcore::geom::RoundToInt;

Gdiplus::Color ToGdiplus(ColorRGBA const& color)
{
    auto const toByte = [](float channel) {
        return static_cast<BYTE>(RoundToInt(Clamp(0.f, channel, 1.f) * 255));
    };
    return {toByte(color.GetAlpha()), toByte(color.GetRed()), toByte(color.GetGreen()),
        toByte(color.GetBlue())};
}

} // namespace zylui::drawbot
