/*
 * Tests a stepper by clicking, holding and hovering over its two arrows. Callbacks for up and down
 * raise and lower one counter, which the tests read after moving the simulated mouse and clock.
 * The later tests let a callback destroy the stepper and compare pixels of both buttons.
 */
#include "zylui/numbers/UI_Stepper.h"

#include "support/ControlTest.h"

namespace zylui::controls {

namespace {

using ::testing::Each;
using ::testing::ElementsAre;

class StepperTest : public ControlTest {
protected:
    StepperTest()
    {
        stepper->mUpCallback = Callback([this] { ++value; });
        stepper->mDownCallback = Callback([this] { --value; });
    }

    // Points in the upper and lower half of a stepper 20 high.
    static constexpr PointT<float> kUp{7, 4};
    static constexpr PointT<float> kDown{7, 15};

    int value = 0;
    boost::intrusive_ptr<UI_Stepper> stepper = Show(new UI_Stepper, {20, 20, 15, 20});
};

} // namespace

TEST_F(StepperTest, EachClickIsAStep)
{
    Click(*stepper, kUp);
    Click(*stepper, kUp);
    EXPECT_EQ(value, 2);
    Click(*stepper, kDown);
    EXPECT_EQ(value, 1);

    stepper->SetDisabled(true);
    Click(*stepper, kUp);
    EXPECT_EQ(value, 1);
    stepper->SetEnabled();
    stepper->mUpCallback.reset();
    Click(*stepper, kUp);
    EXPECT_EQ(value, 1);
}

TEST_F(StepperTest, AHeldArrowGoesOnStepping)
{
    MoveTo(*stepper, kUp);
    desk.Hold(VK_LBUTTON);
    // A short hold gives no step yet: repeating starts later and reaches about 15 steps within the
    // second. The release then adds none, though a plain click steps on release.
    desk.Advance(200);
    EXPECT_EQ(value, 0);
    desk.Advance(800);
    int const held = value;
    EXPECT_NEAR(held, 15, 1);
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(value, held);
}

TEST_F(StepperTest, AStepMayRemoveIt)
{
    for (int const milliseconds : {0, 1000}) { // on the release and while it is held
        stepper = Show(new UI_Stepper, {20, 20, 15, 20});
        int steps = 0;
        // Drops the last pointer the test has while the stepper is still calling; after that
        // neither the release nor a repeat may step again.
        stepper->mUpCallback = Callback([&] {
            ++steps;
            content->ChildRemove(stepper);
            stepper.reset();
        });
        MoveTo(*stepper, kUp);
        desk.Hold(VK_LBUTTON);
        desk.Advance(milliseconds);
        desk.Release(VK_LBUTTON);
        EXPECT_EQ(steps, 1);
    }
}

TEST_F(StepperTest, BothButtonsLookAlikeUnderThePointer)
{
    auto const getCorners = [&] { // above and below the line between the buttons
        desk.Run();
        auto const picture = desk.GetScreenshot(window.GetPlatformWindow());
        POINT const origin = OnScreen(*stepper, {0, 0});
        return std::vector<std::uint32_t>{
            picture.At(origin.x + 3, origin.y + 3), picture.At(origin.x + 3, origin.y + 16)};
    };
    MoveTo(*content, {200, 200});
    auto const plain = getCorners();
    EXPECT_THAT(plain, Each(plain[0]));
    MoveTo(*stepper, kUp);
    EXPECT_EQ(getCorners(), plain) << "arrows only";

    // In this style both halves change colour whichever arrow the pointer is on; in the default
    // one the background stays as it was.
    stepper->SetDrawStyle(UI_Stepper::kStepperLikeButtonOnHover);
    MoveTo(*content, {200, 200});
    EXPECT_EQ(getCorners(), plain);
    for (PointT<float> const& place : {kUp, kDown}) {
        MoveTo(*stepper, place);
        EXPECT_THAT(getCorners(), Each(::testing::Ne(plain[0])));
    }
    MoveTo(*content, {200, 200});
    EXPECT_EQ(getCorners(), plain);
}

} // namespace zylui::controls
