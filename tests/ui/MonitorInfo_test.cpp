#include "zylcore/proplist/PropList.h"
#include "zylui/platform/testing/testdesk.h"
#include "zylui/ui/OS_MonitorInfo.h"

#include <gtest/gtest.h>

#include <limits>

namespace zylui::utility {

namespace {

platform::Desktop::Screen const kPrimary = {{0, 0, 1920, 1080}, {0, 0, 1920, 1040}, true, L"1"};
platform::Desktop::Screen const kRight = {
    {1920, 0, 3200, 1024}, {1920, 0, 3200, 1024}, false, L"2"};

class MonitorInfoTest : public ::testing::Test {
protected:
    MonitorInfoTest() { desk.SetScreens({kRight, kPrimary}); }

    platform::TestDesk desk;
};

} // namespace

TEST_F(MonitorInfoTest, FindsTheMonitorOfAPlace)
{
    OS_MonitorInfo const monitors(false);
    RectT<Long32> const primary(0, 0, 1920, 1040);
    RectT<Long32> const right(1920, 0, 1280, 1024);
    RectT<Long32> first;
    EXPECT_TRUE(monitors.GetMonitorRect(0, first));
    EXPECT_EQ(first, primary);
    EXPECT_FALSE(monitors.GetMonitorRect(2, first));

    EXPECT_EQ(monitors.GetMonitorRectFromPoint({1920, 0}, true), right);
    EXPECT_EQ(monitors.GetMonitorRectFromPoint({3300, 500}, true), RectT<Long32>());
    EXPECT_EQ(monitors.GetMonitorRectFromPoint({3300, 500}, false), right);
    EXPECT_EQ(monitors.GetMonitorRectFromRect({1800, 0, 200, 100}), primary);
    EXPECT_EQ(monitors.GetMonitorRectFromRect({1900, 0, 200, 100}), right);
    EXPECT_EQ(monitors.GetMonitorIDFromRect({2000, 0, 9, 9}),
        monitors.GetMonitorIDFromRect({3000, 0, 9, 9}));
    EXPECT_NE(monitors.GetMonitorIDFromRect({2000, 0, 9, 9}),
        monitors.GetMonitorIDFromRect({0, 0, 9, 9}));

    // Another monitor comes in the place of the primary one, as when a laptop is docked.
    void const* const before = monitors.GetMonitorIDFromRect({0, 0, 9, 9});
    auto other = kPrimary;
    other.name = L"3";
    desk.SetScreens({other});
    EXPECT_NE(monitors.GetMonitorIDFromRect({0, 0, 9, 9}), before);
    desk.SetScreens({kPrimary});
    EXPECT_EQ(monitors.GetMonitorIDFromRect({0, 0, 9, 9}), before);
}

TEST_F(MonitorInfoTest, BringsLostRectsBack)
{
    constexpr Long32 kLowest = std::numeric_limits<Long32>::min();
    struct {
        char const* name;
        RectT<Long32> rect;
        bool wholeRect;
        RectT<Long32> moved;
    } const cases[] = {
        {"in sight", {100, 100, 300, 200}, false, {100, 100, 300, 200}},
        {"right of all", {5000, 100, 300, 200}, false, {3100, 100, 300, 200}},
        {"its title above the screen", {100, -50, 300, 200}, false, {100, 90, 300, 200}},
        {"some of it in sight", {100, -50, 300, 200}, true, {100, -50, 300, 200}},
        {"nonsense", {kLowest, 0, 300, 200}, true, {-200, 0, 300, 200}},
    };
    OS_MonitorInfo const monitors(false);
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        RectT<Long32> rect = c.rect;
        EXPECT_EQ(monitors.EnsureRectIsVisible(&rect, c.wholeRect), c.moved != c.rect);
        EXPECT_EQ(rect, c.moved);
    }
}

TEST_F(MonitorInfoTest, KnowsAStoredLayoutAgainInAnyOrder)
{
    OS_MonitorInfo const monitors(false);
    zylcore::proplist::PropList stored;
    monitors.SaveToPropList(stored);
    desk.SetScreens({kPrimary, kRight});
    EXPECT_TRUE(monitors.Equals(stored));
    desk.SetScreens({kPrimary});
    EXPECT_FALSE(monitors.Equals(stored));
}

} // namespace zylui::utility
