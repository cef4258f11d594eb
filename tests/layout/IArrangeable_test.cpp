/*
 * Checks when a tree of groups and boxes is placed, how often, and what happens if it changes in
 * the middle of that. The counters in Box show the number of passes, and its whenPlaced callback
 * is the way back into the tree while a pass is running. A first Arrange hands the tree its rect,
 * which later calls to Invalidate and Rearrange use again.
 */
#include "ArrangeTest.h"

#include <gtest/gtest.h>

#include <memory>

namespace zylui::arrange {
namespace {

using Type = GroupArrangementType;

TEST(IArrangeable, PlacesOnlyWhenThereIsRoomAndLeave)
{
    Box box({10, 10});
    TestGroup group({&box});

    group.Invalidate();
    group.Rearrange();
    // A rect without width places nothing and uses no room.
    EXPECT_EQ(group.Arrange({0, 0, 0, 50}), PointT<float>());
    EXPECT_EQ(box.placings, 0) << "it has no rect yet";

    EXPECT_EQ(box.Arrange({0, 0, 50, 50}), PointT<float>(50, 50)) << "any item arranges the tree";
    EXPECT_EQ(box.placings, 1);

    group.EnableArrangement(false);
    // While arranging is off, this rect is not even remembered: the box later lands at left 0, not
    // 7.
    group.Arrange({7, 0, 50, 50});
    box.Invalidate();
    box.InvalidateAll();
    EXPECT_EQ(box.placings, 1);
    // Switching it on through the child works for the tree and makes up for the missed pass at
    // once.
    box.EnableArrangement(true);
    EXPECT_EQ(box.placings, 2);
    EXPECT_EQ(box.place.Left(), 0) << "in the rect that it last took";
}

TEST(IArrangeable, ArrangesOnceForAnyNumberOfChanges)
{
    Box a({10, 10});
    Box b({10, 10});
    TestGroup inner({&a, &b});
    TestGroup outer({&inner.Item()});
    outer.Arrange({0, 0, 100, 20});
    // Plain fields, so the groups learn of the new sizes only through the call below.
    a.size = b.size = {20, 15};

    outer.InvalidateAll();

    // One placing from the first Arrange and one for all the changes together, although two groups
    // and two boxes were invalidated.
    EXPECT_EQ(a.placings, 2);
    EXPECT_EQ(b.place, RectT<float>(20, 0, 20, 15));
}

TEST(IArrangeable, ItemsThatCorrectThemselvesArePlacedAnew)
{
    Box a({10, 10});
    Box b({10, 10});
    TestGroup group({&a, &b});
    a.whenPlaced = [&] {
        if (a.size.x < 13) {
            a.size.x += 1;
            a.Invalidate();
        }
    };
    group.Arrange({0, 0, 100, 20});
    // The box is placed at widths 10, 11, 12 and 13. The first three placings each add 1 and ask
    // for another pass, the fourth is content.
    EXPECT_EQ(a.placings, 4);
    EXPECT_EQ(b.place.Left(), 13) << "the last pass holds";

    a.placings = 0;
    // Now every placing asks for another one, and the passes end after five.
    a.whenPlaced = [&] { a.Invalidate(); };
    b.whenPlaced = [&] { b.Invalidate(); };
    group.Rearrange();
    EXPECT_EQ(a.placings, 5) << "who is never content has to stop";
}

TEST(IArrangeable, TheTreeMayChangeWhileItIsPlaced)
{
    auto const makeBox = [] { return std::make_unique<Box>(PointT<float>(10, 10)); };
    struct {
        char const* name;
        // Runs inside the callback of the first box, so a change may destroy the group or the next
        // box but not the first.
        std::function<void(std::unique_ptr<TestGroup>& group, std::unique_ptr<Box>& next)> change;
    } const cases[] = {
        {"a later child goes",
            [](auto& group, auto& next) {
                // Leaves the list before it is destroyed, as the list holds bare pointers.
                group->children.pop_back();
                next.reset();
                group->Invalidate();
            }},
        {"and the sizes are asked for",
            [](auto& group, auto& next) {
                group->children.pop_back();
                next.reset();
                group->Invalidate();
                group->BestSize();
            }},
        {"the group becomes another one",
            [](auto& group, auto&) { group->SetArrangementType(Type::Column, nullptr); }},
        {"the group dies", [](auto& group, auto&) { group.reset(); }},
        {"all die",
            [](auto& group, auto& next) {
                group.reset();
                next.reset();
            }},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        auto const first = makeBox();
        auto next = makeBox();
        auto group =
            std::make_unique<TestGroup>(std::vector<IArrangeable*>{first.get(), next.get()});
        bool done = false;
        first->whenPlaced = [&] {
            // Acts on the first placing alone; later passes would otherwise repeat the change on
            // what is already gone.
            if (!std::exchange(done, true))
                each.change(group, next);
        };
        group->Arrange({0, 0, 100, 20});
        if (group) {
            // A group that survived has to work again with what the change left, and still be the
            // parent of the first box.
            group->Arrange({0, 0, 90, 20});
            EXPECT_EQ(first->Parent(), &group->Item());
        } else {
            EXPECT_EQ(first->Parent(), nullptr);
        }
    }
}

TEST(DynamicGroup, ANewTypeTakesThePlaceOfTheOld)
{
    Box a({10, 10});
    Box b({10, 10});
    TestGroup inner({&a, &b});
    TestGroup outer({&inner.Item()}, Type::Column);
    outer.Arrange({0, 0, 100, 100});
    auto const* const before = &inner.Item();

    // Setting the type it already has keeps the hosted group, so pointers to it stay valid.
    inner.SetArrangementType(Type::Row, nullptr);
    EXPECT_EQ(&inner.Item(), before);

    outer.EnableArrangement(false);
    // The change of type takes effect although arranging was off, and switches it on again. The
    // inner group gets the new outer one as its parent.
    outer.SetArrangementType(Type::Row, nullptr);
    EXPECT_TRUE(outer.ArrangementEnabled());
    EXPECT_EQ(inner.Item().Parent(), &outer.Item());
    EXPECT_EQ(b.place.Left(), 10);

    outer.SetArrangementType(static_cast<Type>(17), nullptr);
    EXPECT_EQ(static_cast<int>(outer.ArrangementType()), 17);
    outer.Arrange({0, 0, 100, 100});
    EXPECT_EQ(b.place.Left(), 10) << "an unknown type changes nothing";
}

TEST(DynamicGroup, MayBecomeAnotherOneWhileItMakesItsSeparators)
{
    Box a({10, 10});
    Box b({10, 10});
    Box c({10, 10});
    TestGroup group({&a, &b, &c});
    // Swaps the hosted group while that group is still asking for its separators, then supplies
    // none.
    group.makeSeparator = [&] {
        group.SetArrangementType(Type::Column, nullptr);
        return nullptr;
    };
    group.Arrange({0, 0, 100, 100});
    group.Arrange({0, 0, 90, 100});
    // As a column the boxes are stacked, so c lies below a and b: 10 + 10 = 20.
    EXPECT_EQ(c.place.Top(), 20);
}

} // namespace
} // namespace zylui::arrange
