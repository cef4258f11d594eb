#include "zylui/specials/UI_StarRating.h"

#include "support/ControlTest.h"
#include "support/PainterTest.h"
#include "zylui/specials/StarRatingParams.h"

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

class StarRatingTest : public ControlTest {
protected:
    StarRatingTest()
    {
        stars->NotifyWhenChanged(Callback([this] { heard.push_back(GetValue()); }));
    }

    std::string GetValue() const
    {
        return stars->IsValueUnknown() ? "?" : std::to_string(std::lround(stars->GetValue()));
    }

    // What shows: "*" for a filled star and "." for an empty one
    std::string GetStars()
    {
        auto const shot = desk.GetScreenshot(window.GetPlatformWindow());
        float const step = 2 * stars->GetRadius() + stars->GetHorizontalGap();
        std::string text;
        for (unsigned i = 0; i < stars->GetNumberStars(); ++i) {
            PointT<float> const center(stars->GetRadius() + static_cast<float>(i) * step, 10);
            auto const place = PointToWholePixels(stars->UI_LocalToGlobalF(center));
            unsigned const pixel = shot.At(place.x, place.y);
            text += (pixel >> 16 & 0xFF) == (pixel & 0xFF) ? '.' : '*'; // empty ones are grey
        }
        return text;
    }

    boost::intrusive_ptr<UI_StarRating> stars = Show(new UI_StarRating, {10, 10, 160, 20});
};

TEST_F(StarRatingTest, ClicksSetAndClearIt)
{
    struct {
        float x;
        char const *value, *stars;
    } const cases[] = {
        {10, "1", "*...."}, {40, "2", "**..."}, {41, "0", "....."}, {120, "5", "*****"},
        {5, "0", "....."}, // the first third of the first star
    };
    for (float const scale : {1.f, 1.5f, 2.f}) {
        SetScale(*stars, scale);
        stars->SetValue(3);
        PopHeard();
        for (auto const& each : cases) {
            Click(*stars, {each.x, 10});
            EXPECT_THAT(PopHeard(), ElementsAre(each.value));
            EXPECT_EQ(GetStars(), each.stars);
        }
        Click(*stars, {123, 10});
        EXPECT_THAT(PopHeard(), IsEmpty());
    }
}

TEST_F(StarRatingTest, AMixedRatingCanBeSetToWhatItHides)
{
    stars->SetValue(3);
    stars->SetValueUnknown();
    EXPECT_EQ(GetStars(), ".....");
    PopHeard();
    Click(*stars, {60, 10});
    EXPECT_THAT(PopHeard(), ElementsAre("3"));
    stars->SetValueUnknown();
    stars->SetValue(3);
    EXPECT_THAT(PopHeard(), ElementsAre("3"));
    EXPECT_EQ(GetStars(), "***..");
}

TEST_F(StarRatingTest, TakesKeys)
{
    stars->SetWantsKeyboardFocus(true);
    Click(*stars, {60, 10});
    for (int const key : {VK_LEFT, VK_RIGHT, int('5'), VK_RIGHT, int('7'), int('0'), VK_LEFT})
        desk.Press(key);
    desk.Press('2', {VK_CONTROL});
    EXPECT_THAT(PopHeard(), ElementsAre("3", "2", "3", "5", "0"));

    stars->SetDisabled(true);
    Click(*stars, {60, 10});
    desk.Press('4');
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(StarRatingTest, RefusesWhatItCannotShow)
{
    for (double const value : {-1., 6., std::nan("")})
        stars->SetValue(value);
    EXPECT_THAT(PopHeard(), IsEmpty());
    stars->SetValue(2.5);
    EXPECT_EQ(GetStars(), "**...");

    stars->SetNumberStars(6);
    stars->SetNumberStars(25);
    stars->SetNumberPoints(6);
    stars->SetNumberPoints(1);
    stars->SetNumberPoints(25);
    stars->SetHorizontalGap(5);
    stars->SetHorizontalGap(-1);
    EXPECT_EQ(stars->GetNumberStars(), 6);
    EXPECT_EQ(stars->GetNumberPoints(), 6);
    EXPECT_EQ(stars->GetHorizontalGap(), 5);
    PopHeard();
    Click(*stars, {130, 10}); // the new star is there for clicks, too
    EXPECT_THAT(PopHeard(), ElementsAre("6"));
    EXPECT_EQ(GetStars(), "******");
}

TEST_F(StarRatingTest, OwnersMayRemoveItFromAClickOrKey)
{
    for (bool const byKey : {false, true}) {
        stars = Show(new UI_StarRating, {10, 10, 160, 20});
        stars->SetWantsKeyboardFocus(true);
        stars->UI_GainKeyboardFocus(ui::kFocusMouse);
        stars->NotifyWhenChanged(Callback([this] {
            content->ChildRemove(stars);
            stars = nullptr;
        }));
        if (byKey)
            desk.Press('2');
        else
            Click(*stars, {60, 10});
        EXPECT_EQ(stars, nullptr);
    }
}

class StarRatingDrawTest : public PainterTest { };

TEST_F(StarRatingDrawTest, StarsMayBePaintedWithoutAControl)
{
    StarRatingParams params;
    params.SetTheme(theme);
    params.SetNumberStars(1);
    params.SetNumberPoints(2);
    params.SetAngle(0);
    params.SetRadius(9);
    params.SetInnerRadius(4);
    UI_StarRating::Draw(params, &drawbot);
    EXPECT_THAT(surface.lines.back(), ::testing::HasSubstr("M18,10 L9,14 L0,10 L9,6 L18,10"));
}

} // namespace zylui::controls
