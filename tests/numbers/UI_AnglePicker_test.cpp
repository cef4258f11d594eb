/*
 * Turns the dial by mouse, wheel, keys and the field beside it, and checks the angle along with
 * the exact order of the messages. The fixture listens to both kinds of message and writes each
 * into one list with the angle at that moment; PopHeard() hands over what has gathered, so each
 * check sees the messages since the last. Tests with a field first make the picker wide enough for
 * dial and field, and then reach the field as its first child.
 */
#include "zylui/numbers/UI_AnglePicker.h"

#include "support/ControlTest.h"
#include "zylui/numbers/UI_UnitNumberEdit.h"

#include <cmath>

namespace zylui::controls {

namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

class AnglePickerTest : public ControlTest {
protected:
    AnglePickerTest()
    {
        auto const write = [this](std::string const& what) {
            // The angle is rounded for the list, with halves away from zero: 45.5 is heard as 46.
            // An unknown angle is a question mark.
            heard.push_back(what + " "
                + (picker->IsValueUnknown() ? "?"
                                            : std::to_string(std::lround(picker->GetValue()))));
        };
        picker->NotifyWhenChangedInteractively(
            Callback([=](UI_InteractiveControlChangedMessage* message) {
                // The message serves as the index, so the names have to stand in the order of the
                // constants for begin, continue, finish and cancel.
                char const* const names[] = {"begin", "continue", "finish", "cancel"};
                write(names[message->GetChangeMessage()]);
            }));
        picker->NotifyWhenChanged(Callback([=] { write("changed"); }));
    }

    boost::intrusive_ptr<UI_AnglePicker> picker = Show(new UI_AnglePicker, {20, 20, 40, 40});
};

constexpr PointT<float> kRight{35, 20}, kTop{20, 5}, kLeft{5, 20}, kBottom{20, 35};

} // namespace

TEST_F(AnglePickerTest, PointsWhereItIsPressed)
{
    struct {
        PointT<float> place;
        // The two directions add up to a full turn, as 90 and 270 do on the right. At the top
        // clockwise gives 360 and not 0.
        double clockwise, counterclockwise;
    } const cases[] = {{kRight, 90, 270}, {kTop, 360, 0}, {kLeft, 270, 90}, {kBottom, 180, 180}};
    for (auto const& each : cases) {
        picker->SetRotationDirection(false);
        Click(*picker, each.place);
        EXPECT_NEAR(picker->GetValue(), each.clockwise, 1e-4);
        picker->SetRotationDirection(true);
        Click(*picker, each.place);
        EXPECT_NEAR(picker->GetValue(), each.counterclockwise, 1e-4);
    }
    picker->SetRotationDirection(false);
    // Origins count modulo a full turn. -360 equals 0 and puts zero on the right, so the bottom is
    // 90 clockwise. 450 equals 90, which is the top; the left is then 270, or -90 in a range from
    // -180 to 180.
    picker->SetOrigin(-360);
    Click(*picker, kBottom);
    EXPECT_NEAR(picker->GetValue(), 90, 1e-4);
    picker->SetOrigin(450);
    picker->SetValueRange(-180, 180);
    Click(*picker, kLeft);
    EXPECT_NEAR(picker->GetValue(), -90, 1e-4);
}

TEST_F(AnglePickerTest, EachGestureIsOneChange)
{
    MoveTo(*picker, kRight);
    desk.Hold(VK_LBUTTON);
    MoveTo(*picker, kBottom);
    // Escape first goes back to the unknown angle, which is one more continue, and then cancels.
    // The release after it must add nothing.
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(),
        ElementsAre("begin ?", "continue 90", "continue 180", "continue ?", "cancel ?"));

    Click(*picker, kRight);
    EXPECT_THAT(PopHeard(), ElementsAre("begin ?", "continue 90", "finish 90", "changed 90"));
    desk.Wheel(3);
    // A step tells the change before continue and finish, unlike a press on the dial, where it
    // comes last.
    EXPECT_THAT(PopHeard(), ElementsAre("begin 90", "changed 93", "continue 93", "finish 93"));
    picker->SetWantsKeyboardFocus(true);
    picker->UI_GainKeyboardFocus(ui::kFocusMouse);
    desk.Press(VK_DOWN, {VK_SHIFT});
    EXPECT_THAT(PopHeard(), ElementsAre("begin 93", "changed 83", "continue 83", "finish 83"));
    picker->SetAllowIncAdjustments(false);
    desk.Press(VK_UP);
    desk.Wheel(1);
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(AnglePickerTest, TellsOfAValueThatItMoves)
{
    picker->SetValueRange(0, 360);
    picker->SetValue(90);
    EXPECT_THAT(PopHeard(), IsEmpty());
    picker->SetValue(400);
    EXPECT_THAT(PopHeard(), ElementsAre("begin 360", "changed 360", "continue 360", "finish 360"));

    // The listener asks for 400 again from within the message. The picker must settle at 360
    // instead of telling itself without end.
    picker->NotifyWhenChanged(Callback([&] { picker->SetValue(400); }));
    picker->SetValue(400);
    EXPECT_EQ(picker->GetValue(), 360);
}

TEST_F(AnglePickerTest, ADragStopsAtTheNearerLimit)
{
    picker->SetValueRange(0, 90);
    MoveTo(*picker, kRight);
    desk.Hold(VK_LBUTTON);
    MoveTo(*picker, kRight + PointT<float>(0, 3));
    EXPECT_EQ(picker->GetValue(), 90);
    // This point is about 11 degrees left of the top, at 349. Cutting that off at the maximum
    // would give 90, but around the circle 0 is only 11 degrees away.
    MoveTo(*picker, kTop - PointT<float>(3, 0));
    EXPECT_EQ(picker->GetValue(), 0);
    desk.Release(VK_LBUTTON);
}

TEST_F(AnglePickerTest, NotANumberIsUnknown)
{
    picker->SetValue(30);
    // Not-a-number fails each comparison with a limit, so the range alone would not stop it.
    picker->SetValue(std::nan(""));
    EXPECT_TRUE(picker->IsValueUnknown());
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(AnglePickerTest, AnEmptiedFieldLeavesNoAngle)
{
    picker->UI_SetLocalRectF({20, 20, 140, 30});
    picker->SetValue(30);
    picker->ShowEditBox(/*withDegreeLabel=*/false);
    auto const field = picker->ChildGetAs<UI_UnitNumberEdit>(0, false);
    field->SetAllowEmptyNumberField(true);
    Click(*field, {10, 10});
    field->SelectAll();
    desk.Press(VK_DELETE);
    desk.Press(VK_RETURN);
    EXPECT_THAT(PopHeard(), ElementsAre("begin 30", "continue ?", "finish ?", "changed ?"));
    Click(*field, {10, 10});
    desk.Type(L"45");
    EXPECT_EQ(picker->GetValue(), 45);
}

TEST_F(AnglePickerTest, OnlyItsDiscIsPressed)
{
    // The corner is about 24 from the centre and the radius is 20, so it lies outside; the next
    // point is 19 away. With no width there is no disc to hit.
    EXPECT_FALSE(picker->UI_HitTest({3, 3}));
    EXPECT_TRUE(picker->UI_HitTest({20, 1}));
    picker->UI_SetLocalRectF({20, 20, 0, 40});
    EXPECT_FALSE(picker->UI_HitTest({0, 20}));
}

TEST_F(AnglePickerTest, SpaceIsForItsField)
{
    picker->SetWantsKeyboardFocus(true);
    picker->UI_GainKeyboardFocus(ui::kFocusMouse);
    desk.Press(VK_SPACE);
    EXPECT_THAT(PopHeard(), IsEmpty());
    EXPECT_TRUE(picker->IsValueUnknown());

    picker->UI_SetLocalRectF({20, 20, 140, 30});
    picker->ShowEditBox(/*withDegreeLabel=*/false);
    Click(*picker, picker->ChildGet(0)->UI_GetLocalRectF(true).GetCenter());
    // Five letters make five continue messages. The unfinished sum keeps its 4 until the last
    // digit makes it 9.
    desk.Type(L"4 + 5");
    desk.Press(VK_RETURN);
    EXPECT_THAT(PopHeard(),
        ElementsAre("begin ?", "continue 4", "continue 4", "continue 4", "continue 4", "continue 9",
            "finish 9", "changed 9"));
}

TEST_F(AnglePickerTest, AFieldBesideItTakesAngles)
{
    picker->SetWantsKeyboardFocus(true);
    picker->SetOrigin(0);
    // The second and third call must not add to what is there: one field and one label remain.
    for (bool const withLabel : {false, true, true})
        picker->ShowEditBox(withLabel); // each in place of the last
    ASSERT_EQ(picker->ChildSize(), 2);
    auto const box = picker->ChildGetAs<UI_UnitNumberEdit>(0, false);
    EXPECT_EQ(box->UI_GetNodeID(), "UI_AnglePicker_edit");
    EXPECT_EQ(box->GetLabelText(), L"");
    EXPECT_FALSE(picker->UI_HitTest({20, 3})) << "there is no room for the dial";

    // Measure() changes the width passed to it. At that width the label ends exactly at the right
    // edge of the picker.
    int width = 40;
    picker->Measure(width);
    picker->UI_SetLocalRectF({20, 20, static_cast<float>(width), 40});
    EXPECT_EQ(picker->UI_GetLocalRectF(false).Right(),
        picker->ChildGet(1)->UI_GetLocalRectF(true).Right());

    picker->SetValue(12.25);
    EXPECT_EQ(box->GetLabelText(), L"12.25");
    // 13 to the right and 3 below the centre is 12.995 degrees from the origin on the right, which
    // the dial rounds.
    Click(*picker, {33, 23});
    EXPECT_EQ(picker->GetValue(), 13) << "whole degrees";
    EXPECT_EQ(box->GetLabelText(), L"13");
    desk.Wheel(1);
    EXPECT_EQ(picker->GetValue(), 14);

    PointT<float> const text = box->UI_GetLocalRectF(true).GetCenter();
    Click(*picker, text);
    // Return gives the focus back to the dial, so the arrow keys that follow turn it.
    desk.Press(VK_RETURN);
    desk.Press(VK_UP);
    EXPECT_EQ(picker->GetValue(), 15) << "the dial has the focus";
    desk.Press(VK_DOWN, {VK_CONTROL});
    EXPECT_EQ(picker->GetValue(), 14) << "no finer than whole degrees";
    PopHeard();
    Click(*picker, text);
    box->SelectAll();
    desk.Type(L"45.5");
    desk.Press(VK_RETURN);
    EXPECT_EQ(picker->GetValue(), 45.5);
    EXPECT_THAT(PopHeard(),
        ElementsAre("begin 14", "continue 4", "continue 45", "continue 45", "continue 46",
            "finish 46", "changed 46"));

    picker->SetValueRange(0, 30);
    EXPECT_EQ(box->GetLabelText(), L"30");
    picker->SetValueRange(90, 360);
    EXPECT_EQ(box->GetLabelText(), L"90");
    picker->SetValueUnknown();
    EXPECT_EQ(box->GetLabelText(), L"");
    // A new range moves a known angle to its nearer end, as 45.5 to 30 and 30 to 90 above, but it
    // must not make an unknown one known.
    picker->SetValueRange(180, 360);
    EXPECT_TRUE(picker->IsValueUnknown());
}

TEST_F(AnglePickerTest, PeopleTypeOnThoughItsOwnerAsksForTheFieldAgain)
{
    picker->UI_SetLocalRectF({20, 20, 140, 30});
    picker->ShowEditBox(/*withDegreeLabel=*/true);
    Click(*picker, picker->ChildGet(0)->UI_GetLocalRectF(true).GetCenter());
    desk.Press('A', {VK_CONTROL});
    desk.Type(L"4");
    // Asks for what is shown already, so the field has to stay with its open entry. A new one
    // would lose the 4 and the focus.
    picker->ShowEditBox(/*withDegreeLabel=*/true);
    desk.Type(L"2");
    desk.Press(VK_RETURN);
    EXPECT_EQ(picker->GetValue(), 42);
}

TEST_F(AnglePickerTest, TheWheelGoesOnFromWhatIsTypedIntoItsField)
{
    picker->UI_SetLocalRectF({20, 20, 140, 30});
    picker->ShowEditBox(/*withDegreeLabel=*/false);
    for (int const key : {VK_RETURN, VK_ESCAPE}) {
        picker->SetValue(30);
        Click(*picker, picker->ChildGet(0)->UI_GetLocalRectF(true).GetCenter());
        desk.Press('A', {VK_CONTROL});
        desk.Type(L"10");
        // The pointer is now over the dial while the 10 is still open in the field. The wheel
        // makes 11 within the same change, so Return finishes with 11 and Escape goes back to 30.
        MoveTo(*picker, {20, 15});
        desk.Wheel(1);
        PopHeard();
        desk.Press(key);
        if (key == VK_RETURN)
            EXPECT_THAT(PopHeard(), ElementsAre("finish 11", "changed 11"));
        else
            EXPECT_THAT(PopHeard(), ElementsAre("continue 30", "cancel 30"));
    }
}

TEST_F(AnglePickerTest, AFieldThatIsReplacedDuringAStepLeavesNoChangeOpen)
{
    picker->UI_SetLocalRectF({20, 20, 160, 40});
    picker->SetValue(0);
    picker->ShowEditBox(/*withDegreeLabel=*/false);
    picker->NotifyWhenChangedInteractively(
        Callback([&](UI_InteractiveControlChangedMessage* message) {
            // Replaces the field while its own step is still telling its messages. The finish must
            // come all the same, or the owner would wait for the end of the change.
            if (message->GetChangeMessage() == message->kContinueChange)
                picker->ShowEditBox(/*withDegreeLabel=*/true);
        }));
    MoveTo(*picker, {120, 20});
    desk.Wheel(1);
    EXPECT_THAT(PopHeard(), ElementsAre("begin 0", "changed 1", "continue 1", "finish 1"));
}

TEST_F(AnglePickerTest, TheDialReplacesWhatIsTypedIntoItsField)
{
    picker->UI_SetLocalRectF({20, 20, 140, 30});
    picker->ShowEditBox(/*withDegreeLabel=*/false);
    auto const box = picker->ChildGetAs<UI_UnitNumberEdit>(0, false);
    // Keeps the focus in the field when the dial is pressed, so the typed 1 is still open during
    // the turn. Return then ends an entry whose text is out of date, and must not put the 1 back.
    box->SetLoseFocusOnPreMouse(false);
    Click(*picker, {18, 28});
    Click(*picker, box->UI_GetLocalRectF(true).GetCenter());
    desk.Press('A', {VK_CONTROL});
    desk.Type(L"1");
    double const before = picker->GetValue();
    Click(*picker, {18, 28});
    double const turned = picker->GetValue();
    EXPECT_NE(turned, before);
    desk.Press(VK_RETURN);
    EXPECT_EQ(picker->GetValue(), turned);
}

} // namespace zylui::controls
