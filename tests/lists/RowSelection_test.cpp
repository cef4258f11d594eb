/*
 * Checks the list of selected rows by itself, with bare rows and no tree: how rows are added,
 * removed and cut down to a clicked one, and how owners are told. A change is followed either by
 * KeepSilent, by TellLater, which gathers several for one message, or by BeginTelling, which hands
 * out the rows from before. The last test compares this with plain copies in a long random run.
 */
#include "zylui/lists/RowSelection.h"

#include "support/NodeTest.h"

#include <random>

namespace zylui::controls {

namespace {

struct NestingRow : UI_MultiColumnTreeRow {
    NestingRow()
        : UI_MultiColumnTreeRow(/*isOpen=*/true, nullptr)
    {
    }
    using UI_MultiColumnTreeRow::AppendChildRow;
};

// Eight rows that lie below each other
class RowSelectionTest : public ::testing::Test {
protected:
    RowSelectionTest()
    {
        for (auto& row : rows) {
            row = new NestingRow;
            top.Insert(row, top.empty() ? nullptr : top.back());
        }
    }

    void Select(std::initializer_list<int> places)
    {
        selection.Clear();
        for (int const place : places)
            selection.Add(rows[std::size_t(place)]);
    }
    std::vector<int> GetPlaces(TreeRowList const& list) const
    {
        // A row that is not among the eight gets place 8, which no expected list has.
        std::vector<int> places;
        for (auto const& row : list)
            places.push_back(int(std::find(rows.begin(), rows.end(), row) - rows.begin()));
        return places;
    }

    // Eight empty places, which the constructor fills.
    TreeRows rows{8};
    SiblingRows top;
    OpenedRows const opened{top};
    RowSelection selection;
};

using Places = std::vector<int>;

} // namespace

TEST_F(RowSelectionTest, ARowIsThereAsOftenAsItWasSelected)
{
    Select({2, 5, 2, 1});
    // The first of the two goes, so 5 now leads and the later 2 stays behind it.
    selection.Remove(rows[2].get());
    EXPECT_EQ(GetPlaces(selection.GetRows()), Places({5, 2, 1}));
    EXPECT_TRUE(selection.Contains(rows[2].get()));
    selection.Remove(rows[2].get());
    EXPECT_FALSE(selection.Contains(rows[2].get()));
    EXPECT_FALSE(selection.Remove(rows[2].get()));
}

TEST_F(RowSelectionTest, ItShrinksToAClickedRow)
{
    struct {
        std::initializer_list<int> selected;
        int clicked;
        Places left;
    } const cases[] = {
        {{2, 3, 4, 5, 6}, 4, {2, 3, 4}}, {{6, 5, 4, 3}, 5, {6, 5}}, {{2, 3, 4}, 2, {2}},
        {{4, 1, 6}, 1, {4, 1}}, {{2, 4, 3, 6}, 4, {2, 3, 4}}, // from which keys go on
    };
    // What stays are the selected rows from the first one to the clicked one as they lie on
    // screen, not as they were selected. From 2, 4, 3, 6 with a click on 4 come 2, 3, 4, with the
    // clicked row last.
    for (auto const& c : cases) {
        Select(c.selected);
        selection.ShrinkTo(rows[std::size_t(c.clicked)].get(), opened);
        EXPECT_EQ(GetPlaces(selection.GetRows()), c.left);
    }
}

TEST_F(RowSelectionTest, OwnersHearOnceOfAllRowsThatGo)
{
    TreeRowP const child(new NestingRow);
    static_cast<NestingRow&>(*rows[1]).AppendChildRow(child);
    Select({0, 1, 3});
    selection.Add(child);
    selection.SetAnchor(child);
    selection.RemoveBranch(*rows[3]);
    // Row 3 is gone without a word, so it must not turn up in what is told below.
    selection.KeepSilent();
    EXPECT_FALSE(selection.HasUntold());
    // Takes the child along, and the anchor with it.
    selection.RemoveBranch(*rows[1]);
    selection.TellLater();
    selection.RemoveBranch(*rows[0]);
    selection.TellLater();
    EXPECT_TRUE(selection.GetRows().empty());
    EXPECT_FALSE(selection.GetAnchor());
    EXPECT_TRUE(selection.HasUntold());
    EXPECT_EQ(selection.BeginTelling(), TreeRowList({rows[0], rows[1], child}));
    EXPECT_FALSE(selection.HasUntold());
}

// Beside plain copies, while owners answer with changes, keep what they are told, or copy it
TEST_F(RowSelectionTest, OwnersHearWhatWasSelectedBefore)
{
    // A fixed seed repeats the same run each time.
    std::mt19937 random(1);
    auto const choose = [&random](std::size_t count) { return random() % count; };
    TreeRowList previous;
    std::function<void(int)> const change = [&](int depth) {
        TreeRowList const before = selection.GetRows();
        bool const adds = choose(2) == 0;
        if (adds) {
            // Only adding moves the previous selection on; after a removal it must still be the
            // one from before the last adding.
            selection.RememberPrevious();
            previous = before;
            if (choose(4) == 0)
                selection.Clear();
            selection.Add(rows[choose(rows.size())]);
        } else {
            selection.Remove(rows[choose(rows.size())].get());
        }
        if (choose(3) == 0) {
            selection.KeepSilent();
        } else {
            TreeRowList told = selection.BeginTelling();
            ASSERT_EQ(told, before);
            // Changes again between the beginning and the end of telling, up to four deep.
            if (depth < 3 && choose(4) == 0)
                change(depth + 1);
            // The list comes back as a copy, or moved, or not at all, as when an owner keeps it.
            if (choose(4) == 0)
                selection.EndTelling(TreeRowList(told));
            else if (choose(4) > 0)
                selection.EndTelling(std::move(told));
        }
        ASSERT_EQ(selection.GetPrevious(), previous);
    };
    // A failed ASSERT leaves only the lambda, so the loop has to ask for it.
    for (int round = 0; round < 2000 && !HasFatalFailure(); ++round)
        change(0);
}

} // namespace zylui::controls
