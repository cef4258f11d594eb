#pragma once

#include "zylui/dialogs/OS_FileDialog.h"
#include "zylui/ui/UI_Node.h"
#include "zylui/utility/ComReferences.h"

namespace zylui::dialogs {

// Hears what people do in the system's file dialog. It lives on the stack of whoever shows the
// dialog.
class WinCommonFileDialogWrapper : public IFileDialogEvents {
public:
    WinCommonFileDialogWrapper() = default;
    virtual ~WinCommonFileDialogWrapper() = default;
    WinCommonFileDialogWrapper(WinCommonFileDialogWrapper const&) = delete;
    WinCommonFileDialogWrapper& operator=(WinCommonFileDialogWrapper const&) = delete;

    void SetFilterList(std::vector<FileDialogFilterInfo> const* filters) { mFilters = filters; }
    void SetDialogFlags(Flags<ULong32> flags) { mFlags = flags; }

    // IUnknown
    HRESULT STDMETHODCALLTYPE QueryInterface(REFIID iid, void** object) override;
    ULONG STDMETHODCALLTYPE AddRef() override { return ++mReferences; }
    ULONG STDMETHODCALLTYPE Release() override { return --mReferences; }

    // IFileDialogEvents
    HRESULT STDMETHODCALLTYPE OnFileOk(IFileDialog*) override { return S_OK; }
    HRESULT STDMETHODCALLTYPE OnFolderChanging(IFileDialog*, IShellItem*) override { return S_OK; }
    HRESULT STDMETHODCALLTYPE OnFolderChange(IFileDialog*) override { return S_OK; }
    HRESULT STDMETHODCALLTYPE OnSelectionChange(IFileDialog* dialog) override;
    HRESULT STDMETHODCALLTYPE OnShareViolation(
        IFileDialog*, IShellItem*, FDE_SHAREVIOLATION_RESPONSE*) override
    {
        return S_OK;
    }
    HRESULT STDMETHODCALLTYPE OnTypeChange(IFileDialog* dialog) override;
    HRESULT STDMETHODCALLTYPE OnOverwrite(
        IFileDialog*, IShellItem*, FDE_OVERWRITE_RESPONSE*) override
    {
        return S_OK;
    }

protected:
    std::vector<FileDialogFilterInfo> const* mFilters = nullptr;
    Flags<ULong32> mFlags;

private:
    using Renaming = UTF16String (*)(
        UTF16String const& name, std::vector<FileDialogFilterInfo> const& filters, size_t index);
    HRESULT Rename(IFileDialog& dialog, Renaming rename);

    ULONG mReferences = 1;
};

// Asks and refuses while the dialog is still open, so that people can choose another name.
class WinCommonSaveDialogWrapper : public WinCommonFileDialogWrapper {
public:
    void SetSaveDialog(boost::intrusive_ptr<IFileSaveDialog> dialog) { mSaveDialog = dialog; }
    void SetDialogParentNode(ui::UI_Node* node) { mParentNode = node; }
    void SetOwnerWindow(HWND owner) { mOwner = owner; }
    void SetValidator(OS_FileDialog::Validator const& validator) { mValidator = validator; }

    UTF16String const& GetChosenPath() const { return mChosenPath; } // empty: nothing to write to
    UINT GetChosenFilterIndex() const { return mChosenFilterIndex; }

    // IFileDialogEvents
    HRESULT STDMETHODCALLTYPE OnFileOk(IFileDialog* dialog) override;

private:
    bool Accepts();

    boost::intrusive_ptr<IFileSaveDialog> mSaveDialog;
    UTF16String mChosenPath;
    UINT mChosenFilterIndex = 0;
    ui::UI_Node* mParentNode = nullptr;
    HWND mOwner = nullptr;
    OS_FileDialog::Validator mValidator;
};

// Whether a file may be written there. People are told why not, and asked before one is replaced.
bool MayWriteTo(UTF16String const& path, bool asksBeforeReplacing, ui::UI_Node* node, HWND owner);

} // namespace zylui::dialogs
