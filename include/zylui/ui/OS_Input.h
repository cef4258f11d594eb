/*
 * Gets the mouse position from the system and turns keyboard messages, carried by an OS_Event,
 * into KeyboardEvent values.
 */
#pragma once

#include "zylui/Export.h"
#include "zylui/ui/KeyboardEvent.h"

namespace zylui::ui {

ZYLUI_API PointT<Long32> GetGlobalMousePosition(); // on the screen

ZYLUI_API bool UI_IsKeyboardOSEvent(OS_Event const* event);
ZYLUI_API KeyboardEvent UI_GetKeyboardEventFromOSEvent(OS_Event const* event);
ZYLUI_API KeyboardEvent UI_GetKeyboardEventsFromOSEvent(OS_Event const* event, KeyboardEvent*);

} // namespace zylui::ui
