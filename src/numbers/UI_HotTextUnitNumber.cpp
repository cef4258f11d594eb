#include "zylui/numbers/UI_HotTextUnitNumber.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

UI_HotTextUnitNumber::UI_HotTextUnitNumber(Flags<ULong32> children)
    : UI_UnitNumberBaseT(UI_NumberData(), children)
{
    SetOverwritePostLabel(false);
    if (GetStepper_())
        ChildPushBack(GetStepper_());
    if (GetPopup_())
        ChildPushBack(GetPopup_());
    mEditorIndex = static_cast<ULong32>(ChildSize());
    FinishScrubbing();
}

// The children

void UI_HotTextUnitNumber::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_UnitNumberBaseT::UI_SizeChanged(bounds);
    if (GetStepper_())
        GetStepper_()->UI_SetLocalRectF(
            {0, 0, static_cast<float>(StepperWidth()), bounds.Height()});
    if (GetPopup_()) {
        auto const width = static_cast<float>(ListButtonWidth());
        GetPopup_()->UI_SetLocalRectF({bounds.Width() - width, 0, width, bounds.Height()});
    }
}

RectT<float> UI_HotTextUnitNumber::GetTextDrawableRect() const
{
    RectT<float> rect = UI_GetLocalRectF(false);
    float const left = GetStepper_() ? GetStepper_()->UI_GetLocalRectF(false).Width() : 0;
    float const right = GetPopup_() ? GetPopup_()->UI_GetLocalRectF(false).Width() : 0;
    return {left, 0, std::max(0.f, rect.Width() - left - right), rect.Height()};
}

bool UI_HotTextUnitNumber::UI_HitTest(PointT<float> const& point) const
{
    auto const isIn = [&point](ui::UI_SubView const* child) {
        return child && child->UI_GetLocalRectF(true).ContainsHalfOpen(point);
    };
    return isIn(GetStepper_().get()) || isIn(GetPopup_().get())
        || UI_UnitNumberBaseT::UI_HitTest(point);
}

// While people drag the number, the buttons beside it keep quiet.

void UI_HotTextUnitNumber::StartScrubbing()
{
    if (GetStepper_())
        GetStepper_()->SetDrawStyle(UI_Stepper::kStepperArrowsOnly);
    if (GetPopup_())
        GetPopup_()->SetDrawStyle(UI_PopupButton::kPopupButtonStyle_Never);
}

void UI_HotTextUnitNumber::FinishScrubbing()
{
    if (GetStepper_())
        GetStepper_()->SetDrawStyle(UI_Stepper::kStepperLikeButtonOnHover);
    if (GetPopup_())
        GetPopup_()->SetDrawStyle(UI_PopupButton::kPopupButtonStyle_OnRollover);
}

// The text

UTF16String UI_HotTextUnitNumber::GetText()
{
    UTF16String text = UI_HotTextNumberT::GetText();
    RunInputTextFormatter(text);
    return text;
}

bool UI_HotTextUnitNumber::SetText(UTF16String const& text)
{
    UTF16String shown = text;
    RunOutputTextFormatter(shown);
    bool const isNew = shown != UI_HotText::GetText();
    UI_HotText::SetText(shown.c_str(), /*makeValueKnown=*/false);
    return isNew;
}

void UI_HotTextUnitNumber::UpdateStringFromValue()
{
    UI_UnitNumberBaseT::UpdateStringFromValue();
    SelectPopupItem_();
}

void UI_HotTextUnitNumber::DisplayUnitsChanged()
{
    UpdateStringFromValue();
    if (IsEditingInPlace())
        GetInlineEditControl(false)->SetUnits(GetUnits());
}

// The editor

float UI_HotTextUnitNumber::GetEditedTextWidth_() const
{
    return MeasureText_(
        UTF16String(static_cast<std::size_t>(std::max(0, mMaxDigitsForEdit)), L'0'));
}

int UI_HotTextUnitNumber::GetMarginBetweenTextEditAndLabel() const
{
    return UI_UnitNumberBaseT::GetMarginBetweenTextEditAndLabel()
        + static_cast<int>(GetTextDrawableRect().Left());
}

RectT<float> UI_HotTextUnitNumber::GetFrameForNewEditor_()
{
    return GetTextLabel().empty() ? GetTextDrawableRect()
                                  : UI_UnitNumberBaseT::GetFrameForNewEditor_();
}

void UI_HotTextUnitNumber::BeginInPlaceEdit(
    bool beginChange, ui::FocusChangeReason reason, UTF16String const& initialText)
{
    auto const keepAlive = HoldIfCounted(this);
    RemoveInPlaceEditControl(false);
    // The flags also ask for its children, in place of what only notes have.
    auto const flags = GetEditTextFlags_();
    auto const textFlags =
        Flags<ULong32>(flags).Clear(kUnitNumberStepper | kUnitNumberSlider | kUnitNumberPopup);
    boost::intrusive_ptr<UI_UnitNumberEdit> const editor(
        new UI_UnitNumberEdit(mNumber, flags, textFlags));
    PrepareEditor_(*editor);
    editor->SetMargins(2, 0);
    editor->SetLoseFocusOnPreMouse(true);
    EditIn_(editor, beginChange, reason, initialText);
}

void UI_HotTextUnitNumber::UpdateEditFromValue()
{
    UI_UnitNumberBaseT::UpdateEditFromValue();
    if (IsValueKnown() && IsSpecialValueSelected())
        GetInlineEditControl(false)->SetSpecialValue(GetValueAsSpecial());
}

} // namespace zylui::controls
