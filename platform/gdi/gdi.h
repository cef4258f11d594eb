#pragma once

#include "platform/base/types.h"

// Metafiles pass through the clipboard as they are and are never played.
HENHMETAFILE SetEnhMetaFileBits(UINT size, BYTE const* bytes);
UINT GetEnhMetaFileBits(HENHMETAFILE metafile, UINT capacity, BYTE* bytes); // null: the size
HENHMETAFILE CopyEnhMetaFileW(HENHMETAFILE metafile, LPCWSTR path); // in memory: no path
BOOL DeleteEnhMetaFile(HENHMETAFILE metafile);
