#pragma once

#include "zylui/controls/ChangeCapture.h"

#include <cmath>

namespace zylui::controls {

// A press on a number. Four units from there it becomes a drag, of so many steps for each unit to
// the right and up. The wheel steps, too.
class ScrubCapture : public ChangeCapture {
public:
    struct Steps {
        double right, up, notch;
    };
    ScrubCapture(UI_InteractiveControlView* control, ui::MouseEvent const& press, Steps steps)
        : ChangeCapture(control, press)
        , mSteps(steps)
    {
        SetEndsInPlace_(false); // it may still become a click
    }

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        constexpr float kThreshold = 4;

        bool const isWheel = event.IsAction(ui::PointerEvent::kActionWheel);
        if (!isWheel && !event.IsAction(ui::PointerEvent::kActionMove))
            return false;
        PointT<float> const way = event.GetPosition() - GetInitialMouseEvent().GetPosition();
        mHasScrubbed = mHasScrubbed || isWheel || std::abs(way.x - way.y) >= kThreshold;
        double const steps = isWheel
            ? event.GetMouseWheelDelta() * mSteps.notch
            : CountSteps(event.GetPosition() - GetPreviousMouseEvent().GetPosition());
        if (mHasScrubbed && steps != 0) {
            SetEndsInPlace_(true);
            Scrub(steps, event);
        }
        return true;
    }

protected:
    bool HasScrubbed() const { return mHasScrubbed; }
    double CountSteps(PointT<float> const& way) const
    {
        return way.x * mSteps.right - way.y * mSteps.up;
    }

    // Whole steps; the rest of a slow drag waits for the next move.
    double PopWholeSteps(double steps)
    {
        double const whole = std::trunc(mRest + steps);
        mRest += steps - whole;
        return whole;
    }

private:
    virtual void Scrub(double steps, ui::MouseEvent const& event) = 0;

    Steps const mSteps;
    bool mHasScrubbed = false;
    double mRest = 0;
};

} // namespace zylui::controls
