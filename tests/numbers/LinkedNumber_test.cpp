/*
 * Runs the same gestures over several controls that pair a track with a field, and checks which
 * messages their owners hear and which value is left. The fixture turns each control into a row
 * with uniform access to its value and with places to press, and it writes each message down
 * together with whether the value was still 90 at that moment. Tests therefore set 90 before a
 * gesture whose messages they compare. Later tests let the owner interfere from inside the
 * callbacks: it sets values, takes the focus or disables the control while people drag or type.
 */
#include "support/ControlTest.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/numbers/UI_AnglePicker.h"
#include "zylui/numbers/UI_ComboSliderT.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/numbers/UI_SliderHotTextNumber.h"
#include "zylui/sliders/UI_Slider.h"

#include <cmath>

namespace zylui::controls {

// All controls that show a number on a track and in a field. It is 90 before each gesture.
class LinkedNumberTest : public ControlTest {
protected:
    using Heard = std::vector<std::string>;

    // A point in the coordinates of its own node, which can be a child of the control under test.
    // The pointer owns nothing; the nodes live in the window's content.
    struct Place {
        ui::UI_Node* node;
        PointT<float> point;
    };
    // The controls share no base through which the tests could reach their values, so set and get
    // wrap the calls of each type.
    struct Row {
        char const* name;
        UI_InteractiveControlView* whole;
        std::function<void(double)> set;
        std::function<double()> get;
        Place track, field;
    };

    LinkedNumberTest()
    {
        using HotCombo = UI_ComboBaseSliderT<UI_Slider, UI_HotTextUnitNumber>;
        auto& combo = Add(new UI_ComboSliderT<0>(kSliderPointsUp), {20, 10, 300, 24});
        auto& hotCombo = Add(new HotCombo(kSliderPointsUp), {20, 50, 300, 24});
        auto& slider = Add(new UI_SliderHotTextNumber, {20, 90, 300, 20});
        auto& dial = Add(new UI_AnglePicker, {20, 130, 150, 40});

        // The edit boxes have to exist before AddRow below, because GetField looks for them among
        // the children.
        combo.ShowEditBox();
        combo.SetExtent({0, 360});
        hotCombo.ShowEditBox();
        hotCombo.SetExtent({0, 360});
        slider.Init();
        slider.SetExtent({0, 360});
        slider.GetHotTextNumber()->SetIncrement(1);
        dial.ShowEditBox(/*withDegreeLabel=*/false);
        dial.SetValueRange(0, 360);

        AddRow("combo slider", combo, {&combo, {150, 12}}, {GetField(combo), {5, 12}});
        AddRow("with hot text", hotCombo, {&hotCombo, {150, 12}}, {GetField(hotCombo), {3, 12}});
        AddRow("slider with hot text", slider, {slider.GetSlider().get(), {60, 6}},
            {slider.GetHotTextNumber().get(), {5, 8}});
        AddRow("dial", dial, {&dial, {8, 22}}, {GetField(dial), {10, 10}});
    }

    template <class Control> Control& Add(Control* control, RectT<float> const& frame)
    {
        // The label ends two units left of its control. Its text is what screen readers are
        // expected to find as the name.
        Show(new UI_StaticText, {frame.Left() - 20, frame.Top(), 18, 20})->SetValue(L"Width");
        return *Show(control, frame);
    }
    static ui::UI_Node* GetField(ui::UI_Node& whole)
    {
        // The field of these controls is a child whose ID is that of the whole with "_edit" added.
        return whole.UI_ChildGetFromID(whole.UI_GetNodeID() + "_edit").get();
    }

    template <class Control>
    void AddRow(char const* name, Control& control, Place track, Place field)
    {
        control.SetWantsKeyboardFocus(true);
        // The value is read while the message is being delivered, so the log shows whether it had
        // changed by then. Exactly 90 counts as "old", so a gesture that ends on 90 by chance
        // could not be told from one that was undone.
        auto const write = [this, &control](std::string const& what) {
            heard.push_back(what + (control.GetValue() == 90 ? " old" : " new"));
        };
        control.NotifyWhenChanged(Callback([=] { write("changed"); }));
        control.NotifyWhenChangedInteractively(
            Callback([=](UI_InteractiveControlChangedMessage* message) {
                // Indexed by the message code, so the order of the names must match the values of
                // the codes.
                char const* const names[] = {"begin", "continue", "finish", "cancel"};
                write(names[message->GetChangeMessage()]);
                // The answer comes after the entry in the log, so what it sets off is logged
                // behind the step that caused it.
                if (message->GetChangeMessage() == message->kContinueChange && answer)
                    answer();
            }));
        rows.push_back({name, &control, [&control](double value) { control.SetValue(value); },
            [&control] { return control.GetValue(); }, track, field});
    }

    void Type(Place const& field, std::wstring const& text)
    {
        Click(*field.node, field.point);
        // Selects all, so that the new text replaces the old number. Nothing is confirmed here:
        // the typing stays open until Enter, Escape or a loss of focus.
        desk.Press('A', {VK_CONTROL});
        desk.Type(text);
    }
    void Hold(Place const& track)
    {
        // The button stays down, and the caller has to release it, even after Escape.
        MoveTo(*track.node, track.point);
        desk.Hold(VK_LBUTTON);
    }
    void TurnWheelOver(Place const& place)
    {
        MoveTo(*place.node, place.point);
        desk.Wheel(1);
    }

    std::vector<Row> rows;
    std::function<void()> answer; // to each step
};

TEST_F(LinkedNumberTest, EachGestureIsOneChangeAndALookIsNone)
{
    // A drag reports "changed" after its end, but a turn of the wheel reports it before
    // "continue". The two orders differ on purpose in what is expected here.
    Heard const drag{"begin old", "continue new", "finish new", "changed new"};
    Heard const step{"begin old", "changed new", "continue new", "finish new"};
    auto const button = Show(new UI_TextButton, {20, 200, 60, 20});
    button->SetWantsKeyboardFocus(true);
    struct {
        char const* name;
        std::function<void(Row const&)> work;
        Heard heard;
    } const cases[] = {
        {"look at the field", [&](Row const& row) { Click(*row.field.node, row.field.point); }, {}},
        {"look and press Escape",
            [&](Row const& row) {
                Click(*row.field.node, row.field.point);
                desk.Press(VK_ESCAPE);
            },
            {}},
        {"type and press Enter",
            [&](Row const& row) {
                // Each character is a step of its own, first 4 and then 45, hence "continue new"
                // twice.
                Type(row.field, L"45");
                desk.Press(VK_RETURN);
            },
            {"begin old", "continue new", "continue new", "finish new", "changed new"}},
        {"type and press Escape",
            [&](Row const& row) {
                // Escape first puts 90 back, which is heard as "continue old", and then cancels.
                // "changed" is not heard, since nothing has changed in the end.
                Type(row.field, L"4");
                desk.Press(VK_ESCAPE);
            },
            {"begin old", "continue new", "continue old", "cancel old"}},
        {"the wheel over the field", [&](Row const& row) { TurnWheelOver(row.field); }, step},
        {"the wheel over the track", [&](Row const& row) { TurnWheelOver(row.track); }, step},
        {"press the track", [&](Row const& row) { Click(*row.track.node, row.track.point); }, drag},
        {"press the track, then Escape",
            [&](Row const& row) {
                Click(*row.track.node, row.track.point);
                // The press was complete when the button came up, so Escape has nothing left to
                // undo.
                desk.Press(VK_ESCAPE);
            },
            drag},
        {"hold the track and press Escape",
            [&](Row const& row) {
                Hold(row.track);
                desk.Press(VK_ESCAPE);
                desk.Release(VK_LBUTTON);
            },
            {"begin old", "continue new", "continue old", "cancel old"}},
        {"the owner takes the focus during a drag",
            [&](Row const& row) {
                // Taking the focus at each step must neither end nor cancel the drag.
                answer = [&] { button->UI_GainKeyboardFocus(ui::kFocusRestored); };
                Hold(row.track);
                MoveTo(*row.track.node, row.track.point + PointT<float>(0, 10));
                MoveTo(*row.track.node, row.track.point + PointT<float>(10, 10));
                desk.Release(VK_LBUTTON);
                answer = nullptr;
                // How many steps the moves make does not matter here, so equal neighbours in the
                // log become one.
                heard.erase(std::unique(heard.begin(), heard.end()), heard.end());
            },
            drag},
        {"type, then press the track",
            [&](Row const& row) {
                // The press closes the typing as a complete change. The second gesture then begins
                // at 4, hence "begin new".
                Type(row.field, L"4");
                Click(*row.track.node, row.track.point);
            },
            {"begin old", "continue new", "finish new", "changed new", "begin new", "continue new",
                "finish new", "changed new"}},
        {"type, turn the wheel over the track and press Escape",
            [&](Row const& row) {
                // Unlike a press, the wheel joins the typing that is open. There is one "begin",
                // and Escape goes back to 90, not to the typed 4.
                Type(row.field, L"4");
                TurnWheelOver(row.track);
                desk.Press(VK_ESCAPE);
            },
            {"begin old", "continue new", "continue new", "continue old", "cancel old"}},
    };
    for (auto const& each : cases) {
        for (Row const& row : rows) {
            SCOPED_TRACE(testing::Message() << row.name << ": " << each.name);
            row.set(90);
            // A value that the owner sets is not reported back to him.
            EXPECT_EQ(PopHeard(), Heard());
            each.work(row);
            // Moves the focus away before the log is read, so that typing still open is finished
            // and a mere look at the field is seen to report nothing.
            button->UI_GainKeyboardFocus(ui::kFocusMouse);
            EXPECT_EQ(PopHeard(), each.heard);
        }
    }
}

// Whatever the owner sets meanwhile: what he knows, where a film is by now, or a step that he has
// rounded late
TEST_F(LinkedNumberTest, WhatPeopleHoldIsTheirsUntilTheyLetGo)
{
    // Stands for "the value that was held", which is known only during the test. No row may
    // therefore expect a real 0.
    constexpr double kHeld = 0;
    struct {
        char const* name;
        std::function<void(Row const&)> end;
        double value;
        char const* heard;
    } const ends[] = {
        {"let go", [](Row const&) {}, kHeld, "changed new"},
        {"Escape", [&](Row const&) { desk.Press(VK_ESCAPE); }, 90, "old"},
        {"the owner shows another object",
            [&](Row const& row) {
                // While the track is held, the 50 is not shown. Disabling the control cancels the
                // gesture, and then the owner's latest value counts and not the 90 from the start,
                // hence "cancel new".
                row.set(50);
                row.whole->UI_SetDisabled(true);
                desk.Run();
            },
            50, "cancel new"},
    };
    for (Row const& row : rows) {
        bool const isHotText = dynamic_cast<UI_HotTextNumber*>(row.field.node);
        // Hot text can be dragged like a track, so its field is tried as well. For other fields
        // the track simply takes a second turn.
        for (Place const& place : {row.track, isHotText ? row.field : row.track}) {
            for (auto const& [name, end, value, last] : ends) {
                SCOPED_TRACE(testing::Message() << row.name << ": " << name);
                row.set(90);
                Hold(place);
                MoveTo(*place.node, place.point + PointT<float>(20, 0));
                double const held = row.get();
                // The value from before the drag, an unrelated one, and the held one rounded to
                // tens. None of them may move what is held, and Escape must still lead back to 90
                // after them.
                for (double const set : {90., 41., std::round(held / 10) * 10}) {
                    row.set(set);
                    desk.Run(); // which paints
                    EXPECT_EQ(row.get(), held);
                }
                row.whole->SetValueUnknown();
                desk.Run();
                EXPECT_TRUE(row.whole->IsValueKnown());
                end(row);
                // For the last two endings the gesture is already over, and this only frees the
                // button for the next pass.
                desk.Release(VK_LBUTTON);
                EXPECT_EQ(row.get(), value == kHeld ? held : value);
                EXPECT_THAT(PopHeard().back(), testing::EndsWith(last));
                row.whole->UI_SetDisabled(false);
            }
        }
    }
}

TEST_F(LinkedNumberTest, UntilPeopleMoveWhatTheyPressItFollowsTheOwner)
{
    auto const number = Show(new UI_HotTextNumber, {20, 200, 60, 20});
    // Pressed but not yet moved, so the owner's 50 is still taken. The move then starts from 50,
    // and that is also where Escape returns.
    Hold({number.get(), {5, 10}});
    number->SetValue(50);
    EXPECT_EQ(number->GetValue(), 50);
    MoveTo(*number, {30, 10});
    EXPECT_NE(number->GetValue(), 50);
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(number->GetValue(), 50);
}

// A host shows again that it knows no value.
TEST_F(LinkedNumberTest, WhatIsTypedOverAnUnknownValueShowsOnTheTrackToo)
{
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        row.whole->SetValueUnknown();
        Type(row.field, L"45");
        auto const typed = GetPicture();
        // The host repeats this while the typing is open. It must neither clear the typed 45 nor
        // change a pixel of track or field.
        row.whole->SetValueUnknown();
        EXPECT_FALSE(row.whole->IsValueUnknown());
        EXPECT_TRUE(GetPicture() == typed);
    }
}

TEST_F(LinkedNumberTest, EscapeLeavesNothingBehindAnUnknownValue)
{
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        row.set(90);
        row.whole->SetValueUnknown();
        Type(row.field, L"45");
        desk.Press(VK_ESCAPE);
        // Both have to come back: the unknown state, and the 90 kept beneath it.
        EXPECT_TRUE(row.whole->IsValueUnknown());
        EXPECT_EQ(row.get(), 90);
    }
}

TEST_F(LinkedNumberTest, ScreenReadersCallTheFieldByTheLabelOfTheWhole)
{
    for (Row const& row : rows) {
        for (ui::UI_Node* const node : {static_cast<ui::UI_Node*>(row.whole), row.field.node}) {
            UTF16String name;
            accessibility::FindNameForAccessibleObject(node, name);
            EXPECT_EQ(name, L"Width") << row.name;
        }
    }
}

// Such as with a message that there is nothing to change
TEST_F(LinkedNumberTest, OwnersMayTakeTheFocusAsTheTypingBegins)
{
    auto const button = Show(new UI_TextButton, {20, 200, 60, 20});
    button->SetWantsKeyboardFocus(true);
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        row.set(90);
        // Added beside the callback of the fixture, which goes on writing the log.
        row.whole->NotifyWhenChangedInteractively(
            Callback([&](UI_InteractiveControlChangedMessage* message) {
                if (message->GetChangeMessage() == message->kBeginChange)
                    button->UI_GainKeyboardFocus(ui::kFocusRestored);
            }));
        Type(row.field, L"4");
        // The focus goes before the first step is reported, so there is no "continue". The
        // character that began the typing still counts, and the value becomes 4.
        EXPECT_EQ(PopHeard(), (Heard{"begin old", "finish new", "changed new"}));
        EXPECT_EQ(row.get(), 4);
    }
}

TEST_F(LinkedNumberTest, OwnersMayRoundStepsOfTheTrackWhilePeopleType)
{
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        row.set(90);
        // Rounds up to a multiple of 5, and a multiple itself goes on to the next: 4 gives 5, but
        // 5 gives 10. The owner's answer thus never settles, and the typing must still end as a
        // change.
        answer = [&] { row.set(5 * std::round(row.get() / 5 + 0.5)); };
        Type(row.field, L"4");
        TurnWheelOver(row.track);
        desk.Press(VK_RETURN);
        EXPECT_EQ(PopHeard().back(), "changed new");
        answer = nullptr;
    }
}

TEST_F(LinkedNumberTest, OwnersMayWriteBackWhatTheyHearFromTheBeginning)
{
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        row.set(90);
        // Runs at every message, including the beginning, when the value is still the old one.
        // Writing that back must not stop the typed 45 from taking effect.
        row.whole->NotifyWhenChangedInteractively(
            Callback([&] { row.set(std::round(row.get())); }));
        Type(row.field, L"45");
        desk.Press(VK_RETURN);
        EXPECT_EQ(row.get(), 45);

        TurnWheelOver(row.field);
        EXPECT_EQ(row.get(), 46);
        Hold(row.track);
        double const pressed = row.get();
        // Makes sure that the press has really moved the value, or the return to 46 after Escape
        // would prove nothing.
        EXPECT_GT(std::abs(pressed - 46), 5);
        desk.Press(VK_ESCAPE);
        desk.Release(VK_LBUTTON);
        EXPECT_EQ(row.get(), 46);
    }
}

} // namespace zylui::controls
