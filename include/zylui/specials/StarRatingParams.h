#pragma once

#include "zylui/controls/DrawParameters.h"

namespace zylui::controls {

class UI_StarRating;

// What a row of stars is painted from
class ZYLUI_API StarRatingParams : public DrawParameters {
public:
    StarRatingParams() = default;
    explicit StarRatingParams(UI_StarRating const* control);

    void SetDefaults() { mStars = {}; }

    unsigned long long GetNumberStars() const { return mStars.numberStars; }
    void SetNumberStars(unsigned long long count) { mStars.numberStars = count; }
    unsigned long long GetNumberPoints() const { return mStars.numberPoints; }
    void SetNumberPoints(unsigned long long count) { mStars.numberPoints = count; }
    float GetHorizontalGap() const { return mStars.horizontalGap; }
    void SetHorizontalGap(float gap) { mStars.horizontalGap = gap; }
    float GetRadius() const { return mStars.radius; }
    void SetRadius(float radius) { mStars.radius = radius; }
    float GetInnerRadius() const { return mStars.innerRadius; }
    void SetInnerRadius(float radius) { mStars.innerRadius = radius; }
    float GetAngle() const { return mStars.angle; }
    void SetAngle(float degrees) { mStars.angle = degrees; }
    double GetValue() const { return mStars.value; }
    void SetValue(double value) { mStars.value = value; }

    float GetRatingWidth() const; // of the stars and half of the gap after the last one

private:
    struct Stars_ {
        unsigned long long numberStars = 5;
        unsigned long long numberPoints = 5;
        float horizontalGap = 7;
        float radius = 0;
        float innerRadius = 0;
        float angle = 54;
        double value = 0;
    };

    Stars_ mStars;
};

} // namespace zylui::controls
