#pragma once

#include "zylui/controls/UI_InteractiveControlView.h"
#include "zylui/drawbot/DrawbotTypes.h"
#include "zylui/panels/ColorPickerModel.h"

#include <array>
#include <optional>
#include <tuple>
#include <vector>

namespace zylui::sharedui {

// The channels that a gradient runs through, by the modes that name them
struct ColorPickerAxes {
    static constexpr int kNone = -1;

    int right; // none on a slider
    int up;
};

// A gradient that people pick from, with a mark at the present colour: the base of the square and
// the slider of a colour picker. What people pick goes to the panel around it, which gives the new
// colour back.
class ZYLUI_API ColorPickerGradientView : public controls::UI_InteractiveControlView {
public:
    // Adapts the pixels to the screen: them, their layout, width, height and the bytes of a row
    using ColorManageFunction =
        boost::shared_ptr<boost::function<void(void*, drawbot::PixelLayout, long, long, long)>>;

    OrrivanColorPickerMode GetMode() const { return mMode; }
    void SetMode(OrrivanColorPickerMode mode);
    void SetColor(drawbot::ColorRGBA const& color);
    void SetColor(double hue, double saturation, double brightness);

    float GetBorder() const { return mBorder; } // around the gradient
    void InstallColorManageFunction(ColorManageFunction function); // in place of the last one

    void SetViewCoords(PointT<float> point); // people picked there, in units of this view

    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

    // AccessibleObject
    bool Acc_GetName(UTF16String& name) const override;

protected:
    // The name is a key of the localizer. In a compact picker the pixels are stretched to the size
    // and have no frame.
    ColorPickerGradientView(char const* name, PointT<Long32> const& pixels, float border,
        bool isCustomControl, PointT<float> const& size);

    PointT<float> GetMarker_() const { return OffsetPoint(mMarker, mBorder, mBorder); }

    double GetChannel_(int channel) const { return mChannels[static_cast<std::size_t>(channel)]; }
    drawbot::ColorRGBA GetLineColor_() const;

    // Paints the gradient and a frame around it, and answers its place.
    RectT<float> DrawGradient_(float frameWidth, drawbot::Drawbot* drawbot) const;

private:
    friend class ColorPickerCapture_;

    // For each channel of the colour space its value at the top left, and the steps to the next
    // column and the next row
    using Runs_ = std::array<std::array<double, 3>, 3>;

    virtual ColorPickerAxes GetAxes_() const = 0;
    virtual boost::intrusive_ptr<ui::InputCapture> NewCapture_(ui::MouseEvent const& press) = 0;
    virtual bool ShowCursor_() const { return false; } // false leaves it as it is

    PointT<float> Confine_(PointT<float> const& point) const; // to where people can pick
    void MoveMarker_();
    Runs_ GetRuns_() const;
    void WritePixels_(Runs_ const& runs, drawbot::PixelLayout layout) const;

    OrrivanColorPickerMode mMode = kColorPickerHue;
    std::array<double, 6> mChannels{};
    PointT<float> mMarker; // in the gradient
    char const* const mName;
    PointT<Long32> const mPixelCount;
    float const mBorder;
    bool const mIsCustomControl;
    PointT<float> const mSize;
    ColorManageFunction mColorManage;

    // What the pixels show; they are made anew for another picture.
    using Picture_ = std::tuple<drawbot::PixelLayout, bool, Runs_>;
    mutable std::optional<Picture_> mPicture;
    mutable std::vector<unsigned char> mPixels;
};

} // namespace zylui::sharedui
