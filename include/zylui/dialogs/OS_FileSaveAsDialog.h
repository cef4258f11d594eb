#pragma once

#include "zylui/dialogs/OS_FileDialog.h"
#include "zylui/platform/platform.h"

namespace zylui::dialogs {

// Lets people choose the name and place of a file to write. The name gets the extension of the
// chosen filter.
class ZYLUI_API OS_FileSaveAsDialog : public OS_FileDialog {
public:
    OS_FileSaveAsDialog() = default;
    OS_FileSaveAsDialog(ui::UI_Node* parent, std::vector<FileDialogFilterInfo> const& filters,
        size_t selectedFilterIndex, UTF16String const& defaultFileName,
        Flags<ULong32> const& flags);

    // OS_NavigationDialog
    void RunModal() override;

    void SetSaveInSubFolderUIParams(bool*, UTF16String*) { } // only some systems offer that

private:
    class Events_;

    bool RunModal_Vista(HWND owner); // false when the system has no such window
    void RunModal_XP(HWND owner);
    bool Accept_(UTF16String const& path, size_t filter, HWND owner); // if it can be written to
};

} // namespace zylui::dialogs
