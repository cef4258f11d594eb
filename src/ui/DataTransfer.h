#pragma once

// What senders and receivers of data share.

#include "zylui/platform/platform.h"
#include "zylui/ui/DataTypes.h"
#include "zylui/ui/OwnedInterface.h"

#include <cstddef>

namespace zylui::datatransfer {

// Where several effects are set, the first of them counts.
inline constexpr struct {
    DropEffect effect;
    DWORD ole;
} kDropEffects[] = {{kDropEffectCopy, DROPEFFECT_COPY}, {kDropEffectLink, DROPEFFECT_LINK},
    {kDropEffectMove, DROPEFFECT_MOVE}};

// What a view of this program drags just now, or null
extern IDataObject const* draggedHere;

// Metafiles travel as such, everything else in a block of memory.
inline DWORD GetMedium(unsigned int format)
{
    return format == CF_ENHMETAFILE ? TYMED_ENHMF : TYMED_HGLOBAL;
}

inline FORMATETC DescribeFormat(unsigned int format, DWORD medium)
{
    return {static_cast<WORD>(format), nullptr, DVASPECT_CONTENT, -1, medium};
}

// The bytes of a block while this lives. An empty block, and one that cannot be locked, has none.
class ScLockedBlock {
public:
    explicit ScLockedBlock(HGLOBAL block)
        : mBlock(block)
        , mBytes(static_cast<unsigned char*>(GlobalLock(block)))
    {
    }
    ~ScLockedBlock()
    {
        if (mBytes)
            GlobalUnlock(mBlock);
    }
    ScLockedBlock(ScLockedBlock const&) = delete;
    ScLockedBlock& operator=(ScLockedBlock const&) = delete;

    unsigned char* GetBytes() const { return mBytes; }
    std::size_t GetSize() const { return mBytes ? GlobalSize(mBlock) : 0; }

private:
    HGLOBAL mBlock;
    unsigned char* mBytes;
};

// The shell's part in showing the picture of a drag, for its source or its target. Null when it is
// not to be had.
template <class Helper> OwnedInterface<Helper> MakeDragImageManager(REFIID iid)
{
    void* helper = nullptr;
    CoCreateInstance(CLSID_DragDropHelper, nullptr, CLSCTX_INPROC_SERVER, iid, &helper);
    return OwnedInterface<Helper>(static_cast<Helper*>(helper));
}

} // namespace zylui::datatransfer
