/*
 * Checks that texts, trace settings, debug output and the log file can still be used while a
 * process ends. Each case runs in a child process that first uses a service, then calls
 * std::exit(), whereupon the destructor of the global lateUser uses the service again. The parent
 * judges the exit code, the error output and, for the log, the content of the file.
 */
#include "support/TemporaryFolder.h"
#include "zylcore/console/ConsoleLogFile.h"
#include "zylcore/localization/Localizer.h"
#include "zylcore/tracing/DebugDatabase.h"
#include "zylcore/tracing/DebugStream.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>
#include <sstream>
#include <thread>

namespace zylcore {
namespace {

// A host's own global object, which has something to say at the very end, as its threads may have
struct LateUser {
    // Static objects are destroyed in reverse order of their construction. Whatever a case first
    // creates while the test runs is newer than lateUser and would ordinarily be gone before this
    // destructor runs.
    ~LateUser()
    {
        if (use)
            use();
    }
    // Stays null in the parent process, because the cases set it in their children; there the
    // destructor does nothing.
    void (*use)() = nullptr;
} lateUser;

TEST(ProcessEndTest, TextsTracesAndSettingsWorkToTheLast)
{
    struct {
        char const* name;
        void (*fill)();
        void (*use)();
        // A pattern for the child's error output; the empty one matches anything.
        char const* output = "";
    } const cases[] = {
        {"texts",
            [] {
                config::Localizer::Get().SetTexts({{"$$$/host/Late", L"Late"}});
            },
            [] { config::Localizer::Get().Localize("$$$/host/Late=Late"); }},
        {"volumes", [] { debug::SetTraceVolume("import", 5); },
            [] { debug::GetTraceVolume("import"); }},
        {"output", [] { utility::streams::Debug() << L"first, "; },
            [] { utility::streams::Debug() << L"last"; }, "first, last"},
        {"entries", [] { debug::DebugDatabase::Instance().SetEntry("key", "value"); },
            [] { debug::DebugDatabase::Instance().GetEntry("key"); }},
    };
    for (auto const& c : cases) {
        auto const end = [&] {
            lateUser.use = c.use;
            c.fill();
            // This has to be std::exit(), since _Exit() would skip the destructors of global
            // objects and the test would check nothing.
            std::exit(0);
        };
        EXPECT_EXIT(end(), testing::ExitedWithCode(0), c.output) << c.name;
    }
}

// The log is there for what happens last.
TEST(ProcessEndTest, TheLogHasTheLastLines)
{
    TemporaryFolder const folder;
    auto const path = folder.path / "Console.log";
    auto const end = [&] {
        lateUser.use = [] { console::ConsoleLogFile::GetInstance().Write("last\n"); };
        console::ConsoleLogFile::GetInstance().OpenLogFile(path.u8string());
        console::ConsoleLogFile::GetInstance().Write("first\n");
        // The empty texts add nothing to the file, but they keep the log in use from other threads
        // while static objects are being destroyed.
        for (int i = 0; i < 3; ++i) { // which go on until the process has gone
            std::thread([] {
                for (;; std::this_thread::yield())
                    console::ConsoleLogFile::GetInstance().Write("");
            }).detach();
        }
        // std::exit() does not destroy local objects, so the child leaves the folder for the
        // parent to read and remove.
        std::exit(0);
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(0), "");
    std::stringstream content;
    content << std::ifstream(path).rdbuf();
    EXPECT_EQ(content.str(), "first\nlast\n");
}

} // namespace
} // namespace zylcore
