/*
 * Exercises UI_ListBox as its users and owners meet it: selection by mouse and keys, check boxes,
 * layout, scrolling, painting, owners who change the list from within its callbacks, and what
 * assistive programs are told. ShowList makes a list of rows and writes the selection to heard
 * when the list reports it; PopHeard hands that over and starts afresh, so the order and number of
 * reports count too. Layout and painting wait until somebody looks or the desk runs, hence the
 * calls of desk.Run() before checks. A list of 104 by 104 has 100 by 100 inside its frame of 2.
 */
#include "zylui/lists/UI_ListBox.h"

#include "support/ControlTest.h"
#include "support/PaintAgain.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/platform/accessibility/oleacc.h"
#include "zylui/popups/UI_PopupListBox.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/UI_ToolTipManager.h"

#include <random>

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

class UI_ListBoxTest : public ControlTest {
protected:
    // Writes the selection down whenever the list reports it.
    boost::intrusive_ptr<UI_ListBox> ShowList(std::initializer_list<wchar_t const*> texts,
        bool showCheckbox = false, bool trackHighlight = false)
    {
        // Five rows of 20 fit inside without a scroll bar; with a sixth the bar takes 13 of the
        // width.
        auto const list =
            Show(new UI_ListBox(/*horizontal=*/false, showCheckbox, trackHighlight, /*wrap=*/false),
                {10, 10, 104, 104});
        list->Init();
        list->SetRowHeight(20);
        for (wchar_t const* const text : texts)
            list->AppendItem(text);
        // Installed after the items, so that filling the list is not heard. The list holds the
        // callback, hence the plain pointer; a counted one would let the list keep itself alive.
        list->SetItemSelectedCallback(
            Callback([this, list = list.get()](auto) { heard.push_back(GetSelection(*list)); }));
        return list;
    }

    // Joins the selected places in the order the list gives them, such as "1 3"; an empty
    // selection reads "none".
    static std::string GetSelection(UI_ListBox const& list)
    {
        std::string text;
        for (auto const place : list.GetSelectedItems())
            text += (text.empty() ? "" : " ") + std::to_string(place);
        return text.empty() ? "none" : text;
    }

    // Clicks at 30, to the right of a check box, so that the click selects and does not tick.
    void ClickItem(UI_ListBox const& list, unsigned long long place)
    {
        Click(*list.GetItem(place), {30, 5});
    }
    void ClickItem(UI_ListBox const& list, unsigned long long place, int heldKey)
    {
        desk.Hold(heldKey);
        ClickItem(list, place);
        desk.Release(heldKey);
    }

    // For the layout, without texts
    static UI_ListBox::ItemSet MakeItems(int count, PointT<float> size)
    {
        // Without Init the items have no label. Their size is what the layout goes by: the height
        // in a single column, the width in a single row, and both when the list wraps.
        UI_ListBox::ItemSet items;
        for (int i = 0; i < count; ++i) {
            items.push_back(new UI_ListBoxItem(/*hasCheckbox=*/false));
            items.back()->UI_SetLocalRectF({{0, 0}, size});
        }
        return items;
    }

    // A field of the system in the item
    static boost::intrusive_ptr<UI_TextEdit> AddField(UI_ListBoxItem& item)
    {
        // The field comes with a platform window of its own, so that window has to be moved and
        // cut along with the row.
        boost::intrusive_ptr<UI_TextEdit> const field(new UI_TextEdit);
        field->UI_SetLocalRectF({0, 0, 60, 20});
        field->UI_Show(true);
        item.ChildPushBack(field);
        return field;
    }
    // What the windows around it leave of it. Out of sight it ends above where it begins.
    static RECT GetShownBounds(UI_TextEdit const& field)
    {
        HWND native = nullptr;
        field.Acc_GetPlatformWindow(native);
        RECT bounds = {};
        GetWindowRect(native, &bounds);
        // Climbs from parent to parent and keeps what lies inside all of them, for top and bottom
        // only. A field from 150 to 170 in a window that ends at 114 comes out as 150 to 114,
        // which reads as out of sight.
        for (RECT around; (native = GetParent(native)) && GetWindowRect(native, &around);) {
            bounds.top = std::max(bounds.top, around.top);
            bounds.bottom = std::min(bounds.bottom, around.bottom);
        }
        return bounds;
    }
};

} // namespace

TEST_F(UI_ListBoxTest, ClicksSelectOneItemOrMore)
{
    auto const list = ShowList({L"A", L"B", L"C", L"D", L""});
    ClickItem(*list, 1);
    // Without multiple selection Control replaces the selection like a plain click. On the
    // selected item it would leave nothing, so the first item that can be selected takes over: 0,
    // or 1 while 0 is not selectable.
    ClickItem(*list, 2, VK_CONTROL); // no more than one
    EXPECT_THAT(PopHeard(), ElementsAre("1", "2"));
    ClickItem(*list, 2, VK_CONTROL); // at least one
    EXPECT_THAT(PopHeard(), ElementsAre("0"));
    list->GetItem(0)->SetSelectable(false);
    ClickItem(*list, 2);
    ClickItem(*list, 2, VK_CONTROL);
    EXPECT_THAT(PopHeard(), ElementsAre("2", "1"));
    list->GetItem(0)->SetSelectable(true);
    Click(*list->GetItem(4)); // a divider
    EXPECT_THAT(PopHeard(), IsEmpty());

    list->SetSupportMultipleSelections(true);
    // From 1, Shift selects up to 3, Control takes out 2 and then adds 0, and a plain click leaves
    // 2 alone selected.
    ClickItem(*list, 1);
    ClickItem(*list, 3, VK_SHIFT);
    ClickItem(*list, 2, VK_CONTROL);
    ClickItem(*list, 0, VK_CONTROL);
    ClickItem(*list, 2);
    EXPECT_THAT(PopHeard(), ElementsAre("1", "1 2 3", "1 3", "0 1 3", "2"));
    for (unsigned long long i = 0; i < 4; ++i)
        EXPECT_EQ(list->GetItem(i)->IsSelected(), i == 2);

    list->AppendItem(L"E");
    // The range runs from item 2, clicked last, to 5 and leaves out 4, which has no text.
    ClickItem(*list, 5, VK_SHIFT); // across the divider
    EXPECT_THAT(PopHeard(), ElementsAre("2 3 5"));
}

// An owner may select items without the list.
TEST_F(UI_ListBoxTest, AClickLeavesNothingElseSelected)
{
    auto const list = ShowList({L"A", L"B", L"C"});
    auto const added = list->CreateItem(L"D");
    // Set on the item itself, so no request goes through the list; a click on another item still
    // has to clear it.
    added->SetSelected(true);
    list->AppendItem(added);
    ClickItem(*list, 0);
    EXPECT_FALSE(added->IsSelected());

    list->GetItem(2)->SetSelected(true);
    ClickItem(*list, 1);
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(list->GetItem(i)->IsSelected(), i == 1);
}

// Only the rows in sight hear that they moved.
TEST_F(UI_ListBoxTest, FieldsStayInTheirRows)
{
    auto const list = ShowList({});
    auto const items = MakeItems(50, {100, 20});
    std::vector<boost::intrusive_ptr<UI_TextEdit>> fields;
    for (auto const& item : items)
        fields.push_back(AddField(*item));
    list->AppendItemSet(items);
    auto const view = list->GetScrollView();
    // In the same coordinates as the bounds that GetWindowRect gives for the fields.
    RectT<float> const shown = view->UI_LocalToGlobalF(view->GetViewableRectF());
    // Jumps down, moves by one row, goes to the end and comes back, so that rows enter and leave
    // the view on either side.
    for (std::size_t const place : {0, 30, 31, 49, 3, 0}) {
        SCOPED_TRACE(place);
        view->ScrollIntoView(items[place]->UI_GetLocalRectF(true), /*updateNow=*/false);
        desk.Run();
        for (auto const& field : fields) {
            auto const bounds = GetShownBounds(*field);
            auto const wanted = field->UI_LocalToGlobalF(field->UI_GetLocalRectF(false));
            // A row that the edge cuts counts as in sight. Its field must then begin at the edge
            // of the view, give or take 5.
            bool const isInSight = wanted.Bottom() > shown.Top() && wanted.Top() < shown.Bottom();
            EXPECT_EQ(bounds.top < bounds.bottom, isInSight) << wanted.Top();
            if (isInSight) {
                EXPECT_NEAR(float(bounds.top), std::max(wanted.Top(), shown.Top()), 5);
            }
        }
    }
}

// It has no place among the others before somebody looks at the list.
TEST_F(UI_ListBoxTest, TheFieldOfANewRowLeavesWithTheList)
{
    auto const panel = Show(new ui::UI_SubView, {0, 0, 300, 300});
    auto const list = ShowList({});
    // ShowList puts the list into content, but here it has to be inside the panel that moves.
    content->ChildRemove(list);
    panel->ChildPushBack(list);
    list->AppendItemSet(MakeItems(20, {100, 20}));
    desk.Run();
    auto const item = MakeItems(1, {100, 20}).front();
    auto const field = AddField(*item);
    // Comes after the desk has run, so the new row has not been laid out yet when the panel moves
    // and takes the list out of sight.
    list->InsertItem(15, item);
    panel->UI_SetLocalOrigin({0, 400});
    desk.Run();
    auto const bounds = GetShownBounds(*field);
    EXPECT_GE(bounds.top, bounds.bottom);
}

TEST_F(UI_ListBoxTest, TwoListsMayKeepTheirSelectionAlike)
{
    auto const list = ShowList({L"A", L"B"});
    auto const other = ShowList({L"A", L"B"});
    // Each list selects in the other what it reports. Selecting 1 in the first makes the second
    // report and select 1 in the first again, which must end there, as that item is selected
    // already. The limit of ten keeps a failure from recursing without end.
    auto const follow = [this](UI_ListBox& leader, UI_ListBox& follower) {
        leader.SetItemSelectedCallback(Callback([&](auto) {
            heard.push_back(GetSelection(leader));
            ASSERT_LT(heard.size(), 10u);
            follower.SelectItem(*leader.GetSelectedItems().begin(), true, true);
        }));
    };
    follow(*list, *other);
    follow(*other, *list);
    list->SelectItem(1, /*replace=*/true, /*select=*/true);
    EXPECT_EQ(GetSelection(*other), "1");
    EXPECT_THAT(PopHeard(), ElementsAre("1", "1"));
}

TEST_F(UI_ListBoxTest, AClickOnEmptySpaceMaySelectNothing)
{
    auto const list = ShowList({L"A", L"B"});
    // Two rows end at 40, so 90 is below them. The click gives the list the focus but changes no
    // selection.
    Click(*list, {50, 90});
    EXPECT_THAT(PopHeard(), IsEmpty());
    EXPECT_TRUE(list->UI_HasKeyboardFocus(false));

    list->SelectItem(1, /*replace=*/true, /*select=*/true);
    // Being allowed to select nothing is not enough for such a click to clear the selection; the
    // "1" heard next comes from SelectItem.
    list->SetSupportNoneSelected(true);
    Click(*list, {50, 90});
    EXPECT_THAT(PopHeard(), ElementsAre("1"));
    list->SetSupportDeselectAllOnEmptyListClick(true);
    Click(*list, {50, 90});
    EXPECT_THAT(PopHeard(), ElementsAre("1", "none")); // once for each item
}

// The press ends the search, and its owner fills the list once more.
TEST_F(UI_ListBoxTest, AClickChoosesFromTheResultsOfASearch)
{
    auto const search = Show(new UI_TextEdit, {150, 10, 100, 20});
    auto const list = ShowList({L"Amber", L"Black", L"Blue"});
    std::vector<UTF16String> names{L"Amber", L"Black", L"Blue"};
    // Fills from the current text, with new items each time. The capital B finds Black and Blue
    // but not Amber, since find minds the case.
    auto const fill = [&] {
        list->ClearItems();
        for (UTF16String const& name : names) {
            if (name.find(search->GetValue()) != UTF16String::npos)
                list->AppendItem(name);
        }
    };
    search->NotifyWhenChangedInteractively(Callback(fill));
    // A press in the list takes the focus from the field, which then reports its change, so the
    // list is refilled between the press and the selection. The same names come back, and item 1
    // of the new ones has to be selected.
    search->NotifyWhenChanged(Callback(fill));
    auto const searchFor = [&](wchar_t const* text) {
        Click(*search, {10, 10});
        search->SelectAll();
        desk.Type(text);
    };

    searchFor(L"B");
    ClickItem(*list, 1);
    EXPECT_THAT(heard, ElementsAre("1"));

    // What people pressed has gone, and they did not choose what came in its place.
    searchFor(L"l");
    // Now the refill puts Glow where Black was pressed. It contains the l, so there is an item at
    // place 0, but heard must not grow.
    search->NotifyWhenChanged(Callback([&] {
        names = {L"Glow"};
        fill();
    }));
    ClickItem(*list, 0);
    EXPECT_THAT(heard, ElementsAre("1"));
}

TEST_F(UI_ListBoxTest, AListMaySelectOnTheRelease)
{
    auto const list = ShowList({L"A", L"B"});
    list->SetSelectableOnMouseUp(true);
    list->SetItemHandledMouseEventCallback(Callback([this](ui::MouseEvent const& event) {
        if (event.IsAction(ui::PointerEvent::kActionDown))
            heard.push_back("press");
        if (event.IsAction(ui::PointerEvent::kActionUp))
            heard.push_back("release");
    }));
    // With this setting the selection is reported at the press and again at the release, both
    // times before the owner hears of the mouse event.
    ClickItem(*list, 1);
    EXPECT_THAT(PopHeard(), ElementsAre("1", "press", "1", "release"));
}

TEST_F(UI_ListBoxTest, KeysMoveTheSelection)
{
    struct {
        char const* name;
        int key;
        std::initializer_list<int> heldKeys;
        int start; // -1: nothing is selected
        // The one report that the key must cause, or null if it must cause none.
        char const* selected;
    } const cases[] = {
        {"down passes a disabled item", VK_DOWN, {}, 1, "3"},
        {"right is down", VK_RIGHT, {}, 3, "4"},
        {"down on the last item reports it again", VK_DOWN, {}, 4, "4"},
        {"down without a selection begins at the top", VK_DOWN, {}, -1, "1"},
        {"up passes a disabled item", VK_UP, {}, 3, "1"},
        {"left is up", VK_LEFT, {}, 4, "3"},
        {"up has nothing above the first item", VK_UP, {}, 1, nullptr},
        {"up without a selection begins at the end", VK_UP, {}, -1, "4"},
        {"home", VK_HOME, {}, 4, "1"},
        {"end", VK_END, {}, 1, "4"},
        {"the end on the keypad", VK_NUMPAD1, {}, 1, "4"},
        {"a letter", 'B', {}, 1, "3"},
        {"the same letter again", 'B', {}, 3, "4"},
        {"and around", 'B', {}, 4, "3"},
        {"a capital letter", 'A', {VK_SHIFT}, 4, "1"},
        {"the only item with the letter", 'A', {}, 1, nullptr},
        {"a shortcut", 'B', {VK_CONTROL}, 1, nullptr},
        {"a mnemonic", 'B', {VK_MENU}, 1, nullptr},
        {"shift leaves the arrows alone", VK_DOWN, {VK_SHIFT}, 1, nullptr},
    };
    // Item 0 has no text and 2 gets disabled, so keys can reach 1, 3 and 4. From 1, B therefore
    // finds banana at 3, whose small letter does not matter, then Berry at 4, then 3 again.
    auto const list = ShowList({L"", L"Apple", L"Blueberry", L"banana", L"Berry"});
    list->GetItem(2)->UI_SetDisabled(true);
    list->SetSupportNoneSelected(true);
    ASSERT_TRUE(list->UI_GainKeyboardFocus(ui::kFocusRestored));
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        list->DeselectAllItems();
        if (c.start >= 0)
            list->SelectItem(static_cast<unsigned long long>(c.start), true, true);
        // Setting up the start is heard as well, so it is forgotten before the key that counts.
        heard.clear();
        desk.Press(c.key, c.heldKeys);
        if (c.selected)
            EXPECT_THAT(PopHeard(), ElementsAre(c.selected));
        else
            EXPECT_THAT(PopHeard(), IsEmpty());
    }

    list->SetSelectWithKeyboard(false);
    desk.Press('A');
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(UI_ListBoxTest, LettersFindItemsInAllAlphabets)
{
    auto const list = ShowList({L"A", L"\u0444\u0438\u043b\u044c\u043c"});
    // The event has the capital letter as its character and 'A' as its key. Going by the key would
    // find item 0, so the character has to decide, without regard to case.
    ui::KeyboardEvent const key(ui::KeyboardEvent::kActionKeyDown, L'\u0424', 'A',
        Flags<unsigned char>(), /*repeat=*/false, {}); // as a Russian keyboard sends it
    EXPECT_TRUE(list->UI_DoKeyboardEvent(list.get(), key));
    EXPECT_THAT(PopHeard(), ElementsAre("1"));
}

TEST_F(UI_ListBoxTest, ADisabledListLeavesKeysToOthers)
{
    auto const list = ShowList({L"A", L"B"});
    ui::KeyboardEvent const key(ui::KeyboardEvent::kActionKeyDown, 0, -VK_DOWN,
        Flags<unsigned char>(), /*repeat=*/false, {});
    // The first round selects the top item and answers true. The disabled list answers false, so
    // the host can pass the key on, and it reports nothing.
    for (bool const disabled : {false, true}) {
        list->SetDisabled(disabled);
        EXPECT_EQ(list->UI_DoKeyboardEvent(list.get(), key), !disabled); // as hosts hand them on
    }
    EXPECT_THAT(PopHeard(), ElementsAre("0"));
}

TEST_F(UI_ListBoxTest, TabGoesFromListToList)
{
    auto const first = ShowList({L"A", L"B"}, /*showCheckbox=*/true);
    auto const second = ShowList({L"C", L"D"});
    // ShowList puts both lists in the same place, so the first has to move before it can be
    // clicked.
    first->UI_SetLocalRectF({200, 10, 104, 104});
    ClickItem(*first, 1);
    // One Tab leaves the whole list, although its items have check boxes. On the way back the
    // first list goes on from item 1, where it was left, so Up selects 0.
    desk.Press(VK_TAB);
    EXPECT_TRUE(second->UI_HasKeyboardFocus(false));
    desk.Press(VK_DOWN);
    desk.Press(VK_TAB, {VK_SHIFT});
    EXPECT_TRUE(first->UI_HasKeyboardFocus(false));
    desk.Press(VK_UP);
    EXPECT_THAT(PopHeard(), ElementsAre("1", "0", "0"));
}

TEST_F(UI_ListBoxTest, ABoxIsTickedByClickAndBySpace)
{
    auto const list = ShowList({L"A", L"B"}, /*showCheckbox=*/true);
    list->GetItem(1)->SetRequestCheckboxNotify(Callback(
        [this](CheckboxValue value) { heard.push_back("value " + std::to_string(value)); }));
    EXPECT_EQ(list->GetCheckboxState(1), kCheckboxOff);
    // On the box: the row is selected first, and then the box tells its new value. Space switches
    // the box of the selected item without another report of the selection.
    Click(*list->GetItem(1), {10, 8});
    EXPECT_THAT(PopHeard(), ElementsAre("1", "value 1"));
    desk.Press(VK_SPACE);
    EXPECT_THAT(PopHeard(), ElementsAre("value 0"));
    list->GetItem(1)->UI_SetDisabled(true);
    desk.Press(VK_SPACE);
    EXPECT_EQ(list->GetCheckboxState(1), kCheckboxOff);
    list->RemoveItem(0);
    // The largest index, which wraps to 0 if one is added to it, must be refused like others
    // outside the list.
    EXPECT_THROW(list->GetCheckboxState(std::size_t(-1)), std::out_of_range);
}

// The row comes into view, but not before they let go.
TEST_F(UI_ListBoxTest, ABoxStaysUnderTheMouseWhilePeoplePressIt)
{
    for (bool const isFilledAgain : {false, true}) {
        SCOPED_TRACE(isFilledAgain);
        auto const texts = {L"A", L"B", L"C", L"D", L"E", L"F"};
        auto const list = ShowList(texts, /*showCheckbox=*/true);
        auto const getTop = [&] { return list->GetScrollView()->GetViewedContentRectF().Top(); };
        // Six rows need 120 and the view has 100, so it can scroll by 20. Asking for 10 to 110
        // stops halfway and cuts the first row in the middle.
        list->GetScrollView()->ScrollIntoView({0, 10, 1, 100}, /*updateNow=*/true);
        ASSERT_EQ(getTop(), 10);
        if (isFilledAgain)
            list->SetItemSelectedCallback(Callback([&] {
                // Taken out first, since the SelectItem below would call it again.
                list->SetItemSelectedCallback(nullptr);
                list->ClearItems();
                for (auto const* const text : texts)
                    list->AppendItem(text);
                list->SelectItem(0, /*replace=*/true, /*select=*/true);
            }));
        // At 11 in the row the mouse is 1 below the upper edge of the view. Were the row to come
        // into view at the press, the box would move down by 10 under the mouse and the release
        // would miss it.
        MoveTo(*list->GetItem(0), {8, 11});
        desk.Hold(VK_LBUTTON);
        EXPECT_EQ(getTop(), 10);
        desk.Release(VK_LBUTTON);
        // After a refill this is the box of a new item in the old place, and the release must tick
        // it all the same.
        EXPECT_EQ(list->GetCheckboxState(0), kCheckboxOn);
        EXPECT_EQ(getTop(), 0);
        content->ChildRemove(list);
    }
}

// As a button in the last row, which the edge cuts
TEST_F(UI_ListBoxTest, AnyControlStaysUnderTheMouseWhilePeoplePressIt)
{
    auto const list = ShowList({L"A", L"B", L"C", L"D", L"E", L"F"});
    // With rows of 40 the third spans 80 to 120 and is cut at 100, while the button at its top
    // ends at 95 and can be pressed.
    list->SetRowHeight(40);
    auto const last = list->GetItem(2); // of those in view
    Add<UI_TextButton>(*last, {50, 0, 40, 15})->NotifyWhenChanged(OnMessage("pressed"));
    list->GetScrollView()->ScrollIntoView({0, 0, 1, 1}, /*updateNow=*/true);
    Click(*last, {60, 5});
    EXPECT_THAT(PopHeard(), ElementsAre("2", "pressed"));
    // Selecting the row by way of its button leaves the view alone, even after the release. A
    // click on the text then does bring the row into view.
    EXPECT_EQ(list->GetScrollView()->GetViewedContentRectF().Top(), 0);
    Click(*last, {10, 5}); // on its text
    EXPECT_GT(list->GetScrollView()->GetViewedContentRectF().Top(), 0);
}

TEST_F(UI_ListBoxTest, APressEndsWhenTheOwnerHidesTheList)
{
    auto const list = ShowList({L"A", L"B"}, /*showCheckbox=*/true);
    // Runs at the press, before the release that would tick the box. Once the list is hidden, the
    // box must stay off and the focus must not remain in the list.
    list->SetItemSelectedCallback(Callback([&](auto) { list->UI_Show(false); }));
    Click(*list->GetItem(1), {8, 10}); // on its box
    EXPECT_EQ(list->GetCheckboxState(1), kCheckboxOff);
    EXPECT_FALSE(list->UI_HasKeyboardFocus(/*leafOnly=*/false));
}

// As in a list that drops down. In others it is for the dialog around them.
TEST_F(UI_ListBoxTest, EnterTakesWhatIsUnderTheMouseAfterTheWheel)
{
    boost::intrusive_ptr<UI_PopupListBox> const popup(new UI_PopupListBox(100, 100));
    auto const list = Show(popup->GetPopupList().get(), {10, 10, 104, 104});
    list->SetRowHeight(20);
    list->SetItemSelectedCallback(
        Callback([this, list = list.get()](auto) { heard.push_back(GetSelection(*list)); }));
    for (int i = 0; i < 30; ++i)
        list->AppendItem(std::to_wstring(i));
    list->UI_GainKeyboardFocus(ui::kFocusRestored);
    float before = 0;
    for (auto const& [turns, pause] : {std::pair(-1, 0), std::pair(1, 1000)}) {
        SCOPED_TRACE(pause);
        // Takes two moves, because in the second round the mouse already rests at the target and
        // one would be no movement.
        MoveTo(*list, {30, 20});
        MoveTo(*list, {30, 52});
        desk.Wheel(turns);
        desk.Advance(pause);
        float const scrolled = list->GetScrollView()->GetViewedContentRectF().Top();
        // Compares with the offset of the round before and stores the new one, so a wheel that
        // does not scroll fails here rather than below.
        ASSERT_NE(scrolled, std::exchange(before, scrolled));
        desk.Press(VK_RETURN);
        // The mouse at 52 is 50 below the top of the view. At an offset of 60, for example, (60 +
        // 50) / 20 is cut to item 5.
        EXPECT_THAT(PopHeard(), ElementsAre(std::to_string(int((scrolled + 50) / 20))));
    }
}

class CountingItem : public UI_ListBoxItem {
public:
    using UI_ListBoxItem::UI_ListBoxItem;
    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        ++painted;
        UI_ListBoxItem::UI_Draw(drawbot);
    }
    mutable int painted = 0;
};

TEST_F(UI_ListBoxTest, ANewLookIsPaintedOnce)
{
    auto const list = ShowList({}, /*showCheckbox=*/false, /*trackHighlight=*/true);
    boost::intrusive_ptr<CountingItem> const item(new CountingItem(/*hasCheckbox=*/false));
    item->UI_SetLocalRectF({0, 0, 100, 20});
    item->Init(L"A");
    list->AppendItem(item);
    desk.Run();
    // Leaves out the first painting, so what is counted is the highlight, which must not paint the
    // item twice.
    item->painted = 0;
    MoveTo(*item, {30, 10});
    desk.Run();
    EXPECT_EQ(item->painted, 1);
}

// Such as a panel that cuts its content to round corners and has a badge over it
TEST_F(UI_ListBoxTest, ItsPanelMayDrawAsItLikesWhileItScrolls)
{
    // Draws under, around and over its content: a ground, round corners cut by a clip, and a badge
    // on top. Scrolling by shifting the pixels already on the screen would drag badge and corners
    // along, so the picture is checked after each turn of the wheel.
    class Card : public ui::UI_SubView {
        void UI_Draw(drawbot::Drawbot* drawbot) const override
        {
            utils::DrawRect(drawbot, UI_GetLocalRectF(false), {0.2f, 0.5f, 0.9f, 1});
            {
                // Restores the surface at the end of the block, so the clip does not reach the
                // badge that follows.
                drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
                drawbot::PathP corners(drawbot->GetSupplier());
                utils::FormRoundedRect(corners, UI_GetLocalRectF(false), 16);
                drawbot->GetSurface()->Clip(corners, drawbot::kFillWinding);
                UI_SubView::UI_Draw(drawbot);
            }
            utils::DrawRect(drawbot, {20, 40, 20, 20}, {1, 0, 0, 1});
        }
    };
    for (float const place : {10.f, 10.5f}) { // between pixels, too
        auto const card = Show(new Card, {place, place, 120, 110});
        auto const list = Add<UI_ListBox>(*card, {0, 0, 120, 110}, false, false, false, false);
        list->Init();
        for (int i = 0; i < 30; ++i)
            list->AppendItem(L"Clip");
        MoveTo(*list, {60, 60});
        for (int const way : {-1, 1}) {
            desk.Run();
            desk.Wheel(way);
            EXPECT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow())) << place << " " << way;
        }
        content->ChildRemove(card);
    }
}

// Vietnamese capitals and Arabic vowels reach out of their rows.
TEST_F(UI_ListBoxTest, AccentsStayWholeWhenTheRowBesideThemIsPainted)
{
    for (float const scale : {1.f, 1.25f, 1.5f}) {
        manager.SetScaleMatrix({{0, 0}, {scale, scale}});
        for (wchar_t const* const text :
            {L"\x1EBE\x1EA8", L"\x0627\x0644\x0652\x0643\x0650\x062A"}) {
            auto const list = Show(new UI_ListBox(/*horizontal=*/false, /*showCheckbox=*/false,
                                       /*trackHighlight=*/true, /*wrap=*/false),
                {10, 10, 150, 120});
            list->Init();
            for (int i = 0; i < 8; ++i)
                list->AppendItem(text);
            for (unsigned i = 0; i < 5; ++i) {
                // Moves the highlight down row by row. The row left and the row reached change
                // their look, and the marks that reach into them from their neighbors must not be
                // cut off.
                MoveTo(*list->GetItem(i), {40, 5});
                EXPECT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow()))
                    << scale << " " << i;
            }
            content->ChildRemove(list);
        }
    }
}

TEST_F(UI_ListBoxTest, ItsScrollBarFollowsAnItemThatGoesAlsoWhereNothingElseHasRoom)
{
    auto const list = ShowList({L"One", L"Two", L"Three", L"Four"});
    // Inside the frame 10 is left, less than the 13 of a scroll bar, so the bar leaves no width
    // for rows. It must still be painted anew as their number changes.
    list->UI_SetLocalRectF({10, 10, 14, 60});
    desk.Run();
    while (list->CountItems() > 0) {
        list->RemoveItem(0);
        EXPECT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow())) << list->CountItems();
    }
}

TEST_F(UI_ListBoxTest, SomethingMayScrollItWhileTheWindowIsPainted)
{
    class Follower : public ui::UI_SubView {
    public:
        void UI_Draw(drawbot::Drawbot*) const override
        {
            // Swaps the function for an empty one before it runs, so it acts once even if it leads
            // to another painting.
            std::exchange(follow, [] {})();
        }
        mutable std::function<void()> follow = [] {};
    };
    auto const follower = Show(new Follower, {200, 10, 20, 20});
    auto const list = ShowList({L"A", L"B", L"C", L"D", L"E", L"F", L"G", L"H", L"I"});
    // Asks for more than there is: nine rows of 20 reach just 80 beyond the view.
    list->GetScrollView()->OffsetScroll({0, 200}, nullptr, nullptr, /*updateNow=*/false);
    desk.Run();
    follower->follow = [&] {
        list->GetScrollView()->OffsetScroll({0, -20}, nullptr, nullptr, /*updateNow=*/false);
    };
    // Brings the follower into the next painting, and it then scrolls the list in the midst of
    // that.
    follower->UI_InvalidateAll();
    list->GetItem(2)->SetSelected(true);
    EXPECT_TRUE(IsUpToDate());
}

TEST_F(UI_ListBoxTest, TheItemUnderTheMouseIsHighlighted)
{
    auto const list = ShowList({L"A", L"B"}, /*showCheckbox=*/false, /*trackHighlight=*/true);
    // Records both highlights at the time of the call. "01" thus shows that the old item is off
    // and the new one on by then, and that a move from row to row is told once.
    list->SetItemHighlightedCallback(Callback([this, &list] {
        heard.push_back(std::to_string(list->GetItem(0)->IsHighlighted())
            + std::to_string(list->GetItem(1)->IsHighlighted()));
    }));
    MoveTo(*list->GetItem(0), {30, 5});
    MoveTo(*list->GetItem(1), {30, 5});
    EXPECT_THAT(PopHeard(), ElementsAre("10", "01"));
    // From here on the mouse leaves in three ways: onto empty space in the list, onto the page,
    // and out of the window.
    MoveTo(*list, {50, 90});
    EXPECT_FALSE(list->GetItem(1)->IsHighlighted());
    MoveTo(*list->GetItem(1), {30, 5});
    MoveTo(*content, {300, 200});
    EXPECT_FALSE(list->GetItem(1)->IsHighlighted());
    MoveTo(*list->GetItem(1), {30, 5});
    desk.MoveTo({900, 500}); // out of the window
    EXPECT_FALSE(list->GetItem(1)->IsHighlighted());
}

// Such as the whole name, which is cut there
TEST_F(UI_ListBoxTest, TheTipOfAnItemAlsoShowsOnItsText)
{
    auto const list = ShowList({L"Interview"}, /*showCheckbox=*/true);
    for (bool const isSetFirst : {true, false}) {
        UI_ListBox::ItemP const item(new UI_ListBoxItem(/*hasCheckbox=*/true));
        item->UI_SetLocalRectF({0, 0, 100, 20});
        // The text may come before the tip or after it, and the tip has to work on the text either
        // way.
        if (!isSetFirst)
            item->Init(L"Credits");
        item->UI_SetToolTip(L"Credits, second version");
        if (isSetFirst)
            item->Init(L"Credits");
        list->AppendItem(item);
        for (float const x : {30.f, 90.f}) { // on the text and behind it
            // Lets the tip of the round before go, so that the wait starts anew.
            MoveTo(*content, {300, 200});
            desk.Advance(1000);
            MoveTo(*item, {x, 10});
            ui::UI_Node* const leaf = ui::UI_Node::UI_GetMouseOverLeafNode();
            // Looks right after the move, when no tip may show yet, and again after a second of
            // rest.
            for (bool const rests : {false, true}) {
                desk.Advance(rests ? 1000 : 0);
                EXPECT_EQ(manager.GetToolTipManager()->OwnerOfDisplayedTip(leaf), rests) << x;
            }
        }
    }
}

TEST_F(UI_ListBoxTest, TheSelectionFollowsItsItems)
{
    auto const list = ShowList({L"A", L"B", L"C", L"D"});
    list->SetSupportMultipleSelections(true);
    list->SelectItem(1, /*replace=*/true, /*select=*/true);
    list->SelectItem(3, /*replace=*/false, /*select=*/true);
    heard.clear();
    // Drops B from the selection and moves D from 3 to 2. The insertions that follow add 1 and
    // then 2, which gives 5. None of this is a choice of the user, so nothing is reported.
    list->RemoveItem(1);
    EXPECT_EQ(GetSelection(*list), "2");
    EXPECT_EQ(list->InsertItem(0, L"E"), std::pair(true, 0ULL));
    list->InsertItemSet(1, MakeItems(2, {10, 10}));
    EXPECT_EQ(GetSelection(*list), "5");
    EXPECT_EQ(list->AppendItem(L"F"), std::pair(true, 6ULL));
    EXPECT_THAT(PopHeard(), IsEmpty());

    // So does the place from which keys go on.
    desk.Press(VK_TAB);
    // From 5, Down goes to the last item, 6. When that one is removed, the next Down ends at the
    // new last item, 5.
    desk.Press(VK_DOWN);
    EXPECT_THAT(PopHeard(), ElementsAre("6"));
    list->RemoveItem(6);
    desk.Press(VK_DOWN); // at the new end
    EXPECT_THAT(PopHeard(), ElementsAre("5"));
    list->SelectItem(2, /*replace=*/true, /*select=*/true);
    // With item 2 gone, Down has to select the one that moved into its place, not the one after
    // it.
    list->RemoveItem(2);
    heard.clear();
    desk.Press(VK_DOWN);
    EXPECT_THAT(PopHeard(), ElementsAre("2"));

    // The items go, but the list keeps the keyboard focus.
    list->ClearItems();
    EXPECT_EQ(GetSelection(*list), "none");
    EXPECT_EQ(list->CountItems(), 0u);
    EXPECT_TRUE(list->UI_HasKeyboardFocus(true));
}

// Owners keep the items, and put back those that fit a search.
TEST_F(UI_ListBoxTest, ItemsComeBackUnselected)
{
    auto const list = ShowList({}, /*showCheckbox=*/false, /*trackHighlight=*/true);
    auto const item = list->CreateItem(L"A");
    for (bool const all : {true, false}) {
        list->AppendItem(item);
        ClickItem(*list, 0);
        EXPECT_TRUE(item->IsSelected() && item->IsHighlighted());
        // Although it can no longer be selected, the item has to lose its selection and highlight
        // as it goes; otherwise both would return with it.
        item->SetSelectable(false); // it may have become a heading
        all ? list->ClearItems() : list->RemoveItem(0);
        EXPECT_FALSE(item->IsSelected() || item->IsHighlighted());
        item->SetSelectable(true);
        // Takes the mouse off the row, so the click of the next round has to highlight the item
        // anew.
        MoveTo(*list, {50, 90});
        desk.Advance(1000);
    }
}

TEST_F(UI_ListBoxTest, TheMouseFindsItemsThatCameBetweenOthers)
{
    auto const list = ShowList({L"A", L"B"});
    list->InsertItem(0, L"C");
    UI_ListBox::ItemSet items = MakeItems(2, {100, 20});
    // The order is now C, A, the two new ones, B. A click must find the item that is at that place
    // now, not the one from before the insertions.
    list->InsertItemSet(2, items);
    for (unsigned long long place = 0; place < list->CountItems(); ++place) {
        ClickItem(*list, place);
        EXPECT_EQ(GetSelection(*list), std::to_string(place));
    }
}

TEST_F(UI_ListBoxTest, AnItemIsInOneList)
{
    auto const list = ShowList({L"A", L"B"});
    auto const other = ShowList({L"C"});
    auto const moved = list->GetItem(0);
    // Inserting takes the item out of its old list first. The same holds within one list: moving
    // it from 0 to behind C keeps the count at 2 and gives it place 1, not 2.
    EXPECT_EQ(other->InsertItem(0, moved), std::pair(true, 0ULL));
    EXPECT_EQ(list->CountItems(), 1u);
    EXPECT_EQ(other->AppendItem(moved), std::pair(true, 1ULL)); // within a list, too
    EXPECT_EQ(other->GetItem(1), moved);
    EXPECT_EQ(other->CountItems(), 2u);
}

TEST_F(UI_ListBoxTest, ItemsFillTheListInFourWays)
{
    // A scroll bar takes 13, which turns 100 into 87. Sixteen items, five to a column, need four
    // columns of 30, more than 100, so the bar appears. Its 87 leave room for four to a column,
    // and the last item lands in the fourth column and row, at (90, 60).
    struct {
        char const* name;
        bool horizontal;
        bool wrap;
        int count;
        RectT<float> first, last;
        PointT<float> content;
    } const cases[] = {
        {"vertical", false, false, 3, {0, 0, 100, 20}, {0, 40, 100, 20}, {10, 60}},
        {"beside a scroll bar", false, false, 6, {0, 0, 87, 20}, {0, 100, 87, 20}, {10, 120}},
        {"horizontal", true, false, 3, {0, 0, 30, 100}, {60, 0, 30, 100}, {90, 10}},
        {"above a scroll bar", true, false, 4, {0, 0, 30, 87}, {90, 0, 30, 87}, {120, 10}},
        {"columns", false, true, 6, {0, 0, 30, 20}, {30, 0, 30, 20}, {60, 100}},
        {"columns above a scroll bar", false, true, 16, {0, 0, 30, 20}, {90, 60, 30, 20},
            {120, 87}},
        {"lines", true, true, 4, {0, 0, 30, 20}, {0, 20, 30, 20}, {100, 40}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const list =
            Show(new UI_ListBox(c.horizontal, false, false, c.wrap), {10, 10, 104, 104});
        // Before Init the list takes no items and answers with false and the largest 32-bit value
        // as the place.
        EXPECT_EQ(list->AppendItem(L"too early"), std::pair(false, 0xFFFFFFFFULL));
        list->Init();
        auto const items = MakeItems(c.count, {30, 20});
        // The same items go in again one by one, with the frames that the first round gave them,
        // and have to end in the same places.
        for (bool const together : {true, false}) {
            list->ClearItems();
            if (together)
                list->AppendItemSet(items);
            else
                std::for_each(
                    items.begin(), items.end(), [&](auto& item) { list->AppendItem(item); });
            EXPECT_EQ(list->GetScrollView()->GetContentRectF().GetSize(), c.content);
            EXPECT_EQ(items.front()->UI_GetLocalRectF(true), c.first);
            EXPECT_EQ(items.back()->UI_GetLocalRectF(true), c.last);
        }
    }
}

TEST_F(UI_ListBoxTest, ColumnsHaveRoomForTheirWidestItem)
{
    for (bool const horizontal : {false, true}) {
        auto const list =
            Show(new UI_ListBox(horizontal, false, false, /*wrap=*/true), {10, 10, 104, 104});
        list->Init();
        // Three items of 30 fit into 100. The first column is as wide as its widest item, which
        // puts item 3 at 50; the second needs 30, so the content ends at 80. The horizontal list
        // is the same with the sides swapped.
        for (float const size : {30.f, 50.f, 30.f, 20.f, 30.f, 30.f}) {
            boost::intrusive_ptr<UI_ListBoxItem> const item(new UI_ListBoxItem(false));
            item->UI_SetLocalRectF(
                horizontal ? RectT<float>(0, 0, 30, size) : RectT<float>(0, 0, size, 30));
            list->AppendItem(item);
        }
        RectT<float> const next = list->GetItem(3)->UI_GetLocalRectF(true);
        EXPECT_EQ(horizontal ? next.Top() : next.Left(), 50);
        RectT<float> const all = list->GetScrollView()->GetContentRectF();
        EXPECT_EQ(horizontal ? all.Height() : all.Width(), 80);
    }
}

TEST_F(UI_ListBoxTest, TheArrowsOfAScrollBarMoveByARow)
{
    for (bool const horizontal : {false, true}) {
        for (bool const wrap : {false, true}) {
            SCOPED_TRACE(std::to_string(horizontal) + std::to_string(wrap));
            auto const list =
                Show(new UI_ListBox(horizontal, false, false, wrap), {10, 10, 104, 104});
            list->Init();
            list->SetRowHeight(20);
            list->AppendItemSet(MakeItems(50, {30, 20}));
            UI_ScrollView& view = *list->GetScrollView();
            // A single row and a list in columns scroll sideways; a single column and a list in
            // lines scroll down.
            bool const sideways = horizontal != wrap;
            UI_ScrollBar const& bar = sideways ? *view.GetScrollBarX() : *view.GetScrollBarY();
            // Five in from the far corner of the bar, on the arrow that moves on. The step is the
            // row height of 20 in both directions, though the items were made 30 wide.
            Click(bar, bar.UI_GetLocalRectF(false).GetSize() - PointT<float>(5, 5));
            RectT<float> const viewed = view.GetViewedContentRectF();
            EXPECT_EQ(viewed.GetOrigin(), sideways ? PointT<float>(20, 0) : PointT<float>(0, 20));
        }
    }
}

TEST_F(UI_ListBoxTest, TheScrollBarGoesWhenAllIconsFitWithoutIt)
{
    for (bool const horizontal : {false, true}) {
        SCOPED_TRACE(horizontal);
        auto const list = Show(new UI_ListBox(horizontal, false, false, /*wrap=*/true),
            horizontal ? RectT<float>(10, 10, 104, 204) : RectT<float>(10, 10, 204, 104));
        list->Init();
        list->AppendItemSet(
            MakeItems(50, horizontal ? PointT<float>(20, 50) : PointT<float>(50, 20)));
        desk.Run();
        // Twenty icons of 50 by 20 fill 200 by 100 exactly, in four columns of five. Beside the
        // bar, four to a column would make five columns, too wide again. The list has to try
        // without the bar, or the bar would stay for its own sake.
        while (list->CountItems() > 20)
            list->RemoveItem(20);
        desk.Run();
        UI_ScrollView const& view = *list->GetScrollView();
        EXPECT_EQ(view.GetViewableRectF(), view.UI_GetLocalRectF(false));
    }
}

TEST_F(UI_ListBoxTest, WhatChangesIsPaintedOnce)
{
    struct PaintedList : UI_ListBox {
        PaintedList()
            : UI_ListBox(false, false, false, false)
        {
        }
        void UI_Draw(drawbot::Drawbot* drawbot) const override
        {
            ++paintings;
            UI_ListBox::UI_Draw(drawbot);
        }
        mutable int paintings = 0;
    };
    auto const list = Show(new PaintedList, {10, 10, 104, 104});
    list->Init();
    std::function<void()> const changes[] = {
        [&] {
            list->AppendItemSet(MakeItems(9, {50, 20}));
        },
        [&] { list->InsertItem(0, L"new"); },
        [&] { list->RemoveItem(0); },
        [&] {
            list->GetItem(0)->UI_SetLocalRectF({0, 0, 50, 30});
        },
    };
    for (auto const& change : changes) {
        desk.Run();
        // Forgets earlier paintings, so that whatever one change sets off has to come together in
        // a single one.
        list->paintings = 0;
        change();
        desk.Run();
        EXPECT_EQ(list->paintings, 1) << &change - changes;
    }
}

TEST_F(UI_ListBoxTest, AllItemsAreLaidOutTogether)
{
    class CountingList : public UI_ListBox {
    public:
        CountingList()
            : UI_ListBox(false, false, false, false)
        {
        }
        void LayoutItems() override
        {
            ++layouts;
            UI_ListBox::LayoutItems();
        }
        int layouts = 0;
    };
    auto const list = Show(new CountingList, {10, 10, 104, 104});
    list->Init();
    // Neither this nor SetRowHeight lays anything out yet. Asking for the frame of item 99 does,
    // once for both, and setting the same row height again adds no layout.
    list->AppendItemSet(MakeItems(100, {30, 20}));
    list->SetRowHeight(24);
    EXPECT_EQ(list->GetItem(99)->UI_GetLocalRectF(true), RectT<float>(0, 99 * 24, 87, 24));
    list->SetRowHeight(24);
    EXPECT_EQ(list->layouts, 1);

    for (unsigned i = 0; i < 100; ++i) {
        list->AppendItem(L"one by one");
        // GetItem and a tip must not cause a layout, or filling a list this way would take one per
        // item.
        list->GetItem(100 + i)->UI_SetToolTip(L"a tip", 0);
    }
    EXPECT_EQ(list->GetScrollView()->GetContentRectF().Height(), 200 * 24);
    EXPECT_EQ(list->layouts, 2);
    // Takes out three items and adds one in each round, so 200 become 100, with one layout for all
    // of it.
    for (int i = 0; i < 50; ++i) {
        list->RemoveItem(list->CountItems() - 1);
        list->RemoveItem(0);
        list->RemoveItem(0);
        list->InsertItem(0, L"the latest first");
    }
    desk.Run();
    EXPECT_EQ(list->GetScrollView()->GetContentRectF().Height(), 100 * 24);
    EXPECT_EQ(list->layouts, 3);
    for (unsigned i = 0; i < 100; ++i) {
        auto const item = list->GetItem(i);
        // Frames are read between the changes here, and still the count of layouts may grow by
        // just one.
        item->UI_SetLocalRectF(item->UI_GetLocalRectF(true).SetHeight(30));
    }
    desk.Run();
    EXPECT_EQ(list->GetScrollView()->GetContentRectF().Height(), 100 * 30);
    EXPECT_EQ(list->layouts, 4);

    list->UI_Show(false);
    // Resized while hidden. When it shows again the items must have the new width, 110 inside less
    // the 13 of the bar.
    list->UI_SetLocalRectF({10, 10, 114, 104});
    list->UI_Show(true);
    desk.Run();
    EXPECT_EQ(list->GetItem(0)->UI_GetLocalRectF(true).Width(), 97);
}

TEST_F(UI_ListBoxTest, WhoLooksFindsEachItemInItsPlace)
{
    auto const list = ShowList({L"A"});
    // The fixed seed gives the same sequence in each run, so the round named in a message can be
    // reached again.
    std::mt19937 random(1);
    auto const getAny = [&] { return random() % list->CountItems(); };
    auto const newItems = [] { return MakeItems(2, {30, 20}); };
    auto const resize = [&](ui::UI_SubView& view, float height) {
        view.UI_SetLocalRectF({10, 10, 100.f + random() % 50, height});
    };
    // Up to 30 items the removal gets an index that no item has, so the list does not run empty
    // and getAny has something to divide by.
    std::function<void()> const changes[] = {
        [&] { list->InsertItem(getAny(), L"new"); },
        [&] { list->InsertItemSet(ULong32(getAny()), newItems()); },
        [&] { list->RemoveItem(list->CountItems() > 30 ? getAny() : list->CountItems()); },
        [&] { resize(*list->GetItem(getAny()), 10.f + random() % 20); },
        [&] { resize(*list, 104); },
    };
    for (int round = 0; round < 1000; ++round) {
        changes[random() % std::size(changes)]();
        // Looks about half the time, so that several changes can pile up before a layout has to
        // account for them.
        if (random() % 2)
            continue;
        auto const last = getAny();
        // Read before the heights above are summed up, so the first look after the changes already
        // has to be right.
        float const top = list->GetItem(last)->UI_GetLocalRectF(true).Top();
        float above = 0;
        for (unsigned i = 0; i < last; ++i)
            above += list->GetItem(i)->UI_GetLocalRectF(false).Height();
        ASSERT_EQ(top, above) << round;
        // Of the rounds that look, just those divisible by ten go on to scroll and compare the
        // picture.
        if (round % 10)
            continue;
        auto const view = list->GetScrollView();
        resize(*list, 104);
        view->ScrollIntoView({0, top, 1, 10}, /*updateNow=*/false);
        // Items from MakeItems have no label. That of the others has to reach the edge of the
        // view, so it must follow the layout, too.
        if (auto const label = list->GetItem(last)->GetItemLabel()) {
            ASSERT_EQ(label->UI_GetLocalRectF(true).Right(), view->GetViewableRectF().Width());
        }
        ASSERT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow())) << round;
    }
}

// Owners hear that an edit ended when its item goes.
TEST_F(UI_ListBoxTest, OwnersMayResizeTheListWhileItemsGo)
{
    std::function<void(UI_ListBox&)> const ways[] = {
        [](UI_ListBox& list) { list.RemoveItem(2); },
        [](UI_ListBox& list) { list.ClearItems(); },
    };
    for (auto const& takeOut : ways) {
        auto const list = ShowList({L"A", L"B", L"C"});
        auto const field = AddField(*list->GetItem(2));
        Click(*field);
        desk.Type(L"x");
        int resized = 0;
        // Taking the item out ends the edit in its field, so this runs while the list is still
        // removing, and makes it 80 wide inside.
        field->NotifyWhenChanged(Callback([&] {
            list->UI_SetLocalRectF({10, 10, 84, 104});
            ++resized;
        }));
        takeOut(*list);
        EXPECT_EQ(resized, 1);
        // The new item lands at 40 after RemoveItem, behind two others, and at 0 after ClearItems,
        // in both cases with the new width.
        auto const place = list->AppendItem(L"D").second;
        EXPECT_EQ(list->GetItem(place)->UI_GetLocalRectF(true),
            RectT<float>(0, float(place) * 20, 80, 20));
        content->ChildRemove(list);
    }
}

// Such as an empty item to type the next one into
TEST_F(UI_ListBoxTest, ItemsMayComeWhileOneGoes)
{
    for (unsigned const place : {0, 1, 2, 3}) {
        SCOPED_TRACE(place);
        auto const list = ShowList({L"A", L"B", L"C", L"D"});
        auto const field = AddField(*list->GetItem(0));
        Click(*field);
        desk.Type(L"x");
        // Runs in the midst of RemoveItem(0) and adds an item at the front, between others or at
        // the end. Four items must remain in each case.
        field->NotifyWhenChanged(Callback([&] { list->InsertItem(place, L"new"); }));
        list->RemoveItem(0);
        ASSERT_EQ(list->CountItems(), 4);
        for (unsigned i = 0; i < 4; ++i) {
            // The place that the mouse finds, the place in the selection and the index of the node
            // have to agree.
            ClickItem(*list, i);
            EXPECT_EQ(GetSelection(*list), std::to_string(i));
            EXPECT_EQ(list->GetItem(i)->UI_GetIndex(), i);
        }
        content->ChildRemove(list);
    }
}

TEST_F(UI_ListBoxTest, OwnersMayAnswerWhenAnItemGrows)
{
    struct {
        char const* name;
        std::function<void(UI_ListBox&)> answer;
    } const cases[] = {
        {"others grow, too",
            [](UI_ListBox& list) {
                for (unsigned i = 0; i < 2; ++i)
                    list.GetItem(i)->UI_SetLocalRectF({0, 0, 100, 30});
            }},
        {"the list becomes as high as its items",
            [](UI_ListBox& list) {
                list.UI_SetLocalRectF({10, 10, 104, list.GetMaxSize().Height()});
            }},
        {"others come",
            [](UI_ListBox& list) {
                list.InsertItemSet(0, MakeItems(2, {30, 20}));
            }},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        auto const list = ShowList({L"A", L"B"});
        desk.Run();
        // Wider than a row, so the layout must change its size and thereby calls the owner while
        // it is still at work.
        auto const item = MakeItems(1, {200, 20}).front();
        bool hasAnswered = false;
        item->UI_InstallSizeChangedNotifyFunction(Callback([&] {
            // Answers the first time only, since the answer may change the size of this item
            // again.
            if (!std::exchange(hasAnswered, true))
                each.answer(*list);
        }));
        list->AppendItem(item);
        desk.Run();
        EXPECT_TRUE(hasAnswered);
        float top = 0;
        // Rows have to follow each other without gap or overlap, and the content has to end with
        // the last one.
        for (unsigned i = 0; i < list->CountItems(); ++i) {
            RectT<float> const frame = list->GetItem(i)->UI_GetLocalRectF(true);
            EXPECT_EQ(frame.Top(), top) << i;
            top = frame.Bottom();
        }
        UI_ScrollView const& view = *list->GetScrollView();
        EXPECT_EQ(view.GetContentRectF().Height(), top);
        // The view must end 2 above the lower edge of the list, also when the answer has changed
        // the height of the list.
        EXPECT_EQ(view.UI_GetLocalRectF(true).Bottom(), list->UI_GetLocalRectF(false).Bottom() - 2);
        content->ChildRemove(list);
    }
}

TEST_F(UI_ListBoxTest, AnItemThatFailsKeepsNoOthersFromTheirPlaces)
{
    struct FailingItem : UI_ListBoxItem {
        FailingItem()
            : UI_ListBoxItem(/*hasCheckbox=*/false)
        {
        }
        // Throws when the list sizes it. That must not end the layout: the failing item takes no
        // room, so B follows A at 20 and C comes at 40.
        void UpdateSize(RectT<float> const&) override { throw std::runtime_error("no size"); }
    };
    auto const list = ShowList({L"A"});
    list->AppendItem(new FailingItem);
    list->AppendItem(L"B");
    list->AppendItem(L"C");
    desk.Run();
    EXPECT_EQ(list->GetItem(2)->UI_GetLocalRectF(true), RectT<float>(0, 20, 100, 20));
    EXPECT_EQ(list->GetItem(3)->UI_GetLocalRectF(true), RectT<float>(0, 40, 100, 20));
}

// As in a chat, where texts need more lines beside the scroll bar
TEST_F(UI_ListBoxTest, ANewItemIsInViewThoughOthersGrowThere)
{
    struct Message : UI_ListBoxItem {
        Message()
            : UI_ListBoxItem(/*hasCheckbox=*/false)
        {
        }
        // Twenty messages of 20 need a scroll bar, which leaves 87 of the 100. Below 90 a message
        // takes 40, so the content grows from 400 to 800 during the layout, and the view must
        // still end at the last message.
        void UpdateSize(RectT<float> const& bounds) override
        {
            UI_ListBoxItem::UpdateSize(bounds);
            float const height = bounds.Width() < 90 ? 40 : 20;
            // Sets the height just when it differs, as setting it may lead back here.
            if (height != bounds.Height())
                UI_SetLocalRectF(UI_GetLocalRectF(true).SetHeight(height));
        }
    };
    auto const list = ShowList({});
    for (int i = 0; i < 20; ++i)
        list->AppendItem(new Message);
    desk.Run();
    RectT<float> const viewed = list->GetScrollView()->GetViewedContentRectF();
    EXPECT_EQ(viewed.Bottom(), list->GetItem(19)->UI_GetLocalRectF(true).Bottom());
}

TEST_F(UI_ListBoxTest, OnlyWhatIsSelectedScrollsIntoView)
{
    auto const list = ShowList({L"A", L"B", L"C", L"D", L"E", L"F", L"G", L"H", L"I"});
    list->SetSupportMultipleSelections(true);
    auto const getTop = [&] { return list->GetScrollView()->GetViewedContentRectF().Top(); };
    EXPECT_EQ(getTop(), 80); // at the new items
    list->SelectItem(8, /*replace=*/true, /*select=*/true);
    // Leaves the selected item 8 out of sight. The range from 8 back to 1 must not bring that end
    // into view; the clicked row is visible already, so the top stays at 0.
    list->GetScrollView()->ScrollIntoView(list->GetItem(0)->UI_GetLocalRectF(true), false);
    ClickItem(*list, 1, VK_SHIFT);
    EXPECT_EQ(GetSelection(*list), "1 2 3 4 5 6 7 8");
    EXPECT_EQ(getTop(), 0);
}

// Hosts may fill a list before the layout of their window gives it a size.
TEST_F(UI_ListBoxTest, TheChosenItemIsInViewFromTheFirstSizeOn)
{
    boost::intrusive_ptr<UI_ListBox> const list(new UI_ListBox(false, false, false, false));
    list->Init();
    list->AppendItemSet(MakeItems(50, {30, 20}));
    // Selected while the list has no size, so there is no view to scroll yet and the choice has to
    // be remembered until Show gives it one. Item 25 then ends at the lower edge, at 26 * 20 =
    // 520.
    list->SelectItem(25, /*replace=*/true, /*select=*/true);
    Show(list.get(), {10, 10, 104, 104});
    EXPECT_EQ(list->GetScrollView()->GetViewedContentRectF().Bottom(), 26 * 20);
}

// As with a box that hides each layer, where Space also plays the film
TEST_F(UI_ListBoxTest, SpaceSwitchesNoBoxOfTheHostInAnItemThatPeopleHaveLeft)
{
    auto const list = ShowList({L"Titles", L"Film", L"Paper"});
    list->SetWantsKeyboardFocus(true);
    boost::intrusive_ptr<UI_Checkbox> const box(new UI_Checkbox);
    box->UI_SetLocalRectF({80, 2, 16, 16});
    box->UI_Show(true);
    box->SetValue(kCheckboxOff);
    box->SetWantsKeyboardFocus(true);
    list->GetItem(0)->ChildPushBack(box);
    Click(*box, {8, 8});
    // P moves the selection to Paper, and the space belongs to that item. The box in item 0 was
    // clicked last but must stay on.
    desk.Type(L"P ");
    EXPECT_EQ(box->GetValue(), kCheckboxOn);
    EXPECT_EQ(GetSelection(*list), "2");
    // Turns the box off and makes item 0 the start again, so Down goes to 1, where Space must not
    // turn the box back on.
    Click(*box, {8, 8});
    desk.Press(VK_DOWN);
    desk.Press(VK_SPACE);
    EXPECT_EQ(box->GetValue(), kCheckboxOff);
    EXPECT_EQ(GetSelection(*list), "1");
}

TEST_F(UI_ListBoxTest, TextFieldsInItemsKeepTheirKeysAndClicks)
{
    auto const list = ShowList({L"A", L"B"});
    boost::intrusive_ptr<UI_TextEdit> const edit(new UI_TextEdit);
    edit->UI_SetLocalRectF({30, 0, 50, 20});
    edit->UI_Show(true);
    list->GetItem(0)->ChildPushBack(edit);
    Click(*edit, {10, 10});
    heard.clear();
    // In the list, b would select item 1 and Home item 0; with the focus in the field both belong
    // to the text.
    desk.Type(L"b");
    desk.Press(VK_HOME);
    EXPECT_EQ(edit->GetValue(), L"b");
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(UI_ListBoxTest, ARightClickIsAlsoForThePageAround)
{
    int menus = 0;
    content->UI_AddCustomMouseEventFunction(
        Callback([&](ui::UI_Node*, ui::MouseEvent const& event, bool& stop) {
            // Assigns first and adds then: a context click sets stop, which counts as 1 and is
            // also the answer.
            menus += stop = event.IsContextMenuClick();
            return stop;
        }));
    auto const list = ShowList({L"A", L"B"});
    for (int const time : {1, 2, 3}) {
        desk.Click(OnScreen(*list->GetItem(0), {30, 5}), 1, VK_RBUTTON);
        EXPECT_EQ(menus, time);
        // Selects the other item, so the last right click meets item 0 unselected.
        if (time == 2)
            ClickItem(*list, 1);
    }
}

// Whatever a callback does to the list, no one touches what is gone.
TEST_F(UI_ListBoxTest, ListsMayEndInTheirCallbacks)
{
    std::pair<char const*, std::function<void(UI_ListBox&)>> const cases[] = {
        {"refill",
            [](UI_ListBox& list) {
                list.ClearItems();
                list.AppendItem(L"new");
            }},
        {"remove an item", [](UI_ListBox& list) { list.RemoveItem(1); }},
        {"remove the list", [this](UI_ListBox& list) { content->ChildRemove(&list); }},
    };
    std::function<void(UI_ListBox&)> act;
    bool acted = false;
    // Takes an empty callback for its type alone and builds one of that signature which ignores
    // its arguments. It acts once per round, since act may cause further calls, and it reads act
    // by reference, so act can be set after the callback is installed.
    auto const make = [&](auto callback, UI_ListBox& list) {
        using Function = typename decltype(callback)::element_type;
        return boost::make_shared<Function>([&](auto&&...) {
            if (!std::exchange(acted, true))
                act(list);
        });
    };
    std::pair<char const*, std::function<void(UI_ListBox&)>> const callbacks[] = {
        {"selection",
            [&](UI_ListBox& list) {
                list.SetItemSelectedCallback(make(UI_ListBox::ItemSelectedCallback(), list));
            }},
        {"highlight",
            [&](UI_ListBox& list) {
                list.SetItemHighlightedCallback(make(UI_ListBox::ItemHighlightedCallback(), list));
            }},
        {"mouse",
            [&](UI_ListBox& list) {
                list.SetItemHandledMouseEventCallback(
                    make(UI_ListBox::ItemHandledMouseEventCallback(), list));
            }},
        {"check box",
            [&](UI_ListBox& list) {
                list.GetItem(1)->SetRequestCheckboxNotify(
                    make(UI_ListBoxItem::CheckboxNotify(), list));
            }},
    };
    for (auto const& [callback, install] : callbacks) {
        for (auto const& [name, run] : cases) {
            SCOPED_TRACE(std::string(callback) + ": " + name);
            auto list =
                ShowList({L"A", L"B", L"C"}, /*showCheckbox=*/true, /*trackHighlight=*/true);
            install(*list);
            act = run;
            acted = false;
            auto const item = list->GetItem(1);
            // Worked out now, because the list may be gone by the time of the click. The point is
            // on the check box, so moving there and clicking can set off highlight, selection,
            // mouse and box alike.
            POINT const place = OnScreen(*item, {10, 8});
            // Gives up the test's own reference, so removing the list from content can end it in
            // the midst of its own callback.
            list = nullptr;
            desk.MoveTo({300, 200});
            desk.Click(place);
            desk.Press(VK_DOWN);
            EXPECT_TRUE(acted);
            while (content->ChildSize() > 0)
                content->ChildRemove(content->ChildGet(0));
            item->UI_SetLocalRectF({0, 0, 50, 50}); // it has outlived its list
        }
    }
}

TEST_F(UI_ListBoxTest, ListsNeedNoRoom)
{
    auto const list = ShowList({L"A", L"B"});
    // The frame takes 4 of the 8, yet the items stay 10 wide. The height that GetMaxSize answers
    // is two rows and the frame, 2 * 20 + 4 = 44.
    list->UI_SetLocalRectF({10, 10, 8, 60});
    EXPECT_EQ(list->GetItem(1)->UI_GetLocalRectF(true), RectT<float>(0, 20, 10, 20));
    EXPECT_EQ(list->GetMaxSize(), RectT<float>(0, 0, 10, 44));
    // Less room than the frame needs must leave the scroll view with a size of 0, not -4.
    list->UI_SetLocalRectF({10, 10, 0, 0});
    EXPECT_EQ(list->GetScrollView()->UI_GetLocalRectF(true), RectT<float>(2, 2, 0, 0));
}

// Assistive programs

TEST_F(UI_ListBoxTest, AssistivePrograms_SelectItems)
{
    using namespace accessibility;

    // Each case starts with item 1 selected and acts on item 2. Taking replaces, adding joins, and
    // removing what is not selected succeeds without effect. Without multiple selection, adding is
    // refused and the selection stays.
    struct {
        char const* name;
        bool multiple;
        ULong32 flags;
        bool answer;
        char const* selected;
    } const cases[] = {
        {"take", true, kAccSelectTakeSelection | kAccSelectTakeFocus, true, "2"},
        {"add", true, kAccSelectAddSelection, true, "1 2"},
        {"remove", true, kAccSelectRemoveSelection, true, "1"},
        {"nothing", true, 0, true, "1"},
        {"take the only one", false, kAccSelectTakeSelection, true, "2"},
        {"add to the only one", false, kAccSelectAddSelection, false, "1"},
    };
    auto const list = ShowList({L"A", L"B", L"C"});
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        list->SetSupportMultipleSelections(c.multiple);
        list->SelectItem(1, /*replace=*/true, /*select=*/true);
        EXPECT_EQ(list->GetItem(2)->Acc_Select(Flags<ULong32>(c.flags)), c.answer);
        EXPECT_EQ(GetSelection(*list), c.selected);
    }
    // Just the first case asked for the focus; item 2 has kept it through the others.
    EXPECT_TRUE(list->GetItem(2)->UI_HasKeyboardFocus(true));

    list->GetItem(0)->SetSelectable(false); // a heading
    EXPECT_FALSE(list->GetItem(0)->Acc_Select(Flags<ULong32>(kAccSelectTakeSelection)));
    EXPECT_EQ(GetSelection(*list), "1");
}

TEST_F(UI_ListBoxTest, AssistivePrograms_HearOfAChoiceOnceThoughTheListIsFilledAgain)
{
    auto const list = ShowList({L"A", L"B"});
    auto const fill = [&] {
        list->ClearItems();
        for (auto const* const text : {L"A", L"B"})
            list->AppendItem(text);
        list->SelectItem(1, /*replace=*/true, /*select=*/true);
    };
    int told = 0;
    int atFocus = 0;
    // The listener refers to locals of this test, so it has to be taken off before they go.
    platform::SetWinEventListener([&](DWORD event, HWND, LONG, LONG) {
        told += event == EVENT_OBJECT_SELECTION;
        atFocus += event == EVENT_OBJECT_FOCUS;
    });
    bool isFilling = false;
    list->SetItemSelectedCallback(Callback([&] {
        // fill selects item 1 and so may lead back here; the flag keeps that from filling without
        // end.
        if (!std::exchange(isFilling, true))
            fill();
        isFilling = false;
    }));
    Click(*list->GetItem(1));
    EXPECT_EQ(told, 1);
    // Three refills that end with the same choice must not be told as new ones. Selecting the
    // selected item afterwards must not raise a focus event either.
    for (int i = 0; i < 3; ++i) {
        desk.Run();
        fill();
    }
    desk.Run();
    atFocus = 0;
    list->SelectItem(1, /*replace=*/true, /*select=*/true);
    desk.Run();
    platform::SetWinEventListener(nullptr);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(atFocus, 0);
}

TEST_F(UI_ListBoxTest, AssistivePrograms_HearOfTheSelectedItemAfterTheList)
{
    auto const list = ShowList({L"A", L"B"});
    list->SelectItem(1, /*replace=*/true, /*select=*/true);
    LONG last = 0; // stay there
    platform::SetWinEventListener([&](DWORD event, HWND, LONG object, LONG) {
        // Keeps the object of the latest focus event. The list may be announced first, but the
        // event for its selected item has to come last.
        if (event == EVENT_OBJECT_FOCUS)
            last = object;
    });
    list->UI_GainKeyboardFocus(ui::kFocusAdvance);
    EXPECT_EQ(last, list->GetItem(1)->Acc_GetUniqueID());

    Click(*list->GetItem(0));
    {
        // Takes the activation and ends with the block. When the first window is active again, it
        // must name the selected item once more.
        ui::TestWindow dialog;
        dialog.UI_Show(true);
        dialog.UI_Activate();
    }
    window.UI_Activate();
    platform::SetWinEventListener(nullptr);
    EXPECT_EQ(last, list->GetItem(0)->Acc_GetUniqueID());
}

TEST_F(UI_ListBoxTest, ItsFocusRingTouchesTheFrameAtEachScale)
{
    auto const list = ShowList({L"A"});
    ASSERT_TRUE(list->UI_GainKeyboardFocus(ui::kFocusRestored));
    for (float const scale : {1.f, 1.25f, 1.5f, 1.75f, 2.f}) {
        manager.SetScaleMatrix({{0, 0}, {scale, scale}});
        auto const picture = desk.GetScreenshot(window.GetPlatformWindow());
        std::vector<std::uint32_t> colors;
        // Reads a line of pixels from the window into the list, whose left edge is at 10. At a
        // height of 80 it passes below the one row, so no item colors it.
        for (int x = 0; x < 20 * scale; ++x)
            colors.push_back(picture.At(x, int(80 * scale)));
        // Collapses runs of one color, so four remain when the parts touch. A gap between ring and
        // frame would add further runs.
        colors.erase(std::unique(colors.begin(), colors.end()), colors.end());
        EXPECT_EQ(colors.size(), 4u) << scale; // the window, the ring, the frame and the list
    }
}

TEST_F(UI_ListBoxTest, AssistivePrograms_SeeItems)
{
    using namespace accessibility;

    auto const list = ShowList({L"A", L"B", L"C", L"D", L"E", L"F", L"G"}, /*showCheckbox=*/true);
    list->SelectItem(0, /*replace=*/true, /*select=*/true);
    list->SetCheckboxState(6, kCheckboxOn);
    // Answers 0 for a place without an item, which the check of place 7 relies on.
    auto const getState = [&](ULong32 index) {
        AccessibleObject* item = nullptr;
        Flags<ULong32> state;
        return list->Acc_GetChildFromIndex(index, &item) && item->Acc_GetState(state)
            ? state.GetValue()
            : 0;
    };
    constexpr ULong32 kAlways = kAccStateFocusable | kAccStateSelectable;
    EXPECT_EQ(getState(0), kAlways | kAccStateSelected);
    // Seven rows of 20 need 140, so with item 0 in view item 6 begins at 120, below the 100 in
    // sight.
    EXPECT_EQ(getState(6), kAlways | kAccStateChecked | kAccStateOffscreen);
    EXPECT_EQ(getState(7), 0u);

    list->SelectItem(6, /*replace=*/true, /*select=*/true);
    desk.Run();
    list->InsertItem(0, L"new"); // which scrolls into view
    EXPECT_EQ(getState(0), kAlways);
}

} // namespace zylui::controls
