#pragma once

#include "zylui/controls/UI_InteractiveControlView.h"
#include "zylui/sliders/SliderDirection.h"

#include <memory>
#include <utility>
#include <vector>

namespace zylui::controls {

class UI_HotTextNumber;
class UI_Slider;
class UI_StaticText;

// A slider with its number beside it and labels at its ends. They lay themselves out.
//
//     mBlur = new UI_SliderHotTextNumber;
//     mBlur->Init(); // makes the parts; nothing works before
//     mBlur->SetDecimalPlaces(1);
//     mBlur->SetExtent({0, 50});
//     mBlur->NotifyWhenChangedInteractively(Callback([this] { Blur(mBlur->GetValue()); }));
//
// The slider goes in increments of the number, and to both of its ends. Typed numbers stay as they
// are. At first the increment is 0.1, of which the number shows whole ones only: set either. An
// upright one becomes a fader as UI_Slider.h says, by segments of GetSlider().
class ZYLUI_API UI_SliderHotTextNumber : public UI_InteractiveControlView {
public:
    explicit UI_SliderHotTextNumber(SliderDirection direction = kSliderPointsUp);
    ~UI_SliderHotTextNumber() override;

    void Init();

    boost::intrusive_ptr<UI_Slider> const& GetSlider() const { return mSlider; }
    boost::intrusive_ptr<UI_HotTextNumber> const& GetHotTextNumber() const
    {
        return mHotTextNumber;
    }
    boost::intrusive_ptr<UI_StaticText> const& GetMinExtentLabel() const { return mMinExtentLabel; }
    boost::intrusive_ptr<UI_StaticText> const& GetMaxExtentLabel() const { return mMaxExtentLabel; }

    double GetValue() const;
    void SetValue(double value);
    std::pair<double, double> GetExtent() const; // of the slider
    void SetExtent(std::pair<double, double> extent);
    int GetDecimalPlaces() const; // -1 before Init()
    void SetDecimalPlaces(int places);

    // Drags end on this value when they come that near, in node units, unless Shift is held.
    void GetSnapToValue(double& value, double& distance) const;
    void SetSnapToValue(double value, double distance);
    bool IsSnappingEnabled() const { return mIsSnapping; }
    void EnableSnapping(bool enable) { SetLook_(enable, mIsSnapping); }

    // Gives the low end of the range more room, where it rises ten times slower than at the high
    // one. The extent of the slider is then from 0 to 1. Frequencies need more than that. Here they
    // go from 20 Hz to 20 kHz, with the same room for each octave:
    //
    //     pitch->SetExtent({20, 20000});
    //     for (int i = 0; i <= 30; ++i)
    //         pitch->GetSlider()->AddSliderSegment({i / 30., 20 * std::pow(10, i / 10.)});
    bool IsLogarithmicScalerSet() const { return mIsLogarithmic; }
    void SetLogarithmicScaler(bool logarithmic);

    SliderDirection GetDirection() const { return mDirection; }
    void SetDirection(SliderDirection direction); // and the slider's usual location for it
    bool IsSliderHorizontal() const { return IsHorizontalSliderDirection(mDirection); }

    // The track begins here, or as far behind as the label at this end needs, and goes as far as
    // there is room.
    PointT<float> const& GetSliderLocation() const { return mSliderLocation; }
    void SetSliderLocation(PointT<float> const& location, bool adjust);
    float GetSliderThickness() const { return mSliderThickness; }
    void SetSliderThickness(float thickness) { SetAndLayOut_(thickness, mSliderThickness); }

    // No longer than another one's track, so that rows line up. A chain has no loops.
    boost::intrusive_ptr<UI_SliderHotTextNumber> GetChainedMasterSlider() const { return mMaster; }
    void SetChainSliderWidthToAnotherSlider(boost::intrusive_ptr<UI_SliderHotTextNumber> master);

    // The label behind the number, such as its unit
    UTF16String const& GetHotTextLabel() const { return mHotTextLabel; }
    void SetHotTextLabel(UTF16String const& label);
    bool GetHotTextVisibility() const { return mIsNumberShown; }
    void SetHotTextVisibility(bool visible);
    bool AreExtentLabelsShown() const { return mAreLabelsShown; }
    void ShowExtentLabels(bool show);
    float GetAppendedPaddingOfMaxExtentLabel() const { return mMaxLabelPadding; }
    void AppendPaddingToMaxExtentLabel(float padding) { SetAndLayOut_(padding, mMaxLabelPadding); }

    // Places of the host's own
    bool GetAllowHotTextManualPlacement() const { return mIsNumberPlacedByHost; }
    void SetAllowHotTextManualPlacement(bool allow) { SetAndLayOut_(allow, mIsNumberPlacedByHost); }
    void SetManualHotTextLocation(PointT<float> const& location)
    {
        SetAndLayOut_(location, mNumberLocation);
    }
    bool GetAllowExtentLabelsManualPlacement() const { return mAreLabelsPlacedByHost; }
    void SetAllowExtentLabelsManualPlacement(bool allow)
    {
        SetAndLayOut_(allow, mAreLabelsPlacedByHost);
    }
    void GetManualExtentLabelsLocations(PointT<float>& min, PointT<float>& max) const;
    void SetManualExtentLabelsLocations(PointT<float> const& min, PointT<float> const& max);

    // The focus is for the slider and the number.
    bool UI_WantsKeyboardFocus() const override { return false; }
    void SetWantsKeyboardFocus(bool wants) override;

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_GainKeyboardFocus(ui::FocusChangeReason reason) override;

    // AccessibleObject
    bool Acc_GetValue(UTF16String& value) const override; // as the number shows it
    bool Acc_PutValue(UTF16String const& value) override;

    // ThemeClient
    void UI_ThemeUpdated(Flags<ULong32> flags) override;

    // UI_ControlView
    void SetValueUnknown() override;

protected:
    virtual void UpdateSize(RectT<float> const& bounds); // lays the parts out

    // UI_SubView
    RectT<Long32> GetPaintedRect_() const override; // with texts that reach out of it

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;
    bool UI_DisplaysToolTipForChild(ui::UI_Node const*) const override { return true; }

private:
    boost::intrusive_ptr<UI_StaticText> MakeLabel_();
    void ResetSliderLocation_() { mSliderLocation = {IsSliderHorizontal() ? 30.f : 0.f, 0}; }
    void LeaveMaster_();
    void UpdateLabels_();
    bool HasMostAtStart_() const; // of the track, by its segments
    boost::intrusive_ptr<UI_StaticText> const& GetStartLabel_() const
    {
        return HasMostAtStart_() ? mMaxExtentLabel : mMinExtentLabel;
    }
    boost::intrusive_ptr<UI_StaticText> const& GetEndLabel_() const
    {
        return HasMostAtStart_() ? mMinExtentLabel : mMaxExtentLabel;
    }
    void LayOut_();
    void LayOutIn_(RectT<float> const& bounds);
    template <class T> void SetAndLayOut_(T const& value, T& member)
    {
        member = value;
        LayOut_();
    }
    float GetNumberWidth_() const;
    RectT<float> GetSliderFrame_(RectT<float> const& bounds, float numberWidth) const;
    void PlaceLabels_(RectT<float> const& slider);
    void PlaceNumber_(
        RectT<float> const& slider, RectT<float> const& bounds, float width, bool isAlone);

    std::pair<double, double> GetRange_() const; // of the number
    double GetSliderValue_(double number) const;
    double GetNumber_(double sliderValue) const;
    float GetThumbPlace_(double sliderValue) const; // along the track
    void MoveSlider_(double number);
    double ReadSlider_(double before) const;
    double RoundToIncrement_(double value, double before, bool isStep) const;

    SliderDirection mDirection;
    boost::intrusive_ptr<UI_Slider> mSlider;
    boost::intrusive_ptr<UI_HotTextNumber> mHotTextNumber;
    boost::intrusive_ptr<UI_StaticText> mMinExtentLabel;
    boost::intrusive_ptr<UI_StaticText> mMaxExtentLabel;
    PointT<float> mSliderLocation;
    float mSliderThickness = 13;
    PointT<float> mNumberLocation;
    bool mIsNumberPlacedByHost = false;
    PointT<float> mMinLabelLocation;
    PointT<float> mMaxLabelLocation;
    bool mAreLabelsPlacedByHost = false;
    UTF16String mHotTextLabel;
    bool mIsNumberShown = false;
    bool mAreLabelsShown = false;
    double mSnapToValue = 0;
    double mSnapDistance = 5;
    bool mIsSnapping = false;
    boost::intrusive_ptr<UI_SliderHotTextNumber> mMaster;
    std::vector<UI_SliderHotTextNumber*> mFollowers; // whose master this is
    float mMaxLabelPadding = 0;
    bool mIsLogarithmic = false;
    bool mIsLaidOut = false;
    std::unique_ptr<LinkedNumberT<UI_HotTextNumber>> const mNumber;
    Connections mHeard;
};

} // namespace zylui::controls
