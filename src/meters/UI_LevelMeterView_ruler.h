#pragma once

#include "zylui/meters/UI_LevelMeterView.h"

#include <cmath>

namespace zylui::controls {

// Its numbers stand where the bars of their levels end, also on a scale that is bent like a
// fader's.
class UI_LevelMeterView::Ruler_ : public utility::LinearRuler {
public:
    using FaderTranslator = zylcore::utility::FaderTranslator<double>;

    // The zero is the level that the ruler calls 0.
    void SetFader(boost::intrusive_ptr<FaderTranslator> translator, double zero)
    {
        mTranslator = translator;
        mZero = zero;
    }

    // RulerBase
    int GetPixelFromValue(double value) const override
    {
        constexpr double kTolerance = 1e-6;

        double const decibels = value + mZero;
        double const position = mTranslator ? mTranslator->GetNormalizedValue(decibels) : 0;
        bool const isOnFader = mTranslator // which ends somewhere
            && std::abs(mTranslator->GetDecibelValue(position) - decibels) < kTolerance;
        if (!isOnFader)
            return LinearRuler::GetPixelFromValue(value);
        return GetPixel1() + static_cast<int>(Turn(position) * GetSpan_());
    }
    double GetValueFromPixel(int pixel) const override
    {
        if (!mTranslator || GetSpan_() == 0)
            return LinearRuler::GetValueFromPixel(pixel);
        return mTranslator->GetDecibelValue(Turn((pixel - GetPixel1()) / GetSpan_())) - mZero;
    }

private:
    double Turn(double position) const { return IsVertical() ? 1 - position : position; }

    boost::intrusive_ptr<FaderTranslator> mTranslator;
    double mZero = 0;
};

} // namespace zylui::controls
