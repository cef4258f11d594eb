#include "zylui/meters/UI_ProgressBar.h"

#include "BarLength.h"
#include "ui/NameFromNodeID.h"
#include "zylcore/numbers/Numbers.h"
#include "zylui/themes/DefaultTheme.h"

namespace zylui::controls {

UI_ProgressBar::UI_ProgressBar()
    : mTimerID(ui::UI_NodeManager::Get()->GetUniqueTimerID())
{
    UI_SetNodeID("UI_ProgressBar");
    SetAccessibleRole(accessibility::kRoleProgressBar);
    SetValueKnown();
    ui::InstallThemeChangedFunction(mHeard.Add([this] { ThemeChanged(); }));
}

float UI_ProgressBar::GetFillWidth_() const
{
    double const share = mTotal == 0 ? 0 : std::min(1., static_cast<double>(mAmount) / mTotal);
    return GetBarLength(GetViewScaleFactor(), UI_GetLocalRectF(false).Width(), share);
}

void UI_ProgressBar::SetProgress(ULong32 amount, ULong32 total)
{
    float const before = GetFillWidth_();
    mAmount = amount;
    mTotal = total;
    InvalidateBetween(*this, /*vertical=*/false, before, GetFillWidth_());
    SetValueKnown();
}

void UI_ProgressBar::ResetCachesAndInvalidate()
{
    mTrackImage.Forget();
    mFillImage.Forget();
    UI_InvalidateAll();
}

void UI_ProgressBar::UI_ThemeUpdated(Flags<ULong32> flags)
{
    ThemeChanged();
    UI_ControlView::UI_ThemeUpdated(flags);
}

// Unknown progress

void UI_ProgressBar::KnownValueStateChanged()
{
    if (IsValueUnknown()) {
        mAmount = 1;
        mTotal = 1;
        RunStripes_();
    } else {
        UI_RemoveTimer(mTimerID);
    }
    UI_ControlView::KnownValueStateChanged();
}

// Timers end with the window that runs them.
void UI_ProgressBar::UI_NodeChanged(NodeChange change)
{
    UI_ControlView::UI_NodeChanged(change);
    if (IsValueUnknown() && (change == kNodeChangeParent || change == kNodeChangeNativeWindow))
        RunStripes_();
}

void UI_ProgressBar::RunStripes_()
{
    constexpr float kSecondsPerFrame = 1 / 30.f;
    UI_InstallTimer(kSecondsPerFrame, mTimerID);
}

bool UI_ProgressBar::UI_DoTimerNotify(Long32 id)
{
    if (id != mTimerID)
        return UI_ControlView::UI_DoTimerNotify(id);
    mStripeOffset = mStripeOffset < kStripeWidth_ ? mStripeOffset + 1 : -kStripeWidth_;
    UI_InvalidateAll();
    return true;
}

// Accessibility

bool UI_ProgressBar::Acc_GetName(UTF16String& name) const
{
    name = ui::GetToolTip(*this);
    return true;
}

bool UI_ProgressBar::Acc_GetValue(UTF16String& value) const
{
    if (IsValueUnknown() || mTotal == 0)
        return true; // there is no percentage
    auto const percentage = std::min(100ull, mAmount * 100ull / mTotal);
    value = zylcore::utility::NumberToString(
                static_cast<double>(percentage), 1, 0, Flags<unsigned short>())
        + L'%';
    return true;
}

} // namespace zylui::controls
