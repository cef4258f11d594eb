/*
 * Checks time differences in seconds, for the current time and for the times of window messages,
 * on a clock that the test desk advances.
 */
#include "support/PlainWindow.h"
#include "zylui/utility/OS_Time.h"

#include <gtest/gtest.h>

namespace zylui::utility {
namespace {

TEST(OS_TimeTest, DifferencesAreSeconds)
{
    platform::TestDesk desk;
    EXPECT_FALSE(IsTimeValid(OS_Time()));
    auto const start = CurrentTime();
    EXPECT_TRUE(IsTimeValid(start));
    desk.Advance(1500);
    EXPECT_NEAR(CurrentTime() - start, 1.5, 1e-4);
    EXPECT_NEAR(start - CurrentTime(), -1.5, 1e-4);
}

TEST(OS_TimeTest, MessageTimesWrapAroundTheClock)
{
    PlainWindow window;
    // The last message time changes when a message is retrieved, so each reading posts one and
    // takes it out.
    auto const getMessageTime = [&] {
        PostMessageW(window, WM_APP, 0, 0);
        MSG message;
        PeekMessageW(&message, window, WM_APP, WM_APP, PM_REMOVE);
        return OS_Time::GetLastMessageTime();
    };
    auto const earlier = getMessageTime();
    window.desk.Advance(1000);
    auto const later = getMessageTime();
    EXPECT_DOUBLE_EQ(later - earlier, 1.0);
    // Message times are 32-bit milliseconds, so going back one second reads as nearly a full turn
    // of 2^32 ms, not as -1.
    EXPECT_DOUBLE_EQ(earlier - later, (4294967296.0 - 1000) * 0.001);
}

} // namespace
} // namespace zylui::utility
