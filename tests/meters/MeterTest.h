#pragma once

#include "support/ControlTest.h"
#include "zylui/drawbot/GdiOwners.h"

namespace zylui::controls {

class MeterTest : public ControlTest {
protected:
    // What the window is about to repaint, in its pixels; all of it is painted afterwards.
    RectT<Long32> TakeRepainted()
    {
        drawbot::ScOwnedGdiObject<HRGN> const region(CreateRectRgn(0, 0, 0, 0));
        RECT area{};
        if (GetUpdateRgn(content->GetPlatformWindow(), region.Get(), FALSE) != NULLREGION)
            GetRgnBox(region.Get(), &area);
        desk.Run();
        return utility::WINtoZYL(area);
    }

    // Whether all that was to be repainted has been
    bool IsUpToDate()
    {
        auto const shown = GetPicture();
        content->UI_InvalidateAll();
        return shown == GetPicture();
    }
};

} // namespace zylui::controls
