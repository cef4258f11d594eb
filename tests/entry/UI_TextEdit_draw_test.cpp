/*
 * Checks which layers the frame of a text field is painted with, and in what order. Each case
 * fills fresh parameters, paints them and compares the recorded drawing as one string.
 */
#include "support/PainterTest.h"
#include "zylui/entry/DrawTextEditParameters.h"
#include "zylui/entry/UI_TextEdit.h"

namespace zylui::controls {

using TextEditDrawTest = PainterTest;

TEST_F(TextEditDrawTest, TheStateChoosesTheLayersOfTheFrame)
{
    // Focus puts a plain fill in place of the outer shade, and an error changes just that fill,
    // from 161 to 337. The custom control also has other ends for its shades, such as 0,0 instead
    // of 0,1.
    struct {
        char const* name;
        ULong32 state;
        bool error, custom;
        char const* drawing;
    } const cases[] = {
        {"normal", 0, false, false,
            "shade 0,20 to 0,1 0:210 0.41:211 1:211 | fill 212"
            " | shade 2,2 to 2,18 0:213 0.39:214 1:214 | fill 278"},
        {"disabled", kControlStateDisabled, false, false,
            "shade 0,20 to 0,1 0:215 0.41:216 1:216 | fill 217"
            " | shade 2,2 to 2,18 0:218 0.39:219 1:219 | fill 279"},
        {"focused", kControlStateFocused, false, false,
            "fill 161 | fill 212"
            " | shade 2,2 to 2,18 0:213 0.39:214 1:214 | fill 278"},
        {"focused, wrong", kControlStateFocused, true, false,
            "fill 337 | fill 212"
            " | shade 2,2 to 2,18 0:213 0.39:214 1:214 | fill 278"},
        {"disabled custom control", kControlStateDisabled, false, true,
            "shade 0,20 to 0,0 0:10004 0.41:10005 1:10005 | fill 10006"
            " | shade 1,1 to 1,19 0:10007 0.39:10008 1:10008 | fill 10003"},
    };
    for (auto const& c : cases) {
        DrawTextEditParameters params;
        params.SetTheme(theme);
        params.SetRectF({0, 0, 100, 20});
        params.SetControlState(Flags<ULong32>(c.state));
        params.SetErrorState(c.error);
        params.SetIsCustomControl(c.custom);
        UI_TextEdit::Draw(params, &drawbot);
        EXPECT_EQ(PopDrawing(), c.drawing) << c.name;
        // Without the border nothing is painted in any of these states. The drawing above was
        // popped before, so it cannot show up here.
        params.SetDisplayBorder(false);
        UI_TextEdit::Draw(params, &drawbot);
        EXPECT_EQ(PopDrawing(), "") << c.name;
    }
}

} // namespace zylui::controls
