#include "zylui/controls/UI_RadioButton.h"

#include "MarkAndLabel.h"
#include "drawbot/Surroundings.h"
#include "zylcore/localization/Localizer.h"
#include "zylui/controls/UI_RadioGroup.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/themes/DefaultTheme.h"

#include <algorithm>

namespace zylui::controls {

UI_RadioButton::UI_RadioButton()
    : UI_TextControlBase(Flags<unsigned char>(3))
{
    UI_SetNodeID("UI_RadioButton");
    SetAccessibleRole(accessibility::kRoleRadioButton);
    SetCornerRadius(4.5f);
    SetStrokeSizes({1.f, 1.f});
}

UI_RadioButton::UI_RadioButton(wchar_t const* text, RadioValue value)
    : UI_TextControlBase(Flags<unsigned char>(0))
    , mText(text)
    , mValue(value)
{
    UI_SetNodeID("UI_RadioButton");
    SetAccessibleRole(accessibility::kRoleRadioButton);
    SetCornerRadius(4.5f);
}

// The value

void UI_RadioButton::SetValue(RadioValue value)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    SetKnownValue_(value, mValue);
    Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventStateChange);
}

void UI_RadioButton::SendButtonChangedMessage(Flags<unsigned char> modifiers)
{
    if (mValue == kRadioOff)
        SetValue(kRadioOn);
    if (auto* const group = dynamic_cast<UI_RadioGroup*>(UI_GetParentNode()))
        group->TurnOffOthers_(*this);
    UI_Button::SendButtonChangedMessage(modifiers);
}

// Geometry

std::pair<RectT<float>, RectT<float>> UI_RadioButton::GetButtonTextRects(
    float buttonSize, RectT<float> const& rect, bool verticalAlign)
{
    return GetMarkAndLabelRects(buttonSize, rect, verticalAlign);
}

bool UI_RadioButton::UI_HitTest(PointT<float> const& point) const
{
    return UI_Button::UI_HitTest(point) && IsBeforeEndOfLabel(*this, mText, point);
}

PointT<float> UI_RadioButton::UI_GetRecommendedSize(
    drawbot::SupplierInterface const* supplier, UTF16String const& text, float fontSize)
{
    float const size = GetDefaultButtonSize();
    if (text.empty() || fontSize == 0)
        return {size, size};
    drawbot::FontP const font(GivenOrOwn(supplier), ui::GetFontName(0).c_str(), nullptr, fontSize);
    return {size + kMarkLabelGap + font->MeasureStringWidth(text.c_str(), -1), size};
}

PointT<float> UI_RadioButton::UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const
{
    if (mText.empty() || GetFontSize() == 0)
        return {0, 0};
    float const textWidth = MeasureLabel(*this, mText, drawbot);
    return {mButtonSize + kMarkLabelGap + textWidth,
        std::max(UI_GetLocalRectF(false).Height(), GetDefaultButtonSize())};
}

void UI_RadioButton::measure(orrivan::extents_t& extents)
{
    UI_Button::measure(extents);
    RaiseToMarkAndLabel(
        extents, *this, mButtonSize, mVerticalAlign, mText, GetMeasuringSupplier_());
}

bool UI_RadioButton::UI_WantsKeyboardFocusFromAdvance() const
{
    auto const* const group = ui::FindParentNodeOfType<UI_RadioGroup const>(this, true);
    return !group || group->IsTabStop_(*this);
}

RectT<float> UI_RadioButton::GetLabelTextRect() const
{
    return GetButtonTextRects(mButtonSize, UI_GetLocalRectF(false), mVerticalAlign).second;
}

// Accessibility

bool UI_RadioButton::Acc_GetState(Flags<ULong32>& state) const
{
    bool const answered = UI_Node::Acc_GetState(state);
    state.Set(accessibility::kAccStateChecked, mValue == kRadioOn);
    return answered;
}

bool UI_RadioButton::Acc_GetDefaultActionDescription(UTF16String& description) const
{
    description = zylcore::config::Localizer::Get().Localize(
        "$$$/zylui/accessibility/defaultActionForRadioButton/Check=Check");
    return true;
}

// Not only where Tab would stop
bool UI_RadioButton::Acc_Select(Flags<ULong32> selection)
{
    if (selection.IsClear(accessibility::kAccSelectTakeSelection))
        return false;
    UI_GainKeyboardFocus(ui::kFocusRestored);
    return true;
}

} // namespace zylui::controls
