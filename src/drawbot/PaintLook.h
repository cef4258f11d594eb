#pragma once

#include "zylui/drawbot/Drawbot.h"
#include "zylui/platform/platform.h"

#include <cstring>
#include <functional>
#include <string_view>
#include <type_traits>

namespace zylui::drawbot {

// The look has to say all that the painter goes by.
void PaintOrRepeat(Drawbot* drawbot, RectT<float> const& bounds, platform::Shading shading,
    std::string_view look, std::function<void()> const& paint);

// Paints a look within the bounds, or copies what that left when it last came upon the same ground.
// A look is a plain record, and its painter sees nothing else. This pays for what takes several
// layers and is painted time and again, such as a thumb that people drag.
template <class Look>
void PaintLook(Drawbot* drawbot, RectT<float> const& bounds, platform::Shading shading,
    Look const& look, void (*painter)(Look const&, Drawbot*))
{
    static_assert(std::is_trivially_copyable_v<Look>);

    char bytes[sizeof(painter) + sizeof(look)];
    std::memcpy(bytes, &painter, sizeof(painter));
    std::memcpy(bytes + sizeof(painter), &look, sizeof(look));
    auto const paint = [&] { painter(look, drawbot); };
    PaintOrRepeat(drawbot, bounds, shading, {bytes, sizeof(bytes)}, std::cref(paint));
}

} // namespace zylui::drawbot
