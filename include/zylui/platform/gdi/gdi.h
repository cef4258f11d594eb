#pragma once

#include "zylui/platform/base/types.h"

#ifndef ERROR
constexpr int ERROR = 0;
#endif
inline HGDIOBJ const HGDI_ERROR = reinterpret_cast<HGDIOBJ>(INT_PTR{-1});

// Device contexts

constexpr int LOGPIXELSX = 88;

HDC CreateCompatibleDC(HDC dc);
BOOL DeleteDC(HDC dc);
int SaveDC(HDC dc);
BOOL RestoreDC(HDC dc, int saved); // with all saved since; -1: the latest
int GetDeviceCaps(HDC dc, int index); // knows LOGPIXELSX: how many make an inch for the user

// Objects

constexpr int NULL_BRUSH = 5;

// Answers the object that was selected before. A bitmap sits in one DC at a time.
HGDIOBJ SelectObject(HDC dc, HGDIOBJ object);
HGDIOBJ GetStockObject(int number); // knows NULL_BRUSH
BOOL DeleteObject(HGDIOBJ object);
int GetObjectW(HGDIOBJ object, int size, void* description); // of a bitmap: its BITMAP

// Regions

constexpr int NULLREGION = 1;
constexpr int SIMPLEREGION = 2;
constexpr int COMPLEXREGION = 3;

constexpr int RGN_AND = 1;

constexpr DWORD RDH_RECTANGLES = 1;

struct RGNDATAHEADER {
    DWORD dwSize;
    DWORD iType;
    DWORD nCount;
    DWORD nRgnSize;
    RECT rcBound;
};

struct RGNDATA {
    RGNDATAHEADER rdh;
    char Buffer[1];
};

HRGN CreateRectRgn(int left, int top, int right, int bottom);
HRGN CreateRectRgnIndirect(RECT const* rect);
int CombineRgn(HRGN target, HRGN first, HRGN second, int mode); // knows RGN_AND
int GetRgnBox(HRGN region, RECT* box);
// In bands from the top. Without a place for the data, answers its size.
DWORD GetRegionData(HRGN region, DWORD capacity, RGNDATA* data);
BOOL RectInRegion(HRGN region, RECT const* rect);

// Moves what is drawn from now on, but no clip.
BOOL SetViewportOrgEx(HDC dc, int x, int y, POINT* before);
int SelectClipRgn(HDC dc, HRGN region); // a copy of it; null: no clip
int GetClipBox(HDC dc, RECT* box);

// Bitmaps

constexpr DWORD BI_RGB = 0;
constexpr DWORD BI_BITFIELDS = 3;
constexpr UINT DIB_RGB_COLORS = 0;
constexpr DWORD LCS_sRGB = 0x73524742;
constexpr DWORD LCS_GM_ABS_COLORIMETRIC = 8;
constexpr DWORD SRCCOPY = 0x00CC0020;
constexpr DWORD WHITENESS = 0x00FF0062;

struct BITMAP {
    LONG bmType;
    LONG bmWidth;
    LONG bmHeight;
    LONG bmWidthBytes;
    WORD bmPlanes;
    WORD bmBitsPixel;
    void* bmBits;
};

struct BITMAPINFOHEADER {
    DWORD biSize;
    LONG biWidth;
    LONG biHeight; // negative: rows from the top
    WORD biPlanes;
    WORD biBitCount;
    DWORD biCompression;
    DWORD biSizeImage;
    LONG biXPelsPerMeter;
    LONG biYPelsPerMeter;
    DWORD biClrUsed;
    DWORD biClrImportant;
};
static_assert(sizeof(BITMAPINFOHEADER) == 40);

struct RGBQUAD {
    BYTE rgbBlue;
    BYTE rgbGreen;
    BYTE rgbRed;
    BYTE rgbReserved;
};

struct BITMAPINFO {
    BITMAPINFOHEADER bmiHeader;
    RGBQUAD bmiColors[1];
};

struct CIEXYZ {
    LONG ciexyzX;
    LONG ciexyzY;
    LONG ciexyzZ;
};

struct CIEXYZTRIPLE {
    CIEXYZ ciexyzRed;
    CIEXYZ ciexyzGreen;
    CIEXYZ ciexyzBlue;
};

// Begins like a BITMAPINFOHEADER and is passed in its place.
struct BITMAPV5HEADER {
    DWORD bV5Size;
    LONG bV5Width;
    LONG bV5Height;
    WORD bV5Planes;
    WORD bV5BitCount;
    DWORD bV5Compression;
    DWORD bV5SizeImage;
    LONG bV5XPelsPerMeter;
    LONG bV5YPelsPerMeter;
    DWORD bV5ClrUsed;
    DWORD bV5ClrImportant;
    DWORD bV5RedMask;
    DWORD bV5GreenMask;
    DWORD bV5BlueMask;
    DWORD bV5AlphaMask;
    DWORD bV5CSType;
    CIEXYZTRIPLE bV5Endpoints;
    DWORD bV5GammaRed;
    DWORD bV5GammaGreen;
    DWORD bV5GammaBlue;
    DWORD bV5Intent;
    DWORD bV5ProfileData;
    DWORD bV5ProfileSize;
    DWORD bV5Reserved;
};
static_assert(sizeof(BITMAPV5HEADER) == 124);

HBITMAP CreateCompatibleBitmap(HDC dc, int width, int height);
// With one bit for each pixel; set bits are white. Rows start at every second byte.
HBITMAP CreateBitmap(int width, int height, UINT planes, UINT bitsPerPixel, void const* bits);
// With 32 bits for each pixel, in memory that the caller may read and write.
HBITMAP CreateDIBSection(
    HDC dc, BITMAPINFO const* info, UINT usage, void** bits, HANDLE section, DWORD offset);
// Answers how many rows it wrote, as pixels of 32 bits. Begins with the first.
int GetDIBits(
    HDC dc, HBITMAP bitmap, UINT first, UINT count, void* bits, BITMAPINFO* info, UINT usage);
BOOL BitBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
    DWORD operation); // knows SRCCOPY
BOOL PatBlt(HDC dc, int x, int y, int width, int height, DWORD operation); // knows WHITENESS

// Lines and shapes

constexpr int R2_NOTXORPEN = 10; // drawing the same again removes it
constexpr int R2_COPYPEN = 13;
constexpr UINT BS_SOLID = 0;
constexpr DWORD PS_SOLID = 0;
constexpr DWORD PS_GEOMETRIC = 0x10000;

struct LOGBRUSH {
    UINT lbStyle;
    COLORREF lbColor;
    ULONG_PTR lbHatch;
};

HBRUSH CreateSolidBrush(COLORREF color);
HPEN ExtCreatePen(
    DWORD style, DWORD width, LOGBRUSH const* brush, DWORD dashCount, DWORD const* dashes);
int SetROP2(HDC dc, int operation);
BOOL MoveToEx(HDC dc, int x, int y, POINT* previous);
BOOL LineTo(HDC dc, int x, int y);
BOOL PolyBezier(HDC dc, POINT const* points, DWORD count);
BOOL Rectangle(HDC dc, int left, int top, int right, int bottom);

// Text

constexpr LONG FW_NORMAL = 400;
constexpr LONG FW_BOLD = 700;
constexpr BYTE DEFAULT_CHARSET = 1;
constexpr BYTE PROOF_QUALITY = 2;

struct LOGFONTW {
    LONG lfHeight; // negative: of the em
    LONG lfWidth;
    LONG lfEscapement;
    LONG lfOrientation;
    LONG lfWeight;
    BYTE lfItalic;
    BYTE lfUnderline;
    BYTE lfStrikeOut;
    BYTE lfCharSet;
    BYTE lfOutPrecision;
    BYTE lfClipPrecision;
    BYTE lfQuality;
    BYTE lfPitchAndFamily;
    WCHAR lfFaceName[32];
};

struct ENUMLOGFONTEXW {
    LOGFONTW elfLogFont;
    WCHAR elfFullName[64];
    WCHAR elfStyle[32];
    WCHAR elfScript[32];
};

struct DESIGNVECTOR {
    DWORD dvReserved;
    DWORD dvNumAxes;
    LONG dvValues[16];
};

struct ENUMLOGFONTEXDVW {
    ENUMLOGFONTEXW elfEnumLogfontEx;
    DESIGNVECTOR elfDesignVector;
};

HFONT CreateFontIndirectW(LOGFONTW const* font);
HFONT CreateFontIndirectExW(ENUMLOGFONTEXDVW const* font);
BOOL GetTextExtentPoint32W(HDC dc, LPCWSTR text, int length, SIZE* size);
constexpr COLORREF CLR_INVALID = 0xFFFFFFFF;

COLORREF SetTextColor(HDC dc, COLORREF color);
COLORREF SetBkColor(HDC dc, COLORREF color);

// Metafiles pass through the clipboard as they are and are never played.
HENHMETAFILE SetEnhMetaFileBits(UINT size, BYTE const* bytes);
UINT GetEnhMetaFileBits(HENHMETAFILE metafile, UINT capacity, BYTE* bytes); // null: the size
HENHMETAFILE CopyEnhMetaFileW(HENHMETAFILE metafile, LPCWSTR path); // in memory: no path
BOOL DeleteEnhMetaFile(HENHMETAFILE metafile);
