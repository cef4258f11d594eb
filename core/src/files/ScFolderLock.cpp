#include "zylcore/files/ScFolderLock.h"

#include "Native.h"

#ifndef _WIN32
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>
#endif

namespace zylcore::filesupport {

#ifdef _WIN32
ScFolderLock::ScFolderLock(File const&) { }
ScFolderLock::~ScFolderLock() = default;
#else
namespace {

// Of this thread. It has no destructor, since global objects save at the end of the program, too.
thread_local ScFolderLock* innermost = nullptr;

bool IsSameFolder(int a, int b)
{
    struct stat first = {}, second = {};
    return fstat(a, &first) == 0 && fstat(b, &second) == 0 && first.st_dev == second.st_dev
        && first.st_ino == second.st_ino;
}

// -1: it cannot be reached, or this user may not read it.
int OpenFolderOf(File const& file)
try {
    auto const folder = FollowLinks(file.FullPath()).parent_path();
    return TEMP_FAILURE_RETRY(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
} catch (std::system_error const&) {
    return -1;
}

} // namespace

ScFolderLock::ScFolderLock(File const& file)
    : mFile(OpenFolderOf(file))
    , mOuter(innermost)
{
    innermost = this;
    for (auto const* outer = mOuter; outer; outer = outer->mOuter)
        if (IsSameFolder(outer->mFile, mFile))
            return; // or the thread would wait for itself
    WaitForLock(mFile, LOCK_EX);
}

ScFolderLock::~ScFolderLock()
{
    innermost = mOuter;
    flock(mFile, LOCK_UN); // or programs that were forked meanwhile would still have it
    close(mFile);
}
#endif

} // namespace zylcore::filesupport
