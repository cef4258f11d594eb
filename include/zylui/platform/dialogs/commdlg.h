#pragma once

#include "zylui/platform/user/user.h"

// Windows that ask for a file or a colour, each in one call

using LPOFNHOOKPROC = UINT_PTR (*)(HWND, UINT, WPARAM, LPARAM);
using LPCCHOOKPROC = LPOFNHOOKPROC;

constexpr DWORD OFN_HIDEREADONLY = 0x4; // nobody sees it here
constexpr DWORD OFN_NOCHANGEDIR = 0x8; // it never does
constexpr DWORD OFN_ENABLEHOOK = 0x20;
constexpr DWORD OFN_ALLOWMULTISELECT = 0x200;
constexpr DWORD OFN_PATHMUSTEXIST = 0x800; // it always must
constexpr DWORD OFN_FILEMUSTEXIST = 0x1000;
constexpr DWORD OFN_EXPLORER = 0x80000;
constexpr DWORD OFN_ENABLESIZING = 0x800000;

struct OPENFILENAMEW {
    DWORD lStructSize;
    HWND hwndOwner;
    HINSTANCE hInstance;
    LPCWSTR lpstrFilter; // pairs of a name and its patterns, each with its NUL, and one NUL more
    LPWSTR lpstrCustomFilter;
    DWORD nMaxCustFilter;
    DWORD nFilterIndex; // counted from 1
    LPWSTR lpstrFile; // the name proposed, then the path
    DWORD nMaxFile;
    LPWSTR lpstrFileTitle;
    DWORD nMaxFileTitle;
    LPCWSTR lpstrInitialDir;
    LPCWSTR lpstrTitle;
    DWORD Flags;
    WORD nFileOffset; // where the first name begins
    WORD nFileExtension; // its place, or the end; 0: a folder and several names
    LPCWSTR lpstrDefExt;
    LPARAM lCustData;
    LPOFNHOOKPROC lpfnHook;
    LPCWSTR lpTemplateName;
    void* pvReserved;
    DWORD dwReserved;
    DWORD FlagsEx;
};
static_assert(sizeof(OPENFILENAMEW) == 152);

// The hook belongs to a child of the dialog. It hears WM_INITDIALOG, and WM_NOTIFY with an
// OFNOTIFYW when people choose another type.
constexpr UINT CDN_TYPECHANGE = 0xFFFFFDA1;

struct OFNOTIFYW {
    NMHDR hdr;
    OPENFILENAMEW* lpOFN;
    LPWSTR pszFile;
};

// What the hook may send to the dialog: for the name in its field, and to put one there
constexpr UINT CDM_GETSPEC = 0x464;
constexpr UINT CDM_SETCONTROLTEXT = 0x468;
constexpr int edt1 = 0x480;

BOOL GetOpenFileNameW(OPENFILENAMEW* dialog);
BOOL GetSaveFileNameW(OPENFILENAMEW* dialog); // lets callers ask about replacing

constexpr DWORD CC_RGBINIT = 0x1;
constexpr DWORD CC_FULLOPEN = 0x2; // it always is
constexpr DWORD CC_ENABLEHOOK = 0x10;

struct CHOOSECOLORW {
    DWORD lStructSize;
    HWND hwndOwner;
    HWND hInstance;
    COLORREF rgbResult;
    COLORREF* lpCustColors; // 16, which people change
    DWORD Flags;
    LPARAM lCustData;
    LPCCHOOKPROC lpfnHook; // hears WM_INITDIALOG
    LPCWSTR lpTemplateName;
};
static_assert(sizeof(CHOOSECOLORW) == 72);

BOOL ChooseColorW(CHOOSECOLORW* dialog);
