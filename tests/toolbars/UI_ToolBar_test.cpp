#include "support/ToolBarTest.h"

namespace zylui::controls {

using ::testing::ElementsAre;

TEST_F(ToolBarTest, ToolsActOnThePress)
{
    Fill("ABC");
    EXPECT_EQ(GetShown(), "ABC");
    MoveTo(GetView('B'), {5, 5});
    desk.Hold(VK_LBUTTON);
    EXPECT_THAT(TakeHeard(), ElementsAre("B"));
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(TakeHeard(), ElementsAre());
}

} // namespace zylui::controls
