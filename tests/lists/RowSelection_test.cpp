#include "src/lists/RowSelection.h"

#include "support/NodeTest.h"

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
        for (auto& row : rows)
            row = new NestingRow;
        opened.Insert(0, rows);
    }

    void Select(std::initializer_list<int> places)
    {
        selection.Clear();
        for (int const place : places)
            selection.Add(rows[std::size_t(place)]);
    }
    std::vector<int> GetPlaces(TreeRowList const& list) const
    {
        std::vector<int> places;
        for (auto const& row : list)
            places.push_back(int(std::find(rows.begin(), rows.end(), row) - rows.begin()));
        return places;
    }

    TreeRows rows{8};
    OpenedRows opened;
    RowSelection selection;
};

using Places = std::vector<int>;

} // namespace

TEST_F(RowSelectionTest, ARowIsThereAsOftenAsItWasSelected)
{
    Select({2, 5, 2, 1});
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
        {{2, 3, 4, 5, 6}, 4, {2, 3, 4}},
        {{6, 5, 4, 3}, 5, {6, 5}},
        {{2, 3, 4}, 2, {2}},
        {{4, 1, 6}, 1, {4, 1}},
    };
    for (auto const& c : cases) {
        Select(c.selected);
        selection.ShrinkTo(rows[std::size_t(c.clicked)].get(), opened);
        EXPECT_EQ(GetPlaces(selection.GetRows()), c.left);
    }
}

TEST_F(RowSelectionTest, OwnersHearOnceOfAllRowsThatGo)
{
    using Telling = RowSelection::Telling;

    TreeRowP const child(new NestingRow);
    static_cast<NestingRow&>(*rows[1]).AppendChildRow(child);
    Select({0, 1, 3});
    selection.Add(child);
    selection.SetAnchor(child);
    selection.RemoveBranch(*rows[7], Telling::kLater);
    EXPECT_FALSE(selection.TakeUntold()) << "nothing selected has gone";
    selection.RemoveBranch(*rows[3], Telling::kNever);
    EXPECT_FALSE(selection.TakeUntold());
    selection.RemoveBranch(*rows[1], Telling::kLater);
    selection.RemoveBranch(*rows[0], Telling::kLater);
    EXPECT_TRUE(selection.GetRows().empty());
    EXPECT_FALSE(selection.GetAnchor());
    auto const before = selection.TakeUntold();
    ASSERT_TRUE(before);
    EXPECT_EQ(*before, TreeRowList({rows[0], rows[1], child}));
    EXPECT_FALSE(selection.TakeUntold());
}

} // namespace zylui::controls
