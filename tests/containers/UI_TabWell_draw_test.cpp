/*
 * Compares the recorded drawing commands of a tab well's background with the text expected for
 * each mix of flags, shaders and clip. Each case sets both the shaders and the clip, so none
 * depends on the one before.
 */
#include "support/PainterTest.h"
#include "zylui/containers/UI_TabWell.h"

namespace zylui::controls {

namespace {

class UI_TabWellDrawTest : public PainterTest { };

} // namespace

// The shading at the ends reaches as far in as the well is high: from 0 to 21 on the left, from
// 200 back to 179 on the right. The dialog flag wins over focus and shaders and leaves two flat
// paints.
TEST_F(UI_TabWellDrawTest, IsShadedAndLitAtItsEndsExceptInDialogs)
{
    constexpr RectT<Long32> kAll(0, 0, 400, 300);
    struct {
        char const* name;
        ULong32 flags;
        bool shaders;
        // The last case clips from y 30 down, below a background that ends at 21, so no command
        // may be recorded.
        RectT<Long32> clip;
        char const* drawing;
    } const cases[] = {
        {"plain", 0, true, kAll,
            "shade 0,0 to 0,21 0:292 1:291"
            " | shade 0,0 to 21,21 0:292 1:292 | shade 0,0 to 21,0 0:292 1:292"
            " | shade 200,0 to 179,21 0:292 1:292 | shade 200,0 to 179,0 0:292 1:292"
            " | paint 284 0,20 200x1"},
        {"with the focus and without gradients", kTabWellDraw_Focused, false, kAll,
            "paint 292 0,0 200x21 | paint 290 0,20 200x1"},
        {"in a dialog", kTabWellDraw_Focused | kTabWellDraw_Dialog, true, kAll,
            "paint 277 0,0 200x21 | paint 284 0,20 200x1"},
        {"out of sight", 0, true, {0, 30, 400, 100}, ""},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        supplier.SetShadersEnabled(c.shaders);
        surface.clip = c.clip;
        UI_TabWell::DrawBackground(
            {0, 0, 200, 21}, Flags<ULong32>(c.flags), &drawbot, theme, /*isVertical=*/false);
        EXPECT_EQ(PopDrawing(), c.drawing);
    }
}

} // namespace zylui::controls
