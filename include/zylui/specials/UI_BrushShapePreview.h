#pragma once

#include "zylui/controls/UI_ColorChangeSupport.h"
#include "zylui/controls/UI_ControlView.h"

namespace zylui::controls {

// The tip of an elliptic brush, with the variations that it may have on both sides of it. What does
// not fit is shown at half its size, at a quarter and so on.
//
// Angles are in degrees, counterclockwise from the right, the roundness is in percent.
class ZYLUI_API UI_BrushShapePreview : public UI_ControlView, public UI_ColorChangeSupport {
public:
    using ScaleChangedFunction = boost::shared_ptr<boost::function<void(double)>>;

    UI_BrushShapePreview(double angle, double roundness, double diameter, double angleVariation,
        double roundnessVariation, double diameterVariation, bool showVariation);

    void SetAngle(double degrees) { SetLook_(degrees, mAngle); }
    void SetRoundness(double percent) { SetLook_(percent, mRoundness); }
    void SetDiameter(double diameter) { SetLook_(diameter, mDiameter); }
    void SetAngleVariation(double degrees) { SetLook_(degrees, mAngleVariation); }
    void SetRoundnessVariation(double percent) { SetLook_(percent, mRoundnessVariation); }
    void SetDiameterVariation(double diameter) { SetLook_(diameter, mDiameterVariation); }
    void SetShowVariation(bool show) { SetLook_(show, mShowVariation); }
    void SetShowBorder(bool show) { SetLook_(show, mShowBorder); }

    double GetScale() const { return mScale; } // of the last paint
    void SetScaleChangedNotifyFunction(ScaleChangedFunction const& function); // at each paint

protected:
    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

    virtual void DrawShape(double x, double y, double roundness, double angle, double diameter,
        double scale, drawbot::ColorRGBA const& color, drawbot::Drawbot* drawbot) const;
    virtual double ComputeScale(double needed, PointT<float> const& available) const;

private:
    double mAngle;
    double mRoundness;
    double mDiameter;
    double mAngleVariation;
    double mRoundnessVariation;
    double mDiameterVariation;
    mutable double mScale = 1;
    bool mShowVariation;
    bool mShowBorder = true;
    ScaleChangedFunction mScaleChanged;
};

} // namespace zylui::controls
