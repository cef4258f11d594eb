#include "zylui/numbers/UI_HotTextNumberT.h"

#include "HotTextNumberCapture.h"
#include "ui/Cursor.h"
#include "ui/CustomSetting.h"
#include "ui/TypedCharacter.h"
#include "zylcore/numbers/Numbers.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/numbers/UI_UnitNumberEdit.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;
using zylcore::utility::kFormatNoTrailingZeros;

template <class Editor>
UI_HotTextNumberT<Editor>::UI_HotTextNumberT(UI_NumberData const& data)
    : UI_NumberSupport(data)
{
    this->SetUnknownStateText(L"-");
    this->UI_SetNodeID("UI_HotTextNumberT<NumberEdit>");
    mNumber.SetFormatFlags(Flags<unsigned short>(kFormatNoTrailingZeros));
    this->SetValueKnown();
    UpdateStringFromValue();
}

template <class Editor> bool UI_HotTextNumberT<Editor>::ShowBlankFieldOnValueUnknown()
{
    return ui::GetCustomSetting(
        ui::SHOW_BLANK_EDIT_FIELDS_FOR_HOTNUMBER_CONTROLS_WITH_UNKNOWN_STATE, false);
}

// Value and limits

// An emptied number leaves something to click on.
template <class Editor> UTF16String UI_HotTextNumberT<Editor>::GetShownText_() const
{
    return std::isnan(mNumber.GetValue()) ? this->GetUnknownStateText() : mNumber.GetText();
}

template <class Editor> bool UI_HotTextNumberT<Editor>::IsAsMade_() const
{
    return mIsNew && this->IsValueKnown()
        && UI_HotText::GetText() == UI_HotTextNumberT::GetShownText_();
}

template <class Editor>
void UI_HotTextNumberT<Editor>::UI_NodeChanged(ui::UI_Node::NodeChange change)
{
    UI_HotEditControlBaseT<Editor>::UI_NodeChanged(change);
    if (change != ui::UI_Node::kNodeChangeParent)
        return;
    if (IsAsMade_())
        UpdateStringFromValue();
    mIsNew = false;
}

template <class Editor> void UI_HotTextNumberT<Editor>::UpdateStringFromValue()
{
    if (this->IsValueKnown())
        WriteText_();
}

template <class Editor> void UI_HotTextNumberT<Editor>::SetState_(State_ const& state)
{
    auto const [value, special, isKnown] = state;
    ChangeNumber_([&, kept = value, named = special] {
        SetKept_(kept);
        SendSpecialStateChange_(named);
        this->SetValueKnown();
    });
    if (!isKnown) // which keeps its number
        this->SetValueUnknown();
}

template <class Editor> void UI_HotTextNumberT<Editor>::SetValue(double value)
{
    bool const waits = !this->IsSetByPeople_()
        && ChangeCapture::Postpone_(*this, [=] { UI_HotTextNumberT::SetValue(value); });
    if (waits)
        return;
    auto const keepAlive = HoldIfCounted(this);
    ChangeNumber_([&] {
        mNumber.SetValue(value);
        SendSpecialStateChange_(-1);
        this->SetValueKnown();
    });
    this->HandleSet_();
}

template <class Editor> UI_NumberEdit* UI_HotTextNumberT<Editor>::FindOpenEditor_() const
{
    return this->IsEditingInPlace() ? dynamic_cast<UI_NumberEdit*>(this->FindEditor_()) : nullptr;
}

template <class Editor> void UI_HotTextNumberT<Editor>::GoOnFromHere()
{
    if (UI_NumberEdit* const editor = FindOpenEditor_())
        editor->GoOnFromHere();
}

// Steps

template <class Editor>
double UI_HotTextNumberT<Editor>::GetScalarModifier(Flags<unsigned char> modifiers) const
{
    return modifiers.IsSet(ui::kModKeyControl) ? GetCmdModifierIncrement()
        : modifiers.IsSet(ui::kModKeyShift)    ? GetShiftModifierIncrement()
                                               : 1;
}

template <class Editor>
void UI_HotTextNumberT<Editor>::IncrementValue(
    double count, Flags<unsigned char> modifiers, bool raiseDecimalPlaces)
{
    auto const keepAlive = HoldIfCounted(this);
    if (mTranslate && *mTranslate)
        count = CallFunction(mTranslate, count);
    ChangeNumber_([&] {
        StepNumber_(count, modifiers, raiseDecimalPlaces);
        this->SetValueKnown();
    });
}

template <class Editor>
void UI_HotTextNumberT<Editor>::StepBy_(
    double count, Flags<unsigned char> modifiers, bool raiseDecimalPlaces)
{
    this->ChangeInOneStep_(
        [&] {
            State_ const old = GetState_();
            IncrementValue(count, modifiers, raiseDecimalPlaces);
            return GetState_() != old;
        },
        modifiers);
}

template <class Editor> void UI_HotTextNumberT<Editor>::StepByWheel_(ui::MouseEvent const& event)
{
    ui::DisplayCursor(ui::kUpDownCursor);
    double const count = event.GetMouseWheelDelta() * mVerticalIncrementScalar;
    if (UI_NumberEdit* const editor = FindOpenEditor_())
        editor->StepBy_(count, event.GetModKey(), /*raiseDecimalPlaces=*/false);
    else
        StepBy_(count, event.GetModKey(), /*raiseDecimalPlaces=*/false);
}

// Events

template <class Editor>
bool UI_HotTextNumberT<Editor>::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (target != this || this->IsDisabled())
        return false;
    this->SendHover(event);
    if (event.IsAction(ui::PointerEvent::kActionDown) && event.IsButton(ui::kLeftButton)) {
        this->UI_GainKeyboardFocus(ui::kFocusMouse);
        ui::UI_NodeManager::Get()->BeginInputCapture(new HotTextNumberCapture<Editor>(this, event));
        return true;
    }
    if (!event.IsAction(ui::PointerEvent::kActionWheel) || event.GetMouseWheelDelta() == 0
        || !mAllowIncAdjustments)
        return false;
    StepByWheel_(event);
    return true;
}

template <class Editor>
bool UI_HotTextNumberT<Editor>::UI_DoKeyboardEvent(
    ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    bool const wasLeft = !this->UI_WantsKeyboardFocus()
        && this->UI_HasKeyboardFocus(/*leafOnly=*/true); // only its editor had the focus
    if (target != this || this->IsDisabled() || wasLeft)
        return false;

    wchar_t const typed = ui::GetTypedCharacter(event);
    bool const beginsNumber = zylcore::utility::HasNumericChars(UTF16String(1, typed))
        || typed == L'+' || typed == L'-'
        || (typed != L' ' && zylcore::utility::IsPunctuationOfNumbers(typed));
    if (beginsNumber) {
        this->BeginInPlaceEdit(true, ui::kFocusRestored, UTF16String(1, typed));
        return true;
    }
    if (event.IsActionKeyDown()) {
        if (event.CompareCode(ui::kKeyCodeNumEnter) || event.CompareCode(ui::kKeyCodeEsc))
            this->UI_LoseKeyboardFocus(); // and goes on, such as to the buttons of a dialog
        bool const isUp = event.CompareCode(ui::kKeyCodeUpArrow);
        if (mAllowIncAdjustments && (isUp || event.CompareCode(ui::kKeyCodeDownArrow))) {
            StepBy_(isUp ? 1 : -1, event.GetModKey(), /*raiseDecimalPlaces=*/true);
            return true;
        }
        if (event.CompareCode(ui::kKeyCodeBackspace) || event.CompareCode(ui::kKeyCodeDel)) {
            this->BeginInPlaceEdit(true, ui::kFocusRestored, UTF16String());
            return true;
        }
    }
    return ui::UI_Node::UI_DoKeyboardEvent(target, event);
}

// The editor

template <class Editor>
void UI_HotTextNumberT<Editor>::EditIn_(boost::intrusive_ptr<Editor> const& editor,
    bool beginChange, ui::FocusChangeReason reason, UTF16String const& initialText)
{
    // Hosts may have other editors, which they open themselves.
    if constexpr (std::is_base_of_v<UI_NumberEdit, Editor>) {
        editor->SetFormatFlags(editor->GetFormatFlags().Set(kFormatNoTrailingZeros));
        editor->SetAllowEmptyNumberField(this->GetAllowEmptyNumberField());
        UTF16String const lastValue = editor->GetLabelText();
        if (this->IsValueUnknown())
            editor->SetValueUnknown();
        this->OpenEditor_(editor, beginChange, reason);
        if (!editor->UI_HasKeyboardFocus(false)) // a listener has ended it
            return;
        if (initialText != kNoInitialText) {
            editor->BeginInteractiveChangeWithText(initialText);
            std::size_t const end = editor->GetLabelText().size();
            editor->SetSelection({end, end});
        } else {
            // In place of an unknown value there is the last, only to look at.
            if (editor->IsValueUnknown())
                editor->SetUnknownStateText(
                    ShowBlankFieldOnValueUnknown() ? UTF16String() : lastValue);
            editor->SelectAll();
        }
        ui::DisplayCursor(ui::kTextCursor);
    }
}

template <class Editor> void UI_HotTextNumberT<Editor>::UpdateEditFromValue()
{
    auto* const editor = dynamic_cast<UI_NumberEdit*>(this->GetInlineEditControl(false).get());
    if (editor && this->IsValueUnknown())
        editor->SetValueUnknown();
    else if (editor && this->IsSetByPeople_())
        editor->SetValueAndText_(GetKept_());
    else if (editor)
        editor->SetValue(GetKept_());
}

template <class Editor> void UI_HotTextNumberT<Editor>::UpdateValueFromEdit()
{
    boost::intrusive_ptr<UI_NumberEdit> const editor(
        dynamic_cast<UI_NumberEdit*>(this->GetInlineEditControl(false).get()));
    if (editor)
        SetState_({editor->GetValue(), editor->GetValueAsSpecial(), editor->IsValueKnown()});
}

// Its place beside the label

template <class Editor> float UI_HotTextNumberT<Editor>::MeasureText_(UTF16String const& text) const
{
    UTF16String const style = this->GetFontStyle();
    drawbot::FontP const font(this->UI_GetDrawSupplier(), this->GetThemeFontName(0).c_str(),
        style.empty() ? nullptr : style.c_str(), this->GetFontSize());
    return font->MeasureStringWidth(text.c_str(), -1);
}

template <class Editor> float UI_HotTextNumberT<Editor>::GetEditedTextWidth_() const
{
    Flags<unsigned short> format = GetFormatFlags();
    format.Clear(kFormatNoTrailingZeros);
    auto const measure = [&](double limit) {
        return MeasureText_(zylcore::utility::NumberToString(
            limit, 0, static_cast<unsigned long long>(GetDecimalPlaces()), format));
    };
    return std::max(measure(mNumber.GetMinValue()), measure(mNumber.GetMaxValue()));
}

// Where the number stands, and further left if there is too little room before the label. A label
// that leaves too little for the number itself gives way.
template <class Editor> RectT<float> UI_HotTextNumberT<Editor>::GetRoomForEditor_() const
{
    constexpr float kRoomForCaret = 8;

    RectT<float> number, label;
    this->UI_TextRect(&number, &label);
    RectT<float> const all = this->GetTextDrawableRect();
    float room = all.Width();
    if (!label.IsEmpty())
        room -= label.Width() + GetGapBeforeLabel_();
    room = std::min(all.Width(), std::max(room, number.Width() + kRoomForCaret));
    float const width = std::min(room, GetEditedTextWidth_() + kRoomForCaret);
    float const left = std::min(number.Left(), all.Left() + room - width);
    return {std::max(all.Left(), left), number.Top(), width, number.Height()};
}

template <class Editor> RectT<float> UI_HotTextNumberT<Editor>::GetEditControlRectF()
{
    return this->IsEditingInPlace() && !mIsPlacing ? this->FindEditor_()->UI_GetLocalRectF(true)
                                                   : GetRoomForEditor_();
}

template <class Editor> RectT<float> UI_HotTextNumberT<Editor>::GetFrameForNewEditor_()
{
    if (this->GetOverwritePostLabel())
        return this->GetTextDrawableRect();
    zylcore::utility::ScAtEnd const placed([this] { mIsPlacing = false; });
    mIsPlacing = true;
    return GetEditControlRectF();
}

template <class Editor>
void UI_HotTextNumberT<Editor>::DrawLabelBesideEditor_(drawbot::Drawbot* drawbot) const
{
    Flags<ULong32> const state = this->GetControlState(true);
    ui::UI_Color const color = state.IsSet(kControlStateDisabled) ? ui::kColorHotNumberUnitDisabled
        : state.IsSet(kControlStateRollover)                      ? ui::kColorHotNumberUnitRollover
                                                                  : ui::kColorHotNumberUnit;
    RectT<float> const editor = this->FindEditor_()->UI_GetLocalRectF(true);
    RectT<float> const all = this->GetTextDrawableRect();
    float const left = editor.Right() + GetGapBeforeLabel_();
    UTF16String const style = this->GetFontStyle();
    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    utils::ClipToRect(all, drawbot);
    utils::DrawString(drawbot, this->GetThemeFontName(0), this->GetThemeColor(color),
        this->GetTextLabel().c_str(), {left, editor.Top(), all.Right() - left, editor.Height()},
        this->GetFontSize(), drawbot::kTextLeft, drawbot::kTruncateNone, false, false, 0,
        style.empty() ? nullptr : style.c_str());
}

template <class Editor> void UI_HotTextNumberT<Editor>::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (!this->IsEditingInPlace()) {
        UI_HotText::UI_Draw(drawbot);
        return;
    }
    if (!this->GetOverwritePostLabel())
        DrawLabelBesideEditor_(drawbot);
    ui::UI_Node::UI_Draw(drawbot);
}

template class UI_HotTextNumberT<UI_TextEdit>;
template class UI_HotTextNumberT<UI_NumberEdit>;
template class UI_HotTextNumberT<UI_UnitNumberEdit>;

} // namespace zylui::controls
