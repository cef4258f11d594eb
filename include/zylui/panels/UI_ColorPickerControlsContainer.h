#pragma once

#include "zylui/containers/UI_ControlsContainer.h"
#include "zylui/panels/ColorPickerCaptures.h"
#include "zylui/panels/ColorPickerChipView.h"

#include <map>

namespace zylui::controls {
class UI_TextEdit;
} // namespace zylui::controls

namespace zylui::sharedui {

// A panel to pick a colour in: a square and a slider, a chip that shows it over the one from
// before, and entries for each channel and for its hexadecimal digits.
//
//     boost::intrusive_ptr<UI_ColorPickerControlsContainer> const picker(
//         new UI_ColorPickerControlsContainer(
//             color, kColorPickerHue, /*pixelScale=*/255, /*hdrSupported=*/false,
//             /*customControl=*/false));
//     picker->InstallColorChangedFunction(changed); // ... picker->GetConstModel().GetColorRGB()
//
// The full panel takes 388 by 272 units. A compact one, for customControl, takes 274 by 183 and has
// neither modes nor hue, saturation and brightness.
//
// A colour that is no number, a scale that is not above 0 and an unknown mode change nothing.
class ZYLUI_API UI_ColorPickerControlsContainer : public controls::UI_ControlsContainer {
public:
    using ColorChangedFunction = boost::shared_ptr<boost::function<void()>>;

    // The scale is what the full value of red, green or blue shows as. High dynamic range allows
    // more than that.
    UI_ColorPickerControlsContainer(drawbot::ColorRGBA const& initialColor,
        OrrivanColorPickerMode mode, double pixelScale, bool hdrSupported, bool customControl);

    void InstallColorChangedFunction(ColorChangedFunction function)
    {
        mColorChangedFunctions.Add(function);
    }
    void NotifyColorChanged() const { mColorChangedFunctions.Call(); }

    // Adapt what the views show to the screen
    void InstallSquareAndSliderColorManageFunction(
        ColorPickerGradientView::ColorManageFunction function);
    void InstallChipColorManageFunction(ColorPickerChipView::ColorManageFunction function)
    {
        mChipView->InstallColorManageFunction(function);
    }

    // Takes over what differs in the changed copy of the model, and tells of a new colour. Of
    // several differences only the first counts: the mode, hue to brightness, red to blue, the
    // points in the square, the slider and the chip, the digits, the scale.
    ColorPickerModel const& GetConstModel() const { return mModel; }
    void ModelUpdate(ColorPickerModel* proposed);

    void SetColor(drawbot::ColorRGBA const& color); // tells nobody
    void SetInitColor(drawbot::ColorRGBA const& color); // also what the chip brings back

    // Whether red, green and blue are plain text fields. That is decided when the panel is made.
    bool IsCustomControl() const { return mIsCustomControl; }
    void SetIsCustomControl(bool isCustomControl) { mIsCustomControl = isCustomControl; }

private:
    friend class ColorPickerCapture_;
    friend class ColorPickerChipView;
    friend class ColorPickerGradientView;

    using ReadEntry_ = boost::function<void()>; // reads the entry that it was made for

    // Building
    template <class Control>
    boost::intrusive_ptr<Control> Add_(
        UI_Container& parent, Control* control, char const* id, RectT<float> const& frame);
    void InitializeView();
    void CreateCustomUIControls();
    void InitHotTextNumber(int channel, float y);
    void InitHexEntry_(RectT<float> const& frame);
    void AddLabel_(RectT<float> const& frame, UTF16String const& text);
    void Follow_(controls::UI_InteractiveControlView& entry, ReadEntry_ const& read);

    // What people do in the entries
    void EntryChanged_(
        controls::UI_InteractiveControlChangedMessage* message, ReadEntry_ const& read);
    void AcceptChannel_(int channel, double shown);
    void AcceptTypedChannel_(int channel, UTF16String const& text);
    void AcceptDigits_(controls::UI_TextEdit& entry);
    bool AcceptFromHost_(drawbot::ColorRGBA const& color); // by the rule of Draft

    // What people pick in the views. Another click at the same place picks again.
    using SetPoint_ = void (UI_ColorPickerControlsContainer::*)(PointT<float> const& point);
    void Pick_(SetPoint_ set, PointT<float> const& point);

    // What a change of the model brings with it
    template <class Function> void ChangeModel_(Function const& change);
    void ApplyDifference_(ColorPickerModel const& proposed);
    void SetMode(OrrivanColorPickerMode mode);
    void SetSquareViewCoords(PointT<float> const& point);
    void SetSliderViewCoords(PointT<float> const& point);
    void SetChipViewCoords(PointT<float> const& point);
    void SetHexString(UTF16String const& text);
    void SetPixelScale(double scale);
    void RestoreColor_(ColorPickerModel const& before);
    void UpdateOtherForm_(int changedChannel);
    void ShowColor_(int changedChannel);

    // The entries. The one that people change is left to them.
    template <class Control> Control* GetEntry_(char const* id);
    void UpdateEntries_();
    double GetEntryScale_(int channel) const;
    double GetShownValue_(int channel) const;
    bool HoldsChannel_(int channel, double entered) const;

    boost::intrusive_ptr<ColorPickerSquareView> mSquareView;
    boost::intrusive_ptr<ColorPickerSliderView> mSliderView;
    boost::intrusive_ptr<ColorPickerChipView> mChipView;
    ColorPickerModel mModel;
    bool const mIsHDRSupported;
    zylcore::utility::SharedFunctions<ColorChangedFunction> mColorChangedFunctions;
    bool mIsCustomControl;
    Connections mHeard;
    std::map<controls::UI_InteractiveControlView*, controls::Draft<ColorPickerModel>>
        mDrafts; // of the entries in which people type
};

} // namespace zylui::sharedui
