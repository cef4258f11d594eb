/*
 * Small helpers for paths given as text: one joins them without touching the disk, the others ask
 * the disk or remove a file.
 */
#include "zylcore/files/Paths.h"

#include "Native.h"
#include "zylcore/files/File.h"

#include <algorithm>

namespace zylcore::filesupport {

UTF16String BuildPathSpec(UTF16String const& folder, UTF16String const& name)
{
    if (folder.empty())
        return name;
    constexpr wchar_t separators[] = {L'/', fs::path::preferred_separator, 0};
    // For "/" nothing is found, and npos + 1 wraps to 0, so the root and "a" give "/a". Likewise
    // "/x//" and "//a" give "/x/a".
    auto const folderEnd = folder.find_last_not_of(separators) + 1; // 0 for the root
    auto const nameBegin = std::min(name.find_first_not_of(separators), name.size());
    return folder.substr(0, folderEnd) + separators[1] + name.substr(nameBegin);
}

bool FileExists(UTF16String const& path)
{
    return File(path).Exists();
}

bool IsPathTooLong(UTF16String const& path)
{
    std::error_code error;
    static_cast<void>(fs::exists(ToNative(path), error));
    return error == std::errc::filename_too_long;
}

void RemoveFile(UTF16String const& path)
{
    std::error_code error;
    // Folders are refused because fs::remove() would delete an empty one. A file that is already
    // gone is no failure.
    if (Dir(path).Exists() || (!fs::remove(ToNative(path), error) && error))
        ThrowCannotWrite(path);
}

} // namespace zylcore::filesupport
