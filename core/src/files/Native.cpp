/*
 * Holds what differs between Windows and the other systems when files are named, opened, measured
 * and locked, so that the rest of the file code can do without most of these differences. Paths go
 * through ToNative and FromNative at the border to the system. The locks are advisory: they hold
 * off just those programs that ask for them, too.
 */
#include "Native.h"

#include "zylcore/errors/Error.h"
#include "zylcore/files/File.h"
#include "zylcore/text/Convert.h"
#include "zylui/platform/platform.h"

#ifdef _WIN32
#include <cstring>
#include <io.h>
#else
#include <cerrno>
#include <chrono>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <thread>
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
UTF8String ToBytes(UTF16String const& text)
{
    return utility::UTF16to8(text);
}
UTF16String FromBytes(UTF8String const& bytes)
{
    return utility::UTF8to16(bytes);
}
NativeFileP OpenNativeFile(UTF16String const& path, char const* mode)
{
    // The added N, like the e on other systems, keeps child processes from inheriting the open
    // file.
    std::wstring const withFlags = std::wstring(mode, mode + std::strlen(mode)) + L'N';
    return NativeFileP(_wfopen(path.c_str(), withFlags.c_str()));
}
long long GetLength(std::FILE& file)
{
    return _filelengthi64(_fileno(&file));
}
bool MayWrite(fs::path const& path)
{
    constexpr int kWrite = 2;
    return _waccess(path.c_str(), kWrite) == 0;
}
void WaitForWriters(std::FILE&) { } // there are none
#else
fs::path ToNative(UTF16String const& path)
{
    return ToBytes(path);
}
UTF16String FromNative(fs::path const& path)
{
    return FromBytes(path.native());
}
UTF8String ToBytes(UTF16String const& text)
{
    return platform::ToFileName(text);
}
UTF16String FromBytes(UTF8String const& bytes)
{
    return platform::FromFileName(bytes);
}
NativeFileP OpenNativeFile(UTF16String const& path, char const* mode)
{
    return NativeFileP(std::fopen(ToNative(path).c_str(), (std::string(mode) + 'e').c_str()));
}
long long GetLength(std::FILE& file)
{
    struct stat status = {};
    // Pipes, devices and folders have no length to rely on and give -1, which IPlatformByteStream
    // takes as unreadable.
    return fstat(fileno(&file), &status) == 0 && S_ISREG(status.st_mode) ? status.st_size : -1;
}
bool MayWrite(fs::path const& path)
{
    // AT_EACCESS asks for the effective user, whose rights also count when the file is opened.
    return faccessat(AT_FDCWD, path.c_str(), W_OK, AT_EACCESS) == 0;
}
void WaitForWriters(std::FILE& file)
{
    // A shared lock lets many read at once, but waits for a writer that holds LOCK_EX.
    WaitForLock(fileno(&file), LOCK_SH);
}
void WaitForLock(int file, int kind)
{
    using namespace std::chrono;

    // The steady clock keeps the wait the same when somebody sets the time.
    auto const end = steady_clock::now() + seconds(2);
    // LOCK_NB makes flock() return at once, so the time limit can be checked between the attempts.
    // Errors other than a taken lock or a signal end the wait immediately, among them that of the
    // file number -1, which ScFolderLock passes for a folder it cannot open. The caller does not
    // learn whether it has the lock.
    while (flock(file, kind | LOCK_NB) != 0 && (errno == EWOULDBLOCK || errno == EINTR)
        && steady_clock::now() < end)
        std::this_thread::sleep_for(milliseconds(1));
}
#endif

fs::path FollowLinks(UTF16String const& path)
{
    fs::path target = fs::absolute(ToNative(path));
    static_cast<void>(fs::status(target)); // raises an error when they lead in a circle
    // In a circle this loop would never end, hence the check before it. A relative link counts
    // from its own folder: /a/b leading to c gives /a/c. An absolute one replaces the whole path.
    // fs::canonical() would not do, as it needs an existing target.
    while (fs::is_symlink(fs::symlink_status(target)))
        target = target.parent_path() / fs::read_symlink(target);
    return target;
}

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
