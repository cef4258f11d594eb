#include "zylcore/files/Paths.h"

#include "Native.h"
#include "zylcore/files/File.h"
#include "zylcore/files/ScFolderLock.h"

#include <fstream>
#include <random>
#include <system_error>

#ifndef _WIN32
#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <iterator>
#include <linux/limits.h>
#include <map>
#include <string>
#include <string_view>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>
#endif

namespace zylcore::filesupport {
namespace {

// The name of a new file in the same folder. Whatever has it at the end is removed.
class TemporaryName {
public:
    explicit TemporaryName(fs::path const& neighbour)
        : mPath(neighbour.parent_path() / (std::to_string(std::random_device()()) + ".tmp"))
    {
    }
    ~TemporaryName()
    {
        std::error_code error;
        fs::remove(mPath, error);
    }
    TemporaryName(TemporaryName const&) = delete;
    TemporaryName& operator=(TemporaryName const&) = delete;

    fs::path const& Get() const { return mPath; }

private:
    fs::path const mPath;
};

#ifdef _WIN32

void Replace(fs::path const& path, UTF8String const& content)
{
    TemporaryName const name(path);
    std::ofstream stream;
    stream.exceptions(std::ios::failbit | std::ios::badbit);
    stream.open(name.Get(), std::ios::binary);
    stream << content;
    stream.close();
    fs::rename(name.Get(), path);
}

#else

using FileStatus = struct stat;

void RequireSuccess(bool succeeded)
{
    if (!succeeded)
        throw std::system_error(errno, std::generic_category());
}

class OpenFile {
public:
    OpenFile(fs::path const& path, int flags, mode_t mode = 0)
        : mNumber(TEMP_FAILURE_RETRY(open(path.c_str(), flags | O_CLOEXEC, mode)))
    {
        RequireSuccess(mNumber >= 0);
    }
    ~OpenFile() { close(mNumber); }
    OpenFile(OpenFile const&) = delete;
    OpenFile& operator=(OpenFile const&) = delete;

    int Get() const { return mNumber; }

    UTF8String Read() const
    {
        UTF8String text;
        char block[1 << 16];
        for (ssize_t length = 1; length != 0;) {
            length = TEMP_FAILURE_RETRY(read(mNumber, block, sizeof(block)));
            RequireSuccess(length >= 0);
            text.append(block, static_cast<std::size_t>(length));
        }
        return text;
    }

    void Write(std::string_view text) const
    {
        while (!text.empty()) {
            auto const written = TEMP_FAILURE_RETRY(write(mNumber, text.data(), text.size()));
            RequireSuccess(written >= 0);
            text.remove_prefix(static_cast<std::size_t>(written));
        }
    }

    // Returns when the disk has it. Some systems have no such thing for folders.
    void Sync() const
    {
        RequireSuccess(
            TEMP_FAILURE_RETRY(fsync(mNumber)) == 0 || errno == EINVAL || errno == EOPNOTSUPP);
    }

private:
    int const mNumber;
};

// A folder knows which file has which name.
void SyncFolderOf(fs::path const& path)
{
    fs::path const folder = path.parent_path();
    if (access(folder.c_str(), R_OK) == 0) // some can only be written
        OpenFile(folder, O_RDONLY | O_DIRECTORY).Sync();
}

using Attributes = std::map<std::string, std::string>;

Attributes ReadAttributes(fs::path const& path)
{
    std::string names(XATTR_LIST_MAX, 0);
    auto const size = listxattr(path.c_str(), names.data(), names.size());
    RequireSuccess(size >= 0 || errno == EOPNOTSUPP);
    names.resize(static_cast<std::size_t>(std::max<ssize_t>(size, 0)));

    Attributes attributes;
    std::string value(XATTR_SIZE_MAX, 0);
    for (std::size_t i = 0; i < names.size(); i += std::strlen(&names[i]) + 1) {
        auto const length = getxattr(path.c_str(), &names[i], value.data(), value.size());
        RequireSuccess(length >= 0);
        attributes[&names[i]] = value.substr(0, static_cast<std::size_t>(length));
    }
    return attributes;
}

// Gives a new file the owner, the group, the rights and the attributes of the old one, among them
// lists of rights. False when this user may not give them all.
bool CopyOwnerAndRights(
    fs::path const& oldPath, FileStatus const& old, fs::path const& path, int file)
try {
    FileStatus own;
    RequireSuccess(fstat(file, &own) == 0);
    bool const hasOwner = own.st_uid == old.st_uid || fchown(file, old.st_uid, -1) == 0;
    if (own.st_gid != old.st_gid && fchown(file, -1, old.st_gid) != 0) {
        // Another group may do what all others may.
        mode_t const others = old.st_mode & 07;
        fchmod(file, (old.st_mode & 0700) | others << 3 | others);
        return false;
    }
    RequireSuccess(own.st_mode == old.st_mode || fchmod(file, old.st_mode & 07777) == 0);

    Attributes const wanted = ReadAttributes(oldPath), present = ReadAttributes(path);
    for (auto const& [key, value] : present)
        RequireSuccess(wanted.count(key) || fremovexattr(file, key.c_str()) == 0);
    for (auto const& [key, value] : wanted) {
        auto const found = present.find(key);
        RequireSuccess((found != present.end() && found->second == value)
            || fsetxattr(file, key.c_str(), value.data(), value.size(), 0) == 0);
    }
    return hasOwner;
} catch (std::system_error const&) {
    return false;
}

// Puts a text into an old file, whose rights and names stay.
class Overwriting {
public:
    // A full disk is noticed here, before anything changes.
    Overwriting(fs::path const& path, UTF8String const& text)
        : mFile(path, O_RDWR | O_NOFOLLOW)
        , mOld(ReadAlone(mFile))
        , mNew(text)
        , mLongest(std::max(mOld.size(), mNew.size()))
    {
        auto const size = static_cast<off_t>(mLongest);
        RequireSuccess(size == 0
            || TEMP_FAILURE_RETRY(fallocate(mFile.Get(), FALLOC_FL_KEEP_SIZE, 0, size)) == 0
            || errno == EOPNOTSUPP);
    }

    void Run() const { Write(mNew); }
    void Undo() const { Write(mOld); }

private:
    // Waits for those who read the file, and for others who write into it, if need be on other
    // machines. From now on they wait.
    static UTF8String ReadAlone(OpenFile const& file)
    {
        WaitForLock(file.Get(), LOCK_EX);
        return file.Read();
    }

    void Write(UTF8String text) const
    {
        auto const length = static_cast<off_t>(text.size());
        // Blank lines hide what is left of a longer text until it is cut off.
        text.resize(mLongest, '\n');
        RequireSuccess(lseek(mFile.Get(), 0, SEEK_SET) == 0);
        mFile.Write(text);
        RequireSuccess(TEMP_FAILURE_RETRY(ftruncate(mFile.Get(), length)) == 0);
        mFile.Sync();
    }

    OpenFile const mFile;
    UTF8String const mOld, mNew;
    std::size_t const mLongest;
};

void ReplaceWhole(fs::path const& path, UTF8String const& content)
{
    FileStatus old;
    bool const hasOld = stat(path.c_str(), &old) == 0;
    RequireSuccess(hasOld || errno == ENOENT);

    TemporaryName const name(path);
    bool takesPlace = true;
    {
        OpenFile const file(name.Get(), O_WRONLY | O_CREAT | O_EXCL, hasOld ? 0600 : 0666);
        file.Write(content);
        if (hasOld)
            takesPlace = CopyOwnerAndRights(path, old, name.Get(), file.Get()) && old.st_nlink == 1;
        file.Sync();
    }
    if (takesPlace) {
        fs::rename(name.Get(), path);
    } else {
        // Only the old file has all its rights and names. The new one stands in while it is
        // written.
        Overwriting const overwriting(path, content);
        RequireSuccess(
            renameat2(AT_FDCWD, name.Get().c_str(), AT_FDCWD, path.c_str(), RENAME_EXCHANGE) == 0);
        try {
            SyncFolderOf(path);
            overwriting.Run();
            fs::rename(name.Get(), path);
        } catch (std::system_error const&) {
            overwriting.Undo(); // or, when the disk takes nothing any more, the new one stays
            fs::rename(name.Get(), path);
            throw;
        }
    }
    SyncFolderOf(path);
}

void Replace(fs::path const& path, UTF8String const& content)
try {
    ReplaceWhole(path, content);
} catch (std::system_error const& error) {
    // People may write some files, but not replace them: in the folder of another, or where the
    // file alone is mounted, be it into a system that can only be read.
    std::errc const refusals[] = {std::errc::permission_denied, std::errc::operation_not_permitted,
        std::errc::device_or_resource_busy, std::errc::invalid_argument,
        std::errc::read_only_file_system};
    if (std::find(std::begin(refusals), std::end(refusals), error.code()) == std::end(refusals)
        || !fs::is_regular_file(path))
        throw;
    Overwriting const overwriting(path, content);
    try {
        overwriting.Run();
    } catch (std::system_error const&) {
        overwriting.Undo();
        throw;
    }
}

#endif

} // namespace

void ReplaceFile(UTF16String const& path, UTF8String const& content)
try {
    // What another program saves has another owner and other rights for a moment.
    ScFolderLock const lock{File(path)};
    auto const target = FollowLinks(path);
    if (File(path).IsReadOnly() || (fs::exists(target) && !fs::is_regular_file(target)))
        ThrowCannotWrite(path);
    Replace(target, content);
} catch (std::system_error const&) {
    ThrowCannotWrite(path);
}

} // namespace zylcore::filesupport
