#include "ScrubCapture.h"
#include "ui/Cursor.h"
#include "ui/TypedCharacter.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/numbers/Numbers.h"
#include "zylui/numbers/UI_NumberEdit.h"
#include "zylui/utility/Sounds.h"

namespace zylui::controls {

using ui::PointerEvent;
using zylcore::utility::HoldIfCounted;

// A drag with Control
class NumberEditCapture : public ScrubCapture {
public:
    NumberEditCapture(UI_NumberEdit* edit, ui::MouseEvent const& press)
        : ScrubCapture(
            edit, press, {edit->mHorizontalScrubbyFactor, edit->mVerticalScrubbyFactor, 1})
        , mStart(edit->GetValue())
        , mReached(edit->GetState_())
    {
    }

    // PointerCapture
    void End() override
    {
        zylcore::config::ErrorManager::Get().Run([this] { ScrubCapture::End(); });
        GetNumberEdit()->GoOnEditing_();
    }

    bool DoCursor(PointT<float> const& position, Flags<unsigned char> modifiers) override
    {
        return GetNumberEdit()->UI_DoCursor(GetNode().get(), position, modifiers);
    }

    // With Control it is no plain Escape, which would end the drag by itself.
    bool DoKeyboardEvent(ui::KeyboardEvent const& event) override
    {
        bool const isEscape = event.IsActionKeyDown() && event.CompareCode(ui::kKeyCodeEsc);
        if (isEscape)
            ui::UI_NodeManager::Get()->EndInputCapture(/*cancel=*/true);
        return isEscape;
    }

private:
    boost::intrusive_ptr<UI_NumberEdit> GetNumberEdit() const
    {
        return zylcore::utility::CheckedDynamicCast<UI_NumberEdit>(GetNode().get());
    }

    // ScrubCapture
    void Scrub(double steps, ui::MouseEvent const& event) override
    {
        auto const edit = GetNumberEdit();
        double const now = edit->GetIsDropPercisionOnIncrement() ? PopWholeSteps(steps) : steps;
        if (now == 0)
            return;
        Flags<unsigned char> keys = event.GetModKey();
        keys.Clear(ui::kModKeyControl); // makes it a drag, not a fine one
        BeginChange_();
        if (!edit->IsStill_(mReached)) // the owner has rounded it
            edit->SetState_(mReached);
        FieldValue const before = edit->GetState_();
        edit->SetByPeople_([&] { edit->IncrementValue(now, keys, /*raiseDecimalPlaces=*/false); });
        if (edit->IsStill_(before))
            return;
        mReached = edit->GetState_();
        edit->SendStep_(keys, UI_NumberEdit::NumberMessage::kChangeStepped);
    }

    // ChangeCapture
    void RestoreValue_() override
    {
        GetNumberEdit()->SetValueAndText_(mStart);
        GetNumberEdit()->RestoreStart_(); // which may have been a named one, or none
        GetNumberEdit()->Show_(/*sendTextChange=*/false, /*force=*/true);
    }

    void TellResult_() override
    {
        if (GetNumberEdit()->HasNewValue_())
            ScrubCapture::TellResult_();
    }

    double const mStart; // the host's
    FieldValue mReached; // by the drag, whatever the owner made of it
};

// Steps

void UI_NumberEdit::IncrementValue(double steps, Flags<unsigned char> modifiers,
    bool raiseDecimalPlaces, bool sendTextChange, NumberMessage::ChangeType type)
{
    auto const keepAlive = HoldIfCounted(this);
    bool const isNew = Step_(steps, modifiers, raiseDecimalPlaces, sendTextChange);
    if (isNew && !IsSetByPeople_()) // else that is told next
        SendStep_(modifiers, type);
}

void UI_NumberEdit::IncrementValue(
    double steps, Flags<unsigned char> modifiers, bool raiseDecimalPlaces)
{
    IncrementValue(steps, modifiers, raiseDecimalPlaces, /*sendTextChange=*/false,
        NumberMessage::kChangeStepped);
}

// Answers whether the value is a new one.
bool UI_NumberEdit::Step_(
    double steps, Flags<unsigned char> modifiers, bool raiseDecimalPlaces, bool sendTextChange)
{
    FieldValue const old = GetState_();
    AcceptText_(/*atEnd=*/false); // also of fields that take it at the end only
    StepNumber_(steps, modifiers, raiseDecimalPlaces);
    SetValueKnown();
    ShowChoice_(sendTextChange);
    return !IsStill_(old);
}

void UI_NumberEdit::SendStep_(Flags<unsigned char> modifiers, NumberMessage::ChangeType type)
{
    NumberMessage message(NumberMessage::kContinueChange, modifiers, *this, type);
    ContinueInteractiveChange(&message);
}

void UI_NumberEdit::StepBy_(double steps, Flags<unsigned char> modifiers, bool raiseDecimalPlaces,
    NumberMessage::ChangeType type)
{
    if (IsReadOnly_())
        return;
    NumberMessage step(NumberMessage::kContinueChange, modifiers, *this, type);
    ChangeInOneStep_(
        [&] {
            FieldValue const old = GetState_();
            IncrementValue(steps, modifiers, raiseDecimalPlaces);
            return !IsStill_(old);
        },
        step);
}

void UI_NumberEdit::StepByWheel_(double notches, Flags<unsigned char> modifiers)
{
    auto const keepAlive = HoldIfCounted(this);
    StepBy_(notches, modifiers, /*raiseDecimalPlaces=*/false, NumberMessage::kChangeWheel);
    if (IsEditing() && !UI_HasKeyboardFocus(/*leafOnly=*/false)) // people are in another window
        TellResultSoFar_();
}

// Events

bool UI_NumberEdit::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (IsDisabled())
        return false;
    SendHover(event);
    if (!IsReadOnly_()) {
        Flags<unsigned char> const modifiers = event.GetModKey();
        if (mModifiedScrubbing && event.IsAction(PointerEvent::kActionDown)
            && event.IsButton(ui::kLeftButton) && modifiers.IsSet(ui::kModKeyControl)) {
            if (IsEditing() && HasBegun_())
                UI_LoseKeyboardFocus(); // what was typed is a change of its own
            UI_GainKeyboardFocus(ui::kFocusMouse);
            ui::UI_NodeManager::Get()->BeginInputCapture(new NumberEditCapture(this, event));
            return true;
        }
        if (event.IsAction(PointerEvent::kActionWheel) && event.GetMouseWheelDelta() != 0) {
            StepByWheel_(event.GetMouseWheelDelta(), modifiers);
            return true;
        }
    }
    return UI_TextEdit::UI_DoMouseEvent(target, event);
}

void UI_NumberEdit::SetModifiedScrubbing(bool scrubbing)
{
    mModifiedScrubbing = scrubbing;
    GetTextEdit()->SetUsesModifiedScrubbing(scrubbing);
}

bool UI_NumberEdit::UI_DoCursor(
    ui::UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers)
{
    if (IsDisabled() || !mModifiedScrubbing)
        return UI_TextEdit::UI_DoCursor(target, point, modifiers);
    bool const scrubs = modifiers.IsSet(ui::kModKeyControl) && !IsReadOnly_();
    return ui::DisplayCursor(scrubs ? ui::kScrubCursor : ui::kTextCursor);
}

bool UI_NumberEdit::IsRefused_(ui::KeyboardEvent const& event) const
{
    wchar_t const character = ui::GetTypedCharacter(event);
    UTF16String const typed = zylcore::utility::WithPlainDigits(UTF16String(1, character));
    return mNumericInput && character && !zylcore::utility::IsPunctuationOfNumbers(typed[0])
        && typed.find_first_of(L"0123456789()+-*/^=") == UTF16String::npos;
}

bool UI_NumberEdit::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (IsDisabled())
        return false;
    bool const isUp = event.CompareCode(ui::kKeyCodeUpArrow);
    if (event.IsActionKeyDown() && !IsReadOnly_()
        && (isUp || event.CompareCode(ui::kKeyCodeDownArrow))) {
        StepBy_(isUp ? 1 : -1, event.GetModKey(), /*raiseDecimalPlaces=*/false);
        return true;
    }
    if (IsRefused_(event)) {
        utility::Beep();
        return true;
    }
    return UI_TextEdit::UI_DoKeyboardEvent(target, event);
}

} // namespace zylui::controls
