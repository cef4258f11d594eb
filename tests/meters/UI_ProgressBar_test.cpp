/*
 * Checks a progress bar by what is on the screen: how many pixels are filled, which rectangle is
 * repainted for a step, and whether the stripes of an unknown value move. Most expectations follow
 * from the bar being 200 units wide with its left edge at 10, so a share of the total turns
 * directly into a column of the window. The tests let the desk run before a step where the step
 * has to start from a bar that is already painted.
 */
#include "zylui/meters/UI_ProgressBar.h"

#include "support/ControlTest.h"
#include "zylui/themes/Theme.h"

namespace zylui::controls {

namespace {

class ProgressBarTest : public ControlTest {
protected:
    // How far the bar reaches, in pixels of the window
    int GetFilled()
    {
        // Reads one row of pixels at half height, from the left edge until the trough colour
        // appears. The first three pixels count as filled whatever their colour, because the frame
        // is there, so an empty bar gives 3 and not 0. The trough colour comes from the global
        // theme, so this does not suit a bar with a theme supplier of its own.
        auto const shot = desk.GetScreenshot(window.GetPlatformWindow());
        PointT<float> const corner = bar->UI_LocalToGlobalF(PointT<float>(0, 0));
        PointT<float> const end =
            bar->UI_LocalToGlobalF(bar->UI_GetLocalRectF(false).GetBottomRight());
        int const y = static_cast<int>((corner.y + end.y) / 2);
        int const first = static_cast<int>(corner.x);
        int const last = static_cast<int>(end.x);
        auto const empty = ui::ToPixel(ui::Theme::Get().GetColor(ui::kColorTrough));
        int filled = first;
        while (filled < last && (filled < first + 3 || shot.At(filled, y) != empty))
            ++filled;
        return filled - first;
    }

    boost::intrusive_ptr<UI_ProgressBar> bar = Show(new UI_ProgressBar, {10, 10, 200, 12});
};

} // namespace

TEST_F(ProgressBarTest, IsAsLongAsTheSharePastAnyResize)
{
    // 3 of 2 stops at the full width, and the largest 32-bit amounts must not overflow when they
    // are scaled to the width. A total of 0 fills nothing.
    struct {
        ULong32 amount, total;
        float width;
        int filled;
    } const cases[] = {
        {1, 2, 200, 100}, {2, 2, 100, 100}, // no longer than before, but all of it
        {1, 4, 200, 50}, {3, 2, 200, 200}, {0xFFFFFFFF, 0xFFFFFFFF, 200, 200},
        {1, 0, 200, 3}, // the frame
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.amount);
        bar->UI_SetLocalRectF({10, 10, c.width, 12});
        // Paints the old share at the new width first, so that SetProgress has to correct a
        // picture that is already there.
        desk.Run();
        bar->SetProgress(c.amount, c.total);
        EXPECT_EQ(GetFilled(), c.filled);
        EXPECT_TRUE(IsUpToDate());
    }
}

TEST_F(ProgressBarTest, StripesOutOfViewCostNothing)
{
    bar->SetValueUnknown();
    // Painting has to be limited to what is visible: with stripes over the whole height of 1e9,
    // the run below would hardly finish.
    bar->UI_SetLocalRectF({10, 10, 200, 1e9f});
    desk.Run(); // to an end
    bar->UI_SetLocalRectF({10, 10, 200, 12});
    EXPECT_TRUE(IsUpToDate());
}

TEST_F(ProgressBarTest, StepsRepaintTheColumnThatTheyFill)
{
    // One pixel stands for 10 of the 2,000, and each row starts from the one before. From 200 to
    // 500 the fill grows from 20 to 50 pixels, so 30 are repainted from x = 10 + 20. 509 still
    // fills 50, and going back to 400 clears the ten from x = 50. At scale 2, 405 is 40.5 units,
    // and the whole unit from 40 to 41 is repainted, pixels 100 to 102.
    struct {
        float scale;
        ULong32 amount; // of 2,000
        RectT<Long32> repainted;
    } const cases[] = {
        {1, 200, {10, 10, 20, 12}}, {1, 500, {30, 10, 30, 12}}, {1, 509, {}}, // less than a pixel
        {1, 400, {50, 10, 10, 12}}, {2, 405, {100, 20, 2, 24}}, // half a unit
    };
    bar->SetProgress(0, 2000);
    desk.Run();
    for (auto const& c : cases) {
        SCOPED_TRACE(c.amount);
        SetScale(*bar, c.scale);
        bar->SetProgress(c.amount, 2000);
        EXPECT_EQ(PopRepainted(), c.repainted);
        EXPECT_TRUE(IsUpToDate());
    }
}

TEST_F(ProgressBarTest, UnknownProgressMovesInAnyWindow)
{
    boost::intrusive_ptr<ui::UI_SubView> const page(new ui::UI_SubView);
    page->UI_SetLocalRectF({0, 0, 400, 100});
    page->UI_Show(true);
    content->ChildRemove(bar);
    page->ChildPushBack(bar);
    auto const moves = [this] {
        auto const before = GetPicture();
        desk.Advance(100);
        return GetPicture() != before;
    };

    // The value becomes unknown while the page is in no window. The movement must start when the
    // page enters one, and again after it has left and come back.
    bar->SetValueUnknown();
    content->ChildPushBack(page);
    EXPECT_TRUE(moves());
    content->ChildRemove(page);
    content->ChildPushBack(page);
    EXPECT_TRUE(moves());

    bar->SetProgress(1, 2);
    EXPECT_FALSE(moves());
    EXPECT_EQ(GetFilled(), 100);
}

TEST_F(ProgressBarTest, ANewThemeShowsAtOnce)
{
    // Half full, so that the fill colour whose change is expected is on the screen at all.
    bar->SetProgress(1, 2);
    auto const before = GetPicture();
    ui::Theme::Get().SetColor(ui::kColorProgressFill, {1, 0, 0, 1});
    ui::Theme::Get().NotifyThemeChanged();
    EXPECT_NE(GetPicture(), before);
}

TEST_F(ProgressBarTest, ReadsAsAPercentage)
{
    auto const read = [this] {
        UTF16String value;
        EXPECT_TRUE(bar->Acc_GetValue(value));
        return value;
    };
    EXPECT_EQ(read(), L"0%");
    bar->SetProgress(1, 3);
    EXPECT_EQ(read(), L"33%");
    // Slightly more than the whole still reads as 100%. Without a total or a known value the text
    // is empty, yet the call succeeds.
    bar->SetProgress(0xFFFFFFFF, 0xFFFFFFFE);
    EXPECT_EQ(read(), L"100%");
    bar->SetProgress(1, 0);
    EXPECT_EQ(read(), L"");
    bar->SetValueUnknown();
    EXPECT_EQ(read(), L"");
}

TEST_F(ProgressBarTest, HasTheColoursOfItsPanel)
{
    auto const dark = ui::Theme::Get().Clone();
    dark->SetColor(ui::kColorTrough, {0.1f, 1});
    auto const getMiddle = [&] {
        // The bar spans 10 to 210 by 10 to 22, so this is its centre, where a bar without progress
        // shows its trough.
        return desk.GetScreenshot(window.GetPlatformWindow()).At(110, 16);
    };
    EXPECT_EQ(getMiddle(), ui::ToPixel(ui::Theme::Get().GetColor(ui::kColorTrough)));
    bar->UI_SetThemeSupplier(Callback([dark] { return dark; }));
    EXPECT_EQ(getMiddle(), ui::ToPixel(dark->GetColor(ui::kColorTrough)));
}

TEST_F(ProgressBarTest, ASubclassPreparesItsPictures)
{
    class PreparedBar : public UI_ProgressBar {
    public:
        void Prepare() const { RenderCacheImages(UI_GetLocalRectF(false)); }
    };
    auto const prepared = Show(new PreparedBar, {10, 40, 100, 12});
    // Called outside any painting, this must not put the bar at odds with what is on the screen.
    prepared->Prepare();
    EXPECT_TRUE(IsUpToDate());
}

} // namespace zylui::controls
