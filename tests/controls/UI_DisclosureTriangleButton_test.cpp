/*
 * Tests the triangle button that turns before it reports. A press starts a turn, and only when
 * that ends does the value change and do the listeners hear, with the modifier keys held at the
 * press. The tests therefore advance the simulated time in steps that fall just before and just
 * after the end. Drawing is checked by the angle and middle of each filled path, and by the colour
 * and shape of the picture.
 */
#include "zylui/controls/UI_DisclosureTriangleButton.h"

#include "support/ControlTest.h"
#include "support/PaintAgain.h"
#include "support/PainterTest.h"
#include "zylui/controls/DrawPictureTextButtonParameters.h"

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;

namespace {

class UI_DisclosureTriangleButtonTest : public ControlTest {
protected:
    UI_DisclosureTriangleButtonTest()
    {
        triangle->NotifyWhenChanged(Callback([this](UI_ButtonChangedMessage* message) {
            // Listeners can ask the button whether it is sending; this holds during the call and
            // no longer afterwards.
            EXPECT_TRUE(triangle->IsSendingButtonChangeMessage());
            std::string const value = triangle->GetValue() == kButtonOn ? "open" : "closed";
            // The modifiers come from the message, because the keys may have been released by the
            // time the turn ends.
            heard.push_back(
                value + (message->GetModKeys().IsSet(ui::kModKeyShift) ? ", Shift" : ""));
        }));
    }

    boost::intrusive_ptr<UI_DisclosureTriangleButton> triangle =
        Show(new UI_DisclosureTriangleButton, {10, 10, 20, 20});
};

// Writes by how many degrees a path is turned, and where the middle of the triangle lands.
struct TurnSurface : drawbot::RecordingSurface {
    using RecordingSurface::RecordingSurface;

    void FillPath(
        drawbot::BrushInterface const&, drawbot::PathInterface const&, drawbot::FillType) override
    {
        MatrixT<float> m(true);
        GetTransform(&m);
        // The first row of the matrix is where the x axis ends up, so its angle is the turn.
        float const degrees = std::atan2(m[0][1], m[0][0]) * 180 / 3.14159265f;
        // Sends the point 7,7 through the matrix. Without a turn and with an offset of 0,3 it
        // lands at 7,10; a turn around any other point would move it.
        PointT<float> const middle(
            7 * (m[0][0] + m[1][0]) + m[2][0], 7 * (m[0][1] + m[1][1]) + m[2][1]);
        // Rounded so that a float just short of 18 still reads as 18.
        turns.push_back(drawbot::Line::Of(std::round(degrees), " at ", middle));
    }

    std::vector<std::string> turns;
};

class UI_DisclosureTriangleButtonDrawTest : public PainterTest { };

} // namespace

TEST_F(UI_DisclosureTriangleButtonTest, TurnsToTheEndHoweverOftenItIsPressed)
{
    for (int clicks = 1; clicks <= 4; ++clicks) {
        SCOPED_TRACE(clicks);
        desk.Click(OnScreen(*triangle, {5, 5}), clicks);
        // Far longer than the default turn, which is over within 90.
        desk.Advance(1000);
        EXPECT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow()));
    }
}

TEST_F(UI_DisclosureTriangleButtonTest, TheOwnerHearsWhenTheTriangleHasTurned)
{
    desk.Hold(VK_SHIFT);
    Click(*triangle);
    desk.Release(VK_SHIFT);
    // The default turn lasts longer than 60 and ends by 60 + 30 = 90.
    desk.Advance(60);
    EXPECT_EQ(triangle->GetValue(), kButtonOff);
    EXPECT_THAT(PopHeard(), IsEmpty());
    desk.Advance(30);
    EXPECT_THAT(PopHeard(), ElementsAre("open, Shift"));
    EXPECT_FALSE(triangle->IsSendingButtonChangeMessage());

    triangle->SetTwirlDuration(0.5);
    Click(*triangle);
    // Half a second is 500, so at 450 nothing has been heard yet.
    desk.Advance(450);
    EXPECT_THAT(PopHeard(), IsEmpty());
    desk.Advance(1000);
    EXPECT_THAT(PopHeard(), ElementsAre("closed"));
}

// Such as by a double click
TEST_F(UI_DisclosureTriangleButtonTest, TheOwnerHearsOfEachOfTwoQuickPresses)
{
    triangle->SetWantsKeyboardFocus(true);
    // The space bar needs the focus and the mouse button needs the pointer on the triangle. Two
    // presses leave it closed again, so both rounds start alike.
    triangle->UI_GainKeyboardFocus(ui::kFocusRestored);
    MoveTo(*triangle, {5, 5});
    for (int const button : {VK_LBUTTON, VK_SPACE}) {
        desk.Press(button);
        // The second press comes while the first is still turning. It must neither be lost nor
        // replace the first.
        desk.Hold(button);
        desk.Advance(100); // for longer than it turns
        desk.Release(button);
        desk.Advance(100);
        EXPECT_THAT(PopHeard(), ElementsAre("open", "closed"));
    }
}

TEST_F(UI_DisclosureTriangleButtonTest, AnOwnerWhoShowsAllAgainMeanwhileTakesNoPressBack)
{
    Click(*triangle);
    // The value is still off during the turn, so this sets what is already there and must not
    // cancel the press.
    triangle->SetValue(kButtonOff); // by a timer
    desk.Advance(100);
    EXPECT_THAT(PopHeard(), ElementsAre("open"));
}

TEST_F(UI_DisclosureTriangleButtonTest, ItTurnsAroundItsMiddleInFiveSteps)
{
    drawbot::RecordingSupplier const supplier;
    TurnSurface surface(&supplier);
    drawbot::Drawbot drawbot(&supplier, &surface);
    triangle->SetTwirlDuration(0.5);
    triangle->SetImageAndTextAlignment(drawbot::kTextLeft);
    auto const paintTwirl = [&] {
        Click(*triangle);
        // The paintings fall at 50, 150, 450 and 550 of 500. A step is 90 / 5 = 18 degrees and
        // lasts 100, so they show step 0, step 1 at 18, step 4 at 72, and the finished turn, drawn
        // at 0 again.
        for (int const wait : {50, 100, 300, 100}) {
            desk.Advance(wait);
            triangle->UI_Draw(&drawbot);
        }
        return std::exchange(surface.turns, {});
    };
    EXPECT_THAT(paintTwirl(), ElementsAre("0 at 7,10", "18 at 7,10", "72 at 7,10", "0 at 7,10"));
    // Closing turns the other way, hence the negative angles.
    EXPECT_THAT(paintTwirl(), ElementsAre("0 at 7,10", "-18 at 7,10", "-72 at 7,10", "0 at 7,10"));
}

TEST_F(UI_DisclosureTriangleButtonTest, ItTurnsOnlyInAWindow)
{
    Click(*triangle);
    content->ChildRemove(triangle);
    EXPECT_THAT(PopHeard(), IsEmpty()); // the owner may be on its way out
    content->ChildPushBack(triangle);
    // Back in the window the turn takes its full time: still silent at 60, done by 90.
    desk.Advance(60);
    EXPECT_THAT(PopHeard(), IsEmpty());
    desk.Advance(30);
    EXPECT_THAT(PopHeard(), ElementsAre("open"));

    content->ChildRemove(triangle);
    // Outside a window there is no turn to wait for, so the listener hears at once, without any
    // time passing.
    triangle->PerformAction(false, Flags<unsigned char>(), /*interactive=*/false);
    EXPECT_THAT(PopHeard(), ElementsAre("closed"));
}

TEST_F(UI_DisclosureTriangleButtonTest, AListenerMayPressItAgain)
{
    bool again = true;
    triangle->NotifyWhenChanged(Callback([&] {
        // Presses only once; without the flag each report would start another turn for ever.
        if (std::exchange(again, false))
            triangle->PerformAction(false, Flags<unsigned char>(), /*interactive=*/false);
    }));
    Click(*triangle);
    // The press made by the listener starts a turn of its own, so its report comes after the next
    // wait and not inside the first one.
    desk.Advance(100);
    EXPECT_THAT(PopHeard(), ElementsAre("open"));
    desk.Advance(100);
    EXPECT_THAT(PopHeard(), ElementsAre("closed"));
}

TEST_F(UI_DisclosureTriangleButtonDrawTest, TheStateChoosesTheColourAndTheValueTheShape)
{
    struct : UI_DisclosureTriangleButton {
        using UI_DisclosureTriangleButton::DrawPicture;
    } triangle;
    triangle.SetNeverDelete();
    DrawPictureTextButtonParameters params;
    params.SetTheme(theme);
    params.SetRectF({0, 0, 20, 20});
    params.SetScale({1, 1});
    params.SetDrawContainer(false);
    struct {
        ULong32 state;
        ButtonValue value;
        // Off points right and on points down. Focus takes precedence over rollover, and disabled
        // over focus.
        char const* drawing;
    } const cases[] = {
        {0, kButtonOff, "fill 49 M4,3 L10,7 L4,11 Z"},
        {0, kButtonOn, "fill 49 M3,5 L11,5 L7,11 Z"},
        {kControlStateRollover, kButtonOff, "fill 51 M4,3 L10,7 L4,11 Z"},
        {kControlStateRollover | kControlStateFocused, kButtonOff, "fill 18 M4,3 L10,7 L4,11 Z"},
        {kControlStateDisabled | kControlStateFocused, kButtonOff, "fill 53 M4,3 L10,7 L4,11 Z"},
    };
    for (auto const& c : cases) {
        triangle.SetValue(c.value);
        params.SetControlState(Flags<ULong32>(c.state));
        triangle.DrawPicture(params, &drawbot);
        EXPECT_EQ(WithNumbers(std::exchange(surface.lines, {}).back()), c.drawing);
    }

    // Only the opacity of this colour is used, not its black: 0.5 of 255 rounds to 128, hex 80,
    // behind colour 18, hex 12.
    theme->SetColor(ui::kColorTriangleFocusOpacity, {0, 0, 0, 0.5f});
    params.SetControlState(Flags<ULong32>(kControlStateFocused));
    triangle.DrawPicture(params, &drawbot);
    EXPECT_THAT(surface.lines.back(), HasSubstr("#00120080")) << "colour 18 as faint as 338";
}

} // namespace zylui::controls
