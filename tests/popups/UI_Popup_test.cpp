/*
 * Drives a popup control from the outside: keys, clicks and wheel turns go in through a test desk,
 * and the tests read back the value, picture, focus and the events its owner heard. Tests of the
 * menu itself run twice, since the system's menu holds the click until it closes while the drawn
 * one lets it return at once. The rest cover editing, items, stepping, size, drawing and
 * accessibility. Events gather in one shared list until PopHeard takes them out, so a test that
 * compares lists must first drop what its own setup caused.
 */
#include "zylui/popups/UI_Popup.h"

#include "support/PopupTest.h"
#include "zylui/dialogs/UI_MessageBox.h"
#include "zylui/popups/UI_PicturePopup.h"
#include "zylui/popups/UI_PopupButton.h"
#include "zylui/ui/KeyboardFocus.h"

namespace zylui::controls {

class UI_PopupTest : public PopupTest {
protected:
    // Built after the base fixture and before the test body, so the window and content it goes
    // into already exist. Many tests rely on its three items, the last being Cherry, and on item 0
    // as the current one.
    boost::intrusive_ptr<UI_Popup> popup = ShowPopup();
};

// The menu of the system and the custom-drawn one

class UI_PopupMenuTest : public UI_PopupTest, public testing::WithParamInterface<bool> {
protected:
    using Steps = std::vector<std::function<void()>>;

    UI_PopupMenuTest() { popup->SetShouldUseCustomDrawnMenu(IsDrawn()); }

    static bool IsDrawn() { return GetParam(); }

    // Nothing is pressed yet: a key becomes a step that presses it when called. The key is
    // captured by value because the loop variable is gone by then.
    Steps Press(std::vector<int> const& keys)
    {
        Steps steps;
        for (int const key : keys)
            steps.push_back([this, key] { desk.Press(key); });
        return steps;
    }

    // Takes the steps in the open menu. That of the system keeps the click waiting.
    void OpenAnd(Steps const& steps, UI_Popup& opened)
    {
        // Queued before the click, because code after it would run too late: the menu would wait
        // for a key that nobody sends.
        if (!IsDrawn())
            std::for_each(steps.begin(), steps.end(), [&](auto const& step) { desk.Later(step); });
        Click(opened);
        // Click has returned with the menu still open, so the steps can simply be called in order.
        if (IsDrawn())
            std::for_each(steps.begin(), steps.end(), [](auto const& step) { step(); });
    }
};

// The parameter is false for the system's menu and true for the drawn one, and its name ends the
// name of the test.
INSTANTIATE_TEST_SUITE_P(, UI_PopupMenuTest, testing::Bool(),
    [](auto const& kind) { return kind.param ? "Drawn" : "System"; });

TEST_P(UI_PopupMenuTest, TellsTheOwnerOfEachWayToChooseAndToDismiss)
{
    struct {
        char const* name;
        std::vector<int> keys;
        bool alwaysNotify;
        Heard heard;
    } const cases[] = {
        {"another item", {VK_DOWN, VK_DOWN, VK_RETURN}, false,
            {"begin", "changed 1", "continue", "finish"}},
        {"the current item", {VK_DOWN, VK_RETURN}, false, {"begin", "cancel"}},
        {"the current item, for an owner who wants to know", {VK_DOWN, VK_RETURN}, true,
            {"begin", "changed 0", "continue", "finish"}},
        {"nothing", {VK_DOWN, VK_DOWN, VK_ESCAPE}, false, {"begin", "cancel"}},
        {"nothing, by a click elsewhere", {VK_LBUTTON}, false, {"begin", "cancel"}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // An earlier case may have left item 1 chosen, while the keys of the cases count from item
        // 0.
        popup->SetValue(0);
        popup->SetAlwaysNotify(c.alwaysNotify);
        PopHeard();
        // A press soon after a menu has closed counts as part of its closing and opens nothing, so
        // the cases need time between them.
        WaitUntilPopupsReopen();
        Steps steps = Press(c.keys);
        // In the drawn menu the first Down only reaches item 0 and the second reaches item 1. The
        // system's menu starts on item 0, so one Down fewer leads to the same item. The case with
        // the mouse button has no Down to drop.
        if (!IsDrawn() && c.keys.front() == VK_DOWN)
            steps.erase(steps.begin()); // a menu of the system begins at the current item
        // Inserted after the erase, or this check would be the step that is dropped. It looks at
        // the popup while the menu is open.
        steps.insert(steps.begin(), [&] { EXPECT_TRUE(popup->GetDownState()); });
        OpenAnd(steps, *popup);
        EXPECT_EQ(PopHeard(), c.heard);
        EXPECT_FALSE(popup->GetDownState());
        EXPECT_TRUE(popup->UI_HasKeyboardFocus(true));
    }
}

TEST_P(UI_PopupMenuTest, GoesWithWhatItChoosesFor)
{
    struct {
        char const* name;
        std::function<void()> change;
    } const cases[] = {
        {"disabled", [&] { popup->SetDisabled(true); }},
        {"hidden with its page", [&] { content->UI_Show(false); }},
        {"removed", [&] { content->ChildRemove(popup); }},
        {"its page removed", [&] { window.ChildRemove(content); }},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        WaitUntilPopupsReopen();
        // The second Down puts the highlight on an item, so a menu that wrongly took it as chosen
        // when closing would show up in the value or the events.
        OpenAnd({[&] { desk.Press(VK_DOWN); }, [&] { desk.Press(VK_DOWN); }, c.change}, *popup);
        desk.Run();
        EXPECT_EQ(PopHeard(), (Heard{"begin", "cancel"}));
        EXPECT_EQ(popup->GetValue(), 0);
        EXPECT_FALSE(popup->GetDownState());

        // Undoes whichever change the case made, since all cases share one popup. The fixture's
        // own pointers keep the popup and content alive while they are out of the window.
        popup->SetDisabled(false);
        content->UI_Show(true);
        if (!popup->UI_GetParentNode())
            content->ChildPushBack(popup);
        if (!content->UI_GetParentNode())
            window.ChildPushBack(content);
    }
}

// Seven steps by four actions, with a new popup for each pair because the action may destroy or
// empty it. The popup must bear this in the middle of its own callback.
TEST_P(UI_PopupMenuTest, OwnersMayDoAnythingAtEachStep)
{
    struct {
        char const* name;
        std::function<void(UI_Popup& popup)> act;
    } const cases[] = {
        {"remove it", [&](UI_Popup& shown) { content->ChildRemove(&shown); }},
        {"fill it anew", [](UI_Popup& shown) { shown.SetItems({L"Date"}); }},
        {"empty it", [](UI_Popup& shown) { shown.DeleteAllItems(); }},
        {"disable it", [](UI_Popup& shown) { shown.SetDisabled(true); }},
    };
    // Those that may open no menu come last, since their keys remain.
    for (std::string const step :
        {"changed 2", "continue", "finish", "cancel", "begin", "opens", "click"}) {
        for (auto const& c : cases) {
            SCOPED_TRACE(testing::Message() << c.name << " at " << step);
            auto shown = ShowPopup();
            shown->SetShouldUseCustomDrawnMenu(IsDrawn());
            bool isDone = false;
            auto const hear = [&](std::string const& what) {
                // The action runs once, at the first time its step comes up; events that the
                // action itself causes do not start it again.
                if (what != step || isDone)
                    return;
                isDone = true;
                // The reference is taken before the pointer is cleared, as the action still needs
                // the popup. With "remove it", the popup then loses its last outside owner during
                // its own callback.
                UI_Popup& target = *shown;
                shown = nullptr; // then the window alone holds it
                c.act(target);
            };
            // Relies on the event having been added to the list before this callback runs, so that
            // the last entry is the step happening now.
            auto const hearLast = Callback([&] { hear(heard.back()); });
            shown->SetOnClickCallback(Callback([&] { hear("click"); }));
            shown->SetPreShowMenuCallback([&](UI_Popup&) { hear("opens"); });
            shown->NotifyWhenChangedInteractively(hearLast);
            shown->NotifyWhenChanged(hearLast);

            // Up reaches the last item from item 0, which gives "changed 2". Escape is needed for
            // "cancel", since a choice made with Return ends in "finish" instead.
            OpenAnd(Press({VK_UP, step == "cancel" ? VK_ESCAPE : VK_RETURN}), *shown);
            desk.Advance(200);
            EXPECT_TRUE(isDone);
            // After "remove it" only the fixture's popup is left at index 0. Otherwise the new one
            // is at index 1 and must be up again, and it is taken out to make room for the next
            // case.
            if (content->ChildSize() > 1) { // beside the popup of all tests
                EXPECT_FALSE(content->ChildGetAs<UI_Popup>(1, /*plain=*/false)->GetDownState());
                content->ChildRemove(content->ChildGet(1));
            }
        }
    }
}

// Up highlights Cherry at index 2, the list changes under the open menu, and Return then tries to
// choose it. In the second case index 2 still exists but holds Date, so a valid index alone is not
// enough for a choice.
TEST_P(UI_PopupMenuTest, AnItemThatIsGoneOrDisabledUnderTheMenuIsNoChoice)
{
    struct {
        char const* name;
        std::function<void()> change;
    } const cases[] = {
        {"gone",
            [&] {
                popup->SetItems({L"Apple", L"Banana"});
            }},
        {"another in its place",
            [&] {
                popup->SetItems({L"Apple", L"Banana", L"Date"});
            }},
        {"all gone", [&] { popup->DeleteAllItems(); }},
        {"disabled", [&] { popup->DisableItem(2, true); }},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        popup->SetItems({L"Apple", L"Banana", L"Cherry"});
        popup->SetValue(0);
        WaitUntilPopupsReopen();
        OpenAnd({[&] { desk.Press(VK_UP); }, c.change, [&] { desk.Press(VK_RETURN); }}, *popup);
        EXPECT_EQ(PopHeard(), (Heard{"begin", "cancel"}));
        // Only rules out the vanished choice, because replacing or deleting the items may itself
        // change the value.
        EXPECT_NE(popup->GetValue(), 2);
    }
}

// A device appears while its menu is open.
TEST_P(UI_PopupMenuTest, TheChoiceIsTheItemThatPeopleSaw)
{
    popup->SetItems({L"Tape", L"Disk", L"Tape"});
    OpenAnd({[&] { desk.Press(VK_UP); },
                [&] {
                    popup->SetItems({L"Card", L"Tape", L"Disk", L"Tape", L"Disk"});
                },
                [&] { desk.Press(VK_RETURN); }},
        *popup);
    EXPECT_EQ(popup->GetValue(), 3) << "the second tape";
}

TEST_P(UI_PopupMenuTest, LeavesTheFocusToWhoHadIt)
{
    auto const timeline = Show(new ui::UI_SubView, {0, 100, 50, 50});
    timeline->UI_SetWantsKeyboardFocus(true);
    timeline->UI_GainKeyboardFocus(ui::kFocusRestored);
    popup->SetWantsKeyboardFocus(false); // as new popups are
    // Both ways out of the menu are tried, dismissing and choosing, as either might hand the focus
    // to the popup.
    for (int const end : {VK_ESCAPE, VK_RETURN}) {
        WaitUntilPopupsReopen();
        OpenAnd(Press({VK_UP, end}), *popup);
        EXPECT_EQ(ui::UI_Node::UI_GetKeyboardFocusLeafNode(), timeline.get());
    }
}

TEST_P(UI_PopupMenuTest, ComesUpAndEndsItsChangeWhenAnOwnerThrows)
{
    struct {
        char const* name;
        // Plain function pointers suffice, since the generic lambdas below capture nothing and so
        // convert to this type.
        void (*install)(UI_Popup& popup, ui::MessageCallback const& callback);
    } const cases[] = {
        {"at a step",
            [](auto& target, auto const& callback) {
                target.NotifyWhenChangedInteractively(callback);
            }},
        {"at the new value",
            [](auto& target, auto const& callback) { target.NotifyWhenChanged(callback); }},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        WaitUntilPopupsReopen();
        ui::MessageCallback const thrower = Callback([] { throw std::runtime_error("Not today"); });
        c.install(*popup, thrower);
        OpenAnd(Press({VK_UP, VK_RETURN}), *popup);
        // Disconnects the throwing callback, which would otherwise still be attached to the same
        // popup in the next case.
        thrower->clear();
        EXPECT_FALSE(popup->GetDownState());
        // Only the last event is compared, since what comes before depends on where the exception
        // struck. A change that had begun must still be closed.
        EXPECT_EQ(PopHeard().back(), "cancel");
    }
}

TEST_P(UI_PopupMenuTest, ThePressThatClosesItDoesNotOpenItAgainHoweverSlowTheOwnerIs)
{
    // The owner spends 1000 units of time inside "cancel", before the popup has finished with the
    // press that closed the menu. If the waiting time counted from before the callback, it would
    // have run out and a second "begin" would follow.
    popup->NotifyWhenChangedInteractively(Callback([&] {
        if (heard.back() == "cancel")
            desk.Advance(1000);
    }));
    OpenAnd(Press({VK_LBUTTON}), *popup);
    EXPECT_EQ(PopHeard(), (Heard{"begin", "cancel"}));
}

// The last item stands for more of them.
TEST_P(UI_PopupMenuTest, OwnersMayOpenTheNextMenuWhenTheyHearTheChoice)
{
    // The using-declaration makes DoPopupMenu callable from the test, which has to open a menu
    // without a click.
    class OpenedPopup : public UI_Popup {
    public:
        using UI_Popup::DoPopupMenu;
    };
    auto const opened = ShowPopup<OpenedPopup>();
    opened->SetShouldUseCustomDrawnMenu(IsDrawn());
    opened->NotifyWhenChanged(Callback([&] {
        // The choice of Fig comes through this callback too; without the check it would open a
        // third menu.
        if (opened->GetValueString() != L"Cherry")
            return;
        opened->SetItems({L"Date", L"Elderberry", L"Fig"});
        opened->SetValue(0);
        opened->DoPopupMenu(Flags<unsigned char>());
    }));
    // The first Up and Return choose Cherry, and the other two choose Fig in the menu opened from
    // within the callback. With the system's menu that second menu runs inside the first choice
    // and takes the remaining queued keys itself.
    OpenAnd(Press({VK_UP, VK_RETURN, VK_UP, VK_RETURN}), *opened);
    EXPECT_EQ(opened->GetValueString(), L"Fig");
    EXPECT_FALSE(opened->GetDownState());
}

TEST_F(UI_PopupTest, OwnersHearOfTheEndOfEachMenuButNotOfAClickThatOnlyClosedIt)
{
    popup->SetPostShowMenuCallback([this](UI_Popup&) { heard.push_back("closed"); });
    // Queued ahead because this test leaves the popup on its blocking menu.
    desk.Later([this] { desk.Press(VK_ESCAPE); });
    Click(*popup);
    EXPECT_EQ(PopHeard(), (Heard{"begin", "cancel", "closed"}));
    desk.Press(VK_LBUTTON); // so soon that it belongs to the end of the menu
    EXPECT_EQ(PopHeard(), Heard());
    popup->DeleteAllItems();
    Click(*popup);
    EXPECT_EQ(PopHeard(), Heard{"closed"}) << "as there is nothing to show";
}

// The click callback runs before the menu opens, so the popup has to look at its own state again
// afterwards. Not even "begin" may be heard.
TEST_F(UI_PopupTest, OpensNothingThatThePressTookAway)
{
    struct {
        char const* name;
        std::function<void()> change;
    } const cases[] = {
        {"disabled", [&] { popup->SetDisabled(true); }},
        {"removed", [&] { content->ChildRemove(popup); }},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        popup->SetOnClickCallback(Callback(c.change));
        Click(*popup);
        EXPECT_EQ(PopHeard(), Heard());
        popup->SetDisabled(false);
    }
}

// They press a popup, and the owner of the field refuses what they typed there by a message.
TEST_F(UI_PopupTest, OpensNothingOverTheFieldToWhichPeopleAreSentBack)
{
    popup->SetShouldUseCustomDrawnMenu(true);
    auto& field = *Show(new UI_TextEdit, {0, 0, 80, 20});
    field.NotifyWhenChanged(Callback([&] {
        // Refuses just this one text, so the later "xy" is accepted without another message.
        if (field.GetValue() != L"x")
            return;
        dialogs::messagebox::ShowNote(manager.GetOSDrawSupplier(), L"", L"Wrong", &window);
        ui::UI_RestoreFocus(field);
    }));
    Click(field);
    desk.Type(L"x");
    // Closes the message, which appears during the next click: the press takes the focus from the
    // field, the field reports "x", and the owner answers with the note.
    desk.Later([&] { desk.Press(VK_RETURN); });
    Click(*popup);
    EXPECT_EQ(PopHeard(), Heard());
    // The "y" lands behind the "x", which proves that the field has the focus and its text again.
    desk.Type(L"y");
    EXPECT_EQ(field.GetValue(), L"xy");
}

// What is typed in one popup decides that the next one is of no use.
TEST_F(UI_PopupTest, AMenuThatCannotOpenLeavesNoChangeBehind)
{
    // A separate set of connections, so that this callback can be dropped halfway through the test
    // while the others stay.
    Connections beginning;
    popup->NotifyWhenChangedInteractively(beginning.Add([&] { popup->SetDisabled(true); }));
    popup->SetPopupType(kPopupType_AllowCustom);
    popup->SetShouldUseCustomDrawnMenu(true);
    // The arrow is clicked because a press on the text of this type starts editing instead of
    // opening the menu.
    Click(*popup, GetArrowOf(*popup));
    EXPECT_EQ(PopHeard(), (Heard{"begin", "cancel"}));

    // Editing sends "begin" as well, so this callback would disable the popup again. That editing
    // can start shows that the cancelled change is not still pending.
    beginning.Clear();
    popup->SetDisabled(false);
    popup->UI_GainKeyboardFocus(ui::kFocusAdvance);
    EXPECT_TRUE(popup->IsEditingInPlace());
}

// The program saves meanwhile.
TEST_F(UI_PopupTest, TheEditingMayEndUnderTheMenu)
{
    popup->SetPopupType(kPopupType_AllowCustom);
    popup->SetWantsKeyboardFocus(false); // then a press on the arrow leaves it to the field
    ClickText(*popup);
    // At this moment the focused leaf is the edit field, so this ends the edit while the menu
    // stays open for the next two steps.
    desk.Later([] { ui::UI_Node::UI_GetKeyboardFocusLeafNode()->UI_LoseKeyboardFocus(); });
    desk.Later([&] { desk.Press(VK_UP); });
    desk.Later([&] { desk.Press(VK_RETURN); });
    Click(*popup, GetArrowOf(*popup));
    // The first "begin" and "finish" belong to the edit; the menu opened within that change and
    // added no "begin". Once the edit is over, the choice needs a change of its own.
    EXPECT_EQ(PopHeard(), (Heard{"begin", "finish", "begin", "changed 2", "continue", "finish"}));
}

TEST_F(UI_PopupTest, ADrawnMenuStaysWhileTheKeyThatOpenedItIsHeld)
{
    popup->SetShouldUseCustomDrawnMenu(true);
    popup->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Hold(VK_SPACE);
    desk.Hold(VK_SPACE); // repeats
    desk.Release(VK_SPACE);
    // A lone "begin" means that the menu is still open: neither the repeat nor the release was
    // taken as a choice or a dismissal.
    EXPECT_EQ(PopHeard(), Heard{"begin"});
}

TEST_F(UI_PopupTest, AMenuThatFindsNoScreenIsNoChoice)
{
    // Moves the window far to the right, beyond the screens, so the menu has no place to appear.
    // The popup must end the change it began.
    window.UI_SetGlobalStructureRect({5000, 0, 400, 300});
    popup->UI_GainKeyboardFocus(ui::kFocusMouse);
    desk.Press(VK_SPACE);
    EXPECT_EQ(PopHeard(), (Heard{"begin", "cancel"}));
    EXPECT_EQ(popup->GetValue(), 0);
}

TEST_F(UI_PopupTest, AClosingMenuLeavesTheFocusToAnotherWindow)
{
    popup->SetShouldUseCustomDrawnMenu(true);
    ui::TestWindow other({500, 500, 100, 100});
    other.UI_Show(true);
    // Showing the other window may have made it active, and the test needs the change of
    // activation to happen while the menu is open.
    window.UI_Activate();
    Click(*popup);
    other.UI_Activate();
    EXPECT_EQ(PopHeard(), (Heard{"begin", "cancel"}));
    EXPECT_EQ(GetActiveWindow(), other.GetPlatformWindow());
    EXPECT_FALSE(popup->UI_HasKeyboardFocus(false));
}

TEST_F(UI_PopupTest, AnEditBeginsWhenTheChangeOfTheMenuIsOver)
{
    popup->SetShouldUseCustomDrawnMenu(true);
    popup->SetPopupType(kPopupType_AllowCustom);
    Click(*popup, GetArrowOf(*popup));
    desk.Press(VK_END);
    desk.Press(VK_RETURN);
    // The second "begin" belongs to the edit that follows the choice and comes after "finish", so
    // the two changes do not overlap. Return then ends the edit, with no "continue" as nothing was
    // typed.
    EXPECT_EQ(PopHeard(), (Heard{"begin", "changed 2", "continue", "finish", "begin"}));
    EXPECT_EQ(popup->GetEditString(), L"Cherry");
    desk.Press(VK_RETURN);
    EXPECT_EQ(PopHeard(), Heard{"finish"});
}

TEST_F(UI_PopupTest, AnOwnerWhoTakesTheFocusFromTheMenuLeavesTheKeysToTheField)
{
    popup->SetShouldUseCustomDrawnMenu(true);
    popup->SetPopupType(kPopupType_AllowCustom);
    Click(*popup, GetArrowOf(*popup));
    popup->UI_GainKeyboardFocus(ui::kFocusAdvance);
    desk.Type(L"x");
    // Taking the focus cancels the menu first, then the edit begins, and the typed letter arrives
    // there as "continue".
    EXPECT_EQ(PopHeard(), (Heard{"begin", "cancel", "begin", "continue"}));
}

// Items

TEST_F(UI_PopupTest, ItemsAreInsertedBeforeOthersAndMarksStay)
{
    popup->SetItems({});
    EXPECT_ANY_THROW(popup->AddItem(L"C", 1));
    EXPECT_EQ(popup->AddItem(L"C", 0), 0);
    EXPECT_EQ(popup->AddItem(L"D"), 1);
    EXPECT_EQ(popup->AddItem(L"A", 0), 2) << "how many there were";
    // Returns the index of the new item, unlike AddItem above: three items were there, yet the
    // result is 1.
    EXPECT_EQ(popup->AddItemWithCustomIcon(L"B", 1), 1);
    // With four items, index 4 is refused; an item for the end is added without an index, as D
    // was.
    EXPECT_ANY_THROW(popup->AddItem(L"E", 4));
    EXPECT_EQ(popup->GetTextItems(), (std::vector<UTF16String>{L"A", L"B", L"C", L"D"}));

    popup->DisableItem(1, true);
    popup->DisableItem(3, true);
    popup->SetValue(2);
    // Removing B moves C from 2 to 1 and D from 3 to 2. The disabled mark moves along with D, but
    // the value becomes -1 instead of following C.
    EXPECT_TRUE(popup->RemoveItem(1));
    EXPECT_FALSE(popup->RemoveItem(3));
    EXPECT_EQ(popup->GetValue(), -1);
    EXPECT_FALSE(popup->IsItemDisabled(1));
    EXPECT_TRUE(popup->IsItemDisabled(2));
    EXPECT_TRUE(popup->IsItemDisabled(3)) << "is not there";
}

// Compares without regard to case and settles for a partial match: "ZZ" finds Zebra with length 1.
// Empty text matches nothing, not even the blank item. The search for the next one starts behind
// the current item, so "a" gives avocado at 2 instead of Apple at 0.
TEST_F(UI_PopupTest, FindsTheLongestBeginning)
{
    popup->SetItems({L"Apple", L"", L"avocado", L"Zebra", L"\u00C9clair"});
    struct {
        wchar_t const* text;
        long long found, next; // with the first item as the current one
        std::size_t length;
    } const cases[] = {
        {L"AV", 2, 2, 2},
        {L"a", 0, 2, 1},
        {L"ZZ", 3, 3, 1},
        {L"x", -1, -1, 0},
        {L"", -1, -1, 0},
        {L"\u00E9c", 4, 4, 2},
    };
    for (auto const& c : cases) {
        // Starts at a wrong value to show that the length is also written, as 0, when nothing is
        // found.
        unsigned long long length = 9;
        EXPECT_EQ(popup->FindStringCaseInsensitive(c.text, length), c.found);
        EXPECT_EQ(length, c.length);
        EXPECT_EQ(popup->FindNextStringCaseInsensitive(c.text, length), c.next);
    }
}

// The search starts behind the current item and wraps: from Apple to Avocado, then back to Apple.
// These choices report only "changed", without a "begin" or "finish" around it.
TEST_F(UI_PopupTest, ALetterChoosesTheNextItemThatBeginsWithIt)
{
    popup->SetKeyboardSearchableWhenNotEditable(true);
    popup->SetItems({L"Apple", L"Avocado", L"Cherry"});
    popup->UI_GainKeyboardFocus(ui::kFocusMouse);
    desk.Press('A');
    EXPECT_EQ(popup->GetValue(), 1);
    desk.Press('A');
    EXPECT_EQ(popup->GetValue(), 0);
    EXPECT_EQ(PopHeard(), (Heard{"changed 1", "changed 0"}));
    // With Control held the letter is a shortcut and must not move on to Cherry.
    desk.Press('C', {VK_CONTROL});
    EXPECT_EQ(popup->GetValue(), 0);
    popup->SetValueUnknown();
    desk.Press('A');
    EXPECT_TRUE(popup->IsValueKnown());
}

// As in names of files from other systems
TEST_F(UI_PopupTest, ALetterFindsItsAccentAlsoWhereThatIsASignOfItsOwn)
{
    // Here the accent is a character of its own, while the typed letter is one character with its
    // accent. Elder, which comes earlier, must not match in its place.
    UTF16String const name = L"E\u0301clair";
    popup->SetKeyboardSearchableWhenNotEditable(true);
    popup->SetItems({L"Apple", L"Elder", name});
    popup->SetValue(0);
    popup->UI_GainKeyboardFocus(ui::kFocusMouse);
    desk.Type(L"\u00E9");
    EXPECT_EQ(popup->GetValue(), 2);

    auto const field = ShowPopup(kPopupType_ExclusiveAndSearchable);
    field->SetItems({L"Apple", L"E\u0301cole", name});
    field->UI_GainKeyboardFocus(ui::kFocusAdvance);
    // Three typed characters cover four in the item, so completing the text cannot rely on equal
    // lengths. The "l" decides between the two names that begin alike.
    desk.Type(L"\u00E9cl");
    EXPECT_EQ(field->GetEditString(), name);
}

TEST_F(UI_PopupTest, AMenuGoesWithTheWindowOfItsPopup)
{
    auto other = std::make_unique<ui::TestWindow>();
    boost::intrusive_ptr<TestContent> panel(new TestContent);
    panel->UI_SetLocalRectF({0, 0, 400, 300});
    panel->UI_Show(true);
    other->ChildPushBack(panel);
    other->UI_Show(true);
    other->UI_Activate();
    popup->SetShouldUseCustomDrawnMenu(true);
    panel->ChildPushBack(popup);
    Click(*popup);
    // Held by a counted pointer so that the menu window can still be asked after its popup is
    // gone.
    boost::intrusive_ptr<ui::OS_Window> const menu(
        ui::OS_Window::UI_FindWindowFromID("UI_IconFlyoutMenu"));
    ASSERT_TRUE(menu && menu->UI_IsShown());
    // The test's own references go first; then destroying the window also destroys the popup, with
    // its menu still open.
    popup = nullptr;
    panel = nullptr;
    other = nullptr;
    EXPECT_FALSE(menu->UI_IsShown());
}

// Keys and wheel

TEST_F(UI_PopupTest, StepsPastItemsThatCannotBeChosen)
{
    popup->SetItems({L"A", L"B", L"off", L"", L"C", L"skipped"});
    popup->DisableItem(2, true);
    popup->SetItemIncrementable(5, false);
    popup->UI_GainKeyboardFocus(ui::kFocusMouse);
    struct {
        int key;
        long long from, to;
    } const cases[] = {
        {VK_DOWN, 0, 1}, {VK_DOWN, 1, 4}, {VK_DOWN, 4, 4}, {VK_UP, 4, 1}, {VK_UP, 0, 0},
        {VK_HOME, 4, 0}, {VK_PRIOR, 4, 0}, {VK_END, 0, 4}, {VK_NEXT, 1, 4}, {VK_LEFT, 1, 1},
        {VK_END, -1, 4}, {VK_HOME, -1, 0}, {VK_UP, -1, 0}, {VK_DOWN, -1, 0},
        {VK_DOWN, 100, 0}, // the list was longer
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(testing::Message() << "key " << c.key << " from " << c.from);
        popup->SetValue(c.from);
        // Drops whatever setting the start value caused, so the comparison below covers the key
        // alone.
        PopHeard();
        desk.Press(c.key);
        EXPECT_EQ(popup->GetValue(), c.to);
        EXPECT_EQ(PopHeard(),
            c.from == c.to
                ? Heard()
                : Heard({"begin", "changed " + std::to_string(c.to), "continue", "finish"}));
    }
}

TEST_F(UI_PopupTest, TheWheelStepsUnlessItIsThePages)
{
    MoveTo(*popup, {5, 5});
    desk.Wheel(-2);
    // Two notches down move two items, from 0 to 2, and one notch up goes back to 1.
    EXPECT_EQ(popup->GetValue(), 2);
    desk.Wheel(1);
    EXPECT_EQ(popup->GetValue(), 1);
    popup->SetAllowMouseScroll(false);
    desk.Wheel(1);
    EXPECT_EQ(popup->GetValue(), 1);
}

// Size and accessibility

TEST_F(UI_PopupTest, IsAsWideAsItsItemsNeedItAndNoNarrowerThanItIs)
{
    auto const measure = [](UI_Popup& target) {
        orrivan::extents_t extents;
        target.measure(extents);
        return extents.width();
    };
    // Made narrower than its items need, so that they decide the measured width and not the
    // present size.
    popup->UI_SetLocalRectF({0, 0, 10, 22});
    Long32 const needed = measure(*popup);
    boost::intrusive_ptr<UI_Popup> const field(new UI_Popup(kPopupType_AllowCustom));
    field->SetItems(popup->GetItems());
    EXPECT_EQ(measure(*field), needed - 3) << "outside a window";

    for (auto const& wide : {popup, field}) {
        wide->UI_SetLocalRectF({0, 0, 300, 22});
        // The present width of 300 exceeds what the items need and is kept, until the maximum
        // brings it down to 200.
        EXPECT_EQ(measure(*wide), 300);
        wide->SetPopupMaximumWidth(200);
        EXPECT_EQ(measure(*wide), 200);
    }
    popup->UI_SetLocalRectF({0, 0, 10, 22});
    popup->AddItem(L"A longer name than before");
    EXPECT_GT(measure(*popup), needed);
}

TEST_F(UI_PopupTest, NeedsNoRoomForTextsThatOnlyTheMenuShows)
{
    // The list owns both controls through counted pointers, so they live for the whole loop
    // without belonging to a window.
    for (boost::intrusive_ptr<UI_Popup> const& silent :
        std::initializer_list<boost::intrusive_ptr<UI_Popup>>{
            new UI_PopupButton, new UI_PicturePopup}) {
        silent->UI_SetLocalRectF({0, 0, 22, 22});
        silent->SetItems({L"The name of a command that only its menu shows"});
        orrivan::extents_t extents;
        silent->measure(extents);
        EXPECT_EQ(extents.width(), 22);
    }
}

TEST_F(UI_PopupTest, ShowsTheNewNameOfItsItem)
{
    auto const before = GetPicture();
    popup->SetItemString(0, L"Renamed");
    auto const renamed = GetPicture();
    EXPECT_NE(renamed, before);
    // The current index stays 0 and now refers to the inserted item, so the picture has to change
    // again.
    popup->AddItem(L"Inserted", 0);
    EXPECT_NE(GetPicture(), renamed);
}

// Hosts write over an item, such as "Custom", until people or they choose it again.
TEST_F(UI_PopupTest, ATextGivesWayToTheItemBeneathIt)
{
    for (long long const item : {0, -1}) {
        popup->SetValue(item);
        auto const before = GetPicture();
        popup->SetValueString(L"Custom", /*lookUp=*/false);
        EXPECT_TRUE(GetPicture() != before);
        // The same number is set a second time, so SetValue must not take an equal value for
        // nothing to do, or the written text would stay.
        popup->SetValue(item);
        EXPECT_TRUE(GetPicture() == before);
    }
}

TEST_F(UI_PopupTest, ShowsItsNewLookAtOnce)
{
    // Goes in at index 0 and so becomes the item shown; its colour gives the icon column something
    // to draw.
    popup->AddItem(L"Red", drawbot::ColorRGBA(1, 0, 0, 1), 0);
    void (*const changes[])(UI_Popup&) = {
        [](auto& changed) { changed.SetIconColumnWidth(30); },
        [](auto& changed) { changed.SetArrowWidth(30); },
        [](auto& changed) { changed.SetArrowDirectionRight(true); },
        [](auto& changed) { changed.SetPopupType(kPopupType_AllowCustom); },
    };
    // The changes add up on one popup, and none of them is followed by a request to redraw. The
    // pointer difference names the failing one by its index.
    for (auto const& change : changes) {
        change(*popup);
        EXPECT_TRUE(IsUpToDate()) << &change - changes;
    }
}

TEST_F(UI_PopupTest, ADarkPanelHasLightIcons)
{
    popup->AddItem(L"Play", UTF16String(L"SP_Play_Xs_N"));
    popup->SetValue(3);
    DarkenPanel();
    UTF8String icon;
    popup->GetValueIcon(icon);
    EXPECT_EQ(icon, "SP_Play_Xs_N_D");
}

TEST_F(UI_PopupTest, AssistiveProgramsSeeAndChooseItems)
{
    popup->SetItems({L"Apple", L"", L"Apple", L"off"});
    popup->DisableItem(3, true);
    ULong32 count = 0;
    popup->Acc_GetChildCount(count);
    // The blank item is left out, so children 0, 1 and 2 stand for items 0, 2 and 3. Disabled
    // items do count, though they refuse to be selected.
    EXPECT_EQ(count, 3u);

    accessibility::AccessibleObject* items[3] = {};
    for (ULong32 i = 0; i < 3; ++i)
        ASSERT_TRUE(popup->Acc_GetChildFromIndex(i, &items[i]));
    accessibility::AccessibleObject* again = nullptr;
    popup->Acc_GetChildFromIndex(1, &again);
    // Asking twice yields the same object, so an assistive program can recognise an item by its
    // identity.
    EXPECT_EQ(again, items[1]);
    EXPECT_FALSE(popup->Acc_GetChildFromIndex(3, &again));

    Flags<ULong32> const choose(accessibility::kAccSelectTakeSelection);
    EXPECT_TRUE(items[1]->Acc_Select(choose));
    EXPECT_FALSE(items[2]->Acc_Select(choose));
    EXPECT_EQ(popup->GetValue(), 2);
    EXPECT_EQ(PopHeard(), Heard{"changed 2"});
    for (int i = 0; i < 3; ++i) {
        bool selected = false;
        items[i]->Acc_IsSelected(selected);
        EXPECT_EQ(selected, i == 1);
    }
}

TEST_F(UI_PopupTest, ThePictureLosesItsArrowWithTheDivider)
{
    auto const picture = ShowPopup<UI_PicturePopup>();
    auto const before = GetPicture();
    picture->SetDrawPopupArrow(true);
    EXPECT_NE(GetPicture(), before);
    picture->SetDrawDivider(false);
    // Equal to the picture from before the arrow was switched on: without the divider the arrow is
    // not drawn, even though it is still asked for.
    EXPECT_EQ(GetPicture(), before);
}

TEST_F(UI_PopupTest, OnlyWhoShowsTheIconOfTheItemAsksForIt)
{
    // The fourth item, at index 3, gets a custom icon and becomes current; running the desk then
    // lets the popup draw. Only whether it asked matters, as the number of drawings may vary.
    auto const hasAsked = [&](boost::intrusive_ptr<UI_Popup> const& asking) {
        int asked = 0;
        asking->AddItemWithCustomIcon(L"Star");
        asking->SetValue(3);
        asking->SetCustomIconMenuItemImageFunction(
            Callback([&](UI_PictureSupplyMessage*, Long32) { ++asked; }));
        desk.Run();
        content->ChildRemove(asking);
        return asked > 0;
    };
    EXPECT_TRUE(hasAsked(ShowPopup()));
    EXPECT_FALSE(hasAsked(ShowPopup<UI_PicturePopup>()));
    EXPECT_FALSE(hasAsked(ShowPopup<UI_PopupButton>()));
}

} // namespace zylui::controls
