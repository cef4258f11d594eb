/*
 * Drives the node manager with simulated keys, clicks and program switches and checks who hears of
 * them, in which order. Views and touch captures write what happens to them into one shared list,
 * which PopHeard hands over and empties; tests therefore call it once their setup is done, to drop
 * the messages that setup caused. Captures, event filters and keyboard focus are covered, with
 * special care for nodes that are removed, hidden or destroyed while the manager still refers to
 * them.
 */
#include "support/NodeTest.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/KeyboardCode.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/TouchCapture.h"

#include <boost/make_shared.hpp>

#include <algorithm>
#include <functional>

namespace zylui::ui {

namespace {

using Heard = std::vector<std::string>;

// A touch capture that writes down its cancelling and its end, built from a made-up touch at 0, 0
// so that no real input is needed. The list must outlive it, as only a reference is kept.
class HeardTouch : public TouchCapture {
public:
    HeardTouch(Heard& heard, UI_Node* node, int touchID)
        : TouchCapture(node, MultiTouchEvent(MakeTouch(touchID), {}), touchID)
        , mHeard(heard)
    {
    }

    void Cancel() override
    {
        TouchCapture::Cancel();
        mHeard.push_back(std::to_string(GetTouchID()) + " is cancelled");
    }
    void End() override
    {
        // Written before atEnd runs, so that whatever atEnd sets off is listed after it.
        mHeard.push_back(std::to_string(GetTouchID()) + " ends");
        if (atEnd)
            atEnd();
    }

    std::function<void()> atEnd;

private:
    static TouchEvent MakeTouch(int touchID)
    {
        return {PointerEvent::kActionDown, {0, 0}, Flags<unsigned char>(), {}, touchID, false,
            false, false, PointerEvent::kSubTypeTouch};
    }

    Heard& mHeard;
};

// A view that can serve both as a keyboard filter and as the focused target, and whose messages
// tell the two roles apart.
class PreKeyView : public HeardView {
public:
    PreKeyView(UTF8String const& name, Heard& heard)
        : HeardView(name, heard)
    {
        UI_SetWantsKeyboardFocus(true);
    }

    bool UI_DoPreKeyboardEvent(UI_Node*, KeyboardEvent const& event) override
    {
        // Releases stay silent, so one press leaves a single entry for each view it reaches.
        if (!event.IsActionKeyDown())
            return false;
        Write(UI_GetNodeID() + " is asked before");
        return usesKeys;
    }
    bool UI_DoKeyboardEvent(UI_Node*, KeyboardEvent const& event) override
    {
        if (event.IsActionKeyDown())
            Write(UI_GetNodeID() + " gets the key");
        return false;
    }

    // As a filter, true means the key is used up: older filters and the focused view don't get it.
    bool usesKeys = false;

protected:
    void UI_FocusChanged(FocusChangeReason reason) override
    {
        HeardView::UI_FocusChanged(reason);
        // The wording follows the state the view finds when it is told, and the number is the
        // reason it was given.
        Write(UI_GetNodeID() + (UI_HasKeyboardFocus(true) ? " has the focus, " : " lost it, ")
            + std::to_string(reason));
    }
};

class NodeManagerInputTest : public NodeTest {
protected:
    boost::intrusive_ptr<PreKeyView> AddView(UI_Container& parent, std::string const& name)
    {
        return Add<PreKeyView>(parent, {0, 0, 50, 50}, name, heard);
    }

    boost::intrusive_ptr<TestWindow> const window{new TestWindow};
};

} // namespace

TEST_F(NodeManagerInputTest, EndsEachCaptureOnce)
{
    boost::intrusive_ptr<HeardTouch> const first(new HeardTouch(heard, window.get(), 1));
    boost::intrusive_ptr<HeardTouch> const second(new HeardTouch(heard, window.get(), 2));
    // Ending the first touch cancels the second while the manager is still ending them all. The
    // second must then be cancelled and ended right there, and not ended again when the outer call
    // goes on.
    first->atEnd = [&] { manager.EndTouchCapture(second, true); };
    manager.BeginTouchCapture(first);
    manager.BeginTouchCapture(second);
    EXPECT_EQ(manager.GetCaptureView(), window.get());

    manager.EndActiveCaptures(false);

    EXPECT_EQ(PopHeard(), (Heard{"1 ends", "2 is cancelled", "2 ends"}));
    EXPECT_EQ(manager.GetCaptureView(), nullptr);
}

TEST_F(NodeManagerInputTest, CancelledCaptureIsHeldButNotActive)
{
    boost::intrusive_ptr<InputCapture> const drag(new InputCapture(window, MakePress()));
    manager.BeginInputCapture(drag);
    // Null asks for a capture of any node, while a node asks for its own only, so a child of the
    // capturing window gets nothing.
    EXPECT_EQ(manager.GetActiveInputCapture(nullptr), drag);
    EXPECT_EQ(manager.GetActiveInputCapture(window.get()), drag);
    EXPECT_EQ(manager.GetActiveInputCapture(AddView(*window, "other").get()), nullptr);

    drag->Cancel();

    EXPECT_EQ(manager.GetActiveInputCapture(nullptr), nullptr);
    // Cancelling alone doesn't let go: the manager holds the capture until it is ended.
    EXPECT_TRUE(manager.HasInputCapture());
}

TEST_F(NodeManagerInputTest, NoCaptureBeginsOutsideEveryWindow)
{
    // Only the window keeps the panel alive, so this plain pointer must not be used after
    // ChildRemove. The handle is held separately and survives, but no longer has a window above
    // it.
    UI_Node* const panel = AddView(*window, "panel").get();
    auto const handle = AddView(*panel, "handle");
    window->ChildRemove(panel);

    manager.BeginInputCapture(new InputCapture(handle, MakePress()));
    manager.BeginTouchCapture(new HeardTouch(heard, handle.get(), 1));

    EXPECT_FALSE(manager.HasCapture());
    EXPECT_EQ(manager.GetCaptureView(), nullptr);
}

// Nobody counts it, so nobody may hold and let go of it.
TEST_F(NodeManagerInputTest, AWindowMayBeAVariable)
{
    struct FilteringWindow : TestWindow {
        // The count starts at 0, so the comparison is always true: the window counts the event and
        // uses it up.
        bool UI_DoPreKeyboardEvent(UI_Node*, KeyboardEvent const&) override { return ++asked > 0; }
        bool UI_DoPreMouseEvent(UI_Node*, MouseEvent const&) override { return ++asked > 0; }
        int asked = 0;
    };
    FilteringWindow variable;
    variable.UI_Show(true);
    variable.UI_Activate();
    manager.AddKeyboardEventFilterNode(&variable);
    manager.AddMouseEventFilterNode(&variable);
    desk.Press(VK_F4);
    // Two calls, one for the key going down and one for it coming up; the exchange resets the
    // count for the click.
    EXPECT_EQ(std::exchange(variable.asked, 0), 2);
    desk.Click({110, 110});
    EXPECT_GE(variable.asked, 2);

    // No expectation follows, as getting through is the test. A counted pointer that took this
    // local window from 0 to 1 and back would delete an object that was never allocated with new.
    manager.BeginUserResizing(&variable, true);
    manager.InvalidateNodeAfterUserResize(&variable);
    manager.EndUserResizing(&variable, true);
}

TEST_F(NodeManagerInputTest, KeysGoThroughTheFiltersNewestFirst)
{
    window->UI_Show(true);
    auto const target = AddView(*window, "target");
    auto const first = AddView(*window, "first");
    auto const second = AddView(*window, "second");
    target->UI_GainKeyboardFocus(kFocusMouse);
    // The filters last as long as these guards, so the inner block decides how long the second one
    // is asked.
    UI_NodeManager::AddAndRemoveKeyboardEventFilterNode const firstFilter(&manager, first.get());
    {
        UI_NodeManager::AddAndRemoveKeyboardEventFilterNode const secondFilter(
            &manager, second.get());
        // Drops the focus message of the target, which would otherwise come first in the list.
        PopHeard();
        desk.Press(VK_F4);
        EXPECT_EQ(PopHeard(),
            (Heard{"second is asked before", "first is asked before", "target gets the key"}));

        second->usesKeys = true;
        desk.Press(VK_F4);
        EXPECT_EQ(PopHeard(), Heard{"second is asked before"});

        // A function that stops at "unused" speaks for its node only.
        second->UI_AddCustomPreKeyboardEventFunction(
            Callback([](UI_Node*, KeyboardEvent const&, bool& stop) {
                // Stopping skips the view's own handler, which is why "second is asked before" is
                // missing although usesKeys is still set. The false result lets the key go on to
                // the first filter.
                stop = true;
                return false;
            }));
        desk.Press(VK_F4);
        EXPECT_EQ(PopHeard(), (Heard{"first is asked before", "target gets the key"}));
    }
    desk.Press(VK_F4);
    EXPECT_EQ(PopHeard(), (Heard{"first is asked before", "target gets the key"}));
}

TEST_F(NodeManagerInputTest, DyingFilterIsForgotten)
{
    window->UI_Show(true);
    auto const target = AddView(*window, "target");
    target->UI_GainKeyboardFocus(kFocusMouse);
    // The temporary pointer is the only owner, so the node dies at the end of this statement, just
    // after it was registered. The key and the click below must not reach it.
    manager.AddKeyboardEventFilterNode(boost::intrusive_ptr<UI_Node>(new UI_SubView).get());
    manager.AddMouseEventFilterNode(boost::intrusive_ptr<UI_Node>(new UI_SubView).get());
    PopHeard();

    desk.Press(VK_F4);
    desk.Click({110, 110});

    // Only the first entry is compared, since the click may add others after it.
    EXPECT_EQ(PopHeard().front(), "target gets the key");
}

TEST_F(NodeManagerInputTest, SpaceAndEnterWithControlPressControls)
{
    // Going down, space counts only without modifiers and not as a repeat, while enter needs
    // control. Coming up, both count even with shift held, so a control pressed by key can still
    // be released after the modifiers have changed.
    struct {
        char const* name;
        KeyboardEvent::Action action;
        short key;
        unsigned char modifiers;
        bool repeat, presses;
    } const cases[] = {
        {"space", KeyboardEvent::kActionKeyDown, VK_SPACE, 0, false, true},
        {"space held", KeyboardEvent::kActionKeyDown, VK_SPACE, 0, true, false},
        {"shift and space", KeyboardEvent::kActionKeyDown, VK_SPACE, kModKeyShift, false, false},
        {"enter", KeyboardEvent::kActionKeyDown, VK_RETURN, 0, false, false},
        {"control and enter", KeyboardEvent::kActionKeyDown, VK_RETURN, kModKeyControl, false,
            true},
        {"space released", KeyboardEvent::kActionKeyUp, VK_SPACE, kModKeyShift, false, true},
        {"enter released", KeyboardEvent::kActionKeyUp, VK_RETURN, kModKeyShift, false, true},
        {"other key", KeyboardEvent::kActionKeyDown, VK_F4, 0, false, false},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        KeyboardEvent const event(
            c.action, 0, c.key, Flags<unsigned char>(c.modifiers), c.repeat, {});
        EXPECT_EQ(manager.CompareControlActivateShortcut(event), c.presses);
    }
}

TEST_F(NodeManagerInputTest, DestroyedNodeLeavesNoTrace)
{
    auto view = AddView(*window, "view");
    // Takes away the window's reference, so that the reset below really destroys the view while it
    // has the focus.
    window->ChildRemove(view);
    view->UI_GainKeyboardFocus(kFocusMouse);
    EXPECT_EQ(UI_Node::UI_GetKeyboardFocusLeafNode(), view.get());

    view.reset();

    EXPECT_EQ(UI_Node::UI_GetKeyboardFocusLeafNode(), nullptr);
    EXPECT_EQ(UI_Node::UI_GetPreviousKeyboardFocusNode(), nullptr);
}

TEST_F(NodeManagerInputTest, GroupMakesOneLossAndOneGain)
{
    auto const first = AddView(*window, "first");
    auto const second = AddView(*window, "second");
    auto const third = AddView(*window, "third");
    first->UI_GainKeyboardFocus(kFocusMouse);
    PopHeard();
    {
        // Messages are settled when the outermost group ends. The second view had the focus only
        // in between and hears nothing, and the nested group's true doesn't bring the focus back,
        // because the outer false decides.
        UI_NodeManager::GroupingFocusChanges const group(&manager, false);
        second->UI_GainKeyboardFocus(kFocusMouse);
        UI_NodeManager::GroupingFocusChanges const nested(&manager, true);
        third->UI_GainKeyboardFocus(kFocusMouse);
    }
    EXPECT_EQ(PopHeard(), (Heard{"first lost it, 5", "third has the focus, 3"}));

    {
        // With true the focus returns to whoever had it at the start, so the third view is told of
        // a loss and then of a gain.
        UI_NodeManager::GroupingFocusChanges const group(&manager, true);
        second->UI_GainKeyboardFocus(kFocusMouse);
    }
    EXPECT_EQ(PopHeard(), (Heard{"third lost it, 5", "third has the focus, 3"}));

    // A node that was taken out does not get it back.
    {
        UI_NodeManager::GroupingFocusChanges const group(&manager, true);
        // The third view had the focus when the group began, but it is now outside the window, so
        // the second one keeps it.
        window->ChildRemove(third);
        second->UI_GainKeyboardFocus(kFocusMouse);
    }
    EXPECT_EQ(PopHeard(), (Heard{"third lost it, 5", "second has the focus, 3"}));

    // Nor does one that was hidden.
    window->UI_Show(true);
    for (auto const& view : {first, second}) {
        view->UI_SetLocalRectF({0, 0, 50, 50});
        view->UI_Show(true);
    }
    {
        UI_NodeManager::GroupingFocusChanges const group(&manager, true);
        // The second view would be the one to get the focus back, but being hidden rules it out
        // and the first one keeps it.
        second->UI_Show(false);
        first->UI_GainKeyboardFocus(kFocusMouse);
    }
    EXPECT_TRUE(first->UI_HasKeyboardFocus(true));
}

// Such as a field with a mistake in it
TEST_F(NodeManagerInputTest, WhoTakesTheFocusBackKeepsIt)
{
    auto const field = AddView(*window, "field");
    auto const other = AddView(*window, "other");
    field->UI_GainKeyboardFocus(kFocusMouse);
    // Runs at every focus change of the field, so the loss that is reported at the end of the
    // group makes it take the focus again at once.
    UI_Node::FocusChangedFunction const takeBack =
        Callback([&](UI_Node*, FocusChangeReason) { field->UI_GainKeyboardFocus(kFocusMouse); });
    field->InstallFocusChangedFunction(takeBack);
    {
        UI_NodeManager::GroupingFocusChanges const group(&manager, false);
        other->UI_GainKeyboardFocus(kFocusMouse);
    }
    EXPECT_TRUE(field->UI_HasKeyboardFocus(true));
    EXPECT_FALSE(other->UI_HasKeyboardFocus(false));
    // Flushing takes the focus away as well, and the field must win it back here too.
    manager.FlushCachedNodes();
    EXPECT_TRUE(field->UI_HasKeyboardFocus(true));
    // The window outlives this test body and still holds the field. A later loss of focus would
    // call the function through a reference to a local that is gone.
    takeBack->clear();
}

TEST_F(NodeManagerInputTest, FocusLeavesAndReturnsWithTheProgram)
{
    window->UI_Show(true);
    window->UI_Activate();
    auto const view = AddView(*window, "view");
    view->UI_GainKeyboardFocus(kFocusMouse);
    manager.BeginInputCapture(new InputCapture(view, MakePress()));
    // A second window, to show that leaving the program is reported once and not for each window.
    TestWindow const other;
    manager.InstallApplicationActivationChangedFunction(
        Callback([&](bool frontmost) { heard.push_back(frontmost ? "in front" : "behind"); }));
    PopHeard();

    desk.SwitchAway();
    // Nobody here ends the capture; leaving the program has to do it.
    EXPECT_FALSE(manager.HasCapture());
    EXPECT_FALSE(view->UI_HasKeyboardFocus(false));
    EXPECT_EQ(std::count(heard.begin(), heard.end(), "behind"), 1);

    desk.SwitchBack();
    EXPECT_TRUE(view->UI_HasKeyboardFocus(true));
}

TEST_F(NodeManagerInputTest, ForgottenNodesHearThatTheyLoseTheFocusAndTheMouse)
{
    window->UI_Show(true);
    auto const view = AddView(*window, "view");
    view->UI_SetLocalRectF({0, 0, 50, 50});
    view->UI_Show(true);
    view->UI_GainKeyboardFocus(kFocusMouse);
    desk.MoveTo({110, 110});
    // Without this the later check that the mouse has left would pass for a view it never entered.
    ASSERT_TRUE(view->UI_IsMouseOver(true));
    PopHeard();

    manager.FlushCachedNodes();
    EXPECT_EQ(PopHeard(), Heard{"view lost it, 5"});
    EXPECT_FALSE(view->UI_HasKeyboardFocus(false));
    EXPECT_FALSE(view->UI_IsMouseOver(false));
    // The view isn't remembered as the previous holder either, so nothing can hand the focus back
    // to it.
    EXPECT_EQ(UI_Node::UI_GetPreviousKeyboardFocusNode(), nullptr);
}

} // namespace zylui::ui
