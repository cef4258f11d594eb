#include "zylui/numbers/UI_AnglePicker.h"

#include "LinkedNumber.h"
#include "ui/AddShown.h"
#include "ui/ArrowKeys.h"
#include "ui/Cursor.h"
#include "zylcore/numbers/Numbers.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/controls/ChangeCapture.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/numbers/UI_UnitNumberEdit.h"
#include "zylui/ui/WeakNode.h"
#include "zylui/utility/StringUtils.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

using ui::PointerEvent;
using zylcore::utility::HoldIfCounted;

class AngleCapture : public ChangeCapture {
public:
    AngleCapture(UI_AnglePicker* picker, ui::MouseEvent const& press)
        : ChangeCapture(picker, press)
        , mValueAtPress(picker->GetValue())
        , mInitialValue(mValueAtPress)
        , mWasUnknown(picker->IsValueUnknown())
    {
    }

    // PointerCapture
    void Begin() override
    {
        if (BeginChange_() && GetPicker()->mScrubOnPress)
            Scrub(GetInitialMouseEvent(), GetInitialMouseEvent());
        mInitialValue = GetPicker()->GetValue();
    }

    void End() override
    {
        GetPicker()->UI_InvalidateAll(); // it looked pressed
        ChangeCapture::End();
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
    void RestoreValue_() override
    {
        GetPicker()->SetValue(mValueAtPress);
        if (mWasUnknown)
            GetPicker()->SetValueUnknown();
    }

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

    double const mValueAtPress;
    double mInitialValue; // of the drag
    bool const mWasUnknown;
};

UI_AnglePicker::UI_AnglePicker()
    : mNumber(new LinkedNumberT<UI_UnitNumberEdit>(
        *this, [this](double number) { FollowField_(number); },
        [this](double before) { return mValue == before ? before : std::floor(mValue + 0.5); }))
{
    // Before the owner's: with a field the dial gives whole degrees
    NotifyWhenChangedInteractively(Callback(
        [this](UI_InteractiveControlChangedMessage* message) { AngleChangeNotifier(message); }));
    UI_SetNodeID("UI_AnglePicker");
    SetAccessibleRole(accessibility::kRoleDial);
    SetValueUnknown();
}

UI_AnglePicker::~UI_AnglePicker() = default;

// The value

void UI_AnglePicker::SetValue(double value)
{
    bool const isByPeople = IsSetByPeople_();
    if (!isByPeople && ChangeCapture::Postpone_(*this, [=] { UI_AnglePicker::SetValue(value); }))
        return;
    auto const keepAlive = HoldIfCounted(this);
    zylcore::utility::ScIncDec<int> const setting(&mSetting);
    if (std::isnan(value))
        return SetValueUnknown();
    double const allowed = Limit_(value);
    SetKnownValue_(allowed, mValue);
    if (isByPeople) // the field follows the step that is told next
        return;
    LimitEditBox_();
    mNumber->Set(allowed);
    if (allowed == value || mTelling > 0 || IsChangePending())
        return;
    zylcore::utility::ScIncDec<int> const telling(&mTelling); // owners may set it again meanwhile
    ChangeInOneStep_([] { return true; });
}

void UI_AnglePicker::SetValueUnknown()
{
    if (ChangeCapture::Postpone_(*this, [=] { UI_AnglePicker::SetValueUnknown(); }))
        return;
    UI_Button::SetValueUnknown();
    mNumber->SetUnknown(); // shows what people have typed over it
}

void UI_AnglePicker::SendValueChangedMessage()
{
    mNumber->FollowStep(*this);
    UI_Button::SendValueChangedMessage();
}

void UI_AnglePicker::SetValueRange(double minimum, double maximum)
{
    auto const keepAlive = HoldIfCounted(this);
    mMinValue = minimum;
    mMaxValue = maximum;
    if (IsValueKnown())
        return SetValue(mValue);
    mValue = Limit_(mValue);
    LimitEditBox_();
}

void UI_AnglePicker::TurnTo_(double value)
{
    auto const [least, most] = GetLimits_();
    double const allowed = Limit_(std::max(least, std::min(value, most)));
    SetByPeople_([&] { SetValue(allowed); });
}

// Also when SetValue() shows its value there
void UI_AnglePicker::FollowField_(double number)
{
    double const value = mEditBox->GetValue(); // which stands behind an unknown one, too
    if (std::isnan(value)) // people have emptied it
        return UI_Button::SetValueUnknown();
    if (IsSetByPeople_() && mSetting == 0)
        TurnTo_(value);
    else
        SetKnownValue_(Limit_(value), mValue);
    LimitEditBox_();
    if (std::isnan(number))
        UI_Button::SetValueUnknown();
}

// A value from before the limits may lie outside, and stays until there is a new one.
void UI_AnglePicker::LimitEditBox_()
{
    if (!mEditBox)
        return;
    auto const [least, most] = GetLimits_();
    mNumber->LimitField(std::min(least, mValue), std::max(most, mValue));
}

void UI_AnglePicker::SetOrigin(double degrees)
{
    double origin = std::fmod(degrees, 360);
    if (origin < 0)
        origin += 360;
    SetLook_(origin, mOrigin);
}

void UI_AnglePicker::SetRotationDirection(bool counterclockwise)
{
    SetLook_(counterclockwise, mIsCounterclockwise);
}

void UI_AnglePicker::DoScrub(PointT<float> const& current, PointT<float> const&,
    PointT<float> const&, double, Flags<unsigned char>)
{
    constexpr double kPi = 3.14159265358979323846;

    PointT<float> const way = current - GetDialRect_().GetCenter();
    double angle = std::atan2(-double(way.y), double(way.x)) * 180 / kPi - mOrigin; // from -540
    while (angle < 0)
        angle += 360;
    if (!mIsCounterclockwise)
        angle = 360 - angle;

    // Of the values that point there, the one in the range, or else next to it
    double const values[] = {angle, angle - 360, angle + 360};
    auto const isNearer = [this](double a, double b) {
        return std::abs(a - Limit_(a)) < std::abs(b - Limit_(b));
    };
    TurnTo_(*std::min_element(std::begin(values), std::end(values), isNearer));
}

// The mouse

bool UI_AnglePicker::IsCaptured(boost::intrusive_ptr<ui::InputCapture> capture) const
{
    return dynamic_cast<AngleCapture const*>(capture.get()) && capture->GetNode() == this;
}

bool UI_AnglePicker::UI_HitTest(PointT<float> const& point) const
{
    if (mEditBox && mEditBox->UI_GetLocalRectF(true).ContainsHalfOpen(point))
        return true;
    RectT<float> const dial = GetDialRect_();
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
    SendHover(event);
    if (mNumber->LeaveToField(event))
        return false;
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
    ui::DisplayCursor(ui::kUpDownCursor);
    StepBy_(event.GetMouseWheelDelta(), event.GetModKey());
    return true;
}

void UI_AnglePicker::StepBy_(double degrees, Flags<unsigned char> modifiers)
{
    ChangeInOneStep_(
        [&] {
            double const old = mValue;
            bool const wasUnknown = IsValueUnknown();
            TurnTo_(old + degrees);
            return mValue != old || wasUnknown;
        },
        modifiers);
}

// Keys

double UI_AnglePicker::GetStep_(Flags<unsigned char> modifiers) const
{
    if (modifiers.IsSet(ui::kModKeyShift) && mIsShiftModifierAFactor)
        return mShiftModifierIncrement;
    if (modifiers.IsSet(ui::kModKeyControl) && mIsCmdModifierAFactor)
        return mCmdModifierIncrement;
    return mIncrement;
}

bool UI_AnglePicker::StepByKey_(ui::KeyboardEvent const& event)
{
    PointT<float> const way = ui::GetArrowWay(event);
    if (!mAllowIncAdjustments || way == PointT<float>())
        return false;
    double step = GetStep_(event.GetModKey());
    if (mEditBox && step > 0)
        step = std::max(1., step); // since it gives whole degrees
    StepBy_((way.x - way.y) * step, event.GetModKey());
    return true;
}

bool UI_AnglePicker::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (IsDisabled())
        return false;
    if (mEditBox && ui::GetArrowWay(event).x != 0)
        return mEditBox->UI_DoKeyboardEvent(target, event);
    return StepByKey_(event) || UI_Button::UI_DoKeyboardEvent(target, event);
}

bool UI_AnglePicker::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    if (reason == ui::kFocusLost || reason == ui::kFocusFromChild || IsDisabled()
        || !UI_WantsKeyboardFocus())
        return false;
    return mEditBox ? mEditBox->UI_GainKeyboardFocus(reason)
                    : UI_Button::UI_GainKeyboardFocus(reason);
}

// The field

// Owners reach it by its name, and set its number there.
class UI_AnglePicker::Field_ : public UI_UnitNumberEdit {
public:
    explicit Field_(UI_AnglePicker& dial)
        : mDial(&dial)
    {
    }

    void SetValueOverride(UTF16String const& text) override
    {
        UI_UnitNumberEdit::SetValueOverride(text);
        UI_AnglePicker* const dial = mDial.Get();
        if (dial && dial->mEditBox == this && dial->mSetting == 0 && !dial->IsChangePending()
            && !IsChangePending() && IsValueKnown())
            dial->SetKnownValue_(dial->Limit_(GetValue()), dial->mValue);
    }

private:
    ui::WeakNode<UI_AnglePicker> const mDial;
};

void UI_AnglePicker::AngleChangeNotifier(UI_InteractiveControlChangedMessage* message)
{
    mNumber->TrackChanged(*message);
}

void UI_AnglePicker::EditValueChangeNotifier(UI_InteractiveControlChangedMessage* message)
{
    auto const keepAlive = HoldIfCounted(this);
    auto const* const field = message->GetControlAs<UI_UnitNumberEdit>();
    if (field->IsValueKnown())
        SetByPeople_([&] { SetValue(field->GetValue()); });
    PassOn_(*message);
}

void UI_AnglePicker::EditChangeNotifier(UI_ControlChangedMessage* message)
{
    auto const keepAlive = HoldIfCounted(this);
    double const value = message->GetControlAs<UI_UnitNumberEdit>()->GetValue();
    SetByPeople_([&] { SetValue(value); });
    FinishedUserChange();
}

namespace {

constexpr float kEditBoxHeight = 20;
constexpr float kGapBeforeEditBox = 5;
constexpr float kGapBeforeLabel = 3;

} // namespace

void UI_AnglePicker::ShowEditBox(bool withDegreeLabel)
{
    if (mEditBox && withDegreeLabel == (mDegreeLabel != nullptr))
        return; // people may be typing there
    auto const keepAlive = HoldIfCounted(this);
    if (mEditBox)
        ChildRemove(mEditBox);
    if (mDegreeLabel)
        ChildRemove(mDegreeLabel);
    mDegreeLabel.reset();

    zylcore::utility::ScIncDec<int> setting(&mSetting);
    mEditBox = new Field_(*this);
    mEditBoxPlace = {};
    mEditBox->UI_SetNodeID(UI_GetNodeID() + "_edit");
    mEditBox->SetDecimalPlaces(2);
    mEditBox->SetUnits(NumberEditUnit_Degree);
    mEditBox->SetShowUnits(!withDegreeLabel); // one sign is enough
    mEditBox->SetFormatFlags(Flags<unsigned short>(zylcore::utility::kFormatNoTrailingZeros));
    mEditBox->SetWantsKeyboardFocus(GetWantsKeyboardFocus());
    if (IsValueUnknown())
        mEditBox->SetValueUnknown();
    mNumber->Connect(mEditBox);
    if (IsValueKnown())
        SetValue(std::floor(mValue + 0.5));
    else
        LimitEditBox_();

    if (withDegreeLabel) {
        mDegreeLabel = ui::AddShown(*this, new UI_StaticText);
        mDegreeLabel->SetValue(utility::GetDegreeSymbol());
    }
    PostPlace();
}

// Eight digits fit in.
void UI_AnglePicker::PostPlace()
{
    PlaceField_(/*isAsked=*/true);
}

void UI_AnglePicker::PlaceField_(bool isAsked)
{
    constexpr float kSmallestWidth = 20;
    constexpr float kMargins = 6;

    if (!mEditBox)
        return;
    float width = kSmallestWidth;
    if (auto const* const supplier = UI_GetDrawSupplier()) {
        drawbot::FontP const font(supplier, mEditBox->GetFontName().c_str(),
            mEditBox->GetFontStyleName().c_str(), mEditBox->GetFontSize());
        width = std::max(width, std::ceil(font->MeasureStringWidth(L"00000000", -1)) + kMargins);
    }
    float const labelWidth = mDegreeLabel ? std::ceil(mDegreeLabel->GetTextWidth()) : 0;
    mEditAreaWidth = width + (mDegreeLabel ? kGapBeforeLabel + labelWidth : 0);

    RectT<float> const all = UI_GetLocalRectF(false);
    float const x = std::ceil(all.Width() - mEditAreaWidth);
    float const y = std::ceil((all.Height() - kEditBoxHeight) / 2);
    RectT<float> const last = mEditBox->UI_GetLocalRectF(true);
    bool const isSized = last.GetSize() != mEditBoxPlace.GetSize(); // by its owner
    bool const isPlaced = last != mEditBoxPlace && !isAsked;
    if (!isPlaced) {
        PointT<float> const size = isSized ? last.GetSize() : PointT<float>(width, kEditBoxHeight);
        mEditBoxPlace = {x, y, width, kEditBoxHeight};
        mEditBox->UI_SetLocalRectF({{x, y}, size});
    }
    if (mDegreeLabel)
        mDegreeLabel->UI_SetLocalRectF(
            {x + width + kGapBeforeLabel, y, labelWidth, kEditBoxHeight});
}

void UI_AnglePicker::Measure(int& width)
{
    PostPlace(); // with the fonts of the window that it is in by now
    if (mEditBox)
        width += static_cast<int>(mEditAreaWidth + kGapBeforeEditBox);
}

void UI_AnglePicker::UI_NodeChanged(NodeChange change)
{
    UI_Button::UI_NodeChanged(change);
    if (change != kNodeChangeVisibility)
        PlaceField_(/*isAsked=*/false);
}

RectT<float> UI_AnglePicker::GetDialRect_() const
{
    PointT<float> const all = UI_GetLocalRectF(false).GetSize();
    if (!mEditBox)
        return {{0, 0}, all};
    // Round, whatever the field leaves
    float const room = std::max(0.f, all.x - mEditAreaWidth - kGapBeforeEditBox);
    float const size = std::min(room, all.y);
    return {0, (all.y - size) / 2, size, size};
}

// Accessibility

bool UI_AnglePicker::Acc_GetValue(UTF16String& value) const
{
    value = IsValueKnown()
        ? zylcore::utility::NumberToString(GetValue(), 0, 0, Flags<unsigned short>())
        : UTF16String();
    return true;
}

bool UI_AnglePicker::Acc_PutValue(UTF16String const& value)
{
    return PutNumber_(value, [this](double degrees) {
        std::pair const before(mValue, IsValueUnknown());
        TurnTo_(degrees);
        return before != std::pair(mValue, IsValueUnknown());
    });
}

} // namespace zylui::controls
