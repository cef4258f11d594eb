/*
 * Checks that a column's width, stretching and selection go with it when columns move, come or go,
 * and that stretching columns share the room the others leave. The first test builds the same four
 * columns for each case and makes one change to them. The second fits three columns into different
 * rooms, with a minimum for each and sometimes one that is being resized.
 */
#include "zylui/lists/TreeColumns.h"

#include "support/NodeTest.h"

namespace zylui::controls {

using ::testing::ElementsAre;

TEST(TreeColumnsTest, WhatIsKnownOfAColumnGoesAlongWithIt)
{
    struct {
        char const* name;
        void (*change)(TreeColumns& columns);
        std::vector<float> widths;
        // Kept in the order in which they were set, not sorted: with column 1 moved to the end,
        // {1, 3} becomes {3, 2}.
        std::vector<ULong32> stretching;
        Long32 selected;
    } const cases[] = {
        {"moved to the right", [](TreeColumns& columns) { columns.Move(1, 3); }, {10, 30, 20, 40},
            {2, 3}, 1},
        {"moved to the end", [](TreeColumns& columns) { columns.Move(1, TreeColumns::kEnd); },
            {10, 30, 40, 20}, {3, 2}, 1},
        {"moved to the left", [](TreeColumns& columns) { columns.Move(3, 0); }, {40, 10, 20, 30},
            {2, 0}, 3},
        {"another one comes before", [](TreeColumns& columns) { columns.Insert(1); },
            {10, 70, 20, 30, 40}, {2, 4}, 3},
        {"another one comes last", [](TreeColumns& columns) { columns.Insert(4); },
            {10, 20, 30, 40, 70}, {1, 3}, 2},
        {"the last ones go and others come",
            [](TreeColumns& columns) {
                columns.SetCount(2);
                // The new ones start at 70, neither stretching nor selected, though the old 3
                // stretched and the old 2 was selected.
                columns.SetCount(4);
            },
            {10, 20, 70, 70}, {1}, -1},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        TreeColumns columns(4);
        columns.ExchangeWidths({10, 20, 30, 40});
        columns.SetStretching({1, 3});
        columns.Select(2);
        c.change(columns);
        EXPECT_EQ(columns.GetWidths(), c.widths);
        EXPECT_EQ(columns.GetStretching(), c.stretching);
        EXPECT_EQ(columns.GetSelected(), c.selected);
    }
}

TEST(TreeColumnsTest, SomeColumnsTakeUpTheRoom)
{
    auto const getMinimum = [](ULong32 column) { return column == 0 ? 60.f : 10.f; };
    TreeColumns columns(3); // 70 each, and the lines
    auto const fit = [&](float room, ULong32 resized = TreeColumns::kEnd) {
        return columns.FitInto(room, columns.GetWidths(), getMinimum, resized);
    };
    EXPECT_THAT(fit(300), ElementsAre(70, 70, 70));
    columns.SetStretching({0, 2, 5});
    // The lines take 3 of the 233 and column 1 keeps 70, which leaves 160 for two. There is no
    // column 5, so it gets no share.
    EXPECT_THAT(fit(233), ElementsAre(80, 70, 80));
    // Half of the remaining 90 would be 45, less than column 0 may have: it gets 60, and column 2
    // the other 30.
    EXPECT_THAT(fit(163), ElementsAre(60, 70, 30));
    EXPECT_THAT(fit(20), ElementsAre(60, 70, 10));
    EXPECT_THAT(fit(193, /*resized=*/0), ElementsAre(70, 70, 50)) << "it stays under the mouse";
    EXPECT_THAT(fit(143, /*resized=*/0), ElementsAre(60, 70, 10)) << "while the others can give";
    columns.SetStretching({1});
    EXPECT_THAT(fit(193, /*resized=*/1), ElementsAre(70, 70, 50)) << "and the next one, too";
    columns.SetStretching({1, ULong32(-1)}); // the place of a column that a header has not
    EXPECT_THAT(fit(193), ElementsAre(70, 50, 70));
}

} // namespace zylui::controls
