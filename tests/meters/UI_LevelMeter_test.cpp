/*
 * Checks a level meter through its calls, through pictures of the screen and through simulated
 * mouse input. Amplitudes go in and come back as a share of a 48 dB scale, which rises at once and
 * falls by a fixed step per call. The picture has to follow the state at several scales, and the
 * tip has to follow the pointer. The fixture gives each test a meter of its own, but within a test
 * the rows of a table run in order on that one meter, so what a row expects can depend on the rows
 * before it.
 */
#include "zylui/meters/UI_LevelMeter.h"

#include "support/ControlTest.h"
#include "zylui/ui/UI_ToolTipManager.h"

#include <cmath>
#include <limits>

namespace zylui::controls {

using ::testing::ElementsAre;

namespace {

constexpr float kInfinity = std::numeric_limits<float>::infinity();

class LevelMeterTest : public ControlTest {
protected:
    // The rectangle is left, top, width and height, so the meter starts out vertical, 16 wide and
    // 100 high.
    boost::intrusive_ptr<UI_LevelMeter> meter = Show(new UI_LevelMeter, {10, 10, 16, 100});
};

} // namespace

TEST_F(LevelMeterTest, LevelsRiseAtOnceAndFallSlowly)
{
    // The level is 1 + 20 * log10(amplitude) / 48, kept between 0 and 1: 0.5 is -6.02 dB and gives
    // 1 - 6.02 / 48 = 0.8746, while 7 stops at 1. The next three rows count as silence and take
    // off 1/60 each, down to 0.95. The last row rises at once, since 0.9809 is higher.
    struct {
        float amplitude, level;
    } const cases[] = {
        {0.5f, 0.8746f},
        {7, 1},
        {0, 1 - 1 / 60.f},
        {NAN, 1 - 2 / 60.f},
        {-kInfinity, 1 - 3 / 60.f},
        {0.9f, 0.9809f},
    };
    for (auto const& c : cases) {
        meter->SetLevel(c.amplitude);
        EXPECT_NEAR(meter->GetLevel(), c.level, 1e-4) << c.amplitude;
    }
    // From 0.9809 the bottom is reached in 59 steps of 1/60, so the last call also shows that the
    // level stops at exactly 0.
    for (int i = 0; i < 60; ++i)
        meter->SetLevel(0);
    EXPECT_EQ(meter->GetLevel(), 0);
}

TEST_F(LevelMeterTest, RatesThatMakeNoSenseAreRefused)
{
    // 24 / 50 = 0.48 dB per call is 0.01 of the 48 dB scale, hence 0.99 after one fall. The
    // refused calls below must leave this pair as it is.
    meter->SetFallbackAndUpdateRate(24, 50);
    for (float const rate : {0.f, -1.f, NAN, kInfinity})
        meter->SetFallbackAndUpdateRate(24, rate);
    for (float const fallback : {-1.f, NAN, kInfinity})
        meter->SetFallbackAndUpdateRate(fallback, 50);
    meter->SetLevel(1);
    meter->SetLevel(0);
    EXPECT_FLOAT_EQ(meter->GetLevel(), 0.99f);
}

// Each step starts from the state that the one before left behind.
TEST_F(LevelMeterTest, EveryChangeShows)
{
    struct {
        char const* name;
        std::function<void(UI_LevelMeter&)> change;
    } const steps[] = {
        {"level", [](auto& m) { m.SetLevel(0.5f); }},
        {"clip", [](auto& m) { m.SetPeakClipped(true); }},
        {"smaller",
            [](auto& m) {
                m.UI_SetLocalRectF({10, 10, 16, 60});
            }},
        {"full", [](auto& m) { m.SetLevel(1); }},
        {"reset", [](auto& m) { m.Reset(); }},
        {"the same level again", [](auto& m) { m.SetLevel(1); }},
        {"horizontal",
            [](auto& m) {
                m.SetOrientation(false);
                m.UI_SetLocalRectF({10, 10, 150, 16});
            }},
        {"fall",
            [](auto& m) {
                for (int i = 0; i < 5; ++i)
                    m.SetLevel(0);
            }},
        {"clip light out", [](auto& m) { m.SetPeakClipped(false); }},
        {"no clip light", [](auto& m) { m.SetShowClipIndicator(false); }},
        {"caution", [](auto& m) { m.SetCautionThreshold(0.2f); }},
    };
    for (float const scale : {1.f, 1.5f, 2.f}) {
        SetScale(*meter, scale);
        // The pass before left the meter horizontal, without its clip light and with a caution
        // threshold of 0.2, so these are put back for the next scale.
        meter->Reset();
        meter->UI_SetLocalRectF({10, 10, 16, 100});
        meter->SetOrientation(true);
        meter->SetShowClipIndicator(true);
        meter->SetCautionThreshold(0.6f);
        for (auto const& step : steps) {
            SCOPED_TRACE(step.name);
            auto const before = GetPicture();
            step.change(*meter);
            EXPECT_NE(GetPicture(), before);
            EXPECT_TRUE(IsUpToDate());
        }
    }
}

TEST_F(LevelMeterTest, APressPutsTheClipLightOutAndMayRemoveTheMeter)
{
    // The light has to be out before the callback runs. The callback takes the meter from its
    // parent and drops the fixture's reference, so the click must keep the meter alive until it is
    // handled, and the member is null afterwards.
    meter->SetClipIndicatorResetCallback(
        Callback([this](boost::intrusive_ptr<UI_LevelMeter> const& clicked) {
            heard.push_back(clicked->IsPeakClipped() ? "lit" : "out");
            content->ChildRemove(clicked);
            meter = nullptr;
        }));
    meter->SetPeakClipped(true);
    Click(*meter);
    EXPECT_THAT(heard, ElementsAre("out"));
}

TEST_F(LevelMeterTest, ContextClicksGoToTheOwner)
{
    auto const point = OnScreen(*meter, {5, 5});
    meter->SetPeakClipped(true);
    desk.Click(point, 1, VK_RBUTTON);
    // This handler is set but default-constructed. Neither the click before it, with no handler at
    // all, nor the one after it may be heard, and no right click may put the clip light out.
    meter->SetContextMenuHandlerCallback(
        boost::make_shared<UI_LevelMeter::ContextMenuHandler::element_type>());
    desk.Click(point, 1, VK_RBUTTON);
    meter->SetContextMenuHandlerCallback(
        Callback([this](auto const&, ui::MouseEvent const&) { heard.push_back("menu"); }));
    desk.Click(point, 1, VK_RBUTTON);
    EXPECT_THAT(heard, ElementsAre("menu"));
    EXPECT_TRUE(meter->IsPeakClipped());
}

TEST_F(LevelMeterTest, TheTipTellsTheDecibelsUnderThePointer)
{
    // The tips fit a 48 dB scale beside the clip light. Upright it is 95 units long and starts at
    // y = 5: (53 - 5) / 95 * 48 = 24.25 dB below the top. Lying down it is 96 units long and
    // starts at the left: -48 + 24 / 96 * 48 = -36 dB.
    struct {
        bool vertical;
        PointT<float> point;
        wchar_t const* tip;
    } const cases[] = {
        {true, {5, 1}, L"Over"},
        {true, {5, 5}, L"0.00 dB"},
        {true, {5, 53}, L"-24.25 dB"},
        {false, {0, 5}, L"-48.00 dB"},
        {false, {24, 5}, L"-36.00 dB"},
        {false, {98, 5}, L"Over"},
    };
    for (auto const& c : cases) {
        meter->SetOrientation(c.vertical);
        meter->UI_SetLocalRectF(
            c.vertical ? RectT<float>(10, 10, 16, 100) : RectT<float>(10, 10, 100, 16));
        MoveTo(*meter, {1, 9});
        MoveTo(*meter, c.point);
        EXPECT_EQ(meter->UI_GetToolTip(), c.tip);
    }
}

TEST_F(LevelMeterTest, TheTipGoesWhenItsDecibelsAreNoLongerThoseUnderThePointer)
{
    // These run one after another without undoing anything, so the meter stays horizontal after
    // the first. The last moves the pointer to x = 50, outside the width of 16.
    std::function<void()> const changes[] = {
        [this] { meter->SetOrientation(false); },
        [this] { meter->SetClipIndicatorSize(10); },
        [this] {
            meter->UI_SetLocalRectF({10, 10, 16, 90});
        },
        [this] {
            MoveTo(*meter, {50, 50});
        },
    };
    for (auto const& change : changes) {
        MoveTo(*meter, {5, 52});
        MoveTo(*meter, {5, 50});
        desk.Advance(1000);
        EXPECT_TRUE(manager.GetToolTipManager()->OwnerOfDisplayedTip(meter.get()));
        change();
        EXPECT_FALSE(manager.GetToolTipManager()->OwnerOfDisplayedTip(meter.get()));
        EXPECT_EQ(meter->UI_GetToolTip(), L"");
    }
}

// Readers call a meter by its tip.
TEST_F(LevelMeterTest, TheTipOfItsOwnerIsBackWhenTheMouseIsGone)
{
    meter->UI_SetToolTip(L"Left channel");
    MoveTo(*meter, {5, 52});
    EXPECT_NE(meter->UI_GetToolTip(), L"Left channel");
    MoveTo(*meter, {50, 50});
    // Changed only after the pointer has left, to show that such a change does not cost the
    // owner's tip either.
    meter->SetWarningThreshold(0.9f);
    EXPECT_EQ(meter->UI_GetToolTip(), L"Left channel");
}

} // namespace zylui::controls
