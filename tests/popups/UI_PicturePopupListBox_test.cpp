/*
 * Drives a picture popup and its list with a simulated mouse, keyboard and clock, and compares the
 * messages its owner hears with the expected ones. Every test starts from the fixture's popup with
 * four rows, the third of them a divider. PopHeard hands over what was heard so far and starts
 * afresh, so each comparison covers just the steps since the last one. After a list has closed,
 * tests that click to open it again first call WaitUntilPopupsReopen.
 */
#include "zylui/popups/UI_PicturePopupListBox.h"

#include "support/PopupTest.h"

namespace zylui::controls {

class UI_PicturePopupListBoxTest : public PopupTest {
protected:
    using Popup = UI_PicturePopupListBox;

    // Replaces whatever items ShowPopup gave by rows that are in the list alone, so the popup has
    // to take its values from row numbers. An empty text makes a divider.
    boost::intrusive_ptr<Popup> ShowListPopup(std::vector<UTF16String> const& rows)
    {
        auto const made = ShowPopup<Popup>();
        made->DeleteAllItems();
        for (auto const& row : rows)
            made->GetPopupList()->AppendItem(row);
        return made;
    }
    // Needs an open list: the window is looked up by its ID and used at once, and the lookup gives
    // null when no list is up.
    RectT<Long32> GetPlace() const
    {
        return ui::OS_Window::UI_FindWindowFromID("UI_ListBoxPicturePopupWindow")
            ->UI_GetGlobalStructureRect();
    }
    void ClickRow(unsigned long long index) { Click(*popup->GetPopupList()->GetItem(index)); }

    boost::intrusive_ptr<Popup> popup = ShowListPopup({L"North", L"South", L"", L"West"});
};

TEST_F(UI_PicturePopupListBoxTest, TellsItsOwnerOfEachWayToChooseAndToLeave)
{
    struct {
        char const* name;
        std::function<void()> act;
        long long value;
        Heard heard;
    } const cases[] = {
        {"a click on a row", [&] { ClickRow(1); }, 1, {"begin", "continue", "changed 1", "finish"}},
        {"keys and Enter",
            [&] {
                // From no selection, End goes to the last row, West, which is number 3 because the
                // divider counts as a row.
                desk.Press(VK_END);
                desk.Press(VK_RETURN);
            },
            3, {"begin", "continue", "changed 3", "finish"}},
        {"the mouse and Enter",
            [&] {
                MoveTo(*popup->GetPopupList()->GetItem(1), {5, 5});
                desk.Press(VK_RETURN);
            },
            1, {"begin", "continue", "changed 1", "finish"}},
        {"keys and Escape",
            [&] {
                desk.Press(VK_DOWN);
                desk.Press(VK_ESCAPE);
            },
            -1, {"begin", "continue", "cancel"}},
        {"a click elsewhere",
            [&] {
                desk.Click({300, 250});
            },
            -1, {"begin", "cancel"}},
        {"a click on the popup", [&] { Click(*popup); }, -1, {"begin", "cancel"}},
        {"another program", [&] { desk.SwitchAway(); }, -1, {"begin", "cancel"}},
        {"its own end", [&] { popup->HidePopup(); }, -1, {"begin", "cancel"}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // The cases share one popup, so the row and value of the case before must go first; -1
        // stands for no choice.
        popup->GetPopupList()->DeselectAllItems();
        popup->SetValue(-1);
        WaitUntilPopupsReopen();
        Click(*popup);
        EXPECT_TRUE(popup->IsPopupUp());
        EXPECT_EQ(GetActiveWindow(), window.GetPlatformWindow());
        c.act();
        EXPECT_FALSE(popup->IsPopupUp());
        EXPECT_FALSE(popup->GetDownState());
        EXPECT_EQ(popup->GetValue(), c.value);
        EXPECT_EQ(PopHeard(), c.heard);
        desk.SwitchBack();
    }
}

TEST_F(UI_PicturePopupListBoxTest, AClickElsewhereLeavesTheNextOpeningAlone)
{
    Click(*popup);
    desk.Click({300, 250});
    WaitUntilPopupsReopen();
    Click(*popup);
    EXPECT_TRUE(popup->IsPopupUp());
    ClickRow(2);
    EXPECT_TRUE(popup->IsPopupUp()) << "a divider is no choice";
}

TEST_F(UI_PicturePopupListBoxTest, TheWheelStepsOverWhatCannotBeChosen)
{
    MoveTo(*popup, {5, 5});
    // Traced from no choice: one notch down gives 0, and up from there finds nothing. Two notches
    // down go over 1 and the divider to 3 with a single change; up from 3 skips the divider again
    // and lands on 1.
    struct {
        int wheel;
        Heard heard;
    } const steps[] = {
        {-1, {"begin", "changed 0", "continue", "finish"}},
        {1, {}},
        {-2, {"begin", "changed 3", "continue", "finish"}},
        {-1, {}},
        {1, {"begin", "changed 1", "continue", "finish"}},
    };
    for (auto const& step : steps) {
        desk.Wheel(step.wheel);
        EXPECT_EQ(PopHeard(), step.heard) << &step - steps;
    }
    popup->SetValue(3);
    desk.Wheel(1);
    EXPECT_EQ(popup->GetValue(), 1) << "from where the owner went";
    Click(*popup);
    popup->SetValue(3); // also under the open list
    popup->HidePopup();
    desk.Wheel(1);
    // From 3 the step goes over the divider to 1. Had the wheel still counted from the 1 of
    // before, it would end at 0.
    EXPECT_EQ(popup->GetValue(), 1);
    PopHeard();
    popup->SetDisabled(true);
    desk.Wheel(1);
    EXPECT_EQ(PopHeard(), Heard());
}

TEST_F(UI_PicturePopupListBoxTest, HasNoValueWhenItsOwnerTakesItAway)
{
    popup->SetValue(3);
    popup->SetValueUnknown();
    Click(*popup);
    popup->HidePopup();
    EXPECT_TRUE(popup->IsValueUnknown()) << "after a mere look";
    popup->SetValue(3);
    popup->SetValue(-1);
    EXPECT_EQ(popup->GetValue(), -1);
}

TEST_F(UI_PicturePopupListBoxTest, AChoiceStaysThoughItsOwnerMakesThePanelAnewForIt)
{
    // The continue comes before the change, so the popup is already out of the panel when its
    // value is told. The fixture's pointer keeps it alive until the finish.
    popup->NotifyWhenChangedInteractively(
        Callback([&](UI_InteractiveControlChangedMessage* message) {
            if (message->GetChangeMessage() == message->kContinueChange)
                content->ChildRemove(popup);
        }));
    Click(*popup);
    ClickRow(1);
    EXPECT_EQ(popup->GetValue(), 1);
    EXPECT_EQ(PopHeard(), (Heard{"begin", "continue", "changed 1", "finish"}));
}

TEST_F(UI_PicturePopupListBoxTest, HidesByItselfUnlessPeopleAreAtWork)
{
    popup->ShowPopup(/*autoHide=*/true, /*forceUpdate=*/false);
    desk.Advance(2900);
    EXPECT_TRUE(popup->IsPopupUp());
    desk.Advance(200);
    EXPECT_FALSE(popup->IsPopupUp());

    popup->ShowPopup(true, false);
    MoveTo(*popup->GetPopupList()->GetItem(0), {5, 5});
    // The mouse over a row stops the timer, so even 10000 passes without closing the list.
    EXPECT_FALSE(popup->IsTimerInstalled());
    desk.Advance(10000);
    EXPECT_TRUE(popup->IsPopupUp());
    ClickRow(0);
    desk.Advance(10000);
    EXPECT_FALSE(popup->IsPopupUp());
}

TEST_F(UI_PicturePopupListBoxTest, FitsTheWindowToTheRows)
{
    popup->SetPopupWidth(120);
    popup->ShowPopup(false, false);
    // Given as left, top, width and height. A text row adds 14, as 70 for five rows shows, and a
    // single row takes 18, so the divider accounts for 10: 18 + 14 + 14 + 10 = 56.
    EXPECT_EQ(GetPlace(), (RectT<Long32>(100, 72, 120, 56)));
    popup->GetPopupList()->AppendItem(L"A much longer text than fits into this list");
    popup->SetUseRecommendedPopupSize(true);
    popup->SetShowPopupAbove(true);
    popup->ShowPopup(false, false);
    EXPECT_GT(GetPlace().Width(), 200);
    EXPECT_EQ(GetPlace().Height(), 70);
    EXPECT_EQ(GetPlace().Top(), 72) << "there is no room above";
    popup->GetPopupList()->ClearItems();
    popup->ShowPopup(false, false);
    EXPECT_FALSE(popup->IsPopupUp());
}

TEST_F(UI_PicturePopupListBoxTest, OpensForItsOwnerWherePeopleCouldNotOpenIt)
{
    popup->UI_Show(false); // beside a field without a picture
    popup->ShowPopup(false, false);
    EXPECT_TRUE(popup->IsPopupUp());

    boost::intrusive_ptr<Popup> const outside(new Popup);
    // The empty list ends the call before a window is needed; with a row, a popup outside any
    // window throws.
    EXPECT_NO_THROW(outside->ShowPopup(false, false)) << "with nothing to show";
    outside->GetPopupList()->AppendItem(L"North");
    EXPECT_ANY_THROW(outside->ShowPopup(false, false));
}

TEST_F(UI_PicturePopupListBoxTest, GrowsUnderTheMouseWithItsRows)
{
    Click(*popup);
    popup->GetPopupList()->AppendItem(L"East");
    MoveTo(*popup->GetPopupList()->GetItem(0), {5, 5});
    // No new call to ShowPopup is needed: the fifth row takes the height from 56 to 70 by itself.
    EXPECT_EQ(GetPlace().Height(), 70);
}

TEST_F(UI_PicturePopupListBoxTest, AsksItsOwnerToFillTheList)
{
    popup->SetPreShowMenuCallback([](UI_Popup& owner) {
        auto const list = static_cast<UI_PicturePopupListBox&>(owner).GetPopupList();
        list->ClearItems();
        list->AppendItem(L"New");
    });
    popup->ShowPopup(false, /*forceUpdate=*/false);
    EXPECT_EQ(popup->GetPopupList()->CountItems(), 4u);
    popup->ShowPopup(false, /*forceUpdate=*/true);
    EXPECT_EQ(GetPlace().Height(), 18);
}

TEST_F(UI_PicturePopupListBoxTest, OwnersMayRemoveItAtEachStep)
{
    for (char const* const step : {"begin", "continue", "changed", "finish", "cancel"}) {
        SCOPED_TRACE(step);
        popup = ShowListPopup({L"North", L"South"});
        auto const removeAt = [&, step] {
            // Compares only the beginning, so that "changed" meets "changed 1" as well. Setting
            // popup to null gives up the fixture's reference too, while the popup is still in the
            // middle of telling.
            if (popup && heard.back().rfind(step, 0) == 0) {
                content->ChildRemove(popup);
                popup = nullptr;
            }
        };
        popup->NotifyWhenChangedInteractively(Callback(removeAt));
        popup->NotifyWhenChanged(Callback(removeAt));
        popup->ShowPopup(true, false);
        desk.Advance(1);
        // ShowPopup opened the list without a click, so the focus for the keys has to be given
        // here, unless the popup has gone since "begin".
        if (popup)
            popup->UI_GainKeyboardFocus(ui::kFocusMouse);
        desk.Press(VK_DOWN);
        desk.Press(step == std::string("cancel") ? VK_ESCAPE : VK_RETURN);
        EXPECT_EQ(popup, nullptr);
        EXPECT_EQ(ui::OS_Window::UI_FindWindowFromID("UI_ListBoxPicturePopupWindow"), nullptr);
    }
}

} // namespace zylui::controls
