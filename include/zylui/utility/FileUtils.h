#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

namespace zylui::ui {
class UI_Node;
}

namespace zylui::utility::FileUtils {

// Asks for a file with that extension, such as "xml", to open it or to write it. Empty when people
// gave up. They are asked before a file is replaced, and nothing is added to the name that they
// type.
ZYLUI_API UTF16String DoSimpleFileDialog(
    UTF8String const& extension, bool open, ui::UI_Node const* parent);

// Shows a file in the system's file browser. False when that did not start.
ZYLUI_API bool RevealAndSelectFile(UTF16String const& path);

} // namespace zylui::utility::FileUtils
