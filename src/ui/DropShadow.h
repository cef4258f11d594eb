#pragma once

#include "zylui/platform/platform.h"

namespace zylui::ui {

// The shadow belongs to the class: all windows of it that come later have one, too.
inline void AddDropShadow(HWND window)
{
    auto const style = static_cast<LONG>(GetClassLongW(window, GCL_STYLE) | CS_DROPSHADOW);
    SetClassLongW(window, GCL_STYLE, style);
}

} // namespace zylui::ui
