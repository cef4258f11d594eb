/*
 * Lets people choose files to open, in the dialog of Windows Vista or, where that can't be had, in
 * the older one. Both ways fill the same list of paths, and RunModal() derives the files, the
 * response and the report to the recorder from it. An empty list means that nothing was chosen.
 */
#include "zylui/dialogs/OS_FileOpenDialog.h"

#include "dialogs/CommonFileDialog.h"
#include "dialogs/NativeModal.h"
#include "dialogs/ShellItems.h"

namespace zylui::dialogs {

OS_FileOpenDialog::OS_FileOpenDialog(ui::UI_Node* const parent,
    std::vector<FileDialogFilterInfo> const& filters, size_t selectedFilterIndex,
    Flags<ULong32> const& flags)
    : OS_FileDialog(parent, filters, selectedFilterIndex, flags)
{
}

void OS_FileOpenDialog::RunModal()
{
    mResponse = kResponseCancel;
    mFiles.clear();
    ScNativeModal const modal(mParentNode);
    std::vector<UTF16String> paths;
    // False from RunModal_Vista means that there was no dialog, not that people cancelled.
    // Otherwise a second dialog would follow each Cancel.
    if (!IsWindowsVistaOrLater() || !RunModal_Vista(modal.GetOwner(), paths))
        RunModal_XP(modal.GetOwner(), paths);
    for (UTF16String const& path : paths)
        mFiles.push_back(File(path));
    if (!paths.empty())
        mResponse = kResponseOK;
    TellOfAnswer(paths);
}

bool OS_FileOpenDialog::RunModal_Vista(HWND owner, std::vector<UTF16String>& paths)
{
    auto const dialog =
        CreateFileDialog<IFileOpenDialog>(CLSID_FileOpenDialog, IID_IFileOpenDialog);
    if (!dialog)
        return false;
    // Starts from the options that the dialog already has, since SetOptions replaces them all.
    DWORD options = 0;
    dialog->GetOptions(&options);
    if (mFlags.IsSet(kNavAllowMultipleSelection))
        options |= FOS_ALLOWMULTISELECT;
    if (mFlags.IsSet(kNavDontAddToRecent))
        options |= FOS_DONTADDTORECENT;
    dialog->SetOptions(options);
    auto const patterns = SetUpFileDialog(
        *dialog, mWindowTitle, mDefaultDirectory, mDefaultFileName, mFilters, mSelectedFilterIndex);
    if (dialog->Show(owner) != S_OK)
        return true;

    // What has no path can't be opened: then nothing was chosen.
    IShellItemArray* items = nullptr;
    // GetResults hands over a reference that is already counted, so the pointer adopts it without
    // adding one.
    if (dialog->GetResults(&items) == S_OK)
        paths = GetShellItemArrayPaths({items, /*add_ref=*/false});
    UINT filter = 0;
    // The system counts file types from 1 and mFilters starts at 0: type 3 is index 2. After a
    // Cancel the old index stays.
    if (!paths.empty() && dialog->GetFileTypeIndex(&filter) == S_OK)
        mSelectedFilterIndex = filter - 1;
    return true;
}

void OS_FileOpenDialog::RunModal_XP(HWND owner, std::vector<UTF16String>& paths)
{
    // With a hook or multiple selection, the system falls back to its oldest look unless
    // OFN_EXPLORER is set.
    CommonFileDialog dialog(mDefaultFileName, mDefaultDirectory, mWindowTitle, mFilters,
        mSelectedFilterIndex, owner,
        OFN_ENABLEHOOK | OFN_FILEMUSTEXIST | OFN_EXPLORER
            | (mFlags.IsSet(kNavAllowMultipleSelection) ? OFN_ALLOWMULTISELECT : 0),
        mFlags.IsSet(kNavCenterDialog));
    if (!dialog.ShowToOpen())
        return;
    paths = dialog.GetPaths();
    mSelectedFilterIndex = dialog.GetFilter();
}

} // namespace zylui::dialogs
