/*
 * Checks what nodes hear as the mouse comes, moves and leaves, and when their tool tips show. The
 * window lies at the origin of the screen with A and B side by side and A1 inside A, so positions
 * of the desk are also positions in the window. The views write into one shared list that PopHeard
 * returns and empties. Tips depend on time, which the tests move on with desk.Advance, in
 * milliseconds. Each test starts with the mouse outside the window.
 */
#include "support/NodeTest.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/UI_ToolTipManager.h"

#include <gmock/gmock.h>

#include <functional>
#include <sstream>
#include <stdexcept>

namespace zylui::ui {

using ::testing::Contains;
using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

// Writes "+" or "-" with its name when its mouse-over state changes, and "left at" for the event
// that tells it the mouse has gone. A "+" may come twice in a row: the state also changes when the
// mouse goes from a child to the node itself.
class HoverView : public HeardView {
public:
    using HeardView::HeardView;

    // The last event of a node that the mouse leaves
    bool UI_DoMouseEvent(UI_Node* target, MouseEvent const& event) override
    {
        // The state is already updated when the last event comes, which is how that event is told
        // from an ordinary move. Events on their way from a child have another target and are
        // passed over.
        if (target == this && !UI_IsMouseOver(false)) {
            std::ostringstream text;
            text << UI_GetNodeID() << " left at " << event.GetPosition().x;
            Write(text.str());
            if (throws)
                throw std::runtime_error("a fault of the host");
        }
        return true;
    }

    UTF16String UI_GetToolTip() override
    {
        // May remove this very node. The line after it still uses the object, so whoever asks for
        // the tip has to hold a reference meanwhile.
        if (atTip)
            atTip();
        return HeardView::UI_GetToolTip();
    }

    bool throws = false;
    std::function<void()> atTip;

protected:
    void UI_MouseOverChanged() override
    {
        Write((UI_IsMouseOver(false) ? "+" : "-") + UI_GetNodeID());
    }
    // Lets the tip of this node serve while the mouse is over a child.
    bool UI_DisplaysToolTipForChild(UI_Node const*) const override { return true; }
};

class UI_NodeMouseOverTest : public NodeTest {
protected:
    UI_NodeMouseOverTest()
    {
        // Out of the window before it shows, so that showing it puts no "+" in the list.
        desk.MoveTo({1000, 500});
        window.UI_Show(true);
        desk.Run();
    }

    boost::intrusive_ptr<HoverView> AddView(
        UI_Container& parent, RectT<float> const& frame, char const* name)
    {
        return Add<HoverView>(parent, frame, name, heard);
    }

    bool ShowsTipOf(UI_Node const* node) const
    {
        return manager.GetToolTipManager()->OwnerOfDisplayedTip(node);
    }

    TestWindow window{{0, 0, 400, 300}};
    boost::intrusive_ptr<HoverView> a = AddView(window, {0, 0, 100, 100}, "A");
    boost::intrusive_ptr<HoverView> a1 = AddView(*a, {10, 10, 20, 20}, "A1");
    boost::intrusive_ptr<HoverView> b = AddView(window, {100, 0, 100, 100}, "B");
};

} // namespace

TEST_F(UI_NodeMouseOverTest, NodesHearOfTheMouseComingAndLeaving)
{
    desk.MoveTo({15, 15});
    EXPECT_THAT(PopHeard(), ElementsAre("+A", "+A1"));
    // False asks about the node with all that is in it, true about the node by itself. Over A1 the
    // two differ for A.
    EXPECT_TRUE(a->UI_IsMouseOver(false));
    EXPECT_FALSE(a->UI_IsMouseOver(true));
    desk.MoveTo({16, 15});
    // Moving within the same node changes no state.
    EXPECT_THAT(PopHeard(), IsEmpty());
    desk.MoveTo({50, 50});
    // The position is in the coordinates of the node that is left: 50 - 10 = 40 for A1. A gets a
    // "+" because the mouse is now on A itself.
    EXPECT_THAT(PopHeard(), ElementsAre("A1 left at 40", "-A1", "+A"));
    desk.MoveTo({150, 50});
    EXPECT_THAT(PopHeard(), ElementsAre("A left at 150", "-A", "+B"));
    desk.MoveTo({1000, 500});
    // B begins at 100, hence 1000 - 100 = 900.
    EXPECT_THAT(PopHeard(), ElementsAre("B left at 900", "-B"));
    EXPECT_EQ(UI_Node::UI_GetMouseOverLeafNode(), nullptr);
}

// Such as to paint its glow, which reaches out of it
TEST_F(UI_NodeMouseOverTest, ANodeThatIsTakenOutIsLeftWhileItHasItsParent)
{
    class Lamp : public UI_SubView {
    public:
        std::vector<UI_Node*> parents;

    private:
        void UI_MouseOverChanged() override { parents.push_back(UI_GetParentNode()); }
    };
    auto const lamp = Add<Lamp>(*b, {10, 10, 20, 20});
    desk.MoveTo({115, 15});
    b->ChildRemove(lamp);
    // One entry for coming and one for leaving. Both have the parent, so the node hears of its
    // leaving before it is detached.
    EXPECT_THAT(lamp->parents, ElementsAre(b.get(), b.get()));
}

TEST_F(UI_NodeMouseOverTest, AHiddenOrRemovedNodeIsLeftAndComesBack)
{
    std::pair<std::function<void()>, std::function<void()>> const cases[] = {
        {[&] { a1->UI_Show(false); }, [&] { a1->UI_Show(true); }},
        {[&] { a->ChildRemove(a1); }, [&] { a->ChildPushBack(a1); }},
        {[&] {
             // Updates are held back only while the child is taken out; the node must count as
             // left even so.
             UI_NodeManager::SuspendMouseOverUpdates const suspended(&manager);
             a->ChildRemove(a1);
         },
            [&] { a->ChildPushBack(a1); }},
    };
    for (auto const& [leave, comeBack] : cases) {
        desk.MoveTo({15, 15});
        leave();
        EXPECT_FALSE(a1->UI_IsMouseOver(false));
        // The list still has the "+" entries of the move before, so this looks for one entry and
        // not for the whole list.
        EXPECT_THAT(PopHeard(), Contains("-A1"));
        // Within the place of A1, which is absent now, so the mouse is on A itself.
        desk.MoveTo({16, 15});
        EXPECT_THAT(PopHeard(), ElementsAre("+A"));
        comeBack();
        desk.MoveTo({15, 15});
        // A changes as well, from being under the mouse itself to having a child there.
        EXPECT_THAT(PopHeard(), ElementsAre("+A", "+A1"));
    }
}

TEST_F(UI_NodeMouseOverTest, AHandlerThatThrowsKeepsNoOtherNodeFromTheMouse)
{
    desk.MoveTo({15, 15});
    a->throws = a1->throws = true;
    desk.MoveTo({150, 50});
    desk.MoveTo({151, 50});
    EXPECT_TRUE(b->UI_IsMouseOver(true));
    // A fault in its handler must not leave a node marked as under the mouse.
    EXPECT_FALSE(a1->UI_IsMouseOver(false));
}

// A drag ended there, and people clicked before a busy program read it.
TEST_F(UI_NodeMouseOverTest, TheMouseLeavesAWindowInWhichItOnlyClicked)
{
    TestWindow other({600, 100, 100, 100});
    other.UI_Show(true);
    // With the capture, the move into the other window is reported to the first one, and the other
    // does not learn of it.
    SetCapture(window.GetPlatformWindow());
    desk.MoveTo({650, 150});
    ReleaseCapture();
    // Zeroed entries are mouse input without movement, since INPUT_MOUSE is 0. So the click is the
    // first that the other window hears of the mouse.
    INPUT click[2] = {};
    click[0].mi.dwFlags = MOUSEEVENTF_LEFTDOWN;
    click[1].mi.dwFlags = MOUSEEVENTF_LEFTUP;
    SendInput(2, click, sizeof *click);
    desk.Run();
    EXPECT_TRUE(other.UI_IsMouseOver(false));
    desk.MoveTo({900, 900});
    // Watching for the mouse to leave must therefore begin with a click too, not just with a move.
    EXPECT_FALSE(other.UI_IsMouseOver(false));
}

TEST_F(UI_NodeMouseOverTest, WhoeverIsAskedForATipMayGo)
{
    // Drops the reference of the window and then that of the fixture, while the node is still
    // answering.
    a->atTip = [&] {
        window.ChildRemove(a);
        a = nullptr;
    };
    desk.MoveTo({15, 15});
    // Shows that the function did run.
    EXPECT_FALSE(a);
}

TEST_F(UI_NodeMouseOverTest, TipsShowAfterADelayAndGoByThemselves)
{
    a1->UI_SetToolTip(L"a tip", 0);
    desk.MoveTo({15, 15});
    // Counted from the move, the tip is absent at 700, there at 800, still there at 5600 and gone
    // at 5900.
    desk.Advance(700);
    EXPECT_FALSE(ShowsTipOf(a1.get()));
    desk.Advance(100);
    EXPECT_TRUE(ShowsTipOf(a1.get()));
    desk.Advance(4800);
    EXPECT_TRUE(ShowsTipOf(a1.get()));
    desk.Advance(300);
    EXPECT_FALSE(ShowsTipOf(a1.get()));
}

TEST_F(UI_NodeMouseOverTest, NoTipComesUpBehindAModalDialog)
{
    a1->UI_SetToolTip(L"opens a dialog", 0);
    desk.MoveTo({15, 15});
    // A modal dialog disables the window it belongs to. Here that happens while the delay still
    // runs, and the 1000 below would be enough for a tip.
    window.UI_SetEnabled(false);
    desk.Advance(1000);
    EXPECT_FALSE(ShowsTipOf(a1.get()));
}

// A shortcut or the program itself changes what is under the resting mouse.
TEST_F(UI_NodeMouseOverTest, ATipGoesWithAllThatItsNodeIsIn)
{
    // Each way to make the node unavailable comes with its undo, as all cases share one window.
    // The fixture's own reference keeps a alive while it is out of the window.
    struct {
        char const* name;
        std::function<void()> change, undo;
    } const cases[] = {
        {"hidden", [&] { a1->UI_Show(false); }, [&] { a1->UI_Show(true); }},
        {"hidden with its panel", [&] { a->UI_Show(false); }, [&] { a->UI_Show(true); }},
        {"removed with its panel", [&] { window.ChildRemove(a); },
            [&] { window.ChildPushBack(a); }},
        {"behind a dialog", [&] { window.UI_SetEnabled(false); },
            [&] { window.UI_SetEnabled(true); }},
        {"hidden with its window", [&] { window.UI_Show(false); }, [&] { window.UI_Show(true); }},
    };
    a1->UI_SetToolTip(L"a tip", 0);
    for (auto const& c : cases) {
        desk.MoveTo({15, 15});
        desk.Advance(800);
        EXPECT_TRUE(ShowsTipOf(a1.get())) << c.name;
        c.change();
        // No time is advanced in between: the tip has to go with the change itself, not with a
        // later timer or move.
        EXPECT_FALSE(ShowsTipOf(a1.get())) << c.name;
        c.undo();
        // Leaving makes the next round begin with a fresh arrival and a full delay.
        desk.MoveTo({1000, 500});
    }
}

TEST_F(UI_NodeMouseOverTest, APressOrAKeyEndsTheTipUntilTheMouseHasLeft)
{
    // Keys go to the active window, which the case with typing needs.
    window.UI_Activate();
    a1->UI_SetToolTip(L"a tip", 0);
    std::function<void()> const cases[] = {
        [&] { desk.Type(L"a"); },
        [&] {
            desk.Click({15, 15});
        },
    };
    for (auto const& use : cases) {
        for (int const delay : {800, 100}) { // the tip shows, or is about to
            desk.MoveTo({1000, 500});
            // A tip that follows soon after another shows without delay. Waiting this out keeps
            // the round with 100 from finding a tip already up.
            desk.Advance(1000);
            desk.MoveTo({15, 15});
            desk.Advance(delay);
            desk.Press(VK_SHIFT); // buttons may have another tip for it
            // Shift neither ends a tip that shows nor brings up one that is waiting.
            EXPECT_EQ(ShowsTipOf(a1.get()), delay == 800);
            use();
            // A move within the same node does not count as leaving, so even a full delay brings
            // nothing.
            desk.MoveTo({16, 15});
            desk.Advance(1000);
            EXPECT_FALSE(ShowsTipOf(a1.get()));
        }
    }
    // Going to B and back is what makes a1 eligible again.
    desk.MoveTo({150, 50});
    desk.MoveTo({15, 15});
    desk.Advance(800);
    EXPECT_TRUE(ShowsTipOf(a1.get()));
}

// A time line, say, has one for each clip.
TEST_F(UI_NodeMouseOverTest, APressEndsTheTipOfOnePartOnly)
{
    a1->UI_AddCustomMouseEventFunction(Callback([&](UI_Node*, MouseEvent const& event, bool&) {
        if (event.IsAction(PointerEvent::kActionMove))
            a1->UI_SetToolTip(event.GetPosition().x < 10 ? L"one" : L"two", 0);
        return false;
    }));
    desk.MoveTo({15, 15});
    desk.Advance(1000);
    EXPECT_TRUE(ShowsTipOf(a1.get()));
    desk.Click({15, 15});
    desk.MoveTo({16, 15});
    desk.Advance(1000);
    EXPECT_FALSE(ShowsTipOf(a1.get()));
    // Still in the same node, but the move brings another text, so it counts as a new part and the
    // press no longer matters.
    desk.MoveTo({25, 15});
    desk.Advance(1000);
    EXPECT_TRUE(ShowsTipOf(a1.get()));
}

TEST_F(UI_NodeMouseOverTest, ATipMaySaySomethingNewAllTheTime)
{
    auto const play = [&](int milliseconds) {
        // Static, so that the count goes on from call to call and no text comes twice.
        static int level = 0;
        for (int i = 0; i < milliseconds; i += 40) {
            a1->UI_SetToolTip(std::to_wstring(++level), 0);
            desk.Advance(40);
        }
        return ShowsTipOf(a1.get());
    };
    a1->UI_SetToolTip(L"0", 0);
    desk.MoveTo({15, 15});
    // A new text every 40 must not restart the delay, or no tip would ever come up. 700 takes 18
    // steps, which makes 720; the next call ends at 920.
    EXPECT_FALSE(play(700));
    EXPECT_TRUE(play(200));
    // Longer than a tip with a fixed text stays, so new texts keep it up.
    EXPECT_TRUE(play(6000));
    desk.Click({15, 15});
    // The text changes here too, but the mouse rests, so this is no new part and the press still
    // counts.
    EXPECT_FALSE(play(2000)) << "people have pressed there";
}

TEST_F(UI_NodeMouseOverTest, ATipServesChildrenWhenItsNodeWantsThat)
{
    a->UI_SetToolTip(L"for all in it", 0);
    desk.MoveTo({15, 15});
    desk.Advance(4900);
    EXPECT_TRUE(ShowsTipOf(a1.get()));
    desk.Advance(300);
    EXPECT_FALSE(ShowsTipOf(a1.get()) || ShowsTipOf(a.get()));

    // A plain view does not offer its tip for children, so over the child neither of them shows
    // one.
    auto const plain = Add(window, {200, 0, 100, 100});
    plain->UI_SetToolTip(L"for itself", 0);
    auto const child = Add(*plain, {0, 0, 50, 50});
    desk.MoveTo({210, 10});
    desk.Advance(1000);
    EXPECT_FALSE(ShowsTipOf(child.get()) || ShowsTipOf(plain.get()));
}

TEST_F(UI_NodeMouseOverTest, TipsGoWithTheMouseAndWithTheirNode)
{
    a1->UI_SetToolTip(L"one", 0);
    b->UI_SetToolTip(L"another", 0);
    desk.MoveTo({15, 15});
    desk.Advance(800);
    EXPECT_TRUE(ShowsTipOf(a1.get()));
    desk.MoveTo({150, 15}); // so soon after the first one there is no delay
    desk.Advance(10);
    EXPECT_TRUE(ShowsTipOf(b.get()));
    window.ChildRemove(b);
    // Removing the node ends its tip at once, though the mouse has not moved.
    EXPECT_FALSE(ShowsTipOf(b.get()));

    // No tip comes up while this object lives, here to the end of the test, although 800 was
    // enough above.
    UI_SuspendToolTips const suspended;
    desk.MoveTo({15, 15});
    desk.Advance(800);
    EXPECT_FALSE(ShowsTipOf(a1.get()));
}

} // namespace zylui::ui
