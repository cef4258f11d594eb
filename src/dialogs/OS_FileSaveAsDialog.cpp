/*
 * Lets people choose where to save a file, in the dialog of Windows Vista or else in the older
 * one. Either way a path has to pass Accept_(), which asks MayWriteTo() and only then stores the
 * file and the filter. In the newer dialog Events_ does this from OnFileOk while the dialog is
 * open; the older one is shown again until a path passes or people cancel. RunModal() takes an
 * empty mFiles for a Cancel.
 */
#include "zylui/dialogs/OS_FileSaveAsDialog.h"

#include "dialogs/CommonFileDialog.h"
#include "dialogs/MayWriteTo.h"
#include "dialogs/NativeModal.h"
#include "dialogs/ShellItems.h"
#include "zylcore/errors/ErrorManager.h"

namespace zylui::dialogs {

using zylcore::config::ErrorManager;

// Hears what people do in the system's dialog as long as it lives, on the stack of whoever shows
// that. It asks and refuses while the dialog is still open, so that people can choose another name.
class OS_FileSaveAsDialog::Events_ final
    : public utility::CountedInterface<IFileDialogEvents, IID_IFileDialogEvents> {
public:
    Events_(OS_FileSaveAsDialog& host, IFileSaveDialog& dialog, HWND owner)
        : mHost(host)
        , mDialog(dialog)
        , mOwner(owner)
        , mIsHeard(dialog.Advise(this, &mConnection) == S_OK)
    {
    }
    ~Events_()
    {
        // The cookie only means something if Advise succeeded.
        if (mIsHeard)
            mDialog.Unadvise(mConnection);
    }
    Events_(Events_ const&) = delete;
    Events_& operator=(Events_ const&) = delete;

    // IFileDialogEvents
    HRESULT STDMETHODCALLTYPE OnFileOk(IFileDialog*) override
    {
        bool accepts = false; // nor does an error that the validator or a message box raises
        ErrorManager::Get().Run([&] { accepts = Accepts(); });
        // S_FALSE keeps the dialog open, S_OK lets it close.
        return accepts ? S_OK : S_FALSE;
    }
    HRESULT STDMETHODCALLTYPE OnFolderChanging(IFileDialog*, IShellItem*) override { return S_OK; }
    HRESULT STDMETHODCALLTYPE OnFolderChange(IFileDialog*) override { return S_OK; }
    HRESULT STDMETHODCALLTYPE OnSelectionChange(IFileDialog*) override
    {
        // A file that people click on proposes its name, as the filter wants it.
        if (!mHost.mFlags.IsSet(kNavKeepNameOnSelection))
            Rename(NameWithFilterExtension);
        return S_OK;
    }
    HRESULT STDMETHODCALLTYPE OnShareViolation(
        IFileDialog*, IShellItem*, FDE_SHAREVIOLATION_RESPONSE*) override
    {
        return S_OK;
    }
    HRESULT STDMETHODCALLTYPE OnTypeChange(IFileDialog*) override
    {
        UINT filter = 0;
        // With an empty default extension, ChangeFilterExtension would merely cut off the known
        // one: "photo.jpg" would turn into "photo".
        if (mDialog.GetFileTypeIndex(&filter) == S_OK
            && !GetDefaultExtension(mHost.mFilters, filter - 1).empty()) // else any will do
            Rename(ChangeFilterExtension);
        return S_OK;
    }
    HRESULT STDMETHODCALLTYPE OnOverwrite(
        IFileDialog*, IShellItem*, FDE_OVERWRITE_RESPONSE*) override
    {
        return S_OK;
    }

private:
    // Empty if the dialog tells no name. Rename() then leaves things alone, and Accepts() refuses
    // if there is a validator.
    UTF16String GetName() const
    {
        LPWSTR name = nullptr;
        return mDialog.GetFileName(&name) == S_OK ? AdoptShellText(name) : UTF16String();
    }

    // Takes either of the two functions with this signature. They want an index from 0 while the
    // dialog counts from 1, so type 2 is passed as 1. A type of 0 wraps around to an index past
    // all filters, which has no default extension.
    void Rename(decltype(NameWithFilterExtension)* rename)
    {
        UINT filter = 0;
        UTF16String const name = GetName();
        if (!name.empty() && mDialog.GetFileTypeIndex(&filter) == S_OK)
            ErrorManager::Get().Run(
                [&] { mDialog.SetFileName(rename(name, mHost.mFilters, filter - 1).c_str()); });
    }

    bool Accepts()
    {
        // People may press OK several times in one dialog, so each attempt starts without a file.
        mHost.mFiles.clear();
        IShellItem* item = nullptr;
        // Without a result, or without a path further down, the dialog may close, but mFiles stays
        // empty and RunModal() reports a Cancel.
        if (mDialog.GetResult(&item) != S_OK)
            return true;
        UTF16String path = GetShellItemPath({item, /*add_ref=*/false});
        if (Validator_ const isValid = mHost.mFilenameValidator) { // which may install another one
            // The validator sees the name as the dialog holds it, before AddFilterExtension may
            // append to it.
            UTF16String const name = GetName();
            if (name.empty() || !isValid(name)) // nobody could check a name that is not told
                return false;
        }
        if (path.empty())
            return true;

        UINT filter = 0;
        UINT const index = mDialog.GetFileTypeIndex(&filter) == S_OK ? filter - 1 : 0;
        // If no type is known, filter is still 0 and the path stays as it is.
        if (filter)
            path = AddFilterExtension(path, mHost.mFilters, index);

        // Message boxes should belong to the open dialog, so that they stand in front of it and
        // block it. mOwner is only the fallback.
        HWND window = nullptr;
        void* face = nullptr;
        if (mDialog.QueryInterface(IID_IOleWindow, &face) == S_OK)
            boost::intrusive_ptr<IOleWindow>(static_cast<IOleWindow*>(face), /*add_ref=*/false)
                ->GetWindow(&window);
        return mHost.Accept_(path, index, window ? window : mOwner);
    }

    OS_FileSaveAsDialog& mHost;
    IFileSaveDialog& mDialog;
    HWND const mOwner;
    // Must stay ahead of mIsHeard. Members are initialized in the order of their declaration, and
    // the Advise() that sets mIsHeard writes this cookie; in the other order, the 0 would
    // overwrite it.
    DWORD mConnection = 0;
    bool const mIsHeard;
};

OS_FileSaveAsDialog::OS_FileSaveAsDialog(ui::UI_Node* const parent,
    std::vector<FileDialogFilterInfo> const& filters, size_t selectedFilterIndex,
    UTF16String const& defaultFileName, Flags<ULong32> const& flags)
    : OS_FileDialog(parent, filters, selectedFilterIndex, flags)
{
    mDefaultFileName = defaultFileName;
}

void OS_FileSaveAsDialog::RunModal()
{
    mResponse = kResponseCancel;
    mFiles.clear();
    ScNativeModal const modal(mParentNode);
    if (!IsWindowsVistaOrLater() || !RunModal_Vista(modal.GetOwner()))
        RunModal_XP(modal.GetOwner());
    // MayWriteTo() has already told of each path that it was asked about, so only an empty answer
    // is left to tell.
    if (mFiles.empty())
        TellOfAnswer({});
    else
        mResponse = kResponseOK;
}

bool OS_FileSaveAsDialog::RunModal_Vista(HWND owner)
{
    auto const dialog =
        CreateFileDialog<IFileSaveDialog>(CLSID_FileSaveDialog, IID_IFileSaveDialog);
    if (!dialog)
        return false;
    // Declared after the dialog, so that it is destroyed first and can still call Unadvise on it.
    Events_ events(*this, *dialog, owner);
    DWORD options = 0;
    if (dialog->GetOptions(&options) == S_OK)
        dialog->SetOptions(options & ~FOS_OVERWRITEPROMPT); // it is asked above
    auto const patterns = SetUpFileDialog(
        *dialog, mWindowTitle, mDefaultDirectory, mDefaultFileName, mFilters, mSelectedFilterIndex);
    // A path may have been accepted before Show() fails, and must not count then.
    if (dialog->Show(owner) != S_OK)
        mFiles.clear();
    // Also after a Cancel, since false would make RunModal() open the older dialog.
    return true;
}

// This one can only ask afterwards, and opens again on the same name.
void OS_FileSaveAsDialog::RunModal_XP(HWND owner)
{
    CommonFileDialog dialog(mDefaultFileName, mDefaultDirectory, mWindowTitle, mFilters,
        mSelectedFilterIndex, owner, OFN_ENABLEHOOK | OFN_PATHMUSTEXIST | OFN_EXPLORER,
        mFlags.IsSet(kNavCenterDialog));
    // A refused path leaves mFiles empty, which brings the dialog back. Cancel ends the loop
    // through ShowToSave().
    while (mFiles.empty() && dialog.ShowToSave())
        Accept_(AddFilterExtension(dialog.GetPaths().front(), mFilters, dialog.GetFilter()),
            dialog.GetFilter(), owner);
}

bool OS_FileSaveAsDialog::Accept_(UTF16String const& path, size_t filter, HWND owner)
{
    if (!MayWriteTo(path, mFlags.IsSet(kNavConfirmOverwrite), mParentNode, owner))
        return false;
    mSelectedFilterIndex = filter;
    mFiles.push_back(File(path));
    return true;
}

} // namespace zylui::dialogs
