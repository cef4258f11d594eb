#pragma once

#include "controls/ChangeCapture.h"
#include "zylui/controls/UI_Button.h"
#include "zylui/sliders/UI_SliderT.h"
#include "zylui/utility/OS_Time.h"

namespace zylui::controls {

template <class T> class SliderCapture : public ChangeCapture {
protected:
    SliderCapture(UI_SliderT<T>* slider, ui::MouseEvent const& press)
        : ChangeCapture(slider, press)
        , mAtPress(slider->GetState_())
    {
    }

    boost::intrusive_ptr<UI_SliderT<T>> GetSlider() const
    {
        return static_cast<UI_SliderT<T>*>(GetNode().get());
    }

private:
    void RestoreValue() override { GetSlider()->GoBackTo_(mAtPress); }

    typename UI_SliderT<T>::State_ const mAtPress;
};

// Drags the thumb.
template <class T> class SliderThumbCapture : public SliderCapture<T> {
public:
    // Jumping brings the thumb under the pointer first.
    SliderThumbCapture(UI_SliderT<T>* slider, ui::MouseEvent const& press, bool jump)
        : SliderCapture<T>(slider, press)
        , mStartValue(slider->GetValueRange())
        , mJump(jump)
    {
    }

    // PointerCapture
    void Begin() override
    {
        auto const slider = this->GetSlider();
        slider->GetSliderThumb()->UI_InvalidateAll(); // it looks pressed while it is dragged
        if (!this->BeginChange() || !mJump)
            return;
        ui::MouseEvent const& press = this->GetInitialMouseEvent();
        slider->ScrollToMousePosition(press.GetPosition(), press.GetModKey());
        mStartValue = slider->GetValueRange();
    }

    void End() override
    {
        this->GetSlider()->GetSliderThumb()->UI_InvalidateAll();
        SliderCapture<T>::End();
    }

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        if (!event.IsAction(ui::PointerEvent::kActionMove))
            return false;
        this->GetSlider()->DoScrollThumb(
            event.GetPosition() - this->GetInitialMouseEvent().GetPosition(), event.GetModKey(),
            mStartValue);
        return true;
    }

private:
    typename UI_SliderT<T>::Range_ mStartValue; // where the thumb was at the press
    bool const mJump;
};

// Goes towards the pointer, page by page, until the thumb is there.
template <class T> class SliderPagingCapture : public SliderCapture<T> {
public:
    SliderPagingCapture(UI_SliderT<T>* slider, ui::MouseEvent const& press)
        : SliderCapture<T>(slider, press)
        , mPointer(press.GetPosition())
        , mTowardsStart(slider->AlongTrack_(mPointer)
              < slider->AlongTrack_(slider->GetThumbRect().GetCenter()))
    {
    }

    // PointerCapture
    void Begin() override
    {
        if (!this->BeginChange())
            return;
        GoOnePage();
        mStart = utility::CurrentTime();
        if (this->IsHeld())
            this->GetNode()->UI_InstallTimer(UI_Button::GetDefaultButtonRepeatInterval(), mTimerID);
    }

    void End() override
    {
        this->GetNode()->UI_RemoveTimer(mTimerID);
        SliderCapture<T>::End();
    }

    bool DoTimerNotify(Long32 timerID) override
    {
        if (timerID != mTimerID)
            return false;
        if (this->GetSlider()->UI_GetLocalRectF(false).Contains(mPointer)
            && utility::CurrentTime() - mStart > UI_Button::GetDefaultButtonRepeatDelay()
            && !HasArrived())
            GoOnePage();
        return true;
    }

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        if (event.IsAction(ui::PointerEvent::kActionMove))
            mPointer = event.GetPosition();
        return false;
    }

private:
    void GoOnePage()
    {
        auto const slider = this->GetSlider();
        slider->DoScroll(mTowardsStart != slider->HasMostAtStart_(), /*page=*/true, 1);
    }

    bool HasArrived() const
    {
        auto const slider = this->GetSlider();
        RectT<float> const thumb = slider->GetThumbRect();
        float const pointer = slider->AlongTrack_(mPointer);
        return mTowardsStart ? slider->AlongTrack_(thumb.GetOrigin()) <= pointer
                             : slider->AlongTrack_(thumb.GetBottomRight()) >= pointer;
    }

    utility::OS_Time mStart;
    PointT<float> mPointer;
    bool const mTowardsStart; // of the track
    Long32 const mTimerID = ui::UI_NodeManager::Get()->GetUniqueTimerID();
};

} // namespace zylui::controls
