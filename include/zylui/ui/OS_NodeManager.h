#pragma once

#include "zylui/ui/UI_NodeManager.h"

namespace zylui::ui {

// What the host derives its node manager from.
class ZYLUI_API OS_NodeManager : public UI_NodeManager {
protected:
    OS_NodeManager() = default;
    ~OS_NodeManager() override = default;
};

} // namespace zylui::ui
