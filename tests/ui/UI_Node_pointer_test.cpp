/*
 * Checks which node hears a mouse press, in what order and in whose coordinates, by clicking at
 * screen positions and reading back lines of text. The views append to one shared list that
 * PopHeard hands over and empties, so an expectation covers what came since the last one. Views
 * refuse presses unless told otherwise, which lets a press run on through filters, target and
 * parents and shows the whole path. The program's allocation functions are replaced as well, so
 * that the last test can count what message handling allocates.
 */
#include "support/NodeTest.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/MouseEvent.h"

#include <gmock/gmock.h>

#include <atomic>
#include <cstdlib>
#include <functional>
#include <new>
#include <sstream>

namespace {

// Is not reset between tests, so a reader has to compare two values. Static storage starts it at
// zero, also for allocations made while other static objects are built.
std::atomic<int> sAllocations;

} // namespace

// For the whole program, the libraries included
void* operator new(std::size_t size, std::nothrow_t const&) noexcept
{
    ++sAllocations;
    return std::malloc(size);
}

void* operator new(std::size_t size)
{
    // Goes through the nothrow form so that an allocation counts once, whichever form the caller
    // uses.
    if (void* const memory = operator new(size, std::nothrow))
        return memory;
    throw std::bad_alloc();
}

void operator delete(void* memory) noexcept
{
    std::free(memory);
}

void operator delete(void* memory, std::size_t) noexcept
{
    std::free(memory);
}

namespace zylui::ui {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

// Writes down presses and what node they are for.
class ClickView : public HeardView {
public:
    using HeardView::HeardView;

    bool UI_DoMouseEvent(UI_Node* target, MouseEvent const& event) override
    {
        if (!event.IsAction(PointerEvent::kActionDown))
            return false;
        Tell("for", target, event);
        return takesClicks;
    }
    bool UI_DoPreMouseEvent(UI_Node* target, MouseEvent const& event) override
    {
        if (event.IsAction(PointerEvent::kActionDown))
            Tell("first, for", target, event);
        return false;
    }

    bool takesClicks = false;

private:
    void Tell(char const* what, UI_Node const* target, MouseEvent const& event)
    {
        std::ostringstream text;
        // The position is written as the event carries it, which shows whose coordinates the node
        // was given. A null target, as a filtering parent gets it, becomes "anyone".
        text << UI_GetNodeID() << ' ' << what << ' ' << (target ? target->UI_GetNodeID() : "anyone")
             << ' ' << event.GetPosition().x << ',' << event.GetPosition().y;
        Write(text.str());
    }
};

class UI_NodePointerTest : public NodeTest {
protected:
    UI_NodePointerTest()
    {
        window.UI_Show(true);
        desk.Run();
    }

    boost::intrusive_ptr<ClickView> AddView(
        UI_Container& parent, RectT<float> const& frame, char const* name)
    {
        return Add<ClickView>(parent, frame, name, heard);
    }

    static UI_Node::EventFunction<MouseEvent> MakeFunction(
        std::function<bool(MouseEvent const&, bool& stop)> const& function)
    {
        return Callback(
            [=](UI_Node*, MouseEvent const& event, bool& stop) { return function(event, stop); });
    }

    TestWindow window; // at 100, 100
    // Frames are relative to the parent: a click at 135,136 on the screen is 35,36 in the window,
    // 25,26 in the panel and 5,6 in the button.
    boost::intrusive_ptr<ClickView> panel = AddView(window, {10, 10, 100, 100}, "panel");
    boost::intrusive_ptr<ClickView> button = AddView(*panel, {20, 20, 30, 30}, "button");
};

} // namespace

TEST_F(UI_NodePointerTest, ClicksRiseFromTheTopmostNodeUntilSomeoneTakesThem)
{
    desk.Click({135, 136});
    EXPECT_THAT(PopHeard(), ElementsAre("button for button 5,6", "panel for button 25,26"));
    auto const cover = AddView(*panel, {20, 20, 30, 30}, "cover");
    cover->takesClicks = true;
    desk.Click({135, 136});
    EXPECT_THAT(PopHeard(), ElementsAre("cover for cover 5,6"));
    cover->UI_Show(false);
    // A disabled button is still the target, as the panel's line shows, but is not asked itself.
    button->UI_SetDisabled(true);
    desk.Click({135, 136});
    EXPECT_THAT(PopHeard(), ElementsAre("panel for button 25,26"));
}

TEST_F(UI_NodePointerTest, ScaledNodesGetTheirOwnCoordinates)
{
    // The scale applies in the window's coordinates and moves the panel's origin too, to 20,20.
    // Window point 60,70 is thus (60 - 20) / 2, (70 - 20) / 2 = 20,25 in the panel and 0,5 in the
    // button.
    panel->UI_SetMatrix({{0, 0}, {2, 2}});
    desk.Click({160, 170}); // 60, 70 in the window
    EXPECT_THAT(PopHeard(), ElementsAre("button for button 0,5", "panel for button 20,25"));
    panel->UI_SetMatrix({{0, 0}, {0, 2}}); // scaled to nothing, which hides nothing else
    desk.Click({160, 170});
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(UI_NodePointerTest, FilteringParentsAreAskedFirst)
{
    // With this flag the panel is asked before its children, with a null target, and again in its
    // usual turn if nobody has taken the press.
    panel->UI_SetStateFlags(Flags<ULong32>(UI_Node::kStateFiltersChildren));
    desk.Click({135, 136});
    EXPECT_THAT(PopHeard(),
        ElementsAre("panel for anyone 25,26", "button for button 5,6", "panel for button 25,26"));
    panel->takesClicks = true;
    desk.Click({135, 136});
    EXPECT_THAT(PopHeard(), ElementsAre("panel for anyone 25,26"));
}

TEST_F(UI_NodePointerTest, RegisteredFiltersComeBeforeTheTarget)
{
    // Registered for as long as this object lives. The filter added last is asked first, wherever
    // it lies itself, and gets the position in the target's coordinates: other is at 200,0 and
    // still hears 5,6.
    UI_NodeManager::AddAndRemoveMouseEventFilterNode const first(&manager, panel.get());
    {
        auto const other = AddView(window, {200, 0, 10, 10}, "other");
        UI_NodeManager::AddAndRemoveMouseEventFilterNode const second(&manager, other.get());
        button->UI_SetDisabled(true);
        desk.Click({135, 136});
        EXPECT_THAT(PopHeard(),
            ElementsAre("other first, for button 5,6", "panel first, for button 5,6",
                "panel for button 25,26"));
        window.ChildRemove(other);
    }
    button->takesClicks = true;
    button->UI_SetDisabled(false);
    desk.Click({135, 136});
    EXPECT_THAT(PopHeard(), ElementsAre("panel first, for button 5,6", "button for button 5,6"));
}

// As when the press ends the editing of a field, and its owner closes the window for that
TEST_F(UI_NodePointerTest, APressIsForNobodyInAWindowThatAFilterCloses)
{
    UI_NodeManager::AddAndRemoveMouseEventFilterNode const filter(&manager, panel.get());
    // The function below refers to this variable, so the same filter can first hide the window and
    // then destroy it. It refuses the press both times, so the missing button line is due to the
    // closed window.
    std::function<void()> close = [&] { window.UI_Show(false); };
    panel->UI_AddCustomPreMouseEventFunction(MakeFunction([&](MouseEvent const& event, bool&) {
        if (event.IsAction(PointerEvent::kActionDown))
            close();
        return false;
    }));
    desk.Click({135, 136});
    EXPECT_THAT(PopHeard(), ElementsAre("panel first, for button 5,6")) << "hidden";
    window.UI_Show(true);
    close = [&] { DestroyWindow(window.GetPlatformWindow()); };
    desk.Click({135, 136});
    EXPECT_THAT(PopHeard(), ElementsAre("panel first, for button 5,6")) << "destroyed";
}

TEST_F(UI_NodePointerTest, AFunctionsAnswerCountsWhenItStops)
{
    bool stops = false;
    auto const function = MakeFunction([&](MouseEvent const& event, bool& stop) {
        stop = stops && event.IsAction(PointerEvent::kActionDown);
        // While stop is false, the answer true is ignored and the button is asked as usual. With
        // stop set the answer is false: the button's own method is passed over and the panel gets
        // the press.
        return !stop;
    });
    button->UI_AddCustomMouseEventFunction(function);
    button->takesClicks = true;
    desk.Click({135, 136});
    EXPECT_THAT(PopHeard(), ElementsAre("button for button 5,6"));
    stops = true;
    desk.Click({135, 136});
    EXPECT_THAT(PopHeard(), ElementsAre("panel for button 25,26"));
    function->clear();
    desk.Click({135, 136});
    EXPECT_THAT(PopHeard(), ElementsAre("button for button 5,6"));
}

// Such as the pressure of a pen
TEST_F(UI_NodePointerTest, WhatAHostAddsToAPressReachesItsViewsAndDrags)
{
    struct PenPress : MouseEvent {
        PenPress()
            : MouseEvent(MakePress())
        {
        }
        // Copies made through Clone stay PenPress objects; a plain MouseEvent copy would fail the
        // casts below.
        boost::shared_ptr<PointerEvent> Clone() const override
        {
            return boost::make_shared<PenPress>(*this);
        }
    };
    struct Stroke : InputCapture {
        using InputCapture::InputCapture;
        bool DoMouseEvent(MouseEvent const& event) override
        {
            return isByPen = dynamic_cast<PenPress const*>(&event);
        }
        bool isByPen = false;
    };
    bool isByPen = false;
    window.UI_AddCustomMouseEventFunction(
        Callback([&](UI_Node*, MouseEvent const& event, bool& stop) {
            isByPen = dynamic_cast<PenPress const*>(&event);
            return stop = true;
        }));
    window.UI_DispatchPointerEvent(PenPress(), /*skipNativeChildren=*/true);
    EXPECT_TRUE(isByPen);
    boost::intrusive_ptr<Stroke> const stroke(new Stroke(panel, MakePress()));
    manager.BeginInputCapture(stroke);
    window.UI_DispatchPointerEvent(PenPress(), /*skipNativeChildren=*/true);
    EXPECT_TRUE(stroke->isByPen);
}

TEST_F(UI_NodePointerTest, NativeChildrenAreSkippedOnDemand)
{
    // Covers the button. It writes no lines itself, so when it is the target it shows up just in
    // the panel's line.
    auto const native = Add<TestWindow>(*panel, {20, 20, 30, 30});
    native->UI_SetNodeID("native");
    MouseEvent press = MakePress();
    press.SetPosition({35, 36});
    window.UI_DispatchPointerEvent(press, true);
    EXPECT_THAT(PopHeard(), ElementsAre("button for button 5,6", "panel for button 25,26"));
    window.UI_DispatchPointerEvent(press, false);
    EXPECT_THAT(PopHeard(), ElementsAre("panel for native 25,26"));
}

TEST_F(UI_NodePointerTest, MessagesThatNobodyTakesAllocateNothing)
{
    // Moves and buttons carry window coordinates but the wheel carries screen ones, so 35,36 and
    // 135,136 are the same spot. WM_SETCURSOR carries a hit code and the message behind it.
    struct {
        UINT message;
        LPARAM lParam;
    } const cases[] = {
        {WM_MOUSEMOVE, MAKELPARAM(35, 36)},
        {WM_LBUTTONUP, MAKELPARAM(35, 36)},
        {WM_MOUSEWHEEL, MAKELPARAM(135, 136)}, // on the screen
        {WM_SETCURSOR, MAKELPARAM(HTCLIENT, WM_MOUSEMOVE)},
    };
    // Enters the button beforehand, so that what entering may allocate is not counted.
    desk.MoveTo({135, 136});
    ASSERT_TRUE(button->UI_IsMouseOver(true));
    for (auto const& c : cases) {
        int const before = sAllocations;
        SendMessageW(window.GetPlatformWindow(), c.message, 0, c.lParam);
        EXPECT_EQ(sAllocations - before, 0) << c.message;
    }
}

} // namespace zylui::ui
