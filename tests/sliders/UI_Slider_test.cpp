/*
 * Drives sliders with simulated mouse, wheel, keyboard and accessibility calls and checks the
 * value, the thumb's place, the picture and the notifications that result. UI_SliderTest shows a
 * live slider on which one pixel of thumb travel is one unit of value, so the pixel positions in
 * the tests translate directly into values. Listen records the changes as text such as "begin
 * 20-20", and PopHeard takes what has been recorded. UI_SliderDrawTest instead paints a slider
 * that is not shown in a window and reads the recorded drawing commands. Many tests depend on the
 * order of their steps, because each continues with the value, extent or snapping that the
 * previous step left.
 */
#include "zylui/sliders/UI_Slider.h"

#include "support/PaintAgain.h"
#include "support/PainterTest.h"
#include "support/SliderTest.h"
#include "zylui/dialogs/UI_Dialog.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/sliders/DrawSliderParameters.h"
#include "zylui/ui/CustomSettings.h"
#include "zylui/ui/CustomSettingsManager.h"

#include <cmath>
#include <stdexcept>

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using Range = std::pair<double, double>;

namespace {

// The thumb is 12 long and goes 100.
class UI_SliderTest : public SliderTest {
protected:
    // The slider member is initialized before this body runs, so it already exists here. An extent
    // of 100 over a travel of 100 makes pixels and values equal.
    UI_SliderTest() { slider->SetExtent({0, 100}); }

    // Sets a starting value and throws away what was heard up to then, so that a following check
    // sees only what people's actions cause.
    void SetValue(double value)
    {
        slider->SetValue(value);
        PopHeard();
    }
    // The value after a drag of the thumb
    double DragBy(float distance, std::initializer_list<int> keys = {})
    {
        for (int const key : keys)
            desk.Hold(key);
        // Holding the thumb at its middle keeps the press itself from moving it, so the whole
        // change comes from the distance. The keys stay down until the button is released, because
        // they can affect the drag right up to its end.
        PointT<float> const middle = slider->GetThumbRect().GetCenter();
        HoldAt(*slider, middle);
        MoveTo(*slider, middle + PointT<float>(distance, 0));
        desk.Release(VK_LBUTTON);
        for (int const key : keys)
            desk.Release(key);
        return slider->GetValue();
    }

    boost::intrusive_ptr<UI_Slider> slider =
        Show(new UI_Slider(kSliderPointsUp, false), {10, 10, 112, 14});
};

class UI_SliderDrawTest : public PainterTest {
protected:
    UI_SliderDrawTest()
    {
        slider->UI_SetLocalRectF({0, 0, 112, 14});
        slider->SetExtent({0, 100});
        slider->SetValue(0);
    }

    // Of all that is drawn only the ticks are stroked.
    std::string PaintTicks()
    {
        UI_Slider::DrawSlider(DrawSliderParameters(slider.get()), &drawbot);
        // The exchange empties the recorded lines, so the next call sees only its own drawing. The
        // result starts at the first " M" and leaves out whatever the stroke line says before the
        // path; without a stroke it is empty.
        for (std::string const& line : std::exchange(surface.lines, {})) {
            if (line.rfind("stroke", 0) == 0)
                return line.substr(line.find(" M"));
        }
        return "";
    }

    boost::intrusive_ptr<UI_Slider> slider{new UI_Slider(kSliderPointsUp, false)};
};

} // namespace

TEST_F(UI_SliderTest, EveryChangeOfTheValueIsPainted)
{
    // Hosts show the value beside the thumb, too.
    auto const paintBar = [](UI_Slider const& shown, drawbot::Drawbot* drawbot) {
        auto const value = static_cast<float>(shown.GetValue());
        // The bar shrinks as the value grows, from 102 wide at 10 to 21 at 91, and its end is far
        // from the thumb. Repainting only the places the thumb left and reached would leave an old
        // piece of the bar standing.
        drawbot->GetSurface()->PaintRect({1, 0, 0, 1}, {0, 0, 112 - value, 3});
    };
    class SliderWithBar : public UI_Slider {
    public:
        explicit SliderWithBar(decltype(paintBar) paint)
            : UI_Slider(kSliderPointsUp)
            , mPaint(paint)
        {
            SetExtent({0, 100});
        }
        void UI_Draw(drawbot::Drawbot* drawbot) const override
        {
            UI_Slider::UI_Draw(drawbot);
            mPaint(*this, drawbot);
        }

    private:
        decltype(paintBar) const mPaint;
    };
    boost::intrusive_ptr<UI_Slider> const drawnByHost =
        Show(new UI_Slider(kSliderPointsUp), {10, 40, 112, 14});
    drawnByHost->SetExtent({0, 100});
    drawnByHost->UI_SetCustomDrawFunction(
        Callback([=](ui::UI_Node const* node, drawbot::Drawbot* drawbot) {
            paintBar(*static_cast<UI_Slider const*>(node), drawbot);
            return true;
        }));
    // Or colour the track up to the thumb, behind a slider that shows nothing but its own look.
    boost::intrusive_ptr<UI_Slider> const colored(new UI_Slider(kSliderPointsUp));
    colored->SetExtent({0, 100});
    colored->UI_SetLocalRectF({0, 10, 112, 14});
    colored->UI_Show(true);
    boost::intrusive_ptr<ui::UI_SubView> const owner = Show(new ui::UI_SubView, {10, 90, 112, 34});
    owner->ChildPushBack(colored);
    owner->UI_SetCustomDrawFunction(Callback([=](ui::UI_Node const*, drawbot::Drawbot* drawbot) {
        // The owner's paint depends on its child's thumb, so a change of the child's value has to
        // repaint the owner's area under the track as well.
        auto const end = colored->GetThumbRect().GetCenter().x;
        drawbot->GetSurface()->PaintRect({1, 0, 0, 1}, {0, 10, end, 14});
        return false;
    }));
    slider->SetShowTicks(true); // which go with the thumb, outside the extent
    slider->SetTicks({0, 0.5f, 1});
    std::pair<char const*, boost::intrusive_ptr<UI_Slider>> const cases[] = {
        {"ours", slider},
        {"before a track that its owner colours", colored},
        {"drawn by the host", drawnByHost},
        {"of a host's class", Show(new SliderWithBar(paintBar), {10, 70, 112, 14})},
    };
    for (auto const& [name, changed] : cases) {
        // The values cover a long jump, a step of a single pixel, a value beyond the extent and
        // the way back to the start.
        for (double const value : {10, 90, 91, 130, 0}) {
            changed->SetValue(value);
            EXPECT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow())) << name << value;
        }
    }
}

TEST_F(UI_SliderTest, OneThatIsShorterThanItsThumbLooksTheSameWhenItIsPaintedInParts)
{
    for (float const length : {14.f, 20.f, 25.f}) {
        auto const small = Show(new UI_Slider(kSliderPointsUp), {200, 200, length, 30});
        auto const whole = desk.GetScreenshot(window.GetPlatformWindow());
        // The strips are 3 wide and advance by 1, starting left of the slider and running past its
        // right end. Every column is therefore painted several times under different clips, and
        // any drawing that depends on the clip would differ from the picture taken in one go.
        for (LONG x = 190; x < 240; ++x) {
            RECT const part{x, 0, x + 3, 300};
            InvalidateRect(content->GetPlatformWindow(), &part, FALSE);
            desk.Run();
        }
        EXPECT_TRUE(LookAlike(desk.GetScreenshot(window.GetPlatformWindow()), whole)) << length;
        content->ChildRemove(small);
    }
}

TEST_F(UI_SliderTest, StepsStayInTheExtentAndOnWholeNumbers)
{
    // A range moves as a whole and keeps its width when it meets an end: {60, 80} moved by 50
    // becomes {80, 100}, not {100, 100}. With whole numbers, a step of one line from 2.5 stops at
    // the neighbouring number, 3 or 2, while 0.6 leads to 3.1 and is rounded to 3.
    struct {
        char const* name;
        bool integral;
        double line;
        Range before;
        double delta;
        Range after;
    } const cases[] = {
        {"moves both ends", false, 0, {10, 30}, 50, {60, 80}},
        {"to the end", false, 0, {60, 80}, 50, {80, 100}},
        {"to the start", false, 0, {80, 100}, -1000, {0, 20}},
        {"no number", false, 0, {10, 30}, std::nan(""), {10, 30}},
        {"a line up to the next number", true, 1, {2.5, 2.5}, 1, {3, 3}},
        {"a line down to the next number", true, 1, {2.5, 2.5}, -1, {2, 2}},
        {"to the nearest number", true, 1, {2.5, 2.5}, 0.6, {3, 3}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        slider->SetSnapToIntegralValues(c.integral);
        slider->SetLineSize(c.line);
        // The range must be stored as given even while whole numbers are on. If 2.5 were rounded
        // here, the steps below would start from a whole number and end elsewhere.
        slider->SetValueRange(c.before);
        EXPECT_EQ(slider->OffsetScroll(c.delta), c.before != c.after);
        EXPECT_EQ(slider->GetValueRange(), c.after);
    }

    // Whole numbers are still on from the last row. 5e9 does not fit into 32 bits, so rounding 5e9
    // + 0.6 through a 32-bit integer would lose the value.
    slider->SetExtent({0, 1e10});
    slider->SetValue(5e9);
    slider->OffsetScroll(0.6);
    EXPECT_EQ(slider->GetValue(), 5e9 + 1) << "beyond 32 bits";
}

TEST_F(UI_SliderTest, APressOnTheTrackBringsTheThumbAndDragsIt)
{
    SetValue(20);
    Listen(*slider);
    // The thumb's middle comes to the pointer, so a press at 56 puts its left edge at 56 - 6 = 50,
    // which is the value. The same button press goes on as a drag, and moving 10 further gives 60.
    HoldAt(*slider, {56, 7});
    MoveTo(*slider, {66, 7});
    EXPECT_THAT(PopHeard(), ElementsAre("begin 20-20", "continue 50-50", "continue 60-60"));

    // Cancelling first reports the return to the old value as a change and then the cancel itself,
    // so listeners that follow only the value also end at 20. The desk still holds the button,
    // which has to be released afterwards.
    manager.EndInputCapture(/*cancel=*/true);
    EXPECT_THAT(PopHeard(), ElementsAre("continue 20-20", "cancel 20-20"));
    desk.Release(VK_LBUTTON);
}

TEST_F(UI_SliderTest, DragsSnap)
{
    SetValue(0);
    slider->SetLineSize(10);
    slider->SetSnapLinesOnThumbScroll(true);
    // 25 lies exactly between the lines at 20 and 30, and the later one wins.
    EXPECT_EQ(DragBy(25), 30) << "to whole lines";
    slider->SetSnapLinesOnThumbScroll(false);

    slider->SetTicks({0, 0.5f, 1});
    SetValue(10);
    // The drag leads from 10 to 25, as far from the tick at 0 as from the one at 50. With Shift
    // held the callback refuses to snap and 25 stays; the last drag, to 26, snaps again.
    EXPECT_EQ(DragBy(15), 50) << "of two ticks as near the later one";
    SetValue(10);
    slider->SetDoSnapToTicksCallback(Callback(
        [](Flags<unsigned char> modifiers) { return modifiers.IsClear(ui::kModKeyShift); }));
    EXPECT_EQ(DragBy(15, {VK_SHIFT}), 25) << "not when the owner says no";
    EXPECT_EQ(DragBy(1), 50);
}

TEST_F(UI_SliderTest, SegmentsSpreadTheValuesUnevenly)
{
    slider->AddSliderSegment({0, 0});
    slider->AddSliderSegment({0.5, 10});
    slider->AddSliderSegment({1, 100});
    SetValue(10);
    // Value 10 sits at half the track, so the thumb's left edge is at 50. A drag of 25 leads to
    // 0.75 and gives 10 + 90 * 0.5 = 55.
    EXPECT_EQ(slider->GetThumbRect().Left(), 50);
    EXPECT_EQ(DragBy(25), 55);
    slider->SetTicks({0, 0.5f, 1}); // of the track, where they are drawn
    // Ticks are positions, not values: the drag goes from 0.75 to 0.55, snaps to the tick at 0.5
    // and yields 10. Had the ticks been taken as shares of the extent, the middle one would mean
    // 50.
    EXPECT_EQ(DragBy(-20), 10);
    slider->SetTicks({});

    slider->SetExtent({0, 200});
    // Value 10 is now at 0.05 of the even track, and 10 pixels lead to 0.15, which is 30 of 200.
    // The ticks were cleared before, as they would have caught the thumb.
    EXPECT_EQ(DragBy(10), 30) << "a new extent drops them";
}

TEST_F(UI_SliderTest, APageOfAFaderGoesTowardsThePointer)
{
    auto const fader = Show(new UI_Slider(kSliderPointsLeft), {200, 10, 14, 112});
    fader->SetExtent({-60, 12});
    // The top of the track stands for 12 and the bottom for -60, so values fall as positions grow.
    // A page must follow the pointer, not the sign of the value: up towards y = 5, down towards y
    // = 107. There are two clicks below because the first may only undo the page up.
    fader->AddSliderSegment({0, 12});
    fader->AddSliderSegment({1, -60});
    fader->SetLeftClickBackgroundClickBehavior(kSliderBackgroundClick_Page);
    fader->SetValue(-30);
    Click(*fader, {7, 5});
    EXPECT_GT(fader->GetValue(), -30);
    Click(*fader, {7, 107});
    Click(*fader, {7, 107});
    EXPECT_LT(fader->GetValue(), -30);
}

TEST_F(UI_SliderTest, KeysAndTheWheelGoTheirWay)
{
    slider->SetWantsKeyboardFocus(true);
    slider->UI_GainKeyboardFocus(ui::kFocusRestored);
    slider->SetLineSize(1);
    slider->SetIsShiftModifierAFactor(true);
    // Each action starts again from 50, so the expected numbers do not build on one another.
    auto const after = [&](auto const& act) {
        SetValue(50);
        act();
        return slider->GetValue();
    };
    MoveTo(*slider, {5, 5});
    EXPECT_EQ(after([&] { desk.Press(VK_UP); }), 51);
    EXPECT_EQ(after([&] { desk.Press(VK_DOWN); }), 49);
    EXPECT_EQ(after([&] { desk.Press(VK_RIGHT, {VK_SHIFT}); }), 70);
    EXPECT_EQ(after([&] { desk.Press(VK_HOME); }), 0);
    EXPECT_EQ(after([&] { desk.Press(VK_END); }), 100);
    EXPECT_EQ(after([&] { desk.Wheel(-1); }), 51);
    desk.Hold(VK_SHIFT);
    EXPECT_EQ(after([&] { desk.Wheel(1); }), 40) << "ten times as far";
    desk.Release(VK_SHIFT);

    slider->SetKeyboardAlternateIncrement(true);
    // The alternate increment turns the directions round: Up now lowers the value, and a positive
    // wheel turn, which lowered it above, raises it.
    EXPECT_EQ(after([&] { desk.Press(VK_UP); }), 49);
    EXPECT_EQ(after([&] { desk.Wheel(1); }), 51);

    Listen(*slider);
    slider->SetDisabled(true);
    Click(*slider);
    desk.Wheel(1);
    EXPECT_THAT(heard, IsEmpty()) << "disabled";
}

TEST_F(UI_SliderTest, EachStepOfWholeNumbersReachesAnotherOne)
{
    slider->SetSnapToIntegralValues(true);
    slider->SetCmdModifierIncrement(0.1);
    slider->SetIsCmdModifierAFactor(true);
    slider->SetWantsKeyboardFocus(true);
    slider->UI_GainKeyboardFocus(ui::kFocusRestored);
    MoveTo(*slider, {5, 5});
    // Rounding must not swallow a step, even on an extent as short as 0 to 2. One key press or
    // wheel notch always has to reach the neighbouring number.
    for (double const last : {2., 4., 25.}) {
        SCOPED_TRACE(last);
        slider->SetExtent({0, last});
        SetValue(1);
        desk.Press(VK_RIGHT);
        EXPECT_EQ(slider->GetValue(), 2);
        desk.Press(VK_LEFT);
        EXPECT_EQ(slider->GetValue(), 1);
        desk.Wheel(1);
        EXPECT_EQ(slider->GetValue(), 0);
        desk.Press(VK_RIGHT, {VK_SHIFT});
        EXPECT_GE(slider->GetValue(), 1);
    }
    SetValue(1);
    desk.Hold(VK_CONTROL);
    // Control makes the step ten times smaller, which would round back to 1, yet the value still
    // has to move to 2. The extent is 0 to 25 here, left from the loop.
    desk.Wheel(-1);
    desk.Release(VK_CONTROL);
    EXPECT_EQ(slider->GetValue(), 2) << "a tenth of a step";
    slider->Acc_PutValue(L"3.2");
    EXPECT_EQ(slider->GetValue(), 3) << "from a screen reader";
}

TEST_F(UI_SliderTest, TheRightButtonDragsWhenItIsTold)
{
    SetValue(0);
    auto const click = [&] { desk.Click(OnScreen(*slider, {56, 7}), 1, VK_RBUTTON); };
    click();
    EXPECT_EQ(slider->GetValue(), 0);
    slider->SetRightClickBackgroundClickBehavior(kSliderBackgroundClick_JumpToClick);
    click();
    EXPECT_EQ(slider->GetValue(), 50);
}

TEST_F(UI_SliderTest, AThumbOfFixedSizeStaysOnTheTrack)
{
    slider->SetThumbSize(12, 10);
    // Values outside the extent are kept, but the thumb stops at the ends of its travel, 0 and
    // 100. Its top is at 4 because a thumb 10 high ends at the bottom of the slider, which is 14
    // high.
    for (auto const& [value, left] : {std::pair(50., 50.f), {-1000., 0.f}, {1000., 100.f}}) {
        slider->SetValue(value);
        EXPECT_EQ(slider->GetThumbRect(), RectT<float>(left, 4, 12, 10));
    }
    slider->SetExtent({7, 7});
    // With both ends equal there is no proportion to compute, and the thumb rests at the start. A
    // drag leaves the 1000 from the loop untouched.
    EXPECT_EQ(slider->GetThumbRect().Left(), 0);
    EXPECT_EQ(DragBy(10), 1000) << "nothing to choose from";
}

TEST_F(UI_SliderTest, ItsTrackLeavesRoomForTheThumbAndTheFrame)
{
    // The drawn track is inset at each end by half a thumb, since the thumb's middle cannot go
    // further: 6 on a plain slider 14 thick, 9 on one 21 thick. A frame takes its own room first,
    // so the framed one starts at 4 + 6 = 10.
    struct {
        char const* name;
        SliderDirection direction;
        bool hasBorder;
        PointT<float> size;
        RectT<float> slideable, drawn;
    } const cases[] = {
        {"plain", kSliderPointsUp, false, {200, 14}, {0, 0, 200, 14}, {6, 0, 188, 14}},
        {"thick", kSliderPointsUp, false, {200, 21}, {0, 0, 200, 21}, {9, 0, 182, 21}},
        {"framed", kSliderPointsDown, true, {200, 27}, {4, 0, 192, 27}, {10, 0, 180, 27}},
        {"upright", kSliderPointsLeft, true, {29, 150}, {0, 2, 29, 144}, {0, 8, 29, 132}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const other =
            Show(new UI_Slider(c.direction, c.hasBorder), RectT<float>({0, 50}, c.size));
        EXPECT_EQ(other->GetSlideableRect(), c.slideable);
        EXPECT_EQ(other->GetSlideableDrawRect(0.5f), c.drawn);
    }
    manager.GetCustomSettingsManager()->SetCustomSetting(
        ui::SHOW_NOGAP_BETWEEN_SLIDER_AND_LABEL, true);
    // Under this setting the inset is 1 at each end instead of 6, also for a slider that existed
    // before the setting changed.
    EXPECT_EQ(slider->GetSlideableDrawRect(0.5f), RectT<float>(1, 0, 110, 14));
}

TEST_F(UI_SliderTest, ANewDirectionTurnsIt)
{
    slider->SetDirection(kSliderPointsLeft);
    slider->UI_SetLocalRectF({10, 10, 14, 112});
    slider->SetValue(50);
    // Turning must not leave an extra child behind. The thumb now lies across the track, 14 wide
    // and 12 high, and 50 is measured from the top.
    EXPECT_EQ(slider->ChildSize(), 1u);
    EXPECT_EQ(slider->GetThumbRect(), RectT<float>(0, 50, 14, 12));
}

TEST_F(UI_SliderTest, AHiddenOneTakesItsTicksAlong)
{
    slider->UI_Show(false);
    auto const before = GetPicture();
    slider->SetTicks({0, 0.5f, 1});
    slider->SetShowTicks(true);
    slider->UI_Show(true);
    auto const marked = GetPicture();
    EXPECT_NE(marked, before);
    slider->SetShowTicks(false);
    EXPECT_NE(GetPicture(), marked);
    slider->SetShowTicks(true);
    EXPECT_EQ(GetPicture(), marked);
    slider->UI_Show(false);
    // The ticks reach outside the slider's own rectangle, so hiding has to repaint that area too;
    // otherwise they would remain in the picture.
    EXPECT_EQ(GetPicture(), before);
}

TEST_F(UI_SliderTest, ACancelledDragEndsAlthoughAListenerThrows)
{
    bool isCancelling = false;
    slider->NotifyWhenChangedInteractively(Callback([&] {
        // Only the notifications of the cancel throw. The drag has to be over and the value back
        // at 0 all the same, which the next click shows: it begins at 0-0 and runs through to
        // "changed".
        if (isCancelling)
            throw std::runtime_error("owner");
    }));
    HoldAt(*slider, {56, 7});
    isCancelling = true;
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    isCancelling = false;

    Listen(*slider);
    Click(*slider, {56, 7});
    EXPECT_THAT(heard, ElementsAre("begin 0-0", "continue 50-50", "finish 50-50", "changed 50-50"));
}

TEST_F(UI_SliderTest, AnUnknownValueComesBackWithEscapeAndAnyPressMakesItKnown)
{
    slider->SetValueUnknown();
    HoldAt(*slider, {60, 5});
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    EXPECT_TRUE(slider->IsValueUnknown());

    Listen(*slider);
    Click(*slider, {2, 5}); // where it was
    // A press at 2 would put the thumb left of the track, so the value stays 0. It is still
    // reported as changed, because an unknown value has become a known one.
    EXPECT_THAT(PopHeard(), ElementsAre("begin 0-0", "continue 0-0", "finish 0-0", "changed 0-0"));
}

// Such as one who renders and keeps the windows alive meanwhile
TEST_F(UI_SliderTest, PeopleMoveOnFromNotANumber)
{
    SetValue(50);
    // Not a number makes the value unknown, but the 50 set before is remembered, and the key moves
    // on from there to 52.
    SetValue(std::nan(""));
    EXPECT_TRUE(slider->IsValueUnknown());
    slider->SetWantsKeyboardFocus(true);
    slider->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Press(VK_RIGHT);
    EXPECT_EQ(slider->GetValue(), 52);
    EXPECT_FALSE(slider->IsValueUnknown());
}

TEST_F(UI_SliderTest, APressWhileItsOwnerStillAnswersTheLastOneIsAChangeOfItsOwn)
{
    Listen(*slider);
    bool isSecond = false;
    slider->NotifyWhenChangedInteractively(
        Callback([&](UI_InteractiveControlChangedMessage* message) {
            // The second click happens inside the first one's finish notification. Its own finish
            // arrives here as well, and the flag then keeps a third click from following. Since
            // the messages of both clicks may be nested, only their numbers are checked, not their
            // order.
            if (message->GetChangeMessage() == message->kFinishChange
                && !std::exchange(isSecond, true))
                Click(*slider, {60, 5});
        }));
    Click(*slider, {100, 5});
    auto const all = PopHeard();
    auto const count = [&](std::string const& word) {
        return std::count_if(all.begin(), all.end(),
            [&](std::string const& each) { return each.compare(0, word.size(), word) == 0; });
    };
    EXPECT_EQ(count("begin"), 2);
    EXPECT_EQ(count("finish"), 2);
}

TEST_F(UI_SliderTest, ADragEndsWhereItIsWhenItsOwnerOrAMessageTakesItFromPeople)
{
    boost::intrusive_ptr<ui::UI_Dialog> const message(new ui::UI_Dialog(
        manager.GetOSDrawSupplier(), L"", {0, 0}, {100, 50}, false, &window, false));
    // Both ways must finish the drag at 50 rather than cancel it back to 0, and the later move to
    // 80 must not count. SetValue at the top of each round clears what the previous one heard.
    std::function<void()> const ways[] = {
        [&] { slider->SetDisabled(true); },
        [&] { message->BeginModal(); },
    };
    Listen(*slider);
    for (auto const& take : ways) {
        slider->SetDisabled(false);
        SetValue(0);
        HoldAt(*slider, {56, 7});
        take();
        MoveTo(*slider, {80, 7});
        desk.Release(VK_LBUTTON);
        EXPECT_THAT(
            heard, ElementsAre("begin 0-0", "continue 50-50", "finish 50-50", "changed 50-50"));
    }
    message->EndModal();
}

TEST_F(UI_SliderTest, APressThatRemovesItThroughTheFocusIsNone)
{
    auto const field = Show(new UI_Slider(kSliderPointsUp, false), {10, 50, 112, 14});
    field->SetWantsKeyboardFocus(true);
    field->UI_GainKeyboardFocus(ui::kFocusRestored);
    // The click moves the focus from the field to the slider, and the field's listener removes the
    // slider in the middle of that. The press must then not begin a change. The fixture still
    // holds a reference, so the slider itself outlives its removal.
    field->InstallFocusChangedFunction(
        Callback([this](ui::UI_Node*, ui::FocusChangeReason) { content->ChildRemove(slider); }));
    slider->SetWantsKeyboardFocus(true);
    Listen(*slider);
    Click(*slider, {56, 7});
    EXPECT_THAT(heard, ::testing::IsEmpty());
}

TEST_F(UI_SliderTest, AListenerMayCloseItDuringAnyChange)
{
    struct {
        char const* name;
        std::function<void()> act;
    } const cases[] = {
        {"jump",
            [&] {
                Click(*content, {66, 57});
            }},
        {"wheel", [&] { desk.Wheel(1); }},
        {"key", [&] { desk.Press(VK_RIGHT); }},
        {"end", [&] { desk.Press(VK_END); }},
    };
    for (auto const& c : cases) {
        for (int const when : {0, 1, 2}) {
            SCOPED_TRACE(testing::Message() << c.name << " in phase " << when);
            // Only a raw pointer is kept, so that no reference of the test's own keeps the slider
            // alive when the listener removes it in the middle of handling the input.
            auto* const closing =
                Show(new UI_Slider(kSliderPointsUp, false), {10, 50, 112, 14}).get();
            closing->SetExtent({0, 100});
            closing->SetValue(20);
            closing->SetWantsKeyboardFocus(true);
            closing->UI_GainKeyboardFocus(ui::kFocusRestored);
            closing->NotifyWhenChangedInteractively(
                Callback([=](UI_InteractiveControlChangedMessage* message) {
                    if (message->GetChangeMessage() == when)
                        content->ChildRemove(closing);
                }));
            MoveTo(*content, {66, 57});
            c.act();
            // Just the fixture's slider remains. A phase that was never reported would leave the
            // closing one in place and make it 2.
            EXPECT_EQ(content->ChildSize(), 1u);
        }
    }
}

TEST_F(UI_SliderDrawTest, TicksStandWhereTheThumbStops)
{
    slider->SetTicks({0, 0.5f, 1});
    EXPECT_EQ(PaintTicks(), "");
    slider->SetShowTicks(true);
    // Each tick stands where the thumb's middle is at that position: half a thumb plus the share
    // of the travel. That gives 6, 56 and 106 for a thumb of 12. A thumb of 20 leaves a travel of
    // 92 and moves the outer ticks to 10 and 102.
    std::string const ticks = " M6,-6 L6,6 M56,-6 L56,6 M106,-6 L106,6";
    EXPECT_EQ(PaintTicks(), ticks);
    for (double const withoutThumb : {130., std::nan("")}) {
        slider->SetValue(withoutThumb);
        EXPECT_EQ(PaintTicks(), ticks) << withoutThumb;
    }
    slider->SetThumbSize(20, 14);
    EXPECT_EQ(PaintTicks(), " M10,-6 L10,6 M56,-6 L56,6 M102,-6 L102,6");
    slider->SetCenterTick(true);
    EXPECT_EQ(PaintTicks(), " M56,-6 L56,6");
}

TEST_F(UI_SliderTest, AssistiveProgramsHearTheValue)
{
    struct {
        double most, value;
        wchar_t const* heard;
    } const cases[] = {{100, 50, L"50"}, {100, 33.3, L"33"}, {1, 0.25, L"0.25"}, {1, 1, L"1"}};
    // The digits follow the extent: over 100 units 33.3 is read as 33, while over a single unit
    // 0.25 keeps its decimals and 1 gets none.
    for (auto const& c : cases) {
        slider->SetExtent({0, c.most});
        slider->SetValue(c.value);
        UTF16String value;
        EXPECT_TRUE(slider->Acc_GetValue(value));
        EXPECT_EQ(value, c.heard);
    }
}

// It catches the thumb only near a tick, say.
TEST_F(UI_SliderTest, WhoDecidesWhetherToSnapSeesWhereTheThumbIsDragged)
{
    std::vector<long> seen;
    slider->SetValue(50);
    slider->SetTicks({0, 0.5f, 1});
    slider->SetDoSnapToTicksCallback(Callback([&](Flags<unsigned char>) {
        // The callback must already find the dragged value in the slider, before any snapping. At
        // 70 it is 20 away from the tick and declines; at 52 it agrees, and the value becomes 50.
        // It is asked once for each move, not for the press or the release.
        seen.push_back(std::lround(slider->GetValue()));
        return std::abs(slider->GetValue() - 50) < 5;
    }));
    HoldAt(*slider, {56, 7});
    MoveTo(*slider, {76, 7});
    MoveTo(*slider, {58, 7});
    EXPECT_EQ(slider->GetValue(), 50);
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(seen, ElementsAre(70, 52));
}

TEST_F(UI_SliderTest, ReadersSetTheNumberThatTheyRead)
{
    class PercentSlider : public UI_Slider {
    public:
        PercentSlider()
            : UI_Slider(kSliderPointsUp)
        {
            SetExtent({0, 1});
        }
        // The subclass shows percents while the base holds 0 to 1. Accessibility has to read and
        // write through these overrides, so "60" means 0.6 inside, and "250" is limited to the end
        // of the extent, read back as 100.
        double GetValue() const override { return UI_Slider::GetValue() * 100; }
        void SetValue(double percent) override { UI_Slider::SetValue(percent / 100); }
    };
    auto const percent = Show(new PercentSlider, {10, 80, 112, 14});
    for (auto const& [text, number] : {std::pair(L"60", 60), {L"250", 100}}) {
        EXPECT_TRUE(percent->Acc_PutValue(text));
        EXPECT_EQ(percent->GetValue(), number);
    }
    UTF16String value;
    percent->Acc_GetValue(value);
    EXPECT_EQ(value, L"100");
}

// Such as the volume on a page that is not open
TEST_F(UI_SliderTest, AHiddenOrDisabledOneScrollsAlsoWhilePeopleTypeElsewhere)
{
    auto const field = Show(new UI_TextEdit, {10, 100, 100, 20});
    field->SetWantsKeyboardFocus(true);
    for (bool const isHidden : {true, false}) {
        slider->SetValue(50);
        slider->UI_Show(!isHidden);
        slider->SetDisabled(!isHidden);
        Click(*field);
        desk.Type(L"abc");
        // DoScroll is called by the program, not by input, so neither a hidden or disabled slider
        // nor the focus in the text field may stop it.
        slider->DoScroll(/*backward=*/false, /*page=*/false, 1);
        EXPECT_EQ(slider->GetValue(), 52) << (isHidden ? "hidden" : "disabled");
    }
}

TEST_F(UI_SliderTest, ASubclassThatScrollsInSeveralStepsTellsEachOfThem)
{
    class SmoothSlider : public UI_Slider {
    public:
        SmoothSlider()
            : UI_Slider(kSliderPointsUp)
        {
        }

    protected:
        void Scroll(bool backward, bool page, double count) override
        {
            // Splits one scroll into two halves and reports after each. Scrolling by 2 from 10
            // thus passes 12 on the way to 14, and that intermediate value must reach the
            // listeners.
            for (int i = 0; i < 2; ++i) {
                UI_Slider::Scroll(backward, page, count / 2);
                ContinueInteractiveChange(Flags<unsigned char>());
            }
        }
    };
    auto const smooth = Show(new SmoothSlider, {10, 80, 112, 14});
    smooth->SetExtent({0, 100});
    smooth->SetValue(10);
    Listen(*smooth);
    smooth->DoScroll(/*backward=*/false, /*page=*/false, 2);
    EXPECT_THAT(heard, ::testing::Contains("continue 12-12"));
}

} // namespace zylui::controls
