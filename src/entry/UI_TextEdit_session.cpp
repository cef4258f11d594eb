#include "zylcore/objects/ScIncDec.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/MouseEvent.h"

#include <utility>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

// What the edit control reports becomes an interactive change. Any of the messages may remove the
// field, or move the focus so that the next report comes before the last one is done.

void UI_TextEdit::TextMessageNotify(TextEditAction action, OS_EditText*)
{
    if (mNotificationGuard > 0)
        return;
    auto const keepAlive = HoldIfCounted(this);
    switch (action) {
    case kTextEditAction_Begin:
        BeginEditing();
        break;
    case kTextEditAction_Changed:
        mUnchangedSinceStart = false;
        ContinueInteractiveChange(Flags<unsigned char>());
        break;
    case kTextEditAction_FocusLost:
        if (mMouseFilter || mEnding == 0) // else a listener to the end took the focus away
            EndEditing(kTextEditSessionEnd_FocusLost);
        break;
    case kTextEditAction_Enter:
        EndEditing(kTextEditSessionEnd_Committed);
        break;
    case kTextEditAction_Escape:
        EndEditing(kTextEditSessionEnd_Cancelled);
        break;
    }
}

void UI_TextEdit::BeginEditing()
{
    mWasUnknownAtStart = ShowsUnknownStateText();
    SetValueKnown();
    if (mWasUnknownAtStart)
        ShowText(UTF16String());
    mUnchangedSinceStart = true;
    mMouseFilter.Reset(new MouseFilter(ui::UI_NodeManager::Get(), this));
    GoOnFromHere();
    BeginInteractiveChange();
}

void UI_TextEdit::GoOnFromHere()
{
    mValueAtStart = GetValue();
    mTextEdit->SaveText();
}

void UI_TextEdit::SetValueByUser(UTF16String const& text)
{
    auto const keepAlive = HoldIfCounted(this);
    SetValueKnown();
    SetValue(text);
    mWasUnknownAtStart = false;
    GoOnFromHere();
    FinishedUserChange();
}

bool UI_TextEdit::HasNewValue() const
{
    return mHasNewValue.value_or(GetValue() != mValueAtStart && !ShowsUnknownStateText());
}

void UI_TextEdit::EndEditing(TextEditSessionEnd end)
{
    zylcore::utility::ScIncDec<int> const ending(&mEnding);
    mMouseFilter.Reset();
    bool const wasUnknown = std::exchange(mWasUnknownAtStart, false);
    bool const isUntouched = std::exchange(mUnchangedSinceStart, true) && GetValue().empty();

    if (end == kTextEditSessionEnd_Cancelled
        || (end == kTextEditSessionEnd_FocusLost && wasUnknown && isUntouched)) {
        if (wasUnknown)
            SetValueUnknown();
        CancelInteractiveChange();
    } else {
        mHasNewValue.reset();
        FinishInteractiveChange();
        if (HasNewValue()) {
            mValueAtStart = GetValue();
            if (!mHasNewValue)
                SetValueKnown(); // the owner may have made it unknown meanwhile
            FinishedUserChange();
        }
    }
    SendTextEditSessionEnd(end);
    GiveUpFocus(end);
}

void UI_TextEdit::SendTextEditSessionEnd(TextEditSessionEnd end)
{
    auto const keepAlive = HoldIfCounted(this);
    mEditEndCallbacks.Call(end, this);
}

// A window that lost the focus leaves it to the nodes around the text.
void UI_TextEdit::GiveUpFocus(TextEditSessionEnd end)
{
    bool const hasBegunAnew = static_cast<bool>(mMouseFilter);
    if (hasBegunAnew || !mTextEditContainer->UI_HasKeyboardFocus(false))
        return;
    zylcore::utility::ScIncDec<int> const silent(&mNotificationGuard); // the end has been told
    if (end == kTextEditSessionEnd_FocusLost)
        UI_UpdateKeyboardFocusStateDueToLoss();
    else
        UI_LoseKeyboardFocus();
}

void UI_TextEdit::InstallCommitChangedNotifyFunction(CommitChangedFunction function)
{
    mTextEdit->GetNode()->InstallCommitChangedNotifyFunction(function);
}

void UI_TextEdit::CommitChangeTransaction(CommitChangeReason reason)
{
    mTextEdit->GetNode()->CommitChangeTransaction(reason);
}

// Focus, mouse and keys

bool UI_TextEdit::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    if (reason == ui::kFocusFromChild) // of the text, or of a view beside it
        return UI_GetParentNode() && UI_GetParentNode()->UI_GainKeyboardFocus(reason);
    ui::UI_Node* const edit = mTextEdit->GetNode();
    return reason != ui::kFocusLost && IsEnabled() && edit->UI_WantsKeyboardFocus()
        && edit->UI_GainKeyboardFocus(reason);
}

bool UI_TextEdit::UI_DoPreMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (mLoseFocusOnPreMouse && event.IsAction(ui::PointerEvent::kActionDown) && target != this
        && ui::FindParentNodeOfType<UI_TextEdit>(target, true) != this
        && UI_HasKeyboardFocus(false))
        UI_LoseKeyboardFocus();
    return false;
}

// The room around the text belongs to the field.
bool UI_TextEdit::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (target != this || !event.IsAction(ui::PointerEvent::kActionDown)
        || !event.IsButton(ui::kLeftButton))
        return UI_InteractiveControlView::UI_DoMouseEvent(target, event);
    return UI_HasKeyboardFocus(false) || UI_GainKeyboardFocus(ui::kFocusMouse);
}

bool UI_TextEdit::UI_InvalidateOnMouseOverChange(bool) const
{
    return !IsDisabled();
}

bool UI_TextEdit::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    Flags<unsigned char> const none;
    bool const isReturn = event.CompareShortcut(ui::kKeyCodeEnter, none)
        || event.CompareShortcut(ui::kKeyCodeNumEnter, none);
    return (IsMultiline() && event.IsActionKeyDown() && isReturn)
        || UI_InteractiveControlView::UI_DoKeyboardEvent(target, event);
}

bool UI_TextEdit::UI_AllowsSingleKeyMnemonic() const
{
    return false;
}

} // namespace zylui::controls
