#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

namespace zylcore::filesupport {

// One separator stands between the two.
ZYLCORE_API UTF16String BuildPathSpec(UTF16String const& folder, UTF16String const& name);

ZYLCORE_API bool FileExists(UTF16String const& path);
ZYLCORE_API bool IsPathTooLong(UTF16String const& path); // or a name in it, for any file
ZYLCORE_API void RemoveFile(UTF16String const& path); // does nothing when it is missing

// Writes a whole file. It changes in one step: after an error the old one stands as it was.
ZYLCORE_API void ReplaceFile(UTF16String const& path, UTF8String const& content);

} // namespace zylcore::filesupport
