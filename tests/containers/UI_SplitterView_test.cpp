/*
 * Tests of a view that shares its room between two panes with a bar between them. The fixture
 * shows a splitter and fills it with two empty panes; its callback puts the split it hears into
 * changes and then calls onChange, through which a test can act in the middle of a notification.
 * Tests resize the splitter, exchange its panes or send it presses and keys through desk, then
 * read the frames of the panes, the area of the bar and what was heard.
 */
#include "zylui/containers/UI_SplitterView.h"

#include "support/ControlTest.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/layout/UI_ArrangementView.h"

#include <limits>

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

// At a height of 100, each pixel that the bar moves is 0.01 of the split.
constexpr RectT<float> kSplitterFrame(10, 10, 200, 100);

class UI_SplitterViewTest : public ControlTest {
protected:
    // The member initializer has made splitter before this body runs, so Fill can use it.
    UI_SplitterViewTest() { Fill(*splitter); }

    // Also for further splitters, which then report to the same changes and onChange.
    void Fill(UI_SplitterView& view)
    {
        view.SetTopLeftView(new ui::UI_SubView);
        view.SetBottomRightView(new ui::UI_SubView);
        view.NotifyWhenSplitChanged(Callback([this](float split) {
            // Stored before onChange runs, so that a test can read the new split from
            // changes.back() there.
            changes.push_back(split);
            if (onChange)
                onChange();
        }));
    }
    static UI_SplitterView::SplitValidationFunction Validate(std::function<float(float)> function)
    {
        return Callback(function);
    }
    static RectT<float> GetFrame(boost::intrusive_ptr<ui::UI_Node> const& pane)
    {
        // With true the rectangle has its place in the parent, so the pane below the bar starts at
        // 50 and not at 0.
        return pane->UI_GetLocalRectF(true);
    }
    void Drag(UI_SplitterView const& view, PointT<float> const& from, PointT<float> const& to)
    {
        // Both points are worked out before the button goes down, so the end of the drag stays put
        // on the screen while the bar moves.
        desk.Drag(OnScreen(view, from), OnScreen(view, to));
    }

    std::vector<float> changes;
    std::function<void()> onChange;
    boost::intrusive_ptr<UI_SplitterView> splitter = Show(new UI_SplitterView, kSplitterFrame);
};

} // namespace

// The panes leave by way of the child lists and not through the setters, so the splitter has to
// notice by itself that one is gone.
TEST_F(UI_SplitterViewTest, APaneThatLeavesGivesItsRoomToTheOther)
{
    auto const above = splitter->GetTopLeftView();
    auto const below = splitter->GetBottomRightView();
    splitter->SetBarWantsKeyboardFocus(true);
    content->ChildPushBack(below); // such as into a window of its own
    EXPECT_EQ(GetFrame(above), RectT<float>(0, 0, 200, 100));
    EXPECT_TRUE(splitter->GetSplitArea().IsEmpty());
    // Setting the pane that is already there must neither drop it nor move anything, so the second
    // round expects the same as the first.
    for (int i = 0; i < 2; ++i) { // by a host that shows its present panel again
        splitter->SetBottomRightView(below);
        EXPECT_EQ(splitter->GetBottomRightView(), below);
        EXPECT_EQ(GetFrame(above).Height(), 44);
    }
    splitter->ChildRemove(above);
    EXPECT_EQ(GetFrame(below), RectT<float>(0, 0, 200, 100));
    splitter->DeleteChildren();
    EXPECT_EQ(splitter->GetBottomRightView(), nullptr);
}

// Where there is no room for two
TEST_F(UI_SplitterViewTest, APaneMayLeaveWhileTheSplitterIsResized)
{
    struct Pane : ui::UI_SubView {
        void UI_SizeChanged(RectT<float> const& bounds) override
        {
            UI_SubView::UI_SizeChanged(bounds);
            // At a height of 50 the bar ends at 25, which leaves this pane 19. The function is
            // taken out before the call because it may resize the splitter and so lead back here.
            if (bounds.Height() <= 30 && whenLow)
                std::exchange(whenLow, nullptr)();
        }
        std::function<void()> whenLow;
    };
    // Unlike any frame the splitter would hand out, so it shows whether a layout under way still
    // writes to a pane that has left.
    RectT<float> const elsewhere(220, 10, 100, 50);
    auto const below = splitter->GetBottomRightView();
    boost::intrusive_ptr<Pane> const above(new Pane);
    splitter->SetTopLeftView(above);
    above->whenLow = [&] {
        content->ChildPushBack(below);
        below->UI_SetLocalRectF(elsewhere);
    };
    splitter->UI_SetLocalRectF({10, 10, 200, 50});
    EXPECT_EQ(GetFrame(above), RectT<float>(0, 0, 200, 50));
    EXPECT_EQ(GetFrame(below), elsewhere);

    splitter->SetBottomRightView(below);
    // Set after the other pane is back, since its return makes this pane 19 high again. At 40 this
    // pane gets 14 and asks for the old frame during the layout; the outer pass must not put its
    // width of 300 over the result of the inner one.
    above->whenLow = [&] { splitter->UI_SetLocalRectF(kSplitterFrame); }; // which it needs
    splitter->UI_SetLocalRectF({10, 10, 300, 40});
    EXPECT_EQ(GetFrame(above), RectT<float>(0, 0, 200, 44));
    EXPECT_EQ(GetFrame(below), RectT<float>(0, 50, 200, 50));
}

// An arrangement view asks the view around it to lay out its children.
TEST_F(UI_SplitterViewTest, APaneThatArrangesItsControlsEndsAtTheBar)
{
    auto const tools = Show(new UI_SplitterView, kSplitterFrame);
    tools->SetTopLeftView(new ui::UI_ArrangementView);
    tools->SetBottomRightView(new ui::UI_SubView);
    tools->UI_SetLocalRectF({0, 0, 200, 200});
    EXPECT_EQ(GetFrame(tools->GetTopLeftView()), RectT<float>(0, 0, 200, 94));
}

// The split says where the bar ends, not where it begins: 0.5 of 100 is 50, so a bar of 6 starts
// at 44, and 0.25 of 200 is 50, so a bar of 4 starts at 46.
TEST_F(UI_SplitterViewTest, TheBarEndsWhereTheSplitSays)
{
    auto const columns =
        Show(new UI_SplitterView(UI_SplitterView::kSplitVertical, 0.25f, 4), kSplitterFrame);
    Fill(*columns);
    struct {
        UI_SplitterView& view;
        RectT<float> first, bar, second;
    } const cases[] = {
        {*splitter, {0, 0, 200, 44}, {0, 44, 200, 6}, {0, 50, 200, 50}},
        {*columns, {0, 0, 46, 100}, {46, 0, 4, 100}, {50, 0, 150, 100}},
    };
    for (auto const& c : cases) {
        EXPECT_EQ(GetFrame(c.view.GetTopLeftView()), c.first);
        EXPECT_EQ(c.view.GetSplitArea(), c.bar);
        EXPECT_EQ(GetFrame(c.view.GetBottomRightView()), c.second);
    }
}

// Setting the split that is already in force must not notify, or the two would call each other
// without end. The first entry comes from splitter, the second from other, and the writes nested
// in them change nothing.
TEST_F(UI_SplitterViewTest, OwnersMayWriteBackWhatTheyHear)
{
    auto const other = Show(new UI_SplitterView, kSplitterFrame); // which they keep alike
    Fill(*other);
    onChange = [&] {
        // A copy, as the calls below append to changes and may move its elements.
        float const split = changes.back();
        // Ends an endless exchange early: a failed assertion returns from the lambda.
        ASSERT_LT(changes.size(), 10u);
        splitter->SetSplitPercentage(split);
        other->SetSplitPercentage(split);
    };
    splitter->SetSplitPercentage(0.7f);
    EXPECT_EQ(other->GetSplitPercentage(), 0.7f);
    EXPECT_THAT(changes, ElementsAre(0.7f, 0.7f));
}

// From 47 to 67 the end of the bar goes from 50 to 70. Past the ends the bar stops while it is
// still whole, at 0 to 6 and at 94 to 100, and the last is a split of 1 with nothing left for the
// second pane.
TEST_F(UI_SplitterViewTest, ADragMovesTheBarBetweenBothEnds)
{
    Drag(*splitter, {100, 47}, {100, 67});
    EXPECT_FLOAT_EQ(splitter->GetSplitPercentage(), 0.7f);
    Drag(*splitter, {100, 67}, {100, -50});
    EXPECT_EQ(splitter->GetSplitArea(), RectT<float>(0, 0, 200, 6));
    Drag(*splitter, {100, 3}, {100, 150});
    EXPECT_EQ(splitter->GetSplitArea(), RectT<float>(0, 94, 200, 6));
    EXPECT_EQ(GetFrame(splitter->GetBottomRightView()).Height(), 0);
    EXPECT_FLOAT_EQ(changes.back(), 1);
}

// Three drags that must do nothing: inside a pane, on the bar while resizing is disabled, and
// where the bar was before a pane went. Taking the pane away is no change of the split either.
TEST_F(UI_SplitterViewTest, OnlyTheBarIsDragged)
{
    Drag(*splitter, {100, 30}, {100, 60}); // in a pane
    splitter->SetDisableSplitterResize(true);
    Drag(*splitter, {100, 47}, {100, 60});
    splitter->SetDisableSplitterResize(false);
    splitter->SetBottomRightView(nullptr);
    EXPECT_TRUE(splitter->GetSplitArea().IsEmpty());
    EXPECT_EQ(GetFrame(splitter->GetTopLeftView()), RectT<float>(0, 0, 200, 100));
    Drag(*splitter, {100, 47}, {100, 60});
    EXPECT_THAT(changes, IsEmpty());
}

TEST_F(UI_SplitterViewTest, TheCursorShowsWhereTheBarCanBeDragged)
{
    MoveTo(*splitter, {100, 20});
    HCURSOR const arrow = GetCursor();
    MoveTo(*splitter, {100, 47});
    EXPECT_NE(GetCursor(), arrow);
    splitter->SetDisableSplitterResize(true);
    // One pixel further, so that the pointer really moves after the switch; 48 is still on the
    // bar.
    MoveTo(*splitter, {100, 48});
    EXPECT_EQ(GetCursor(), arrow);
}

TEST_F(UI_SplitterViewTest, ACancelledDragPutsTheBarBack)
{
    MoveTo(*splitter, {100, 47});
    desk.Hold(VK_LBUTTON);
    MoveTo(*splitter, {100, 67});
    EXPECT_FLOAT_EQ(splitter->GetSplitPercentage(), 0.7f);
    // The owner has already heard of 0.7, so going back to 0.5 has to be told as well. The button
    // is still down at this point.
    manager.EndInputCapture(/*cancel=*/true);
    EXPECT_EQ(splitter->GetSplitPercentage(), 0.5f);
    EXPECT_EQ(changes.back(), 0.5f);
    desk.Release(VK_LBUTTON);
}

// At a height of 0 a mouse position cannot be turned into a share, and a NaN fails every
// comparison, so plain limits would let it through. Neither may replace the 0.5, which shows again
// once there is room.
TEST_F(UI_SplitterViewTest, KeepsItsSplitWhenItHasNoRoomForAWhile)
{
    MoveTo(*splitter, {100, 47});
    desk.Hold(VK_LBUTTON);
    splitter->UI_SetLocalRectF({10, 10, 200, 0});
    MoveTo(*splitter, {100, 60});
    desk.Release(VK_LBUTTON);
    splitter->SetSplitPercentage(std::numeric_limits<float>::quiet_NaN());
    splitter->UI_SetLocalRectF(kSplitterFrame);
    EXPECT_EQ(splitter->GetSplitArea(), RectT<float>(0, 44, 200, 6));
}

TEST_F(UI_SplitterViewTest, TheOwnerCorrectsEachNewSplit)
{
    splitter->SetSplitValidationFunction(
        Validate([](float split) { return std::max(split, 0.3f); }));
    // The bar would end at 13, a split of 0.13, which the function raises to 0.3.
    Drag(*splitter, {100, 47}, {100, 10});
    EXPECT_EQ(changes.back(), 0.3f);
    changes.clear();
    splitter->SetSplitValidationFunction(Validate([](float) { return 0.25f; }));
    // The function counts at a resize as well: 0.25 of 200 is 50, while the 0.3 from before would
    // end the bar at 60.
    splitter->UI_SetLocalRectF({10, 10, 200, 200});
    EXPECT_EQ(splitter->GetSplitArea(), RectT<float>(0, 44, 200, 6));
    EXPECT_THAT(changes, IsEmpty()); // a resize is no change
    splitter->SetSplitPercentage(0.9f);
    EXPECT_THAT(changes, ElementsAre(0.25f));
}

TEST_F(UI_SplitterViewTest, PanesMayChangeSides)
{
    // This reference keeps the pane alive between the two setters, when the other one has taken
    // its place. Two children at the end mean that no pane is held twice or left over.
    auto const top = splitter->GetTopLeftView();
    auto const bottom = splitter->GetBottomRightView();
    splitter->SetTopLeftView(bottom);
    splitter->SetBottomRightView(top);
    EXPECT_EQ(GetFrame(bottom), RectT<float>(0, 0, 200, 44));
    EXPECT_EQ(GetFrame(top), RectT<float>(0, 50, 200, 50));
    EXPECT_EQ(splitter->ChildSize(), 2u);
}

TEST_F(UI_SplitterViewTest, AListenerMayDestroyItDuringADrag)
{
    // Worked out beforehand, as the test gives up its own reference below.
    POINT const from = OnScreen(*splitter, {100, 47});
    POINT const to = OnScreen(*splitter, {100, 60});
    onChange = [this] { content->DeleteChildren(); };
    splitter = nullptr;
    desk.Drag(from, to);
    EXPECT_EQ(content->ChildSize(), 0u);
    // The whole way of 13 would end at 0.63. The listener was called after 6 of it, and 50 and 6
    // make 0.56; a later step or a restored split would add an entry.
    EXPECT_THAT(changes, ElementsAre(0.56f)); // and no way back
}

TEST_F(UI_SplitterViewTest, WhatDoesNotFitInAPaneIsCut)
{
    auto const before = GetPicture();
    // Without a cut the button would be painted over the bar and the other pane.
    Add<UI_TextButton>(*splitter->GetTopLeftView(), {0, 44, 100, 40}); // all of it below the pane
    EXPECT_EQ(GetPicture(), before);
}

TEST_F(UI_SplitterViewTest, TheTabKeyGoesThroughThePanesInTheirOrder)
{
    auto const makePane = [] {
        boost::intrusive_ptr<ui::UI_SubView> const pane(new ui::UI_SubView);
        Add<UI_TextButton>(*pane, {5, 5, 50, 20})->SetWantsKeyboardFocus(true);
        return pane;
    };
    splitter->SetBottomRightView(makePane());
    splitter->SetTopLeftView(makePane()); // in place of another one
    splitter->GetBottomRightView()->ChildGet(0)->UI_GainKeyboardFocus(ui::kFocusAdvance);
    desk.Press(VK_TAB);
    EXPECT_TRUE(splitter->GetTopLeftView()->UI_HasKeyboardFocus(false));
    // With two stops Tab gets from one to the other in either order, so the child list is checked
    // too: the top pane was set last and still has to come first.
    EXPECT_EQ(splitter->ChildGet(0), splitter->GetTopLeftView());
}

TEST_F(UI_SplitterViewTest, KeysMoveTheBarWhereOwnersWantThat)
{
    auto const before = Show(new UI_TextButton, {10, 120, 60, 20});
    before->SetWantsKeyboardFocus(true);
    boost::intrusive_ptr<UI_TextButton> const inPane(new UI_TextButton);
    inPane->SetWantsKeyboardFocus(true);
    inPane->UI_SetLocalRectF({0, 0, 60, 20});
    splitter->SetTopLeftView(inPane);
    splitter->SetBarWantsKeyboardFocus(true);
    before->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Press(VK_TAB);
    EXPECT_TRUE(inPane->UI_HasKeyboardFocus(true));
    desk.Press(VK_TAB);
    // The bar ends at 50 to begin with. An arrow moves it by 5, with Shift by 50, and one along
    // the bar does nothing. From 55 Shift and Up would give 5, which is held at 6, the height of
    // the bar.
    struct {
        int key;
        std::initializer_list<int> held;
        float end;
    } const cases[] = {
        {VK_DOWN, {}, 55},
        {VK_LEFT, {}, 55},
        {VK_UP, {VK_SHIFT}, 6}, // as far as a drag
        {VK_DOWN, {VK_SHIFT}, 56},
    };
    for (auto const& c : cases) {
        desk.Press(c.key, c.held);
        EXPECT_FLOAT_EQ(splitter->GetSplitArea().Bottom(), c.end);
    }
    ui::UI_Node& bar = *ui::UI_Node::UI_GetKeyboardFocusLeafNode();
    UTF16String value;
    bar.Acc_GetValue(value);
    EXPECT_EQ(value, L"56%");
    // The number is a percentage: the bar comes to 24 to 30, so the drag takes hold of it at 27,
    // and 20 more pixels make 0.5.
    bar.Acc_PutValue(L"30");
    Drag(*splitter, {100, 27}, {100, 47}); // the mouse as ever
    EXPECT_FLOAT_EQ(splitter->GetSplitPercentage(), 0.5f);

    splitter->SetDisableSplitterResize(true);
    desk.Press(VK_DOWN);
    EXPECT_FALSE(bar.Acc_PutValue(L"30"));
    EXPECT_FLOAT_EQ(splitter->GetSplitPercentage(), 0.5f);
    // The exchange empties the member and hands the reference to the call, so the splitter leaves
    // while the key is still being handled. bar is a plain reference that keeps nothing alive, so
    // it is not used after this.
    onChange = [&] { content->ChildRemove(std::exchange(splitter, nullptr)); };
    splitter->SetDisableSplitterResize(false);
    desk.Press(VK_DOWN);
    EXPECT_FALSE(splitter);
}

TEST_F(UI_SplitterViewTest, AThinBarIsDraggedByTheRoomThatThePanesLeaveBesideIt)
{
    struct Pane : ui::UI_SubView {
        bool UI_HitTest(PointT<float> const& point) const override
        {
            return point.y > 5 && UI_SubView::UI_HitTest(point);
        }
    };
    splitter->SetBottomRightView(new Pane);
    // This is 3 within the lower pane, which declines presses down to 5, so the splitter gets the
    // press and takes it as one on the bar.
    float const below = splitter->GetSplitArea().Bottom() + 3;
    Drag(*splitter, {50, below}, {50, below + 20});
    EXPECT_FLOAT_EQ(splitter->GetSplitPercentage(), 0.7f);

    splitter->SetTopLeftView(new UI_StaticText); // which leaves all presses to others
    // The bar is at 64 to 70 now. A press at 10 also falls through to the splitter but is too far
    // away to drag it.
    Drag(*splitter, {50, 10}, {50, 30});
    EXPECT_FLOAT_EQ(splitter->GetSplitPercentage(), 0.7f);
}

} // namespace zylui::controls
