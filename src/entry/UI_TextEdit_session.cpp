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
        if (BeginEditing_())
            BeginInteractiveChange();
        break;
    case kTextEditAction_Changed:
        if (IsEditing() && ui::IsCutAway(*this)) // people have turned the wheel meanwhile
            UI_PrepareForKeyboardFocusFromAdvance(this);
        BeginNextChange_();
        if (IsEditing() && AcceptsAnyText_() && HasTyped_())
            SetValueKnown();
        if (IsChanging_() || mPhase == kNotEditing_) // else the owner hears of the end
            ContinueInteractiveChange(Flags<unsigned char>());
        break;
    case kTextEditAction_FocusLost:
        EndEditing_(kTextEditSessionEnd_FocusLost);
        break;
    case kTextEditAction_Enter:
        EndEditing_(kTextEditSessionEnd_Committed);
        break;
    case kTextEditAction_Escape:
        EndEditing_(kTextEditSessionEnd_Cancelled);
        break;
    }
}

// Answers whether it begins here, and no listener to the last focus has come before.
bool UI_TextEdit::BeginEditing_()
{
    if (mPhase == kEnding_)
        mPhase = kEndingToBeginAgain_;
    if (mPhase != kNotEditing_)
        return false;
    mPhase = kEditing_;
    mPresses.emplace(ui::UI_NodeManager::Get(), this);
    FieldValue known = GetFieldValue_();
    if (AcceptsAnyText_())
        SetValueKnown();
    if (known.isUnknown)
        ShowText_(known.text = UTF16String());
    GetDraft_().Begin(std::move(known));
    return true;
}

void UI_TextEdit::BeginNextChange_()
{
    if (mPhase != kEditing_ || IsChanging_())
        return;
    bool const isTyped = HasTyped_();
    mPhase = kGoingOn_;
    BeginInteractiveChange();
    if (mPhase != kGoingOn_) // somebody has ended it
        return;
    mPhase = kEditing_;
    if (isTyped)
        GetDraft_().Type(); // also when the owner has written back what he knew
}

void UI_TextEdit::ChangeInOneStep_(
    SetNewValue_ const& set, UI_InteractiveControlChangedMessage& step)
{
    auto const keepAlive = HoldIfCounted(this);
    BeginNextChange_();
    UI_InteractiveControlView::ChangeInOneStep_(set, step);
    GoOnEditing_();
}

void UI_TextEdit::TypeAtOnce_(SetNewValue_ const& type)
{
    auto const keepAlive = HoldIfCounted(this);
    BeginNextChange_();
    if (IsChanging_()) {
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
        KeepValue_(); // people may be in the field by now
        FinishedUserChange();
    } else {
        CancelInteractiveChange();
    }
    GoOnEditing_();
}

// People run it by a button beside the field, say, whose press has ended the typing. What the owner
// does as he hears of it is his own.
void UI_TextEdit::Run(std::function<void(OS_EditText& edit)> const& command)
{
    auto const keepAlive = HoldIfCounted(this);
    if (mPhase != kNotEditing_ || IsChangePending() || !ui::IsAnsweringPeople()) {
        mTextEdit->Run_(command);
        if (IsEditing() && ui::IsAnsweringPeople() && !UI_HasKeyboardFocus(/*leafOnly=*/false))
            TellResultSoFar_(); // people are in another window, such as one to find and replace
        return;
    }
    KeepValue_();
    BeginInteractiveChange();
    zylcore::config::ErrorManager::Get().Run([&] { mTextEdit->Run_(command); });
    if (mPhase != kNotEditing_) // who heard of it has led people there
        return;
    mPhase = kEnding_;
    TellEnd_(/*hasAsked=*/false, [this, draft = GetDraft_()] { TellResult_(draft); });
    if (IsEditing())
        BeginInteractiveChange();
}

// After a step or a drag people may be in the field, where the next change begins.
void UI_TextEdit::GoOnEditing_()
{
    if (!IsEditing() || IsChanging_())
        return;
    GoOnFromHere();
    BeginInteractiveChange();
}

void UI_TextEdit::SetValueByUser_(UTF16String const& text)
{
    auto const keepAlive = HoldIfCounted(this);
    SetValueKnown();
    mTextEdit->ReplaceText_(WithLineEndings_(text));
    SetValueOverride(text);
    KeepValue_();
    FinishedUserChange();
}

// Who leaves a refused text as it is takes it back. Else he could go nowhere, not even to Cancel.
bool UI_TextEdit::TakeBackRefused_()
{
    bool const isRefused = GetDraft_().IsRefused();
    if (isRefused)
        mTextEdit->TakeBack_();
    return isRefused;
}

void UI_TextEdit::EndEditing_(TextEditSessionEnd end)
{
    if (mPhase == kNotEditing_) // a listener to the last focus went on before it began
        return GiveUpFocus_(end);
    if (IsEditing() && !GetDraft_().IsUntouched()) // such as half a number that was told before
        BeginNextChange_();
    bool const hasAsked = end != kTextEditSessionEnd_FocusLost;
    bool const isTakenBack = IsEditing() && !hasAsked && TakeBackRefused_();
    if (!IsEditing()) // it is being told, or somebody has ended it just now
        return;
    mPhase = kEnding_;
    Draft<FieldValue> const draft = GetDraft_();
    // What people have accepted with Enter before is a result, also after Escape.
    bool const isCancelled =
        isTakenBack || (end == kTextEditSessionEnd_Cancelled && !draft.HasAcceptedResult());
    bool const staysUnknown = draft.GetKnown().isUnknown
        && (isCancelled || (GetDraft_().IsUntouched() && UI_TextEdit::GetValue().empty()));
    if (staysUnknown)
        SetValueUnknown();
    bool const isResult = !isCancelled && !(staysUnknown && (!hasAsked || HasStepped_()));
    ui::KeysInRow::Get().Leave(*this, GetSelection(), hasAsked); // else it may be made anew
    bool const isSentBack = TellEnd_(hasAsked, [&] {
        isResult ? TellResult_(draft) : CancelInteractiveChange();
        zylcore::config::ErrorManager::Get().Run([&] { SendTextEditSessionEnd(end); });
    });
    if (!IsEditing())
        return GiveUpFocus_(end);
    if (!isSentBack)
        return;
    BeginInteractiveChange();
    GoOnWithLeftText_();
    RefuseResult_();
}

void UI_TextEdit::TypeOn_()
{
    auto const keepAlive = HoldIfCounted(this);
    mPhase = kNotEditing_;
    if (BeginEditing_())
        BeginInteractiveChange();
}

void UI_TextEdit::TellResultSoFar_()
{
    auto const keepAlive = HoldIfCounted(this);
    bool const isTakenBack = IsEditing() && TakeBackRefused_();
    if (!IsEditing())
        return;
    mPhase = kEndingToBeginAgain_;
    TellEnd_(/*hasAsked=*/false, [this, isTakenBack, draft = GetDraft_()] {
        isTakenBack ? CancelInteractiveChange() : TellResult_(draft);
    });
    if (!IsEditing()) // who heard of the result has taken the field out, say
        return SendTextEditSessionEnd(kTextEditSessionEnd_FocusLost);
    GoOnWithLeftText_();
}

// Who hears of it may send people back, who begin the next editing then.
bool UI_TextEdit::TellEnd_(bool hasAsked, std::function<void()> const& tell)
{
    mPresses.reset();
    mLeft.reset();
    ui::ScAnswering const answering(ui::IsAnsweringKey()); // whatever has ended it
    ui::TypingKeeper::Get().TellEnd(
        {&GetCaretNode_(), this, [this] { GoOnAtCaret_(); }, hasAsked}, tell);
    if (mPhase != kEnding_ && mPhase != kEndingToBeginAgain_) // people have typed on meanwhile
        return false;
    if (hasAsked)
        mLeft.reset();
    mLeft = GetLeftText_();
    bool const beginsAgain = BeginsAgain_();
    mPhase = kNotEditing_;
    return beginsAgain && BeginEditing_();
}

UI_TextEdit::LeftText_ UI_TextEdit::GetLeftText_()
{
    UTF16String const text = UI_TextEdit::GetValue();
    return mLeft && mLeft->shown == text ? *mLeft : LeftText_{text, GetSelection(), text};
}

void UI_TextEdit::GoOnWithLeftText_()
{
    if (!mLeft || !IsEditing())
        return;
    auto const left = std::exchange(mLeft, std::nullopt);
    if (UI_TextEdit::GetValue() == left->shown) {
        if (left->text != left->shown && ShowText_(left->text))
            GetDraft_().Type();
        SetSelection(left->selection);
    } else if (!IsMultiline()) {
        SelectAll(); // what has come since gives way to the next key
    }
}

bool UI_TextEdit::BeginsAgain_() const
{
    return IsEditing()
        || (mPhase == kEndingToBeginAgain_ && ui::TypingKeeper::Get().Has(*mTextEdit->GetNode()));
}

bool UI_TextEdit::IsSetInVain_(FieldValue const& value)
{
    if (mPhase == kEnding_ || mPhase == kEndingToBeginAgain_)
        return !ui::IsAnsweringPeople() && GetDraft_().IsBeforeResult(value);
    GetDraft_().HandleSet();
    return false;
}

void UI_TextEdit::RefuseResult_()
{
    if (!IsEditing() || !GetDraft_().Refuse())
        return;
    BeginInteractiveChange();
    if (auto* const popup = dynamic_cast<UI_Popup*>(UI_GetParentNode()))
        popup->HandleRefused_();
}

void UI_TextEdit::TakeBackResult_()
{
    auto const keepAlive = HoldIfCounted(this);
    TypeOn_();
    RefuseResult_();
    EndEditing_(kTextEditSessionEnd_FocusLost);
}

// The editing ends for all of them, whatever one throws.
void UI_TextEdit::TellResult_(Draft<FieldValue> const& draft)
{
    FieldValue const told = GetFieldValue_();
    GetDraft_().Tell(told);
    zylcore::utility::ScAtEnd const corrected([&] {
        if (!(GetFieldValue_() == told))
            GetDraft_().HandleSet();
    });
    FinishInteractiveChange();
    FieldValue const value = GetFieldValue_();
    if (!draft.IsResult(value)) // but people have only looked, whatever the owner has set meanwhile
        return;
    if (!value.isUnknown)
        SetValueKnown(); // the owner may have made it unknown meanwhile
    if (!IsEditing()) // else people have typed on, and he hears of that, too
        KeepValue_();
    ui::RowInUse::HearTyped(GetValue());
    zylcore::config::ErrorManager::Get().Run([this] { FinishedUserChange(); });
}

void UI_TextEdit::GoOnAtCaret_()
{
    if (mPhase == kEnding_)
        mPhase = kEndingToBeginAgain_;
    ui::FocusKeeper::Get().GiveTo(GetCaretNode_());
    GoOnWithLeftText_();
}

UI_Node& UI_TextEdit::GetCaretNode_()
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
void UI_TextEdit::GiveUpFocus_(TextEditSessionEnd end)
{
    if (!mTextEditContainer->UI_HasKeyboardFocus(false))
        return;
    if (end == kTextEditSessionEnd_FocusLost)
        UI_UpdateKeyboardFocusStateDueToLoss();
    else
        UI_LoseKeyboardFocus();
    bool const keepsKeys = end != kTextEditSessionEnd_FocusLost && mPhase == kNotEditing_
        && mTextEditContainer->UI_HasKeyboardFocus(false);
    if (keepsKeys) // a subclass does, such as a line to chat with
        TypeOn_();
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
    if (mPhase == kEnding_) { // who hears of it sends people back
        ui::UI_RestoreFocus(*this);
        return true;
    }
    if (std::exchange(mIsAskingText, true)) // which does not want it, and asks those around it
        return false;
    auto const keepAlive = HoldIfCounted(this);
    zylcore::utility::ScAtEnd const asked([this] { mIsAskingText = false; });
    auto const edit = HoldIfCounted(mTextEdit->GetNode()); // a listener may end it
    return edit->UI_GainKeyboardFocus(reason);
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

// The room around the text belongs to the field, and so does a press on what lies there if that has
// no use for it, such as an icon. A native control, such as the text of another field, has one when
// all others have not.
bool UI_TextEdit::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    bool const isPress = event.IsAction(ui::PointerEvent::kActionDown);
    bool const opensMenu =
        event.IsAction(ui::PointerEvent::kActionUp) && event.IsButton(ui::kRightButton);
    bool const isOnAddon = !dynamic_cast<ui::OS_Window*>(target)
        && (ui::Concerns(target, mAddon.get(), /*includeDescendants=*/true)
            || ui::Concerns(target, mSecondary.get(), /*includeDescendants=*/true));
    bool const isOurs = target == this ? isPress || opensMenu
                                       : isOnAddon && isPress && event.IsButton(ui::kLeftButton);
    if (!isOurs)
        return UI_InteractiveControlView::UI_DoMouseEvent(target, event);
    if (isOnAddon && mTextEditContainer->UI_HasKeyboardFocus(false))
        return true; // people go on where they are in the text
    auto* const edit = dynamic_cast<OS_EditText_WIN*>(mTextEdit);
    if (edit && event.GetOSEvent().GetHWnd()) {
        bool const isUsed = edit->DoMouseEventBeside_(event);
        if (isOnAddon) // which may act when the button comes up
            GetCaretNode_().UI_ReleaseCapture();
        return isUsed;
    }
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
