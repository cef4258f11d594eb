#pragma once

#include "zylui/numbers/UI_AnglePicker.h"

#include <algorithm>

namespace zylui::controls {

// A rotary knob for an angle in degrees, clockwise from the top. Drags to the right and up turn it
// on, whatever it points at. It turns between its two bounds, which are both 0 at first. It tells
// of its value as a UI_AnglePicker does.
class ZYLUI_API UI_Knob : public UI_AnglePicker {
public:
    UI_Knob();

    // In either order. New bounds hold from the next value on.
    double GetMinValue() const { return mMinValue; }
    void SetMinValue(double value);
    double GetMaxValue() const { return mMaxValue; }
    void SetMaxValue(double value);

    static void Draw(Flags<ULong32> state, bool valueUnknown, double value, bool defaultAppearance,
        float strokeWidth, RectT<float> const& bounds, PointT<float> const& contentOffset,
        drawbot::Drawbot* drawbot, ColorChangeMap const* colorChangeMap, bool drawIndicator);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoCursor(
        ui::UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

    // UI_AnglePicker
    void SetValue(double value) override;

protected:
    // UI_AnglePicker
    void DoScrub(PointT<float> const& current, PointT<float> const& previous,
        PointT<float> const& initial, double initialValue, Flags<unsigned char> modifiers) override;
    std::pair<double, double> GetLimits_() const override
    {
        return std::minmax(mMinValue, mMaxValue);
    }

private:
    double mMinValue = 0;
    double mMaxValue = 0;
};

} // namespace zylui::controls
