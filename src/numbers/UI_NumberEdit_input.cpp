#include "TypedCharacter.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/numbers/UI_NumberEdit.h"
#include "zylui/resources/ResourceManager.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/utility/Sounds.h"

#include <cmath>

namespace zylui::controls {

using ui::PointerEvent;
using zylcore::utility::HoldIfCounted;

// A drag with Control. In a field that is edited it is a part of that change, else one of its own.
class NumberEditCapture : public ui::InputCapture {
public:
    NumberEditCapture(UI_NumberEdit* edit, ui::MouseEvent const& press)
        : InputCapture(edit, press)
        , mStart(edit->GetState())
    {
    }

    // PointerCapture
    void Begin() override { BeginUnlessChanging(); }

    void End() override
    {
        auto const edit = GetNumberEdit();
        bool const hasChanged = !edit->IsStill(mStart);
        bool const hasEditEnded = !mIsOwnChange && !edit->IsEditing();
        if (HasBeenCancelled()) {
            if (hasEditEnded) // and told its owner of the value, such as when it was disabled
                return;
            // A listener that fails must not leave the change open.
            zylcore::config::ErrorManager::Get().Run([&] {
                edit->Restore(mStart);
                edit->UpdateStringFromValue(false, /*force=*/true);
                if (hasChanged)
                    edit->ContinueInteractiveChange(Flags<unsigned char>());
            });
            if (mIsOwnChange)
                edit->CancelInteractiveChange();
            return;
        }
        if (mIsOwnChange)
            edit->FinishInteractiveChange();
        if (hasChanged && edit->IsValueKnown()) // its owner may have made it unknown
            edit->KeepValue();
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

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        if (event.IsAction(PointerEvent::kActionWheel)) {
            mIsScrubbing = true;
            Step(event.GetMouseWheelDelta(), event);
            return true;
        }
        if (!event.IsAction(PointerEvent::kActionMove))
            return false;

        constexpr float kThreshold = 4;
        PointT<float> const way = event.GetPosition() - GetInitialMouseEvent().GetPosition();
        mIsScrubbing = mIsScrubbing || std::abs(way.x - way.y) >= kThreshold;
        if (mIsScrubbing) {
            PointT<float> const move = event.GetPosition() - GetPreviousMouseEvent().GetPosition();
            auto const edit = GetNumberEdit();
            Step(move.x * edit->mHorizontalScrubbyFactor - move.y * edit->mVerticalScrubbyFactor,
                event);
        }
        return true;
    }

private:
    boost::intrusive_ptr<UI_NumberEdit> GetNumberEdit() const
    {
        return zylcore::utility::CheckedDynamicCast<UI_NumberEdit>(GetNode().get());
    }

    // Also in the middle, when an owner who took the focus has ended the editing
    void BeginUnlessChanging()
    {
        if (GetNumberEdit()->IsChangePending())
            return;
        mIsOwnChange = true;
        GetNumberEdit()->BeginInteractiveChange();
    }

    // Each step ends on a whole one, so the rest of a slow drag waits for the next move.
    void Step(double steps, ui::MouseEvent const& event)
    {
        auto const edit = GetNumberEdit();
        mRest += steps;
        double const now = edit->GetIsDropPercisionOnIncrement() ? std::trunc(mRest) : mRest;
        mRest -= now;
        Flags<unsigned char> keys = event.GetModKey();
        keys.Clear(ui::kModKeyControl); // makes it a drag, not a fine one
        if (now == 0)
            return;
        BeginUnlessChanging();
        edit->IncrementValue(now, keys, /*raiseDecimalPlaces=*/false);
    }

    UI_NumberEdit::State const mStart;
    bool mIsOwnChange = false;
    bool mIsScrubbing = false;
    double mRest = 0;
};

// Steps

void UI_NumberEdit::IncrementValue(double steps, Flags<unsigned char> modifiers,
    bool raiseDecimalPlaces, bool sendTextChange, NumberMessage::ChangeType type)
{
    auto const keepAlive = HoldIfCounted(this);
    if (Step(steps, modifiers, raiseDecimalPlaces, sendTextChange))
        SendStep(modifiers, type);
}

void UI_NumberEdit::IncrementValue(
    double steps, Flags<unsigned char> modifiers, bool raiseDecimalPlaces)
{
    IncrementValue(steps, modifiers, raiseDecimalPlaces, /*sendTextChange=*/false,
        NumberMessage::kChangeStepped);
}

// Answers whether the value is a new one.
bool UI_NumberEdit::Step(
    double steps, Flags<unsigned char> modifiers, bool raiseDecimalPlaces, bool sendTextChange)
{
    if (IsReadOnly())
        return false;
    State const old = GetState();
    TakeText(/*atEnd=*/false); // also of fields that take it at the end only
    if (std::isnan(mNumber.GetValue()))
        mNumber.SetValue(0);
    mNumber.IncrementValue(steps, modifiers, raiseDecimalPlaces);
    TakeSpecialValue(-1);
    SetValueKnown();
    ShowError(false);
    UpdateStringFromValue(sendTextChange, /*force=*/true);
    return !IsStill(old);
}

void UI_NumberEdit::SendStep(Flags<unsigned char> modifiers, NumberMessage::ChangeType type)
{
    NumberMessage message(NumberMessage::kContinueChange, modifiers, *this, type);
    ContinueInteractiveChange(&message);
}

void UI_NumberEdit::StepByWheel(double notches, Flags<unsigned char> modifiers)
{
    auto const keepAlive = HoldIfCounted(this);
    if (!Step(notches, modifiers, false, false))
        return;
    if (!IsChangePending())
        FinishedUserChange(); // whereupon people may begin to edit
    if (IsChangePending()) {
        SendStep(modifiers, NumberMessage::kChangeWheel);
    } else {
        ScBeginAndEndInteractiveChange change(this);
        SendStep(modifiers, NumberMessage::kChangeWheel);
        change.Finish();
    }
    SelectAll();
}

// Events

bool UI_NumberEdit::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (IsDisabled())
        return false;
    SendHover(event);
    if (!IsReadOnly()) {
        Flags<unsigned char> const modifiers = event.GetModKey();
        if (mModifiedScrubbing && event.IsAction(PointerEvent::kActionDown)
            && event.IsButton(ui::kLeftButton) && modifiers.IsSet(ui::kModKeyControl)) {
            UI_GainKeyboardFocus(ui::kFocusMouse);
            ui::UI_NodeManager::Get()->BeginInputCapture(new NumberEditCapture(this, event));
            return true;
        }
        if (event.IsAction(PointerEvent::kActionWheel) && event.GetMouseWheelDelta() != 0) {
            StepByWheel(event.GetMouseWheelDelta(), modifiers);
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
    constexpr int kTextCursor = 1;
    constexpr int kScrubCursor = 18;

    if (IsDisabled() || !mModifiedScrubbing)
        return UI_TextEdit::UI_DoCursor(target, point, modifiers);
    bool const scrubs = modifiers.IsSet(ui::kModKeyControl) && !IsReadOnly();
    ui::UI_NodeManager::GetConst()->GetResourceManager()->DisplayCursor(
        scrubs ? kScrubCursor : kTextCursor);
    return true;
}

bool UI_NumberEdit::IsRefused(ui::KeyboardEvent const& event) const
{
    wchar_t const character = GetTypedCharacter(event);
    return mNumericInput && character && !IsPunctuationOfNumbers(character)
        && UTF16String(L"0123456789()+-*/^=").find(character) == UTF16String::npos;
}

bool UI_NumberEdit::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (IsDisabled())
        return false;
    bool const isUp = event.CompareCode(ui::kKeyCodeUpArrow);
    if (event.IsActionKeyDown() && !IsReadOnly()
        && (isUp || event.CompareCode(ui::kKeyCodeDownArrow))) {
        IncrementValue(isUp ? 1 : -1, event.GetModKey(), /*raiseDecimalPlaces=*/false);
        SelectAll();
        return true;
    }
    if (IsRefused(event)) {
        utility::Beep();
        return true;
    }
    return UI_TextEdit::UI_DoKeyboardEvent(target, event);
}

} // namespace zylui::controls
