/*
 * Tests the check box control from two sides. One fixture shows a live control and works it
 * through clicks, hit tests and the calls made by assistive programs, reading the value back
 * afterwards. The other needs no control: it fills in a parameters object, hands it to the static
 * Draw and compares the recorded drawing as text. The expected coordinates therefore depend on the
 * rectangle and mark size set in that fixture's constructor.
 */
#include "zylui/controls/UI_Checkbox.h"

#include "support/ControlTest.h"
#include "support/PainterTest.h"
#include "zylui/controls/DrawCheckBoxParams.h"

namespace zylui::controls {

using ::testing::HasSubstr;
using ::testing::Not;

namespace {

class UI_CheckboxTest : public ControlTest {
protected:
    // Built anew for each test, so a test starts with a box that has not been given a value.
    boost::intrusive_ptr<UI_Checkbox> box = Show(new UI_Checkbox, {0, 0, 100, 20});
};

class UI_CheckboxDrawTest : public PainterTest {
protected:
    UI_CheckboxDrawTest()
    {
        params.SetTheme(theme);
        // The label is expected at x 27: the left edge 10, plus the mark size 14, plus a gap of 3.
        params.SetRectF({10, 0, 100, 20});
        params.SetCheckSize(14);
    }

    std::string Paint()
    {
        UI_Checkbox::Draw(params, &drawbot);
        return PopDrawing();
    }

    DrawCheckBoxParams params;
};

} // namespace

TEST_F(UI_CheckboxTest, ClickTogglesBeforeListenersHear)
{
    struct {
        char const* name;
        bool triState;
        // With tri-state the cycle is on, mixed, off. A mixed value can also be set without
        // tri-state, and a click then turns it off.
        CheckboxValue before, after;
    } const cases[] = {
        {"off turns on", false, kCheckboxOff, kCheckboxOn},
        {"on turns off", false, kCheckboxOn, kCheckboxOff},
        {"tri-state goes through mixed", true, kCheckboxOn, kCheckboxMixed},
        {"mixed turns off, tri-state or not", false, kCheckboxMixed, kCheckboxOff},
    };

    std::vector<CheckboxValue> values;
    // The value is read from the control inside the callback, so a control that told its listeners
    // before changing would record the old value.
    box->NotifyWhenChanged(Callback([&] { values.push_back(box->GetValue()); }));

    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        box->SetTriState(c.triState);
        box->SetValue(c.before);
        // Drops whatever SetValue may have reported, so that only the click counts.
        values.clear();

        Click(*box);

        // Comparing the whole vector also catches a second notification for the same click.
        EXPECT_EQ(values, std::vector{c.after});
    }
}

TEST_F(UI_CheckboxTest, ItIsUnknownUntilItGetsAValue)
{
    EXPECT_TRUE(box->IsValueUnknown());
    // Off is a value too: setting it is enough to make the state known.
    box->SetChecked(false);
    EXPECT_TRUE(box->IsValueKnown());
}

TEST_F(UI_CheckboxTest, OnlyTheBoxAndTheLabelCanBeHit)
{
    EXPECT_TRUE(box->UI_HitTest({99, 5})) << "without a label all of it";
    box->SetText(L"Snap");
    EXPECT_TRUE(box->UI_HitTest({5, 5}));
    EXPECT_TRUE(box->UI_HitTest({25, 5}));
    // The control is 100 wide, so 80 is inside its bounds and misses only because it lies past the
    // end of the label.
    EXPECT_FALSE(box->UI_HitTest({80, 5}));
}

TEST_F(UI_CheckboxTest, AssistiveProgramsCanReadAndPressIt)
{
    box->SetText(L"Snap");
    UTF16String text;
    EXPECT_TRUE(box->Acc_GetName(text));
    EXPECT_EQ(text, L"Snap");

    Flags<ULong32> state;
    box->SetValue(kCheckboxMixed);
    box->Acc_GetState(state);
    // Mixed is not reported as checked.
    EXPECT_FALSE(state.IsSet(accessibility::kAccStateChecked));
    // The action is described by what it will do, so a checked box says Uncheck. The second round
    // leaves the box checked, which the last line of the test relies on.
    for (bool const checks : {false, true}) {
        box->SetChecked(!checks);
        box->Acc_GetDefaultActionDescription(text);
        EXPECT_EQ(text, checks ? L"Check" : L"Uncheck");
        EXPECT_TRUE(box->Acc_DoDefaultAction());
        box->Acc_GetState(state);
        EXPECT_EQ(state.IsSet(accessibility::kAccStateChecked), checks);
    }
    box->UI_Show(false);
    EXPECT_FALSE(box->Acc_DoDefaultAction());
    box->UI_Show(true);
    box->SetDisabled(true);
    EXPECT_FALSE(box->Acc_DoDefaultAction());
    // Neither refused action, hidden or disabled, has changed the value.
    EXPECT_TRUE(box->IsChecked());
}

TEST_F(UI_CheckboxDrawTest, TheStateChoosesTheColours)
{
    // The shades step inwards from the full mark size of 14: 0 to 14, 1 to 13, 2 to 12 and 3 to
    // 11. The text comes last.
    constexpr char const* kNormal = "shade 0,0 to 0,14 0:83 0.412:84 1:84"
                                    " | shade 1,1 to 1,13 0:81 0.537:82 1:82"
                                    " | shade 2,2 to 2,12 0:79 0.39:80 1:80"
                                    " | shade 2,3 to 2,11 0:77 0.401:78 1:78"
                                    " | text 49 \"Snap\" 27,11 left";
    params.SetString(L"Snap");
    params.SetFontSize(10);
    EXPECT_EQ(Paint(), kNormal);

    struct {
        ULong32 state;
        // Rows with two flags show which one wins: down over rollover, disabled over down.
        // Rollover and down run the inner shade from 11 up to 3 instead of 3 to 11; focus changes
        // the outer shade and leaves the text at 49.
        char const* parts[2];
    } const cases[] = {
        {kControlStateRollover, {"2,11 to 2,3 0:85 0.401:86 1:86", "text 51"}},
        {kControlStateDown | kControlStateRollover, {"2,11 to 2,3 0:93 0.401:94 1:94", "text 52"}},
        {kControlStateDisabled | kControlStateDown,
            {"2,3 to 2,11 0:101 0.401:102 1:102", "text 53"}},
        {kControlStateFocused, {"0,0 to 0,14 0:161 0.412:161 1:161", "text 49"}},
    };
    for (auto const& c : cases) {
        params.SetControlState(Flags<ULong32>(c.state));
        std::string const drawing = Paint();
        for (char const* const part : c.parts)
            EXPECT_THAT(drawing, HasSubstr(part));
    }
}

TEST_F(UI_CheckboxDrawTest, TheMarkSaysTheValue)
{
    struct {
        CheckboxValue value;
        // An unknown value is filled like a mixed one, with 117, even though the value itself is
        // off.
        bool unknown;
        char const* mark;
    } const cases[] = {
        {kCheckboxOn, false, "fill 121 | shade 0,0.071 to 0,0.817 0:113"},
        {kCheckboxMixed, false, "fill 117 | shade 0,0.429 to 0,0.571 0:109"},
        {kCheckboxOff, true, "fill 117"},
    };
    // Parameters without a value draw no fill, so a fill in the rows below can only come from the
    // mark.
    EXPECT_THAT(Paint(), Not(HasSubstr("fill")));
    for (auto const& c : cases) {
        params.SetCheckboxValue(c.value);
        params.SetValueUnknown(c.unknown);
        EXPECT_THAT(Paint(), HasSubstr(c.mark));
    }
}

TEST_F(UI_CheckboxDrawTest, TheLabelCanStandInTheMiddle)
{
    params.SetString(L"Snap");
    params.SetFontSize(10);
    // At the same font size the text stands at 11 without this setting.
    params.SetVerticalAlign(true);
    EXPECT_THAT(Paint(), HasSubstr("27,14 left"));
}

TEST_F(UI_CheckboxDrawTest, LettersHigherThanTheMarkAreWhole)
{
    params.SetString(L"Snap");
    // Standing at 11, as at size 10, letters 16 high would begin at 11 - 16 = -5, above the
    // rectangle.
    params.SetFontSize(20);
    EXPECT_THAT(Paint(), HasSubstr("27,16 left")); // they are 16 high above the line
}

} // namespace zylui::controls
