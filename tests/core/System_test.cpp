/*
 * Checks small system services against a simulated desktop, so that no browser opens and no real
 * time has to pass. The fixture switches to that desktop, and the tests then set its version or
 * clock, or read from it which addresses were opened. Looking up functions is the exception, as it
 * works on the modules loaded in the test program.
 */
#include "zylcore/system/System.h"

#include "platform/desktop/headless.h"
#include "zylcore/system/HighPrecisionTime.h"
#include "zylui/platform/desktop/settings.h"
#include "zylui/platform/platform.h"

#include <gtest/gtest.h>

#include <unistd.h>

namespace zylcore::utility {
namespace {

class SystemTest : public testing::Test {
protected:
    static platform::HeadlessDesktop& GetDesktop()
    {
        // Has to come before the cast, which relies on the current desktop being the headless one.
        platform::UseHeadlessDesktop();
        return static_cast<platform::HeadlessDesktop&>(platform::Desktop::Get());
    }

    platform::HeadlessDesktop& desktop = GetDesktop();
};

TEST_F(SystemTest, BrowserIsGivenWebAddressesOnly)
{
    struct {
        UTF16String text, opened;
    } const cases[] = {
        {L"https://a.example/?q=x y", L"https://a.example/?q=x y"},
        {L"HTTP://a.example", L"HTTP://a.example"},
        {L"a.example:80/b", L"http://a.example:80/b"},
        {L"/usr/bin/program", L"http:///usr/bin/program"},
        {L"--option", L"http://--option"},
        {L"file:///usr/bin/program", L""},
        {L"://a.example", L""},
        {L"", L""},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(testing::PrintToString(c.text));
        desktop.scene.openedAddresses.clear();
        EXPECT_EQ(OpenURLInDefaultBrowser(c.text), !c.opened.empty());
        auto const& opened = desktop.scene.openedAddresses;
        EXPECT_EQ(opened.empty() ? L"" : opened.front(), c.opened);
    }
}

TEST_F(SystemTest, VersionsAreComparedMajorNumberFirst)
{
    auto& settings = platform::GetSystemSettings();
    // Version 10.0 has a smaller minor number than 6.2, so comparing the minor numbers regardless
    // of the major ones would take it for older.
    auto const isAtLeast8 = [&](DWORD major, DWORD minor) {
        settings.majorVersion = major;
        settings.minorVersion = minor;
        return IsRunningWindows8OrAbove();
    };
    EXPECT_FALSE(isAtLeast8(6, 1));
    EXPECT_TRUE(isAtLeast8(6, 2));
    EXPECT_TRUE(isAtLeast8(10, 0));
}

TEST_F(SystemTest, FunctionsAreFoundInTheirOwnModuleOnly)
{
    // Finds the module that contains a function from the address of that function, so no file name
    // is needed.
    auto const getModule = [](auto* function) {
        HMODULE module = nullptr;
        GetModuleHandleExW(
            GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS, reinterpret_cast<LPCWSTR>(function), &module);
        return module;
    };
    auto* const runtime = getModule(&getpid);
    EXPECT_EQ(GetFunctionPointerFromModule(runtime, "getpid"), reinterpret_cast<void*>(&getpid));
    EXPECT_EQ(GetFunctionPointerFromModule(runtime, "getmoon"), nullptr);

    // This module does not define getpid, although the program can call it. A lookup must not go
    // on to other modules, nor treat null as the whole program.
    auto* const user = getModule(&IsRunningWindows8OrAbove);
    EXPECT_EQ(GetFunctionPointerFromModule(user, "getpid"), nullptr);
    EXPECT_EQ(GetFunctionPointerFromModule(nullptr, "getpid"), nullptr);
}

TEST_F(SystemTest, ElapsedTimeFollowsTheDesktopsClock)
{
    // With the clock held, only the 250 milliseconds added below lie between the two readings.
    desktop.HoldClock();
    auto const then = HighPrecisionTime::GetTickCount();
    desktop.AdvanceClock(250);
    auto const now = HighPrecisionTime::GetTickCount();
    EXPECT_NEAR(HighPrecisionTime::GetElapsedMilliseconds(now, then), 250, 0.1);
}

} // namespace
} // namespace zylcore::utility
