#include "zylui/containers/UI_ControlsContainer.h"

#include "support/ControlTest.h"
#include "support/TemporaryFolder.h"
#include "zylui/containers/UI_ContainerControlView.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/controls/UI_TextButton.h"

namespace zylui::controls {

using ::testing::ElementsAre;

namespace {

constexpr RectT<float> kStart(20, 20, 60, 30);

class UI_ControlsContainerTest : public ControlTest {
protected:
    UI_ControlsContainerTest()
    {
        container->SetContentRectF({0, 0, 300, 200});
        container->Update();
    }

    // Presses the middle button on the button, with a key held.
    void HoldWith(int key, PointT<float> const& point = {50, 35})
    {
        MoveTo(*container, point);
        desk.Hold(key);
        desk.Hold(VK_MBUTTON);
    }
    void LetGo(int key)
    {
        desk.Release(VK_MBUTTON);
        desk.Release(key);
    }
    PointT<float> GetPlace() const { return button->UI_GetLocalRectF(true).GetOrigin(); }

    boost::intrusive_ptr<UI_ControlsContainer> container =
        Show(new UI_ControlsContainer, {10, 10, 300, 200});
    boost::intrusive_ptr<UI_TextButton> button =
        Add<UI_TextButton>(*container->GetContentView(), kStart);
};

} // namespace

TEST_F(UI_ControlsContainerTest, TheMiddleButtonMovesTheOutermostControl)
{
    auto const label = Add<UI_StaticText>(*button, {0, 0, 60, 30});
    HoldWith(VK_CONTROL);
    MoveTo(*container, {60, 40});
    MoveTo(*container, {80, 45});
    EXPECT_EQ(GetPlace(), PointT<float>(50, 30));
    EXPECT_EQ(label->UI_GetLocalRectF(true), RectT<float>(0, 0, 60, 30));
    manager.EndInputCapture(/*cancel=*/true);
    EXPECT_EQ(button->UI_GetLocalRectF(true), kStart);
    LetGo(VK_CONTROL);
}

TEST_F(UI_ControlsContainerTest, ShiftKeepsAMoveOnOneAxis)
{
    HoldWith(VK_SHIFT);
    MoveTo(*container, {60, 40});
    EXPECT_EQ(GetPlace(), PointT<float>(30, 20));
    for (float y = 45; y <= 75; y += 5) // further down than it went to the right
        MoveTo(*container, {60, y});
    EXPECT_EQ(GetPlace(), PointT<float>(20, 60));
    LetGo(VK_SHIFT);
}

TEST_F(UI_ControlsContainerTest, AMoveFollowsTheMouseAtAnyScale)
{
    container->SetScale({2, 0.5f});
    HoldWith(VK_CONTROL, {50, 15});
    MoveTo(*container, {70, 20});
    EXPECT_EQ(GetPlace(), PointT<float>(30, 30));
    LetGo(VK_CONTROL);
}

TEST_F(UI_ControlsContainerTest, ArrowKeysMoveAndResizeTheHeldControl)
{
    HoldWith(VK_SHIFT);
    desk.Press(VK_RIGHT);
    EXPECT_EQ(GetPlace(), PointT<float>(30, 20));
    desk.Release(VK_SHIFT);
    desk.Press(VK_UP);
    EXPECT_EQ(GetPlace(), PointT<float>(30, 19));
    desk.Press(VK_DOWN, {VK_CONTROL});
    EXPECT_EQ(GetPlace(), PointT<float>(30, 19.1f));
    desk.Press(VK_CAPITAL);
    desk.Press(VK_RIGHT);
    EXPECT_EQ(button->UI_GetLocalRectF(true), RectT<float>(30, 19.1f, 61, 30));
    desk.Release(VK_MBUTTON);
}

TEST_F(UI_ControlsContainerTest, TheWheelZoomsWhileTheMiddleButtonIsHeld)
{
    MoveTo(*container, {200, 150});
    desk.Wheel(1);
    EXPECT_EQ(container->GetScale(), PointT<float>(1, 1));
    desk.Hold(VK_MBUTTON);
    desk.Wheel(2);
    EXPECT_EQ(container->GetScale(), PointT<float>(1.2f, 1.2f));
    desk.Hold(VK_SHIFT);
    desk.Wheel(-50);
    EXPECT_EQ(container->GetScale(), PointT<float>(1.2f, 0.1f));
    LetGo(VK_SHIFT);
}

TEST_F(UI_ControlsContainerTest, AClickBesideTheControlsTakesTheFocusWithin)
{
    container->SetWantsKeyboardFocus(true);
    button->SetWantsKeyboardFocus(true);
    Click(*container, {200, 150});
    EXPECT_TRUE(container->UI_HasKeyboardFocus(/*leafOnly=*/false));
    desk.Press(VK_TAB);
    EXPECT_TRUE(button->UI_HasKeyboardFocus(/*leafOnly=*/true));
}

TEST_F(UI_ControlsContainerTest, AListenerMayDestroyIt)
{
    container->SetWantsKeyboardFocus(true);
    container->NotifyHover(Callback([this] { content->DeleteChildren(); }));
    POINT const place = OnScreen(*container, {200, 150});
    container = nullptr;
    desk.Click(place);
    EXPECT_EQ(content->ChildSize(), 0u);
}

TEST_F(UI_ControlsContainerTest, FillsAControl)
{
    auto const view = Show(new UI_ContainerControlView, {10, 20, 300, 40});
    EXPECT_EQ(view->GetControlsContainer()->UI_GetLocalRectF(true), RectT<float>(0, 0, 300, 40));
}

// The system's menu opens at the second press, and its windows after that.
TEST_F(UI_ControlsContainerTest, AMenuSavesTheArrangementAndTakesItBack)
{
    TemporaryFolder const folder;
    auto const choose = [&](int items, bool accepts) {
        desk.settings.dialogAnswers = {{accepts, {folder / L"layout.xml"}, 1}};
        for (int i = 0; i < items; ++i)
            desk.Later([this] { desk.Press(VK_DOWN); });
        desk.Later([this] { desk.Press(VK_RETURN); });
        desk.Click(OnScreen(*container, {200, 150}), 2, VK_MBUTTON);
        EXPECT_TRUE(desk.settings.dialogAnswers.empty());
    };
    choose(1, /*accepts=*/false);
    EXPECT_FALSE(zylcore::filesupport::FileExists(folder / L"layout.xml"));
    choose(1, /*accepts=*/true);
    button->UI_SetLocalRectF({0, 0, 10, 10});
    choose(2, /*accepts=*/false);
    EXPECT_EQ(button->UI_GetLocalRectF(true), RectT<float>(0, 0, 10, 10));
    choose(2, /*accepts=*/true);
    EXPECT_EQ(button->UI_GetLocalRectF(true), kStart);
}

} // namespace zylui::controls
