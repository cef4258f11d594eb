/*
 * Lays out number fields, hot texts, steppers and dials in various states, group after group.
 * AddField and AddHotText return the new control by reference, so that a call can go on to set
 * what is special about that example. The steppers act together: all four are wired to one count,
 * which is kept nowhere but in the text that shows it.
 */
#include "Gallery.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/numbers/UI_AnglePicker.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/numbers/UI_Stepper.h"

#include <string>

namespace gallery {

using namespace zylui::controls;

namespace {

UI_NumberEdit& AddField(Rows& rows, double value, int decimalPlaces = 0)
{
    auto& field = rows.Add<UI_NumberEdit>({96, 20});
    // Set before the value, so that the field is ready for two decimals when 4.25 arrives.
    field.SetDecimalPlaces(decimalPlaces);
    field.SetValue(value);
    return field;
}

void FillFields(Rows& rows)
{
    rows.StartGroup(L"Fields for numbers and sums, such as 2*3+1");
    rows.StartRow(L"Plain, with a sign");
    AddField(rows, 12);
    AddField(rows, 12).SetAlwaysShowSign(true);
    rows.StartRow(L"With a unit");
    AddField(rows, 4.25, 2).SetInlineUnit(L"cm", false);
    AddField(rows, 4.25, 2).SetInlineUnit(L"\u20AC", true);
    rows.StartRow(L"From 0 to 100");
    auto& limited = AddField(rows, 50);
    limited.SetMinMaxValue(0, 100, 50);
    limited.SetUseErrorState(true);
    rows.StartRow(L"Drag with Control");
    AddField(rows, 30).SetModifiedScrubbing(true);
    rows.StartRow(L"Disabled, unknown");
    AddField(rows, 12).SetDisabled(true);
    AddField(rows, 12).SetValueUnknown();
}

UI_HotTextNumber& AddHotText(Rows& rows, double value, wchar_t const* label)
{
    auto& number = rows.Add<UI_HotTextNumber>({96, 18});
    number.SetTextLabel(label);
    number.SetValue(value);
    return number;
}

void FillHotTexts(Rows& rows)
{
    rows.StartGroup(L"Hot text to drag, click and type over");
    rows.StartRow(L"Plain, with a label", 18);
    AddHotText(rows, 12, L"");
    AddHotText(rows, 72, L"dpi").SetOverwritePostLabel(false);
    rows.StartRow(L"Slower below 10", 18);
    auto& curved = AddHotText(rows, 10, L"%");
    curved.SetMinValue(0);
    curved.SetMaxValue(100);
    // The points pair a share of the way with a value: the first half covers 0 to 10 and the
    // second 10 to 100, nine times as much, so the number moves more slowly below 10. The end
    // points match the range set above.
    for (NumberSegmentT<double> const point : {NumberSegmentT<double>{0, 0},
             NumberSegmentT<double>{0.5, 10}, NumberSegmentT<double>{1, 100}})
        curved.AddSliderSegment(point);
    rows.StartRow(L"Disabled, unknown", 18);
    AddHotText(rows, 12, L"").SetDisabled(true);
    AddHotText(rows, 12, L"").SetValueUnknown();
}

void FillSteppers(Rows& rows)
{
    rows.StartGroup(L"Steppers");
    rows.StartRow(L"Arrows, buttons, hover");
    using Text = boost::intrusive_ptr<UI_StaticText>;
    std::vector<UI_Stepper*> steppers;
    for (auto const style : {UI_Stepper::kStepperArrowsOnly, UI_Stepper::kStepperLikeButton,
             UI_Stepper::kStepperLikeButtonOnHover, UI_Stepper::kStepperLikeButton}) {
        steppers.push_back(&rows.Add<UI_Stepper>({18, 20}));
        steppers.back()->SetDrawStyle(style);
    }
    steppers.back()->SetDisabled(true);

    Text const count(&rows.Add<UI_StaticText>({60, 16}));
    // The inner function holds its own counted pointer to the text, so the text lives as long as
    // any of the callbacks. The outer one refers to the local count and is used just within this
    // function.
    auto const makeStep = [&count](int step) {
        return Callback([count, step] {
            count->SetValue(std::to_wstring(std::stoi(count->GetValue()) + step));
        });
    };
    // Has to be a number before the first click, as std::stoi throws on an empty text. From 0, up
    // gives 1 and down gives -1.
    count->SetValue(L"0");
    for (UI_Stepper* const stepper : steppers) {
        stepper->mUpCallback = makeStep(1);
        stepper->mDownCallback = makeStep(-1);
    }
}

void FillDials(Rows& rows)
{
    constexpr zylui::PointT<float> kSize(30, 30);

    rows.StartGroup(L"Dials");
    rows.StartRow(L"Disabled, unknown, too", kSize.y);
    for (bool const isDisabled : {false, true}) {
        auto& dial = rows.Add<UI_AnglePicker>(kSize);
        dial.SetValue(45);
        dial.SetDisabled(isDisabled);
    }
    // Gets no value, which makes it the unknown one of the row.
    rows.Add<UI_AnglePicker>(kSize);
    auto& dial = rows.Add<UI_AnglePicker>({kSize.x + 61, kSize.y});
    dial.SetValue(120);
    dial.ShowEditBox(/*withDegreeLabel=*/false);
}

} // namespace

void FillNumberPage(zylui::ui::UI_SubView& page)
{
    Rows rows(page);
    FillFields(rows);
    FillHotTexts(rows);
    FillSteppers(rows);
    FillDials(rows);
}

} // namespace gallery
