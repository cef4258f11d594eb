#include "zylui/ui/UI_NodeBase.h"

#include "zylui/ui/UI_Node.h"

namespace zylui::ui {

UI_NodeBase::~UI_NodeBase() = default;

} // namespace zylui::ui
