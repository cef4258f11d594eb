#include "zylcore/files/Dir.h"

#include "Native.h"

namespace zylcore::filesupport {
namespace {

// Behind the name of a link, "/" and "/." lead to what it leads to.
fs::path EndInName(fs::path path)
{
    while (path.has_parent_path() && path.has_relative_path()
        && (!path.has_filename() || path.filename() == "."))
        path = path.parent_path();
    return path;
}

} // namespace

bool Dir::Exists() const
{
    std::error_code error;
    return fs::is_directory(ToNative(mPath), error);
}

void Dir::Create() const
{
    std::error_code error;
    fs::create_directories(ToNative(mPath), error);
    if (error)
        ThrowCannotWrite(mPath);
}

void Dir::Delete() const
{
    std::error_code error;
    fs::remove_all(EndInName(ToNative(mPath)), error);
    if (error)
        ThrowCannotWrite(mPath);
}

} // namespace zylcore::filesupport
