#pragma once

#include "zylui/sliders/RulerBase.h"

namespace zylui::utility {

// Numbers at even distances, in steps of 1, 2 or 5 times a power of ten
class ZYLUI_API LinearRuler : public RulerBase {
public:
    enum Style_ : ULong32 {
        kDozenSteps = 1, // steps of 1, 3 or 6 times a power of twelve
        kWholeSteps = 2, // none below 1
    };

    Flags<ULong32> GetStyle() const { return mStyle; }
    void SetStyle(Flags<ULong32> style) { mStyle = style; }

    void Draw(drawbot::Drawbot* drawbot, RectT<Long32> const& rect) override;

protected:
    // The first numbered value, one step before the range, and the step. False when none fits.
    bool GetSpacing(drawbot::Drawbot* drawbot, double largest, double& start, double& step,
        int& minorCount, int& precision) const;

    // Moves a step to one that reads well, which has that many minor intervals.
    virtual void QuantizeStep(double& step, int& precision, int& minorCount) const;
    virtual double AdjustMinorStep(double step) const { return step; }
    virtual double GetNextValue(double value, double step) const { return value + step; }

    // The walk begins and ends a step outside the range, for numbers that show in part.
    virtual bool HasPlaceFor_(double /*value*/) const { return true; }

private:
    void QueueScale_(drawbot::Drawbot* drawbot, RectT<Long32> const& rect);

    Flags<ULong32> mStyle;
};

} // namespace zylui::utility
