/*
 * Feeds mouse, wheel, key, touch and gesture input, as well as painting and sizing requests, to
 * windows on a simulated desktop and checks what the nodes make of them. Input tests mostly go
 * through a view that turns an event into a line of text and appends it to a shared list, which
 * PopHeard hands over and empties. The fixture shows and activates its window before a test
 * begins, and the desk then delivers what was sent or posted. Clicks count on across steps, so
 * tests let the clock advance where a new count has to start. Painting tests use windows that
 * support drawbot and look at screenshots or at records kept by UI_Draw.
 */
#include "platform/desktop/headless.h"
#include "support/NodeTest.h"
#include "support/RecordingSurface.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/themes/Theme.h"
#include "zylui/ui/GestureEvent.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/MultiTouchEvent.h"
#include "zylui/utility/ScDestroyWindow.h"
#include "zylui/utility/WinConversions.h"

#include <gmock/gmock.h>

#include <functional>
#include <sstream>
#include <stdexcept>
#include <thread>

namespace zylui::ui {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

// Writes down what input it gets, except the moves of the mouse.
class InputView : public UI_SubView {
public:
    // Only a reference to the list is kept, so the list must outlive the view. Several views may
    // write to the same one, which then shows their common order.
    explicit InputView(std::vector<std::string>& heard)
        : mHeard(heard)
    {
        UI_SetWantsKeyboardFocus(true);
    }

    bool UI_DoPointerEvent(UI_Node*, PointerEvent const& event) override
    {
        std::ostringstream text;
        auto const position = event.GetPosition();
        // Moves leave before anything is written or called back, because putting the pointer in
        // place would otherwise add lines to nearly all the results.
        if (auto const* const mouse = MouseEvent::GetMouseEventForPointerEvent(&event)) {
            if (mouse->IsAction(PointerEvent::kActionMove)
                || mouse->IsAction(PointerEvent::kActionMouseOver))
                return false;
            text << (mouse->IsAction(PointerEvent::kActionDown) ? "down "
                    : mouse->IsAction(PointerEvent::kActionUp)  ? "up "
                                                                : "wheel ");
            if (mouse->IsAction(PointerEvent::kActionWheel))
                text << mouse->GetMouseWheelDeltaPoint().x << ','
                     << mouse->GetMouseWheelDeltaPoint().y;
            else
                text << mouse->GetButton() << " x" << mouse->GetClickCount();
            if (mouse->IsMouseFromTouch())
                text << " by touch";
        } else if (auto const* const gesture =
                       GestureEvent::GetGestureEventForPointerEvent(&event)) {
            text << "gesture " << event.GetAction() << " zoom " << gesture->GetMagnificationAmount()
                 << " turn " << gesture->GetRotationDegrees() << " scroll "
                 << gesture->GetScrollAmount().x << ',' << gesture->GetScrollAmount().y;
            if (event.GetAction() == PointerEvent::kActionSwipe)
                text << " swipe " << gesture->GetSwipeDirection();
        }
        // Input that is neither mouse nor gesture gets no word of its own. A touch therefore reads
        // " at 10,20", with the space in front.
        text << " at " << position.x << ',' << position.y;
        mHeard.push_back(text.str());
        // Called after the line is stored, and no member is used after it, because the callback
        // may let go of the window that holds this view.
        if (onInput)
            onInput();
        return true;
    }

    // Characters are written by their code and keys by their OS code; modifiers and repeats are
    // added only where there are any. Shift and A thus give "key 65 with 2" and "char 65 with 2".
    bool UI_DoKeyboardEvent(UI_Node*, KeyboardEvent const& event) override
    {
        std::ostringstream text;
        text << (event.IsActionKeyDown() ? "key " : event.IsActionKeyUp() ? "up " : "char ");
        if (event.IsActionKeyChar())
            text << static_cast<int>(event.GetCharacter(0));
        else
            text << event.GetOSCode();
        text << (event.GetModKey().IsEmpty()
                ? ""
                : " with " + std::to_string(event.GetModKey().GetValue()))
             << (event.IsRepeat() ? " again" : "");
        mHeard.push_back(text.str());
        return true;
    }

    std::function<void()> onInput;

private:
    std::vector<std::string>& mHeard;
};

// For tests that look at what UI_Draw paints or how often it is called.
class PaintedWindow : public TestWindow {
public:
    using TestWindow::TestWindow;
    bool UI_SupportsDrawbot() const override { return true; }
};

class OS_WindowTest : public NodeTest {
protected:
    // The members are ready by now, so the view is already in place when the window appears.
    // Running the desk delivers the messages that showing and activating cause before a test sends
    // its own.
    OS_WindowTest()
    {
        window.UI_Show(true);
        window.UI_Activate();
        desk.Run();
    }

    TestWindow window{{100, 100, 400, 300}};
    // The view's corner is at 110,110 on the screen, so the point 120,130 that most tests use is
    // 10,20 in the view.
    boost::intrusive_ptr<InputView> view = Add<InputView>(window, {10, 10, 200, 200}, heard);
};

} // namespace

TEST_F(OS_WindowTest, CountsClicksInARow)
{
    constexpr int kPause = 1000; // longer than a double click may take
    struct {
        char const* name;
        std::function<void()> click;
        std::vector<std::string> heard;
    } const cases[] = {
        {"three times",
            [&] {
                desk.Click({120, 130}, 3);
            },
            {"down 1 x1 at 10,20", "up 1 x1 at 10,20", "down 1 x2 at 10,20", "up 1 x2 at 10,20",
                "down 1 x3 at 10,20", "up 1 x3 at 10,20"}},
        {"twice with a pause",
            [&] {
                desk.Click({120, 130});
                desk.Advance(kPause);
                desk.Click({120, 130});
            },
            {"down 1 x1 at 10,20", "up 1 x1 at 10,20", "down 1 x1 at 10,20", "up 1 x1 at 10,20"}},
        {"another button after a double click",
            [&] {
                desk.Click({120, 130}, 2);
                desk.Click({120, 130}, 1, VK_RBUTTON);
            },
            {"down 1 x1 at 10,20", "up 1 x1 at 10,20", "down 1 x2 at 10,20", "up 1 x2 at 10,20",
                "down 4 x1 at 10,20", "up 4 x1 at 10,20"}},
        {"elsewhere right after a double click",
            [&] {
                // The last two presses are quick enough to count on but lie 30 pixels away, so the
                // count starts again at 1. Their place in the view is 150 - 110 = 40.
                for (int const x : {120, 120, 150, 150}) {
                    desk.MoveTo({x, 130});
                    desk.Press(VK_LBUTTON);
                }
            },
            {"down 1 x1 at 10,20", "up 1 x1 at 10,20", "down 1 x2 at 10,20", "up 1 x2 at 10,20",
                "down 1 x1 at 40,20", "up 1 x1 at 40,20", "down 1 x2 at 40,20",
                "up 1 x2 at 40,20"}},
        {"where a press from elsewhere ends, long after a double click",
            [&] {
                desk.Click({120, 130}, 2);
                desk.Advance(kPause);
                // The press goes down outside the window, so the view hears only its release. That
                // must read x1 and not the x2 left from the double click, and the press after it
                // starts at 1 as well.
                desk.MoveTo({1000, 700});
                desk.Hold(VK_LBUTTON);
                desk.MoveTo({120, 130});
                desk.Release(VK_LBUTTON);
                desk.Press(VK_LBUTTON);
            },
            {"down 1 x1 at 10,20", "up 1 x1 at 10,20", "down 1 x2 at 10,20", "up 1 x2 at 10,20",
                "up 1 x1 at 10,20", "down 1 x1 at 10,20", "up 1 x1 at 10,20"}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // All cases click at the same point. Without the pause, the first click of a case would
        // count on from the case before.
        desk.Advance(kPause);
        c.click();
        EXPECT_EQ(PopHeard(), c.heard);
    }
}

TEST_F(OS_WindowTest, CountsClicksByWhenPeopleMadeThem)
{
    auto& desktop = static_cast<platform::HeadlessDesktop&>(platform::Desktop::Get());
    // Handling one event takes 1000 ms, while the events are stamped only 50 ms apart. Counting by
    // the time of handling would turn all three clicks into x1.
    view->onInput = [&] { desktop.Sleep(1000); }; // work that each of them makes
    desk.MoveTo({120, 130});
    for (int i = 0; i < 6; ++i) {
        platform::Desktop::Event event;
        event.type = platform::Desktop::Event::Type::Button;
        event.virtualKey = VK_LBUTTON;
        // Even rounds press and odd ones release, so six events make three clicks. They are only
        // queued here; the handlers run in desk.Run below.
        event.down = i % 2 == 0;
        event.time = desktop.Ticks();
        event.position = {120, 130};
        desktop.scene.input.push_back(event);
        desktop.Sleep(50);
    }
    desk.Run();
    EXPECT_THAT(PopHeard(),
        ElementsAre("down 1 x1 at 10,20", "up 1 x1 at 10,20", "down 1 x2 at 10,20",
            "up 1 x2 at 10,20", "down 1 x3 at 10,20", "up 1 x3 at 10,20"));
}

TEST_F(OS_WindowTest, TurnsTheWheelInWholeSteps)
{
    // A step is 120, so 240 makes 2. Less than a step still counts as a whole one in its
    // direction: 30 gives 1 and -30 gives -1. Sideways the sign turns around, from 120 to -1.
    struct {
        UINT message;
        short delta;
        char const* heard;
    } const cases[] = {
        {WM_MOUSEWHEEL, 240, "wheel 0,2 at 10,20"},
        {WM_MOUSEWHEEL, -120, "wheel 0,-1 at 10,20"},
        {WM_MOUSEWHEEL, 30, "wheel 0,1 at 10,20"}, // a touch pad
        {WM_MOUSEWHEEL, -30, "wheel 0,-1 at 10,20"},
        {WM_MOUSEHWHEEL, 120, "wheel -1,0 at 10,20"},
    };
    for (auto const& c : cases) {
        // The delta goes into the high word of the first parameter, and the position is in screen
        // coordinates. The message is posted, so it arrives only when the desk runs.
        PostMessageW(
            window.GetPlatformWindow(), c.message, MAKEWPARAM(0, c.delta), MAKELPARAM(120, 130));
        desk.Run();
        EXPECT_THAT(PopHeard(), ElementsAre(c.heard)) << c.delta;
    }
}

TEST_F(OS_WindowTest, TheWheelTurnsWhatLiesUnderThePointer)
{
    TestWindow other({600, 100, 100, 100});
    other.UI_Show(true);
    auto const otherView = Add<InputView>(other, {0, 0, 100, 100}, heard);
    auto const turn = [&] {
        // Sent to the fixture's window although the point lies over the other one, which gets it
        // at 605 - 600 = 5 and 107 - 100 = 7.
        SendMessageW(
            window.GetPlatformWindow(), WM_MOUSEWHEEL, MAKEWPARAM(0, 120), MAKELPARAM(605, 107));
    };
    turn();
    EXPECT_THAT(PopHeard(), ElementsAre("wheel 0,1 at 5,7"));
    // A disabled window takes no input, and the turn must not fall back to the window that
    // received the message.
    EnableWindow(other.GetPlatformWindow(), FALSE);
    turn();
    EXPECT_THAT(heard, IsEmpty());
}

TEST_F(OS_WindowTest, KeysAndCharactersReachTheFocus)
{
    view->UI_GainKeyboardFocus(kFocusRestored);
    desk.Press('A', {VK_SHIFT});
    // Shift counts as held in its own press but no longer in its own release, so the last line has
    // no modifier.
    EXPECT_THAT(PopHeard(),
        ElementsAre("key 16 with 2", "key 65 with 2", "char 65 with 2", "up 65 with 2", "up 16"));
    desk.Type(L"\u4E2D"); // composed by an input method
    // The code 0x4E2D is 20013 in decimal. Composed text comes as a character alone, without any
    // key around it.
    EXPECT_THAT(PopHeard(), ElementsAre("char 20013"));
    desk.Press(VK_LEFT);
    // Bit 30 says that the key was down before, which makes this a repeat. Bit 24, set for the
    // separate arrow keys, is missing, so the keypad's key reads 37 where the arrow reads -37.
    SendMessageW(window.GetPlatformWindow(), WM_KEYDOWN, VK_LEFT, 1 << 30); // held, on the keypad
    EXPECT_THAT(PopHeard(), ElementsAre("key -37", "up -37", "key 37 again"));
}

TEST_F(OS_WindowTest, CharactersAndKeysMeanWhatTheUserMeant)
{
    view->UI_GainKeyboardFocus(kFocusRestored);
    desk.Press('A', {VK_CONTROL});
    // Windows translates Ctrl and A to the control character 1. The view has to get the letter,
    // 65, together with the modifier.
    EXPECT_THAT(PopHeard(), ::testing::Contains("char 65 with 4"));

    HWND const native = window.GetPlatformWindow();
    // AltGr arrives as Ctrl together with the right Alt key. What it types is text, so the
    // character must not carry the 4 that Ctrl gave above, or it would look like a shortcut.
    desk.Hold(VK_CONTROL); // AltGr
    desk.Hold(VK_RMENU);
    PopHeard();
    SendMessageW(native, WM_CHAR, '@', 0);
    EXPECT_THAT(PopHeard(), ElementsAre("char 64 with 16"));
    desk.Release(VK_RMENU);
    desk.Release(VK_CONTROL);
    PopHeard();

    constexpr LPARAM kExtended = 1 << 24;
    SendMessageW(native, WM_KEYDOWN, VK_LEFT, 0);
    desk.Press(VK_NUMLOCK);
    PopHeard();
    // With Num Lock on, the keypad sends VK_LEFT only while Shift is held, and Windows hides that
    // Shift. So the key is reported as 100, the keypad's 4, with the 2 of Shift put back. The
    // arrow key, marked as extended, stays an arrow.
    SendMessageW(native, WM_KEYDOWN, VK_LEFT, 0); // Shift and the 4 of the keypad
    SendMessageW(native, WM_KEYDOWN, VK_LEFT, kExtended);
    EXPECT_THAT(PopHeard(), ElementsAre("key 100 with 2", "key -37"));
}

TEST_F(OS_WindowTest, GivesTheFocusToTheNodeAroundANativeChild)
{
    // The window must want the focus itself, as the edit field is no node and cannot stand for it.
    window.UI_SetWantsKeyboardFocus(true);
    view->UI_GainKeyboardFocus(kFocusRestored);
    HWND const field = CreateWindowExW(0, L"EDIT", L"", WS_CHILD | WS_VISIBLE, 300, 0, 50, 20,
        window.GetPlatformWindow(), nullptr, nullptr, nullptr);
    SetFocus(field);
    // The two kinds of focus part here: among the nodes it moves from the view to the window,
    // while the native focus stays in the field so that typing goes there.
    EXPECT_TRUE(window.UI_HasKeyboardFocus(true));
    EXPECT_EQ(GetFocus(), field);
}

TEST_F(OS_WindowTest, FlicksHaveFourDirections)
{
    struct {
        WPARAM direction;
        GestureEvent::SwipeDirection swipe;
    } const cases[] = {
        {0, GestureEvent::kSwipeRight},
        {1, GestureEvent::kSwipeRight}, // up and to the right
        {2, GestureEvent::kSwipeUp},
        {4, GestureEvent::kSwipeLeft},
        {6, GestureEvent::kSwipeDown},
    };
    for (auto const& c : cases) {
        // The direction takes the three bits from the fifth on, hence the shift. It counts in
        // eighths of a turn from the right, and the slanting 1 has to fold into one of the four
        // directions, here to the right.
        SendMessageW(
            window.GetPlatformWindow(), WM_TABLET_FLICK, c.direction << 5, MAKELPARAM(120, 130));
        // Only the end of the line is compared, since the amounts before it say nothing about the
        // direction.
        EXPECT_THAT(PopHeard(),
            ElementsAre(::testing::EndsWith(" swipe " + std::to_string(c.swipe) + " at 10,20")))
            << c.direction;
    }
}

TEST_F(OS_WindowTest, TurnsGesturesIntoSteps)
{
    auto const send = [&](DWORD id, DWORD flags, ULONGLONG amount, short x) {
        GESTUREINFO gesture = {};
        gesture.dwID = id;
        gesture.dwFlags = flags;
        gesture.ullArguments = amount;
        gesture.ptsLocation = {x, 130};
        desk.Gesture(window.GetPlatformWindow(), gesture);
    };
    // The beginning of a gesture makes no line. The zoom of 100 becomes the base, and 150 / 100 -
    // 1 gives the step 0.5. The pan compares with the place where it began, so going from 120 to
    // 125 scrolls by -5, against the finger.
    send(GID_ZOOM, GF_BEGIN, 0, 120);
    send(GID_ZOOM, 0, 100, 120); // nothing to compare with
    send(GID_ZOOM, 0, 150, 120);
    send(GID_PAN, GF_BEGIN, 0, 120);
    send(GID_PAN, 0, 0, 125);
    EXPECT_THAT(PopHeard(),
        ElementsAre("gesture 8 zoom 0.5 turn 0 scroll 0,0 at 10,20",
            "gesture 10 zoom 0 turn 0 scroll -5,0 at 15,20"));
}

TEST_F(OS_WindowTest, FingersAreTheMouseWhereNoOneAskedForTouches)
{
    using Phase = platform::Desktop::Event::TouchPhase;
    desk.Touch(Phase::Down, {120, 130});
    desk.Touch(Phase::Up, {120, 130});
    // The view gets no touch event but a press and a release of button 1, which still tell that a
    // finger made them.
    EXPECT_THAT(
        PopHeard(), ElementsAre("down 1 x1 by touch at 10,20", "up 1 x1 by touch at 10,20"));
}

TEST_F(OS_WindowTest, TouchesOfAnotherThreadWaitInTheQueue)
{
    MultiTouchEvent const touch(
        TouchEvent(PointerEvent::kActionDown, {120, 130}, Flags<unsigned char>(), {}, 1, true,
            false, false, PointerEvent::kSubTypeTouch),
        {});
    // The join ends the other thread before the list is checked. An empty list thus shows that the
    // touch was left for the window's own thread, which picks it up in desk.Run.
    std::thread([&] { OS_Window::DispatchTouchEventToNode(touch, view); }).join();
    EXPECT_THAT(heard, IsEmpty());
    desk.Run();
    EXPECT_THAT(PopHeard(), ElementsAre(" at 10,20"));
}

// As tutorials, tests and remote controls do
TEST_F(OS_WindowTest, APressThatAProgramSendsHoldsTheMouse)
{
    boost::intrusive_ptr<InputCapture> drag;
    // The drag begins inside the handling of the press, as it does in real views, and the capture
    // must be in place at once.
    view->UI_AddCustomPointerEventFunction(
        Callback([&](UI_Node*, PointerEvent const& event, bool&) {
            if (event.GetAction() == PointerEvent::kActionDown) {
                drag = new InputCapture(view, *MouseEvent::GetMouseEventForPointerEvent(&event));
                manager.BeginInputCapture(drag);
                EXPECT_EQ(manager.GetInputCapture(), drag);
            }
            return false;
        }));
    // No button of the desk is held at this time. The capture must go by the message and live
    // until the release is sent. Here the position counts from the window's corner, so 20,30 is
    // 10,20 in the view.
    SendMessageW(window.GetPlatformWindow(), WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(20, 30));
    EXPECT_TRUE(drag);
    SendMessageW(window.GetPlatformWindow(), WM_LBUTTONUP, 0, MAKELPARAM(20, 30));
    EXPECT_FALSE(manager.HasCapture());
}

TEST_F(OS_WindowTest, MayCloseInItsOwnClick)
{
    boost::intrusive_ptr<TestWindow> closing;
    struct {
        char const* name;
        std::function<void()> close;
    } const cases[] = {
        {"let go", [&] { closing = nullptr; }},
        {"by message", [&] { SendMessageW(closing->GetPlatformWindow(), WM_CLOSE, 0, 0); }},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        closing = new TestWindow({600, 100, 100, 100});
        closing->UI_Show(true);
        // Kept beforehand, because the pointer may be null after the click.
        HWND const native = closing->GetPlatformWindow();
        Add<InputView>(*closing, {0, 0, 100, 100}, heard)->onInput = c.close;
        desk.Click({610, 110});
        // The window closes on the press, so nobody is left to hear the release.
        EXPECT_THAT(PopHeard(), ElementsAre("down 1 x1 at 10,10"));
        EXPECT_FALSE(IsWindow(native));
        // Both cases click at the same point, and without the pause the second would be heard as
        // x2.
        desk.Advance(1000);
    }
}

TEST_F(OS_WindowTest, ClosesWhenItsContainerLetsItGo)
{
    struct Keeper : TestWindow {
        // While keeps is set, the base class is not even asked and the child has to stay.
        bool ChildRequestRemove(boost::intrusive_ptr<UI_Node> node) override
        {
            return !keeps && TestWindow::ChildRequestRemove(node);
        }
        bool keeps = true;
    };
    struct FocusedView : UI_SubView {
        FocusedView() { UI_SetWantsKeyboardFocus(true); }
        void UI_FocusChanged(FocusChangeReason reason) override
        {
            UI_SubView::UI_FocusChanged(reason);
            if (onFocusChanged)
                onFocusChanged();
        }
        std::function<void()> onFocusChanged;
    };
    Keeper keeper;
    keeper.UI_Show(true);
    // Tells whether closing destroyed the native window. The handle is read first, since it can no
    // longer be asked of the child afterwards.
    auto const close = [](OS_Window& child) {
        HWND const native = child.GetPlatformWindow();
        SendMessageW(native, WM_CLOSE, 0, 0);
        return !IsWindow(native);
    };

    boost::intrusive_ptr<TestWindow> child(new TestWindow);
    keeper.ChildPushBack(child);
    child->UI_Show(true);
    auto const kept = Add<FocusedView>(*child, {0, 0, 10, 10});
    kept->UI_GainKeyboardFocus(kFocusRestored);
    // A refused close must leave everything as it was, including the focus, which may not be given
    // up before the container has agreed.
    EXPECT_FALSE(close(*child));
    EXPECT_TRUE(kept->UI_HasKeyboardFocus(true)) << "people go on there";
    keeper.keeps = false;
    EXPECT_TRUE(close(*child));
    EXPECT_EQ(keeper.ChildSize(), 0u);

    // It may be gone from there as soon as it loses the focus.
    child = new TestWindow;
    keeper.ChildPushBack(child);
    child->UI_Show(true);
    auto const focused = Add<FocusedView>(*child, {0, 0, 10, 10});
    focused->UI_GainKeyboardFocus(kFocusRestored);
    // The removal now happens in the middle of closing, so the child is no longer in the keeper
    // when the close goes on. The test's pointer keeps the object alive through it.
    focused->onFocusChanged = [&] { keeper.ChildRemove(child); };
    EXPECT_TRUE(close(*child));
}

TEST_F(OS_WindowTest, IgnoresMessagesThatOthersMadeUp)
{
    HWND const native = window.GetPlatformWindow();
    CREATESTRUCTW creation = {};
    // Points at the structure itself and not at a window object, so a late WM_NCCREATE must not
    // replace what the native window already belongs to.
    creation.lpCreateParams = &creation;
    SendMessageW(native, WM_NCCREATE, 0, reinterpret_cast<LPARAM>(&creation));
    for (UINT const message : {UINT{WM_TIMER}, 0x9000u, UINT{WM_TOUCH}, UINT{WM_GESTURE}})
        SendMessageW(native, message, 0x1234, 0x5678);
    EXPECT_THAT(heard, IsEmpty());

    // Not even the address of a running timer starts it.
    struct TickingWindow : TestWindow {
        using OS_Window::UI_GetTimerManager;
        bool UI_DoTimerNotify(Long32) override { return ++ticks > 0; }
        int ticks = 0;
    };
    TickingWindow ticking;
    auto* const timer = ticking.UI_GetTimerManager(false)->CreateTimer(&ticking, 7, 1);
    // The address is that of a real timer, but its time has not come, so the message may not make
    // it tick. One tick follows when the clock has really moved on past its interval.
    SendMessageW(ticking.GetPlatformWindow(), WM_TIMER, reinterpret_cast<WPARAM>(timer), 0);
    EXPECT_EQ(ticking.ticks, 0);
    desk.Advance(1100);
    EXPECT_EQ(ticking.ticks, 1);
}

TEST_F(OS_WindowTest, AClickActivatesUnlessThatIsSuspended)
{
    TestWindow other({600, 100, 100, 100});
    other.UI_Show(true);
    Add<InputView>(other, {0, 0, 100, 100}, heard);
    {
        // Holds until the end of the block. The click inside it must neither activate the other
        // window nor reach the view as a press.
        UI_NodeManager::SuspendOSMouseActivates const suspended(&manager, nullptr);
        desk.Click({610, 110});
        EXPECT_EQ(GetActiveWindow(), window.GetPlatformWindow());
        EXPECT_THAT(heard, ::testing::Not(::testing::Contains("down 1 x1 at 10,10")));
    }
    // Clears whatever was heard meanwhile, and the pause makes the next click a first one again.
    PopHeard();
    desk.Advance(1000);
    desk.Click({610, 110});
    EXPECT_EQ(GetActiveWindow(), other.GetPlatformWindow());
    EXPECT_THAT(PopHeard(), ElementsAre("down 1 x1 at 10,10", "up 1 x1 at 10,10"));
}

TEST_F(OS_WindowTest, NodesChooseTheCursorUnlessAModalWindowIsOpen)
{
    struct CrossView : UI_SubView {
        bool UI_DoCursor(UI_Node*, PointT<float> const&, Flags<unsigned char>) override
        {
            SetCursor(LoadCursorW(nullptr, IDC_CROSS));
            return true;
        }
    };
    HCURSOR const arrow = LoadCursorW(nullptr, IDC_ARROW);
    HCURSOR const cross = LoadCursorW(nullptr, IDC_CROSS);
    // On the screen this view covers 400 to 450 across, so 410 lies in it and 480 beside it.
    Add<CrossView>(window, {300, 0, 50, 50});
    desk.MoveTo({410, 110});
    EXPECT_EQ(GetCursor(), cross);
    desk.MoveTo({480, 110});
    EXPECT_EQ(GetCursor(), arrow);

    TestWindow modal({600, 100, 100, 100});
    // For as long as this object lives, other windows are blocked. The pointer returns to a place
    // that gave a cross before, and the view may not be asked now.
    UI_NodeManager::SetModalWindow const running(&manager, &modal);
    desk.MoveTo({410, 110});
    EXPECT_EQ(GetCursor(), arrow);
}

TEST_F(OS_WindowTest, ClicksPassThroughATranslucentWindow)
{
    struct {
        float opacity;
        bool clickThrough;
    } const cases[] = {{0.5f, true}, {1.5f, true}, {1, false}, {-1, false}}; // two are no opacities
    for (auto const& c : cases) {
        window.UI_SetOpacity(c.opacity);
        LONG const style = GetWindowLongW(window.GetPlatformWindow(), GWL_EXSTYLE);
        EXPECT_EQ((style & WS_EX_LAYERED) != 0, c.clickThrough) << c.opacity;
        EXPECT_EQ((style & WS_EX_TRANSPARENT) != 0, c.clickThrough) << c.opacity;
    }
}

TEST_F(OS_WindowTest, HearsOfNewSizesOnly)
{
    struct SizedWindow : TestWindow {
        void UI_SizeChanged(RectT<float> const& bounds) override
        {
            TestWindow::UI_SizeChanged(bounds);
            sizes.push_back(bounds.GetSize());
        }
        std::vector<PointT<float>> sizes;
    };
    SizedWindow sized;
    sized.UI_Show(true);
    // Showing the window may report sizes of its own, which are not in question here.
    sized.sizes.clear();
    HWND const native = sized.GetPlatformWindow();

    SendMessageW(native, WM_SYSCOMMAND, SC_MINIMIZE, 0);
    EXPECT_TRUE(sized.UI_IsMinimized());
    sized.UI_Minimize(false);
    // Neither shrinking to the task bar nor coming back changes the size that the content has, so
    // no report may come.
    EXPECT_THAT(sized.sizes, IsEmpty());

    ShowWindow(native, SW_SHOWMAXIMIZED);
    sized.sizes.clear();
    RectT<Long32> const frame(10, 20, 300, 200);
    // Setting a frame ends the maximized state. The one size reported is the final 300 by 200,
    // with nothing in between.
    sized.UI_SetGlobalStructureRect(frame);
    EXPECT_FALSE(IsZoomed(native));
    EXPECT_EQ(sized.UI_GetGlobalStructureRect(), frame);
    EXPECT_THAT(sized.sizes, ElementsAre(PointT<float>(300, 200)));
}

TEST_F(OS_WindowTest, KeepsToItsLimitsWhileItIsResized)
{
    struct LimitedWindow : OS_Window {
        LimitedWindow()
        {
            UI_CreateWindow(L"", nullptr, {100, 100, 300, 300}, WS_CAPTION | WS_THICKFRAME, 0);
        }
        PointT<Long32> UI_HandleConstrainDuringLiveResize(PointT<Long32> size) override
        {
            return {std::max<Long32>(size.x, 200), std::max<Long32>(size.y, 100)};
        }
    };
    LimitedWindow limited;
    auto const drag = [&](WPARAM edge) {
        // The proposed frame runs from 100,100 to 110,120 and is too small both ways, so each drag
        // has to enlarge it.
        RECT rect = {100, 100, 110, 120};
        SendMessageW(limited.GetPlatformWindow(), WM_SIZING, edge, reinterpret_cast<LPARAM>(&rect));
        return utility::WINtoZYL(rect);
    };
    EXPECT_EQ(drag(WMSZ_BOTTOMRIGHT), RectT<Long32>(100, 100, 200, 100));
    // The edge opposite to the dragged one stays. From the top left, the right edge 110 and the
    // bottom 120 are kept, so the corner goes to 110 - 200 = -90 and 120 - 100 = 20.
    EXPECT_EQ(drag(WMSZ_TOPLEFT), RectT<Long32>(-90, 20, 200, 100));
    EXPECT_EQ(drag(WMSZ_TOPRIGHT), RectT<Long32>(100, 20, 200, 100));
    // The left edge alone says nothing about the height, so the top stays at 100 and the frame
    // grows downwards.
    EXPECT_EQ(drag(WMSZ_LEFT), RectT<Long32>(-90, 100, 200, 100));

    limited.UI_SetLiveResizeConstrainsClientArea(true);
    PointT<Long32> const chrome = limited.UI_GetWindowChromeSize();
    EXPECT_GT(chrome.y, 0);
    // The limits now apply to the content, so the frame comes out larger than 200 by 100 by its
    // title and borders.
    EXPECT_EQ(drag(WMSZ_BOTTOMRIGHT).GetSize(), chrome + PointT<Long32>(200, 100));
}

TEST_F(OS_WindowTest, PaintsWhatWasInvalidatedAndNothingBeside)
{
    struct ColoredView : UI_SubView {
        void UI_Draw(drawbot::Drawbot* drawbot) const override
        {
            drawbot->GetSurface()->PaintRect(color, UI_GetLocalRectF(false));
            if (throws)
                throw std::runtime_error("cannot draw");
        }
        drawbot::ColorRGBA color{1, 0, 0, 1};
        bool throws = false;
    };
    constexpr unsigned kRed = 0xFFFF0000;
    constexpr unsigned kGreen = 0xFF00FF00;

    PaintedWindow painted({600, 100, 100, 100});
    auto const colored = Add<ColoredView>(painted, {0, 0, 100, 100});
    painted.UI_Show(true);
    HWND const native = painted.GetPlatformWindow();
    EXPECT_EQ(desk.GetScreenshot(native).At(50, 50), kRed);

    colored->color = {0, 1, 0, 1};
    // Covers the pixels 10 to 29. The view fills its whole area with green, so the red at 9 and 30
    // shows that painting was clipped to this part.
    RectT<Long32> const part(10, 10, 20, 20);
    colored->UI_Invalidate(&part, Flags<ULong32>());
    auto const shot = desk.GetScreenshot(native);
    EXPECT_EQ(shot.At(10, 10), kGreen);
    EXPECT_EQ(shot.At(29, 29), kGreen);
    EXPECT_EQ(shot.At(9, 10), kRed);
    EXPECT_EQ(shot.At(30, 29), kRed);

    // The exception must not leave the paint handling. The red that is expected afterwards proves
    // that the window can still paint, as the failed attempt had painted green.
    colored->throws = true;
    painted.UI_InvalidateAll();
    desk.Run();
    colored->throws = false;
    colored->color = {1, 0, 0, 1};
    painted.UI_InvalidateAll();
    EXPECT_EQ(desk.GetScreenshot(native).At(10, 10), kRed);

    // Into the picture of someone else, whatever waits to be painted
    BITMAPINFO info = {};
    // The negative height puts the top row first, so the last of the 100 * 100 pixels is the one
    // at the bottom right. Red there means that the whole picture was filled.
    info.bmiHeader = {sizeof info.bmiHeader, 100, -100, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
    void* pixels = nullptr;
    HDC const dc = CreateCompatibleDC(nullptr);
    HBITMAP const bitmap = CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &pixels, nullptr, 0);
    HGDIOBJ const previous = SelectObject(dc, bitmap);
    SendMessageW(native, WM_PRINTCLIENT, reinterpret_cast<WPARAM>(dc), 0);
    EXPECT_EQ(static_cast<unsigned*>(pixels)[100 * 100 - 1], kRed);
    // A bitmap cannot be deleted while it is selected into a device context, so the previous one
    // goes back first.
    SelectObject(dc, previous);
    DeleteObject(bitmap);
    DeleteDC(dc);
}

TEST_F(OS_WindowTest, PaintsOnWhatASupplierOfTheHostsMakes)
{
    struct HostWindow : PaintedWindow {
        drawbot::SupplierInterface const* UI_GetDrawSupplier() const override { return &supplier; }
        void UI_Draw(drawbot::Drawbot* drawbot) const override
        {
            // The comparison gives the index: 1 counts calls with a surface of this window's
            // supplier, 0 those with another kind. The expected 0 and 2 are one paint by the desk
            // and one by WM_PRINTCLIENT.
            ++paints[dynamic_cast<drawbot::RecordingSurface*>(drawbot->GetSurface()) != nullptr];
        }
        drawbot::RecordingSupplier supplier;
        mutable int paints[2] = {};
    } own;
    own.UI_Show(true);
    desk.Run();
    HDC const dc = GetDC(own.GetPlatformWindow());
    SendMessageW(own.GetPlatformWindow(), WM_PRINTCLIENT, reinterpret_cast<WPARAM>(dc), 0);
    ReleaseDC(own.GetPlatformWindow(), dc);
    EXPECT_THAT(own.paints, ElementsAre(0, 2));

    struct EarlyWindow : PaintedWindow {
        // Without a supplier there is nothing to draw on, so UI_Draw must not be called at all.
        drawbot::SupplierInterface const* UI_GetDrawSupplier() const override { return nullptr; }
        void UI_Draw(drawbot::Drawbot*) const override { ADD_FAILURE(); }
    } early; // before the host has made one
    early.UI_Show(true);
    desk.Run();
}

TEST_F(OS_WindowTest, FlashesWhatItPaintsForWhoeverLooksForNeedlessPainting)
{
    struct EmptyWindow : PaintedWindow {
        // Paints nothing, so any green that appears comes from the flash.
        void UI_Draw(drawbot::Drawbot*) const override { }
    };
    EmptyWindow empty;
    empty.UI_Show(true);
    HWND const native = empty.GetPlatformWindow();
    EXPECT_NE(desk.GetScreenshot(native).At(15, 15), 0xFF00FF00u);
    drawbot::SetRedrawDebugFlashDelay(1);
    RectT<Long32> const part(10, 10, 20, 20);
    empty.UI_Invalidate(&part, Flags<ULong32>());
    auto const shot = desk.GetScreenshot(native);
    // The delay belongs to no single window, so it is reset before the checks and later tests
    // paint without a flash.
    drawbot::SetRedrawDebugFlashDelay(0);
    EXPECT_EQ(shot.At(15, 15), 0xFF00FF00u);
    EXPECT_NE(shot.At(5, 5), 0xFF00FF00u);
}

// Such as a film, and its time code in the other corner
TEST_F(OS_WindowTest, PaintsNothingBetweenChangesFarApart)
{
    class Counter : public UI_SubView {
    public:
        void UI_Draw(drawbot::Drawbot* drawbot) const override
        {
            ++painted;
            UI_SubView::UI_Draw(drawbot);
        }
        mutable int painted = 0;
    };
    PaintedWindow painted({600, 100, 300, 300});
    auto const panel = Add<Counter>(painted, {0, 0, 300, 300});
    auto const film = Add<Counter>(*panel, {0, 0, 100, 100});
    auto const list = Add<Counter>(*panel, {100, 0, 100, 200});
    auto const row = Add<Counter>(*list, {0, 0, 100, 20});
    auto const time = Add<Counter>(*panel, {200, 200, 60, 20});
    painted.UI_Show(true);
    desk.Run();
    auto const views = {panel, film, list, row, time};
    std::vector<int> counts;
    // Showing the window has painted all of them, so counting starts anew.
    for (auto const& each : views)
        each->painted = 0;
    // The two changed areas lie in opposite corners. One rectangle around both would run from 0,0
    // to 260,220 and take in the list and its row, which must stay at 0. The panel lies under both
    // areas and still paints only once.
    film->UI_InvalidateAll();
    time->UI_InvalidateAll();
    desk.Run();
    for (auto const& each : views)
        counts.push_back(each->painted);
    EXPECT_THAT(counts, ElementsAre(1, 1, 0, 0, 1));
}

TEST_F(OS_WindowTest, PaintsOnlyTheSegmentsThatNeedIt)
{
    struct SegmentedWindow : PaintedWindow {
        void UI_GetDrawSegments(std::vector<RectT<Long32>>& segments) const override
        {
            // The middle segment has no width and must never lead to a call of UI_Draw.
            segments = {{0, 0, 50, 100}, {50, 0, 0, 100}, {50, 0, 50, 100}};
        }
        void UI_Draw(drawbot::Drawbot* drawbot) const override
        {
            drawn.push_back(drawbot->GetSurface()->GetClipBounds());
        }
        mutable std::vector<RectT<Long32>> drawn;
    };
    SegmentedWindow segmented;
    segmented.UI_Show(true);
    desk.Run();
    segmented.drawn.clear();

    RectT<Long32> const inTheSecond(60, 10, 20, 20);
    RectT<Long32> const inBoth(40, 10, 20, 20);
    segmented.UI_Invalidate(&inTheSecond, Flags<ULong32>());
    // With this flag the paint happens within the call. Without it, as below, the part keeps
    // waiting until the desk runs.
    segmented.UI_UpdateNow(Flags<ULong32>(UI_Node::kUpdateWindowNow));
    EXPECT_THAT(segmented.drawn, ElementsAre(inTheSecond));
    segmented.drawn.clear();
    segmented.UI_Invalidate(&inBoth, Flags<ULong32>());
    segmented.UI_UpdateNow(Flags<ULong32>());
    EXPECT_THAT(segmented.drawn, IsEmpty());
    desk.Run();
    // The part from 40 to 60 crosses the border at 50, so it is drawn in two calls, each clipped
    // to its own segment.
    EXPECT_THAT(
        segmented.drawn, ElementsAre(RectT<Long32>(40, 10, 10, 20), RectT<Long32>(50, 10, 10, 20)));
}

TEST_F(OS_WindowTest, ItsFrameGoesOnTheGroundOfItsTheme)
{
    struct FramedWindow : OS_Window {
        FramedWindow() { UI_CreateWindow(L"MMM", nullptr, {0, 0, 200, 100}, WS_CAPTION, 0); }
        bool UI_SupportsDrawbot() const override { return true; }
    } framed;
    framed.UI_Show(true);
    auto const look = [&] { // the ground, and whether the title is lighter
        framed.UI_InvalidateAll();
        auto const picture = desk.GetScreenshot(framed.GetPlatformWindow());
        auto const ground = picture.At(190, 15) & 0xFFFFFF;
        int difference = 0;
        // Searches the row through the title for the pixel that differs most from the ground in
        // blue. The sign of that difference tells whether the text is lighter or darker.
        for (int x = 12; x < 40; ++x) {
            int const here = int(picture.At(x, 15) & 0xFF) - int(ground & 0xFF);
            if (std::abs(here) > std::abs(difference))
                difference = here;
        }
        return std::pair(ground, difference > 0);
    };
    auto const before = look();
    EXPECT_EQ(before, std::pair(0xD9D9D9u, false));

    framed.SetCustomThemeColor(kColorWindow, {0.8f, 0.6f, 0.4f, 1});
    // The parts 0.8, 0.6 and 0.4 of 255 are 204, 153 and 102, which is 0xCC9966. On this light
    // ground the title has to be dark.
    EXPECT_EQ(look(), std::pair(0xCC9966u, false));
    // The theme is shared by all windows, so its text color is kept here and put back at the end.
    drawbot::ColorRGBA const textOfLabels = Theme::Get().GetColor(kColorText);
    Theme::Get().SetColor(kColorText, {1, 1, 1, 1});
    framed.SetCustomThemeColor(kColorWindow, {0.2f, 0.2f, 0.4f, 1});
    EXPECT_EQ(look(), std::pair(0x333366u, true));

    // Hosts that paint dark grounds of their own may set none.
    framed.ClearCustomThemeColor(kColorWindow);
    // With no ground set, the light text of the theme is the only hint, and the frame turns dark
    // to match it.
    EXPECT_EQ(look(), std::pair(0x24272Bu, true));

    Theme::Get().SetColor(kColorText, textOfLabels);
    EXPECT_EQ(look(), before);
}

TEST_F(OS_WindowTest, PanelsDoNotFightForTheFrameOfAWindowOfTheHosts)
{
    // Declared before the panels and so destroyed after them, which lets their native windows go
    // while their parent still exists.
    utility::ScDestroyWindow const hosts(CreateWindowExW(0, L"#32770", L"", WS_CAPTION | WS_VISIBLE,
        0, 0, 200, 100, nullptr, nullptr, nullptr, nullptr));
    struct Panel : OS_Window {
        Panel(HWND parent, int x, drawbot::ColorRGBA const& ground)
        {
            UI_CreateWindow(L"", parent, {x, 0, 50, 50}, WS_CHILD, 0);
            // One panel asks for red and the other for blue. If either were applied to the frame
            // of the window around them, the two would keep overwriting each other.
            SetCustomThemeColor(kColorWindow, ground);
            UI_Show(true);
        }
        bool UI_SupportsDrawbot() const override { return true; }
    };
    Panel left(hosts.Get(), 0, {1, 0, 0, 1});
    Panel right(hosts.Get(), 50, {0, 0, 1, 1});
    for (Panel* const painted : {&left, &right}) {
        painted->UI_InvalidateAll();
        // The pixel lies in the title bar of the outer window, which has to keep its light gray
        // whichever panel has just painted.
        EXPECT_EQ(desk.GetScreenshot(hosts.Get()).At(190, 15) & 0xFFFFFF, 0xD9D9D9u);
    }
}

} // namespace zylui::ui
