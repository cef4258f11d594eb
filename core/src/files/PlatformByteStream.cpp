#include "zylcore/files/PlatformByteStream.h"

#include "Native.h"

namespace zylcore::filesupport {

IPlatformByteStream::IPlatformByteStream(File const& file)
    : mFile(file)
    , mStream(ToNative(file.FullPath()), std::ios::binary)
{
    std::error_code error;
    mLength = fs::file_size(ToNative(file.FullPath()), error);
    if (!mStream || error)
        ThrowCannotRead(file.FullPath());
}

void IPlatformByteStream::ReadBlock(void* block, std::size_t size)
{
    if (!mStream.read(static_cast<char*>(block), static_cast<std::streamsize>(size)))
        ThrowCannotRead(mFile.FullPath());
}

} // namespace zylcore::filesupport
