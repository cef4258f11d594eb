/*
 * Exercises the text field that opens inside a popup: how typed text turns into an item or a value
 * of its own, what Escape brings back, and what happens when an owner changes the popup meanwhile.
 * A typical test shows a popup, opens its field by focus or click, types on the simulated desk and
 * ends with Enter or Escape. The messages gather in one list, where "begin", "continue", "finish"
 * and "cancel" follow the typing and "changed" carries the index of the item, -1 for a text that
 * is none. While the field is open its text and the popup's value are separate, so tests look at
 * both. Many callbacks act on the popup in the midst of a message, which the popup has to survive.
 */
#include "support/PopupTest.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/popups/UI_PopupSlider.h"

namespace zylui::controls {

class UI_PopupEditTest : public PopupTest {
protected:
    struct Case {
        char const* name;
        wchar_t const* typed;
        int end;
        long long value;
        wchar_t const* shown;
        // What is told from the first letter on, as Check() drops the "begin" before it.
        Heard heard;
    };

    // Types in place of the text that is there
    void Check(UI_Popup& popup, Case const& c)
    {
        SCOPED_TRACE(c.name);
        popup.SetValue(0);
        // Focus that comes this way selects the whole text, so the first letter replaces "Apple"
        // or whatever item 0 is.
        popup.UI_GainKeyboardFocus(ui::kFocusAdvance);
        ASSERT_TRUE(popup.IsEditingInPlace());
        PopHeard();
        desk.Type(c.typed);
        desk.Press(c.end);
        EXPECT_FALSE(popup.IsEditingInPlace());
        EXPECT_EQ(popup.GetValue(), c.value);
        EXPECT_EQ(popup.GetValueString(), c.shown);
        EXPECT_EQ(PopHeard(), c.heard);
        // Enter and Escape leave the focus on the popup. It has to go before the next case can
        // open the field in the same way.
        popup.UI_LoseKeyboardFocus();
    }
};

TEST_F(UI_PopupEditTest, TakesAnyTextOrTheItemWithIt)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    popup->DisableItem(2, true);
    // Enter tells "finish" before "changed", and no "changed" at all if nothing new was typed.
    // Escape after two letters gives three times "continue", the third for the step back to the
    // old value, and then "cancel".
    Case const cases[] = {
        {"an item", L"Banana", VK_RETURN, 1, L"Banana",
            {"continue", "continue", "continue", "continue", "continue", "continue", "finish",
                "changed 1"}},
        {"a text", L"bA", VK_RETURN, -1, L"bA", {"continue", "continue", "finish", "changed -1"}},
        {"nothing new", L"", VK_RETURN, 0, L"Apple", {"finish"}},
        {"a text that is taken back", L"bA", VK_ESCAPE, 0, L"Apple",
            {"continue", "continue", "continue", "cancel"}},
    };
    for (auto const& c : cases)
        Check(*popup, c);
}

TEST_F(UI_PopupEditTest, TheKeysAfterItsEndAreNotForTheNextField)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    auto const next = Show(new UI_TextEdit, {10, 100, 80, 22});
    // A popup that does not want the focus has nowhere of its own to leave it after the end, yet
    // the "y" must not land in the next field.
    for (bool const wantsFocus : {true, false}) {
        popup->SetWantsKeyboardFocus(wantsFocus);
        for (int const end : {VK_RETURN, VK_ESCAPE}) {
            ClickText(*popup);
            desk.Type(L"x");
            desk.Press(end);
            desk.Type(L"y");
            EXPECT_EQ(next->GetValue(), L"");
            desk.Press(VK_TAB);
            EXPECT_TRUE(next->UI_HasKeyboardFocus(false)) << "which comes next all the same";
        }
    }
}

TEST_F(UI_PopupEditTest, SearchesWhileOneTypes)
{
    auto const popup = ShowPopup(kPopupType_ExclusiveAndSearchable);
    popup->SetItems({L"Apple", L"Banana", L"Blue", L"Apple"});
    // A search tells "continue" when the found item changes, not at each letter. For "bax" the "b"
    // finds Banana, the "a" finds it again and the "x" finds nothing, which makes one. "bl" goes
    // by way of Banana to Blue, which makes two. Apple is there twice, and going back has to give
    // index 0, not 3.
    Case const cases[] = {
        {"by its beginning", L"bl", VK_RETURN, 2, L"Blue",
            {"continue", "continue", "finish", "changed 2"}},
        {"a letter too many", L"bax", VK_RETURN, 1, L"Banana", {"continue", "finish", "changed 1"}},
        {"no such item", L"x", VK_RETURN, 0, L"Apple", {"finish"}},
        {"taken back", L"bl", VK_ESCAPE, 0, L"Apple",
            {"continue", "continue", "continue", "cancel"}},
    };
    for (auto const& c : cases)
        Check(*popup, c);
}

// The field shows the item that counts, not the letters that led there.
TEST_F(UI_PopupEditTest, SearchesAmongNumbersAsAmongTexts)
{
    for (bool const isNumeric : {false, true}) {
        SCOPED_TRACE(isNumeric);
        auto const popup = ShowPopup(kPopupType_ExclusiveAndSearchable, isNumeric);
        popup->SetItems({L"25", L"50", L"100"});
        ClickText(*popup);
        struct {
            wchar_t const* typed;
            wchar_t const* shown;
            std::size_t caret;
        } const cases[] = {{L"1", L"100", 1}, {L"07", L"100", 2}, {L"0", L"100", 3}};
        for (auto const& c : cases) {
            desk.Type(c.typed);
            EXPECT_EQ(popup->GetEditString(), c.shown);
            EXPECT_EQ(popup->GetTextSelection(), std::make_pair(c.caret, c.caret));
        }
        desk.Press(VK_UP);
        EXPECT_EQ(popup->GetEditString(), L"50");
        desk.Wheel(1);
        EXPECT_EQ(popup->GetEditString(), L"25");
        content->ChildRemove(popup);
    }
}

// A new field shows no decimals.
TEST_F(UI_PopupEditTest, AnItemIsFoundThoughTheFieldShowsFewerDigits)
{
    for (auto const type : {kPopupType_AllowCustom, kPopupType_ExclusiveAndSearchable}) {
        auto const popup = ShowPopup(type, /*isNumeric=*/true);
        popup->SetItems({L"23.976", L"25", L"29.97"});
        ClickText(*popup);
        // Without decimals this shows as 30, which is no item. The search has to go by the digits
        // that were typed.
        desk.Type(L"29.97");
        desk.Press(VK_RETURN);
        EXPECT_EQ(popup->GetValue(), 2);
        EXPECT_EQ(PopHeard().back(), "changed 2");
        content->ChildRemove(popup);
    }
}

TEST_F(UI_PopupEditTest, TabPassesThroughAndEnterKeepsTheFocus)
{
    auto const before = Show(new UI_TextEdit, RectT<float>(0, 0, 80, 22));
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    auto const after = Show(new UI_TextEdit, RectT<float>(0, 100, 80, 22));

    before->UI_GainKeyboardFocus(ui::kFocusAdvance);
    // Each stop is reached once in either direction: the popup and its field must not count as
    // two.
    desk.Press(VK_TAB);
    EXPECT_TRUE(popup->IsEditingInPlace());
    desk.Press(VK_TAB);
    EXPECT_FALSE(popup->IsEditingInPlace());
    EXPECT_TRUE(after->UI_HasKeyboardFocus(false));
    desk.Press(VK_TAB, {VK_SHIFT});
    EXPECT_TRUE(popup->IsEditingInPlace());
    desk.Press(VK_TAB, {VK_SHIFT});
    EXPECT_TRUE(before->UI_HasKeyboardFocus(false));

    desk.Press(VK_TAB);
    desk.Press(VK_RETURN);
    // After Enter the popup itself has the focus, not a field in it, and so Down steps through the
    // items with the field closed.
    EXPECT_TRUE(popup->UI_HasKeyboardFocus(true));
    desk.Press(VK_DOWN);
    EXPECT_EQ(popup->GetValue(), 1);
    desk.Press(VK_TAB);
    EXPECT_TRUE(after->UI_HasKeyboardFocus(false));
}

// Such as after a message that there is no such item
TEST_F(UI_PopupEditTest, OwnersSendPeopleBackIntoTheField)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    for (int const end : {VK_RETURN, VK_ESCAPE}) {
        popup->UI_GainKeyboardFocus(ui::kFocusAdvance);
        desk.Press(end);
        // The popup has the focus already at this point. Asking for it again must still open the
        // field.
        EXPECT_TRUE(popup->UI_GainKeyboardFocus(ui::kFocusAdvance));
        desk.Type(L"x");
        // The value follows the typing at once, before any key ends it.
        EXPECT_EQ(popup->GetValueString(), L"x");
    }
}

TEST_F(UI_PopupEditTest, AStepWhileTypingIsWhatEscapeGoesBackTo)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    Click(*popup);
    desk.Press(VK_DOWN);
    EXPECT_EQ(PopHeard(), (Heard{"begin", "changed 1", "continue"}));
    desk.Type(L"x");
    EXPECT_EQ(popup->GetValueString(), L"x");
    desk.Press(VK_ESCAPE);
    // The step to Banana counts as chosen, so Escape takes back just the "x" and stops at 1
    // instead of the 0 from the beginning.
    EXPECT_EQ(popup->GetValue(), 1);
    EXPECT_EQ(PopHeard(), (Heard{"continue", "continue", "cancel"}));
}

// The arrow keys step the number there, the page keys go on to the items.
TEST_F(UI_PopupEditTest, EscapeGoesBackToAnItemInPlaceOfAStep)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom, /*isNumeric=*/true);
    popup->SetItems({L"25", L"50", L"100"});
    ClickText(*popup);
    // From 25 this leads to the number 24, which is no item. Page Down then goes to 100 at index
    // 2, and that is where Escape returns to after the 7.
    desk.Press(VK_DOWN);
    EXPECT_EQ(popup->GetValueString(), L"24");
    desk.Press(VK_NEXT);
    desk.Type(L"7");
    EXPECT_EQ(popup->GetValueString(), L"7");
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(popup->GetValue(), 2);
}

TEST_F(UI_PopupEditTest, AStepLeadsFromTypedTextBackToTheItemFromBefore)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    Click(*popup);
    desk.Type(L"x");
    PopHeard();
    desk.Press(VK_DOWN);
    // Typed text lies outside the list, so the first step down leads back to the item from before
    // instead of on to Banana. It is told as "changed 0", although 0 was also the value before the
    // typing.
    EXPECT_EQ(popup->GetEditString(), L"Apple");
    EXPECT_EQ(PopHeard(), (Heard{"changed 0", "continue"}));

    auto const numbers =
        Show(new UI_Popup(kPopupType_AllowCustom, /*isNumeric=*/true), {10, 50, 100, 22});
    numbers->SetItems({L"10", L"20"});
    numbers->SetValue(0);
    ClickText(*numbers);
    desk.Press('A', {VK_CONTROL});
    desk.Press(VK_BACK);
    MoveTo(*numbers, {95, 11});
    desk.Wheel(-1);
    // An emptied field is treated like typed text: the step gives 10, not 20.
    EXPECT_EQ(numbers->GetEditString(), L"10");
}

TEST_F(UI_PopupEditTest, AnOwnerWhoHearsOfAStepMayLetPeopleTypeThere)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    std::function<void()> const ways[] = {
        [&] { popup->BeginInPlaceEdit(ui::kFocusMouse); },
        [&] { popup->UI_GainKeyboardFocus(ui::kFocusAdvance); },
    };
    for (auto const& letThemType : ways) {
        popup->SetValue(0);
        // Holds the owner's callback for this round, so that Clear() can take it away before the
        // typing. Left in place, it would act again on later changes.
        Connections ears;
        popup->NotifyWhenChanged(ears.Add(letThemType));
        MoveTo(*popup, {5, 5});
        desk.Wheel(-1);
        // The wheel's change runs to its end as if no field had opened within it. The typing
        // afterwards is a second change with a "begin" of its own.
        EXPECT_EQ(PopHeard(), (Heard{"begin", "changed 1", "continue", "finish"}));
        ears.Clear();
        desk.Type(L"x");
        EXPECT_EQ(popup->GetEditString(), L"x");
        desk.Press(VK_ESCAPE);
        EXPECT_EQ(PopHeard(), (Heard{"begin", "continue", "continue", "cancel"}));
        EXPECT_EQ(popup->GetValue(), 1);
    }
}

TEST_F(UI_PopupEditTest, AStepAtWhichTheOwnerMovesTheFocusEndsTheTyping)
{
    auto const next = Show(new UI_TextEdit, {10, 200, 100, 22});
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    popup->NotifyWhenChanged(Callback([&] { next->UI_GainKeyboardFocus(ui::kFocusMouse); }));
    Click(*popup);
    desk.Press(VK_DOWN);
    // The typing ends inside the callback for "changed 1". No "continue" may follow the "finish",
    // although the step was not fully told when the focus moved.
    EXPECT_EQ(PopHeard(), (Heard{"begin", "changed 1", "finish"}));
}

TEST_F(UI_PopupEditTest, WhatTheOwnerSetsMeanwhileShowsAndStays)
{
    struct {
        char const* name;
        void (*set)(UI_Popup&);
        wchar_t const* text;
    } const cases[] = {
        {"an item", [](UI_Popup& popup) { popup.SetValue(2); }, L"Cherry"},
        {"a text", [](UI_Popup& popup) { popup.SetValueString(L"Fig", true); }, L"Fig"},
        {"nothing", [](UI_Popup& popup) { popup.SetValueUnknown(); }, L""},
    };
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    for (auto const& c : cases) {
        for (bool const typesAfterwards : {false, true}) {
            SCOPED_TRACE(c.name);
            popup->SetValue(0);
            popup->BeginInPlaceEdit(ui::kFocusMouse);
            // What the owner sets becomes the value that Escape returns to, in place of item 0.
            // That holds with and without a letter typed after it.
            c.set(*popup);
            EXPECT_EQ(popup->GetEditString(), c.text);
            if (typesAfterwards)
                desk.Type(L"x");
            desk.Press(VK_ESCAPE);
            EXPECT_EQ(popup->IsValueKnown() ? popup->GetValueString() : L"", c.text);
        }
    }
}

TEST_F(UI_PopupEditTest, AListThatChangesTakesNothingFromWhatIsTyped)
{
    struct {
        char const* name;
        void (*change)(UI_Popup&);
        // The place of Banana in the changed list. With Fig added in front it moves from 1 to 2,
        // and with Apple removed it moves to 0.
        long long typedItem;
        wchar_t const* shown; // when nothing is typed
    } const cases[] = {
        {"other items",
            [](auto& popup) {
                popup.SetItems({L"Fig", L"Kiwi", L"Banana"});
            },
            2, L"Fig"},
        {"an item in front", [](auto& popup) { popup.AddItem(L"Fig", 0); }, 2, L"Fig"},
        {"one less", [](auto& popup) { popup.RemoveItem(0); }, 0, L""},
        {"filled anew",
            [](auto& popup) {
                popup.DeleteAllItems();
                for (auto const* const text : {L"Fig", L"Kiwi", L"Banana"})
                    popup.AddItem(text);
                popup.SetValue(0);
            },
            2, L"Fig"},
    };
    auto const next = Show(new UI_TextEdit, {10, 100, 80, 22});
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const popup = ShowPopup(kPopupType_AllowCustom);
        popup->UI_GainKeyboardFocus(ui::kFocusAdvance);
        c.change(*popup);
        // Nothing has been typed, so the field follows the popup, which keeps its index. Item 0 is
        // Fig now, or there is no value if that item was removed.
        EXPECT_EQ(popup->GetEditString(), c.shown);
        Click(*next);

        popup->SetItems({L"Apple", L"Banana", L"Cherry"});
        popup->SetValue(0);
        popup->UI_GainKeyboardFocus(ui::kFocusAdvance);
        desk.Type(L"Banana");
        c.change(*popup);
        Click(*next);
        // Typed text outlives the change, even where the owner sets item 0 afterwards, and is
        // looked up in the list that is there at the end.
        EXPECT_EQ(popup->GetValueString(), L"Banana");
        EXPECT_EQ(popup->GetValue(), c.typedItem);

        popup->SetItems({L"Apple", L"Banana", L"Cherry"});
        popup->SetValue(0);
        popup->UI_GainKeyboardFocus(ui::kFocusAdvance);
        desk.Type(L"Ba");
        popup->SetItems({L"Bali", L"Apple"}); // that suit it
        desk.Press(VK_ESCAPE);
        // The old value is followed by its name: Apple was at 0 and now lies at 1. Bali begins
        // with the typed "Ba" but must not be taken for it.
        EXPECT_EQ(popup->GetValue(), 1);
        content->ChildRemove(popup);
    }
}

// Such as a program that finds another lens, fills the list anew and shows the present one
TEST_F(UI_PopupEditTest, TheKnownValueTakesNothingWhereverItLiesInTheNewList)
{
    struct {
        char const* name;
        PopupType type;
        bool isNumeric;
        wchar_t const *typed, *rest, *text;
    } const cases[] = {
        {"any text", kPopupType_AllowCustom, false, L"Mac", L"ro", L"Macro"},
        {"nothing yet", kPopupType_AllowCustom, false, L"", L"x", L"x"},
        {"a number", kPopupType_AllowCustom, true, L"4", L"2", L"42"},
        {"a search", kPopupType_ExclusiveAndSearchable, false, L"5", L"0", L"50"},
    };
    for (auto const& c : cases) {
        for (bool const byIndex : {false, true}) {
            SCOPED_TRACE(c.name);
            auto const popup = ShowPopup(c.type, c.isNumeric);
            popup->SetItems({L"18", L"35", L"50", L"55"});
            popup->SetValue(1);
            popup->UI_GainKeyboardFocus(ui::kFocusAdvance);
            desk.Type(c.typed);
            // The list is empty for a moment, in which 35 has no index. The popup has to remember
            // the value beyond that, or the call below would look like a new one and replace what
            // is typed.
            popup->SetItems({});
            popup->SetItems({L"18", L"25", L"35", L"50", L"55"});
            if (byIndex)
                popup->SetValue(2);
            else
                popup->SetValueString(L"35", /*lookUp=*/true);
            // The rest has to join what is there, as in "Mac" and "ro". Where nothing was typed
            // yet the whole text is still selected, so the "x" replaces it.
            desk.Type(c.rest);
            EXPECT_EQ(popup->GetEditString(), c.text);
            desk.Press(VK_ESCAPE);
            // Escape gives the same 35 as before, which the new list has at 2 instead of 1.
            EXPECT_EQ(popup->GetValue(), 2);
            content->ChildRemove(popup);
        }
    }
}

TEST_F(UI_PopupEditTest, OwnersMaySuggestNamesWhilePeopleTypeOverTheBeginningOfOne)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    popup->SetValueString(L"Ann", /*lookUp=*/true);
    popup->NotifyWhenChangedInteractively(
        Callback([&](UI_InteractiveControlChangedMessage* message) {
            if (message->GetChangeMessage() != message->kContinueChange)
                return;
            UTF16String const typed = popup->GetEditString();
            // Empties the list at every letter while the field is open. On the way to "Anna" the
            // text is "Ann" for a moment, which equals the value from before, and at the end
            // Annabel fits as well. Neither may change the typed text.
            popup->DeleteAllItems();
            for (UTF16String const name : {L"Ann", L"Anna", L"Annabel", L"Bert"}) {
                if (name.substr(0, typed.size()) == typed)
                    popup->AddItem(name);
            }
        }));
    popup->UI_GainKeyboardFocus(ui::kFocusAdvance);
    desk.Type(L"Anna");
    desk.Press(VK_RETURN);
    EXPECT_EQ(popup->GetValueString(), L"Anna");
}

TEST_F(UI_PopupEditTest, AFoundItemThatDoesNotComeBackLeavesTheOneFromBefore)
{
    auto const popup = ShowPopup(kPopupType_ExclusiveAndSearchable);
    // The second round types a letter that finds nothing in the new list. Both end at Cherry, the
    // value before the search, which has moved from 2 to 0.
    for (wchar_t const* const next : {L"", L"x"}) {
        popup->SetItems({L"Apple", L"Banana", L"Cherry"});
        popup->SetValue(2);
        popup->UI_GainKeyboardFocus(ui::kFocusAdvance);
        desk.Type(L"b");
        popup->DeleteAllItems();
        popup->AddItem(L"Cherry");
        desk.Type(next);
        desk.Press(VK_RETURN);
        EXPECT_EQ(popup->GetValue(), 0);
        EXPECT_EQ(popup->GetValueString(), L"Cherry");
    }
}

TEST_F(UI_PopupEditTest, TheOpenFieldMakesRoomForIconsThatComeAndGo)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    ClickText(*popup);
    desk.Type(L"x");
    auto const getLeft = [&] {
        // Looked up by its ID each time, so that no pointer to a field is kept while the items
        // change.
        return popup->UI_ChildGetFromID("UI_PopupTextEdit")->UI_GetLocalRectF(true).Left();
    };
    float const left = getLeft();
    std::function<void()> const ways[] = {
        [&] { popup->SetItemIconName(0, L"SP_Play_Xs_N"); },
        [&] { popup->AddItem(L"Play", UTF16String(L"SP_Play_Xs_N")); },
        [&] {
            popup->SetItems({{L"Play", L"SP_Play_Xs_N"}});
        },
    };
    for (auto const& addIcon : ways) {
        popup->SetItems({L"Apple"});
        addIcon();
        // The text moves to the right by the icon column and a gap of 3, whichever call brings the
        // icon, and back to where it was once the list is empty.
        EXPECT_EQ(getLeft(), left + static_cast<float>(popup->GetIconColumnWidth() + 3));
        EXPECT_TRUE(IsUpToDate());
        popup->DeleteAllItems();
        EXPECT_EQ(getLeft(), left);
        EXPECT_TRUE(IsUpToDate());
    }
}

TEST_F(UI_PopupEditTest, ASearchedItemThatGoesGivesItsPlaceToNoOther)
{
    auto const popup = ShowPopup(kPopupType_ExclusiveAndSearchable);
    auto const search = [&](wchar_t const* text, wchar_t const* found) {
        // Ends the typing of the search before, as the focus that comes below would otherwise not
        // start a new one.
        popup->UI_LoseKeyboardFocus();
        popup->SetItems({L"Apple", L"Banana", L"Cherry"});
        popup->SetValue(2);
        popup->UI_GainKeyboardFocus(ui::kFocusAdvance);
        desk.Type(text);
        EXPECT_EQ(popup->GetEditString(), found);
    };
    search(L"b", L"Banana");
    popup->RemoveItem(1);
    // Cherry moves up to index 1 when Banana goes. The popup has to drop the value instead of
    // keeping the number, or Cherry would be chosen unasked.
    EXPECT_EQ(popup->GetValue(), -1);

    search(L"b", L"Banana");
    popup->SetItems({L"Apple", L"Cherry"});
    EXPECT_EQ(popup->GetEditString(), popup->GetValueString());

    search(L"a", L"Apple");
    popup->SetItems({});
    popup->SetItems({L"Apple", L"Banana", L"Cherry"});
    popup->SetValue(1);
    desk.Press(VK_RETURN);
    // The "a" from the old search no longer counts once the owner has set another item. Enter
    // would otherwise lead back to Apple.
    EXPECT_EQ(popup->GetValueString(), L"Banana");
}

TEST_F(UI_PopupEditTest, TheCaretMovesAndSpacesAreTypedAsInOtherFields)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    Click(*popup);
    desk.Type(L"20 %");
    // Home, End and the space belong to the text while the field is open: "20 %" becomes "120 %"
    // and then "120 %o". They must not step through the items or open the menu.
    desk.Press(VK_HOME);
    desk.Type(L"1");
    desk.Press(VK_END);
    desk.Type(L"o");
    desk.Press(VK_RETURN);
    EXPECT_EQ(popup->GetValueString(), L"120 %o");
}

TEST_F(UI_PopupEditTest, AMixedValueBeginsWithAnEmptyField)
{
    auto const popup = ShowPopup(kPopupType_ExclusiveAndSearchable);
    popup->SetValueUnknown();
    Click(*popup);
    EXPECT_EQ(popup->GetEditString(), L"");
    desk.Press(VK_RETURN);
    // Enter in an untouched field leaves the value unknown and tells no "changed", so looking at a
    // mixed value does not overwrite it.
    EXPECT_TRUE(popup->IsValueUnknown());
    EXPECT_EQ(PopHeard(), (Heard{"begin", "finish"}));
}

TEST_F(UI_PopupEditTest, TheFieldHasTheNameAndRoleOfThePopup)
{
    auto const label = Show(new UI_StaticText, RectT<float>(10, 50, 80, 22));
    label->SetValue(L"Fruit");
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    Click(*popup);
    auto& field = *popup->ChildGetAs<UI_TextEdit>(0, false);
    UTF16String name;
    // The focus lies on the field and not on the popup around it, so the field has to answer with
    // the label's text and as a combo box.
    accessibility::FindNameForAccessibleObject(&field, name);
    EXPECT_EQ(name, L"Fruit");
    accessibility::Role role = accessibility::kRoleNone;
    field.Acc_GetRole(role);
    EXPECT_EQ(role, accessibility::kRoleComboBox);
}

TEST_F(UI_PopupEditTest, AnEmptiedSearchGoesToTheFirstItemThatCanBeChosen)
{
    auto const popup = ShowPopup(kPopupType_ExclusiveAndSearchable);
    popup->DisableItem(0, true);
    popup->SetValue(2);
    Click(*popup);
    desk.Press(VK_BACK);
    // An empty search fits each item. Item 0 is disabled, which makes 1 the first that can be
    // taken.
    EXPECT_EQ(popup->GetValue(), 1);
    popup->DisableItem(1, true);
    popup->DisableItem(2, true);
    popup->EditSelectAll();
    desk.Press(VK_BACK);
    EXPECT_EQ(popup->GetValue(), 1) << "as before, since there is none";
}

TEST_F(UI_PopupEditTest, CalculatesInPopupsForNumbers)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom, /*isNumeric=*/true);
    popup->SetItems({L"10", L"20", L"none"});
    // "2*10" is worked out to 20 and so finds item 1, after one "continue" for each of its four
    // characters. 15 is no item and gives -1.
    Case const cases[] = {
        {"an item", L"2*10", VK_RETURN, 1, L"20",
            {"continue", "continue", "continue", "continue", "finish", "changed 1"}},
        {"another number", L"15", VK_RETURN, -1, L"15",
            {"continue", "continue", "finish", "changed -1"}},
        {"nothing new", L"", VK_RETURN, 0, L"10", {"finish"}},
        {"taken back", L"7", VK_ESCAPE, 0, L"10", {"continue", "continue", "cancel"}},
    };
    for (auto const& c : cases)
        Check(*popup, c);
    EXPECT_EQ(popup->GetNumberData()->GetValue(), 10);

    popup->SetValue(2);
    Click(*popup);
    // "none" is no number, so the field cannot show it. An Enter in the empty field must not be
    // read as the wish to have no value.
    EXPECT_EQ(popup->GetEditString(), L"");
    desk.Press(VK_RETURN);
    EXPECT_EQ(popup->GetValue(), 2);
    Click(*popup);
    PopHeard();
    desk.Type(L"b"); // is no number
    desk.Press(VK_RETURN);
    EXPECT_EQ(popup->GetValue(), 2);
    EXPECT_EQ(PopHeard(), (Heard{"continue", "continue", "finish"})); // for who follows the steps
}

// A host that keeps the number and shows it again
TEST_F(UI_PopupEditTest, TheNumberThatTheOwnerKnowsTakesNothingBackHoweverItIsWritten)
{
    auto const popup =
        Show(new UI_Popup(kPopupType_AllowCustom, /*isNumeric=*/true), {10, 10, 100, 22});
    popup->SetDecimalPlaces(2);
    popup->SetValueString(Translate(L"25.00"), /*lookUp=*/true);
    ClickText(*popup);
    desk.Press('A', {VK_CONTROL});
    desk.Type(L"7");
    // 25 and 25.00 are the same number, so the owner tells nothing new. The typed 7 stays and the
    // 9 joins it to make 79. Escape then brings back 25.00 as it was first written.
    popup->SetValueString(L"25", /*lookUp=*/true);
    desk.Type(L"9");
    EXPECT_EQ(popup->GetEditString(), L"79");
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(popup->GetValueString(), Translate(L"25.00"));
    popup->SetValueString(L"25", /*lookUp=*/true);
    // With the field closed there is no typing to protect, and the new way of writing is taken.
    EXPECT_EQ(popup->GetValueString(), L"25");
}

TEST_F(UI_PopupEditTest, KeepsNumbersAndFindsThemInThePunctuationOfTheUser)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom, /*isNumeric=*/true);
    popup->SetItems({L"8", L"10", Translate(L"12.5")});
    popup->SetDecimalPlaces(1);
    struct {
        wchar_t const* typed;
        long long value;
        double number;
    } const cases[] = {{L"0.7", -1, 0.7}, {L"1234.5", -1, 1234.5}, {L"12.5", 2, 12.5},
        {L"10", 1, 10}, {L"0.75", -1, 0.75}};
    for (auto const& c : cases) {
        SCOPED_TRACE(c.number);
        popup->UI_GainKeyboardFocus(ui::kFocusAdvance);
        desk.Type(Translate(c.typed));
        for (int i = 0; i < 2; ++i) { // the second time nothing is typed
            desk.Press(VK_RETURN);
            EXPECT_EQ(popup->GetValue(), c.value);
            EXPECT_EQ(popup->GetNumberData()->GetValue(), c.number);
            ClickText(*popup);
        }
        desk.Press(VK_RETURN);
        popup->UI_LoseKeyboardFocus();
    }
}

TEST_F(UI_PopupEditTest, ALookKeepsTheDigitsThatTheFieldDoesNotShow)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom, /*isNumeric=*/true);
    popup->SetDecimalPlaces(2);
    UTF16String const item = Translate(L"20.125");
    popup->SetItems({L"10", item});
    // One text is an item and the other is not, and both have three decimals where two are shown.
    // Opening and closing the field must not round either of them, and tells just the one message
    // for its end.
    for (UTF16String const& text : {item, Translate(L"0.333")}) {
        for (int const end : {VK_RETURN, VK_ESCAPE}) {
            popup->SetValueString(text, /*lookUp=*/true);
            popup->UI_GainKeyboardFocus(ui::kFocusAdvance);
            PopHeard();
            desk.Press(end);
            EXPECT_EQ(popup->GetValueString(), text);
            EXPECT_EQ(PopHeard(), Heard{end == VK_ESCAPE ? "cancel" : "finish"});
            popup->UI_LoseKeyboardFocus();
        }
    }
}

TEST_F(UI_PopupEditTest, AnItemThatIsNoNumberStaysWhereTheOwnerAnswersAStepWithIt)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom, /*isNumeric=*/true);
    popup->SetItems({L"10", L"20", L"none"});
    popup->NotifyWhenChangedInteractively(
        Callback([&](UI_InteractiveControlChangedMessage* message) {
            // The owner answers each step with "none", which a field for numbers cannot show.
            // Enter has to keep it although the field holds no number, while Escape returns to 10.
            if (message->GetChangeMessage() == message->kContinueChange)
                popup->SetValue(2);
        }));
    for (int const key : {VK_RETURN, VK_ESCAPE}) {
        popup->SetValue(0);
        Click(*popup);
        desk.Press(VK_UP);
        desk.Press(key);
        EXPECT_EQ(popup->GetValueString(), key == VK_RETURN ? L"none" : L"10");
    }
}

// Words take the place of the numbers each time.
TEST_F(UI_PopupEditTest, AnItemThatGoesWithTheStepToItLeavesNone)
{
    for (bool const isNumeric : {false, true}) {
        auto const popup = ShowPopup(kPopupType_AllowCustom, isNumeric);
        popup->SetItems({L"10", L"20"});
        popup->SetValue(0);
        popup->NotifyWhenChangedInteractively(
            Callback([&](UI_InteractiveControlChangedMessage* message) {
                if (message->GetChangeMessage() != message->kContinueChange)
                    return;
                popup->DeleteAllItems();
                popup->AddItem(L"low");
                popup->AddItem(L"high");
            }));
        Click(*popup);
        // Over the arrow, so that the wheel steps through the items also where the field is for
        // numbers.
        MoveTo(*popup, GetArrowOf(*popup));
        desk.Wheel(-1);
        desk.Wheel(-1);
        desk.Press(VK_RETURN);
        // The first step leads to 20 at index 1, and its message puts "low" and "high" into the
        // list. The popup must not take "high" just because it has that index now.
        EXPECT_EQ(popup->GetValueString(), L"") << isNumeric;
        content->ChildRemove(popup);
    }
}

// Who begins with a word sees an empty field, also when the owner shows all once more.
TEST_F(UI_PopupEditTest, ADeletedNumberGivesTheWordBackThatTheFieldCannotShow)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom, /*isNumeric=*/true);
    Click(*popup);
    desk.Type(L"1");
    // The owner shows the value from before once more, which takes nothing from the typed 1.
    // Deleting the 1 then leads back to Apple, although the field itself is empty in both cases.
    popup->SetValue(0);
    EXPECT_EQ(popup->GetValueString(), L"1");
    desk.Press(VK_BACK);
    EXPECT_EQ(popup->GetValueString(), L"Apple");
}

TEST_F(UI_PopupEditTest, OnlyNumbersReachTheNumberOfThePopup)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom, /*isNumeric=*/true);
    // The order of the rows matters: "none" is no number and leaves the 12.5 of the row before it.
    for (auto const& [text, number] :
        {std::pair(L"12.5 px", 12.5), std::pair(L"none", 12.5), std::pair(L"-3", -3.0)}) {
        popup->SetValueString(text, /*lookUp=*/true);
        popup->BeginInPlaceEdit(ui::kFocusMouse);
        EXPECT_EQ(popup->GetNumberData()->GetValue(), number);
        desk.Press(VK_RETURN);
    }
}

// Callbacks

TEST_F(UI_PopupEditTest, WhatIsTypedIsToldBeforeAPressOpensTheMenuOfAnotherPopup)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    for (bool const takesKeys : {true, false}) {
        auto const other = Show(new UI_Popup, {100, 100, 120, 22});
        other->SetItems({L"Left", L"Right"});
        other->SetWantsKeyboardFocus(takesKeys);
        other->SetPreShowMenuCallback([this](UI_Popup&) { heard.push_back("opens"); });
        popup->SetValue(0);
        ClickText(*popup);
        desk.Type(L"x");
        PopHeard();
        // Has to wait in line before the click, so that it can close the menu while the click is
        // still at work.
        desk.Later([this] { desk.Press(VK_ESCAPE); });
        Click(*other);
        EXPECT_EQ(PopHeard(), (Heard{"finish", "changed -1", "opens"}));
        // A popup that takes no keys leaves the focus in the field. The typed text has been told,
        // yet the field stays open and takes the next letter.
        if (!takesKeys) {
            desk.Type(L"y"); // people have not left
            EXPECT_EQ(popup->GetEditString(), L"xy");
        }
        content->ChildRemove(other);
    }
}

TEST_F(UI_PopupEditTest, OwnersMayRemoveThePopupAtEachStep)
{
    auto const check = [&](std::string const& step, bool isNumeric) {
        SCOPED_TRACE(step);
        auto popup = ShowPopup(kPopupType_AllowCustom, isNumeric);
        auto const removeAt = [&] {
            // The fixture's own listener has written the message by now, so the last entry is the
            // step being told. Comparing just the beginning lets "changed" match "changed -1".
            // Once the popup is gone, later messages must not touch it.
            if (popup && heard.back().rfind(step, 0) == 0) {
                content->ChildRemove(popup);
                popup = nullptr;
            }
        };
        popup->NotifyWhenChangedInteractively(Callback(removeAt));
        popup->NotifyWhenChanged(Callback(removeAt));
        Click(*popup);
        desk.Type(L"2");
        desk.Press(step == "cancel" ? VK_ESCAPE : VK_RETURN);
        // Gives the timers that the popup may have left behind the time to run after it has gone.
        desk.Advance(2000);
        // Also proves that the step was told at all, since nothing else clears the pointer.
        EXPECT_EQ(popup, nullptr);
    };
    for (char const* const step : {"begin", "continue", "finish", "changed", "cancel"}) {
        check(step, /*isNumeric=*/false);
        check(step, /*isNumeric=*/true);
    }
}

TEST_F(UI_PopupEditTest, NoStepIsToldOnceTheOwnerHasEndedTheTypingAtAChoice)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    popup->SetWantsKeyboardFocus(false); // else the typing ends with the press
    popup->NotifyWhenChanged(Callback([&] { popup->UI_LoseKeyboardFocus(); }));
    ClickText(*popup);
    PopHeard();
    desk.Later([&] { desk.Press(VK_END); });
    desk.Later([&] { desk.Press(VK_RETURN); });
    Click(*popup, GetArrowOf(*popup));
    EXPECT_EQ(popup->GetValue(), 2);
    // The choice ends the typing from within "changed 2", which tells "finish". A "continue" for
    // the choice would come after the end and is left out.
    EXPECT_EQ(PopHeard(), (Heard{"changed 2", "finish"}));
}

TEST_F(UI_PopupEditTest, AStepThatAnswersTheEndOfTypingIsAChangeOfItsOwn)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    bool steps = true;
    popup->NotifyWhenChangedInteractively(
        Callback([&](UI_InteractiveControlChangedMessage* message) {
            if (message->GetChangeMessage() == message->kCancelChange
                && std::exchange(steps, false))
                desk.Wheel(-1);
        }));
    ClickText(*popup);
    desk.Type(L"x");
    PopHeard();
    desk.Press(VK_ESCAPE);
    // The typing is complete with "cancel" before the wheel's step begins, and the step is told
    // from "begin" to "finish" like one outside any typing.
    EXPECT_EQ(
        PopHeard(), (Heard{"continue", "cancel", "begin", "changed 1", "continue", "finish"}));
}

TEST_F(UI_PopupEditTest, WhatTheOwnerWritesWhenHeHearsOfTheEndBeginsNoChange)
{
    struct {
        std::string at;
        int end;
        Heard heard;
    } const cases[] = {
        {"finish", VK_RETURN, {"finish", "changed -1"}},
        {"changed -1", VK_RETURN, {"finish", "changed -1"}},
        {"cancel", VK_ESCAPE, {"continue", "cancel"}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.at);
        auto const popup = ShowPopup(kPopupType_AllowCustom);
        auto const write = Callback([&] {
            if (heard.back() == c.at)
                popup->ReplaceTextSelection(L" px");
        });
        popup->NotifyWhenChangedInteractively(write);
        popup->NotifyWhenChanged(write);
        ClickText(*popup);
        desk.Type(L"12");
        PopHeard();
        desk.Press(c.end);
        EXPECT_EQ(PopHeard(), c.heard);
        content->ChildRemove(popup);
    }
}

TEST_F(UI_PopupEditTest, TypingIsAChangeOfItsOwnWhereTheFieldHasOpenedWithinAStep)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    Connections ears;
    popup->NotifyWhenChangedInteractively(
        ears.Add([&] { popup->BeginInPlaceEdit(ui::kFocusAdvance); }));
    MoveTo(*popup, {5, 5});
    desk.Wheel(-1);
    ears.Clear();
    PopHeard();
    desk.Type(L"x");
    desk.Press(VK_RETURN);
    EXPECT_EQ(PopHeard(), (Heard{"begin", "continue", "finish", "changed -1"}));
}

TEST_F(UI_PopupEditTest, AFieldThatCannotHaveTheFocusDoesNotOpen)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    popup->SetDisabled(true);
    popup->BeginInPlaceEdit(ui::kFocusMouse);
    EXPECT_FALSE(popup->IsEditingInPlace());

    popup->SetDisabled(false);
    auto const slider = Show(new UI_PopupSlider(100, 16), {10, 100, 120, 22});
    slider->SetWantsKeyboardFocus(true);
    slider->NotifyWhenChangedInteractively(
        Callback([&](UI_InteractiveControlChangedMessage* message) {
            if (message->GetChangeMessage() == message->kBeginChange)
                popup->BeginInPlaceEdit(ui::kFocusMouse);
        }));
    Click(*slider); // which gets the focus back, as its slider has closed
    EXPECT_FALSE(popup->IsEditingInPlace());
}

TEST_F(UI_PopupEditTest, AnOwnerCanHaveAFieldOfItsOwn)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    boost::intrusive_ptr<UI_TextEdit> const field(new UI_TextEdit);
    int removed = 0;
    popup->InstallCreateInPlaceEditFunction(Callback([&](UI_Popup* owner) {
        // Both functions take themselves out while they run and go on to use what they captured.
        // The popup therefore has to keep the running function until it returns.
        owner->InstallCreateInPlaceEditFunction(nullptr); // it is wanted once
        owner->ChildPushBack(field);
        return field.get();
    }));
    popup->InstallRemoveInPlaceEditFunction(Callback([&](UI_Popup* owner, UI_TextEdit* edit) {
        owner->InstallRemoveInPlaceEditFunction(nullptr);
        ++removed;
        owner->ChildRemove(edit);
    }));
    popup->SetClientManagedEdit(true);
    UTF16String typed; // which only the field knows
    popup->NotifyWhenChanged(Callback([&] { typed = popup->GetEditString(); }));
    Click(*popup);
    EXPECT_TRUE(field->UI_HasKeyboardFocus(false));
    PopHeard();
    desk.Type(L"Banana");
    EXPECT_EQ(popup->GetEditString(), L"Banana");
    desk.Press(VK_RETURN);
    EXPECT_EQ(typed, L"Banana");
    // As the owner manages the text, Banana is not looked up, but "changed" is told all the same
    // with the old index. The field can still be read during that message.
    EXPECT_EQ(popup->GetValue(), 0) << "is the owner's to find out";
    EXPECT_EQ(PopHeard().back(), "changed 0");
    // The closed field is removed after a delay, not at the end of the typing. The owner's
    // function must have run once by then.
    desk.Advance(1100);
    EXPECT_EQ(removed, 1);
}

TEST_F(UI_PopupEditTest, AnOwnerThatManagesTheTextLeavesItThere)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    popup->SetClientManagedEdit(true);
    popup->NotifyWhenChangedInteractively(
        Callback([&](UI_InteractiveControlChangedMessage* message) {
            if (message->GetChangeMessage() == message->kContinueChange)
                popup->SetValueUnknown(); // for now
        }));
    Click(*popup);
    desk.Press('A', {VK_CONTROL});
    desk.Type(L"ab");
    EXPECT_EQ(popup->GetEditString(), L"ab");
}

// The owner finds out what people have typed, such as "50 %" for a zoom.
TEST_F(UI_PopupEditTest, AFieldShowsWhatIsChosenThoughItsOwnerReadsTheText)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    popup->SetClientManagedEdit(true);
    ClickText(*popup);
    struct {
        char const* name;
        std::function<void()> choose;
        wchar_t const* text;
    } const cases[] = {
        {"arrow key", [&] { desk.Press(VK_DOWN); }, L"Banana"},
        {"wheel", [&] { desk.Wheel(1); }, L"Apple"},
        {"menu",
            [&] {
                desk.Later([&] { desk.Press(VK_END); });
                desk.Later([&] { desk.Press(VK_RETURN); });
                desk.Press(VK_RETURN, {VK_CONTROL});
            },
            L"Cherry"},
    };
    for (auto const& c : cases) {
        c.choose();
        EXPECT_EQ(popup->GetEditString(), c.text) << c.name;
    }
    // Two texts in a row, since the second one comes when the value is no item any more and has to
    // count as well.
    for (auto const* const text : {L"5 %", L"6 %"}) {
        popup->SetValueString(text, /*lookUp=*/true);
        EXPECT_EQ(popup->GetValueString(), text) << "which the owner sets over the item";
        EXPECT_EQ(popup->GetEditString(), text);
    }
}

TEST_F(UI_PopupEditTest, EachTextThatTheOwnerSetsOverAnItemCounts)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    ClickText(*popup);
    popup->EditSelectAll();
    // Finds item 2. The owner's texts stand over this item, and the second must not be passed over
    // because the item is still the same.
    desk.Type(L"Cherry");
    for (auto const* const text : {L"5 cherries", L"6 cherries"}) {
        popup->SetValueString(text, /*lookUp=*/false);
        EXPECT_EQ(popup->GetEditString(), text);
    }
}

// It closes as ours does, and the popup goes on with what was typed there.
TEST_F(UI_PopupEditTest, SubclassesMayOpenAFieldThatTheyPutInThemselves)
{
    struct OwnField : UI_Popup {
        using UI_Popup::UI_Popup;
        bool UI_GainKeyboardFocus(ui::FocusChangeReason reason) override
        {
            // A field that closed a short while ago may still be waiting for its removal. It has
            // to go first, or there would be two with the same ID.
            RemovePreviousInPlaceEdit(false);
            boost::intrusive_ptr<UI_TextEdit> const field(new UI_TextEdit);
            // The popup finds its field by this ID, so it has to be set before the value is
            // written into the field.
            field->UI_SetNodeID("UI_PopupTextEdit");
            ChildPushBack(field);
            field->UI_SetLocalRectF({0, 0, 100, 22});
            UpdateEditFromValue();
            field->NotifyWhenChangedInteractively(
                Callback([this](UI_InteractiveControlChangedMessage* message) {
                    // Passes the field's messages on to the popup, which otherwise would not hear
                    // of the typing or of its end.
                    TextEditChanged(message);
                }));
            field->UI_Show(true);
            return field->UI_GainKeyboardFocus(reason);
        }
    };
    auto const popup = ShowPopup<OwnField>(kPopupType_AllowCustom);
    for (int i = 0; i < 2; ++i) {
        popup->UI_GainKeyboardFocus(ui::kFocusAdvance);
        EXPECT_TRUE(popup->IsEditingInPlace());
        popup->EditSelectAll();
        desk.Type(i == 0 ? L"Cherry" : L"Banana");
        desk.Press(VK_RETURN);
        // Cherry at 2 in the first round, Banana at 1 in the second, which shows that the popup
        // also works with a field put in anew.
        EXPECT_EQ(popup->GetValue(), 2 - i);
        EXPECT_FALSE(popup->IsEditingInPlace());
    }
    desk.Advance(1100);
    EXPECT_EQ(popup->ChildSize(), 0u);
}

// Such as an owner who checks a name elsewhere and sends people back when the answer comes
TEST_F(UI_PopupEditTest, AFieldThatHasJustClosedShowsWhenPeopleComeBackToIt)
{
    auto const popup = ShowPopup(kPopupType_AllowCustom);
    ClickText(*popup);
    desk.Type(L"x");
    desk.Press(VK_RETURN);
    desk.Advance(300);
    // The closed field still exists after 300 and can take the focus. That must call off its
    // removal, which would otherwise come within the 1500 that follow.
    popup->UI_ChildGetFromID("UI_PopupTextEdit")->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Advance(1500);
    EXPECT_TRUE(popup->IsEditingInPlace());
}

// Who has other use for the keys, and hears that people have emptied the field
TEST_F(UI_PopupEditTest, ASubclassDecidesAboutTheKeysAndHearsOfEachUnknownValue)
{
    struct Popup : UI_Popup {
        using UI_Popup::UI_Popup;
        bool UI_GainKeyboardFocus(ui::FocusChangeReason reason) override
        {
            // Refuses the focus that comes back when the menu closes, which is why no field is
            // open after the choice below. Focus for other reasons goes the usual way.
            return reason != ui::kFocusRestored && UI_Popup::UI_GainKeyboardFocus(reason);
        }
        void SetValueUnknown() override
        {
            ++unknown;
            UI_Popup::SetValueUnknown();
        }
        int unknown = 0;
    };
    auto const popup = ShowPopup<Popup>(kPopupType_AllowCustom);
    popup->SetShouldUseCustomDrawnMenu(true);
    Click(*popup, GetArrowOf(*popup));
    // The keys follow the click directly, without Later(), because the custom-drawn menu does not
    // hold up the click.
    desk.Press(VK_END);
    desk.Press(VK_RETURN);
    EXPECT_EQ(popup->GetValue(), 2);
    EXPECT_FALSE(popup->IsEditingInPlace());

    ClickText(*popup);
    popup->EditSelectAll();
    desk.Press(VK_DELETE);
    EXPECT_TRUE(popup->IsValueUnknown());
    // Emptying the field has to go through the virtual function, so that the subclass hears of it,
    // and just once for one deletion.
    EXPECT_EQ(popup->unknown, 1);
}

} // namespace zylui::controls
