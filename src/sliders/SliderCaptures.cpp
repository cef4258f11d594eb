#include "SliderCaptures.h"

#include "zylui/controls/UI_Button.h"

namespace zylui::controls {

using ui::PointerEvent;
using ui::UI_NodeManager;

template <class T>
SliderCapture<T>::SliderCapture(UI_SliderT<T>* slider, ui::MouseEvent const& press)
    : ChangeCapture(slider, press)
    , mAtPress(slider->GetState())
{
    SetEndsInPlace();
}

template <class T> boost::intrusive_ptr<UI_SliderT<T>> SliderCapture<T>::GetSlider() const
{
    return static_cast<UI_SliderT<T>*>(GetNode().get());
}

template <class T> void SliderCapture<T>::GiveValueBack()
{
    GetSlider()->GoBackTo(mAtPress);
}

// The thumb

template <class T>
SliderThumbCapture<T>::SliderThumbCapture(
    UI_SliderT<T>* slider, ui::MouseEvent const& press, bool jump)
    : SliderCapture<T>(slider, press)
    , mStartValue(slider->GetValueRange())
    , mJump(jump)
{
}

template <class T> void SliderThumbCapture<T>::Begin()
{
    auto const slider = this->GetSlider();
    slider->GetSliderThumb()->UI_InvalidateAll(); // it looks pressed while it is dragged
    if (!this->BeginChange() || !mJump)
        return;
    ui::MouseEvent const& press = this->GetInitialMouseEvent();
    slider->ScrollToMousePosition(press.GetPosition(), press.GetModKey());
    mStartValue = slider->GetValueRange();
}

template <class T> bool SliderThumbCapture<T>::DoMouseEvent(ui::MouseEvent const& event)
{
    if (!event.IsAction(PointerEvent::kActionMove))
        return false;
    this->GetSlider()->DoScrollThumb(
        event.GetPosition() - this->GetInitialMouseEvent().GetPosition(), event.GetModKey(),
        mStartValue);
    return true;
}

template <class T> void SliderThumbCapture<T>::End()
{
    this->GetSlider()->GetSliderThumb()->UI_InvalidateAll();
    SliderCapture<T>::End();
}

// Paging

template <class T>
SliderPagingCapture<T>::SliderPagingCapture(
    UI_SliderT<T>* slider, bool backward, float repeatInterval, ui::MouseEvent const& press)
    : SliderCapture<T>(slider, press)
    , mBackward(backward)
    , mRepeatInterval(repeatInterval)
    , mPointer(press.GetPosition())
    , mTimerID(UI_NodeManager::Get()->GetUniqueTimerID())
{
}

template <class T> void SliderPagingCapture<T>::Begin()
{
    if (!this->BeginChange())
        return;
    GoOnePage();
    mStart = utility::CurrentTime();
    if (mRepeatInterval != 0 && this->IsHeld())
        this->GetNode()->UI_InstallTimer(mRepeatInterval, mTimerID);
}

template <class T> void SliderPagingCapture<T>::GoOnePage()
{
    this->GetSlider()->DoScroll(mBackward, /*page=*/true, 1);
}

template <class T> bool SliderPagingCapture<T>::HasArrived() const
{
    auto const slider = this->GetSlider();
    RectT<float> const thumb = slider->GetThumbRect();
    float const pointer = slider->AlongTrack(mPointer);
    return mBackward ? slider->AlongTrack(thumb.GetOrigin()) <= pointer
                     : slider->AlongTrack(thumb.GetBottomRight()) >= pointer;
}

template <class T> bool SliderPagingCapture<T>::DoMouseEvent(ui::MouseEvent const& event)
{
    if (event.IsAction(PointerEvent::kActionMove))
        mPointer = event.GetPosition();
    return false;
}

template <class T> bool SliderPagingCapture<T>::DoTimerNotify(Long32 timerID)
{
    if (timerID != mTimerID)
        return false;
    if (this->GetNode()->UI_IsMouseOver(false)
        && utility::CurrentTime() - mStart > UI_Button::GetDefaultButtonRepeatDelay()
        && !HasArrived())
        GoOnePage();
    return true;
}

template <class T> void SliderPagingCapture<T>::End()
{
    this->GetNode()->UI_RemoveTimer(mTimerID);
    SliderCapture<T>::End();
}

template class SliderCapture<float>;
template class SliderCapture<double>;
template class SliderThumbCapture<float>;
template class SliderThumbCapture<double>;
template class SliderPagingCapture<float>;
template class SliderPagingCapture<double>;

} // namespace zylui::controls
