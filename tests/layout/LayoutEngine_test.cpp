/*
 * Lays out small trees of fake things and compares the position and length each one is given with
 * numbers worked out by hand. A Layout owns an engine, a root container and everything added below
 * it; tests add things, set their extents, and only then measure, because the engine asks for
 * extents during that call. Measuring also places, so many tests read results without calling
 * place, which serves to try another size afterwards. Axis 0 is horizontal and axis 1 vertical
 * throughout.
 */
#include "zylui/layout/LayoutEngine.h"
#include "zylui/layout/Placeable.h"

#include <gmock/gmock.h>

#include <functional>
#include <memory>
#include <stdexcept>

namespace orrivan {
namespace {

using ::testing::ElementsAre;
using zylcore::Long32;
using Attributes = placeable_attributes_t;

// Reports whatever extents a test has set and keeps the last place data it got, so a later layout
// overwrites the earlier result.
struct Thing {
    virtual ~Thing() = default;
    void measure(extents_t& result) { result = extents; }
    void place(place_data_t const& data)
    {
        // Stored before the callback runs, since the callback may start another layout that places
        // this same thing again; storing afterwards would put the older data over the newer.
        place_data = data;
        if (whenPlaced)
            whenPlaced();
    }
    std::pair<Long32, Long32> Get(std::size_t axis) const
    {
        return {place_data[axis].position, place_data[axis].length};
    }

    extents_t extents;
    place_data_t place_data;
    std::function<void()> whenPlaced;
};

// A paragraph that becomes the higher, the narrower it is
struct Paragraph : Thing {
    // The height comes from the width already settled: 1000 / 100 gives 10, 1000 / 50 gives 20.
    // The width must not be zero.
    void measure_vertical(extents_t& result, place_data_t const& data)
    {
        result.height() = 1000 / data.horizontal_slice().length;
    }
};

// An engine with a container that fills it
struct Layout {
    // The first spacing entry goes before the first child and the second before each later one, so
    // with {0, 10} three boxes 20 wide start at 0, 30 and 60. An empty list leaves no gaps.
    explicit Layout(Attributes::placement_t placement, std::vector<Long32> spacing = {0, 10})
    {
        Attributes attributes;
        attributes.placement = placement;
        attributes.spacing = std::move(spacing);
        root = &Add({}, attributes, /*container=*/true);
        // Add moves last on with every call, so the root's iterator is kept here as the parent for
        // what follows.
        content = last;
    }

    template <class T = Thing>
    T& Add(forest_iterator parent, Attributes const& attributes, bool container = false)
    {
        auto const thing = std::make_shared<T>();
        // The wrapper is made from a T*, not a Thing*, because measure_vertical is not virtual and
        // Thing does not have it; through the base type a Paragraph would lose it. Each wrapper
        // has its own allocation, so the pointer given to the engine stays valid when the vector
        // grows.
        handles.push_back(std::make_unique<poly<placeable>>(thing.get()));
        last = engine.insert_placeable(parent, attributes, container, handles.back().get());
        things.push_back(thing);
        return *thing;
    }

    Thing& AddBox(alignment_t horizontal, Long32 width = 20, Long32 height = 10)
    {
        Attributes attributes;
        attributes.axis[0].alignment = horizontal;
        Thing& box = Add(content, attributes);
        box.extents.width() = width;
        box.extents.height() = height;
        return box;
    }

    layout_engine_t engine;
    std::vector<std::unique_ptr<poly<placeable>>> handles;
    std::vector<std::shared_ptr<Thing>> things;
    forest_iterator last;
    forest_iterator content;
    Thing* root;
};

// An empty engine reports no size at all, even when it is offered room of 50 by 50.
TEST(LayoutEngine, NothingToLayOut)
{
    layout_engine_t engine;
    EXPECT_EQ(engine.measure(false, 0, 0), std::pair(0, 0));
    EXPECT_EQ(engine.place(false, 50, 50), std::pair(0, 0));
    EXPECT_EQ(engine.preview({}).horizontal_slice().length, 0);
}

TEST(LayoutEngine, PacksAlongTheFlow)
{
    // Each case has three boxes 20 wide with gaps of 10, which need 80. What differs is who gets
    // the other 20 of a width of 100, or who gives way when there is less than 80.
    struct {
        char const* name;
        std::array<alignment_t, 3> alignments;
        Long32 width;
        // When all three grow in 90, the extra 10 is split into whole units: 3 for the last, 3 for
        // the first and 4 for the middle. In 50, the growing box absorbs the missing 30 and ends
        // up with a length of 20 - 30 = -10, while the others keep theirs.
        std::array<std::pair<Long32, Long32>, 3> places; // with lengths
    } const cases[] = {
        {"in front", {align_lead, align_lead, align_lead}, 100, {{{0, 20}, {30, 20}, {60, 20}}}},
        {"one grows", {align_lead, align_lead_fill, align_lead}, 100,
            {{{0, 20}, {30, 40}, {80, 20}}}},
        {"the last at the end", {align_lead, align_lead, align_trail}, 100,
            {{{0, 20}, {30, 20}, {80, 20}}}},
        {"centred in its share", {align_lead, align_middle, align_lead}, 100,
            {{{0, 20}, {40, 20}, {80, 20}}}},
        {"slides to the back", {align_lead, align_lead, align_scaled}, 100,
            {{{0, 20}, {30, 20}, {80, 20}}}},
        {"the last takes its share first", {align_lead_fill, align_lead_fill, align_trail_fill}, 90,
            {{{0, 23}, {33, 24}, {67, 23}}}},
        {"too little room", {align_lead, align_lead_fill, align_lead}, 50,
            {{{0, 20}, {30, -10}, {30, 20}}}},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        Layout row(Attributes::placement_row);
        std::vector<Thing*> boxes;
        for (alignment_t const alignment : each.alignments)
            boxes.push_back(&row.AddBox(alignment));
        EXPECT_EQ(row.engine.measure(false, 0, 0), std::pair(80, 10));
        row.engine.place(false, each.width, 30);
        for (std::size_t i = 0; i < 3; ++i)
            EXPECT_EQ(boxes[i]->Get(0), each.places[i]) << i;
    }

    // Once a child is packed at the end, none behind it may be packed at the front. The engine
    // reports this when measuring, not when the child is inserted.
    Layout wrong(Attributes::placement_row);
    wrong.AddBox(align_trail);
    wrong.AddBox(align_lead);
    EXPECT_THROW(wrong.engine.measure(false, 0, 0), std::logic_error);
}

TEST(LayoutEngine, AlignsAcrossTheFlow)
{
    Layout column(Attributes::placement_column, {});
    Thing& lead = column.AddBox(align_lead, 10);
    Thing& trail = column.AddBox(align_trail, 10);
    Thing& middle = column.AddBox(align_middle, 10);
    Thing& fill = column.AddBox(align_lead_fill, 10);
    // A width of 25 leaves 15 beside a box 10 wide: the trailing one starts at 15, the middle one
    // at 15 / 2, cut to 7, and the filling one takes all 25.
    column.engine.measure(false, 25, 0);
    EXPECT_EQ(lead.Get(0), std::pair(0, 10));
    EXPECT_EQ(trail.Get(0), std::pair(15, 10));
    EXPECT_EQ(middle.Get(0), std::pair(7, 10));
    EXPECT_EQ(fill.Get(0), std::pair(0, 25));
    EXPECT_EQ(fill.Get(1), std::pair(30, 10)) << "no spacing, no gaps";
}

TEST(LayoutEngine, LinesUpBaselinesAndColons)
{
    // Two rows of a label and a field; the labels end in a guide
    Layout form(Attributes::placement_column);
    std::vector<Thing*> labels;
    std::vector<Thing*> fields;
    for (Long32 const width : {30, 50}) {
        Attributes attributes;
        attributes.placement = Attributes::placement_row;
        attributes.axis[0].alignment = align_lead_fill;
        form.Add(form.content, attributes, /*container=*/true);
        // Taken before the label is added, as last then points to the label and no longer to the
        // row.
        forest_iterator const row = form.last;
        labels.push_back(&form.Add(row, {}));
        labels.back()->extents.width() = width;
        labels.back()->extents.height() = 14;
        // The guide sits at the label's right edge, so lining up guides lines up the ends of
        // labels of different width.
        labels.back()->extents.horizontal_slice().guide_set = {width};
        labels.back()->extents.vertical_slice().guide_set = {11};
        fields.push_back(&form.Add(row, {}));
        fields.back()->extents.width() = 40;
        fields.back()->extents.height() = 20;
        fields.back()->extents.vertical_slice().guide_set = {15};
    }
    form.engine.measure(false, 0, 0);

    // Both guides meet at 50, the end of the wider label, so the narrower one starts at 50 - 30 =
    // 20. Vertically the label's baseline at 11 meets the field's at 15, which moves the label
    // down by 4.
    EXPECT_EQ(labels[0]->Get(0), std::pair(20, 30));
    EXPECT_EQ(labels[1]->Get(0), std::pair(0, 50));
    EXPECT_EQ(fields[0]->Get(0), fields[1]->Get(0));
    EXPECT_EQ(labels[0]->Get(1), std::pair(4, 14)) << "its baseline is the field's";
    EXPECT_EQ(fields[0]->Get(1), std::pair(0, 20));
}

// The items would stack at 0, 10 and 30 and take 40. Equal gaps must be as large as the widest one
// needed, the 20 of the second item, so they start at 0, 20 and 40, and the list has to grow to 50
// to hold the last.
TEST(LayoutEngine, GuidesAtEqualGapsNeedTheirRoom)
{
    Layout column(Attributes::placement_column, {});
    Attributes attributes;
    attributes.placement = Attributes::placement_column;
    attributes.spacing = {0};
    attributes.axis[1].equal_guide_gaps = true;
    Thing& list = column.Add(column.content, attributes, /*container=*/true);
    forest_iterator const content = column.last;
    std::vector<Thing*> items;
    for (Long32 const height : {10, 20, 10}) {
        items.push_back(&column.Add(content, {}));
        items.back()->extents.height() = height;
        items.back()->extents.vertical_slice().guide_set = {0};
    }
    column.engine.measure(false, 0, 0);
    EXPECT_EQ(items[1]->Get(1), std::pair(20, 20));
    EXPECT_EQ(items[2]->Get(1), std::pair(40, 10));
    EXPECT_EQ(list.Get(1), std::pair(0, 50));
}

// Measuring puts the second box at 30 and its guide at 50. At a width of 150 the first box grows
// to 120, and the guide has to move along to 150; if it kept its measured position it would hold
// the box back.
TEST(LayoutEngine, GuidesMoveOnBehindWhatGrows)
{
    Layout row(Attributes::placement_row);
    row.AddBox(align_lead_fill);
    Thing& behind = row.AddBox(align_lead);
    behind.extents.horizontal_slice().guide_set = {20};
    row.engine.measure(false, 0, 0);
    row.engine.place(false, 150, 0);
    EXPECT_EQ(behind.Get(0), std::pair(130, 20));
}

TEST(LayoutEngine, GuidesSettleAtTheLeastRoom)
{
    auto const addColumn = [](Layout& layout, forest_iterator parent, bool equalGaps = false) {
        Attributes attributes;
        attributes.placement = Attributes::placement_column;
        attributes.axis[1].equal_guide_gaps = equalGaps;
        layout.Add(parent, attributes, /*container=*/true);
        return layout.last;
    };
    // A label is 14 high, a field 20. Both have a baseline.
    auto const addLine = [](Layout& layout, forest_iterator parent, Long32 height) {
        Thing& line = layout.Add(parent, {});
        line.extents.height() = height;
        line.extents.vertical_slice().guide_set = {height == 14 ? 11 : 15};
    };

    Layout panel(Attributes::placement_column, {});
    forest_iterator const even = addColumn(panel, panel.content, /*equalGaps=*/true);
    forest_iterator const group = addColumn(panel, even);
    for (Long32 const height : {14, 14, 20})
        addLine(panel, group, height);
    addLine(panel, addColumn(panel, even), 14);
    // The widest step sets them all: 3 below a label's baseline, 10 of spacing and 15 down to the
    // field's baseline make 28. Four lines then need 11 + 3 * 28 + 3 = 98, although they lie in
    // two different groups.
    EXPECT_EQ(panel.engine.measure(false, 0, 0).second, 98);

    Layout columns(Attributes::placement_row);
    forest_iterator const left = addColumn(columns, columns.content);
    addLine(columns, left, 20);
    addLine(columns, left, 14);
    forest_iterator const right = addColumn(columns, columns.content);
    for (int i = 0; i < 2; ++i)
        addLine(columns, addColumn(columns, right), 14);
    // The left column alone needs 20 + 10 + 14 = 44. The labels on the right move down to share
    // its baselines at 15 and 41, and the last ends at 41 + 3, so lining up must not add any
    // height.
    EXPECT_EQ(columns.engine.measure(false, 0, 0).second, 44);
}

TEST(LayoutEngine, HeightsFollowWidths)
{
    Layout column(Attributes::placement_column);
    Attributes attributes;
    attributes.axis[0].alignment = align_lead_fill;
    auto& text = column.Add<Paragraph>(column.content, attributes);
    Thing& below = column.AddBox(align_lead);

    column.engine.measure(false, 100, 0);
    EXPECT_EQ(below.Get(1), std::pair(20, 10));
    // Half the width doubles the paragraph's height. Going back to 100 afterwards shows that
    // heights are worked out afresh from the current width and do not keep the largest value seen.
    column.engine.place(false, 50, 0);
    EXPECT_EQ(text.Get(1), std::pair(0, 20));
    column.engine.place(false, 100, 0);
    EXPECT_EQ(text.Get(1), std::pair(0, 10)) << "wide again, it is low again";
}

TEST(LayoutEngine, HiddenThingsLeaveNoTrace)
{
    Layout column(Attributes::placement_column);
    Attributes attributes;
    attributes.placement = Attributes::placement_row;
    column.Add(column.content, attributes, /*container=*/true);
    forest_iterator const row = column.last;
    Thing& box = column.Add(row, {});
    box.extents.width() = box.extents.height() = 60;
    forest_iterator const boxPosition = column.last;
    Thing& below = column.AddBox(align_lead);

    EXPECT_EQ(column.engine.measure(false, 0, 0), std::pair(60, 80));
    column.engine.set_visible(boxPosition, false);
    // The emptied row has no size but still counts as a child, so the gap of 10 before the box
    // below remains: 0 + 10 + 10 = 20. Hiding the row itself removes that gap too, and the box
    // moves to 0.
    EXPECT_EQ(column.engine.place(false, 0, 0), std::pair(20, 20)) << "nor in containers";
    column.engine.set_visible(row, false);
    column.engine.place(false, 0, 0);
    EXPECT_EQ(below.Get(1), std::pair(0, 10));
}

TEST(LayoutEngine, PositionsAreRelativeToTheNearestSpace)
{
    for (bool const absolute : {false, true}) {
        for (bool const ownSpace : {false, true}) {
            Layout column(Attributes::placement_column, {40});
            Attributes attributes;
            attributes.placement = Attributes::placement_column;
            attributes.spacing = {5};
            attributes.own_space = ownSpace;
            column.Add(column.content, attributes, /*container=*/true);
            Thing& inner = column.Add(column.last, {});
            inner.extents.vertical_slice().outset = {7, 0};
            column.engine.measure(absolute, 0, 0);
            // The outer spacing of 40 and the inner 5 add up to 45. Only a container with its own
            // space, asked for relative positions, starts counting again and gives 5.
            EXPECT_EQ(inner.Get(1).first, absolute || !ownSpace ? 45 : 5);
            // Entry 0 is the root, so this is the inner container. Its spacing of 5 covers part of
            // the child's outset of 7, and the remaining 2 stick out of the container.
            EXPECT_EQ(column.things[1]->place_data[1].outset.first, 2);
        }
    }
}

// Placing the first box starts a complete second layout at 200, which gives the second box 200 -
// 30 = 170. When control returns to the first pass, it must stop there; going on would put the
// second box back to its length for 100 and count two placings.
TEST(LayoutEngine, MayBeUsedByWhatItPlaces)
{
    Layout row(Attributes::placement_row);
    Thing& first = row.AddBox(align_lead);
    Thing& second = row.AddBox(align_lead_fill);
    int placings = 0;
    second.whenPlaced = [&] { ++placings; };
    first.whenPlaced = [&] {
        first.whenPlaced = nullptr;
        row.engine.place(false, 200, 0);
    };
    row.engine.measure(false, 100, 0);
    EXPECT_EQ(second.Get(0), std::pair(30, 170));
    EXPECT_EQ(placings, 1) << "the older layout is out of date";
}

} // namespace
} // namespace orrivan
