/*
 * Lets people choose a folder, in the file dialog of Windows 7 or later or else in the shell's
 * folder browser. Both ways leave their result in mDirectory, whose empty path stands for a
 * Cancel. The browser is steered through BrowseForFolderCallback, which gets the title, the flags
 * and the first folder by a pointer.
 */
#include "zylui/dialogs/OS_FolderChooserDialog.h"

#include "dialogs/CommonFileDialog.h"
#include "dialogs/NativeModal.h"
#include "dialogs/ShellItems.h"

namespace zylui::dialogs {

using zylcore::filesupport::Dir;

namespace {

// Only borrows its texts, so the strings behind them must outlive the call that shows the browser.
struct BrowseForFolderData {
    wchar_t const* initialPath;
    Flags<ULong32> flags;
    wchar_t const* title;
};

int CALLBACK BrowseForFolderCallback(HWND window, UINT message, LPARAM parameter, LPARAM lParam)
{
    auto const& data = *reinterpret_cast<BrowseForFolderData const*>(lParam);
    if (message == BFFM_INITIALIZED) {
        SetWindowTextW(window, data.title);
        if (data.flags.IsSet(OS_NavigationDialog::kNavCenterDialog))
            CenterDialogWindow(window);
        // TRUE says that the selection is given as a path and not as an item list. A folder that
        // no longer exists is not selected.
        if (PathFileExistsW(data.initialPath))
            SendMessageW(
                window, BFFM_SETSELECTIONW, TRUE, reinterpret_cast<LPARAM>(data.initialPath));
    } else if (message == BFFM_SELCHANGED) {
        // The shell expects room for MAX_PATH characters and isn't told the size. An item without
        // a path leaves the status text alone.
        std::vector<wchar_t> path(MAX_PATH);
        if (SHGetPathFromIDListW(reinterpret_cast<ITEMIDLIST const*>(parameter), path.data()))
            SendMessageW(window, BFFM_SETSTATUSTEXTW, 0, reinterpret_cast<LPARAM>(path.data()));
    }
    return 0;
}

} // namespace

OS_FolderChooserDialog::OS_FolderChooserDialog(
    ui::UI_Node* const parent, Flags<ULong32> const& flags)
{
    mParentNode = parent;
    mFlags = flags;
}

void OS_FolderChooserDialog::RunModal()
{
    mResponse = kResponseCancel;
    mDirectory = Dir();
    ScNativeModal const modal(mParentNode);
    // Only a dialog that couldn't be created leads to the older one; after a Cancel, RunModal_Win7
    // gives true.
    if (!IsWindows7OrLater() || !RunModal_Win7(modal.GetOwner()))
        RunModal_XP(modal.GetOwner());
    if (!mDirectory.FullPath().empty())
        mResponse = kResponseOK;
    // A single path is reported without quotes, so after a Cancel the recorder gets an empty text.
    TellOfAnswer({mDirectory.FullPath()});
}

bool OS_FolderChooserDialog::RunModal_Win7(HWND owner)
{
    auto const dialog =
        CreateFileDialog<IFileOpenDialog>(CLSID_FileOpenDialog, IID_IFileOpenDialog);
    if (!dialog)
        return false;
    // Admits only folders of the file system, since the result is needed as a path.
    dialog->SetOptions(FOS_PICKFOLDERS | FOS_FORCEFILESYSTEM);
    dialog->SetTitle(mWindowTitle.c_str());
    dialog->SetFolder(CreateShellItemFromPath(mDefaultDirectory).get());
    IShellItem* item = nullptr;
    if (dialog->Show(owner) == S_OK && dialog->GetResult(&item) == S_OK)
        mDirectory = Dir(GetShellItemPath({item, /*add_ref=*/false}));
    return true;
}

void OS_FolderChooserDialog::RunModal_XP(HWND owner)
{
    BrowseForFolderData data{mDefaultDirectory.c_str(), mFlags, mWindowTitle.c_str()};
    // The browser writes the display name here and needs the buffer, though only the path is used
    // afterwards.
    std::vector<wchar_t> name(MAX_PATH);
    BROWSEINFOW dialog = {};
    dialog.hwndOwner = owner;
    dialog.pszDisplayName = name.data();
    dialog.ulFlags = BIF_RETURNONLYFSDIRS | BIF_STATUSTEXT | BIF_NEWDIALOGSTYLE;
    dialog.lpfn = BrowseForFolderCallback;
    dialog.lParam = reinterpret_cast<LPARAM>(&data);
    auto* const item = SHBrowseForFolderW(&dialog);
    std::vector<wchar_t> path(MAX_PATH);
    if (item && SHGetPathFromIDListW(item, path.data()))
        mDirectory = Dir(path.data());
    // The item list belongs to the caller. After a Cancel it is null, which CoTaskMemFree accepts.
    CoTaskMemFree(item);
}

} // namespace zylui::dialogs
