/*
 * Checks what hosts can do when they derive from UI_ListBox and UI_ListBoxItem: place, size or
 * hide items themselves, refuse a selection, or change the list from within an item's own hooks.
 * The helper types override a few hooks and, for the larger part, hand on to the base, so a test
 * shows how hook and list work together. ShowList shows a list, initializes and fills it and runs
 * the desk; the tests then act by mouse, by keys or by direct calls. Layout may wait until the
 * desk runs, so many checks come after desk.Run().
 */
#include "support/ControlTest.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/lists/UI_ListBox.h"

#include <cmath>

// What hosts do who derive from lists
namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

using ItemP = UI_ListBox::ItemP;

struct HostList : UI_ListBox {
    HostList()
        : UI_ListBox(/*horizontal=*/false, /*showCheckbox=*/false, /*trackHighlight=*/true,
            /*wrap=*/false)
    {
    }
};

// Counts its paintings.
class PaintedItem : public UI_ListBoxItem {
public:
    explicit PaintedItem(std::function<void(PaintedItem&)> onPaint)
        : UI_ListBoxItem(/*hasCheckbox=*/false)
        , mOnPaint(std::move(onPaint))
    {
        UI_SetLocalRectF({0, 0, 100, 20});
        Init(L"Interview");
    }
    // Lets the base paint and counts the painting before it calls the owner, so the callback reads
    // 1 during the first painting.
    void DrawItem(drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme) const override
    {
        UI_ListBoxItem::DrawItem(drawbot, theme);
        ++paintings;
        mOnPaint(const_cast<PaintedItem&>(*this));
    }
    mutable int paintings = 0;

private:
    std::function<void(PaintedItem&)> const mOnPaint;
};

class HostListTest : public ControlTest {
protected:
    // Takes over a new list and gives it count items named A, B, C and so on; the default of 5
    // ends with E. Init must come before the first AppendItem, since a list refuses items until
    // then. The last desk.Run() lets tests start from a list at rest.
    template <class List> boost::intrusive_ptr<List> ShowList(List* shown, int count = 5)
    {
        auto const list = Show(shown, {10, 10, 204, 104});
        list->Init();
        for (int i = 0; i < count; ++i)
            list->AppendItem(UTF16String(1, static_cast<wchar_t>(L'A' + i)));
        desk.Run();
        return list;
    }
};

// Each item a step further to the right, the last one above
struct Stairs : HostList {
    // Does not call the base, so it has to do the whole job: size the scroll view, place the
    // items, set the extent of the content and update the view. With five items, item 1 gets left
    // 40 * 1 = 40 and top 20 * (5 - 1 - 1) = 60.
    void UpdateSize(RectT<float> const& bounds) override
    {
        GetScrollView()->UI_SetLocalRectF(bounds);
        auto const count = static_cast<float>(CountItems());
        for (unsigned i = 0; i < CountItems(); ++i) {
            auto const step = static_cast<float>(i);
            GetItem(i)->UI_SetLocalRectF({40 * step, 20 * (count - 1 - step), 35, 15});
        }
        GetScrollView()->SetContentRectF({0, 0, 40 * count, 20 * count});
        GetScrollView()->Update();
    }
};

// Indents every second item, or shows all as icons.
struct Outline : HostList {
    // Starts from the base layout and then changes the frames. Odd rows begin at 20 and lose the
    // same 20 in width, so their right edge still meets the edge of the view. As icons the items
    // stand 40 apart at the top, so item 3 begins at 120.
    void UpdateSize(RectT<float> const& bounds) override
    {
        HostList::UpdateSize(bounds);
        for (unsigned i = 0; i < CountItems(); ++i) {
            RectT<float> const frame = GetItem(i)->UI_GetLocalRectF(true);
            float const indent = i % 2 ? 20 : 0;
            float const width = GetScrollView()->GetViewableRectF().Width() - indent;
            GetItem(i)->UI_SetLocalRectF(showsIcons
                    ? RectT<float>(40.f * static_cast<float>(i), 0, 35, frame.Height())
                    : RectT<float>(indent, frame.Top(), width, frame.Height()));
        }
    }
    bool showsIcons = false;
};

// Has its items beside those that scroll, and writes down for which it is asked.
struct PinningList : HostList {
    // Makes the item a child of the list itself, so the list must still find, select and remove
    // items that are not in its scroll view. Since the base is not called, the item has to be
    // shown here.
    void InitializeItem(ItemP item) override
    {
        item->UI_Show(true);
        ChildPushBack(item);
    }
    void ItemRequestsSelectionChange(
        ItemP item, Flags<unsigned char> modifiers, bool select) override
    {
        asked.push_back(item);
        HostList::ItemRequestsSelectionChange(item, modifiers, select);
    }
    std::vector<ItemP> asked;
};

// Makes each item as large as its text needs, after the list has placed it.
struct FittingList : UI_ListBox {
    // inLayoutItems chooses the hook in which the items are fitted: after the base's LayoutItems,
    // or after its UpdateSize. The list has to reach the same layout from both.
    FittingList(bool horizontal, bool wrap, bool inLayoutItems)
        : UI_ListBox(horizontal, /*showCheckbox=*/false, /*trackHighlight=*/false, wrap)
        , fitsInLayoutItems(inLayoutItems)
    {
    }
    void UpdateSize(RectT<float> const& bounds) override
    {
        UI_ListBox::UpdateSize(bounds);
        if (!fitsInLayoutItems)
            FitItems();
    }
    void LayoutItems() override
    {
        UI_ListBox::LayoutItems();
        if (fitsInLayoutItems)
            FitItems();
    }
    void FitItems()
    {
        for (unsigned i = 0; i < CountItems(); ++i)
            Fit(*GetItem(i));
    }
    // Allows 10 per character and 15 per line. In a vertical list 204 wide, 45 characters need
    // 450, so ceil(450 / 204) = 3 lines and a height of 45; in a horizontal one the width becomes
    // 450. The width is that of the list it is called on, so the item may belong to another.
    void Fit(UI_ListBoxItem& item) const
    {
        auto const length = static_cast<float>(item.GetItemLabel()->GetValue().size());
        RectT<float> frame = item.UI_GetLocalRectF(true);
        item.UI_SetLocalRectF({frame.GetOrigin(), {10, 10}}); // where hosts measure it
        if (IsVertical())
            frame.SetHeight(15 * std::ceil(length * 10 / UI_GetLocalRectF(false).Width()));
        else
            frame.SetWidth(length * 10);
        item.UI_SetLocalRectF(frame);
    }
    bool fitsInLayoutItems;
};

// Writes down how often it is asked whether the mouse is there.
struct AskedItem : UI_ListBoxItem {
    AskedItem()
        : UI_ListBoxItem(/*hasCheckbox=*/false)
    {
    }
    bool UI_HitTest(PointT<float> const& point) const override
    {
        ++asked;
        return UI_ListBoxItem::UI_HitTest(point);
    }
    // Shared by all AskedItems and not reset, so read it before and after a step and take the
    // difference.
    static inline int asked = 0;
};

// Drops requests for the first item by not handing them to the base, which is what carries a
// selection out.
struct RefusingList : HostList {
    void ItemRequestsSelectionChange(
        ItemP item, Flags<unsigned char> modifiers, bool select) override
    {
        if (item != GetItem(0))
            HostList::ItemRequestsSelectionChange(item, modifiers, select);
    }
};

} // namespace

TEST_F(HostListTest, ASubclassMayPlaceTheItemsItsOwnWay)
{
    auto const list = ShowList(new Stairs);
    EXPECT_EQ(list->GetItem(1)->UI_GetLocalRectF(true), RectT<float>(40, 60, 35, 15));
    for (unsigned item = 0; item < 5; ++item) {
        float const step = static_cast<float>(item);
        Click(*list, {40 * step + 10, 20 * (4 - step) + 5});
        EXPECT_THAT(list->GetSelectedItems(), ElementsAre(item));
    }
}

TEST_F(HostListTest, ASubclassMayMoveTheItemsFromWhereTheListHasPutThem)
{
    auto const list = ShowList(new Outline, 20);
    // The second width forces a layout over frames that are already indented; the indents must not
    // add up.
    for (float const width : {204.f, 150.f}) {
        list->UI_SetLocalRectF({10, 10, width, 104});
        desk.Run();
        float const right = list->GetScrollView()->GetViewableRectF().Width();
        for (unsigned i = 0; i < 20; ++i) {
            RectT<float> const frame = list->GetItem(i)->UI_GetLocalRectF(true);
            EXPECT_EQ(frame.Left(), i % 2 ? 20 : 0);
            EXPECT_EQ(frame.Right(), right);
            EXPECT_EQ(frame.Top(), static_cast<float>(i) * frame.Height());
        }
    }
}

TEST_F(HostListTest, ASubclassMayShowItsItemsAsIconsForAWhile)
{
    auto const list = ShowList(new Outline);
    list->showsIcons = true;
    // This causes the layout that reads showsIcons. Item 3 then spans 120 to 155, so the click at
    // 130 finds it where the subclass put it.
    list->SetRowHeight(30);
    EXPECT_EQ(list->GetItem(3)->UI_GetLocalRectF(true), RectT<float>(120, 0, 35, 30));
    Click(*list, {130, 20});
    EXPECT_THAT(list->GetSelectedItems(), ElementsAre(3));
    list->showsIcons = false;
    list->SetRowHeight(20);
    // Five rows of 20 fill the inner height of 100 exactly, so no scroll bar takes room and the
    // width is 200 - 20 = 180.
    EXPECT_EQ(list->GetItem(3)->UI_GetLocalRectF(true), RectT<float>(20, 60, 180, 20));
}

// Such as subtitles in all their lines, or tags side by side. Others make room.
TEST_F(HostListTest, ASubclassMayMakeItsItemsAsLargeAsTheyNeed)
{
    auto const getFrames = [](UI_ListBox const& list) {
        std::vector<RectT<float>> frames{list.GetScrollView()->GetContentRectF()};
        for (unsigned i = 0; i < list.CountItems(); ++i)
            frames.push_back(list.GetItem(i)->UI_GetLocalRectF(true));
        return frames;
    };
    // The three bits pick horizontal, wrap and the hook, so 5 is a horizontal list without
    // wrapping that fits its items in LayoutItems.
    for (int const way : {0, 1, 2, 3, 4, 5, 6, 7}) {
        SCOPED_TRACE(way);
        bool const horizontal = way & 1, wrap = way & 2;
        auto const list = Show(new FittingList(horizontal, wrap, way & 4), {10, 10, 204, 104});
        list->Init();
        for (unsigned const length : {5, 45, 25, 9, 65, 3})
            list->AppendItem(UTF16String(length, L'x'));
        for (float const width : {204.f, 104.f, 154.f}) {
            list->UI_SetLocalRectF({10, 10, width, 104});
            // The measure is an ordinary list whose items have their final size before they are
            // appended. It is built anew for each width, since Fit derives the sizes from the
            // current width of the derived list.
            auto const plain =
                Show(new UI_ListBox(horizontal, false, false, wrap), {10, 10, width, 104});
            plain->Init();
            for (unsigned i = 0; i < list->CountItems(); ++i) {
                auto const item = plain->CreateItem(list->GetItem(i)->GetItemLabel()->GetValue());
                list->Fit(*item);
                plain->AppendItem(item);
            }
            EXPECT_EQ(getFrames(*list), getFrames(*plain)) << width;
            content->ChildRemove(plain);
        }
        content->ChildRemove(list);
    }
}

// Else they would delete with the others what they don't see.
TEST_F(HostListTest, PeopleSelectNothingThatASubclassHides)
{
    struct Filtered : HostList {
        void LayoutItems() override
        {
            HostList::LayoutItems();
            for (unsigned i = 0; i < CountItems(); ++i) {
                // Hides items 1, 3 and 5. At a distance of 10 and a height of 20 the shown ones
                // still join without gaps, at 0, 20, 40 and 60.
                GetItem(i)->UI_Show(i % 2 == 0);
                GetItem(i)->UI_SetLocalRectF({0, 10.f * static_cast<float>(i), 180, 20});
            }
        }
    };
    auto const list = ShowList(new Filtered, 7);
    list->SetSupportMultipleSelections(true);
    Click(*list->GetItem(0));
    desk.Press(VK_DOWN);
    EXPECT_THAT(list->GetSelectedItems(), ElementsAre(2));
    // D is item 3 and hidden, so the letter finds nothing. The range from 2 to 6 below leaves out
    // 3 and 5 for the same reason.
    desk.Type(L"d");
    EXPECT_THAT(list->GetSelectedItems(), ElementsAre(2));
    desk.Hold(VK_SHIFT);
    Click(*list->GetItem(6));
    desk.Release(VK_SHIFT);
    EXPECT_THAT(list->GetSelectedItems(), ElementsAre(2, 4, 6));
}

// It did once for each one in view, which took a second with many icons.
TEST_F(HostListTest, AnOwnerWhoAnswersAClickWaitsForNoSearchUnderTheMouse)
{
    auto const list = ShowList(new UI_ListBox(false, false, false, /*wrap=*/true), /*count=*/0);
    // Fifty items of 20 by 20 make ten columns of five and so fill the inner 200 by 100, which
    // puts all of them in view.
    for (int i = 0; i < 50; ++i) {
        ItemP const item(new AskedItem);
        item->UI_SetLocalRectF({0, 0, 20, 20});
        item->Init(L"A");
        list->AppendItem(item);
    }
    // Starts at -1, so the check also fails when the callback does not run. The callback stores
    // the count before RemoveItem and then turns it into the number of hit tests made during that
    // call.
    int asked = -1;
    list->SetItemSelectedCallback(Callback([&] {
        asked = AskedItem::asked;
        list->RemoveItem(49);
        asked = AskedItem::asked - asked;
    }));
    Click(*list);
    EXPECT_EQ(asked, 0);
}

TEST_F(HostListTest, ASubclassMayPutItsItemsElsewhere)
{
    auto const list = ShowList(new PinningList);
    list->InsertItem(0, L"new");
    EXPECT_EQ(list->CountItems(), 6u);
    ItemP const item = list->GetItem(2);
    EXPECT_TRUE(item->UI_WantsKeyboardFocus());
    EXPECT_TRUE(item->Acc_Select(Flags<ULong32>(accessibility::kAccSelectTakeSelection)));
    EXPECT_THAT(list->GetSelectedItems(), ElementsAre(2));
    list->RemoveItem(2);
    EXPECT_FALSE(item->UI_GetParentNode());
    // Counted with five items left; children of the list that are not items have to stay.
    std::size_t const children = list->ChildSize();
    list->ClearItems();
    EXPECT_EQ(list->ChildSize(), children - 5);
}

TEST_F(HostListTest, ASubclassIsAskedForEachSelectionOfItsItems)
{
    auto const list = ShowList(new PinningList);
    ItemP const item = list->GetItem(1);
    // The second request is for an item that is selected already, and still reaches the hook. The
    // null item and the one that is in no list do not.
    for (int times = 0; times < 2; ++times)
        list->SelectItem(item, /*replace=*/true, /*select=*/true);
    list->SelectItem(ItemP(), /*replace=*/true, /*select=*/true);
    list->SelectItem(list->CreateItem(L"elsewhere"), /*replace=*/true, /*select=*/true);
    EXPECT_THAT(list->asked, ElementsAre(item, item));
}

TEST_F(HostListTest, AListStaysWhereItIsWhenASubclassRefusesAnItem)
{
    auto const list = ShowList(new RefusingList, 20);
    list->SelectItem(15, /*replace=*/true, /*select=*/true);
    desk.Run();
    list->UI_GainKeyboardFocus(ui::kFocusRestored);
    float const top = list->GetScrollView()->GetViewedContentRectF().Top();
    // The view must be away from the top, or a jump to the refused first item could not be told
    // from staying.
    EXPECT_GT(top, 0);
    desk.Press(VK_HOME);
    EXPECT_EQ(list->GetScrollView()->GetViewedContentRectF().Top(), top);
}

// Such as one that folds what is below it
TEST_F(HostListTest, AHeadingTellsItsOwnerOfAClickAndIsNotSelected)
{
    auto const list = ShowList(new HostList);
    list->GetItem(1)->SetSelectable(false);
    Click(*list->GetItem(1), {30, 5});
    EXPECT_THAT(list->GetSelectedItems(), IsEmpty());
    list->GetItem(1)->SetRequestSelectionChangeNotify(
        Callback([this](ItemP const&, Flags<unsigned char>, bool) { heard.push_back("asked"); }));
    Click(*list->GetItem(1), {30, 5});
    EXPECT_THAT(heard, ElementsAre("asked"));
}

// Who shows more of the item under the mouse goes back to the selected one.
TEST_F(HostListTest, OwnersHearThatTheMouseLeavesTheSelectedItemAndTheList)
{
    auto const list = ShowList(new HostList);
    list->GetItem(2)->SetHighlighted(true);
    Click(*list->GetItem(1), {30, 5});
    EXPECT_FALSE(list->GetItem(2)->IsHighlighted());
    // Installed after the click, so heard holds just the change that the leaving mouse makes.
    list->SetItemHighlightedCallback(Callback([this] { heard.push_back("changed"); }));
    MoveTo(*content, {300, 250});
    EXPECT_FALSE(list->GetItem(1)->IsHighlighted());
    EXPECT_THAT(heard, ElementsAre("changed"));
}

// Such as a clip whose file is missing
TEST_F(HostListTest, AnItemMayColorItsTextWhileItIsPainted)
{
    auto const list = ShowList(new HostList, 0);
    boost::intrusive_ptr<PaintedItem> const item(new PaintedItem([](PaintedItem& painted) {
        if (painted.paintings < 10) // else it would never end
            painted.GetItemLabel()->SetCustomTextColor({1, 0, 0, 1}, /*whileDisabled=*/false);
    }));
    list->AppendItem(item);
    desk.Run();
    EXPECT_EQ(item->paintings, 1);
    MoveTo(*item, {30, 10});
    desk.Run();
    EXPECT_EQ(item->paintings, 2);
}

// Such as one that asks for its thumbnail when it first shows, which may be there already
TEST_F(HostListTest, AnItemMayAskToBePaintedAgainWhileItIsPainted)
{
    auto const list = ShowList(new HostList, 0);
    boost::intrusive_ptr<PaintedItem> const item(new PaintedItem([](PaintedItem& painted) {
        // Asks in the first painting alone. The request must outlast that painting and lead to
        // exactly one more.
        if (painted.paintings == 1)
            painted.UI_Invalidate(nullptr, Flags<ULong32>());
    }));
    list->AppendItem(item);
    desk.Run();
    EXPECT_EQ(item->paintings, 2);
}

// Such as a track that is hidden by its check box, and is listed elsewhere then
TEST_F(HostListTest, AnItemLivesUntilItHasToldOfItsCheckbox)
{
    // Empties its list in both hooks that a change of its box can run through, and then goes on to
    // the base. The list may hold the last reference, so the caller must keep the item until the
    // hook returns. Whether it lives is written to a flag outside, which can be read after its
    // end.
    struct Track : UI_ListBoxItem {
        Track(UI_ListBox& list, bool& isAlive)
            : UI_ListBoxItem(/*hasCheckbox=*/true)
            , mList(list)
            , mIsAlive(isAlive)
        {
            UI_SetLocalRectF({0, 0, 100, 20});
            Init(L"Music");
            mIsAlive = true;
        }
        ~Track() override { mIsAlive = false; }
        void CheckboxChanged(UI_ButtonChangedMessage* message) override
        {
            // A failed ASSERT leaves just the function it is in; this wrapper also leaves the
            // hook, so the base is not called on a dead item.
            ASSERT_NO_FATAL_FAILURE(ListElsewhere());
            UI_ListBoxItem::CheckboxChanged(message);
        }
        void SetCheckboxState(CheckboxValue const& value) override
        {
            ASSERT_NO_FATAL_FAILURE(ListElsewhere());
            UI_ListBoxItem::SetCheckboxState(value);
        }
        void ListElsewhere()
        {
            // Bound before ClearItems, because reading the member mIsAlive afterwards would go
            // through an item that might be gone.
            bool const& isAlive = mIsAlive;
            mList.ClearItems();
            ASSERT_TRUE(isAlive);
        }
        UI_ListBox& mList;
        bool& mIsAlive;
    };
    auto const list = ShowList(new HostList, 0);
    list->SetShowCheckbox(true);
    bool isAlive = false;
    std::function<void()> const ways[] = {
        [&] {
            Click(*list, {12, 12});
        },
        [&] {
            Click(*list, {60, 12});
            desk.Press(VK_SPACE);
        },
        [&] { list->SetCheckboxState(0, kCheckboxOn); },
    };
    for (auto const& check : ways) {
        list->AppendItem(ItemP(new Track(*list, isAlive)));
        desk.Run();
        check();
        EXPECT_FALSE(isAlive);
        EXPECT_EQ(list->CountItems(), 0u);
    }
}

// Such as tags, each with a button that shows while people point there
TEST_F(HostListTest, PeopleTakeOutOneItemAfterTheOtherWithoutMovingTheMouse)
{
    struct Tag : UI_ListBoxItem {
        explicit Tag(UTF16String const& text)
            : UI_ListBoxItem(/*hasCheckbox=*/false)
        {
            UI_SetLocalRectF({0, 0, 100, 20});
            Init(text);
            button->UI_SetLocalRectF({60, 2, 20, 16});
            ChildPushBack(button);
        }
        // The button follows the highlight, so a tag that slides under the resting mouse must be
        // highlighted before its button can be pressed.
        void SetHighlighted(bool highlighted) override
        {
            UI_ListBoxItem::SetHighlighted(highlighted);
            button->UI_Show(highlighted);
        }
        boost::intrusive_ptr<UI_TextButton> button{new UI_TextButton};
    };
    auto const list = ShowList(new HostList, 0);
    for (auto const* const text : {L"Day", L"Night", L"Rain"}) {
        boost::intrusive_ptr<Tag> const tag(new Tag(text));
        // The tag holds its button, so a counted pointer to the tag in the button's callback would
        // keep both alive. The place is looked up at the press, as it shifts with each removal;
        // the loop relies on the tag being in the list.
        tag->button->NotifyWhenChanged(Callback([&list = *list, tag = tag.get()] {
            unsigned i = 0;
            while (list.GetItem(i) != tag)
                ++i;
            list.RemoveItem(i);
        }));
        list->AppendItem(tag);
    }
    desk.Run();
    // In the view this is (70, 10), inside the button, which spans 60 to 80 by 2 to 18 in the
    // first row.
    MoveTo(*list, {72, 12});
    for (unsigned left = 3; left > 0; --left) {
        EXPECT_EQ(list->CountItems(), left);
        desk.Hold(VK_LBUTTON);
        desk.Release(VK_LBUTTON);
    }
    EXPECT_EQ(list->CountItems(), 0u);
}

// Only that of a drop-down list takes what people point at.
TEST_F(HostListTest, EnterLeavesTheSelectionOfAListInADialog)
{
    auto const list = ShowList(new HostList);
    Click(*list->GetItem(0), {30, 5});
    MoveTo(*list->GetItem(2), {30, 5});
    desk.Press(VK_RETURN);
    EXPECT_THAT(list->GetSelectedItems(), ElementsAre(0));
}

// Such as a draft that goes when people turn elsewhere
TEST_F(HostListTest, ItemsMayGoAsTheyHearThatTheyAreNoLongerSelected)
{
    // Empties the list as it loses the selection, while the list is still busy selecting another
    // item. The owner is a plain pointer, as the list holds the item.
    struct Draft : UI_ListBoxItem {
        explicit Draft(UI_ListBox* list)
            : UI_ListBoxItem(/*hasCheckbox=*/false)
            , mOwner(list)
        {
        }
        void SetSelected(bool selected) override
        {
            UI_ListBoxItem::SetSelected(selected);
            if (!selected)
                mOwner->ClearItems();
        }
        UI_ListBox* mOwner;
    };
    auto const list = ShowList(new HostList);
    list->InsertItem(0, ItemP(new Draft(list.get())));
    list->SelectItem(0, /*replace=*/true, /*select=*/true);
    desk.Run();
    // With the draft in front this is B. Deselecting the draft removes B too, so the list must not
    // select it afterwards.
    Click(*list->GetItem(2), {30, 5});
    EXPECT_EQ(list->CountItems(), 0u);
    EXPECT_THAT(list->GetSelectedItems(), IsEmpty());
}

TEST_F(HostListTest, ALetterFindsTheItemBehindARemovedOne)
{
    auto const list = ShowList(new HostList);
    list->AppendItem(L"C");
    Click(*list->GetItem(1), {30, 5});
    // Leaves A, C, D, E, C. The search has to begin at the place of the removed item; beginning
    // behind it would pass item 1 and find the last C at 4.
    list->RemoveItem(1);
    desk.Type(L"c");
    EXPECT_THAT(list->GetSelectedItems(), ElementsAre(1));
}

// Such as one that is filled when its window is already there
TEST_F(HostListTest, ASubclassIsNotAskedToPlaceItemsBeforeInit)
{
    struct Grid : HostList {
        void LayoutItems() override
        {
            HostList::LayoutItems();
            GetScrollView()->SetContentRectF({0, 0, 500, 500});
        }
    };
    auto const list = Show(new Grid, {10, 10, 204, 104});
    desk.Run();
    list->Init();
    list->AppendItem(L"A");
    EXPECT_EQ(list->GetScrollView()->GetContentRectF(), RectT<float>(0, 0, 500, 500));
}

// Its owner may still wait for what it is to show.
TEST_F(HostListTest, PeopleMayClickAListBeforeItsOwnerFillsIt)
{
    // Without Init: the click must find its way through a list that is not set up yet.
    auto const list = Show(new HostList, {10, 10, 204, 64});
    Click(*list, {20, 20});
    EXPECT_EQ(list->CountItems(), 0u);
}

} // namespace zylui::controls
