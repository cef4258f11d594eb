#include "zylui/controls/UI_ColorChangeSupport.h"

namespace zylui::controls {

ui::UI_Color UI_GetColorFromChangeMap(ui::UI_Color id, ColorChangeMap const* map)
{
    if (!map)
        return id;
    auto const found = map->find(id);
    return found == map->end() ? id : found->second;
}

} // namespace zylui::controls
