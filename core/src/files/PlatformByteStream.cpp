/*
 * Reads files in blocks or as a whole, and raises an error rather than return less than was asked
 * for. The length is taken once, when the stream is made.
 */
#include "zylcore/files/PlatformByteStream.h"

#include "Native.h"
#include "zylcore/files/ScFolderLock.h"

namespace zylcore::filesupport {

IPlatformByteStream::IPlatformByteStream(File const& file)
    : IPlatformByteStream(file, OpenNativeFile(file.FullPath(), "rb"))
{
}

IPlatformByteStream::IPlatformByteStream(File const& file, NativeFileP stream)
    : mFile(file)
    , mStream(std::move(stream))
{
    // A file that could not be opened arrives here as null and is reported like one without a
    // length.
    auto const length = mStream ? GetLength(*mStream) : -1;
    if (length < 0)
        ThrowCannotRead(file.FullPath());
    mLength = static_cast<unsigned long long>(length);
}

void IPlatformByteStream::ReadBlock(void* block, std::size_t size)
{
    if (std::fread(block, 1, size, mStream.get()) != size)
        ThrowCannotRead(mFile.FullPath());
}

UTF8String ReadWholeFile(File const& file)
{
    auto opened = OpenNativeFile(file.FullPath(), "rb");
    if (!opened) {
        // ReplaceFile holds the same lock while it saves, so the second attempt comes after the
        // save or after the time limit.
        ScFolderLock const lock(file); // a save may keep it away for a moment
        opened = OpenNativeFile(file.FullPath(), "rb");
    }
    // Has to come before the stream takes the length, which may still change while somebody
    // overwrites the file.
    if (opened)
        WaitForWriters(*opened);
    IPlatformByteStream stream(file, std::move(opened));
    UTF8String bytes(stream.Length(), ' ');
    stream.ReadBlock(bytes.data(), bytes.size());
    return bytes;
}

} // namespace zylcore::filesupport
