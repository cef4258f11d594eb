#pragma once

#include "zylcore/files/NativeFile.h"

namespace zylcore::filesupport {

namespace fs = std::filesystem;

bool MayWrite(fs::path const& path); // this user

[[noreturn]] void ThrowCannotRead(UTF16String const& path);
[[noreturn]] void ThrowCannotWrite(UTF16String const& path);

} // namespace zylcore::filesupport
