#include "zylui/numbers/UI_HotTextNumber.h"

#include "StartTyping.h"
#include "zylcore/numbers/Numbers.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

void UI_HotTextNumber::BeginInPlaceEdit(
    bool beginChange, ui::FocusChangeReason reason, UTF16String const& initialText)
{
    auto const keepAlive = HoldIfCounted(this);
    RemoveInPlaceEditControl(false);
    boost::intrusive_ptr<UI_NumberEdit> const edit(
        new UI_NumberEdit(GetNumberData(), GetEditTextFlags()));
    edit->SetFormatFlags(edit->GetFormatFlags().Set(zylcore::utility::kFormatNoTrailingZeros));
    edit->SetDecimalPlaces(GetInPlaceEditDecimalPlaces());
    edit->SetDisplayBorder(GetInPlaceEditShowFocus());
    edit->SetNumericInput(GetNumericInput());
    edit->SetWantsInPlaceLiveUpdate(GetWantsInPlaceLiveUpdate());
    edit->SetAllowEmptyNumberField(GetAllowEmptyNumberField());
    edit->SetMargins(0, 0);
    UTF16String const lastNumber = edit->GetLabelText();
    if (IsValueUnknown())
        edit->SetValueUnknown();
    OpenEditor(edit, beginChange, reason);
    StartTyping(*edit, initialText, lastNumber);
}

void UI_HotTextNumber::UpdateEditFromValue()
{
    GetInlineEditControl(false)->SetValue(GetValue());
}

void UI_HotTextNumber::UpdateValueFromEdit()
{
    auto const edit = GetInlineEditControl(false);
    TakeValue(edit->GetValue()); // an unknown one keeps its number
    if (edit->IsValueUnknown())
        SetValueUnknown();
}

} // namespace zylui::controls
