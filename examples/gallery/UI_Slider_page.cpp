#include "Gallery.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/sliders/UI_Slider.h"

namespace gallery {

using namespace zylui::controls;
using zylui::PointT;

namespace {

UI_Slider& PlaceSlider(zylui::ui::UI_Container& parent, PointT<float> const& place, float length,
    SliderDirection direction, bool hasBorder, double value)
{
    float const thickness = UI_Slider::GetRecommendedSize(direction, hasBorder);
    PointT<float> const size = IsHorizontalSliderDirection(direction)
        ? PointT<float>(length, thickness)
        : PointT<float>(thickness, length);
    auto& slider = Place<UI_Slider>(parent, RectT<float>(place, size), direction, hasBorder);
    slider.SetExtent({0, 100});
    slider.SetValue(value);
    slider.SetWantsKeyboardFocus(true);
    return slider;
}

UI_ScrollBar& PlaceScrollBar(zylui::ui::UI_Container& parent, RectT<float> const& frame)
{
    bool const horizontal = frame.Width() > frame.Height();
    auto& bar = Place<UI_ScrollBar>(parent, frame,
        zylui::Flags<zylui::ULong32>(horizontal ? kScrollBarHorizontal : kScrollBarVertical));
    bar.SetExtent({0, 100});
    bar.SetValue({20, 55});
    return bar;
}

} // namespace

void FillSliderPage(zylui::ui::UI_SubView& page)
{
    PlaceCaption(page, 16, L"Sliders");
    auto& number = Place<UI_StaticText>(page, {234, 49, 60, 16});
    auto& slider = PlaceSlider(page, {24, 50}, 200, kSliderPointsUp, false, 40);
    auto const show = [&slider, &number] {
        number.SetValue(std::to_wstring(static_cast<int>(slider.GetValue())));
    };
    slider.SetSnapToIntegralValues(true);
    slider.NotifyWhenChangedInteractively(
        MakeMessageHandler<UI_InteractiveControlChangedMessage>([show](auto*) { show(); }));
    show();
    PlaceSlider(page, {24, 76}, 200, kSliderPointsDown, false, 60);
    PlaceSlider(page, {24, 100}, 200, kSliderPointsUpAndDown, false, 25);
    PlaceSlider(page, {24, 128}, 200, kSliderPointsUp, false, 50).SetDisabled(true);

    auto& ticks = PlaceSlider(page, {24, 162}, 200, kSliderPointsUp, false, 75);
    ticks.SetTicks({0, 0.25f, 0.5f, 0.75f, 1});
    ticks.SetShowTicks(true);
    PlaceSlider(page, {24, 192}, 200, kSliderPointsUp, true, 30);

    float x = 320;
    for (bool const hasBorder : {false, true}) {
        for (auto const direction :
            {kSliderPointsLeft, kSliderPointsRight, kSliderPointsLeftAndRight}) {
            PlaceSlider(page, {x, 50}, 170, direction, hasBorder, 60);
            x += 42;
        }
    }

    PlaceCaption(page, 246, L"Scroll bars");
    PlaceScrollBar(page, {24, 280, 250, 13});
    PlaceScrollBar(page, {24, 304, 250, 13}).SetScrollButtonsTogether(true);
    PlaceScrollBar(page, {24, 328, 250, 13}).SetValue({0, 100});
    PlaceScrollBar(page, {24, 352, 250, 13}).SetDisabled(true);
    PlaceScrollBar(page, {320, 280, 13, 100});
    PlaceScrollBar(page, {362, 280, 13, 100}).SetScrollButtonsTogether(true);
    PlaceScrollBar(page, {404, 280, 13, 100}).SetDisabled(true);
}

} // namespace gallery
