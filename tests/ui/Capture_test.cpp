/*
 * Checks how the node manager begins, feeds and ends captures of the mouse, of fingers and of
 * gestures. The capture classes write what happens to them into the fixture's `heard` list; a test
 * drives a simulated desktop and compares the lines, in order, with what PopHeard returns. Input
 * goes from `desk` through the window and `manager` to the capture and shows up as a line such as
 * "drag mouse 10,10". The view starts at 150,150 on the screen, so a pointer at 160,160 is at
 * 10,10 in it. PopHeard also empties the list, so a call whose result is dropped cuts off the
 * set-up.
 */
#include "support/NodeTest.h"
#include "zylui/resources/OS_ResourceManager.h"
#include "zylui/ui/GestureCapture.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/TouchCapture.h"

#include <gmock/gmock.h>

#include <functional>
#include <sstream>
#include <stdexcept>

namespace zylui::ui {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

std::string Describe(std::string const& what, PointerEvent const& event)
{
    // A stream writes whole floats without decimals, so 10.0 and -50.0 become "10,-50" and the
    // tests can compare plain text.
    std::ostringstream text;
    text << what << ' ' << event.GetPosition().x << ',' << event.GetPosition().y;
    return text.str();
}

// The second, empty pair of braces means that no other fingers come with this one.
MultiTouchEvent MakeTouch(PointerEvent::Action action, int touchID, PointT<float> const& position)
{
    return {TouchEvent(action, position, Flags<unsigned char>(), {}, touchID, false, false, false,
                PointerEvent::kSubTypeTouch),
        {}};
}

// Puts a log and hooks around the capture class given as Base. The hooks are empty by default and
// may be set after the capture has begun, since Begin does not call one.
template <class Base> class HeardCapture : public Base {
public:
    // `more` carries what a Base needs beyond node and event: CaptureTouch passes the finger's
    // number, the other helpers nothing. `heard` is kept by reference, so the list has to outlive
    // the capture.
    template <class Event, class... More>
    HeardCapture(std::string name, std::vector<std::string>& heard, UI_Node* node,
        Event const& event, More... more)
        : Base(node, event, more...)
        , mName(std::move(name))
        , mHeard(heard)
    {
    }

    void Begin() override { Write("begins"); }
    void Cancel() override
    {
        // The hook runs ahead of the base, so one that throws keeps Base::Cancel from being
        // reached.
        if (atCancel)
            atCancel();
        Base::Cancel();
    }
    void End() override
    {
        // Written before the hook runs, so the line stays even if the hook throws, and it precedes
        // the lines of a capture that the hook begins. `this->` is needed because Base is a
        // template parameter.
        Write(this->HasBeenCancelled() ? "ends cancelled" : "ends");
        if (atEnd)
            atEnd();
    }
    // Returning false leaves the key unused. That is why Esc still cancels after "key" was
    // written.
    bool DoKeyboardEvent(KeyboardEvent const&) override
    {
        Write("key");
        return false;
    }
    bool ShouldIgnoreKeyboardEvents() override { return ignoresKeys; }

    std::function<void()> atEvent;
    std::function<void()> atCancel;
    std::function<void()> atEnd;
    bool ignoresKeys = false;

protected:
    void Write(std::string const& what) { mHeard.push_back(mName + ' ' + what); }

private:
    std::string mName;
    std::vector<std::string>& mHeard;
};

class HeardInputCapture : public HeardCapture<InputCapture> {
public:
    using HeardCapture::HeardCapture;
    bool DoMouseEvent(MouseEvent const& event) override
    {
        // Mouse-over events are left out of the log but still reach the hook. The false returned
        // below does not end the capture: a drag hears its move and then its release.
        if (!event.IsAction(PointerEvent::kActionMouseOver))
            Write(Describe("mouse", event));
        if (atEvent)
            atEvent();
        return false;
    }
};

class HeardTouchCapture : public HeardCapture<TouchCapture> {
public:
    using HeardCapture::HeardCapture;
    bool DoTouchEvent(MultiTouchEvent const& event) override
    {
        // The lookup is by this capture's own finger and its result is dereferenced at once, so
        // the event has to contain that finger, be it as the first or among the others.
        Write(Describe("touch", *event.GetTouchEventByID(GetTouchID())));
        if (atEvent)
            atEvent();
        return true;
    }
};

class HeardGestureCapture : public HeardCapture<GestureCapture> {
public:
    using HeardCapture::HeardCapture;
    bool DoGesture(GestureEvent const& event) override
    {
        Write(Describe("gesture", event));
        if (atEvent)
            atEvent();
        // False ends a gesture capture, so it goes on through rotations and stops at the gesture's
        // end.
        return event.GetAction() != PointerEvent::kActionGestureEnd;
    }
};

class CaptureTest : public NodeTest {
protected:
    CaptureTest()
    {
        // Key presses from `desk` go to the active window, so it is shown and activated before a
        // test begins.
        window.UI_Show(true);
        view->UI_SetWantsKeyboardFocus(true);
        window.UI_Activate();
    }

    // The capture starts from a made-up press, whatever the state of the desktop's button. A test
    // that wants a release to end it has to call desk.Hold itself. The pointer returned keeps the
    // capture alive for a test that holds on to it, also after the manager has dropped it.
    boost::intrusive_ptr<HeardInputCapture> Capture(std::string const& name, UI_Node* node)
    {
        boost::intrusive_ptr<HeardInputCapture> const capture(
            new HeardInputCapture(name, heard, node, MakePress()));
        manager.BeginInputCapture(capture);
        return capture;
    }

    boost::intrusive_ptr<HeardTouchCapture> CaptureTouch(int finger)
    {
        boost::intrusive_ptr<HeardTouchCapture> const capture(
            new HeardTouchCapture("finger " + std::to_string(finger), heard, view.get(),
                MakeTouch(PointerEvent::kActionDown, finger, {0, 0}), finger));
        manager.BeginTouchCapture(capture);
        return capture;
    }

    boost::intrusive_ptr<HeardGestureCapture> CaptureGestures(std::string const& name)
    {
        boost::intrusive_ptr<HeardGestureCapture> const capture(
            new HeardGestureCapture(name, heard, view.get(),
                GestureEvent(PointerEvent::kActionGestureBegin, {0, 0}, Flags<unsigned char>(), {},
                    PointerEvent::kSubTypeMouse)));
        manager.BeginGestureCapture(capture);
        return capture;
    }

    // At a point 10 pixels into the view
    void Gesture(DWORD kind)
    {
        GESTUREINFO info = {};
        info.dwID = kind;
        info.ptsLocation = {160, 160};
        info.ullArguments = 1;
        desk.Gesture(window.GetPlatformWindow(), info);
    }

    // Has to stay ahead of `view`, whose initializer already adds to this window.
    TestWindow window;
    boost::intrusive_ptr<UI_SubView> view = Add(window, {50, 50, 100, 100});
};

} // namespace

TEST_F(CaptureTest, GetsTheMouseUntilItsButtonIsReleased)
{
    desk.MoveTo({160, 160});
    desk.Hold(VK_LBUTTON);
    Capture("drag", view.get());
    EXPECT_NE(GetCapture(), nullptr);
    desk.MoveTo({100, 100}); // outside the view
    desk.Release(VK_LBUTTON);
    // After the release the pointer is over the view again, yet no third mouse line follows: the
    // capture is gone.
    desk.MoveTo({160, 160});
    EXPECT_THAT(PopHeard(),
        ElementsAre("drag begins", "drag mouse -50,-50", "drag mouse -50,-50", "drag ends"));
    EXPECT_FALSE(manager.HasCapture());
    EXPECT_EQ(GetCapture(), nullptr);
}

// Such as one that lies in a window of another toolkit
TEST_F(CaptureTest, ANodeThatTakesTheMouseItsOwnWayGivesItBack)
{
    struct Guest : UI_SubView {
        void UI_SetCapture() override { hasMouse = true; }
        void UI_ReleaseCapture() override { hasMouse = false; }
        bool hasMouse = false;
    };
    auto const guest = Add<Guest>(window, {0, 0, 50, 50});
    Capture("drag", guest.get());
    EXPECT_TRUE(guest->hasMouse);
    // `guest` overrides both calls, so its flag shows that the manager takes and gives back the
    // mouse through the node and not by asking the system directly.
    manager.EndInputCapture(false);
    EXPECT_FALSE(guest->hasMouse);
}

// People scroll and type on; only Escape, say, takes back the zoom.
TEST_F(CaptureTest, OneOfTheWheelTakesTheKeysThatItUses)
{
    struct Zoom : InputCapture {
        using InputCapture::InputCapture;
        bool DoKeyboardEvent(KeyboardEvent const& event) override
        {
            // Claims Esc alone. The view's function below therefore hears 'A', whose code is 65,
            // but not 27 for Esc.
            return event.CompareCode(kKeyCodeEsc);
        }
    };
    view->UI_AddCustomKeyboardEventFunction(
        Callback([&](UI_Node*, KeyboardEvent const& event, bool& stop) {
            if (event.IsActionKeyDown())
                heard.push_back(std::to_string(event.GetOSCode()));
            return stop = true;
        }));
    view->UI_GainKeyboardFocus(kFocusRestored);
    // The press of a button is missing here: the capture starts from a turn of the wheel, so there
    // is no release to wait for.
    manager.BeginInputCapture(new Zoom(view,
        MouseEvent(PointerEvent::kActionWheel, 0, 0, {0, 0}, Flags<unsigned char>(), {}, {0, 1},
            PointerEvent::kSubTypeMouse)));
    desk.Press(VK_ESCAPE);
    desk.Press('A');
    EXPECT_THAT(PopHeard(), ElementsAre("65"));
}

TEST_F(CaptureTest, HearsItsLastMoveAlsoWhenPeopleWentOnWhileTheProgramWasBusy)
{
    desk.MoveTo({160, 160});
    desk.Hold(VK_LBUTTON);
    Capture("drag", view.get());
    // All three inputs are made in one go while the program waits in GetMessageW. The first
    // message is then dispatched by hand and the rest by desk.Run. The lines must carry the places
    // of the messages, 100 - 150 = -50, and not 10,10, where the pointer ends up.
    desk.Later([&] {
        desk.MoveTo({100, 100});
        desk.Release(VK_LBUTTON);
        desk.MoveTo({160, 160});
    });
    MSG message;
    GetMessageW(&message, nullptr, 0, 0);
    DispatchMessageW(&message);
    desk.Run();
    EXPECT_THAT(PopHeard(),
        ElementsAre("drag begins", "drag mouse -50,-50", "drag mouse -50,-50", "drag ends"));
}

TEST_F(CaptureTest, ADragOutOfTheWindowPassesToASecondOneAndEndsWithEsc)
{
    desk.MoveTo({160, 160});
    desk.Hold(VK_LBUTTON);
    Capture("first", view.get());
    desk.MoveTo({50, 700}); // outside the window
    // The old capture is cancelled before the new one begins, and the button stays down. The
    // places are still relative to the view: 900,20 on the screen gives 750,-130.
    Capture("second", view.get());
    desk.MoveTo({900, 20});
    desk.Press(VK_ESCAPE);
    // Neither this move nor the release may be heard, as Esc has ended the second capture although
    // the button was still held.
    desk.MoveTo({160, 160});
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(),
        ElementsAre("first begins", "first mouse -100,550", "first ends cancelled", "second begins",
            "second mouse 750,-130", "second key", "second ends cancelled"));
    EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(CaptureTest, EscCancels)
{
    desk.Press(VK_CAPITAL); // does not matter
    Capture("drag", view.get());
    // With Shift held, Esc does not cancel; Caps Lock, switched on above, makes no difference.
    desk.Press(VK_ESCAPE, {VK_SHIFT});
    EXPECT_TRUE(manager.HasInputCapture());
    PopHeard();
    desk.Press(VK_ESCAPE);
    EXPECT_THAT(PopHeard(), ElementsAre("drag key", "drag ends cancelled"));
}

TEST_F(CaptureTest, LetsKeysThroughWhenItIgnoresThem)
{
    view->UI_GainKeyboardFocus(kFocusRestored);
    view->UI_AddCustomKeyboardEventFunction(
        Callback([&](UI_Node*, KeyboardEvent const& event, bool& stop) {
            if (event.IsActionKeyDown())
                heard.push_back("view key");
            return stop = true;
        }));

    // With this set, Esc is neither written as "drag key" nor used to cancel. It goes on to the
    // view that has the focus.
    Capture("drag", view.get())->ignoresKeys = true;
    PopHeard();
    desk.Press(VK_ESCAPE);
    EXPECT_THAT(PopHeard(), ElementsAre("view key"));
    EXPECT_TRUE(manager.HasInputCapture());
}

TEST_F(CaptureTest, ANewOneCancelsTheOld)
{
    // The end of "first" begins another capture while "second" is on its way in. The manager has
    // to cancel that one as well before "second" may begin, so clearing the old capture just once
    // would not do.
    Capture("first", view.get())->atEnd = [&] { Capture("restarted", view.get()); };
    Capture("second", view.get());
    EXPECT_THAT(PopHeard(),
        ElementsAre("first begins", "first ends cancelled", "restarted begins",
            "restarted ends cancelled", "second begins"));
    EXPECT_EQ(manager.GetCaptureView(), &window);
    manager.EndInputCapture(false);
    EXPECT_EQ(manager.GetCaptureView(), nullptr);
}

TEST_F(CaptureTest, EndsWhateverItThrowsAndItsNodeIsHiddenAllTheSame)
{
    auto const drag = Capture("drag", view.get());
    // Both hooks throw. The one in Cancel does so before the base is called, yet End is still
    // expected to run, once, and to find the capture cancelled.
    drag->atCancel = drag->atEnd = [] { throw std::runtime_error("no end"); };
    view->UI_Show(false);
    // Hiding the node does not end the capture on the spot; that happens when the program handles
    // its messages again.
    desk.Run();
    EXPECT_THAT(PopHeard(), ElementsAre("drag begins", "drag ends cancelled"));
    EXPECT_FALSE(manager.HasCapture());
    EXPECT_EQ(manager.GetCaptureView(), nullptr);
}

// The viewport of a host had the mouse until then.
TEST_F(CaptureTest, TakesTheMouseFromAnotherWindow)
{
    TestWindow viewport({600, 100, 100, 100});
    viewport.UI_Show(true);
    viewport.UI_SetCapture();
    manager.BeginInputCapture(new InputCapture(view, MakePress()));
    EXPECT_TRUE(manager.HasInputCapture());
    // Works the other way round too: when another window takes the mouse, the capture is lost.
    viewport.UI_SetCapture();
    EXPECT_FALSE(manager.HasInputCapture());
}

TEST_F(CaptureTest, EndsOnceADialogHasTakenTheReleaseOrItsBeginFails)
{
    struct Asking : UI_SubView {
        struct Drag : InputCapture {
            using InputCapture::InputCapture;
            void Begin() override { static_cast<Asking&>(*GetNode()).atBegin(); }
        };
        bool UI_DoMouseEvent(UI_Node*, MouseEvent const& event) override
        {
            if (event.IsAction(PointerEvent::kActionDown)) {
                // Comes before the capture exists, whereas atBegin runs within its Begin. The test
                // lets the release slip by at both moments.
                ask();
                UI_NodeManager::Get()->BeginInputCapture(new Drag(this, event));
            }
            return true;
        }
        std::function<void()> ask = [] {}, atBegin = [] {};
    };
    window.UI_Show(true);
    auto const asking = Add<Asking>(window, {0, 0, 50, 50});
    desk.MoveTo({110, 110});
    desk.Hold(VK_LBUTTON);
    EXPECT_TRUE(manager.HasInputCapture());
    desk.Release(VK_LBUTTON);

    // The loop takes messages out of the queue without dispatching them, so the window never sees
    // the button go up. GetKeyState follows the messages taken so far and is negative while the
    // button is down, so the loop stops once the release has been fetched.
    auto const showDialog = [&] { // whose own windows get all messages
        desk.Later([&] { desk.Release(VK_LBUTTON); });
        MSG message;
        while (GetKeyState(VK_LBUTTON) < 0)
            GetMessageW(&message, nullptr, 0, 0);
    };
    asking->ask = showDialog;
    desk.Hold(VK_LBUTTON);
    EXPECT_FALSE(manager.HasInputCapture());

    asking->ask = [] {};
    asking->atBegin = showDialog;
    desk.Hold(VK_LBUTTON);
    EXPECT_FALSE(manager.HasInputCapture());

    // The button stays down this time, so it is the exception from Begin alone that has to leave
    // no capture behind.
    asking->atBegin = [] { throw std::runtime_error("nothing to drag"); };
    desk.Hold(VK_LBUTTON);
    EXPECT_FALSE(manager.HasInputCapture());
    desk.Release(VK_LBUTTON);
}

TEST_F(CaptureTest, OneThatBeginsAtTheReleaseOfAnotherStays)
{
    desk.MoveTo({160, 160});
    desk.Hold(VK_LBUTTON);
    // The hook runs while "first" handles the release. That release must end "first" and not the
    // capture that has just replaced it.
    Capture("first", view.get())->atEvent = [&] { Capture("second", view.get()); };
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(),
        ElementsAre("first begins", "first mouse 10,10", "first ends cancelled", "second begins"));
    EXPECT_TRUE(manager.HasInputCapture());
}

TEST_F(CaptureTest, EndsWithTheReleaseAlsoWhenListenersFail)
{
    desk.MoveTo({160, 160});
    desk.Hold(VK_LBUTTON);
    // The hook throws while the release is being handled, after the line was written. "drag ends"
    // must follow without "cancelled", as for any other release.
    Capture("drag", view.get())->atEvent = [] { throw std::runtime_error("not now"); };
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), ElementsAre("drag begins", "drag mouse 10,10", "drag ends"));
    EXPECT_FALSE(manager.HasInputCapture());
}

TEST_F(CaptureTest, HidesTheInputFromFiltersAndNodes)
{
    struct CuriousView : UI_SubView {
        bool UI_DoPreKeyboardEvent(UI_Node*, KeyboardEvent const&) override { return Hear(); }
        bool UI_DoPreMouseEvent(UI_Node*, MouseEvent const&) override { return Hear(); }
        bool UI_DoMouseEvent(UI_Node*, MouseEvent const&) override { return Hear(); }
        bool UI_DoCursor(UI_Node*, PointT<float> const&, Flags<unsigned char>) override
        {
            SetCursor(LoadCursorW(nullptr, IDC_CROSS));
            return Hear();
        }
        bool Hear()
        {
            ++heard;
            return true;
        }
        int heard = 0;
    };
    auto const curious = Add<CuriousView>(window, {200, 50, 50, 50});
    // These two register the view as a filter for as long as they live, so it would hear keys and
    // mouse events before other nodes do.
    UI_NodeManager::AddAndRemoveKeyboardEventFilterNode const keys(&manager, curious.get());
    UI_NodeManager::AddAndRemoveMouseEventFilterNode const mouse(&manager, curious.get());
    desk.MoveTo({310, 160});
    EXPECT_EQ(GetCursor(), LoadCursorW(nullptr, IDC_CROSS));

    Capture("drag", view.get());
    // The move above was heard, so the count starts anew. The next one, to 320,160, still lies
    // over this view, which covers 300 to 350 across, and would be heard without the capture.
    curious->heard = 0;
    desk.MoveTo({320, 160});
    desk.Press(VK_F4);
    EXPECT_EQ(GetCursor(), LoadCursorW(nullptr, IDC_ARROW));
    EXPECT_EQ(curious->heard, 0);
}

TEST_F(CaptureTest, OneInAnotherWindowCancelsAllOthers)
{
    TestWindow other({600, 100, 100, 100});
    auto const otherView = Add(other, {0, 0, 10, 10});
    Capture("drag", view.get());
    CaptureTouch(1);
    PopHeard();
    // The node lies in another window, and so both the drag and the finger in the first window
    // have to go before "other" begins. Within one window the two exist side by side.
    Capture("other", otherView.get());
    EXPECT_THAT(
        PopHeard(), ElementsAre("drag ends cancelled", "finger 1 ends cancelled", "other begins"));
}

TEST_F(CaptureTest, EndsAfterItCancelledItself)
{
    Capture("drag", view.get())->Cancel();
    CaptureTouch(1);
    manager.GetTouchCaptureForID(1)->Cancel();
    // Cancel only marks a capture; End comes with the next mouse move. Had it come at once, its
    // lines would be dropped here and the check below would fail.
    PopHeard();
    desk.MoveTo({160, 160});
    EXPECT_THAT(PopHeard(), ElementsAre("drag ends cancelled", "finger 1 ends cancelled"));
    EXPECT_EQ(GetCapture(), nullptr);
    EXPECT_TRUE(utility::OS_ResourceManager::IsCursorVisible());
}

// Each case is what a program may do while the user holds the mouse button.
TEST_F(CaptureTest, EndsWhenItsNodeCanNoLongerBeUsed)
{
    TestWindow other({600, 100, 100, 100});
    other.UI_Show(true);
    struct {
        char const* name;
        std::function<void(UI_SubView& panel, UI_SubView& node)> change;
        bool waitsForMouse; // or else only until the program goes on
    } const cases[] = {
        {"hidden", [](auto&, auto& node) { node.UI_Show(false); }, false},
        {"hidden with its panel", [](auto& panel, auto&) { panel.UI_Show(false); }, false},
        {"disabled", [](auto&, auto& node) { node.UI_SetDisabled(true); }, false},
        {"disabled with its panel", [](auto& panel, auto&) { panel.UI_SetDisabled(true); }, false},
        {"removed", [](auto& panel, auto& node) { panel.ChildRemove(&node); }, true},
        {"removed with its panel", [&](auto& panel, auto&) { window.ChildRemove(&panel); }, true},
    };
    // In each case the capture ends exactly once: nothing is heard right after the change, and
    // then one line comes either from desk.Run or from the mouse move. `panel` and `node` keep the
    // views alive, so a removal here does not destroy them.
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const panel = Add(window, {0, 0, 200, 200});
        auto const node = Add(*panel, {50, 50, 100, 100});
        desk.MoveTo({160, 160});
        desk.Hold(VK_LBUTTON);
        Capture("drag", node.get());
        PopHeard();

        c.change(*panel, *node);
        EXPECT_THAT(PopHeard(), IsEmpty());
        desk.Run();
        // The flag becomes a count: a case that does not wait for the mouse gives 1 line here and
        // 0 at the end, the others the reverse.
        EXPECT_EQ(PopHeard().size(), std::size_t{!c.waitsForMouse});
        desk.MoveTo({170, 160});
        EXPECT_FALSE(manager.HasCapture());
        EXPECT_EQ(GetCapture(), nullptr);
        desk.Release(VK_LBUTTON);
        EXPECT_EQ(PopHeard().size(), std::size_t{c.waitsForMouse});
    }
}

// As when an owner shows a form anew for each step of a drag in it
TEST_F(CaptureTest, GoesOnWhenItsNodeIsBackAtOnce)
{
    auto const panel = Add(window, {0, 0, 200, 200});
    boost::intrusive_ptr<UI_SubView> const overFilm(new UI_SubView); // which its host paints
    overFilm->UI_SetLocalRectF({0, 0, 200, 200});
    overFilm->UI_Show(true);
    std::function<void(UI_SubView&)> const ways[] = {
        [](auto& each) {
            each.UI_SetDisabled(true);
            each.UI_SetDisabled(false);
        },
        [](auto& each) {
            each.UI_Show(false);
            each.UI_Show(true);
        },
    };
    desk.MoveTo({160, 160});
    desk.Hold(VK_LBUTTON);
    // Runs once within a window and once under a view that is in none. The second Capture cancels
    // the first, and PopHeard drops those lines.
    for (auto const& around : {panel, overFilm}) {
        auto const node = Add(*around, {50, 50, 100, 100});
        Capture("drag", node.get());
        PopHeard();
        for (auto const& disturb : ways) {
            disturb(*around);
            disturb(*node);
            // The node is usable again by the time messages are handled, so a check made now finds
            // nothing wrong. A capture that ended at the first change would fail here.
            desk.Run();
            EXPECT_THAT(PopHeard(), IsEmpty());
            EXPECT_TRUE(manager.HasCapture());
        }
    }
}

TEST_F(CaptureTest, EndsWithTheViewsAroundItThatLieInNoWindow)
{
    boost::intrusive_ptr<UI_SubView> overFilm(new UI_SubView);
    overFilm->UI_Show(true);
    Capture("drag", Add(*overFilm, {0, 0, 100, 100}).get());
    PopHeard();
    // Lets go of the view and, with it, of the node inside. The end must come right away, as
    // neither desk.Run nor a mouse move follows.
    overFilm = nullptr;
    EXPECT_THAT(PopHeard(), ElementsAre("drag ends cancelled"));
    EXPECT_FALSE(manager.HasCapture());
}

TEST_F(CaptureTest, GoesOnWhileItsNodeMovesToAnotherWindow)
{
    TestWindow other({600, 100, 100, 100});
    other.UI_Show(true);
    desk.MoveTo({160, 160});
    desk.Hold(VK_LBUTTON);
    Capture("drag", view.get());
    // The view keeps its place 50,50 but now counts from the other window at 600,100. It thus
    // starts at 650,150 on the screen, and 660,170 gives 10,20.
    other.ChildPushBack(view);
    desk.MoveTo({660, 170});
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(),
        ElementsAre("drag begins", "drag mouse 10,20", "drag mouse 10,20", "drag ends"));
    EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(CaptureTest, EndsWithItsWindow)
{
    {
        TestWindow other({600, 100, 100, 100});
        Capture("drag", Add(other, {0, 0, 10, 10}).get());
    }
    EXPECT_THAT(PopHeard(), ElementsAre("drag begins", "drag ends cancelled"));
    EXPECT_FALSE(manager.HasCapture());

    // A press may close the window before it begins the drag.
    TestWindow closed({600, 100, 100, 100});
    auto const node = Add(closed, {0, 0, 10, 10});
    // Only the platform's window goes; `closed` and its node still exist. The capture must then
    // not begin at all, so not even "drag begins" is heard.
    DestroyWindow(closed.GetPlatformWindow());
    Capture("drag", node.get());
    EXPECT_THAT(PopHeard(), IsEmpty());
    EXPECT_FALSE(manager.HasCapture());
}

TEST_F(CaptureTest, EndsBeforeTheNodesAroundItAreGone)
{
    struct Neighbour : HeardView {
        using HeardView::HeardView;
        ~Neighbour() override { Write("neighbour gone"); }
    };
    auto panel = Add(window, {0, 0, 200, 200});
    // Added ahead of the dragged node and destroyed with the panel. Its line has to come last, so
    // that code run at the end of a drag can still use the views around it.
    panel->ChildPushBack(new Neighbour("", heard));
    Capture("drag", Add(*panel, {50, 50, 100, 100}).get());
    window.ChildRemove(panel);
    panel = nullptr;
    EXPECT_THAT(PopHeard(), ElementsAre("drag begins", "drag ends cancelled", "neighbour gone"));
}

TEST_F(CaptureTest, GetsGesturesUntilItLeavesOneUnhandled)
{
    CaptureGestures("first");
    CaptureGestures("second");
    EXPECT_THAT(PopHeard(), ElementsAre("first begins", "first ends cancelled", "second begins"));

    Gesture(GID_ROTATE);
    Gesture(GID_END);
    // The end above was answered with false and closed the capture, so this rotation must leave no
    // third line.
    Gesture(GID_ROTATE);
    EXPECT_THAT(
        PopHeard(), ElementsAre("second gesture 10,10", "second gesture 10,10", "second ends"));
    EXPECT_FALSE(manager.HasCapture());

    CaptureGestures("third");
    desk.Press(VK_ESCAPE);
    EXPECT_THAT(PopHeard(), ElementsAre("third begins", "third key", "third ends cancelled"));
}

TEST_F(CaptureTest, AGestureEndsWithoutTheDragBesideIt)
{
    Capture("drag", view.get());
    CaptureGestures("zoom");
    PopHeard();
    Gesture(GID_END);
    EXPECT_THAT(PopHeard(), ElementsAre("zoom gesture 10,10", "zoom ends"));
    // The mouse is still held for the drag, which the end of the gesture must not release. It
    // comes free when the drag ends too.
    EXPECT_EQ(GetCapture(), window.GetPlatformWindow());

    manager.EndInputCapture(false);
    EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(CaptureTest, EachFingerHasItsOwn)
{
    using Phase = platform::Desktop::Event::TouchPhase;
    // By default Windows turns touches into gestures; a registered window gets the touches
    // themselves.
    RegisterTouchWindow(window.GetPlatformWindow(), 0);
    for (int finger : {1, 2}) {
        desk.Touch(Phase::Down, {150, 150}, static_cast<DWORD>(finger));
        CaptureTouch(finger);
    }
    EXPECT_FALSE(utility::OS_ResourceManager::IsCursorVisible());
    PopHeard();

    desk.Touch(Phase::Move, {160, 170}, 1);
    desk.Touch(Phase::Up, {150, 150}, 2);
    EXPECT_THAT(
        PopHeard(), ElementsAre("finger 1 touch 10,20", "finger 2 touch 0,0", "finger 2 ends"));

    // Replaces the capture of the same finger alone. A different finger's capture would stay, as
    // the loop above shows.
    CaptureTouch(1); // again
    EXPECT_THAT(PopHeard(), ElementsAre("finger 1 ends cancelled", "finger 1 begins"));
    CaptureTouch(2);
    desk.Touch(Phase::Up, {150, 150}, 1);
    // Finger 2 is still captured, and the cursor stays hidden until the last finger's capture has
    // ended.
    EXPECT_FALSE(utility::OS_ResourceManager::IsCursorVisible());
    manager.EndActiveCaptures(false);
    EXPECT_TRUE(utility::OS_ResourceManager::IsCursorVisible());

    desk.Touch(Phase::Down, {150, 150}, 1);
    CaptureTouch(1);
    // The node is gone from the window when its finger lifts, and the cursor has to come back all
    // the same.
    window.ChildRemove(view);
    desk.Touch(Phase::Up, {150, 150}, 1);
    EXPECT_TRUE(utility::OS_ResourceManager::IsCursorVisible());
}

TEST_F(CaptureTest, FingersAndGesturesEndWhateverTheyThrow)
{
    auto const fail = [] { throw std::runtime_error("not now"); };
    RegisterTouchWindow(window.GetPlatformWindow(), 0);
    desk.Touch(platform::Desktop::Event::TouchPhase::Down, {150, 150});
    CaptureTouch(1)->atEvent = fail;
    desk.Touch(platform::Desktop::Event::TouchPhase::Up, {150, 150});
    CaptureGestures("zoom")->atEvent = fail;
    Gesture(GID_ROTATE);
    // An exception does not count as a gesture left unhandled, so the capture outlives it. It goes
    // with GID_END, although the hook throws then too.
    EXPECT_TRUE(manager.HasGestureCapture());
    Gesture(GID_END);
    EXPECT_THAT(PopHeard(),
        ElementsAre("finger 1 begins", "finger 1 touch 0,0", "finger 1 ends", "zoom begins",
            "zoom gesture 10,10", "zoom gesture 10,10", "zoom ends"));
}

TEST_F(CaptureTest, FingersOfOneNodeComeTogetherAndFreeOnesAlone)
{
    struct TouchedWindow : OS_Window {
        using OS_Window::UI_DispatchTouchEvent;
    };
    view->UI_AddCustomPointerEventFunction(
        Callback([&](UI_Node*, PointerEvent const& event, bool&) {
            heard.push_back(Describe("free finger", event));
            return false;
        }));
    CaptureTouch(1);
    CaptureTouch(3);
    PopHeard();
    TouchEvent const first = MakeTouch(PointerEvent::kActionUp, 1, {150, 150});
    TouchEvent const second = MakeTouch(PointerEvent::kActionUp, 2, {160, 170});
    TouchEvent const third = MakeTouch(PointerEvent::kActionUp, 3, {180, 180});
    // Fingers 1 and 3 are captured by one node, so DoTouchEvent is called once, on the capture of
    // finger 1, and both end since both lift. Finger 2 has no capture and reaches the view by
    // itself as a plain pointer event at 160 - 150, 170 - 150 = 10,20.
    TouchedWindow::UI_DispatchTouchEvent(MultiTouchEvent(first, {{2, second}, {3, third}}));
    EXPECT_THAT(PopHeard(),
        ElementsAre("finger 1 touch 0,0", "finger 1 ends", "finger 3 ends", "free finger 10,20"));
    EXPECT_FALSE(manager.HasCapture());
}

} // namespace zylui::ui
