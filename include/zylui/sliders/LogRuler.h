#pragma once

#include "zylcore/scales/LogTranslator.h"
#include "zylui/sliders/LinearRuler.h"

namespace zylui::utility {

// Numbers in even ratios, or in even steps where the range is narrower than the ratio of two. A
// range from 0 begins at a 1,024th of its maximum; one that changes sign is that of a linear ruler.
class ZYLUI_API LogRuler : public LinearRuler {
public:
    double GetLogStep() const { return mLogStep; }
    void SetLogStep(double step) { mLogStep = step > 1 ? step : 2; } // between two numbers
    double GetLogSeed() const { return mLogSeed; }
    void SetLogSeed(double seed); // one of the numbers; has to be above 0

    int GetPixelFromValue(double value) const override;
    double GetValueFromPixel(int pixel) const override;
    void Draw(drawbot::Drawbot* drawbot, RectT<Long32> const& rect) override;

protected:
    int AutoPrecision(double value) const;
    int GetMinorTickCount(bool decreasing); // moves the seed to the beginning of the range
    virtual bool GetLogSpacing(drawbot::Drawbot* drawbot, double& step, int& minorCount);

    // LinearRuler. All that lies outside has the pixel of an end.
    bool HasPlaceFor_(double value) const override;

private:
    bool IsLogarithmic_() const;
    bool HasRoomForRatio_() const;
    zylcore::utility::LogTranslator<double> GetTranslator_() const;
    double GetLogMinimum_() const;
    double GetLogMaximum_() const;
    PointT<Long32> MeasureNumber_(drawbot::Drawbot* drawbot, double value);
    bool IsBehind_(double value, double step) const;
    void QueueNumber_(
        drawbot::Drawbot* drawbot, RectT<Long32> const& rect, double value, bool isMajor);

    double mLogStep = 10;
    double mGivenSeed = 1;
    double mLogSeed = 1; // moved to where the last drawing began
};

} // namespace zylui::utility
