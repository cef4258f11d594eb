#include "zylui/containers/UI_ScrollView.h"

#include "MouseInput.h"
#include "platform/platform.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/UI_ToolTipManager.h"

#include <cmath>

namespace zylui::controls {

using ui::PointerEvent;
using ui::UI_NodeManager;
using zylcore::utility::HoldIfCounted;

// The wheel

void UI_ScrollView::SetHorizontalMouseWheelScrollsWithSlider(bool withSlider)
{
    mOptions.Set(kScrollViewHorizontalWheelWithSlider, withSlider);
}

bool UI_ScrollView::TakesWheel(ui::MouseEvent const& event) const
{
    return mOptions.IsClear(kScrollViewWheelNeedsControl)
        || event.GetModKey().IsSet(ui::kModKeyControl);
}

UI_ScrollBar* UI_ScrollView::GetScrollBarForWheel(ui::MouseEvent const& event)
{
    if (!event.IsHorizontalScroll() && GetScrollBarY()->IsEnabled())
        return GetScrollBarY();
    return GetScrollBarX()->IsEnabled() ? GetScrollBarX() : nullptr;
}

bool UI_ScrollView::DoWheelMouseEvent(ui::MouseEvent const& event, bool& scrolled)
{
    if (mOptions.IsSet(kScrollViewPassive) || !event.IsAction(PointerEvent::kActionWheel))
        return false;
    Long32 const delta = event.GetMouseWheelDelta();
    if (delta == 0)
        return IsHandled();

    auto const keepAlive = HoldIfCounted(this);
    if (mOptions.IsSet(kScrollViewWheelZoom)
        && GetHeldModifiers(event) == Flags<unsigned char>(ui::kModKeyControl)) {
        ZoomByWheel(event, scrolled);
        return IsHandled();
    }
    if (!TakesWheel(event))
        return false;

    UI_ScrollBar* const bar = GetScrollBarForWheel(event);
    if (!mAnimationEnabled) {
        if (!bar)
            return false;
        scrolled = true;
        ScrollByWheel(*bar, event);
    } else if (bar) {
        PointT<float> velocity = mAnimationVelocity;
        (bar->IsHorizontal() ? velocity.x : velocity.y) += delta * bar->GetEffectivePageSize();
        SetAnimationVelocity(velocity);
        UpdateAnimation();
    }
    return IsHandled();
}

// The content under the mouse stays there.
void UI_ScrollView::ZoomByWheel(ui::MouseEvent const& event, bool& scrolled)
{
    PointT<float> const mouse = UI_LocalToGlobalF(event.GetPosition());
    PointT<float> const underMouse = GetContentView()->UI_GlobalToLocalF(mouse);
    PointT<float> const scale(GetZoomedScale(mScale.x, event), GetZoomedScale(mScale.y, event));
    if (scale != mScale) {
        SetScale(scale);
        scrolled = true;
    }
    PointT<float> const moved = UI_GlobalToLocalF(GetContentView()->UI_LocalToGlobalF(underMouse));
    DoOffsetScroll(event.GetPosition() - moved, nullptr, nullptr, /*updateNow=*/false,
        /*trackVelocity=*/false);
}

void UI_ScrollView::ScrollByWheel(UI_ScrollBar& bar, ui::MouseEvent const& event)
{
    constexpr UINT kWholePages = ~0u;

    Long32 const delta = event.GetMouseWheelDelta();
    bool const withSlider = mOptions.IsSet(kScrollViewHorizontalWheelWithSlider)
        && bar.IsHorizontal() && event.IsHorizontalScroll() && GetHeldModifiers(event).IsEmpty();
    UINT lines = 1;
    if (!SystemParametersInfoW(SPI_GETWHEELSCROLLLINES, 0, &lines, 0))
        lines = 1;
    bool const byPage = lines == kWholePages;
    auto const count = static_cast<float>(std::abs(delta));
    bar.DoScroll((delta > 0) != withSlider, byPage, byPage ? count : count * lines);
}

void UI_ScrollView::EndWheelMouseEvent(ui::MouseEvent const& event, bool scrolled)
{
    if (!scrolled)
        return;
    auto const keepAlive = HoldIfCounted(this);
    UI_UpdateMouseOverState({PointerEvent::kActionMouseOver, 0, 0, event.GetPosition(),
        Flags<unsigned char>(), event.GetOSEvent(), {0, 0}, PointerEvent::kSubTypeMouse});
    SetTransformMatrixFromScroll(/*trackVelocity=*/true);
    UI_UpdateNow(Flags<ULong32>(kUpdateWindowNow));
}

// Animation

void UI_ScrollView::SetAnimationEnabled(bool enabled)
{
    if (enabled == mAnimationEnabled)
        return;
    if (enabled)
        CreateAnimationTimer();
    else
        RemoveAnimationTimer();
    mAnimationEnabled = enabled;
}

void UI_ScrollView::CreateAnimationTimer()
{
    constexpr float kInterval = 1 / 60.f;

    RemoveAnimationTimer();
    mAnimationTimerID = UI_NodeManager::Get()->GetUniqueTimerID();
    UI_InstallTimer(kInterval, mAnimationTimerID);
}

void UI_ScrollView::RemoveAnimationTimer()
{
    if (Long32 const id = std::exchange(mAnimationTimerID, 0))
        UI_RemoveTimer(id);
}

// Timers belong to the window.
void UI_ScrollView::UI_NodeChanged(NodeChange change)
{
    if (change == kNodeChangeParent && mAnimationEnabled)
        CreateAnimationTimer();
    UI_InteractiveControlView::UI_NodeChanged(change);
}

bool UI_ScrollView::UI_DoTimerNotify(Long32 id)
{
    if (id == 0 || id != mAnimationTimerID)
        return UI_InteractiveControlView::UI_DoTimerNotify(id);
    UpdateAnimation();
    return true;
}

void UI_ScrollView::SetAnimationVelocity(PointT<float> velocity)
{
    bool const moves = velocity != PointT<float>();
    if (moves != (mAnimationVelocity != PointT<float>()))
        mSuspendedToolTips.Reset(moves ? new ui::UI_SuspendToolTips : nullptr);
    mAnimationVelocity = velocity;
}

void UI_ScrollView::SetVelocityFromScrollChange()
{
    utility::OS_Time const now = utility::CurrentTime();
    PointT<float> const position = GetContentView()->UI_LocalToGlobalF(PointT<float>());
    if (mAnimationEnabled && mLastScrollChangeTime.IsValid()) {
        PointT<float> const moved = position - mLastContentPosition;
        auto const seconds = static_cast<float>(now - mLastScrollChangeTime);
        if (seconds > 0 && moved != PointT<float>())
            SetAnimationVelocity({moved.x / seconds, moved.y / seconds});
    }
    mLastContentPosition = position;
    mLastScrollChangeTime = now;
}

void UI_ScrollView::UpdateAnimation()
{
    constexpr float kStopped = 1; // units per second

    utility::OS_Time const now = utility::CurrentTime();
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    auto const isCaptured = [manager](UI_Node const* node) {
        return manager->GetActiveInputCapture(node) != nullptr;
    };
    auto const seconds =
        mLastAnimationTime.IsValid() ? static_cast<float>(now - mLastAnimationTime) : 0.f;
    if (mAnimationEnabled && seconds > 0 && !isCaptured(this) && !isCaptured(GetScrollBarX())
        && !isCaptured(GetScrollBarY())) {
        auto const keepAlive = HoldIfCounted(this);
        float const speed = Distance(PointT<float>(), mAnimationVelocity);
        float const slower = speed - mAnimationFriction / seconds;
        PointT<float> velocity;
        if (speed > kStopped && slower >= kStopped) {
            velocity = mAnimationVelocity;
            velocity *= slower / speed;
            PointT<float> distance = velocity;
            distance *= seconds;
            OffsetScroll(distance, nullptr, nullptr, /*updateNow=*/false);
        }
        SetAnimationVelocity(velocity);
    }
    mLastAnimationTime = now;
}

} // namespace zylui::controls
