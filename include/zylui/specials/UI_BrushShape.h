#pragma once

#include "zylui/controls/ChangeCapture.h"
#include "zylui/controls/UI_ColorChangeSupport.h"
#include "zylui/controls/UI_InteractiveControlView.h"

namespace zylui::controls {

// The shape of an elliptic brush: the angle of its long axis, and its roundness, the short axis in
// percent of the long one. People turn its arrow and drag the handles of the short axis; with the
// focus, the keys to the sides do the one and those up and down the other. Shift takes steps of 15
// degrees and 10 percent. Disabled it is blank.
//
// Owners hear of changes as of those of a slider. A press beside the handles is a whole one of the
// angle, and the drag that follows another one.
class ZYLUI_API UI_BrushShape : public UI_InteractiveControlView, public UI_ColorChangeSupport {
public:
    UI_BrushShape();

    void Init() { } // the shape follows the size of the control by itself; hosts still call it

    // Degrees from -180 to 180, counterclockwise from the right, and percent. The setters answer
    // whether anything changed.
    double GetAngle() const { return mAngle.number; }
    bool SetAngle(double degrees);
    double GetRoundness() const { return mRoundness.number; }
    bool SetRoundness(double percent);

    // An unknown angle is 0 and an unknown roundness 100, with a question mark.
    double IsAngleknown() const { return mAngle.isKnown ? 1 : 0; }
    void SetAngleUnknown() { ChangeBrushShapeProperty({0, false}, mAngle); }
    bool IsRoundnessKnown() const { return mRoundness.isKnown; }
    void SetRoundnessUnknown() { ChangeBrushShapeProperty({100, false}, mRoundness); }

    PointT<float> GetCenter() const { return RectT<float>({0, 0}, GetUsedSize_()).GetCenter(); }
    double GetRadius() const { return GetDiameter_() * 5 / 16; } // half of the long axis

    bool GetShowBorder() const { return mShowBorder; }
    void SetShowBorder(bool show) { SetLook_(show, mShowBorder); }

    // AccessibleObject
    bool Acc_GetValue(UTF16String& value) const override;

protected:
    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

private:
    friend class BrushShapeCapture;

    struct Value_ {
        double number;
        bool isKnown;
    };

    bool ChangeBrushShapeProperty(Value_ const& value, Value_& member);
    bool TurnTo_(ui::MouseEvent const& event);
    void MoveHandleTo_(ui::MouseEvent const& event);
    PointT<float> GetUsedSize_() const;
    double GetDiameter_() const; // of the square that the shape takes up
    double GetShortAxis_() const; // half of it, in eighths of a unit
    bool IsOnHandle_(PointT<float> const& point) const;

    Value_ mAngle{0, true};
    Value_ mRoundness{100, true};
    bool mShowBorder = false;
};

// A drag of the arrow, or of a handle, which changes the roundness
class ZYLUI_API BrushShapeCapture : public ChangeCapture {
public:
    BrushShapeCapture(UI_BrushShape* shape, ui::MouseEvent const& press, bool changesRoundness);

    virtual boost::intrusive_ptr<UI_BrushShape> GetBrushShape() const;

    void Begin() override;
    bool DoMouseEvent(ui::MouseEvent const& event) override;

private:
    void RestoreValue_() override;

    bool const mChangesRoundness;
    UI_BrushShape::Value_ const mAngle; // at the press
    UI_BrushShape::Value_ const mRoundness;
};

} // namespace zylui::controls
