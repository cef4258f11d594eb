/*
 * Checks where an editable number and its label lie, what part of them takes the mouse, and how
 * they are drawn. The hit tests use a shown control; the others call the static layout and drawing
 * functions, which need no control. Widths follow the test font: at size 10 the text \"12.5\" is
 * 20 wide.
 */
#include "zylui/controls/UI_HotText.h"

#include "support/ControlTest.h"
#include "support/PainterTest.h"
#include "zylui/controls/DrawHotTextParameters.h"

namespace zylui::controls {

using ::testing::HasSubstr;

namespace {

class UI_HotTextTest : public ControlTest { };

// Holds one set of parameters that the tests alter before they call Paint, which also empties the
// recording.
class UI_HotTextDrawTest : public PainterTest {
protected:
    UI_HotTextDrawTest()
    {
        params.SetTheme(theme);
        params.SetRectF({0, 0, 100, 20});
        params.SetFontSize(10);
        params.SetTextString(L"12.5");
    }

    std::string Paint()
    {
        UI_HotText::Draw(params, &drawbot);
        return PopDrawing();
    }

    DrawHotTextParameters params;
};

} // namespace

TEST_F(UI_HotTextTest, OnlyTheTextAndItsLabelCanBeHit)
{
    auto const hotText = Show(new UI_HotText, {10, 10, 200, 20});
    // While there is no text, the whole control takes the mouse, or nobody could click into an
    // empty one.
    EXPECT_TRUE(hotText->UI_HitTest({150, 10}));
    hotText->SetText(L"12.5", /*makeValueKnown=*/true);
    EXPECT_TRUE(hotText->IsValueKnown());
    EXPECT_TRUE(hotText->UI_HitTest({10, 10}));
    EXPECT_FALSE(hotText->UI_HitTest({1, 10}));
    EXPECT_FALSE(hotText->UI_HitTest({50, 10}));
    // The label lengthens the area that can be hit, so x = 50 now counts.
    hotText->SetTextLabel(L"millimetres");
    EXPECT_TRUE(hotText->UI_HitTest({50, 10}));
    // Aligned to the end, text and label move to the right and leave x = 50 empty.
    hotText->SetAlignment(kAlignEnd);
    EXPECT_FALSE(hotText->UI_HitTest({50, 10}));
    EXPECT_TRUE(hotText->UI_HitTest({190, 10}));
}

TEST_F(UI_HotTextDrawTest, TextAndLabelStandTogether)
{
    // Without spacing of its own the label keeps a gap of 2.5: the text ends at 2 + 20 = 22 and
    // the label starts at 24.5. A spacing of 5 replaces that gap, giving 27. At the end the label
    // starts at 63 + 20 + 5 = 88.
    struct {
        ControlAlignment alignment;
        wchar_t const* label;
        float spacing, textLeft, labelLeft;
    } const cases[] = {
        {kAlignStart, nullptr, 0, 2, 22},
        {kAlignStart, L"px", 0, 2, 24.5f},
        {kAlignStart, L"px", 5, 2, 27},
        {kAlignEnd, L"px", 5, 63, 88},
    };
    for (auto const& c : cases) {
        RectT<float> text, label;
        UI_HotText::UI_TextRectStatic({0, 0, 100, 20}, c.alignment, L"12.5", c.label, 10, &supplier,
            theme, &text, &label, nullptr, c.spacing);
        EXPECT_EQ(text, RectT<float>(c.textLeft, 0, 20, 20));
        EXPECT_EQ(label.Left(), c.labelLeft);
    }
}

TEST_F(UI_HotTextDrawTest, TheStateChoosesTheColours)
{
    params.SetLabelString(L"px");
    // The label has a colour of its own that changes only for the disabled state, while text and
    // underline change in each case. Only focus adds a fill.
    struct {
        ULong32 state;
        char const* drawing;
    } const cases[] = {
        {0, "text 220 \"12.5\" 2,14 left | text 282 \"px\" 34.5,14 right | stroke 224 w1 sharp"},
        {kControlStateRollover | kControlStateDown,
            "text 221 \"12.5\" 2,14 left | text 282 \"px\" 34.5,14 right | stroke 225 w1 sharp"},
        {kControlStateRollover | kControlStateFocused,
            "fill 228 | text 223 \"12.5\" 2,14 left | text 282 \"px\" 34.5,14 right"
            " | stroke 227 w1 sharp"},
        {kControlStateDisabled,
            "text 222 \"12.5\" 2,14 left | text 283 \"px\" 34.5,14 right | stroke 226 w1 sharp"},
    };
    for (auto const& c : cases) {
        params.SetControlState(Flags<ULong32>(c.state));
        EXPECT_EQ(Paint(), c.drawing);
    }
}

TEST_F(UI_HotTextDrawTest, TheUnderlineIsSharpOnlyOnWholePixels)
{
    // At scale 2 the line of width 1 covers two pixels and is no longer drawn sharp.
    MatrixT<float> matrix(true);
    surface.Transform(matrix.Scale(2, 2, 0, 0));
    EXPECT_THAT(Paint(), HasSubstr("stroke 224 w1"));
    EXPECT_THAT(Paint(), ::testing::Not(HasSubstr("sharp")));
}

} // namespace zylui::controls
