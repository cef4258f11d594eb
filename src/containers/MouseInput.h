#pragma once

#include "zylui/resources/ResourceManager.h"
#include "zylui/ui/KeyboardCode.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::controls {

// Without Caps Lock, which is on rather than held.
inline Flags<unsigned char> GetHeldModifiers(ui::MouseEvent const& event)
{
    return event.GetModKey().Clear(ui::kModKeyCapsLock);
}

// For UI_DoCursor(), which answers whether a cursor was shown
inline bool ShowCursor(int id)
{
    ui::UI_NodeManager::GetConst()->GetResourceManager()->DisplayCursor(id);
    return true;
}

// The scale of a content after turns of the wheel
inline float GetZoomedScale(float scale, ui::MouseEvent const& event)
{
    constexpr float kStep = 0.1f;

    float const zoomed = scale + kStep * event.GetMouseWheelDelta();
    return zoomed > 0 ? zoomed : kStep;
}

} // namespace zylui::controls
