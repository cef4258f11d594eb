#include "Gallery.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/numbers/UI_UnitNumberEdit.h"
#include "zylui/popups/UI_Popup.h"

#include <initializer_list>

namespace gallery {

using namespace zylui::controls;

namespace {

constexpr CustomNumberEditUnit kRulers{1}; // the unit of all lengths

UI_UnitNumberEdit& AddField(
    Rows& rows, wchar_t const* name, double value, std::initializer_list<wchar_t const*> choices)
{
    rows.StartRow(name);
    auto& field = rows.Add<UI_UnitNumberEdit>(
        {130, 20}, zylui::Flags<zylui::ULong32>(kUnitNumberStepper | kUnitNumberPopup));
    field.PushSpecialValueString("$$$/gallery/Units/Auto=Auto");
    for (wchar_t const* const choice : choices)
        field.PopupListAppend(choice);
    field.SetDecimalPlaces(2);
    field.SetValue(value);
    return field;
}

} // namespace

void FillUnitPage(zylui::ui::UI_SubView& page)
{
    UnitHandlerRegistry& registry = UnitHandlerRegistry::Get();
    registry.SetNativeUnit(kRulers, NumberEditUnit_MM);

    Rows rows(page);
    rows.StartGroup(L"Lengths, such as 1in + 6pt or 50%");
    AddField(rows, L"Width", 595, {L"105 mm", L"148 mm", L"210 mm"}).SetCustomUnit(kRulers);
    AddField(rows, L"Height", 842, {L"148 mm", L"210 mm", L"297 mm"}).SetCustomUnit(kRulers);
    auto& leading = AddField(rows, L"Leading", 14, {L"=Auto", L"12 pt", L"18 pt"});
    leading.SetCustomUnit(kRulers);
    leading.SetSpecialValue(0);
    rows.StartRow(L"All in");
    auto& unit = rows.Add<UI_Popup>({130, 20});
    unit.SetItems({L"Millimetres", L"Inches", L"Picas", L"Points"});
    unit.SetValue(0);
    unit.NotifyWhenChanged(MakeMessageHandler<UI_ControlChangedMessage>([&unit, &registry](auto*) {
        constexpr NumberEditUnit kUnits[] = {
            NumberEditUnit_MM, NumberEditUnit_Inch, NumberEditUnit_Pica, NumberEditUnit_Point};
        registry.SetNativeUnit(kRulers, kUnits[unit.GetValue()]);
    }));

    rows.StartGroup(L"Other units");
    AddField(rows, L"Scale", 100, {L"50%", L"100%", L"200%"}).SetUnits(NumberEditUnit_Percent);
    AddField(rows, L"Angle", 45, {L"0\u00B0", L"45\u00B0", L"90\u00B0"})
        .SetUnits(NumberEditUnit_Degree);

    rows.StartGroup(L"Disabled, unknown");
    for (bool const isDisabled : {true, false}) {
        auto& field = AddField(rows, isDisabled ? L"Disabled" : L"Unknown", 72, {});
        field.SetCustomUnit(kRulers);
        if (isDisabled)
            field.SetDisabled(true);
        else
            field.SetValueUnknown();
    }
}

} // namespace gallery
