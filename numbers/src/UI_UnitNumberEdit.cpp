#include "zylui/numbers/UI_UnitNumberEdit.h"

#include "zylui/entry/DrawTextEditParameters.h"

#include <limits>

namespace zylui::controls {

UI_UnitNumberEdit::UI_UnitNumberEdit(Flags<ULong32> children)
    : UI_UnitNumberBaseT(children)
{
    Init();
}

UI_UnitNumberEdit::UI_UnitNumberEdit(UI_NumberData const& data, Flags<ULong32> children)
    : UI_UnitNumberBaseT(data, children)
{
    Init();
}

void UI_UnitNumberEdit::Init()
{
    constexpr ULong32 kMostCharacters = 255;

    UI_SetNodeID("UI_UnitNumberEdit");
    SetUseAddonViewInset(false);
    SetAddonSubViewIsToLeft(true);
    if (GetStepper()) {
        SetAddonSubviewWidth(static_cast<float>(StepperWidth()));
        GetAddonSubView()->ChildPushBack(GetStepper());
        GetStepper()->SetDrawStyle(UI_Stepper::kStepperLikeButton);
    }
    if (GetPopup()) {
        SetSecondaryAddonSubviewWidth(static_cast<float>(ListButtonWidth()));
        GetSecondaryAddonSubView()->ChildPushBack(GetPopup());
        GetPopup()->SetDrawStyle(UI_PopupButton::kPopupButtonStyle_Always);
        GetPopup()->SetDrawOuterBevelOutline(false);
    }
    SetUseErrorState(true);
    SetMaximumCharacters(kMostCharacters);
}

// The text

void UI_UnitNumberEdit::UpdateStringFromValue(bool sendTextChange, bool force)
{
    UI_UnitNumberBaseT::UpdateStringFromValue(sendTextChange, force);
    SelectPopupItem();
}

bool UI_UnitNumberEdit::TakeTypedText(UTF16String const& text, bool atEnd)
{
    UTF16String typed = text;
    RunInputTextFormatter(typed);
    UI_NumberData& number = GetNumberData();
    auto const take = [&](double value, long special) {
        SetValueKnown();
        TakeSpecialValue(static_cast<Long32>(special));
        bool const isOutside = number.SetValue(value);
        SelectPopupItem();
        return !isOutside;
    };
    long const special = SpecialValueStringToState(typed, true);
    if (special != -1)
        return take(number.GetValue(), special);
    if (typed.empty() && GetAllowEmptyNumberField())
        return take(std::numeric_limits<double>::quiet_NaN(), -1);

    double const start = ToPoints(GetValueAtStart());
    double value = 0;
    if (!UnitHandlerRegistry::Get().CalculateToBaseUnit(typed, GetUnits(), start, value)) {
        if (!atEnd)
            return true; // half a sum: the last number stays
        RestoreStart();
        return false;
    }
    UTF16String shown;
    bool isCorrected = false;
    EvaluateUnitExpression(typed, GetUnits(), GetFormatFlags(), GetDecimalPlaces(), start,
        number.GetMaxValue(), number.GetMinValue(), GetShowUnits(), /*convertFallback=*/true, shown,
        value, isCorrected);
    if (shown == GetTextAtStart()) { // keeps the digits that are hidden
        RestoreStart();
        return !isCorrected;
    }
    return take(value, -1) && !isCorrected;
}

void UI_UnitNumberEdit::TakeChosenText(UTF16String const& text)
{
    Acc_PutValue(text);
}

// The parent takes the focus itself, also one that would hand it on to this field.
void UI_UnitNumberEdit::UI_LoseKeyboardFocus()
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    ui::UI_Node* const parent = UI_GetParentNode();
    if (!parent || !parent->UI_Node::UI_GainKeyboardFocus(ui::kFocusFromChild))
        UI_UpdateKeyboardFocusStateDueToLoss();
}

// The look

void UI_UnitNumberEdit::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_UnitNumberBaseT::UI_SizeChanged(bounds);
    if (GetStepper())
        GetStepper()->UI_SetLocalRectF(GetAddonSubView()->UI_GetLocalRectF(false));
    if (GetPopup()) {
        RectT<float> const room = GetSecondaryAddonSubView()->UI_GetLocalRectF(false);
        GetPopup()->UI_SetLocalRectF({1, -1, room.Width(), room.Height() + 2});
    }
}

// A beep at the end tells of errors.
void UI_UnitNumberEdit::UI_Draw(drawbot::Drawbot* drawbot) const
{
    DrawTextEditParameters params(this);
    params.SetErrorState(false);
    UI_TextEdit::Draw(params, drawbot);
    UI_Node::UI_Draw(drawbot);
}

bool UI_UnitNumberEdit::UI_DisplaysToolTipForChild(ui::UI_Node const*) const
{
    return true;
}

} // namespace zylui::controls
