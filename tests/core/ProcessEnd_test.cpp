#include "zylcore/localization/Localizer.h"
#include "zylcore/tracing/DebugDatabase.h"
#include "zylcore/tracing/Trace.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace zylcore {
namespace {

// A host's own global object, which has something to say at the very end, as its threads may have
struct LateUser {
    ~LateUser()
    {
        if (use)
            use();
    }
    void (*use)() = nullptr;
} lateUser;

TEST(ProcessEndTest, TextsTracesAndSettingsWorkToTheLast)
{
    struct {
        char const* name;
        void (*fill)();
        void (*use)();
    } const cases[] = {
        {"texts",
            [] {
                config::Localizer::Get().SetTexts({{"$$$/host/Late", L"Late"}});
            },
            [] { config::Localizer::Get().Localize("$$$/host/Late=Late"); }},
        {"volumes", [] { debug::SetTraceVolume("import", 5); },
            [] { debug::GetTraceVolume("import"); }},
        {"entries", [] { debug::DebugDatabase::Instance().SetEntry("key", "value"); },
            [] { debug::DebugDatabase::Instance().GetEntry("key"); }},
    };
    for (auto const& c : cases) {
        auto const end = [&] {
            lateUser.use = c.use;
            c.fill();
            std::exit(0);
        };
        EXPECT_EXIT(end(), testing::ExitedWithCode(0), "") << c.name;
    }
}

} // namespace
} // namespace zylcore
