/*
 * Drives the tool tip manager on a test desk whose clock, pointer and screens the tests set
 * themselves. They follow a tip through its life: the delay before it comes, the time it stays,
 * the suspensions that keep it away, and the place it takes beside the pointer, its owner and the
 * screen's edges. Tests of placement find the tip's window with GetTopWindow(nullptr), so they
 * need the tip to be the topmost window at that moment.
 */
#include "support/NodeTest.h"
#include "support/RaisedCode.h"
#include "zylui/ui/UI_ToolTipManager.h"

#include <optional>

namespace zylui::ui {

namespace {

class UI_ToolTipManagerTest : public NodeTest {
protected:
    UI_ToolTipManagerTest()
    {
        window.UI_Show(true);
        window.UI_Activate();
    }

    void Display() { tips.DisplayTip(L"a tip", view.get(), 0); }
    bool IsDisplayed() const { return tips.OwnerOfDisplayedTip(view.get()); }

    UI_ToolTipManager& tips = *manager.GetToolTipManager();
    TestWindow window{{1800, 900, 120, 140}};
    boost::intrusive_ptr<UI_SubView> view = Add(window, {0, 0, 120, 140});
};

} // namespace

TEST_F(UI_ToolTipManagerTest, TheNextTipComesAtOnceForAWhile)
{
    EXPECT_EQ(tips.GetDisplayDelay(), 0.75f);
    Display();
    desk.Advance(1000);
    // The time without a delay runs from here: 300 ms later it still holds, after 400 ms it is
    // over.
    tips.DisposeTip();
    desk.Advance(300);
    EXPECT_EQ(tips.GetDisplayDelay(), 0);
    desk.Advance(100);
    EXPECT_EQ(tips.GetDisplayDelay(), 0.75f);
}

TEST_F(UI_ToolTipManagerTest, LongerTextsStayLonger)
{
    // The limits belong to the shorter time: 50 characters still get 5 seconds, the 51st makes it
    // 10.
    struct {
        std::size_t length;
        float seconds;
    } const cases[] = {{50, 5}, {51, 10}, {100, 10}, {101, 20}};
    for (auto const& c : cases)
        EXPECT_EQ(tips.GetDisplayTime(UTF16String(c.length, L'x')), c.seconds) << c.length;
}

TEST_F(UI_ToolTipManagerTest, ShowsNothingUntilTheLastSuspensionEnds)
{
    Display();
    // Beginning a suspension also takes away the tip that is displayed. The optional lets the test
    // choose when it ends.
    std::optional<UI_SuspendToolTips> outer(std::in_place);
    EXPECT_FALSE(IsDisplayed());
    {
        // Ends at the brace while the outer one goes on, so tips must stay suspended.
        UI_SuspendToolTips const inner;
    }
    Display();
    EXPECT_FALSE(IsDisplayed());
    outer.reset();
    Display();
    EXPECT_TRUE(IsDisplayed());
    desk.SwitchAway();
    EXPECT_FALSE(IsDisplayed());
}

TEST(UI_SuspendToolTips, BegunBeforeThereWereTipsItGivesNothingBack)
{
    // Does without the fixture, because the suspension has to be older than the node manager.
    platform::TestDesk const desk;
    utility::StartupShutdownGdiPlus const gdiplus;
    std::optional<UI_SuspendToolTips> early(std::in_place);
    TestNodeManager const manager;
    // Ends after the manager was made, which never counted its beginning. The tips must stay
    // enabled all the same.
    early.reset();
    EXPECT_TRUE(manager.GetToolTipManager()->GetTipsEnabled());
}

TEST_F(UI_ToolTipManagerTest, FitsOnTheScreenBesideThePointer)
{
    desk.MoveTo({1910, 1030});
    Display();
    HWND const tip = GetTopWindow(nullptr);
    ASSERT_TRUE(IsWindowVisible(tip));
    RectT<Long32> const place = OS_Window::UI_GetGlobalStructureRect(tip);
    // The tip is pushed left to end at 1920, and ends 6 pixels above the pointer at 1030.
    EXPECT_EQ(place.GetBottomRight(), PointT<Long32>(1920, 1024));
}

TEST_F(UI_ToolTipManagerTest, ALongTipIsSeenFromItsBeginning)
{
    UTF16String files; // that fit on the screen, but neither above nor below the pointer
    for (int i = 1; i <= 50; ++i)
        files += L"Scene " + std::to_wstring(i) + L".mov\n";
    // The other screen is wider.
    desk.SetScreens({{{0, 0, 1280, 1080}, {0, 0, 1280, 1080}, true, L""},
        {{1280, 0, 3200, 1080}, {1280, 0, 3200, 1080}, false, L""}});
    desk.MoveTo({600, 540});
    // One text is too high for either side of the pointer, the other is a single long word without
    // a place to break.
    for (UTF16String const& text : {files, UTF16String(400, L'm')}) {
        tips.DisplayTip(text, view.get(), 0);
        RectT<Long32> const place = OS_Window::UI_GetGlobalStructureRect(GetTopWindow(nullptr));
        EXPECT_GE(std::min(place.Left(), place.Top()), 0);
        // Room on the second screen, which goes on to 3200, does not count.
        EXPECT_LE(place.Right(), 1280);
        EXPECT_LE(place.Bottom(), 1080);
    }
}

TEST_F(UI_ToolTipManagerTest, ATipAtAFixedPlaceStaysClearOfTheCursor)
{
    desk.MoveTo({1000, 500});
    auto const showAt = [&](PointT<float> const& place) {
        auto const tip = CreateUI_ToolTip(L"a tip", view.get(), place, 0);
        // The place is read while `tip` still holds the tip. The reference goes on return, before
        // the next call.
        return OS_Window::UI_GetGlobalStructureRect(GetTopWindow(nullptr)).GetOrigin();
    };
    EXPECT_EQ(showAt({300.4f, 200.6f}), PointT<Long32>(300, 201));
    // Only 2 pixels from the pointer at 500, so the tip moves down but keeps its x.
    PointT<Long32> const moved = showAt({1002, 502});
    EXPECT_EQ(moved.x, 1002);
    EXPECT_GT(moved.y, 510);
}

TEST_F(UI_ToolTipManagerTest, ATipLeavesItsOwnerInSightWhereThatWantsIt)
{
    // The pointer is at {210, 110}, and a tip's usual place is 20 below it, at {210, 130}. The
    // wide owner ends at 100 + 60 = 160, so the tip starts there; the high one ends at 200 + 60 =
    // 260, so the tip goes to its right. The small one ends at 120 and is clear already.
    struct {
        char const* name;
        PointT<Long32> owner; // its size at {200, 100}
        PointT<Long32> tip;
    } const cases[] = {
        {"below a wide one", {300, 60}, {210, 160}},
        {"on the right of a high one", {60, 300}, {260, 130}},
        {"where it always is, clear of a small one", {100, 20}, {210, 130}},
    };
    TestWindow owner{{200, 100, 10, 10}};
    owner.UI_SetToolTipAvoidsBounds(true);
    desk.MoveTo({210, 110});
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        owner.UI_SetGlobalStructureRect({{200, 100}, c.owner});
        auto const tip = CreateUI_ToolTip(L"a tip", &owner, 0);
        EXPECT_EQ(OS_Window::UI_GetGlobalStructureRect(GetTopWindow(nullptr)).GetOrigin(), c.tip);
    }
}

TEST_F(UI_ToolTipManagerTest, ATextIsShownAnewAfterATipOfAnotherKind)
{
    struct Swatch : UI_ToolTip { // of the colour under the pointer
        explicit Swatch(UI_Node const* owner)
            : UI_ToolTip(L"", owner, 0)
        {
        }
        // A displayed tip of this kind must not be reused for a plain text.
        void UpdateTooltipText(UTF16String const&) override { ADD_FAILURE(); }
    };
    view->UI_SetLocalRectF({0, 0, 50, 50});
    desk.MoveTo({1000, 500});
    // The second one is a text tip, but at a fixed place that the next text must not inherit.
    boost::intrusive_ptr<UI_ToolTip> const others[] = {
        new Swatch(view.get()), CreateUI_ToolTip(L"-6 dB", view.get(), {300, 200}, 0)};
    for (auto const& other : others) {
        tips.DisplayTip(other);
        Display();
        EXPECT_EQ(OS_Window::UI_GetGlobalStructureRect(GetTopWindow(nullptr)).GetOrigin(),
            PointT<Long32>(1000, 520));
    }
}

TEST_F(UI_ToolTipManagerTest, ANewTextHasItsOwnTime)
{
    view->UI_SetToolTip(L"Gain", 0);
    desk.MoveTo({1810, 910});
    // The tip comes after 0.75 seconds and, with 5 seconds for a short text, would go at 5.75.
    desk.Advance(5000);
    ASSERT_TRUE(IsDisplayed());
    Display();
    // Now at 7 seconds, past the first tip's end, but the new text has its time until 10.
    desk.Advance(2000);
    EXPECT_TRUE(IsDisplayed());
}

TEST_F(UI_ToolTipManagerTest, ATipNeedsAnOwnerInAWindow)
{
    boost::intrusive_ptr<UI_SubView> const lost(new UI_SubView);
    // Neither no owner nor one outside a window will do. The cast gives both elements one type,
    // which the list needs.
    for (UI_Node const* const owner : {static_cast<UI_SubView*>(nullptr), lost.get()}) {
        EXPECT_NE(RaisedCode([&] { tips.DisplayTip(L"a tip", owner, 0); }), 0);
        EXPECT_FALSE(tips.OwnerOfDisplayedTip(owner));
    }
}

} // namespace zylui::ui
