#pragma once

#include "zylui/ui/KeyboardCode.h"
#include "zylui/ui/MouseEvent.h"

namespace zylui::controls {

// Without Caps Lock, which is on rather than held.
inline Flags<unsigned char> GetHeldModifiers(ui::MouseEvent const& event)
{
    return event.GetModKey().Clear(ui::kModKeyCapsLock);
}

// The scale of a content after turns of the wheel
inline float GetZoomedScale(float scale, ui::MouseEvent const& event)
{
    constexpr float kStep = 0.1f;

    float const zoomed = scale + kStep * event.GetMouseWheelDelta();
    return zoomed > 0 ? zoomed : kStep;
}

} // namespace zylui::controls
