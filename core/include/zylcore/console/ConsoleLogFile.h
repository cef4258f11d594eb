#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

#include <fstream>

namespace zylcore::console {

// A file with what the console shows, from its opening on. All of it belongs to the main thread.
class ZYLCORE_API ConsoleLogFile {
public:
    static ConsoleLogFile& GetInstance();

    bool OpenLogFile(UTF8String const& path); // goes on at the end of the file; false: it can't
    void CloseLogFile();
    void Write(UTF8String const& text); // nothing without an open file

    // Of the open file or else, unless only that counts, of the one that people get without a
    // choice
    bool GetLogFilePath(UTF16String& path, bool onlyOpen) const;

private:
    std::ofstream mStream;
    UTF16String mPath;
};

} // namespace zylcore::console
