#pragma once

#include "zylcore/Types.h"

#include <filesystem>

namespace zylcore::filesupport {

namespace fs = std::filesystem;

fs::path ToNative(UTF16String const& path);
UTF16String FromNative(fs::path const& path);
bool MayWrite(fs::path const& path); // this user

[[noreturn]] void ThrowCannotRead(UTF16String const& path);
[[noreturn]] void ThrowCannotWrite(UTF16String const& path);

} // namespace zylcore::filesupport
