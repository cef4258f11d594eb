/*
 * Checks how typed text becomes a number in a base unit and how numbers become text again. Lengths
 * are computed in points, while fields for percent, degrees or plain numbers count in their own
 * unit. The tests share one registry for the whole process, so what a test changes there has to be
 * put back or must not matter to the others. Tables of text, field and expected value cover the
 * parsing, and single calls cover formatting, lookup and the notification of followers.
 */
#include "zylui/numbers/UnitHandlerRegistry.h"

#include "zylcore/numbers/Numbers.h"

#include <boost/make_shared.hpp>
#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <vector>

namespace zylui::controls {
namespace {

using Format = Flags<unsigned short>;

// An inch is 72 points or 25.4 mm, so a millimetre is 72 / 25.4 points, about 2.835.
constexpr double kMmInPoints = 720 / 254.0;

class UnitsTest : public ::testing::Test {
protected:
    // The registry outlives the test, and a unit left behind would change what bare numbers mean
    // in later ones.
    ~UnitsTest() override { registry.SetUnitForNumbersWithoutUnits(NumberEditUnit_NoUnit); }

    UnitHandlerRegistry& registry = UnitHandlerRegistry::Get();
};

TEST_F(UnitsTest, ReadsExpressions)
{
    // In a sum a bare number takes the unit beside it: "1in + 6" is 72 + 432 = 504 points. Beside
    // picas it counts points, so "3p + 6" is 36 + 6 = 42. A percentage in a sum is a share of the
    // other side: "5mm + 10%" is 5.5 mm. A single comma before three digits groups thousands,
    // while in "3,5" it is the decimal sign.
    struct {
        wchar_t const* text;
        NumberEditUnit field;
        double points; // or what the field counts
    } const cases[] = {
        {L"12", NumberEditUnit_MM, 12 * kMmInPoints},
        {L"  12 MM ", NumberEditUnit_MM, 12 * kMmInPoints},
        {L"12 millimeters", NumberEditUnit_MM, 12 * kMmInPoints},
        {L"1.5e1mm", NumberEditUnit_MM, 15 * kMmInPoints},
        {L".5cm", NumberEditUnit_MM, 5 * kMmInPoints},
        {L"5.\"", NumberEditUnit_MM, 360},
        {L"1,000", NumberEditUnit_MM, 1000 * kMmInPoints},
        {L"1in + 6pt", NumberEditUnit_MM, 78},
        {L"1in+1in", NumberEditUnit_MM, 144},
        {L"1in + 6", NumberEditUnit_MM, 504},
        {L"6 - 1in", NumberEditUnit_MM, 360},
        {L"4 - -1", NumberEditUnit_Point, 5},
        {L"3p6", NumberEditUnit_MM, 42},
        {L"3 p 6", NumberEditUnit_MM, 42},
        {L"-3p6", NumberEditUnit_MM, -42},
        {L"-0p6", NumberEditUnit_Pica, -6},
        {L"2 picas", NumberEditUnit_MM, 24},
        {L"3p + 6", NumberEditUnit_MM, 42},
        {L"6 - 1p", NumberEditUnit_MM, -6},
        {L"3 + 6", NumberEditUnit_Pica, 108},
        {L"10 / 5p", NumberEditUnit_MM, 24},
        {L"2 * 3", NumberEditUnit_MM, 6 * kMmInPoints},
        {L"10 / 5mm", NumberEditUnit_MM, 2 * kMmInPoints},
        {L"20mm / 50%", NumberEditUnit_MM, 40 * kMmInPoints},
        {L"50%", NumberEditUnit_MM, 100},
        {L"5mm + 10%", NumberEditUnit_MM, 5.5 * kMmInPoints},
        {L"10% - 5mm", NumberEditUnit_MM, -4.5 * kMmInPoints},
        {L"50% * 4mm", NumberEditUnit_MM, 2 * kMmInPoints},
        {L"50%", NumberEditUnit_Percent, 50},
        {L"50 + 5%", NumberEditUnit_Percent, 55},
        {L"3 + 4", NumberEditUnit_NoUnit, 7},
        {L"90\u00B0", NumberEditUnit_Degree, 90},
        {L"45 + 45", NumberEditUnit_Degree, 90},
        {L"3,5", NumberEditUnit_MM, 3.5 * kMmInPoints}, // from the keypad of another language
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.text);
        double result = 0;
        // The 200 is what a lone percentage refers to, so "50%" gives 100 in a field of
        // millimetres but stays 50 in a field of percent.
        EXPECT_TRUE(registry.CalculateToBaseUnit(each.text, each.field, 200, result));
        EXPECT_NEAR(result, each.points, 1e-9);
    }

    struct {
        wchar_t const* text;
        NumberEditUnit field;
    } const refused[] = {
        {L"", NumberEditUnit_MM},
        {L"mm", NumberEditUnit_MM},
        {L"12 mm mm", NumberEditUnit_MM},
        {L"1 + 2 + 3", NumberEditUnit_MM},
        {L"1 +", NumberEditUnit_MM},
        {L"(1 + 2)", NumberEditUnit_MM},
        {L"5mm * 2mm", NumberEditUnit_MM},
        {L"5mm / 0", NumberEditUnit_MM},
        {L"10% / 5", NumberEditUnit_MM},
        {L"10mm", NumberEditUnit_Percent},
        {L"3mm", NumberEditUnit_NoUnit},
        {L"1.2.3", NumberEditUnit_MM},
        {L"3,5,5", NumberEditUnit_MM},
    };
    for (auto const& each : refused) {
        SCOPED_TRACE(each.text);
        // A value that no case yields, to show that refused text leaves the result untouched.
        double result = 77;
        EXPECT_FALSE(registry.CalculateToBaseUnit(each.text, each.field, 200, result));
        EXPECT_EQ(result, 77);
    }
}

TEST_F(UnitsTest, NumbersMayHaveAUnitOfTheirOwn)
{
    // With inches set for bare numbers, the neighbour's unit no longer counts: "1pt + 6" is 1 + 6
    // * 72 = 433 points. A factor or divisor beside a length stays a plain number, so "20pt * 2"
    // is 40. Two bare factors still make a length: "2 * 3" is 6 inches, or 432.
    struct {
        wchar_t const* text;
        NumberEditUnit field;
        double points; // or what the field counts
    } const cases[] = {
        {L"6", NumberEditUnit_MM, 432},
        {L"1pt + 6", NumberEditUnit_MM, 433},
        {L"1pt + 6", NumberEditUnit_Inch, 433},
        {L"20pt * 2", NumberEditUnit_MM, 40},
        {L"20pt / 2", NumberEditUnit_MM, 10},
        {L"2 * 3", NumberEditUnit_MM, 432},
        {L"50% * 2", NumberEditUnit_MM, 72},
        {L"6", NumberEditUnit_NoUnit, 6}, // has nothing to do with lengths
        {L"6", NumberEditUnit_Percent, 6},
        {L"6", NumberEditUnit_Degree, 6},
    };
    registry.SetUnitForNumbersWithoutUnits(NumberEditUnit_Inch);
    for (auto const& each : cases) {
        SCOPED_TRACE(each.text);
        double result = 0;
        EXPECT_TRUE(registry.CalculateToBaseUnit(each.text, each.field, 200, result));
        EXPECT_NEAR(result, each.points, 1e-9);
    }
}

TEST_F(UnitsTest, AHostsUnitMayBeNoLength)
{
    constexpr NumberEditUnit kFrames{100};
    registry.RegisterUnitHandler(boost::make_shared<CommonUnitHandler>(
        UnitHandlerData({L"frames"}, L"", {1, 1}, L"# $", kFrames, false, {})));
    double result = 0;
    // The bare 3 counts frames here, and inches are refused because they cannot be converted to
    // frames.
    EXPECT_TRUE(registry.CalculateToBaseUnit(L"2 frames + 3", kFrames, 0, result));
    EXPECT_EQ(result, 5);
    EXPECT_FALSE(registry.CalculateToBaseUnit(L"2in", kFrames, 0, result));
}

TEST_F(UnitsTest, FieldsShowWhatTheyTook)
{
    constexpr double kNoLimit = std::numeric_limits<double>::max();
    struct {
        wchar_t const* text;
        NumberEditUnit unit;
        double least, most;
        wchar_t const* shown;
        bool corrected;
    } const cases[] = {
        {L"1in", NumberEditUnit_MM, -kNoLimit, kNoLimit, L"25.40 mm", false},
        {L"25.4", NumberEditUnit_Q, -kNoLimit, kNoLimit, L"25.40 Q", false},
        {L"nonsense", NumberEditUnit_MM, -kNoLimit, kNoLimit, L"25.40 mm", true},
        {L"10.5", NumberEditUnit_NoUnit, 0, 10, L"10.00", true},
        {L"10.006", NumberEditUnit_NoUnit, 0, 10.006, L"10.00", false},
        {L"0.004", NumberEditUnit_NoUnit, 0.004, 10, L"0.01", false},
        {L"-0.001", NumberEditUnit_NoUnit, 0, 10, L"0.00", true},
    };
    // The shown text must not leave the limits through rounding: 10.006 with that same upper limit
    // shows 10.00 and not 10.01, and 0.004 as the lower limit shows 0.01 and not 0.00. Neither
    // counts as corrected, since the value itself was allowed.
    for (auto const& each : cases) {
        SCOPED_TRACE(each.text);
        UTF16String text;
        double value = 0;
        bool corrected = false;
        // The 2 is the number of decimals and 72 the fallback in points, which "nonsense" turns
        // into 25.40 mm. The upper limit is passed before the lower one.
        EvaluateUnitExpression(each.text, each.unit, Format(), 2, 72, each.most, each.least,
            /*showUnit=*/true, /*convertFallback=*/true, text, value, corrected);
        EXPECT_EQ(text, each.shown);
        EXPECT_EQ(corrected, each.corrected);
    }
}

TEST_F(UnitsTest, PicasAreRoundedBeforeTheyAreSplit)
{
    auto const picas = registry.GetUnitHandler(NumberEditUnit_Pica);
    Format const always(zylcore::utility::kFormatAlwaysSign);
    EXPECT_EQ(picas->GetFormattedString(3.5, 0, Format(), false), L"3p6");
    // 2.999 picas are 35.988 points, which round to 36. Splitting first would give 2 picas and 12
    // points.
    EXPECT_EQ(picas->GetFormattedString(2.999, 0, Format(), true), L"3p0");
    // The whole part is 0 and cannot carry the sign, so it has to be written separately.
    EXPECT_EQ(picas->GetFormattedString(-0.5, 0, Format(), true), L"-0p6");
    EXPECT_EQ(picas->GetFormattedString(-3.5, 0, Format(), true), L"-3p6");
    EXPECT_EQ(picas->GetFormattedString(0.5, 1, always, true), L"+0p6.0");
    // What rounds to zero gets no sign, even where one is asked for.
    EXPECT_EQ(picas->GetFormattedString(-0.001, 0, always, true), L"0p0");
    // The sign holds for both parts: -(3 * 12 + 6) = -42.
    EXPECT_EQ(picas->ToBaseUnitFromString(L"-3p6"), -42);
    EXPECT_EQ(picas->ToBaseUnitFromString(L"-0p6"), -6);
}

TEST_F(UnitsTest, FindsUnits)
{
    EXPECT_EQ(registry.GetUnitHandler(L"5 Points")->GetUnit(), NumberEditUnit_Point);
    EXPECT_EQ(registry.GetUnitHandler(L"12 pixels")->GetUnit(), NumberEditUnit_Pixel);
    EXPECT_EQ(registry.GetUnitHandler(L"12"), nullptr);
    EXPECT_EQ(registry.GetUnitHandler(NumberEditUnit_Time), nullptr);
    auto const inches = registry.GetUnitHandler(NumberEditUnit_Inch);
    EXPECT_EQ(registry.GetUnitHandler(NumberEditUnit_MM)->ConvertValueFromUnit(1, inches), 25.4);
    EXPECT_EQ(inches->GetIncrements(2).increment, 0.125);
    EXPECT_EQ(inches->GetIncrements(4).increment, 1);
    // This lookup takes the name of the enumerator or of a custom unit, not the abbreviation that
    // people type.
    EXPECT_EQ(registry.GetNativeUnitFromString(L"NumberEditUnit_MM"), NumberEditUnit_MM);
    EXPECT_EQ(registry.GetNativeUnitFromString(L"mm"), NumberEditUnit_NoUnit);
    EXPECT_EQ(registry.ConvertToBaseString(L"1in", NumberEditUnit_MM, 0), L"72.0000");
    EXPECT_EQ(registry.ConvertToBaseString(L"5", NumberEditUnit_NoUnit, 0), L"5.0000");
}

TEST_F(UnitsTest, CustomUnitsTellTheirFollowers)
{
    using Function = UnitHandlerRegistry::UnitsChangeFunction;
    CustomNumberEditUnit const rulers{1};
    std::vector<int> heard;
    // Declared before the first function, which refers to it, and filled afterwards.
    Function second;
    Function const first = Callback([&](CustomNumberEditUnit) {
        heard.push_back(1);
        registry.DeregisterNotifyUnitsChange(second);
    });
    second = Callback([&](CustomNumberEditUnit) { heard.push_back(2); });
    registry.RegisterNotifyUnitsChange(first, CustomNumberEditUnit{2});
    registry.RegisterNotifyUnitsChange(first, rulers);
    registry.RegisterNotifyUnitsChange(second, rulers);
    // A function with nothing in it is registered as well and must not disturb the others.
    registry.RegisterNotifyUnitsChange(boost::make_shared<Function::element_type>(), rulers);

    // The first listener takes out the second during this very notification. It is heard once,
    // although it also follows another custom unit.
    registry.SetNativeUnit(rulers, NumberEditUnit_CM);

    EXPECT_EQ(heard, std::vector{1}) << "who has left hears nothing more";
    EXPECT_EQ(registry.GetNativeUnit(rulers), NumberEditUnit_CM);
    registry.SetCustomUnitFromString(rulers, L"rulers");
    EXPECT_EQ(registry.GetNativeUnitFromString(L"rulers"), NumberEditUnit_CM);
    // The listener refers to local variables, and the registry lives on after them.
    registry.DeregisterNotifyUnitsChange(first);
}

} // namespace
} // namespace zylui::controls
