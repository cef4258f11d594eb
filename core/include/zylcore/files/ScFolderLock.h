#pragma once

#include "zylcore/files/File.h"

namespace zylcore::filesupport {

// For programs that read a file, change something and write it again: one at a time, so that those
// which end together forget nothing of each other. Whoever saves a file in the same folder
// (ReplaceFile) waits likewise, except for the thread with the lock. Nobody waits for long, and
// other programs are not kept from anything.
class ZYLCORE_API ScFolderLock {
public:
    explicit ScFolderLock(File const& file); // which may be a link into another folder
    ~ScFolderLock();
    ScFolderLock(ScFolderLock const&) = delete;
    ScFolderLock& operator=(ScFolderLock const&) = delete;

private:
    int mFile = -1;
    ScFolderLock* mOuter = nullptr; // that the same thread had before
};

} // namespace zylcore::filesupport
