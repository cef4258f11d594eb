#pragma once

#include "zylui/controls/DrawParameters.h"

namespace zylui::controls {

class UI_StarRating;

// What a row of stars is painted from
class ZYLUI_API StarRatingParams : public DrawParameters {
public:
    StarRatingParams() = default;
    explicit StarRatingParams(UI_StarRating const* control);

    void SetDefaults() { *this = StarRatingParams(); }

    unsigned long long GetNumberStars() const { return mNumberStars; }
    void SetNumberStars(unsigned long long count) { mNumberStars = count; }
    unsigned long long GetNumberPoints() const { return mNumberPoints; }
    void SetNumberPoints(unsigned long long count) { mNumberPoints = count; }
    float GetHorizontalGap() const { return mHorizontalGap; }
    void SetHorizontalGap(float gap) { mHorizontalGap = gap; }
    float GetRadius() const { return mRadius; }
    void SetRadius(float radius) { mRadius = radius; }
    float GetInnerRadius() const { return mInnerRadius; }
    void SetInnerRadius(float radius) { mInnerRadius = radius; }
    float GetAngle() const { return mAngle; }
    void SetAngle(float degrees) { mAngle = degrees; }
    double GetValue() const { return mValue; }
    void SetValue(double value) { mValue = value; }

    float GetRatingWidth() const; // of the stars and half of the gap after the last one

private:
    unsigned long long mNumberStars = 5;
    unsigned long long mNumberPoints = 5;
    float mHorizontalGap = 7;
    float mRadius = 0;
    float mInnerRadius = 0;
    float mAngle = 54;
    double mValue = 0;
};

} // namespace zylui::controls
