/*
 * Plays mouse and keyboard input on a simulated desk while the owner of a control refills, sets,
 * disables or hides it in the middle, and expects the people at the desk to notice nothing. Many
 * tests hand a function that makes a control and a list of deeds to Check, which plays a deed
 * without and with the refresh and compares what the control tells; the others script one sequence
 * and expect fixed values. Positions are those of the shared content, so a control has to be in
 * place before its deed and is removed before the next one takes the spot. Time passes as the
 * scripts advance the desk's clock, which decides whether two presses make a double click.
 */
#include "examples/shared/Host.h"
#include "support/DropArea.h"
#include "support/RefreshTest.h"
#include "zylui/containers/UI_TabWell.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/dialogs/UI_MessageBox.h"
#include "zylui/numbers/UI_AnglePicker.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/panels/UI_ColorPickerControlsContainer.h"
#include "zylui/ui/KeyboardEvent.h"

#include <algorithm>

namespace zylui::controls {

namespace {

// One action, cut in two where the owner may step in. Check calls both halves once in each of its
// two passes, so they must not depend on anything that an earlier pass has left behind.
struct Deed {
    char const* name;
    std::function<void()> begin, end;
};

} // namespace

class OwnerRefreshesTest : public RefreshTest {
protected:
    // Gives one item per letter, in order, so that the index of an item is the place of its
    // letter: with "ABCD", B is 1. The items are new after each call, and with them their boxes;
    // what was selected has to be selected again by whoever wants that.
    static void Fill(UI_ListBox& list, UTF16String const& letters)
    {
        list.ClearItems();
        for (wchar_t const letter : letters)
            list.AppendItem({letter});
    }

    // Makes a control, of which people do the deed. What they see in the end is the same whether
    // the owner shows all again in the middle of it or not.
    void Check(
        char const* name, std::function<Refreshed()> const& make, std::vector<Deed> const& deeds)
    {
        for (Deed const& deed : deeds) {
            SCOPED_TRACE(testing::Message() << name << ": " << deed.name);
            // Indexed by refreshes: 0 holds what the undisturbed pass shows, 1 what the pass with
            // the refresh shows. The undisturbed pass is thus the measure, and no expected text
            // has to be written for a deed.
            std::string seen[2];
            for (bool const refreshes : {false, true}) {
                // The pointer leaves the content and time goes by before the control is made, so
                // that no item lies under the mouse from the start and the first press does not
                // join the last one of the former pass in a double click.
                desk.MoveTo({1900, 1000});
                desk.Advance(1000);
                Refreshed const shown = make();
                deed.begin();
                if (refreshes)
                    shown.refresh();
                deed.end();
                // Has to come before Escape, which can take back a value or close a list and would
                // change what is compared. Escape in turn ends what a deed has left open, before
                // the control goes.
                seen[refreshes] = shown.tell();
                desk.Press(VK_ESCAPE);
                content->ChildRemove(shown.control);
            }
            EXPECT_EQ(seen[0], seen[1]);
        }
    }

    void ClickAt(float x, float y) { Click(*content, {x, y}); }
    // Leaves the button down. The deed has to let go itself, by LetGoAt or desk.Release, or the
    // button would still be held in the next pass.
    void HoldAt(float x, float y)
    {
        MoveTo(*content, {x, y});
        desk.Hold(VK_LBUTTON);
    }
    // Moves before it releases, so that after a HoldAt elsewhere this ends a drag. To let go
    // without a move, the deeds call desk.Release themselves.
    void LetGoAt(float x, float y)
    {
        MoveTo(*content, {x, y});
        desk.Release(VK_LBUTTON);
    }
    Deed Press(int key)
    {
        return {"press a key", [=] { desk.Press(key); }, [=] { desk.Press(key); }};
    }
    // Three notches down in all, two before the refresh and one after it. A refresh that went back
    // to the top would leave the control one notch down instead of three. The second half does not
    // move the mouse, as the pointer still lies over the control.
    Deed Scroll()
    {
        return {"scroll",
            [=] {
                MoveTo(*content, {50, 50});
                desk.Wheel(-2);
            },
            [=] { desk.Wheel(-1); }};
    }

    // As with a form that he closes off while he reads a file
    struct Way {
        char const* name;
        // Takes the control out of use and back within one call. The desk does not run in between,
        // so the control is back before waiting messages get their turn; the tests for a longer
        // absence let the desk run or the clock advance instead.
        std::function<void(ui::UI_Node& control)> disturb;
    };
    std::vector<Way> const outOfUse = {
        {"disabled",
            [](ui::UI_Node& control) {
                control.UI_SetDisabled(true);
                control.UI_SetDisabled(false);
            }},
        {"hidden",
            [](ui::UI_Node& control) {
                // The cast is needed because UI_Show is called on a UI_SubView here, not on a
                // UI_Node. As a cast to a reference, it throws std::bad_cast when a control of
                // another kind is handed in.
                auto& view = dynamic_cast<ui::UI_SubView&>(control);
                view.UI_Show(false);
                view.UI_Show(true);
            }},
    };

    Deed Page()
    {
        return {"hold the track of the scroll bar",
            [=] {
                // The button is held for 707 in all, 303 before the refresh and 404 after it. A
                // refresh that let go of the track, or began the wait for the next page anew,
                // could end at another place than the undisturbed pass.
                HoldAt(112, 60);
                desk.Advance(303);
            },
            [=] {
                desk.Advance(404);
                desk.Release(VK_LBUTTON);
            }};
    }

    // Selects the whole text before it types, so the field holds "4" whatever was in it. The
    // change is not finished yet: no Enter follows, and the caret stands behind the 4, which the
    // second halves rely on.
    std::function<void()> const typeFour = [=] {
        ClickAt(20, 10);
        desk.Press('A', {VK_CONTROL});
        desk.Type(L"4");
    };
    // Has to stay below typeFour, since members are initialized in the order of their declaration
    // and the deeds copy it. The deed "type" has to stay first, because another test picks it as
    // typing[0].
    std::vector<Deed> const typing = {
        {"type", typeFour,
            [=] {
                // Makes 42 if the caret has stayed behind the 4. A refresh that selected the text
                // would leave 2, and one that put the caret in front would leave 24.
                desk.Type(L"2");
                desk.Press(VK_RETURN);
            }},
        {"take back", typeFour,
            [=] {
                desk.Type(L"2");
                desk.Press(VK_ESCAPE);
            }},
        {"place the caret",
            [=] {
                ClickAt(20, 10);
                // Home and Right put the caret behind the first character, a place that neither
                // selecting all nor going to the end would restore. In a field with 35, the 0 then
                // makes 305.
                desk.Press(VK_HOME);
                desk.Press(VK_RIGHT);
            },
            [=] {
                desk.Type(L"0");
                desk.Press(VK_RETURN);
            }},
        {"come by Tab", [=] { desk.Press(VK_TAB); }, [=] { desk.Type(L"5"); }},
        {"arrow key, after what is no item",
            [=] {
                typeFour();
                desk.Press(VK_RETURN);
                // Sets the click below apart from the one in typeFour. Without the pause the two
                // could count as a double click and select text instead of just going into the
                // field.
                desk.Advance(1000);
                ClickAt(20, 10);
                desk.Press(VK_DOWN);
            },
            [=] { desk.Press(VK_RETURN); }},
        {"type again, after what is no item",
            [=] {
                typeFour();
                desk.Press(VK_RETURN);
                // Needed for the same reason as above: typeFour begins with a click at the same
                // spot, and it is called twice here.
                desk.Advance(1000);
                typeFour();
            },
            [=] {
                desk.Type(L"7");
                desk.Press(VK_RETURN);
            }},
    };
};

TEST_F(OwnerRefreshesTest, WhatPeopleTypeInAPopupGoesOn)
{
    for (auto const& [name, type, isNumeric] :
        {std::tuple("any text", kPopupType_AllowCustom, false),
            std::tuple("numbers", kPopupType_AllowCustom, true),
            std::tuple("search", kPopupType_ExclusiveAndSearchable, false)})
        Check(
            name,
            [&, type = type, isNumeric = isNumeric] {
                // The captures with initializers are there because a lambda cannot capture a
                // structured binding by its name before C++20.
                return MakePopup(new UI_Popup(type, isNumeric));
            },
            typing);
}

TEST_F(OwnerRefreshesTest, LettersComeBehindEachOtherThoughTheListIsFilledAtEach)
{
    // The first pair has a popup for any text, the others one for numbers. "bb" matters because it
    // is no number on the way, and still both letters have to stand there in the end.
    for (auto const& [isNumeric, typed] : {std::pair(false, L"42"), std::pair(true, L"42"),
             std::pair(true, L"bb")}) { // half of something else, such as a unit
        auto const popup = Place(new UI_Popup(kPopupType_AllowCustom, isNumeric));
        popup->AddItem(L"35");
        popup->SetValue(0);
        popup->NotifyWhenChangedInteractively(Callback([&popup = *popup] {
            // Has to be read before the items go, since the value is found again by its text. For
            // the typed "4", FindStringExact finds nothing beside the only item 35, the value is
            // negative, and SetValueString puts the text back. The next letter must then come
            // behind it: 42, not 2.
            UTF16String const known = popup.GetValueString();
            popup.DeleteAllItems();
            popup.AddItem(L"35");
            popup.SetValue(popup.FindStringExact(known));
            if (popup.GetValue() < 0)
                popup.SetValueString(known, /*lookUp=*/true);
        }));
        ClickAt(20, 10);
        desk.Press('A', {VK_CONTROL});
        // Typed one by one, so that the owner fills the list between two letters. There is no
        // Enter, hence the test asks for the string in the field while it is being edited.
        for (wchar_t const letter : UTF16String(typed))
            desk.Type({letter});
        EXPECT_EQ(popup->GetEditString(), typed);
        content->ChildRemove(popup);
    }
}

TEST_F(OwnerRefreshesTest, AnItemThatComesIntoAnEmptyFieldGivesWayToTheNextLetter)
{
    auto const popup = Place(new UI_Popup(kPopupType_AllowCustom, /*isNumeric=*/false));
    ClickAt(20, 10);
    // The popup is already being edited, with nothing in it, when its first item arrives and is
    // chosen. As people have typed nothing, the 35 counts as a value to be replaced: the 4 makes
    // "4", not "354".
    popup->AddItem(L"35");
    popup->SetValue(0);
    desk.Type(L"4");
    EXPECT_EQ(popup->GetEditString(), L"4");
}

TEST_F(OwnerRefreshesTest, AnOpenListGoesOn)
{
    // Down is pressed once before the refresh and once after it, and Enter takes what is reached.
    // If the refresh put the mark back to the chosen item, the second half would end one item
    // short.
    Deed const choose{"choose",
        [=] {
            ClickAt(110, 10);
            desk.Press(VK_DOWN);
        },
        [=] {
            desk.Press(VK_DOWN);
            desk.Press(VK_RETURN);
        }};
    Check("drawn menu",
        [this] {
            auto* const popup = new UI_Popup;
            popup->SetShouldUseCustomDrawnMenu(true);
            return MakePopup(popup);
        },
        {choose});
    // With an empty second half, Check compares while the list is still open and nothing has been
    // confirmed. The Escape in Check closes the list afterwards.
    Deed const look{"see the choice on the popup", choose.begin, [] {}};
    Deed const deselect{"deselect, and choose from the end",
        [=] {
            ClickAt(11, 7);
            // The button stays down over the refresh, and the arrow key comes while it is held. So
            // the list has to keep both the press and the state in which nothing is selected until
            // the button is released.
            HoldAt(85, 22);
        },
        [=] {
            desk.Press(VK_UP);
            desk.Release(VK_LBUTTON);
        }};
    for (auto const type : {kPopupType_Default, kPopupType_ExclusiveAndSearchable})
        Check("list",
            [=] {
                auto* const popup = new UI_PopupListBox(120, 100);
                popup->SetPopupType(type);
                return MakePopup(popup);
            },
            {choose, look, deselect});
    Check("recent terms", [this] { return MakeSearchBox(); },
        {{"pick",
            [=] {
                ClickAt(60, 10);
                desk.Press('4');
                desk.Press(VK_DOWN);
            },
            [=] {
                desk.Press(VK_DOWN);
                desk.Press(VK_RETURN);
            }}});
    for (auto const& way : outOfUse)
        Check(way.name,
            [&] {
                Refreshed box = MakeSearchBox();
                // Replaces the refill by a moment out of use. The reference is to the control
                // itself and not to box, which is gone once the function has returned; a capture
                // of box by reference would dangle when Check calls refresh.
                box.refresh = [&, &control = *box.control] { way.disturb(control); };
                return box;
            },
            {{"pick one with the mouse",
                [=] {
                    ClickAt(60, 10);
                    desk.Press('4');
                },
                [=] { ClickAt(20, 30); }}});
}

TEST_F(OwnerRefreshesTest, TheValueOfAPopupIsNoPlaceInItsList)
{
    UTF16String known = L"35";
    auto const fill = [&](UI_Popup& popup, std::vector<UTF16String> const& items) {
        popup.DeleteAllItems();
        for (auto const& item : items)
            popup.AddItem(item);
        // Chooses by text, so the value follows its item to another place. When the text is not
        // among the items, the result of the search is handed on as it is.
        popup.SetValue(popup.FindStringExact(known));
    };
    auto const list = Place(new UI_PopupListBox(120, 100));
    list->SetWantsKeyboardFocus(true);
    fill(*list, {L"18", L"35", L"42"});
    list->NotifyWhenChanged(Callback([&] { known = list->GetValueString(); }));
    ClickAt(60, 10);
    // Goes from 35 up to 18 in the open list, without confirming it.
    desk.Press(VK_UP);
    // The value is now 35 at place 2, and 18 lies at place 1, which was that of 35 when the list
    // was opened. If Enter compared places, 1 would look like no change and known would stay 35.
    fill(*list, {L"42", L"18", L"35"}); // 18 lies where 35 was
    desk.Press(VK_RETURN);
    EXPECT_EQ(known, L"18");
    content->ChildRemove(list);

    auto const search = Place(new UI_Popup(kPopupType_ExclusiveAndSearchable));
    known = L"35";
    fill(*search, {L"18", L"35", L"42"});
    ClickAt(20, 10);
    desk.Press(VK_SPACE); // which finds nothing
    // The value was at place 1 and is now at 2. Had the popup gone back to its place after the
    // search in vain, it would show 42.
    fill(*search, {L"18", L"42", L"35"});
    EXPECT_EQ(search->GetValueString(), L"35");
}

TEST_F(OwnerRefreshesTest, WhoLeavesATextByAKeySelectsNothingMoreInIt)
{
    auto const field = Place(new UI_TextEdit);
    field->SetValue(L"Light");
    HoldAt(2, 10);
    // Escape comes while the button is still down, so the move that follows would extend a
    // selection if the field still followed the mouse. The expected pair is an empty selection at
    // the start.
    desk.Press(VK_ESCAPE);
    MoveTo(*content, {60, 10});
    EXPECT_EQ(field->GetSelection(), std::pair(std::size_t{0}, std::size_t{0}));
    desk.Release(VK_LBUTTON);
}

TEST_F(OwnerRefreshesTest, WhatPeopleTypeGoesOnThoughItWasOutOfUse)
{
    // Returns a function that makes a new popup at each call, because Check needs a fresh control
    // for each pass. The inner lambda copies type and isNumeric, as the parameters are gone by the
    // time it is called.
    auto const makePopup = [this](PopupType type, bool isNumeric) {
        return [=] { return MakePopup(new UI_Popup(type, isNumeric)); };
    };
    std::pair<char const*, std::function<Refreshed()>> const fields[] = {
        {"text", [=] { return MakeField(new UI_TextEdit, UTF16String(L"35")); }},
        {"number", [=] { return MakeField(new UI_UnitNumberEdit, 35.0); }},
        {"any text", makePopup(kPopupType_AllowCustom, false)},
        {"numbers", makePopup(kPopupType_AllowCustom, true)},
        {"search", makePopup(kPopupType_ExclusiveAndSearchable, false)},
    };
    // A copy, so the deeds that are added here stay out of the other tests that use typing.
    std::vector<Deed> deeds = typing;
    deeds.push_back({"type half of something",
        [=] {
            // Stops at "42+", which is no complete number. A field that worked out or threw away
            // its text when it went out of use would spoil the "42+1" that the second half
            // completes.
            typeFour();
            desk.Type(L"2+");
        },
        [=] {
            desk.Type(L"1");
            desk.Press(VK_RETURN);
        }});
    deeds.push_back({"take back a step",
        [=] {
            ClickAt(20, 10);
            desk.Press(VK_UP);
        },
        [=] { desk.Press(VK_ESCAPE); }});
    deeds.push_back({"think better of an item that was chosen",
        [=] {
            ClickAt(20, 10);
            desk.Press(VK_NEXT);
        },
        [=] { desk.Press(VK_ESCAPE); }});
    deeds.push_back({"double click",
        [=] {
            ClickAt(20, 10);
            // Sets the first click apart, so that the press after it begins a new pair. Without
            // the pause that press would already be the second one of a double click, and the
            // refresh would not fall between the two.
            desk.Advance(1000);
            desk.Press(VK_LBUTTON);
        },
        [=] {
            // Has to follow the first press without any time in between. The 4 then replaces what
            // the double click has selected, which shows whether the field still took it for one.
            desk.Press(VK_LBUTTON);
            desk.Type(L"4");
            desk.Press(VK_RETURN);
        }});
    deeds.push_back({"leave what is no number",
        [=] {
            typeFour();
            desk.Type(L"b");
        },
        [=] { desk.Press(VK_RETURN); }});
    for (auto const& way : outOfUse) {
        for (auto const& [name, make] : fields) {
            SCOPED_TRACE(name);
            auto const show = [&, &make = make] {
                Refreshed shown = make();
                // The former refresh is copied into fill before the assignment overwrites it. The
                // new one takes the control out of use and back first and lets the owner fill it
                // after that, so a field has to survive both in a row.
                shown.refresh = [&, fill = shown.refresh, &control = *shown.control] {
                    way.disturb(control);
                    fill();
                };
                return shown;
            };
            Check(way.name, show, deeds);
        }
    }
}

// As with a form that is closed off while the program saves
TEST_F(OwnerRefreshesTest, WhatPeopleTypeGoesOnThoughItWasOutOfUseForAWhile)
{
    std::pair<char const*, std::function<Refreshed()>> const fields[] = {
        {"text", [=] { return MakeField(new UI_TextEdit, UTF16String(L"35")); }},
        {"number", [=] { return MakeField(new UI_UnitNumberEdit, 35.0); }},
        {"hot number", [=] { return MakeNumber(new UI_HotTextNumber); }},
        {"slider", [=] { return MakeNumber(NewSlider()); }},
        {"popup", [=] { return MakePopup(new UI_Popup(kPopupType_AllowCustom)); }},
    };
    // With true the control goes out of use, with false it comes back. In the first way the whole
    // content is disabled, so the field is out of use through its parent and not by a call of its
    // own.
    std::pair<char const*, std::function<void(ui::UI_Node & control, bool isOut)>> const ways[] = {
        {"form", [=](auto&, bool isOut) { content->UI_SetDisabled(isOut); }},
        {"field", [](auto& control, bool isOut) { control.UI_SetDisabled(isOut); }},
        {"hidden",
            [](auto& control, bool isOut) {
                dynamic_cast<ui::UI_SubView&>(control).UI_Show(!isOut);
            }},
    };
    for (auto const& [way, take] : ways) {
        for (auto const& [name, make] : fields) {
            SCOPED_TRACE(name);
            auto const show = [&, &make = make, &take = take] {
                Refreshed shown = make();
                // Unlike disturb, this lets time pass and a key arrive while the control is away,
                // 100 in all. The 9 must leave no trace: the deed has to end as 42 in both passes,
                // not as 492.
                shown.refresh = [&, &control = *shown.control] {
                    take(control, true);
                    desk.Advance(50);
                    desk.Type(L"9"); // for nobody
                    desk.Advance(50);
                    take(control, false);
                };
                return shown;
            };
            Check(way, show, {typing[0]}); // Escape brings back what the owner has heard by then
        }
    }
}

TEST_F(OwnerRefreshesTest, WhoHasGoneOnFromAFieldThatIsOutOfUseStaysThere)
{
    auto const next = Show(new UI_TextEdit, {0, 30, 120, 22});
    // The order matters, as next is shared by both passes. In the first one nothing is typed into
    // it, so it is still empty when it is compared; after the second one it holds "bc".
    for (bool const goesOn : {false, true}) {
        auto const field = Place(new UI_TextEdit);
        ClickText(*field);
        desk.Type(L"a");
        field->UI_SetDisabled(true);
        desk.Advance(100);
        if (goesOn)
            desk.Type(L"b");
        field->UI_SetDisabled(false);
        desk.Type(L"c");
        EXPECT_EQ(field->GetValue(), goesOn ? L"a" : L"ac");
        EXPECT_EQ(next->GetValue(), goesOn ? L"bc" : L"");
        content->ChildRemove(field);
    }
}

TEST_F(OwnerRefreshesTest, ASumIsTypedThoughItsFieldIsOutOfUseForAMomentAtEachStep)
{
    auto const type = [&](Way const& way, auto const& control) {
        control->NotifyWhenChangedInteractively(
            Callback([&](UI_InteractiveControlChangedMessage* message) {
                // Steps in while the change goes on and not when it is finished. So after "4", "+"
                // and "2" the field is out of use for a moment in turn, and Enter has to find the
                // whole "4+2", which makes 6.
                if (message->GetChangeMessage() == message->kContinueChange)
                    way.disturb(*control);
            }));
        typeFour();
        desk.Type(L"+2");
        desk.Press(VK_RETURN);
        // The control has to outlive its removal, as its label is read afterwards. It goes first
        // so that the next one can take its place, where typeFour clicks.
        content->ChildRemove(control);
        return control->GetLabelText();
    };
    for (Way const& way : {outOfUse[0], outOfUse[1]}) {
        SCOPED_TRACE(way.name);
        EXPECT_EQ(type(way, Place(new UI_UnitNumberEdit)), L"6");
        EXPECT_EQ(type(way, Place(new UI_Popup(kPopupType_AllowCustom, /*isNumeric=*/true))), L"6");
    }
}

TEST_F(OwnerRefreshesTest, DigitsOfAColourAreTypedThoughThePickerIsOutOfUseForAMomentAtEachStep)
{
    for (Way const& way : outOfUse) {
        SCOPED_TRACE(way.name);
        auto const picker = Show(
            new sharedui::UI_ColorPickerControlsContainer({0, 0, 0, 1}, sharedui::kColorPickerHue,
                /*pixelScale=*/255, /*hdrSupported=*/false, /*customControl=*/false),
            {0, 0, 388, 272});
        ClickText(*picker->GetContentView()->UI_ChildGetFromID("Hex"));
        desk.Press('A', {VK_CONTROL});
        for (wchar_t const digit : {L'1', L'2', L'A', L'B', L'E', L'F'}) {
            // After each digit the whole picker goes out of use, not just the field inside it, and
            // the desk then works off what is waiting. A digit that replaced the others, or landed
            // elsewhere, would show in the final 12ABEF.
            desk.Type({digit});
            way.disturb(*picker);
            desk.Run();
        }
        desk.Press(VK_RETURN);
        EXPECT_EQ(picker->GetConstModel().GetHexString(), L"12ABEF");
        content->ChildRemove(picker);
    }
}

TEST_F(OwnerRefreshesTest, ANumberThatComesWhileItsFieldIsDisabledGivesWayToTheNextLetter)
{
    auto const field = Place(new UI_UnitNumberEdit);
    typeFour();
    field->UI_SetDisabled(true);
    // The owner's number takes the place of the typed 4, and typing then begins afresh: the 2
    // makes "2", neither "42" nor "352". A text that is set in the same situation is continued
    // instead, as the next test shows.
    field->SetValue(35);
    field->UI_SetDisabled(false);
    desk.Type(L"2");
    EXPECT_EQ(field->GetLabelText(), L"2");
}

TEST_F(OwnerRefreshesTest, LettersComeBehindATextThatIsSetWhileItsFieldIsDisabled)
{
    auto const field = Place(new UI_TextEdit);
    auto const popup = Show(new UI_Popup(kPopupType_AllowCustom), {0, 30, 120, 22});
    auto const type = [&](ui::UI_Node& control, auto const& set) {
        ClickText(control);
        desk.Type(L"Gl");
        // The text changes from "Gl" to "Light" while the control is disabled, and the s must come
        // behind the new text. "Gls" would mean that the typed text had come back, and a lone "s"
        // that the new one had been selected.
        control.UI_SetDisabled(true);
        set();
        control.UI_SetDisabled(false);
        desk.Type(L"s");
    };
    type(*field, [&] { field->SetValue(L"Light"); });
    EXPECT_EQ(field->GetValue(), L"Lights");
    type(*popup, [&] { popup->SetValueString(L"Light", /*lookUp=*/true); });
    EXPECT_EQ(popup->GetValueString(), L"Lights");
}

// As with the name of another clip, which happens to be the same
TEST_F(OwnerRefreshesTest, EscapeBringsNothingIntoAFieldThatWasHiddenForLong)
{
    auto const field = Place(new UI_TextEdit);
    field->SetValue(L"Glow");
    ClickText(*field);
    desk.Press(VK_END);
    desk.Press(VK_BACK);
    field->UI_Show(false);
    // Much longer than the 50 or 100 for which other tests take a field away and expect the typing
    // to go on. After such a time the editing counts as over, so Escape finds nothing to take back
    // and the w that was deleted stays away: "Glo", not "Glow".
    desk.Advance(1'000'000);
    field->UI_Show(true);
    field->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(field->GetValue(), L"Glo");
}

TEST_F(OwnerRefreshesTest, WhoseControlIsOutOfUseForAMomentGoesOnThere)
{
    for (auto const& way : outOfUse) {
        Check(way.name,
            [&] {
                Refreshed popup = MakePopup(new UI_PopupListBox(120, 100));
                popup.refresh = [&, &control = *popup.control] { way.disturb(control); };
                return popup;
            },
            {{"close a list",
                [=] {
                    // The click opens the list and Escape closes it, after which the keys have to
                    // reach the popup itself. If it lost the focus while it was out of use, Down
                    // in the second half would change nothing.
                    ClickAt(60, 10);
                    desk.Press(VK_ESCAPE);
                },
                [=] { desk.Press(VK_DOWN); }}});
        // The result type is written out because a lambda cannot deduce it from a braced list. The
        // number starts at 35, which Escape has to bring back after Backspace has emptied it.
        Check(way.name,
            [&]() -> Refreshed {
                auto const number = Place(new UI_HotTextNumber);
                number->SetWantsKeyboardFocus(true);
                number->SetValue(35);
                return {number, [&, &number = *number] { way.disturb(number); },
                    [&number = *number] { return std::to_string(number.GetValue()); }};
            },
            {{"empty a number, and think better of it",
                 [=] {
                     desk.Press(VK_TAB);
                     desk.Press(VK_BACK);
                 },
                 [=] { desk.Press(VK_ESCAPE); }},
                {"step after Enter",
                    [=] {
                        desk.Press(VK_TAB);
                        desk.Press(VK_RETURN);
                    },
                    [=] { desk.Press(VK_UP); }}});
        Check(way.name,
            [&] {
                Refreshed popup =
                    MakePopup(new UI_Popup(kPopupType_AllowCustom, /*isNumeric=*/true));
                popup.refresh = [&, &control = *popup.control] { way.disturb(control); };
                return popup;
            },
            {{"type what is no number, and step from there",
                [=] {
                    ClickAt(20, 10);
                    desk.Press('A', {VK_CONTROL});
                    desk.Type(L"b");
                },
                [=] {
                    // The wheel turns over a spot beside the text, while the field still holds a
                    // "b" that is no number. The step needs a number to start from, and that must
                    // be the same with and without the moment out of use.
                    MoveTo(*content, {112, 10});
                    desk.Wheel(-1);
                }}});
        Check(way.name,
            [&] {
                Refreshed slider = MakeNumber(NewSlider());
                slider.refresh = [&, &control = *slider.control] { way.disturb(control); };
                return slider;
            },
            {{"take back steps from a number with more digits than show",
                 [=] {
                     // The click on the slider gives a value with more digits than the field
                     // beside it shows. After one step up and one down, Escape has to bring back
                     // that exact value; had the field kept just its visible text, the rest would
                     // be lost.
                     ClickAt(43, 6);
                     ClickAt(110, 10);
                     desk.Wheel(1);
                     desk.Wheel(-1);
                 },
                 [=] { desk.Press(VK_ESCAPE); }},
                {"type beside a slider, and step with it",
                    [=] {
                        ClickAt(110, 10);
                        desk.Press('A', {VK_CONTROL});
                        desk.Type(L"b");
                    },
                    [=] {
                        desk.Advance(1000);
                        MoveTo(*content, {20, 10});
                        desk.Wheel(1);
                        desk.Type(L"b");
                        desk.Press(VK_RETURN);
                    }}});
    }
}

TEST_F(OwnerRefreshesTest, WhoseListAMessageClosesIsAtItsPopupThoughThatWasOutOfUse)
{
    for (bool const isHidden : {false, true}) {
        SCOPED_TRACE(isHidden);
        Refreshed const popup = MakePopup(new UI_PopupListBox(120, 100));
        auto const next = Show(new UI_TextEdit, {310, 0, 80, 20});
        auto const use = [&](bool on) {
            isHidden ? popup.control->UI_Show(on) : popup.control->UI_SetDisabled(!on);
        };
        ClickAt(60, 10);
        use(false);
        // Queued before ShowNote, since the message waits for an answer: Enter closes it, and the
        // test goes on. The popup is out of use all that time, so the focus cannot simply go back
        // to it when the message closes.
        desk.Later([this] { desk.Press(VK_RETURN); });
        dialogs::messagebox::ShowNote(manager.GetOSDrawSupplier(), L"", L"Missing.", content.get());
        use(true);
        // The popup counts as focused also when the focus lies with something inside it.
        EXPECT_TRUE(popup.control->UI_HasKeyboardFocus(/*leafOnly=*/false));
        content->ChildRemove(popup.control);
        content->ChildRemove(next);
    }
}

TEST_F(OwnerRefreshesTest, WhatPeopleHoldActsThoughItWasOutOfUse)
{
    auto const box = Place(new UI_Checkbox);
    box->SetWantsKeyboardFocus(true);
    box->NotifyWhenChanged(OnMessage("pressed"));
    box->UI_GainKeyboardFocus(ui::kFocusAdvance);
    for (Way const& way : outOfUse) {
        SCOPED_TRACE(way.name);
        desk.Hold(VK_SPACE);
        // Space is down while the box is disabled or hidden for a moment, and the release has to
        // act once. The expected list has exactly one entry, so a press that acted twice, or was
        // given up, would both fail.
        way.disturb(*box);
        desk.Run();
        desk.Release(VK_SPACE);
        EXPECT_EQ(PopHeard(), std::vector<std::string>{"pressed"});

        MoveTo(*box, {5, 5});
        desk.Hold(VK_LBUTTON);
        way.disturb(*box);
        // Moves by one while the button is held, so the box sees the mouse again before the
        // release and has to know that the press is still its own.
        MoveTo(*box, {6, 5});
        desk.Release(VK_LBUTTON);
        EXPECT_EQ(PopHeard(), std::vector<std::string>{"pressed"}) << "by the mouse";
    }

    // Sets a known state, as the presses in the loop have changed the box.
    box->SetValue(kCheckboxOff);
    desk.Hold(VK_SPACE);
    box->UI_Show(false);
    // This run of the desk while the box is hidden is what differs from disturb. The box then
    // gives up the press for good, and the release of the space bar does nothing although the box
    // has the focus again.
    desk.Run();
    box->UI_Show(true);
    box->UI_GainKeyboardFocus(ui::kFocusAdvance);
    desk.Release(VK_SPACE);
    EXPECT_EQ(box->GetValue(), kCheckboxOff) << "when it was away for longer";
}

TEST_F(OwnerRefreshesTest, ANumberIsTypedAndDraggedAsBefore)
{
    Check("slider", [this] { return MakeNumber(NewSlider()); },
        {{"type",
             [=] {
                 desk.Press(VK_TAB);
                 desk.Type(L"4");
             },
             [=] {
                 desk.Type(L"2");
                 desk.Press(VK_RETURN);
             }},
            {"step",
                [=] {
                    // Tab brings the focus to the slider before the first step. The second half
                    // presses Up without another Tab, so a refresh that lost the focus or the
                    // first step would show.
                    desk.Press(VK_TAB);
                    desk.Press(VK_UP);
                },
                [=] { desk.Press(VK_UP); }},
            {"drag",
                [=] {
                    HoldAt(20, 10);
                    MoveTo(*content, {30, 10});
                },
                [=] { LetGoAt(40, 10); }}});
}

TEST_F(OwnerRefreshesTest, WhatPeopleHoldInADragStaysWhileTheMouseRests)
{
    // The second half releases without any move. After the refresh, then, no mouse message comes
    // from which the control could work out its value again; it must have kept the dragged one and
    // not gone back to the 80 at which it started.
    Deed const drag = {"drag",
        [=] {
            HoldAt(10, 12);
            MoveTo(*content, {20, 12});
            MoveTo(*content, {30, 12});
        },
        [=] { desk.Release(VK_LBUTTON); }};
    Check("slider", [this] { return MakeNumber(NewSlider(), 80); }, {drag});
    Check("dial", [this] { return MakeNumber(new UI_AnglePicker, 80); }, {drag});
    Check("hot text", [this] { return MakeNumber(new UI_HotTextNumber, 80); }, {drag});
}

TEST_F(OwnerRefreshesTest, RowsAreSelectedAndScrolledAsBefore)
{
    auto const click = [=] { ClickAt(80, 50); };
    Check("tree", [this] { return MakeTree(); },
        {{"arrow key", click, [=] { desk.Press(VK_DOWN); }},
            {"Shift", click, [=] { desk.Press(VK_DOWN, {VK_SHIFT}); }},
            {"a range upwards",
                [=] {
                    click();
                    desk.Press(VK_UP, {VK_SHIFT});
                },
                [=] { desk.Press(VK_UP, {VK_SHIFT}); }},
            {"a range that turns",
                [=] {
                    click();
                    // The range first grows down from the clicked row, and then Home turns it
                    // upwards. The outcome depends on the row at which the range began, which is
                    // no longer the one that the keys last reached, so the tree has to keep both
                    // over a refresh.
                    desk.Press(VK_DOWN, {VK_SHIFT});
                },
                [=] { desk.Press(VK_HOME, {VK_SHIFT}); }},
            {"pick one more",
                [=] {
                    ClickAt(80, 66);
                    // Held for the second click only, which adds a row above the first. Down then
                    // goes on from the row that was clicked last, so it is not enough to restore
                    // which rows are selected.
                    desk.Hold(VK_CONTROL);
                    ClickAt(80, 28);
                    desk.Release(VK_CONTROL);
                },
                [=] { desk.Press(VK_DOWN); }},
            Scroll(), Page(),
            {"drag the scroll bar",
                [=] {
                    HoldAt(112, 25);
                    MoveTo(*content, {112, 35});
                },
                [=] { LetGoAt(112, 45); }},
            {"scroll to the side",
                [=] {
                    HoldAt(20, 90);
                    LetGoAt(60, 90);
                },
                [] {}},
            {"hold a row", [=] { HoldAt(80, 50); }, [=] { LetGoAt(80, 50); }},
            {"turn a triangle", [=] { ClickAt(8, 9); }, [=] { desk.Advance(500); }}});
    // Has to exist before rows are dragged and until they are dropped, so it lasts to the end of
    // the test. The other tests that drag rows make one as well.
    DropArea const dropArea{window};
    Check("tree", [this] { return MakeTree(); },
        {{"select from a row that was dropped in another group",
            [=] {
                HoldAt(66, 69);
                // The release is queued before the move, so that it is already waiting when the
                // move starts the drag. The desk is run afterwards, so the drop is done before the
                // owner fills the tree.
                desk.Later([=] { LetGoAt(16, 90); });
                MoveTo(*content, {66, 50});
                desk.Run();
            },
            [=] {
                desk.Press(VK_UP, {VK_SHIFT});
                desk.Press(VK_HOME, {VK_SHIFT});
            }}});
    Check("tree with free space", [this] { return MakeTree(RefreshedTree::kToSort); },
        {{"take back a frame around rows",
            [=] {
                click();
                // Pulls a frame from a free spot over the rows, after a row was selected. Escape
                // has to drop the frame and bring back the selection from before it, though the
                // rows are new by then.
                HoldAt(104, 70);
                MoveTo(*content, {50, 30});
            },
            [=] { desk.Press(VK_ESCAPE); }}});
    // The click is the first press and the second half the other one, with no time between. The
    // refresh falls inside the double click.
    Check("tree without texts", [this] { return MakeTree(RefreshedTree::kNoTexts); },
        {{"a double click", click, [=] { desk.Press(VK_LBUTTON); }}});
}

TEST_F(OwnerRefreshesTest, ItemsOfAListAreChosenAndScrolledAsBefore)
{
    auto const click = [=] { ClickAt(50, 40); };
    // The selected item is scrolled out of view before the refresh. An owner who selects it again
    // must not make the list jump back to it, and the last notch has to go on from where people
    // were.
    Deed const scrollAway = {"scroll away from what is selected",
        [=] {
            click();
            desk.Wheel(-2);
        },
        [=] { desk.Wheel(-1); }};
    std::vector<Deed> const deeds = {{"arrow key", click, [=] { desk.Press(VK_DOWN); }},
        {"a range",
            [=] {
                click();
                desk.Hold(VK_SHIFT);
                ClickAt(50, 80);
                desk.Release(VK_SHIFT);
            },
            [=] { desk.Press(VK_DOWN); }},
        {"point at an item",
            [=] {
                click();
                MoveTo(*content, {50, 70});
            },
            [=] { desk.Press(VK_RETURN); }},
        {"point at an item, and then at none",
            [=] {
                click();
                MoveTo(*content, {50, 70});
            },
            [=] {
                // Lets the list work off the refill while the mouse still rests on an item. Then
                // the mouse goes to where no item lies, and Enter must find the same as if the
                // list had not been filled.
                desk.Run();
                MoveTo(*content, {300, 200});
                desk.Press(VK_RETURN);
            }},
        Scroll(), Page(),
        {"take one out of what is selected",
            [=] {
                click();
                desk.Hold(VK_CONTROL);
                // The first click with Ctrl adds the item and the second takes it out again. Down
                // goes on from there, so the list has to remember an item that is not selected.
                ClickAt(50, 80);
                ClickAt(50, 80);
                desk.Release(VK_CONTROL);
            },
            [=] { desk.Press(VK_DOWN); }},
        {"pick one above another",
            [=] {
                ClickAt(50, 80);
                desk.Hold(VK_CONTROL);
                click();
                desk.Release(VK_CONTROL);
            },
            [=] { desk.Press(VK_DOWN); }},
        scrollAway};
    Check(
        "list", [this] { return MakeList(/*showsBoxes=*/false); }, deeds);

    auto const makeOther = [this](std::function<void(UI_ListBox & list)> const& empty) {
        Refreshed shown = MakeList(/*showsBoxes=*/false);
        shown.refresh = [empty, &list = dynamic_cast<UI_ListBox&>(*shown.control)] {
            // Read before the items go, as places and not as items. Selecting by place afterwards
            // is right because the letters come again in the same order.
            auto const selected = list.GetSelectedItems();
            empty(list);
            // Appends until there are 26, and takes the letter from the count: A at 0, Z at 25.
            // When empty has removed nothing from a full list, the loop does not run, and all that
            // happens is that the selection is made again.
            while (list.CountItems() < 26)
                list.AppendItem({static_cast<wchar_t>(L'A' + list.CountItems())});
            for (auto const index : selected)
                list.SelectItem(index, /*replace=*/false, /*select=*/true);
        };
        return shown;
    };
    Check(
        "list that is only selected again", [=] { return makeOther([](auto const&) {}); }, deeds);
    Check(
        "list that is emptied one by one",
        [=] {
            return makeOther([](UI_ListBox& list) {
                while (list.CountItems() > 0)
                    list.RemoveItem(0);
            });
        },
        deeds);

    auto const makeOutOfUse = [=] {
        Refreshed shown = MakeList(/*showsBoxes=*/false);
        shown.refresh = [=, control = shown.control, refresh = shown.refresh] {
            // The list is filled while it has no parent and is put back afterwards. The lambda
            // therefore keeps the control itself, which it needs after the removal.
            content->ChildRemove(control);
            refresh();
            content->ChildPushBack(control);
        };
        return shown;
    };
    Check("list that is filled out of sight", makeOutOfUse, {scrollAway});
}

// As with a form beside the list, which follows the selection
TEST_F(OwnerRefreshesTest, ABoxInAListIsCheckedThoughThePressFillsTheListAgain)
{
    auto const list = PlaceList(/*showsBoxes=*/true);
    auto const other = Show( // such as that of another folder
        new UI_ListBox(false, /*showCheckbox=*/true, false, false), {300, 0, 100, 100});
    other->Init();
    Fill(*list, L"ABCD");
    UTF16String next = L"ABCD";
    int selections = 0;
    // Called while the press on the box is still being handled, so the item and its box are
    // replaced under the mouse. The second list gets the same letters, so the text alone does not
    // tell which item the press belongs to.
    list->SetItemSelectedCallback(Callback([&] {
        ++selections;
        Fill(*list, next);
        Fill(*other, L"ABCD");
    }));
    Fill(*other, L"ABCD");
    ClickAt(10, 28);
    EXPECT_EQ(list->GetCheckboxState(1), kCheckboxOn);
    EXPECT_EQ(selections, 1);

    // B is pressed at place 1 and lies at 0 after the owner's answer. Its box there must be on,
    // and that of A, now under the mouse, must stay off.
    next = L"BACD"; // another one lies there
    ClickAt(10, 28);
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(list->GetCheckboxState(i), i == 0 ? kCheckboxOn : kCheckboxOff) << i;
}

TEST_F(OwnerRefreshesTest, AnOwnerWhoFillsTheListInAnswerHearsOfAChoiceOnce)
{
    auto const list = PlaceList(/*showsBoxes=*/false);
    list->SetSupportMultipleSelections(true);
    Fill(*list, L"ABCD");
    ClickAt(50, 8);
    std::string told;
    bool clears = false;
    list->SetItemSelectedCallback(Callback([&] {
        auto const selected = list->GetSelectedItems();
        for (auto const index : selected)
            told += static_cast<char>('A' + index);
        // Stops an endless exchange in which selecting in answer calls the owner again: a fatal
        // failure returns from the callback before it fills the list. As the expected text has
        // five letters, 20 leaves room for a readable failure.
        ASSERT_LT(told.size(), 20u);
        // In the second pass this is skipped, and the items go all at once in Fill. In the first
        // one they go one by one, and no step of that may be told as a choice of its own.
        while (!clears && list->CountItems() > 0)
            list->RemoveItem(0);
        Fill(*list, L"ABCD");
        for (auto const index : selected)
            list->SelectItem(index, /*replace=*/false, /*select=*/true);
        if (selected.count(3) > 0) // which is another choice
            list->SelectItem(2, /*replace=*/true, /*select=*/true);
    }));
    for (bool const each : {false, true}) {
        clears = each;
        told.clear();
        ClickAt(50, 8);
        desk.Hold(VK_CONTROL);
        ClickAt(50, 28);
        desk.Release(VK_CONTROL);
        // A alone is told as "A", and A with B as "AB". The owner selects the same items again
        // each time, which must not be told, or more letters would follow.
        EXPECT_EQ(told, "AAB");
        ClickAt(50, 55);
        // The click on D is told as "D". The owner then selects C instead, which really is another
        // choice, so he hears of that as well: "AAB", "D" and "C".
        EXPECT_EQ(told, "AABDC");
        EXPECT_EQ(list->GetSelectedItems(), std::set<unsigned long long>{2});
    }
}

TEST_F(OwnerRefreshesTest, AClickBesideTheItemsLetsGoOfAllThoughTheOwnerFillsTheListInAnswer)
{
    auto const list = PlaceList(/*showsBoxes=*/false);
    list->SetSupportMultipleSelections(true);
    list->SetSupportNoneSelected(true);
    list->SetSupportDeselectAllOnEmptyListClick(true);
    Fill(*list, L"ABCD");
    list->SetItemSelectedCallback(Callback([&] {
        auto const selected = list->GetSelectedItems();
        Fill(*list, L"ABCD");
        // Selects again whatever the list still has when the owner hears of it. Were the items let
        // go one by one, he would hear of the first while 3 was still selected, say, and would
        // bring that one back. So all must be gone before he is told.
        for (auto const index : selected)
            list->SelectItem(index, /*replace=*/false, /*select=*/true);
    }));
    for (unsigned const index : {1, 3})
        list->SelectItem(index, /*replace=*/false, /*select=*/true);
    EXPECT_EQ(list->GetSelectedItems(), (std::set<unsigned long long>{1, 3}));
    // Lies below the four items, so it hits none of them.
    ClickAt(50, 90);
    EXPECT_TRUE(list->GetSelectedItems().empty());
}

TEST_F(OwnerRefreshesTest, EnterTakesNoItemToWhichThePressInABoxWasDragged)
{
    Refreshed const shown = MakeList(/*showsBoxes=*/true);
    bool isAnswering = false;
    onHeard = [&] {
        // Filling the list can be heard in turn, and std::exchange keeps that from filling it
        // again: the inner call finds true and does nothing. The flag goes back afterwards, so
        // later messages are answered too.
        if (!std::exchange(isAnswering, true)) {
            shown.refresh();
            isAnswering = false;
        }
    };
    // The steps are queued and run in this order by the message loop. The press and the move stand
    // in one step, so nothing else comes between them; the quit message stands last, because it
    // ends the loop and the test goes on to compare.
    desk.Later([this] {
        HoldAt(14, 13);
        MoveTo(*content, {52, 50}); // before the list hears of the press
    });
    desk.Later([this] { desk.Release(VK_LBUTTON); });
    desk.Later([this] { desk.Press(VK_RETURN); });
    desk.Later([] { PostQuitMessage(0); });
    host::RunMessageLoop();
    EXPECT_EQ(shown.tell(), "A checked  at 0, 0");
}

// As with a search above the list, where the press ends the typing
TEST_F(OwnerRefreshesTest, AFoundItemIsSelectedInAListThatTakesNoKeys)
{
    auto const list = PlaceList(/*showsBoxes=*/false);
    list->SetWantsKeyboardFocus(false);
    auto const search = Show(new UI_TextEdit, {0, 250, 100, 20});
    // The field gives up the focus before the press is handled, and its owner then fills the list.
    // The click at B therefore meets items that were not there when the button went down, and
    // still has to select place 1.
    search->SetLoseFocusOnPreMouse(true);
    auto const fill = [&] { Fill(*list, L"ABC"); };
    fill();
    search->NotifyWhenChanged(Callback(fill));
    ClickText(*search);
    desk.Type(L"x");
    ClickAt(50, 28);
    EXPECT_EQ(list->GetSelectedItems(), std::set<unsigned long long>{1});
}

// As with a list of what has come last
TEST_F(OwnerRefreshesTest, KeysGoOnFromTheSameItemThoughAnotherOneHasComeAboveIt)
{
    auto const list = PlaceList(/*showsBoxes=*/false);
    list->SetSupportMultipleSelections(true);
    Fill(*list, L"BCDE");
    ClickAt(50, 50); // E
    desk.Hold(VK_CONTROL);
    ClickAt(50, 25); // C
    desk.Release(VK_CONTROL);
    Fill(*list, L"ABCDE");
    for (int const index : {2, 4})
        list->SelectItem(index, /*replace=*/false, /*select=*/true);
    // C was clicked last at place 1 and now lies at 2, so Up leads to B at 1. Going on from the
    // old place would select A at 0, and going on from E, the other selected item, would select D
    // at 3.
    desk.Press(VK_UP);
    EXPECT_EQ(list->GetSelectedItems(), std::set<unsigned long long>{1});
}

// Before people see it
TEST_F(OwnerRefreshesTest, KeysGoOnFromTheSelectedItemHoweverOftenAListIsFilled)
{
    auto const list = PlaceList(/*showsBoxes=*/false);
    for (int i = 0; i < 3; ++i) {
        Fill(*list, L"ABCD");
        // The first filling leaves nothing selected, the later ones select B. The desk does not
        // run between them, so the list has to know where the keys begin without having been
        // shown; Down then leads to 2.
        if (i > 0)
            list->SelectItem(1, /*replace=*/true, /*select=*/true);
    }
    list->UI_GainKeyboardFocus(ui::kFocusAdvance);
    desk.Press(VK_DOWN);
    EXPECT_EQ(list->GetSelectedItems(), std::set<unsigned long long>{2});
}

// As with a form beside the list, which shows the selected item
TEST_F(OwnerRefreshesTest, AListStaysWherePeopleHaveScrolledItThoughTheSelectedItemGetsANewName)
{
    struct {
        std::size_t selected;
        int wheel;
        float y; // that they press on the scroll bar, at which the typing ends
        float top;
    } const cases[] = {
        {0, -3, 0, 126}, // out of view
        {0, 0, 90, 14}, // by the arrow below
        {25, -30, 20, 180}, // to the page above
    };
    auto const form = Show(new UI_TextEdit, {0, 250, 100, 20});
    for (auto const& c : cases) {
        for (int const times : {1, 2}) { // the owner fills it again
            SCOPED_TRACE(testing::Message() << c.top << ", " << times);
            auto const list = PlaceList(/*showsBoxes=*/false);
            auto const fill = [&](UTF16String letters, wchar_t name) {
                // Changes one letter in its own copy, so the list differs from the former one in
                // just the selected item: "1BCD..." becomes "2BCD...". That item cannot be found
                // by its text any more, while all around it can.
                letters[c.selected] = name;
                Fill(*list, letters);
                list->SelectItem(c.selected, /*replace=*/true, /*select=*/true);
            };
            UTF16String const letters = L"ABCDEFGHIJKLMNOPQRSTUVWXYZ";
            fill(letters, L'1');
            desk.Run();
            form->NotifyWhenChanged(Callback([&] {
                for (int i = 0; i < times; ++i)
                    fill(letters, L'2');
            }));
            MoveTo(*content, {50, 50});
            desk.Wheel(c.wheel);
            desk.Advance(1000);
            ClickText(*form);
            desk.Type(L"x");
            // Either way the typing ends and the owner fills the list. With a press on the scroll
            // bar this happens in the midst of the press, which must still scroll from where
            // people were: from 0 to 14 by the arrow, for example. With Enter the 126 from the
            // wheel has to stay.
            c.y > 0 ? ClickAt(112, c.y) : desk.Press(VK_RETURN);
            EXPECT_EQ(list->GetScrollView()->GetViewedContentRectF().Top(), c.top);
            content->ChildRemove(list);
        }
    }
}

TEST_F(OwnerRefreshesTest, ABoxThatPeopleHoldIsThatOfItsRowThoughAllAreFilledAnew)
{
    auto const list = PlaceList(/*showsBoxes=*/true);
    struct {
        char const* name;
        UTF16String after;
        std::string checked;
    } const cases[] = {
        {"the same", L"ABCD", "-x--"},
        {"in another order", L"BACD", "x---"},
        {"without it", L"ACD", "---"},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        // Brings new boxes, so that a check from the case before does not count here.
        Fill(*list, L"ABCD");
        desk.Run();
        HoldAt(10, 28);
        // The list is filled twice, with the desk run after each, while the button stays down. The
        // press has to pass from the first B to the second and on to the third, so it is not
        // enough to carry it over once.
        for (int i = 0; i < 2; ++i) {
            Fill(*list, each.after);
            desk.Run();
        }
        desk.Release(VK_LBUTTON);
        std::string checked;
        // One sign per item that is left. The press on B gives "-x--" in the same order and "x---"
        // when B comes first; without B no box may be checked, least of all that of C, which has
        // come under the mouse.
        for (unsigned i = 0; i < each.after.size(); ++i)
            checked += list->GetCheckboxState(i) == kCheckboxOn ? 'x' : '-';
        EXPECT_EQ(checked, each.checked);
    }
}

TEST_F(OwnerRefreshesTest, WhoGivesUpABoxLeavesItAsItWasThoughTheListIsFilledMeanwhile)
{
    auto const list = PlaceList(/*showsBoxes=*/true);
    Fill(*list, L"ABCD");
    HoldAt(10, 28);
    Fill(*list, L"ABCD");
    // Comes after the refill and before the release, so it has to reach a press whose box has been
    // replaced. The release then finds nothing to check.
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(list->GetCheckboxState(1), kCheckboxOff);
}

// As with a form beside the list, whose owner shows first what people have changed last
TEST_F(OwnerRefreshesTest, APressGoesAfterItsItemThatMovesAsTypingEnds)
{
    auto const list = PlaceList(/*showsBoxes=*/true);
    auto const form = Show(new UI_TextEdit, {0, 250, 100, 20});
    form->NotifyWhenChanged(Callback([&] { Fill(*list, L"XABCD"); }));
    int opened = 0;
    list->SetItemHandledMouseEventCallback(Callback([&](ui::MouseEvent const& event) {
        // Adds one when a double click arrives while place 2 is selected, where B lies once X has
        // come above it. The pass with the box clicks once and adds nothing, so one is expected in
        // the end.
        opened += event.IsLeftButtonDoubleClick() && list->GetSelectedItems().count(2) > 0;
    }));
    for (bool const onBox : {false, true}) {
        SCOPED_TRACE(onBox);
        Fill(*list, L"ABCD");
        ClickText(*form);
        desk.Type(L"x");
        // Keeps the click into the field apart from those on the list, so that the two clicks
        // there make one double click of their own.
        desk.Advance(1000);
        desk.Click(OnScreen(*content, {onBox ? 10.f : 50.f, 28}), onBox ? 1 : 2); // B
        EXPECT_EQ(list->GetSelectedItems(), std::set<unsigned long long>{2});
        EXPECT_EQ(list->GetCheckboxState(2), onBox ? kCheckboxOn : kCheckboxOff);
    }
    EXPECT_EQ(opened, 1);
}

// The item lies partly out of view then.
TEST_F(OwnerRefreshesTest, APressAtTheLowerEdgeHitsNothingBelowTheList)
{
    // With rows of 20, a height of 94 shows four whole rows and 14 of the fifth. The button begins
    // right below, at 94.
    auto const list = Show(new UI_ListBox(false, false, false, false), {0, 0, 100, 94});
    list->Init();
    list->SetRowHeight(20);
    auto const remove = Show(new UI_TextButton, {0, 94, 100, 20});
    auto const form = Show(new UI_TextEdit, {0, 250, 100, 20});
    int removed = 0;
    remove->NotifyWhenChanged(Callback([&] { ++removed; }));
    form->NotifyWhenChanged(Callback([&] { Fill(*list, L"XABCDEFGH"); }));
    Fill(*list, L"ABCDEFGH");
    list->GetScrollView()->ScrollIntoView({0, 0, 1, 1}, /*updateNow=*/true);
    ClickText(*form);
    desk.Type(L"x");
    // D lies from 60 to 80, and the press is 17 below its top. As the typing ends, X pushes D to
    // 80 to 100, where the same spot would be 97: outside the list and on the button. The press
    // must follow D to place 4 without leaving the list.
    Click(*list, {50, 77}); // D
    EXPECT_EQ(list->GetSelectedItems(), std::set<unsigned long long>{4});
    EXPECT_EQ(removed, 0);
}

TEST_F(OwnerRefreshesTest, WhoTurnsTheWheelBetweenTwoQuickClicksHitsWhatTheySee)
{
    auto const list = PlaceList(/*showsBoxes=*/false);
    // The items all have the same text, so the list cannot tell from the text which one was
    // pressed before.
    Fill(*list, UTF16String(100, L'A'));
    list->GetScrollView()->ScrollIntoView({0, 0, 1, 1}, /*updateNow=*/true);
    MoveTo(*list, {50, 30});
    desk.Press(VK_LBUTTON);
    auto const first = list->GetSelectedItems();
    desk.Wheel(-1);
    float const scrolled = list->GetScrollView()->GetViewedContentRectF().Top();
    EXPECT_GT(scrolled, 0);
    // The second press comes at the same spot with no time in between, but the wheel has brought
    // another item there. It has to select that one, further down than the first, and must not
    // scroll back to the one pressed before.
    desk.Press(VK_LBUTTON);
    EXPECT_GT(*list->GetSelectedItems().begin(), *first.begin());
    EXPECT_EQ(list->GetScrollView()->GetViewedContentRectF().Top(), scrolled);
}

// As with a form beside the tree, which follows the selection
TEST_F(OwnerRefreshesTest, KeysLeadOnThoughEachFillsTheTreeAgain)
{
    auto const tree = Place(new RefreshedTree, 96);
    auto const getSeen = [&](bool refreshes, std::vector<int> const& keys) {
        tree->Fill();
        // Copies refreshes, because the tree keeps the callback after getSeen has returned and may
        // still call it while the next round begins. The tree itself outlives both rounds and can
        // be captured by reference.
        tree->SetRowsSelectionChangedCallback(Callback([&, refreshes] {
            tree->KeepSelected();
            if (refreshes)
                tree->Fill();
        }));
        tree->ScrollToTop();
        ClickAt(80, 66);
        desk.Hold(VK_CONTROL);
        ClickAt(80, 28);
        desk.Release(VK_CONTROL);
        // Pressed with Shift, so each key extends the range from the row that was clicked last.
        // The owner answers each of them, and a start that was lost on the way would show in the
        // later keys, above all when the range turns back.
        for (int const key : keys)
            desk.Press(key, {VK_SHIFT});
        return tree->Tell();
    };
    for (auto const& keys : std::vector<std::vector<int>>{
             {VK_DOWN}, {VK_END, VK_HOME}, {VK_NEXT, VK_NEXT, VK_PRIOR, VK_PRIOR, VK_PRIOR}})
        EXPECT_EQ(getSeen(false, keys), getSeen(true, keys));
}

TEST_F(OwnerRefreshesTest, AClickSelectsItsRowAndCellThoughTheOwnerFillsTheTreeAsHeHearsOfIt)
{
    using Tree = UI_MultiColumnTree;
    // The three setters share one type, so the same owner can be tried at different moments of a
    // click. He fills the tree at each, which replaces the row while the click is still being
    // handled.
    for (auto const listen : {&Tree::SetRowSingleClickDownCallback,
             &Tree::SetRowSingleClickDownCallback2, &Tree::SetRowSingleClickUpCallback}) {
        for (bool const areSelected : {false, true}) {
            auto const tree = Place(new RefreshedTree, 96);
            tree->SetSupportUserSelectableCells(true);
            tree->Fill();
            tree->ScrollToTop();
            // Begins with all rows selected in the second round. The click then has to narrow the
            // selection to its row, where in the first it has to make one.
            if (areSelected)
                tree->SelectAllRows(/*silent=*/false);
            ((*tree).*listen)(Callback([&] { tree->Fill(); }));
            ClickAt(60, 28);
            EXPECT_TRUE(tree->IsSingleRowSelected());
            EXPECT_TRUE(tree->IsRowSelected(tree->GetOpenedRow(1)));
            EXPECT_EQ(tree->GetSelectedCellOfSelectedRow(), 0);
            desk.Advance(1000);
            content->ChildRemove(tree);
        }
    }
}

TEST_F(OwnerRefreshesTest, AllGroupsCloseAndOpenTogetherThoughTheOwnerFillsTheTreeAtEach)
{
    auto const tree = Place(new RefreshedTree, 96);
    tree->SetAllowOpeningAndClosingAllRowsAtOnceViaOptionKey(true);
    tree->SetRowOpenStateChangedCallback(Callback([&] { tree->Fill(); }));
    tree->Fill();
    tree->ScrollToTop();
    // The first click with Alt closes the groups, which leaves the 4 of them; the second opens
    // them again, which gives 4 groups with 4 rows each, so 20. The owner fills the tree when he
    // hears of the first group, and the others must still follow.
    for (std::size_t const opened : {4, 20}) {
        desk.Run();
        desk.Hold(VK_MENU);
        ClickAt(8, 10); // on the first triangle
        desk.Release(VK_MENU);
        EXPECT_EQ(tree->GetOpenedRows().size(), opened);
        desk.Advance(1000);
    }
}

TEST_F(OwnerRefreshesTest, AnOwnerWhoFillsTheListWhateverHeHearsOfABoxComesToAnEnd)
{
    auto const list = PlaceList(/*showsBoxes=*/true);
    int fills = 0;
    // A std::function, so that the lambda can name itself and hand itself on to the box it has
    // just made. The limit of 20 ends the filling even when the list tells the owner of a change
    // each time, so the test fails instead of running on.
    std::function<void()> const fill = [&] {
        if (++fills > 20)
            return;
        list->ClearItems();
        list->AppendItem(L"A");
        auto const item = list->GetItem(0);
        for (std::size_t i = 0; i < item->ChildSize(); ++i) {
            if (auto* const box = dynamic_cast<UI_Checkbox*>(item->ChildGet(i).get()))
                box->NotifyWhenChangedInteractively(Callback(fill));
        }
    };
    fill();
    HoldAt(10, 10);
    // Gives the held press many turns in which it could be passed on to a new box and be heard
    // again. The first filling counts as well.
    for (int i = 0; i < 20; ++i)
        desk.Run();
    EXPECT_LT(fills, 10);
    desk.Release(VK_LBUTTON);
}

// Such as with fields in its items, whose owner hears that the editing ends
TEST_F(OwnerRefreshesTest, AListIsFilledWhileItIsEmptied)
{
    auto const list = PlaceList(/*showsBoxes=*/false);
    boost::intrusive_ptr<UI_ListBoxItem> const item(new UI_ListBoxItem(/*hasCheckbox=*/false));
    item->UI_SetLocalRectF({0, 0, 100, 20});
    boost::intrusive_ptr<UI_TextEdit> const field(new UI_TextEdit);
    field->UI_SetLocalRectF({0, 0, 100, 20});
    field->UI_Show(true);
    item->ChildPushBack(field);
    // The field has a change that is not finished, so it tells its owner when ClearItems takes its
    // item away. He then appends an item in the middle of the clearing, and that one must go too:
    // the count is 0, and B lies at place 0.
    field->NotifyWhenChanged(Callback([&] { list->AppendItem(L"A"); }));
    list->AppendItem(item);
    ClickText(*field);
    desk.Type(L"x");
    list->ClearItems();
    EXPECT_EQ(list->CountItems(), 0);
    list->AppendItem(L"B");
    list->SelectItem(0, /*replace=*/true, /*select=*/true);
    desk.Run();
    EXPECT_EQ(list->GetSelectedItems(), std::set<unsigned long long>{0});
}

TEST_F(OwnerRefreshesTest, AListIsNotScrolledByAMessageThatComesWhileItIsFilled)
{
    auto const list = PlaceList(/*showsBoxes=*/false);
    auto const fill = [&](std::function<void()> const& inTheMiddle) {
        list->ClearItems();
        for (wchar_t letter = L'A'; letter <= L'Z'; ++letter) {
            list->AppendItem({letter});
            // Stops in the midst of the filling, when 7 of the 26 items are there. Messages that
            // are handled then meet a list that is much shorter than the one people had scrolled.
            if (letter == L'G')
                inTheMiddle();
        }
    };
    fill([] {});
    MoveTo(*content, {50, 50});
    auto const getTop = [&] { return list->GetScrollView()->GetViewedContentRectF().Top(); };
    desk.Wheel(2);
    desk.Advance(1000);
    float const before = getTop();
    HoldAt(112, 20); // a page up, until the message ends the press
    float const top = getTop();
    EXPECT_LT(top, before);
    fill([&] {
        // Queued first, because ShowNote waits for an answer while the list is half full. The
        // button is still held on the scroll bar at that time; neither another page nor the short
        // list may move the view from top.
        desk.Later([&] { desk.Press(VK_RETURN); });
        dialogs::messagebox::ShowNote(manager.GetOSDrawSupplier(), L"", L"Missing.", content.get());
    });
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(getTop(), top);
}

// When the rows go, he may know nothing of them any more.
TEST_F(OwnerRefreshesTest, AnOwnerWhoForgetsHisRowsFirstIsAskedOfNone)
{
    auto const tree = Place(new UI_MultiColumnTree(1), 96);
    tree->Init({});
    std::map<UI_MultiColumnTreeRow const*, UTF16String> names;
    int unknown = 0;
    tree->SetAccessibleCellDataFunction(Callback([&](TreeRowP const& row, ULong32) {
        // Counts a row for which the owner has no name. The lookup below adds an empty name for
        // such a row, so it is counted once and then known until names is cleared.
        unknown += names.count(row.get()) == 0;
        return names[row.get()];
    }));
    auto const fill = [&](wchar_t first) {
        // The names go before the rows, so a tree that asked for the text of a row while removing
        // it would be counted as unknown.
        names.clear();
        tree->RemoveAllRows(/*silent=*/true);
        for (wchar_t letter = first; letter <= L'Z'; ++letter) {
            TreeRowP const row =
                tree->CreateAndAppendRow(nullptr, /*noLayout=*/true, /*isOpen=*/true);
            // Named right after it is made and before the layout, which is put off by noLayout and
            // done once for all rows below. A question about the row in between would be counted
            // as well.
            names[row.get()] = letter;
        }
        tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    };
    fill(L'B');
    MoveTo(*content, {50, 50});
    desk.Wheel(-2);
    float const top = tree->GetScrollView()->GetViewedContentRectF().Top();
    EXPECT_GT(top, 0);
    fill(L'A'); // with one more above what people see
    // A has come above the rows that people see, and a row is 19 high. The view has to move by
    // that much for the same rows to stay under their eyes.
    EXPECT_EQ(tree->GetScrollView()->GetViewedContentRectF().Top(), top + 19);
    EXPECT_EQ(unknown, 0);
}

// As with a form beside the tree, which follows the selection
TEST_F(OwnerRefreshesTest, ADoubleClickOpensItsRowThoughTheFirstPressFillsTheTreeAgain)
{
    auto const tree = Place(new RefreshedTree, 96);
    tree->Fill();
    tree->SetRowsSelectionChangedCallback(Callback([&] { tree->Fill(); }));
    desk.Click(OnScreen(*content, {80, 50}), /*times=*/2);
    // The first press selects A2, and the tree is filled before the second comes. A2 stands both
    // as the selected row and after it, as the one that the double click has opened.
    EXPECT_EQ(
        tree->Tell(), "A A1 A2 A3 A4 B B1 B2 B3 B4 C C1 C2 C3 C4 D D1 D2 D3 D4 | A2 | A2 at 0, 0");
}

TEST_F(OwnerRefreshesTest, RowsThatAreDraggedAreDroppedThoughTheTreeIsFilledMeanwhile)
{
    DropArea const dropArea{window};
    for (bool const rests : {false, true}) {
        auto const tree = Place(new RefreshedTree, 96);
        tree->Fill();
        HoldAt(80, 28); // A1
        // These three are queued before the move that starts the drag and run in this order: the
        // mouse goes on, the tree is filled, the button is released. In one round the mouse rests
        // after the filling, so the place to drop must be known without another move; in the other
        // it moves once more.
        desk.Later([&] { MoveTo(*content, {80, 75}); });
        desk.Later([&] { tree->Fill(); });
        desk.Later([&] { rests ? desk.Release(VK_LBUTTON) : LetGoAt(80, 74); });
        MoveTo(*content, {80, 50});
        EXPECT_EQ(
            tree->Tell(), "A A2 A3 A1 A4 B B1 B2 B3 B4 C C1 C2 C3 C4 D D1 D2 D3 D4 | A1 |  at 0, 0")
            << rests;
        content->ChildRemove(tree);
    }
}

TEST_F(OwnerRefreshesTest, PeopleStayAtAGroupThatTheyOpenThoughAllRowsComeAgainOneByOne)
{
    auto const tree = Place(new UI_MultiColumnTree, 96);
    tree->Init({});
    // The owner keeps which groups are open, all closed at first. The rows are laid out one at a
    // time as they come, so the tree is too short for its former place during most of the filling.
    std::vector<bool> areOpen(10);
    auto const fill = [&] {
        tree->RemoveAllRows(/*silent=*/true);
        for (bool const isOpen : areOpen) {
            auto const group = tree->CreateAndAppendRow(nullptr, /*noLayout=*/false, isOpen);
            for (int i = 0; i < 6; ++i)
                tree->CreateAndAppendRow(group, /*noLayout=*/false, /*isOpen=*/true);
        }
    };
    fill();
    tree->SetRowOpenStateChangedCallback(Callback([&](TreeRowP const& row, bool open) {
        // The index has to be read before fill, which takes the row away. The new state must be
        // stored before it too, or the group would come again as it was.
        areOpen[std::size_t(tree->GetRowIndex(row))] = open;
        fill();
    }));
    for (bool const isAtEnd : {false, true}) {
        tree->ScrollToTop();
        if (isAtEnd)
            tree->ScrollToBottom();
        desk.Run();
        std::string const scrolled = TellScrolled(*tree->GetScrollView());
        ClickAt(8, 48);
        // Each round opens one more group, as the list of states is kept: one after the click at
        // the top, two after the click at the end.
        EXPECT_EQ(std::count(areOpen.begin(), areOpen.end(), true), isAtEnd ? 2 : 1);
        EXPECT_EQ(TellScrolled(*tree->GetScrollView()), scrolled);
        desk.Advance(1000);
    }
}

TEST_F(OwnerRefreshesTest, AnOwnerHearsOfTheGroupThatIsThereWhenItsTriangleHasMadeAllAnew)
{
    auto const tree = Place(new RefreshedTree, 96);
    tree->SetRowOpenStateChangedCallback(Callback([&] { tree->Fill(); }));
    // Starts at a value that no row has, so the test also fails when the owner hears nothing. The
    // first callback replaces the rows, and the second must then be given the new first group with
    // index 0, not the row that was clicked and is gone.
    Long32 told = -1;
    tree->SetRowDisclosureChangedCallback(
        Callback([&](TreeRowP const& row, bool) { told = tree->GetRowIndex(row); }));
    tree->Fill();
    tree->ScrollToTop();
    desk.Run();
    ClickAt(8, 10);
    EXPECT_EQ(told, 0);
}

// To show the new order, say
TEST_F(OwnerRefreshesTest, PeopleStayWhereTheyHaveDroppedARowThoughTheTreeIsFilledAfterIt)
{
    DropArea const dropArea{window};
    auto const tree = Place(new RefreshedTree, 96);
    tree->Fill();
    tree->SetRowsSelectionChangedCallback(Callback([&] { tree->Fill(); }));
    tree->ScrollToBottom();
    desk.Run();
    std::string const scrolled = TellScrolled(*tree->GetScrollView());
    // Makes sure that the tree is away from its top. Otherwise the comparison below would also
    // hold for a tree that jumped there.
    EXPECT_NE(scrolled, " at 0, 0");
    desk.Drag(OnScreen(*content, {80, 30}), OnScreen(*content, {80, 66}));
    EXPECT_EQ(
        tree->Tell(), "A A1 A2 A3 A4 B B1 B2 B3 B4 C C1 C2 C3 C4 D D1 D3 D2 D4 | D2 | " + scrolled);
}

TEST_F(OwnerRefreshesTest, AGridStaysScrolled)
{
    Check("grid", [this] { return MakeGrid(); }, {Scroll()});
}

TEST_F(OwnerRefreshesTest, AListFromLeftToRightStaysScrolled)
{
    auto const list = Place(new UI_ListBox(/*horizontal=*/true, /*showCheckbox=*/false,
        /*trackHighlight=*/false, /*wrap=*/false));
    list->Init();
    Fill(*list, L"ABCD");
    auto const getLeft = [&] { return list->GetScrollView()->GetViewedContentRectF().Left(); };
    list->GetScrollView()->ScrollIntoView({0, 0, 1, 1}, /*updateNow=*/true);
    list->GetScrollView()->OffsetScroll({-230, 0}, nullptr, nullptr, /*updateNow=*/true);
    EXPECT_EQ(getLeft(), 230);
    Fill(*list, L"ZABCD");
    // Z has come to the left of all others and moved them by 200, so the view goes from 230 to 430
    // to show the same items as before.
    EXPECT_EQ(getLeft(), 430);
}

TEST_F(OwnerRefreshesTest, OtherRowsBeginAtTheirTop)
{
    auto const tree = Place(new RefreshedTree, 96);
    tree->Fill();
    tree->ScrollToBottom();
    auto const getTop = [&] { return tree->GetScrollView()->GetViewedContentRectF().Top(); };
    float const bottom = getTop();
    tree->Fill();
    EXPECT_EQ(getTop(), bottom);

    // The rows that come now have nothing in common with the former ones, and there are 30 instead
    // of 20, so the old place would still exist. The view goes to the top all the same, while
    // filling with the same rows above has kept it at the bottom.
    tree->RemoveAllRows(/*silent=*/true); // for another folder
    for (int i = 0; i < 30; ++i)
        tree->CreateAndAppendRow(nullptr, /*noLayout=*/true, /*isOpen=*/true);
    tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    EXPECT_EQ(getTop(), 0);
}

} // namespace zylui::controls
