/*
 * Checks the divider twice: first as lists of drawing commands, given a rectangle and a scale,
 * then as pixels in a real window. The first test fixes the geometry and the switch from flat
 * fills to shades, the second that rounding at broken scales leaves one dark row.
 */
#include "zylui/controls/UI_Divider.h"

#include "support/ControlTest.h"
#include "support/PainterTest.h"
#include "zylui/controls/DrawParameters.h"

namespace zylui::controls {

namespace {

class UI_DividerTest : public PainterTest { };

} // namespace

TEST_F(UI_DividerTest, ItRunsAlongTheLongerSideAndFadesWhenThick)
{
    // Two units at scale 1.25 are 2.5 pixels, which still gives flat lines of one pixel (0.8
    // units), ending at 12. Four pixels give shades, whether from scale 2 or from a height of 4.
    struct {
        float scale;
        RectT<float> rect;
        std::vector<std::string> lines;
    } const cases[] = {
        {1, {0, 0, 100, 2},
            {"fill 183 M0,0 L100,0 L100,1 L0,1 Z", "fill 184 M0,1 L100,1 L100,2 L0,2 Z"}},
        {1, {5, 0, 2, 100},
            {"fill 183 M5,0 L6,0 L6,100 L5,100 Z", "fill 184 M6,0 L7,0 L7,100 L6,100 Z"}},
        {1.25f, {0, 10, 100, 2}, // still two lines of one pixel
            {"fill 183 M0,10.4 L100,10.4 L100,11.2 L0,11.2 Z",
                "fill 184 M0,11.2 L100,11.2 L100,12 L0,12 Z"}},
        {2, {0, 0, 100, 2},
            {"shade 0,0 to 0,1 0:277 1:183 M0,0 L100,0 L100,1 L0,1 Z",
                "shade 0,1 to 0,2 0:184 1:277 M0,1 L100,1 L100,2 L0,2 Z"}},
        {1, {0, 0, 100, 4},
            {"shade 0,0 to 0,2 0:277 1:183 M0,0 L100,0 L100,2 L0,2 Z",
                "shade 0,2 to 0,4 0:184 1:277 M0,2 L100,2 L100,4 L0,4 Z"}},
    };
    for (auto const& c : cases) {
        DrawParameters params;
        params.SetTheme(theme);
        params.SetRectF(c.rect);
        {
            // Puts the surface back at the end of the block, so that one case's scale does not
            // reach the next.
            drawbot::ScSaveSurfaceState const saved(&surface);
            MatrixT<float> transform(true);
            transform[0][0] = transform[1][1] = c.scale;
            surface.Transform(transform);
            UI_Divider::Draw(params, &drawbot);
        }
        std::vector<std::string> lines;
        for (auto const& line : std::exchange(surface.lines, {}))
            lines.push_back(WithNumbers(line));
        EXPECT_EQ(lines, c.lines);
    }
}

using UI_DividerOnScreenTest = ControlTest;

TEST_F(UI_DividerOnScreenTest, HasItsDarkLineWhereverItLies)
{
    for (float const scale : {1.f, 1.25f, 1.5f, 1.75f}) {
        manager.SetScaleMatrix({{0, 0}, {scale, scale}});
        for (int y = 10; y < 14; ++y) {
            SCOPED_TRACE(testing::Message() << y << " at scale " << scale);
            // At scale 1.25 an odd y gets floor(2.5) / 1.25 = 1.6 units, which is two whole
            // pixels.
            float const height = y == 13 ? 1 // half of it
                : y % 2 == 0             ? 2
                             : std::floor(2 * scale) / scale; // as arrangements place it
            auto const divider = Show(new UI_Divider, {0, float(y), 100, height});
            auto const shot = desk.GetScreenshot(window.GetPlatformWindow());
            // Row 0 lies above every divider tried here, so it gives the background to compare
            // with.
            int darkPixels = 0;
            for (int row = 0; row < 50; ++row)
                darkPixels += shot.At(50, row) < shot.At(50, 0);
            EXPECT_EQ(darkPixels, 1);
            content->ChildRemove(divider);
        }
    }
}

} // namespace zylui::controls
