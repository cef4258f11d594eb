#pragma once

#include "zylui/platform/kernel/kernel.h"
#include "zylui/platform/user/user.h"

// Pictures of files, folders and drives. The caller destroys the icons.

constexpr UINT SHGFI_SMALLICON = 0x1;
constexpr UINT SHGFI_SHELLICONSIZE = 0x4;
constexpr UINT SHGFI_USEFILEATTRIBUTES = 0x10; // of a path that need not exist
constexpr UINT SHGFI_ICON = 0x100;
constexpr UINT SHGSI_SMALLICON = 0x1;
constexpr UINT SHGSI_SHELLICONSIZE = 0x4;
constexpr UINT SHGSI_ICON = 0x100;

enum SHSTOCKICONID {
    SIID_DOCNOASSOC = 0,
    SIID_FOLDER = 3,
    SIID_DRIVE35 = 6,
    SIID_DRIVEREMOVE = 7,
    SIID_DRIVEFIXED = 8,
    SIID_DRIVENET = 9,
    SIID_DRIVECD = 11,
    SIID_DRIVERAM = 12,
};

struct SHFILEINFOW {
    HICON hIcon;
};

struct SHSTOCKICONINFO {
    DWORD cbSize;
    HICON hIcon;
};

DWORD_PTR SHGetFileInfoW(
    LPCWSTR path, DWORD attributes, SHFILEINFOW* info, UINT infoSize, UINT flags);
extern "C" HRESULT SHGetStockIconInfo( // callers look it up by its name
    SHSTOCKICONID identifier, UINT flags, SHSTOCKICONINFO* info);
