#include "zylcore/files/PlatformByteStream.h"

#include "Native.h"

namespace zylcore::filesupport {

IPlatformByteStream::IPlatformByteStream(File const& file)
    : mFile(file)
    , mStream(ToNative(file.FullPath()), std::ios::binary)
{
    std::error_code error;
    bool const isFile = fs::is_regular_file(ToNative(file.FullPath()), error);
    mStream.seekg(0, std::ios::end); // another program may have put a new one there since it opened
    auto const end = mStream.tellg();
    mLength = static_cast<unsigned long long>(end);
    mStream.seekg(0);
    if (!isFile || !mStream || end < 0)
        ThrowCannotRead(file.FullPath());
}

void IPlatformByteStream::ReadBlock(void* block, std::size_t size)
{
    if (!mStream.read(static_cast<char*>(block), static_cast<std::streamsize>(size)))
        ThrowCannotRead(mFile.FullPath());
}

} // namespace zylcore::filesupport
