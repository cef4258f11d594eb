/*
 * Checks what UI_Button::Draw paints for a given DrawButtonParameters record, and how such a
 * record is filled from a button. The fixture keeps one record with a theme and a rectangle of 40
 * by 20. Each test changes some settings, paints, and compares a text that lists the strokes,
 * shades and fills in order with their colour numbers. As the record stays the same within a test,
 * settings carry over from one Paint to the next until they are set again.
 */
#include "support/PainterTest.h"
#include "zylui/controls/DrawButtonFace.h"
#include "zylui/controls/DrawButtonParameters.h"
#include "zylui/controls/UI_OwnerDrawButton.h"

namespace zylui::controls {

using ::testing::HasSubstr;
using ::testing::Not;

namespace {

class UI_ButtonDrawTest : public PainterTest {
protected:
    UI_ButtonDrawTest()
    {
        params.SetTheme(theme);
        params.SetRectF({0, 0, 40, 20});
    }

    // Returns just what this call drew, since popping empties the record of the drawing. Tests can
    // therefore paint repeatedly and compare whole strings.
    std::string Paint()
    {
        UI_Button::Draw(params, &drawbot);
        return PopDrawing();
    }

    DrawButtonParameters params;
};

} // namespace

// "stroke 20 w1" is an outline in colour 20, 1 wide. "shade 2,18 to 2,2" runs upward within the 20
// high rectangle, 2 in from each edge, followed by its stops as position:colour. A pressed or
// disabled face runs downward instead. The selected look runs upward even when pressed, and its
// colours come before those of a custom control, as the row with 357 shows.
TEST_F(UI_ButtonDrawTest, TheStateChoosesTheColours)
{
    constexpr ULong32 kDown = kControlStateDown;
    constexpr ULong32 kOver = kControlStateRollover;
    constexpr ULong32 kDisabled = kControlStateDisabled;
    struct {
        ULong32 state;
        bool selected, custom;
        char const* drawing;
    } const cases[] = {
        {0, false, false, "stroke 20 w1 | shade 2,18 to 2,2 0:29 0.401:30 1:30"},
        {kDown, false, false, "stroke 21 w1 | shade 2,2 to 2,18 0:31 0.758:32 1:32"},
        {kOver, false, false, "stroke 22 w1 | shade 2,18 to 2,2 0:33 0.401:34 1:34"},
        {kOver | kDown, false, false, "stroke 23 w1 | shade 2,2 to 2,18 0:35 0.629:36 1:36"},
        {kDisabled | kOver, false, false, "stroke 47 w1 | shade 2,2 to 2,18 0:37 0.758:38 1:38"},
        {kDisabled | kDown, false, false, "stroke 24 w1 | shade 2,2 to 2,18 0:39 0.629:40 1:40"},
        {0, true, false, "stroke 356 w1 | shade 2,18 to 2,2 0:341 0.629:342 1:342"},
        {kOver | kDown, true, false, "stroke 356 w1 | shade 2,18 to 2,2 0:343 0.629:344 1:344"},
        {kDisabled, true, true, "stroke 357 w1 | shade 2,18 to 2,2 0:347 0.629:348 1:348"},
        {0, false, true, "stroke 10021 w1 | shade 2,18 to 2,2 0:10041 0.401:10042 1:10042"},
        {kDown, false, true, "stroke 10006 w1 | shade 2,2 to 2,18 0:10039 0.758:10040 1:10040"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.drawing);
        params.SetControlState(Flags<ULong32>(c.state));
        // All three settings are written in each round, since the record still holds those of the
        // round before.
        params.SetSelectedAppearance(c.selected);
        params.SetIsCustomControl(c.custom);
        EXPECT_EQ(Paint(), c.drawing);
    }
}

// 29 and 30 are the two colours of the gradient in the same state. Full brightness gives the first
// as a flat fill and zero gives the second.
TEST_F(UI_ButtonDrawTest, WithoutGradientsTheBrightnessOfTheThemeMixesTheFace)
{
    supplier.SetShadersEnabled(false);
    ui::Theme::Get().SetBrightness(1);
    EXPECT_EQ(Paint(), "stroke 20 w1 | fill 29");
    ui::Theme::Get().SetBrightness(0);
    EXPECT_EQ(Paint(), "stroke 20 w1 | fill 30");
}

// The default look stays on throughout, and each SetControlState replaces the state before. The
// ring goes from 19 to 18 with the focus, and to 309 when disabled.
TEST_F(UI_ButtonDrawTest, TheRingOfTheFocusHidesThatOfTheDefaultButton)
{
    params.SetDefaultAppearance(true);
    EXPECT_THAT(Paint(), HasSubstr("stroke 19 w2 | "));
    params.SetControlState(Flags<ULong32>(kControlStateFocused));
    EXPECT_THAT(Paint(), HasSubstr("stroke 18 w2 | "));
    params.SetControlState(Flags<ULong32>(kControlStateDisabled));
    EXPECT_THAT(Paint(), HasSubstr("stroke 309 w2 | "));
}

// The outline and the focus each take 1 from every side. Without kept room the shade starts at 0,
// 1 or 2 depending on how many of them are drawn; with kept room it starts at 2 in any case.
TEST_F(UI_ButtonDrawTest, WhatIsNotDrawnLeavesItsRoomOrGivesItUp)
{
    struct {
        bool keepsRoom, focused, outline;
        char const* gradient;
    } const cases[] = {
        {true, false, false, "shade 2,18 to 2,2"},
        {true, true, true, "shade 2,18 to 2,2"},
        {false, false, false, "shade 0,20 to 0,0"},
        {false, false, true, "shade 1,19 to 1,1"},
        {false, true, true, "shade 2,18 to 2,2"},
    };
    for (auto const& c : cases) {
        params.SetInsetUndrawnSpace(c.keepsRoom);
        params.SetControlState(Flags<ULong32>().Set(kControlStateFocused, c.focused));
        params.SetDrawOutline(c.outline);
        EXPECT_THAT(Paint(), HasSubstr(c.gradient));
    }
    // 4 - 2 * 2 leaves no face within a rectangle of 4 by 4, so the shade is left out.
    params.SetRectF({0, 0, 4, 4});
    params.SetInsetUndrawnSpace(true);
    EXPECT_THAT(Paint(), Not(HasSubstr("shade")));
    params.SetStrokeSize(4);
    EXPECT_EQ(Paint(), "") << "no room within the strokes";
}

TEST_F(UI_ButtonDrawTest, ColoursCanBeReplaced)
{
    UI_ColorChangeSupport colors;
    colors.ReplaceColor(20, 300);
    colors.ReplaceColor(20, 301); // too late
    colors.ReplaceColor(300, 302); // not for 20
    // The record keeps the address of the map, not a copy. That is why ResetColors further down
    // takes effect without setting it again.
    params.SetColorChangeMap(&colors.GetColorChangeMap());
    EXPECT_THAT(Paint(), HasSubstr("stroke 300 w1"));
    colors.ResetColors();
    EXPECT_THAT(Paint(), HasSubstr("stroke 20 w1"));
}

TEST_F(UI_ButtonDrawTest, TheFaceDrawerGetsTheButtonsRectAndOffset)
{
    // Paints a rectangle from the offset and the size it is handed, so that both can be read in
    // the drawing: 3,4 and 40x20.
    struct Face : DrawButtonFace {
        void Draw(Flags<ULong32>, RectT<float> const& rect, PointT<float> const& offset,
            drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme>,
            ColorChangeMap const*) const override
        {
            drawbot->GetSurface()->PaintRect({0, 1}, {offset, rect.GetSize()});
        }
    } const face;
    params.SetDrawButtonFace(&face);
    params.SetOffset({3, 4});
    // Leaves out the outline and the shade, so that nothing but the face drawer's work remains.
    params.SetDrawContainer(false);
    EXPECT_EQ(Paint(), "paint 0 3,4 40x20");
}

TEST_F(UI_ButtonDrawTest, ARecordTakesWhatTheButtonIsSetTo)
{
    UI_OwnerDrawButton button;
    // The button lives on the stack, where deletion through its reference count would be undefined
    // behaviour.
    button.SetNeverDelete();
    // The first width is for the plain look, the second for the default button. The record picks
    // one when it is built.
    button.SetStrokeSizes({1.f, 3.f});
    button.SetContentOffset({1, 2});
    button.SetDisplayBorderNever(true);
    DrawButtonParameters const plain(&button);
    EXPECT_EQ(plain.GetStrokeSize(), 1);
    EXPECT_EQ(plain.GetOffset(), PointT<float>(1, 2));
    EXPECT_FALSE(plain.GetDrawOutline());
    EXPECT_TRUE(plain.GetDrawContainer());
    // Compares addresses: the record refers to the button's own map, so the button has to outlive
    // it.
    EXPECT_EQ(plain.GetColorChangeMap(), &button.GetColorChangeMap());

    button.SetDefaultAppearance(true);
    button.SetDisplayBorderNever(false);
    EXPECT_EQ(DrawButtonParameters(&button).GetStrokeSize(), 3);
    EXPECT_TRUE(DrawButtonParameters(&button).GetDrawOutline());

    // Without a button the record falls back on the global theme and on a known value.
    DrawButtonParameters const empty(nullptr);
    EXPECT_EQ(empty.GetTheme(), &ui::Theme::Get());
    EXPECT_FALSE(empty.GetValueUnknown());
}

} // namespace zylui::controls
