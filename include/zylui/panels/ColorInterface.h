#pragma once

#include "zylui/Export.h"
#include "zylui/drawbot/ColorRGBA.h"

namespace zylui::drawbot {
class SupplierInterface;
}

namespace zylui::ui {
class UI_Node;
}

namespace zylui::sharedui {

// What a host sees of a colour chooser, be it the system's or the library's own.
class ZYLUI_API ColorInterface {
public:
    ColorInterface() = default;
    ColorInterface(drawbot::SupplierInterface const*, ui::UI_Node*, bool) { }
    ColorInterface(ColorInterface const&) { }
    ColorInterface& operator=(ColorInterface const&) { return *this; }
    virtual ~ColorInterface() = default;

    virtual drawbot::ColorRGBA GetColorRGB() const = 0;
    virtual void SetColor(drawbot::ColorRGBA const& color) = 0; // to begin with
};

} // namespace zylui::sharedui
