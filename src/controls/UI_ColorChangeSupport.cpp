#include "zylui/controls/UI_ColorChangeSupport.h"

namespace zylui::controls {

unsigned long long UI_GetColorFromChangeMap(unsigned long long id, ColorChangeMap const* map)
{
    if (!map)
        return id;
    auto const found = map->find(id);
    return found == map->end() ? id : found->second;
}

} // namespace zylui::controls
