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

OS_FileOpenDialog::~OS_FileOpenDialog() = default;

void OS_FileOpenDialog::RunModal()
{
    mResponse = kResponseCancel;
    mFiles.clear();
    RunNativeModal(*this, mParentNode, IsWindowsVistaOrLater(), &OS_FileOpenDialog::RunModal_Vista,
        &OS_FileOpenDialog::RunModal_XP);
    std::vector<UTF16String> paths;
    for (File const& file : mFiles)
        paths.push_back(file.FullPath());
    TellOfAnswer(paths);
}

bool OS_FileOpenDialog::RunModal_Vista(HWND owner)
{
    auto const dialog =
        CreateFileDialog<IFileOpenDialog>(CLSID_FileOpenDialog, IID_IFileOpenDialog);
    if (!dialog)
        return false;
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
    std::vector<UTF16String> paths;
    if (dialog->GetResults(&items) == S_OK)
        GetShellItemArrayPaths({items, /*add_ref=*/false}, paths);
    if (paths.empty())
        return true;
    for (UTF16String const& path : paths)
        mFiles.push_back(File(path));
    UINT filter = 0;
    if (dialog->GetFileTypeIndex(&filter) == S_OK)
        mSelectedFilterIndex = filter - 1;
    mResponse = kResponseOK;
    return true;
}

void OS_FileOpenDialog::RunModal_XP(HWND owner)
{
    CommonFileDialogBlock block;
    SetUpCommonFileDialog(mDefaultFileName, mDefaultDirectory, mWindowTitle, mFilters,
        mSelectedFilterIndex, owner,
        OFN_HIDEREADONLY | OFN_NOCHANGEDIR | OFN_ENABLEHOOK | OFN_FILEMUSTEXIST | OFN_EXPLORER
            | OFN_ENABLESIZING
            | (mFlags.IsSet(kNavAllowMultipleSelection) ? OFN_ALLOWMULTISELECT : 0),
        block);
    CommonFileDialogHookData data{mFilters, mFlags, nullptr};
    block.ofn.lpfnHook = OpenDialogHookProc;
    block.ofn.lCustData = reinterpret_cast<LPARAM>(&data);
    if (!GetOpenFileNameW(&block.ofn))
        return;
    std::vector<UTF16String> paths;
    ReadOpenDialogResults(block, paths, mSelectedFilterIndex);
    for (UTF16String const& path : paths)
        mFiles.push_back(File(path));
    mResponse = kResponseOK;
}

} // namespace zylui::dialogs
