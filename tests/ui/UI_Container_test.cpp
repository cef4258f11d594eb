#include "platform/accessibility/oleacc.h"
#include "support/NodeTest.h"
#include "support/RaisedCode.h"

#include <gmock/gmock.h>

#include <stdexcept>

namespace zylui::ui {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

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
        std::string result;
        for (auto child = container.ChildBegin(); child != container.ChildEnd(); ++child)
            result += (*child)->UI_GetNodeID() + std::to_string((*child)->UI_GetIndex());
        return result;
    }

    boost::intrusive_ptr<Family> parent = Make("parent");
};

} // namespace

TEST_F(UI_ContainerTest, TellsBothSidesInOrder)
{
    parent->ChildPushBack(Make("A"));
    parent->ChildInsert(0, Make("B"));
    EXPECT_EQ(Children(*parent), "B0A1");
    EXPECT_THAT(TakeHeard(),
        ElementsAre("A gets a parent", "parent gets A", "B gets a parent", "parent gets B"));

    parent->ChildRemove(parent->ChildGet(0));
    EXPECT_EQ(Children(*parent), "A0");
    EXPECT_THAT(TakeHeard(), ElementsAre("B loses its parent", "parent loses B", "B dies"));

    auto const kept = parent->ChildRemove(parent->ChildBegin());
    EXPECT_EQ(kept->UI_GetIndex(), -1);
    EXPECT_EQ(kept->UI_GetParentContainer(), nullptr);
    EXPECT_FALSE(parent->ChildRequestRemove(kept));
}

TEST_F(UI_ContainerTest, ChangesTheOrder)
{
    for (char const* name : {"A", "B", "C", "D"})
        parent->ChildPushBack(Make(name));
    TakeHeard();
    parent->ChildMove(0, 2);
    EXPECT_EQ(Children(*parent), "B0C1A2D3");
    parent->ChildMove(2, 0);
    EXPECT_EQ(Children(*parent), "A0B1C2D3");
    parent->ChildSwapOrder(0, 2);
    EXPECT_EQ(Children(*parent), "C0B1A2D3");
    EXPECT_THAT(heard, ::testing::Each("parent has a new order"));
    EXPECT_EQ(heard.size(), 3u);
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

TEST_F(UI_ContainerTest, RejectsIndicesOutside)
{
    parent->ChildPushBack(Make("A"));
    EXPECT_NE(RaisedCode([&] { parent->ChildGet(1); }), 0);
    EXPECT_NE(RaisedCode([&] { parent->ChildSwapOrder(0, 1); }), 0);
    EXPECT_NE(RaisedCode([&] { parent->ChildMove(1, 0); }), 0);
    EXPECT_NE(RaisedCode([&] { parent->ChildInsert(2, Make("B")); }), 0);
    EXPECT_EQ(Children(*parent), "A0");
}

TEST_F(UI_ContainerTest, DeletesAlsoWhatIsAddedMeanwhile)
{
    parent->ChildPushBack(Make("A"));
    parent->ChildPushBack(Make("B"));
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
            if (UI_Container* const next = std::exchange(goal, nullptr))
                next->ChildPushBack(this);
        }
        UI_Container* goal = nullptr;
    };
    auto const goal = Make("goal");
    for (bool const inserted : {false, true}) {
        boost::intrusive_ptr<Restless> const child(new Restless);
        child->goal = goal.get();
        if (inserted)
            parent->ChildInsert(0, child);
        else
            parent->ChildPushBack(child);
        EXPECT_EQ(parent->ChildSize(), 0u);
        EXPECT_EQ(child->UI_GetParentNode(), goal.get());
        EXPECT_EQ(child->UI_GetIndex(), inserted);
    }
    EXPECT_THAT(heard, ::testing::Not(::testing::Contains("parent gets UI_SubView")));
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
        child->armed = true;
    }
    parent = nullptr;
    for (auto const& child : children)
        EXPECT_EQ(child->UI_GetParentContainer(), nullptr);
}

TEST_F(UI_ContainerTest, AppendingIsAnnouncedToAssistiveTechnology)
{
    TestWindow window;
    window.ChildPushBack(parent);
    int created = 0;
    platform::SetWinEventListener(
        [&](DWORD event, HWND, LONG, LONG) { created += event == EVENT_OBJECT_CREATE; });
    parent->ChildPushBack(Make("A"));
    parent->ChildInsert(0, Make("B"));
    platform::SetWinEventListener(nullptr);
    EXPECT_EQ(created, 1);
}

} // namespace zylui::ui
