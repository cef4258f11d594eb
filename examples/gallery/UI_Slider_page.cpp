/*
 * Fills a page with sliders, knobs, a popup slider and scroll bars, in the order of the calls in
 * FillSliderPage. The helpers work out size and direction and set a range of 0 to 100 with a value
 * inside it, and ShowWhole ties a text to a slider. FillKnobs starts no group of its own, so its
 * row lands under the heading of the sliders and has to come right after them.
 */
#include "Gallery.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/numbers/UI_Knob.h"
#include "zylui/popups/UI_PopupSlider.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/sliders/UI_Slider.h"

namespace gallery {

using namespace zylui::controls;
using zylui::PointT;

namespace {

UI_Slider& AddSlider(
    Rows& rows, float length, SliderDirection direction, bool hasBorder, double value)
{
    float const thickness = UI_Slider::GetRecommendedSize(direction, hasBorder);
    // Length runs along the slider and thickness across it. A length of 200 pointing up gives 200
    // by the thickness, and 72 pointing left gives the thickness by 72.
    PointT<float> const size = IsHorizontalSliderDirection(direction)
        ? PointT<float>(length, thickness)
        : PointT<float>(thickness, length);
    auto& slider = rows.Add<UI_Slider>(size, direction, hasBorder);
    slider.SetExtent({0, 100});
    slider.SetValue(value);
    return slider;
}

UI_ScrollBar& AddScrollBar(Rows& rows, PointT<float> const& size)
{
    // The shape picks the direction: 250 by 13 is horizontal and 13 by 64 vertical. A square would
    // count as vertical.
    auto& bar = rows.Add<UI_ScrollBar>(size,
        zylui::Flags<zylui::ULong32>(size.x > size.y ? kScrollBarHorizontal : kScrollBarVertical));
    bar.SetExtent({0, 100});
    bar.SetValue({20, 55});
    return bar;
}

// The text follows the slider.
void ShowWhole(UI_Slider& slider, UI_StaticText& text, std::wstring const& label)
{
    // Slider and text are captured by reference and have to outlive the callback; the label is
    // copied, as the caller's string is a temporary.
    auto const show = [&slider, &text, label] {
        text.SetValue(label + std::to_wstring(static_cast<int>(slider.GetValue())));
    };
    // The cast in show cuts off fractions, so 39.9 would read 39. With whole values nothing is
    // lost.
    slider.SetSnapToIntegralValues(true);
    slider.NotifyWhenChangedInteractively(Callback(show));
    // The callback waits for a change, so this call writes the first text.
    show();
}

void FillSliders(Rows& rows)
{
    constexpr float kLength = 200;
    constexpr float kRow = 18;
    constexpr float kUpright = 72;

    rows.StartGroup(L"Sliders");
    rows.StartRow(L"Points up", kRow);
    auto& slider = AddSlider(rows, kLength, kSliderPointsUp, false, 40);
    auto& number = rows.Add<UI_StaticText>({60, 16});
    ShowWhole(slider, number, L"");
    rows.StartRow(L"Points down", kRow);
    AddSlider(rows, kLength, kSliderPointsDown, false, 60);
    rows.StartRow(L"Both", kRow);
    AddSlider(rows, kLength, kSliderPointsUpAndDown, false, 25);
    rows.StartRow(L"With ticks", kRow);
    auto& ticks = AddSlider(rows, kLength, kSliderPointsUp, false, 75);
    // Ticks are given from 0 to 1 here, although the value runs from 0 to 100.
    ticks.SetTicks({0, 0.25f, 0.5f, 0.75f, 1});
    ticks.SetShowTicks(true);
    rows.StartRow(L"Framed, disabled", 27);
    AddSlider(rows, 150, kSliderPointsUp, true, 30);
    AddSlider(rows, 150, kSliderPointsUp, true, 30).SetDisabled(true);
    rows.StartRow(L"Upright", kUpright);
    for (bool const hasBorder : {false, true}) {
        for (auto const direction :
            {kSliderPointsLeft, kSliderPointsRight, kSliderPointsLeftAndRight})
            AddSlider(rows, kUpright, direction, hasBorder, 60);
    }
}

void FillKnobs(Rows& rows)
{
    constexpr PointT<float> kSize(40, 40);

    rows.StartRow(L"Knobs, popup slider", kSize.y);
    for (int i = 0; i < 3; ++i) { // plain, unknown, disabled
        auto& knob = rows.Add<UI_Knob>(kSize);
        knob.SetMinValue(-135);
        knob.SetMaxValue(135);
        // The second knob gets a range but no value.
        if (i != 1)
            knob.SetValue(45);
        knob.SetDisabled(i == 2);
    }

    auto& opacity = rows.Add<UI_StaticText>({90, 16});
    auto& popup = rows.Add<UI_PopupSlider>({24, 20}, 150, 16);
    // The text listens to the slider inside the popup, not to the popup itself.
    ShowWhole(*popup.GetSlider(), opacity, L"Opacity ");
}

void FillScrollBars(Rows& rows)
{
    constexpr PointT<float> kSize(250, 13);
    constexpr PointT<float> kUpright(13, 64);

    rows.StartGroup(L"Scroll bars");
    rows.StartRow(L"Arrows at the ends", kSize.y);
    AddScrollBar(rows, kSize);
    rows.StartRow(L"Together", kSize.y);
    AddScrollBar(rows, kSize).SetScrollButtonsTogether(true);
    rows.StartRow(L"Disabled", kSize.y);
    AddScrollBar(rows, kSize).SetDisabled(true);
    rows.StartRow(L"Upright", kUpright.y);
    AddScrollBar(rows, kUpright);
    AddScrollBar(rows, kUpright).SetScrollButtonsTogether(true);
    AddScrollBar(rows, kUpright).SetDisabled(true);
}

} // namespace

void FillSliderPage(zylui::ui::UI_SubView& page)
{
    Rows rows(page);
    FillSliders(rows);
    FillKnobs(rows);
    FillScrollBars(rows);
}

} // namespace gallery
