#include "zylui/dialogs/OS_FileSaveAsDialog.h"

#include "dialogs/CommonFileDialog.h"
#include "dialogs/NativeModal.h"
#include "dialogs/ShellItems.h"
#include "dialogs/WinCommonFileDialogWrapper.h"

namespace zylui::dialogs {
namespace {

// Lets the dialog go, whatever happens in between.
class ScAdvise {
public:
    ScAdvise(IFileDialog& dialog, IFileDialogEvents& events)
        : mDialog(dialog)
        , mIsHeard(dialog.Advise(&events, &mConnection) == S_OK)
    {
    }
    ~ScAdvise()
    {
        if (mIsHeard)
            mDialog.Unadvise(mConnection);
    }
    ScAdvise(ScAdvise const&) = delete;
    ScAdvise& operator=(ScAdvise const&) = delete;

private:
    IFileDialog& mDialog;
    DWORD mConnection = 0;
    bool mIsHeard;
};

} // namespace

OS_FileSaveAsDialog::OS_FileSaveAsDialog(ui::UI_Node* const parent,
    std::vector<FileDialogFilterInfo> const& filters, size_t selectedFilterIndex,
    UTF16String const& defaultFileName, Flags<ULong32> const& flags)
    : OS_FileDialog(parent, filters, selectedFilterIndex, flags)
{
    mDefaultFileName = defaultFileName;
}

OS_FileSaveAsDialog::~OS_FileSaveAsDialog() = default;

void OS_FileSaveAsDialog::RunModal()
{
    mResponse = kResponseCancel;
    mFiles.clear();
    RunNativeModal(*this, mParentNode, IsWindowsVistaOrLater(),
        &OS_FileSaveAsDialog::RunModal_Vista, &OS_FileSaveAsDialog::RunModal_XP);
    if (mResponse == kResponseCancel)
        TellOfAnswer({});
}

bool OS_FileSaveAsDialog::RunModal_Vista(HWND owner)
{
    auto const dialog =
        CreateFileDialog<IFileSaveDialog>(CLSID_FileSaveDialog, IID_IFileSaveDialog);
    if (!dialog)
        return false;
    WinCommonSaveDialogWrapper events;
    events.SetSaveDialog(dialog);
    events.SetFilterList(&mFilters);
    events.SetDialogParentNode(mParentNode);
    events.SetOwnerWindow(owner);
    events.SetDialogFlags(mFlags);
    events.SetValidator(mFilenameValidator);
    ScAdvise const advise(*dialog, events);

    DWORD options = 0;
    if (dialog->GetOptions(&options) == S_OK)
        dialog->SetOptions(options & ~FOS_OVERWRITEPROMPT); // it is asked above
    auto const patterns = SetUpFileDialog(
        *dialog, mWindowTitle, mDefaultDirectory, mDefaultFileName, mFilters, mSelectedFilterIndex);
    if (dialog->Show(owner) != S_OK || events.GetChosenPath().empty())
        return true;
    mSelectedFilterIndex = events.GetChosenFilterIndex();
    mFiles.push_back(File(events.GetChosenPath()));
    mResponse = kResponseOK;
    return true;
}

// This one can only ask afterwards, and opens again on the same name.
void OS_FileSaveAsDialog::RunModal_XP(HWND owner)
{
    CommonFileDialogBlock block;
    SetUpCommonFileDialog(mDefaultFileName, mDefaultDirectory, mWindowTitle, mFilters,
        mSelectedFilterIndex, owner,
        OFN_HIDEREADONLY | OFN_NOCHANGEDIR | OFN_ENABLEHOOK | OFN_PATHMUSTEXIST | OFN_EXPLORER
            | OFN_ENABLESIZING,
        block);
    CommonFileDialogHookData data{mFilters, mFlags, &block.defaultExtension};
    block.ofn.lpfnHook = SaveDialogHookProc;
    block.ofn.lCustData = reinterpret_cast<LPARAM>(&data);
    while (GetSaveFileNameW(&block.ofn)) {
        UTF16String path;
        size_t filter = 0;
        ReadSaveDialogResult(block, mFilters, path, filter);
        if (!MayWriteTo(path, mFlags.IsSet(kNavConfirmOverwrite), mParentNode, owner))
            continue;
        mSelectedFilterIndex = filter;
        mFiles.push_back(File(path));
        mResponse = kResponseOK;
        return;
    }
}

} // namespace zylui::dialogs
