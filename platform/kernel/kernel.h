#pragma once

#include "platform/base/types.h"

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

// The desktop's clock.
DWORD GetTickCount();
BOOL QueryPerformanceCounter(LARGE_INTEGER* counter);
BOOL QueryPerformanceFrequency(LARGE_INTEGER* frequency);

constexpr DWORD GET_MODULE_HANDLE_EX_FLAG_UNCHANGED_REFCOUNT = 2;
constexpr DWORD GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS = 4;

using FARPROC = INT_PTR (*)();

// Finds the module that an address lies in; its handle is where it was loaded.
BOOL GetModuleHandleExW(DWORD flags, LPCWSTR address, HMODULE* module);
FARPROC GetProcAddress(HMODULE module, LPCSTR name);

constexpr DWORD VER_MINORVERSION = 1;
constexpr DWORD VER_MAJORVERSION = 2;
constexpr BYTE VER_GREATER_EQUAL = 3;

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

ULONGLONG VerSetConditionMask(ULONGLONG mask, DWORD type, BYTE condition);
// Knows the major and the minor number and the condition "greater or equal".
BOOL VerifyVersionInfoW(OSVERSIONINFOEXW* wanted, DWORD types, ULONGLONG mask);
