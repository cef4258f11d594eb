/*
 * Converts a colour to GDI+, whose constructor takes alpha first, then red, green and blue.
 */
#include "zylui/drawbot/GdiplusConversions.h"

namespace zylui::drawbot {

Gdiplus::Color ToGdiplus(ColorRGBA const& color)
{
    return {ChannelToByte(color.GetAlpha()), ChannelToByte(color.GetRed()),
        ChannelToByte(color.GetGreen()), ChannelToByte(color.GetBlue())};
}

} // namespace zylui::drawbot
