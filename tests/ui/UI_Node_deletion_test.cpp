/*
 * Deletes nodes from inside their own callbacks and checks that the library survives. A trap is
 * armed with the name of one callback; two nested views and a capture report to it whenever they
 * are called, and the first match runs the deleting action in the middle of whatever the library
 * is doing. DoAll() walks through mouse, keys, focus, timers, filters, order, size and visibility
 * to reach each named callback. The big test repeats this for each pair of callback and action,
 * and a last one destroys a whole window that holds both the focus and the mouse.
 */
#include "support/NodeTest.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/KeyboardEvent.h"

#include <functional>

namespace zylui::ui {

namespace {

// What happens at the armed callback, once. Each runs in the middle of the library's own work.
struct Trap {
    // Disarms before it acts, because the deletion sets off callbacks of its own, which could
    // otherwise run the action again from within itself.
    void Reach(std::string const& callback)
    {
        if (callback == armed) {
            armed.clear();
            action();
        }
    }

    std::string armed;
    std::function<void()> action;
};

// Reports its overrides, and the functions installed on it, to the trap. Many overrides call their
// base class after the trap, so a view that was deleted in the trap still has to be alive until
// its callback has returned; the library must hold a reference for that long.
class DoomedView : public UI_SubView {
public:
    explicit DoomedView(Trap& trap)
        : mTrap(trap)
    {
        // These settings make the view reachable for clicks, Tab and the tool tip. Without them
        // some callbacks would never come and the test would fail with "never called".
        UI_SetWantsKeyboardFocus(true);
        UI_SetWantsKeyboardFocusFromAdvance(true);
        UI_SetToolTip(L"tip", 0);

        UI_AddCustomMouseEventFunction(Make<EventFunction<MouseEvent>>("mouse function"));
        UI_AddCustomPreMouseEventFunction(Make<EventFunction<MouseEvent>>("mouse filter function"));
        UI_AddCustomKeyboardEventFunction(Make<EventFunction<KeyboardEvent>>("key function"));
        UI_AddCustomPreKeyboardEventFunction(
            Make<EventFunction<KeyboardEvent>>("key filter function"));
        UI_SetCustomDoCursorFunction(Make<CursorFunction>("cursor function"));
        UI_InstallTimerNotifyFunction(Make<TimerFunction>("timer function"));
        UI_SetNotifyBeforeChangingFocusWithOS(
            Make<BeforeFocusChangeFunction>("before focus function"));
        InstallFocusChangedFunction(Make<FocusChangedFunction>("focus function"));
        UI_InstallSizeChangedNotifyFunction(Make<NotifyFunction>("size function"));
        UI_InstallDisabledStateChangedNotifyFunction(Make<NotifyFunction>("disabled function"));
    }

    void ChildAdded(boost::intrusive_ptr<UI_Node> child) override
    {
        UI_SubView::ChildAdded(child);
        mTrap.Reach("child added");
    }
    void ChildRemoved(boost::intrusive_ptr<UI_Node> child) override
    {
        UI_SubView::ChildRemoved(child);
        mTrap.Reach("child removed");
    }
    void ChildOrderChanged() override
    {
        mTrap.Reach("child order");
        UI_SubView::ChildOrderChanged();
    }
    void UI_ThemeUpdated(Flags<ULong32> flags) override
    {
        mTrap.Reach("theme");
        UI_SubView::UI_ThemeUpdated(flags);
    }
    bool UI_DoMouseEvent(UI_Node*, MouseEvent const& event) override
    {
        // A press goes by "click" and any other mouse event by "mouse", so the two can be armed
        // apart. Like the other handlers it returns false, which leaves the event to whoever comes
        // next.
        mTrap.Reach(event.IsAction(PointerEvent::kActionDown) ? "click" : "mouse");
        return false;
    }
    bool UI_DoPreMouseEvent(UI_Node*, MouseEvent const&) override
    {
        mTrap.Reach("mouse filter");
        return false;
    }
    bool UI_DoCursor(UI_Node*, PointT<float> const&, Flags<unsigned char>) override
    {
        mTrap.Reach("cursor");
        return false;
    }
    bool UI_DoPreKeyboardEvent(UI_Node*, KeyboardEvent const&) override
    {
        mTrap.Reach("key filter");
        return false;
    }
    bool UI_DoKeyboardEvent(UI_Node*, KeyboardEvent const&) override
    {
        mTrap.Reach("key");
        return false;
    }
    void UI_NotifyBeforeFocusChangeWithOS(bool gaining, FocusChangeReason reason) override
    {
        mTrap.Reach(gaining ? "before the focus comes" : "before the focus goes");
        UI_SubView::UI_NotifyBeforeFocusChangeWithOS(gaining, reason);
    }
    void UI_PrepareForKeyboardFocusFromAdvance(UI_Node* candidate) override
    {
        mTrap.Reach("Tab");
        UI_SubView::UI_PrepareForKeyboardFocusFromAdvance(candidate);
    }
    bool UI_DoTimerNotify(Long32 id) override
    {
        mTrap.Reach("timer");
        return UI_SubView::UI_DoTimerNotify(id);
    }

protected:
    void UI_SizeChanged(RectT<float> const& bounds) override
    {
        mTrap.Reach("size");
        UI_SubView::UI_SizeChanged(bounds);
    }
    void UI_DisabledStateChanged() override
    {
        mTrap.Reach("disabled");
        UI_SubView::UI_DisabledStateChanged();
    }
    void UI_NodeChanged(NodeChange change) override
    {
        // The kind of change becomes part of the name, so kind 3 is armed as "change 3".
        mTrap.Reach("change " + std::to_string(change));
        UI_SubView::UI_NodeChanged(change);
    }
    void UI_MouseOverChanged() override
    {
        mTrap.Reach(UI_IsMouseOver(false) ? "mouse over" : "mouse left");
    }
    void UI_FocusChanged(FocusChangeReason reason) override
    {
        mTrap.Reach(UI_HasKeyboardFocus(false) ? "focus" : "focus lost");
        UI_SubView::UI_FocusChanged(reason);
    }

private:
    // A function that the owner of the view installs on it
    template <class Function> Function Make(char const* name) const
    {
        using Call = typename Function::element_type;
        // Takes whatever arguments the function type has and returns a value-initialized result:
        // false for a bool, nothing for void. It captures the trap and not the view, so it can
        // still run to its end after the view has died.
        return boost::make_shared<Call>([&trap = mTrap, name](auto const&...) {
            trap.Reach(name);
            return typename Call::result_type();
        });
    }

    Trap& mTrap;
};

// Stands for a capture over the inner view and reports its start, each mouse event and its end. It
// touches nothing but the trap, so it does not depend on the node it was made for.
class DoomedCapture : public InputCapture {
public:
    DoomedCapture(Trap& trap, UI_Node* node, MouseEvent const& press)
        : InputCapture(node, press)
        , mTrap(trap)
    {
    }
    void Begin() override { mTrap.Reach("capture begins"); }
    void End() override { mTrap.Reach("capture ends"); }
    bool DoMouseEvent(MouseEvent const&) override
    {
        mTrap.Reach("captured mouse");
        return false;
    }

private:
    Trap& mTrap;
};

class UI_NodeDeletionTest : public NodeTest {
protected:
    UI_NodeDeletionTest()
    {
        window.UI_Show(true);
        window.UI_Activate();
    }
    // The window is destroyed after this body, and its views still call back while they go. An
    // armed trap would then work on a window that is half gone.
    ~UI_NodeDeletionTest() override { trap.armed.clear(); }

    // Both getters take the first child for granted. DoAll() asks for that with here() before each
    // step, and the actions have to ask for themselves.
    UI_SubView& GetOuter() { return *window.ChildGetAs<UI_SubView>(0, false); }
    UI_SubView& GetInner() { return *GetOuter().ChildGetAs<UI_SubView>(0, false); }

    void DoAll()
    {
        auto const here = [&] { return window.ChildSize() > 0 && GetOuter().ChildSize() > 0; };
        // The order counts: the pointer enters before it clicks, the views are shown again after
        // they were hidden, and the inner view is focused once more because hiding took the focus
        // away. Deleting the children comes last, since it leaves nothing for a later step.
        std::function<void()> const steps[] = {
            [&] {
                // The outer view covers 0 to 100 and the inner one 10 to 60 in both directions, so
                // this point lies in both.
                desk.MoveTo({20, 20});
            },
            [&] {
                desk.Click({20, 20});
            },
            [&] { GetInner().UI_GainKeyboardFocus(kFocusMouse); },
            [&] { desk.Press(VK_F4); },
            [&] { desk.Press(VK_TAB); },
            [&] { desk.Advance(1000); }, // a tool tip
            [&] {
                // The clock then moves on by enough for the timer to fall due.
                GetInner().UI_InstallTimer(0.1f, 5);
                desk.Advance(200);
            },
            [&] {
                manager.BeginInputCapture(new DoomedCapture(trap, &GetInner(), MakePress()));
                desk.MoveTo({25, 25});
                manager.EndInputCapture(false);
            },
            [&] {
                // Keeps the outer view alive until both filter scopes have ended, even if a
                // callback takes it out of the window in between.
                auto const filter = zylcore::utility::HoldIfCounted(&GetOuter());
                UI_NodeManager::AddAndRemoveMouseEventFilterNode const ofMouse(
                    &manager, filter.get());
                UI_NodeManager::AddAndRemoveKeyboardEventFilterNode const ofKeys(
                    &manager, filter.get());
                desk.MoveTo({26, 26});
                desk.Press(VK_F4);
            },
            [&] {
                // Away from both views, so they hear that the mouse has left.
                desk.MoveTo({300, 300});
            },
            [&] { GetOuter().ChildMove(0, 0); },
            [&] { GetOuter().UI_SetDisabled(true); },
            [&] { GetOuter().UI_SetDisabled(false); },
            [&] { GetOuter().SetThemeName(GetDefaultThemeName(), true); },
            [&] {
                GetOuter().UI_SetLocalRectF({0, 0, 150, 150});
            },
            [&] { GetOuter().UI_Show(false); },
            [&] { GetOuter().UI_Show(true); },
            [&] { GetInner().UI_GainKeyboardFocus(kFocusMouse); },
            [&] { window.ChildPushBack(window.ChildRemove(window.ChildBegin())); },
            [&] { GetOuter().DeleteChildren(); },
        };
        for (auto const& step : steps) {
            // Once the trap has sprung there may be no views left, and the remaining steps are
            // skipped.
            if (here())
                step();
        }
    }

    // Declared before the window and so destroyed after it: the views in the window refer to the
    // trap until they die.
    Trap trap;
    TestWindow window{{0, 0, 400, 300}};
};

} // namespace

// The nodes are held by their tree alone, so they die as soon as the library lets go of them.
TEST_F(UI_NodeDeletionTest, AnyCallbackMayDeleteItsNodesAndAllAround)
{
    // Each name has to match one that is passed to Reach(). A misspelt one would never spring and
    // would fail as "never called".
    char const* const callbacks[] = {"child added", "child removed", "child order", "theme",
        "click", "mouse", "mouse function", "mouse filter", "mouse filter function", "cursor",
        "cursor function", "key", "key function", "key filter", "key filter function",
        "before the focus comes", "before the focus goes", "before focus function", "Tab", "timer",
        "timer function", "size", "size function", "disabled", "disabled function", "change 0",
        "change 1", "change 3", "change 4", "mouse over", "mouse left", "focus", "focus lost",
        "focus function", "capture begins", "captured mouse", "capture ends"};
    std::pair<char const*, std::function<void()>> const actions[] = {
        {"deletes all", [&] { window.DeleteChildren(); }},
        {"deletes the inner view",
            [&] {
                // The window may be empty at this moment, as when a callback comes while DoAll()
                // has taken the outer view out to push it back.
                if (window.ChildSize() > 0)
                    GetOuter().DeleteChildren();
            }},
    };
    for (auto const& [name, action] : actions) {
        for (char const* const callback : callbacks) {
            SCOPED_TRACE(std::string(callback) + ' ' + name);
            // Brings the pointer outside first, so that the first step of DoAll() really enters
            // the views of this round.
            desk.MoveTo({300, 300});
            {
                // The local reference ends with this block, which leaves the views to their tree
                // alone. The trap is armed only afterwards, so that building them does not spring
                // it.
                auto const outer = Add<DoomedView>(window, {0, 0, 100, 100}, trap);
                Add<DoomedView>(*outer, {10, 10, 50, 50}, trap);
            }
            trap.action = action;
            trap.armed = callback;
            // No step of DoAll() puts a child into one of the views, so this callback has to be
            // provoked here.
            if (trap.armed == "child added")
                Add<DoomedView>(GetOuter(), {0, 0, 10, 10}, trap);
            DoAll();
            EXPECT_TRUE(trap.armed.empty()) << "never called";
            trap.armed.clear();
            window.DeleteChildren();
            manager.EndActiveCaptures(true);
        }
    }
}

TEST_F(UI_NodeDeletionTest, AWindowMayDieWithTheFocusAndTheMouseInIt)
{
    boost::intrusive_ptr<TestWindow> doomed(new TestWindow({0, 0, 200, 200}));
    doomed->UI_SetWantsKeyboardFocus(true);
    doomed->UI_Show(true);
    doomed->UI_Activate();
    // The reference that Add() returns lasts only for this statement; from here on the window
    // alone holds the view.
    Add<DoomedView>(*doomed, {0, 0, 100, 100}, trap)->UI_GainKeyboardFocus(kFocusMouse);
    desk.MoveTo({20, 20});
    EXPECT_EQ(UI_Node::UI_GetMouseOverLeafNode(), doomed->ChildGet(0));

    trap.armed = "change 0"; // a view leaves the dying window
    trap.action = [] {
        // The focus and the mouse must already have been taken from the dying window when its
        // views leave it, or these would still point into it.
        EXPECT_EQ(UI_Node::UI_GetKeyboardFocusLeafNode(), nullptr);
        EXPECT_EQ(UI_Node::UI_GetMouseOverLeafNode(), nullptr);
    };
    doomed = nullptr;
    EXPECT_TRUE(trap.armed.empty());
    EXPECT_EQ(UI_Node::UI_GetPreviousKeyboardFocusNode(), nullptr);
    // One further event of each kind, after the window has gone. Neither may be sent to a node
    // that died with it.
    desk.MoveTo({20, 21});
    desk.Press(VK_TAB);
}

} // namespace zylui::ui
