// Files and folders as objects, and the file window as one.

#include "platform/dialogs/file_dialogs.h"
#include "platform/dialogs/file_request.h"
#include "platform/dialogs/folder.h"
#include "platform/ole/objects_internal.h"
#include "zylui/platform/base/file_names.h"
#include "zylui/platform/kernel/kernel.h"

#include <cstdlib>
#include <cwchar>

namespace platform {
namespace {

// The high bit is set, so callers who test with FAILED see a cancelled dialog as a failure.
constexpr HRESULT kCancelled = static_cast<HRESULT>(0x800704C7u);

// The caller frees it with CoTaskMemFree.
HRESULT CopyText(std::wstring const& text, LPWSTR* copy)
{
    *copy = wcsdup(text.c_str());
    return *copy ? S_OK : E_OUTOFMEMORY;
}

// An item is no more than its path. It does not look at the disk, so whoever makes one decides
// whether the file has to exist.
class ShellItem : public Counted<IShellItem, IID_IShellItem> {
public:
    explicit ShellItem(std::wstring path)
        : mPath(std::move(path))
    {
    }

    HRESULT GetDisplayName(SIGDN form, LPWSTR* name) override
    {
        // "/home/a.jpg" is shown as "a.jpg". The root would be left with an empty name, so it is
        // given whole. Without any slash, rfind gives npos, and adding 1 wraps to 0, which keeps
        // the whole text.
        bool const isWhole = form == SIGDN_FILESYSPATH || mPath == L"/";
        return CopyText(isWhole ? mPath : mPath.substr(mPath.rfind(L'/') + 1), name);
    }

private:
    std::wstring mPath;
};

class ShellItemArray : public Counted<IShellItemArray, IID_IShellItemArray> {
public:
    explicit ShellItemArray(std::vector<std::wstring> paths)
        : mPaths(std::move(paths))
    {
    }

    HRESULT GetCount(DWORD* count) override
    {
        *count = static_cast<DWORD>(mPaths.size());
        return S_OK;
    }
    // Makes a new item at each call, so asking twice for one index gives two objects. Beyond the
    // end the item is null.
    HRESULT GetItemAt(DWORD index, IShellItem** item) override
    {
        *item = index < mPaths.size() ? new ShellItem(mPaths[index]) : nullptr;
        return *item ? S_OK : E_INVALIDARG;
    }

private:
    std::vector<std::wstring> mPaths;
};

// Translates the calls of the COM interface into settings and questions for one FileRequest, and
// the request's callbacks into events. Open and save dialogs share it and differ in the interface,
// its identifier and the purpose.
template <class Interface, IID const& iid> class FileDialog : public Counted<Interface, iid> {
public:
    explicit FileDialog(FileRequest::Purpose purpose)
        : mPurpose(purpose)
        , mRequest(purpose)
    {
        // Only S_FALSE keeps the window open. Any other answer accepts, even an error such as
        // E_NOTIMPL from a listener that does not care.
        mRequest.mayAccept = [this] { return !mEvents || mEvents->OnFileOk(this) != S_FALSE; };
        mRequest.selectionChanged = [this] {
            if (mEvents)
                mEvents->OnSelectionChange(this);
        };
        mRequest.typeChanged = [this] {
            if (mEvents)
                mEvents->OnTypeChange(this);
        };
    }

    HRESULT QueryInterface(REFIID wanted, void** object) override
    {
        // The dialog does not derive from IOleWindow, so a member answers for it. The reference is
        // counted here because the base class is not asked.
        if (wanted == IID_IOleWindow) {
            *object = static_cast<IOleWindow*>(&mWindow);
            this->AddRef();
            return S_OK;
        }
        // Interface derives from IFileDialog, so a wish for the base is answered like one for the
        // interface itself.
        return Counted<Interface, iid>::QueryInterface(
            wanted == IID_IFileDialog ? iid : wanted, object);
    }

    HRESULT Show(HWND owner) override
    {
        // A listener may release the last outside reference while the window is open; this one
        // keeps the dialog alive until Ask returns.
        Ref<IUnknown> const keepAlive(this);
        return mRequest.Ask(owner) ? S_OK : kCancelled;
    }
    HRESULT SetFileTypes(UINT count, COMDLG_FILTERSPEC const* specs) override
    {
        std::vector<FileType> types;
        for (UINT i = 0; i < count; ++i)
            types.emplace_back(specs[i].pszName, specs[i].pszSpec);
        mRequest.SetTypes(std::move(types));
        return S_OK;
    }
    HRESULT SetFileTypeIndex(UINT index) override
    {
        // Callers count types from 1, the request from 0: index 2 becomes type 1, and
        // GetFileTypeIndex adds the 1 again.
        mRequest.SetType(index - 1);
        return S_OK;
    }
    HRESULT GetFileTypeIndex(UINT* index) override
    {
        *index = static_cast<UINT>(mRequest.GetType()) + 1;
        return S_OK;
    }
    HRESULT Advise(IFileDialogEvents* events, DWORD* connection) override
    {
        // There is room for one listener. Another call replaces it, and as the connection is 1
        // each time, Unadvise need not look at the number.
        mEvents = events;
        *connection = 1;
        return S_OK;
    }
    HRESULT Unadvise(DWORD) override
    {
        mEvents.reset();
        return S_OK;
    }
    HRESULT SetOptions(DWORD options) override
    {
        // All options are kept for GetOptions, though just two of them change the request. Without
        // FOS_PICKFOLDERS the purpose goes back to the one that the dialog was made with.
        mOptions = options;
        mRequest.purpose = options & FOS_PICKFOLDERS ? FileRequest::Purpose::Folder : mPurpose;
        mRequest.takesSeveral = options & FOS_ALLOWMULTISELECT;
        return S_OK;
    }
    HRESULT GetOptions(DWORD* options) override
    {
        *options = mOptions;
        return S_OK;
    }
    HRESULT SetFolder(IShellItem* folder) override
    {
        LPWSTR path = nullptr;
        if (!folder || folder->GetDisplayName(SIGDN_FILESYSPATH, &path) != S_OK)
            return E_INVALIDARG;
        mRequest.SetFolder(path);
        // GetDisplayName gave a copy that belongs to the caller, so it is freed once the request
        // has the path.
        CoTaskMemFree(path);
        return S_OK;
    }
    HRESULT SetFileName(LPCWSTR name) override
    {
        mRequest.SetName(name);
        return S_OK;
    }
    HRESULT GetFileName(LPWSTR* name) override { return CopyText(mRequest.GetName(), name); }
    HRESULT SetTitle(LPCWSTR title) override
    {
        mRequest.title = title;
        return S_OK;
    }
    HRESULT GetResult(IShellItem** item) override
    {
        // When several files were chosen this gives the first; OpenDialog::GetResults gives them
        // all. Without results it fails with a null item.
        auto const paths = mRequest.GetResults();
        *item = paths.empty() ? nullptr : new ShellItem(paths.front());
        return *item ? S_OK : E_FAIL;
    }

protected:
    // The dialog by another of its faces
    struct WindowFace final : IOleWindow {
        explicit WindowFace(FileDialog& given)
            : dialog(given)
        {
        }
        HRESULT QueryInterface(REFIID wanted, void** object) override
        {
            // Questions and references go to the dialog, so both faces share one count and lead to
            // the same interfaces.
            return dialog.QueryInterface(wanted, object);
        }
        ULONG AddRef() override { return dialog.AddRef(); }
        ULONG Release() override { return dialog.Release(); }
        HRESULT GetWindow(HWND* window) override
        {
            *window = dialog.mRequest.GetWindow();
            return *window ? S_OK : E_FAIL;
        }
        FileDialog& dialog;
    };

    FileRequest::Purpose mPurpose;
    // Reads mPurpose, which therefore has to be declared before it.
    DWORD mOptions = mPurpose == FileRequest::Purpose::Save ? FOS_OVERWRITEPROMPT : 0;
    FileRequest mRequest;
    Ref<IFileDialogEvents> mEvents;
    WindowFace mWindow{*this};
};

class OpenDialog : public FileDialog<IFileOpenDialog, IID_IFileOpenDialog> {
public:
    OpenDialog()
        : FileDialog(FileRequest::Purpose::Open)
    {
    }
    HRESULT GetResults(IShellItemArray** items) override
    {
        auto paths = mRequest.GetResults();
        *items = paths.empty() ? nullptr : new ShellItemArray(std::move(paths));
        return *items ? S_OK : E_FAIL;
    }
};

class SaveDialog : public FileDialog<IFileSaveDialog, IID_IFileSaveDialog> {
public:
    SaveDialog()
        : FileDialog(FileRequest::Purpose::Save)
    {
    }
};

template <class Dialog> HRESULT Make(REFIID iid, void** object)
{
    // Adopt holds the first reference. If the interface is refused, the dialog goes away on
    // return; otherwise the caller's reference keeps it.
    auto const dialog = Adopt<IUnknown>(new Dialog);
    return dialog->QueryInterface(iid, object);
}

} // namespace

HRESULT MakeFileDialog(REFCLSID type, REFIID iid, void** object)
{
    // Every class other than the save dialog's gets an open dialog.
    return type == CLSID_FileSaveDialog ? Make<SaveDialog>(iid, object)
                                        : Make<OpenDialog>(iid, object);
}

} // namespace platform

using namespace platform;

HRESULT SHCreateItemFromParsingName(LPCWSTR path, IBindCtx*, REFIID iid, void** item)
{
    *item = nullptr;
    // Items are made here only for paths that exist; the item is already null when this refuses.
    if (!PathFileExistsW(path))
        return E_INVALIDARG;
    return Adopt<IUnknown>(new ShellItem(path))->QueryInterface(iid, item);
}

HRESULT SHGetKnownFolderPath(GUID const& folder, DWORD, HANDLE, LPWSTR* path)
{
    *path = nullptr;
    // The settings folder is the one known folder that is answered; the others give a null path
    // and an error.
    return folder == FOLDERID_RoamingAppData ? CopyText(FromFileName(GetSettingsFolder()), path)
                                             : E_INVALIDARG;
}
