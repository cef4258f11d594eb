#pragma once

#include "zylui/platform/base/types.h"

constexpr DWORD PFD_DOUBLEBUFFER = 0x1;
constexpr DWORD PFD_DRAW_TO_WINDOW = 0x4;
constexpr DWORD PFD_SUPPORT_OPENGL = 0x20;
constexpr BYTE PFD_TYPE_RGBA = 0;
constexpr BYTE PFD_MAIN_PLANE = 0;

struct PIXELFORMATDESCRIPTOR {
    WORD nSize;
    WORD nVersion;
    DWORD dwFlags;
    BYTE iPixelType;
    BYTE cColorBits;
    BYTE cRedBits;
    BYTE cRedShift;
    BYTE cGreenBits;
    BYTE cGreenShift;
    BYTE cBlueBits;
    BYTE cBlueShift;
    BYTE cAlphaBits;
    BYTE cAlphaShift;
    BYTE cAccumBits;
    BYTE cAccumRedBits;
    BYTE cAccumGreenBits;
    BYTE cAccumBlueBits;
    BYTE cAccumAlphaBits;
    BYTE cDepthBits;
    BYTE cStencilBits;
    BYTE cAuxBuffers;
    BYTE iLayerType;
    BYTE bReserved;
    DWORD dwLayerMask;
    DWORD dwVisibleMask;
    DWORD dwDamageMask;
};
static_assert(sizeof(PIXELFORMATDESCRIPTOR) == 40);

// There is one format: colours and alpha of 8 bits, depth of at least 16.
int ChoosePixelFormat(HDC dc, PIXELFORMATDESCRIPTOR const* wished);
BOOL SetPixelFormat(HDC dc, int format, PIXELFORMATDESCRIPTOR const* description);

// A context draws into a buffer as large as the client area of the DC's window. SwapBuffers shows
// what the current one has drawn.
HGLRC wglCreateContext(HDC dc);
BOOL wglDeleteContext(HGLRC context);
BOOL wglMakeCurrent(HDC dc, HGLRC context);
HDC wglGetCurrentDC();
HGLRC wglGetCurrentContext();
BOOL SwapBuffers(HDC dc);
