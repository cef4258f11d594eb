/*
 * Plays the same gestures on eight controls that take typed text and checks what their owner hears
 * and what they show afterwards. The fixture puts each control in a row with ways to set and read
 * it; its listeners write each message with the value of that moment into heard and then call
 * answer, through which a test plays the owner. A typical test sets a known value, clicks, types,
 * ends the editing by a key, a click or a change of window, and compares. An answer stays in force
 * until it is replaced, so tests clear it where a later step must go unanswered.
 */
#include "support/FieldTest.h"
#include "zylcore/threads/Threads.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/dialogs/UI_MessageBox.h"
#include "zylui/entry/UI_HotTextEdit.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/numbers/UI_HotTextUnitNumber.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/KeyboardFocus.h"

#include <algorithm>
#include <cstring>
#include <sstream>
#include <thread>

namespace zylui::controls {

// All that people type into, whether it is a field or opens one over its text. It shows 90 before
// each gesture.
class EditInPlaceTest : public FieldTest {
protected:
    using Heard = std::vector<std::string>;
    using Message = UI_InteractiveControlChangedMessage;

    // One control under test. The pointer keeps it alive while a test has it out of the panel. The
    // tests also go by the words in name: "number", "popup" and "hot" decide what is expected or
    // skipped, so a new row needs a name that fits them.
    struct Row {
        char const* name;
        boost::intrusive_ptr<UI_InteractiveControlView> control;
        std::function<void(UTF16String const&)> set;
        std::function<std::string()> get; // "?" for an unknown value
        PointT<float> place; // of the text
    };

    EditInPlaceTest()
    {
        // A click on the button takes the focus and so ends the typing in a row, which many tests
        // rely on.
        button->SetWantsKeyboardFocus(true);
        auto const field = new UI_TextEdit;
        Add(
            "text", field,
            [field](auto const& text) {
                // set is to leave a known value in the control; the hot text below asks for the
                // same through makeValueKnown.
                field->SetValueKnown();
                field->SetValue(text);
            },
            [field] { return field->GetValue(); });
        auto const hotText = new UI_HotTextEdit;
        Add(
            "hot text", hotText,
            [hotText](
                auto const& text) { hotText->SetText(text.c_str(), /*makeValueKnown=*/true); },
            [hotText] { return hotText->GetText(); });
        AddNumber("number", new UI_NumberEdit);
        AddNumber("number with a unit", new UI_UnitNumberEdit);
        AddNumber("hot number", new UI_HotTextNumber);
        AddNumber("hot number with a unit", new UI_HotTextUnitNumber);
        for (bool const isNumeric : {false, true}) {
            auto const popup = new UI_Popup(kPopupType_AllowCustom, isNumeric);
            // Neither item is a value that the tests type, such as 4 or 45, so the popups have to
            // take those as custom text.
            popup->SetItems({L"10", L"20"});
            Add(
                isNumeric ? "popup of numbers" : "popup", popup,
                [popup](auto const& text) { popup->SetValueString(text, /*lookUp=*/true); },
                [popup] { return popup->GetValueString(); });
        }
    }

    // std::stod throws for text that does not start with a number, an empty one among them, so the
    // test that sets an empty text leaves the number rows out. The stream writes whole numbers
    // without decimals: 90 comes back as "90".
    template <class Control> void AddNumber(char const* name, Control* control)
    {
        Add(
            name, control, [control](auto const& text) { control->SetValue(std::stod(text)); },
            [control] {
                std::wostringstream text;
                text << control->GetValue();
                return text.str();
            });
    }
    void Add(char const* name, UI_InteractiveControlView* control,
        std::function<void(UTF16String const&)> set, std::function<UTF16String()> get)
    {
        // Rows stand 25 apart by their count so far: the first at 10, the third at 60.
        Show(control, {20, 10 + 25 * static_cast<float>(rows.size()), 120, 22});
        control->SetWantsKeyboardFocus(true);
        // The row is looked up by its index at each message. A reference could not be taken yet,
        // since the row is pushed below, and it would dangle when later rows move the vector's
        // memory.
        auto const write = [this, index = rows.size()](std::string const& what) {
            Row const& row = rows[index];
            // Recorded before the answer runs: heard.size() then counts this message too, and an
            // answer that throws loses none.
            heard.push_back(what + " " + row.get());
            if (answer)
                answer(row, what);
        };
        control->NotifyWhenChanged(Callback([=] { write("changed"); }));
        control->NotifyWhenChangedInteractively(Callback([=](Message* message) {
            // In the order of the message values, which serve as the index.
            char const* const names[] = {"begin", "continue", "finish", "cancel"};
            write(names[message->GetChangeMessage()]);
        }));
        // An unknown value reads as "?" without asking the control for it. The place to click is
        // near the left edge for hot texts and further right for the rest.
        rows.push_back({name, control, set,
            [=] { return control->IsValueUnknown() ? "?" : zylcore::utility::UTF16to8(get()); },
            {dynamic_cast<UI_HotText*>(control) ? 5.f : 60.f, 10}});
    }

    // The usual gesture up to its end, which is left to the caller. The messages of row.set are
    // dropped and those from the click on are kept, so typing 4 over 90 leaves "begin 90" and
    // "continue 4" in heard. With an empty text the old one stays in the field, selected.
    void TypeOver(Row const& row, std::wstring const& text, UTF16String const& known = L"90")
    {
        row.set(known);
        PopHeard();
        Click(*row.control, row.place);
        desk.Press('A', {VK_CONTROL});
        desk.Type(text);
    }

    // Takes the focus from whoever has it while a KeyFocusLock is held, and lets the given time
    // pass before the lock goes at the end of the function. The tests expect that typing goes on
    // in the same field afterwards.
    void Save(int milliseconds = 0)
    {
        utility::KeyFocusLock const goesOn;
        if (ui::UI_Node* const focused = ui::UI_Node::UI_GetKeyboardFocusLeafNode())
            focused->UI_LoseKeyboardFocus();
        desk.Advance(milliseconds);
    }

    // Takes the control out at so many messages from the first one on.
    void RemoveAt(std::size_t last, Row const& row, std::wstring const& typed)
    {
        row.set(L"90");
        PopHeard();
        // heard was emptied just before, so its size is the number of the message now told. With
        // last = 2 the control goes at the second one; if fewer come, it stays.
        answer = [&](Row const&, auto&) {
            if (heard.size() == last)
                content->ChildRemove(row.control);
        };
        Click(*row.control, row.place);
        desk.Press('A', {VK_CONTROL});
        // Needed for an empty typed, which would otherwise leave the selected 90 in the field.
        desk.Press(VK_DELETE);
        desk.Type(typed);
        Click(*button);
        answer = nullptr;
        int open = 0;
        int results = 0;
        // Each begin must be matched by one finish or cancel, also when the control is gone. The
        // words are looked for at position 0, since the value follows them, as in "begin 90".
        for (std::string const& each : PopHeard()) {
            open += each.find("begin") == 0;
            open -= each.find("finish") == 0 || each.find("cancel") == 0;
            results += each.find("changed") == 0;
        }
        EXPECT_EQ(open, 0);
        // None is allowed too, as the control may be gone before there is a result.
        EXPECT_LE(results, 1);
        // Back into the panel, for the caller goes on with the same rows.
        if (!row.control->UI_GetParentNode())
            content->ChildPushBack(row.control);
    }

    boost::intrusive_ptr<UI_TextButton> button = Show(new UI_TextButton, {200, 10, 60, 20});
    std::vector<Row> rows;
    // Empty means that the owner does nothing. Answers often refer to locals of a loop, so they
    // must be cleared or replaced before those end and another message can come.
    std::function<void(Row const&, std::string const& what)> answer;
};

TEST_F(EditInPlaceTest, WhoLooksElsewhereGoesOnTypingThere)
{
    ui::TestWindow other({500, 0, 100, 100});
    other.UI_Show(true);
    for (bool const isOtherProgram : {true, false}) {
        for (Row const& row : rows) {
            SCOPED_TRACE(row.name);
            TypeOver(row, L"4");
            if (isOtherProgram) {
                desk.SwitchAway();
                desk.SwitchBack();
            } else {
                other.UI_Activate();
                window.UI_Activate();
            }
            desk.Type(L"5");
            desk.Press(VK_RETURN);
            // The list for another program, where the change stays open. For another window three
            // messages go in behind "continue 4": the first change ends with 4 as its result and a
            // second one begins from there, eight messages in all.
            Heard expected{"begin 90", "continue 4", "continue 45", "finish 45", "changed 45"};
            if (!isOtherProgram) // where people may choose another record
                expected.insert(expected.begin() + 2, {"finish 4", "changed 4", "begin 4"});
            EXPECT_EQ(PopHeard(), expected);
        }
    }
}

// People may speak to one control while they type into another.
TEST_F(EditInPlaceTest, WhatAReaderSetsArrivesAndEndsNoTypingElsewhere)
{
    for (Row const& typed : rows) {
        for (Row const& row : rows) {
            SCOPED_TRACE(testing::Message() << row.name << " while people type in " << typed.name);
            // Popups are left out as the target of a reader, though not as the control typed into.
            if (row.control == typed.control || std::strstr(row.name, "popup"))
                continue;
            row.set(L"90");
            TypeOver(typed, L"4");
            PopHeard();
            std::size_t const parts = row.control->ChildSize();
            EXPECT_TRUE(row.control->Acc_PutValue(L"36"));
            EXPECT_EQ(row.control->ChildSize(), parts); // readers find no field that comes and goes
            EXPECT_EQ(PopHeard(), (Heard{"begin 90", "continue 36", "finish 36", "changed 36"}));
            // Text controls take the word; those with "number" in their names refuse it.
            EXPECT_EQ(row.control->Acc_PutValue(L"many"), !std::strstr(row.name, "number"));
            PopHeard();
            desk.Type(L"5");
            desk.Press(VK_ESCAPE);
            // The 5 landed behind the 4, so the reader's call has neither ended the typing nor
            // moved it.
            EXPECT_EQ(PopHeard().front(), "continue 45");
            EXPECT_EQ(typed.get(), "90");
        }
    }
}

TEST_F(EditInPlaceTest, WhatAReaderSetsIsToldOnceThoughTheOwnerTakesPeopleThereAndAway)
{
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        if (std::strstr(row.name, "popup"))
            continue;
        row.set(L"90");
        // The owner moves the focus into the control in the middle of the call, then takes the
        // control out at the result. Either could end an editing that has already told 36, and so
        // tell it again. The control is not put back, as each row is used once here.
        answer = [&](Row const&, std::string const& what) {
            if (what == "begin")
                row.control->UI_GainKeyboardFocus(ui::kFocusAdvance);
            else if (what == "changed")
                content->ChildRemove(row.control);
        };
        EXPECT_TRUE(row.control->Acc_PutValue(L"36"));
        Click(*button);
        answer = nullptr;
        EXPECT_EQ(std::count(heard.begin(), heard.end(), "changed 36"), 1);
        PopHeard();
    }
}

// The typing ends with that, and the owner refuses it just then.
TEST_F(EditInPlaceTest, WhatIsTakenOutWhilePeopleAreSentBackIsPutBackAsNew)
{
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        // Taking the control out ends the typing, and the finish told then asks for the focus in a
        // control that is just going. Nothing of that may linger: the second gesture, after the
        // control is back, has to give its result as usual.
        answer = [&](Row const&, std::string const& what) {
            if (what == "finish")
                ui::UI_RestoreFocus(*row.control);
        };
        TypeOver(row, L"4");
        content->ChildRemove(row.control);
        answer = nullptr;
        Click(*button);
        content->ChildPushBack(row.control);
        TypeOver(row, L"45");
        Click(*button);
        EXPECT_THAT(PopHeard(), testing::Contains("changed 45"));
    }
}

TEST_F(EditInPlaceTest, NoEditorStaysOpenWhereTheFocusComesBackToSomethingElse)
{
    ui::TestWindow other({500, 0, 100, 100});
    other.UI_Show(true);
    // Two ways back: a click into the window, or the focus given to the button while the other
    // window is still active.
    std::function<void()> const ways[] = {
        [&] { Click(*button); },
        [&] {
            button->UI_GainKeyboardFocus(ui::kFocusRestored);
            window.UI_Activate();
        },
    };
    for (auto const& comeBack : ways) {
        for (Row const& row : rows) {
            SCOPED_TRACE(row.name);
            // Controls that open a field over their text have another child for as long as it is
            // open, so the count before the click tells what closed means.
            std::size_t const closed = row.control->ChildSize();
            TypeOver(row, L"4");
            other.UI_Activate();
            comeBack();
            // An editor that waits a while before it closes has to be gone by then.
            desk.Advance(1500);
            EXPECT_EQ(row.control->ChildSize(), closed);
        }
    }
}

TEST_F(EditInPlaceTest, IsOverWithEnterAlsoWhenThePanelIsOutOfUseNext)
{
    for (Row const& row : rows) {
        for (bool const isBackAtOnce : {true, false}) {
            SCOPED_TRACE(testing::Message() << row.name << ", back at once: " << isBackAtOnce);
            TypeOver(row, L"3");
            desk.Press(VK_RETURN);
            // Whether typing goes on after Enter may differ between the controls, so the state
            // right after the key is the measure.
            bool const goesOn = ui::UI_Node::UI_TextEditControlHasFocus();
            content->UI_SetDisabled(true); // the program is busy with the result
            // With false the desk handles what is pending while the panel is disabled; with true
            // the panel is enabled again before that runs.
            if (!isBackAtOnce)
                desk.Run();
            content->UI_SetDisabled(false);
            desk.Run();
            EXPECT_EQ(ui::UI_Node::UI_TextEditControlHasFocus(), goesOn);
            Click(*button);
        }
    }
}

// People type a number in an inspector, and choose the next clip in the main window.
TEST_F(EditInPlaceTest, BeginsAnewWithTheNextRecordAlsoInAnotherWindow)
{
    ui::TestWindow other({500, 0, 100, 100});
    auto const clips = ShowContent(other, {100, 100});
    auto const next = FieldTest::Add<UI_TextButton>(*clips, {10, 10, 60, 20});
    for (Row const& row : rows) {
        if (row.control->ChildSize() > 0 && !dynamic_cast<UI_Popup*>(row.control.get()))
            continue; // a field, into which a click puts the caret
        SCOPED_TRACE(row.name);
        next->NotifyWhenChanged(Callback([&] { row.set(L"2"); }));
        TypeOver(row, L"5");
        // The 5 is done with when the next record shows its 2, and must not come back over it.
        Click(*next);
        EXPECT_EQ(row.get(), "2");
        Click(*row.control, row.place);
        desk.Type(L"7");
        desk.Press(VK_RETURN);
        EXPECT_EQ(row.get(), "7");
        // The click went to the other window; the next row is to be clicked in an active one.
        window.UI_Activate();
    }
}

TEST_F(EditInPlaceTest, WhatTheOwnerSetsMeanwhileComesBackWithEscape)
{
    // Escape brings back the state that the owner set last, not the one from before the typing.
    // After 90, a typed 4 and the owner's 36 it is 36, and if he says unknown it is "?".
    struct {
        bool isUnknownBefore, isUnknownAfter;
        char const* shown;
    } const cases[] = {{false, false, "36"}, {false, true, "?"}, {true, false, "36"}};
    for (auto const& c : cases) {
        for (Row const& row : rows) {
            SCOPED_TRACE(testing::Message() << row.name << " becomes " << c.shown);
            row.set(L"90");
            if (c.isUnknownBefore)
                row.control->SetValueUnknown();
            row.control->UI_GainKeyboardFocus(ui::kFocusAdvance);
            desk.Type(L"4");
            if (c.isUnknownAfter)
                row.control->SetValueUnknown();
            else
                row.set(L"36");
            desk.Press(VK_ESCAPE);
            EXPECT_EQ(row.get(), c.shown);
        }
    }
}

// Hosts show all again when a job ends. A new value takes the place of the text, and a number gives
// way to the next key.
TEST_F(EditInPlaceTest, OnlyANewValueOfTheOwnerReplacesWhatIsTyped)
{
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        TypeOver(row, L"4");
        // 90 is what the owner showed when the editing began, so it is no news and the 4 stays;
        // the 5 makes it 45.
        row.set(L"90");
        desk.Type(L"5");
        EXPECT_EQ(PopHeard(), (Heard{"begin 90", "continue 4", "continue 45"}));
        // 36 is new and replaces 45. The 7 then goes behind it in a text, which gives 367, but
        // takes its place in a number, which gives 7. The popup of numbers counts as a number here
        // by its name.
        row.set(L"36");
        EXPECT_EQ(row.get(), "36");
        desk.Type(L"7");
        desk.Press(VK_RETURN);
        std::string const result = std::strstr(row.name, "number") ? "7" : "367";
        EXPECT_EQ(
            PopHeard(), (Heard{"continue " + result, "finish " + result, "changed " + result}));
    }
}

TEST_F(EditInPlaceTest, WhatTheOwnerShowsAgainTakesNothingBack)
{
    struct {
        char const* name;
        bool isUnknownBefore, isUnknown;
    } const cases[] = {{"known", false, false}, {"unknown", true, true}, {"made so", false, true}};
    for (Row const& row : rows) {
        // One press of the down arrow makes 89 of 90 in number controls that are no popups. For
        // the other rows both rounds of the inner loop type the 89.
        bool const hasSteps = std::strstr(row.name, "number") && !std::strstr(row.name, "popup");
        for (auto const& c : cases) {
            for (bool const steps : {false, hasSteps}) {
                SCOPED_TRACE(testing::Message() << row.name << ", " << c.name << ", " << steps);
                auto const show = [&](bool isUnknown) {
                    if (isUnknown)
                        row.control->SetValueUnknown();
                    else
                        row.set(L"90");
                };
                // 90 goes in first even where the value is unknown afterwards, and the step down
                // still ends at 89: it counts from the number behind the mark.
                show(false);
                show(c.isUnknownBefore);
                Click(*row.control, row.place);
                show(c.isUnknown);
                desk.Press('A', {VK_CONTROL});
                if (steps)
                    desk.Press(VK_DOWN);
                else
                    desk.Type(L"89");
                // Compared as pictures, since a lost selection or a moved caret would not show in
                // the value.
                auto const typed = GetPicture();
                show(c.isUnknown);
                EXPECT_TRUE(GetPicture() == typed);
                PopHeard();
                desk.Press(VK_RETURN);
                EXPECT_EQ(PopHeard().back(), "changed 89");
            }
        }
    }
}

// Many hosts show their whole panel again after any change.
TEST_F(EditInPlaceTest, WhatIsHalfTypedStaysWhilePeopleTurnAnotherNumber)
{
    auto const other = Show(new UI_NumberEdit, {200, 60, 60, 20});
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        // Holds the callbacks for one row, as they refer to known, which ends with the round.
        Connections ears;
        std::string known = "90";
        row.control->NotifyWhenChanged(ears.Add([&] { known = row.get(); }));
        other->NotifyWhenChanged(ears.Add([&] { row.set(zylcore::utility::UTF8to16(known)); }));
        for (int const key : {VK_RETURN, VK_ESCAPE}) {
            TypeOver(row, L"4");
            MoveTo(*other, {5, 5});
            desk.Wheel(1);
            // Turning the other number makes this row tell its 4 as a result, yet the caret stays,
            // and the 5 gives 45. Escape afterwards goes back to that 4 rather than to 90.
            EXPECT_EQ(known, "4");
            desk.Type(L"5");
            desk.Press(key);
            EXPECT_EQ(known, key == VK_RETURN ? "45" : "4"); // which the owner has heard
        }
    }
}

// The owner sets all of them whenever one tells a step, also that one.
TEST_F(EditInPlaceTest, ControlsThatShowOneValueStayAlike)
{
    auto const setAll = [&](std::string const& text) {
        for (Row const& row : rows)
            row.set(zylcore::utility::UTF8to16(text));
    };
    answer = [&](Row const& row, std::string const& what) {
        if (what == "continue")
            setAll(row.get());
    };
    for (Row const& typed : rows) {
        for (int const key : {VK_RETURN, VK_ESCAPE}) {
            setAll("90");
            TypeOver(typed, L"45");
            desk.Press(key);
            // During the gesture the other rows change only through setAll at a "continue". That
            // they are back at 90 after Escape means that Escape tells such a step too, with 90.
            for (Row const& row : rows)
                EXPECT_EQ(row.get(), key == VK_RETURN ? "45" : "90") << typed.name << row.name;
        }
    }
}

// As with the name of a new clip, which a timer shows again, and with a chat
TEST_F(EditInPlaceTest, AnEmptyTextThatTheOwnerKnowsClearsTheFieldOnlyInAnswerToPeople)
{
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        if (std::strstr(row.name, "number"))
            continue;
        if (auto* const popup = dynamic_cast<UI_Popup*>(row.control.get()))
            popup->SetEmptyStringsAllowed(true);
        TypeOver(row, L"4", L"");
        // The owner knew the empty text before the 4 was typed, so this is no news and the 4
        // stays.
        row.set(L"");
        desk.Type(L"5");
        EXPECT_EQ(row.get(), "45");
        ui::UI_Node::UI_GetKeyboardFocusLeafNode()->UI_AddCustomKeyboardEventFunction(
            Callback([&](auto*, ui::KeyboardEvent const& event, bool& stop) {
                // Enter is kept from the field at each of its events, but the text is cleared only
                // as the key goes down. The same empty text that was ignored before now counts, as
                // it is set while the key is handled.
                stop = event.CompareCode(ui::kKeyCodeEnter);
                if (stop && event.IsActionKeyDown())
                    row.set(L"");
                return stop;
            }));
        desk.Press(VK_RETURN);
        EXPECT_EQ(row.get(), "");
        desk.Type(L"6");
        desk.Press(VK_ESCAPE);
        EXPECT_EQ(row.get(), "");
    }
}

TEST_F(EditInPlaceTest, OwnersMayRefuseTheResult)
{
    for (char const* const message : {"finish", "changed"}) {
        // Setting the value is enough to refuse the result. At "finish" it is still to be told, at
        // "changed" it has just been, and both must end with 90 in the control.
        answer = [message](Row const& row, std::string const& what) {
            if (what == message)
                row.set(L"90");
        };
        for (Row const& row : rows) {
            SCOPED_TRACE(testing::Message() << row.name << " at " << message);
            TypeOver(row, L"4");
            desk.Press(VK_RETURN);
            EXPECT_EQ(row.get(), "90");
        }
    }
}

// A form that takes no 4 sends people back, who go on to Cancel, ask again or give up.
TEST_F(EditInPlaceTest, WhoLeavesARefusedResultTakesItBack)
{
    int refused = 0;
    answer = [&](Row const& row, std::string const& what) {
        // Only the 4 is refused, so a change back to 90 would not be counted or hold people in the
        // row.
        if (what != "changed" || row.get() != "4")
            return;
        ++refused;
        ui::UI_RestoreFocus(*row.control);
    };
    struct {
        char const* name;
        std::function<void()> refuse, leave;
        // How often the owner sees the 4. Leaving takes it back without asking him again, while
        // Enter asks each time, so two of them make 2.
        int refused;
    } const cases[] = {
        {"a click", [&] { Click(*button); }, [&] { Click(*button); }, 1},
        {"Tab", [&] { desk.Press(VK_TAB); }, [&] { desk.Press(VK_TAB); }, 1},
        {"Enter, then a click", [&] { desk.Press(VK_RETURN); }, [&] { Click(*button); }, 1},
        {"Enter twice, then Escape",
            [&] {
                desk.Press(VK_RETURN);
                desk.Press(VK_RETURN);
            },
            [&] { desk.Press(VK_ESCAPE); }, 2},
    };
    for (Row const& row : rows) {
        for (auto const& c : cases) {
            SCOPED_TRACE(testing::Message() << row.name << ", " << c.name);
            refused = 0;
            TypeOver(row, L"4");
            c.refuse();
            EXPECT_EQ(row.get(), "4");
            EXPECT_TRUE(row.control->UI_HasKeyboardFocus(false));
            c.leave();
            EXPECT_EQ(row.get(), "90");
            EXPECT_EQ(refused, c.refused);
            // The row may keep the focus, or a text field elsewhere may have it, but nobody is
            // still typing in this row.
            EXPECT_FALSE(ui::UI_Node::UI_TextEditControlHasFocus()
                && row.control->UI_HasKeyboardFocus(false));
        }
    }
}

// The field shows the next clip by then, which may be the one that has the name already.
TEST_F(EditInPlaceTest, WhatTheOwnerShowsAfterARefusalIsNotTakenBack)
{
    for (Row const& row : rows) {
        // 36 is another name; 4 is the very text that was refused, which now belongs to the owner
        // and may not fall back to 90.
        for (wchar_t const* const next : {L"36", L"4"}) {
            SCOPED_TRACE(testing::Message() << row.name << ", " << next);
            int refused = 0;
            answer = [&](Row const& each, std::string const& what) {
                if (what != "changed")
                    return;
                ++refused;
                ui::UI_RestoreFocus(*each.control);
            };
            Connections press;
            // The first click does two things: it ends the typing, which is refused, and shows the
            // next value. The handler is cleared before the second click, which then just leaves
            // the row.
            button->NotifyWhenChanged(press.Add([&] { row.set(next); }));
            TypeOver(row, L"4");
            Click(*button);
            EXPECT_TRUE(row.control->UI_HasKeyboardFocus(false));
            press.Clear();
            Click(*button);
            EXPECT_EQ(row.get(), zylcore::utility::UTF16to8(next));
            EXPECT_EQ(refused, 1);
        }
    }
}

// Many owners refresh by one.
TEST_F(EditInPlaceTest, ATimerBehindTheMessageTakesNoRefusedResult)
{
    answer = [&](Row const& row, std::string const& what) {
        if (what != "changed")
            return;
        // Both are queued before the note opens, since it holds up this code until the Return
        // closes it. The first one runs behind the open note and sets the value from before the
        // typing.
        desk.Later([&] { row.set(L"90"); });
        desk.Later([&] { desk.Press(VK_RETURN); });
        dialogs::messagebox::ShowNote(
            manager.GetOSDrawSupplier(), L"", L"That is no size.", content.get());
        ui::UI_RestoreFocus(*row.control);
    };
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        TypeOver(row, L"4");
        desk.Press(VK_TAB);
        desk.Type(L"5");
        // The 90 from behind the note was not taken, and the caret is back behind the 4.
        EXPECT_EQ(row.get(), "45");
        desk.Press(VK_ESCAPE);
    }
}

TEST_F(EditInPlaceTest, ATimerBehindTheMessageOfAnotherFieldSetsWhatItLikes)
{
    auto const other = Show(new UI_TextEdit, {200, 40, 60, 20});
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        // Here the note is about the result of other, and the row has ended its own typing with 4
        // before. Nothing is held for it any more, so the 90 goes in.
        other->NotifyWhenChanged(Callback([&] {
            desk.Later([&] { row.set(L"90"); });
            desk.Later([&] { desk.Press(VK_RETURN); });
            dialogs::messagebox::ShowNote(
                manager.GetOSDrawSupplier(), L"", L"Not today.", content.get());
        }));
        TypeOver(row, L"4");
        ClickText(*other);
        desk.Type(L"a");
        desk.Press(VK_RETURN);
        EXPECT_EQ(row.get(), "90");
    }
}

// It opens when the button comes up, and people are back by then.
TEST_F(EditInPlaceTest, AClickOnAHotNumberLeavesWhoIsSentBackWhereTheyAre)
{
    auto const next = Show(new UI_HotTextNumber, {200, 40, 60, 20});
    next->SetWantsKeyboardFocus(true);
    answer = [&](Row const& row, std::string const& what) {
        if (what == "changed")
            ui::UI_RestoreFocus(*row.control);
    };
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        TypeOver(row, L"4");
        // The press moves the focus away, the row tells its 4 and is given the focus back. The
        // release after that must not open the editor of next.
        Click(*next);
        desk.Type(L"5");
        EXPECT_EQ(row.get(), "45");
        EXPECT_FALSE(next->IsEditingInPlace());
        // Escape gives no "changed", so the answer does not send people back once more.
        desk.Press(VK_ESCAPE);
    }
}

TEST_F(EditInPlaceTest, WhoIsSentBackMayReadAMessageFirst)
{
    answer = [&](Row const& row, std::string const& what) {
        // The second result, 45, is let through, so that the Return at the end of a round is not
        // refused.
        if (what != "changed" || row.get() != "4")
            return;
        // The focus is given first and the note comes after it, taking the keys in between. When
        // it closes they have to reach the row again, as the 45 shows.
        ui::UI_RestoreFocus(*row.control);
        desk.Later([&] { desk.Press(VK_RETURN); });
        dialogs::messagebox::ShowNote(
            manager.GetOSDrawSupplier(), L"", L"That is no size.", content.get());
    };
    std::function<void()> const leaves[] = {[&] { Click(*button); }, [&] { desk.Press(VK_TAB); }};
    for (Row const& row : rows) {
        for (auto const& leave : leaves) {
            SCOPED_TRACE(row.name);
            TypeOver(row, L"4");
            leave();
            desk.Type(L"5");
            EXPECT_EQ(row.get(), "45");
            desk.Press(VK_RETURN);
        }
    }
}

TEST_F(EditInPlaceTest, WhoSavesAndTypesOnGoesBackToWhatTheOwnerMadeOfTheResult)
{
    answer = [](Row const& row, std::string const& what) {
        if (what == "changed")
            row.set(L"36");
    };
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        TypeOver(row, L"45");
        // The save tells 45, and the owner makes it 36. The 7 goes behind that in numbers too and
        // gives 367, whereas a new value set in the middle of typing gives way to the next key in
        // a number.
        Save();
        desk.Type(L"7");
        EXPECT_EQ(row.get(), "367");
        desk.Press(VK_ESCAPE);
        EXPECT_EQ(row.get(), "36");
    }
}

TEST_F(EditInPlaceTest, ASaveInTheMiddleOfANumberChangesNothing)
{
    // Each pair is one entry cut where a save may fall: before or behind the decimal point, after
    // a sign, in the middle of a product, or right after the field was emptied.
    std::pair<wchar_t const*, wchar_t const*> const halves[] = {
        {L"12", L".5"}, {L"12.", L"5"}, {L"-", L"5"}, {L"2*", L"3"}, {L"", L"7"}};
    for (Row const& row : rows) {
        for (auto const& [first, second] : halves) {
            SCOPED_TRACE(testing::Message() << row.name << ", " << first << "|" << second);
            TypeOver(row, Translate(UTF16String(first) + second));
            desk.Press(VK_RETURN);
            // What the row makes of the same text typed in one go, such as 6 for the product in a
            // number field. Comparing with that spares a list of results for each kind of row.
            std::string const whole = row.get();
            for (int const time : {0, 3000}) { // with a progress bar
                TypeOver(row, Translate(first));
                // With nothing to type, TypeOver leaves the 90 in the field, so it has to be
                // deleted.
                if (!*first)
                    desk.Press(VK_DELETE);
                Save(time);
                Save(); // once more, to be sure
                desk.Type(Translate(second));
                desk.Press(VK_RETURN);
                EXPECT_EQ(row.get(), whole);
            }
        }
    }
}

// Return asks for the result, and an owner who corrects it has the last word.
TEST_F(EditInPlaceTest, OnlyASaveLeavesANumberAsItWasTyped)
{
    auto const field = Show(new UI_NumberEdit, {200, 60, 60, 20});
    // Two switches for the owner: corrects sets 30 at the result, and sendsBack gives the focus
    // back after that.
    bool corrects = false;
    bool sendsBack = true;
    field->NotifyWhenChanged(Callback([&] {
        if (corrects)
            field->SetValue(30);
        if (sendsBack)
            ui::UI_RestoreFocus(*field);
    }));
    auto const type = [&] {
        field->SetValue(90);
        ClickText(*field);
        desk.Press('A', {VK_CONTROL});
        desk.Type(L"2*3");
    };
    // Return turns 2*3 into 6 although the focus comes back at once. A save leaves 2*3 in the
    // field until the click on the button ends the typing. But if the owner sets 30 during the
    // save, that shows instead of the product.
    type();
    desk.Press(VK_RETURN);
    EXPECT_EQ(field->GetLabelText(), L"6");
    sendsBack = false;
    type();
    Save();
    EXPECT_EQ(field->GetLabelText(), L"2*3");
    Click(*button);
    EXPECT_EQ(field->GetLabelText(), L"6");
    corrects = sendsBack = true;
    type();
    Save();
    EXPECT_EQ(field->GetLabelText(), L"30");
}

TEST_F(EditInPlaceTest, EscapeBringsBackWhatTheOwnerKnewThoughHeCorrectsEachStep)
{
    answer = [](Row const& row, std::string const& what) {
        // A correction made while a step is told changes the field, but not what Escape goes back
        // to. A value that the owner sets between the messages does become that, as in
        // WhatTheOwnerSetsMeanwhileComesBackWithEscape.
        if (what == "continue")
            row.set(L"36");
    };
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        TypeOver(row, L"4");
        desk.Press(VK_ESCAPE);
        EXPECT_EQ(row.get(), "90");
        EXPECT_EQ(PopHeard().back(), "cancel 90");
    }
}

// Several clips are selected for a moment, then one again.
TEST_F(EditInPlaceTest, AValueThatWasUnknownMeanwhileStaysKnownAfterEscape)
{
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        TypeOver(row, L"4");
        // The last word of the owner counts: after unknown and then 36, Escape gives 36, and the
        // passing mark leaves no trace.
        row.control->SetValueUnknown();
        row.set(L"36");
        desk.Press(VK_ESCAPE);
        EXPECT_EQ(row.get(), "36");
    }
}

TEST_F(EditInPlaceTest, ALookIsNoResultThoughTheOwnerSetsSomethingAtItsEnd)
{
    answer = [](Row const& row, std::string const& what) {
        if (what == "finish")
            row.set(L"36");
    };
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        row.set(L"90");
        PopHeard();
        Click(*row.control, row.place);
        desk.Press(VK_RETURN);
        // No key changed the text, so no "changed" may follow, even though the value is 36 by the
        // time the editing is over. A control that compared its values from before and after would
        // tell one.
        EXPECT_EQ(PopHeard(), (Heard{"begin 90", "finish 90"}));
        EXPECT_EQ(row.get(), "36");
    }
}

TEST_F(EditInPlaceTest, WhoTypesGoesOnThereThoughTheOwnerGivesTheFocusAtEachStep)
{
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        if (std::strstr(row.name, "hot")) // with the focus itself it ends the editing
            continue;
        // If the focus selected the text at each step, the next key would replace it, and only the
        // 6 would remain of 456.
        for (auto const reason : {ui::kFocusRestored, ui::kFocusMouse}) {
            if (reason == ui::kFocusMouse && !std::strstr(row.name, "popup"))
                continue; // a click beside the text selects it
            answer = [&](Row const&, std::string const& what) {
                if (what == "continue")
                    row.control->UI_GainKeyboardFocus(reason);
            };
            TypeOver(row, L"456");
            desk.Press(VK_RETURN);
            answer = nullptr;
            EXPECT_EQ(row.get(), "456");
        }
    }
}

// Such as after a message that there is no such thing
TEST_F(EditInPlaceTest, OwnersMaySendPeopleBackAtEachMessageOfTheEnd)
{
    struct {
        char const* message;
        wchar_t const* typed;
        int key;
    } const cases[] = {
        {"continue", L"2+3", VK_RETURN}, // a sum that becomes its result
        {"continue", L"", VK_RETURN}, // nothing that becomes 0
        {"finish", L"4", VK_RETURN},
        {"changed", L"4", VK_RETURN},
        {"cancel", L"4", VK_ESCAPE},
    };
    for (auto const& c : cases) {
        for (Row const& row : rows) {
            SCOPED_TRACE(
                testing::Message() << row.name << " at " << c.message << " of " << c.typed);
            TypeOver(row, c.typed);
            // Deletes the selected 90 where nothing was typed; behind 2+3 there is nothing to
            // delete. The answer is set after this, so that it meets the messages of the end and
            // not the steps before them.
            desk.Press(VK_DELETE);
            bool isSentBack = false;
            answer = [&](Row const&, std::string const& what) {
                // The first such message sends people back and later ones do not, or the owner
                // might do so again and again.
                if (what == c.message && !std::exchange(isSentBack, true))
                    row.control->UI_GainKeyboardFocus(ui::kFocusAdvance);
            };
            desk.Press(c.key);
            answer = nullptr;
            // Rows that leave 2+3 as it is tell no step at Return, so for them there is nothing to
            // check.
            if (!isSentBack)
                continue;
            desk.Press('A', {VK_CONTROL});
            desk.Type(L"7");
            EXPECT_EQ(row.get(), "7");
            desk.Press(VK_RETURN);
        }
    }
}

TEST_F(EditInPlaceTest, WhatIsTypedAfterARefusalIsToldThoughAListenerSavesAtItsBeginning)
{
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        bool refuses = true;
        bool saves = false;
        answer = [&](Row const&, std::string const& what) {
            // Saves once, inside the beginning that the sending back brings about.
            if (what == "begin" && std::exchange(saves, false))
                Save();
            if (what != "changed" || !std::exchange(refuses, false))
                return;
            saves = true;
            ui::UI_RestoreFocus(*row.control);
        };
        TypeOver(row, L"4");
        desk.Press(VK_RETURN);
        PopHeard();
        desk.Type(L"5");
        desk.Press(VK_RETURN);
        // There is no "begin" in the list, since it was told as the focus came back, before
        // PopHeard. The save inside it must not swallow the three messages that follow.
        EXPECT_EQ(PopHeard(), (Heard{"continue 45", "finish 45", "changed 45"}));
    }
}

// Where a parameter of a film follows its curve unless people change it, say
TEST_F(EditInPlaceTest, AChangeEndsWhenPeopleGoToAnotherWindowAndTheNextBeginsWhenTheyTypeOn)
{
    ui::TestWindow other({500, 0, 100, 100});
    other.UI_Show(true);
    window.UI_Activate();
    answer = [](Row const& row, std::string const& what) {
        if (what == "begin")
            row.set(zylcore::utility::UTF8to16(row.get())); // as he knows it
    };
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        for (int const end : {VK_ESCAPE, VK_RETURN}) {
            TypeOver(row, L"4");
            PopHeard();
            // The other window makes a result of the 4. Coming back alone begins nothing; the next
            // letter does, and its change starts from that result. So Escape then cancels to 4,
            // not to 90.
            other.UI_Activate();
            EXPECT_EQ(PopHeard(), (Heard{"finish 4", "changed 4"}));
            window.UI_Activate();
            EXPECT_EQ(PopHeard(), Heard());
            desk.Type(L"5");
            EXPECT_EQ(PopHeard(), (Heard{"begin 4", "continue 45"}));
            desk.Press(end);
            EXPECT_EQ(PopHeard().back(), end == VK_ESCAPE ? "cancel 4" : "changed 45");
        }

        Click(*row.control, row.place); // only to look
        other.UI_Activate();
        PopHeard();
        window.UI_Activate();
        Click(*button);
        // A look has no text to go on with, so coming back and clicking elsewhere must not tell a
        // change that starts and ends with nothing typed.
        EXPECT_EQ(PopHeard(), Heard());
    }
}

// One of them knows nothing of the other.
TEST_F(EditInPlaceTest, EachChangeEndsThoughOneSendsPeopleBackAndAnotherTakesTheControlAway)
{
    std::function<void(ui::UI_Node&)> const ways[] = {
        [](ui::UI_Node& control) { control.UI_Show(false); },
        [](ui::UI_Node& control) { control.UI_SetEnabled(false); },
        [&](ui::UI_Node& control) { content->ChildRemove(&control); },
    };
    for (auto const& takeAway : ways) {
        for (Row const& row : rows) {
            SCOPED_TRACE(row.name);
            int open = 0;
            answer = [&](Row const& told, std::string const& what) {
                if (told.control != row.control) // which is next and gets the focus
                    return;
                open += what == "begin";
                open -= what == "finish" || what == "cancel";
                // The focus is asked for at "finish", and at "changed" the control is hidden,
                // disabled or taken out. The focus may have begun another change by then, which
                // has to end too; open counts that.
                if (what == "finish")
                    ui::UI_RestoreFocus(*row.control);
                else if (what == "changed")
                    takeAway(*row.control);
            };
            TypeOver(row, L"4");
            Save();
            answer = nullptr;
            EXPECT_EQ(open, 0);
            Click(*button);
            // A field left open might close by itself later and alter the picture.
            auto const shown = GetPicture();
            desk.Advance(3000);
            EXPECT_TRUE(GetPicture() == shown); // no field stays open for a while
            // Undoes whichever of the three ways was used, since the later rounds need the row
            // again.
            if (!row.control->UI_GetParentNode())
                content->ChildPushBack(row.control);
            row.control->UI_Show(true);
            row.control->UI_SetEnabled(true);
        }
    }
}

// The press moves the keys while the owner still hears of the end.
TEST_F(EditInPlaceTest, WhoIsSentBackByAClickIntoAnotherFieldTypesOnInOneOfThem)
{
    auto const other = Show(new UI_TextEdit, {200, 40, 60, 20});
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        TypeOver(row, L"4");
        bool isSentBack = false;
        answer = [&](Row const&, std::string const& what) {
            if (what == "finish" && !std::exchange(isSentBack, true))
                row.control->UI_GainKeyboardFocus(ui::kFocusAdvance);
        };
        Click(*other);
        answer = nullptr;
        desk.Press('A', {VK_CONTROL});
        desk.Type(L"7");
        // Which of the two has the focus is left open; the 7 must not get lost between them.
        EXPECT_TRUE(row.get() == "7" || other->GetValue() == L"7");
        Click(*button);
        other->SetValue({});
    }
}

// Panels for several files say after each letter that the others differ.
TEST_F(EditInPlaceTest, WhatPeopleTypeOverAnUnknownValueIsKnown)
{
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        TypeOver(row, L"4");
        // The mark takes the place of the 4, so the 5 stands alone and not behind it.
        row.control->SetValueUnknown();
        desk.Type(L"5");
        EXPECT_EQ(row.get(), "5");
        desk.Press(VK_RETURN);

        // This time the mark comes as an answer to the step itself, and Escape still goes back to
        // the known 90.
        answer = [](Row const& each, std::string const& what) {
            if (what == "continue")
                each.control->SetValueUnknown();
        };
        TypeOver(row, L"4");
        answer = nullptr;
        desk.Press(VK_ESCAPE);
        EXPECT_EQ(row.get(), "90");
    }
}

// Panels for several files may do so at the click that begins the editing.
TEST_F(EditInPlaceTest, TheMarkOfAnUnknownValueStaysOutOfWhatPeopleType)
{
    answer = [](Row const& row, std::string const& what) {
        if (what == "begin")
            row.control->SetValueUnknown();
    };
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        row.control->SetValueUnknown();
        Click(*row.control, row.place);
        // Ends a mere look, which must not make a value of the mark.
        Click(*button);
        EXPECT_EQ(row.get(), "?");
        Click(*row.control, row.place);
        desk.Type(L"5");
        desk.Press(VK_RETURN);
        // The 5 and nothing else: the mark set at "begin" must not stand in the field beside it.
        EXPECT_EQ(row.get(), "5");
    }
}

// Panels for several files show the first one's value, then that the others differ.
TEST_F(EditInPlaceTest, AnUnknownValueShowsAsSuchAgain)
{
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        row.control->SetValueUnknown();
        // Taken while an earlier value is still behind the mark. Equal pictures mean that neither
        // that one nor 36 shows through.
        auto const unknown = GetPicture();
        row.set(L"36");
        row.control->SetValueUnknown();
        EXPECT_TRUE(GetPicture() == unknown);
    }
}

TEST_F(EditInPlaceTest, ALookAtAnUnknownValueMakesNoneOfIt)
{
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        row.set(L"90");
        row.control->SetValueUnknown();
        // The mouse is over the button in both pictures, and the button gives up the focus before
        // the second one, so that a difference can come only from the row.
        MoveTo(*button, {5, 5});
        auto const unknown = GetPicture();
        // Escape comes both before and after Return, in case one look leaves something behind for
        // the next.
        for (int const end : {VK_ESCAPE, VK_RETURN, VK_ESCAPE}) {
            Click(*row.control, row.place);
            desk.Press(end);
            EXPECT_EQ(row.get(), "?");
        }
        Click(*button);
        button->UI_LoseKeyboardFocus();
        EXPECT_TRUE(GetPicture() == unknown);
    }
}

// Else an owner who follows the steps gives both clips what belongs to one.
TEST_F(EditInPlaceTest, WhatMakesNoNumberOfAnUnknownOneIsNoStep)
{
    std::function<void()> const works[] = {
        [&] { desk.Type(L"-"); },
        [&] {
            desk.Type(L"-");
            desk.Press(VK_BACK);
        },
        [&] { desk.Press(VK_DELETE); },
    };
    for (Row const& row : rows) {
        if (!dynamic_cast<UI_NumberSupport*>(row.control.get()))
            continue;
        for (auto const& work : works) {
            for (int const end : {VK_TAB, VK_RETURN, VK_ESCAPE}) {
                // The pointer difference gives the index of the case, as the functions have no
                // names.
                SCOPED_TRACE(testing::Message() << row.name << ' ' << &work - works << ' ' << end);
                // Puts 90 behind the mark, so that a control which falls back to its old number is
                // caught below with "90" instead of "?".
                row.set(L"90");
                row.control->SetValueUnknown();
                Click(*row.control, row.place);
                desk.Press('A', {VK_CONTROL});
                work();
                desk.Press(end);
                Heard const all = PopHeard();
                // A begin, finish or cancel may come; a step or a result would hand the owner a
                // number that nobody has typed.
                EXPECT_TRUE(std::all_of(all.begin(), all.end(), [](std::string const& told) {
                    return told.find("continue") != 0 && told.find("changed") != 0;
                }));
                EXPECT_EQ(row.get(), "?");
            }
        }
    }
}

TEST_F(EditInPlaceTest, OwnersHearTheResultWhateverTheyDoMeanwhile)
{
    struct {
        char const* name;
        std::function<void(Row const&, std::string const&)> answer;
    } const cases[] = {
        {"write back what they hear",
            [](Row const& row, auto&) { row.set(zylcore::utility::UTF8to16(row.get())); }},
        {"fail at the end",
            [](Row const&, std::string const& what) {
                // Thrown in the middle of the end. "finish 45" is in the list because it is
                // written down before the answer runs, and "changed 45" must come all the same.
                if (what == "finish")
                    throw std::runtime_error("Not today");
            }},
    };
    for (auto const& c : cases) {
        for (Row const& row : rows) {
            SCOPED_TRACE(testing::Message() << row.name << " for owners who " << c.name);
            answer = c.answer;
            TypeOver(row, L"45");
            desk.Press(VK_RETURN);
            EXPECT_EQ(PopHeard(),
                (Heard{"begin 90", "continue 4", "continue 45", "finish 45", "changed 45"}));
            answer = nullptr;
        }
    }
}

// They round or format it, or only write it back: by a call that they make as they hear of a step,
// or by themselves later.
TEST_F(EditInPlaceTest, OwnersHearWhatTheyHaveMadeOfWhatIsTyped)
{
    for (bool const isCall : {true, false}) {
        // The 90 is treated in two ways. Set by a call made at the step, it is the owner's
        // correction and becomes the result; set by itself later, it is only what he knew already,
        // and 45 stays.
        for (UTF16String const made : {L"46", L"45", L"90"}) { // which he knows
            for (Row const& row : rows) {
                for (int const key : {VK_RETURN, VK_TAB, VK_ESCAPE}) {
                    SCOPED_TRACE(testing::Message()
                        << row.name << ", by a call: " << isCall << ", then key " << key);
                    // The owner's own copy, which changes at a result alone.
                    std::string stored = "90";
                    answer = [&](Row const&, std::string const& what) {
                        if (what == "continue" && row.get() == "45" && isCall)
                            zylcore::threads::AsyncCallFromMainThread([&] { row.set(made); });
                        else if (what == "changed")
                            stored = row.get();
                    };
                    TypeOver(row, L"45");
                    if (!isCall)
                        row.set(made);
                    desk.Press(key);
                    answer = nullptr;
                    if (key != VK_ESCAPE) {
                        EXPECT_EQ(stored,
                            !isCall && made == L"90" ? "45" : zylcore::utility::UTF16to8(made));
                        EXPECT_EQ(row.get(), stored);
                    } else if (isCall) {
                        // Checks two values at once: the control and the owner's copy must both be
                        // 90.
                        EXPECT_EQ(row.get() + stored, "9090");
                    }
                    // Return may leave the editing open. The answer is cleared by now, so this end
                    // does not write to stored.
                    Click(*button);
                }
            }
        }
    }
}

// While the owner hears of a step
TEST_F(EditInPlaceTest, AThreadThatShowsWhatTheOwnerKnowsTakesNothingFromPeople)
{
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        answer = [&](Row const&, std::string const& what) {
            if (what == "continue")
                std::thread([&] {
                    zylcore::threads::AsyncCallFromMainThread([&] { row.set(L"90"); });
                }).join();
        };
        TypeOver(row, L"45");
        EXPECT_EQ(row.get(), "45");
        answer = nullptr;
        desk.Press(VK_RETURN);
    }
}

TEST_F(EditInPlaceTest, OwnersHearTheResultOnceThoughTheyShowTwoMessagesAtTheEnd)
{
    ui::TestWindow message({500, 0, 100, 100});
    message.UI_Show(true);
    window.UI_Activate();
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        bool isFirst = true;
        answer = [&](Row const&, std::string const& what) {
            // The first "finish" runs both rounds. If a round ends the change once more and calls
            // this from inside, isFirst is false already, so that call does nothing and the
            // nesting stops.
            for (int i = 0; i < 2 && what == "finish" && (i > 0 || isFirst); ++i) {
                isFirst = false;
                message.UI_Activate();
                window.UI_Activate();
            }
        };
        TypeOver(row, L"45");
        desk.Press(VK_RETURN);
        answer = nullptr;
        EXPECT_EQ(std::count(heard.begin(), heard.end(), "changed 45"), 1);
    }
}

TEST_F(EditInPlaceTest, EachChangeEndsAtWhateverMessageItsControlIsTakenOut)
{
    // At the end numbers replace nothing by 0, and a sum by its result.
    for (wchar_t const* const typed : {L"", L"2+3"}) {
        // Each position gets its own run, up to the eighth. Where fewer messages come, the control
        // stays in to the end, and the counts must hold for it as well.
        for (std::size_t last = 1; last < 9; ++last) {
            for (Row const& row : rows) {
                SCOPED_TRACE(testing::Message() << row.name << " after " << last << " messages");
                RemoveAt(last, row, typed);
            }
        }
    }
}

// Such as a unit. The field is still there, but nobody types any more.
TEST_F(EditInPlaceTest, WhatTheOwnerWritesIntoTheFieldAtItsEndBeginsNoChange)
{
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        TypeOver(row, L"4");
        // Looked up while the field has the focus, since after Return the focus may be elsewhere.
        auto* const field = ui::FindParentNodeOfType<UI_TextEdit>(
            ui::UI_Node::UI_GetKeyboardFocusLeafNode(), /*allowNull=*/false);
        answer = [&](Row const&, auto& what) {
            // This changes the text without a key, just as the change is ending, so it must not
            // start a second one.
            if (what.find("finish") == 0)
                field->ReplaceSelection(L"5");
        };
        PopHeard();
        desk.Press(VK_RETURN);
        answer = nullptr;
        for (std::string const& each : PopHeard())
            EXPECT_NE(each.find("begin"), 0) << each;
    }
}

TEST_F(EditInPlaceTest, ADoubleClickSelectsWhatIsThere)
{
    for (Row const& row : rows) {
        SCOPED_TRACE(row.name);
        row.set(L"90");
        // The two clicks open the editor, where there is one to open, and select the 90, so the 7
        // replaces it. With a mere caret the 90 would stay beside the 7.
        desk.Click(OnScreen(*row.control, row.place), 2);
        desk.Type(L"7");
        desk.Press(VK_RETURN);
        EXPECT_EQ(row.get(), "7");
    }
}

} // namespace zylui::controls
