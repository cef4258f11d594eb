#include "zylui/controls/UI_Checkbox.h"

#include "MarkAndLabel.h"
#include "zylcore/localization/Localizer.h"
#include "zylui/drawbot/Drawbot.h"

namespace zylui::controls {

UI_Checkbox::UI_Checkbox()
    : UI_TextControlBase(Flags<unsigned char>(3))
{
    UI_SetNodeID("UI_Checkbox");
    SetAccessibleRole(accessibility::kRoleCheckButton);
    UI_Button::SetValueUnknown();
    SetStrokeSizes({1.f, 1.f});
}

// The value

void UI_Checkbox::SetValue(CheckboxValue value)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    SetKnownValue_(value, mValue);
    auto& accessibility = Acc_GetAccessibilityHandler();
    accessibility.NotifyAccessibleEvent(accessibility::kAccEventStateChange);
    accessibility.NotifyAccessibleEvent(accessibility::kAccEventDefaultActionChange);
}

void UI_Checkbox::ToggleState()
{
    if (mValue == kCheckboxOff)
        SetValue(kCheckboxOn);
    else
        SetValue(mValue == kCheckboxOn && mTriState ? kCheckboxMixed : kCheckboxOff);
}

void UI_Checkbox::SendButtonChangedMessage(Flags<unsigned char> modifiers)
{
    ToggleState();
    UI_Button::SendButtonChangedMessage(modifiers);
}

// Geometry

std::pair<RectT<float>, RectT<float>> UI_Checkbox::GetButtonTextRects(
    float checkSize, RectT<float> const& rect, bool verticalAlign)
{
    return GetMarkAndLabelRects(checkSize, rect, verticalAlign);
}

bool UI_Checkbox::UI_HitTest(PointT<float> const& point) const
{
    return UI_Button::UI_HitTest(point)
        && (mText.empty() || IsBeforeEndOfLabel(*this, mText, point));
}

PointT<float> UI_Checkbox::UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const
{
    if (mText.empty() || GetFontSize() == 0)
        return {0, 0};
    float const textWidth = MeasureLabel(*this, mText, drawbot);
    return {mCheckSize + kMarkLabelGap + textWidth, UI_GetLocalRectF(false).Height()};
}

void UI_Checkbox::measure(orrivan::extents_t& extents)
{
    UI_Button::measure(extents);
    RaiseToMarkAndLabel(extents, *this, mCheckSize, mVerticalAlign, mText, GetMeasuringSupplier_());
}

RectT<float> UI_Checkbox::GetLabelTextRect() const
{
    return GetButtonTextRects(mCheckSize, UI_GetLocalRectF(false), mVerticalAlign).second;
}

// Accessibility

bool UI_Checkbox::Acc_GetState(Flags<ULong32>& state) const
{
    // A press does not stay on the box, so it has no pressed state.
    bool const answered = UI_Node::Acc_GetState(state);
    bool const isMixed = IsValueUnknown() || mValue == kCheckboxMixed;
    state.Set(accessibility::kAccStateMixed, isMixed);
    state.Set(accessibility::kAccStateChecked, IsChecked() && !isMixed);
    return answered;
}

bool UI_Checkbox::Acc_GetDefaultActionDescription(UTF16String& description) const
{
    description = zylcore::config::Localizer::Get().Localize(IsChecked()
            ? "$$$/zylui/accessibility/defaultActionForCheckbox/Uncheck=Uncheck"
            : "$$$/zylui/accessibility/defaultActionForCheckbox/Check=Check");
    return true;
}

} // namespace zylui::controls
