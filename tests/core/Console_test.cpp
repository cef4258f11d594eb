#include "support/TemporaryFolder.h"
#include "zylcore/console/Console.h"
#include "zylcore/console/ConsoleLogFile.h"
#include "zylcore/text/Convert.h"

#include <gmock/gmock.h>

#include <fstream>
#include <sstream>

namespace zylcore::console {
namespace {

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
    EXPECT_FALSE(log.OpenLogFile(utility::UTF16to8(folder.GetPath())));
    log.Write("lost");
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
    content << std::ifstream(path, std::ios::binary).rdbuf();
    EXPECT_EQ(content.str(), "one\r\ntwo\r\n");
}

} // namespace
} // namespace zylcore::console
