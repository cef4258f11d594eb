#pragma once

#include "zylui/Export.h"
#include "zylui/themes/UI_Color.h"

#include <map>

namespace zylui::controls {

using ColorChangeMap = std::map<ui::UI_Color, ui::UI_Color>;

// Painters take the theme's colours through this. A null map changes nothing.
ZYLUI_API ui::UI_Color UI_GetColorFromChangeMap(ui::UI_Color id, ColorChangeMap const* map);

// Lets a control be painted with other colours of its theme than the usual ones, from the next
// paint on. A theme may have colours of the host's own for that, under any other number.
class ZYLUI_API UI_ColorChangeSupport {
public:
    // The first replacement of a colour stays until ResetColors().
    void ReplaceColor(ui::UI_Color from, ui::UI_Color to) { mMap.emplace(from, to); }
    void ResetColors() { mMap.clear(); }
    ColorChangeMap const& GetColorChangeMap() const { return mMap; }

private:
    ColorChangeMap mMap;
};

} // namespace zylui::controls
