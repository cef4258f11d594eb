#include "zylui/numbers/UI_HotTextNumber.h"

namespace zylui::controls {

void UI_HotTextNumber::BeginInPlaceEdit(
    bool beginChange, ui::FocusChangeReason reason, UTF16String const& initialText)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    RemoveInPlaceEditControl(false);
    boost::intrusive_ptr<UI_NumberEdit> const edit(new UI_NumberEdit(mNumber, GetEditTextFlags_()));
    edit->SetDecimalPlaces(GetInPlaceEditDecimalPlaces());
    edit->SetDisplayBorder(GetInPlaceEditShowFocus());
    edit->SetNumericInput(GetNumericInput());
    edit->SetWantsInPlaceLiveUpdate(GetWantsInPlaceLiveUpdate());
    edit->SetMargins(0, 0);
    EditIn_(edit, beginChange, reason, initialText);
}

} // namespace zylui::controls
