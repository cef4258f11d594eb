#pragma once

#include "zylui/controls/UI_InteractiveControlView.h"

namespace zylui::drawbot {
class PathP;
}

namespace zylui::controls {

class StarRatingParams;

// A rating as a row of stars. A click on a star gives that many, a second one takes them all back;
// with the focus, the arrow keys and digits do as well. NotifyWhenChanged() gets a
// UI_ControlChangedMessage for each new rating. Unknown, all stars are empty.
class ZYLUI_API UI_StarRating : public UI_InteractiveControlView {
public:
    UI_StarRating();

    // From 0 to the number of stars; others are refused. The owner hears of his own changes, too:
    // when he shows another record, he notes first which one that is.
    double GetValue() const { return mValue; }
    void SetValue(double value);

    unsigned long long GetNumberStars() const { return mNumberStars; }
    void SetNumberStars(unsigned long long count); // at most 24
    unsigned long long GetNumberPoints() const { return mNumberPoints; }
    void SetNumberPoints(unsigned long long count); // of each star, from 2 to 24
    float GetHorizontalGap() const { return mHorizontalGap; }
    void SetHorizontalGap(float gap);
    float GetAngle() const { return mAngle; } // of the first point, clockwise from the right
    void SetAngle(float degrees);

    // Stars are as high as the control.
    float GetRadius() const { return std::max(0.f, UI_GetLocalRectF(false).Height() - 2) / 2; }
    float GetInnerRadius() const { return GetRadius() / 2; }

    static void Draw(StarRatingParams const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

    // AccessibleObject
    bool Acc_GetValue(UTF16String& value) const override;
    bool Acc_PutValue(UTF16String const& value) override;

private:
    static void CreateStarPath(PointT<float> const& center, float radius, float innerRadius,
        unsigned long long points, float angle, drawbot::PathP& path);

    double mValue = 0;
    unsigned long long mNumberStars = 5;
    unsigned long long mNumberPoints = 5;
    float mHorizontalGap = 7;
    float mAngle = 54;
};

} // namespace zylui::controls
