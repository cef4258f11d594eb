#pragma once

#include "zylcore/files/Dir.h"

namespace zylcore::filesupport {

// The codes of errors with files. What cannot be read now may be whole: never write over it.
constexpr Long32 kCannotRead = 43;
constexpr Long32 kCannotWrite = 44;

// The path of a file, which need not exist. A folder is no file.
class ZYLCORE_API File {
public:
    File() = default;
    explicit File(UTF16String path)
        : mPath(std::move(path))
    {
    }

    UTF16String const& FullPath() const { return mPath; }
    Dir Parent() const;

    bool Exists() const; // also when the disk or the network does not answer, for it may be there
    bool IsReadOnly() const; // not when it is missing

private:
    UTF16String mPath;
};

// Puts a file in the place of a link to it. Any other path stays as it is.
ZYLCORE_API void ResolveIfAliasFileOnly(File& file);

} // namespace zylcore::filesupport
