#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

namespace zylui::ui {
class UI_Node;
}

namespace zylui::dialogs {

// The system's own windows for choosing files and folders. Each can run again; what was set stays:
//
//     OS_FileOpenDialog dialog(view, {{L"Images", L"jpg;png", L""}}, 0, Flags<ULong32>());
//     dialog.RunModal();
//     if (dialog.GetResponse() == OS_FileDialog::kResponseOK)
//         Open(dialog.GetFile());
class ZYLUI_API OS_NavigationDialog {
public:
    enum Response : Long32 {
        kResponseCancel = 0, // also before the first run
        kResponseOK = 1,
    };
    enum Flag_ : ULong32 {
        kNavNone = 0,
        kNavAllowMultipleSelection = 1,
        kNavConfirmOverwrite = 2, // asks before a file is chosen that exists
        kNavCenterDialog = 4, // newer systems place their windows themselves
        kNavDontAddToRecent = 32,
        kNavKeepNameOnSelection = 128, // of a file that people click on to save in its place
    };

    OS_NavigationDialog(OS_NavigationDialog const&) = default;
    OS_NavigationDialog& operator=(OS_NavigationDialog const&) = default;

    virtual Response GetResponse() const { return mResponse; }
    virtual void SetParentNode(ui::UI_Node* node) { mParentNode = node; } // or null
    virtual void SetDefaultDirectory(UTF16String const& path) { mDefaultDirectory = path; }
    virtual void SetWindowTitle(UTF16String const& title) { mWindowTitle = title; }
    virtual void SetFlags(Flags<ULong32> const& flags) { mFlags = flags; }
    virtual Flags<ULong32> const& GetFlags() const { return mFlags; }

    virtual void RunModal() = 0; // returns when people have chosen or given up

    // Some systems show these.
    UTF16String const& GetOkButtonText() const { return mOkButtonText; }
    void SetOkButtonText(UTF16String const& text) { mOkButtonText = text; }
    UTF16String const& GetCancelButtonText() const { return mCancelButtonText; }
    void SetCancelButtonText(UTF16String const& text) { mCancelButtonText = text; }
    UTF16String const& GetDialogPrompt() const { return mDialogPrompt; }
    void SetDialogPrompt(UTF16String const& text) { mDialogPrompt = text; }

protected:
    OS_NavigationDialog() = default;
    virtual ~OS_NavigationDialog() = default;

    Response mResponse = kResponseCancel;
    ui::UI_Node* mParentNode = nullptr; // its window is the owner
    UTF16String mDefaultDirectory;
    UTF16String mWindowTitle;
    UTF16String mOkButtonText;
    UTF16String mCancelButtonText;
    UTF16String mDialogPrompt;
    Flags<ULong32> mFlags;
};

} // namespace zylui::dialogs
