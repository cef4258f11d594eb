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
