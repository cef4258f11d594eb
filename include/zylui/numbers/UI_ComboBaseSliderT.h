#pragma once

#include "zylui/numbers/UI_ComboBaseSliderInterfaceT.h"
#include "zylui/numbers/UI_HotTextUnitNumber.h"
#include "zylui/numbers/UI_UnitNumberEdit.h"
#include "zylui/sliders/UI_ColorRamp.h"

#include <memory>
#include <optional>
#include <type_traits>

namespace zylui::controls {

class UI_StaticText;

// What keeps to whole numbers
enum SnapWidgetToInt : int {
    kSnapEditBoxToInt = 1,
    kSnapSliderToInt = 2,
    kSnapSliderAndStepsToInt = 3, // of the field
};

// A slider, or a colour ramp, with a field for the same value at its right end and up to three
// small labels below. Its size is that of all of them. Fields may go beyond the extent. Owners hear
// of changes in either as of those of a slider.
//
//     auto const width = new UI_ComboSliderT<0>(kSliderPointsUp); // for its parent to hold
//     width->UI_SetLocalRectF({10, 10, 300, 34});
//     width->ShowEditBox();
//     width->SetUnits(NumberEditUnit_MM);
//     width->SetExtent({0, 500}); // in points, as all values
//     width->SetLeftMiniLabelText(L"Width");
//
// Whole numbers count when the field is made.
template <class Slider, class Field>
class ZYLUI_API UI_ComboBaseSliderT : public Slider, public UI_ComboBaseSliderInterfaceT<Field> {
public:
    explicit UI_ComboBaseSliderT(SliderDirection direction);
    ~UI_ComboBaseSliderT() override;

    double GetIncrement() const { return mEditBox ? mEditBox->GetIncrement() : 0; }
    void SetCustomUnit(CustomNumberEditUnit unit)
    {
        ChangeUnit_([&] { mEditBox->SetCustomUnit(unit); });
    }
    void SetSnapToInt(SnapWidgetToInt which, bool snap);
    void ScaleSliderExtents(double factor); // makes a page of the whole track

    // The size for the slider as the host made it, with the field and the labels. The field has
    // room for its digits and the sample.
    void MeasureSize(orrivan::extents_t& extents, UTF16String const& sample);

    float GetMiniLabelFontSize() const { return mMiniLabelFontSize; }
    void SetMiniLabelFontSize(float size) { mMiniLabelFontSize = size; } // of labels to come

    // How the parts hear of each other
    void SliderChangeNotifier(UI_InteractiveControlChangedMessage* message);
    void EditChangeNotifier(UI_InteractiveControlChangedMessage* message);
    void EditValueChangeNotifier(UI_ControlChangedMessage* message);

    // UI_ComboBaseSliderInterfaceT
    boost::intrusive_ptr<UI_Slider> GetSlider() override { return this; }
    void ShowEditBox() override;
    void SetDecimalPlaces(int places) override { SetInField_(&Field::SetDecimalPlaces, places); }
    void SetDigits(int const& digits) override;
    void SetLeftMiniLabelText(UTF16String const& text) override { SetLabel_(mLeftLabel, text); }
    void SetRightMiniLabelText(UTF16String const& text) override { SetLabel_(mRightLabel, text); }
    void SetCenterMiniLabelText(UTF16String const& text) override { SetLabel_(mCenterLabel, text); }
    void SetFormatFlags(Flags<unsigned short> flags) override
    {
        SetInField_(&Field::SetFormatFlags, flags);
    }
    void SetIncrement(double increment) override { SetInField_(&Field::SetIncrement, increment); }
    void NotifyStateChange(boost::function<void()> function) override
    {
        mStateChangeFunction = function;
    }
    float GetFontSize() const override { return mEditBox ? mEditBox->GetFontSize() : 0; }
    void SetUnits(NumberEditUnit unit) override
    {
        ChangeUnit_([&] { mEditBox->SetUnits(unit); });
    }
    void SetBaseUnits(NumberEditUnit) override { } // it stays the point
    void SetShowUnits(bool show) override
    {
        ChangeUnit_([&] { mEditBox->SetShowUnits(show); });
    }
    void SetEditBoxMinMax(double minimum, double maximum) override;
    void GetEditBoxMinMax(double& minimum, double& maximum) override;
    void SetEditSuffix(UTF16String const& suffix) override;

    // UI_Node
    bool UI_HitTest(PointT<float> const& point) const override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    bool UI_GainKeyboardFocus(ui::FocusChangeReason reason) override;
    void place(orrivan::place_data_t const& placement) override;

    // UI_ControlView
    void SetValueUnknown() override;
    void SetWantsKeyboardFocus(bool wants) override;

    // UI_Slider
    void SetExtent(std::pair<double, double> extent) override;
    RectT<float> GetSlideableRect() const override;
    double GetValue() const override;
    void SetValue(double value) override;

    // AccessibleObject
    bool Acc_GetValue(UTF16String& value) const override
    {
        return mEditBox ? mEditBox->Acc_GetValue(value) : Slider::Acc_GetValue(value);
    }
    bool Acc_PutValue(UTF16String const& value) override
    {
        return mEditBox ? mEditBox->Acc_PutValue(value) : Slider::Acc_PutValue(value);
    }

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;
    void UI_NodeChanged(typename Slider::NodeChange change) override;
    void UI_DisabledStateChanged() override;

    // UI_ControlView
    void SendValueChangedMessage() override; // when the field says the same

private:
    static constexpr bool kHasHotText_ = std::is_same_v<Field, UI_HotTextUnitNumber>;

    double LimitToTrack_(double value) const;
    void SetSliderValue(double value);
    double ReadSlider_(double before) const;
    void ChangeUnit_(std::function<void()> const& change);
    template <class Set, class T> void SetInField_(Set set, T const& value)
    {
        if (mEditBox)
            (mEditBox.get()->*set)(value);
    }

    void SetLabel_(boost::intrusive_ptr<UI_StaticText>& label, UTF16String const& text);
    void MeasureParts_(std::size_t sampleLength);
    PointT<float> GetSliderSize_() const;
    void LayOut_();

    Long32 mEditBoxWidth = 0;
    Long32 mEditBoxHeight = 0;
    PointT<Long32> mSliderSize; // as the host made it
    PointT<Long32> mMeasuredSize;
    PointT<Long32> mMiniLabelsSize; // in a row
    boost::intrusive_ptr<UI_StaticText> mLeftLabel;
    boost::intrusive_ptr<UI_StaticText> mRightLabel;
    boost::intrusive_ptr<UI_StaticText> mCenterLabel;
    float mMiniLabelFontSize = 10;
    int mDigits = 6;
    boost::intrusive_ptr<Field> mEditBox;
    boost::function<void()> mStateChangeFunction;
    UTF16String mEditSuffix;
    int mPlacing = 0;
    std::optional<double> mIncrementBefore; // the steps of whole numbers
    std::unique_ptr<LinkedNumberT<Field>> const mNumber; // once there is a field
};

extern template class UI_ComboBaseSliderT<UI_Slider, UI_UnitNumberEdit>;
extern template class UI_ComboBaseSliderT<UI_ColorRamp, UI_UnitNumberEdit>;
extern template class UI_ComboBaseSliderT<UI_Slider, UI_HotTextUnitNumber>;
extern template class UI_ComboBaseSliderT<UI_ColorRamp, UI_HotTextUnitNumber>;

} // namespace zylui::controls
