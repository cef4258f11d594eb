/*
 * Checks what a node's place in the tree means for it: whether it counts as disabled, which
 * relatives it finds and whether it can be seen. The fixture nests four views, C in B in A in
 * root, which write their new state into a shared list, so a test sees who was told and in what
 * order. The last test does without the fixture, because its nodes have to outlive their manager.
 */
#include "support/NodeTest.h"

#include <gmock/gmock.h>

namespace zylui::ui {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

class StateView : public HeardView {
public:
    using HeardView::HeardView;

protected:
    void UI_DisabledStateChanged() override
    {
        Write((UI_IsEnabled() ? "+" : "-") + UI_GetNodeID());
        UI_SubView::UI_DisabledStateChanged();
    }
};

class UI_NodeTest : public NodeTest {
protected:
    boost::intrusive_ptr<StateView> AddView(UI_Container& parent, char const* name)
    {
        return Add<StateView>(parent, {0, 0, 10, 10}, name, heard);
    }

    boost::intrusive_ptr<StateView> root{new StateView("root", heard)};
    boost::intrusive_ptr<StateView> a = AddView(*root, "A");
    boost::intrusive_ptr<StateView> b = AddView(*a, "B");
    boost::intrusive_ptr<StateView> c = AddView(*b, "C");
};

} // namespace

TEST_F(UI_NodeTest, WhatIsInADisabledNodeIsDisabled)
{
    root->UI_SetDisabled(true);
    EXPECT_THAT(PopHeard(), ElementsAre("-root", "-A", "-B", "-C"));
    root->UI_SetDisabled(true);
    EXPECT_THAT(PopHeard(), IsEmpty());
    root->UI_SetDisabled(false);
    EXPECT_THAT(PopHeard(), ElementsAre("+root", "+A", "+B", "+C"));

    b->UI_SetDisabled(true);
    PopHeard();
    // B is told of the change although it stays disabled, while C hears nothing. The sign is read
    // at the time of the call, so B still writes a minus when root is enabled again.
    root->UI_SetDisabled(true); // C is disabled either way
    EXPECT_THAT(PopHeard(), ElementsAre("-root", "-A", "-B"));
    root->UI_SetDisabled(false);
    EXPECT_THAT(PopHeard(), ElementsAre("+root", "+A", "-B"));
    EXPECT_TRUE(c->UI_IsDisabled());

    b->UI_SetStateFlags(Flags<ULong32>(UI_Node::kStateFiltersChildren));
    EXPECT_TRUE(b->UI_IsDisabled());

    a->ChildRemove(b);
    b->ChildRemove(c);
    EXPECT_TRUE(c->UI_IsEnabled());
}

TEST_F(UI_NodeTest, ASuspendedNodeIsLaterAsItsOwnerLeftIt)
{
    // Suspension is kept apart from a node's own disabled state. Enabling root does not end it,
    // and ending it leaves alone what was set on B meanwhile.
    a->UI_SetSuspended(true);
    EXPECT_TRUE(c->UI_IsDisabled());
    b->UI_SetDisabled(true);
    root->UI_SetDisabled(true);
    root->UI_SetDisabled(false);
    EXPECT_TRUE(a->UI_IsDisabled());
    a->UI_SetSuspended(false);
    EXPECT_TRUE(a->UI_IsEnabled());
    EXPECT_TRUE(b->UI_IsDisabled());
}

TEST_F(UI_NodeTest, KnowsItsPlaceInTheTree)
{
    EXPECT_EQ(c->UI_GetRootNode(), root.get());
    EXPECT_THAT(c->UI_GetNodeParents(), ElementsAre(root.get(), a.get(), b.get(), c.get()));
    EXPECT_TRUE(c->UI_IsChildOf(*root));
    EXPECT_FALSE(root->UI_IsChildOf(*root));
    EXPECT_TRUE(root->UI_IsChild(c));
    // The search covers direct children, so root does not find C further down.
    EXPECT_EQ(b->UI_ChildGetFromID("C"), c);
    EXPECT_EQ(root->UI_ChildGetFromID("C"), nullptr);
    // The search starts at the parent, so C does not find itself. With true a failed search gives
    // null, with false it throws.
    EXPECT_EQ(FindParentNodeOfType<StateView>(c.get(), true), b.get());
    EXPECT_EQ(FindParentNodeOfType<OS_Window>(c.get(), true), nullptr);
    EXPECT_ANY_THROW(FindParentNodeOfType<OS_Window>(c.get(), false));

    // Only what is in a shown window can be seen.
    EXPECT_FALSE(c->UI_AreAllParentsVisible());
    TestWindow window;
    window.UI_Show(true);
    window.ChildPushBack(a);
    EXPECT_TRUE(c->UI_AreAllParentsVisible());
    b->UI_Show(false);
    EXPECT_FALSE(c->UI_AreAllParentsVisible());
}

// Programs keep nodes in static variables.
TEST(UI_NodeWithoutManagerTest, Works)
{
    platform::TestDesk const desk;
    boost::intrusive_ptr<UI_SubView> parent;
    boost::intrusive_ptr<UI_SubView> child;
    boost::intrusive_ptr<TestWindow> window;
    {
        // Dies at the end of this block while the nodes live on. The calls after it have to work
        // without a manager, and asking for the focus then gives it to no one.
        TestNodeManager const manager;
        window = new TestWindow;
        parent = new UI_SubView;
        child = new UI_SubView;
        window->ChildPushBack(parent);
        parent->ChildPushBack(child);
        child->UI_SetWantsKeyboardFocus(true);
        child->UI_GainKeyboardFocus(kFocusRestored);
    }
    child->UI_SetToolTip(L"tip", 0);
    child->UI_GainKeyboardFocus(kFocusRestored);
    child->UI_InstallTimer(1, 1);
    child->UI_SetLocalRectF({0, 0, 10, 10});
    child->UI_SetDisabled(true);
    window->UI_Show(true);
    parent->ChildRemove(child);
    EXPECT_EQ(UI_Node::UI_GetKeyboardFocusLeafNode(), nullptr);
}

} // namespace zylui::ui
