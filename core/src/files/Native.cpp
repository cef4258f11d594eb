#include "Native.h"

#include "zylcore/errors/Error.h"
#include "zylcore/files/File.h"
#include "zylui/platform/platform.h"

#ifdef _WIN32
#include <io.h>
#else
#include <fcntl.h>
#include <unistd.h>
#endif

namespace zylcore::filesupport {

#ifdef _WIN32
fs::path ToNative(UTF16String const& path)
{
    return path;
}
UTF16String FromNative(fs::path const& path)
{
    return path.native();
}
bool MayWrite(fs::path const& path)
{
    constexpr int kWrite = 2;
    return _waccess(path.c_str(), kWrite) == 0;
}
#else
fs::path ToNative(UTF16String const& path)
{
    return platform::ToFileName(path);
}
UTF16String FromNative(fs::path const& path)
{
    return platform::FromFileName(path.native());
}
bool MayWrite(fs::path const& path)
{
    return faccessat(AT_FDCWD, path.c_str(), W_OK, AT_EACCESS) == 0;
}
#endif

void ThrowCannotRead(UTF16String const& path)
{
    config::ThrowError(config::ErrorLevel::kError,
        "$$$/zylcore/files/Error/CannotRead=\"^0\" cannot be read.", 105, kCannotRead, true, path);
}

void ThrowCannotWrite(UTF16String const& path)
{
    config::ThrowError(config::ErrorLevel::kError,
        "$$$/zylcore/files/Error/CannotWrite=\"^0\" cannot be written.", 105, kCannotWrite, true,
        path);
}

} // namespace zylcore::filesupport
