#pragma once

#include "zylcore/files/Dir.h"
#include "zylui/dialogs/OS_NavigationDialog.h"
#include "zylui/platform/platform.h"

namespace zylui::dialogs {

class ZYLUI_API OS_FolderChooserDialog : public OS_NavigationDialog {
public:
    OS_FolderChooserDialog() = default;
    OS_FolderChooserDialog(ui::UI_Node* parent, Flags<ULong32> const& flags);

    zylcore::filesupport::Dir GetDirectory() const { return mDirectory; } // chosen in the last run

    // OS_NavigationDialog
    void RunModal() override;

private:
    bool RunModal_Win7(HWND owner); // false when the system has no such window
    void RunModal_XP(HWND owner);

    zylcore::filesupport::Dir mDirectory;
};

} // namespace zylui::dialogs
