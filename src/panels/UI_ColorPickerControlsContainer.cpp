#include "zylui/panels/UI_ColorPickerControlsContainer.h"

#include "ColorChannels.h"
#include "controls/ColorDigits.h"
#include "ui/AddShown.h"
#include "zylcore/numbers/Numbers.h"
#include "zylcore/text/Text.h"
#include "zylui/controls/ChangeCapture.h"
#include "zylui/controls/UI_RadioGroup.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/drawbot/HSBColor.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/utility/StringUtils.h"

#include <algorithm>
#include <cmath>
#include <cwchar>
#include <utility>

namespace zylui::sharedui {

using controls::Draft;
using controls::SetBy;
using controls::UI_HotTextNumber;
using controls::UI_InteractiveControlChangedMessage;
using controls::UI_RadioGroup;
using controls::UI_StaticText;
using controls::UI_TextEdit;
using drawbot::ColorRGBA;
using zylcore::geom::RoundToInt;
using zylcore::utility::HoldIfCounted;

namespace {

bool IsUsable(ColorRGBA const& color)
{
    return std::isfinite(color.GetRed()) && std::isfinite(color.GetGreen())
        && std::isfinite(color.GetBlue());
}

bool IsUsable(PointT<float> const& point)
{
    return std::isfinite(point.x) && std::isfinite(point.y);
}

bool IsUsable(ColorPickerModel const& model)
{
    return IsColorPickerMode(model.GetMode()) && std::isfinite(model.GetPixScale())
        && model.GetPixScale() > 0 && IsUsable(model.GetSquareViewCoords())
        && IsUsable(model.GetSliderViewCoords()) && IsUsable(model.GetChipViewCoords())
        && std::all_of(std::begin(kColorChannels), std::end(kColorChannels),
            [&](ColorChannel const& channel) {
                return std::isfinite(static_cast<float>((model.*channel.get)()));
            })
        && IsUsable(drawbot::HSBtoRGB(
            model.GetHueValue(), model.GetSaturationValue(), model.GetBrightnessValue(), 1));
}

bool HasSameHSB(ColorPickerModel const& a, ColorPickerModel const& b)
{
    return a.GetHueValue() == b.GetHueValue() && a.GetSaturationValue() == b.GetSaturationValue()
        && a.GetBrightnessValue() == b.GetBrightnessValue();
}

// Also by hosts that keep colours in bytes
bool IsGivenBack(ColorRGBA const& color, ColorRGBA const& heard)
{
    auto const isSame = [](float channel, float exact) {
        float const byte = channel * 255;
        return channel == exact
            || (std::abs(byte - exact * 255) < 1 && std::abs(byte - std::round(byte)) < 0.001f);
    };
    return isSame(color.GetRed(), heard.GetRed()) && isSame(color.GetGreen(), heard.GetGreen())
        && isSame(color.GetBlue(), heard.GetBlue());
}

// Screen readers call it what the button of its mode says.
class ChannelNumber : public UI_HotTextNumber {
public:
    explicit ChannelNumber(boost::intrusive_ptr<ui::UI_Node> const& modeButton)
        : mModeButton(modeButton)
    {
    }

    bool Acc_GetName(UTF16String& name) const override { return mModeButton->Acc_GetName(name); }

private:
    boost::intrusive_ptr<ui::UI_Node> const mModeButton;
};

} // namespace

UI_ColorPickerControlsContainer::UI_ColorPickerControlsContainer(ColorRGBA const& initialColor,
    OrrivanColorPickerMode mode, double pixelScale, bool hdrSupported, bool customControl)
    : UI_ControlsContainer(Flags<ULong32>()) // people scroll to what does not fit
    , mIsHDRSupported(hdrSupported)
    , mIsCustomControl(customControl)
{
    UI_SetNodeID("UI_ColorPickerControlsContainer");
    if (customControl)
        CreateCustomUIControls();
    else
        InitializeView();
    SetPixelScale(std::isfinite(pixelScale) && pixelScale > 0 ? pixelScale : mModel.GetPixScale());
    SetInitColor(initialColor);
    SetMode(IsColorPickerMode(mode) ? mode : kColorPickerHue);
}

// Building

template <class Control>
boost::intrusive_ptr<Control> UI_ColorPickerControlsContainer::Add_(
    UI_Container& parent, Control* control, char const* id, RectT<float> const& frame)
{
    if (id)
        control->UI_SetNodeID(id);
    return ui::AddShown(parent, control, frame);
}

void UI_ColorPickerControlsContainer::InitializeView()
{
    constexpr float kTop = 85;
    constexpr float kLeft = 310;
    constexpr float kPitch = 23;
    constexpr float kGap = 6; // between the two colour spaces
    static constexpr std::pair<char const*, char const*> kModes[] = {
        {"Hue", "$$$/zylui/sharedui/ColorPicker/HueRadioString=H:"},
        {"Saturation", "$$$/zylui/sharedui/ColorPicker/SatRadioString=S:"},
        {"Brightness", "$$$/zylui/sharedui/ColorPicker/BriRadioString=B:"},
        {"Red", "$$$/zylui/sharedui/ColorPicker/RedRadioString=R:"},
        {"Green", "$$$/zylui/sharedui/ColorPicker/GreenRadioString=G:"},
        {"Blue", "$$$/zylui/sharedui/ColorPicker/BlueRadioString=B:"},
    };

    UI_Container& content = *GetContentView();
    auto const getRow = [](int channel) {
        return kPitch * static_cast<float>(channel) + (IsHSB(channel) ? 0 : kGap);
    };

    auto const group =
        Add_(content, new UI_RadioGroup(false), "radio_group", {kLeft, kTop + 1, 34, 150});
    group->SetWantsKeyboardFocus(true);
    for (int channel = 0; channel < 6; ++channel) {
        auto const& [id, label] = kModes[channel];
        UTF16String const text = utility::LocalizeString(label);
        Add_(*group, new controls::UI_RadioButton(text.c_str(), controls::kRadioOff), id,
            {0, getRow(channel), 34, 16})
            ->SetWantsKeyboardFocus(true);
    }
    group->NotifyWhenChanged(mHeard.Add([this] {
        ColorPickerModel model = mModel;
        model.SetMode(static_cast<OrrivanColorPickerMode>(
            GetEntry_<UI_RadioGroup>("radio_group")->GetIndex()));
        ModelUpdate(&model);
    }));

    for (int channel = 0; channel < 6; ++channel)
        InitHotTextNumber(channel, kTop + getRow(channel));

    float const last = kTop + 6 * kPitch + 2 * kGap;
    Add_(content, new UI_StaticText, nullptr, {kLeft - 5, last, 20, 16})->SetValue(L"#");
    InitHexEntry_({kLeft + 4, last, 60, 18});

    mSquareView =
        Add_(content, new ColorPickerSquareView(false, 256, 256), "SquareView", {4, 4, 260, 260});
    mSliderView =
        Add_(content, new ColorPickerSliderView(false, 18, 256), "SliderView", {268, -2, 34, 272});
    mChipView = Add_(content, new ColorPickerChipView(false, 60, 68), "ChipView", {308, 4, 64, 72});
}

void UI_ColorPickerControlsContainer::CreateCustomUIControls()
{
    constexpr float kSquare = 165;
    constexpr float kLeft = 210; // of chip and entries
    constexpr PointT<float> kEntry{42, 20};

    UI_Container& content = *GetContentView();
    mSquareView = Add_(content, new ColorPickerSquareView(true, kSquare, kSquare), "SquareView",
        {0, 4, kSquare + 8, kSquare + 8});
    mSliderView = Add_(content, new ColorPickerSliderView(true, 10, kSquare), "SliderView",
        {kSquare + 5, -2, 26, kSquare + 20});
    mChipView =
        Add_(content, new ColorPickerChipView(true, 56, 30), "ChipView", {kLeft, 4, 60, 34});

    float y = 49;
    for (auto const& [channel, label] :
        {std::pair(kColorPickerRed, L"R"), {kColorPickerGreen, L"G"}, {kColorPickerBlue, L"B"}}) {
        RectT<float> const frame({kLeft, y}, kEntry);
        auto const entry = Add_(content, new UI_TextEdit, kColorChannels[channel].entry, frame);
        Follow_(*entry, [this, channel = channel, entry = entry.get()] {
            AcceptTypedChannel_(channel, entry->GetValue());
        });
        AddLabel_(frame, label);
        y += 30;
    }
    AddLabel_({{kLeft, y}, kEntry}, L"#");
    InitHexEntry_({kLeft, y, 63, kEntry.y});
}

void UI_ColorPickerControlsContainer::InitHotTextNumber(int channel, float y)
{
    static constexpr wchar_t const* kUnits[] = {L"\u00B0", L"%", L"%", L"", L"", L""};

    auto const modeButton =
        GetEntry_<UI_RadioGroup>("radio_group")->ChildGet(static_cast<std::size_t>(channel));
    auto const entry = Add_(*GetContentView(), new ChannelNumber(modeButton),
        kColorChannels[channel].entry, {338, y, 47, 16});
    entry->SetFormatFlags(Flags<unsigned short>(
        zylcore::utility::kFormatNoTrailingZeros | zylcore::utility::kFormatUseSeparator));
    if (IsHSB(channel)) {
        entry->SetMinValue(0);
        entry->SetMaxValue(kColorChannels[channel].range * GetEntryScale_(channel));
    }
    entry->SetTextLabel(kUnits[channel]);
    entry->SetWantsKeyboardFocus(true);
    Follow_(*entry,
        [this, channel, entry = entry.get()] { AcceptChannel_(channel, entry->GetValue()); });
}

void UI_ColorPickerControlsContainer::Follow_(
    controls::UI_InteractiveControlView& entry, ReadEntry_ const& read)
{
    entry.NotifyWhenChangedInteractively(
        mHeard.Add([this, read](UI_InteractiveControlChangedMessage* message) {
            EntryChanged_(message, read);
        }));
}

void UI_ColorPickerControlsContainer::InitHexEntry_(RectT<float> const& frame)
{
    auto const entry = Add_(*GetContentView(), new UI_TextEdit, "Hex", frame);
    Follow_(*entry, [this, entry = entry.get()] { AcceptDigits_(*entry); });
}

void UI_ColorPickerControlsContainer::AddLabel_(RectT<float> const& frame, UTF16String const& text)
{
    constexpr float kWidth = 11;

    Add_(*GetContentView(), new UI_StaticText, nullptr,
        {frame.Left() - kWidth, frame.Top(), kWidth, frame.Height()})
        ->SetValue(text);
}

template <class Control> Control* UI_ColorPickerControlsContainer::GetEntry_(char const* id)
{
    return dynamic_cast<Control*>(GetContentView()->UI_ChildGetFromID(id).get());
}

// The host

void UI_ColorPickerControlsContainer::InstallSquareAndSliderColorManageFunction(
    ColorPickerGradientView::ColorManageFunction function)
{
    mSquareView->InstallColorManageFunction(function);
    mSliderView->InstallColorManageFunction(function);
}

void UI_ColorPickerControlsContainer::SetColor(ColorRGBA const& color)
{
    if (controls::ChangeCapture::Postpone_(*this, [=] { SetColor(color); }))
        return;
    if (!IsUsable(color) || !AcceptFromHost_(color))
        return;
    ColorRGBA const before = mModel.GetColorRGB();
    mModel.SetColorRGB(color);
    if (IsGivenBack(color, before)) // a grey keeps its hue
        ShowColor_(kColorPickerHue);
    else
        UpdateOtherForm_(kColorPickerRed);
}

void UI_ColorPickerControlsContainer::SetInitColor(ColorRGBA const& color)
{
    if (!IsUsable(color))
        return;
    SetColor(color);
    mChipView->SetInitColor(color);
    mModel.SetInitColor(color);
    mModel.SetNewColor(color);
}

// Changes of the model

template <class Function> void UI_ColorPickerControlsContainer::ChangeModel_(Function const& change)
{
    auto const keepAlive = HoldIfCounted(this);
    ColorRGBA const before = mModel.GetColorRGB();
    change();
    if (mModel.GetColorRGB() != before)
        NotifyColorChanged();
    UI_UpdateNow(Flags<ULong32>(0xFFFFFFFF));
}

void UI_ColorPickerControlsContainer::ModelUpdate(ColorPickerModel* proposed)
{
    if (IsUsable(*proposed))
        ChangeModel_([&] { ApplyDifference_(*proposed); });
}

void UI_ColorPickerControlsContainer::Pick_(SetPoint_ set, PointT<float> const& point)
{
    if (IsUsable(point))
        ChangeModel_([&] { (this->*set)(point); });
}

void UI_ColorPickerControlsContainer::ApplyDifference_(ColorPickerModel const& proposed)
{
    if (proposed.GetMode() != mModel.GetMode()) {
        SetMode(proposed.GetMode());
    } else if (!HasSameHSB(proposed, mModel)) {
        mModel.SetColorHSB(
            proposed.GetHueValue(), proposed.GetSaturationValue(), proposed.GetBrightnessValue());
        UpdateOtherForm_(kColorPickerHue);
    } else if (proposed.GetColorRGB() != mModel.GetColorRGB()) {
        mModel.SetColorRGB(proposed.GetColorRGB());
        UpdateOtherForm_(kColorPickerRed);
    } else if (proposed.GetSquareViewCoords() != mModel.GetSquareViewCoords()) {
        SetSquareViewCoords(proposed.GetSquareViewCoords());
    } else if (proposed.GetSliderViewCoords() != mModel.GetSliderViewCoords()) {
        SetSliderViewCoords(proposed.GetSliderViewCoords());
    } else if (proposed.GetChipViewCoords() != mModel.GetChipViewCoords()) {
        SetChipViewCoords(proposed.GetChipViewCoords());
    } else if (proposed.GetHexString() != mModel.GetHexString()) {
        SetHexString(proposed.GetHexString());
    } else if (proposed.GetPixScale() != mModel.GetPixScale()) {
        SetPixelScale(proposed.GetPixScale());
    }
}

void UI_ColorPickerControlsContainer::SetMode(OrrivanColorPickerMode mode)
{
    mModel.SetMode(mode);
    mSquareView->SetMode(mode);
    mSliderView->SetMode(mode);
    if (auto* const group = GetEntry_<UI_RadioGroup>("radio_group"))
        group->SetIndex(mode);
}

void UI_ColorPickerControlsContainer::SetSquareViewCoords(PointT<float> const& point)
{
    auto const [right, up] = kSquareAxes[mModel.GetMode()];
    auto const set = [this](int channel, float steps) {
        (mModel.*kColorChannels[channel].set)(
            kColorChannels[channel].range * static_cast<double>(steps / kPickSteps));
    };
    set(right, point.x);
    set(up, kPickSteps - point.y);
    UpdateOtherForm_(right);
    mModel.SetSquareViewCoords(point);
}

void UI_ColorPickerControlsContainer::SetSliderViewCoords(PointT<float> const& point)
{
    ColorChannel const& channel = kColorChannels[mModel.GetMode()];
    (mModel.*channel.set)(channel.range * static_cast<double>((kPickSteps - point.y) / kPickSteps));
    UpdateOtherForm_(mModel.GetMode());
    mModel.SetSliderViewCoords(point);
}

void UI_ColorPickerControlsContainer::SetChipViewCoords(PointT<float> const& point)
{
    if (point.y > static_cast<float>(mChipView->GetHeight() / 2))
        SetInitColor(mModel.GetInitColor());
    mModel.SetChipViewCoords(point);
}

void UI_ColorPickerControlsContainer::SetHexString(UTF16String const& text)
{
    mModel.SetHexString(text);
    UTF16String const digits = text.substr(0, 6);
    wchar_t* end = nullptr;
    unsigned long const number = std::wcstoul(digits.c_str(), &end, 16);
    if (end == digits.c_str())
        return;
    auto const getChannel = [number](int shift) {
        return static_cast<float>(number >> shift & 0xFF) / 255;
    };
    mModel.SetColorRGB({getChannel(16), getChannel(8), getChannel(0), 1});
    UpdateOtherForm_(kColorPickerRed);
}

void UI_ColorPickerControlsContainer::SetPixelScale(double scale)
{
    mModel.SetPixScale(scale);
    for (int channel = kColorPickerRed; channel <= kColorPickerBlue; ++channel) {
        auto* const entry = GetEntry_<UI_HotTextNumber>(kColorChannels[channel].entry);
        if (!entry)
            continue;
        if (!mIsHDRSupported) {
            entry->SetMinValue(0);
            entry->SetMaxValue(scale);
        }
        entry->SetDecimalPlaces(scale < 100 ? 4 : 0);
        entry->SetIncrement(scale >= 256 ? 100 : scale >= 100 ? 1 : 0.01);
    }
    UpdateEntries_();
}

void UI_ColorPickerControlsContainer::UpdateOtherForm_(int changedChannel)
{
    double hue;
    double saturation;
    double brightness;
    if (IsHSB(changedChannel)) {
        mModel.GetColorHSB(hue, saturation, brightness);
        mModel.SetColorRGB(drawbot::HSBtoRGB(hue, saturation, brightness, 1));
    } else {
        drawbot::RGBtoHSB(mModel.GetColorRGB(), hue, saturation, brightness,
            /*undefinedHueIsMinusOne=*/false);
        mModel.SetColorHSB(hue, saturation, brightness);
    }
    ShowColor_(changedChannel);
}

void UI_ColorPickerControlsContainer::ShowColor_(int changedChannel)
{
    UpdateEntries_();
    ColorRGBA const color = mModel.GetColorRGB();
    for (ColorPickerGradientView* const view :
        std::initializer_list<ColorPickerGradientView*>{mSquareView.get(), mSliderView.get()}) {
        if (IsHSB(changedChannel)) // a grey keeps its hue
            view->SetColor(
                mModel.GetHueValue(), mModel.GetSaturationValue(), mModel.GetBrightnessValue());
        else
            view->SetColor(color);
    }
    mChipView->SetColor(color);
}

void UI_ColorPickerControlsContainer::RestoreColor_(ColorPickerModel const& before)
{
    auto const keepAlive = HoldIfCounted(this);
    ColorRGBA const cancelled = mModel.GetColorRGB();
    for (ColorChannel const& channel : kColorChannels)
        (mModel.*channel.set)((before.*channel.get)());
    ShowColor_(kColorPickerHue);
    if (mModel.GetColorRGB() != cancelled)
        NotifyColorChanged(); // no painting at once: the panel may be on its way out
}

// The entries

double UI_ColorPickerControlsContainer::GetEntryScale_(int channel) const
{
    if (!IsHSB(channel))
        return mModel.GetPixScale();
    return channel == kColorPickerHue ? 1 : 100;
}

double UI_ColorPickerControlsContainer::GetShownValue_(int channel) const
{
    double const value = (mModel.*kColorChannels[channel].get)() * GetEntryScale_(channel);
    return IsHSB(channel) || mModel.GetPixScale() >= 100 ? RoundToInt(value) : value;
}

// Also between the shown values, so that the fine steps that people take there add up
bool UI_ColorPickerControlsContainer::HoldsChannel_(int channel, double entered) const
{
    return static_cast<float>(entered / GetEntryScale_(channel))
        == static_cast<float>((mModel.*kColorChannels[channel].get)());
}

// But not where people type. An entry that only has the focus follows the colours of the host.
void UI_ColorPickerControlsContainer::UpdateEntries_()
{
    for (int channel = kColorPickerHue; channel <= kColorPickerBlue; ++channel) {
        auto* const entry =
            GetEntry_<controls::UI_InteractiveControlView>(kColorChannels[channel].entry);
        if (!entry || mDrafts.count(entry) > 0)
            continue;
        if (auto* const text = dynamic_cast<UI_TextEdit*>(entry); text && mIsCustomControl)
            text->SetValue(std::to_wstring(static_cast<Long32>(GetShownValue_(channel))));
        else if (auto* const number = dynamic_cast<UI_HotTextNumber*>(entry);
                 number && !mIsCustomControl && !HoldsChannel_(channel, number->GetValue()))
            number->SetValue(GetShownValue_(channel));
    }

    auto* const digits = GetEntry_<UI_TextEdit>("Hex");
    if (!digits || mDrafts.count(digits) > 0)
        return;
    auto const text = controls::GetColorDigits(
        mModel.GetRedValue(), mModel.GetGreenValue(), mModel.GetBlueValue());
    digits->SetValue(text);
    mModel.SetHexString(text);
}

// Cancelling brings back the colour itself, not what the entry showed of it. A colour that the host
// has set before people typed stays.
void UI_ColorPickerControlsContainer::EntryChanged_(
    UI_InteractiveControlChangedMessage* message, ReadEntry_ const& read)
{
    using Message = UI_InteractiveControlChangedMessage;

    auto* const entry = message->GetControlAs<controls::UI_InteractiveControlView>();
    auto const keepAlive = HoldIfCounted(this);
    switch (message->GetChangeMessage()) {
    case Message::kBeginChange:
        break;
    case Message::kContinueChange:
        if (Draft<ColorPickerModel>& draft = mDrafts[entry]; !draft.IsTyped()) {
            draft.Begin(mModel);
            draft.Type();
        }
        read();
        break;
    case Message::kFinishChange: // the colour is there since the last step
    case Message::kCancelChange:
        auto const draft = mDrafts.extract(entry);
        if (draft && message->GetChangeMessage() == Message::kCancelChange)
            RestoreColor_(draft.mapped().GetFallback());
        UpdateEntries_(); // "1" is "000001" now
        break;
    }
}

// What people type in one entry is a colour, so news in any channel takes its place.
bool UI_ColorPickerControlsContainer::AcceptFromHost_(ColorRGBA const& color)
{
    if (IsGivenBack(color, mModel.GetColorRGB()))
        return true;
    for (auto const& [entry, draft] : mDrafts) {
        if (entry->GetSetter_() == SetBy::kAnswer)
            return true;
        if (IsGivenBack(color, draft.GetKnown().GetColorRGB()))
            return false;
    }
    for (auto const& each : std::exchange(mDrafts, {})) {
        if (auto* const text = dynamic_cast<UI_TextEdit*>(each.first))
            text->GoOnFromHere();
        else if (auto* const number = dynamic_cast<UI_HotTextNumber*>(each.first))
            number->GoOnFromHere();
    }
    return true;
}

void UI_ColorPickerControlsContainer::AcceptChannel_(int channel, double shown)
{
    if (shown == GetShownValue_(channel)) // which is rounded: the colour stays exact
        return;
    ColorPickerModel model = mModel;
    (model.*kColorChannels[channel].set)(shown / GetEntryScale_(channel));
    ModelUpdate(&model);
}

void UI_ColorPickerControlsContainer::AcceptTypedChannel_(int channel, UTF16String const& text)
{
    wchar_t* end = nullptr;
    auto const number = static_cast<double>(std::wcstol(text.c_str(), &end, 10));
    if (end == text.c_str())
        return;
    AcceptChannel_(
        channel, mIsHDRSupported ? number : zylcore::geom::Clamp(0., number, mModel.GetPixScale()));
}

void UI_ColorPickerControlsContainer::AcceptDigits_(UI_TextEdit& entry)
{
    UTF16String digits = entry.GetValue();
    zylcore::utility::ValidateForHex(digits);
    entry.SetValue(digits);
    ColorPickerModel model = mModel;
    model.SetHexString(digits);
    ModelUpdate(&model);
}

} // namespace zylui::sharedui
