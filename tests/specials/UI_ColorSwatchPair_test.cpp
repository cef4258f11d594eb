/*
 * Clicks the swatches and buttons of a colour pair in both of its layouts and at several scales,
 * and checks its default colours and what happens when it is removed. The fixture shows one pair,
 * and some tests replace it or let it go. The parts are found by their places, so a change of the
 * layout means new places in these tests.
 */
#include "zylui/specials/UI_ColorSwatchPair.h"

#include "support/ControlTest.h"

namespace zylui::controls {

class ColorSwatchPairTest : public ControlTest {
protected:
    static UI_Swatch::SwatchColor MakeColor(float grey)
    {
        return new drawbot::UnManagedRGBA({grey, 1});
    }

    boost::intrusive_ptr<UI_ColorSwatchPair> pair = Show(new UI_ColorSwatchPair, {10, 10, 45, 45});
};

TEST_F(ColorSwatchPairTest, TellsWhichPartWasClicked)
{
    pair->NotifyFirstSwatchClick(OnMessage("first"));
    pair->NotifySecondSwatchClick(OnMessage("second"));
    pair->NotifySwapButtonClick(OnMessage("swap"));
    pair->NotifyDefaultsButtonClick(OnMessage("defaults"));

    // The places are in unscaled units and serve for each scale. The small layout moves the parts:
    // the defaults button goes from the lower left to the upper left.
    struct {
        PointT<float> place, placeWhenSmall;
        std::vector<std::string> heard;
    } const cases[] = {
        {{20, 20}, {20, 30}, {"first"}}, // both swatches are here
        {{40, 40}, {30, 44}, {"second"}},
        {{40, 4}, {30, 4}, {"swap"}},
        {{4, 38}, {4, 4}, {"defaults"}},
        {{4, 44}, {32, 18}, {}},
    };
    for (float const scale : {1.f, 1.5f, 2.f}) {
        SetScale(*pair, scale);
        for (bool const isSmall : {false, true}) {
            pair->SetSmallMode(isSmall);
            // Each mode recommends a size of its own, so the frame has to be set after the switch,
            // or the places would not meet their parts.
            pair->UI_SetLocalRectF({{10, 10}, pair->UI_GetRecommendedSize(nullptr)});
            for (auto const& each : cases) {
                Click(*pair, isSmall ? each.placeWhenSmall : each.place);
                // An empty list stands for a place that belongs to no part, where a click must
                // stay unheard.
                EXPECT_EQ(PopHeard(), each.heard);
            }
        }
    }
}

TEST_F(ColorSwatchPairTest, InvertsItsDefaults)
{
    auto const black = MakeColor(0);
    auto const white = MakeColor(1);
    EXPECT_EQ(pair->GetDefaultFirstValue(), nullptr);
    pair->SetDefaultFirstValue(black);
    pair->SetDefaultSecondValue(white);
    auto const usual = GetPicture();

    pair->SetInvertDefaults(true);
    // Inverting exchanges what the two getters answer, and turning it off brings back the first
    // default as well as the picture.
    EXPECT_EQ(pair->GetDefaultFirstValue(), white);
    EXPECT_EQ(pair->GetDefaultSecondValue(), black);
    EXPECT_NE(GetPicture(), usual);

    pair->SetInvertDefaults(false);
    EXPECT_EQ(pair->GetDefaultFirstValue(), black);
    EXPECT_EQ(GetPicture(), usual);
}

TEST_F(ColorSwatchPairTest, OwnersMayRemoveItFromAClick)
{
    for (PointT<float> const& place : {PointT<float>(10, 10), {40, 40}, {40, 4}, {4, 38}}) {
        // Each click removes the pair, so the next place needs a new one.
        pair = Show(new UI_ColorSwatchPair, {10, 10, 45, 45});
        auto const remove = Callback([this] {
            // The parent and the test let go of the pair while it is still handling the click.
            content->ChildRemove(pair);
            pair = nullptr;
        });
        pair->NotifyFirstSwatchClick(remove);
        pair->NotifySecondSwatchClick(remove);
        pair->NotifySwapButtonClick(remove);
        pair->NotifyDefaultsButtonClick(remove);
        Click(*pair, place);
        EXPECT_EQ(pair, nullptr);
    }
}

TEST_F(ColorSwatchPairTest, ItsButtonsKeepTheirPicturesWithoutIt)
{
    // This reference keeps the button alive once the pair is gone.
    boost::intrusive_ptr<ui::UI_Node> const button = pair->ChildGet(2);
    content->ChildRemove(pair);
    pair = nullptr;
    auto const empty = GetPicture();
    content->ChildPushBack(button);
    EXPECT_NE(GetPicture(), empty);
}

} // namespace zylui::controls
