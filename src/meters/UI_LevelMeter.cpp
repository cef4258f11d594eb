#include "zylui/meters/UI_LevelMeter.h"

#include "BarLength.h"
#include "zylcore/numbers/Numbers.h"
#include "zylcore/scales/FaderTranslator.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/utility/StringUtils.h"

namespace zylui::controls {

namespace {

constexpr float kDecibelRange = 48;

float GetPosition(float amplitude)
{
    double const decibels = zylcore::utility::AmplitudeToDecibels(std::min(amplitude, 1.f));
    return std::max(0.f, static_cast<float>(decibels) + kDecibelRange) / kDecibelRange;
}

} // namespace

UI_LevelMeter::UI_LevelMeter()
{
    UI_SetNodeID("UI_LevelMeter");
    ui::InstallThemeChangedFunction(mHeard.Add([this] { ThemeChanged(); }));
}

// Level

void UI_LevelMeter::SetLevel(float amplitude)
{
    float const viewScale = GetViewScaleFactor();
    float const before = GetLitLength_(viewScale);
    float const fall = mFallbackDecibelsPerSecond / (mUpdatesPerSecond * kDecibelRange);
    float const position = amplitude > 0 ? GetPosition(amplitude) : 0; // no number is silence
    mLevel = std::max(position, mLevel - fall);
    InvalidateBetween(*this, mVertical, before, GetLitLength_(viewScale));
}

float UI_LevelMeter::GetAmplitude() const
{
    if (mLevel <= 0)
        return 0;
    return static_cast<float>(zylcore::utility::DecibelsToAmplitude((mLevel - 1) * kDecibelRange));
}

void UI_LevelMeter::Reset()
{
    mLevel = 0;
    UI_InvalidateAll();
}

void UI_LevelMeter::SetFallbackAndUpdateRate(
    float fallbackDecibelsPerSecond, float updatesPerSecond)
{
    bool const isValid = std::isfinite(fallbackDecibelsPerSecond) && fallbackDecibelsPerSecond >= 0
        && std::isfinite(updatesPerSecond) && updatesPerSecond > 0;
    if (!isValid)
        return;
    mFallbackDecibelsPerSecond = fallbackDecibelsPerSecond;
    mUpdatesPerSecond = updatesPerSecond;
}

// Look

void UI_LevelMeter::ResetCachesAndInvalidate()
{
    ForgetDecibels_();
    mUnlitImage.Forget();
    mLitImage.Forget();
    UI_InvalidateAll();
}

void UI_LevelMeter::SetThreshold_(float position, float& member)
{
    if (std::isfinite(position))
        SetAndResetCaches_(position, member);
}

void UI_LevelMeter::SetClipIndicatorSize(ULong32 size)
{
    if (size > 1)
        SetAndResetCaches_(size, mClipIndicatorSize);
}

void UI_LevelMeter::SetPeakClipped(bool clipped)
{
    if (std::exchange(mPeakClipped, clipped) != clipped)
        InvalidateRect(*this, GetClipRect_());
}

// Geometry

float UI_LevelMeter::GetClipSize_() const
{
    return mShowClipIndicator ? static_cast<float>(mClipIndicatorSize) : 0;
}

float UI_LevelMeter::GetFullLength_() const
{
    PointT<float> const size = UI_GetLocalRectF(false).GetSize();
    return mVertical ? size.y - GetClipSize_() - 1 : size.x - GetClipSize_();
}

float UI_LevelMeter::GetLitLength_(float viewScale) const
{
    float const length =
        GetBarLength(viewScale, GetFullLength_(), mLevel, zylcore::geom::Rounding::kNearest);
    return mVertical ? length : std::clamp(GetFullLength_() - 2, 0.f, length); // spares the frame
}

RectT<float> UI_LevelMeter::GetClipRect_() const
{
    RectT<float> rect = UI_GetLocalRectF(false);
    if (mVertical)
        return rect.SetHeight(GetClipSize_());
    rect.SetLeft(rect.Right() - GetClipSize_() - 1);
    return rect;
}

// Mouse

bool UI_LevelMeter::UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event)
{
    SendHover(event);
    if (event.IsAction(ui::PointerEvent::kActionMove)) {
        ShowDecibelsAt_(event.GetPosition());
        return false;
    }
    if (event.IsLeftButtonSingleDown()) {
        SetPeakClipped(false);
        CallFunction(mClipIndicatorResetCallback, this);
        return true;
    }
    if (event.IsContextMenuClick()) {
        CallFunction(mContextMenuHandler, this, event);
        return true;
    }
    return false;
}

void UI_LevelMeter::UI_MouseOverChanged()
{
    UI_ControlView::UI_MouseOverChanged();
    if (!UI_IsMouseOver(/*leafOnly=*/false))
        ForgetDecibels_();
}

void UI_LevelMeter::UI_ThemeUpdated(Flags<ULong32> flags)
{
    ThemeChanged();
    UI_ControlView::UI_ThemeUpdated(flags);
}

void UI_LevelMeter::UI_NodeChanged(NodeChange change)
{
    UI_ControlView::UI_NodeChanged(change);
    if (change == kNodeChangeGeometry)
        ForgetDecibels_();
}

void UI_LevelMeter::ShowDecibelsAt_(PointT<float> const& point)
{
    RectT<float> const bounds = UI_GetLocalRectF(false);
    float const length = GetFullLength_();
    float const distance = mVertical ? bounds.Bottom() - point.y : point.x - bounds.Left();
    float const decibels = length > 0 ? (distance / length - 1) * kDecibelRange : 0;
    UTF16String const text = decibels > 0
        ? utility::LocalizeString("$$$/zylui/controls/UI_LevelMeter/Over=Over")
        : zylcore::utility::NumberToString(decibels, 1, 2, Flags<unsigned short>()) + L" dB";
    if (text == mDecibels)
        return;
    bool const isShown = !mDecibels.empty();
    mDecibels = text;
    UI_DisplayToolTip(/*immediately=*/isShown);
}

void UI_LevelMeter::ForgetDecibels_()
{
    if (!std::exchange(mDecibels, {}).empty() && UI_IsMouseOver(/*leafOnly=*/false))
        UI_DisplayToolTip(/*immediately=*/false); // that of the owner, if any
}

UTF16String UI_LevelMeter::UI_GetToolTip()
{
    return mDecibels.empty() ? UI_ControlView::UI_GetToolTip() : mDecibels;
}

} // namespace zylui::controls
