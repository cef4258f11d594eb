/*
 * Checks how a placard strip lines up its children and grows with them, and which color shows
 * behind them. Gaps and lengths add up along the strip, while its thickness of 20 stays.
 */
#include "zylui/containers/UI_PlacardView.h"

#include "support/ControlTest.h"

namespace zylui::controls {

namespace {

class UI_PlacardViewTest : public ControlTest {
protected:
    boost::intrusive_ptr<UI_PlacardView> ShowStrip(
        UI_PlacardView::PlacardOrientation orientation, float gap)
    {
        boost::intrusive_ptr<UI_PlacardView> const strip(
            new UI_PlacardView(orientation, gap, ui::kColorWindow, /*thickness=*/20));
        strip->UI_Show(true);
        content->ChildPushBack(strip);
        return strip;
    }
    // Returns the frame that the strip chose. The child is not shown from here, so the strip must
    // do it.
    static RectT<float> AddChild(UI_PlacardView& strip, float length)
    {
        boost::intrusive_ptr<ui::UI_SubView> const child(new ui::UI_SubView);
        strip.AddChildToPlacard(child, length);
        EXPECT_TRUE(child->UI_IsShown());
        return child->UI_GetLocalRectF(true);
    }
};

} // namespace

TEST_F(UI_PlacardViewTest, GrowsWithItsChildrenAndTheGapsAroundThem)
{
    auto const row = ShowStrip(UI_PlacardView::kPlacardHorizontal, 4);
    EXPECT_EQ(AddChild(*row, 30), RectT<float>(4, 0, 30, 20));
    RectT<float> frame = row->UI_GetLocalRectF(true);
    row->UI_SetLocalRectF(frame.Offset(50, 60)); // the children stand in the strip's coordinates
    // 4 + 30 + 4 gives the start at 38, and the end at 88 with a last gap of 4 gives the length of
    // 92.
    EXPECT_EQ(AddChild(*row, 50), RectT<float>(38, 0, 50, 20));
    EXPECT_EQ(row->UI_GetLocalRectF(true), RectT<float>(50, 60, 92, 20));

    auto const column = ShowStrip(UI_PlacardView::kPlacardVertical, 0);
    EXPECT_EQ(AddChild(*column, 30), RectT<float>(0, 0, 20, 30));
    column->AddGapToPlacard(7);
    // The 7 added move the start from 30 to 37, and this child brings the length to 87.
    EXPECT_EQ(AddChild(*column, 50), RectT<float>(0, 37, 20, 50));
    EXPECT_EQ(column->UI_GetLocalRectF(true), RectT<float>(0, 0, 20, 87));
}

TEST_F(UI_PlacardViewTest, HasAColorBehindItsChildrenOrNone)
{
    auto const paint = [&](unsigned long long color) {
        boost::intrusive_ptr<UI_PlacardView> const strip(
            new UI_PlacardView(UI_PlacardView::kPlacardHorizontal, 0, color, 20));
        AddChild(*strip, 30);
        strip->UI_Show(true);
        content->ChildPushBack(strip);
        auto const picture = desk.GetScreenshot(window.GetPlatformWindow());
        content->ChildRemove(strip);
        // Row 5, column 5 lies on the child, which leaves the strip's color or the window's in
        // sight.
        return picture.pixels[5 * picture.width + 5];
    };
    EXPECT_EQ(paint(ui::kColorSectionHeader), ui::ToPixel(ui::GetColor(ui::kColorSectionHeader)));
    EXPECT_EQ(paint(UI_PlacardView::kNoBackground), ui::ToPixel(ui::GetColor(ui::kColorWindow)));
}

} // namespace zylui::controls
