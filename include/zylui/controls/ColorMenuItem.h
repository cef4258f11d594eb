#pragma once

#include "zylui/controls/BasicMenuItem.h"
#include "zylui/drawbot/ColorRGBA.h"

namespace zylui::controls {

// Shows a swatch of its colour.
class ZYLUI_API ColorMenuItem : public BasicMenuItem {
public:
    ColorMenuItem(Long32 id, UTF16String const& name, drawbot::ColorRGBA const& color,
        UTF16String const& toolTip)
        : BasicMenuItem(id, name, toolTip)
        , mColor(color)
    {
    }

    drawbot::ColorRGBA GetItemColor() const { return mColor; }

private:
    drawbot::ColorRGBA mColor;
};

} // namespace zylui::controls
