#include "zylui/panels/ColorPickerGradientView.h"

#include "ColorChannels.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/HSBColor.h"
#include "zylui/panels/UI_ColorPickerControlsContainer.h"
#include "zylui/utility/StringUtils.h"

namespace zylui::sharedui {

using ui::PointerEvent;
using zylcore::geom::Clamp;
using zylcore::geom::RoundToInt;

namespace {

// What pixels are reckoned in
constexpr double kPixelRanges[] = {360, 1, 1, 255, 255, 255};
constexpr double kPixelSteps[] = {360 / 255.f, 1 / 255.f, 1 / 255.f, 1, 1, 1};

} // namespace

ColorPickerGradientView::ColorPickerGradientView(char const* name, PointT<Long32> const& pixels,
    float border, bool isCustomControl, PointT<float> const& size)
    : mName(name)
    , mPixelCount(pixels)
    , mBorder(border)
    , mIsCustomControl(isCustomControl)
    , mSize(isCustomControl ? size : PointT<float>(pixels))
    , mPixels(static_cast<std::size_t>(pixels.x * pixels.y) * 4)
{
}

bool ColorPickerGradientView::Acc_GetName(UTF16String& name) const
{
    name = utility::LocalizeString(mName);
    return true;
}

// The colour

void ColorPickerGradientView::SetMode(OrrivanColorPickerMode mode)
{
    if (!IsColorPickerMode(mode))
        return;
    mMode = mode;
    MoveMarker_();
}

void ColorPickerGradientView::SetColor(drawbot::ColorRGBA const& color)
{
    drawbot::RGBtoHSB(color, mChannels[kColorPickerHue], mChannels[kColorPickerSaturation],
        mChannels[kColorPickerBrightness], /*undefinedHueIsMinusOne=*/false);
    mChannels[kColorPickerRed] = Clamp(0.f, color.GetRed(), 1.f);
    mChannels[kColorPickerGreen] = Clamp(0.f, color.GetGreen(), 1.f);
    mChannels[kColorPickerBlue] = Clamp(0.f, color.GetBlue(), 1.f);
    MoveMarker_();
}

void ColorPickerGradientView::SetColor(double hue, double saturation, double brightness)
{
    drawbot::ColorRGBA const color = drawbot::HSBtoRGB(hue, saturation, brightness, 1);
    mChannels = {hue, saturation, brightness, color.GetRed(), color.GetGreen(), color.GetBlue()};
    MoveMarker_();
}

void ColorPickerGradientView::MoveMarker_()
{
    auto const getSteps = [this](int channel) {
        return kPickSteps * static_cast<float>(mChannels[channel] / kColorChannels[channel].range);
    };
    auto const [right, up] = GetAxes_();
    mMarker = {right == ColorPickerAxes::kNone ? 0 : Clamp(0.f, getSteps(right), kPickSteps),
        Clamp(0.f, kPickSteps - getSteps(up), kPickSteps)};
    if (mIsCustomControl)
        mMarker *= PointT<float>(mSize.x / (kPickSteps + 1), mSize.y / (kPickSteps + 1));
    UI_InvalidateAll();
}

// Picking

bool ColorPickerGradientView::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (target != this || IsDisabled() || !event.IsButton(ui::kLeftButton)
        || !event.IsAction(PointerEvent::kActionDown))
        return false;
    ui::UI_NodeManager::Get()->BeginInputCapture(NewCapture_(event));
    return true;
}

PointT<float> ColorPickerGradientView::Confine_(PointT<float> const& point) const
{
    RectT<float> const inside = InsetRect(UI_GetLocalRectF(false), mBorder);
    return {GetAxes_().right == ColorPickerAxes::kNone
            ? 0
            : Clamp(inside.Left(), point.x, inside.Right() - 1),
        Clamp(inside.Top(), point.y, inside.Bottom() - 1)};
}

void ColorPickerGradientView::SetViewCoords(PointT<float> point)
{
    using Panel = UI_ColorPickerControlsContainer;

    point -= PointT<float>(mBorder, mBorder);
    if (mIsCustomControl) {
        point *= PointT<float>((kPickSteps + 1) / mSize.x, (kPickSteps + 1) / mSize.y);
        point = {Clamp(0.f, point.x, kPickSteps), Clamp(0.f, point.y, kPickSteps)};
    }
    ui::FindParentNodeOfType<Panel>(this, false)
        ->Pick_(GetAxes_().right == ColorPickerAxes::kNone ? &Panel::SetSliderViewCoords
                                                           : &Panel::SetSquareViewCoords,
            point);
}

// Painting

void ColorPickerGradientView::InstallColorManageFunction(ColorManageFunction function)
{
    mColorManage = function;
    mPicture.reset();
    UI_InvalidateAll();
}

// Through all of a channel, or with its present value. Hues on a slider show at full strength.
ColorPickerGradientView::Runs_ ColorPickerGradientView::GetRuns_() const
{
    auto const [right, up] = GetAxes_();
    bool const isHueSlider = right == ColorPickerAxes::kNone && up == kColorPickerHue;
    int const first = IsHSB(mMode) ? kColorPickerHue : kColorPickerRed;
    Runs_ runs;
    for (int i = 0; i < 3; ++i) {
        int const channel = first + i;
        double const value = isHueSlider ? 1 : mChannels[channel];
        if (channel == right)
            runs[i] = {0, kPixelSteps[channel], 0};
        else if (channel == up)
            runs[i] = {kPixelRanges[channel], 0, -kPixelSteps[channel]};
        else
            runs[i] = {IsHSB(channel) ? value : RoundToInt(Clamp(0., value, 1.) * 255), 0, 0};
    }
    return runs;
}

void ColorPickerGradientView::WritePixels_(Runs_ const& runs, drawbot::PixelLayout layout) const
{
    // Where the bytes of a pixel stand
    std::array<int, 4> const places = layout == drawbot::kPixelARGB
        ? std::array<int, 4>{1, 2, 3, 0}
        : std::array<int, 4>{2, 1, 0, 3};
    unsigned char* pixel = mPixels.data();
    auto const write = [&](unsigned char red, unsigned char green, unsigned char blue) {
        pixel[places[0]] = red;
        pixel[places[1]] = green;
        pixel[places[2]] = blue;
        pixel[places[3]] = 255;
        pixel += 4;
    };

    auto const& [first, second, third] = runs;
    std::vector<std::array<double, 3>> losses(static_cast<std::size_t>(mPixelCount.x));
    for (Long32 row = 0; row < mPixelCount.y; ++row) {
        double a = first[0] + row * first[2];
        double b = second[0] + row * second[2];
        double c = third[0] + row * third[2];
        if (!IsHSB(mMode)) {
            for (Long32 column = 0; column < mPixelCount.x; ++column) {
                write(static_cast<unsigned char>(a), static_cast<unsigned char>(b),
                    static_cast<unsigned char>(c));
                a += first[1];
                b += second[1];
                c += third[1];
            }
            continue;
        }
        if (row == 0 || first[2] != 0) { // most rows have the same hues
            for (auto& loss : losses) {
                loss = drawbot::GetSaturationLoss(a);
                a += first[1];
            }
        }
        for (auto const& [red, green, blue] : losses) {
            auto const getByte = [saturation = b, brightness = c](double loss) {
                return drawbot::ChannelToByte(
                    static_cast<float>(brightness * (1 - saturation * loss)));
            };
            write(getByte(red), getByte(green), getByte(blue));
            b += second[1];
            c += third[1];
        }
    }
}

drawbot::ColorRGBA ColorPickerGradientView::GetLineColor_() const
{
    drawbot::ColorRGBA color = GetThemeColor(ui::kColorButtonOutline);
    if (IsDisabled())
        color.SetAlpha(color.GetAlpha() / 4);
    return color;
}

RectT<float> ColorPickerGradientView::DrawGradient_(
    float frameWidth, drawbot::Drawbot* drawbot) const
{
    drawbot::SupplierInterface const* const supplier = drawbot->GetSupplier();
    Picture_ const picture(
        supplier->SupportsPixelLayoutARGB() ? drawbot::kPixelARGB : drawbot::kPixelBGRA,
        IsHSB(mMode), GetRuns_());
    drawbot::PixelLayout const layout = std::get<0>(picture);
    Long32 const rowBytes = mPixelCount.x * 4;
    // On a slider they are few, and the host may adapt them to the screen that it is on just now.
    bool const isSlider = GetAxes_().right == ColorPickerAxes::kNone;
    if (mPicture != picture || (isSlider && mColorManage)) {
        mPicture.reset(); // for good if the host's function fails
        WritePixels_(std::get<Runs_>(picture), layout);
        CallFunction(mColorManage, mPixels.data(), layout, mPixelCount.x, mPixelCount.y, rowBytes);
        mPicture = picture;
    }

    // The picture begins where the frame ends, also where a unit is no whole number of pixels.
    float const frame = mIsCustomControl ? 0 : frameWidth;
    RectT<float> const around = InsetRect(RectT<float>({mBorder, mBorder}, mSize), -frame);
    auto const [outside, unit] = utils::FitToPixels(drawbot->GetSurface(), around);
    RectT<float> const place = InsetRect(outside, frame * unit);
    drawbot->GetSurface()->DrawImage(*supplier,
        drawbot::BufferImageP(
            supplier, mPixelCount.x, mPixelCount.y, rowBytes, layout, mPixels.data(), nullptr),
        place, nullptr, IsDisabled() ? 0.25f : 1);
    if (frame > 0)
        utils::DrawOutline(drawbot, around, GetLineColor_(), /*radius=*/0, utils::kAllEdges, frame);
    return place;
}

} // namespace zylui::sharedui
