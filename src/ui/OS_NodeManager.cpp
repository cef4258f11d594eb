/*
 * Gives the constructor and destructor their default behaviour, out of line.
 */
#include "zylui/ui/OS_NodeManager.h"

namespace zylui::ui {

OS_NodeManager::OS_NodeManager() = default;

OS_NodeManager::~OS_NodeManager() = default;

} // namespace zylui::ui
