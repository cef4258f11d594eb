/*
 * Checks which candidate arrangements a group of children offers and where the chosen one puts
 * them. The candidates are compared with fixed sizes and, for random children, with sets built by
 * trying every line break or every combination of nested candidates. Other tests arrange a group
 * in a given rectangle and read the place each box has stored, which the next arranging
 * overwrites. The last tests derive their own groups and rows to check that overridden methods are
 * called.
 */
#include "ArrangeTest.h"
#include "zylui/layout/GroupArrangement.h"
#include "zylui/layout/ISeparator.h"

#include <gmock/gmock.h>

#include <memory>
#include <random>
#include <string>

namespace zylui::arrange {
namespace {

using ::testing::ElementsAre;
using Type = GroupArrangementType;

// The sizes are compared as a list, so their order counts as well as their values.
struct SizesCase {
    Type type;
    std::vector<std::pair<float, float>> sizes;
};

// Breaking three equal boxes into 2 + 1 or 1 + 2 gives 20 by 20 both times, and only one of the
// two stays. Horizontal wrapping begins with the single row, vertical wrapping with the single
// column.
TEST(LineGroup, OffersWhatItsTypeAllows)
{
    Box a({10, 10});
    Box b({10, 10});
    Box c({10, 10});
    SizesCase const cases[] = {
        {Type::Row, {{30, 10}}},
        {Type::Column, {{10, 30}}},
        {Type::Flipping, {{30, 10}, {10, 30}}},
        {Type::HorizontalWrapping, {{30, 10}, {20, 20}, {10, 30}}},
        {Type::VerticalWrapping, {{10, 30}, {20, 20}, {30, 10}}},
        {Type::AutoLayout, {{10, 30}, {20, 20}, {30, 10}}},
    };
    for (SizesCase const& each : cases) {
        SCOPED_TRACE(static_cast<int>(each.type));
        TestGroup group({&a, &b, &c}, each.type);
        EXPECT_EQ(GetSizes(group.Item().Arrangements()), each.sizes);
    }
}

// Every way to break the children into rows, as the rules tell it
void AddAllBreakings(ArrangementSet& set, impl::AbstractArrangeableGroup& group,
    impl::AbstractArrangeableGroup::Combination const& children)
{
    // For each number of lines, breakings holds the ways to fill the lines so far and is extended
    // by one line at a time. Three children give {3}, then {2, 1} and {1, 2}, then {1, 1, 1}. In
    // all there are 2^(n-1) ways, so this suits only small groups.
    std::size_t const count = children.size();
    for (std::size_t lines = 1; lines <= count; ++lines) {
        std::vector<std::vector<std::size_t>> breakings{{}};
        for (std::size_t line = 0; line < lines; ++line) {
            std::vector<std::vector<std::size_t>> longer;
            for (auto const& counts : breakings) {
                std::size_t rest = count;
                for (std::size_t const taken : counts)
                    rest -= taken;
                bool const last = line + 1 == lines;
                // Each later line must still get at least one child. With three children in two
                // lines the first may take at most 3 - (2 - 0 - 1) = 2.
                std::size_t const most = rest - (lines - line - 1);
                // The last line has no choice and takes whatever is left, so its loop runs once.
                // Larger counts come first, which fixes the order in which the ways reach the set,
                // and with it which of several equally large ones is kept.
                for (std::size_t take = most; take >= (last ? most : 1); --take) {
                    longer.push_back(counts);
                    longer.back().push_back(take);
                }
            }
            breakings = std::move(longer);
        }
        for (auto const& counts : breakings) {
            impl::AbstractArrangeableGroup::Combination rows;
            auto child = children.begin();
            for (std::size_t const taken : counts) {
                auto const end = child + static_cast<std::ptrdiff_t>(taken);
                // The rows are parts of the column below, so they are not built as outermost; only
                // the column is.
                rows.emplace_back(new impl::RowArrangement(group, {child, end}, {}, false));
                child = end;
            }
            set.AddArrangement(new impl::ColumnArrangement(group, rows, {}, true));
        }
    }
}

TEST(LineGroup, FindsTheSameLinesAsTryingThemAll)
{
    // The fixed seed makes a failing round, named by the trace, come up again.
    std::mt19937 random(7);
    for (int round = 0; round < 200; ++round) {
        SCOPED_TRACE(round);
        // The group keeps plain pointers to the boxes, so they are declared before it and
        // destroyed after it.
        std::vector<std::unique_ptr<Box>> boxes;
        TestGroup group({}, Type::HorizontalWrapping);
        group.EnableArrangement(false);
        // Sizes and spacings are small whole numbers, so different breakings often tie in width or
        // height. Odd rounds allow only heights of 1 and 2, which makes ties more frequent still.
        group.SetHorizontalSpacing(static_cast<float>(random() % 3));
        group.SetVerticalSpacing(static_cast<float>(random() % 3));
        // At most ten children, which means at most 2^9 = 512 breakings to try.
        for (std::size_t count = 1 + random() % 10; count > 0; --count) {
            boxes.push_back(std::make_unique<Box>(
                PointT<float>(1 + random() % 12, 1 + random() % (round % 2 ? 2 : 12))));
            group.children.push_back(boxes.back().get());
        }
        impl::AbstractArrangeableGroup::Combination children;
        for (auto const& box : boxes)
            children.push_back(box->Arrangements().At(0));

        ArrangementSet const& found = group.Item().Arrangements();
        ArrangementSet all;
        AddAllBreakings(all, group.Item(), children);
        all.PrepareAll();

        ASSERT_EQ(GetSizes(found), GetSizes(all));
        for (std::size_t i = 0; i < all.Size(); ++i) {
            // Each candidate is arranged in exactly its own least size, so there is no spare room
            // to hide a difference.
            PointT<float> const size(all.At(i)->MinWidth(), all.At(i)->MinHeight());
            // Equal sizes could still come from different line breaks, so the places of the boxes
            // are compared too. They are copied after each arranging because both candidates place
            // the same boxes.
            std::vector<RectT<float>> places[2];
            int set = 0;
            for (auto const& arrangement : {all.At(i), found.At(i)}) {
                arrangement->Arrange({{0, 0}, size});
                for (auto const& box : boxes)
                    places[set].push_back(box->place);
                ++set;
            }
            ASSERT_EQ(places[0], places[1]);
        }
    }
}

// Four wrapping groups of three boxes sit inside a row or, in odd rounds, a wrapping group. What
// the outer group offers must match the result of building each combination of inner candidates
// separately.
TEST(LineGroup, NestedChoicesLeaveTheBestOfAllCombinations)
{
    std::mt19937 random(11);
    for (int round = 0; round < 100; ++round) {
        SCOPED_TRACE(round);
        std::vector<std::unique_ptr<Box>> boxes;
        std::vector<std::unique_ptr<TestGroup>> groups;
        TestGroup outer({}, round % 2 ? Type::HorizontalWrapping : Type::Row);
        for (int i = 0; i < 4; ++i) {
            groups.push_back(std::make_unique<TestGroup>(
                std::vector<IArrangeable*>(), Type::HorizontalWrapping));
            for (int count = 0; count < 3; ++count) {
                boxes.push_back(
                    std::make_unique<Box>(PointT<float>(1 + random() % 12, 1 + random() % 9)));
                groups.back()->children.push_back(boxes.back().get());
            }
            outer.children.push_back(&groups.back()->Item());
        }

        // All combinations, each built by itself
        ArrangementSet all;
        // One candidate index for each inner group, starting with the first of each.
        std::vector<std::size_t> choice(4, 0);
        for (bool more = true; more;) {
            impl::AbstractArrangeableGroup::Combination combination;
            for (std::size_t i = 0; i < 4; ++i)
                combination.push_back(groups[i]->Item().Arrangements().At(choice[i]));
            outer.Item().BuildArrangements(all, combination, {});
            more = false;
            // Counts up like an odometer, last group first: an index that runs past its group's
            // candidates goes back to 0 and carries to the group before. If the last group has
            // two, {0, 0, 0, 1} is followed by {0, 0, 1, 0}. When the first group overflows too,
            // more stays false and the loop ends.
            for (std::size_t i = 4; i-- > 0 && !more;) {
                more = ++choice[i] < groups[i]->Item().Arrangements().Size();
                if (!more)
                    choice[i] = 0;
            }
        }

        auto sizes = GetSizes(outer.Item().Arrangements());
        auto expected = GetSizes(all);
        // Only which sizes remain matters here, not the order in which they were found.
        std::sort(sizes.begin(), sizes.end());
        std::sort(expected.begin(), expected.end());
        ASSERT_EQ(sizes, expected);
    }
}

// Twenty children can be broken into rows in 2^19 ways, and ten such groups multiply their
// choices, so the work must not grow with the number of combinations.
TEST(LineGroup, ManyChildrenAndNestedGroupsAreNoHardship)
{
    std::vector<std::unique_ptr<Box>> boxes;
    std::vector<std::unique_ptr<TestGroup>> groups;
    TestGroup outer({}, Type::AutoLayout);
    for (int i = 0; i < 10; ++i) {
        groups.push_back(
            std::make_unique<TestGroup>(std::vector<IArrangeable*>(), Type::AutoLayout));
        for (int child = 0; child < 20; ++child) {
            // The widths vary between 20 and 30, so that different breakings really differ in
            // size.
            boxes.push_back(std::make_unique<Box>(PointT<float>(20 + child * 7 % 11, 18)));
            groups.back()->children.push_back(boxes.back().get());
        }
        outer.children.push_back(&groups.back()->Item());
    }
    outer.Arrange({0, 0, 500, 400}); // trying all would take longer than the universe has
    // Being quick is not enough; a real choice of sizes must be left over.
    EXPECT_GT(outer.Item().Arrangements().Size(), 10u);
}

// After the gap of 4, a width of 124 leaves 120, shared 1 to 3 like the widths 20 and 60. If the
// first may only reach 25, the second gets the other 95. A width of 40 is too little, and both
// keep their least width and reach beyond the room.
TEST(LineGroup, SharesRoomInProportion)
{
    struct {
        char const* name;
        float width;
        float widestFirst;
        std::pair<float, float> shares;
    } const cases[] = {
        {"room to spare", 124, 10000, {30, 90}},
        {"the first comes to its limit", 124, 25, {25, 95}},
        {"both are as narrow as they can be", 40, 10000, {20, 60}},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        Box a({20, 10});
        Box b({60, 10});
        a.grows = b.grows = true;
        a.widest = each.widestFirst;
        TestGroup group({&a, &b});
        group.SetHorizontalSpacing(4);
        group.Arrange({0, 0, each.width, 10});
        EXPECT_NEAR(a.place.Width(), each.shares.first, 0.01);
        EXPECT_NEAR(b.place.Width(), each.shares.second, 0.01);
        EXPECT_NEAR(b.place.Left(), a.place.Right() + 4, 0.01);
    }
}

// The margins leave a room of 100 by 50 starting at 107, 208. The row is 30 + 4 + (5 + 20 + 5) + 4
// + 10 = 78 wide and, aligned right, starts at 207 - 78 = 129. It is 30 + 2 * 3 = 36 high and,
// centred, starts at 208 + 7 = 215.
TEST(LineGroup, AlignsWithinItsMargins)
{
    Box a({30, 10});
    Box b({20, 30});
    b.margin = {5, 3};
    Box c({10, 10});
    TestGroup group({&a, &b, &c});
    group.SetHorizontalSpacing(4);
    group.SetLeftMargin(7);
    group.SetTopMargin(8);
    group.SetHorizontalAlignment(kAlignmentRight);
    group.SetVerticalAlignment(kAlignmentVerticalCenter);

    PointT<float> const used = group.Arrange({100, 200, 107, 58});

    EXPECT_EQ(a.place, RectT<float>(129, 228, 30, 10));
    EXPECT_EQ(b.place, RectT<float>(168, 218, 20, 30));
    // The second box ends at 188; its margin of 5 and the spacing of 4 follow, which gives 197.
    EXPECT_EQ(c.place, RectT<float>(197, 228, 10, 10)) << "behind the margin of its neighbour";
    EXPECT_EQ(group.position, PointT<float>(129, 215));
    EXPECT_EQ(group.dimensions, PointT<float>(78, 43)) << "from there to the end of its room";
    EXPECT_EQ(used, PointT<float>(100, 50)) << "without the margins";
}

TEST(LineGroup, WrappedLinesTakeTheMarginsOnce)
{
    Box a({30, 10});
    Box b({30, 10});
    TestGroup group({&a, &b}, Type::HorizontalWrapping);
    group.SetLeftMargin(5);
    group.SetTopMargin(6);

    // Less the margin of 5, the width is 60, just enough for both boxes. With 35 only 30 remain
    // and the second box wraps. It starts at 5 again; if the line added the margin as well as the
    // group, it would be at 10.
    group.Arrange({0, 0, 65, 16}); // one line
    EXPECT_EQ(a.place, RectT<float>(5, 6, 30, 10));
    EXPECT_EQ(group.dimensions, PointT<float>(60, 10));
    group.Arrange({0, 0, 35, 26}); // two
    EXPECT_EQ(b.place, RectT<float>(5, 16, 30, 10));
}

TEST(LineGroup, SeparatorsStandBetweenNeighbours)
{
    struct Line : ISeparator {
        void Place(bool lies, RectT<float> const& rect) override
        {
            horizontal = lies;
            gap = rect;
        }
        bool horizontal = false;
        RectT<float> gap;
    };
    // Owns the separators, while the group gets plain pointers to them. It is declared before the
    // group so that it outlives it.
    std::vector<std::unique_ptr<Line>> lines;
    Box a({30, 30});
    Box b({30, 20});
    Box c({30, 10});
    TestGroup group({&a, &b, &c}, Type::HorizontalWrapping);
    group.makeSeparator = [&] { return lines.emplace_back(std::make_unique<Line>()).get(); };
    group.SetHorizontalSpacing(4);
    group.SetVerticalSpacing(6);

    // All three would need 3 * 30 + 2 * 4 = 98, so the third box wraps. A separator fills the gap
    // between its neighbours and is as long as the shorter one: 30 under the first line, 20
    // between the boxes of different height.
    group.Arrange({0, 0, 70, 50}); // a and b over c
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_TRUE(lines[0]->horizontal);
    EXPECT_EQ(lines[0]->gap, RectT<float>(0, 30, 30, 6));
    EXPECT_FALSE(lines[1]->horizontal);
    EXPECT_EQ(lines[1]->gap, RectT<float>(30, 0, 4, 20));

    group.Arrange({0, 0, 98, 30});
    EXPECT_EQ(lines.size(), 2u) << "as many children, the same separators";
}

// A host derives from a kind and hears of each combination of its children's candidates.
template <class Kind> struct HostsGroup : Kind {
    // IArrangeable is a virtual base, so the most derived class has to initialise it itself; what
    // Kind passes to it is ignored here.
    explicit HostsGroup(std::vector<IArrangeable*> items)
        : IArrangeable(nullptr)
        , Kind(nullptr)
        , children(std::move(items))
    {
    }
    bool VisitChildren(boost::function<bool(IArrangeable const&)> visitor) const override
    {
        return std::all_of(children.begin(), children.end(), [&](auto* c) { return visitor(*c); });
    }
    bool VisitChildren(boost::function<bool(IArrangeable&)> visitor) override
    {
        return std::all_of(children.begin(), children.end(), [&](auto* c) { return visitor(*c); });
    }
    void BuildArrangements(ArrangementSet& set, typename Kind::Combination const& combination,
        typename Kind::Separators_ const& separators) override
    {
        // Counts the call and then passes it on, so the group still gets its usual candidates.
        ++asked;
        Kind::BuildArrangements(set, combination, separators);
    }
    std::vector<IArrangeable*> children;
    int asked = 0;
};

// One candidate for the single box times two for the flipping group makes two combinations. A
// wrapping host is also asked once for each combination, not once for each way to break the lines.
template <class Kind> int CountAsked()
{
    Box a({10, 10}), b({10, 10}), c({10, 10});
    TestGroup choices({&b, &c}, GroupArrangementType::Flipping); // two candidates
    HostsGroup<Kind> group({&a, &choices.Item()});
    group.Arrangements();
    return group.asked;
}

TEST(LineGroup, AsksAHostForEachCombination)
{
    EXPECT_EQ(CountAsked<Row>(), 2);
    EXPECT_EQ(CountAsked<HorizontalWrapping>(), 2);
}

TEST(LineGroup, ALineOfAHostSaysHowWideItLikesToBe)
{
    struct Shelf : impl::RowArrangement {
        using RowArrangement::RowArrangement;
        void ComputePreferredWidth() override { mPreferredSize.x = 70; }
    };
    Box book({10, 20});
    HostsGroup<Row> group({&book});
    boost::intrusive_ptr<impl::IArrangement> const shelf(
        new Shelf(group, {book.Arrangements().At(0)}, {}, /*outermost=*/true));
    // The preferred size is worked out here, through the override. The width becomes 70 although
    // the box is 10 wide, while the height still comes from the box.
    shelf->Prepare();
    EXPECT_EQ(shelf->PreferredWidth(), 70);
    EXPECT_EQ(shelf->PreferredHeight(), 20);
}

// The later one counts, in which the two stand below each other.
TEST(LineGroup, OfEquallyLargeWaysTakesTheLast)
{
    Box a({80, 24}), b({80, 24}), c({80, 24});
    TestGroup pair({&a, &b}, GroupArrangementType::Flipping);
    TestGroup all({&pair.Item(), &c}, GroupArrangementType::HorizontalWrapping);
    // Two ways need 160 by 48 and fit: the pair side by side with the third box below, or the pair
    // stacked with the third box beside it. The second is found later and wins, so the third box
    // stands at 80, 0.
    all.Arrange({0, 0, 200, 60});
    EXPECT_EQ(b.place.GetOrigin(), PointT<float>(0, 24));
    EXPECT_EQ(c.place.GetOrigin(), PointT<float>(80, 0));
}

} // namespace
} // namespace zylui::arrange
