/*
 * Mixes a colour with three ramps, once by red, green and blue and once by hue, saturation and
 * brightness, and then shows single ramps in other states. AddMixer does the same work for both
 * mixers, and a Mixer supplies the numbers and functions that differ. Each change of a ramp
 * recolours the swatch and redraws all three gradients, since each gradient depends on the other
 * two values.
 */
#include "Gallery.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/sliders/RampImages.h"
#include "zylui/sliders/UI_ColorRamp.h"

#include <array>

namespace gallery {

using namespace zylui;
using namespace zylui::controls;

namespace {

class Swatch : public ui::UI_SubView {
public:
    void SetColor(drawbot::ColorRGBA const& color)
    {
        mColor = color;
        UI_InvalidateAll();
    }

    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        utils::DrawRoundedFill(drawbot, UI_GetLocalRectF(false), mColor, 4, utils::kAllEdges);
    }

private:
    drawbot::ColorRGBA mColor{0, 1};
};

using Components = std::array<float, 3>;

// Three ramps that mix one colour. Each shows what it would make of the other two.
struct Mixer {
    std::array<wchar_t const*, 3> names;
    // Each ramp runs from 0 to its highest value. The hue goes up to 360 and starts at 205.
    Components highest, start;
    // These are plain function pointers, so only lambdas that capture nothing fit.
    drawbot::ColorRGBA (*getColor)(Components const& values);
    // Makes a new image on each call, which goes straight to the ramp; the mixer keeps no pointer
    // to it.
    drawbot::AbstractImage* (*makeRamp)(Components const& values); // -1 for its own component
};

void AddMixer(Rows& rows, Mixer const& mixer)
{
    constexpr PointT<float> kRamp(301, 24);

    std::array<UI_ColorRamp*, 3> ramps;
    for (std::size_t i = 0; i < ramps.size(); ++i) {
        rows.StartRow(mixer.names[i], kRamp.y);
        ramps[i] = &rows.Add<UI_ColorRamp>(kRamp);
        ramps[i]->SetExtent({0, mixer.highest[i]});
        ramps[i]->SetValue(mixer.start[i]);
    }
    // No new row is started, so the swatch lands beside the third ramp.
    auto& swatch = rows.Add<Swatch>({60, kRamp.y});

    // Copies the pointers and the mixer, as the local array and the caller's temporary are gone
    // when a ramp changes later.
    auto const mix = [ramps, &swatch, mixer] {
        Components values;
        for (std::size_t i = 0; i < ramps.size(); ++i)
            values[i] = static_cast<float>(ramps[i]->GetValue());
        swatch.SetColor(mixer.getColor(values));
        for (std::size_t i = 0; i < ramps.size(); ++i) {
            // With the first mixer's start values, the green ramp gets 0.9, -1 and 0.2, so red and
            // blue are fixed and green runs along it.
            Components others = values;
            others[i] = -1;
            ramps[i]->UpdateGradient(mixer.makeRamp(others));
        }
    };
    for (UI_ColorRamp* const ramp : ramps)
        ramp->NotifyWhenChangedInteractively(Callback(mix));
    // Without this first call the swatch and the gradients would not match the start values until
    // someone moved a ramp.
    mix();
}

} // namespace

void FillRampPage(ui::UI_SubView& page)
{
    constexpr PointT<float> kUpright(28, 109);

    Rows rows(page);
    rows.StartGroup(L"A colour of red, green and blue");
    AddMixer(rows,
        {{L"Red", L"Green", L"Blue"}, {1, 1, 1}, {0.9f, 0.45f, 0.2f},
            [](Components const& v) { return drawbot::ColorRGBA(v[0], v[1], v[2], 1); },
            [](Components const& v) -> drawbot::AbstractImage* {
                return new RGBARampImage(/*vertical=*/false, v[0], v[1], v[2], 1);
            }});
    rows.StartGroup(L"A colour of hue, saturation and brightness");
    AddMixer(rows,
        {{L"Hue", L"Saturation", L"Brightness"}, {360, 100, 100}, {205, 70, 80},
            [](Components const& v) { return RampHSBtoRGB(v[0], v[1], v[2]); },
            [](Components const& v) -> drawbot::AbstractImage* {
                return new HSBRampImage(/*vertical=*/false, v[0], v[1], v[2]);
            }});

    rows.StartGroup(L"With ticks, with a line at 0, upright, disabled and unknown");
    rows.StartRow(L"", kUpright.y);
    auto const add = [&rows](wchar_t const* name, PointT<float> const& size,
                         SliderDirection direction, double lowest) -> UI_ColorRamp& {
        auto& ramp = rows.Add<UI_ColorRamp>(size, direction);
        ramp.SetExtent({lowest, 100});
        ramp.SetValue(50);
        ramp.UI_SetToolTip(name);
        return ramp;
    };
    add(L"With ticks", {121, 24}, kSliderPointsUp, 0).UpdateTicks(3);
    // From -100 to 100 the line at 0 is in the middle, and the value of 50 is three quarters of
    // the way along.
    add(L"With a line", {121, 24}, kSliderPointsUp, -100);
    add(L"Upright", kUpright, kSliderPointsRight, 0).UpdateTicks(1);
    add(L"Disabled", kUpright, kSliderPointsRight, -50).SetDisabled(true);
    // Comes after the helper has set 50, as the later call is the one that counts.
    add(L"Unknown", kUpright, kSliderPointsRight, 0).SetValueUnknown();
}

} // namespace gallery
