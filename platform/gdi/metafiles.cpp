#include "platform/base/handles.h"
#include "zylui/platform/gdi/gdi.h"

#include <cstring>
#include <vector>

namespace platform {
namespace {

struct Metafile : HandleObject {
    std::vector<BYTE> bytes;

    explicit Metafile(std::vector<BYTE> content)
        : bytes(std::move(content))
    {
    }
};

constexpr UINT kHeaderSize = 88;
constexpr UINT kSignaturePlace = 40;
constexpr char kSignature[] = " EMF";

} // namespace
} // namespace platform

using namespace platform;

HENHMETAFILE SetEnhMetaFileBits(UINT size, BYTE const* bytes)
{
    if (size < kHeaderSize || std::memcmp(bytes + kSignaturePlace, kSignature, 4))
        return nullptr;
    return MakeHandle<HENHMETAFILE>(
        std::make_shared<Metafile>(std::vector<BYTE>(bytes, bytes + size)));
}

UINT GetEnhMetaFileBits(HENHMETAFILE handle, UINT capacity, BYTE* bytes)
{
    auto const metafile = Find<Metafile>(handle);
    if (!metafile)
        return 0;
    auto const size = static_cast<UINT>(metafile->bytes.size());
    if (bytes && capacity < size)
        return 0;
    if (bytes)
        std::memcpy(bytes, metafile->bytes.data(), size);
    return size;
}

HENHMETAFILE CopyEnhMetaFileW(HENHMETAFILE handle, LPCWSTR path)
{
    auto const metafile = Find<Metafile>(handle);
    return metafile && !path ? MakeHandle<HENHMETAFILE>(std::make_shared<Metafile>(metafile->bytes))
                             : nullptr;
}

BOOL DeleteEnhMetaFile(HENHMETAFILE handle)
{
    return Find<Metafile>(handle) && RemoveHandle(handle);
}
