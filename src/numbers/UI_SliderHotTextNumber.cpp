#include "zylui/numbers/UI_SliderHotTextNumber.h"

#include "LinkedNumber.h"
#include "ui/AddShown.h"
#include "zylcore/errors/Contract.h"
#include "zylui/controls/ChangeCapture.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/sliders/UI_Slider.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/KeyState.h"

#include <cmath>

namespace zylui::controls {

using zylcore::geom::Clamp;
using zylcore::utility::HoldIfCounted;

namespace {

// Tells when values may have other places on it. To readers it has the value of the whole control,
// which may be another number than its place.
class Track : public UI_Slider {
public:
    Track(SliderDirection direction, boost::shared_ptr<boost::function<void()>> moved)
        : UI_Slider(direction, /*hasBorder=*/false)
        , mMoved(std::move(moved))
    {
    }

    // AccessibleObject
    bool Acc_GetValue(UTF16String& value) const override
    {
        ui::UI_Node const* const whole = UI_GetParentNode();
        return whole && whole->Acc_GetValue(value);
    }
    bool Acc_PutValue(UTF16String const& value) override
    {
        ui::UI_Node* const whole = UI_GetParentNode();
        return whole && whole->Acc_PutValue(value);
    }

private:
    // UI_SliderT
    void UpdateThumb() override
    {
        UI_Slider::UpdateThumb();
        CallFunction(mMoved);
    }

    boost::shared_ptr<boost::function<void()>> const mMoved;
};

} // namespace

UI_SliderHotTextNumber::UI_SliderHotTextNumber(SliderDirection direction)
    : mDirection(direction)
    , mNumber(new LinkedNumberT<UI_HotTextNumber>(
          *this, [this](double number) { MoveSlider_(number); },
          [this](double before) { return ReadSlider_(before); }))
{
    UI_SetNodeID("UI_SliderHotTextNumber");
    ResetSliderLocation_();
}

UI_SliderHotTextNumber::~UI_SliderHotTextNumber()
{
    LeaveMaster_();
}

void UI_SliderHotTextNumber::Init()
{
    if (mSlider)
        return;
    mMinExtentLabel = MakeLabel_();
    mMinExtentLabel->SetAlignment(IsSliderHorizontal() ? kAlignEnd : kAlignStart);
    mMaxExtentLabel = MakeLabel_();
    mAreLabelsShown = true;

    mSlider =
        ui::AddShown(*this, new Track(mDirection, mHeard.Add([this, wasTurned = false]() mutable {
            if (HasMostAtStart_() != std::exchange(wasTurned, HasMostAtStart_()))
                LayOut_();
        })));
    mSlider->SetPageSize(3);
    mSlider->SetLineSize(0.1);
    mSlider->SetWantsKeyboardFocus(true);
    mSlider->NotifyWhenChangedInteractively(mHeard.Add(
        [this](UI_InteractiveControlChangedMessage* message) { mNumber->TrackChanged(*message); }));
    mSlider->NotifyWhenChanged(mHeard.Add([this] { mNumber->TrackHasResult(*mSlider); }));

    mHotTextNumber = new UI_HotTextNumber;
    mHotTextNumber->UI_SetLocalRectF({0, 0, 12, 16});
    mHotTextNumber->SetIncrement(0.1);
    mHotTextNumber->SetDecimalPlaces(0);
    mHotTextNumber->SetWantsKeyboardFocus(true);
    mNumber->Connect(mHotTextNumber);
    mIsNumberShown = true;

    SetExtent({-100, 100});
}

void UI_SliderHotTextNumber::SetWantsKeyboardFocus(bool wants)
{
    UI_InteractiveControlView::SetWantsKeyboardFocus(wants);
    if (!mSlider)
        return;
    mSlider->SetWantsKeyboardFocus(wants);
    mHotTextNumber->SetWantsKeyboardFocus(wants);
}

// Who is led to it comes to the first part.
bool UI_SliderHotTextNumber::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    UI_InteractiveControlView* part = mHotTextNumber.get();
    if (mSlider && mSlider->UI_IsShown())
        part = mSlider.get();
    bool const isLed = reason == ui::kFocusMnemonic || reason == ui::kFocusRestored;
    return isLed && part && part->UI_WantsKeyboardFocus()
        ? part->UI_GainKeyboardFocus(reason)
        : UI_InteractiveControlView::UI_GainKeyboardFocus(reason);
}

bool UI_SliderHotTextNumber::Acc_GetValue(UTF16String& value) const
{
    return mHotTextNumber && mHotTextNumber->Acc_GetValue(value);
}

bool UI_SliderHotTextNumber::Acc_PutValue(UTF16String const& value)
{
    return mHotTextNumber && mHotTextNumber->Acc_PutValue(value);
}

// Value and range

double UI_SliderHotTextNumber::GetValue() const
{
    ZYL_REQUIRE(mHotTextNumber);
    return mNumber->Get();
}

void UI_SliderHotTextNumber::SetValue(double value)
{
    ZYL_REQUIRE(mHotTextNumber);
    if (!ChangeCapture::Postpone_(*this, [=] { SetValue(value); }))
        mNumber->Set(value);
}

void UI_SliderHotTextNumber::SetValueUnknown()
{
    if (ChangeCapture::Postpone_(*this, [=] { SetValueUnknown(); }))
        return;
    auto const keepAlive = HoldIfCounted(this);
    UI_InteractiveControlView::SetValueUnknown();
    mNumber->SetUnknown(); // shows what people have typed over it
}

std::pair<double, double> UI_SliderHotTextNumber::GetRange_() const
{
    return {mHotTextNumber->GetMinValue(), mHotTextNumber->GetMaxValue()};
}

std::pair<double, double> UI_SliderHotTextNumber::GetExtent() const
{
    ZYL_REQUIRE(mSlider);
    return mSlider->GetExtent();
}

void UI_SliderHotTextNumber::SetExtent(std::pair<double, double> extent)
{
    ZYL_REQUIRE(mSlider);
    mSlider->SetExtent(mIsLogarithmic ? std::make_pair(0., 1.) : extent);
    mNumber->SetLimits(extent.first, extent.second);
    UpdateLabels_();
}

void UI_SliderHotTextNumber::SetLogarithmicScaler(bool logarithmic)
{
    if (logarithmic == mIsLogarithmic)
        return;
    mIsLogarithmic = logarithmic;
    if (mSlider)
        SetExtent(GetRange_());
}

int UI_SliderHotTextNumber::GetDecimalPlaces() const
{
    return mHotTextNumber ? mHotTextNumber->GetDecimalPlaces() : -1;
}

void UI_SliderHotTextNumber::SetDecimalPlaces(int places)
{
    if (!mHotTextNumber)
        return;
    mHotTextNumber->SetDecimalPlaces(places);
    UpdateLabels_();
}

// Snapping

void UI_SliderHotTextNumber::GetSnapToValue(double& value, double& distance) const
{
    value = mSnapToValue;
    distance = mSnapDistance;
}

void UI_SliderHotTextNumber::SetSnapToValue(double value, double distance)
{
    mSnapToValue = value;
    mSnapDistance = distance;
    UI_InvalidateAll();
}

// Between the slider and the number

double UI_SliderHotTextNumber::GetSliderValue_(double number) const
{
    auto const [least, most] = GetRange_();
    number = Clamp(least, number, most);
    if (!mIsLogarithmic)
        return number;
    return most > least ? std::log10(9 * (number - least) / (most - least) + 1) : 0;
}

double UI_SliderHotTextNumber::GetNumber_(double sliderValue) const
{
    if (!mIsLogarithmic)
        return sliderValue;
    auto const [least, most] = GetRange_();
    return (std::pow(10, sliderValue) - 1) / 9 * (most - least) + least;
}

void UI_SliderHotTextNumber::MoveSlider_(double number)
{
    auto const keepAlive = HoldIfCounted(this);
    if (std::isnan(number)) {
        mSlider->SetValueUnknown();
        UI_InteractiveControlView::SetValueUnknown();
    } else {
        mSlider->SetValue(GetSliderValue_(number));
        SetValueKnown();
    }
}

float UI_SliderHotTextNumber::GetThumbPlace_(double sliderValue) const
{
    auto const [least, most] = mSlider->GetExtent();
    double const part = mSlider->HasSegments_() ? mSlider->ModelValueToSliderValue(sliderValue)
        : most > least                          ? (sliderValue - least) / (most - least)
                                                : 0;
    PointT<float> const middle = mSlider->GetCalculatedThumbRect(part).GetCenter();
    return IsSliderHorizontal() ? middle.x : middle.y;
}

double UI_SliderHotTextNumber::ReadSlider_(double before) const
{
    double const value = mSlider->GetValue();
    if (value == GetSliderValue_(before))
        return before;
    bool const isDragged =
        mSlider->IsSliderThumbCaptured(ui::UI_NodeManager::GetConst()->GetInputCapture());
    bool const snaps = mIsSnapping && isDragged
        && !utility::GetRecentEventModKeys().IsSet(ui::kModKeyShift)
        && std::abs(GetThumbPlace_(value) - GetThumbPlace_(GetSliderValue_(mSnapToValue)))
            < mSnapDistance;
    if (snaps)
        return mSnapToValue;
    return mIsLogarithmic ? GetNumber_(value) : RoundToIncrement_(value, before, !isDragged);
}

// Steps of the keys that are smaller than the increment count as one.
double UI_SliderHotTextNumber::RoundToIncrement_(double value, double before, bool isStep) const
{
    auto const [least, most] = GetRange_();
    double const increment = mHotTextNumber->GetIncrement();
    if (value <= least || value >= most || !(increment > 0))
        return value;
    double rounded = std::round(value / increment) * increment;
    if (isStep && std::abs(rounded - before) < increment / 2)
        rounded += value > before ? increment : -increment;
    return Clamp(least, rounded, most);
}

} // namespace zylui::controls
