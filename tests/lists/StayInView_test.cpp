/*
 * Checks that what people look at in a tree or a list stays in place while rows above it come, go,
 * close or are filled anew, and when the view has to move instead. The fixtures fill the control
 * with named rows; a test then scrolls to a known place, makes a change and measures again, often
 * both before and after painting. Rows are found by their text, since a refill replaces the
 * objects. A tree row is 19 high and the tree's view 190, from which the expected numbers follow.
 */
#include "support/TreeTest.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"

namespace zylui::controls {

namespace {

// What the program does when people press it, such as to show the next page
class NextButton : public UI_TextButton {
public:
    explicit NextButton(std::function<void()> show)
        : mShow(std::move(show))
    {
    }

private:
    // Runs the change within the click itself, which sets a new page apart from a refill that
    // comes without one.
    void SendButtonChangedMessage(Flags<unsigned char>) override { mShow(); }

    std::function<void()> const mShow;
};

// People have scrolled ten groups with ten rows each. What they see is told by the row and the
// distance between its top and that of the view.
class StayInViewTest : public TreeTest {
protected:
    StayInViewTest()
        : TreeTest(/*columns=*/1)
    {
        tree->SetAccessibleCellDataFunction(Callback([this](TreeRowP const& row, ULong32) {
            // CreateAndInsertRow has to return before a row can be named, so the tree may ask too
            // early. Such a row has an empty text until then.
            auto const found = names.find(row.get());
            return zylcore::utility::UTF8to16(found == names.end() ? "" : found->second);
        }));
        Fill("A");
        Paint();
    }

    // Group g gets place 11 * g, and its row r place 11 * g + 1 + r. A55 is thus at 61 and begins
    // at 61 * 19 = 1159. Without after, the first group goes to the very top.
    void Fill(std::string const& folder, TreeRowP after = nullptr)
    {
        for (int i = 0; i < 10; ++i) {
            TreeRowP const group =
                tree->CreateAndInsertRow(nullptr, after, /*noLayout=*/true, /*noSort=*/true, true);
            // The next group goes behind this one; with the same after for all they would end up
            // in reverse order.
            after = group;
            names[group.get()] = folder + std::to_string(i);
            for (int j = 0; j < 10; ++j)
                Append(names[group.get()] + std::to_string(j), group);
        }
        tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    }
    // With showsEach a layout follows each row, so the tree is laid out again and again while
    // others are still missing. The names in without, parted by blanks, are left out.
    void FillByAppending(bool showsEach, std::string const& without = "")
    {
        tree->RemoveAllRows(/*silent=*/true);
        auto const append = [&](std::string const& name, TreeRowP const& parent) {
            // Made and named here before the tree gets it, as AppendRow may lay out at once and
            // ask for the text.
            TreeRowP const row(new UI_MultiColumnTreeRow(/*open=*/true, tree.get()));
            names[row.get()] = name;
            tree->AppendRow(row, parent, /*noLayout=*/!showsEach);
            return row;
        };
        for (char const i : std::string("0123456789")) {
            TreeRowP const group = append(std::string("A") + i, nullptr);
            for (char const j : std::string("0123456789")) {
                if (without.find(names[group.get()] + j) == std::string::npos)
                    append(names[group.get()] + j, group);
            }
        }
        if (!showsEach)
            tree->LayoutAfterAppendRow(nullptr);
    }
    void ScrollTo(std::string const& name, float way)
    {
        // A negative offset scrolls down. With A55 at 1159 in a view at the top and way at 50 it
        // is -1109, which leaves the row 50 below the upper edge.
        tree->GetScrollView()->OffsetScroll(
            {0, way - GetTop(name)}, nullptr, nullptr, /*updateNow=*/true);
    }
    TreeRowP Find(std::string const& name) const
    {
        // Rows in a closed group are not found, and of two with the same name the upper one is. A
        // row must have its name by now, since at() throws without one.
        for (TreeRowP const& row : tree->GetOpenedRows()) {
            if (names.at(row.get()) == name)
                return row;
        }
        return nullptr;
    }
    float GetTop(std::string const& name) const // in the view
    {
        TreeRowP const row = Find(name);
        // NaN is neither equal nor near to anything, so a missing row fails the comparison.
        return row
            ? row->GetCellRect(0).Top() - tree->GetScrollView()->GetViewedContentRectF().Top()
            : std::nanf("");
    }
    float GetScrolled() const { return tree->GetScrollView()->GetViewedContentRectF().Top(); }
    TreeRowP Insert(std::string const& name, std::string const& after)
    {
        // If after is not found, the row goes to the beginning of the top level. The layout is
        // left to the caller.
        TreeRowP const behind = Find(after);
        TreeRowP const row = tree->CreateAndInsertRow(behind ? behind->GetParentRow() : nullptr,
            behind, /*noLayout=*/true, /*noSort=*/true, /*isOpen=*/true);
        names[row.get()] = name;
        return row;
    }
    void Remove(std::string const& name)
    {
        tree->RemoveRow(Find(name), /*topLevelOnly=*/false, /*noLayout=*/false);
    }
    void LayOut() { tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true); }
};

} // namespace

// Such as jobs with the time that each has left
TEST_F(StayInViewTest, PeopleStayAtTheRowThatTheyClickThoughAllSaySomethingElse)
{
    bool isFilled = false;
    tree->SetRowsSelectionChangedCallback(Callback([&] {
        // Fills once; later calls leave the new rows alone.
        if (std::exchange(isFilled, true))
            return;
        tree->RemoveAllRows(/*silent=*/true);
        Fill("B");
    }));
    ScrollTo("A50", 0);
    Paint();
    // With A50 at the top, 60 lies in A53, which reaches from 57 to 76. No new row has the text of
    // an old one, so texts are no help in keeping the place.
    Click(*tree, {60, 60});
    EXPECT_EQ(GetTop("B50"), 0);
}

// Such as keywords with the number of clips that have all which are checked
TEST_F(StayInViewTest, PeopleStayAtTheBoxThatTheyCheckThoughAllRowsSaySomethingElse)
{
    std::string folder = "A";
    auto const fill = [&] {
        tree->RemoveAllRows(/*silent=*/true);
        Fill(folder);
    };
    tree->SetRowVisibilityChangedCallback(Callback([&](TreeRowP const& row) {
        // Without a view of its cell a row has nothing to put the box in.
        if (!row->GetCellView(0))
            return;
        auto const box = Add<UI_Checkbox>(*row->GetCellView(0), {0, 0, 18, 18});
        // The click gives it the focus, which the space key needs below.
        box->SetWantsKeyboardFocus(true);
        box->NotifyWhenChanged(Callback([&] {
            // The next letter changes the text of all rows, and fill removes the very row whose
            // box is calling.
            ++folder[0];
            fill();
        }));
    }));
    // The rows from the constructor were painted before the callback was set, so they are replaced
    // by some with boxes.
    fill();
    ScrollTo("A50", 0);
    Paint();
    Click(*Find("A52")->GetCellView(0));
    EXPECT_EQ(GetTop("B50"), 0);
    // The clicked box went with its row, so the key has to reach the new one in its place.
    desk.Press(VK_SPACE);
    EXPECT_EQ(GetTop("C50"), 0);

    // The rows of D come while the button is down. Letting go then counts for the new box under
    // the mouse, which fills in those of E.
    desk.Hold(VK_LBUTTON);
    ++folder[0];
    fill(); // by a timer
    Paint();
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(GetTop("E50"), 0);
}

TEST_F(StayInViewTest, RowsStayWhereTheyAreSeen)
{
    // Where a case names no other row, A55 has to stay 50 below the top.
    struct {
        char const* name;
        std::function<void()> change;
        char const* row = "A55";
        float top = 50;
    } const cases[] = {
        {"one goes above", [&] { Remove("A22"); }},
        {"a group goes above", [&] { Remove("A1"); }},
        {"its rows go", [&] { tree->RemoveChildRows(Find("A1"), /*silent=*/true); }},
        {"one comes above",
            [&] {
                Insert("new", "A11");
                LayOut();
            }},
        {"a group closes above", [&] { tree->CloseRow(Find("A1")); }},
        {"a group opens above",
            [&] {
                tree->CloseRow(Find("A1"));
                // Painted while closed, so that the opening is a change of its own.
                Paint();
                tree->OpenRow(Find("A1"));
            }},
        {"all others close, too",
            [&] {
                UI_MultiColumnTree::ScDeferLayoutForOpenAndCloseRow const defer(tree);
                for (auto const* const name : {"A0", "A1", "A3", "A7"})
                    tree->CloseRow(Find(name));
            }},
        {"something shows below a row above",
            [&] { tree->SetRowHasCustomChild(Find("A12"), /*hasCustomChild=*/true, 33); }},
        {"the first one in view goes", [&] { Remove("A52"); }},
        {"it is made anew",
            [&] {
                Remove("A52");
                Insert("other", "A51");
                LayOut();
            }},
        {"all in view are made anew, one by one",
            [&] {
                // The new row goes behind the old one of the same name, and Find takes the upper
                // of the two, so Remove hits the old one and lays out.
                for (char const i : std::string("0123456789")) {
                    std::string const name = std::string("A5") + i;
                    Insert(name, name);
                    Remove(name);
                }
            }},
        {"all are filled anew, and shown together", [&] { FillByAppending(/*showsEach=*/false); }},
        {"or one by one", [&] { FillByAppending(/*showsEach=*/true); }},
        {"and the first ones in view are missing",
            [&] { FillByAppending(/*showsEach=*/false, "A52 A53 A54"); }},
        {"the group around them is filled anew",
            [&] {
                TreeRowP const group = Find("A5");
                tree->RemoveChildRows(group, /*silent=*/true);
                for (int i = 0; i < 10; ++i)
                    Append("A5" + std::to_string(i), group);
                LayOut();
            }},
        {"the group around them closes and opens",
            [&] {
                // Held here, since nothing in the group can be found while it is closed.
                TreeRowP const group = Find("A5");
                tree->CloseRow(group);
                tree->OpenRow(group);
            }},
        {"much changes",
            [&] {
                // Mixes removals, which lay out at once, with insertions that wait for LayOut.
                Remove("A0");
                Insert("new", "A11");
                Insert("newer", "A11");
                LayOut();
                tree->CloseRow(Find("A4"));
                Remove("A52");
                Remove("A53");
                Insert("newest", "A6");
                LayOut();
            }},
        {"rows go below", [&] { Remove("A7"); }},
        {"most that is seen goes", [&] { Remove("A5"); }, "A6", 145},
        {"the group around all that is seen closes", [&] { tree->CloseRow(Find("A5")); }, "A5",
            126},
        {"the end goes",
            [&] {
                // Four groups with 44 rows are left, 836 high. The view can begin no lower than
                // 646, so A39 at 43 * 19 = 817 shows at 171.
                for (int i = 4; i < 10; ++i)
                    Remove("A" + std::to_string(i));
            },
            "A39", 171},
    };
    // At 1.5 a row of 19 takes 28.5 pixels, so places may be rounded, which is why the comparisons
    // below allow for a little.
    for (float const scale : {1.f, 1.5f}) {
        for (auto const& c : cases) {
            SCOPED_TRACE(testing::Message() << c.name << " at " << scale);
            tree->RemoveAllRows(/*silent=*/true);
            Fill("A");
            Paint();
            SetScale(*tree, scale);
            ScrollTo("A55", 50);
            EXPECT_NEAR(GetTop("A55"), 50, 0.5);
            // How far rounding put A55 off at the start is carried over, so that just the shift by
            // the change counts.
            float const moved = GetTop("A55") - 50;
            c.change();
            // Measured before the painting, too, so that nothing jumps for a moment. The view
            // begins at 1109 and A6 at 66 * 19 = 1254, so A6 is at 145 and stays there when A5
            // goes. If A5 just closes, it comes right above, at 126.
            EXPECT_NEAR(GetTop(c.row), c.top + moved, 0.7);
            Paint();
            EXPECT_NEAR(GetTop(c.row), c.top + moved, 0.7);
        }
    }
}

// People see where the view goes.
TEST_F(StayInViewTest, TheViewGoesNowhereElse)
{
    // Outlives its case, as the one after it sorts with the same header.
    boost::intrusive_ptr<UI_MultiColumnTreeHeaderRow> header;
    struct {
        char const* name;
        std::function<void()> change;
        // Here top is how far the view is scrolled afterwards, not the distance of a row.
        float top;
        float scrolled = 500;
    } const cases[] = {
        {"new rows come into view at the top",
            [&] {
                // No row has an empty name, so this one goes to the top.
                Insert("new", "");
                LayOut();
            },
            0, 0},
        {"another folder begins at its top",
            [&] {
                tree->RemoveRows(tree->GetOpenedRows(), /*topLevelOnly=*/true);
                Append("More");
                // Puts its groups above the row that was just appended.
                Fill("B");
            },
            0},
        {"and so does one that is as long",
            [&] {
                Click(*Show(new NextButton([&] {
                    tree->RemoveAllRows(/*silent=*/true);
                    Fill("B");
                }),
                    {300, 10, 60, 20}));
            },
            0},
        {"people are at the end, and a new row comes there as all are filled anew",
            [&] {
                // From the end of 110 rows the view has to follow to the end of 111.
                tree->ScrollToBottom();
                Paint();
                FillByAppending(/*showsEach=*/false);
                tree->LayoutAfterAppendRow(Append("new"));
            },
            111 * 19 - 190},
        {"the next rows take the place of all that go in view",
            [&] {
                // At 56 * 19 the view holds just A50 to A59. Once they are gone, A6 moves from
                // place 66 to 56 and is the first one in view.
                for (char const i : std::string("0123456789"))
                    Remove(std::string("A5") + i);
            },
            56 * 19, 56 * 19},
        {"or of all that are missing when the tree is filled anew",
            [&] {
                FillByAppending(/*showsEach=*/false, "A50 A51 A52 A53 A54 A55 A56 A57 A58 A59");
            },
            56 * 19, 56 * 19},
        {"the program scrolls to a row",
            [&] {
                // Without A0 the row A10 is at place 1, hence 19. The removal of A9 far below must
                // not undo the scrolling.
                Remove("A0");
                tree->ScrollRowIntoView(Find("A10"), /*alignTop=*/true, 0);
                Remove("A9");
            },
            19},
        {"before the layout",
            [&] {
                // The layout is still due when the scrolling is asked for. A20 moves from place 23
                // to 12, and the view must end up at the new one.
                tree->RemoveRow(Find("A0"), /*topLevelOnly=*/false, /*noLayout=*/true);
                tree->ScrollRowIntoView(Find("A20"), /*alignTop=*/true, 0);
                tree->LayoutAfterRemoveRow();
            },
            12 * 19},
        {"while the tree is hidden",
            [&] {
                tree->UI_Show(false);
                // Asked for while A80 is at place 89; the removal then takes it to 78, and the
                // view has to go along.
                tree->ScrollRowIntoView(Find("A80"), /*alignTop=*/true, 0);
                Remove("A0");
                tree->UI_Show(true);
            },
            78 * 19},
        {"while it is hidden, and before the layout",
            [&] {
                tree->UI_Show(false);
                tree->RemoveRow(Find("A0"), /*topLevelOnly=*/false, /*noLayout=*/true);
                tree->ScrollRowIntoView(Find("A20"), /*alignTop=*/true, 0);
                tree->LayoutAfterRemoveRow();
                tree->UI_Show(true);
            },
            12 * 19},
        {"while it is disabled",
            [&] {
                tree->UI_SetDisabled(true);
                // Each group takes 11 * 19 = 209 with it: 500 becomes 291, the scrolling makes
                // that 481, and the second group leaves 272.
                Remove("A0");
                Paint();
                tree->GetScrollView()->OffsetScroll({0, -190}, nullptr, nullptr, true);
                Remove("A1");
                tree->UI_SetDisabled(false);
            },
            500 + 190 - 2 * 11 * 19},
        {"the rows are sorted",
            [&] {
                // Stays set for the next case, which sorts with it.
                tree->SetCellSortDataFunction(Callback([this](TreeRowP const& row, ULong32) {
                    return zylcore::utility::UTF8to16(names.at(row.get()));
                }));
                header = new UI_MultiColumnTreeHeaderRow(tree.get());
                header->SetSortDirection(/*ascending=*/false);
            },
            500},
        {"new ones are sorted in",
            [&] {
                // Needs the header from the case before, so these two have to keep their order.
                header->SetSortDirection(/*ascending=*/true);
                Paint();
                float const top = GetTop("A33");
                // A015 is sorted in between A01 and A02. Three of the new rows land above the view
                // and add 3 * 19 to it; A915 lands below and adds nothing.
                for (char const* const name : {"A015", "A115", "A215", "A915"})
                    Append(name, Find(std::string(name, 2)));
                tree->SortTree();
                EXPECT_EQ(GetTop("A33"), top);
            },
            500 + 3 * 19},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        tree->RemoveAllRows(/*silent=*/true);
        Fill("A");
        Paint();
        // Takes the view from wherever the last case left it to the start of this one.
        tree->GetScrollView()->OffsetScroll(
            {0, GetScrolled() - c.scrolled}, nullptr, nullptr, /*updateNow=*/true);
        EXPECT_EQ(GetScrolled(), c.scrolled);
        c.change();
        Paint();
        EXPECT_EQ(GetScrolled(), c.top);
    }
}

// People press "New bin" or "Reveal in folder".
TEST_F(StayInViewTest, TheRowThatAHostNamesIsShownThoughTheTreeWasFilledAnew)
{
    TreeRowP named;
    std::pair<char const*, std::function<void()>> const cases[] = {
        {"new at the end",
            [&] {
                named = Append("new");
                // Handing the row to the layout is what asks for it to be shown; elsewhere null is
                // passed.
                tree->LayoutAfterInsertRow(named, /*noSort=*/true);
            }},
        {"appended",
            [&] {
                // Lays out at once, so the name below comes too late for it, and the row must be
                // shown without a text.
                named = tree->CreateAndAppendRow(nullptr, /*noLayout=*/false, /*isOpen=*/true);
                names[named.get()] = "new";
            }},
        {"appended to a group",
            [&] { tree->LayoutAfterAppendRow(named = Append("new", Find("A8"))); }},
        {"known", [&] { tree->LayoutAfterInsertRow(named = Find("A90"), /*noSort=*/true); }},
    };
    // From neither start is a named row in view: the uppermost is at place 99, or 1881, and the
    // views end at 190 and 690.
    for (float const scrolled : {0.f, 500.f}) {
        for (auto const& [name, show] : cases) {
            SCOPED_TRACE(testing::Message() << name << " from " << scrolled);
            tree->ScrollToTop();
            tree->GetScrollView()->OffsetScroll({0, -scrolled}, nullptr, nullptr, true);
            Paint();
            tree->RemoveAllRows(/*silent=*/true);
            // The names that people saw come back, yet the row named by show takes precedence over
            // the old place.
            Fill("A");
            show();
            Paint();
            EXPECT_TRUE(tree->IsRowVisible(named)) << GetVisible();
        }
    }

    tree->RemoveAllRows(/*silent=*/true); // for a folder with the same names
    // Comes between emptying and filling, and has to hold although the new rows say the same as
    // the old ones.
    tree->ScrollToTop();
    Fill("A");
    Paint();
    EXPECT_EQ(GetScrolled(), 0);
}

TEST_F(StayInViewTest, TheTriangleThatPeopleClickStaysUnderTheMouse)
{
    tree->SetAllowOpeningAndClosingAllRowsAtOnceViaOptionKey(true);
    tree->UI_SetLocalRectF({10, 10, 200, 60}); // so that it scrolls when all are closed
    // Closed to begin with, as the loop first expects it to open.
    tree->CloseRow(Find("A5"));
    ScrollTo("A5", 30);
    for (bool const all : {false, true}) {
        for (bool const open : {true, false}) {
            SCOPED_TRACE(testing::Message() << all << open);
            if (all)
                desk.Hold(VK_MENU);
            // A5 reaches from 30 to 49, so 40 hits it, and 9 is where its triangle is.
            Click(*tree, {9, 40});
            if (all)
                desk.Release(VK_MENU);
            desk.Advance(500); // until it has turned
            EXPECT_EQ(Find("A5")->IsOpen(), open);
            // When all close in the last step, 50 rows above A5 go, and the view has to move up by
            // 950 to keep it here.
            EXPECT_EQ(GetTop("A5"), 30);
        }
    }
}

TEST_F(StayInViewTest, PeopleGoOnWithWhatTheyHold)
{
    tree->SetSupportMultipleSelections(true);
    // Narrower than the tree, so that 150 lies beside the cells, where a frame begins, and 60 on a
    // row.
    tree->SetColumnWidth(0, 100);
    struct {
        char const* name;
        float x;
        char const* selected;
    } const cases[] = {
        {"a row", 60, ".A55"},
        {"a frame around rows", 150, ".A55 .A56 .A57"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        ScrollTo("A55", 50);
        MoveTo(*tree, {c.x, 60});
        desk.Hold(VK_LBUTTON);
        // Both groups are above the view. Each takes ten rows, 190, away while the button is down.
        tree->CloseRow(Find("A2"));
        Paint();
        tree->CloseRow(Find("A1"));
        Paint();
        // The frame goes from 60 to 100 and touches the rows at 50, 69 and 88, which are A55 to
        // A57. Its start has to move with the rows, or it would take in others.
        if (c.x > 100)
            MoveTo(*tree, {50, 100});
        desk.Release(VK_LBUTTON);
        EXPECT_EQ(GetSelected(), c.selected);
        // Opens A1 and A2 again for the next case.
        tree->OpenAllTopLevelRows();
    }
}

class ListStaysInViewTest : public ControlTest {
protected:
    ListStaysInViewTest()
    {
        list->Init();
        Fill();
    }

    void Fill()
    {
        list->ClearItems();
        for (int i = 0; i < 50; ++i)
            list->AppendItem(L"Item " + std::to_wstring(i));
        desk.Run();
    }
    float GetScrolled() const { return list->GetScrollView()->GetViewedContentRectF().Top(); }
    float GetTop(UTF16String const& text) const // in the view
    {
        for (std::size_t i = 0; i < list->CountItems(); ++i) {
            // The first item with the text counts, so this helps only where texts differ.
            if (list->GetItem(i)->GetItemLabel()->GetValue() == text)
                return list->GetItem(i)->UI_GetLocalRectF(true).Top() - GetScrolled();
        }
        return std::nanf("");
    }

    boost::intrusive_ptr<UI_ListBox> const list =
        Show(new UI_ListBox(/*horizontal=*/false, /*showCheckbox=*/false, /*trackHighlight=*/true,
                 /*wrap=*/false),
            {0, 0, 120, 104});
};

TEST_F(ListStaysInViewTest, ItemsStayWhereTheyAreSeen)
{
    auto const remake = [&](int index, UTF16String const& text) {
        // Asked before the removal, as the new item has to be selected in place of the old one.
        bool const isSelected = list->GetItem(index)->IsSelected();
        list->RemoveItem(index);
        list->InsertItem(index, text);
        if (isSelected)
            list->SelectItem(index, /*replace=*/true, /*select=*/true);
    };
    struct {
        char const* name;
        std::function<void()> change;
    } const cases[] = {
        {"one goes above", [&] { list->RemoveItem(3); }},
        {"many go above",
            [&] {
                for (int i = 0; i < 10; ++i)
                    list->RemoveItem(0);
            }},
        {"and the first in view",
            [&] {
                // The items below move up each time, so index 19 stands for Item 19, then 20, then
                // 21.
                for (int i = 0; i < 3; ++i)
                    list->RemoveItem(19);
            }},
        {"others are higher",
            [&] {
                list->GetItem(5)->UI_SetLocalRectF({0, 0, 100, 77});
            }},
        {"all are higher, and low again",
            [&] {
                // Kept to be put back. The view goes through both heights without a run of the
                // desk in between.
                float const height = list->GetItem(0)->UI_GetLocalRectF(true).Height();
                list->SetRowHeight(50);
                list->SetRowHeight(height);
            }},
        {"one gets another name above", [&] { remake(3, L"other"); }},
        {"the selected one gets another name", [&] { remake(7, L"other"); }},
        {"the last one gets another name", [&] { remake(49, L"other"); }},
        {"all are made anew, one by one",
            [&] {
                for (int i = 0; i < 50; ++i)
                    remake(i, L"Item " + std::to_wstring(i));
            }},
        {"one goes below", [&] { list->RemoveItem(45); }},
        {"one goes above, and all are made anew",
            [&] {
                // Filling brings back the removed item as well, so the list has 50 again.
                list->RemoveItem(3);
                Fill();
            }},
        {"all are made anew without the first two in view",
            [&] {
                list->ClearItems();
                for (int i = 0; i < 50; ++i) {
                    if (i != 20 && i != 21)
                        list->AppendItem(L"Item " + std::to_wstring(i));
                }
            }},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Fill();
        list->SelectItem(7, /*replace=*/true, /*select=*/true);
        desk.Run();
        // Item 20 begins 5 above the view and is cut off, so that a view which jumps to the edge
        // of an item is noticed.
        list->GetScrollView()->OffsetScroll(
            {0, -5 - GetTop(L"Item 20")}, nullptr, nullptr, /*updateNow=*/true);
        // Measured at Item 22, because some cases take 20 and 21 away.
        float const top = GetTop(L"Item 22");
        ASSERT_EQ(GetTop(L"Item 20"), -5);
        c.change();
        // Once before the desk runs and once after, so that the items do not jump in between
        // either.
        EXPECT_EQ(GetTop(L"Item 22"), top);
        desk.Run();
        EXPECT_EQ(GetTop(L"Item 22"), top);
    }
}

TEST_F(ListStaysInViewTest, ItemsStayThoughTheyComeALittleLaterWhilePeoplePan)
{
    MoveTo(*list, {50, 20});
    desk.Hold(VK_MBUTTON);
    MoveTo(*list, {50, 90});
    float const scrolled = GetScrolled();
    list->ClearItems();
    // Runs while the list is empty, so the place has to be remembered until the items are back.
    desk.Run();
    Fill();
    EXPECT_EQ(GetScrolled(), scrolled);
    desk.Release(VK_MBUTTON);
}

TEST_F(ListStaysInViewTest, TheNextItemsTakeThePlaceOfAllThatPeopleDeleteInView)
{
    list->GetScrollView()->OffsetScroll(
        {0, -5 - GetTop(L"Item 20")}, nullptr, nullptr, /*updateNow=*/true);
    desk.Run();
    // Looks for the first item that begins at 100 or lower, whatever the height of an item. Those
    // from 20 up to it are left out below, and it has to take the place of Item 20.
    int next = 20;
    while (GetTop(L"Item " + std::to_wstring(next)) < 100)
        ++next;
    list->ClearItems();
    for (int i = 0; i < 50; ++i) {
        if (i < 20 || i >= next)
            list->AppendItem(L"Item " + std::to_wstring(i));
    }
    desk.Run();
    EXPECT_EQ(GetTop(L"Item " + std::to_wstring(next)), -5);
}

// Such as a marker that people add, of which most have the same name, or an item that they move
// down
TEST_F(ListStaysInViewTest, AnItemThatIsSelectedElsewhereComesIntoView)
{
    auto const fill = [&](std::vector<UTF16String> const& texts, int selected) {
        list->ClearItems();
        for (auto const& text : texts)
            list->AppendItem(text);
        list->SelectItem(selected, /*replace=*/true, /*select=*/true);
        desk.Run();
        // True if the selected item is wholly in view, since what is cut off would be missing from
        // the intersection.
        RectT<float> const item = list->GetItem(selected)->UI_GetLocalRectF(true);
        return list->GetScrollView()->GetViewedContentRectF().Intersection(item) == item;
    };
    std::vector<UTF16String> texts(30, L"Marker");
    EXPECT_TRUE(fill(texts, 0));
    // The texts do not tell which marker is new; just the selected place does.
    while (texts.size() < 33) {
        texts.push_back(L"Marker");
        EXPECT_TRUE(fill(texts, int(texts.size()) - 1)) << texts.size();
    }

    texts[3] = L"moved";
    EXPECT_TRUE(fill(texts, 3));
    // Goes one place down with each step, from 3 to 11.
    for (int place = 4; place < 12; ++place) {
        std::swap(texts[place - 1], texts[place]);
        EXPECT_TRUE(fill(texts, place)) << place;
    }
    list->GetScrollView()->ScrollIntoView({0, 112, 1, 1}, /*updateNow=*/true);
    // Of 33 items in reverse, the one at 11 is at 32 - 11 = 21.
    EXPECT_TRUE(fill({texts.rbegin(), texts.rend()}, 21)) << "in the opposite order";
    EXPECT_TRUE(fill(texts, 11));

    list->GetScrollView()->ScrollIntoView({0, 500, 1, 1}, /*updateNow=*/true);
    desk.Run();
    // Moves the selected item from 11 to 12, though nobody has selected another. That is no reason
    // to scroll.
    texts.insert(texts.begin(), L"new");
    EXPECT_FALSE(fill(texts, 12)) << "people stay where they have scrolled";
}

TEST_F(ListStaysInViewTest, TheNextPageBeginsAtItsFirstItemThoughItIsAsLong)
{
    int page = 0;
    auto const fill = [&] {
        list->ClearItems();
        for (int i = 0; i < 50; ++i)
            list->AppendItem(std::to_wstring(i) + L" of page " + std::to_wstring(page));
        list->SelectItem(0, /*replace=*/true, /*select=*/true);
        // Counted up after the filling, so that the next page differs in each text.
        ++page;
    };
    auto const scroll = [&] {
        list->GetScrollView()->ScrollIntoView({0, 500, 1, 1}, /*updateNow=*/true);
        desk.Run();
    };
    fill();
    scroll();
    // The same fill as further below, but here a click on a button asks for it, so the view goes
    // to the top.
    Click(*Show(new NextButton(fill), {300, 10, 60, 20}));
    EXPECT_EQ(GetScrolled(), 0);

    scroll();
    float const scrolled = GetScrolled();
    // Without a click this is a refill, and the view stays although the first item is selected
    // anew.
    fill();
    desk.Run();
    EXPECT_EQ(GetScrolled(), scrolled) << "all say something new each second";
}

TEST_F(ListStaysInViewTest, PeopleStayAtTheBoxThatTheyCheckThoughAllItemsSaySomethingElse)
{
    list->SetShowCheckbox(true);
    int checked = 0;
    // Has a type of its own instead of auto, as the lambda calls itself from the callbacks of the
    // boxes.
    std::function<void()> const fill = [&] {
        list->ClearItems();
        for (int i = 0; i < 50; ++i) {
            // The text contains the count, so a single check changes what all items say.
            auto const item = list->CreateItem(
                L"Keyword " + std::to_wstring(i) + L" (" + std::to_wstring(99 - checked) + L")");
            item->SetRequestCheckboxNotify(Callback([&] {
                // Counted before the filling, which needs the new number and removes the item that
                // is calling.
                ++checked;
                fill();
            }));
            list->AppendItem(item);
        }
    };
    fill();
    desk.Run();
    list->GetScrollView()->ScrollIntoView({0, 300, 1, 1}, /*updateNow=*/true);
    desk.Run();
    float const scrolled = GetScrolled();
    Click(*list, {10, 40});
    EXPECT_EQ(checked, 1);
    EXPECT_EQ(GetScrolled(), scrolled);
    // Hits the text beside the box. This click and the space key together raise the count by one.
    Click(*list, {60, 40});
    desk.Press(VK_SPACE);
    EXPECT_EQ(checked, 2);
    EXPECT_EQ(GetScrolled(), scrolled);
}

// As with a log of many lines at a time
TEST_F(ListStaysInViewTest, NewItemsComeIntoViewThoughTheySayWhatOthersSaid)
{
    for (int times = 0; times < 2; ++times) {
        // Sixty rounds replace all 50 items while their number stays the same. The second time,
        // those that go say the same as those that come, so the texts show no difference.
        for (int i = 0; i < 60; ++i) {
            list->RemoveItem(0);
            list->AppendItem(L"Done");
        }
        desk.Run();
        // The view inside the list is 100 high, so the last item has to end at its lower edge.
        EXPECT_EQ(GetScrolled() + 100, list->GetItem(49)->UI_GetLocalRectF(true).Bottom());
        // Leaves the end, so that the second pass has to bring the view back there.
        list->GetScrollView()->ScrollIntoView({0, 300, 1, 1}, /*updateNow=*/true);
        desk.Run();
    }
}

TEST_F(ControlTest, ItemsInColumnsStayInViewWhenTheListBecomesHigherAndLower)
{
    auto const list = Show(new UI_ListBox(/*horizontal=*/false, /*showCheckbox=*/false,
                               /*trackHighlight=*/false, /*wrap=*/true),
        {0, 0, 210, 104});
    list->Init();
    for (int i = 0; i < 100; ++i) {
        auto const item = list->CreateItem(std::to_wstring(i));
        // In a width of 210 at most three such items fit side by side.
        item->UI_SetLocalRectF({0, 0, 60, 20});
        list->AppendItem(item);
    }
    list->SelectItem(50, /*replace=*/true, /*select=*/true);
    // The first height is the one that the list already has, which checks that the selected item
    // came into view at all. Then the list grows and shrinks around it.
    for (float const height : {104.f, 204.f, 104.f}) {
        list->UI_SetLocalRectF({0, 0, 210, height});
        desk.Run();
        RectT<float> const item = list->GetItem(50)->UI_GetLocalRectF(true);
        EXPECT_EQ(list->GetScrollView()->GetViewedContentRectF().Intersection(item), item)
            << height;
    }
}

} // namespace zylui::controls
