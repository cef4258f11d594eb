/*
 * Checks what a class derived from the library's nodes can rely on when it paints, dispatches
 * input and manages children by itself. The panel under test lies in no window, so the tests call
 * the dispatch functions directly, in part through using-declarations that open them up. The
 * panel's overrides write into `heard`, and the order of those lines shows who was called and
 * when. Drawing goes to a recording surface instead of a screen.
 */
#include "support/NodeTest.h"
#include "support/RecordingSurface.h"
#include "zylui/drawbot/CacheInterface.h"
#include "zylui/drawbot/ImageInterface.h"
#include "zylui/resources/DrawbotImageResourceCache.h"
#include "zylui/ui/KeyboardEvent.h"

#include <gmock/gmock.h>

#include <algorithm>

namespace zylui::ui {

using drawbot::Drawbot;
using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

// A panel of a host that paints, presses and follows the views in it by himself
class HostsPanel : public HeardView {
public:
    using HeardView::HeardView;

    void UI_Draw(Drawbot* drawbot) const override
    {
        Write("back");
        // The children are painted at this point, so what comes before lies behind them and what
        // follows lies over them.
        UI_DispatchDrawToChildren(drawbot);
        Write("front");
    }
    bool UI_DoMouseEvent(UI_Node*, MouseEvent const&) override
    {
        Write("pressed");
        return true;
    }
    bool UI_DoCursor(UI_Node*, PointT<float> const&, Flags<unsigned char>) override
    {
        Write("cursor");
        return true;
    }
    bool UI_DoKeyboardEvent(UI_Node*, KeyboardEvent const&) override
    {
        Write("key");
        return true;
    }

    using UI_SubView::UI_DispatchPointerEventToTarget;
    using UI_SubView::UI_DispatchPointerEventTowardsLeaf;
    using UI_SubView::UI_DrawAndCache;
    using UI_SubView::UI_DrawSelf;
    using UI_SubView::UI_GetDrawbotCache;
    using UI_SubView::UI_SetDrawbotCache;
    using UI_SubView::UI_SetMouseOverLeafNode;
};

class DerivedNodesTest : public NodeTest {
protected:
    DerivedNodesTest()
    {
        panel->UI_SetLocalRectF({0, 0, 100, 100});
        panel->UI_Show(true);
    }

    // The fixture holds the panel itself, as no parent does. The constructor also gives it the
    // size and visibility that a view gets from Add elsewhere.
    boost::intrusive_ptr<HostsPanel> panel{new HostsPanel("panel", heard)};
    drawbot::RecordingSupplier supplier;
    drawbot::RecordingSurface surface{&supplier};
    Drawbot drawbot{&supplier, &surface};
};

} // namespace

TEST_F(DerivedNodesTest, PaintBehindAndOverTheirChildren)
{
    auto const part = Add<HeardView>(*panel, {0, 0, 10, 10}, "part", heard);
    // Stands in for the part's own drawing, so "part" is written without a further word and falls
    // between the panel's two lines.
    part->UI_SetCustomDrawFunction(Callback([&](UI_Node const*, Drawbot*) {
        heard.push_back("part");
        return true;
    }));
    panel->UI_DispatchDraw(&drawbot);
    EXPECT_THAT(PopHeard(), ElementsAre("back", "part", "front"));

    // With this policy a single call to UI_DrawAndCache has to leave a cache behind. Setting it to
    // null drops it again.
    panel->UI_SetDrawCachePolicy(UI_Node::kDrawCacheAlways);
    panel->UI_DrawAndCache(&drawbot, false, nullptr);
    EXPECT_NE(panel->UI_GetDrawbotCache(), nullptr);
    panel->UI_SetDrawbotCache(nullptr);
    EXPECT_EQ(panel->UI_GetDrawbotCache(), nullptr);
}

TEST_F(DerivedNodesTest, HandOnWhatPeopleDo)
{
    // Three ways to send a press, straight to the target, to a given leaf and down towards a leaf,
    // must each reach the panel's handler once. The last also tells which node took it.
    EXPECT_TRUE(HostsPanel::UI_DispatchPointerEventToTarget(panel.get(), MakePress(), true));
    EXPECT_TRUE(UI_Node::UI_DispatchPointerEventToLeaf(panel.get(), panel.get(), MakePress()));
    auto const [isUsed, target] = panel->UI_DispatchPointerEventTowardsLeaf(MakePress(), true);
    EXPECT_TRUE(isUsed);
    EXPECT_EQ(target, panel.get());
    EXPECT_THAT(PopHeard(), ElementsAre("pressed", "pressed", "pressed"));

    KeyboardEvent const key(
        KeyboardEvent::kActionKeyDown, 0, VK_F4, Flags<unsigned char>(), false, {});
    EXPECT_TRUE(UI_Node::UI_DispatchKeyboardEvent(panel.get(), key));
    EXPECT_THAT(PopHeard(), ElementsAre("key"));

    // The manager sends the cursor event to the root under the mouse. As the panel is in no
    // window, it has to be made the node under the mouse by hand first.
    panel->UI_SetMouseOverLeafNode(MakePress());
    EXPECT_TRUE(panel->UI_IsMouseOver(/*leafOnly=*/true));
    EXPECT_TRUE(manager.DispatchCursorToMouseOverRootNode(Flags<unsigned char>()));
    EXPECT_THAT(PopHeard(), ElementsAre("cursor"));
}

TEST_F(DerivedNodesTest, AskWhatIsInstalledForAView)
{
    // Starts as true to show that the call resets it to false when no function is installed.
    bool stop = true;
    EXPECT_FALSE(UI_Node::UI_DispatchCustomMouseEventToNode(panel.get(), panel, MakePress(), stop));
    EXPECT_FALSE(stop);
    panel->UI_AddCustomMouseEventFunction(
        Callback([](UI_Node*, MouseEvent const&, bool& isLast) { return isLast = true; }));
    EXPECT_TRUE(UI_Node::UI_DispatchCustomMouseEventToNode(panel.get(), panel, MakePress(), stop));
    EXPECT_TRUE(stop);
    // The panel's own UI_DoMouseEvent would have written "pressed"; this dispatch asks just the
    // installed functions.
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(DerivedNodesTest, MayBeDisabledWithoutWhatIsInThem)
{
    auto const part = Add(*panel, {0, 0, 10, 10});
    // Affects the panel alone, whereas the child goes on being enabled.
    panel->UI_SetSelfDisabled(true);
    EXPECT_TRUE(panel->UI_IsDisabled());
    EXPECT_TRUE(part->UI_IsEnabled());
}

TEST_F(DerivedNodesTest, SortTheChildrenInTheirList)
{
    for (char const* const name : {"B", "A", "C"})
        Add(*panel, {0, 0, 10, 10})->UI_SetNodeID(name);
    auto const last = panel->ChildGet(2);
    EXPECT_EQ(panel->UI_GetNextFocusIndex(UI_Container::kFocusForward, 0).second, 1);
    // Sorts downwards by ID, from B, A, C to C, B, A. This moves the pointers in the list but not
    // the index that a node keeps, so UpdateIndicesToEnd has to follow; `last`, which is C, then
    // goes from 2 to 0.
    std::sort(panel->ChildBegin(), panel->ChildEnd(),
        [](auto const& a, auto const& b) { return a->UI_GetNodeID() > b->UI_GetNodeID(); });
    panel->UpdateIndicesToEnd(panel->ChildBegin());
    EXPECT_EQ(last->UI_GetIndex(), 0);
    EXPECT_EQ(panel->UI_GetNextFocusIndex(UI_Container::kFocusForward, 0).second, 1);
}

TEST_F(DerivedNodesTest, KeepPicturesOfTheLibrary)
{
    // Looks the picture up by name among the library's own resources; null would mean that it was
    // not found or could not be loaded.
    boost::intrusive_ptr<drawbot::ImageInterface> const picture =
        manager.GetImage(manager.GetOSDrawSupplier(), "SP_Add_Sm_N", drawbot::kImageFilePNG);
    EXPECT_NE(picture, nullptr);
}

} // namespace zylui::ui
