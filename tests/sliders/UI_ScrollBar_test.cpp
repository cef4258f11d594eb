/*
 * Drives a scroll bar with simulated mouse, wheel and keys, and checks its visible range and the
 * messages its listeners hear. The fixture shows a horizontal bar whose first child is the thumb,
 * followed by the two arrows. Held arrows and pages repeat while the desk's clock advances, so the
 * order of holding, moving, advancing and releasing decides the outcome. Two subclasses change
 * what a scroll or a drag does, and other tests replace children, reset the value or remove the
 * bar while input is going on.
 */
#include "zylui/sliders/UI_ScrollBar.h"

#include "support/PaintAgain.h"
#include "support/SliderTest.h"
#include "zylui/sliders/UI_ScrollButton.h"
#include "zylui/sliders/UI_ScrollThumb.h"
#include "zylui/ui/UI_NodeManager.h"

#include <algorithm>

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using Value = std::pair<float, float>;

namespace {

constexpr Flags<ULong32> kHorizontal(kScrollBarHorizontal);

class UI_ScrollBarTest : public SliderTest {
protected:
    UI_ScrollBarTest()
    {
        // The arrows leave 170 of 200 pixels. The thumb shows 20 of 100 units and is 34 long,
        // which leaves 136 for 80 units, so a start of 10 lies at 15 + 10 / 80 * 136 = 32. Places
        // in the tests below follow from these numbers.
        bar->SetExtent({0, 100});
        bar->SetValue({10, 30}); // the thumb lies between 32 and 66 and can go 136
    }

    // The thumb is child 0, so the arrows are 1 and 2.
    ui::UI_Node& GetArrow(bool first) { return *bar->ChildGet(first ? 1 : 2); }

    boost::intrusive_ptr<UI_ScrollBar> bar = Show(new UI_ScrollBar(kHorizontal), {10, 10, 200, 13});
};

// Glides to where it is to go, one unit after the other, and tells of each.
class GlidingBar : public UI_ScrollBar {
public:
    using UI_ScrollBar::UI_ScrollBar;

protected:
    void Scroll(bool backward, bool page, float count) override
    {
        // Requests add up with their sign, so one that arrives during a glide extends or shortens
        // the way left and does not replace it.
        mWay += (backward ? -count : count) * GetScrollSize(page);
        UI_InstallTimer(0.01f, kTimer);
    }
    bool UI_DoTimerNotify(Long32 id) override
    {
        // The base class has timers of its own, and these must still reach it.
        if (id != kTimer)
            return UI_ScrollBar::UI_DoTimerNotify(id);
        float const step = std::clamp(mWay, -1.f, 1.f);
        // The way gets shorter even if the bar cannot move any more. Otherwise it would stay
        // pending at the end of the content.
        mWay -= step;
        // Listeners hear only of steps that moved something.
        if (OffsetScroll(step))
            ContinueInteractiveChange(Flags<unsigned char>());
        return true;
    }

private:
    static constexpr Long32 kTimer = 777;
    float mWay = 0;
};

// The end of its thumb chooses how much is visible, as in timelines. The middle button drags the
// thumb from anywhere, and others go one page on.
class TimelineBar : public UI_ScrollBar {
public:
    using UI_ScrollBar::UI_ScrollBar;

    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override
    {
        auto* const manager = ui::UI_NodeManager::Get();
        // Arrows are targets of their own, and together with moves and releases they keep the
        // usual behaviour.
        if (target != this || !event.IsAction(ui::PointerEvent::kActionDown))
            return UI_ScrollBar::UI_DoMouseEvent(target, event);
        if (event.IsButton(ui::kMiddleButton))
            manager->BeginInputCapture(new SliderThumbCapture<float>(this, event, /*jump=*/true));
        else
            manager->BeginInputCapture(new SliderPagingCapture<float>(
                this, /*backward=*/false, /*repeatInterval=*/0, event));
        return true;
    }

protected:
    void DoScrollThumb(PointT<float> const& offset, Flags<unsigned char> modifiers,
        std::pair<float, float> start) override
    {
        // The range is computed from the one at the start of the drag, so offsets do not add up.
        // Only the end moves, which changes how much is visible.
        SetValueRange({start.first, start.second + offset.x});
        ContinueInteractiveChange(modifiers);
    }
};

} // namespace

// Each arrow takes 15 pixels. Put together, they lie behind the room for the thumb, which then
// starts at 0. On 20 pixels both cannot have 15, so they get 10 each and the thumb gets none.
TEST_F(UI_ScrollBarTest, TheThumbHasTheRoomThatTheArrowsLeave)
{
    struct {
        char const* name;
        ULong32 flags;
        PointT<float> size;
        bool together;
        RectT<float> room;
    } const cases[] = {
        {"apart", kScrollBarHorizontal, {200, 13}, false, {15, 0, 170, 13}},
        {"together", kScrollBarHorizontal, {200, 13}, true, {0, 0, 170, 13}},
        {"vertical", kScrollBarVertical, {13, 200}, false, {0, 15, 13, 170}},
        {"vertical, together", kScrollBarVertical, {13, 200}, true, {0, 0, 13, 170}},
        {"too short for both", kScrollBarHorizontal, {20, 13}, false, {10, 0, 0, 13}},
        {"without arrows", kScrollBarHorizontal | kScrollBarNoArrows, {200, 13}, false,
            {0, 0, 200, 13}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const other =
            Show(new UI_ScrollBar(Flags<ULong32>(c.flags)), RectT<float>({0, 50}, c.size));
        other->SetScrollButtonsTogether(c.together);
        EXPECT_EQ(other->GetSlideableRect(), c.room);
    }
}

// Each gesture is framed by one begin and one finish. Mouse gestures report the final change after
// finish, while the wheel and keys report it directly after begin. An arrow moves by 2 here, a
// page by the 20 that are visible.
TEST_F(UI_ScrollBarTest, EachWayToScrollIsOneChange)
{
    bar->SetWantsKeyboardFocus(true);
    Listen(*bar);

    Click(GetArrow(false));
    EXPECT_THAT(
        PopHeard(), ElementsAre("begin 10-30", "continue 12-32", "finish 12-32", "changed 12-32"));

    MoveTo(*bar, {100, 5});
    desk.Wheel(1);
    EXPECT_THAT(
        PopHeard(), ElementsAre("begin 12-32", "changed 10-30", "continue 10-30", "finish 10-30"));

    Click(*bar, {150, 5});
    EXPECT_THAT(
        PopHeard(), ElementsAre("begin 10-30", "continue 30-50", "finish 30-50", "changed 30-50"));

    desk.Press(VK_LEFT, {VK_SHIFT});
    EXPECT_THAT(
        PopHeard(), ElementsAre("begin 30-50", "changed 10-30", "continue 10-30", "finish 10-30"));

    HoldAt(*bar, {40, 5});
    // 17 pixels are 17 / 136 * 80 = 10 units, hence 20-40.
    MoveTo(*bar, {57, 5});
    MoveTo(*bar, {40, 50}); // beside the bar, and back where the drag began
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(),
        ElementsAre(
            "begin 10-30", "continue 20-40", "continue 10-30", "finish 10-30", "changed 10-30"));
}

TEST_F(UI_ScrollBarTest, HoldingTheMouseGoesOn)
{
    HoldAt(GetArrow(true), {5, 5});
    // Pressing an arrow does not scroll yet. It takes a release on it or a longer hold, and 240 ms
    // are too short for that.
    desk.Advance(240);
    EXPECT_EQ(bar->GetValue(), Value(10, 30));
    desk.Advance(1000);
    EXPECT_EQ(bar->GetValue(), Value(0, 20)) << "to the end and not past it";
    desk.Release(VK_LBUTTON);

    // A page, unlike an arrow, scrolls as soon as the button goes down.
    HoldAt(*bar, {100, 5});
    EXPECT_EQ(bar->GetValue(), Value(20, 40));
    MoveTo(*bar, {100, 50});
    desk.Advance(1000);
    EXPECT_EQ(bar->GetValue(), Value(20, 40)) << "beside the bar";
    MoveTo(*bar, {100, 5});
    desk.Advance(1000);
    // At 20-40 the thumb covers 49 to 83 and the pointer at 100 is beyond it. At 40-60 it covers
    // 83 to 117, so the paging stops.
    EXPECT_EQ(bar->GetValue(), Value(40, 60)) << "until the thumb is under the pointer";
}

// Without a step the gesture is cancelled. After a repeated step the bar has already moved, so
// letting go elsewhere must finish the change and report it.
TEST_F(UI_ScrollBarTest, WhoLetsGoBesideAnArrowHasScrolledAllTheSame)
{
    Listen(*bar);
    HoldAt(GetArrow(false), {5, 5});
    MoveTo(*bar, {100, 50});
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), ElementsAre("begin 10-30", "cancel 10-30"));

    HoldAt(GetArrow(false), {5, 5});
    desk.Advance(300);
    MoveTo(*bar, {100, 50});
    // What was heard up to here is dropped, leaving the messages of the release alone.
    PopHeard();
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), ElementsAre("finish 14-34", "changed 14-34"));
}

TEST_F(UI_ScrollBarTest, ScrollingGoesOnThoughTheOwnerShowsAllAgain)
{
    // The owner learns of a value only from the final change, so during a hold it keeps putting
    // the old one back. The scroll has to remember how far it has come and not start from the
    // bar's value each time.
    auto known = bar->GetValue();
    bar->NotifyWhenChanged(Callback([&] { known = bar->GetValue(); }));
    auto const hold = [&](ui::UI_Node& node, PointT<float> const& place) {
        HoldAt(node, place);
        for (int i = 0; i < 10; ++i) {
            bar->SetValue(known);
            desk.Advance(100);
        }
        // Even directly before the release the old value is put back, so the final one must come
        // from the scroll itself.
        bar->SetValue(known);
        desk.Release(VK_LBUTTON);
        return known;
    };
    // Pages go from 10 over 30 and 50 to 70, where the thumb covers 134 to 168 and so the pointer
    // at 150. The arrow then takes 16 steps of 2, from 70 down to 38.
    EXPECT_EQ(hold(*bar, {150, 5}), Value(70, 90)) << "where the pointer is";
    EXPECT_EQ(hold(GetArrow(true), {5, 5}), Value(38, 58)) << "by one line after the other";
}

// He shows a message, say.
TEST_F(UI_ScrollBarTest, AnArrowCanBePressedAgainWhileTheOwnerHearsOfAStep)
{
    bool isFirst = true;
    bar->NotifyWhenChangedInteractively(Callback([&] {
        // The value is compared first, so the flag is used up by the matching step and not by an
        // earlier one. From inside that message one hold ends and another begins, which the first
        // arrow must survive when control returns to it.
        if (bar->GetValue() == Value(14, 34) && std::exchange(isFirst, false)) {
            desk.Release(VK_LBUTTON);
            HoldAt(GetArrow(true), {5, 5});
        }
    }));
    HoldAt(GetArrow(false), {5, 5});
    desk.Advance(300);
    desk.Release(VK_LBUTTON);
    EXPECT_FALSE(isFirst);
}

TEST_F(UI_ScrollBarTest, HomeAndEndShowTheEndsOfTheContent)
{
    bar->SetWantsKeyboardFocus(true);
    bar->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Press(VK_END);
    // The end shows the last 20 units, so the start is 100 - 20 and the length stays the same.
    EXPECT_EQ(bar->GetValue(), Value(80, 100));
    desk.Press(VK_HOME);
    EXPECT_EQ(bar->GetValue(), Value(0, 20));
}

TEST_F(UI_ScrollBarTest, ItHasNoThumbWhenAllIsVisible)
{
    // With nothing to scroll to, the thumb hides and both arrows are disabled. A longer extent
    // alone must bring them back, without a new value.
    bar->SetValue({0, 100});
    EXPECT_FALSE(bar->ChildGet(0)->UI_IsShown());
    EXPECT_TRUE(GetArrow(true).UI_IsDisabled());
    EXPECT_TRUE(GetArrow(false).UI_IsDisabled());

    bar->SetExtent({0, 200});
    EXPECT_TRUE(bar->ChildGet(0)->UI_IsShown());
    EXPECT_FALSE(GetArrow(true).UI_IsDisabled());

    // More is visible than there is. The highest possible start would be 200 - 250, below the
    // lowest one, and no way to scroll may push the range there.
    bar->SetValue({0, 250});
    MoveTo(*bar, {5, 5});
    desk.Wheel(-1);
    bar->SetWantsKeyboardFocus(true);
    bar->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Press(VK_END);
    EXPECT_EQ(bar->GetValue(), Value(0, 250)) << "of which all of the content is a part";
    Value const rounded(0.7f, 1.9f); // whose length and start are more than its end
    bar->SetExtent(rounded);
    bar->SetValue(rounded);
    desk.Wheel(-1);
    EXPECT_EQ(bar->GetValue(), rounded);
}

TEST_F(UI_ScrollBarTest, TheShadeBesideAnArrowGoesWithTheMouse)
{
    for (float const x : {40.f, 5.f, 40.f}) { // from the thumb and back
        MoveTo(*bar, {x, 5});
        EXPECT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow()));
    }
}

TEST_F(UI_ScrollBarTest, AssistiveProgramsHearThePositionInPercent)
{
    UTF16String value;
    // The percentage is that of the whole content: 25 of 100 is 25, though it is halfway along the
    // 50 units that can be scrolled. An extent without length gives 0 instead of a division by 0.
    bar->SetValue({25, 75});
    EXPECT_TRUE(bar->Acc_GetValue(value));
    EXPECT_EQ(value, L"25");
    bar->SetExtent({5, 5});
    EXPECT_TRUE(bar->Acc_GetValue(value));
    EXPECT_EQ(value, L"0");
}

// Three places to press and three phases make nine cases. The listener removes the bar from its
// parent and gives up the test's own reference while the bar is still sending the message, so the
// bar must not rely on either to stay alive.
TEST_F(UI_ScrollBarTest, AListenerMayCloseIt)
{
    struct {
        char const* name;
        PointT<float> point;
    } const cases[] = {{"arrow", {190, 5}}, {"page", {150, 5}}, {"thumb", {40, 5}}};
    for (auto const& c : cases) {
        for (int const when : {0, 1, 2}) {
            SCOPED_TRACE(testing::Message() << c.name << " in phase " << when);
            auto closing = Show(new UI_ScrollBar(kHorizontal), {10, 50, 200, 13});
            closing->SetExtent({0, 100});
            closing->SetValue({10, 30});
            bool closed = false;
            closing->NotifyWhenChangedInteractively(
                Callback([&](UI_InteractiveControlChangedMessage* message) {
                    if (message->GetChangeMessage() == when && closing) {
                        content->ChildRemove(closing);
                        closing = nullptr;
                        closed = true;
                    }
                }));
            // The place is taken before the press, because the bar may be gone right after it.
            POINT const start = OnScreen(*closing, c.point);
            desk.MoveTo(start);
            desk.Hold(VK_LBUTTON);
            // The move gives a drag of the thumb something to report, and the second after it lets
            // arrow and page repeat.
            desk.MoveTo({start.x + 3, start.y});
            desk.Advance(1000);
            desk.Release(VK_LBUTTON);
            EXPECT_TRUE(closed);
            EXPECT_FALSE(manager.HasInputCapture());
        }
    }
}

TEST_F(UI_ScrollBarTest, NewArrowsTakeThePlaceOfTheOldOnes)
{
    // This reference keeps the old arrow alive. Used elsewhere afterwards, it must no longer
    // scroll the bar.
    boost::intrusive_ptr<ui::UI_Node> const old = bar->ChildGet(2);
    bar->InstallScrollButtons(
        new UI_ScrollButton(true, false, false), new UI_ScrollButton(false, false, false));
    EXPECT_EQ(bar->ChildSize(), 3u);
    Click(GetArrow(false));
    EXPECT_EQ(bar->GetValue(), Value(12, 32));

    content->ChildPushBack(old);
    Click(*old);
    EXPECT_EQ(bar->GetValue(), Value(12, 32));
}

TEST_F(UI_ScrollBarTest, AHostMayPutItsOwnThumbInPlaceOfTheFirstChild)
{
    bar->ChildRemove(bar->ChildGet(0));
    boost::intrusive_ptr<UI_ScrollThumb> const thumb(new UI_ScrollThumb(false, false));
    bar->ChildInsert(bar->ChildBegin(), thumb);
    bar->SetValue({80, 100});
    // A start of 80 is the far end: 15 + 136 = 151. The bar has to find its thumb by place among
    // the children and not by a pointer from earlier.
    EXPECT_EQ(thumb->UI_GetLocalRectF(true), RectT<float>(151, 0, 34, 13));
}

// Such as marks of what was found
TEST_F(UI_ScrollBarTest, OneArrowMayBeReplacedWhilePeopleHoldItAndAllElseStays)
{
    boost::intrusive_ptr<UI_ControlView> const marks(new UI_ControlView);
    bar->ChildPushBack(marks);
    boost::intrusive_ptr<UI_Button> const first(&dynamic_cast<UI_Button&>(GetArrow(true)));
    HoldAt(GetArrow(false), {3, 3});
    // The first arrow is installed again as it is, and the second goes while it is being pressed.
    // Marks behind them have to keep their place.
    bar->InstallScrollButtons(first.get(), new UI_ScrollButton(false, false, false));
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(bar->ChildGet(1), first);
    EXPECT_EQ(bar->ChildGet(3), marks);

    Listen(*bar);
    Click(GetArrow(false), {3, 3});
    EXPECT_THAT(
        PopHeard(), ElementsAre("begin 10-30", "continue 12-32", "finish 12-32", "changed 12-32"));
    // One click goes from 12 back to 10. Had the arrow been connected twice, it would have gone
    // two lines.
    Click(*first, {3, 3});
    EXPECT_EQ(bar->GetValue(), Value(10, 30));
}

TEST_F(UI_ScrollBarTest, ASubclassGlidesOnWhilePeopleHoldIt)
{
    struct {
        char const* name;
        bool arrow;
        PointT<float> place;
        float value;
    } const cases[] = {{"one page", false, {150, 5}, 30}, {"five lines", true, {5, 5}, 20}};
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const gliding = Show(new GlidingBar(kHorizontal), {10, 50, 200, 13});
        gliding->SetExtent({0, 100});
        gliding->SetValue({10, 30});
        HoldAt(c.arrow ? *gliding->ChildGet(2) : *gliding, c.place);
        // The bar lags behind what was asked for, at one unit per 10 ms. Paging must not take this
        // for a missing page and ask for another, and the way left at the release is still covered
        // in the 500 ms after it.
        desk.Advance(c.arrow ? 480 : 240);
        desk.Release(VK_LBUTTON);
        desk.Advance(500);
        EXPECT_EQ(gliding->GetValue().first, c.value);
    }
}

TEST_F(UI_ScrollBarTest, ASubclassBeginsDragsAndEscapeGivesBackHowMuchWasVisible)
{
    auto const timeline = Show(new TimelineBar(kHorizontal), {10, 50, 200, 13});
    timeline->SetExtent({0, 100});
    timeline->SetValue({10, 30});
    HoldAt(*timeline, {150, 5});
    desk.Advance(1000);
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(timeline->GetValue(), Value(30, 50)) << "one page";

    MoveTo(*timeline, {100, 5});
    desk.Hold(VK_MBUTTON);
    MoveTo(*timeline, {120, 5});
    EXPECT_NE(timeline->GetValue(), Value(30, 50));
    // Escape comes before the release, while the drag can still be given up. It has to restore
    // both ends, since this drag changes the length and not the start.
    desk.Press(VK_ESCAPE);
    desk.Release(VK_MBUTTON);
    EXPECT_EQ(timeline->GetValue(), Value(30, 50));
}

TEST_F(UI_ScrollBarTest, OneThatItsOwnerPaintsShowsEachValue)
{
    bar->UI_SetCustomDrawFunction(Callback([](ui::UI_Node const* node, drawbot::Drawbot* drawbot) {
        float const start = static_cast<UI_ScrollBar const*>(node)->GetValue().first;
        // The painted width goes from 190 to 180 with the new value, far from the thumb.
        // Repainting only where the thumb was and is would leave that strip as it was.
        drawbot->GetSurface()->PaintRect({1, 0, 0, 1}, {0, 0, 200 - start, 13});
        return true;
    }));
    desk.Run();
    bar->SetValue({20, 40});
    EXPECT_TRUE(IsUpToDate());
}

} // namespace zylui::controls
