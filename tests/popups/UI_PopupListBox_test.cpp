/*
 * Opens a popup list box by mouse or keys, acts on the open list and checks which row counts as
 * chosen and what its owner is told. The fixture's helpers make a popup and find its rows or its
 * list window; PopupTest supplies the simulated desk, the panel called content and the record of
 * messages. The default type tells nothing of moves by keys until the choice is made, whereas the
 * searchable type sends a continue and changes its value at once. Tests that click one popup open
 * several times wait in between.
 */
#include "zylui/popups/UI_PopupListBox.h"

#include "support/PopupTest.h"
#include "zylui/controls/UI_StaticText.h"

namespace zylui::controls {

class UI_PopupListBoxTest : public PopupTest {
protected:
    // The window of the open list
    ui::OS_Window& GetWindow() const
    {
        return *ui::OS_Window::UI_FindWindowFromID("UI_ListBoxPopupWindow");
    }
    void ClickRow(UI_PopupListBox const& popup, unsigned long long index)
    {
        Click(*popup.GetPopupList()->GetItem(index));
    }
    boost::intrusive_ptr<UI_PopupListBox> ShowListPopup(PopupType type = kPopupType_Default)
    {
        auto const popup = ShowPopup<UI_PopupListBox>(160, 300);
        popup->SetPopupType(type);
        return popup;
    }
};

TEST_F(UI_PopupListBoxTest, TellsItsOwnerOfEachWayToChooseAndToLeave)
{
    struct {
        char const* name;
        std::function<void(UI_PopupListBox&)> act;
        long long value;
        Heard heard;
    } const cases[] = {
        {"a click on a row", [&](auto& popup) { ClickRow(popup, 2); }, 2,
            {"begin", "changed 2", "finish"}},
        {"keys and Enter",
            [&](auto&) {
                desk.Press(VK_DOWN);
                desk.Press(VK_RETURN);
            },
            1, {"begin", "changed 1", "finish"}},
        {"the mouse and Enter",
            [&](auto& popup) {
                MoveTo(*popup.GetPopupList()->GetItem(2), {5, 5});
                desk.Press(VK_RETURN);
            },
            2, {"begin", "changed 2", "finish"}},
        {"keys and Enter, while the mouse rests",
            [&](auto& popup) {
                // The resting mouse does not set where keys start: Down goes from the value 0 to
                // row 1, not on from row 2.
                MoveTo(*popup.GetPopupList()->GetItem(2), {5, 5});
                desk.Press(VK_DOWN);
                desk.Press(VK_RETURN);
            },
            1, {"begin", "changed 1", "finish"}},
        {"keys and Escape",
            [&](auto&) {
                desk.Press(VK_DOWN);
                desk.Press(VK_ESCAPE);
            },
            0, {"begin", "cancel"}},
        {"keys and a click elsewhere",
            [&](auto&) {
                // A row reached by keys is taken when people click elsewhere; without such a move
                // the same click cancels.
                desk.Press(VK_DOWN);
                desk.Click({300, 250});
            },
            1, {"begin", "changed 1", "finish"}},
        {"a click elsewhere",
            [&](auto&) {
                desk.Click({300, 250});
            },
            0, {"begin", "cancel"}},
        {"the wheel elsewhere",
            [&](auto&) {
                desk.MoveTo({300, 250});
                desk.Wheel(1);
            },
            0, {"begin", "cancel"}},
        {"a click on the popup", [&](auto& popup) { Click(popup); }, 0, {"begin", "cancel"}},
        {"another program", [&](auto&) { desk.SwitchAway(); }, 0, {"begin", "cancel"}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // Each case gets a popup of its own, whose value is 0 at first, so a cancel must leave 0.
        auto const popup = ShowListPopup();
        Click(*popup);
        EXPECT_TRUE(popup->PopupWindowIsUp());
        EXPECT_TRUE(popup->GetDownState());
        c.act(*popup);
        EXPECT_FALSE(popup->PopupWindowIsUp());
        EXPECT_FALSE(popup->GetDownState());
        EXPECT_EQ(popup->GetValue(), c.value);
        EXPECT_EQ(PopHeard(), c.heard);
        desk.SwitchBack();
        content->ChildRemove(popup);
        PopHeard();
    }
}

TEST_F(UI_PopupListBoxTest, WhoOnlyLooksAtTheListOfAMixedValueChangesNothing)
{
    auto const popup = ShowListPopup();
    // An unknown value still remembers the 0 under it. Looking must not bring it back, yet
    // choosing row 0 has to count as a change although the number is the same.
    popup->SetValueUnknown();
    Click(*popup);
    desk.Click({300, 250});
    EXPECT_EQ(PopHeard(), (Heard{"begin", "cancel"}));
    WaitUntilPopupsReopen();
    Click(*popup);
    ClickRow(*popup, 0); // the last value that was known
    EXPECT_EQ(PopHeard(), (Heard{"begin", "changed 0", "finish"}));
}

TEST_F(UI_PopupListBoxTest, TheChoiceIsTheItemThatPeopleSaw)
{
    auto const popup = ShowListPopup();
    Click(*popup);
    // The open list still shows Apple, Banana and Cherry. Row 1 is Banana there, but number 1 is
    // Apple in the new items, so the choice has to move to 2.
    popup->SetItems({L"Aardvark", L"Apple", L"Banana", L"Cherry"});
    ClickRow(*popup, 1);
    EXPECT_EQ(popup->GetValueString(), L"Banana");

    WaitUntilPopupsReopen();
    Click(*popup);
    desk.Press(VK_DOWN);
    // Now Cherry moves from 3 to 2 while it is selected but not yet taken; Enter must still mean
    // Cherry, not the row number.
    popup->SetItems({L"Apple", L"Banana", L"Cherry"});
    desk.Press(VK_RETURN);
    EXPECT_EQ(popup->GetValueString(), L"Cherry");
}

// Such as a device that was unplugged. A timer sets all again.
TEST_F(UI_PopupListBoxTest, KeysPassByAnItemThatHasGoneSinceTheListOpened)
{
    auto const popup = ShowListPopup();
    popup->SetItems({L"A", L"B", L"C", L"D"});
    popup->SetValue(0);
    Click(*popup);
    for (int i = 0; i < 2; ++i) {
        // Down from A passes B, which the popup no longer has, to C. The second round sets A
        // again, so Down has to start from A once more; counted on from C it would end at D.
        popup->SetItems({L"A", L"C", L"D"});
        popup->SetValue(popup->FindStringExact(L"A"));
        desk.Press(VK_DOWN);
    }
    desk.Press(VK_RETURN);
    EXPECT_EQ(popup->GetValueString(), L"C");
}

TEST_F(UI_PopupListBoxTest, WhatItsOwnerSetsWhileTheListIsOpenStaysThere)
{
    for (bool const hasChosen : {false, true}) {
        SCOPED_TRACE(hasChosen);
        auto const popup = ShowListPopup(kPopupType_ExclusiveAndSearchable);
        popup->SetValue(0);
        // The arrow opens the list; a click on the text of a searchable popup starts typing
        // instead.
        Click(*popup, GetArrowOf(*popup));
        if (hasChosen)
            desk.Press(VK_DOWN);
        PopHeard();
        popup->SetValue(2); // as for another layer
        // With or without a move by keys, the owner's 2 wins over what the list would hand over,
        // so the click ends in a cancel instead of a change.
        desk.Click({300, 250});
        EXPECT_EQ(popup->GetValue(), 2);
        EXPECT_EQ(PopHeard(), (Heard{"cancel", "begin"})) << "of the typing";
        content->ChildRemove(popup);
        WaitUntilPopupsReopen();
    }
}

TEST_F(UI_PopupListBoxTest, ItsOwnerCorrectsAChoiceInTheOpenList)
{
    auto const popup = ShowListPopup(kPopupType_ExclusiveAndSearchable);
    popup->SetValue(0);
    popup->NotifyWhenChangedInteractively(Callback([&](UI_InteractiveControlChangedMessage* step) {
        // In the searchable type the value is already that of the new row when the continue
        // arrives. Testing for 1 keeps the handler from answering its own correction, as the value
        // is 2 by then.
        if (step->GetChangeMessage() == step->kContinueChange && popup->GetValue() == 1)
            popup->SetValue(2);
    }));
    Click(*popup, GetArrowOf(*popup));
    desk.Press(VK_DOWN);
    // Enter takes the selected row, so the correction must reach the selection in the list and not
    // just the value.
    EXPECT_EQ(popup->GetPopupList()->GetSelectedItems(), (std::set<unsigned long long>{2}));
    PopHeard();
    desk.Press(VK_RETURN);
    EXPECT_EQ(popup->GetValue(), 2);
    EXPECT_EQ(PopHeard().front(), "changed 2");
}

TEST_F(UI_PopupListBoxTest, LeavesTheFocusToWhoHadIt)
{
    auto const timeline = Show(new ui::UI_SubView, {0, 100, 50, 50});
    timeline->UI_SetWantsKeyboardFocus(true);
    timeline->UI_GainKeyboardFocus(ui::kFocusRestored);
    auto const popup = ShowListPopup();
    popup->SetWantsKeyboardFocus(false);
    Click(*popup);
    ClickRow(*popup, 1);
    EXPECT_EQ(ui::UI_Node::UI_GetKeyboardFocusLeafNode(), timeline.get());
}

TEST_F(UI_PopupListBoxTest, OpensAtItsChoiceThoughPeopleHadScrolledAway)
{
    // With at most 60 in height and more than 40 rows of 14 each, the list has to scroll.
    auto const popup = ShowPopup<UI_PopupListBox>(160, 60);
    for (int i = 0; i < 40; ++i)
        popup->AddItem(std::to_wstring(i));
    Click(*popup);
    auto const getTop = [&] {
        return popup->GetPopupList()->GetScrollView()->GetViewedContentRectF().Top();
    };
    float const top = getTop();
    MoveTo(*popup->GetPopupList(), {5, 5});
    desk.Wheel(-10);
    EXPECT_NE(getTop(), top);
    desk.Press(VK_ESCAPE);
    WaitUntilPopupsReopen();
    Click(*popup);
    EXPECT_EQ(getTop(), top);
}

TEST_F(UI_PopupListBoxTest, OpensInTheThemeOfItsPopup)
{
    auto const theme = DarkenPanel();
    auto const popup = ShowListPopup();
    Click(*popup);
    EXPECT_EQ(popup->GetPopupList()->UI_GetCurrentTheme(), theme);
    EXPECT_EQ(popup->GetPopupList()->GetItem(0)->UI_GetCurrentTheme(), theme);
}

TEST_F(UI_PopupListBoxTest, CanBeDraggedOpenToARow)
{
    auto const popup = ShowListPopup();
    MoveTo(*popup, {5, 5});
    // One press does it all: it opens the list, and letting go over a row chooses that row without
    // a second click.
    desk.Hold(VK_LBUTTON);
    MoveTo(*popup->GetPopupList()->GetItem(1), {5, 5});
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(PopHeard(), (Heard{"begin", "changed 1", "finish"}));
}

TEST_F(UI_PopupListBoxTest, FollowsTheSelectionWhenTypingSearches)
{
    auto const popup = ShowListPopup(kPopupType_ExclusiveAndSearchable);
    Click(*popup, GetArrowOf(*popup));
    desk.Press(VK_DOWN);
    // The value is 1 before Enter. Enter then adds the change and the finish, and the last "begin"
    // belongs to the typing that starts with the chosen text.
    EXPECT_EQ(popup->GetValue(), 1);
    desk.Press(VK_RETURN);
    EXPECT_EQ(PopHeard(), (Heard{"begin", "continue", "changed 1", "finish", "begin"}));
    EXPECT_TRUE(popup->IsEditingInPlace());
    EXPECT_EQ(popup->GetEditString(), L"Banana");
}

TEST_F(UI_PopupListBoxTest, NeitherDividersNorDisabledItemsAreChosen)
{
    auto const popup = ShowListPopup();
    popup->SetItems({L"Apple", L"", L"off", L"Cherry"});
    popup->DisableItem(2, true);
    Click(*popup);
    ClickRow(*popup, 1);
    ClickRow(*popup, 2);
    EXPECT_TRUE(popup->PopupWindowIsUp());
    // From 0, Down skips the divider and the disabled row and stops at 3.
    desk.Press(VK_DOWN);
    desk.Press(VK_RETURN);
    EXPECT_EQ(PopHeard(), (Heard{"begin", "changed 3", "finish"}));
}

TEST_F(UI_PopupListBoxTest, ShowsTheLabelOfRowsThatOnlyTheListHas)
{
    auto const popup = ShowListPopup();
    auto const getLabel = [&]() -> UTF16String {
        auto const label = popup->UI_ChildGetFromID("UI_PopupListBoxStaticText");
        return label ? dynamic_cast<UI_StaticText&>(*label).GetValue() : L"";
    };
    popup->DeleteAllItems();
    Click(*popup);
    EXPECT_FALSE(popup->PopupWindowIsUp()) << "without rows";

    popup->GetPopupList()->AppendItem(L"North");
    popup->GetPopupList()->AppendItem(L"South");
    Click(*popup);
    ClickRow(*popup, 1);
    EXPECT_EQ(popup->GetValue(), 1);
    EXPECT_EQ(getLabel(), L"South");
    popup->SetValue(0);
    EXPECT_EQ(getLabel(), L"North");
    popup->SetValue(-1);
    EXPECT_EQ(getLabel(), L"");
    popup->SetValue(1);
    // The value is 1 before and after, so setting the same number again has to read the new text.
    popup->GetPopupList()->ClearItems();
    for (auto const* const text : {L"North", L"Southwest"})
        popup->GetPopupList()->AppendItem(text);
    popup->SetValue(1);
    EXPECT_EQ(getLabel(), L"Southwest") << "with rows of another document";

    WaitUntilPopupsReopen();
    Click(*popup, {10, 11}); // on the label
    EXPECT_TRUE(popup->PopupWindowIsUp());
    desk.Press(VK_UP);
    EXPECT_EQ(getLabel(), L"North");
    popup->SetItems({L"N", L"S"});
    desk.Press(VK_DOWN);
    EXPECT_EQ(getLabel(), L"") << "where the popup draws its own text";
    desk.Press(VK_RETURN);
    EXPECT_EQ(popup->GetValueString(), L"S");
}

TEST_F(UI_PopupListBoxTest, TheLabelKeepsUpWithThePopup)
{
    auto const popup = ShowListPopup();
    popup->DeleteAllItems();
    popup->GetPopupList()->AppendItem(L"North by northwest");
    Click(*popup);
    ClickRow(*popup, 0);
    auto const label = popup->UI_ChildGetFromID("UI_PopupListBoxStaticText");
    ASSERT_TRUE(label);
    popup->UI_SetLocalRectF({100, 50, 60, 22});
    // The popup is 60 wide now, so 20 are left for the arrow.
    EXPECT_EQ(label->UI_GetLocalRectF(true).Right(), 40) << "beside the arrow";
    popup->SetValueUnknown();
    EXPECT_FALSE(label->UI_IsShown());
    popup->SetValue(0);
    EXPECT_TRUE(label->UI_IsShown());
}

TEST_F(UI_PopupListBoxTest, OwnersMayRemoveItAtEachStep)
{
    for (char const* const step : {"begin", "continue", "changed", "finish", "cancel"}) {
        SCOPED_TRACE(step);
        // The default type sends no "continue" here, so the searchable one is needed to pass
        // through every step that is tried.
        auto popup = ShowListPopup(kPopupType_ExclusiveAndSearchable);
        auto const list = popup->GetPopupList(); // outlives it
        auto const removeAt = [&, step] {
            if (popup && heard.back().rfind(step, 0) == 0) {
                content->ChildRemove(popup);
                popup = nullptr;
            }
        };
        popup->NotifyWhenChangedInteractively(Callback(removeAt));
        popup->NotifyWhenChanged(Callback(removeAt));
        Click(*popup, GetArrowOf(*popup));
        desk.Press(VK_DOWN);
        desk.Press(step == std::string("cancel") ? VK_ESCAPE : VK_RETURN);
        EXPECT_EQ(popup, nullptr);
        // The list lives on without its popup; a selection in it must neither reach the dead popup
        // nor bring the window back.
        list->SelectItem(0, true, true);
        EXPECT_EQ(ui::OS_Window::UI_FindWindowFromID("UI_ListBoxPopupWindow"), nullptr);
    }
}

TEST_F(UI_PopupListBoxTest, OwnersMayRefillOrDisableItAtEachStep)
{
    // Plain function pointers, so these lambdas can capture nothing. Each of the four meets each
    // of the five steps, which makes 20 popups in all.
    void (*const changes[])(UI_PopupListBox&) = {
        [](auto& popup) { popup.SetItems({L"Fig"}); },
        [](auto& popup) { popup.DeleteAllItems(); },
        [](auto& popup) { popup.GetPopupList()->ClearItems(); },
        [](auto& popup) { popup.SetDisabled(true); },
    };
    for (char const* const step : {"begin", "continue", "changed", "finish", "cancel"}) {
        for (auto const& change : changes) {
            SCOPED_TRACE(step);
            auto const popup = ShowListPopup(kPopupType_ExclusiveAndSearchable);
            auto const changeAt = [&, step] {
                if (heard.back().rfind(step, 0) == 0)
                    change(*popup);
            };
            popup->NotifyWhenChangedInteractively(Callback(changeAt));
            popup->NotifyWhenChanged(Callback(changeAt));
            Click(*popup, GetArrowOf(*popup));
            desk.Press(VK_DOWN);
            desk.Press(step == std::string("cancel") ? VK_ESCAPE : VK_RETURN);
            EXPECT_FALSE(popup->PopupWindowIsUp());
            EXPECT_FALSE(popup->GetDownState());
            content->ChildRemove(popup);
        }
    }
}

TEST_F(UI_PopupListBoxTest, ComesUpAndEndsItsChangeWhenAnOwnerThrows)
{
    auto const popup = ShowListPopup();
    // Both callbacks throw whenever they are called, yet the change must still run to its finish,
    // and the popup has to give up its down state and keep the focus.
    popup->NotifyWhenChangedInteractively(Callback([] { throw std::runtime_error("Not today"); }));
    popup->NotifyWhenChanged(Callback([] { throw std::runtime_error("Not today"); }));
    Click(*popup);
    desk.Press(VK_DOWN);
    desk.Press(VK_RETURN);
    EXPECT_EQ(PopHeard(), (Heard{"begin", "changed 1", "finish"}));
    EXPECT_FALSE(popup->GetDownState());
    EXPECT_TRUE(popup->UI_HasKeyboardFocus(true));
}

TEST_F(UI_PopupListBoxTest, ClosesWithItsPopupAndLeavesTheFocusToOtherWindows)
{
    ui::TestWindow other({500, 500, 100, 100});
    other.UI_Show(true);
    window.UI_Activate();
    auto const popup = ShowListPopup();
    // The last case has to stay last: it leaves the other window active, which is checked after
    // the loop.
    struct {
        char const* name;
        std::function<void()> act;
        char const* end;
    } const cases[] = {
        {"disabled", [&] { popup->SetDisabled(true); }, "cancel"},
        {"hidden", [&] { popup->UI_Show(false); }, "cancel"},
        {"removed", [&] { content->ChildRemove(popup); }, "cancel"},
        {"another window",
            [&] {
                // The key moves the choice, so losing the window ends in a finish; the cases
                // without a move end in a cancel.
                desk.Press(VK_DOWN);
                other.UI_Activate();
            },
            "finish"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        WaitUntilPopupsReopen();
        Click(*popup);
        c.act();
        desk.Run();
        EXPECT_FALSE(popup->PopupWindowIsUp());
        EXPECT_EQ(PopHeard().back(), c.end);
        popup->SetDisabled(false);
        popup->UI_Show(true);
        if (!popup->UI_GetParentNode())
            content->ChildPushBack(popup);
    }
    EXPECT_EQ(GetActiveWindow(), other.GetPlatformWindow());
    EXPECT_FALSE(popup->UI_HasKeyboardFocus(false));
}

TEST_F(UI_PopupListBoxTest, FindsRoomOnTheScreen)
{
    // Screens are given by left, top, right and bottom, unlike the places below with left, top,
    // width and height. One lies above the main screen and a smaller one at its left, both with
    // negative coordinates.
    desk.SetScreens({{{0, 0, 1000, 800}, {0, 0, 1000, 800}, true, L""},
        {{0, -800, 1000, 0}, {0, -800, 1000, 0}, false, L""},
        {{-800, 0, 0, 600}, {-800, 0, 0, 600}, false, L""}});
    // The popup is 20 high and ten rows need 10 * 14 + 4 = 144. At 700 a list below would end at
    // 720 + 144 = 864, past 800, so it goes above to 700 - 144 = 556. At the right 950 + 160
    // passes 1000, which moves it to 840.
    struct {
        char const* name;
        float scale;
        PointT<Long32> window; // and its popup
        int width, rows;
        RectT<Long32> place;
    } const cases[] = {
        {"below", 1, {100, 100}, 160, 10, {100, 120, 160, 144}},
        {"no higher than allowed", 1, {100, 100}, 160, 100, {100, 120, 160, 300}},
        {"above", 1, {100, 700}, 160, 10, {100, 556, 160, 144}},
        {"above, on the upper screen", 1, {100, -100}, 160, 10, {100, -244, 160, 144}},
        {"at the right", 1, {950, 100}, 160, 10, {840, 120, 160, 144}},
        {"on the screen at the left", 1, {-850, 500}, 160, 10, {-800, 356, 160, 144}},
        {"wider than the screen", 1, {100, 100}, 2000, 10, {0, 120, 1000, 144}},
        {"at double scale", 2, {100, 100}, 160, 10, {100, 140, 320, 288}},
        {"cut at the lower edge", 2, {100, 300}, 160, 100, {100, 340, 320, 460}},
        {"cut at the upper edge", 2, {100, 580}, 160, 100, {100, 0, 320, 580}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // At double scale the popup is 40 high and the limit 600. From 300 there are 800 - 340 =
        // 460 below and only 300 above, so the list is cut at 460 below; from 580 only 180 are
        // below, so it takes the 580 above.
        manager.SetScaleMatrix({{0, 0}, {c.scale, c.scale}});
        auto const popup = Show(new UI_PopupListBox(c.width, 300), {0, 0, 100, 20});
        popup->SetItems(std::vector<PopupItemDescriptor>(std::size_t(c.rows), L"Row"));
        window.UI_Move(c.window);
        Click(*popup);
        EXPECT_EQ(GetWindow().UI_GetGlobalStructureRect(), c.place);
        content->ChildRemove(popup);
    }
}

// Devices come and go while the list of them is open, and the owner sets all anew.
TEST_F(UI_PopupListBoxTest, AChoiceIsKnownByWhatItSays)
{
    using Devices = std::vector<std::wstring>;
    // Headphones is chosen at first, at 1. When Aux comes above, it moves to 2, and Up must reach
    // Cable; a choice kept by number would stay at 1 and Up would give Aux.
    struct {
        char const* name;
        std::vector<int> before;
        Devices devices; // Cable, Headphones and Speaker until then
        std::vector<int> after;
        std::wstring device; // that people have in the end
    } const cases[] = {
        {"one above goes", {}, {L"Headphones", L"Speaker"}, {VK_DOWN, VK_RETURN}, L"Speaker"},
        {"one above goes, and people have looked around", {VK_DOWN, VK_UP},
            {L"Headphones", L"Speaker"}, {VK_DOWN, VK_RETURN}, L"Speaker"},
        {"one above goes, and people want no other", {VK_DOWN, VK_UP}, {L"Headphones", L"Speaker"},
            {VK_DOWN, VK_ESCAPE}, L"Headphones"},
        {"one comes above", {VK_DOWN, VK_UP}, {L"Aux", L"Cable", L"Headphones", L"Speaker"},
            {VK_UP, VK_RETURN}, L"Cable"},
        {"one comes above, and people only looked", {},
            {L"Aux", L"Cable", L"Headphones", L"Speaker"}, {VK_ESCAPE}, L"Headphones"},
        {"the last one goes", {VK_DOWN}, {L"Cable", L"Speaker"}, {VK_RETURN}, L"Speaker"},
    };
    for (auto const& c : cases) {
        for (int const way : {0, 1, 2, 3}) {
            // Bit 0 picks who fills the list and bit 1 when: ways 0 and 1 change the devices under
            // the open list, 2 and 3 before it opens.
            bool const hasOwnRows = way & 1; // which the owner puts into the list
            bool const isClosed = way & 2; // as they change
            if (way > 0 && !c.before.empty())
                continue; // he selects there what people have
            SCOPED_TRACE(testing::Message() << c.name << way);
            auto const popup = ShowListPopup();
            popup->DeleteAllItems();
            auto const list = popup->GetPopupList();
            std::wstring device = L"Headphones";
            auto const fill = [&](Devices const& devices) {
                if (!hasOwnRows) {
                    popup->SetItems({devices.begin(), devices.end()});
                    // Finds the device by its text and not by its old number. If it has gone, as
                    // in the last case, the move that people made in the open list has to survive
                    // this.
                    return popup->SetValue(popup->FindStringExact(device));
                }
                list->ClearItems();
                for (auto const& each : devices) {
                    list->AppendItem(each);
                    if (each == device)
                        list->SelectItem(list->CountItems() - 1, /*replace=*/true, /*select=*/true);
                }
            };
            auto const getChosen = [&] {
                auto const& selected = list->GetSelectedItems();
                return hasOwnRows ? list->GetItem(*selected.begin())->GetItemLabel()->GetValue()
                                  : popup->GetValueString();
            };
            // The device changes only when the popup reports a choice, so it stays at Headphones
            // through moves by keys and Escape.
            popup->NotifyWhenChanged(Callback([&] { device = getChosen(); }));
            fill({L"Cable", L"Headphones", L"Speaker"});
            popup->RefreshCollapsedItem(/*skipFill=*/false);

            if (isClosed)
                fill(c.devices);
            Click(*popup);
            for (int const key : c.before)
                desk.Press(key);
            if (!isClosed)
                fill(c.devices);
            desk.Run();
            for (int const key : c.after)
                desk.Press(key);
            EXPECT_EQ(device, c.device);
            EXPECT_EQ(getChosen(), c.device);
            content->ChildRemove(popup);
            WaitUntilPopupsReopen();
        }
    }
}

// Such as "More...". The owner may take that for a command, too.
TEST_F(UI_PopupListBoxTest, PeopleChooseARowThatASubclassAddsBehindTheItems)
{
    struct WithMore : UI_PopupListBox {
        using UI_PopupListBox::UI_PopupListBox;
        void SyncListBoxFromPopup() override
        {
            // The base has to run first: it brings in the popup's three items, and the added row
            // then stands behind them at 3, a number for which the popup has no item.
            UI_PopupListBox::SyncListBoxFromPopup();
            GetPopupList()->AppendItem(L"More...");
        }
    };
    auto const popup = ShowPopup<WithMore>(160, 300);
    for (PopupType const type : {kPopupType_Default, kPopupType_ExclusiveAndSearchable}) {
        popup->SetPopupType(type);
        // The second time the value is 3 already, and the choice must be told all the same, since
        // it may be a command.
        for (int i = 0; i < 2; ++i) {
            SCOPED_TRACE(testing::Message() << type << ", " << i);
            WaitUntilPopupsReopen();
            Click(*popup, GetArrowOf(*popup));
            ClickRow(*popup, 3);
            EXPECT_EQ(popup->GetValue(), 3);
            EXPECT_THAT(PopHeard(), testing::Contains("changed 3"));
        }
    }
}

TEST_F(UI_PopupListBoxTest, StaysOpenWhenItsOwnerTurnsToAnotherWindowAsItOpens)
{
    auto const popup = ShowListPopup();
    popup->NotifyWhenChangedInteractively(Callback([&] {
        // True only at the very first message, while the list is still opening. Once it is open,
        // turning to another window closes it, as the test before the last few shows with its
        // second window.
        if (heard == Heard{"begin"})
            window.UI_Activate();
    }));
    Click(*popup);
    EXPECT_TRUE(popup->PopupWindowIsUp());
}

// Its field has the keys, which a press leaves there.
TEST_F(UI_PopupListBoxTest, TypingEndsBeforeTheListOfAPopupThatTakesNoKeys)
{
    auto const popup = ShowListPopup(kPopupType_ExclusiveAndSearchable);
    popup->SetWantsKeyboardFocus(false);
    ClickText(*popup);
    desk.Type(L"b");
    PopHeard();
    // The typed "b" finds Banana, number 1. The press on the arrow first ends that typing with its
    // finish and change, and only then does the list begin.
    Click(*popup, GetArrowOf(*popup));
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(PopHeard(), (Heard{"finish", "changed 1", "begin", "cancel"}));
    EXPECT_FALSE(popup->IsEditingInPlace());
}

} // namespace zylui::controls
