/*
 * Answers questions about a path by asking the disk each time, so an answer may be outdated soon
 * after. Links are followed, and failures of the system become an answer instead of an exception.
 */
#include "zylcore/files/File.h"

#include "Native.h"

namespace zylcore::filesupport {

Dir File::Parent() const
{
    return Dir(FromNative(ToNative(mPath).parent_path()));
}

bool File::Exists() const
{
    std::error_code error;
    auto const status = fs::status(ToNative(mPath), error);
    // A link to nothing does not exist here, but a file whose status cannot be read counts as
    // existing.
    return status.type() != fs::file_type::not_found && !fs::is_directory(status);
}

bool File::IsReadOnly() const
{
    constexpr auto writable =
        fs::perms::owner_write | fs::perms::group_write | fs::perms::others_write;
    std::error_code error;
    auto const status = fs::status(ToNative(mPath), error);
    // The rights are looked at as well, because an administrator may be able to write where no
    // write right is set.
    return fs::exists(status)
        && ((status.permissions() & writable) == fs::perms::none || !MayWrite(ToNative(mPath)));
}

void ResolveIfAliasFileOnly(File& file)
{
    std::error_code error;
    auto const path = ToNative(file.FullPath());
    if (!fs::is_symlink(path, error) || !file.Exists())
        return;
    // Links to folders and broken links were left alone above; if this fails, the file keeps its
    // path.
    auto const target = fs::canonical(path, error);
    if (!error)
        file = File(FromNative(target));
}

} // namespace zylcore::filesupport
