#pragma once

#include "zylui/drawbot/AbstractVisual.h"
#include "zylui/drawbot/Drawbot.h"

#include <algorithm>
#include <cstddef>
#include <utility>
#include <vector>

namespace zylui::drawbot {

// The host's colour conversion, set at start-up. Null switches it off.
using ColorManagementCallback = void (*)(
    ColorDestinationProfile const& profile, OpaqueApplicationData const& data, void* output);
ZYLUI_API void SetColorManagementCallback(ColorManagementCallback callback);

// The parts of a rect on the screen by the monitors they lie on, with the display of each.
ZYLUI_API std::vector<std::pair<RectT<Long32>, void const*>> SubdivideByMonitor(
    RectT<Long32> const& rect);

// These paint each part in the colours of its monitor. The origin is where the upper left corner of
// the rect lies on the screen, in its pixels.
ZYLUI_API void PaintColorManagedRect(Drawbot& drawbot, RectT<float> const& rect,
    PointT<Long32> const& screenOrigin, boost::intrusive_ptr<AbstractColor> const& color);
ZYLUI_API void PaintColorManagedImage(Drawbot& drawbot, RectT<float> const& rect,
    PointT<Long32> const& screenOrigin, boost::intrusive_ptr<AbstractImage> const& image);

// Converts pixels of four bytes from one PixelLayout to another.
template <int From, int To> void inplace_swizzle(unsigned char* pixels, std::size_t count)
{
    constexpr bool kReverses =
        (From == kPixelARGB && To == kPixelBGRA) || (From == kPixelBGRA && To == kPixelARGB);
    constexpr bool kPremultiplies = From == kPixelARGB && To == kPixelARGBPremultiplied;
    constexpr bool kDivides = From == kPixelARGBPremultiplied && To == kPixelARGB;
    static_assert(kReverses || kPremultiplies || kDivides, "no such conversion");

    for (unsigned char* const end = pixels + 4 * count; pixels != end; pixels += 4) {
        int const alpha = pixels[0];
        if constexpr (kReverses) {
            std::reverse(pixels, pixels + 4);
        } else if (alpha != 255 && (kPremultiplies || alpha != 0)) {
            for (int i = 1; i < 4; ++i) {
                int const channel =
                    kPremultiplies ? pixels[i] * alpha / 255 : pixels[i] * 255 / alpha;
                pixels[i] = static_cast<unsigned char>(std::min(channel, 255));
            }
        }
    }
}

} // namespace zylui::drawbot
