/*
 * Checks layouts that wrap one another: spacers, centring, grids, and the nested rows and columns
 * a builder makes of them. Each test asks a layout for its initial size or gives it a rectangle,
 * which is passed inwards until the items at the core record what is left for them. The last test
 * measures real controls instead of items.
 */
#include "support/ControlTest.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/layout/ControlLayouts.h"
#include "zylui/layout/GridLayout.h"
#include "zylui/layout/SmartLayoutBuilder.h"

#include <functional>

namespace zylui::layout {
namespace {

using boost::intrusive_ptr;
using Rect = RectT<float>;
using Size = PointT<float>;

// Wants a size and remembers its place.
class Item : public SmartLayout {
public:
    explicit Item(Size const& size)
        : SmartLayout(size)
    {
    }
    void SetLocation(Rect const& rect) override
    {
        place = rect;
        if (whenPlaced)
            whenPlaced();
    }
    // No layout here hands out this rectangle, so an item that was never placed can be told from
    // one that was given an empty place.
    Rect place{-1, -1, -1, -1};
    std::function<void()> whenPlaced;
};

// The item wants 50 and the gap 10, so 60 fits exactly. Of a width of 100, the extra 40 goes to
// the item or, with keep set, to the gap. If room is short the item shrinks first, to 30 of 40; at
// 8, less than the gap alone, it gets an empty place.
TEST(SmartLayout, SpacersLeaveAGap)
{
    struct {
        char const* name;
        float width;
        bool keep;
        Rect place;
    } const cases[] = {
        {"the layout grows", 100, false, {10, 0, 90, 30}},
        {"the gap grows", 100, true, {50, 0, 50, 30}},
        {"it just fits", 60, false, {10, 0, 50, 30}},
        {"too narrow", 40, false, {10, 0, 30, 30}},
        {"narrower than the gap", 8, false, {}},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        intrusive_ptr<Item> const item(new Item({50, 20}));
        intrusive_ptr<SmartLayout> const spacer(new SpacerOnTheLeft(item, 10, each.keep));
        EXPECT_EQ(spacer->GetInitialSize(), Size(60, 20));
        spacer->SetLocation({0, 0, each.width, 30});
        EXPECT_EQ(item->place, each.place);
    }

    intrusive_ptr<Item> const item(new Item({50, 20}));
    intrusive_ptr<SmartLayout> const frame(new SpacerOnAllSides(item, 5));
    EXPECT_EQ(frame->GetInitialSize(), Size(60, 30));
    frame->SetLocation({0, 0, 100, 100});
    EXPECT_EQ(item->place, Rect(5, 5, 90, 90));
}

TEST(SmartLayout, ASubclassSaysWhereExtraSpaceGoes)
{
    struct Spacer : SpacerOnTheLeft {
        using SpacerT::SpacerT;
        intrusive_ptr<ExtraSpaceAlgorithm> GetExtraSpaceAlgorithm() override
        {
            return ExtraSpace_Keep::GetSharedPtr();
        }
    };
    intrusive_ptr<Item> const item(new Item({50, 20}));
    // The flag alone would let the item grow to 90. The override takes precedence: the item keeps
    // its 50 and the gap grows to 50.
    intrusive_ptr<SmartLayout> const spacer(new Spacer(item, 10, /*keep=*/false));
    spacer->SetLocation({0, 0, 100, 30});
    EXPECT_EQ(item->place, Rect(50, 0, 50, 30));
}

TEST(SmartLayout, CentersWhatHasRoom)
{
    intrusive_ptr<Item> const item(new Item({30.5f, 10}));
    intrusive_ptr<SmartLayout> const centered(new AlignHorizontallyCentered(item));
    // The wanted 30.5 is rounded up to 31, and (101 - 31) / 2 gives 35. Only the horizontal axis
    // is touched, so the height of 40 passes through.
    centered->SetLocation({0, 7, 101, 40});
    EXPECT_EQ(item->place, Rect(35, 7, 31, 40));
    // With less room than the item wants there is nothing to centre, and it takes the full width
    // without a negative offset.
    centered->SetLocation({0, 7, 30, 40});
    EXPECT_EQ(item->place, Rect(0, 7, 30, 40));

    // A decorator around nothing has no size, and it must still accept another decorator and a
    // place.
    intrusive_ptr<LayoutDecorator> const empty(new AlignVerticallyCentered(nullptr));
    EXPECT_EQ(empty->GetInitialSize(), Size());
    empty->InsertLayoutDecorator(new SpacerOnTheTop(item, 3, false));
    empty->SetLocation({0, 0, 10, 10});
}

TEST(SmartLayout, GridCellsAreAsLargeAsTheirRowsAndColumns)
{
    intrusive_ptr<GridLayout> const grid(new GridLayout(2, 2, 0, 2));
    intrusive_ptr<Item> const first(new Item({10.5f, 5.5f}));
    intrusive_ptr<Item> const second(new Item({7, 3}));
    intrusive_ptr<Item> const third(new Item({5, 4}));
    grid->SetCellLayout(0, 0, first);
    grid->SetCellLayout(0, 1, second);
    grid->SetCellLayout(1, 1, third);
    // Row 2 lies outside a grid of two rows, and the size below shows that the call adds nothing.
    grid->SetCellLayout(2, 0, first);
    // The columns need 10.5 + 2 + 7 = 19.5 and the rows 5.5 + 4 = 9.5; both are reported as the
    // next whole number.
    EXPECT_EQ(grid->GetInitialSize(), Size(20, 10));
    grid->SetLocation({0, 0, 100, 8});
    // Places are whole numbers: the first cell's 10.5 by 5.5 is cut to 10 by 5, and the second
    // starts at 13 instead of 12.5. The second row would end below 8, so its item gets an empty
    // place.
    EXPECT_EQ(first->place, Rect(0, 0, 10, 5));
    EXPECT_EQ(second->place, Rect(13, 0, 7, 5));
    EXPECT_EQ(third->place, Rect()) << "it does not fit";

    grid->SetLocation({0.5f, 0, 20, 20});
    EXPECT_EQ(second->place, Rect(13, 0, 7, 5));
    EXPECT_EQ(intrusive_ptr<GridLayout>(new GridLayout(0, 0, 4, 6))->GetInitialSize(), Size());
}

TEST(SmartLayoutBuilder, RowsOfTwo)
{
    struct {
        char const* name;
        // Each case adds both items in its own way. The spacing value says how an item lies across
        // the direction of the row: filling it, at the start, in the centre or at the end.
        std::function<void(SmartLayoutBuilder&, intrusive_ptr<Item>, intrusive_ptr<Item>)> build;
        // The room is 300 by 40. Unshared items keep their 50, and the rest goes to whatever is
        // shared: a spacer takes 200, two shared items get 150 each. Centred, an item lies at (40
        // - 20) / 2 = 10 in a row and at (300 - 50) / 2 = 125 in a column.
        Rect first;
        Rect second;
    } const cases[] = {
        {"added on the right, they stand at the right",
            [](auto& builder, auto first, auto second) {
                builder.AddLayout_Right(first, false, SmartLayoutBuilder::kLayoutSpacingFill);
                builder.AddLayout_Right(second, false, SmartLayoutBuilder::kLayoutSpacingFill);
            },
            {200, 0, 50, 40}, {250, 0, 50, 40}},
        {"a shared spacer behind them takes the room",
            [](auto& builder, auto first, auto second) {
                builder.AddLayout_Right(first, false, SmartLayoutBuilder::kLayoutSpacingStart);
                builder.AddLayout_Right(second, false, SmartLayoutBuilder::kLayoutSpacingEnd);
                builder.AddSpacer_Right(0, true);
            },
            {0, 0, 50, 20}, {50, 20, 50, 20}},
        {"shared items grow",
            [](auto& builder, auto first, auto second) {
                builder.AddLayout_Right(first, true, SmartLayoutBuilder::kLayoutSpacingCenter);
                builder.AddLayout_Right(second, true, SmartLayoutBuilder::kLayoutSpacingFill);
            },
            {0, 10, 150, 20}, {150, 0, 150, 40}},
        {"in a column",
            [](auto& builder, auto first, auto second) {
                builder.AddLayout_Top(second, false, SmartLayoutBuilder::kLayoutSpacingEnd);
                builder.AddLayout_Top(first, false, SmartLayoutBuilder::kLayoutSpacingCenter);
            },
            {125, 0, 50, 20}, {250, 20, 50, 20}},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        intrusive_ptr<Item> const first(new Item({50, 20}));
        intrusive_ptr<Item> const second(new Item({50, 20}));
        SmartLayoutBuilder builder;
        each.build(builder, first, second);
        intrusive_ptr<SmartLayout> const layout = builder.GetLayout();
        EXPECT_EQ(builder.GetLayout(), layout);
        // The second pass must give the same places, so placing may not change what the layout
        // goes by.
        for (int pass = 0; pass < 2; ++pass) {
            layout->SetLocation({0, 0, 300, 40});
            EXPECT_EQ(first->place, each.first);
            EXPECT_EQ(second->place, each.second);
        }
    }
}

TEST(SmartLayoutBuilder, SharesWholeUnits)
{
    intrusive_ptr<Item> const items[] = {
        new Item({0, 1}), new Item({0, 1}), new Item({0, 1}), new Item({40, 20})};
    SmartLayoutBuilder builder(items[3]);
    // Each item goes to the left of all before it, so the last one added stands leftmost.
    for (int i = 0; i < 3; ++i)
        builder.AddLayout_Left(items[i], true, SmartLayoutBuilder::kLayoutSpacingFill);
    // The unshared item takes 40 of 72, and 32 are left for three. From the left they get 32 / 3,
    // cut to 10, then 22 / 2 = 11, then the last 11, so no unit is lost.
    builder.GetLayout()->SetLocation({0, 0, 72, 20});
    EXPECT_EQ(items[2]->place, Rect(0, 0, 10, 20));
    EXPECT_EQ(items[1]->place, Rect(10, 0, 11, 20));
    EXPECT_EQ(items[0]->place, Rect(21, 0, 11, 20));
    EXPECT_EQ(items[3]->place, Rect(32, 0, 40, 20));
}

TEST(SmartLayoutBuilder, ItemsMayDropOrPlaceTheLayout)
{
    intrusive_ptr<Item> const first(new Item({50, 20}));
    intrusive_ptr<Item> const second(new Item({50, 20}));
    SmartLayoutBuilder builder(first);
    builder.AddLayout_Right(second, false, SmartLayoutBuilder::kLayoutSpacingFill);
    intrusive_ptr<SmartLayout> layout = builder.GetLayout();
    // The builder lets go of its reference, so the variable above is the only one the test still
    // holds when the callback clears it in the middle of placing.
    builder.SetLayout(nullptr);
    first->whenPlaced = [&] {
        first->whenPlaced = nullptr;
        layout->SetLocation({0, 0, 200, 20});
        layout = nullptr;
    };
    // The callback places everything again at 200, which puts the second item at 150. The outer
    // call for 100 is then out of date and must not move it back to 50, even though the layout has
    // been dropped meanwhile.
    layout->SetLocation({0, 0, 100, 20});
    EXPECT_EQ(second->place, Rect(150, 0, 50, 20)) << "the last placing holds";
}

class ControlLayoutsTest : public controls::ControlTest { };

TEST_F(ControlLayoutsTest, ControlsAreMeasured)
{
    intrusive_ptr<controls::UI_StaticText> const text(new controls::UI_StaticText);
    text->SetValue(L"A question that is too long for its line, so that it needs some more");
    auto const* const supplier = manager.GetOSDrawSupplier();
    // The text is measured against a width of 120 and may come out slightly wider, but it wraps
    // and becomes higher than the 20 asked for. Without a supplier nothing can be measured, and
    // the given size is returned as it is.
    intrusive_ptr<SmartLayout> const lines(new UI_TextLayout(text, {120, 20}, supplier));
    EXPECT_TRUE(text->GetIsMultiline());
    EXPECT_LE(lines->GetInitialSize().x, 124);
    EXPECT_GT(lines->GetInitialSize().y, 30);
    EXPECT_EQ(
        intrusive_ptr<SmartLayout>(new UI_TextLayout(text, {120, 20}, nullptr))->GetInitialSize(),
        Size(120, 20));

    intrusive_ptr<controls::UI_TextButton> const button(new controls::UI_TextButton);
    button->SetText(L"OK");
    // The given 80 is the least width: a short text does not make the button narrower, a long one
    // widens it. The layout measures at each request, so a new text counts without building the
    // layout again.
    intrusive_ptr<SmartLayout> const layout(new UI_TextButtonLayout(button, {80, 19}, supplier));
    EXPECT_EQ(layout->GetInitialSize().x, 80);
    button->SetText(L"Replace all of them without a question");
    EXPECT_GT(layout->GetInitialSize().x, 150);
    button->SetText(L"OK");
    EXPECT_EQ(layout->GetInitialSize().x, 80);
}

} // namespace
} // namespace zylui::layout
