#pragma once

#include "zylui/dialogs/OS_FileDialog.h"
#include "zylui/platform/platform.h"

namespace zylui::dialogs {

// Lets people choose a file that exists, or several.
class ZYLUI_API OS_FileOpenDialog : public OS_FileDialog {
public:
    OS_FileOpenDialog() = default;
    OS_FileOpenDialog(ui::UI_Node* parent, std::vector<FileDialogFilterInfo> const& filters,
        size_t selectedFilterIndex, Flags<ULong32> const& flags);

    // OS_NavigationDialog
    void RunModal() override;

private:
    // What people chose. The newer window answers false when the system has none.
    bool RunModal_Vista(HWND owner, std::vector<UTF16String>& paths);
    void RunModal_XP(HWND owner, std::vector<UTF16String>& paths);
};

} // namespace zylui::dialogs
