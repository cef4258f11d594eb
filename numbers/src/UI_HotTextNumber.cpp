#include "zylui/numbers/UI_HotTextNumber.h"

#include "zylcore/numbers/Numbers.h"
#include "zylui/resources/ResourceManager.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

void UI_HotTextNumber::BeginInPlaceEdit(
    bool beginChange, ui::FocusChangeReason reason, UTF16String const& initialText)
{
    constexpr int kTextCursor = 1;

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
    OpenEditor(edit, GetOverwritePostLabel() ? GetTextDrawableRect() : GetEditControlRectF(),
        beginChange, reason);
    if (!edit->UI_HasKeyboardFocus(false))
        return; // a listener has ended it

    if (initialText != kNoInitialText) {
        edit->BeginInteractiveChangeWithText(initialText);
        std::size_t const end = edit->GetLabelText().size();
        edit->SetSelection({end, end});
    } else {
        if (edit->IsValueUnknown() && !ShowBlankFieldOnValueUnknown())
            edit->SetUnknownStateText(lastNumber); // only to look at
        edit->SelectAll();
    }
    ui::UI_NodeManager::GetConst()->GetResourceManager()->DisplayCursor(kTextCursor);
}

void UI_HotTextNumber::UpdateEditFromValue()
{
    GetInlineEditControl(false)->SetValue(GetValue());
}

void UI_HotTextNumber::UpdateValueFromEdit()
{
    auto const edit = GetInlineEditControl(false);
    if (edit->IsValueUnknown())
        SetValueUnknown();
    else
        TakeValue(edit->GetValue());
}

} // namespace zylui::controls
