#include "Native.h"

#include "zylcore/errors/Error.h"

namespace zylcore::filesupport {

fs::path ToNative(UTF16String const& path)
{
    return fs::u8path(utility::UTF16to8(path));
}

UTF16String FromNative(fs::path const& path)
{
    return utility::UTF8to16(path.u8string());
}

void ThrowCannotRead(UTF16String const& path)
{
    config::ThrowError(config::ErrorLevel::kError,
        "$$$/zylcore/files/Error/CannotRead=\"^0\" cannot be read.", 105, 43, true, path);
}

void ThrowCannotWrite(UTF16String const& path)
{
    config::ThrowError(config::ErrorLevel::kError,
        "$$$/zylcore/files/Error/CannotWrite=\"^0\" cannot be written.", 105, 44, true, path);
}

} // namespace zylcore::filesupport
