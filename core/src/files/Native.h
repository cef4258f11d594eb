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

// From the root to where links lead, also when nothing is there yet. Raises std::system_error.
fs::path FollowLinks(UTF16String const& path);

// Until nobody writes into the file, which is open for reading. Then it stays as it is until it is
// closed.
void WaitForWriters(std::FILE& file);

#ifndef _WIN32
// Takes a lock as flock() does, LOCK_EX or LOCK_SH, and gives it back when the file is closed. It
// waits for two seconds at most, since the other program may hang, and not at all where the disk
// has no locks: afterwards the work goes on in any case.
void WaitForLock(int file, int kind);
#endif

[[noreturn]] void ThrowCannotRead(UTF16String const& path);
[[noreturn]] void ThrowCannotWrite(UTF16String const& path);

} // namespace zylcore::filesupport
