#include "zylui/sliders/SliderCaptures.h"

#include "zylui/controls/UI_Button.h"
#include "zylui/sliders/UI_SliderT.h"

namespace zylui::controls {

template <class T>
SliderCapture_<T>::SliderCapture_(UI_SliderT<T>* slider, ui::MouseEvent const& press)
    : ChangeCapture(slider, press)
    , mAtPress(slider->GetValueRange())
    , mWasUnknown(slider->IsValueUnknown())
    , mLengthByOwner(slider->mLengthByOwner)
{
}

template <class T> boost::intrusive_ptr<UI_SliderT<T>> SliderCapture_<T>::GetSlider_() const
{
    return static_cast<UI_SliderT<T>*>(GetNode().get());
}

template <class T> void SliderCapture_<T>::RestoreValue_()
{
    auto const slider = GetSlider_();
    bool const isResized = slider->mLengthByOwner != mLengthByOwner;
    slider->GoBackTo_({isResized ? slider->WithPresentLength_(mAtPress) : mAtPress, mWasUnknown});
}

// The thumb

template <class T>
SliderThumbCapture<T>::SliderThumbCapture(
    UI_SliderT<T>* slider, ui::MouseEvent const& press, bool jump)
    : SliderCapture_<T>(slider, press)
    , mStartValue(slider->GetValueRange())
    , mJump(jump)
{
}

template <class T> void SliderThumbCapture<T>::Begin()
{
    auto const slider = this->GetSlider_();
    slider->GetSliderThumb()->UI_InvalidateAll(); // it looks pressed while it is dragged
    if (!this->BeginChange_() || !mJump)
        return;
    ui::MouseEvent const& press = this->GetInitialMouseEvent();
    slider->ScrollToMousePosition(press.GetPosition(), press.GetModKey());
    mStartValue = slider->GetValueRange();
}

template <class T> void SliderThumbCapture<T>::End()
{
    this->GetSlider_()->GetSliderThumb()->UI_InvalidateAll();
    SliderCapture_<T>::End();
}

template <class T> bool SliderThumbCapture<T>::DoMouseEvent(ui::MouseEvent const& event)
{
    if (!event.IsAction(ui::PointerEvent::kActionMove))
        return false;
    this->GetSlider_()->DoScrollThumb(
        event.GetPosition() - this->GetInitialMouseEvent().GetPosition(), event.GetModKey(),
        mStartValue);
    return true;
}

// Pages

template <class T>
SliderPagingCapture<T>::SliderPagingCapture(
    UI_SliderT<T>* slider, bool backward, float repeatInterval, ui::MouseEvent const& press)
    : SliderCapture_<T>(slider, press)
    , mBackward(backward)
    , mRepeatInterval(repeatInterval)
    , mPointer(press.GetPosition())
    , mTimerID(ui::UI_NodeManager::Get()->GetUniqueTimerID())
{
}

template <class T> void SliderPagingCapture<T>::Begin()
{
    if (!this->BeginChange_())
        return;
    this->GetSlider_()->DoScroll(mBackward, /*page=*/true, 1);
    mStart = utility::CurrentTime();
    if (mRepeatInterval > 0 && this->IsHeld_())
        this->GetNode()->UI_InstallTimer(mRepeatInterval, mTimerID);
}

template <class T> void SliderPagingCapture<T>::End()
{
    this->GetNode()->UI_RemoveTimer(mTimerID);
    SliderCapture_<T>::End();
}

template <class T> bool SliderPagingCapture<T>::HasArrived_() const
{
    auto const slider = this->GetSlider_();
    RectT<float> const thumb = slider->GetThumbRect();
    float const pointer = slider->AlongTrack_(mPointer);
    bool const isTowardsStart = mBackward != slider->HasMostAtStart_(); // of the track
    return isTowardsStart ? slider->AlongTrack_(thumb.GetOrigin()) <= pointer
                          : slider->AlongTrack_(thumb.GetBottomRight()) >= pointer;
}

template <class T> bool SliderPagingCapture<T>::DoTimerNotify(Long32 timerID)
{
    if (timerID != mTimerID)
        return false;
    auto const slider = this->GetSlider_();
    if (slider->UI_GetLocalRectF(false).Contains(mPointer)
        && utility::CurrentTime() - mStart > UI_Button::GetDefaultButtonRepeatDelay()
        && !HasArrived_())
        slider->DoScroll(mBackward, /*page=*/true, 1);
    return true;
}

template <class T> bool SliderPagingCapture<T>::DoMouseEvent(ui::MouseEvent const& event)
{
    if (event.IsAction(ui::PointerEvent::kActionMove))
        mPointer = event.GetPosition();
    return false;
}

template class SliderCapture_<float>;
template class SliderCapture_<double>;
template class SliderThumbCapture<float>;
template class SliderThumbCapture<double>;
template class SliderPagingCapture<float>;
template class SliderPagingCapture<double>;

} // namespace zylui::controls
