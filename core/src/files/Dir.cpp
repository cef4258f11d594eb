#include "zylcore/files/Dir.h"

#include "Native.h"

namespace zylcore::filesupport {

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
    fs::remove_all(ToNative(mPath), error);
    if (error)
        ThrowCannotWrite(mPath);
}

} // namespace zylcore::filesupport
