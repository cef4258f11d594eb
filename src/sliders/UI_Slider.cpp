#include "zylui/sliders/UI_Slider.h"

#include "ui/CustomSetting.h"
#include "utility/Axis.h"
#include "zylcore/numbers/Numbers.h"
#include "zylui/sliders/DrawSliderParameters.h"
#include "zylui/sliders/UI_SliderThumb.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

UI_Slider::UI_Slider(SliderDirection direction, bool hasBorder)
    : UI_SliderT(IsHorizontalSliderDirection(direction))
    , mDirection(direction)
    , mHasBorder(hasBorder)
{
    UI_SetNodeID("UI_Slider");
    SetAccessibleRole(accessibility::kRoleSlider);
    InstallSliderThumb(new UI_SliderThumb(direction, hasBorder));
    SetLeftClickBackgroundClickBehavior(kSliderBackgroundClick_JumpToClick);
}

void UI_Slider::SetDirection(SliderDirection direction)
{
    InstallSliderThumb(new UI_SliderThumb(direction, mHasBorder));
    mDirection = direction;
    SetHorizontal(IsHorizontalSliderDirection(direction));
    UpdateThumb();
    UI_InvalidateAll();
}

void UI_Slider::SetShowTicks(bool show)
{
    UI_InvalidateAll(); // where they were
    mShowTicks = show;
    UI_InvalidateAll();
}

void UI_Slider::SetValue(double value)
{
    if (std::isnan(value))
        SetValueUnknown();
    else
        SetValueRange({value, value});
}

// Geometry

float UI_Slider::GetRecommendedSize(SliderDirection direction, bool hasBorder)
{
    if (direction < kSliderPointsUp || direction > kSliderPointsLeftAndRight)
        return 0;
    if (hasBorder)
        return IsHorizontalSliderDirection(direction) ? 27 : 29;
    return IsDoubleSliderDirection(direction) ? 18 : 14;
}

float UI_Slider::GetMinThumbSize() const
{
    constexpr float kThumbLength = 12; // when the slider is as thick as recommended

    utility::Axis const axis(IsVertical());
    if (!HasAutoThumbSize_())
        return axis.GetLength(GetThumbRect());
    float const thickness = axis.GetOther().GetLength(GetSlideableRect());
    float const recommended = GetRecommendedSize(mDirection, mHasBorder);
    if (thickness == 0 || recommended == 0)
        return kThumbLength;
    return zylcore::geom::RoundToInt(kThumbLength * thickness / recommended);
}

RectT<float> UI_Slider::GetSlideableRect() const
{
    RectT<float> bounds = UI_GetLocalRectF(false);
    if (mHasBorder)
        IsHorizontal() ? bounds.Inset(4, 0) : bounds.InsetByEdges(0, 2, 0, 4);
    return bounds;
}

RectT<float> UI_Slider::GetSlideableDrawRect(float insetPercent) const
{
    bool const fillsTrack = ui::GetCustomSetting(ui::SHOW_NOGAP_BETWEEN_SLIDER_AND_LABEL, false);
    float const inset = fillsTrack ? 1 : insetPercent * GetMinThumbSize();
    return GetSlideableRect().Inset(IsHorizontal() ? inset : 0, IsHorizontal() ? 0 : inset);
}

PointT<float> UI_Slider::UI_GetRecommendedSize(drawbot::Drawbot*) const
{
    return GetSlideableRect().GetSize();
}

// Accessibility

bool UI_Slider::Acc_PutValue(UTF16String const& value)
{
    return PutNumber_(value, [this](double number) {
        auto const before = GetState_();
        SetValue(number); // for a subclass maybe in another unit than the extent
        SetValueRange(MoveRange_(GetValueRange(), 0));
        return GetState_() != before;
    });
}

bool UI_Slider::Acc_GetValue(UTF16String& value) const
{
    using namespace zylcore::utility;

    value.clear();
    if (IsValueUnknown())
        return true;
    // As fine as its steps, or a slider up to 1 would only ever say 0 and 1
    unsigned long long digits = 0;
    for (double step = GetEffectiveLineSize();
         digits < 6 && std::abs(step - std::round(step)) > step / 1000; step *= 10)
        ++digits;
    value = NumberToString(GetValue(), 0, digits, Flags<unsigned short>(kFormatNoTrailingZeros));
    return true;
}

} // namespace zylui::controls
