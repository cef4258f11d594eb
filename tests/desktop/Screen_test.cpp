#include "RealDeskTest.h"

namespace {

using ScreenTest = RealDeskTest;

TEST_F(ScreenTest, AChangedResolutionIsNoticed)
{
    EXPECT_EQ(GetSystemMetrics(SM_CXSCREEN), 1280);
    Run("xrandr --newmode small 60 1000 1010 1020 1100 700 710 720 800 && xrandr --addmode screen"
        " small && xrandr --output screen --mode small");
    EXPECT_TRUE(Await([] { return GetSystemMetrics(SM_CXSCREEN) == 1000; }));
    Run("xrandr --output screen --mode 1280x1024");
    EXPECT_TRUE(Await([] { return GetSystemMetrics(SM_CXSCREEN) == 1280; }));
}

} // namespace
