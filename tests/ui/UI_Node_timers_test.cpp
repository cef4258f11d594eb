#include "support/NodeTest.h"
#include "zylui/ui/InputCapture.h"

#include <gmock/gmock.h>

namespace zylui::ui {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

class TickingView : public UI_SubView {
public:
    bool UI_DoTimerNotify(Long32 id) override
    {
        ticks.push_back(id);
        return handles;
    }

    std::vector<Long32> ticks;
    bool handles = true;
};

class UI_NodeTimersTest : public NodeTest {
protected:
    TestWindow window;
    boost::intrusive_ptr<TickingView> view = Add<TickingView>(window, {0, 0, 10, 10});
};

} // namespace

TEST_F(UI_NodeTimersTest, TickUntilRemoved)
{
    view->UI_InstallTimer(0.1f, 7);
    desk.Advance(250);
    EXPECT_THAT(view->ticks, ElementsAre(7, 7));
    view->UI_InstallTimer(1, 7); // in place of the first
    desk.Advance(900);
    EXPECT_EQ(view->ticks.size(), 2u);
    desk.Advance(200);
    EXPECT_EQ(view->ticks.size(), 3u);
    EXPECT_TRUE(view->UI_RemoveTimer(7));
    EXPECT_FALSE(view->UI_RemoveTimer(7));
    desk.Advance(2000);
    EXPECT_EQ(view->ticks.size(), 3u);
}

TEST_F(UI_NodeTimersTest, EndWhenNoOneHandlesThem)
{
    view->handles = false;
    view->UI_InstallTimer(0.1f, 7);
    desk.Advance(500);
    EXPECT_THAT(view->ticks, ElementsAre(7));
}

TEST_F(UI_NodeTimersTest, EndWhenTheirNodeLeavesTheWindow)
{
    view->UI_InstallTimer(0.1f, 7);
    window.ChildRemove(view);
    desk.Advance(500);
    EXPECT_THAT(view->ticks, IsEmpty());
    view->UI_InstallTimer(0.1f, 7); // has no window to run it
    EXPECT_FALSE(view->UI_RemoveTimer(7));

    window.ChildPushBack(view);
    view->UI_InstallTimer(0.1f, 7);
    window.ChildRemove(view);
    view = nullptr;
    desk.Advance(500); // nothing ticks for a dead node
}

TEST_F(UI_NodeTimersTest, GoToTheCaptureOfTheirNodeFirst)
{
    struct TickingCapture : InputCapture {
        using InputCapture::InputCapture;
        bool DoTimerNotify(Long32) override { return ++ticks > 0; }
        int ticks = 0;
    };
    boost::intrusive_ptr<TickingCapture> const capture(new TickingCapture(view, MakePress()));
    manager.BeginInputCapture(capture);
    view->UI_InstallTimer(0.1f, 7);
    desk.Advance(150);
    EXPECT_EQ(capture->ticks, 1);
    EXPECT_THAT(view->ticks, IsEmpty());
    manager.EndInputCapture(false);
    desk.Advance(100);
    EXPECT_THAT(view->ticks, ElementsAre(7));
}

} // namespace zylui::ui
