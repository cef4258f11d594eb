/*
 * Checks OpenedRows, the flat view of the rows that show in a tree, against a model of plain
 * vectors. Random rounds insert, open, close, reorder and erase rows in the real sequences and
 * make the same change of order in the model. After each round the model is walked from the top
 * level down, and indexes, iterators and heights of both must agree. The seed is fixed, so a
 * failure comes back on the next run.
 */
#include "support/TreeTest.h"

#include <random>

namespace zylui::controls {

namespace {

// Makes the calls that change a row public, so that the test can use rows without a tree control
// around them.
struct FreeRow : UI_MultiColumnTreeRow {
    FreeRow()
        : UI_MultiColumnTreeRow(/*isOpen=*/true, nullptr)
    {
    }
    using UI_MultiColumnTreeRow::Close;
    using UI_MultiColumnTreeRow::InsertChildRow;
    using UI_MultiColumnTreeRow::Open;
    using UI_MultiColumnTreeRow::RemoveAllChildRows;
    using UI_MultiColumnTreeRow::SetCustomChildHeight;
    using UI_MultiColumnTreeRow::SetHasCustomChild;
};

} // namespace

// Beside plain lists that are searched from their start
TEST(OpenedRowsTest, RowsAreFoundHoweverTheyComeGoAndOpen)
{
    constexpr float kStep = 19;

    std::mt19937 random(1);
    auto const choose = [&random](std::size_t count) { return random() % count; };
    SiblingRows top;
    OpenedRows const opened(top);
    // Keeps erased rows alive too. They can still be picked later, as parents or to be changed, so
    // subtrees outside the tree change as well.
    std::vector<boost::intrusive_ptr<FreeRow>> all;
    std::map<TreeRowP, TreeRows> plain; // the rows in each, or at the top level

    auto const check = [&] {
        float y = 0;
        std::size_t place = 0;
        auto next = opened.begin();
        std::function<void(TreeRowP const&)> const walk = [&](TreeRowP const& parent) {
            RowSequence const& siblings = parent ? parent->GetChildRows() : top;
            TreeRows const& expected = plain[parent];
            // Compared from the back, as the loop below goes only forwards.
            ASSERT_TRUE(
                std::equal(siblings.rbegin(), siblings.rend(), expected.rbegin(), expected.rend()));
            for (std::size_t i = 0; i < expected.size(); ++i) {
                TreeRowP const& row = expected[i];
                ASSERT_EQ(siblings.Find(row.get()), i);
                ASSERT_EQ(siblings[i], row);
                ASSERT_EQ(*next++, row);
                ASSERT_EQ(*std::prev(next), row);
                ASSERT_EQ(opened[place], row);
                ASSERT_EQ(opened.Find(row.get()), place);
                ASSERT_EQ(opened.GetTop(place, kStep), y);
                ASSERT_EQ(opened.FindAt(y, kStep), place);
                // An open custom child adds 31 where its height was set to 30. Such a row at 0
                // takes 19 + 31 = 50, so FindAt(49) still gives it and the next row starts at 50.
                y += kStep + (row->HasCustomChild() && row->IsOpen() ? 31 : 0);
                ASSERT_EQ(opened.FindAt(y - 1, kStep), place++);
                if (row->ShowsChildRows_())
                    walk(row);
            }
        };
        walk(nullptr);
        ASSERT_EQ(opened.size(), place);
        ASSERT_TRUE(next == opened.end());
        ASSERT_EQ(opened.GetTop(place, kStep), y);
        // An index equal to the size answers the last row.
        if (place > 0) {
            ASSERT_EQ(opened[place], opened.back()) << "past the end";
            ASSERT_EQ(opened[place - 1], opened.back());
        }
    };

    // A fatal assertion leaves just the lambda it stands in, so the loop has to ask whether one
    // failed.
    for (int round = 0; round < 1000 && !HasFatalFailure(); ++round) {
        for (std::size_t count = choose(20) == 0 ? 100 : choose(3); count > 0; --count) {
            TreeRowP const parent =
                all.empty() || choose(3) == 0 ? nullptr : all[choose(all.size())];
            // Made after the parent was chosen, so a row can't become its own parent.
            all.emplace_back(new FreeRow);
            TreeRows& siblings = plain[parent];
            // Any place from the front to the end; place 0 has no row before it, which a null row
            // tells.
            std::size_t const place = choose(siblings.size() + 1);
            TreeRowP const after = place == 0 ? nullptr : siblings[place - 1];
            if (parent)
                static_cast<FreeRow&>(*parent).InsertChildRow(all.back(), after);
            else
                top.Insert(all.back(), after);
            siblings.insert(siblings.begin() + std::ptrdiff_t(place), all.back());
        }
        // The first rounds may add nothing, and choose(0) would divide by zero.
        if (all.empty())
            continue;
        FreeRow& row = *all[choose(all.size())];
        TreeRowP const parent = row.GetParentRow();
        TreeRows& siblings = plain[parent];
        switch (choose(8)) {
        case 0:
        case 1:
            row.IsOpen() ? row.Close() : row.Open();
            break;
        case 2:
            row.SetHasCustomChild(!row.HasCustomChild());
            row.SetCustomChildHeight(30);
            break;
        case 3:
            std::shuffle(siblings.begin(), siblings.end(), random);
            (parent ? static_cast<SiblingRows&>(const_cast<RowSequence&>(parent->GetChildRows()))
                    : top)
                .Reorder(siblings);
            break;
        default: // with all that is in it
            // A row with no parent that isn't at the top was erased before.
            if (!top.Contains(&row) && !parent)
                break;
            siblings.erase(std::find(siblings.begin(), siblings.end(), &row));
            EXPECT_TRUE(SiblingRows::Erase(row));
            EXPECT_EQ(opened.Find(&row), OpenedRows::kNone);
        }
        check();
    }
    top.clear();
    EXPECT_TRUE(opened.empty());
    EXPECT_EQ(opened.FindAt(0, kStep), OpenedRows::kNone);
}

} // namespace zylui::controls
