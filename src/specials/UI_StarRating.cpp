#include "zylui/specials/UI_StarRating.h"

#include "ui/ArrowKeys.h"
#include "zylcore/numbers/Numbers.h"
#include "zylui/specials/StarRatingParams.h"
#include "zylui/ui/MouseEvent.h"

#include <cmath>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

UI_StarRating::UI_StarRating()
{
    UI_SetNodeID("UI_StarRating");
    UI_SetClipToSelfEnabled(true);
    SetAccessibleRole(accessibility::kRoleSlider);
}

void UI_StarRating::SetValue(double value)
{
    bool const isAllowed = value >= 0 && value <= static_cast<double>(mNumberStars);
    if (!isAllowed || (IsValueKnown() && value == mValue))
        return;
    auto const keepAlive = HoldIfCounted(this);
    mValue = value;
    SetValueKnown();
    UI_InvalidateAll();
    FinishedUserChange();
}

// Look

void UI_StarRating::SetNumberStars(unsigned long long count)
{
    if (count < 25)
        SetLook_(count, mNumberStars);
}

void UI_StarRating::SetNumberPoints(unsigned long long count)
{
    if (count >= 2 && count <= 24)
        SetLook_(count, mNumberPoints);
}

void UI_StarRating::SetHorizontalGap(float gap)
{
    if (gap >= 0 && std::isfinite(gap))
        SetLook_(gap, mHorizontalGap);
}

void UI_StarRating::SetAngle(float degrees)
{
    if (std::isfinite(degrees))
        SetLook_(degrees, mAngle);
}

// Input

bool UI_StarRating::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (IsDisabled())
        return true;
    SendHover(event);
    float const x = event.GetPosition().x;
    if (!event.IsAction(ui::PointerEvent::kActionDown)
        || x > StarRatingParams(this).GetRatingWidth())
        return UI_Node::UI_DoMouseEvent(target, event);

    UI_GainKeyboardFocus(ui::kFocusMouse);
    float const radius = GetRadius();
    double const star = std::floor((x - radius) / (2 * radius + mHorizontalGap) + 0.5) + 1;
    double const value = x <= radius * 2 / 3 ? 0 : star;
    SetValue(IsValueKnown() && value == mValue ? 0 : value);
    return true;
}

bool UI_StarRating::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (IsDisabled())
        return false;
    ui::KeyboardCode const key = event.GetCode();
    bool const isDigit = event.IsActionKeyDown() && key.IsPrintable() && !key.IsExtended()
        && key.GetCharacter() >= L'0' && key.GetCharacter() <= L'9';
    float const way = ui::GetArrowWay(event).x;
    if ((!isDigit && way == 0) || !event.GetModKey().Clear(ui::kModKeyCapsLock).IsEmpty())
        return UI_Node::UI_DoKeyboardEvent(target, event);
    SetValue(isDigit ? key.GetCharacter() - L'0' : (IsValueKnown() ? mValue : 0) + way);
    return true;
}

// Accessibility

bool UI_StarRating::Acc_PutValue(UTF16String const& value)
{
    if (IsDisabled())
        return false;
    auto const keepAlive = HoldIfCounted(this);
    double const rating = zylcore::utility::StringToNumber(value, Flags<unsigned short>());
    SetValue(rating);
    return IsValueKnown() && mValue == rating;
}

bool UI_StarRating::Acc_GetValue(UTF16String& value) const
{
    value = IsValueKnown() ? zylcore::utility::NumberToString(mValue, 0, 0, Flags<unsigned short>())
                           : UTF16String();
    return true;
}

} // namespace zylui::controls
