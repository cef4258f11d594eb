#pragma once

#include "zylui/platform/ole/ole.h"

// Opens a web address in the user's browser, or "explorer.exe" with a file to select in the
// desktop's file browser. Answers above 32 when that started.
HINSTANCE ShellExecuteW(
    HWND owner, LPCWSTR operation, LPCWSTR file, LPCWSTR parameters, LPCWSTR directory, INT show);

// Files and folders as objects. Every one of them has a path.

inline constexpr IID IID_IShellItem{
    0x43826D1E, 0xE718, 0x42EE, {0xBC, 0x55, 0xA1, 0xE2, 0x61, 0xC3, 0x7B, 0xFE}};
inline constexpr IID IID_IShellItemArray{
    0xB63EA76D, 0x1F85, 0x456F, {0xA1, 0x9C, 0x48, 0x15, 0x9E, 0xFA, 0x85, 0x8B}};
inline constexpr IID IID_IFileDialog{
    0x42F85136, 0xDB7E, 0x439C, {0x85, 0xF1, 0xE4, 0x07, 0x5D, 0x13, 0x5F, 0xC8}};
inline constexpr IID IID_IFileOpenDialog{
    0xD57C7288, 0xD4AD, 0x4768, {0xBE, 0x02, 0x9D, 0x96, 0x95, 0x32, 0xD9, 0x60}};
inline constexpr IID IID_IFileSaveDialog{
    0x84BCCD23, 0x5FDE, 0x4CDB, {0xAE, 0xA4, 0xAF, 0x64, 0xB8, 0x3D, 0x78, 0xAB}};
inline constexpr IID IID_IFileDialogEvents{
    0x973510DB, 0x7D7F, 0x452B, {0x89, 0x75, 0x74, 0xA8, 0x58, 0x28, 0xD3, 0x54}};
inline constexpr IID IID_IOleWindow{0x00000114, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
inline constexpr CLSID CLSID_FileOpenDialog{
    0xDC1C5A9C, 0xE88A, 0x4DDE, {0xA5, 0xA1, 0x60, 0xF8, 0x2A, 0x20, 0xAE, 0xF7}};
inline constexpr CLSID CLSID_FileSaveDialog{
    0xC0B4E2F3, 0xBA21, 0x4773, {0x8D, 0xBA, 0x33, 0x5E, 0xC9, 0x46, 0xEB, 0x8B}};

enum SIGDN : UINT {
    SIGDN_FILESYSPATH = 0x80058000,
    SIGDN_PARENTRELATIVEPARSING = 0x80018001, // the name in its folder
};

struct IBindCtx;

struct IShellItem : IUnknown {
    virtual HRESULT STDMETHODCALLTYPE GetDisplayName(SIGDN form, LPWSTR* name) = 0;

protected:
    ~IShellItem() = default;
};

struct IShellItemArray : IUnknown {
    virtual HRESULT STDMETHODCALLTYPE GetCount(DWORD* count) = 0;
    virtual HRESULT STDMETHODCALLTYPE GetItemAt(DWORD index, IShellItem** item) = 0;

protected:
    ~IShellItemArray() = default;
};

extern "C" HRESULT SHCreateItemFromParsingName( // callers look it up by its name
    LPCWSTR path, IBindCtx* context, REFIID iid, void** item);

// Folders that have an identifier. Here it is only the one for the settings of the user's programs.
inline constexpr GUID FOLDERID_RoamingAppData{
    0x3EB685DB, 0x65F9, 0x4CF6, {0xA0, 0x3A, 0xE3, 0xEF, 0x65, 0x72, 0x9F, 0x3D}};
constexpr DWORD KF_FLAG_DEFAULT_PATH = 0x400;
HRESULT SHGetKnownFolderPath(GUID const& folder, DWORD flags, HANDLE token, LPWSTR* path);

// The window in which people choose files and folders

struct COMDLG_FILTERSPEC {
    LPCWSTR pszName;
    LPCWSTR pszSpec; // "*.jpg;*.png"
};

constexpr DWORD FOS_OVERWRITEPROMPT = 0x2; // left to the caller
constexpr DWORD FOS_PICKFOLDERS = 0x20;
constexpr DWORD FOS_FORCEFILESYSTEM = 0x40;
constexpr DWORD FOS_ALLOWMULTISELECT = 0x200;
constexpr DWORD FOS_DONTADDTORECENT = 0x2000000; // nothing ever is

enum FDE_SHAREVIOLATION_RESPONSE : int; // neither is ever asked for
enum FDE_OVERWRITE_RESPONSE : int;

struct IFileDialog;

struct IFileDialogEvents : IUnknown {
    virtual HRESULT STDMETHODCALLTYPE OnFileOk(IFileDialog* dialog) = 0; // S_FALSE: it stays open
    virtual HRESULT STDMETHODCALLTYPE OnFolderChanging(IFileDialog* dialog, IShellItem* folder) = 0;
    virtual HRESULT STDMETHODCALLTYPE OnFolderChange(IFileDialog* dialog) = 0;
    virtual HRESULT STDMETHODCALLTYPE OnSelectionChange(IFileDialog* dialog) = 0;
    virtual HRESULT STDMETHODCALLTYPE OnShareViolation(
        IFileDialog* dialog, IShellItem* item, FDE_SHAREVIOLATION_RESPONSE* response) = 0;
    virtual HRESULT STDMETHODCALLTYPE OnTypeChange(IFileDialog* dialog) = 0;
    virtual HRESULT STDMETHODCALLTYPE OnOverwrite(
        IFileDialog* dialog, IShellItem* item, FDE_OVERWRITE_RESPONSE* response) = 0;

protected:
    ~IFileDialogEvents() = default;
};

struct IModalWindow : IUnknown {
    virtual HRESULT STDMETHODCALLTYPE Show(HWND owner) = 0; // S_OK: something was chosen

protected:
    ~IModalWindow() = default;
};

struct IFileDialog : IModalWindow {
    virtual HRESULT STDMETHODCALLTYPE SetFileTypes(UINT count, COMDLG_FILTERSPEC const* types) = 0;
    virtual HRESULT STDMETHODCALLTYPE SetFileTypeIndex(UINT index) = 0; // counted from 1
    virtual HRESULT STDMETHODCALLTYPE GetFileTypeIndex(UINT* index) = 0;
    virtual HRESULT STDMETHODCALLTYPE Advise(IFileDialogEvents* events, DWORD* connection) = 0;
    virtual HRESULT STDMETHODCALLTYPE Unadvise(DWORD connection) = 0;
    virtual HRESULT STDMETHODCALLTYPE SetOptions(DWORD options) = 0;
    virtual HRESULT STDMETHODCALLTYPE GetOptions(DWORD* options) = 0;
    virtual HRESULT STDMETHODCALLTYPE SetFolder(IShellItem* folder) = 0;
    virtual HRESULT STDMETHODCALLTYPE SetFileName(LPCWSTR name) = 0;
    virtual HRESULT STDMETHODCALLTYPE GetFileName(LPWSTR* name) = 0;
    virtual HRESULT STDMETHODCALLTYPE SetTitle(LPCWSTR title) = 0;
    virtual HRESULT STDMETHODCALLTYPE GetResult(IShellItem** item) = 0;

protected:
    ~IFileDialog() = default;
};

struct IFileOpenDialog : IFileDialog {
    virtual HRESULT STDMETHODCALLTYPE GetResults(IShellItemArray** items) = 0;

protected:
    ~IFileOpenDialog() = default;
};

struct IFileSaveDialog : IFileDialog {
protected:
    ~IFileSaveDialog() = default;
};

struct IOleWindow : IUnknown {
    virtual HRESULT STDMETHODCALLTYPE GetWindow(HWND* window) = 0;

protected:
    ~IOleWindow() = default;
};

// The same window for folders, in one call

struct ITEMIDLIST;

using BFFCALLBACK = int (*)(HWND, UINT, LPARAM, LPARAM);

constexpr int MAX_PATH = 4096; // with its NUL, as the kernel takes it
constexpr UINT BIF_RETURNONLYFSDIRS = 0x1; // there are no others
constexpr UINT BIF_STATUSTEXT = 0x4;
constexpr UINT BIF_NEWDIALOGSTYLE = 0x40;

// What the callback hears, and what it may send
constexpr UINT BFFM_INITIALIZED = 1;
constexpr UINT BFFM_SELCHANGED = 2; // with the folder as an item list
constexpr UINT BFFM_SETSELECTIONW = 0x467; // to a path
constexpr UINT BFFM_SETSTATUSTEXTW = 0x468;

struct BROWSEINFOW {
    HWND hwndOwner;
    ITEMIDLIST const* pidlRoot;
    LPWSTR pszDisplayName; // of MAX_PATH characters
    LPCWSTR lpszTitle;
    UINT ulFlags;
    BFFCALLBACK lpfn;
    LPARAM lParam;
    int iImage;
};

ITEMIDLIST* SHBrowseForFolderW(BROWSEINFOW* dialog); // freed with CoTaskMemFree
BOOL SHGetPathFromIDListW(ITEMIDLIST const* item, LPWSTR path); // of MAX_PATH characters
