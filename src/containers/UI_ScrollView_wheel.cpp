#include "zylui/containers/UI_ScrollView.h"

#include "MouseInput.h"
#include "ScrollCaptures.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/platform/platform.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/UI_ToolTipManager.h"

#include <cmath>

namespace zylui::controls {

namespace {

constexpr float kAnimationInterval = 1 / 60.f; // seconds

} // namespace

using ui::PointerEvent;
using ui::UI_NodeManager;
using zylcore::utility::HoldIfCounted;

// The wheel

void UI_ScrollView::SetHorizontalMouseWheelScrollsWithSlider(bool withSlider)
{
    mOptions.Set(kScrollViewHorizontalWheelWithSlider, withSlider);
}

bool UI_ScrollView::ScrollsByWheel_(ui::MouseEvent const& event) const
{
    return mOptions.IsClear(kScrollViewWheelNeedsControl)
        || event.GetModKey().IsSet(ui::kModKeyControl);
}

bool UI_ScrollView::ZoomsByWheel_(ui::MouseEvent const& event) const
{
    return mOptions.IsSet(kScrollViewWheelZoom)
        && GetHeldModifiers(event) == Flags<unsigned char>(ui::kModKeyControl);
}

UI_ScrollBar* UI_ScrollView::GetScrollBarForWheel_(ui::MouseEvent const& event)
{
    auto const canScroll = [](UI_ScrollBar const* bar) {
        return bar->IsEnabled() && bar->IsScrollable();
    };
    if (!event.IsHorizontalScroll() && canScroll(GetScrollBarY()))
        return GetScrollBarY();
    return canScroll(GetScrollBarX()) ? GetScrollBarX() : nullptr;
}

bool UI_ScrollView::DoWheelMouseEvent(ui::MouseEvent const& event, bool& scrolled)
{
    if (mOptions.IsSet(kScrollViewPassive) || !event.IsAction(PointerEvent::kActionWheel))
        return false;
    Long32 const delta = event.GetMouseWheelDelta();
    if (delta == 0)
        return IsHandled_();

    auto const keepAlive = HoldIfCounted(this);
    if (ZoomsByWheel_(event)) {
        ZoomByWheel_(event, scrolled);
        return IsHandled_();
    }
    if (!ScrollsByWheel_(event))
        return false;

    UI_ScrollBar* const bar = GetScrollBarForWheel_(event);
    if (!bar)
        return false;
    scrolled = true;
    WheelStep_ const step = GetWheelStep_(*bar, event);
    if (mAnimationEnabled)
        Coast_(*bar, step);
    else
        bar->DoScroll(step.backward, step.byPage, step.count);
    return IsHandled_();
}

// Owners hear of it as of a turn of the wheel that moves a scroll bar.
void UI_ScrollView::TellIfMoved_(RectT<float> const& before, Flags<unsigned char> modifiers)
{
    if (GetViewedContentRectF() == before)
        return;
    if (IsChanging_())
        return ContinueInteractiveChange(modifiers);
    ScBeginAndEndInteractiveChange change(this);
    ContinueInteractiveChange(modifiers);
    change.Finish();
}

// The content under the mouse stays there.
void UI_ScrollView::ZoomByWheel_(ui::MouseEvent const& event, bool& scrolled)
{
    RectT<float> const before = GetViewedContentRectF();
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
    TellIfMoved_(before, event.GetModKey());
}

UI_ScrollView::WheelStep_ UI_ScrollView::GetWheelStep_(
    UI_ScrollBar const& bar, ui::MouseEvent const& event) const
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
    return {(delta > 0) != withSlider, byPage, byPage ? count : count * lines};
}

// Lends the content the speed that carries it as far as the step, beyond where it is already going.
void UI_ScrollView::Coast_(UI_ScrollBar const& bar, WheelStep_ const& step)
{
    float const distance =
        step.count * (step.byPage ? bar.GetEffectivePageSize() : bar.GetEffectiveLineSize());
    float const direction = step.backward ? 1 : -1;
    PointT<float> velocity = mAnimationVelocity;
    float& speed = bar.IsHorizontal() ? velocity.x : velocity.y;
    float const before = std::max(speed * direction, 0.f); // a turn back turns at once
    speed = direction * std::sqrt(before * before + 2 * GetDeceleration_() * distance);
    SetAnimationVelocity(velocity);
}

void UI_ScrollView::EndWheelMouseEvent(ui::MouseEvent const& event, bool scrolled)
{
    if (!scrolled)
        return;
    auto const keepAlive = HoldIfCounted(this);
    if (UI_IsMouseOver(false)) // it may have left meanwhile
        UI_UpdateMouseOverState({PointerEvent::kActionMouseOver, 0, 0, event.GetPosition(),
            Flags<unsigned char>(), event.GetOSEvent(), {0, 0}, PointerEvent::kSubTypeMouse});
    SetTransformMatrixFromScroll(/*trackVelocity=*/true);
    UI_UpdateNow(Flags<ULong32>(kUpdateWindowNow));
}

// Animation

void UI_ScrollView::SetAnimationEnabled(bool enabled)
{
    mAnimationEnabled = enabled;
    SetAnimationVelocity(enabled ? mAnimationVelocity : PointT<float>());
}

float UI_ScrollView::GetDeceleration_() const
{
    constexpr float kLeast = 0.01f; // everything stops some day
    return std::max(kLeast, mAnimationFriction) / (kAnimationInterval * kAnimationInterval);
}

void UI_ScrollView::UI_NodeChanged(NodeChange change)
{
    if (change == kNodeChangeParent || change == kNodeChangeVisibility)
        SetAnimationVelocity({0, 0});
    UI_InteractiveControlView::UI_NodeChanged(change);
}

bool UI_ScrollView::UI_DoTimerNotify(Long32 id)
{
    if (id == 0 || id != mAnimationTimerID)
        return UI_InteractiveControlView::UI_DoTimerNotify(id);
    UpdateAnimation();
    return true;
}

// The timer runs, and tool tips wait, only while the content moves.
void UI_ScrollView::SetAnimationVelocity(PointT<float> velocity)
{
    mAnimationVelocity = velocity;
    bool const moves = mAnimationEnabled && velocity != PointT<float>();
    if (moves == (mAnimationTimerID != 0))
        return;
    mSuspendedToolTips.Reset(moves ? new ui::UI_SuspendToolTips : nullptr);
    if (moves) {
        mLastAnimationTime = utility::CurrentTime();
        mAnimationTimerID = UI_NodeManager::Get()->GetUniqueTimerID();
        UI_InstallTimer(kAnimationInterval, mAnimationTimerID);
    } else {
        UI_RemoveTimer(std::exchange(mAnimationTimerID, 0));
    }
}

// What moves the content otherwise stops it, apart from the steps of the animation.
void UI_ScrollView::SetVelocityFromScrollChange(bool trackVelocity)
{
    auto const now = utility::OS_Time::GetLastMessageTime();
    PointT<float> position;
    UI_GetSelfToSpecificParentMatrix(*GetContentView(), this).Transform(position);
    if (!trackVelocity) {
        if (mAnimationSteps == 0)
            SetAnimationVelocity({0, 0});
    } else if (mAnimationEnabled && mLastScrollChangeTime.IsValid()) {
        PointT<float> const moved = position - mLastContentPosition;
        auto const seconds = static_cast<float>(now - mLastScrollChangeTime);
        if (!(seconds > 0))
            return; // two within a millisecond count as one
        if (moved != PointT<float>())
            SetAnimationVelocity({moved.x / seconds, moved.y / seconds});
    }
    mLastContentPosition = position;
    mLastScrollChangeTime = now;
}

// What people hold still before they let go stays there.
PointT<float> UI_ScrollView::GetVelocityAtRelease_(float farthest) const
{
    constexpr double kRest = 0.05; // seconds
    if (!mLastScrollChangeTime.IsValid()
        || utility::OS_Time::GetLastMessageTime() - mLastScrollChangeTime >= kRest)
        return {};
    PointT<float> velocity = mAnimationVelocity;
    float const speed = Distance(PointT<float>(), velocity);
    float const highest = std::sqrt(2 * GetDeceleration_() * farthest);
    if (speed > highest)
        velocity *= highest / speed;
    return velocity;
}

void UI_ScrollView::UpdateAnimation()
{
    constexpr float kStopped = 1; // units per second

    utility::OS_Time const now = utility::CurrentTime();
    auto const seconds =
        mLastAnimationTime.IsValid() ? static_cast<float>(now - mLastAnimationTime) : 0.f;
    mLastAnimationTime = now;
    if (!mAnimationEnabled || mAnimationSteps > 0 || !(seconds > 0) || IsChanging_())
        return; // people who hold the content or an arrow decide themselves where it is

    auto const keepAlive = HoldIfCounted(this);
    RectT<float> const before = GetViewedContentRectF();
    PointT<float> velocity = mAnimationVelocity;
    float const speed = Distance(PointT<float>(), velocity);
    float const loss = GetDeceleration_() * seconds;
    float const slower = speed - loss > kStopped ? speed - loss : 0;
    if (speed > kStopped) {
        float const moving = slower > 0 ? seconds : seconds * speed / loss;
        PointT<float> distance = velocity;
        distance *= moving * (speed + slower) / (2 * speed);
        zylcore::utility::ScIncDec<int> const step(&mAnimationSteps);
        OffsetScroll(distance, nullptr, nullptr, /*updateNow=*/false);
        velocity *= slower / speed;
    } else {
        velocity = {};
    }
    if (mAnimationTimerID != 0) // nothing stopped it meanwhile
        SetAnimationVelocity(velocity);
    TellIfMoved_(before, Flags<unsigned char>());
}

} // namespace zylui::controls
