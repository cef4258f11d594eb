#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

#include <utility>

namespace zylcore::filesupport {

// The path of a folder, which need not exist.
class ZYLCORE_API Dir {
public:
    Dir() = default;
    explicit Dir(UTF16String path)
        : mPath(std::move(path))
    {
    }

    UTF16String const& FullPath() const { return mPath; }
    bool Exists() const;

    void Create() const; // with the folders above it
    void Delete() const; // with everything inside; links go, also this one, what they lead to stays

private:
    UTF16String mPath;
};

} // namespace zylcore::filesupport
