#include "ui/AddShown.h"
#include "zylcore/numbers/Numbers.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/numbers/UI_SliderHotTextNumber.h"
#include "zylui/sliders/UI_Slider.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

namespace {

constexpr float kTextMargin = 5;
constexpr float kGapBesideSlider = 6;
constexpr float kGapBeforeNumber = 10;
constexpr float kShortestSlider = 20;

UTF16String ToText(double number, Long32 decimalPlaces, unsigned short format = 0)
{
    return zylcore::utility::NumberToString(
        number, 1, static_cast<unsigned long long>(decimalPlaces), Flags<unsigned short>(format));
}

float GetHeight(ui::UI_Node const& text) // which larger letters may need
{
    return text.UI_GetLocalRectF(false).Height();
}

// Texts stand a little below the middle of the slider.
float GetLineTop(RectT<float> const& slider, float height)
{
    return std::floor(slider.GetCenter().y - height / 2) + 2;
}

} // namespace

// Settings

void UI_SliderHotTextNumber::SetDirection(SliderDirection direction)
{
    if (direction == mDirection)
        return;
    mDirection = direction;
    ResetSliderLocation_();
    if (mSlider) {
        mSlider->SetDirection(direction);
        mMinExtentLabel->SetAlignment(IsSliderHorizontal() ? kAlignEnd : kAlignStart);
    }
    LayOut_();
}

void UI_SliderHotTextNumber::SetSliderLocation(PointT<float> const& location, bool adjust)
{
    mSliderLocation = location;
    if (adjust && mMinExtentLabel) {
        if (IsSliderHorizontal())
            mSliderLocation.x +=
                std::ceil(GetStartLabel_()->GetTextWidth()) + kTextMargin + kGapBesideSlider;
        else
            mSliderLocation.y += mMinExtentLabel->UI_GetLocalRectF(false).Height();
    }
    LayOut_();
}

void UI_SliderHotTextNumber::SetHotTextLabel(UTF16String const& label)
{
    if (!mHotTextNumber)
        return;
    mHotTextLabel = label;
    mHotTextNumber->SetTextLabel(label.c_str());
    LayOut_();
}

void UI_SliderHotTextNumber::SetHotTextVisibility(bool visible)
{
    mIsNumberShown = visible;
    if (mHotTextNumber)
        mHotTextNumber->UI_Show(visible); // in a layout of the host's, too
    LayOut_();
}

void UI_SliderHotTextNumber::ShowExtentLabels(bool show)
{
    mAreLabelsShown = show;
    if (mMinExtentLabel) {
        mMinExtentLabel->UI_Show(show);
        mMaxExtentLabel->UI_Show(show);
    }
    LayOut_();
}

void UI_SliderHotTextNumber::GetManualExtentLabelsLocations(
    PointT<float>& min, PointT<float>& max) const
{
    min = mMinLabelLocation;
    max = mMaxLabelLocation;
}

void UI_SliderHotTextNumber::SetManualExtentLabelsLocations(
    PointT<float> const& min, PointT<float> const& max)
{
    mMinLabelLocation = min;
    mMaxLabelLocation = max;
    LayOut_();
}

// Chains

void UI_SliderHotTextNumber::LeaveMaster_()
{
    if (!mMaster)
        return;
    auto& followers = mMaster->mFollowers;
    followers.erase(std::remove(followers.begin(), followers.end(), this), followers.end());
    mMaster.reset();
}

void UI_SliderHotTextNumber::SetChainSliderWidthToAnotherSlider(
    boost::intrusive_ptr<UI_SliderHotTextNumber> master)
{
    for (auto const* link = master.get(); link; link = link->mMaster.get()) {
        if (link == this)
            return;
    }
    LeaveMaster_();
    mMaster = master;
    if (master)
        master->mFollowers.push_back(this);
    LayOut_();
}

// Layout

boost::intrusive_ptr<UI_StaticText> UI_SliderHotTextNumber::MakeLabel_()
{
    class ExtentLabel : public UI_StaticText {
        bool Acc_ProvidesNameForOthers() const override { return false; }
    };
    auto const label = ui::AddShown(*this, new ExtentLabel, {0, 0, 30, 16});
    label->SetTextTruncation(drawbot::kTruncateNone);
    return label;
}

void UI_SliderHotTextNumber::UpdateLabels_()
{
    constexpr auto kFormat = zylcore::utility::kFormatNoTrailingZeros;

    auto const [least, most] = GetRange_();
    mMinExtentLabel->SetValue(ToText(least, GetDecimalPlaces(), kFormat));
    mMaxExtentLabel->SetValue(ToText(most, GetDecimalPlaces(), kFormat));
    LayOut_();
}

bool UI_SliderHotTextNumber::HasMostAtStart_() const
{
    return mSlider && mSlider->HasMostAtStart_();
}

void UI_SliderHotTextNumber::LayOut_()
{
    UI_InvalidateAll();
    LayOutIn_(UI_GetLocalRectF(false));
}

void UI_SliderHotTextNumber::LayOutIn_(RectT<float> const& bounds)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    UpdateSize(bounds);
    mIsLaidOut = mSlider && UI_GetDrawSupplier() && !bounds.IsEmpty();
    for (std::size_t i = 0; i < mFollowers.size(); ++i) // which may change meanwhile
        mFollowers[i]->LayOut_();
}

// Room for the longer end of the range with all its decimals, its sign and one more digit
float UI_SliderHotTextNumber::GetNumberWidth_() const
{
    auto const [least, most] = GetRange_();
    std::size_t const length = std::max(ToText(most, GetDecimalPlaces()).size(),
        ToText(std::abs(least), GetDecimalPlaces()).size());
    drawbot::FontP const font(
        UI_GetDrawSupplier(), GetThemeFontName(0).c_str(), nullptr, mHotTextNumber->GetFontSize());
    UTF16String const widest = UTF16String(length + 2, L'0') + mHotTextLabel;
    return std::ceil(font->MeasureStringWidth(widest.c_str(), -1));
}

void UI_SliderHotTextNumber::UpdateSize(RectT<float> const& bounds)
{
    if (!mSlider || !UI_GetDrawSupplier())
        return;
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    float const numberWidth = GetNumberWidth_();
    RectT<float> const frame = GetSliderFrame_(bounds, numberWidth);
    bool const hasRoom = (IsSliderHorizontal() ? frame.Width() : frame.Height()) >= kShortestSlider;

    mSlider->UI_SetLocalRectF(
        {frame.GetOrigin(), {std::max(frame.Width(), 0.f), std::max(frame.Height(), 0.f)}});
    PlaceLabels_(frame);
    PlaceNumber_(frame, bounds, numberWidth, /*isAlone=*/!hasRoom);
    mSlider->UI_Show(hasRoom);
    mMinExtentLabel->UI_Show(mAreLabelsShown && hasRoom);
    mMaxExtentLabel->UI_Show(mAreLabelsShown && hasRoom);
    mHotTextNumber->UI_Show(mIsNumberShown);
}

// What the labels and the number leave of the control
RectT<float> UI_SliderHotTextNumber::GetSliderFrame_(
    RectT<float> const& bounds, float numberWidth) const
{
    RectT<float> const master =
        mMaster && mMaster->mIsLaidOut ? mMaster->mSlider->UI_GetLocalRectF(false) : bounds;
    if (!IsSliderHorizontal()) {
        bool const isAboveNumber = mIsNumberShown && !mIsNumberPlacedByHost;
        float const length =
            bounds.Height() - mSliderLocation.y - (isAboveNumber ? GetHeight(*mHotTextNumber) : 0);
        return {mSliderLocation, {mSliderThickness, std::min(length, master.Height())}};
    }
    float length = bounds.Width() - numberWidth - mSliderLocation.x;
    if (mAreLabelsShown && !mAreLabelsPlacedByHost)
        length -= std::ceil(GetEndLabel_()->GetTextWidth()) + kTextMargin + kGapBesideSlider
            + (mIsNumberShown ? kGapBeforeNumber : 0);
    return {mSliderLocation, {std::min(length, master.Width()), mSliderThickness}};
}

void UI_SliderHotTextNumber::PlaceLabels_(RectT<float> const& slider)
{
    auto const getWidth = [this](UI_StaticText const& label) {
        float const padding = &label == mMaxExtentLabel.get() ? mMaxLabelPadding : 0;
        return std::ceil(label.GetTextWidth()) + kTextMargin + padding;
    };
    auto const place = [&](UI_StaticText& label, PointT<float> const& beside) {
        PointT<float> const& byHost =
            &label == mMaxExtentLabel.get() ? mMaxLabelLocation : mMinLabelLocation;
        label.UI_SetLocalRectF(
            {mAreLabelsPlacedByHost ? byHost : beside, {getWidth(label), GetHeight(label)}});
    };
    UI_StaticText& start = *GetStartLabel_();
    UI_StaticText& end = *GetEndLabel_();
    if (IsSliderHorizontal()) {
        place(start,
            {slider.Left() - getWidth(start) - kGapBesideSlider,
                GetLineTop(slider, GetHeight(start))});
        place(end, {slider.Right() + kGapBesideSlider, GetLineTop(slider, GetHeight(end))});
    } else {
        place(start, slider.GetTopRight());
        place(end, {slider.Right(), slider.Bottom() - GetHeight(end)});
    }
}

// Alone, it stands in the middle of the control.
void UI_SliderHotTextNumber::PlaceNumber_(
    RectT<float> const& slider, RectT<float> const& bounds, float width, bool isAlone)
{
    float const height = GetHeight(*mHotTextNumber);
    PointT<float> place;
    if (IsSliderHorizontal()) {
        float const gap =
            GetEndLabel_()->UI_GetLocalRectF(false).Width() + kGapBesideSlider + kGapBeforeNumber;
        bool const isBehindLabel = mAreLabelsShown && !mAreLabelsPlacedByHost;
        place = {slider.Right() + (isBehindLabel ? gap : 0), GetLineTop(slider, height)};
        if (isAlone)
            place.x = std::floor((bounds.Width() - width) / 2);
    } else {
        place = {std::max(0.f, std::floor(slider.GetCenter().x - width / 2)), slider.Bottom()};
        if (isAlone)
            place.y = std::floor((bounds.Height() - height) / 2);
    }
    if (mIsNumberPlacedByHost)
        place = mNumberLocation;
    mHotTextNumber->UI_SetLocalRectF({place, {width, height}});
}

RectT<Long32> UI_SliderHotTextNumber::GetPaintedRect_() const
{
    RectT<Long32> const bounds = UI_InteractiveControlView::GetPaintedRect_();
    if (!mSlider || bounds.IsEmpty())
        return bounds;
    RectT<float> rect(bounds);
    ui::UI_SubView const* const texts[] = {
        mMinExtentLabel.get(), mMaxExtentLabel.get(), mHotTextNumber.get()};
    for (auto const* const text : texts)
        rect.Union(text->UI_GetLocalRectF(true));
    return RectToWholePixels(rect, zylcore::geom::PixelRounding::kOutward);
}

// What follows from changes elsewhere

void UI_SliderHotTextNumber::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_InteractiveControlView::UI_SizeChanged(bounds);
    LayOutIn_(bounds);
}

void UI_SliderHotTextNumber::UI_ThemeUpdated(Flags<ULong32> flags)
{
    UI_InteractiveControlView::UI_ThemeUpdated(flags);
    LayOut_(); // the letters may be larger, also in another window
}

// A line marks where the thumb snaps.
void UI_SliderHotTextNumber::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (mIsSnapping && IsSliderHorizontal() && mSlider && mSlider->UI_IsShown()) {
        RectT<float> const slider = mSlider->UI_GetLocalRectF(true);
        float const x =
            std::floor(slider.Left() + GetThumbPlace_(GetSliderValue_(mSnapToValue))) + 0.5f;
        drawbot::PathP line(drawbot->GetSupplier());
        line->MoveTo(PointT<float>(x, slider.Top()));
        line->LineTo(PointT<float>(x, slider.Bottom()));
        drawbot->GetSurface()->StrokePath(
            drawbot::PenP(drawbot->GetSupplier(), GetThemeColor(ui::kColorRulerMark), 1), line);
    }
    UI_Node::UI_Draw(drawbot);
}

} // namespace zylui::controls
