/*
 * Tests how a container owns, orders and notifies its children, above all when those who are
 * notified change the tree in the middle of an operation. Recording nodes write what they hear
 * into the fixture's shared list, so tests can compare both the final order and the sequence of
 * messages. One long random test checks child indices against a plain vector. The last fixture
 * does the same for drawing and hit testing, with a search through all views as the reference.
 */
#include "support/NodeTest.h"
#include "support/RaisedCode.h"
#include "support/RecordingSurface.h"
#include "zylui/platform/accessibility/oleacc.h"

#include <gmock/gmock.h>

#include <random>
#include <stdexcept>

namespace zylui::ui {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

// Writes down what happens to it in the tree. The container callbacks first let the base class do
// its work and then write, whereas UI_SetParent writes before it calls the base.
class Family : public HeardView {
public:
    using HeardView::HeardView;
    ~Family() override { Tell("dies"); }

    void UI_SetParent(UI_Container* parent) override
    {
        Tell(parent ? "gets a parent" : "loses its parent");
        UI_SubView::UI_SetParent(parent);
    }
    void ChildAdded(boost::intrusive_ptr<UI_Node> child) override
    {
        UI_SubView::ChildAdded(child);
        Tell("gets " + child->UI_GetNodeID());
    }
    void ChildRemoved(boost::intrusive_ptr<UI_Node> child) override
    {
        UI_SubView::ChildRemoved(child);
        Tell("loses " + child->UI_GetNodeID());
        // Runs after the message is written, so a test can change the tree from inside the removal
        // and still find the messages in order.
        if (onRemoved)
            onRemoved();
    }
    void ChildOrderChanged() override
    {
        UI_SubView::ChildOrderChanged();
        Tell("has a new order");
    }

    std::function<void()> onRemoved;

private:
    void Tell(std::string const& what) const { Write(UI_GetNodeID() + ' ' + what); }
};

class UI_ContainerTest : public NodeTest {
protected:
    boost::intrusive_ptr<Family> Make(UTF8String const& name) { return new Family(name, heard); }

    // The children by name, with their indices
    static std::string Children(UI_Container const& container)
    {
        // Combines the place in the list with the index the child reports, so "B0A1" fails if
        // either is wrong.
        std::string result;
        for (auto child = container.ChildBegin(); child != container.ChildEnd(); ++child)
            result += (*child)->UI_GetNodeID() + std::to_string((*child)->UI_GetIndex());
        return result;
    }

    static UI_Node::NotifyFunction OnNotify(std::function<void()> function)
    {
        return Callback(std::move(function));
    }

    // Destroyed before the members of NodeTest, among them the list that its destructor writes to.
    boost::intrusive_ptr<Family> parent = Make("parent");
};

} // namespace

TEST_F(UI_ContainerTest, TellsBothSidesInOrder)
{
    parent->ChildPushBack(Make("A"));
    parent->ChildInsert(0, Make("B"));
    EXPECT_EQ(Children(*parent), "B0A1");
    // The child hears of its new parent before the parent hears of the child.
    EXPECT_THAT(PopHeard(),
        ElementsAre("A gets a parent", "parent gets A", "B gets a parent", "parent gets B"));

    // ChildRemove returns an owning pointer. It is dropped here, so B dies at the end of the
    // statement, after both sides have heard.
    parent->ChildRemove(parent->ChildGet(0));
    EXPECT_EQ(Children(*parent), "A0");
    EXPECT_THAT(PopHeard(), ElementsAre("B loses its parent", "parent loses B", "B dies"));

    auto const kept = parent->ChildRemove(parent->ChildBegin());
    // Outside a container, a node that lives on has index -1 and no parent.
    EXPECT_EQ(kept->UI_GetIndex(), -1);
    EXPECT_EQ(kept->UI_GetParentContainer(), nullptr);
    // Asking to remove a node that is not a child is answered with false and does not raise an
    // error.
    EXPECT_FALSE(parent->ChildRequestRemove(kept));
}

TEST_F(UI_ContainerTest, ChangesTheOrder)
{
    for (char const* name : {"A", "B", "C", "D"})
        parent->ChildPushBack(Make(name));
    PopHeard();
    // The target index counts after the child is taken out: without A the list is B, C, D, and
    // place 2 lies between C and D.
    parent->ChildMove(0, 2);
    EXPECT_EQ(Children(*parent), "B0C1A2D3");
    parent->ChildMove(2, 0);
    EXPECT_EQ(Children(*parent), "A0B1C2D3");
    auto const first = [&] {
        return parent->UI_GetNextFocusIndex(UI_Container::kFocusForward, -1);
    };
    // The focus order is asked for before and after the swap, so one kept from the first question
    // would show.
    EXPECT_EQ(first().second, 0);
    parent->ChildSwapOrder(0, 2);
    EXPECT_EQ(Children(*parent), "C0B1A2D3");
    EXPECT_EQ(first().second, 0);
    EXPECT_THAT(heard, ::testing::Each("parent has a new order"));
    // Two moves and one swap, with one message for each.
    EXPECT_EQ(heard.size(), 3u);
}

// Owners change one place after the other, or many, before they ask where a child stands.
TEST_F(UI_ContainerTest, ChildrenKnowTheirPlaceAfterManyChanges)
{
    // A fixed seed makes a failure repeatable.
    std::mt19937 random{1};
    auto const pick = [&](std::size_t count) { return random() % count; };
    // Plain pointers, as the container owns the nodes. This list repeats each change and serves as
    // the expected order.
    std::vector<UI_Node*> expected;
    auto const at = [&](std::size_t place) { return expected.begin() + std::ptrdiff_t(place); };

    for (int round = 0; round < 60; ++round) {
        auto const places = pick(4); // first, in the middle, last or anywhere
        auto const most = pick(3); // come, go or go elsewhere
        for (auto step = pick(2000); step > 0; --step) {
            std::size_t const count = expected.size();
            // With 10 children the first three choices give 0, 5 and 10. The last of these is the
            // end, a valid place to insert.
            auto const place = places == 3 ? pick(count + 1) : places * count / 2;
            // Two times out of three the round's main change is taken, otherwise a random one.
            // That gives long runs of similar changes with others mixed in. An empty list can only
            // grow.
            if (auto const change = pick(3) ? most : pick(3); change == 0 || count == 0) {
                expected.insert(at(place), new UI_SubView);
                // The container becomes the owner at once; until then nothing else holds the new
                // node.
                parent->ChildInsert(place, expected[place]);
            } else if (auto const from = std::min(place, count - 1); change == 1) {
                // The node dies with this statement. The vector's pointer is then erased without
                // being followed.
                parent->ChildRemove(expected[from]);
                expected.erase(at(from));
            } else {
                // Erasing before inserting gives the same meaning as ChildMove: the target counts
                // without the moved node.
                auto const to = pick(count);
                UI_Node* const moved = expected[from];
                expected.erase(at(from));
                expected.insert(at(to), moved);
                parent->ChildMove(from, to);
                // Asks for one index amid the changes, while the others may not have been brought
                // up to date.
                ASSERT_EQ(moved->UI_GetIndex(), int(to));
            }
        }
        ASSERT_EQ(parent->ChildSize(), expected.size());
        // Checks both directions, from place to child and from child to place.
        for (std::size_t i = 0; i < expected.size(); ++i) {
            ASSERT_EQ(parent->ChildGet(i), expected[i]);
            ASSERT_EQ(expected[i]->UI_GetIndex(), int(i));
        }
    }
}

TEST_F(UI_ContainerTest, AChildThatIsPutInAgainChangesItsPlaceOnly)
{
    for (char const* name : {"A", "B", "C"})
        parent->ChildPushBack(Make(name));
    PopHeard();
    // Putting in a child that is already there is a move. Neither side hears of a removal or an
    // addition, just of the new order.
    parent->ChildPushBack(parent->ChildGet(0));
    EXPECT_EQ(Children(*parent), "B0C1A2");
    parent->ChildInsert(1, parent->ChildGet(2));
    EXPECT_EQ(Children(*parent), "B0A1C2");
    // The iterator names a neighbour, not a final index: B goes before C and so ends at 1, since
    // its own departure shifts C down.
    parent->ChildInsert(parent->ChildBegin() + 2, parent->ChildGet(0)); // before C
    EXPECT_EQ(Children(*parent), "A0B1C2");
    EXPECT_THAT(PopHeard(), ::testing::Each("parent has a new order"));
}

TEST_F(UI_ContainerTest, ANodeMovesFromItsOldParent)
{
    auto const child = Make("A");
    parent->ChildPushBack(child);
    auto const other = Make("other");
    other->ChildPushBack(child);
    EXPECT_THAT(Children(*parent), IsEmpty());
    EXPECT_EQ(Children(*other), "A0");
    EXPECT_EQ(child->UI_GetParentNode(), other.get());
}

TEST_F(UI_ContainerTest, RejectsWhatWouldMakeACircle)
{
    auto const a = Make("A");
    auto const b = Make("B");
    parent->ChildPushBack(a);
    a->ChildPushBack(b);
    // Tries nothing, the node itself and its grandparent. The casts give the list one common type.
    for (UI_Node* const node : {static_cast<UI_Node*>(nullptr), static_cast<UI_Node*>(b.get()),
             static_cast<UI_Node*>(parent.get())}) {
        EXPECT_NE(RaisedCode([&] { b->ChildPushBack(node); }), 0);
        EXPECT_NE(RaisedCode([&] { b->ChildInsert(0, node); }), 0);
    }
    // The refused calls must leave all three levels as they were.
    EXPECT_EQ(Children(*parent) + Children(*a) + Children(*b), "A0B0");
}

TEST_F(UI_ContainerTest, RejectsIndicesOutside)
{
    parent->ChildPushBack(Make("A"));
    EXPECT_NE(RaisedCode([&] { parent->ChildGet(1); }), 0);
    EXPECT_NE(RaisedCode([&] { parent->ChildSwapOrder(0, 1); }), 0);
    EXPECT_NE(RaisedCode([&] { parent->ChildMove(1, 0); }), 0);
    // With one child, 0 and 1 are valid places to insert; 2 is the first one outside.
    EXPECT_NE(RaisedCode([&] { parent->ChildInsert(2, Make("B")); }), 0);
    EXPECT_EQ(Children(*parent), "A0");
}

TEST_F(UI_ContainerTest, DeletesAlsoWhatIsAddedMeanwhile)
{
    parent->ChildPushBack(Make("A"));
    parent->ChildPushBack(Make("B"));
    // The first removal adds a new child. DeleteChildren must go on until the container is empty,
    // not just through the children it had at the start.
    parent->onRemoved = [&] {
        parent->onRemoved = nullptr;
        parent->ChildPushBack(Make("late"));
    };
    parent->DeleteChildren();
    EXPECT_EQ(parent->ChildSize(), 0u);
    EXPECT_THAT(heard, ::testing::IsSupersetOf({"A dies", "B dies", "late dies"}));
}

TEST_F(UI_ContainerTest, ANodeMayMoveOnWhenItHearsOfItsParent)
{
    struct Restless : UI_SubView {
        void UI_NodeChanged(NodeChange change) override
        {
            UI_SubView::UI_NodeChanged(change);
            // Clearing the goal before moving makes this happen once, although the move itself
            // causes further notices.
            if (UI_Container* const next = std::exchange(goal, nullptr))
                next->ChildPushBack(this);
        }
        UI_Container* goal = nullptr;
    };
    auto const goal = Make("goal");
    // Both ways in must notice that the child has left again before the insertion was complete.
    for (bool const inserted : {false, true}) {
        boost::intrusive_ptr<Restless> const child(new Restless);
        child->goal = goal.get();
        if (inserted)
            parent->ChildInsert(0, child);
        else
            parent->ChildPushBack(child);
        EXPECT_EQ(parent->ChildSize(), 0u);
        EXPECT_EQ(child->UI_GetParentNode(), goal.get());
        // The goal collects both children: the first round's is at 0, the second's at 1, which the
        // flag equals as a number.
        EXPECT_EQ(child->UI_GetIndex(), inserted);
    }
    // The parent must not announce a child that has already gone elsewhere.
    EXPECT_THAT(heard, ::testing::Not(::testing::Contains("parent gets UI_SubView")));
}

// A page that may not be closed, say
TEST_F(UI_ContainerTest, ANodeMayComeBackWhenItHearsThatItLeaves)
{
    struct Faithful : UI_SubView {
        void UI_NodeChanged(NodeChange change) override
        {
            UI_SubView::UI_NodeChanged(change);
            // Reacts to the loss of a parent alone. The goal is cleared first, so the return does
            // not start another one.
            if (change == kNodeChangeParent && !UI_GetParentNode() && goal)
                std::exchange(goal, nullptr)->ChildPushBack(this);
        }
        UI_Container* goal = nullptr;
    };
    auto const other = Make("other");
    boost::intrusive_ptr<Faithful> const child(new Faithful);
    parent->ChildPushBack(child);
    // Returns once to the container that is just removing it and once to another. In both cases
    // the loss is reported before the arrival, and each just once.
    for (auto const& goal : {parent, other}) {
        PopHeard();
        child->goal = goal.get();
        parent->ChildRemove(child);
        EXPECT_EQ(child->UI_GetParentNode(), goal);
        EXPECT_THAT(PopHeard(),
            ElementsAre("parent loses UI_SubView", goal->UI_GetNodeID() + " gets UI_SubView"));
    }

    parent->ChildPushBack(child);
    child->goal = parent.get();
    // Now the child and its owner both put it back during the same removal; it must still be
    // listed a single time.
    parent->onRemoved = [&] { // its owner does the same
        parent->onRemoved = nullptr;
        parent->ChildPushBack(child);
    };
    parent->ChildRemove(child);
    EXPECT_EQ(Children(*parent), "UI_SubView0");
}

TEST_F(UI_ContainerTest, StackedChildrenHearThatTheyMoved)
{
    struct List : UI_SubView {
        List() { SetChildrenAreStacked_(); }
    };
    struct Row : UI_SubView {
        void UI_NodeChanged(NodeChange change) override
        {
            UI_SubView::UI_NodeChanged(change);
            // Adds 1 for a change of geometry and 0 for other changes.
            moves += change == kNodeChangeGeometry;
        }
        int moves = 0;
    };
    boost::intrusive_ptr<List> const list(new List);
    boost::intrusive_ptr<Row> const row(new Row);
    list->ChildPushBack(row);
    // The row's own rectangle is not touched. It hears of the change because its container stacks
    // its children, and hears it once.
    list->UI_SetLocalRectF({0, 0, 100, 100});
    EXPECT_EQ(row->moves, 1);
}

TEST_F(UI_ContainerTest, ANodeThatComesInAgainMeanwhileIsListedOnce)
{
    auto const item = Make("item");
    auto const panel = Make("panel");
    // The item inherits the disabled state while it is being inserted at 0, and reacts by asking
    // for the end of the same container.
    item->UI_InstallDisabledStateChangedNotifyFunction(OnNotify([&] {
        if (item->UI_IsDisabled())
            panel->ChildPushBack(item);
    }));
    panel->ChildPushBack(Make("A"));
    panel->UI_SetDisabled(true);
    PopHeard();
    panel->ChildInsert(0, item);
    // The later request wins: the outer insertion finishes without moving the item back to 0 or
    // listing it twice.
    EXPECT_EQ(Children(*panel), "A0item1");
    EXPECT_THAT(
        PopHeard(), ElementsAre("item gets a parent", "panel has a new order", "panel gets item"));
}

TEST_F(UI_ContainerTest, ANodeGoesWhereItIsSentAlsoWhenOthersTakeItIn)
{
    auto const pool = Make("pool");
    auto const goal = Make("goal");
    auto const item = Make("item");
    parent->ChildPushBack(item);
    // While the item is on its way to the goal, the old parent's callback puts it into the pool.
    // The goal must take it from there, as the outer call has the last word.
    parent->onRemoved = [&] { pool->ChildPushBack(item); };
    goal->ChildPushBack(item);
    EXPECT_EQ(Children(*parent) + Children(*pool) + Children(*goal), "item0");
    EXPECT_EQ(item->UI_GetParentNode(), goal.get());
}

TEST_F(UI_ContainerTest, ANodeThatCouldNotComeInHasNoParent)
{
    struct Full : UI_SubView {
        void ChildAdded(boost::intrusive_ptr<UI_Node>) override
        {
            // Fails after the insertion has begun, so the container has to undo the link to the
            // child as well as the entry in its list.
            throw std::runtime_error("no place left");
        }
    };
    boost::intrusive_ptr<Full> const full(new Full);
    auto const item = Make("item");
    EXPECT_THROW(full->ChildPushBack(item), std::runtime_error);
    EXPECT_EQ(full->ChildSize(), 0u);
    EXPECT_EQ(item->UI_GetParentContainer(), nullptr);
    EXPECT_EQ(item->UI_GetIndex(), -1);
}

// Disabling a panel tells every control in it, whatever the first to hear of it does to the others.
TEST_F(UI_ContainerTest, AllChildrenHearWhatConcernsThem)
{
    // B, the second of four children, runs the action when it hears that it is disabled. By then A
    // has heard, while C and D have not. The strings show the order expected afterwards.
    struct {
        char const* name;
        std::function<void(UI_Container&)> action;
        char const* children;
    } const cases[] = {
        {"removes one that heard", [](auto& panel) { panel.ChildRemove(panel.ChildGet(0)); },
            "B0C1D2"},
        {"removes one that will not hear",
            [](auto& panel) { panel.ChildRemove(panel.ChildGet(2)); }, "A0B1D2"},
        {"comes to the front", [](auto& panel) { panel.ChildMove(1, 3); }, "A0C1D2B3"},
        {"goes to the back", [](auto& panel) { panel.ChildMove(1, 0); }, "B0A1C2D3"},
        {"throws", [](auto&) { throw std::runtime_error("not now"); }, "A0B1C2D3"},
        {"inserts another", [&](auto& panel) { panel.ChildInsert(1, Make("new")); },
            "A0new1B2C3D4"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // A copy, because the exchange below empties it to make the action run once; the table
        // itself is constant.
        auto action = c.action;
        auto const panel = Make("panel");
        for (char const* name : {"A", "B", "C", "D"})
            panel->ChildPushBack(Make(name));
        panel->ChildGet(1)->UI_InstallDisabledStateChangedNotifyFunction(OnNotify([&] {
            if (action)
                std::exchange(action, nullptr)(*panel);
        }));
        // The exception from B's callback must neither come out of this call nor keep C and D from
        // hearing.
        panel->UI_SetDisabled(true);
        EXPECT_EQ(Children(*panel), c.children);
        // Looks at the children present now, which includes the one inserted during the
        // notification.
        for (auto child = panel->ChildBegin(); child != panel->ChildEnd(); ++child)
            EXPECT_TRUE((*child)->UI_IsDisabled()) << (*child)->UI_GetNodeID();
    }
}

TEST_F(UI_ContainerTest, LetsAllChildrenGoWhateverTheyThrow)
{
    struct Thrower : UI_SubView {
        void UI_ThemeUpdated(Flags<ULong32>) override { Throw(); }
        void UI_NodeChanged(NodeChange) override { Throw(); }
        void Throw() const
        {
            if (armed)
                throw std::runtime_error("cannot follow");
        }
        bool armed = false;
    };
    boost::intrusive_ptr<Thrower> const children[] = {new Thrower, new Thrower};
    for (auto const& child : children) {
        parent->ChildPushBack(child);
        // Armed after the insertion, which sends notices too and would otherwise fail.
        child->armed = true;
    }
    // Destroys the parent while the array keeps the children alive. The first one that throws must
    // not leave the second with a pointer to a dead parent.
    parent = nullptr;
    for (auto const& child : children)
        EXPECT_EQ(child->UI_GetParentContainer(), nullptr);
}

TEST_F(UI_ContainerTest, AppendingIsAnnouncedToAssistiveTechnology)
{
    TestWindow window;
    // Done before the listener is set, so the parent's own arrival is not counted.
    window.ChildPushBack(parent);
    int created = 0;
    platform::SetWinEventListener(
        [&](DWORD event, HWND, LONG, LONG) { created += event == EVENT_OBJECT_CREATE; });
    parent->ChildPushBack(Make("A"));
    parent->ChildInsert(0, Make("B"));
    // The listener refers to a local variable and must not outlive this test.
    platform::SetWinEventListener(nullptr);
    // The append is announced; the insertion at 0 is not.
    EXPECT_EQ(created, 1);
}

namespace {

class NamedView : public HeardView {
public:
    using HeardView::HeardView;

    // The order of names in the list is thus the order of drawing.
    void UI_Draw(drawbot::Drawbot*) const override { Write(UI_GetNodeID()); }
};

// A page with as many views as nobody looks at one by one
class ChildPlacesTest : public NodeTest {
protected:
    struct Canvas : TestWindow {
        void Draw(drawbot::Drawbot* drawbot) const
        {
            UI_DispatchDrawFromRoot({1, 1}, drawbot, /*throughIntermediateSurface=*/false);
        }
    };

    ChildPlacesTest()
    {
        window.UI_Show(true);
        for (int i = 0; i < 200; ++i)
            Add<NamedView>(*page, GetAnyRect(), std::to_string(i), heard);
    }

    int Pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
    UI_SubView& PickView() { return *page->ChildGetAs<UI_SubView>(std::size_t(Pick(200)), false); }
    RectT<float> GetAnyRect()
    {
        // Values in braces are evaluated from left to right, so one seed gives the same rectangles
        // everywhere. Width and height can be 0, which covers empty views.
        return {float(Pick(400)), float(Pick(300)), float(Pick(40)), float(Pick(40))};
    }

    void ChangeSomething()
    {
        auto& view = PickView();
        // Values 0 to 7 have their own case and 8 falls to the default, so the kinds of change are
        // about equally likely.
        switch (Pick(9)) {
        case 0:
            return view.UI_Show(!view.UI_IsViewVisible());
        case 1:
            // The horizontal scale is 0, 0.5 or 1; at 0 the view has no width and its matrix
            // cannot be inverted.
            return view.UI_SetMatrix({{0, 0}, {float(Pick(3)) / 2, 1}});
        case 2:
            return view.UI_SetLocalOrigin({float(Pick(20)), 0});
        case 3:
            return page->UI_SetMatrix({{0, 0}, {1 + float(Pick(3)) / 4, 1}});
        case 4:
            return page->UI_SetMatrixOnlyForChildren(Pick(2));
        case 5:
            return page->ChildMove(std::size_t(Pick(200)), std::size_t(Pick(200)));
        case 6:
            return page->ChildSwapOrder(std::size_t(Pick(200)), std::size_t(Pick(200)));
        case 7: {
            // Holds the view between removal and insertion. While it is out there are 199 others,
            // so any index from 0 to 199 is valid.
            boost::intrusive_ptr<UI_Node> const away(&view);
            page->ChildRemove(away);
            page->ChildInsert(std::size_t(Pick(200)), away);
            return;
        }
        default:
            return view.UI_SetLocalRectF(GetAnyRect());
        }
    }

    // By a look at each view
    template <class Meets> std::vector<std::string> FindAll(Meets const& meets) const
    {
        // The reference for the test below: it goes through the children in order, from back to
        // front, and skips hidden ones.
        std::vector<std::string> found;
        for (auto child = page->ChildBegin(); child != page->ChildEnd(); ++child) {
            if ((*child)->UI_IsShown() && meets(**child))
                found.push_back((*child)->UI_GetNodeID());
        }
        return found;
    }

    std::mt19937 random{1};
    Canvas window;
    boost::intrusive_ptr<UI_SubView> const page = Add(window, {0, 0, 800, 600});
    drawbot::RecordingSupplier supplier;
};

} // namespace

TEST_F(ChildPlacesTest, FindsEachViewWhereItLiesNow)
{
    for (int step = 0; step < 2000; ++step) {
        SCOPED_TRACE(step);
        // One change per step, followed by a drawing and a hit test, so a remembered place that
        // was not updated shows at the change that caused it.
        ChangeSomething();

        RectT<float> const area = GetAnyRect();
        // Drops what the views wrote during the change, leaving the names from this drawing alone.
        heard.clear();
        // The surface covers just the area, so views outside it should not be asked to draw.
        drawbot::RecordingSurface surface(
            &supplier, RectToWholePixels(area, zylcore::geom::PixelRounding::kNearest));
        drawbot::Drawbot drawbot(&supplier, &surface);
        window.Draw(&drawbot);
        EXPECT_EQ(PopHeard(), FindAll([&](UI_Node const& view) {
            RectT<float> rect = view.UI_GetLocalRectF(false);
            auto const toPage = view.UI_GetSelfToParentMatrix();
            toPage.Transform(rect);
            // A view scaled to no width must not be drawn, wherever it lies.
            return toPage.GetScaleX() > 0 && !rect.Intersection(area).IsEmpty();
        }));

        PointT<float> point = area.GetOrigin();
        // Found before the call below, which gets the address of the point.
        auto const hits = FindAll([&](UI_Node const& view) {
            auto toView = view.UI_GetSelfToParentMatrix();
            PointT<float> local = point;
            // Stops at a matrix that cannot be inverted. Otherwise the comma first moves the point
            // into the view's coordinates and then tests it there.
            return toView.Invert(false) && (toView.Transform(local), view.UI_HitTest(local));
        });
        auto const hit = page->GetChildHit(false, false, &point);
        // Later children lie on top, so the last match is the one to be hit. The iterator is
        // followed just when there was a hit.
        EXPECT_EQ(hit.first ? (*hit.second)->UI_GetNodeID() : "", hits.empty() ? "" : hits.back());
    }
}

} // namespace zylui::ui
