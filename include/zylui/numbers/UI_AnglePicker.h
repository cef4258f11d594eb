#pragma once

#include "zylui/controls/UI_Button.h"

#include <algorithm>
#include <limits>
#include <memory>

namespace zylui::controls {

class UI_ControlChangedMessage;
class UI_StaticText;
class UI_UnitNumberEdit;

// A dial for an angle in degrees. People press where it is to point, drag around it, or step it
// with the arrow keys and the wheel.
//
// Owners hear of new values as of those of a slider, not of presses. One that they set beyond the
// limits is told to them, too.
//
// Values grow clockwise from the top unless it is set otherwise. They are not wrapped at 360.
//
// With a field beside it, the dial itself gives whole degrees, also by its keys, and fractions are
// typed.
class ZYLUI_API UI_AnglePicker : public UI_Button {
public:
    static constexpr float kRecommendedSize = 15;

    UI_AnglePicker();
    ~UI_AnglePicker() override;

    double GetValue() const { return mValue; }
    void SetValueRange(double minimum, double maximum);

    // Where 0 is, counterclockwise from the right, and whether values grow that way, too
    void SetOrigin(double degrees);
    void SetRotationDirection(bool counterclockwise);

    // The steps of the arrow keys: plain ones, and those that Shift and Control choose in their
    // place
    double GetIncrement() const { return mIncrement; }
    void SetIncrement(double increment) { mIncrement = increment; }
    double GetShiftModifierIncrement() const { return mShiftModifierIncrement; }
    void SetShiftModifierIncrement(double increment) { mShiftModifierIncrement = increment; }
    double GetCmdModifierIncrement() const { return mCmdModifierIncrement; }
    void SetCmdModifierIncrement(double increment) { mCmdModifierIncrement = increment; }
    bool GetIsShiftModifierAFactor() const { return mIsShiftModifierAFactor; }
    void SetIsShiftModifierAFactor(bool factor) { mIsShiftModifierAFactor = factor; }
    bool GetIsCmdModifierAFactor() const { return mIsCmdModifierAFactor; }
    void SetIsCmdModifierAFactor(bool factor) { mIsCmdModifierAFactor = factor; }

    // Whether the arrow keys and the wheel change the value
    bool GetAllowIncAdjustments() const { return mAllowIncAdjustments; }
    void SetAllowIncAdjustments(bool allow) { mAllowIncAdjustments = allow; }

    // A field at the right end, which takes its room from the dial. The degree sign stands in it,
    // or behind it if asked for; other values than angles take a UI_HotTextNumber beside the dial.
    // Hosts with a layout of their own measure and place the field; else it follows by itself.
    void ShowEditBox(bool withDegreeLabel);
    void Measure(int& width); // adds that room
    void PostPlace();

    bool IsCaptured(boost::intrusive_ptr<ui::InputCapture> capture) const; // dragged by it

    // The angle is clockwise from the right.
    static void Draw(Flags<ULong32> state, bool valueUnknown, double angle, bool defaultAppearance,
        float strokeWidth, RectT<float> const& bounds, PointT<float> const& contentOffset,
        drawbot::Drawbot* drawbot, ColorChangeMap const* colorChangeMap);

    // UI_Node
    bool UI_HitTest(PointT<float> const& point) const override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    bool UI_GainKeyboardFocus(ui::FocusChangeReason reason) override;
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const override;

    // UI_Button. A dial cannot be pressed, nor by a space that people type into its field.
    void PerformAction(bool, Flags<unsigned char>, bool) override { }
    bool Acc_GetDefaultActionDescription(UTF16String&) const override { return false; }
    bool Acc_DoDefaultAction() override { return false; }

    // AccessibleObject. A label names it.
    bool Acc_ProvidesNameForSelf() const override { return false; }
    bool Acc_GetName(UTF16String& name) const override
    {
        return UI_InteractiveControlView::Acc_GetName(name);
    }
    bool Acc_GetValue(UTF16String& value) const override;
    bool Acc_PutValue(UTF16String const& value) override;

    // UI_ControlView
    void SetValueUnknown() override;

    // Owners hear of a value of their own only when it is moved into the range. Not-a-number makes
    // it unknown.
    virtual void SetValue(double value);

protected:
    // A press or a step of a drag. The points are those of the pointer now, before and at the
    // press, the value is the one from before the press.
    virtual void DoScrub(PointT<float> const& current, PointT<float> const& previous,
        PointT<float> const& initial, double initialValue, Flags<unsigned char> modifiers);

    void TurnTo_(double value); // by people, as far as the limits allow, with SetValue()

    // What the dial tells, and a field tells it. Subclasses may have a field elsewhere.
    void AngleChangeNotifier(UI_InteractiveControlChangedMessage* message);
    void EditValueChangeNotifier(UI_InteractiveControlChangedMessage* message);
    void EditChangeNotifier(UI_ControlChangedMessage* message); // its results

    // The field keeps to the same limits as the dial.
    virtual std::pair<double, double> GetLimits_() const { return {mMinValue, mMaxValue}; }
    void LimitEditBox_();

    RectT<float> GetDialRect_() const; // what the field leaves
    Flags<ULong32> GetDialState_() const; // to be painted
    double GetStep_(Flags<unsigned char> modifiers) const;
    bool StepByKey_(ui::KeyboardEvent const& event); // whether it was an arrow
    void SetScrubOnPress_(bool scrub) { mScrubOnPress = scrub; }

    // UI_ControlView
    void SendValueChangedMessage() override; // when the field says the same

    // UI_Button
    bool HandleControlActivateViaKeyboard(ui::KeyboardEvent const&) override { return false; }

    // UI_Node
    void UI_NodeChanged(NodeChange change) override;

private:
    friend class AngleCapture;
    class Field_;

    double Limit_(double value) const { return std::max(mMinValue, std::min(value, mMaxValue)); }
    void StepBy_(double degrees, Flags<unsigned char> modifiers);
    void FollowField_(double number);
    void PlaceField_(bool isAsked);

    double mValue = 0;
    bool mScrubOnPress = true;
    double mIncrement = 1;
    double mShiftModifierIncrement = 10;
    double mCmdModifierIncrement = 0.3;
    bool mIsShiftModifierAFactor = true;
    bool mIsCmdModifierAFactor = true;
    bool mAllowIncAdjustments = true;
    double mMinValue = std::numeric_limits<double>::lowest();
    double mMaxValue = std::numeric_limits<double>::max();
    bool mIsCounterclockwise = false;
    double mOrigin = 90;
    int mTelling = 0; // above 0 while owners hear of a value that was moved
    int mSetting = 0; // above 0 in SetValue()

    boost::intrusive_ptr<UI_UnitNumberEdit> mEditBox;
    boost::intrusive_ptr<UI_StaticText> mDegreeLabel;
    float mEditAreaWidth = 0;
    RectT<float> mEditBoxPlace; // that it got from here; one of its owner's stays
    std::unique_ptr<LinkedNumberT<UI_UnitNumberEdit>> const mNumber; // once there is a field
};

} // namespace zylui::controls
