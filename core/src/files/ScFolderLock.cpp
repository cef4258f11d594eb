#include "zylcore/files/ScFolderLock.h"

#include "Native.h"

#ifndef _WIN32
#include <cerrno>
#include <chrono>
#include <fcntl.h>
#include <sys/file.h>
#include <thread>
#include <unistd.h>
#endif

namespace zylcore::filesupport {

#ifdef _WIN32
ScFolderLock::ScFolderLock(Dir const&) { }
ScFolderLock::~ScFolderLock() = default;
#else
ScFolderLock::ScFolderLock(Dir const& folder)
    : mFile(open(ToNative(folder.FullPath()).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC))
{
    using namespace std::chrono;

    auto const end = steady_clock::now() + seconds(2); // the other program may hang
    while (
        flock(mFile, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK && steady_clock::now() < end)
        std::this_thread::sleep_for(milliseconds(10));
}
ScFolderLock::~ScFolderLock()
{
    close(mFile);
}
#endif

} // namespace zylcore::filesupport
