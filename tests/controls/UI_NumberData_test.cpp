/*
 * Checks the number behind an edit field, without a window: stepping, limits, and the way between
 * value and text. The value may hold more digits than are shown, and the tests settle when those
 * digits count.
 */
#include "zylui/controls/UI_NumberData.h"

#include "zylcore/numbers/Numbers.h"
#include "zylui/ui/KeyboardCode.h"

#include <gtest/gtest.h>

#include <cmath>

namespace zylui::controls {
namespace {

using Keys = Flags<unsigned char>;

TEST(NumberData, StepsFromWhatIsShown)
{
    // Steps lead to multiples of the increment. 0.1 + 0.2 is slightly more than 0.3, but is shown
    // as 0.3 and so goes to 0.4. Shift makes the step ten times larger, Control ten times smaller,
    // and both together cancel out. An eighth does not fit into two places: rounded to 0.12 or
    // 0.13 first, one direction would only get back to 0.125.
    struct {
        char const* name;
        double value, increment;
        int places;
        double count;
        unsigned char keys;
        double result;
    } const cases[] = {
        {"up to the next multiple", 1.3, 1, 1, 1, 0, 2},
        {"down", 1.3, 1, 1, -1, 0, 1},
        {"hidden digits do not count", 0.1 + 0.2, 0.1, 1, 1, 0, 0.4},
        {"Shift", 0, 1, 0, 1, ui::kModKeyShift, 10},
        {"Shift and Control", 0, 1, 0, 1, ui::kModKeyShift | ui::kModKeyControl, 1},
        {"a step finer than the display", 0.1, 1, 0, 1, ui::kModKeyControl, 0.2},
        {"eighths of an inch up", 0.125, 0.125, 2, 1, 0, 0.25},
        {"and down", 0.125, 0.125, 2, -1, 0, 0},
        {"no step", 5.5, 0, 0, 1, 0, 5.5},
        {"no steps", 5.5, 1, 0, 0, 0, 5.5},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        UI_NumberData number;
        number.SetValue(each.value);
        number.SetIncrement(each.increment);
        number.SetDecimalPlaces(each.places);
        number.IncrementValue(each.count, Keys(each.keys), false);
        EXPECT_NEAR(number.GetValue(), each.result, 1e-12);
    }

    UI_NumberData picas;
    // A twelfth has no exact binary form, so rounding errors must neither swallow nor double one
    // of the 40 steps.
    picas.SetIncrement(1.0 / 12);
    picas.SetDisplayedParts(12);
    for (int i = 0; i < 40; ++i)
        picas.IncrementValue(1, Keys(), false);
    EXPECT_NEAR(picas.GetValue(), 40.0 / 12, 1e-12) << "a point each time";

    UI_NumberData number;
    number.SetValue(1.3);
    number.SetDecimalPlaces(1);
    // Now the step is simply added: 1.3 + 1 = 2.3, not 2.
    number.SetIsDropPercisionOnIncrement(false);
    number.IncrementValue(1, Keys(), false);
    EXPECT_NEAR(number.GetValue(), 2.3, 1e-12);
    number.IncrementValue(1, Keys(ui::kModKeyControl), /*raiseDecimalPlaces=*/true);
    // A step of 0.001 would not show with one place, so the places rise to 3.
    number.SetIncrement(0.001);
    number.IncrementValue(1, Keys(), true);
    EXPECT_EQ(number.GetDecimalPlaces(), 3);
}

TEST(NumberData, StaysWithinItsLimits)
{
    UI_NumberData number;
    // The last argument is the value, here cut from 20 to 10.
    number.SetMinMaxValue(0, 10, 20);
    EXPECT_EQ(number.GetValue(), 10);
    EXPECT_TRUE(number.SetValue(-1));
    EXPECT_EQ(number.GetValue(), 0);
    EXPECT_TRUE(number.SetText(L"11"));
    EXPECT_EQ(number.GetValue(), 10);
    // The value does change, from 10 to 5. The result tells whether a limit had to be applied, not
    // whether anything changed.
    EXPECT_FALSE(number.SetText(L"5"));
    number.SetMinValue(7);
    EXPECT_EQ(number.GetValue(), 7);
}

TEST(NumberData, TextLosesNoDigits)
{
    UI_NumberData number;
    number.SetDecimalPlaces(2);
    number.SetValue(1.23456);
    // The text shows two places only; setting it again unchanged must not cut the value to them.
    number.SetText(number.GetText());
    EXPECT_EQ(number.GetValue(), 1.23456);
    number.SetText(L"(2+3");
    EXPECT_EQ(number.GetValue(), 1.23456) << "half a sum is no number";
    number.SetText(L"");
    EXPECT_EQ(number.GetValue(), 1.23456);
    // From here on an empty text means no number, instead of leaving the value alone.
    number.ShowEmptyForNan(true);
    number.SetText(L"");
    EXPECT_TRUE(std::isnan(number.GetValue()));
    EXPECT_EQ(number.GetText(), L"");
    number.SetText(L"3");
    EXPECT_EQ(number.GetValue(), 3);
}

TEST(NumberData, ShowsWordsForSigns)
{
    UI_NumberData number;
    number.SetFormatFlags(Flags<unsigned short>(zylcore::utility::kFormatAlwaysSign));
    number.SetCustomSignStrings(L"Up ", L"Down ");
    number.SetValue(-5);
    EXPECT_EQ(number.GetText(), L"Down 5");
    // Reading the words ignores case.
    number.SetText(L"up 7");
    EXPECT_EQ(number.GetValue(), 7);
    EXPECT_EQ(number.GetText(), L"Up 7");

    number.SetCustomSignStrings(L"", L"");
    number.ShowNegativeInfinity(true);
    number.SetMinValue(-96);
    number.SetValue(-96);
    EXPECT_EQ(number.GetText(), L"-\u221E");
    // Moves the value away first, so that reading the sign for infinity has to bring back the
    // minimum, -96.
    number.SetValue(0);
    number.SetText(L"-\u221E");
    EXPECT_EQ(number.GetValue(), -96);
}

} // namespace
} // namespace zylui::controls
