#pragma once

#include "zylui/Types.h"
#include "zylui/platform/platform.h"

namespace zylui::ui {
class UI_Node;
}

namespace zylui::dialogs {

// Whether a file may be written there. People are told why not, and asked before one is replaced.
bool MayWriteTo(UTF16String const& path, bool asksBeforeReplacing, ui::UI_Node* node, HWND owner);

} // namespace zylui::dialogs
