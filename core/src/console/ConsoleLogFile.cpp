#include "zylcore/console/ConsoleLogFile.h"

#include "files/Native.h"

namespace zylcore::console {

ConsoleLogFile& ConsoleLogFile::GetInstance()
{
    static auto& file = *new ConsoleLogFile; // threads may write while the process ends
    return file;
}

bool ConsoleLogFile::OpenLogFile(UTF8String const& path)
{
    UTF16String const wanted = filesupport::FromBytes(path);
    auto file = filesupport::OpenNativeFile(wanted, "ab");
    if (!file)
        return false;
    // Each text goes to the disk at once, and none has to wait for what a full disk did not take.
    std::setvbuf(file.get(), nullptr, _IONBF, 0);
    std::lock_guard const lock(mMutex);
    mFile = std::move(file);
    mPath = wanted;
    return true;
}

void ConsoleLogFile::CloseLogFile()
{
    std::lock_guard const lock(mMutex);
    mFile.reset();
}

void ConsoleLogFile::Write(UTF8String const& text)
{
    std::lock_guard const lock(mMutex);
    if (mFile)
        std::fwrite(text.data(), 1, text.size(), mFile.get());
}

bool ConsoleLogFile::GetLogFilePath(UTF16String& path, bool onlyOpen) const
{
    std::lock_guard const lock(mMutex);
    if (!mFile && onlyOpen)
        return false;
    path = mFile ? mPath : UTF16String(L"Console.log"); // in the working folder
    return true;
}

} // namespace zylcore::console
