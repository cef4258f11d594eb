/*
 * Drives a level meter view in a test window and checks what it shows: the layout of its bars, how
 * levels and markers move with time, its colours, and that each change repaints enough. A test
 * sets levels or options, moves the desk's clock where time matters, then reads the values handed
 * to the drawing code or the pixels of the window. The view reaches the fixture with one meter of
 * two channels, already arranged. Levels are given as amplitudes and painted as a share of the
 * decibel scale, so 0.1, which is -20 dB, fills two thirds of a scale from -60 to 0.
 */
#include "zylui/meters/UI_LevelMeterView.h"

#include "support/ControlTest.h"
#include "support/RecordingSurface.h"

#include <cmath>
#include <limits>

namespace zylui::controls {

using ::testing::Contains;
using ::testing::ElementsAre;
using ::testing::FloatNear;
using ::testing::HasSubstr;
using ::testing::Pointwise;

namespace {

constexpr auto kPlain = UI_LevelMeterView::LevelMeterType();

// Tells what it paints.
class PaintedMeters : public UI_LevelMeterView {
public:
    PaintedMeters()
        : UI_LevelMeterView(2, kVertical, kPlain, L"")
    {
    }

    // Mutable because drawing is const. With several meters in the view it holds the one that was
    // drawn last.
    mutable LevelMeterProperty painted;

protected:
    void DrawMeterValues(drawbot::Drawbot* drawbot, LevelMeterProperty const& meter) const override
    {
        painted = meter;
        UI_LevelMeterView::DrawMeterValues(drawbot, meter);
    }
};

class LevelMeterViewTest : public ControlTest {
protected:
    // Invalidates everything first, so that the meter is drawn even if nothing has changed. The
    // reference is to the view's own record, which the next paint overwrites; copy what has to
    // outlast it.
    UI_LevelMeterView::LevelMeterProperty const& Paint()
    {
        view->UI_InvalidateAll();
        desk.Run();
        return view->painted;
    }

    // As it was painted at the middle of the first bar
    std::uint32_t GetColorAt(float position)
    {
        // Position 0 is the bottom of the bar and 1 its top. The bar is relative to the view, so
        // the view's origin is added to get a place in the screenshot. In a bar 177 high, 0.3 lies
        // 53 pixels above the bottom.
        unsigned long const id = firstID;
        RectT<float> const bar = view->GetMeterRect(id, 0);
        auto const shot = desk.GetScreenshot(window.GetPlatformWindow());
        PointT<float> const origin = view->UI_GetLocalRectF(true).GetOrigin();
        return shot.At(static_cast<int>(origin.x + bar.GetCenter().x),
            static_cast<int>(origin.y + bar.Bottom() - position * bar.Height()));
    }

    boost::intrusive_ptr<PaintedMeters> view = Show(new PaintedMeters, {10, 10, 80, 200});
    // Must stay declared after view: members are initialised in the order of their declaration,
    // and this uses it. The meters that the view already has are dropped so that the tests know
    // the ID of the only one.
    unsigned long firstID = [this] {
        view->RemoveAllMeters();
        unsigned long const id = view->AddMeter(2, kPlain, L"");
        view->ArrangeMeters();
        return id;
    }();
};

} // namespace

TEST_F(LevelMeterViewTest, LevelsRiseAtOnceAndFallSlowly)
{
    // The rows build on each other, as the view keeps its level between them. A fall covers 15% of
    // the remaining way in 40 ms: from 1 towards 2/3 that is 0.05, which gives 0.95, and then
    // 0.0425, which gives 0.9075. Silence takes off 0.1 in 40 ms instead, so 200 ms lead from
    // 0.9075 to 0.4075. An amplitude of 0.0005 is -66 dB, below the scale, and 2 is 6 dB above its
    // end.
    struct {
        char const* name;
        int milliseconds;
        float amplitude, level;
    } const cases[] = {
        {"the first one without smoothing", 0, 0.1f, 2 / 3.f},
        {"rises at once", 40, 1, 1},
        {"falls by a part of the way", 40, 0.1f, 0.95f},
        {"and again", 40, 0.1f, 0.9075f},
        {"no sound falls through the scale in 400 ms", 200, 0, 0.4075f},
        {"as does what is no number", 40, NAN, 0.3075f},
        {"never below the scale", 1000, -1, 0},
        {"too quiet for the scale", 40, 0.0005f, 0},
        {"louder than full", 40, 2, 1},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        desk.Advance(c.milliseconds);
        view->SetLevel(c.amplitude, true);
        EXPECT_THAT(Paint().mLevels, Pointwise(FloatNear(1e-4f), {c.level, c.level}));
    }
}

TEST_F(LevelMeterViewTest, TooFewLevelsChangeNothingButTheTime)
{
    view->SetLevel(1, true);
    desk.Advance(200);
    // One level for two channels: the call is turned down as a whole, yet the clock for the next
    // fall starts here.
    view->SetLevel(std::vector<float>{0}, true);
    EXPECT_THAT(Paint().mLevels, ElementsAre(1, 1));
    desk.Advance(40);
    view->SetLevel(0, true);
    // Only the last 40 ms count, which take off 0.1. Counted from the first call it would be 240
    // ms, and the level would be 0.4.
    EXPECT_THAT(Paint().mLevels, Pointwise(FloatNear(1e-4f), {0.9f, 0.9f}));
}

TEST_F(LevelMeterViewTest, MarkersKeepTheExtremesForTwoSeconds)
{
    // Each call comes 500 ms after the one before, so the five calls below span two seconds.
    auto const set = [this](float amplitude) {
        desk.Advance(500);
        view->SetLevel(amplitude, true);
        auto const& painted = Paint();
        return std::pair(painted.mPeaks[0], painted.mMaxInputs[0]);
    };
    using Peak = std::pair<float, float>;
    set(0.1f);
    EXPECT_EQ(set(1), Peak(1, 1));
    EXPECT_EQ(set(0.1f), Peak(1, 1));
    EXPECT_EQ(view->GetGreatestPeakValue(), 1);
    EXPECT_EQ(set(0.1f), Peak(1, 1));
    // This is 1.5 s after the full level but two seconds after the first call, so the time does
    // not run from the peak itself.
    EXPECT_LT(set(0.1f), Peak(0.9f, 0.11f)); // they begin anew
    // The greatest peak outlasts the quieter levels above; a click on the view clears it.
    Click(*view, {10, 100});
    EXPECT_EQ(view->GetGreatestPeakValue(), 0);
}

TEST_F(LevelMeterViewTest, MarksThePeakOfAChannelThatClipsFromSilence)
{
    view->SetLevel(0, true);
    // No time passes between the two calls. The amplitude 5 is about 14 dB, far beyond the end of
    // the scale, and the marker still needs a place inside the bar.
    view->SetLevel(5, true);
    EXPECT_FALSE(Paint().mPeakRects[0].IsEmpty());
}

TEST_F(LevelMeterViewTest, MarkersLeaveNothingWhereTheyWere)
{
    view->SetShowGradient(false); // its shades differ a little from repaint to repaint
    view->SetShowValley(true);
    for (auto const orientation : {UI_LevelMeterView::kVertical, UI_LevelMeterView::kHorizontal}) {
        view->SetOrientation(orientation);
        // Steps of one decibel from -2 to -57 take the markers through nearly the whole scale, so
        // that an old marker left standing at some position shows up as a difference from a full
        // repaint.
        for (float decibels = -2; decibels > -58; --decibels) {
            desk.Advance(2100); // the markers begin anew
            view->SetLevel(std::pow(10.f, decibels / 20), true);
            ASSERT_TRUE(IsUpToDate()) << decibels;
        }
    }
}

TEST_F(LevelMeterViewTest, BarsEndAtTheNumberOfTheirLevel)
{
    // The bar is painted in up to three segments, so its end is that of their union. A standing
    // bar ends at its top edge; for a lying one the right edge is just past the last pixel, hence
    // the 1 taken off.
    auto const getEnd = [this](bool isVertical) {
        auto const& painted = Paint();
        RectT<float> const bar = RectT<float>(painted.mLowSegmentRects[0])
                                     .Union(painted.mMidSegmentRects[0])
                                     .Union(painted.mTopSegmentRects[0]);
        return isVertical ? bar.Top() : bar.Right() - 1;
    };
    view->SetShowLEDMeters(false);
    for (bool const isVertical : {true, false}) {
        view->SetOrientation(
            isVertical ? UI_LevelMeterView::kVertical : UI_LevelMeterView::kHorizontal);
        for (bool const isFader : {false, true}) {
            for (float const zero : {0.f, -18.f}) {
                view->SetMaxDBValue(12);
                view->SetZeroRefDBValue(zero);
                if (isFader)
                    view->CreateFaderTranslator(0.75f);
                auto const ruler = view->GetRuler();
                // The ruler's numbers are relative to the zero reference: with -18 as zero, a
                // level of 0 dB bears the number 18. Here 24 dB is 12 above the maximum, so its
                // pixel has to lie outside the ruler instead of being held at its end.
                int const beyond = ruler->GetPixelFromValue(24 - zero);
                EXPECT_TRUE(beyond < ruler->GetPixel1() || beyond > ruler->GetPixel2());
                for (float const decibels : {-40.f, -12.f, 0.f, 6.f}) {
                    // Without the reset the 6 dB of the previous round would still stand when -40
                    // follows, as levels fall only with time and the clock does not move here.
                    view->ResetMeters();
                    view->SetLevel(std::pow(10.f, decibels / 20), true);
                    EXPECT_NEAR(getEnd(isVertical), ruler->GetPixelFromValue(decibels - zero), 1)
                        << decibels << (isVertical ? " standing" : "") << (isFader ? " fader" : "");
                }
            }
        }
    }
}

TEST_F(LevelMeterViewTest, AFadersScaleEndsAtTheMaximumThatIsSetLater)
{
    // The translator is made while the maximum is still 0 and has to follow the later change:
    // position 1 becomes 12 dB, while 0.75 stays at 0 dB.
    view->CreateFaderTranslator(0.75f);
    view->SetMaxDBValue(12);
    EXPECT_NEAR(view->GetFaderTranslator()->GetDecibelValue(1), 12, 1e-3);
    EXPECT_NEAR(view->GetFaderTranslator()->GetDecibelValue(0.75), 0, 1e-3);
}

TEST_F(LevelMeterViewTest, SurroundMetersShowTheirBarsAtAnyWidth)
{
    view->RemoveAllMeters();
    view->AddMeter(6, kPlain, L"");
    for (float width = 20; width < 60; ++width) {
        view->UI_SetLocalRectF({10, 10, width, 200});
        view->ArrangeMeters();
        view->SetLevel(1, true);
        // Index 5 is the last of the six channels, the first to lose its room if widths were
        // rounded badly.
        EXPECT_FALSE(Paint().mLowSegmentRects[5].IsEmpty()) << width;
    }
}

// As when the window is exported as a drawing
TEST_F(LevelMeterViewTest, ItsGradientIsMadeByTheSupplierThatItIsPaintedWith)
{
    view->SetLevel(firstID, {1, 1}, /*invalidate=*/true);
    // Painting in the window first gives the view the chance to keep a gradient from the window's
    // supplier. The second painting must not use that one, but ask the recording supplier for one
    // shade in each of the two channels.
    Paint();
    drawbot::RecordingSupplier const supplier;
    drawbot::RecordingSurface surface(&supplier);
    drawbot::Drawbot drawbot(&supplier, &surface);
    view->UI_Draw(&drawbot);
    EXPECT_THAT(surface.lines, Contains(HasSubstr("shade ")).Times(2));
}

TEST_F(LevelMeterViewTest, ASubclassMayPaintThePeaksItself)
{
    view->SetShowDynamicPeaks(false);
    view->SetShowPeaks(false);
    view->SetLevel(1, true);
    for (int i = 0; i < 100; ++i)
        view->SetLevel(0.1f, true);
    // A copy, because the next Paint() overwrites the record. The rectangle is filled in although
    // the view itself shows no peaks, which is what lets a subclass draw them.
    RectT<float> const before = Paint().mPeakRects[0];
    EXPECT_FALSE(before.IsEmpty());
    view->ResetPeaksAndValleys();
    view->SetLevel(0.1f, true);
    // The reset has to invalidate the marker's place even with peaks switched off, or a subclass's
    // marker would stay on the screen.
    EXPECT_FALSE(PopRepainted().IsEmpty());
    EXPECT_NE(Paint().mPeakRects[0], before);
}

TEST_F(LevelMeterViewTest, MetersEndWhereASubclassHasPutTheirRuler)
{
    class NarrowerMeters : public UI_LevelMeterView {
    protected:
        void UpdateLevelMeterRulerRect(RectT<float> const& bounds) override
        {
            RectT<float> left = bounds;
            UI_LevelMeterView::UpdateLevelMeterRulerRect(left.SetWidth(bounds.Width() - 40));
        }
    };
    boost::intrusive_ptr<NarrowerMeters> const narrower(new NarrowerMeters);
    unsigned long const id = narrower->AddMeter(2, {}, L"");
    // Resizing arranges the meters as well, so ArrangeMeters() is not needed. Of the 100 units, 40
    // are given up by the subclass, 2 are margin and 24 belong to the ruler, which leaves the
    // right edge at 34.
    narrower->UI_SetLocalRectF({10, 10, 100, 200});
    EXPECT_EQ(narrower->GetMeterRect(id, -1).Right(), 100 - 40 - 2 - 24);
}

// Each step starts from the state that the one before left behind.
TEST_F(LevelMeterViewTest, EveryChangeShows)
{
    using View = UI_LevelMeterView;
    struct {
        char const* name;
        std::function<void(View&)> change;
    } const steps[] = {
        {"levels",
            [](View& v) {
                v.SetLevel({0.5f, 0.1f}, true);
            }},
        {"several without a repaint",
            [](View& v) {
                // The last two levels are less than 0.1 dB apart. The refresh has to cover
                // everything since the last paint, not just that last small step.
                for (float const level : {0.9f, 0.01f, 0.0101f})
                    v.SetLevel(level, false);
                v.RefreshMeters();
            }},
        {"full", [](View& v) { v.SetLevel(1, true); }},
        {"only the lights", [](View& v) { v.SetLevel(5, true); }},
        {"lights out", [](View& v) { v.ResetClippedStates(); }},
        {"reset", [](View& v) { v.ResetMeters(); }},
        {"the same level again", [](View& v) { v.SetLevel(5, true); }},
        {"smaller",
            [](View& v) {
                v.UI_SetLocalRectF({10, 10, 70, 120});
            }},
        {"plain bars", [](View& v) { v.SetShowLEDMeters(false); }},
        {"no gradient", [](View& v) { v.SetShowGradient(false); }},
        {"lying", [](View& v) { v.SetOrientation(View::kHorizontal); }},
        {"falls", [](View& v) { v.SetLevel(0.2f, true); }},
        {"valleys", [](View& v) { v.SetShowValley(true); }},
        {"one more meter",
            [](View& v) {
                v.AddMeter(1, kPlain, L"");
                v.ArrangeMeters();
            }},
        {"less range", [](View& v) { v.SetMinDBValue(-10); }},
        {"full in it", [](View& v) { v.SetLevel(1, true); }},
    };
    for (float const scale : {1.f, 1.5f, 2.f}) {
        // A new view for each scale, so that the steps begin from the defaults again. It has its
        // own meters; firstID belongs to the fixture's view and must not be used with it.
        view = Show(new PaintedMeters, {10, 10, 80, 200});
        SetScale(*view, scale);
        for (auto const& step : steps) {
            SCOPED_TRACE(step.name);
            auto const before = GetPicture();
            step.change(*view);
            // The first check fails if a change asks for no repaint, the second if it repaints
            // less than what has changed.
            EXPECT_TRUE(GetPicture() != before);
            EXPECT_TRUE(IsUpToDate());
        }
        content->ChildRemove(view);
    }
}

TEST_F(LevelMeterViewTest, LevelsFromBeforeTheWindowShowInIt)
{
    boost::intrusive_ptr<PaintedMeters> const early(new PaintedMeters);
    early->UI_SetLocalRectF({100, 10, 80, 200});
    early->UI_Show(true);
    // The level arrives while the view has no window to repaint, so it has to be kept until the
    // first paint.
    early->SetLevel(1, true);
    auto const before = GetPicture();
    content->ChildPushBack(early);
    desk.Run();
    EXPECT_TRUE(GetPicture() != before);
    EXPECT_FALSE(early->painted.mTopSegmentRects[0].IsEmpty());
}

TEST_F(LevelMeterViewTest, ColoursFollowTheLevelWhateverTheRulerCallsZero)
{
    view->SetShowLEDMeters(false);
    view->SetLevel(1, true);
    // On the scale from -60 to 0 these positions are -42 dB and -3 dB. Moving the zero reference
    // changes the ruler's numbers but not the level at a position, so the colours must stay.
    auto const quiet = GetColorAt(0.3f);
    auto const loud = GetColorAt(0.95f);
    view->SetZeroRefDBValue(-18);
    view->SetLevel(1, true);
    EXPECT_EQ(GetColorAt(0.3f), quiet);
    EXPECT_EQ(GetColorAt(0.95f), loud);
    view->SetMinDBValue(-20);
    view->SetMaxDBValue(20);
    view->SetLevel(1, true);
    EXPECT_NE(GetColorAt(0.3f), GetColorAt(0.95f));
}

TEST_F(LevelMeterViewTest, LimitsThatMakeNoSenseAreRefused)
{
    view->SetMinDBValue(-40);
    // The minimum must be finite and below the maximum, which is 0 here; 0 itself is refused too.
    // In the same way the maximum and the zero reference must lie above the minimum of -40.
    for (float const value : {0.f, 10.f, NAN, -std::numeric_limits<float>::infinity()})
        view->SetMinDBValue(value);
    for (float const value : {-40.f, -50.f, NAN, std::numeric_limits<float>::infinity()}) {
        view->SetMaxDBValue(value);
        view->SetZeroRefDBValue(value);
    }
    view->SetClippedRefDBValue(NAN);
    EXPECT_THAT((std::vector{view->GetMinDBValue(), view->GetMaxDBValue(),
                    view->GetZeroRefDBValue(), view->GetClippedRefDBValue()}),
        ElementsAre(-40, 0, 0, 4));
}

TEST_F(LevelMeterViewTest, ChannelsShareTheRoomOfTheirMeter)
{
    unsigned long const none = view->AddMeter(0, kPlain, L"");
    unsigned long const second = view->AddMeter(2, kPlain, L"");
    // AddMeter() gives no room by itself. Until the meters are arranged or the view is resized,
    // the rectangle is empty.
    EXPECT_EQ(view->GetMeterRect(second, -1), RectT<float>()); // it is not arranged yet
    view->ArrangeMeters();

    // 52 units beside the ruler, less the gap
    EXPECT_EQ(view->GetMeterRect(firstID, -1), RectT<float>(2, 6, 23, 191));
    // The 52 units less a gap of 5 leave 23.5 for each meter, cut to 23. Inside, 1 unit on either
    // side and 1 between the channels leave 10 for each bar.
    EXPECT_EQ(view->GetMeterRect(firstID, 0), RectT<float>(3, 17, 10, 177));
    EXPECT_EQ(view->GetMeterRect(firstID, 1), RectT<float>(14, 17, 10, 177));
    EXPECT_EQ(view->GetMeterRect(none, -1).GetArea(), 0);
    // The meter without channels takes no gap either: this one starts 5 after the first ends at
    // 25.
    EXPECT_EQ(view->GetMeterRect(second, -1), RectT<float>(30, 6, 23, 191));
    EXPECT_EQ(view->GetMeterRect(second, 2), RectT<float>());

    // Too narrow for both and the ruler
    unsigned long const kept = view->AddMeter(1, UI_LevelMeterView::kShownWhenCompact, L"");
    view->UI_SetLocalRectF({10, 10, 40, 200});
    EXPECT_EQ(view->GetMeterRect(firstID, -1).GetArea(), 0);
    EXPECT_GT(view->GetMeterRect(kept, -1).GetArea(), 0);

    // Margins and ruler need more room than some of these sizes have, so what is left for a bar
    // must stop at zero and not turn negative.
    for (float const size : {0.f, 1.f, 9.f, 30.f}) {
        for (auto const orientation :
            {UI_LevelMeterView::kVertical, UI_LevelMeterView::kHorizontal}) {
            view->SetOrientation(orientation);
            view->UI_SetLocalRectF({10, 10, size, size});
            desk.Run();
            for (unsigned long const id : {firstID, second, kept}) {
                RectT<float> const rect = view->GetMeterRect(id, 0);
                EXPECT_TRUE(rect.Width() >= 0 && rect.Height() >= 0) << size;
            }
        }
    }
}

TEST_F(LevelMeterViewTest, ALyingMeterWithoutClipLightsStaysInTheView)
{
    view->SetShowClipIndicators(false);
    view->SetOrientation(UI_LevelMeterView::kHorizontal);
    view->UI_SetLocalRectF({10, 10, 300, 60});
    RectT<float> const meter = view->GetMeterRect(firstID, -1);
    // Meter rectangles are relative to the view, hence the limits 0 and 300 although the view
    // itself starts at 10.
    EXPECT_GE(meter.Left(), 0);
    EXPECT_LE(meter.Right(), 300);
}

TEST_F(LevelMeterViewTest, SettingsOfALostViewDoNothing)
{
    auto const change = view->GetLevelMeterSettingsChangedFunction();
    UI_LevelMeterView::LevelMeterSettings settings;
    settings.mMinDB = -100;
    settings.mShowValleys = true;
    (*change)(settings);
    EXPECT_EQ(view->GetMinDBValue(), -100);
    EXPECT_TRUE(view->GetShowValley());

    content->ChildRemove(view);
    // With the window's reference and this one gone, the function outlives the view, and calling
    // it must have no effect.
    view = nullptr;
    (*change)(settings);
}

TEST_F(LevelMeterViewTest, AContextMenuMayRemoveTheView)
{
    view->SetContextMenuHandlerCallback(
        Callback([this](boost::intrusive_ptr<UI_LevelMeterView> const& clicked, auto const&) {
            // Both the window and the fixture let go of the view while it is still handling the
            // click, so it must not rely on them to stay alive until the handler returns.
            heard.push_back("menu");
            content->ChildRemove(clicked);
            view = nullptr;
        }));
    desk.Click(OnScreen(*view, {10, 100}), 1, VK_RBUTTON);
    EXPECT_THAT(heard, ElementsAre("menu"));
}

TEST_F(LevelMeterViewTest, ItsNumbersHaveTheColourOfItsPanel)
{
    // The clone keeps the change of colour out of the theme that other views use. The ruler has to
    // take up the new colour as soon as the supplier is set, without a paint.
    auto const dark = ui::Theme::Get().Clone();
    dark->SetColor(ui::kColorRulerMark, {0.8f, 1});
    view->UI_SetThemeSupplier(Callback([dark] { return dark; }));
    EXPECT_EQ(view->GetRuler()->GetMajorColor(), dark->GetColor(ui::kColorRulerMark));
}

TEST_F(LevelMeterViewTest, SubclassesChooseTheColours)
{
    class BlueMeters : public UI_LevelMeterView {
    protected:
        void UpdateLevelMeterColors() override
        {
            // The base class sets its own colours, so it has to run before they are replaced. The
            // keyframes come last because they are made from the colours.
            UI_LevelMeterView::UpdateLevelMeterColors();
            mBackgroundColor = {0, 0, 0.5f, 1};
            mGradientBottomColor = mGradientLowColor = {0, 0, 1, 1};
            UpdateColorGradientKeyframes();
        }
    };
    auto const blue = Show(new BlueMeters, {100, 10, 80, 200});
    unsigned long const id = blue->AddMeter(1, kPlain, L"");
    blue->SetShowLEDMeters(false);
    blue->ArrangeMeters();
    blue->SetLevel(0.1f, /*invalidate=*/true); // two thirds of the bar
    desk.Run();
    auto const shot = desk.GetScreenshot(window.GetPlatformWindow());
    // The offset is the view's place in the window. A level of 0.1 lights the lower two thirds, so
    // 20 pixels above the bottom is lit and 20 below the top is background; equal bottom and low
    // colours keep the lit place a plain blue.
    RectT<float> const bar = blue->GetMeterRect(id, 0).Offset(100, 10);
    auto const x = static_cast<int>(bar.GetCenter().x);
    EXPECT_EQ(shot.At(x, static_cast<int>(bar.Bottom()) - 20), ui::ToPixel({0, 0, 1, 1}));
    EXPECT_EQ(shot.At(x, static_cast<int>(bar.Top()) + 20), ui::ToPixel({0, 0, 0.5f, 1}));
}

} // namespace zylui::controls
