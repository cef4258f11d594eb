/*
 * Builds a page of number fields with units. The lengths share one custom unit, whose native unit
 * sits in a registry, so a single popup switches the unit for all of them. Scale and angle have
 * fixed units and a slider, and stand apart from that switch. Small helpers start the rows and
 * place the fields; the caller then adds what is special to each.
 */
#include "Gallery.h"
#include "zylui/numbers/UI_HotTextUnitNumber.h"
#include "zylui/popups/UI_Popup.h"

#include <initializer_list>

namespace gallery {

using namespace zylui::controls;

namespace {

constexpr CustomNumberEditUnit kRulers{1}; // the unit of all lengths

constexpr zylui::PointT<float> kSize(130, 20);

// Starts no row, so that callers decide whether a number gets its own or stands beside another.
template <class Control>
Control& AddNumber(Rows& rows, double value, std::initializer_list<wchar_t const*> choices)
{
    auto& number = rows.Add<Control>(
        kSize, zylui::Flags<zylui::ULong32>(kUnitNumberStepper | kUnitNumberPopup));
    number.PushSpecialValueString("$$$/gallery/Units/Auto=Auto");
    for (wchar_t const* const choice : choices)
        number.PopupListAppend(choice);
    number.SetDecimalPlaces(2);
    number.SetValue(value);
    return number;
}

UI_UnitNumberEdit& AddField(
    Rows& rows, wchar_t const* name, double value, std::initializer_list<wchar_t const*> choices)
{
    rows.StartRow(name);
    return AddNumber<UI_UnitNumberEdit>(rows, value, choices);
}

// Does not go through AddNumber, since these fields have a slider in place of the popup and a unit
// that does not follow the rulers.
void AddFieldWithSlider(
    Rows& rows, wchar_t const* name, NumberEditUnit unit, double value, double most)
{
    rows.StartRow(name);
    auto& field = rows.Add<UI_UnitNumberEdit>(
        kSize, zylui::Flags<zylui::ULong32>(kUnitNumberStepper | kUnitNumberSlider));
    field.SetUnits(unit);
    field.SetMinMaxValue(0, most, value);
}

// Puts the number in the current row, which is how the two positions come to stand side by side.
void AddHotText(Rows& rows, double value)
{
    auto& number = AddNumber<UI_HotTextUnitNumber>(rows, value, {L"0", L"50%", L"200%"});
    number.SetCustomUnit(kRulers);
}

} // namespace

void FillUnitPage(zylui::ui::UI_SubView& page)
{
    UnitHandlerRegistry& registry = UnitHandlerRegistry::Get();
    // Set before any field uses the unit, and equal to the popup's first item, which is chosen
    // below.
    registry.SetNativeUnit(kRulers, NumberEditUnit_MM);

    Rows rows(page);
    rows.StartGroup(L"Lengths, such as 1in + 6pt or 50%");
    AddField(rows, L"Width", 595, {L"105 mm", L"148 mm", L"210 mm"}).SetCustomUnit(kRulers);
    AddField(rows, L"Height", 842, {L"148 mm", L"210 mm", L"297 mm"}).SetCustomUnit(kRulers);
    auto& leading = AddField(rows, L"Leading", 14, {L"=Auto", L"12 pt", L"18 pt"});
    leading.SetCustomUnit(kRulers);
    leading.SetSpecialValue(0);
    rows.StartRow(L"All in");
    auto& unit = rows.Add<UI_Popup>(kSize);
    unit.SetItems({L"Millimetres", L"Inches", L"Picas", L"Points"});
    unit.SetValue(0);
    unit.NotifyWhenChanged(Callback([&unit, &registry] {
        // The popup's value is the index, so the units must stand in the order of its items: 2 is
        // Picas in both.
        constexpr NumberEditUnit kUnits[] = {
            NumberEditUnit_MM, NumberEditUnit_Inch, NumberEditUnit_Pica, NumberEditUnit_Point};
        registry.SetNativeUnit(kRulers, kUnits[unit.GetValue()]);
    }));

    rows.StartGroup(L"Other units");
    AddFieldWithSlider(rows, L"Scale", NumberEditUnit_Percent, 100, 400);
    AddFieldWithSlider(rows, L"Angle", NumberEditUnit_Degree, 45, 360);

    rows.StartGroup(L"Hot text");
    rows.StartRow(L"Position");
    AddHotText(rows, 72);
    AddHotText(rows, 36);

    rows.StartGroup(L"Disabled, unknown");
    for (bool const isDisabled : {true, false}) {
        // No choices are given here, so the loop in AddNumber appends nothing.
        auto& field = AddField(rows, isDisabled ? L"Disabled" : L"Unknown", 72, {});
        field.SetCustomUnit(kRulers);
        if (isDisabled)
            field.SetDisabled(true);
        else
            field.SetValueUnknown();
    }
}

} // namespace gallery
