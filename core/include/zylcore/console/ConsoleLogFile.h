#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"
#include "zylcore/files/NativeFile.h"

#include <mutex>

namespace zylcore::console {

// A file with what is written for the console, from its opening on and from any thread
class ZYLCORE_API ConsoleLogFile {
public:
    static ConsoleLogFile& GetInstance();

    bool OpenLogFile(UTF8String const& path); // goes on at the end of the file; false: it can't
    void CloseLogFile();
    void Write(UTF8String const& text); // at once; nothing without an open file

    // Of the open file or else, unless only that counts, of the one that people get without a
    // choice
    bool GetLogFilePath(UTF16String& path, bool onlyOpen) const;

private:
    mutable std::mutex mMutex;
    filesupport::NativeFileP mFile;
    UTF16String mPath;
};

} // namespace zylcore::console
