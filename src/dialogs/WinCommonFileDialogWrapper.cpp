#include "dialogs/WinCommonFileDialogWrapper.h"

#include "dialogs/FilterExtensions.h"
#include "dialogs/NativeModal.h"
#include "dialogs/ShellItems.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/files/Paths.h"
#include "zylcore/localization/Localizer.h"
#include "zylcore/text/Text.h"
#include "zylui/dialogs/UI_MessageBox.h"

namespace zylui::dialogs {

using zylcore::config::ErrorManager;

namespace {

UI_MessageBox::Button AskAboutPath(char const* message, UTF16String const& path, int buttons,
    UI_MessageBox::Icon icon, ui::UI_Node* node, HWND owner)
{
    auto const& localizer = zylcore::config::Localizer::Get();
    return messagebox::Messagebox(node ? node->UI_GetDrawSupplier() : nullptr,
        localizer.Localize("$$$/zylui/dialogs/FileSaveAsDialog_WIN/ConfirmSaveAs=Confirm Save As"),
        zylcore::utility::ReplaceInString(localizer.Localize(message), {path}), buttons,
        buttons & UI_MessageBox::kYes ? UI_MessageBox::kYes : UI_MessageBox::kOK, icon, owner);
}

void RefusePath(char const* reason, UTF16String const& path, ui::UI_Node* node, HWND owner)
{
    AskAboutPath(reason, path, UI_MessageBox::kOK, UI_MessageBox::kStopIcon, node, owner);
}

} // namespace

bool MayWriteTo(UTF16String const& path, bool asksBeforeReplacing, ui::UI_Node* node, HWND owner)
{
    TellOfAnswer({path}); // before what people are asked about it
    zylcore::filesupport::File const file(path);
    if (zylcore::filesupport::IsPathTooLong(path)) {
        RefusePath("$$$/zylui/dialogs/FileSaveAsDialog_WIN/IsTooLong=@0 is too long. Try a shorter "
                   "name.",
            path, node, owner);
        return false;
    }
    if (zylcore::filesupport::Dir(path).Exists()) {
        RefusePath("$$$/zylui/dialogs/FileSaveAsDialog_WIN/IsFolder=@0 is a folder. Try another "
                   "name.",
            path, node, owner);
        return false;
    }
    if (asksBeforeReplacing && file.Exists()
        && AskAboutPath("$$$/zylui/dialogs/FileSaveAsDialog_WIN/AlreadyExistsReplace=@0 already "
                        "exists.#{endl}Do you want to replace it?",
               path, UI_MessageBox::kYes | UI_MessageBox::kNo, UI_MessageBox::kCautionIcon, node,
               owner)
            != UI_MessageBox::kYes)
        return false;
    if (file.IsReadOnly()) {
        RefusePath("$$$/zylui/dialogs/FileSaveAsDialog_WIN/IsReadOnly=@0 is read-only and cannot "
                   "be replaced.",
            path, node, owner);
        return false;
    }
    return true;
}

HRESULT WinCommonFileDialogWrapper::QueryInterface(REFIID iid, void** object)
{
    if (iid != IID_IUnknown && iid != IID_IFileDialogEvents) {
        *object = nullptr;
        return E_NOINTERFACE;
    }
    AddRef();
    *object = static_cast<IFileDialogEvents*>(this);
    return S_OK;
}

HRESULT WinCommonFileDialogWrapper::Rename(IFileDialog& dialog, Renaming rename)
{
    UINT filter = 0;
    LPWSTR name = nullptr;
    HRESULT result = dialog.GetFileTypeIndex(&filter);
    if (result == S_OK)
        result = dialog.GetFileName(&name);
    if (result == S_OK && name)
        ErrorManager::Get().Run([&] {
            result = dialog.SetFileName(rename(TakeShellText(name), *mFilters, filter - 1).c_str());
        });
    return result;
}

// A file that people click on proposes its name with the extension of the chosen filter.
HRESULT WinCommonFileDialogWrapper::OnSelectionChange(IFileDialog* dialog)
{
    bool const keepsName = mFlags.IsSet(OS_FileDialog::kNavKeepNameOnSelection);
    return keepsName || !mFilters ? S_OK : Rename(*dialog, NameWithFilterExtension);
}

// The name follows, unless any extension will do.
HRESULT WinCommonFileDialogWrapper::OnTypeChange(IFileDialog* dialog)
{
    UINT filter = 0;
    bool const hasExtension = mFilters && dialog->GetFileTypeIndex(&filter) == S_OK
        && !GetDefaultExtension(*mFilters, filter - 1).empty();
    return hasExtension ? Rename(*dialog, ChangeFilterExtension) : S_OK;
}

// An error that the host's validator or a message box raises ends here, and the dialog stays open.
HRESULT WinCommonSaveDialogWrapper::OnFileOk(IFileDialog*)
{
    bool accepts = false;
    ErrorManager::Get().Run([&] { accepts = Accepts(); });
    return accepts ? S_OK : S_FALSE;
}

bool WinCommonSaveDialogWrapper::Accepts()
{
    mChosenPath.clear();
    IShellItem* item = nullptr;
    if (mSaveDialog->GetResult(&item) != S_OK)
        return true;
    UTF16String path = GetShellItemPath({item, /*add_ref=*/false});
    if (mValidator) {
        LPWSTR name = nullptr;
        if (mSaveDialog->GetFileName(&name) != S_OK || !mValidator(TakeShellText(name)))
            return false;
    }
    if (path.empty())
        return true;

    UINT filter = 0;
    UINT const index = mSaveDialog->GetFileTypeIndex(&filter) == S_OK ? filter - 1 : 0;
    if (filter && mFilters)
        path = AddFilterExtension(path, *mFilters, index);

    HWND owner = nullptr;
    void* face = nullptr;
    if (mSaveDialog->QueryInterface(IID_IOleWindow, &face) == S_OK)
        boost::intrusive_ptr<IOleWindow>(static_cast<IOleWindow*>(face), /*add_ref=*/false)
            ->GetWindow(&owner);
    if (!MayWriteTo(path, mFlags.IsSet(OS_FileDialog::kNavConfirmOverwrite), mParentNode,
            owner ? owner : mOwner))
        return false;
    mChosenPath = path;
    mChosenFilterIndex = index;
    return true;
}

} // namespace zylui::dialogs
