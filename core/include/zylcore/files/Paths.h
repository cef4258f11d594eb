#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

namespace zylcore::filesupport {

// One separator stands between the two.
ZYLCORE_API UTF16String BuildPathSpec(UTF16String const& folder, UTF16String const& name);

ZYLCORE_API bool FileExists(UTF16String const& path);
ZYLCORE_API bool IsPathTooLong(UTF16String const& path); // or a name in it, for any file
ZYLCORE_API void RemoveFile(UTF16String const& path); // does nothing when it is missing

// Writes a whole file. It changes in one step: whatever happens to the program or the machine, the
// old text or the new one is there; after an error it is nearly always the old one. Links stay, and
// so does who may read and write the file. Programs that save in the same folder at a time wait for
// each other, for some seconds at most. It returns when the disk has the text, which takes some
// milliseconds, and a slow disk a quarter of a second: too long for what changes all the time.
ZYLCORE_API void ReplaceFile(UTF16String const& path, UTF8String const& content);

} // namespace zylcore::filesupport
