/*
 * Checks a radio button both as a live control and as a drawing. One fixture shows the control in
 * a window and sends it clicks, hit tests and theme changes. The other fills a parameter object,
 * passes it to the static Draw function and compares the recorded drawing commands as text. The
 * parameters stay as they were from one Paint to the next, so a test sets whatever differs between
 * its cases.
 */
#include "zylui/controls/UI_RadioButton.h"

#include "support/ControlTest.h"
#include "support/PainterTest.h"
#include "zylui/controls/DrawRadioButtonParams.h"

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::Not;

namespace {

class UI_RadioButtonTest : public ControlTest {
protected:
    boost::intrusive_ptr<UI_RadioButton> button = Show(new UI_RadioButton, {0, 0, 100, 20});
};

class UI_RadioButtonDrawTest : public PainterTest {
protected:
    UI_RadioButtonDrawTest()
    {
        params.SetTheme(theme);
        params.SetRectF({0, 0, 100, 20});
        params.SetButtonSize(14);
    }

    std::string Paint()
    {
        UI_RadioButton::Draw(params, &drawbot);
        return PopDrawing();
    }

    DrawRadioButtonParams params;
};

} // namespace

TEST_F(UI_RadioButtonTest, APressTurnsItOnAndNeverOff)
{
    std::vector<RadioValue> values;
    button->NotifyWhenChanged(Callback([&] { values.push_back(button->GetValue()); }));
    Click(*button);
    Click(*button);
    // The second click changes nothing, yet listeners hear of it again, with the button still on.
    EXPECT_THAT(values, ElementsAre(kRadioOn, kRadioOn));
}

TEST_F(UI_RadioButtonTest, OnlyTheMarkAndTheLabelCanBeHit)
{
    EXPECT_TRUE(button->UI_HitTest({5, 5}));
    // The same point misses without a label and hits with one. At x = 80 it misses even then, so
    // the hit area ends with the text and not with the control, which is 100 wide.
    EXPECT_FALSE(button->UI_HitTest({25, 5}));
    button->SetText(L"Line");
    EXPECT_TRUE(button->UI_HitTest({25, 5}));
    EXPECT_FALSE(button->UI_HitTest({80, 5}));
}

TEST_F(UI_RadioButtonTest, MarkAndLabelShareTheRect)
{
    // Rects are x, y, width, height. The label starts 3 after the mark, at 14 + 3 = 17, and gets
    // the remaining 100 - 17 = 83. Vertical alignment centres the mark: (20 - 14) / 2 = 3.
    struct {
        RectT<float> rect;
        bool verticalAlign;
        RectT<float> mark, label;
    } const cases[] = {
        {{0, 0, 100, 20}, false, {0, 0, 14, 14}, {17, 0, 83, 20}},
        {{0, 0, 100, 20}, true, {0, 3, 14, 14}, {17, 3, 83, 14}},
        {{50, 0, 100, 20}, false, {50, 0, 14, 14}, {67, 0, 83, 20}},
        {{0, 0, 10, 20}, false, {0, 0, 10, 14}, {3, 0, -3, 20}},
    };
    for (auto const& c : cases) {
        auto const [mark, label] = UI_RadioButton::GetButtonTextRects(14, c.rect, c.verticalAlign);
        EXPECT_EQ(mark, c.mark);
        EXPECT_EQ(label, c.label);
    }
}

TEST_F(UI_RadioButtonTest, TheMarkFollowsTheThemeAtOnce)
{
    // Repaints before each shot, so the pictures show the theme's colours of that moment.
    auto const shoot = [&] {
        button->UI_InvalidateAll();
        return GetPicture();
    };
    auto const before = shoot();
    ui::Theme::Get().SetColor(ui::kColorRadioRim, {1, 0, 0, 1});
    EXPECT_NE(shoot(), before);
    ui::Theme::Get().Update(); // its own colours again
    EXPECT_EQ(shoot(), before);
}

TEST_F(UI_RadioButtonDrawTest, TheStateChoosesTheColours)
{
    // Disabled wins over rollover and gives the same drawing as no state at all. Down wins over
    // rollover too, and shifts the shading by 1, from 2..12 to 3..13. Focus changes nothing but
    // the first fill.
    struct {
        ULong32 state;
        char const* drawing;
    } const cases[] = {
        {0, "fill 0 | shade 2,2 to 2,12 0:2 0.297:3 1:3 | stroke 1 w1"},
        {kControlStateRollover, "fill 0 | shade 2,2 to 2,12 0:4 0.297:5 1:5 | stroke 1 w1"},
        {kControlStateDisabled | kControlStateRollover,
            "fill 0 | shade 2,2 to 2,12 0:2 0.297:3 1:3 | stroke 1 w1"},
        {kControlStateDown | kControlStateRollover,
            "fill 0 | fill 11 | shade 2,3 to 2,13 0:6 0.297:7 1:7 | stroke 1 w1"},
        {kControlStateFocused, "fill 8 | shade 2,2 to 2,12 0:2 0.297:3 1:3 | stroke 1 w1"},
    };
    for (auto const& c : cases) {
        params.SetControlState(Flags<ULong32>(c.state));
        EXPECT_EQ(Paint(), c.drawing);
    }
    // The state of the last case, focused, still applies here, so only the part that the mark adds
    // is compared.
    params.SetRadioValue(kRadioOn);
    EXPECT_THAT(Paint(), HasSubstr("stroke 1 w1 | fill 10 | fill 9"));
}

TEST_F(UI_RadioButtonDrawTest, TheMarkIsNoHigherThanTheButton)
{
    // The label's x shows the size the mark really got, plus 3. A size of 28 gives 31 in a height
    // of 40, but only 14 + 3 = 17 in a height of 14.
    struct {
        float buttonSize, height;
        char const* label;
    } const cases[] = {{14, 20, "17,11 left"}, {28, 40, "31,18 left"}, {28, 14, "17,11 left"}};
    params.SetString(L"Line");
    params.SetFontSize(10);
    for (auto const& c : cases) {
        params.SetButtonSize(c.buttonSize);
        params.SetRectF({0, 0, 100, c.height});
        EXPECT_THAT(Paint(), HasSubstr(c.label));
    }
}

} // namespace zylui::controls
