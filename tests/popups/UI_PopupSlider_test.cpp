/*
 * Drives a popup button and the slider window it drops down with simulated keys, clicks and wheel
 * turns, and checks where the window lies, when it closes and what is told. The fixture writes the
 * button's messages into one list and some tests add the slider's, so that the order between the
 * two can be compared. A test usually calls Open(), acts on the desk and then takes the list with
 * PopHeard(). The fixture holds the slider as well as the button, so its value and window can
 * still be asked for once the button has gone.
 */
#include "zylui/popups/UI_PopupSlider.h"

#include "support/SliderTest.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/sliders/UI_Slider.h"

#include <limits>

namespace zylui::controls {

class UI_PopupSliderTest : public SliderTest {
protected:
    using Heard = std::vector<std::string>;

    UI_PopupSliderTest()
    {
        button->SetWantsKeyboardFocus(true);
        button->NotifyWhenChanged(OnMessage("button changed"));
        button->NotifyWhenChangedInteractively(
            Callback([this](UI_InteractiveControlChangedMessage* message) {
                // Looked up by the number of the change message, so the order has to match that of
                // its enumeration, from begin at 0 to cancel at 3.
                char const* const names[] = {"begin", "continue", "finish", "cancel"};
                heard.push_back(std::string("button ") + names[message->GetChangeMessage()]);
            }));
    }

    // Past the time in which a click does not open again what it has closed
    void Open()
    {
        desk.Advance(200);
        Click(*button);
        ASSERT_TRUE(IsOpen());
        // Drops the "button begin" of this click and whatever an earlier round left, such as the
        // "button cancel" of an Escape that only tidied up.
        PopHeard();
    }
    ui::OS_Window* GetWindow() const
    {
        // Null while the root above the slider is no OS window. IsOpen() allows for that, but
        // GetPlace() does not, so ask for the place only while the popup is open.
        return dynamic_cast<ui::OS_Window*>(slider->UI_GetRootNode());
    }
    bool IsOpen() const { return GetWindow() && GetWindow()->UI_IsShown(); }
    RectT<Long32> GetPlace() const { return GetWindow()->UI_GetGlobalStructureRect(); }

    boost::intrusive_ptr<UI_PopupSlider> button =
        Show(new UI_PopupSlider(150, 24), {100, 50, 80, 20});
    // Has to stay below button, from which it is initialized. A test that puts another button in
    // place must fetch the slider again too.
    boost::intrusive_ptr<UI_Slider> slider = button->GetSlider();
};

TEST_F(UI_PopupSliderTest, DropsDownASliderThatKeysMoveAtOnce)
{
    Listen(*slider);
    Click(*button);
    // The right edges meet: the button ends at 100 + 80 = 180, and 180 - 150 gives 30. The top is
    // the button's lower edge, 50 + 20 = 70.
    EXPECT_EQ(GetPlace(), (RectT<Long32>(30, 70, 150, 24)));
    EXPECT_TRUE(button->GetDownState());
    desk.Press(VK_RIGHT);
    desk.Press(VK_RETURN);
    EXPECT_EQ(PopHeard(),
        (Heard{"button begin", "begin 50-50", "changed 52-52", "continue 52-52", "finish 52-52",
            "button changed", "button finish"}));
    EXPECT_FALSE(IsOpen());
    EXPECT_FALSE(button->GetDownState());
    EXPECT_EQ(button->GetValue(), 52);
    EXPECT_TRUE(button->UI_HasKeyboardFocus(/*leafOnly=*/true));
}

TEST_F(UI_PopupSliderTest, ClosesWithTheseKeys)
{
    struct {
        int key;
        std::initializer_list<int> held;
        // Also tells what becomes of the window: an empty list stands for a key that leaves it
        // open.
        Heard heard;
    } const cases[] = {
        {VK_RETURN, {}, {"button changed", "button finish"}},
        {VK_TAB, {}, {"button changed", "button finish"}},
        {VK_ESCAPE, {}, {"button cancel"}},
        {VK_TAB, {VK_SHIFT}, {}},
        {VK_RETURN, {VK_CONTROL}, {}},
        {'A', {}, {}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(&c - cases);
        Open();
        desk.Press(VK_RIGHT);
        desk.Press(c.key, c.held);
        EXPECT_EQ(IsOpen(), c.heard.empty());
        EXPECT_EQ(PopHeard(), c.heard);
        if (IsOpen())
            desk.Press(VK_ESCAPE);
    }
}

TEST_F(UI_PopupSliderTest, EscapeBringsTheValueBack)
{
    Open();
    Listen(*slider);
    Click(*slider, {140, 5});
    desk.Press(VK_LEFT);
    PopHeard();
    desk.Press(VK_ESCAPE);
    // The slider stands at 98 when Escape comes. It goes through a whole change of its own back to
    // 50, the value at opening, before the button tells its cancel.
    EXPECT_EQ(PopHeard(),
        (Heard{"begin 98-98", "changed 50-50", "continue 50-50", "finish 50-50", "button cancel"}));
}

TEST_F(UI_PopupSliderTest, StaysOpenAfterReleasesThatTheSliderLeaves)
{
    Open();
    HoldAt(*slider, slider->GetThumbRect().GetCenter());
    MoveTo(*slider, {100, 10});
    desk.Press(VK_ESCAPE); // ends the drag only
    desk.Release(VK_LBUTTON);
    EXPECT_TRUE(IsOpen());
    desk.Click(OnScreen(*slider, {20, 10}), 1, VK_RBUTTON);
    EXPECT_TRUE(IsOpen());
}

TEST_F(UI_PopupSliderTest, ClosesWhenPeopleTurnElsewhere)
{
    Heard const closes{"button changed", "button finish"};
    auto const other = Show(new UI_TextButton, {250, 200, 80, 24});
    other->NotifyWhenChanged(OnMessage("other"));

    Open();
    Click(*slider, {20, 5});
    EXPECT_TRUE(IsOpen());
    Click(*other);
    // The press that closes the popup still reaches the other button, and the value is told before
    // that button answers.
    EXPECT_EQ(PopHeard(), (Heard{"button changed", "button finish", "other"}));

    Open();
    desk.Press(VK_RIGHT);
    Click(*button); // closes it and does not open it again
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(PopHeard(), closes);

    Open();
    desk.Press(VK_RIGHT);
    MoveTo(*other, {5, 5});
    desk.Wheel(1);
    EXPECT_EQ(PopHeard(), closes);

    Open();
    desk.Press(VK_RIGHT);
    desk.SwitchAway();
    EXPECT_EQ(PopHeard(), closes);
    desk.SwitchBack();
    EXPECT_FALSE(IsOpen());
}

TEST_F(UI_PopupSliderTest, FindsRoomOnTheScreen)
{
    desk.SetScreens({{{0, 0, 1000, 600}, {0, 0, 1000, 600}, true, L""},
        {{0, -600, 1000, 0}, {0, -600, 1000, 0}, false, L""}});
    // The button lies 50 to 70 below the window's top. With the window at 520 it ends at 590, and
    // 590 + 24 passes 600, so the slider goes above it, to 570 - 24 = 546. At -80 it would reach
    // from the upper screen into the lower one and goes above as well. A height of 560 has no room
    // on either side and is cut to the 530 from 70 to 600. With a scale of 2 the left edge is 400
    // + 360 - 300 = 460.
    struct {
        char const* name;
        PointT<Long32> window;
        int height;
        float scale;
        RectT<Long32> place;
    } const cases[] = {
        {"below", {0, 0}, 24, 1, {30, 70, 150, 24}},
        {"above", {0, 520}, 24, 1, {30, 546, 150, 24}},
        {"above on the upper screen", {0, -80}, 24, 1, {30, -54, 150, 24}},
        {"no room on the left", {-60, 0}, 24, 1, {0, 70, 150, 24}},
        {"too high", {0, 0}, 560, 1, {30, 70, 150, 530}},
        {"scaled", {400, 0}, 24, 2, {460, 140, 300, 48}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        manager.SetScaleMatrix({{0, 0}, {c.scale, c.scale}});
        window.UI_SetGlobalStructureRect({c.window, {800, 300}});
        content->UI_SetLocalRectF({0, 0, 800, 300});
        button = Show(new UI_PopupSlider(150, c.height), {100, 50, 80, 20});
        slider = button->GetSlider();
        Open();
        EXPECT_EQ(GetPlace(), c.place);
        desk.Press(VK_ESCAPE);
        content->ChildRemove(button);
    }
}

TEST_F(UI_PopupSliderTest, ThePreCallbackSetsTheSliderUp)
{
    // As a bound this stands for an open end. One such end is enough to keep the popup closed and
    // the button up.
    constexpr double kOpen = std::numeric_limits<double>::max();
    struct {
        std::pair<double, double> extent;
        bool opens;
    } const cases[] = {{{-5, 5}, true}, {{-kOpen, kOpen}, false}, {{0, kOpen}, false}};
    for (auto const& c : cases) {
        SCOPED_TRACE(&c - cases);
        desk.Advance(200);
        // Refers to this round's c, so it has to be replaced before a click in any later round,
        // and once more after the loop.
        button->SetPreCallback([&] { slider->SetExtent(c.extent); });
        Click(*button);
        EXPECT_EQ(IsOpen(), c.opens);
        EXPECT_EQ(button->GetDownState(), c.opens);
        desk.Press(VK_ESCAPE);
    }
    button->SetPreCallback([&] { content->ChildRemove(button); });
    desk.Advance(200);
    Click(*button);
    EXPECT_FALSE(IsOpen());
}

TEST_F(UI_PopupSliderTest, ClosesWithItsValueWhenTheButtonGoes)
{
    struct {
        char const* name;
        std::function<void()> step;
    } const cases[] = {
        {"disabled", [this] { button->SetDisabled(true); }},
        {"hidden", [this] { button->UI_Show(false); }},
        {"removed", [this] { content->ChildRemove(button); }},
    };
    // Removal has to be the last case, since the loop does not put the button back into the
    // content.
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        button->SetDisabled(false);
        button->UI_Show(true);
        Open();
        Click(*slider, {20, 5});
        double const told = slider->GetValue();
        c.step();
        desk.Run();
        EXPECT_FALSE(IsOpen());
        EXPECT_EQ(slider->GetValue(), told);
        EXPECT_EQ(PopHeard(), (Heard{"button changed", "button finish"}));
        // Otherwise the next press on the same spot would find the slider there already and change
        // nothing.
        slider->SetValue(50);
    }

    content->ChildPushBack(button);
    Open();
    slider->NotifyWhenChanged(Callback([this] {
        // The button goes while its slider is still telling of the key. The fixture's own pointer
        // keeps the slider for the check below.
        content->ChildRemove(button);
        button = nullptr;
    }));
    desk.Press(VK_RIGHT);
    EXPECT_FALSE(IsOpen());
}

TEST_F(UI_PopupSliderTest, TheWheelChangesNothingWhileItIsClosed)
{
    MoveTo(*button, {5, 5});
    desk.Wheel(1);
    EXPECT_EQ(slider->GetValue(), 50);
    EXPECT_EQ(PopHeard(), Heard{});
}

} // namespace zylui::controls
