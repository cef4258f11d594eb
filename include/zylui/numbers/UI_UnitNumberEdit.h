#pragma once

#include "zylui/numbers/UI_UnitNumberBaseT.h"

namespace zylui::controls {

class UI_PopupSlider;
class UI_Slider;

// A number field with a unit. It takes "1in + 6pt" or "50%", beeps at what it had to correct, and
// may have a stepper on its left and a list of values or a slider on its right. For a unit that it
// does not know, a UI_NumberEdit has SetInlineUnit().
class ZYLUI_API UI_UnitNumberEdit : public UI_UnitNumberBaseT<UI_NumberEdit> {
public:
    explicit UI_UnitNumberEdit(Flags<ULong32> children = Flags<ULong32>()); // UnitNumberChild
    explicit UI_UnitNumberEdit(UI_NumberData const& data,
        Flags<ULong32> children = Flags<ULong32>(), // UnitNumberChild
        Flags<ULong32> editFlags = Flags<ULong32>()); // EditTextFlag
    ~UI_UnitNumberEdit() override;

    static Long32 SliderButtonWidth() { return 18; }
    void ConstructTypeSpecefic(); // gives the children their places, at the start

    // In points, or null. It gets the limits and the value each time that it opens, which it only
    // does between two limits.
    boost::intrusive_ptr<UI_Slider> GetPopupSlider() const;
    void BeforePoppingSlider(); // without one there is nothing to do

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DisplaysToolTipForChild(ui::UI_Node const*) const override { return true; }
    void UI_LoseKeyboardFocus() override;

    // UI_NumberEdit
    void SetMinMaxValue(double minimum, double maximum, double value) override; // in points

    // UI_UnitNumberBaseT
    void SetSnapToInteger(bool snap) override;
    void SetIncrement(double increment) override;

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

    // UI_NumberEdit
    void UpdateStringFromValue(bool sendTextChange, bool force) override;
    bool AcceptTypedText(UTF16String const& text, bool atEnd) override;

    // UI_UnitNumberBaseT
    void DisplayUnitsChanged() override { RewriteTexts_(); }

private:
    UTF16String GetText() override;
    bool SetText(UTF16String const& text) override;
    bool IsExpression_(UTF16String text) const;
    void MakeSlider_();
    void OnSliderChange(UI_InteractiveControlChangedMessage* message);
    void OnSliderResult_();
    bool FollowSlider_(); // whether that is a new value

    boost::intrusive_ptr<UI_PopupSlider> mSlider;
    std::pair<double, double> mSliderSteps; // that it got from here; those of its owner stay
    Connections mHeard;
};

} // namespace zylui::controls
