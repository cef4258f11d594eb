/*
 * Checks how a UI_ArrangementView places its children in a row or a column. The fixture puts a row
 * of 200 by 100 into a shown window; the tests then add children, change sizes, types or
 * visibility and compare the resulting frames in whole numbers. Adding, moving or removing
 * children, a new type and a new size of the view take effect at once, whereas the tests call
 * Rearrange after they have shown, hidden or resized a child themselves. Later tests let children
 * and hosts interfere from inside a placing, through ResizedView or through overridden methods of
 * the view.
 */
#include "support/NodeTest.h"
#include "zylui/layout/ISeparator.h"
#include "zylui/layout/UI_ArrangementView.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <functional>

namespace zylui::ui {
namespace {

using arrange::GroupArrangementType;
using ::testing::ElementsAre;

// Tells of its new size, as controls do that lay out what is in them.
class ResizedView : public UI_SubView {
public:
    // Empty unless a test sets it. It runs in the middle of the parent's placing, so what it does
    // to the parent happens while the parent is still at work on its children.
    std::function<void()> whenResized;

private:
    void UI_SizeChanged(RectT<float> const& bounds) override
    {
        // The base class goes first, so that the function meets a view that has already dealt with
        // its new size.
        UI_SubView::UI_SizeChanged(bounds);
        if (whenResized)
            whenResized();
    }
};

class ArrangementViewTest : public NodeTest {
protected:
    ArrangementViewTest()
    {
        view = Add<UI_ArrangementView>(window, {0, 0, 200, 100});
        view->SetArrangementType(GroupArrangementType::Row, nullptr);
        window.UI_Show(true);
    }

    // The row starts with an empty frame, because the view around it gives it the size of what it
    // contains.
    static boost::intrusive_ptr<UI_ArrangementView> AddRow(UI_Container& parent)
    {
        auto const row = Add<UI_ArrangementView>(parent, {});
        row->SetArrangementType(GroupArrangementType::Row, nullptr);
        return row;
    }
    // Bound to the right edge, the child takes the width that its neighbours leave. Its own 30 by
    // 20 must not get lost meanwhile, since several tests expect it back.
    static boost::intrusive_ptr<UI_SubView> AddStretching(UI_Container& parent)
    {
        auto const child = Add(parent, {0, 0, 30, 20});
        child->UI_SetLayoutBinding(Flags<unsigned char>(UI_SubView::kBindRightEdge));
        return child;
    }
    // Looks at direct children, and the separators that the view makes are among them: three shown
    // children with two separators count as 5.
    static int CountShown(UI_Container const& parent)
    {
        return static_cast<int>(std::count_if(parent.ChildBegin(), parent.ChildEnd(),
            [](auto const& child) { return child->UI_IsShown(); }));
    }

    // The frame as left, top, width and height in the parent's coordinates. The casts cut off
    // fractions, so a width of 30.5 reads as 30; tests that care about fractions compare floats
    // instead.
    static std::vector<int> GetFrame(UI_Node const& node)
    {
        RectT<float> const frame = node.UI_GetLocalRectF(true);
        return {static_cast<int>(frame.Left()), static_cast<int>(frame.Top()),
            static_cast<int>(frame.Width()), static_cast<int>(frame.Height())};
    }

    TestWindow window;
    // A second owner beside the window, which lets tests take the view out of its parent and put
    // it in again.
    boost::intrusive_ptr<UI_ArrangementView> view;
};

TEST_F(ArrangementViewTest, ChildrenFollowEachOther)
{
    // With 201 to fill, two gaps of 4 and two children of 30 leave 201 - 8 - 60 = 133 for b, and c
    // starts at 34 + 133 + 4 = 171.
    view->SetHorizontalSpacing(4);
    auto const a = Add(*view, {0, 0, 30, 20});
    auto const b = Add(*view, {0, 0, 30, 20});
    auto const c = Add(*view, {0, 0, 30, 20});
    b->UI_SetLayoutBinding(Flags<unsigned char>(UI_SubView::kBindRightEdge));
    view->UI_SetLocalRectF({0, 0, 201, 100});

    EXPECT_THAT(GetFrame(*b), ElementsAre(34, 0, 133, 20));
    EXPECT_THAT(GetFrame(*c), ElementsAre(171, 0, 30, 20));

    // Hiding b while it is stretched and showing it again must not turn the 133 into its own
    // width. Without the binding it has to be 30 wide again.
    b->UI_Show(false);
    view->Rearrange();
    b->UI_Show(true);
    b->UI_SetLayoutBinding(Flags<unsigned char>());
    view->UI_SetLocalRectF({0, 0, 200, 100});
    EXPECT_THAT(GetFrame(*b), ElementsAre(34, 0, 30, 20)) << "stretched, it keeps its own size";

    // Half a pixel more counts as no change, so c stays at 30 + 4 + 30 + 4 = 68. The 40 further
    // down is a real change and moves c to 78.
    b->UI_SetLocalRectF({34, 0, 30.5, 20});
    view->Rearrange();
    EXPECT_THAT(GetFrame(*c), ElementsAre(68, 0, 30, 20)) << "less than a pixel is no new size";
    b->UI_SetLocalRectF({34, 0, 40, 20});
    view->Rearrange();
    EXPECT_THAT(GetFrame(*c), ElementsAre(78, 0, 30, 20));

    // No Rearrange is needed here: moving and removing children arranges by itself.
    view->ChildMove(2, 0);
    EXPECT_THAT(GetFrame(*c), ElementsAre(0, 0, 30, 20));
    view->ChildRemove(c);
    EXPECT_THAT(GetFrame(*a), ElementsAre(0, 0, 30, 20));
}

TEST_F(ArrangementViewTest, CatchesUpWhenItIsSwitchedOnAgain)
{
    // Neither the new children nor the new width are acted on while arranging is off. Switching it
    // on has to make up for both: 300 less the 30 of the first child gives 270.
    view->EnableArrangement(false);
    Add(*view, {0, 0, 30, 20});
    auto const second = AddStretching(*view);
    view->UI_SetLocalRectF({0, 0, 300, 100});
    view->EnableArrangement(true);
    EXPECT_THAT(GetFrame(*second), ElementsAre(30, 0, 270, 20));
}

TEST_F(ArrangementViewTest, ChildrenComeBackWhenACollapsedPanelOpensAgain)
{
    view->SetArrangementType(GroupArrangementType::Column, nullptr);
    auto const field = AddStretching(*view);
    // At 0.4 and 0 there is no room for the field at all. Such a width must not be remembered as
    // its own, nor may the field stay away once there are 200 again.
    for (float const width : {200.f, 0.4f, 0.f, 200.f}) // too narrow for a pixel
        view->UI_SetLocalRectF({0, 0, width, 100});
    EXPECT_THAT(GetFrame(*field), ElementsAre(0, 0, 200, 20));
}

TEST_F(ArrangementViewTest, AStretchedChildThatWasTakenOutHasItsOwnSizeAgain)
{
    // In the view the field is stretched to 200, so the 30 found after the removal has to come
    // from the view giving back what it had changed.
    auto const field = AddStretching(*view);
    view->ChildRemove(field);
    EXPECT_THAT(GetFrame(*field), ElementsAre(0, 0, 30, 20));
}

TEST_F(ArrangementViewTest, ScaledChildrenLieOnWholePixels)
{
    auto const content = Add(window, {0, 0, 400, 300});
    // At a scale of 1.5 a width of 31 covers 46.5 pixels. It is rounded to 47, which is where b
    // has to begin on the screen.
    content->UI_SetMatrix(ScaleMatrixT<float>({0, 0}, {1.5, 1.5}));
    window.ChildRemove(view);
    content->ChildPushBack(view);
    auto const a = Add(*view, {0, 0, 31, 20});
    auto const b = Add(*view, {0, 0, 31, 20});
    EXPECT_FLOAT_EQ(
        b->UI_LocalToGlobalF(PointT<float>()).x - window.UI_LocalToGlobalF(PointT<float>()).x, 47);
    // 47 pixels are 31.33 in the child's own units, hence the tolerance of 0.4. A second arranging
    // must not add another rounding to the first.
    EXPECT_NEAR(a->UI_GetLocalRectF(true).Width(), 31, 0.4);
    view->UI_SetLocalRectF({0, 0, 190, 100});
    EXPECT_NEAR(b->UI_GetLocalRectF(true).Width(), 31, 0.4);
}

TEST_F(ArrangementViewTest, ViewsInsideAreArrangedAsOne)
{
    // Filled after it has joined the row, so that the outer view has to follow as b and c arrive.
    boost::intrusive_ptr<UI_ArrangementView> const inner(new UI_ArrangementView);
    inner->SetArrangementType(GroupArrangementType::Column, nullptr);
    inner->UI_Show(true);
    auto const a = Add(*view, {0, 0, 30, 20});
    view->ChildPushBack(inner);
    auto const b = Add(*inner, {0, 0, 30, 20});
    auto const c = Add(*inner, {0, 0, 40, 20});
    auto const d = Add(*view, {0, 0, 30, 20});

    // As a column, the inner view is as wide as its widest child, 40, and as high as both
    // together, 20 + 20. So d starts at 30 + 40 = 70.
    EXPECT_THAT(GetFrame(*inner), ElementsAre(30, 0, 40, 40));
    EXPECT_THAT(GetFrame(*c), ElementsAre(0, 20, 40, 20));
    EXPECT_THAT(GetFrame(*d), ElementsAre(70, 0, 30, 20));

    // A new type inside changes the outer row as well: b and c side by side take 70, which pushes
    // d to 100.
    inner->SetArrangementType(GroupArrangementType::Row, nullptr);
    EXPECT_THAT(GetFrame(*c), ElementsAre(30, 0, 40, 20));
    EXPECT_THAT(GetFrame(*d), ElementsAre(100, 0, 30, 20));

    // On its own the view keeps the 90 that it is given, instead of shrinking to its content.
    // Aligned to the right, 70 of content leave 20 before b.
    view->ChildRemove(inner);
    window.ChildPushBack(inner);
    inner->UI_SetLocalRectF({0, 0, 90, 90});
    inner->SetHorizontalAlignment(arrange::kAlignmentRight);
    EXPECT_THAT(GetFrame(*b), ElementsAre(20, 0, 30, 20)) << "it arranges itself again";
}

TEST_F(ArrangementViewTest, AHiddenViewInsideTakesNoRoom)
{
    auto const inner = AddRow(*view);
    Add(*inner, {0, 0, 80, 20});
    auto const next = Add(*view, {0, 0, 30, 20});
    for (bool const shown : {false, true}) {
        inner->UI_Show(shown);
        view->Rearrange();
        EXPECT_EQ(GetFrame(*next)[0], shown ? 80 : 0);
    }
}

// People press what comes into its place.
TEST_F(ArrangementViewTest, AViewInsideWithNothingToShowHasNoSize)
{
    // Two levels deep, so that the size of the one child has to pass through both views. Going
    // round twice shows that a width of 0 is no dead end.
    auto const inner = AddRow(*view);
    auto const deepest = AddRow(*inner);
    auto const child = Add(*deepest, {0, 0, 80, 20});
    for (bool const shown : {false, true, false, true}) {
        child->UI_Show(shown);
        view->Rearrange();
        EXPECT_EQ(GetFrame(*inner)[2], shown ? 80 : 0);
    }
    // The deepest view stays in the row but is 0 wide, so its neighbour starts at 0 and not behind
    // the former 80.
    auto const other = Add(*inner, {0, 0, 10, 20});
    child->UI_Show(false);
    view->Rearrange();
    EXPECT_EQ(GetFrame(*deepest)[2], 0);
    EXPECT_THAT(GetFrame(*other), ElementsAre(0, 0, 10, 20));
}

TEST_F(ArrangementViewTest, AViewThatWasFilledInsideAnotherWorksAlone)
{
    boost::intrusive_ptr<UI_ArrangementView> const inner(new UI_ArrangementView);
    inner->UI_Show(true);
    // The child is added with arranging off, and arranging comes on when the view is already
    // inside another. The first time that it lays out alone is after it has left, and then the
    // child must take the full 150.
    inner->EnableArrangement(false);
    auto const child = AddStretching(*inner);
    view->ChildPushBack(inner);
    inner->EnableArrangement(true);

    view->ChildRemove(inner);
    window.ChildPushBack(inner);
    inner->UI_SetLocalRectF({0, 100, 150, 50});
    EXPECT_EQ(GetFrame(*child)[2], 150);
}

TEST_F(ArrangementViewTest, SeparatorsStandInTheGaps)
{
    view->SetHorizontalSpacing(10);
    for (int i = 0; i < 3; ++i)
        Add(*view, {0, 0, 30, 40});
    // Three children have two gaps, which makes 5 with the separators. These stand behind the
    // children in the list, so index 3 is the first of them. It is 2 wide in the middle of the gap
    // from 30 to 40, hence at 34.
    view->EnableSeparators(true);
    ASSERT_EQ(view->ChildSize(), 5u);
    EXPECT_THAT(GetFrame(*view->ChildGet(3)), ElementsAre(34, 0, 2, 40));

    // Without a gap the separator lies across the border at 30, from 29 to 31, and still shows.
    view->SetHorizontalSpacing(0);
    EXPECT_TRUE(view->ChildGet(3)->UI_IsShown());
    EXPECT_THAT(GetFrame(*view->ChildGet(3)), ElementsAre(29, 0, 2, 40));

    // The separators go with the children, so three new children must bring two new separators,
    // not four.
    view->DeleteChildren();
    for (int i = 0; i < 3; ++i)
        Add(*view, {0, 0, 30, 40});
    EXPECT_EQ(view->ChildSize(), 5u);
    view->EnableSeparators(false);
    EXPECT_EQ(view->ChildSize(), 3u);
    view->UI_SetLocalRectF({0, 0, 150, 100});

    window.ChildRemove(view);
    view->EnableSeparators(true);
    window.ChildPushBack(view);
    EXPECT_EQ(view->ChildSize(), 5u) << "switched on while it was in no window";

    // This takes away the separators but does not switch them off, so the next arranging builds
    // them again.
    view->ClearSeparators(); // by the host
    EXPECT_EQ(view->ChildSize(), 3u);
    view->Rearrange();
    EXPECT_EQ(view->ChildSize(), 5u);
}

// It draws its separators itself, and has more air when there is room for it.
TEST_F(ArrangementViewTest, WhatAHostAddsHearsItsGlobalPlace)
{
    // No node but a mere record of the gap, to show that a separator need not be a child of the
    // view.
    struct Line : arrange::ISeparator {
        void Place(bool, RectT<float> const& gap) override { place = gap; }
        RectT<float> place;
    };
    struct OwnView : UI_ArrangementView {
        // The separator is a member of the view, so the view's own clearing, which would take out
        // children, is replaced by nothing. Two children have one gap, so one object is enough.
        // EnableSeparators is not called: the override alone provides the separator.
        arrange::ISeparator* BuildSeparator() override { return &line; }
        void ClearSeparators() override { }
        void Position(PointT<float> const& topLeft) override { position = topLeft; }
        // Depends on the current width, so the view has to ask again after each new size: at 400
        // the gap is 20 and the second child moves from 40 to 50.
        float HorizontalSpacing() const override
        {
            return UI_GetLocalRectF(false).Width() > 300 ? 20 : 10;
        }
        Line line;
        PointT<float> position;
    };
    auto const own = Add<OwnView>(window, {50, 30, 200, 100});
    own->SetArrangementType(GroupArrangementType::Row, nullptr);
    Add(*own, {0, 0, 30, 40});
    auto const second = Add(*own, {0, 0, 30, 40});
    EXPECT_EQ(own->line.place, own->UI_LocalToGlobalF(RectT<float>(30, 0, 10, 40)));
    EXPECT_EQ(own->position, own->UI_LocalToGlobalF(PointT<float>()));
    own->UI_SetLocalRectF({50, 30, 400, 100});
    EXPECT_THAT(GetFrame(*second), ElementsAre(50, 0, 30, 40));
}

TEST_F(ArrangementViewTest, AHostMayPutNodesOfItsOwnIntoTheGaps)
{
    struct Line : UI_SubView, arrange::ISeparator {
        void Place(bool, RectT<float> const& gap) override
        {
            // The gap comes in global coordinates, but a node is placed in those of its parent.
            UI_SetLocalRectF(UI_GetParentNode()->UI_GlobalToLocalF(gap));
        }
    };
    struct OwnView : UI_ArrangementView {
        arrange::ISeparator* BuildSeparator() override
        {
            // Adds a child while the view is arranging, and the view must not take it for one more
            // child to arrange. The parent owns the line, so the plain pointer stays good after
            // the local one is gone.
            auto const line = Add<Line>(*this, {});
            return line.get();
        }
    };
    auto const own = Add<OwnView>(window, {0, 0, 200, 100});
    own->SetArrangementType(GroupArrangementType::Row, nullptr);
    own->SetHorizontalSpacing(10);
    for (int i = 0; i < 3; ++i)
        Add(*own, {0, 0, 30, 40});
    ASSERT_EQ(own->ChildSize(), 5u);
    // The third child is at 2 x (30 + 10) = 80, and the lines follow behind the children. This
    // line fills the whole gap of 10, since it takes over the gap as its frame.
    EXPECT_THAT(GetFrame(*own->ChildGet(2)), ElementsAre(80, 0, 30, 40));
    EXPECT_THAT(GetFrame(*own->ChildGet(3)), ElementsAre(30, 0, 10, 40));
}

TEST_F(ArrangementViewTest, HiddenAndEmptyChildrenLeaveOneGapWithItsSeparator)
{
    view->SetHorizontalSpacing(10);
    view->EnableSeparators(true);
    Add(*view, {0, 0, 30, 20});
    auto const inner = AddRow(*view);
    auto const middle = Add(*inner, {0, 0, 30, 20});
    auto const last = Add(*view, {0, 0, 30, 20});
    EXPECT_EQ(CountShown(*view), 5);
    EXPECT_EQ(GetFrame(*last)[0], 80);

    // With nothing shown in the middle, the two gaps become one: last moves from 80 to 30 + 10 =
    // 40.
    middle->UI_Show(false);
    view->Rearrange();
    EXPECT_EQ(GetFrame(*last)[0], 40);
    // Leaves open whether the empty inner view itself still counts as shown. What remains is two
    // children and one separator.
    EXPECT_EQ(CountShown(*view) - inner->UI_IsShown(), 3);

    middle->UI_Show(true);
    view->Rearrange();
    EXPECT_EQ(GetFrame(*last)[0], 80);
    // Emptying the inner view reaches the outer one without Rearrange, unlike hiding the child
    // did.
    inner->DeleteChildren();
    EXPECT_EQ(GetFrame(*last)[0], 40);
    EXPECT_EQ(CountShown(*view) - inner->UI_IsShown(), 3);

    // Out of the window, separators have to go as well, including the one that was not in use.
    window.ChildRemove(view);
    view->EnableSeparators(false);
    EXPECT_EQ(view->ChildSize(), 3u);
}

TEST_F(ArrangementViewTest, ChildrenMayChangeTheViewWhileTheyArePlaced)
{
    // What a child may do while the view is going through its children. There are no expectations
    // below: a case passes when the placing gets to its end.
    struct {
        char const* name;
        std::function<void(ResizedView&)> change;
    } const cases[] = {
        {"leave", [](ResizedView& child) { child.UI_GetParentContainer()->ChildRemove(&child); }},
        {"clear the view", [this](ResizedView&) { view->DeleteChildren(); }},
        {"another type",
            [this](
                ResizedView&) { view->SetArrangementType(GroupArrangementType::Column, nullptr); }},
        {"the view goes",
            [this](ResizedView&) {
                // Both children call this, so the view may already be gone the second time.
                if (view)
                    window.ChildRemove(view);
                view = nullptr;
            }},
    };
    for (auto const& each : cases) {
        SCOPED_TRACE(each.name);
        view = Add<UI_ArrangementView>(window, {0, 0, 200, 100});
        view->SetArrangementType(GroupArrangementType::Row, nullptr);
        auto const a = Add<ResizedView>(*view, {0, 0, 30, 20});
        auto const b = Add<ResizedView>(*view, {0, 0, 30, 20});
        for (auto const& child : {a, b}) {
            // Stretched children get a new size when the view does, which is what sets off the
            // change.
            child->UI_SetLayoutBinding(Flags<unsigned char>(UI_SubView::kBindRightEdge));
            // A plain pointer, as a counting one inside the child's own function would keep the
            // child alive for good.
            child->whenResized = [&, node = child.get()] { each.change(*node); };
        }
        // Keeps the view alive through its own placing when the last case drops it from the window
        // and from the fixture.
        auto const held = view;
        held->UI_SetLocalRectF({0, 0, 180, 100});
        // The functions refer to the current case, so they must not run any more once the loop
        // goes on.
        a->whenResized = b->whenResized = nullptr;
    }
}

TEST_F(ArrangementViewTest, AViewInsideMayLeaveWhenItHearsItsPlace)
{
    struct Guest : UI_ArrangementView {
        void Position(PointT<float> const& topLeft) override
        {
            // After leaving its parent it goes on into the base class, so the object has to live
            // until this method is done.
            if (leaves)
                UI_GetParentContainer()->ChildRemove(this);
            UI_ArrangementView::Position(topLeft);
        }
        bool leaves = false;
    };
    // A plain pointer: the test is no owner, so nothing here but the arranging view can keep the
    // guest alive while it leaves.
    auto* const guest = Add<Guest>(*view, {}).get();
    Add(*guest, {0, 0, 30, 20});
    auto const next = Add(*view, {0, 0, 30, 20});
    guest->leaves = true;
    // The room of the guest has to be free after this one call, although it leaves when the
    // arranging is already under way.
    view->Rearrange();
    EXPECT_THAT(GetFrame(*next), ElementsAre(0, 0, 30, 20));
}

// A host counts the separators, too, which come and go with each type.
TEST_F(ArrangementViewTest, ATypeMayFollowTheNumberOfChildren)
{
    struct Tools : UI_ArrangementView {
        Tools() { EnableSeparators(true); }
        void ChildAdded(boost::intrusive_ptr<UI_Node> child) override
        {
            UI_ArrangementView::ChildAdded(child);
            // Three children with two separators make 5, so the type changes with the third child
            // and from inside the notice of its arrival.
            if (ChildSize() > 4)
                SetArrangementType(GroupArrangementType::Column, nullptr);
            else if (goesBack)
                SetArrangementType(GroupArrangementType::Row, nullptr);
        }
        bool goesBack = false;
    };
    for (bool const goesBack : {false, true}) {
        // Once alone in the window and once inside another arrangement, where the outer view takes
        // part. The casts give both pointers the one type that the list needs.
        for (UI_Container* const parent :
            {static_cast<UI_Container*>(&window), static_cast<UI_Container*>(view.get())}) {
            auto const tools = Add<Tools>(*parent, {0, 0, 200, 300});
            tools->goesBack = goesBack;
            for (int i = 0; i < 6; ++i)
                Add(*tools, {0, 0, 30, 20});
            // Six children and five separators; changing the type midway must leave no separator
            // too many or too few. In a column six children of 20 need at least 120.
            EXPECT_EQ(tools->ChildSize(), 11u);
            EXPECT_GE(tools->UI_GetLocalRectF(true).Height(), 120);
        }
    }
}

TEST_F(ArrangementViewTest, ANewTypeHoldsFromTheMiddleOfAPlacing)
{
    auto const a = Add<ResizedView>(*view, {0, 0, 30, 20});
    auto const b = Add(*view, {0, 0, 30, 20});
    a->UI_SetLayoutBinding(Flags<unsigned char>(UI_SubView::kBindRightEdge));
    // Called from the placing as a row. What holds in the end must be the column, with a across
    // the full 180 and b below it, and not a mixture of both.
    a->whenResized = [&] { view->SetArrangementType(GroupArrangementType::Column, nullptr); };

    view->UI_SetLocalRectF({0, 0, 180, 100});

    EXPECT_THAT(GetFrame(*a), ElementsAre(0, 0, 180, 20));
    EXPECT_THAT(GetFrame(*b), ElementsAre(0, 20, 30, 20));
    a->whenResized = nullptr;
}

TEST_F(ArrangementViewTest, ScrollingArrangesNothing)
{
    window.ChildRemove(view);
    auto const content = Add(window, {0, 0, 300, 300});
    content->ChildPushBack(view);
    auto const child = Add(*view, {0, 0, 30, 20});
    // A place that arranging would not leave as it is, so that the child gives away whether the
    // view has arranged.
    child->UI_SetLocalRectF({50, 0, 30, 20}); // put back by whatever arranges

    // Moved by whole pixels, everything still lies on whole pixels and the child stays at 50. Half
    // a pixel changes how places are rounded, so the view has to arrange anew and the child goes
    // back to the start.
    content->UI_SetLocalRectF({0, -10, 300, 300});
    EXPECT_THAT(GetFrame(*child), ElementsAre(50, 0, 30, 20));
    content->UI_SetLocalRectF({0.5, -10, 300, 300});
    EXPECT_THAT(GetFrame(*child), ElementsAre(0, 0, 30, 20));
}

TEST_F(ArrangementViewTest, AChildMayCorrectItsSize)
{
    auto const a = Add<ResizedView>(*view, {0, 0, 30, 20});
    auto const b = Add(*view, {0, 0, 30, 20});
    a->UI_SetLayoutBinding(Flags<unsigned char>(UI_SubView::kBindRightEdge));
    // The row offers 180 - 30 = 150, and the child settles for 50. Its neighbour has to follow
    // what the child made of it and start at 50, not at 150.
    a->whenResized = [&] { a->UI_SetLocalRectF({0, 0, 50, 20}); };

    view->UI_SetLocalRectF({0, 0, 180, 100});

    EXPECT_THAT(GetFrame(*a), ElementsAre(0, 0, 50, 20));
    EXPECT_THAT(GetFrame(*b), ElementsAre(50, 0, 30, 20));
    // The child lives on in the view after the test body, while the function refers to the local
    // a.
    a->whenResized = nullptr;
}

} // namespace
} // namespace zylui::ui
