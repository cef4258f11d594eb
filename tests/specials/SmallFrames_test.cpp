/*
 * Shows controls one at a time in frames of 18 or 3 units, and compares the window with and
 * without each of them to its empty picture.
 */
#include "support/ControlTest.h"
#include "zylui/meters/UI_LevelMeterView.h"
#include "zylui/specials/UI_BrushShape.h"
#include "zylui/specials/UI_BrushShapePreview.h"
#include "zylui/specials/UI_ColorSwatchPair.h"
#include "zylui/specials/UI_PinSelector.h"

namespace zylui::controls {

using SmallFramesTest = ControlTest;

// What lies outside the frame would stay when the control goes.
TEST_F(SmallFramesTest, ControlsPaintNothingBeyondThem)
{
    struct {
        char const* name;
        // Holds the control from its construction on, so it outlives ChildRemove.
        boost::intrusive_ptr<ui::UI_SubView> control;
        float size;
    } const cases[] = {
        {"level meters", new UI_LevelMeterView(2, UI_LevelMeterView::kVertical, {}, L""), 18},
        {"brush shape", new UI_BrushShape, 18},
        {"its preview", new UI_BrushShapePreview(30, 50, 300, 0, 0, 0, true), 18},
        {"swatch pair", new UI_ColorSwatchPair, 18},
        {"pins", new UI_PinSelector, 3},
    };
    auto const empty = GetPicture();
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Show(c.control.get(), {150, 100, c.size, c.size});
        content->UI_InvalidateAll();
        // Without this check a control that painted nothing at all would pass the comparison after
        // its removal.
        EXPECT_TRUE(GetPicture() != empty);
        content->ChildRemove(c.control);
        EXPECT_TRUE(GetPicture() == empty);
    }
}

} // namespace zylui::controls
