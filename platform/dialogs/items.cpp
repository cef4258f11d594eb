// Files and folders as objects, and the file window as one.

#include "platform/base/file_names.h"
#include "platform/dialogs/chooser.h"
#include "platform/dialogs/file_dialogs.h"
#include "platform/kernel/kernel.h"
#include "platform/ole/objects_internal.h"

#include <cstdlib>
#include <cwchar>

namespace platform {
namespace {

constexpr HRESULT kCancelled = static_cast<HRESULT>(0x800704C7u);

// The caller frees it with CoTaskMemFree.
HRESULT CopyText(std::wstring const& text, LPWSTR* copy)
{
    *copy = wcsdup(text.c_str());
    return *copy ? S_OK : E_OUTOFMEMORY;
}

class ShellItem : public Counted<IShellItem, IID_IShellItem> {
public:
    explicit ShellItem(std::wstring path)
        : mPath(std::move(path))
    {
    }

    HRESULT GetDisplayName(SIGDN form, LPWSTR* name) override
    {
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
    HRESULT GetItemAt(DWORD index, IShellItem** item) override
    {
        *item = index < mPaths.size() ? new ShellItem(mPaths[index]) : nullptr;
        return *item ? S_OK : E_INVALIDARG;
    }

private:
    std::vector<std::wstring> mPaths;
};

template <class Interface, IID const& iid> class FileDialog : public Counted<Interface, iid> {
public:
    explicit FileDialog(FileChooser::Purpose purpose)
        : mPurpose(purpose)
        , mChooser(purpose)
    {
        mChooser.mayAccept = [this] { return !mEvents || mEvents->OnFileOk(this) != S_FALSE; };
        mChooser.selectionChanged = [this] {
            if (mEvents)
                mEvents->OnSelectionChange(this);
        };
        mChooser.typeChanged = [this] {
            if (mEvents)
                mEvents->OnTypeChange(this);
        };
    }

    HRESULT QueryInterface(REFIID wanted, void** object) override
    {
        if (wanted == IID_IOleWindow) {
            *object = static_cast<IOleWindow*>(&mWindow);
            this->AddRef();
            return S_OK;
        }
        return Counted<Interface, iid>::QueryInterface(
            wanted == IID_IFileDialog ? iid : wanted, object);
    }

    HRESULT Show(HWND owner) override
    {
        Ref<IUnknown> const keepAlive(this);
        return mChooser.Choose(owner) ? S_OK : kCancelled;
    }
    HRESULT SetFileTypes(UINT count, COMDLG_FILTERSPEC const* specs) override
    {
        std::vector<FileType> types;
        for (UINT i = 0; i < count; ++i)
            types.emplace_back(specs[i].pszName, specs[i].pszSpec);
        mChooser.SetTypes(std::move(types));
        return S_OK;
    }
    HRESULT SetFileTypeIndex(UINT index) override
    {
        mChooser.SetType(index - 1);
        return S_OK;
    }
    HRESULT GetFileTypeIndex(UINT* index) override
    {
        *index = static_cast<UINT>(mChooser.GetType()) + 1;
        return S_OK;
    }
    HRESULT Advise(IFileDialogEvents* events, DWORD* connection) override
    {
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
        mOptions = options;
        mChooser.SetPurpose(options & FOS_PICKFOLDERS ? FileChooser::Purpose::Folder : mPurpose);
        mChooser.SetTakesSeveral(options & FOS_ALLOWMULTISELECT);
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
        mChooser.SetFolder(path);
        CoTaskMemFree(path);
        return S_OK;
    }
    HRESULT SetFileName(LPCWSTR name) override
    {
        mChooser.SetName(name);
        return S_OK;
    }
    HRESULT GetFileName(LPWSTR* name) override { return CopyText(mChooser.GetName(), name); }
    HRESULT SetTitle(LPCWSTR title) override
    {
        mChooser.title = title;
        return S_OK;
    }
    HRESULT GetResult(IShellItem** item) override
    {
        auto const paths = mChooser.GetResults();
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
            return dialog.QueryInterface(wanted, object);
        }
        ULONG AddRef() override { return dialog.AddRef(); }
        ULONG Release() override { return dialog.Release(); }
        HRESULT GetWindow(HWND* window) override
        {
            *window = dialog.mChooser.GetWindow();
            return *window ? S_OK : E_FAIL;
        }
        FileDialog& dialog;
    };

    FileChooser::Purpose mPurpose;
    DWORD mOptions = mPurpose == FileChooser::Purpose::Save ? FOS_OVERWRITEPROMPT : 0;
    FileChooser mChooser;
    Ref<IFileDialogEvents> mEvents;
    WindowFace mWindow{*this};
};

class OpenDialog : public FileDialog<IFileOpenDialog, IID_IFileOpenDialog> {
public:
    OpenDialog()
        : FileDialog(FileChooser::Purpose::Open)
    {
    }
    HRESULT GetResults(IShellItemArray** items) override
    {
        auto paths = mChooser.GetResults();
        *items = paths.empty() ? nullptr : new ShellItemArray(std::move(paths));
        return *items ? S_OK : E_FAIL;
    }
};

class SaveDialog : public FileDialog<IFileSaveDialog, IID_IFileSaveDialog> {
public:
    SaveDialog()
        : FileDialog(FileChooser::Purpose::Save)
    {
    }
};

template <class Dialog> HRESULT Make(REFIID iid, void** object)
{
    auto const dialog = Adopt<IUnknown>(new Dialog);
    return dialog->QueryInterface(iid, object);
}

} // namespace

HRESULT MakeFileDialog(REFCLSID type, REFIID iid, void** object)
{
    return type == CLSID_FileSaveDialog ? Make<SaveDialog>(iid, object)
                                        : Make<OpenDialog>(iid, object);
}

} // namespace platform

using namespace platform;

HRESULT SHCreateItemFromParsingName(LPCWSTR path, IBindCtx*, REFIID iid, void** item)
{
    *item = nullptr;
    if (!PathFileExistsW(path))
        return E_INVALIDARG;
    return Adopt<IUnknown>(new ShellItem(path))->QueryInterface(iid, item);
}

HRESULT SHGetKnownFolderPath(GUID const&, DWORD, HANDLE, LPWSTR* path)
{
    *path = nullptr;
    return E_INVALIDARG;
}
