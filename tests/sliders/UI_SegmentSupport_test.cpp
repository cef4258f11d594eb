/*
 * Checks how points of percent and value become a curve that turns slider positions into values
 * and back. Curve makes both conversions callable, fixes the extent at 0 to 100 and hands its
 * points to AddSliderSegment one by one, in the order listed.
 */
#include "zylui/sliders/UI_SegmentSupport.h"

#include <gmock/gmock.h>

#include <stdexcept>

namespace zylui::controls {

namespace {

class Curve : public UI_SegmentSupport<double> {
public:
    explicit Curve(std::initializer_list<NumberSegmentT<double>> points)
    {
        for (auto const& point : points)
            AddSliderSegment(point);
    }

    using UI_SegmentSupport::ModelValueToSliderValue;
    using UI_SegmentSupport::SliderValueToModelValue;

protected:
    std::pair<double, double> GetExtent() const override { return {0, 100}; }
};

} // namespace

TEST(UI_SegmentSupportTest, PositionsAndValuesFollowTheCurve)
{
    // The middle point comes last on purpose, since points may arrive in any order. At 0.75 the
    // upper piece gives 10 + 90 * 0.5 = 55.
    Curve const rising{{0, 0}, {1, 100}, {0.5, 10}};
    Curve const falling{{0, 100}, {1, 0}, {0.5, 60}};
    Curve const flatAtFirst{{0, 0}, {0.5, 0}, {1, 100}};
    Curve const open{{0.2, 20}, {0.8, 80}};
    struct {
        char const* name;
        Curve const& curve;
        double percent, value;
    } const cases[] = {
        {"below the knee", rising, 0.25, 5},
        {"above the knee", rising, 0.75, 55},
        {"falling", falling, 0.25, 80},
        {"after a flat start", flatAtFirst, 0.75, 50},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_DOUBLE_EQ(c.curve.SliderValueToModelValue(c.percent), c.value);
        EXPECT_DOUBLE_EQ(c.curve.ModelValueToSliderValue(c.value), c.percent);
    }
    EXPECT_DOUBLE_EQ(open.SliderValueToModelValue(1), 100) << "positions go on beyond the ends";
    EXPECT_DOUBLE_EQ(open.ModelValueToSliderValue(100), 0.8) << "values do not";
}

TEST(UI_SegmentSupportTest, PointsThatDoNotFitAreRefused)
{
    struct {
        NumberSegmentT<double> point;
        char const* error;
    } const cases[] = {
        {{1.5, 150}, " segment's value must be between slider's min_value and max_value"},
        {{1.5, 10}, " segment's percent must be between 0 and 1"},
        {{0.5, 40}, " two percents cannot have different values"},
        {{0.25, 50}, " Values must be in the same order as percents"},
    };
    // Repeating an identical point is accepted; only another value at 0.5 is refused. In the first
    // case below both numbers are out of range, and the value is reported.
    Curve curve{{0, 100}, {1, 0}, {0.5, 60}, {0.5, 60}};
    for (auto const& c : cases) {
        SCOPED_TRACE(c.error);
        EXPECT_THAT([&] { curve.AddSliderSegment(c.point); },
            testing::ThrowsMessage<std::logic_error>(c.error));
    }
    EXPECT_DOUBLE_EQ(curve.SliderValueToModelValue(0.25), 80) << "the curve stays as it was";
}

TEST(UI_SegmentSupportTest, OnePointMakesNoCurve)
{
    Curve const curve{{0.5, 10}};
    // A single point is ignored: the extent is spread evenly, so 0.25 gives 25 although the point
    // puts 10 at 0.5.
    EXPECT_DOUBLE_EQ(curve.SliderValueToModelValue(0.25), 25);
    EXPECT_DOUBLE_EQ(curve.ModelValueToSliderValue(25), 0.25);
}

} // namespace zylui::controls
