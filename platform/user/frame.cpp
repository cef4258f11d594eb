// What lies around the client area of a top-level window.

#include "platform/user/window_internal.h"

namespace platform {

FrameSizes GetFrameSizes(Window const& window)
{
    if (!IsTopLevel(window) || !window.Is(WS_CAPTION))
        return {0, 0, 0, 0};
    return {8, 30, 8, 8};
}

int HitTestFrame(Window const& window, POINT screen)
{
    bool const isClient = Contains(window.client, screen - GetOrigin(window.bounds));
    return isClient || !IsTopLevel(window) ? HTCLIENT : HTCAPTION;
}

void DrawFrame(Window const&, cairo_t* cairo)
{
    cairo_set_source_rgb(cairo, 0.3, 0.3, 0.3);
    cairo_paint(cairo);
}

void PressFrame(Window&, int, POINT, bool) { }

} // namespace platform
