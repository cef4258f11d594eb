#include "ScrollCaptures.h"

#include "zylcore/errors/ErrorManager.h"
#include "zylui/resources/OS_ResourceManager.h"
#include "zylui/sliders/UI_ScrollBar.h"

namespace zylui::controls {

using ui::PointerEvent;
using ui::UI_NodeManager;

namespace {

void DisplayCursor(int cursorID)
{
    UI_NodeManager::GetConst()->GetResourceManager()->DisplayCursor(cursorID);
}

} // namespace

// Panning

PanScrollCapture::PanScrollCapture(UI_ScrollView* view, ui::MouseEvent const& press)
    : InputCapture(view, press)
    , mStartX(view->GetScrollBarX()->GetValue())
    , mStartY(view->GetScrollBarY()->GetValue())
{
}

boost::intrusive_ptr<UI_ScrollView> PanScrollCapture::GetScrollView() const
{
    return zylcore::utility::CheckedDynamicCast<UI_ScrollView>(GetNode().get());
}

void PanScrollCapture::Begin()
{
    GetScrollView()->BeginInteractiveChange();
    DisplayCursor(kOpenHandCursor);
}

bool PanScrollCapture::DoCursor(PointT<float> const&, Flags<unsigned char>)
{
    DisplayCursor(kClosedHandCursor);
    return true;
}

bool PanScrollCapture::DoMouseEvent(ui::MouseEvent const& event)
{
    if (!event.IsAction(PointerEvent::kActionMove))
        return false;
    if (event.GetPosition() == GetPreviousMouseEvent().GetPosition())
        return true;

    auto const view = GetScrollView();
    UI_ScrollBar const& barX = *view->GetScrollBarX();
    UI_ScrollBar const& barY = *view->GetScrollBarY();
    auto const beforeX = barX.GetValue();
    auto const beforeY = barY.GetValue();
    view->DoOffsetScroll(event.GetPosition() - GetInitialMouseEvent().GetPosition(), &mStartX,
        &mStartY, /*updateNow=*/true, /*trackVelocity=*/true);
    if (barX.GetValue() != beforeX || barY.GetValue() != beforeY)
        view->ContinueInteractiveChange(GetInitialMouseEvent().GetModKey());
    return true;
}

void PanScrollCapture::End()
{
    auto const view = GetScrollView();
    if (HasBeenCancelled()) {
        // A listener that fails must not leave the change open.
        zylcore::config::ErrorManager::Get().Run([&] {
            view->DoOffsetScroll(
                {0, 0}, &mStartX, &mStartY, /*updateNow=*/false, /*trackVelocity=*/false);
            view->ContinueInteractiveChange(Flags<unsigned char>());
        });
        view->CancelInteractiveChange();
    } else {
        view->FinishInteractiveChange();
        view->FinishedUserChange();
    }
    DisplayCursor(kOpenHandCursor);
}

// The wheel

WheelScrollCapture::WheelScrollCapture(
    boost::intrusive_ptr<UI_ScrollView> view, ui::MouseEvent const& wheel)
    : InputCapture(view, wheel)
    , mView(std::move(view))
    , mLastScroll(wheel)
{
}

void WheelScrollCapture::Begin()
{
    constexpr float kPause = 0.5f;

    WheelScrollCapture::End();
    mTimerID = UI_NodeManager::Get()->GetUniqueTimerID();
    mView->UI_InstallTimer(kPause, mTimerID);
}

void WheelScrollCapture::End()
{
    if (Long32 const timerID = std::exchange(mTimerID, 0))
        mView->UI_RemoveTimer(timerID);
}

bool WheelScrollCapture::DoMouseEvent(ui::MouseEvent const& event)
{
    bool handled = false;
    bool const isInside = mView->UI_GetLocalRectF(false).Contains(event.GetPosition());
    if (event.IsAction(PointerEvent::kActionWheel) && isInside) {
        Begin();
        bool scrolled = false;
        handled = mView->DoWheelMouseEvent(event, scrolled);
        if (scrolled) {
            mScrolled = true;
            mLastScroll = event;
        }
    } else if (event.IsAction(PointerEvent::kActionDown) || !isInside) {
        DoTimerNotify(mTimerID);
    } else {
        mLastScroll.SetPosition(event.GetPosition());
    }
    return handled;
}

bool WheelScrollCapture::DoTimerNotify(Long32 timerID)
{
    if (timerID == 0 || timerID != mTimerID)
        return false;
    boost::intrusive_ptr<WheelScrollCapture> const keepAlive(this);
    End();
    mView->EndWheelMouseEvent(mLastScroll, mScrolled);
    UI_NodeManager* const manager = UI_NodeManager::Get();
    if (manager->GetInputCapture() == this)
        manager->EndInputCapture(/*cancel=*/false);
    return true;
}

} // namespace zylui::controls
