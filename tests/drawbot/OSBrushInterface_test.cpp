/*
 * Checks which gradient stops are accepted, then the colours that a radial gradient paints.
 * RaisedCode turns a refusal into a number, and 0 stands for none.
 */
#include "support/Picture.h"
#include "support/RaisedCode.h"

namespace zylui::drawbot {
namespace {

using OSBrushInterfaceTest = PictureTest;

TEST_F(OSBrushInterfaceTest, AGradientNeedsStopsAtBothEnds)
{
    ColorRGBA const colors[] = {kRed, kBlue};
    auto const make = [&](float last, int count) {
        float const positions[] = {0, last};
        return RaisedCode([&] {
            LinearShaderP(supplier.get(), {0, 0}, {8, 0}, colors, positions, count);
        });
    };
    EXPECT_EQ(make(1, 2), 0);
    // The last stop has to lie at 1, and a single stop is too few.
    EXPECT_EQ(make(0.9f, 2), 30);
    EXPECT_EQ(make(1, 1), 30);
}

TEST_F(OSBrushInterfaceTest, RadialGradientsRunFromTheCentre)
{
    Picture picture(supplier.get(), 9, 1);
    boost::intrusive_ptr<ShaderInterface> const shader(
        supplier->NewRadialShader({4.5f, 0.5f}, {8.5f, 0.5f}, kRed, kBlue));
    PathP path(supplier.get());
    path->AddRect(RectT<float>(0, 0, 9, 1));
    picture->ShadePath(*shader, path, kFillWinding);
    picture->Flush();
    auto const getRed = [&](int x) { return picture.pixels[x] >> 16 & 0xFF; };
    // Pixel 4 has its centre at 4.5, the middle of the gradient. Pixels 2 and 6 lie 2 away from
    // it, half the radius of 4, so red has halved.
    EXPECT_NEAR(getRed(4), 255, 2);
    EXPECT_NEAR(getRed(2), 128, 2);
    EXPECT_NEAR(getRed(6), 128, 2);
}

} // namespace
} // namespace zylui::drawbot
