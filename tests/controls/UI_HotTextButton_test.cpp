/*
 * Checks a button that looks like a link, in a window for its cursor and presses, and on a
 * recording surface for its size and drawing.
 */
#include "zylui/controls/UI_HotTextButton.h"

#include "support/ControlTest.h"
#include "support/PainterTest.h"

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::HasSubstr;

namespace {

class UI_HotTextButtonTest : public ControlTest { };

class UI_HotTextButtonDrawTest : public PainterTest { };

} // namespace

TEST_F(UI_HotTextButtonTest, TheHandShowsOnlyWhereAPressWorks)
{
    // Positions below count from the button's own corner, so x = 100 is beyond its width of 80.
    auto const button = Show(new UI_HotTextButton, {10, 10, 80, 20});
    button->SetText(L"More");
    button->NotifyWhenChanged(OnMessage("changed"));
    HCURSOR const arrow = LoadCursorW(nullptr, IDC_ARROW);
    MoveTo(*button, {5, 5});
    EXPECT_NE(GetCursor(), arrow);
    Click(*button);
    EXPECT_THAT(PopHeard(), ElementsAre("changed"));

    MoveTo(*button, {100, 5});
    EXPECT_EQ(GetCursor(), arrow);
    button->SetDisabled(true);
    MoveTo(*button, {5, 5});
    EXPECT_EQ(GetCursor(), arrow);
}

TEST_F(UI_HotTextButtonDrawTest, ItLooksLikeALink)
{
    UI_HotTextButton button;
    button.SetNeverDelete();
    button.UI_SetLocalRectF({0, 0, 100, 20});
    button.SetCustomFontSize(12);
    // Without text there is nothing to underline: no size and no drawing.
    EXPECT_EQ(button.UI_GetRecommendedSize(&supplier), PointT<float>(0, 0));
    button.UI_Draw(&drawbot);
    EXPECT_EQ(PopDrawing(), "");

    button.SetText(L"More");
    // The second round asks again after the button took the recommended size, which must not make
    // it grow or shrink.
    for (int layouts = 0; layouts < 2; ++layouts) {
        EXPECT_EQ(button.UI_GetRecommendedSize(&supplier), PointT<float>(26, 20));
        button.UI_SetLocalRectF({{0, 0}, button.UI_GetRecommendedSize(&supplier)});
    }
    // The static form knows no control, so its height comes from the text alone: 14.5, not the
    // button's 20.
    EXPECT_EQ(UI_HotTextButton::UI_GetRecommendedSize(&supplier, theme, L"More", 12),
        PointT<float>(26, 14.5f));
    button.UI_Draw(&drawbot);
    EXPECT_THAT(PopDrawing(), HasSubstr("\"More\" 2,15 left | stroke"));
}

} // namespace zylui::controls
