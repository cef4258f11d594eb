#include "zylui/archives/NumberAdapters.h"

#include "zylui/archives/ButtonAdapters.h"
#include "zylui/archives/TextAdapters.h"
#include "zylui/archives/ViewAdapters.h"

namespace zylui::ui {

using namespace controls;

namespace {

constexpr std::initializer_list<char const*> kDirections = {"X_POINTER_UP", "X_POINTER_DOWN",
    "X_POINTER_UP_AND_DOWN", "Y_POINTER_LEFT", "Y_POINTER_RIGHT", "Y_POINTER_LEFT_AND_RIGHT"};

// Only fields that people may empty are archived without a number.
void SetNumber(UI_NumberEdit& field, double number)
{
    if (std::isnan(number))
        field.SetAllowEmptyNumberField(true);
    field.SetValue(number);
}

// A click beside the thumb goes on by a page, or brings the thumb there.
template <class Slider> bool PagesOnClick(Slider& slider)
{
    return slider.GetLeftClickBackgroundClickBehavior() == kSliderBackgroundClick_Page;
}

template <class Slider> void SetPagesOnClick(Slider& slider, bool pages)
{
    slider.SetLeftClickBackgroundClickBehavior(
        pages ? kSliderBackgroundClick_Page : kSliderBackgroundClick_JumpToClick);
}

// A logarithmic slider goes from 0 to 1, whatever its number does.
std::pair<double, double> GetLimits(UI_SliderHotTextNumber& slider)
{
    auto const number = slider.GetHotTextNumber();
    return {number->GetMinValue(), number->GetMaxValue()};
}

std::pair<double, double> GetSnap(UI_SliderHotTextNumber& slider)
{
    std::pair<double, double> snap;
    slider.GetSnapToValue(snap.first, snap.second);
    return snap;
}

std::pair<PointT<float>, PointT<float>> GetLabelPlaces(UI_SliderHotTextNumber& slider)
{
    std::pair<PointT<float>, PointT<float>> places;
    slider.GetManualExtentLabelsLocations(places.first, places.second);
    return places;
}

PropertyTable<UI_SliderHotTextNumber> GetSliderHotTextNumberProperties()
{
    using Slider = UI_SliderHotTextNumber;
    return PropertyTable<Slider>()
        .Value("value", &Slider::GetValue, &Slider::SetValue, 0.0)
        .ReadLast()
        .ValuePair("minValue", "maxValue", GetLimits, &Slider::SetExtent)
        .Choice("direction", kDirections, &Slider::GetDirection, &Slider::SetDirection)
        .Value("showExtentLabels", &Slider::AreExtentLabelsShown, &Slider::ShowExtentLabels, false)
        .Value("maxExtentLabelPadding", &Slider::GetAppendedPaddingOfMaxExtentLabel,
            &Slider::AppendPaddingToMaxExtentLabel, 0.f)
        .Value("allowManualExtentLabelsLoc", &Slider::GetAllowExtentLabelsManualPlacement,
            &Slider::SetAllowExtentLabelsManualPlacement, false)
        .ValuePair(
            "minManualExtentLabelLocX", "minManualExtentLabelLocY",
            [](Slider& slider) { return GetLabelPlaces(slider).first; },
            [](Slider& slider, PointT<float> const& place) {
                slider.SetManualExtentLabelsLocations(place, GetLabelPlaces(slider).second);
            })
        .ValuePair(
            "maxManualExtentLabelLocX", "maxManualExtentLabelLocY",
            [](Slider& slider) { return GetLabelPlaces(slider).second; },
            [](Slider& slider, PointT<float> const& place) {
                slider.SetManualExtentLabelsLocations(GetLabelPlaces(slider).first, place);
            })
        .Value("enableSnapping", &Slider::IsSnappingEnabled, &Slider::EnableSnapping, false)
        .Value(
            "snapToValue", [](Slider& slider) { return GetSnap(slider).first; },
            [](Slider& slider, double value) {
                slider.SetSnapToValue(value, GetSnap(slider).second);
            },
            0.0)
        .Value(
            "snapTolerance", [](Slider& slider) { return GetSnap(slider).second; },
            [](Slider& slider, double distance) {
                slider.SetSnapToValue(GetSnap(slider).first, distance);
            },
            5.0)
        .Value("logarithmicScale", &Slider::IsLogarithmicScalerSet, &Slider::SetLogarithmicScaler,
            false)
        .Text("hottextLabel", &Slider::GetHotTextLabel, &Slider::SetHotTextLabel)
        .Value(
            "hottextIncrement",
            [](Slider& slider) { return slider.GetHotTextNumber()->GetIncrement(); },
            [](Slider& slider, double step) { slider.GetHotTextNumber()->SetIncrement(step); }, 0.1)
        .Value("hottextDecimalPlaces", &Slider::GetDecimalPlaces, &Slider::SetDecimalPlaces,
            ULong32(0))
        .Value("allowHottextManualPlacement", &Slider::GetAllowHotTextManualPlacement,
            &Slider::SetAllowHotTextManualPlacement, true)
        .ValuePair(
            "hottextManualPlacementX", "hottextManualPlacementY",
            [](Slider& slider) {
                auto const frame = slider.GetHotTextNumber()->UI_GetLocalRectF(true);
                return PointT<float>(frame.Left(), frame.Top());
            },
            &Slider::SetManualHotTextLocation)
        .Value(
            "hottextVisibility", &Slider::GetHotTextVisibility, &Slider::SetHotTextVisibility, true)
        .Value("sliderThickness", &Slider::GetSliderThickness, &Slider::SetSliderThickness, 13.f)
        .Value(
            "sliderPageSize", [](Slider& slider) { return slider.GetSlider()->GetPageSize(); },
            [](Slider& slider, double size) { slider.GetSlider()->SetPageSize(size); }, 0.0)
        .Value(
            "sliderLineSize", [](Slider& slider) { return slider.GetSlider()->GetLineSize(); },
            [](Slider& slider, double size) { slider.GetSlider()->SetLineSize(size); }, 0.0)
        .Value(
            "sliderClickBehavior_page",
            [](Slider& slider) { return PagesOnClick(*slider.GetSlider()); },
            [](Slider& slider, bool pages) { SetPagesOnClick(*slider.GetSlider(), pages); }, false)
        .ValuePair("sliderLocationX", "sliderLocationY", &Slider::GetSliderLocation,
            [](Slider& slider, PointT<float> const& place) {
                slider.SetSliderLocation(place, /*adjust=*/false);
            });
}

} // namespace

UI_NumberEditAdapter const* GetUI_NumberEditAdapter()
{
    static UI_NumberEditAdapter const adapter(L"zylui::controls::UI_NumberEdit",
        GetUI_TextEditAdapter(), true, false, {80, 19},
        PropertyTable<UI_NumberEdit>()
            .Number("value", &UI_NumberEdit::GetValue, SetNumber)
            .ReadLast()
            .Value("minValue", &UI_NumberEdit::GetMinValue, &UI_NumberEdit::SetMinValue, 0.0)
            .Value("maxValue", &UI_NumberEdit::GetMaxValue, &UI_NumberEdit::SetMaxValue, 0.0)
            .Value("decimalPlaces", &UI_NumberEdit::GetDecimalPlaces,
                &UI_NumberEdit::SetDecimalPlaces, Long32(0))
            .NumberFormat());
    return &adapter;
}

UI_HotTextNumberAdapter const* GetUI_HotTextNumberAdapter()
{
    static UI_HotTextNumberAdapter const adapter(L"zylui::controls::UI_HotTextNumber",
        GetUI_HotTextAdapter(), true, false, {80, 19},
        PropertyTable<UI_HotTextNumber>()
            .Number("value", &UI_HotTextNumber::GetValue, &UI_HotTextNumber::SetValue)
            .ReadLast()
            .Value("minValue", &UI_HotTextNumber::GetMinValue, &UI_HotTextNumber::SetMinValue, 0.0)
            .Value("maxValue", &UI_HotTextNumber::GetMaxValue, &UI_HotTextNumber::SetMaxValue, 0.0)
            .Value("decimalPlaces", &UI_HotTextNumber::GetDecimalPlaces,
                &UI_HotTextNumber::SetDecimalPlaces, Long32(0))
            .Value(
                "increment", &UI_HotTextNumber::GetIncrement, &UI_HotTextNumber::SetIncrement, 0.0)
            .Value("shiftIncrement", &UI_HotTextNumber::GetShiftModifierIncrement,
                &UI_HotTextNumber::SetShiftModifierIncrement, 0.0)
            .Value("cmdIncrement", &UI_HotTextNumber::GetCmdModifierIncrement,
                &UI_HotTextNumber::SetCmdModifierIncrement, 0.0)
            .Value("numericInput", &UI_HotTextNumber::GetNumericInput,
                &UI_HotTextNumber::SetNumericInput, false)
            .NumberFormat());
    return &adapter;
}

UI_AnglePickerAdapter const* GetUI_AnglePickerAdapter()
{
    static UI_AnglePickerAdapter const adapter(L"zylui::controls::UI_AnglePicker",
        GetUI_ButtonAdapter(), true, false, {15, 15},
        PropertyTable<UI_AnglePicker>().Value(
            "value", &UI_AnglePicker::GetValue, &UI_AnglePicker::SetValue, 0.0));
    return &adapter;
}

UI_KnobAdapter const* GetUI_KnobAdapter()
{
    static UI_KnobAdapter const adapter(L"zylui::controls::UI_Knob", GetUI_AnglePickerAdapter(),
        true, false, {15, 15},
        PropertyTable<UI_Knob>()
            .Value("minValue", &UI_Knob::GetMinValue, &UI_Knob::SetMinValue, 0.0)
            .Value("maxValue", &UI_Knob::GetMaxValue, &UI_Knob::SetMaxValue, 100.0)
            .Value("increment", &UI_Knob::GetIncrement, &UI_Knob::SetIncrement, 1.0)
            .Value("shiftIncrement", &UI_Knob::GetShiftModifierIncrement,
                &UI_Knob::SetShiftModifierIncrement, 10.0)
            .Value("cmdIncrement", &UI_Knob::GetCmdModifierIncrement,
                &UI_Knob::SetCmdModifierIncrement, 0.3));
    return &adapter;
}

UI_SliderTAdapter const* GetUI_SliderTAdapter()
{
    static UI_SliderTAdapter const adapter(GetUI_InteractiveControlViewAdapter(), false, false);
    return &adapter;
}

UI_ScrollBarAdapter::UI_ScrollBarAdapter(UTF16String const& name,
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren,
    PointT<float> const& defaultSize, ScrollBarFlag direction)
    : NodeAdapterT(name, baseAdapter, canCreate, canHaveChildren, defaultSize,
        PropertyTable<UI_ScrollBar>()
            .ValuePair("minValue", "maxValue", &UI_ScrollBar::GetExtent, &UI_ScrollBar::SetExtent)
            .Value("pageSize", &UI_ScrollBar::GetPageSize, &UI_ScrollBar::SetPageSize, 0.f)
            .Value("lineSize", &UI_ScrollBar::GetLineSize, &UI_ScrollBar::SetLineSize, 0.f)
            .Value("clickBehavior_page", PagesOnClick<UI_ScrollBar>, SetPagesOnClick<UI_ScrollBar>,
                false),
        [direction] { return new UI_ScrollBar(Flags<ULong32>(direction)); })
{
}

UI_ScrollBarAdapter const* GetUI_ScrollBarAdapter()
{
    static UI_ScrollBarAdapter const adapter(
        L"zylui::controls::UI_ScrollBar", GetUI_SliderTAdapter(), false, false);
    return &adapter;
}

template <ScrollBarFlag kDirection>
DirectedScrollBarAdapterT<kDirection>::DirectedScrollBarAdapterT(
    UI_NodeAdapterBase const* baseAdapter, bool canCreate, bool canHaveChildren)
    : UI_ScrollBarAdapter(kDirection == kScrollBarVertical ? L"zylui::controls::UI_ScrollBar_V"
                                                           : L"zylui::controls::UI_ScrollBar_H",
        baseAdapter, canCreate, canHaveChildren,
        kDirection == kScrollBarVertical ? PointT<float>(UI_ScrollBar::GetDefaultSize(), 100)
                                         : PointT<float>(100, UI_ScrollBar::GetDefaultSize()),
        kDirection)
{
}

template <ScrollBarFlag kDirection>
bool DirectedScrollBarAdapterT<kDirection>::DoesWorkWithNode(NodePtr node) const
{
    auto const* const bar = dynamic_cast<UI_ScrollBar*>(node.get());
    return bar && bar->GetFlags().IsSet(kDirection);
}

template class ZYLUI_API DirectedScrollBarAdapterT<kScrollBarVertical>;
template class ZYLUI_API DirectedScrollBarAdapterT<kScrollBarHorizontal>;

UI_ScrollBarVerticalAdapter const* GetUI_ScrollBarVerticalAdapter()
{
    static UI_ScrollBarVerticalAdapter const adapter(GetUI_ScrollBarAdapter(), true, false);
    return &adapter;
}

UI_ScrollBarHorizontalAdapter const* GetUI_ScrollBarHorizontalAdapter()
{
    static UI_ScrollBarHorizontalAdapter const adapter(GetUI_ScrollBarAdapter(), true, false);
    return &adapter;
}

UI_SliderAdapter const* GetUI_SliderAdapter()
{
    static UI_SliderAdapter const adapter(L"zylui::controls::UI_Slider", GetUI_SliderTAdapter(),
        true, false, {100, UI_Slider::GetDefaultSize(kSliderPointsUp, /*hasBorder=*/false)},
        PropertyTable<UI_Slider>()
            .Value("value", &UI_Slider::GetValue, &UI_Slider::SetValue, 0.0)
            .ReadLast()
            .ValuePair("minValue", "maxValue", &UI_Slider::GetExtent, &UI_Slider::SetExtent)
            .Value("pageSize", &UI_Slider::GetPageSize, &UI_Slider::SetPageSize, 0.0)
            .Value("lineSize", &UI_Slider::GetLineSize, &UI_Slider::SetLineSize, 0.0)
            .Value("clickBehavior_page", PagesOnClick<UI_Slider>, SetPagesOnClick<UI_Slider>, false)
            .Choice("direction", kDirections, &UI_Slider::GetDirection, &UI_Slider::SetDirection),
        [] {
            boost::intrusive_ptr<UI_Slider> const slider(new UI_Slider(kSliderPointsUp));
            slider->SetValue(50);
            slider->SetExtent({0, 100});
            return slider;
        });
    return &adapter;
}

UI_SliderHotTextNumberAdapter const* GetUI_SliderHotTextNumberAdapter()
{
    static UI_SliderHotTextNumberAdapter const adapter(L"zylui::controls::UI_SliderHotTextNumber",
        GetUI_InteractiveControlViewAdapter(), true, true, {200, 21},
        GetSliderHotTextNumberProperties(), [] {
            boost::intrusive_ptr<UI_SliderHotTextNumber> const slider(new UI_SliderHotTextNumber);
            slider->Init();
            return slider;
        });
    return &adapter;
}

} // namespace zylui::ui
