/*
 * Times colour changes in a picker, with the hue moving or fixed, beside a plain loop that
 * converts a square of 256 by 256 pixels one at a time. Both picker benchmarks run DragOverColors,
 * which copies the picker's model, sets a colour in the copy and hands it back through
 * ModelUpdate.
 */
#include "ViewWindow.h"
#include "zylui/drawbot/HSBColor.h"
#include "zylui/panels/UI_ColorPickerControlsContainer.h"

#include <benchmark/benchmark.h>

// What a drag over the slider takes, which fills the square anew at each step
namespace {

using namespace zylui;

void DragOverColors(benchmark::State& state, bool isNewHue)
{
    benchmarks::Window window;
    auto const picker = window.Fill(new sharedui::UI_ColorPickerControlsContainer(
        {1, 0, 0, 1}, sharedui::kColorPickerHue, 255, false, false));
    double step = 0;
    for (auto _ : state) {
        sharedui::ColorPickerModel model = picker->GetConstModel();
        // Climbs by 0.01 to about 0.5 and starts again at 0. At 0.25 the colour has hue 90, or 0
        // if the hue is fixed, and saturation 0.75, so the saturation changes either way.
        step = step < 0.5 ? step + 0.01 : 0;
        model.SetColorHSB(isNewHue ? step * 360 : 0, 1 - step, 1);
        picker->ModelUpdate(&model);
    }
}

void PickerNewHue(benchmark::State& state)
{
    DragOverColors(state, /*isNewHue=*/true);
}
BENCHMARK(PickerNewHue)->Unit(benchmark::kMicrosecond);

void PickerSameHue(benchmark::State& state)
{
    DragOverColors(state, /*isNewHue=*/false);
}
BENCHMARK(PickerSameHue)->Unit(benchmark::kMicrosecond);

// The same pixels, each converted by itself
void BareSquare(benchmark::State& state)
{
    std::vector<unsigned char> pixels(256 * 256 * 4);
    double hue = 0;
    for (auto _ : state) {
        hue += 1;
        unsigned char* pixel = pixels.data();
        for (int row = 0; row < 256; ++row)
            for (int column = 0; column < 256; ++column) {
                // Saturation grows from left to right and brightness falls from 1 in the top row
                // to 0 in the bottom row. The bytes are stored as blue, green, red and an opaque
                // alpha.
                drawbot::ColorRGBA const color =
                    drawbot::HSBtoRGB(hue, column / 255., 1 - row / 255., 1);
                *pixel++ = drawbot::ChannelToByte(color.GetBlue());
                *pixel++ = drawbot::ChannelToByte(color.GetGreen());
                *pixel++ = drawbot::ChannelToByte(color.GetRed());
                *pixel++ = 255;
            }
        benchmark::DoNotOptimize(pixels.data());
    }
}
BENCHMARK(BareSquare)->Unit(benchmark::kMicrosecond);

} // namespace
