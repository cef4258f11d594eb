#include "InputHooks.h"

namespace zylui::ui {

InputHooks inputHooks;

} // namespace zylui::ui
