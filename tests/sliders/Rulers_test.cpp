/*
 * Draws linear, logarithmic and decibel rulers onto a recording surface and compares the numbers
 * they write and the marks they keep with expected ones. A test sets pixel range, value range and
 * style, then calls the fixture's Draw, which turns the recorded text lines into one string.
 * GetMajorPixels, GetMinorPixels and GetMajorValues are read after drawing, because they tell of
 * the marks of the latest one. Extreme, empty and reversed ranges are tried as well, and at the
 * end the translator between fader positions and decibels is checked in both directions.
 */
#include "support/PainterTest.h"
#include "zylui/sliders/DecibelRuler.h"
#include "zylui/sliders/LogRuler.h"

#include <gmock/gmock.h>

#include <cmath>
#include <limits>
#include <memory>

namespace zylui::utility {
namespace {

using ::testing::ElementsAre;

// The distance from -kMost to kMost overflows to infinity, while that from 0 to kMost is still
// finite. Several cases below rest on this difference.
constexpr double kMost = std::numeric_limits<double>::max();

class RulersTest : public controls::PainterTest {
protected:
    // What can be read along the ruler, with the fainter numbers in brackets
    std::string Draw(RulerBase& ruler, RectT<Long32> const& rect = {0, 0, 400, 25})
    {
        // The surface keeps adding lines, so what an earlier drawing left has to go first.
        surface.lines.clear();
        ruler.Draw(&drawbot, rect);
        EXPECT_EQ(surface.depth, 0);
        std::string labels;
        std::string first;
        for (std::string const& line : surface.lines) {
            // With 0 as its position, rfind compares at the start of the line only.
            if (line.rfind("text ", 0) != 0)
                continue;
            std::size_t const quote = line.find('"');
            std::string text = line.substr(quote + 1, line.rfind('"') - quote - 1);
            // The nine characters behind "text " are the colour. The first text drawn sets the
            // standard, and whatever has another colour gets brackets.
            std::string const color = line.substr(5, 9);
            if (first.empty())
                first = color;
            if (color != first)
                text = "(" + text + ")";
            labels += (labels.empty() ? "" : " ") + text;
        }
        return labels;
    }
};

// On 400 pixels a range of 100 gets a number every 10 units, which is every 40 pixels. One number
// beyond each end is written too, here -10 and 110, because part of it may reach into view.
TEST_F(RulersTest, StepsReadWell)
{
    LinearRuler ruler;
    ruler.SetPixelRange(0, 400);
    struct {
        char const* name;
        double first, last;
        ULong32 style;
        char const* labels;
    } const cases[] = {
        {"tens", 0, 100, 0, "-10 0 10 20 30 40 50 60 70 80 90 100 110"},
        {"downwards", 100, 0, 0, "110 100 90 80 70 60 50 40 30 20 10 0 -10"},
        {"dozens", 0, 60, LinearRuler::kDozenSteps, "-6 0 6 12 18 24 30 36 42 48 54 60 66"},
        {"tenths", 0, 1, 0, "-0.1 0.0 0.1 0.2 0.3 0.4 0.5 0.6 0.7 0.8 0.9 1.0 1.1"},
        {"whole", 0, 1, LinearRuler::kWholeSteps, "-1 0 1 2"},
        {"nothing", 5, 5, 0, ""},
        {"endless", -kMost, kMost, 0, ""},
        {"too fine", 1e17, 1e17 + 64, 0,
            "99999999999999984 100000000000000000 100000000000000032 100000000000000064"},
    };
    // One ruler serves all cases, so nothing of an earlier style or range may survive the setters.
    // Near 1e17 neighbouring doubles are 16 apart, so adding a finer step would not get from one
    // value to the next.
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        ruler.SetStyle(Flags<ULong32>(each.style));
        ruler.SetValueRange(each.first, each.last);
        EXPECT_EQ(Draw(ruler), each.labels);
    }
    ruler.SetStyle(Flags<ULong32>());
    ruler.SetValueRange(0, 10);
    // Drawing twice shows that marks are replaced and not added to those of the first time.
    Draw(ruler);
    Draw(ruler);
    EXPECT_THAT(
        ruler.GetMajorPixels(), ElementsAre(0, 40, 80, 120, 160, 200, 240, 280, 320, 360, 400));
    // Ten intervals of 40 pixels with four minor marks in each make 40 marks, 8 pixels apart.
    EXPECT_EQ(ruler.GetMinorPixels().size(), 40u);
    for (int const pixel : ruler.GetMinorPixels())
        EXPECT_EQ(pixel % 8, 0);
    // A rectangle without width must also clear the marks of the drawing before it.
    EXPECT_EQ(Draw(ruler, {0, 0, 0, 25}), "");
    EXPECT_TRUE(ruler.GetMajorPixels().empty());
}

// When zoomed in far, a ruler may work only on the visible values, or its effort would grow with
// the whole range.
TEST_F(RulersTest, OnlyWhatIsInViewCounts)
{
    LinearRuler ruler;
    ruler.HideTruncatedStrings(true);
    for (double const end : {1e6, -1e6}) {
        ruler.SetValueRange(0, end);
        // 40 million pixels for a million units are 40 pixels per unit, so the view from 0 to 400
        // begins in the middle at 500000 and ends at 500010. Numbers are 80 pixels apart, and the
        // two at the very edges are cut off and therefore hidden.
        ruler.SetPixelRange(-20000000, 20000000);
        EXPECT_EQ(Draw(ruler),
            end > 0 ? "500002 500004 500006 500008" : "-500002 -500004 -500006 -500008");
        EXPECT_LT(ruler.GetMajorPixels().size(), 10u);
    }
    ruler.SetValueRange(0, 8 * 3600); // hours of sound, sample by sample
    // 28800 seconds on 1382400000 pixels are 48000 pixels per second. The view starts at 14400,
    // and 14400.002 lies at pixel 96.
    ruler.SetPixelRange(-691200000, 691200000);
    EXPECT_EQ(Draw(ruler), "14400.002 14400.004 14400.006");
}

// Overriding one conversion has to be enough: the search for marks must go through the virtual
// methods and not assume an even scale.
TEST_F(RulersTest, SubclassesHaveTheirOwnScaleAndNumbers)
{
    class SquareRuler : public LinearRuler {
    public:
        int GetPixelFromValue(double value) const override
        {
            // The absolute value keeps the sign, so that values below 0 lie left of 0 and the
            // scale rises throughout.
            return static_cast<int>(value * std::abs(value) / 10000 * GetPixel2());
        }
    };
    SquareRuler square;
    square.SetValueRange(0, 100);
    square.SetPixelRange(0, 1600);
    Draw(square);
    // The view ends at pixel 400, which is the value 50 on this scale (2500 / 10000 * 1600). An
    // even scale would take 25 for the end, and that lies at pixel 100 here.
    EXPECT_GT(square.GetMajorPixels().back(), 350) << "all that is in view";

    // These must not change into those between them while people scroll.
    class SparseRuler : public LinearRuler {
        double GetNextValue(double value, double step) const override { return value + 2 * step; }
    };
    SparseRuler sparse;
    sparse.SetValueRange(0, 100);
    // 40 pixels are 10 units. This ruler goes on by two steps at a time, so counting from the
    // first visible value would swap 50 for 60 after such a scroll.
    for (int const scrolled : {0, 40, 80}) {
        sparse.SetPixelRange(-scrolled, 400 - scrolled);
        Draw(sparse);
        EXPECT_THAT(sparse.GetMajorValues(), ::testing::Contains(50)) << scrolled;
        EXPECT_THAT(sparse.GetMajorValues(), ::testing::Not(::testing::Contains(60))) << scrolled;
    }
}

// No value range is set here. Without one, even the labels for the ends stay away.
TEST_F(RulersTest, NothingShowsWithoutARange)
{
    LinearRuler linear;
    LogRuler logarithmic;
    DecibelRuler decibels;
    for (RulerBase* const ruler :
        std::initializer_list<RulerBase*>{&linear, &logarithmic, &decibels}) {
        ruler->SetLabel1(L"low");
        ruler->SetLabel2(L"high");
        ruler->SetPixelRange(0, 600);
        EXPECT_EQ(Draw(*ruler), "");
    }
}

// Leaving out a number must not remove its mark: at a width of 36 the text 10000 is missing, yet
// its value is still the last major one.
TEST_F(RulersTest, NumbersThatAreTooWideAreLeftOut)
{
    LinearRuler ruler;
    ruler.SetVertical(true);
    ruler.SetPixelRange(7, 193);
    ruler.SetValueRange(0, 10000);
    ruler.HideTruncatedStrings(true);
    EXPECT_EQ(Draw(ruler, {0, 0, 36, 200}), "0 2000 4000 6000 8000");
    EXPECT_EQ(ruler.GetMajorValues().back(), 10000);
    EXPECT_EQ(Draw(ruler, {0, 0, 44, 200}), "0 2000 4000 6000 8000 10000");
}

// The labels at both ends take precedence. With a number every 20 units, or 40 pixels, those near
// the ends would run into "frames" and "seconds", which leaves 40 and 60.
TEST_F(RulersTest, LabelsDoNotTouch)
{
    LinearRuler ruler;
    ruler.SetLabel1(L"frames");
    ruler.SetLabel2(L"seconds");
    ruler.SetValueRange(0, 100);
    ruler.SetPixelRange(0, 200);
    ruler.HideTruncatedStrings(true);
    EXPECT_EQ(Draw(ruler, {0, 0, 200, 25}), "frames seconds 40 60");

    ruler.SetVertical(true);
    ruler.SetPixelRange(0, 100);
    EXPECT_EQ(Draw(ruler, {0, 0, 40, 100}), "frames seconds 50");
    // Abbreviation works in both directions: 2000000 becomes 2M, and 0.001 becomes 1m.
    ruler.SetAbbreviateNumbers(true);
    ruler.SetValueRange(0, 5000000);
    EXPECT_EQ(Draw(ruler, {0, 0, 40, 100}), "frames seconds 2M 4M");
    ruler.SetValueRange(0, 0.004);
    EXPECT_EQ(Draw(ruler, {0, 0, 40, 100}), "frames seconds 1m 2m 3m");
}

TEST_F(RulersTest, RatiosAreEven)
{
    LogRuler ruler;
    ruler.SetPixelRange(0, 600);
    ruler.HideTruncatedStrings(true);
    ruler.SetValueRange(20, 20000);
    // From 20 to 20000 there are three powers of ten on 600 pixels, 200 for each, so 200 lies at
    // pixel 200. The conversion must not depend on something that only a drawing sets up.
    EXPECT_EQ(ruler.GetPixelFromValue(200), 200) << "before the first drawing too";
    EXPECT_NEAR(ruler.GetValueFromPixel(400), 2000, 1e-6);
    EXPECT_THAT(Draw(ruler, {0, 0, 600, 25}), ::testing::StartsWith("100 1000 10000 (30)"));
    EXPECT_EQ(ruler.GetLogSeed(), 10);
    ruler.SetValueRange(10, 30); // less than a step, as when people zoom into a spectrum
    // log(2) / log(3) * 600 is 378.6, cut to 378. The middle pixel stands for the geometric mean,
    // about 17.3, and not for 20.
    EXPECT_EQ(ruler.GetPixelFromValue(20), 378);
    EXPECT_NEAR(ruler.GetValueFromPixel(300), std::sqrt(10 * 30), 1e-6);
    EXPECT_EQ(
        Draw(ruler, {0, 0, 600, 25}), "11 12 13 14 15 16 17 18 19 20 21 22 23 24 25 26 27 28 29");
    // Drawing the narrow range may have chosen other steps, and these must not leak into the
    // conversion for the next range.
    ruler.SetValueRange(20, 20000);
    EXPECT_EQ(ruler.GetPixelFromValue(200), 200) << "whatever was drawn before";

    ruler.SetValueRange(1000, 10);
    EXPECT_THAT(Draw(ruler, {0, 0, 600, 25}), ::testing::StartsWith("100 "));

    struct {
        char const* name;
        double first, last;
    } const ranges[] = {{"from 0", 0, 1000}, {"changes sign", -10, 1000}, {"tiny", 1e-9, 1e-7},
        {"narrow", 10, 11}, {"down to 0", 1000, 0}, {"endless", 0, kMost}, {"all", -kMost, kMost},
        {"nothing", 3, 3}};
    for (auto const& each : ranges) {
        SCOPED_TRACE(each.name);
        ruler.SetValueRange(each.first, each.last);
        Draw(ruler, {0, 0, 600, 25});
        // From 0 to kMost passes this condition, so even that range needs marks and an exact end.
        // The range from -kMost to kMost has an infinite length and only has to return from
        // drawing.
        if (std::isfinite(each.last - each.first) && each.first != each.last) {
            EXPECT_FALSE(ruler.GetMajorPixels().empty());
            EXPECT_EQ(ruler.GetPixelFromValue(each.last), 600);
        }
    }
    // A seed of 0 would stay 0 however often it is multiplied by the step, so it may not be kept.
    ruler.SetLogSeed(0);
    EXPECT_GT(ruler.GetLogSeed(), 0);
    ruler.SetLogStep(0.5);
    EXPECT_EQ(ruler.GetLogStep(), 2);
}

// A number must be the value of its mark and not a rounded neighbour, as 1.25 between 1 and 2
// shows. Numbers at multiples of the step come first, the fainter ones between them follow in
// brackets, and a reversed range reverses both groups.
TEST_F(RulersTest, NumbersInEvenRatiosSayWhatIsThere)
{
    LogRuler ruler;
    // The 20 pixels on either side give the numbers at the ends room within the rectangle, which
    // is 600 wide.
    ruler.SetPixelRange(20, 580);
    struct {
        double first, last, step;
        char const* labels;
    } const cases[] = {
        {20, 20000, 10,
            "100 1000 10000 (20) (30) (40) (50) (60) (80) (200) (300) (400) (600) (2000) (3000) "
            "(5000) (7000) (20000)"},
        {3, 500, 10,
            "10 100 (3) (4) (5) (6) (7) (8) (9) (20) (30) (40) (50) (60) (70) (80) (200) (300) "
            "(400) (500)"},
        {0.01, 1, 10,
            "0.01 0.1 1 (0.02) (0.03) (0.04) (0.05) (0.07) (0.2) (0.3) (0.4) (0.5) (0.6) (0.7)"},
        {1, 8, 2, "1 2 4 8 (1.25) (1.5) (1.75) (2.5) (3) (3.5) (5) (6) (7)"},
        {8, 1, 2, "8 4 2 1 (7) (6) (5) (3.5) (3) (2.5) (1.75) (1.5) (1.25)"},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.first);
        ruler.SetLogStep(each.step);
        ruler.SetValueRange(each.first, each.last);
        EXPECT_EQ(Draw(ruler, {0, 0, 600, 25}), each.labels);
    }
}

// Values are amplitudes here, so equal steps in decibels crowd towards silence: -6 dB lies near
// pixel 200 of 400 and -24 dB near 25. The steps therefore get smaller towards the loud end.
TEST_F(RulersTest, DecibelsSpreadOut)
{
    DecibelRuler ruler;
    ruler.SetPixelRange(0, 400);
    ruler.HideTruncatedStrings(true);
    ruler.SetValueRange(0, 1);
    EXPECT_EQ(Draw(ruler), "-24 -18 -12 -9 -6 -4 -2 -1");
    ruler.SetValueRange(-1, 1);
    EXPECT_EQ(Draw(ruler), "-? -18 -18 -12 -12 -6 -6 -3 -3"); // the first is infinity
    auto const pixels = ruler.GetMajorPixels();
    // Each level has a mark on both sides of silence, which itself has one, so the number is odd.
    EXPECT_EQ(pixels.size() % 2, 1u) << "silence in the middle, all others twice";

    ruler.SetPixelRange(0, 40);
    ruler.SetVertical(true);
    ruler.SetValueRange(0, 0.8);
    Draw(ruler, {0, 0, 40, 40});
    // -2 dB is an amplitude of 0.794, and 0.794 / 0.8 * 40 is 39.7, cut to 39. Minor marks must go
    // on behind the last major one.
    EXPECT_EQ(ruler.GetMinorPixels().back(), 39) << "at -2 dB, behind the last number";
    ruler.SetPixelRange(0, 400);
    ruler.SetVertical(false);

    // In this style the values are positions of a fader and no longer amplitudes. 0 dB then lies
    // at three quarters of the way, pixel 300 of 400.
    ruler.SetStyle(Flags<ULong32>(DecibelRuler::kFaderPositions));
    ruler.SetValueRange(0, 1);
    EXPECT_THAT(Draw(ruler), ::testing::StartsWith("0 "));
    EXPECT_EQ(ruler.GetPixelFromValue(ruler.GetTranslator()->GetZeroPosition()), 300);
    // Moving the ends inwards gives the last number room, which would otherwise be cut off and
    // hidden.
    ruler.SetPixelRange(20, 380);
    EXPECT_THAT(Draw(ruler), ::testing::HasSubstr("15 "));
    ruler.SetValueRange(0, 0.9);
    EXPECT_THAT(Draw(ruler), ::testing::HasSubstr("8.3 ")) << "the end says what is there";
}

// 0 dB lies at two thirds of the length here, not at an end, so whether it gets a number depends
// on the steps chosen for each length.
TEST_F(RulersTest, ZeroDecibelsHaveTheirNumberAtAnyLength)
{
    DecibelRuler ruler;
    ruler.SetValueRange(0, 1.5);
    for (bool const isVertical : {false, true}) {
        ruler.SetVertical(isVertical);
        for (int length = 120; length <= 600; length += 20) {
            ruler.SetPixelRange(0, length);
            // The added spaces let the search for " 0 " match a whole number at either end of the
            // string, and not the last digit of -10.
            std::string const labels =
                " " + Draw(ruler, {0, 0, isVertical ? 40 : length, isVertical ? length : 25}) + " ";
            EXPECT_THAT(labels,
                ::testing::AnyOf(::testing::HasSubstr(" 0 "), ::testing::HasSubstr(" 0.0 ")))
                << length;
        }
    }
}

// Steps that overflow, vanish or are not numbers could keep a loop from ending. Four rulers, two
// directions, six lengths and 121 pairs of ends make 5808 drawings, and a limit on the marks
// catches loops that end far too late.
TEST_F(RulersTest, AnyRangeAndLengthComesToAnEnd)
{
    LinearRuler linear;
    LogRuler logarithmic;
    DecibelRuler decibels, fader;
    fader.SetStyle(Flags<ULong32>(DecibelRuler::kFaderPositions));
    double const ends[] = {-kMost, -1e9, -1, 0, 1e-300, 1e-9, 1, 1e9, kMost, NAN, INFINITY};
    for (RulerBase* const ruler :
        std::initializer_list<RulerBase*>{&linear, &logarithmic, &decibels, &fader}) {
        for (bool const isVertical : {false, true}) {
            ruler->SetVertical(isVertical);
            for (int const length : {-1, 0, 1, 3, 400, 2000}) {
                ruler->SetPixelRange(0, length);
                for (double const first : ends) {
                    for (double const last : ends) {
                        ruler->SetValueRange(first, last);
                        Draw(*ruler);
                        ASSERT_LT(ruler->GetMajorPixels().size(), 20000u) << first << " " << last;
                    }
                }
            }
        }
    }
    // Four pixels have room only for a step longer than the range, and with the range reaching to
    // kMost such a step overflows.
    linear.SetStepFactor(5);
    linear.SetPixelRange(0, 4);
    linear.SetValueRange(0, kMost);
    EXPECT_EQ(Draw(linear), "") << "the step that has room is beyond all numbers";
}

// 0 dB belongs to the position 0.75 and 15 dB to 1. Levels outside are held at the ends, and
// position 0 reads as -150 dB, a finite number instead of minus infinity.
TEST(FaderTranslator, BothWays)
{
    zylcore::utility::FaderTranslator<double> const fader(0.75, 15);
    EXPECT_DOUBLE_EQ(fader.GetNormalizedValue(0), 0.75);
    EXPECT_NEAR(fader.GetNormalizedValue(15), 1, 1e-9);
    EXPECT_EQ(fader.GetNormalizedValue(40), 1);
    EXPECT_EQ(fader.GetNormalizedValue(-200), 0);
    EXPECT_EQ(fader.GetDecibelValue(0), -150);
    // 2.5 is exact in binary, so the loop does reach 15.
    for (double decibels = -80; decibels <= 15; decibels += 2.5)
        EXPECT_NEAR(fader.GetDecibelValue(fader.GetNormalizedValue(decibels)), decibels, 1e-9);
}

} // namespace
} // namespace zylui::utility
