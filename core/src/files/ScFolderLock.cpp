#include "zylcore/files/ScFolderLock.h"

#include "Native.h"

#ifndef _WIN32
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>
#endif

namespace zylcore::filesupport {

#ifdef _WIN32
ScFolderLock::ScFolderLock(Dir const&) { }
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

} // namespace

ScFolderLock::ScFolderLock(Dir const& folder)
    : mFile(open(ToNative(folder.FullPath()).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC))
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
    close(mFile);
}
#endif

} // namespace zylcore::filesupport
