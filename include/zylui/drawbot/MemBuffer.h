#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/Types.h"

#include <cstddef>
#include <cstring>

namespace zylui::drawbot {

// Pixels for code that fills them itself. Every row begins at a multiple of the alignment, which is
// a power of two.
class ZYLUI_API MemBuffer : public zylcore::utility::RefCountedObject {
public:
    MemBuffer(short width, short height, short channels, unsigned short alignment);
    ~MemBuffer() override;
    MemBuffer(MemBuffer const&) = delete;
    MemBuffer& operator=(MemBuffer const&) = delete;

    short GetWidth() const { return mWidth; }
    short GetHeight() const { return mHeight; }
    short GetNumChannels() const { return mChannels; }
    Long32 GetRowBytes() const { return mRowBytes; }
    char* GetDataPtr() const { return mData; }

    // Turns ARGB into BGRA and back; buffers of other than four channels stay as they are.
    void SwapColorChannels();
    void ClearBuffer() { std::memset(mData, 0, GetDataSize()); }
    void DebugMarkBuffer() { } // for hosts that still call it

private:
    std::size_t GetDataSize() const { return std::size_t(mHeight) * std::size_t(mRowBytes); }

    short mWidth;
    short mHeight;
    short mChannels;
    unsigned short mAlignment;
    Long32 mRowBytes;
    char* mData = nullptr;
};

} // namespace zylui::drawbot
