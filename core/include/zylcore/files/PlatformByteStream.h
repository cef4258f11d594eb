#pragma once

#include "zylcore/files/File.h"
#include "zylcore/files/NativeFile.h"

namespace zylcore::filesupport {

// A file opened for reading. What cannot be read raises an error.
class ZYLCORE_API IPlatformByteStream {
public:
    explicit IPlatformByteStream(File const& file);
    IPlatformByteStream(File const& file, int /*mode*/) // there is one
        : IPlatformByteStream(file)
    {
    }
    IPlatformByteStream(File const& file, NativeFileP stream); // that was opened already

    unsigned long long Length() const { return mLength; }

    void ReadBlock(void* block, std::size_t size); // from where the last one ended

private:
    File mFile;
    NativeFileP mStream;
    unsigned long long mLength;
};

// As it was before or after a save that goes on meanwhile
ZYLCORE_API UTF8String ReadWholeFile(File const& file);

} // namespace zylcore::filesupport
