#include "zylui/entry/UI_HotTextEdit.h"

#include "ui/Cursor.h"
#include "zylui/ui/MouseEvent.h"

namespace zylui::controls {

void UI_HotTextEdit::SetText(wchar_t const* text, bool makeValueKnown)
{
    UI_HotEditControlBaseT::SetText(text, makeValueKnown);
    HandleSet_();
}

bool UI_HotTextEdit::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (target != this || IsDisabled())
        return false;

    SendHover(event);
    if (!event.IsAction(ui::PointerEvent::kActionDown) || !event.IsButton(ui::kLeftButton))
        return false;
    UI_GainKeyboardFocus(ui::kFocusMouse);
    BeginInPlaceEdit(/*beginChange=*/true, ui::kFocusMouse, kNoInitialText);
    return true;
}

// After Enter it has the keys, too, and leaves them to the panel.
bool UI_HotTextEdit::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    bool const isLed = reason == ui::kFocusMnemonic || reason == ui::kFocusRestored;
    return UI_HotEditControlBaseT::UI_GainKeyboardFocus(isLed ? ui::kFocusAdvance : reason);
}

void UI_HotTextEdit::BeginInPlaceEdit(
    bool beginChange, ui::FocusChangeReason reason, UTF16String const& initialText)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    RemoveInPlaceEditControl(false);
    boost::intrusive_ptr<UI_TextEdit> const edit(new UI_TextEdit(GetEditTextFlags_()));
    edit->SetMargins(0, 0);
    if (mMaximumCharacters != 0)
        edit->SetMaximumCharacters(mMaximumCharacters);
    edit->SetUnknownStateText(GetUnknownStateText());
    OpenEditor_(edit, beginChange, reason);
    if (!edit->UI_HasKeyboardFocus(false)) // a listener has ended it
        return;
    if (initialText != kNoInitialText) {
        edit->SelectAll();
        edit->ReplaceSelection(initialText.c_str());
    }
    ui::DisplayCursor(ui::kTextCursor);
}

void UI_HotTextEdit::UpdateEditFromValue()
{
    auto const edit = GetInlineEditControl(false);
    if (IsValueUnknown())
        return edit->SetValueUnknown();
    edit->SetValueKnown();
    edit->SetValue(GetText());
}

void UI_HotTextEdit::UpdateValueFromEdit()
{
    if (GetInlineEditControl(false)->IsValueKnown()) // else the owner has made it unknown there
        SetValueKnown();
    UpdateStringFromValue();
}

void UI_HotTextEdit::UpdateStringFromValue()
{
    if (IsValueKnown())
        UI_HotEditControlBaseT::SetText(
            GetInlineEditControl(false)->GetValue().c_str(), /*makeValueKnown=*/true);
}

} // namespace zylui::controls
