#pragma once

#include "zylui/platform/base/types.h"

BOOL IsDebuggerPresent();
void DebugBreak();
void OutputDebugStringW(LPCWSTR text); // to the error stream

constexpr UINT GMEM_FIXED = 0;
constexpr UINT GMEM_MOVEABLE = 2;
constexpr UINT GMEM_NODISCARD = 0x20;
constexpr UINT GMEM_ZEROINIT = 0x40;
constexpr UINT GMEM_SHARE = 0x2000;

HGLOBAL GlobalAlloc(UINT flags, SIZE_T size);
LPVOID GlobalLock(HGLOBAL memory);
BOOL GlobalUnlock(HGLOBAL memory);
SIZE_T GlobalSize(HGLOBAL memory);
HGLOBAL GlobalFree(HGLOBAL memory); // null when it is freed

DWORD GetCurrentThreadId();
DWORD GetCurrentProcessId();

// The desktop's clock.
DWORD GetTickCount();
void Sleep(DWORD milliseconds);
BOOL QueryPerformanceCounter(LARGE_INTEGER* counter);
BOOL QueryPerformanceFrequency(LARGE_INTEGER* frequency);

constexpr DWORD GET_MODULE_HANDLE_EX_FLAG_UNCHANGED_REFCOUNT = 2;
constexpr DWORD GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS = 4;

using FARPROC = INT_PTR (*)();

HMODULE LoadLibraryW(LPCWSTR name); // knows "opengl32.dll"
HMODULE GetModuleHandleW(LPCWSTR name); // null for the program; knows "shell32.dll"
// Finds the module that an address lies in; its handle is where it was loaded.
BOOL GetModuleHandleExW(DWORD flags, LPCWSTR address, HMODULE* module);
FARPROC GetProcAddress(HMODULE module, LPCSTR name);

constexpr DWORD VER_MINORVERSION = 1;
constexpr DWORD VER_MAJORVERSION = 2;
constexpr BYTE VER_GREATER_EQUAL = 3;

constexpr DWORD VER_PLATFORM_WIN32_NT = 2;

struct OSVERSIONINFOW {
    DWORD dwOSVersionInfoSize;
    DWORD dwMajorVersion;
    DWORD dwMinorVersion;
    DWORD dwBuildNumber;
    DWORD dwPlatformId;
    WCHAR szCSDVersion[128];
};

struct OSVERSIONINFOEXW {
    DWORD dwOSVersionInfoSize;
    DWORD dwMajorVersion;
    DWORD dwMinorVersion;
    DWORD dwBuildNumber;
    DWORD dwPlatformId;
    WCHAR szCSDVersion[128];
    WORD wServicePackMajor;
    WORD wServicePackMinor;
    WORD wSuiteMask;
    BYTE wProductType;
    BYTE wReserved;
};

BOOL GetVersionExW(OSVERSIONINFOW* version);
ULONGLONG VerSetConditionMask(ULONGLONG mask, DWORD type, BYTE condition);
// Knows the major and the minor number and the condition "greater or equal".
BOOL VerifyVersionInfoW(OSVERSIONINFOEXW* wanted, DWORD types, ULONGLONG mask);



constexpr DWORD FILE_ATTRIBUTE_DIRECTORY = 0x10;
constexpr DWORD FILE_ATTRIBUTE_NORMAL = 0x80;
constexpr DWORD INVALID_FILE_ATTRIBUTES = 0xFFFFFFFF;

DWORD GetFileAttributesW(LPCWSTR path);
BOOL PathFileExistsW(LPCWSTR path);

// The registry is empty, except for the texts that tests put there.

inline HKEY const HKEY_CURRENT_USER = reinterpret_cast<HKEY>(ULONG_PTR{0x80000001});
constexpr DWORD KEY_READ = 0x20019;
constexpr DWORD REG_SZ = 1;
constexpr LONG ERROR_SUCCESS = 0;
constexpr LONG ERROR_FILE_NOT_FOUND = 2;
constexpr LONG ERROR_INVALID_HANDLE = 6;
constexpr LONG ERROR_MORE_DATA = 234;

LONG RegOpenKeyExW(HKEY parent, LPCWSTR path, DWORD options, DWORD access, HKEY* key);
LONG RegQueryValueExW(
    HKEY key, LPCWSTR name, DWORD* reserved, DWORD* type, BYTE* bytes, DWORD* size);
LONG RegCloseKey(HKEY key);

constexpr DWORD SND_ASYNC = 1;
constexpr DWORD SND_NODEFAULT = 2;
constexpr DWORD SND_NOSTOP = 0x10;
constexpr DWORD SND_FILENAME = 0x20000;

BOOL PlaySoundW(LPCWSTR path, HMODULE module, DWORD flags); // of a file, without waiting
