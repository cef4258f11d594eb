/*
 * Follows timers of nodes from installation to their end, on the clock of the test desk.
 * UI_InstallTimer takes seconds and desk.Advance milliseconds, so an interval of 0.1 ticks twice
 * in 250. A timer belongs to a node and an id, and runs while the node is in an open window. It
 * ends when it is removed or when its tick is answered with false, which the recording view does
 * on request.
 */
#include "support/NodeTest.h"
#include "zylui/ui/InputCapture.h"

#include <gmock/gmock.h>

#include <cmath>
#include <functional>

namespace zylui::ui {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

class TickingView : public UI_SubView {
public:
    bool UI_DoTimerNotify(Long32 id) override
    {
        ticks.push_back(id);
        // The tick is recorded first, so atTick sees a count that includes it.
        if (atTick)
            atTick();
        return handles;
    }

    std::function<void()> atTick;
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
    // Left running, the first timer would tick within the next 900 ms; the new one is due at 1000.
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

TEST_F(UI_NodeTimersTest, GoOnInTheNextWindow)
{
    auto const panel = Add(window, {0, 0, 100, 100});
    panel->ChildPushBack(view);
    view->UI_InstallTimer(0.1f, 7);
    view->UI_InstallTimer(0.1f, 8);
    window.ChildRemove(panel);
    desk.Advance(500);
    EXPECT_THAT(view->ticks, IsEmpty());
    EXPECT_TRUE(view->UI_RemoveTimer(8));
    // This one is not kept at all, unlike timer 7, which was installed under a window and waits
    // for the next.
    view->UI_InstallTimer(0.1f, 9); // has no window to run it
    EXPECT_FALSE(view->UI_RemoveTimer(9));

    TestWindow other;
    other.ChildPushBack(panel);
    desk.Advance(150);
    EXPECT_THAT(view->ticks, ElementsAre(7));

    other.ChildRemove(panel);
    panel->DeleteChildren();
    view = nullptr;
    other.ChildPushBack(panel);
    desk.Advance(500); // nothing ticks for a dead node
}

TEST_F(UI_NodeTimersTest, RunInAWindowThatOpensLaterOrAgain)
{
    // Has no native window yet, but having it above the view is enough for the timer to be kept.
    // Creating the window starts it, the second time too, without another install.
    OS_Window late;
    late.ChildPushBack(view);
    view->UI_InstallTimer(0.1f, 7);
    for (char const* const when : {"later", "again"}) {
        view->ticks.clear();
        late.UI_CreateWindow(L"", nullptr, {500, 0, 100, 100}, WS_POPUP, 0);
        desk.Advance(250);
        EXPECT_THAT(view->ticks, ElementsAre(7, 7)) << when;
        DestroyWindow(late.GetPlatformWindow());
    }
}

TEST_F(UI_NodeTimersTest, MayBeginAnewInTheirTick)
{
    view->atTick = [&] {
        if (view->ticks.size() < 3)
            view->UI_InstallTimer(0.2f, 7);
    };
    // A tick answered with false ends its timer but not the one just begun under the same id.
    // Ticks come at 100, 300 and 500 ms, and the third begins none.
    view->handles = false;
    view->UI_InstallTimer(0.1f, 7);
    desk.Advance(2000);
    EXPECT_THAT(view->ticks, ElementsAre(7, 7, 7));
}

// Leaving the window gives a view its own theme back.
TEST_F(UI_NodeTimersTest, DoNotOutliveAViewThatBeginsOneOnItsWayOut)
{
    struct Animated : UI_SubView {
        void UI_ThemeUpdated(Flags<ULong32>) override { UI_InstallTimer(0.1f, 1); }
    };
    auto const panel = Add(window, {0, 0, 100, 100});
    // Leaves the window along with the panel and is destroyed later, while the next one is
    // destroyed as it leaves.
    Add<Animated>(*panel, {0, 0, 10, 10});
    Add<Animated>(window, {0, 0, 10, 10});
    window.DeleteChildren();
    panel->DeleteChildren();
    desk.Advance(500);
}

TEST_F(UI_NodeTimersTest, TakeAnyInterval)
{
    constexpr float kDay = 24 * 60 * 60;
    // Windows timers tick every 10 ms at best, hence 100 a second. 50 days are 4,320,000,000 ms,
    // more than 32 bits hold, so long intervals need a limit before they are converted.
    struct {
        float seconds;
        std::size_t ticksInASecond;
    } const cases[] = {
        {0, 100},
        {-1, 100},
        {std::nanf(""), 100}, // as often as the system can
        {50 * kDay, 0},
        {1e10f, 0},
        {INFINITY, 0},
    };
    for (auto const& c : cases) {
        view->ticks.clear();
        view->UI_InstallTimer(c.seconds, 7);
        desk.Advance(1000);
        EXPECT_EQ(view->ticks.size(), c.ticksInASecond) << c.seconds;
    }
}

TEST_F(UI_NodeTimersTest, GoToTheCaptureOfTheirNodeFirst)
{
    struct TickingCapture : InputCapture {
        using InputCapture::InputCapture;
        // Answers true, so the timer goes on and the view is not asked.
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
