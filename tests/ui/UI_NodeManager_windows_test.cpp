/*
 * Checks the scopes and stacks that the node manager keeps for real windows: modal windows,
 * resizing by the user and suspended mouse activation. Scope objects or pairs of calls open and
 * close each state, and the tests look at what comes back at the end: the window below, the focus
 * as it was, a repaint that was put off. Many of them destroy or remove a window, view or dialog
 * while its state is still open. Listeners and views write into the fixture's list of heard words,
 * so the order of events can be compared as a whole.
 */
#include "support/NodeTest.h"
#include "zylui/ui/OS_ViewContainer.h"

#include <boost/make_shared.hpp>

#include <functional>
#include <stdexcept>

namespace zylui::ui {

namespace {

using Heard = std::vector<std::string>;

// Writes "invalid" when it is called without a rectangle and "part invalid" with one, so a test
// can tell a full repaint from a partial one.
class InvalidatedView : public HeardView {
public:
    using HeardView::HeardView;
    void UI_Invalidate(RectT<Long32> const* rect, Flags<ULong32> flags) override
    {
        Write(rect ? "part invalid" : "invalid");
        HeardView::UI_Invalidate(rect, flags);
    }
};

class NodeManagerWindowsTest : public NodeTest {
protected:
    using Window = boost::intrusive_ptr<TestWindow>;

    // The window wants the focus itself, so it can hold it when none of its views does.
    // RemovedNodeIsNotGivenTheFocusBack relies on that.
    static Window MakeWindow()
    {
        Window const window(new TestWindow);
        window->UI_SetWantsKeyboardFocus(true);
        window->UI_Show(true);
        return window;
    }
    static boost::intrusive_ptr<UI_SubView> AddField(TestWindow& window)
    {
        auto const field = Add(window, {0, 0, 50, 50});
        field->UI_SetWantsKeyboardFocus(true);
        return field;
    }
};

} // namespace

TEST_F(NodeManagerWindowsTest, EndOfAModalWindowBringsBackTheOneBelowAndItsFocus)
{
    Window const first = MakeWindow();
    Window const second = MakeWindow();
    auto const field = AddField(*first);
    manager.PushModalWindow(first.get());
    manager.PushModalWindow(first.get()); // counts once
    // The focus enters the field only after the first window became modal. So the end of the
    // second window has a field to go back to, while the end of the first has nothing.
    field->UI_GainKeyboardFocus(kFocusMouse);
    manager.PushModalWindow(second.get());
    second->UI_Activate();
    EXPECT_TRUE(second->UI_HasKeyboardFocus(true));

    manager.PopModalWindow(second.get());
    EXPECT_EQ(manager.GetModalWindow(), first.get());
    EXPECT_EQ(GetActiveWindow(), first->GetPlatformWindow());
    EXPECT_TRUE(field->UI_HasKeyboardFocus(true));

    // No one had the focus when the first came up.
    manager.PopModalWindow(first.get());
    EXPECT_FALSE(manager.HasModalWindow());
    EXPECT_EQ(UI_Node::UI_GetKeyboardFocusLeafNode(), nullptr);
    EXPECT_FALSE(first->UI_HasKeyboardFocus(false));
}

// Such as a question that slides into the window
TEST_F(NodeManagerWindowsTest, WhoClosesASheetInAWindowIsBackWhereHeWas)
{
    Window const window = MakeWindow();
    window->UI_Activate();
    auto const field = AddField(*window);
    // Three fates of the sheet while it is still modal: it stays, it is hidden, or it leaves the
    // window. The focus must be back in the field after each.
    std::function<void(OS_ViewContainer&)> const ways[] = {
        [](auto&) {}, // it goes later
        [](auto& sheet) { sheet.UI_Show(false); },
        [&](auto& sheet) { window->ChildRemove(&sheet); },
    };
    for (auto const& close : ways) {
        field->UI_GainKeyboardFocus(kFocusMouse);
        auto const sheet =
            Add<OS_ViewContainer>(*window, {0, 0, 100, 100}, /*doubleBuffered=*/false);
        auto const answer = Add(*sheet, {0, 0, 50, 50});
        answer->UI_SetWantsKeyboardFocus(true);
        {
            // Must be opened before the answer takes the focus, because the field that has it at
            // this moment is the one to return to.
            UI_NodeManager::SetModalWindow const modal(&manager, sheet.get());
            answer->UI_GainKeyboardFocus(kFocusRestored);
            close(*sheet);
        }
        EXPECT_TRUE(field->UI_HasKeyboardFocus(true));
    }
}

TEST_F(NodeManagerWindowsTest, SystemDialogsAndDeadWindowsAreNotActivated)
{
    Window const window = MakeWindow();
    Window dying = MakeWindow();
    UI_NodeManager::SetModalWindow const modal(&manager, window.get());
    {
        // Null stands for a dialog that is no node. It counts as modal, though there is no window
        // to return for it.
        UI_NodeManager::SetModalWindow const systemDialog(&manager, nullptr);
        EXPECT_TRUE(manager.HasModalWindow());
        // Pushed and never popped by hand. The window dies on the next line, so its entry must
        // yield null instead of a dangling pointer, and the end of the scope must still leave the
        // outer window on top.
        manager.PushModalWindow(dying.get());
        dying.reset();
        EXPECT_EQ(manager.GetModalWindow(), nullptr);
    }
    EXPECT_EQ(manager.GetModalWindow(), window.get());
}

TEST_F(NodeManagerWindowsTest, DialogThatIsReleasedWhileModalStillGivesTheFocusBack)
{
    Window const window = MakeWindow();
    auto const field = AddField(*window);
    field->UI_GainKeyboardFocus(kFocusMouse);
    {
        Window dialog = MakeWindow();
        UI_NodeManager::SetModalWindow const modal(&manager, dialog.get());
        dialog->UI_Activate();
        SendMessageW(dialog->GetPlatformWindow(), WM_CLOSE, 0, 0);
        // Drops the test's own reference, so the scope ends with the address of a dialog that may
        // already have died. The field has to get the focus back all the same.
        dialog.reset();
    }
    EXPECT_TRUE(field->UI_HasKeyboardFocus(true));
}

TEST_F(NodeManagerWindowsTest, RemovedNodeIsNotGivenTheFocusBack)
{
    Window const window = MakeWindow();
    Window const dialog = MakeWindow();
    auto const field = AddField(*window);
    field->UI_GainKeyboardFocus(kFocusMouse);
    manager.PushModalWindow(dialog.get());
    manager.PushModalWindow(nullptr);
    // The test still holds the field, so it is alive but in no window. Neither of the two ends
    // below may hand it the focus; the window keeps it.
    window->ChildRemove(field);

    manager.PopModalWindow(nullptr);
    EXPECT_TRUE(window->UI_HasKeyboardFocus(true));
    manager.PopModalWindow(dialog.get());
    EXPECT_TRUE(window->UI_HasKeyboardFocus(true));
}

TEST_F(NodeManagerWindowsTest, RepaintingWaitsForTheEndOfResizing)
{
    Window const window = MakeWindow();
    auto const view = Add<InvalidatedView>(*window, {0, 0, 50, 50}, "view", heard);
    manager.InstallUserResizeFunction(Callback([&](bool starting, UI_Node*, bool fromWindow) {
        heard.push_back((starting ? "start" : "end") + std::string(fromWindow ? "" : " inside"));
    }));
    EXPECT_FALSE(view->UI_PerformUserResizingDraw());
    // Throws away what was heard while the window and the view were set up.
    PopHeard();

    manager.BeginUserResizing(window.get(), true);
    {
        UI_NodeManager::NotifyUserResizing const nested(&manager, view.get());
        // True means that the view may draw in the cheaper way while the resizing lasts. It asks
        // twice, yet is invalidated only once at the end.
        EXPECT_TRUE(view->UI_PerformUserResizingDraw());
        EXPECT_TRUE(view->UI_PerformUserResizingDraw());
    }
    EXPECT_TRUE(manager.IsUserResizing());
    manager.EndUserResizing(window.get(), true);

    // Both starts are heard, but only the end of the outermost resizing is. The repaint that was
    // put off comes just before that end.
    EXPECT_EQ(PopHeard(), (Heard{"start", "start inside", "invalid", "end"}));
}

TEST_F(NodeManagerWindowsTest, ResizingEndsWithTheNodeThatBeganIt)
{
    manager.InstallUserResizeFunction(Callback([&](bool starting, UI_Node* node, bool) {
        heard.push_back((starting ? "start " : "end ") + node->UI_GetNodeID());
    }));
    {
        boost::intrusive_ptr<HeardView> splitter(new HeardView("splitter", heard));
        UI_NodeManager::NotifyUserResizing const resizing(&manager, splitter.get());
        // The listener reads the node's name once more at the end of the scope, so the node has to
        // be kept alive until then without the test's reference.
        splitter.reset();
    }
    EXPECT_EQ(PopHeard(), (Heard{"start splitter", "end splitter"}));

    Window const window = MakeWindow();
    SendMessageW(window->GetPlatformWindow(), WM_ENTERSIZEMOVE, 0, 0);
    // The message that ends the sizing never arrives here, so the death of the window has to end
    // the resizing instead.
    DestroyWindow(window->GetPlatformWindow());
    EXPECT_FALSE(manager.IsUserResizing());
}

TEST_F(NodeManagerWindowsTest, ResizingEndsWhateverListenersThrow)
{
    manager.InstallUserResizeFunction(
        Callback([](bool, UI_Node*, bool) { throw std::runtime_error("no resizing"); }));
    {
        // The listener throws at the start and again at the end. The second time happens in the
        // destructor of this scope, from which nothing may escape, and the state must still be
        // undone.
        UI_NodeManager::NotifyUserResizing const resizing(&manager, nullptr);
        EXPECT_TRUE(manager.IsUserResizing());
    }
    EXPECT_FALSE(manager.IsUserResizing());
}

TEST_F(NodeManagerWindowsTest, InnermostSuspensionOfMouseActivationNamesTheWindow)
{
    Window const first = MakeWindow();
    Window const second = MakeWindow();
    // The scopes nest like a stack: the inner one names its own window, and its end brings back
    // the name given by the outer one.
    UI_NodeManager::SuspendOSMouseActivates const outer(&manager, first->GetPlatformWindow());
    {
        UI_NodeManager::SuspendOSMouseActivates const inner(&manager, second->GetPlatformWindow());
        EXPECT_EQ(manager.GetSuspendOSMouseActivatePlatformWindow(), second->GetPlatformWindow());
    }
    EXPECT_EQ(manager.GetSuspendOSMouseActivatePlatformWindow(), first->GetPlatformWindow());
}

} // namespace zylui::ui
