#pragma once

#include "platform/base/types.h"

BOOL DeleteObject(HGDIOBJ object);

// Regions

constexpr int ERROR = 0;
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

// Metafiles pass through the clipboard as they are and are never played.
HENHMETAFILE SetEnhMetaFileBits(UINT size, BYTE const* bytes);
UINT GetEnhMetaFileBits(HENHMETAFILE metafile, UINT capacity, BYTE* bytes); // null: the size
HENHMETAFILE CopyEnhMetaFileW(HENHMETAFILE metafile, LPCWSTR path); // in memory: no path
BOOL DeleteEnhMetaFile(HENHMETAFILE metafile);
