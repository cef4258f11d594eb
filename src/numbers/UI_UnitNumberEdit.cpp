#include "zylui/numbers/UI_UnitNumberEdit.h"

#include "ui/FocusKeeper.h"
#include "zylcore/numbers/Numbers.h"
#include "zylui/entry/DrawTextEditParameters.h"
#include "zylui/popups/UI_PopupSlider.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/ui/WeakNode.h"

#include <limits>
#include <utility>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;
using zylcore::utility::WithPlainDigits;

namespace {

// Screen readers hear from the button what the slider will say once it is open.
class FieldSlider : public UI_PopupSlider {
public:
    FieldSlider(UI_UnitNumberEdit& field, int popupWidth, int popupHeight)
        : UI_PopupSlider(popupWidth, popupHeight)
        , mField(&field)
    {
    }

    bool Acc_GetValue(UTF16String& value) const override
    {
        if (mField && !GetSlider()->UI_IsShown())
            mField->BeforePoppingSlider();
        return UI_PopupSlider::Acc_GetValue(value);
    }

private:
    ui::WeakNode<UI_UnitNumberEdit> const mField;
};

} // namespace

UI_UnitNumberEdit::UI_UnitNumberEdit(Flags<ULong32> children)
    : UI_UnitNumberEdit(UI_NumberData(), children)
{
}

UI_UnitNumberEdit::UI_UnitNumberEdit(
    UI_NumberData const& data, Flags<ULong32> children, Flags<ULong32> editFlags)
    : UI_UnitNumberBaseT(data, children, editFlags)
{
    constexpr ULong32 kMostCharacters = 255;

    UI_SetNodeID("UI_UnitNumberEdit");
    SetUseAddonViewInset(false);
    if (children.IsSet(kUnitNumberSlider))
        MakeSlider_();
    ConstructTypeSpecefic();
    SetUseErrorState(true);
    SetMaximumCharacters(kMostCharacters);
}

UI_UnitNumberEdit::~UI_UnitNumberEdit()
{
    if (mSlider)
        mSlider->SetPreCallback({});
}

void UI_UnitNumberEdit::ConstructTypeSpecefic()
{
    SetAddonSubViewIsToLeft(true);
    if (GetStepper_()) {
        SetAddonSubviewWidth(static_cast<float>(StepperWidth()));
        GetAddonSubView()->ChildPushBack(GetStepper_());
        GetStepper_()->SetDrawStyle(UI_Stepper::kStepperLikeButton);
    }
    if (mSlider) {
        SetSecondaryAddonSubviewWidth(static_cast<float>(SliderButtonWidth()));
        GetSecondaryAddonSubView()->ChildPushBack(mSlider);
    }
    if (GetPopup_()) {
        SetSecondaryAddonSubviewWidth(static_cast<float>(ListButtonWidth()));
        GetSecondaryAddonSubView()->ChildPushBack(GetPopup_());
        GetPopup_()->SetDrawStyle(UI_PopupButton::kPopupButtonStyle_Always);
        GetPopup_()->SetDrawOuterBevelOutline(false);
    }
}

// The old limits must not move the new value.
void UI_UnitNumberEdit::SetMinMaxValue(double minimum, double maximum, double value)
{
    bool const isUnknown = IsValueUnknown();
    SetMinValue(std::numeric_limits<double>::lowest());
    SetMaxValue(std::numeric_limits<double>::max());
    SetValue(value);
    if (isUnknown)
        SetValueUnknown();
    SetMinValue(minimum);
    SetMaxValue(maximum);
}

// The text

void UI_UnitNumberEdit::UpdateStringFromValue(bool sendTextChange, bool force)
{
    auto const keepAlive = HoldIfCounted(this);
    UTF16String const old = UI_TextEdit::GetValue();
    UI_UnitNumberBaseT::UpdateStringFromValue(sendTextChange, force);
    bool const isResult = sendTextChange && !IsChanging_() && !IsSetByPeople_()
        && (force || UI_TextEdit::GetValue() != old);
    if (isResult)
        FinishedUserChange();
    SelectPopupItem_();
    if (mSlider && mSlider->GetSlider()->UI_IsShown())
        BeforePoppingSlider(); // it follows while it is open
}

bool UI_UnitNumberEdit::AcceptTypedText(UTF16String const& text, bool atEnd)
{
    UTF16String typed = text;
    if (text == UI_TextEdit::GetValue())
        typed = GetText(); // as a subclass reads what shows
    else
        RunInputTextFormatter(typed);
    long const special = SpecialValueStringToState(typed, true);
    bool const isEmpty = typed.empty() && GetAllowEmptyNumberField();
    if (GetKnownUnit_() == NumberEditUnit_NoUnit) // people type the one from the label beside it
        typed.resize(WithPlainDigits(typed).find_last_of(L"0123456789.,+-*/") + 1);
    if (special == -1 && !isEmpty && !IsExpression_(typed)) {
        if (!atEnd)
            return true; // half a sum: the last number stays
        RestoreStart_();
        return false;
    }
    SetValueKnown();
    SendSpecialStateChange_(special);
    SetErrorFlag(false);
    UTF16String shown;
    if (special == -1)
        UpdateFromString(typed, shown);
    SelectPopupItem_();
    return !GetErrorFlag_();
}

UTF16String UI_UnitNumberEdit::GetText()
{
    UTF16String text = UI_TextEdit::GetValue();
    RunInputTextFormatter(text);
    return text;
}

bool UI_UnitNumberEdit::SetText(UTF16String const& text)
{
    UTF16String shown = text;
    RunOutputTextFormatter(shown);
    return ShowText_(shown);
}

bool UI_UnitNumberEdit::IsExpression_(UTF16String text) const
{
    if (GetFormatFlags().IsSet(zylcore::utility::kFormatNoLocalization))
        zylcore::utility::InternationalizeNum(text); // as the reader expects it
    double value = 0;
    return UnitHandlerRegistry::Get().CalculateToBaseUnit(
        text, GetKnownUnit_(), GetValueAtStart_(), value);
}

// The slider

void UI_UnitNumberEdit::MakeSlider_()
{
    constexpr int kPopupWidth = 100;
    constexpr int kPopupHeight = 14;

    mSlider = new FieldSlider(*this, kPopupWidth, kPopupHeight);
    mSlider->UI_Show(true);
    mSlider->SetChangeFocusOnClick(false);
    mSlider->SetDrawOuterBevelOutline(false);
    mSlider->SetArrowDirectionRight(true);
    mSlider->SetPreCallback([this] { BeforePoppingSlider(); });
    mSlider->GetSlider()->NotifyWhenChangedInteractively(mHeard.Add(
        [this](UI_InteractiveControlChangedMessage* message) { OnSliderChange(message); }));
    mSlider->GetSlider()->NotifyWhenChanged(mHeard.Add([this] { OnSliderResult_(); }));
    mSliderSteps = {mSlider->GetSlider()->GetLineSize(), mSlider->GetSlider()->GetPageSize()};
    SetIncrement(GetIncrement());
}

boost::intrusive_ptr<UI_Slider> UI_UnitNumberEdit::GetPopupSlider() const
{
    return mSlider ? mSlider->GetSlider() : nullptr;
}

void UI_UnitNumberEdit::SetSnapToInteger(bool snap)
{
    if (mSlider)
        mSlider->GetSlider()->SetSnapToIntegralValues(snap);
}

void UI_UnitNumberEdit::SetIncrement(double increment)
{
    UI_UnitNumberBaseT::SetIncrement(increment);
    if (!mSlider)
        return;
    auto const getStep = [this](ULong32 modifier) {
        return ToKept_(mNumber.GetStep_(Flags<unsigned char>(modifier)));
    };
    auto const slider = mSlider->GetSlider();
    auto const last = std::exchange(mSliderSteps, {getStep(0), getStep(ui::kModKeyShift)});
    if (slider->GetLineSize() == last.first)
        slider->SetLineSize(mSliderSteps.first);
    if (slider->GetPageSize() == last.second)
        slider->SetPageSize(mSliderSteps.second);
}

void UI_UnitNumberEdit::BeforePoppingSlider()
{
    if (!mSlider)
        return;
    auto const slider = mSlider->GetSlider();
    std::pair const extent(GetMinValue(), GetMaxValue());
    if (slider->GetExtent() != extent) // which would drop its segments
        slider->SetExtent(extent);
    slider->SetValue(GetValue());
    if (IsValueUnknown())
        slider->SetValueUnknown();
}

// Each drag or key is a change of the field. While people edit that, they are elsewhere just now,
// so the owner hears of each result at once. A named value is no place on the slider.
void UI_UnitNumberEdit::OnSliderChange(UI_InteractiveControlChangedMessage* message)
{
    if (IsSpecialValueSelected())
        return;
    auto const keepAlive = HoldIfCounted(this);
    bool const isStep = message->GetChangeMessage() == message->kContinueChange;
    if (!IsEditing()) {
        if (isStep)
            FollowSlider_();
        return PassOn_(*message);
    }
    if (isStep)
        ChangeInOneStep_([this] { return FollowSlider_(); }, *message);
    else if (message->GetChangeMessage() == message->kFinishChange && HasNewValue_())
        TellResultSoFar_();
}

void UI_UnitNumberEdit::OnSliderResult_()
{
    if (IsSpecialValueSelected() || IsEditing())
        return;
    auto const keepAlive = HoldIfCounted(this);
    FollowSlider_();
    FinishedUserChange();
}

bool UI_UnitNumberEdit::FollowSlider_()
{
    FieldValue const before = GetState_();
    auto const slider = mSlider->GetSlider();
    if (slider->IsValueUnknown())
        SetValueUnknown();
    else
        SetValueAndText_(slider->GetValue());
    return !(GetState_() == before);
}

// The parent takes the focus itself, also one that would hand it on to this field.
void UI_UnitNumberEdit::UI_LoseKeyboardFocus()
{
    auto const keepAlive = HoldIfCounted(this);
    ui::UI_Node* const parent = UI_GetParentNode();
    auto const gain = [=] {
        return parent && parent->UI_Node::UI_GainKeyboardFocus(ui::kFocusFromChild);
    };
    if (!ui::FocusKeeper::Get().Offer(gain))
        UI_UpdateKeyboardFocusStateDueToLoss();
}

// The look

void UI_UnitNumberEdit::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_UnitNumberBaseT::UI_SizeChanged(bounds);
    if (GetStepper_())
        GetStepper_()->UI_SetLocalRectF(GetAddonSubView()->UI_GetLocalRectF(false));
    RectT<float> const room = GetSecondaryAddonSubView()->UI_GetLocalRectF(false);
    RectT<float> const button(1, -1, room.Width(), room.Height() + 2);
    if (mSlider)
        mSlider->UI_SetLocalRectF(button);
    if (GetPopup_())
        GetPopup_()->UI_SetLocalRectF(button);
}

// A beep at the end tells of errors.
void UI_UnitNumberEdit::UI_Draw(drawbot::Drawbot* drawbot) const
{
    DrawTextEditParameters params(this);
    params.SetErrorState(false);
    UI_TextEdit::Draw(params, drawbot);
    UI_Node::UI_Draw(drawbot);
}

} // namespace zylui::controls
