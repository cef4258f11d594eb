/*
 * Checks how the colour stops of a linear shader are completed.
 */
#include "support/RaisedCode.h"
#include "support/RecordingSurface.h"

#include <gtest/gtest.h>

namespace zylui::drawbot {
namespace {

constexpr ColorRGBA kRed(1, 0, 0, 1);
constexpr ColorRGBA kBlue(0, 0, 1, 1);

TEST(SupplierInterface, StopsAreLedOnToTheEndsOfTheGradient)
{
    RecordingSupplier const supplier;
    auto const make = [&](LinearShaderP::Stops_ const& stops) {
        LinearShaderP const shader(&supplier, {0, 0}, {10, 0}, stops);
        return static_cast<RecordedShader const*>(shader.GetImpl())->text;
    };
    // The first colour is repeated at 0 and the last at 1. Stops already there are not doubled,
    // and an empty list, with no colour to repeat, raises.
    EXPECT_EQ(make({{0.25f, kRed}, {0.75f, kBlue}}),
        "0,0 to 10,0 0:#FF0000FF 0.25:#FF0000FF 0.75:#0000FFFF 1:#0000FFFF");
    EXPECT_EQ(make({{0, kRed}, {1, kBlue}}), "0,0 to 10,0 0:#FF0000FF 1:#0000FFFF");
    EXPECT_EQ(RaisedCode([&] { make({}); }), 30);
}

} // namespace
} // namespace zylui::drawbot
