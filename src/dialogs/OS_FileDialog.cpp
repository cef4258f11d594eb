/*
 * Keeps the filters, the selected index, the parent and the flags until RunModal() of a derived
 * dialog reads them.
 */
#include "zylui/dialogs/OS_FileDialog.h"

namespace zylui::dialogs {

OS_NavigationDialog::~OS_NavigationDialog() = default;

OS_FileDialog::OS_FileDialog(ui::UI_Node* parent, std::vector<FileDialogFilterInfo> const& filters,
    size_t selectedFilterIndex, Flags<ULong32> const& flags)
    : mFilters(filters)
    , mSelectedFilterIndex(selectedFilterIndex)
{
    mParentNode = parent;
    mFlags = flags;
}

OS_FileDialog::~OS_FileDialog() = default;

} // namespace zylui::dialogs
