/*
 * Checks which rows a UI_MultiColumnTree shows and what it reports while rows are inserted, moved,
 * removed, opened, closed and sorted. The tests change the tree through its own calls and compare
 * GetOpened(), a text with one dot for each level of depth, with the text they expect. Changes of
 * the selection gather in heard as "before > after", and PopHeard() hands them out and leaves the
 * list empty for the next step. Where a call passes noLayout, a layout call has to follow before
 * the change is told. Two tests make random changes from a fixed seed and compare the tree with a
 * plain model.
 */
#include "support/TreeTest.h"
#include "zylcore/text/Convert.h"
#include "zylcore/threads/Threads.h"
#include "zylui/controls/UI_DisclosureTriangleButton.h"
#include "zylui/entry/UI_TextEdit.h"

#include <random>
#include <sstream>

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

// The fixture holds its seven rows itself, so a row that a test takes out of the tree stays alive
// and can be asked about or put back later.
class TreeRowsTest : public TreeTest {
protected:
    // A B(C(D E) F) G, all open
    TreeRowsTest()
        : a(Append("A"))
        , b(Append("B"))
        , c(Append("C", b))
        , d(Append("D", c))
        , e(Append("E", c))
        , f(Append("F", b))
        , g(Append("G"))
    {
        ListenToSelection();
    }

    // Gives a row that knows its tree but has no place in it yet, for tests that insert it
    // themselves. The name is stored under the raw pointer, by which callbacks look it up, and
    // that entry does not keep the row alive.
    TreeRowP Make(std::string const& name)
    {
        TreeRowP const row(new UI_MultiColumnTreeRow(/*isOpen=*/true, tree.get()));
        names[row.get()] = name;
        return row;
    }

    // The order matters: members are initialised as they are declared, and the constructor appends
    // c and f into b, and d and e into c. A parent therefore has to stand before its children.
    TreeRowP a, b, c, d, e, f, g;
};

} // namespace

// In the way that the class shows
TEST_F(TreeRowsTest, PeopleRenameARowInPlace)
{
    auto const next = Show(new UI_TextEdit, {0, 270, 100, 20});
    // Puts a field over the first cell of a row, as a host does for renaming. The row is scrolled
    // into view first because only then is there sure to be a cell view to put the field in.
    auto const rename = [&](TreeRowP const& row) {
        tree->ScrollRowIntoView(row, /*alignTop=*/false, 0);
        auto const cell = row->GetCellView(0);
        boost::intrusive_ptr<UI_TextEdit> const field(new UI_TextEdit);
        cell->ChildPushBack(field);
        field->UI_SetLocalRectF(cell->UI_GetLocalRectF(false));
        field->UI_Show(true);
        field->SetValue(L"Old");
        // The row is copied into the callback and so lives as long as the callback does. The value
        // comes from the message and not from the field, because a field that is captured here
        // would own itself.
        field->NotifyWhenChanged(Callback([=](UI_ControlMessage* message) {
            names[row.get()] =
                zylcore::utility::UTF16to8(message->GetControlAs<UI_TextEdit>()->GetValue());
        }));
        // The field is still at work when it tells that editing has ended, so its removal is put
        // off to a later call on the main thread. The pointer in the inner lambda keeps the field
        // alive until then.
        field->NotifyWhenEditEnds(Callback([](auto, UI_TextEdit* edit) {
            zylcore::threads::AsyncCallFromMainThread(
                [field = boost::intrusive_ptr<UI_TextEdit>(edit)] {
                    // Meanwhile the field may have been taken out by others or be in use again,
                    // and then it has to stay as it is.
                    if (field->UI_GetParentNode() && !field->IsEditing())
                        field->UI_GetParentNode()->ChildRemove(field);
                });
        }));
        // Focus comes first, then the selection of the whole text, so that the typed "New"
        // replaces "Old" and is not added to it.
        field->UI_GainKeyboardFocus(ui::kFocusRestored);
        field->SelectAll();
    };
    // Return and a press elsewhere take over the typed text, while Escape leaves the name as "E".
    // It is not "Old" either, so neither SetValue() nor a cancelled edit may report a change.
    struct {
        char const* name;
        std::function<void()> finish;
        char const* opened;
    } const cases[] = {
        {"Return", [&] { desk.Press(VK_RETURN); }, "A B .C ..D ..New .F G"},
        {"Escape", [&] { desk.Press(VK_ESCAPE); }, "A B .C ..D ..E .F G"},
        {"a press elsewhere", [&] { Click(*next); }, "A B .C ..D ..New .F G"},
    };
    for (auto const& way : cases) {
        SCOPED_TRACE(way.name);
        // The case before may have left "New" here, which would let the next one pass or fail for
        // the wrong reason.
        names[e.get()] = "E";
        rename(e);
        desk.Type(L"New");
        way.finish();
        // Lets the removal that was put off take place; the count of children below is 0 only
        // after it.
        desk.Run();
        EXPECT_EQ(GetOpened(), way.opened);
        EXPECT_EQ(e->GetCellView(0)->ChildSize(), 0u);
    }
}

// InsertRow() returns the place among the siblings, or -1 when it refuses. The row to come behind
// has to be a child of the given parent: D lies in C, so "B, behind D" is refused and the tree
// stays as it was.
TEST_F(TreeRowsTest, RowsComeBehindOthers)
{
    EXPECT_EQ(GetOpened(), "A B .C ..D ..E .F G");
    struct {
        char const* name;
        TreeRowP parent, after;
        Long32 place;
        char const* opened;
    } const cases[] = {
        {"first of all", nullptr, nullptr, 0, "X A B .C ..D ..E .F G"},
        {"behind a row with rows in it", nullptr, b, 2, "A B .C ..D ..E .F X G"},
        {"at the end", nullptr, g, 3, "A B .C ..D ..E .F G X"},
        {"first in a row", b, nullptr, 0, "A B .X .C ..D ..E .F G"},
        {"behind a row in a row", b, c, 1, "A B .C ..D ..E .X .F G"},
        {"behind a row that lies elsewhere", b, d, -1, "A B .C ..D ..E .F G"},
        {"behind a row in a row, at the top level", nullptr, c, -1, "A B .C ..D ..E .F G"},
    };
    for (auto const& row : cases) {
        SCOPED_TRACE(row.name);
        TreeRowP const x = Make("X");
        EXPECT_EQ(tree->InsertRow(x, row.parent, row.after, false, false), row.place);
        EXPECT_EQ(GetOpened(), row.opened);
        // Taking the row out again restores the tree for the next case. After a refusal the row
        // has no place, so RemoveRow() has to return false.
        EXPECT_EQ(tree->RemoveRow(x, false, false), row.place >= 0);
        EXPECT_EQ(GetOpened(), "A B .C ..D ..E .F G");
    }
}

// A row can be in one place at a time, and a refused AppendRow() returns -1. Refused are a tree
// before Init(), a null row, and rows that are in the tree already, whichever parent is given.
TEST_F(TreeRowsTest, RowsHaveOnePlace)
{
    boost::intrusive_ptr<UI_MultiColumnTree> const other(new UI_MultiColumnTree);
    tree->SetSupportNoneSelected(false);
    EXPECT_EQ(other->AppendRow(new UI_MultiColumnTreeRow(true, other.get()), nullptr, false), -1)
        << "before Init()";
    EXPECT_EQ(tree->AppendRow(nullptr, nullptr, false), -1);
    EXPECT_EQ(tree->AppendRow(d, nullptr, false), -1);
    EXPECT_EQ(tree->AppendRow(a, b, false), -1);
    // With B out of the tree its branch still hangs together, so D is inside B. Appending B to D
    // or to itself would make a ring, and both are refused.
    tree->RemoveRow(b, false, true);
    EXPECT_EQ(tree->AppendRow(b, d, false), -1) << "in itself";
    EXPECT_EQ(tree->AppendRow(b, b, false), -1);
    // B is the first row in A, hence 0. Its branch comes along one level deeper, so D goes from
    // two dots to three.
    EXPECT_EQ(tree->AppendRow(b, a, false), 0);
    EXPECT_EQ(GetOpened(), "A .B ..C ...D ...E ..F G");
}

TEST_F(TreeRowsTest, ATreeKnowsNoRowsOfAnother)
{
    auto const other = Show(new UI_MultiColumnTree, {210, 10, 100, 191});
    other->Init(Flags<ULong32>());
    // A thousand rows make the index of the last one, 999, far larger than this tree's seven
    // opened rows. Code that used the index of a foreign row here would reach beyond the end.
    for (int i = 0; i < 1000; ++i)
        other->CreateAndAppendRow(nullptr, /*noLayout=*/true, /*isOpen=*/true);
    TreeRowP const row = other->GetRow(999);
    EXPECT_EQ(tree->GetOpenedRows().Find(row.get()), OpenedRows::kNone);
    EXPECT_EQ(b->GetChildRowIndex(row), -1);
    EXPECT_EQ(tree->GetCellRect(*row, 0), RectT<float>());
    tree->SetSupportMultipleSelections(true);
    tree->SelectRow(a, true, true, true);
    // Goes through a plain press, one with Shift and one with Control, as these select in
    // different ways. None of them may touch the selection of A.
    for (unsigned char const modifier : {0, int(ui::kModKeyShift), int(ui::kModKeyControl)})
        tree->SelectRowsLogicallyOnMouseDown(row, Flags<unsigned char>(modifier));
    EXPECT_EQ(GetSelected(), "A");
}

TEST_F(TreeRowsTest, RemovedRowsTakeWhatIsInThemOutOfTheSelection)
{
    tree->SetSupportMultipleSelections(true);
    tree->SelectRows({a, d, e, g}, true, true, true);
    // D and E leave the selection with B, in which they lie, and all of it is told in one message.
    // The second call finds B gone, returns false and tells nothing.
    EXPECT_TRUE(tree->RemoveRow(b, false, false));
    EXPECT_FALSE(tree->RemoveRow(b, false, false));
    EXPECT_THAT(PopHeard(), ElementsAre("A ..D ..E G > A G"));
    EXPECT_EQ(GetOpened(), "A G");
    EXPECT_FALSE(tree->IsRowSelected(d));
    tree->SelectRow(d, false, false, true); // in the branch that has gone
    tree->SelectRows({d, e}, false, false, true);
    EXPECT_THAT(PopHeard(), IsEmpty());
    EXPECT_EQ(GetSelected(), "A G");

    tree->SetSupportNoneSelected(false);
    a->SetUserSelectable(false);
    tree->AppendRow(b, nullptr, true);
    // With topLevelOnly, D is passed over because it lies in C, while A and G go. As an empty
    // selection is not supported now, B is selected in their place, and this is told after the
    // loss as a message of its own.
    tree->RemoveRows({a, g, d}, /*topLevelOnly=*/true);
    EXPECT_EQ(GetOpened(), "B .C ..D ..E .F");
    EXPECT_THAT(PopHeard(), ElementsAre("A G > ", " > B"));

    tree->SelectRow(d, true, true, true);
    // D, which was selected, goes with the branch, and B is chosen again for the same reason as
    // before. When RemoveAllRows() leaves no row to choose, the loss is the last message.
    tree->RemoveChildRows(b, /*silent=*/false);
    EXPECT_EQ(GetOpened(), "B");
    EXPECT_EQ(d->GetParentRow(), nullptr);
    EXPECT_THAT(PopHeard(), ElementsAre("D > ", " > B")); // told when all is done
    tree->RemoveAllRows(/*silent=*/false);
    EXPECT_EQ(GetOpened(), "");
    EXPECT_THAT(PopHeard(), ElementsAre("B > "));
}

// While noLayout is set, the tree keeps the lost selection to itself. Any of these four calls has
// to tell it, once and for both rows together.
TEST_F(TreeRowsTest, RowsThatGoOneByOneAreToldOfWithTheLayout)
{
    tree->SetSupportMultipleSelections(true);
    for (auto const& layOut : std::initializer_list<std::function<void()>>{
             [&] { tree->LayoutAfterRemoveRow(); },
             [&] { tree->LayoutAfterAppendRow(nullptr); },
             [&] { tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true); },
             [&] { tree->SortTree(); },
         }) {
        tree->SelectRows({a, g}, true, true, true);
        for (auto const& row : {a, g})
            tree->RemoveRow(row, /*topLevelOnly=*/true, /*noLayout=*/true);
        EXPECT_THAT(PopHeard(), IsEmpty());
        layOut();
        EXPECT_THAT(PopHeard(), ElementsAre("A G > "));
        // Puts both rows back at the end for the next of the four calls; their order among the
        // others does not matter here.
        for (auto const& row : {a, g})
            tree->AppendRow(row, nullptr, /*noLayout=*/true);
    }
    tree->SelectRows({a, g}, true, true, true);
    tree->RemoveRow(a, /*topLevelOnly=*/true, /*noLayout=*/true);
    // A new choice before the layout must not split the report: the loss of A and the choice of B
    // arrive as the single "A G > B", with the selection from before the removal on the left.
    tree->SelectRow(b, /*exclusive=*/true, /*silent=*/false, /*clearCellSelection=*/true);
    tree->LayoutAfterRemoveRow();
    EXPECT_THAT(PopHeard(), ElementsAre("A G > B"));
}

// Some owners always have something selected.
TEST_F(TreeRowsTest, ARemovedRowIsNotSelectedAgain)
{
    // The callback selects while the tree is still telling of a removal. Row 0 has to be B by
    // then, or the row that is just going would be selected once more.
    tree->SetRowsSelectionChangedCallback(Callback([this](TreeRowList const&) {
        if (!tree->IsAnyRowSelected())
            tree->SelectRow(tree->GetRow(0), true, false, true);
    }));
    tree->SelectRow(a, true, true, true);
    tree->RemoveRow(a, /*topLevelOnly=*/true, /*noLayout=*/false);
    EXPECT_EQ(GetSelected(), "B");
    // With B and G gone there is no row 0 left, and the callback has to leave the selection empty.
    tree->RemoveRows({b, g}, /*topLevelOnly=*/true);
    EXPECT_EQ(GetSelected(), "");
}

TEST_F(TreeRowsTest, RowsOpenAndClose)
{
    tree->SetRowOpenStateChangedCallback(Callback([this](TreeRowP row, bool open) {
        heard.push_back((open ? "+" : "-") + names[row.get()]);
    }));
    tree->CloseRow(c);
    EXPECT_EQ(GetOpened(), "A B .C .F G");
    // Closing B twice is told once. Opening C inside the closed B is told at once but shows
    // nothing; its rows D and E appear when B opens.
    tree->CloseRow(b);
    tree->CloseRow(b);
    EXPECT_EQ(GetOpened(), "A B G");
    EXPECT_EQ(d->GetCellRect(0), RectT<float>());
    tree->OpenRow(c); // in a closed one
    EXPECT_EQ(GetOpened(), "A B G");
    tree->OpenRow(b);
    EXPECT_EQ(GetOpened(), "A B .C ..D ..E .F G");
    EXPECT_THAT(PopHeard(), ElementsAre("-C", "-B", "+C", "+B"));

    {
        // The layout waits for the end of this scope, yet the states change and are told at once.
        // H comes after the rows were closed, so there is no "-H".
        UI_MultiColumnTree::ScDeferLayoutForOpenAndCloseRow const defer(tree);
        tree->CloseAllTopLevelRows();
        Append("H");
    }
    EXPECT_EQ(GetOpened(), "A B G H");
    EXPECT_THAT(PopHeard(), ElementsAre("-A", "-B", "-G"));
    tree->OpenRow(b);
    {
        UI_MultiColumnTree::ScDeferLayoutForOpenAndCloseRow const defer(tree);
        Append("I", b);
        tree->RemoveRow(b, false, false);
        // Still inside the scope: the opened rows have to be right before the layout that was put
        // off, even after a row came into B and B itself went.
        EXPECT_EQ(GetOpened(), "A G H");
    }

    // Some hosts fill their tree while they construct it.
    class FullTree : public UI_MultiColumnTree {
    public:
        FullTree()
        {
            Init(Flags<ULong32>());
            // The inner call makes a closed row at the top level and the outer one puts a second
            // row into it, so two rows are opened afterwards. No pointer owns the tree yet while
            // its constructor runs.
            CreateAndAppendRow(CreateAndAppendRow(nullptr, false, false), false, false);
            OpenAllTopLevelRows();
        }
    };
    boost::intrusive_ptr<FullTree> const full(new FullTree);
    EXPECT_EQ(full->GetOpenedRows().size(), 2u);
}

TEST_F(TreeRowsTest, AQuickHandPressesNoTriangleThatHasGone)
{
    tree->LayoutAfterAppendRow(nullptr);
    Paint();
    // Taken while C is still shown, because closing B removes the triangle. Its place, the third
    // row, then belongs to G, and the click there must not reach C.
    POINT const triangle = OnScreen(*c->GetSpinner_(), {5, 5});
    tree->CloseRow(b);
    EXPECT_FALSE(c->GetSpinner_());
    EXPECT_TRUE(b->GetSpinner_());
    desk.Click(triangle);
    EXPECT_TRUE(c->IsOpen());
}

TEST_F(TreeRowsTest, ARowThatComesWhileItsParentIsSortedIsThereOnce)
{
    tree->CloseRow(b);
    // Appends a row in the middle of the sort. The count is 2 with C and F alone, so H is added
    // once although the function is called again. Returning false makes all rows equal, which
    // leaves them in their order.
    tree->SetRowSortingFunction(Callback([this](auto const*, auto const*) {
        if (b->CountChildRows() == 2)
            Append("H", b);
        return false;
    }));
    tree->OpenRow(b);
    EXPECT_EQ(GetOpened(), "A B .C ..D ..E .F .H G");
}

// Each change finds its place among the opened rows by itself.
TEST_F(TreeRowsTest, OpenedRowsStayRightWhateverChanges)
{
    // A fixed seed gives the same changes in each run, so the round named in a failure can be
    // reached again.
    std::mt19937 random(1);
    auto const choose = [&random](std::size_t count) { return random() % count; };
    TreeRows all{a, b, c, d, e, f, g};
    auto const changeOne = [&] {
        TreeRowP const row = all[choose(all.size())];
        TreeRowP const other = all[choose(all.size())];
        // Six and seven both end in the default, so appending is twice as likely as any other
        // kind. Calls that the tree refuses, such as putting a row into itself, are part of what
        // is tried.
        switch (choose(8)) {
        case 0:
            tree->OpenRow(row);
            break;
        case 1:
            tree->CloseRow(row);
            break;
        case 2:
            tree->SetRowHasCustomChild(row, choose(3) == 0, 40);
            break;
        case 3:
            tree->RemoveRow(row, false, true);
            break;
        case 4:
            // Tried one time in four, about once in 32 changes, as it empties a whole level at
            // once.
            if (choose(4) == 0)
                tree->RemoveChildRows(row, true);
            break;
        case 5:
            tree->InsertRow(row, other->GetParentRow(), other, true, true);
            break;
        default:
            tree->AppendRow(row, choose(4) == 0 ? nullptr : other, true);
        }
    };
    // The plain model: walks down from a row and collects what should be shown. A closed row hides
    // its children, and so does one with a custom child, which takes their place.
    std::function<void(TreeRowP const&, TreeRows&)> const collect = [&](auto const& row,
                                                                        TreeRows& rows) {
        rows.push_back(row);
        if (row->IsOpen() && !row->HasCustomChild()) {
            for (auto const& child : row->GetChildRows())
                collect(child, rows);
        }
    };

    for (int i = 0; i < 30; ++i)
        all.push_back(Make(std::to_string(i)));
    for (int round = 0; round < 3000; ++round) {
        if (choose(10) == 0) {
            // Five changes share one layout at the end of the scope, so they meet opened rows that
            // have not been laid out in between.
            UI_MultiColumnTree::ScDeferLayoutForOpenAndCloseRow const defer(tree);
            for (int i = 0; i < 5; ++i)
                changeOne();
        } else {
            changeOne();
        }
        TreeRows expected;
        for (ULong32 i = 0; i < tree->CountRows(false); ++i)
            collect(tree->GetRow(i), expected);
        ASSERT_EQ(GetOpened(), AsText(expected)) << "in round " << round;
    }
}

TEST_F(TreeRowsTest, TextsAreAskedForOnceInASort)
{
    std::map<std::string, int> asked;
    tree->SetCellSortDataFunction(Callback([&](TreeRowP row, ULong32) {
        ++asked[names[row.get()]];
        return UTF16String(1, static_cast<wchar_t>(names[row.get()][0]));
    }));
    tree->SetRowSortingFunction(Callback([this](auto* x, auto* y) {
        return tree->GetCellSortData(x, 0) > tree->GetCellSortData(y, 0);
    }));
    // D and E are hidden now and must not be asked for their texts. They are sorted when C opens
    // again, which is why E then stands before D.
    tree->CloseRow(c);
    tree->SortTree();
    EXPECT_EQ(GetOpened(), "G B .F .C A");
    EXPECT_THAT(asked,
        ElementsAre(std::pair("A", 1), std::pair("B", 1), std::pair("C", 1), std::pair("F", 1),
            std::pair("G", 1)));
    tree->OpenRow(c);
    EXPECT_EQ(GetOpened(), "G B .F .C ..E ..D A");

    TreeRowP const x = Make("X");
    // The 0 is the place where a row was put in, before any sorting. A2 has the same sort text as
    // A, "A", and goes to the end beside it, ahead of A because it came in ahead.
    EXPECT_EQ(tree->InsertRow(x, nullptr, nullptr, false, /*noSort=*/true), 0);
    EXPECT_EQ(tree->InsertRow(Make("A2"), nullptr, nullptr, false, /*noSort=*/false), 0);
    EXPECT_EQ(GetOpened(), "X G B .F .C ..E ..D A2 A");
}

// Beside lists that are sorted as a whole each time
TEST_F(TreeRowsTest, SortedRowsComeGoAndChangeOneByOne)
{
    std::mt19937 random(1);
    auto const choose = [&random](std::size_t count) { return random() % count; };
    bool ascending = true;
    auto const isLess = [&](UI_MultiColumnTreeRow const* x, UI_MultiColumnTreeRow const* y) {
        return ascending ? names[x] < names[y] : names[y] < names[x];
    };
    tree->SetRowSortingFunction(Callback(isLess));
    tree->SortTree();
    // Turns the order round twice, first descending and then ascending again. Although the call
    // names B alone, all levels have to follow.
    for (char const* const opened : {"G B .F .C ..E ..D A", "A B .C ..D ..E .F G"}) {
        ascending = !ascending; // which the tree notices with the next row
        tree->LayoutAfterInsertRow(b, /*noSort=*/false);
        EXPECT_EQ(GetOpened(), opened);
    }
    // A becomes "Z" and goes last; G becomes "0", goes first, and then returns as "G". The call
    // names B each time, so the tree has to find the changed row by itself.
    for (auto const& [row, name] : {std::pair(a, "Z"), std::pair(g, "0"), std::pair(g, "G")}) {
        names[row.get()] = name; // so does it other texts
        tree->LayoutAfterInsertRow(b, /*noSort=*/false);
    }
    EXPECT_EQ(GetOpened(), "B .C ..D ..E .F G Z");

    TreeRowP const many = Append("~"); // among which nobody sorts all for one
    for (int i = 0; i < 1000; ++i)
        Append("", many);
    tree->SortTree();
    // The model holds the children of each parent in order, with nullptr for the top level. "~"
    // sorts behind letters and digits, hence its place at the end.
    std::map<TreeRowP, TreeRows> plain{{nullptr, {b, g, a, many}}, {b, {c, f}}, {c, {d, e}}};
    TreeRows all{a, b, c, d, e, f, g};
    TreeRows out;
    for (int round = 0; round < 500; ++round) {
        TreeRowP row = all[choose(all.size())];
        TreeRowP const parent = row->GetParentRow();
        // Of ten kinds, 0 to 5 insert and 6 and 7 remove, but only a row without children while
        // more than five are left. 8 turns the order round. 9, and a removal that is not possible,
        // rename the row.
        std::size_t const kind = choose(10);
        if (kind < 6) { // another one comes, beside that one
            row = out.empty() ? Make("") : out.back();
            if (!out.empty())
                out.pop_back();
            names[row.get()] = std::to_string(choose(50));
            auto& siblings = plain[parent];
            std::size_t const place = choose(siblings.size() + 1);
            // Tree and model insert at the same place, because that place decides the order among
            // equal names. Names are drawn from 50 numbers and compared as text, so they repeat,
            // and "10" comes before "9".
            TreeRowP const after = place > 0 ? siblings[place - 1] : nullptr;
            siblings.insert(siblings.begin() + std::ptrdiff_t(place), row);
            all.push_back(row);
            // Kinds 0 and 1 leave the layout to the next call, which is given the row for 0 and
            // nullptr for 1. For 2 to 5 it is a second layout that must change nothing.
            tree->InsertRow(row, parent, after, /*noLayout=*/kind < 2, /*noSort=*/false);
            tree->LayoutAfterInsertRow(kind == 1 ? nullptr : row, /*noSort=*/false);
        } else if (kind < 8 && row->GetChildRows().empty() && all.size() > 5) {
            auto& siblings = plain[parent];
            siblings.erase(std::find(siblings.begin(), siblings.end(), row));
            all.erase(std::find(all.begin(), all.end(), row));
            out.push_back(row);
            tree->RemoveRow(row, /*topLevelOnly=*/false, /*noLayout=*/choose(2) == 0);
        } else if (kind == 8) {
            ascending = !ascending;
            tree->SortTree();
        } else {
            names[row.get()] = std::to_string(choose(50));
            tree->LayoutAfterInsertRow(row, /*noSort=*/false);
        }
        for (auto& [above, siblings] : plain) {
            // A stable sort keeps equal names as they lay, so the tree has to do the same to agree
            // with the model.
            std::stable_sort(siblings.begin(), siblings.end(),
                [&](auto const& x, auto const& y) { return isLess(x.get(), y.get()); });
            for (std::size_t i = 0; i < siblings.size(); ++i)
                ASSERT_EQ(
                    above ? above->GetChildRow(ULong32(i)) : tree->GetRow(ULong32(i)), siblings[i])
                    << "in round " << round;
        }
    }
}

// As when a host reads a long folder again, names none and lays out once
TEST_F(TreeRowsTest, OthersAreSortedBesideANewRow)
{
    std::map<UI_MultiColumnTreeRow const*, int> sizes;
    tree->SetRowSortingFunction(
        Callback([&sizes](auto const* x, auto const* y) { return sizes[x] < sizes[y]; }));
    for (int i = 0; i < 2000; ++i)
        sizes[Append("file").get()] = i;
    tree->SortTree();
    // No layout comes in between, so the places hold: these rows get the sizes 4900, 4800 and 4700
    // and belong at the end. The new row of size 1000 belongs in the middle, and the layout is
    // told of none of them.
    for (ULong32 const place : {100u, 200u, 300u})
        sizes[tree->GetRow(place).get()] = 5000 - int(place); // they have grown
    sizes[Append("new").get()] = 1000;
    tree->LayoutAfterInsertRow(nullptr, /*noSort=*/false);
    Paint();
    std::vector<int> order;
    // The fixture's own rows have no entry, and the map gives them 0. They stand in front, and
    // those inside B do not disturb the order.
    for (auto const& row : tree->GetOpenedRows())
        order.push_back(sizes[row.get()]);
    EXPECT_TRUE(std::is_sorted(order.begin(), order.end()));
}

TEST_F(TreeRowsTest, HostsSortWhatIsInOneRow)
{
    // Makes the protected function reachable. A pointer taken through Host is still one to a
    // member of UI_MultiColumnTree, so it can be called on a tree that is no Host.
    struct Host : UI_MultiColumnTree {
        using UI_MultiColumnTree::SortOpenedRows;
    };

    std::string asked;
    tree->SetCellSortDataFunction(Callback([&](TreeRowP row, ULong32) {
        asked += names[row.get()];
        return UTF16String(1, static_cast<wchar_t>(names[row.get()][0]));
    }));
    tree->SetRowSortingFunction(Callback([this](auto* x, auto* y) {
        return tree->GetCellSortData(x, 0) < tree->GetCellSortData(y, 0);
    }));
    TreeRowP const parent = Append("X");
    for (char const* const name : {"4", "2", "5", "1", "3"})
        Append(name, parent);
    (tree.get()->*&Host::SortOpenedRows)(parent);
    EXPECT_EQ(AsText(parent->GetChildRows()), ".1 .2 .3 .4 .5");
    std::sort(asked.begin(), asked.end());
    EXPECT_EQ(asked, "12345"); // each once
}

TEST_F(TreeRowsTest, TheDumpHasALineForEachRow)
{
    std::ostringstream out;
    tree->DumpDataToStream(out, L"|");
    EXPECT_EQ(out.str(), "");
    tree->SetRequestDataForCellOfRowCallback(Callback([this](TreeRowP row, ULong32 column) {
        return UTF16String(1, static_cast<wchar_t>(names[row.get()][0])) + std::to_wstring(column);
    }));
    tree->SetRequestDataForCustomChildOfRowCallback(Callback([](TreeRowP) { return L"\u00e4"; }));
    // C's panel stands in the dump in place of D and E. Closing B leaves no rows out, since C and
    // F still follow it with a tab.
    tree->SetRowHasCustomChild(c, true, 40);
    tree->CloseRow(b);
    tree->DumpDataToStream(out, L"|");
    EXPECT_EQ(out.str(),
        "A0|A1|A2|\r\nB0|B1|B2|\r\n\tC0|C1|C2|\r\n\u00e4\r\n\tF0|F1|F2|\r\nG0|G1|G2|\r\n");
}

TEST_F(TreeRowsTest, ARowThatWasScrolledIntoViewHasCells)
{
    tree->CloseRow(b);
    Paint();
    tree->OpenRow(b);
    // Nothing is painted between opening and asking, so this call has to provide the cells even
    // where no scrolling is needed.
    tree->ScrollRowIntoView(d, /*alignTop=*/false, 0); // it is there already
    EXPECT_TRUE(d->GetCellView(0));
}

// Hosts put controls into the cells of a row that they have just added.
TEST_F(TreeRowsTest, NewRowsHaveTheirCellsBeforeAllArePaintedTogether)
{
    // Finishes the painting that is still due, so that the counter starts from a quiet tree.
    desk.Run();
    int painted = 0;
    tree->SetDrawCellOfRowCallback(Callback([&] { ++painted; }));
    for (TreeRowP const& parent : {TreeRowP(), c}) {
        for (int i = 0; i < 50; ++i) {
            TreeRowP const row = Make("new");
            i % 2 ? tree->InsertRow(row, parent, nullptr, /*noLayout=*/false, /*noSort=*/true)
                  : tree->AppendRow(row, parent, /*noLayout=*/false);
            // A row has its cells and lies in view as soon as it is added, whether it came first
            // or last. Column 2 is the last of the three.
            ASSERT_TRUE(row->GetCellView(2)) << i;
            ASSERT_TRUE(tree->IsRowVisible(row)) << i;
            tree->SetRowHasCustomChild(row, /*hasCustomChild=*/i % 5 == 0, 10);
            ASSERT_EQ(row->GetCustomChild() != nullptr, i % 5 == 0) << i;
        }
        // Adding fifty rows paints nothing. Then one pass paints each visible cell once, which
        // gives rows times columns.
        EXPECT_EQ(painted, 0);
        desk.Run();
        EXPECT_EQ(painted, tree->GetVisibleRows().size() * tree->GetNumberOfColumns());
        painted = 0;
    }
}

// Else the first of them would have two, one over the other.
TEST_F(TreeRowsTest, RowsGetTheControlsOfHostsOnceThoughAColumnComesWithNewRows)
{
    Paint();
    tree->SetRowVisibilityChangedCallback(Callback([](TreeRowP const& row) {
        if (row->HasCellViews())
            Add(*row->GetCellView(0), {0, 0, 18, 18});
    }));
    tree->AppendRow(Make("new"), nullptr, /*noLayout=*/false);
    tree->SetNumberOfColumns(4);
    Paint();
    for (TreeRowP const& row : tree->GetVisibleRows())
        EXPECT_EQ(row->GetCellView(0)->ChildSize(), 1u) << names[row.get()];
}

// Hosts fill them as they come into view.
TEST_F(TreeRowsTest, EachRowComesWithItsPanel)
{
    Paint();
    tree->SetRowVisibilityChangedCallback(Callback([this](TreeRowP const& row) {
        heard.push_back(names[row.get()] + (row->GetCustomChild() ? " with its panel" : ""));
    }));
    for (std::string const name : {"X", "Y"}) {
        TreeRowP const row = Make(name);
        // The panel is set between inserting and laying out, so a row has to be told of with its
        // panel and not once before it. Y comes in above X, hence the order from the top down.
        tree->InsertRow(row, nullptr, nullptr, /*noLayout=*/true, /*noSort=*/true);
        tree->SetRowHasCustomChild(row, true, 5);
        tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    }
    Paint();
    EXPECT_THAT(PopHeard(), ElementsAre("Y with its panel", "X with its panel"));
}

TEST_F(TreeRowsTest, APanelThatSlidesOpenCoversNoRows)
{
    tree->SetRowHasCustomChild(a, /*hasCustomChild=*/true, 5);
    auto const empty = GetPicture();
    // The field starts at 10 in a panel 5 high. If it were not cut off, it would be drawn over the
    // rows below.
    Add<UI_TextEdit>(*a->GetCustomChild(), {20, 10, 50, 18});
    EXPECT_EQ(GetPicture(), empty);
}

TEST_F(TreeRowsTest, RowsOfHostsStillHaveTheirRowsWhenTheseAreToGo)
{
    struct HostRow : UI_MultiColumnTreeRow {
        HostRow(UI_MultiColumnTree* tree, std::vector<ULong32>& counts)
            : UI_MultiColumnTreeRow(/*isOpen=*/true, tree)
            , heard(counts)
        {
        }
        void RemoveAllChildRows() override
        {
            // Counts before the base class clears the children, as a host's override would that
            // still needs them.
            heard.push_back(CountChildRows());
            UI_MultiColumnTreeRow::RemoveAllChildRows();
        }
        std::vector<ULong32>& heard;
    };
    std::vector<ULong32> counts;
    TreeRowP parent = g;
    for (int count : {1, 2, 3}) {
        for (int i = 0; i < count; ++i)
            tree->AppendRow(new HostRow(tree.get(), counts), parent, /*noLayout=*/true);
        parent = parent->GetChildRow(0);
    }
    // A parent is asked before its children, and one branch is finished before the next: the row
    // with two rows, its first with three, these three with none, and last the second of the two.
    tree->RemoveChildRows(g, /*silent=*/true);
    EXPECT_THAT(counts, ElementsAre(2, 3, 0, 0, 0, 0));
}

TEST_F(TreeRowsTest, RowsLieInRowsAsDeepAsHostsLike)
{
    tree->SetRowSortingFunction(Callback([](auto* x, auto* y) { return x < y; }));
    tree->RemoveAllRows(/*silent=*/true);
    TreeRowP row = Make("innermost");
    for (int i = 1; i < 50'000; ++i) {
        TreeRowP const parent(new UI_MultiColumnTreeRow(/*isOpen=*/true, tree.get()));
        // Builds the chain from the inside out: the row so far goes into a new parent, which
        // becomes the row. With the innermost, 49,999 turns give 50,000 levels, so code that calls
        // itself for each level would run out of stack.
        tree->AppendRow(std::exchange(row, parent), parent, /*noLayout=*/true);
    }
    tree->AppendRow(row, nullptr, /*noLayout=*/true);
    tree->SortTree();
    EXPECT_EQ(tree->GetOpenedRows().size(), 50'000u);
    tree->SelectRow(tree->GetOpenedRow(49'999), true, /*silent=*/true, true);
    tree->RemoveRow(row, /*topLevelOnly=*/false, /*noLayout=*/false);
    EXPECT_FALSE(tree->IsAnyRowSelected());
    // Drops the last hold on the outermost row, and with it the whole chain, which must not be
    // taken down by nested destructors either.
    row = nullptr; // with all in it
}

TEST_F(TreeRowsTest, RowsOutliveTheirTree)
{
    Paint();
    auto const cell = c->GetCellView(0);
    ASSERT_TRUE(cell);
    content->ChildRemove(tree);
    tree = nullptr;
    EXPECT_EQ(c->GetTree_(), nullptr);
    EXPECT_EQ(c->GetCellRect(0), RectT<float>());
    EXPECT_EQ(c->GetParentRow(), b);
    // B still owns C as its child, so C lives until B is released in the next line. The cell, held
    // here, outlives both and then has to answer with no row.
    c = d = e = nullptr;
    b = nullptr;
    EXPECT_EQ(static_cast<CellView&>(*cell).GetTreeRow(), nullptr);
}

} // namespace zylui::controls
