#include "zylcore/console/ConsoleLogFile.h"

#include "files/Native.h"
#include "zylcore/text/Convert.h"

namespace zylcore::console {

ConsoleLogFile& ConsoleLogFile::GetInstance()
{
    static ConsoleLogFile file;
    return file;
}

bool ConsoleLogFile::OpenLogFile(UTF8String const& path)
{
    UTF16String const wanted = utility::UTF8to16(path);
    std::ofstream stream(filesupport::ToNative(wanted), std::ios::binary | std::ios::app);
    if (!stream)
        return false;
    std::lock_guard const lock(mMutex);
    mStream = std::move(stream);
    mPath = wanted;
    return true;
}

void ConsoleLogFile::CloseLogFile()
{
    std::lock_guard const lock(mMutex);
    mStream.close();
}

void ConsoleLogFile::Write(UTF8String const& text)
{
    std::lock_guard const lock(mMutex);
    if (mStream.is_open())
        mStream << text << std::flush;
}

bool ConsoleLogFile::GetLogFilePath(UTF16String& path, bool onlyOpen) const
{
    std::lock_guard const lock(mMutex);
    if (!mStream.is_open() && onlyOpen)
        return false;
    path = mStream.is_open() ? mPath : UTF16String(L"Console.log"); // in the working folder
    return true;
}

} // namespace zylcore::console
