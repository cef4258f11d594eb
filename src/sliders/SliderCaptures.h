#pragma once

#include "controls/ChangeCapture.h"
#include "zylui/sliders/UI_SliderT.h"
#include "zylui/utility/OS_Time.h"

namespace zylui::controls {

template <class T> class SliderCapture : public ChangeCapture {
protected:
    SliderCapture(UI_SliderT<T>* slider, ui::MouseEvent const& press);

    boost::intrusive_ptr<UI_SliderT<T>> GetSlider() const;

private:
    void GiveValueBack() override;

    typename UI_SliderT<T>::State const mAtPress;
};

// Drags the thumb.
template <class T> class SliderThumbCapture : public SliderCapture<T> {
public:
    // Jumping brings the thumb under the pointer first.
    SliderThumbCapture(UI_SliderT<T>* slider, ui::MouseEvent const& press, bool jump);

    // PointerCapture
    void Begin() override;
    void End() override;

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override;

private:
    typename UI_SliderT<T>::Range mStartValue; // where the thumb was at the press
    bool mJump;
};

// Goes towards the pointer, page by page, until the thumb is there.
template <class T> class SliderPagingCapture : public SliderCapture<T> {
public:
    // An interval of 0 seconds does not repeat.
    SliderPagingCapture(
        UI_SliderT<T>* slider, bool backward, float repeatInterval, ui::MouseEvent const& press);

    // PointerCapture
    void Begin() override;
    void End() override;
    bool DoTimerNotify(Long32 timerID) override;

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override;

private:
    void GoOnePage();
    bool HasArrived() const;

    bool mBackward;
    float mRepeatInterval;
    utility::OS_Time mStart;
    PointT<float> mPointer;
    Long32 mTimerID;
};

} // namespace zylui::controls
