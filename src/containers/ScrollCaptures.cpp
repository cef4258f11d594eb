#include "ScrollCaptures.h"

#include "MouseInput.h"
#include "ui/Cursor.h"
#include "zylui/sliders/UI_ScrollBar.h"

#include <limits>

namespace zylui::controls {

using ui::PointerEvent;
using ui::UI_NodeManager;

// Panning

PanScrollCapture::PanScrollCapture(UI_ScrollView* view, ui::MouseEvent const& press)
    : ChangeCapture(view, press)
    , mView(*view)
    , mStartX(view->GetScrollBarX()->GetValue())
    , mStartY(view->GetScrollBarY()->GetValue())
{
}

void PanScrollCapture::Begin()
{
    ChangeCapture::Begin();
    ui::DisplayCursor(ui::kOpenHandCursor);
}

bool PanScrollCapture::DoCursor(PointT<float> const&, Flags<unsigned char>)
{
    return ui::DisplayCursor(ui::kClosedHandCursor);
}

bool PanScrollCapture::DoMouseEvent(ui::MouseEvent const& event)
{
    if (!event.IsAction(PointerEvent::kActionMove))
        return false;
    if (event.GetPosition() == GetPreviousMouseEvent().GetPosition())
        return true;

    UI_ScrollBar const& barX = *mView.GetScrollBarX();
    UI_ScrollBar const& barY = *mView.GetScrollBarY();
    auto const beforeX = barX.GetValue();
    auto const beforeY = barY.GetValue();
    mView.DoOffsetScroll(event.GetPosition() - GetInitialMouseEvent().GetPosition(), &mStartX,
        &mStartY, /*updateNow=*/true, /*trackVelocity=*/true);
    if (barX.GetValue() != beforeX || barY.GetValue() != beforeY)
        mView.ContinueInteractiveChange(GetInitialMouseEvent().GetModKey());
    return true;
}

void PanScrollCapture::End()
{
    mView.SetAnimationVelocity(mView.GetVelocityAtRelease_(std::numeric_limits<float>::infinity()));
    ChangeCapture::End();
    ui::DisplayCursor(ui::kOpenHandCursor);
}

void PanScrollCapture::RestoreValue_()
{
    mView.DoOffsetScroll({0, 0}, &mStartX, &mStartY, /*updateNow=*/false, /*trackVelocity=*/false);
}

// The wheel

WheelScrollCapture::WheelScrollCapture(UI_ScrollView* view, ui::MouseEvent const& wheel)
    : InputCapture(view, wheel)
    , mView(*view)
    , mLastScroll(wheel)
{
}

void WheelScrollCapture::Begin()
{
    constexpr float kPause = 0.5f;

    WheelScrollCapture::End();
    mTimerID = UI_NodeManager::Get()->GetUniqueTimerID();
    mView.UI_InstallTimer(kPause, mTimerID);
}

void WheelScrollCapture::End()
{
    if (Long32 const timerID = std::exchange(mTimerID, 0))
        mView.UI_RemoveTimer(timerID);
}

bool WheelScrollCapture::DoMouseEvent(ui::MouseEvent const& event)
{
    bool const isTurn = event.IsAction(PointerEvent::kActionWheel);
    bool const isOther =
        isTurn && GetHeldModifiers(event) != GetHeldModifiers(GetInitialMouseEvent());
    if (isOther || event.IsAction(PointerEvent::kActionDown)
        || !mView.UI_GetLocalRectF(false).Contains(event.GetPosition())) {
        DoTimerNotify(mTimerID);
        return false;
    }
    if (!isTurn) {
        mLastScroll.SetPosition(event.GetPosition());
        return false;
    }
    return Turn(event);
}

bool WheelScrollCapture::Turn(ui::MouseEvent const& event)
{
    Begin();
    bool scrolled = false;
    bool const handled = mView.DoWheelMouseEvent(event, scrolled);
    if (scrolled) {
        mScrolled = true;
        mLastScroll = event;
    }
    return handled;
}

bool WheelScrollCapture::DoTimerNotify(Long32 timerID)
{
    if (timerID == 0 || timerID != mTimerID)
        return false;
    boost::intrusive_ptr<WheelScrollCapture> const keepAlive(this);
    End();
    mView.EndWheelMouseEvent(mLastScroll, mScrolled);
    UI_NodeManager* const manager = UI_NodeManager::Get();
    if (manager->GetInputCapture() == this)
        manager->EndInputCapture(/*cancel=*/false);
    return true;
}

} // namespace zylui::controls
