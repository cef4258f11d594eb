/*
 * Gives the layer its integer, handle and geometry types, and the small constexpr functions that
 * pack and unpack message parameters and test results. The packing functions build on one another:
 * MAKELPARAM calls MAKEWPARAM, which calls MAKELONG. The handles point to distinct incomplete
 * structs, so the compiler refuses to mix a window with a menu, except for those declared as
 * void*.
 */
#pragma once

// Basic types with the widths that stored data and callers rely on: LONG and DWORD have 32 bits,
// WPARAM, LPARAM and the _PTR types are as wide as a pointer, and WCHAR is the compiler's wchar_t.

#include <cstddef>
#include <cstdint>

// Of the macros that others define as well, theirs hold.
#ifndef CALLBACK
#define CALLBACK
#endif
#ifndef WINAPI
#define WINAPI
#endif
#ifndef STDMETHODCALLTYPE
#define STDMETHODCALLTYPE
#endif

using BOOL = int;
using BYTE = unsigned char;
using CHAR = char;
using WCHAR = wchar_t;
using SHORT = short;
using USHORT = unsigned short;
using WORD = unsigned short;
using INT = int;
using UINT = unsigned int;
using UINT16 = std::uint16_t;
using UINT32 = std::uint32_t;
using LONG = int;
using ULONG = unsigned int;
using DWORD = unsigned int;
using FLOAT = float;
using LONGLONG = long long;
using ULONGLONG = unsigned long long;
using ATOM = WORD;
using COLORREF = DWORD;
using HRESULT = int;
using SIZE_T = std::size_t;

using INT_PTR = std::intptr_t;
using UINT_PTR = std::uintptr_t;
using LONG_PTR = std::intptr_t;
using ULONG_PTR = std::uintptr_t;
using DWORD_PTR = std::uintptr_t;
using WPARAM = UINT_PTR;
using LPARAM = LONG_PTR;
using LRESULT = LONG_PTR;

using LPVOID = void*;
using LPCVOID = void const*;
using LPSTR = CHAR*;
using LPCSTR = CHAR const*;
using LPWSTR = WCHAR*;
using LPCWSTR = WCHAR const*;

#ifndef FALSE
constexpr BOOL FALSE = 0;
#endif
#ifndef TRUE
constexpr BOOL TRUE = 1;
#endif

// Both views share the same 8 bytes, and LowPart is the lower half only on a little-endian
// machine. There a QuadPart of -1 reads as LowPart 0xFFFFFFFF and HighPart -1.
union LARGE_INTEGER {
    struct {
        DWORD LowPart;
        LONG HighPart;
    };
    LONGLONG QuadPart;
};

union ULARGE_INTEGER {
    struct {
        DWORD LowPart;
        DWORD HighPart;
    };
    ULONGLONG QuadPart;
};

// A handle is a number out of the handle table dressed up as a pointer, and never points anywhere.
using HANDLE = void*;
using HWND = struct HWND__*;
using HMENU = struct HMENU__*;
using HDC = struct HDC__*;
using HRGN = struct HRGN__*;
using HBITMAP = struct HBITMAP__*;
using HBRUSH = struct HBRUSH__*;
using HPEN = struct HPEN__*;
using HFONT = struct HFONT__*;
using HICON = struct HICON__*;
using HENHMETAFILE = struct HENHMETAFILE__*;
using HGLRC = struct HGLRC__*;
using HMONITOR = struct HMONITOR__*;
using HKEY = struct HKEY__*;
using HINSTANCE = struct HINSTANCE__*;
using HTOUCHINPUT = struct HTOUCHINPUT__*;
using HGESTUREINFO = struct HGESTUREINFO__*;
using HCURSOR = HICON;
using HMODULE = HINSTANCE;
using HGDIOBJ = void*;
using HGLOBAL = HANDLE;

struct POINT {
    LONG x;
    LONG y;
};

struct SIZE {
    LONG cx;
    LONG cy;
};

struct RECT {
    LONG left;
    LONG top;
    LONG right;
    LONG bottom;
};

constexpr WORD LOWORD(ULONG_PTR value) { return static_cast<WORD>(value & 0xFFFF); }
// Bits above the 32nd are dropped, so a sign-extended value gives the same word. The result is
// unsigned: a packed -5 comes back as 0xFFFB, and needs a cast to SHORT to be negative again.
constexpr WORD HIWORD(ULONG_PTR value) { return static_cast<WORD>((value >> 16) & 0xFFFF); }
constexpr BYTE LOBYTE(ULONG_PTR value) { return static_cast<BYTE>(value & 0xFF); }
constexpr BYTE HIBYTE(ULONG_PTR value) { return static_cast<BYTE>((value >> 8) & 0xFF); }
// Each half is masked first, or the sign bits of a negative low part would overwrite the high one.
constexpr LONG MAKELONG(ULONG_PTR low, ULONG_PTR high)
{
    return static_cast<LONG>((low & 0xFFFF) | ((high & 0xFFFF) << 16));
}
constexpr WPARAM MAKEWPARAM(ULONG_PTR low, ULONG_PTR high)
{
    // The step through DWORD keeps the upper half of a 64-bit result zero. MAKELONG(0, 0x8000) is
    // negative and would otherwise widen to 0xFFFFFFFF80000000 instead of 0x80000000.
    return static_cast<DWORD>(MAKELONG(low, high));
}
constexpr LPARAM MAKELPARAM(ULONG_PTR low, ULONG_PTR high)
{
    return static_cast<LPARAM>(MAKEWPARAM(low, high));
}

constexpr HRESULT S_OK = 0;
constexpr HRESULT S_FALSE = 1;
// The literals from here on exceed the range of int, and the cast turns their top bit into the
// sign by which FAILED knows them.
constexpr HRESULT E_NOTIMPL = static_cast<HRESULT>(0x80004001u);
constexpr HRESULT E_NOINTERFACE = static_cast<HRESULT>(0x80004002u);
constexpr HRESULT E_POINTER = static_cast<HRESULT>(0x80004003u);
constexpr HRESULT E_FAIL = static_cast<HRESULT>(0x80004005u);
constexpr HRESULT E_UNEXPECTED = static_cast<HRESULT>(0x8000FFFFu);
constexpr HRESULT E_ACCESSDENIED = static_cast<HRESULT>(0x80070005u);
constexpr HRESULT E_OUTOFMEMORY = static_cast<HRESULT>(0x8007000Eu);
constexpr HRESULT E_INVALIDARG = static_cast<HRESULT>(0x80070057u);

// S_FALSE passes as well, being 1, so whoever must tell it from S_OK has to compare the value
// itself.
constexpr bool SUCCEEDED(HRESULT result) { return result >= 0; }
constexpr bool FAILED(HRESULT result) { return result < 0; }
