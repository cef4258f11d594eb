#include "ui/AnsweringPeople.h"
#include "ui/FocusKeeper.h"
#include "ui/IsCutAway.h"
#include "ui/KeysInRow.h"
#include "ui/TypingKeeper.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/controls/OS_EditText_WIN.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/KeyboardFocus.h"
#include "zylui/ui/MouseEvent.h"

namespace zylui::controls {

using ui::UI_Node;
using zylcore::utility::HoldIfCounted;

// What the edit control reports becomes an interactive change. Any of the messages may remove the
// field. Who moves the focus back while all hear of an end begins the next editing after it.

void UI_TextEdit::TextMessageNotify(TextEditAction action, OS_EditText*)
{
    auto const keepAlive = HoldIfCounted(this);
    switch (action) {
    case kTextEditAction_Begin:
        if (BeginEditing())
            BeginInteractiveChange();
        break;
    case kTextEditAction_Changed:
        if (IsEditing() && ui::IsCutAway(*this)) // people have turned the wheel meanwhile
            UI_PrepareForKeyboardFocusFromAdvance(this);
        BeginNextChange();
        if (IsEditing() && AcceptsAnyText() && HasTyped())
            SetValueKnown();
        if (IsChanging()) // else the owner writes there as he hears of the end
            ContinueInteractiveChange(Flags<unsigned char>());
        break;
    case kTextEditAction_FocusLost:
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

// Answers whether it begins here, and no listener to the last focus has come before.
bool UI_TextEdit::BeginEditing()
{
    if (mPhase == kEnding)
        mPhase = kEndingToBeginAgain;
    if (mPhase != kNotEditing)
        return false;
    mPhase = kEditing;
    mPresses.emplace(ui::UI_NodeManager::Get(), this);
    FieldValue known = GetFieldValue();
    if (AcceptsAnyText())
        SetValueKnown();
    if (known.isUnknown)
        ShowText(known.text = UTF16String());
    GetDraft().Begin(std::move(known));
    return true;
}

void UI_TextEdit::BeginNextChange()
{
    if (mPhase != kEditing || IsChanging())
        return;
    bool const isTyped = HasTyped();
    mPhase = kGoingOn;
    BeginInteractiveChange();
    if (mPhase != kGoingOn) // somebody has ended it
        return;
    mPhase = kEditing;
    if (isTyped)
        GetDraft().Type(); // also when the owner has written back what he knew
}

void UI_TextEdit::ChangeInOneStep(SetNewValue const& set, UI_InteractiveControlChangedMessage& step)
{
    auto const keepAlive = HoldIfCounted(this);
    BeginNextChange();
    UI_InteractiveControlView::ChangeInOneStep(set, step);
    GoOnEditing();
}

void UI_TextEdit::TypeAtOnce(SetNewValue const& type)
{
    auto const keepAlive = HoldIfCounted(this);
    BeginNextChange();
    if (IsChanging()) {
        type();
        return;
    }
    bool isNew = false;
    BeginInteractiveChange();
    zylcore::config::ErrorManager::Get().Run([&] {
        isNew = true; // also when one who hears of it fails
        isNew = type();
    });
    if (isNew) {
        FinishInteractiveChange();
        KeepValue(); // people may be in the field by now
        FinishedUserChange();
    } else {
        CancelInteractiveChange();
    }
    GoOnEditing();
}

// People run it by a button beside the field, say, whose press has ended the typing. What the owner
// does as he hears of it is his own.
void UI_TextEdit::Run(std::function<void(OS_EditText& edit)> const& command)
{
    auto const keepAlive = HoldIfCounted(this);
    if (mPhase != kNotEditing || IsChangePending() || !ui::IsAnsweringPeople()) {
        command(*mTextEdit);
        if (IsEditing() && ui::IsAnsweringPeople() && !UI_HasKeyboardFocus(/*leafOnly=*/false))
            TellResultSoFar(); // people are in another window, such as one to find and replace
        return;
    }
    KeepValue();
    BeginInteractiveChange();
    zylcore::config::ErrorManager::Get().Run([&] { command(*mTextEdit); });
    if (mPhase != kNotEditing) // who heard of it has led people there
        return;
    mPhase = kEnding;
    TellEnd(/*hasAsked=*/false, [this, draft = GetDraft()] { TellResult(draft); });
    if (IsEditing())
        BeginInteractiveChange();
}

// After a step or a drag people may be in the field, where the next change begins.
void UI_TextEdit::GoOnEditing()
{
    if (!IsEditing() || IsChanging())
        return;
    GoOnFromHere();
    BeginInteractiveChange();
}

void UI_TextEdit::SetValueByUser(UTF16String const& text)
{
    auto const keepAlive = HoldIfCounted(this);
    SetValueKnown();
    mTextEdit->ReplaceText(WithLineEndings(text));
    SetValueOverride(text);
    KeepValue();
    FinishedUserChange();
}

// Who leaves a refused text as it is takes it back. Else he could go nowhere, not even to Cancel.
bool UI_TextEdit::TakeBackRefused()
{
    bool const isRefused = GetDraft().IsRefused();
    if (isRefused)
        mTextEdit->TakeBack();
    return isRefused;
}

void UI_TextEdit::EndEditing(TextEditSessionEnd end)
{
    if (mPhase == kNotEditing) // a listener to the last focus went on before it began
        return GiveUpFocus(end);
    if (IsEditing() && !GetDraft().IsUntouched()) // such as half a number that was told before
        BeginNextChange();
    bool const hasAsked = end != kTextEditSessionEnd_FocusLost;
    bool const isTakenBack = IsEditing() && !hasAsked && TakeBackRefused();
    if (!IsEditing()) // it is being told, or somebody has ended it just now
        return;
    mPhase = kEnding;
    Draft<FieldValue> const draft = GetDraft();
    // What people have accepted with Enter before is a result, also after Escape.
    bool const isCancelled =
        isTakenBack || (end == kTextEditSessionEnd_Cancelled && !draft.HasAcceptedResult());
    bool const staysUnknown = draft.GetKnown().isUnknown
        && (isCancelled || (GetDraft().IsUntouched() && UI_TextEdit::GetValue().empty()));
    if (staysUnknown)
        SetValueUnknown();
    bool const isResult = !isCancelled && !(staysUnknown && (!hasAsked || HasStepped()));
    ui::KeysInRow::Get().Leave(*this, GetSelection(), hasAsked); // else it may be made anew
    bool const isSentBack = TellEnd(hasAsked, [&] {
        isResult ? TellResult(draft) : CancelInteractiveChange();
        zylcore::config::ErrorManager::Get().Run([&] { SendTextEditSessionEnd(end); });
    });
    if (!IsEditing())
        return GiveUpFocus(end);
    if (!isSentBack)
        return;
    BeginInteractiveChange();
    GoOnWithLeftText();
    RefuseResult();
}

void UI_TextEdit::TypeOn()
{
    auto const keepAlive = HoldIfCounted(this);
    mPhase = kNotEditing;
    if (BeginEditing())
        BeginInteractiveChange();
}

void UI_TextEdit::TellResultSoFar()
{
    auto const keepAlive = HoldIfCounted(this);
    bool const isTakenBack = IsEditing() && TakeBackRefused();
    if (!IsEditing())
        return;
    mPhase = kEndingToBeginAgain;
    TellEnd(/*hasAsked=*/false, [this, isTakenBack, draft = GetDraft()] {
        isTakenBack ? CancelInteractiveChange() : TellResult(draft);
    });
    if (!IsEditing()) // who heard of the result has taken the field out, say
        return SendTextEditSessionEnd(kTextEditSessionEnd_FocusLost);
    GoOnWithLeftText();
}

// Who hears of it may send people back, who begin the next editing then.
bool UI_TextEdit::TellEnd(bool hasAsked, std::function<void()> const& tell)
{
    mPresses.reset();
    mLeft.reset();
    ui::ScAnswering const answering(ui::IsAnsweringKey()); // whatever has ended it
    ui::TypingKeeper::Get().TellEnd(
        {&GetCaretNode(), this, [this] { GoOnAtCaret(); }, hasAsked}, tell);
    if (mPhase != kEnding && mPhase != kEndingToBeginAgain) // people have typed on meanwhile
        return false;
    if (hasAsked)
        mLeft.reset();
    mLeft = GetLeftText();
    bool const beginsAgain = BeginsAgain();
    mPhase = kNotEditing;
    return beginsAgain && BeginEditing();
}

UI_TextEdit::LeftText UI_TextEdit::GetLeftText()
{
    UTF16String const text = UI_TextEdit::GetValue();
    return mLeft && mLeft->shown == text ? *mLeft : LeftText{text, GetSelection(), text};
}

void UI_TextEdit::GoOnWithLeftText()
{
    if (!mLeft || !IsEditing())
        return;
    auto const left = std::exchange(mLeft, std::nullopt);
    if (UI_TextEdit::GetValue() == left->shown) {
        if (left->text != left->shown && ShowText(left->text))
            GetDraft().Type();
        SetSelection(left->selection);
    } else if (!IsMultiline()) {
        SelectAll(); // what has come since gives way to the next key
    }
}

bool UI_TextEdit::BeginsAgain() const
{
    return IsEditing()
        || (mPhase == kEndingToBeginAgain && ui::TypingKeeper::Get().Has(*mTextEdit->GetNode()));
}

bool UI_TextEdit::IsSetInVain(FieldValue const& value)
{
    if (mPhase == kEnding || mPhase == kEndingToBeginAgain)
        return !ui::IsAnsweringPeople() && GetDraft().IsBeforeResult(value);
    GetDraft().HandleSet();
    return false;
}

void UI_TextEdit::RefuseResult()
{
    if (!IsEditing() || !GetDraft().Refuse())
        return;
    BeginInteractiveChange();
    if (auto* const popup = dynamic_cast<UI_Popup*>(UI_GetParentNode()))
        popup->HandleRefused();
}

void UI_TextEdit::TakeBackResult()
{
    auto const keepAlive = HoldIfCounted(this);
    TypeOn();
    RefuseResult();
    EndEditing(kTextEditSessionEnd_FocusLost);
}

// The editing ends for all of them, whatever one throws.
void UI_TextEdit::TellResult(Draft<FieldValue> const& draft)
{
    FieldValue const told = GetFieldValue();
    GetDraft().Tell(told);
    zylcore::utility::ScAtEnd const corrected([&] {
        if (!(GetFieldValue() == told))
            GetDraft().HandleSet();
    });
    FinishInteractiveChange();
    FieldValue const value = GetFieldValue();
    if (!draft.IsResult(value)) // but people have only looked, whatever the owner has set meanwhile
        return;
    if (!value.isUnknown)
        SetValueKnown(); // the owner may have made it unknown meanwhile
    if (!IsEditing()) // else people have typed on, and he hears of that, too
        KeepValue();
    ui::RowInUse::HearTyped(GetValue());
    zylcore::config::ErrorManager::Get().Run([this] { FinishedUserChange(); });
}

void UI_TextEdit::GoOnAtCaret()
{
    if (mPhase == kEnding)
        mPhase = kEndingToBeginAgain;
    ui::FocusKeeper::Get().GiveTo(GetCaretNode());
    GoOnWithLeftText();
}

UI_Node& UI_TextEdit::GetCaretNode()
{
    UI_Node* const text = mTextEdit->GetNode();
    UI_Node* const item = text->UI_GetFirstFocusableChildNode();
    return item ? *item : *text;
}

void UI_TextEdit::SendTextEditSessionEnd(TextEditSessionEnd end)
{
    auto const keepAlive = HoldIfCounted(this);
    mEditEndCallbacks.Call(end, this);
}

// A window that lost the focus leaves it to the nodes around the text.
void UI_TextEdit::GiveUpFocus(TextEditSessionEnd end)
{
    if (!mTextEditContainer->UI_HasKeyboardFocus(false))
        return;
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
    if (IsEditing()) // else Escape would bring back the text from before the last one
        mTextEdit->GetNode()->CommitChangeTransaction(reason);
}

// Focus, mouse and keys

bool UI_TextEdit::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    if (reason == ui::kFocusFromChild) // of the text, or of a view beside it
        return UI_GetParentNode() && UI_GetParentNode()->UI_GainKeyboardFocus(reason);
    if (reason == ui::kFocusLost || IsDisabled())
        return false;
    bool const isThere = IsEditing() && mTextEditContainer->UI_HasKeyboardFocus(false);
    if (isThere && reason == ui::kFocusRestored)
        return true; // people go on typing where they are
    if (mPhase == kEnding) { // who hears of it sends people back
        ui::UI_RestoreFocus(*this);
        return true;
    }
    auto const edit = HoldIfCounted(mTextEdit->GetNode()); // a listener may end it
    return edit->UI_WantsKeyboardFocus() && edit->UI_GainKeyboardFocus(reason);
}

// The keys are for the text, whichever way they came here.
void UI_TextEdit::UI_FocusChanged(ui::FocusChangeReason reason)
{
    auto const keepAlive = HoldIfCounted(this);
    UI_InteractiveControlView::UI_FocusChanged(reason);
    if (UI_HasKeyboardFocus(/*leafOnly=*/true))
        UI_GainKeyboardFocus(ui::kFocusRestored);
}

bool UI_TextEdit::UI_DoPreMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (!event.IsAction(ui::PointerEvent::kActionDown) || target == this || IsDisabled()
        || !UI_HasKeyboardFocus(false) || !target->UI_AreAllParentsVisible() // it has gone by now
        || ui::FindParentNodeOfType<UI_TextEdit>(target, true) == this)
        return false;
    bool const isChoice = dynamic_cast<UI_Popup const*>(UI_GetParentNode()) != nullptr;
    if (!mLoseFocusOnPreMouse && !isChoice)
        return false; // people go on here, such as when the file that they name is there already
    auto const press = UI_DoPressWhileTyping(target);
    if (press != kPressEndsTyping || !UI_HasKeyboardFocus(false))
        return press == kPressIsOver;
    if (mLoseFocusOnPreMouse)
        UI_LoseKeyboardFocus();
    else // as what comes next
        ui::TypingKeeper::Get().TellBefore(*target);
    return false;
}

// The room around the text belongs to the field.
bool UI_TextEdit::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    bool const isPress = event.IsAction(ui::PointerEvent::kActionDown);
    bool const opensMenu =
        event.IsAction(ui::PointerEvent::kActionUp) && event.IsButton(ui::kRightButton);
    if (target != this || (!isPress && !opensMenu))
        return UI_InteractiveControlView::UI_DoMouseEvent(target, event);
    auto* const edit = dynamic_cast<OS_EditText_WIN*>(mTextEdit);
    if (edit && event.GetOSEvent().GetHWnd())
        return edit->DoMouseEventBeside(event);
    return isPress && event.IsButton(ui::kLeftButton)
        && (UI_HasKeyboardFocus(false) || UI_GainKeyboardFocus(ui::kFocusMouse));
}

bool UI_TextEdit::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    Flags<unsigned char> const none;
    bool const isReturn = event.CompareShortcut(ui::kKeyCodeEnter, none)
        || event.CompareShortcut(ui::kKeyCodeNumEnter, none);
    return (IsMultiline() && event.IsActionKeyDown() && isReturn)
        || UI_InteractiveControlView::UI_DoKeyboardEvent(target, event);
}

} // namespace zylui::controls
