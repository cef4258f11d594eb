/*
 * Checks the frame rate that the view works out from its paints, and how often its number changes,
 * on a clock that the tests move by hand.
 */
#include "zylui/meters/UI_FrameRateView.h"

#include "support/ControlTest.h"

namespace zylui::controls {

namespace {

class CountingView : public UI_FrameRateView {
public:
    void UI_Draw(drawbot::Drawbot*) const override { rate = UpdateFrameRate(); }
    mutable float rate = -1;
};

class FrameRateTest : public ControlTest { };

} // namespace

TEST_F(FrameRateTest, IsTheAverageOfTheLast25Paints)
{
    auto const view = Show(new CountingView, {10, 10, 60, 18});
    auto const paint = [&](int count, int milliseconds) {
        for (int i = 0; i < count; ++i) {
            desk.Advance(milliseconds);
            view->Redraw();
            desk.Run();
        }
        return view->rate;
    };
    EXPECT_EQ(paint(1, 0), 0); // there is no time between
    // The first paint counts as 0 and this one as 50, so the mean is 25; later 24 fifties over 25
    // paints make 48.
    EXPECT_NEAR(paint(1, 20), 25, 0.1);
    EXPECT_NEAR(paint(23, 20), 48, 0.1);
    EXPECT_NEAR(paint(1, 20), 50, 0.1);
    EXPECT_NEAR(paint(25, 10), 100, 0.1);
}

TEST_F(FrameRateTest, TheNumberChangesThreeTimesASecond)
{
    auto const view = Show(new UI_FrameRateView, {10, 10, 60, 18});
    int changes = 0;
    for (int i = 0; i < 100; ++i) {
        auto const before = GetPicture();
        desk.Advance(10 + i / 5); // two seconds, slower and slower
        view->Redraw();
        changes += GetPicture() != before;
    }
    // The steps add up to 1.95 s, hence about six.
    EXPECT_NEAR(changes, 6, 1);
}

} // namespace zylui::controls
