#include "zylui/numbers/UI_AnglePicker.h"

#include "zylcore/numbers/Numbers.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/resources/ResourceManager.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/KeyboardEvent.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace zylui::controls {

using ui::PointerEvent;
using zylcore::utility::HoldIfCounted;

// A press on the dial until its release: one interactive change. A cancelled one gives back the
// value from before.
class AngleCapture : public ui::InputCapture {
public:
    AngleCapture(UI_AnglePicker* picker, ui::MouseEvent const& press)
        : InputCapture(picker, press)
        , mInitialValue(picker->GetValue())
        , mWasUnknown(picker->IsValueUnknown())
    {
    }

    // PointerCapture
    void Begin() override
    {
        GetPicker()->BeginInteractiveChange();
        if (GetPicker()->mScrubOnPress && ui::UI_NodeManager::GetConst()->GetInputCapture() == this)
            Scrub(GetInitialMouseEvent(), GetInitialMouseEvent());
    }

    void End() override
    {
        auto const picker = GetPicker();
        picker->UI_InvalidateAll(); // it looked pressed
        if (HasBeenCancelled()) {
            picker->SetValue(mInitialValue);
            if (mWasUnknown)
                picker->SetValueUnknown();
            picker->ContinueInteractiveChange(Flags<unsigned char>());
            picker->CancelInteractiveChange();
        } else {
            picker->FinishInteractiveChange();
            picker->FinishedUserChange();
        }
    }

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        if (!event.IsAction(PointerEvent::kActionMove))
            return false;
        Scrub(event, GetPreviousMouseEvent());
        return true;
    }

private:
    boost::intrusive_ptr<UI_AnglePicker> GetPicker() const
    {
        return zylcore::utility::CheckedDynamicCast<UI_AnglePicker>(GetNode().get());
    }

    void Scrub(ui::MouseEvent const& event, ui::MouseEvent const& previous)
    {
        auto const picker = GetPicker();
        picker->DoScrub(event.GetPosition(), previous.GetPosition(),
            GetInitialMouseEvent().GetPosition(), mInitialValue, event.GetModKey());
        picker->ContinueInteractiveChange(event.GetModKey());
    }

    double const mInitialValue;
    bool const mWasUnknown;
};

UI_AnglePicker::UI_AnglePicker()
    : mMinValue(std::numeric_limits<double>::lowest())
    , mMaxValue(std::numeric_limits<double>::max())
{
    UI_SetNodeID("UI_AnglePicker");
    SetValueUnknown();
}

// The value

void UI_AnglePicker::SetValue(double value)
{
    auto const keepAlive = HoldIfCounted(this);
    double const allowed = std::max(mMinValue, std::min(value, mMaxValue));
    SetKnownValue(allowed, mValue);
    if (allowed != value && mTelling == 0 && !IsChangePending())
        TellClampedValue();
}

// Owners may set the value again meanwhile.
void UI_AnglePicker::TellClampedValue()
{
    zylcore::utility::ScIncDec<int> const telling(&mTelling);
    SendValueChangedMessage();
    ScBeginAndEndInteractiveChange change(this);
    ContinueInteractiveChange(Flags<unsigned char>());
    change.Finish();
}

void UI_AnglePicker::SetValueRange(double minimum, double maximum)
{
    mMinValue = minimum;
    mMaxValue = maximum;
    if (IsValueKnown())
        SetValue(mValue);
}

void UI_AnglePicker::SetOrigin(double degrees)
{
    double origin = std::fmod(degrees, 360);
    if (origin < 0)
        origin += 360;
    SetAndInvalidateIfChanged(*this, origin, mOrigin);
}

void UI_AnglePicker::SetRotationDirection(bool counterclockwise)
{
    SetAndInvalidateIfChanged(*this, counterclockwise, mIsCounterclockwise);
}

void UI_AnglePicker::DoScrub(PointT<float> const& current, PointT<float> const&,
    PointT<float> const&, double, Flags<unsigned char>)
{
    constexpr double kDegrees = 57.29577951308232;

    PointT<float> const way = current - UI_GetLocalRectF(false).GetCenter();
    double angle = std::atan2(-way.y, way.x) * kDegrees - mOrigin; // from -540 to 180
    while (angle < 0)
        angle += 360;
    if (!mIsCounterclockwise)
        angle = 360 - angle;
    if (angle > mMaxValue)
        angle -= 360;
    else if (angle < mMinValue)
        angle += 360;
    SetValue(angle);
}

// The mouse

bool UI_AnglePicker::IsCaptured(boost::intrusive_ptr<ui::InputCapture> capture) const
{
    return dynamic_cast<AngleCapture const*>(capture.get()) && capture->GetNode() == this;
}

bool UI_AnglePicker::UI_HitTest(PointT<float> const& point) const
{
    RectT<float> const dial = UI_GetLocalRectF(false);
    if (dial.IsEmpty())
        return false;
    PointT<float> const way = point - dial.GetCenter();
    float const x = way.x / (dial.Width() / 2);
    float const y = way.y / (dial.Height() / 2);
    return x * x + y * y <= 1;
}

bool UI_AnglePicker::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (IsDisabled())
        return false;
    auto const keepAlive = HoldIfCounted(this);
    SendHover(event);
    if (target == this && event.IsAction(PointerEvent::kActionDown)
        && event.IsButton(ui::kLeftButton)) {
        if (UI_WantsKeyboardFocus())
            UI_GainKeyboardFocus(ui::kFocusMouse);
        ui::UI_NodeManager::Get()->BeginInputCapture(new AngleCapture(this, event));
        return true;
    }
    if (!event.IsAction(PointerEvent::kActionWheel) || event.GetMouseWheelDelta() == 0
        || !mAllowIncAdjustments)
        return false;
    StepByWheel(event);
    return true;
}

void UI_AnglePicker::StepByWheel(ui::MouseEvent const& event)
{
    constexpr int kWheelCursor = 16;

    ui::UI_NodeManager::GetConst()->GetResourceManager()->DisplayCursor(kWheelCursor);
    ScBeginAndEndInteractiveChange change(this);
    SetValue(GetValue() + event.GetMouseWheelDelta());
    ContinueInteractiveChange(event.GetModKey());
    change.Finish();
    FinishedUserChange();
}

// Keys

double UI_AnglePicker::GetStep(Flags<unsigned char> modifiers) const
{
    if (modifiers.IsSet(ui::kModKeyShift) && mIsShiftModifierAFactor)
        return mShiftModifierIncrement;
    if (modifiers.IsSet(ui::kModKeyControl) && mIsCmdModifierAFactor)
        return mCmdModifierIncrement;
    return mIncrement;
}

bool UI_AnglePicker::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (IsDisabled())
        return false;
    bool const isForward =
        event.CompareCode(ui::kKeyCodeUpArrow) || event.CompareCode(ui::kKeyCodeRightArrow);
    bool const isBack =
        event.CompareCode(ui::kKeyCodeDownArrow) || event.CompareCode(ui::kKeyCodeLeftArrow);
    if (!event.IsActionKeyDown() || !mAllowIncAdjustments || !(isForward || isBack))
        return UI_Button::UI_DoKeyboardEvent(target, event);
    StepByKey(isForward ? 1 : -1, event.GetModKey());
    return true;
}

void UI_AnglePicker::StepByKey(double steps, Flags<unsigned char> modifiers)
{
    ScBeginAndEndInteractiveChange change(this);
    SetValue(GetValue() + steps * GetStep(modifiers));
    FinishedUserChange();
    ContinueInteractiveChange(modifiers);
    change.Finish();
}

bool UI_AnglePicker::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    return reason != ui::kFocusLost && reason != ui::kFocusFromChild && UI_WantsKeyboardFocus()
        && UI_Button::UI_GainKeyboardFocus(reason);
}

// Accessibility

bool UI_AnglePicker::Acc_GetValue(UTF16String& value) const
{
    value = zylcore::utility::NumberToString(GetValue(), 0, 0, Flags<unsigned short>());
    return true;
}

bool UI_AnglePicker::Acc_GetRole(accessibility::Role& role) const
{
    role = accessibility::kRoleDial;
    return true;
}

} // namespace zylui::controls
