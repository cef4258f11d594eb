#pragma once

#include "zylcore/files/NativeFile.h"

namespace zylcore::filesupport {

namespace fs = std::filesystem;

// UTF-8, except for the names of files that are none: these keep their bytes.
UTF8String ToBytes(UTF16String const& text);
UTF16String FromBytes(UTF8String const& bytes);

// Of what is open, whatever has its name since. -1: it is no file, or does not answer.
long long GetLength(std::FILE& file);
bool MayWrite(fs::path const& path); // this user

[[noreturn]] void ThrowCannotRead(UTF16String const& path);
[[noreturn]] void ThrowCannotWrite(UTF16String const& path);

} // namespace zylcore::filesupport
