#include "zylui/numbers/UI_ComboSliderT.h"

#include "LinkedNumber.h"
#include "ui/AddShown.h"
#include "zylcore/localization/Localizer.h"
#include "zylcore/numbers/Numbers.h"
#include "zylcore/text/Convert.h"
#include "zylui/controls/ChangeCapture.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/sliders/DrawSliderParameters.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/MouseEvent.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace zylui::controls {

using zylcore::geom::Clamp;
using zylcore::geom::Rounding;
using zylcore::geom::RoundToInt;
using zylcore::utility::HoldIfCounted;
using zylcore::utility::ScIncDec;

template <class Slider, class Field>
UI_ComboBaseSliderT<Slider, Field>::UI_ComboBaseSliderT(SliderDirection direction)
    : Slider(direction)
    , mNumber(new LinkedNumberT<Field>(
          *this, [this](double number) { SetSliderValue(number); },
          [this](double before) { return ReadSlider_(before); }))
{
    // Before the owner's, who reads the value from the field
    this->NotifyWhenChangedInteractively(Callback(
        [this](UI_InteractiveControlChangedMessage* message) { SliderChangeNotifier(message); }));
}

template <class Slider, class Field>
UI_ComboBaseSliderT<Slider, Field>::~UI_ComboBaseSliderT() = default;

template <class Slider, class Field> void UI_ComboBaseSliderT<Slider, Field>::ShowEditBox()
{
    constexpr Long32 kSmallestSize = 20;

    if (mEditBox)
        return;
    auto const keepAlive = HoldIfCounted(this);
    mEditBox = new Field;
    mEditBoxWidth = mEditBoxHeight = kSmallestSize;
    mEditBox->UI_SetLocalRectF({0, 0, kSmallestSize, kSmallestSize});
    mEditBox->UI_SetNodeID(this->UI_GetNodeID() + "_edit");
    mEditBox->SetFormatFlags(Flags<unsigned short>(zylcore::utility::kFormatNoTrailingZeros));
    if (this->IsValueKnown())
        mEditBox->SetValue(Slider::GetValue());
    else
        mEditBox->SetValueUnknown();
    mEditBox->SetWantsKeyboardFocus(this->GetWantsKeyboardFocus());
    mEditBox->SetSnapToInteger(this->GetSnapToIntegralValues());
    SetDigits(mDigits);
    mNumber->Connect(mEditBox);
    LayOut_();
}

// The value

template <class Slider, class Field> double UI_ComboBaseSliderT<Slider, Field>::GetValue() const
{
    return mEditBox ? mNumber->Get() : Slider::GetValue();
}

template <class Slider, class Field> void UI_ComboBaseSliderT<Slider, Field>::SetValue(double value)
{
    if (ChangeCapture::Postpone_(*this, [=] { SetValue(value); }))
        return;
    if (mEditBox)
        mNumber->Set(value);
    else
        SetSliderValue(value);
}

template <class Slider, class Field> void UI_ComboBaseSliderT<Slider, Field>::SetValueUnknown()
{
    if (ChangeCapture::Postpone_(*this, [=] { SetValueUnknown(); }))
        return;
    Slider::SetValueUnknown();
    mNumber->SetUnknown(); // shows what people have typed over it
}

template <class Slider, class Field>
double UI_ComboBaseSliderT<Slider, Field>::LimitToTrack_(double value) const
{
    auto const [least, most] = this->GetExtent();
    return Clamp(least, value, most);
}

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::SetSliderValue(double value)
{
    if (std::isnan(value))
        Slider::SetValueUnknown();
    else
        Slider::SetValue(LimitToTrack_(value));
}

template <class Slider, class Field>
double UI_ComboBaseSliderT<Slider, Field>::ReadSlider_(double before) const
{
    double const value = Slider::GetValue();
    return value == LimitToTrack_(before) ? before : value;
}

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::SetExtent(std::pair<double, double> extent)
{
    auto const keepAlive = HoldIfCounted(this);
    Slider::SetExtent(extent);
    mNumber->SetLimits(extent.first, extent.second);
}

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::SetEditBoxMinMax(double minimum, double maximum)
{
    mNumber->SetLimits(minimum, maximum);
}

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::GetEditBoxMinMax(double& minimum, double& maximum)
{
    minimum = mEditBox ? mEditBox->GetMinValue() : 0;
    maximum = mEditBox ? mEditBox->GetMaxValue() : 0;
}

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::SliderChangeNotifier(
    UI_InteractiveControlChangedMessage* message)
{
    mNumber->TrackChanged(*message);
}

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::EditChangeNotifier(
    UI_InteractiveControlChangedMessage* message)
{
    if (mNumber->AcceptFromField(*message))
        this->PassOn_(*message);
}

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::EditValueChangeNotifier(UI_ControlChangedMessage*)
{
    auto const keepAlive = HoldIfCounted(this);
    mNumber->FollowField();
    this->FinishedUserChange();
}

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::SendValueChangedMessage()
{
    mNumber->FollowStep(*this);
    Slider::SendValueChangedMessage();
}

// Settings of the field

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::SetDigits(int const& digits)
{
    mDigits = digits;
    if constexpr (kHasHotText_) {
        if (mEditBox)
            mEditBox->SetMaxDigitsForEdit(digits);
    }
}

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::SetEditSuffix(UTF16String const& suffix)
{
    if constexpr (kHasHotText_) {
        if (!mEditBox)
            return;
        mEditBox->SetTextLabel(suffix.c_str());
        mEditSuffix = suffix;
        LayOut_();
    } else {
        throw std::runtime_error("Invalid call for unit edit number!");
    }
}

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::SetSnapToInt(SnapWidgetToInt which, bool snap)
{
    if (which == kSnapEditBoxToInt) {
        if (mEditBox)
            mEditBox->SetSnapToInteger(snap);
        return;
    }
    if (which != kSnapSliderToInt && which != kSnapSliderAndStepsToInt)
        return;
    this->SetSnapToIntegralValues(snap);
    if (which == kSnapSliderToInt || !mEditBox || snap == mIncrementBefore.has_value())
        return;
    double const before = mEditBox->GetIncrement();
    mEditBox->SetIncrement(mIncrementBefore.value_or(1));
    mIncrementBefore = snap ? std::optional(before) : std::nullopt;
}

// Units. The slider follows when they change the number that the field reports.

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::ChangeUnit_(std::function<void()> const& change)
{
    constexpr double kNoise = 1e-9;

    if (!mEditBox)
        return;
    auto const keepAlive = HoldIfCounted(this);
    double const before = mEditBox->GetValue();
    change();
    double const now = mEditBox->GetValue();
    if (std::isnan(now) || zylcore::geom::NearlyEqual(before, now, kNoise))
        return;
    if (before != 0)
        ScaleSliderExtents(now / before);
    SetSliderValue(now);
}

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::ScaleSliderExtents(double factor)
{
    auto const [least, most] = this->GetExtent();
    this->SetPageSize((most - least) * factor);
    Slider::SetExtent({least * factor, most * factor});
}

// Events

template <class Slider, class Field>
bool UI_ComboBaseSliderT<Slider, Field>::UI_DoMouseEvent(
    ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (mNumber->LeaveToField(event))
        return false;
    bool const isLabel =
        target && (target == mLeftLabel || target == mRightLabel || target == mCenterLabel);
    return Slider::UI_DoMouseEvent(isLabel ? this : target, event);
}

// In a field these keys move the caret.
template <class Slider, class Field>
bool UI_ComboBaseSliderT<Slider, Field>::UI_DoKeyboardEvent(
    ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (this->IsDisabled())
        return false;
    if (mEditBox && mEditBox->UI_HasKeyboardFocus(false) && event.IsActionKeyDown()) {
        for (auto const key :
            {ui::kKeyCodeLeftArrow, ui::kKeyCodeRightArrow, ui::kKeyCodeHome, ui::kKeyCodeEnd}) {
            if (event.CompareCode(key))
                return mEditBox->UI_DoKeyboardEvent(target, event);
        }
    }
    return Slider::UI_DoKeyboardEvent(target, event);
}

template <class Slider, class Field>
bool UI_ComboBaseSliderT<Slider, Field>::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    if (reason == ui::kFocusLost || reason == ui::kFocusFromChild || this->IsDisabled()
        || !this->UI_WantsKeyboardFocus())
        return false;
    bool const isForField = mEditBox && mEditBox->UI_WantsKeyboardFocus();
    return isForField ? mEditBox->UI_GainKeyboardFocus(reason)
                      : Slider::UI_GainKeyboardFocus(reason);
}

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::SetWantsKeyboardFocus(bool wants)
{
    auto const keepAlive = HoldIfCounted(this);
    Slider::SetWantsKeyboardFocus(wants);
    if (mEditBox)
        mEditBox->SetWantsKeyboardFocus(wants);
}

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::UI_DisabledStateChanged()
{
    Slider::UI_DisabledStateChanged();
    CallFunction(mStateChangeFunction);
}

// Labels

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::SetLabel_(
    boost::intrusive_ptr<UI_StaticText>& label, UTF16String const& text)
{
    if (!label) {
        label = ui::AddShown(*this, new UI_StaticText);
        label->SetCustomFontSize(mMiniLabelFontSize);
    }
    UTF16String const localized =
        zylcore::config::Localizer::Get().Localize(zylcore::utility::UTF16to8(text));
    label->SetValue(localized.empty() ? text : localized);
    LayOut_();
}

// Layout: the field at the right end, the labels in a row below, the track in what is left

namespace {

constexpr Long32 kGapBeforeField = 5;
constexpr Long32 kGapBetweenLabels = 4;
constexpr Long32 kBelowLabels = 1; // where a g may reach

PointT<Long32> GetLabelSize(boost::intrusive_ptr<UI_StaticText> const& label)
{
    orrivan::extents_t extents;
    if (label)
        label->measure(extents);
    return {extents.width(), extents.height()};
}

} // namespace

// The field never gets narrower, or it would jump.
template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::MeasureParts_(std::size_t sampleLength)
{
    constexpr int kMostDigits = 100;
    constexpr std::size_t kSignAndPoint = 2;
    constexpr float kMargins = 6;

    if (mEditBox && mDigits > 0) {
        drawbot::FontP const font(this->GetMeasuringSupplier_(), mEditBox->GetFontName().c_str(),
            mEditBox->GetFontStyleName().c_str(), mEditBox->GetFontSize());
        auto const digits = static_cast<std::size_t>(std::min(mDigits, kMostDigits));
        UTF16String const widest(digits + kSignAndPoint + sampleLength, L'0');
        float const width = font->MeasureStringWidth(widest.c_str(), -1) + kMargins;
        mEditBoxWidth = std::max(mEditBoxWidth, RoundToInt(width, Rounding::kUp));
    }
    mMiniLabelsSize = {};
    for (auto const& label : {mLeftLabel, mRightLabel, mCenterLabel}) {
        PointT<Long32> const size = GetLabelSize(label);
        mMiniLabelsSize = {mMiniLabelsSize.x + size.x, std::max(mMiniLabelsSize.y, size.y)};
    }
}

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::MeasureSize(
    orrivan::extents_t& extents, UTF16String const& sample)
{
    constexpr Long32 kLeastHeight = 20;

    MeasureParts_(sample.empty() ? mEditSuffix.size() : sample.size());
    Slider::measure(extents);
    mMeasuredSize = {
        std::max(mSliderSize.x, mMiniLabelsSize.x), std::max(mSliderSize.y, kLeastHeight)};
    if (mEditBox) {
        mMeasuredSize.x += mEditBoxWidth + kGapBeforeField;
        mMeasuredSize.y = std::max(mMeasuredSize.y, mEditBoxHeight);
    }
    mMeasuredSize.y += mMiniLabelsSize.y;
    extents.width() = mMeasuredSize.x;
    extents.height() = mMeasuredSize.y;
}

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::place(orrivan::place_data_t const& placement)
{
    ScIncDec<int> const placing(&mPlacing);
    Slider::place(placement);
}

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::UI_SizeChanged(RectT<float> const& bounds)
{
    PointT<Long32> const size =
        RectToWholePixels(bounds, zylcore::geom::PixelRounding::kOutward).GetSize();
    if (mPlacing == 0) {
        if (size.x != mMeasuredSize.x)
            mSliderSize.x = size.x;
        if (size.y != mMeasuredSize.y)
            mSliderSize.y = size.y;
    }
    LayOut_();
    Slider::UI_SizeChanged(bounds);
}

// The theme of a window may have other fonts.
template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::UI_NodeChanged(typename Slider::NodeChange change)
{
    Slider::UI_NodeChanged(change);
    if (change == Slider::kNodeChangeParent || change == Slider::kNodeChangeNativeWindow)
        LayOut_();
}

template <class Slider, class Field> void UI_ComboBaseSliderT<Slider, Field>::LayOut_()
{
    MeasureParts_(mEditSuffix.size());
    RectT<Long32> const all =
        RectToWholePixels(this->UI_GetLocalRectF(false), zylcore::geom::PixelRounding::kOutward);
    Long32 const rowTop = all.Height() - mMiniLabelsSize.y;
    Long32 trackWidth = all.Width();
    if (mEditBox && !all.IsEmpty()) {
        Long32 const fieldRoom = std::max(rowTop, mEditBoxHeight);
        Long32 const fieldHeight = this->IsHorizontal() ? fieldRoom : mEditBoxHeight;
        Long32 const fieldWidth = std::min(mEditBoxWidth, all.Width());
        mEditBox->UI_SetLocalRectF(RectT<float>(RectT<Long32>(
            all.Width() - fieldWidth, (fieldRoom - fieldHeight) / 2, fieldWidth, fieldHeight)));
        trackWidth -= mEditBoxWidth + kGapBeforeField;
    }
    auto const placeLabel = [&](boost::intrusive_ptr<UI_StaticText> const& label, int halves,
                                Long32 room) {
        PointT<Long32> size = GetLabelSize(label);
        size.x = Clamp<Long32>(0, size.x, std::max<Long32>(0, room));
        if (label)
            label->UI_SetLocalRectF(RectT<float>(
                RectT<Long32>({(trackWidth - size.x) * halves / 2, rowTop - kBelowLabels}, size)));
    };
    // Long ones are cut where the next one begins.
    Long32 const half = trackWidth / 2 - kGapBetweenLabels;
    auto const getRoomBeside = [&](boost::intrusive_ptr<UI_StaticText> const& opposite) {
        Long32 const center = GetLabelSize(mCenterLabel).x;
        Long32 const other = GetLabelSize(opposite).x;
        return center > 0 ? half - center / 2
            : other > 0   ? std::max(half, trackWidth - other - kGapBetweenLabels)
                          : trackWidth;
    };
    placeLabel(mLeftLabel, 0, getRoomBeside(mRightLabel));
    placeLabel(mCenterLabel, 1, trackWidth);
    placeLabel(mRightLabel, 2, getRoomBeside(mLeftLabel));
    this->UpdateThumb();
    this->UI_InvalidateAll();
}

// What nobody measured has the size of all parts, of which a slider is as thick as usual.
template <class Slider, class Field>
PointT<float> UI_ComboBaseSliderT<Slider, Field>::GetSliderSize_() const
{
    PointT<float> size(mSliderSize);
    bool const isAlone = !mEditBox && mMiniLabelsSize.y == 0;
    bool const isMeasured = mMeasuredSize.y > 0;
    if (std::is_same_v<Slider, UI_Slider> && !isAlone && !isMeasured)
        (this->IsHorizontal() ? size.y : size.x) =
            this->GetRecommendedSize(this->GetDirection(), /*hasBorder=*/false);
    return size;
}

// An upright slider stands in the middle above its labels, which may be wider.
template <class Slider, class Field>
RectT<float> UI_ComboBaseSliderT<Slider, Field>::GetSlideableRect() const
{
    RectT<float> const all = Slider::GetSlideableRect();
    PointT<float> const slider = GetSliderSize_();
    float const room = all.Height() - static_cast<float>(mMiniLabelsSize.y);
    float const height = std::min(room, slider.y);
    float const besideField =
        all.Width() - (mEditBox ? static_cast<float>(mEditBoxWidth + kGapBeforeField) : 0);
    bool const isThin = std::is_same_v<Slider, UI_Slider> && this->IsVertical();
    float const width = isThin ? std::min(besideField, slider.x) : besideField;
    return {all.Left() + (besideField - width) / 2, all.Top() + (room - height) / 2, width, height};
}

template <class Slider, class Field>
void UI_ComboBaseSliderT<Slider, Field>::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if constexpr (std::is_same_v<Slider, UI_Slider>) {
        DrawSliderParameters params(this);
        params.SetRectF(GetSlideableRect());
        UI_Slider::DrawSlider(params, drawbot);
        ui::UI_Node::UI_Draw(drawbot);
    } else {
        Slider::UI_Draw(drawbot);
    }
}

template <class Slider, class Field>
bool UI_ComboBaseSliderT<Slider, Field>::UI_HitTest(PointT<float> const& point) const
{
    RectT<float> all = this->UI_GetLocalRectF(false);
    if (mEditBox && mEditBox->UI_GetLocalRectF(true).ContainsHalfOpen(point))
        return true;
    if (mEditBox)
        all.SetWidth(all.Width() - static_cast<float>(mEditBoxWidth + kGapBeforeField));
    return all.ContainsHalfOpen(point);
}

template class UI_ComboBaseSliderT<UI_Slider, UI_UnitNumberEdit>;
template class UI_ComboBaseSliderT<UI_ColorRamp, UI_UnitNumberEdit>;
template class UI_ComboBaseSliderT<UI_Slider, UI_HotTextUnitNumber>;
template class UI_ComboBaseSliderT<UI_ColorRamp, UI_HotTextUnitNumber>;
template class UI_ComboSliderT<0>;
template class UI_ComboSliderT<1>;

} // namespace zylui::controls
