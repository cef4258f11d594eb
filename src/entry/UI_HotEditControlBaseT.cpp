#include "zylui/entry/UI_HotEditControlBaseT.h"

#include "InPlaceEditor.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/numbers/UI_UnitNumberEdit.h"
#include "zylui/ui/KeyboardFocus.h"

#include <algorithm>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

template <class Editor>
UI_HotEditControlBaseT<Editor>::UI_HotEditControlBaseT()
    : mEditor(new InPlaceEditor(
        *this,
        [this] { BeginInPlaceEdit(/*beginChange=*/true, ui::kFocusRestored, kNoInitialText); },
        [this] { UpdateEditFromValue(); }))
{
}

template <class Editor> UI_HotEditControlBaseT<Editor>::~UI_HotEditControlBaseT() = default;

template <class Editor>
void UI_HotEditControlBaseT<Editor>::SetUnknownStateText(UTF16String const& text)
{
    mUnknownStateText = text;
    if (IsValueUnknown())
        UI_HotText::SetText(text.c_str(), /*makeValueKnown=*/false);
}

template <class Editor> void UI_HotEditControlBaseT<Editor>::SetValueUnknown()
{
    auto const keepAlive = HoldIfCounted(this);
    UI_HotText::SetValueUnknown();
    HandleSet_();
}

template <class Editor> void UI_HotEditControlBaseT<Editor>::KnownValueStateChanged()
{
    if (IsValueUnknown())
        UI_HotText::SetText(mUnknownStateText.c_str(), /*makeValueKnown=*/false);
}

// The editor

template <class Editor>
boost::intrusive_ptr<Editor> UI_HotEditControlBaseT<Editor>::GetInlineEditControl(bool allowNull)
{
    std::size_t const index = GetInlineEditControlIndex();
    Editor* const editor =
        index < ChildSize() ? ChildGetAs<Editor>(index, /*plain=*/true) : nullptr;
    if (!editor && !allowNull)
        throw std::runtime_error("Failed to get inline text edit number!");
    return editor;
}

template <class Editor> bool UI_HotEditControlBaseT<Editor>::IsEditingInPlace() const
{
    Editor const* const editor = FindEditor_();
    return editor && editor->UI_IsShown();
}

template <class Editor> void UI_HotEditControlBaseT<Editor>::TakeFromEditor_()
{
    zylcore::utility::ScIncDec<int> const taking(&mTaking);
    UpdateValueFromEdit();
}

template <class Editor> void UI_HotEditControlBaseT<Editor>::HandleSet_()
{
    if (IsTakingFromEditor_())
        return;
    if (IsEditingInPlace()) {
        ui::ScAnswering const itself(GetSetter_() == SetBy::kPeople ? FindEditor_() : nullptr);
        UpdateEditFromValue();
        Editor const* const editor = FindEditor_();
        if (editor && editor->HasNewValue_()) // that people have made meanwhile
            TakeFromEditor_();
    }
    if (!IsSetByPeople_())
        mEditor->HandleSetByOwner();
}

template <class Editor> RectT<float> UI_HotEditControlBaseT<Editor>::GetFrameForNewEditor_()
{
    return mOverwritePostLabel ? GetTextDrawableRect() : GetEditControlRectF();
}

template <class Editor>
void UI_HotEditControlBaseT<Editor>::OpenEditor_(
    boost::intrusive_ptr<Editor> const& editor, bool beginChange, ui::FocusChangeReason reason)
{
    auto const keepAlive = HoldIfCounted(this);
    RectT<float> const frame = GetFrameForNewEditor_();
    editor->SetCornerRadius(GetCornerRadius());
    ChildInsert(std::min<std::size_t>(GetInlineEditControlIndex(), ChildSize()), editor);
    editor->UI_SetLocalRectF(frame);
    UpdateEditFromValue();
    mEditor->Open(
        editor,
        [this, beginChange](UI_InteractiveControlChangedMessage* message) {
            EditControlChanged(message, beginChange);
        },
        [this](UI_TextEdit& ended) { mEditor->Close(ended); }, reason);
}

template <class Editor> bool UI_HotEditControlBaseT<Editor>::Acc_GetValue(UTF16String& value) const
{
    bool const answer = UI_HotText::Acc_GetValue(value);
    if (IsValueUnknown())
        value.clear();
    return answer;
}

// An editor that never has the focus reads the value, so people go on with what they type
// elsewhere.
template <class Editor> bool UI_HotEditControlBaseT<Editor>::Acc_PutValue(UTF16String const& value)
{
    if (IsDisabled())
        return false;
    auto const keepAlive = HoldIfCounted(this);
    BeginInteractiveChange(); // first, as who hears of it may open the editor
    if (!IsEditingInPlace())
        BeginInPlaceEdit(/*beginChange=*/true, ui::kFocusLost, kNoInitialText);
    boost::intrusive_ptr<Editor> const editor(FindEditor_());
    bool const isTaken = editor && editor->Acc_PutValue(value);
    if (!IsEditingInPlace()) {
        RemoveInPlaceEditControl(/*removeTimer=*/true); // before a reader finds it here
        CancelInteractiveChange(); // which it would have ended
    }
    return isTaken;
}

// An editor beyond these bounds would leave its picture there.
template <class Editor>
void UI_HotEditControlBaseT<Editor>::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_HotText::UI_SizeChanged(bounds);
    Editor* const editor = FindEditor_();
    if (editor && IsEditingInPlace() && editor->UI_GetParentNode() == this)
        editor->UI_SetLocalRectF(GetFrameForNewEditor_());
}

template <class Editor>
void UI_HotEditControlBaseT<Editor>::RemoveInPlaceEditControl(bool removeTimer)
{
    Editor* const editor = FindEditor_();
    mEditor->Adopt(editor);
    if (removeTimer || editor)
        mEditor->Remove([this](auto const& removed) { this->ChildRemove(removed); });
}

template <class Editor> bool UI_HotEditControlBaseT<Editor>::UI_DoTimerNotify(Long32 id)
{
    return mEditor->DoTimer(id, [this] { RemoveInPlaceEditControl(true); })
        || UI_HotText::UI_DoTimerNotify(id);
}

template <class Editor>
void UI_HotEditControlBaseT<Editor>::EditControlChanged(
    UI_InteractiveControlChangedMessage* message, bool /*beginChange*/)
{
    using Message = UI_InteractiveControlChangedMessage;

    auto const keepAlive = HoldIfCounted(this);
    boost::intrusive_ptr<Editor> const editor(message->GetControlAs<Editor>());
    auto const change = message->GetChangeMessage();
    bool const isFinish = change == Message::kFinishChange;
    bool const isCancel = change == Message::kCancelChange;
    bool const hasChanged =
        change == Message::kContinueChange || ((isFinish || isCancel) && HasStepped_());
    bool const hasNewValue = isFinish && editor->HasNewValue_();
    if (change == Message::kBeginChange) {
        mWasUnknownBeforeEdit = IsValueUnknown();
        mTextBeforeEdit = editor->UI_TextEdit::GetValue();
    }
    if (change == Message::kContinueChange && editor->IsEditing())
        BeginInteractiveChange(); // where the editor has opened within another one
    bool const isTakenBack = // after the owner has refused it
        isCancel && editor->UI_TextEdit::GetValue() != mTextBeforeEdit;
    if (hasChanged && (mWantsInPlaceLiveUpdate != isFinish || hasNewValue || isTakenBack))
        TakeFromEditor_(); // on Escape, the one from before is back
    if (hasChanged && isCancel && editor->IsValueUnknown())
        SetValueUnknown();
    if (change != Message::kContinueChange || IsChanging_()) // else the owner writes at the end
        PassOn_(*message);
    if (hasNewValue)
        zylcore::config::ErrorManager::Get().Run([this] { FinishedUserChange(); });
    if ((isFinish || isCancel) && editor == FindEditor_() && IsEditingInPlace()
        && !editor->BeginsAgain_())
        mEditor->Close(*editor);
}

// Focus and mouse

template <class Editor>
bool UI_HotEditControlBaseT<Editor>::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    if (reason != ui::kFocusAdvance)
        return UI_HotText::UI_GainKeyboardFocus(reason);
    if (!UI_WantsKeyboardFocus())
        return false;
    BeginInPlaceEdit(/*beginChange=*/true, reason, kNoInitialText);
    return true;
}

template <class Editor>
bool UI_HotEditControlBaseT<Editor>::UI_HitTest(PointT<float> const& point) const
{
    return IsEditingInPlace() ? UI_Node::UI_HitTest(point) : UI_HotText::UI_HitTest(point);
}

template class UI_HotEditControlBaseT<UI_TextEdit>;
template class UI_HotEditControlBaseT<UI_NumberEdit>;
template class UI_HotEditControlBaseT<UI_UnitNumberEdit>;

} // namespace zylui::controls
