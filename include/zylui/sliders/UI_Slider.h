#pragma once

#include "zylui/controls/UI_ColorChangeSupport.h"
#include "zylui/sliders/SliderDirection.h"
#include "zylui/sliders/UI_SliderT.h"

namespace zylui::drawbot {
class Drawbot;
}

namespace zylui::controls {

class DrawSliderParameters;
class DrawSliderThumbParameters;

// Chooses one number from an extent. A new one has neither extent nor value: set both, or no thumb
// shows. A press anywhere on the track brings the thumb there. Owners follow a drag with
// NotifyWhenChangedInteractively(), or get its result with NotifyWhenChanged().
//
// Upright ones have their least value at the top, and the arrow keys go that way. In a fader both
// are turned round:
//
//     boost::intrusive_ptr<UI_Slider> const fader(new UI_Slider(kSliderPointsLeft));
//     fader->SetExtent({-60, 12});
//     fader->AddSliderSegment({0, 12}); // the part of the track, from the top, and the value there
//     fader->AddSliderSegment({1, -60});
//     fader->SetKeyboardAlternateIncrement(true);
//     fader->SetValue(0);
class ZYLUI_API UI_Slider : public UI_SliderT<double>, public UI_ColorChangeSupport {
public:
    explicit UI_Slider(SliderDirection direction, bool hasBorder = false);

    // Across the track
    static float GetRecommendedSize(SliderDirection direction, bool hasBorder);
    static float GetDefaultSize(SliderDirection direction, bool hasBorder)
    {
        return GetRecommendedSize(direction, hasBorder);
    }
    static float GetDefaultDoublePointerSize(SliderDirection direction, bool hasBorder)
    {
        return GetRecommendedSize(direction, hasBorder);
    }

    SliderDirection GetDirection() const { return mDirection; }
    void SetDirection(SliderDirection direction); // makes a new thumb
    bool HasBorder() const { return mHasBorder; }
    bool GetShowTicks() const { return mShowTicks; }
    void SetShowTicks(bool show);

    // The part of the track that is drawn, shorter at each end by that part of the thumb's length
    RectT<float> GetSlideableDrawRect(float insetPercent) const;

    static void DrawSlider(DrawSliderParameters const& params, drawbot::Drawbot* drawbot);
    static void DrawThumb(DrawSliderThumbParameters const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_InvalidateOnMouseOverChange(bool) const override { return !IsDisabled(); }
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const override;

    // UI_SliderT
    RectT<float> GetSlideableRect() const override;

    // AccessibleObject
    bool Acc_GetValue(UTF16String& value) const override;
    bool Acc_PutValue(UTF16String const& value) override;

    virtual double GetValue() const { return GetValueRange().first; }
    virtual void SetValue(double value);

protected:
    friend class DrawSliderParameters;

    // UI_SubView
    RectT<Long32> GetPaintedRect_() const override; // with the ticks, which stand beside the track

    // UI_Node
    bool UI_DisplaysToolTipForChild(ui::UI_Node const*) const override { return true; }

    // UI_SliderT
    float GetMinThumbSize() const override;

private:
    SliderDirection mDirection;
    bool mHasBorder;
    bool mShowTicks = false;
};

} // namespace zylui::controls
