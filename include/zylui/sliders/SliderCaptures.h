#pragma once

#include "zylui/controls/ChangeCapture.h"
#include "zylui/utility/OS_Time.h"

namespace zylui::controls {

template <class T> class UI_SliderT;

// What people do to a slider with the mouse. Sliders begin these themselves; a subclass may do so
// for other presses, too:
//
//     manager->BeginInputCapture(new SliderThumbCapture<float>(this, event, /*jump=*/true));
template <class T> class ZYLUI_API SliderCapture_ : public ChangeCapture {
protected:
    SliderCapture_(UI_SliderT<T>* slider, ui::MouseEvent const& press);

    boost::intrusive_ptr<UI_SliderT<T>> GetSlider_() const;

private:
    void RestoreValue_() override;

    std::pair<T, T> const mAtPress;
    bool const mWasUnknown;
    T const mLengthByOwner;
};

// Drags the thumb. Jumping brings it under the pointer first.
template <class T> class ZYLUI_API SliderThumbCapture : public SliderCapture_<T> {
public:
    SliderThumbCapture(UI_SliderT<T>* slider, ui::MouseEvent const& press, bool jump);

    void Begin() override;
    void End() override;
    bool DoMouseEvent(ui::MouseEvent const& event) override;

private:
    std::pair<T, T> mStartValue; // where the thumb was at the press
    bool const mJump;
};

// Goes towards the pointer, page by page, until the thumb is there. Backward is towards the least
// value. With an interval of 0 it goes one page only.
template <class T> class ZYLUI_API SliderPagingCapture : public SliderCapture_<T> {
public:
    SliderPagingCapture(
        UI_SliderT<T>* slider, bool backward, float repeatInterval, ui::MouseEvent const& press);

    void Begin() override;
    void End() override;
    bool DoMouseEvent(ui::MouseEvent const& event) override;
    bool DoTimerNotify(Long32 timerID) override;

private:
    bool HasArrived_() const;

    bool const mBackward;
    float const mRepeatInterval;
    utility::OS_Time mStart;
    PointT<float> mPointer;
    Long32 const mTimerID;
};

extern template class SliderCapture_<float>;
extern template class SliderCapture_<double>;
extern template class SliderThumbCapture<float>;
extern template class SliderThumbCapture<double>;
extern template class SliderPagingCapture<float>;
extern template class SliderPagingCapture<double>;

} // namespace zylui::controls
