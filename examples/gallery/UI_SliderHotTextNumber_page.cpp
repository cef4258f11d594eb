/*
 * Fills a page with sliders that are joined to a number, first simple ones and then combos with a
 * unit and three labels. AddSlider and AddCombo do the common setup; what differs comes in as
 * arguments or is changed afterwards through the reference that AddSlider returns.
 */
#include "Gallery.h"
#include "zylui/numbers/UI_ComboSliderT.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/numbers/UI_SliderHotTextNumber.h"
#include "zylui/sliders/RampImages.h"

namespace gallery {

using namespace zylui;
using namespace zylui::controls;

namespace {

UI_SliderHotTextNumber& AddSlider(Rows& rows, PointT<float> const& size,
    std::pair<double, double> extent, double value, SliderDirection direction = kSliderPointsUp)
{
    auto& slider = rows.Add<UI_SliderHotTextNumber>(size, direction);
    slider.Init();
    slider.GetHotTextNumber()->SetIncrement(1);
    // The range goes in before the value, so the value is set against the range it belongs to, as
    // 440 is against 0 to 8000.
    slider.SetExtent(extent);
    slider.SetValue(value);
    return slider;
}

void FillSlidersWithNumber(Rows& rows)
{
    constexpr PointT<float> kSize(390, 18);
    constexpr PointT<float> kUpright(70, 110);

    rows.StartGroup(L"With a number to type and to drag");
    rows.StartRow(L"Plain", kSize.y);
    AddSlider(rows, kSize, {-100, 100}, 25);
    rows.StartRow(L"Logarithmic", kSize.y);
    auto& logarithmic = AddSlider(rows, kSize, {0, 8000}, 440);
    logarithmic.SetLogarithmicScaler(true);
    logarithmic.SetHotTextLabel(L" Hz");
    rows.StartRow(L"Snaps to 0", kSize.y);
    AddSlider(rows, kSize, {-50, 100}, 30).EnableSnapping(true);
    rows.StartRow(L"As long as the next", kSize.y);
    auto& follower = AddSlider(rows, kSize, {0, 1}, 0.5);
    follower.SetDecimalPlaces(2);
    // Replaces the step of 1 from AddSlider, which would cross the whole range of 0 to 1 at once.
    follower.GetHotTextNumber()->SetIncrement(0.01);
    rows.StartRow(L"Shorter", kSize.y);
    auto& master = AddSlider(rows, {320, kSize.y}, {0, 1000}, 500);
    // Needs a pointer to the slider of the next row, so it has to wait until that one is placed.
    follower.SetChainSliderWidthToAnotherSlider(&master);
    rows.StartRow(L"Upright, disabled", kUpright.y);
    AddSlider(rows, kUpright, {0, 100}, 40, kSliderPointsLeft);
    AddSlider(rows, kUpright, {0, 100}, 40, kSliderPointsLeft).SetDisabled(true);
}

template <class Combo> void AddCombo(Rows& rows, wchar_t const* name, NumberEditUnit unit)
{
    constexpr PointT<float> kSize(390, 36);

    rows.StartRow(name, kSize.y);
    auto& combo = rows.Add<Combo>(kSize, kSliderPointsUp);
    combo.ShowEditBox();
    combo.SetUnits(unit);
    combo.SetExtent({0, 360});
    combo.SetValue(205);
    combo.SetLeftMiniLabelText(L"Low");
    combo.SetCenterMiniLabelText(L"Middle");
    combo.SetRightMiniLabelText(L"High");
    // Tested at compile time: for a Combo that is not a UI_ColorRamp the call is dropped, so that
    // class need not have UpdateGradient.
    if constexpr (std::is_base_of_v<UI_ColorRamp, Combo>)
        combo.UpdateGradient(new HSBRampImage(/*vertical=*/false, -1, 80, 90));
}

} // namespace

void FillNumberSliderPage(ui::UI_SubView& page)
{
    Rows rows(page);
    FillSlidersWithNumber(rows);
    rows.StartGroup(L"With a unit and labels");
    AddCombo<UI_ComboSliderT<0>>(rows, L"Field", NumberEditUnit_MM);
    AddCombo<UI_ComboBaseSliderT<UI_Slider, UI_HotTextUnitNumber>>(
        rows, L"Hot text", NumberEditUnit_Point);
    AddCombo<UI_ComboSliderT<1>>(rows, L"Colour ramp", NumberEditUnit_Degree);
}

} // namespace gallery
