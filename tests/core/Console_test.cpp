/*
 * Tests the command console and its log file. Commands are registered by name with a factory, run
 * from a typed line and write to a stream. The log is a single shared instance, so each test opens
 * it in a folder of its own and closes it again, either directly or through Terminate. Text
 * written while no file is open is dropped.
 */
#include "support/TemporaryFolder.h"
#include "zylcore/console/Console.h"
#include "zylcore/console/ConsoleLogFile.h"
#include "zylcore/text/Convert.h"

#include <gmock/gmock.h>

#include <csignal>
#include <cstdlib>
#include <fstream>
#include <sstream>
#include <sys/resource.h>

namespace zylcore::console {
namespace {

// Prints its arguments in brackets and then removes itself from the registry, so the registry must
// not destroy a command that is still running.
class Repeat : public Command {
public:
    using Command::Command;
    void Execute(UTF16String const& arguments, UTF16OutputStream& out) override
    {
        out << L'[' << arguments << L']';
        CommandRegistry::UnregisterCommand(GetName()); // in the middle of its run
    }
};

TEST(ConsoleTest, RunsCommandsWithTheirArguments)
{
    // Blanks before the name and between name and arguments go, while those within and after the
    // arguments stay. Names match as a whole and by case. A blank line counts as known and prints
    // nothing.
    struct {
        wchar_t const* line;
        bool isKnown;
        wchar_t const* output;
    } const cases[] = {
        {L"repeat", true, L"[]"},
        {L" repeat \t one  two ", true, L"[one  two ]"},
        {L"repeated", false, L""},
        {L"Repeat", false, L""},
        {L" ", true, L""},
    };
    for (auto const& c : cases) {
        // Registered anew in every pass, because a run removes it. Where it didn't run, this
        // replaces the earlier entry, and so the list below shows one line.
        CommandRegistry::RegisterCommand(L"repeat", L"repeat - Says it again.",
            [](auto const& name, auto const& help) { return new Repeat(name, help); });
        oUTF16StringStream out;
        EXPECT_EQ(ExecuteCommand(c.line, out), c.isKnown) << utility::UTF16to8(c.line);
        EXPECT_EQ(out.str(), c.output);
    }
    oUTF16StringStream list;
    ListCommands(list);
    EXPECT_EQ(list.str(), L"repeat - Says it again.\r\n");
    CommandRegistry::UnregisterCommand(L"repeat");
}

TEST(ConsoleTest, LogsGoOnWhereTheyEnded)
{
    TemporaryFolder const folder;
    UTF8String const path = utility::UTF16to8(folder / L"Console.log");
    auto& log = ConsoleLogFile::GetInstance();
    // A folder cannot be opened as a log.
    EXPECT_FALSE(log.OpenLogFile(utility::UTF16to8(folder.GetPath())));
    log.Write("lost");
    // Each round opens the same path again. The second must append, and Terminate must close the
    // file so that the last "lost" never gets in.
    for (char const* const text : {"one\r\n", "two\r\n"}) {
        Initialize();
        ASSERT_TRUE(log.OpenLogFile(path));
        log.Write(text);
        UTF16String open;
        EXPECT_TRUE(log.GetLogFilePath(open, /*onlyOpen=*/true));
        EXPECT_EQ(utility::UTF16to8(open), path);
        Terminate();
        log.Write("lost");
    }
    std::stringstream content;
    // Binary mode keeps the line ends as they were written.
    content << std::ifstream(path, std::ios::binary).rdbuf();
    EXPECT_EQ(content.str(), "one\r\ntwo\r\n");
}

TEST(ConsoleTest, LogsMayHaveNamesThatAreNoUTF8)
{
    TemporaryFolder const folder;
    // A lone E9 byte is not valid UTF-8, so the path is handed over in its native bytes.
    auto const path = folder.path / "caf\xE9.log";
    ASSERT_TRUE(ConsoleLogFile::GetInstance().OpenLogFile(path.native()));
    ConsoleLogFile::GetInstance().CloseLogFile();
    EXPECT_TRUE(std::filesystem::exists(path));
}

// Such as a player of the host: the log's disk could not be removed as long as that runs.
TEST(ConsoleTest, ProgramsThatAreStartedDoNotHoldTheLog)
{
    TemporaryFolder const folder;
    auto& log = ConsoleLogFile::GetInstance();
    ASSERT_TRUE(log.OpenLogFile(utility::UTF16to8(folder / L"Console.log")));
    // The shell inherits every descriptor that isn't closed on exec. grep returns 0 when it finds
    // the log, so any other result means that it was not passed on.
    EXPECT_NE(std::system("ls -l /proc/self/fd | grep -q Console.log"), 0);
    log.CloseLogFile();
}

// A disk that is full has no room for what is written either.
TEST(ConsoleTest, TheLogGoesOnWhenItsDiskHasRoomAgain)
{
    TemporaryFolder const folder;
    auto& log = ConsoleLogFile::GetInstance();
    ASSERT_TRUE(log.OpenLogFile(utility::UTF16to8(folder / L"Console.log")));
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // Writing past the limit sends SIGXFSZ, which would end the test program; when ignored, the
    // write just fails.
    auto const handler = std::signal(SIGXFSZ, SIG_IGN);
    // Of these 8 bytes "one\n" takes 4, so "too " still fits and the rest is lost. The hard limit
    // stays as it was, because an ordinary process could not raise it again.
    rlimit const full{8, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    log.Write("one\n");
    log.Write("too long\n");
    log.Write("lost\n");
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);
    // The leading line end closes the line that was cut off.
    log.Write("\nlater\n");
    log.CloseLogFile();
    std::stringstream content;
    content << std::ifstream(folder.path / "Console.log").rdbuf();
    EXPECT_EQ(content.str(), "one\ntoo \nlater\n");
}

} // namespace
} // namespace zylcore::console
