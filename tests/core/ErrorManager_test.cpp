/*
 * Checks how errors are thrown, caught and reported. ErrorManager::Run calls a function, catches
 * what it throws, returns whether it succeeded and writes a report to the trace. Paint levels and
 * DeferredErrorReporter objects hold such reports back until the outermost one ends. The manager
 * is shared by all tests, so a test must undo what it sets there.
 */
#include "zylcore/errors/ErrorManager.h"

#include "support/TraceRecorder.h"
#include "zylcore/errors/Contract.h"

#include <gmock/gmock.h>

namespace zylcore::config {
namespace {

using testing::HasSubstr;

// The message names ^1 before ^0, so arguments are placed by number. The text put in for ^0 itself
// contains "^1", which must stay as it is and not be filled in again.
void Fail(char const* what, bool report = true)
{
    ThrowError(ErrorLevel::kError, "$$$/test/Failed=Cannot ^1 the ^0.", 101, 21, report,
        UTF16String(L"^1 \u00e4"), UTF8String(what));
}

class ErrorManagerTest : public testing::Test {
protected:
    ErrorManager& manager = ErrorManager::Get();
    TraceRecorder trace;
};

TEST_F(ErrorManagerTest, GuardReportsWhatIsThrownOnce)
{
    UTF8String const line = "Cannot open the ^1 \u00e4. (level 1, category 101, code 21)\n";
    // A report is expected for every failure except the silent error, which still makes Run return
    // false. Even a thrown int must not escape from Run.
    struct {
        char const* name;
        boost::function<void()> function;
        bool succeeds;
        UTF8String report;
    } const cases[] = {
        {"nothing thrown", [] {}, true, ""},
        {"an error", [] { Fail("open"); }, false, line},
        {"a silent error", [] { Fail("open", false); }, false, ""},
        {"a foreign exception", [] { throw std::out_of_range("far out"); }, false,
            "Unexpected exception: far out\n"},
        {"no exception at all", [] { throw 1; }, false,
            "Unexpected exception of an unknown type\n"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(manager.Run(c.function), c.succeeds);
        EXPECT_EQ(trace.PopText(), c.report);
    }
}

TEST_F(ErrorManagerTest, ReportsWaitForTheOutermostPaint)
{
    // Entered twice, so the first LeavePaint still finds a paint going on and must report nothing.
    manager.EnterPaint();
    manager.EnterPaint();
    manager.Run([] { Fail("draw"); });
    manager.LeavePaint();
    EXPECT_EQ(trace.PopText(), "");

    manager.LeavePaint();
    EXPECT_THAT(trace.PopText(), HasSubstr("Cannot draw"));
}

TEST_F(ErrorManagerTest, DeferredReporterDropsOnlyItsOwnReports)
{
    {
        DeferredErrorReporter outer(manager);
        manager.Run([] { Fail("keep"); });
        // `inner` begins after "keep" was raised, so it owns "drop" alone. At the end of the block
        // it is destroyed first and discards its report; then `outer` writes the rest.
        DeferredErrorReporter inner(manager);
        manager.Run([] { Fail("drop"); });
        inner.SetReportErrorWhenFinished(false);
        EXPECT_EQ(trace.PopText(), "");
    }
    EXPECT_THAT(trace.PopText(), AllOf(HasSubstr("Cannot keep"), Not(HasSubstr("Cannot drop"))));
}

TEST_F(ErrorManagerTest, BrokenContractIsTracedAndThrown)
{
    int const count = 0;
    try {
        ZYL_REQUIRE(count > 0);
        // Reached only if the contract above did not throw.
        FAIL();
    } catch (Error const& error) {
        EXPECT_EQ(error.GetLevel(), ErrorLevel::kFault);
        EXPECT_EQ(error.GetCategory(), 105u);
        EXPECT_EQ(error.GetCode(), 25);
    }
    // The trace names the condition as written and the source file.
    EXPECT_THAT(trace.PopText(), AllOf(HasSubstr("count > 0"), HasSubstr("ErrorManager_test")));
}

TEST_F(ErrorManagerTest, HostFreesMemory)
{
    // Without a memory source nothing can be freed.
    EXPECT_FALSE(manager.FreeMemory(1));
    manager.SetMemorySource([](unsigned long long bytes) { return bytes <= 100; });
    EXPECT_TRUE(manager.FreeMemory(100));
    EXPECT_FALSE(manager.FreeMemory(101));
    // Takes the source out again, so that later tests start without one.
    manager.SetMemorySource({});
}

} // namespace
} // namespace zylcore::config
