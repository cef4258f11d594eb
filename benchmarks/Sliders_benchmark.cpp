/*
 * Times steps of a drag on three kinds of slider, and the drawing of rulers and colour ramps. The
 * drags share one template, which fills a window with twenty controls, holds the left button on
 * the first and moves it once an iteration. The rulers share another, which draws them onto the
 * surface of a Paper. DrawBareTextsAndLines draws the numbers and ticks of the linear ruler
 * without the ruler, so the gap between the two shows what the ruler itself costs. The ramp is
 * converted straight into a buffer of bytes.
 */
#include "ViewWindow.h"
#include "zylui/drawbot/OSSupplier.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/numbers/UI_ComboSliderT.h"
#include "zylui/numbers/UI_SliderHotTextNumber.h"
#include "zylui/sliders/DecibelRuler.h"
#include "zylui/sliders/LogRuler.h"
#include "zylui/sliders/RampImages.h"
#include "zylui/utility/WinConversions.h"

#include <benchmark/benchmark.h>

// Drags of sliders, and what rulers and colour ramps cost above their bare drawing
namespace {

using namespace zylui;
using namespace zylui::controls;

// One step of a drag in a window full of controls like the one that is dragged
template <class Control, class Prepare> void Drag(benchmark::State& state, Prepare prepare)
{
    constexpr int kCount = 20;

    benchmarks::Window window;
    std::vector<boost::intrusive_ptr<Control>> controls;
    for (int i = 0; i < kCount; ++i) {
        // Each control is in the window and has its frame before prepare sets it up. The rows are
        // 28 apart and 24 high, so they do not overlap.
        controls.push_back(window.Fill(new Control(kSliderPointsUp)));
        controls.back()->UI_SetLocalRectF({10, 10.f + 28 * float(i), 500, 24});
        prepare(*controls.back());
    }
    window.desk.Run();
    // Turns a point on the middle line of the first control into whole pixels of the desk. It asks
    // the control each time, so this conversion is part of the timed step.
    auto const getPlace = [&](float x) {
        return utility::ZYLtoWIN(
            zylcore::geom::PointToWholePixels(controls[0]->UI_LocalToGlobalF({x, 12})));
    };
    window.desk.MoveTo(getPlace(150));
    window.desk.Hold(VK_LBUTTON);
    // The drag goes from 151 to 249 a pixel at a time, then jumps back to 150 and starts again, so
    // it stays within the control's 500 pixels.
    int i = 0;
    for ([[maybe_unused]] auto _ : state)
        window.desk.MoveTo(getPlace(150 + static_cast<float>(++i % 100)));
    window.desk.Release(VK_LBUTTON);
}

void DragSlider(benchmark::State& state)
{
    Drag<UI_Slider>(state, [](UI_Slider& slider) {
        slider.SetExtent({0, 100});
        slider.SetValue(50);
    });
}
BENCHMARK(DragSlider)->Unit(benchmark::kMicrosecond);

void DragSliderWithNumber(benchmark::State& state)
{
    Drag<UI_SliderHotTextNumber>(state, [](UI_SliderHotTextNumber& slider) { slider.Init(); });
}
BENCHMARK(DragSliderWithNumber)->Unit(benchmark::kMicrosecond);

void DragComboSlider(benchmark::State& state)
{
    Drag<UI_ComboSliderT<0>>(state, [](UI_ComboSliderT<0>& slider) {
        slider.ShowEditBox();
        slider.SetExtent({0, 100});
        slider.SetValue(50);
    });
}
BENCHMARK(DragComboSlider)->Unit(benchmark::kMicrosecond);

constexpr RectT<Long32> kPlace(0, 0, 800, 25);

// Members are made in this order and destroyed in reverse, so GDI+ runs before the supplier,
// surface and drawbot exist and until they are gone. Keep the order.
struct Paper {
    utility::StartupShutdownGdiPlus const gdiplus;
    boost::intrusive_ptr<drawbot::SupplierInterface> supplier{drawbot::NewOSSupplier()};
    drawbot::SurfaceP surface{supplier.get(), 800, 25, false};
    drawbot::Drawbot drawbot{supplier.get(), surface.GetMutableImpl()};
};

// Lays the values from least to most over the 800 pixels of kPlace. For 0 to 1000, a pixel of a
// linear ruler stands for 1.25.
template <class Ruler> boost::intrusive_ptr<Ruler> MakeRuler(double least, double most)
{
    boost::intrusive_ptr<Ruler> const ruler(new Ruler);
    ruler->SetPixelRange(0, kPlace.Width());
    ruler->SetValueRange(least, most);
    return ruler;
}

template <class Ruler> void DrawRuler(benchmark::State& state, double least, double most)
{
    Paper paper;
    // The ruler is made once, so the loop times repeated draws of the same ruler with unchanged
    // ranges.
    auto const ruler = MakeRuler<Ruler>(least, most);
    for ([[maybe_unused]] auto _ : state)
        ruler->Draw(&paper.drawbot, kPlace);
}
void DrawLinearRuler(benchmark::State& state)
{
    DrawRuler<utility::LinearRuler>(state, 0, 1000);
}
BENCHMARK(DrawLinearRuler)->Unit(benchmark::kMicrosecond);

void DrawLogRuler(benchmark::State& state)
{
    DrawRuler<utility::LogRuler>(state, 20, 20000);
}
BENCHMARK(DrawLogRuler)->Unit(benchmark::kMicrosecond);

void DrawDecibelRuler(benchmark::State& state)
{
    DrawRuler<utility::DecibelRuler>(state, 0, 1);
}
BENCHMARK(DrawDecibelRuler)->Unit(benchmark::kMicrosecond);

// The same numbers and ticks, known before
void DrawBareTextsAndLines(benchmark::State& state)
{
    Paper paper;
    auto const ruler = MakeRuler<utility::LinearRuler>(0, 1000);
    // One draw comes before the ruler's pixels and values are read, and stays out of the timed
    // loop.
    ruler->Draw(&paper.drawbot, kPlace);
    std::vector<std::pair<PointT<float>, std::wstring>> texts;
    // Pairs each major tick with the value at the same index, cut to a whole number.
    for (std::size_t i = 0; i < ruler->GetMajorPixels().size(); ++i)
        texts.emplace_back(PointT<float>(float(ruler->GetMajorPixels()[i]), 20),
            std::to_wstring(int(ruler->GetMajorValues()[i])));
    auto const drawLines = [&](std::vector<int> const& pixels, float length) {
        drawbot::PathP path(paper.supplier.get());
        for (int const pixel : pixels) {
            // A line one pixel wide is centred on its path, so the half puts it on a single
            // column: pixel 100 is covered from 100 to 101.
            path->MoveTo(PointT<float>(float(pixel) + 0.5f, 0));
            path->LineTo(PointT<float>(float(pixel) + 0.5f, length));
        }
        paper.surface->StrokePath(
            drawbot::PenP(paper.supplier.get(), drawbot::ColorRGBA(0, 1), 1), path);
    };
    drawbot::FontP const font(paper.supplier.get(), ui::GetFontName(0).c_str(), nullptr, 11);
    drawbot::BrushP const brush(paper.supplier.get(), drawbot::ColorRGBA(0, 1));
    // The font and the brush are reused, while each call of drawLines makes a new path and pen
    // within the timed part.
    for ([[maybe_unused]] auto _ : state) {
        drawLines(ruler->GetMajorPixels(), 8);
        drawLines(ruler->GetMinorPixels(), 5);
        for (auto const& [place, text] : texts)
            paper.surface->DrawString(
                brush, font, text.c_str(), place, drawbot::kTextCenter, drawbot::kTruncateNone, 0);
    }
}
BENCHMARK(DrawBareTextsAndLines)->Unit(benchmark::kMicrosecond);

// A ramp of one row takes nearly as long as one of many.
void ConvertRamp(benchmark::State& state)
{
    Long32 const height = static_cast<Long32>(state.range(0));
    HSBRampImage const ramp(/*vertical=*/false, -1, 100, 100);
    drawbot::ImageDestinationProfile profile;
    profile.SetBounds({0, 0, 1000, height});
    profile.SetSubregion({0, 0, 1000, height});
    profile.SetPixelLayout(drawbot::kPixelRGB);
    // 1000 pixels of three bytes make a row of 3000, so a height of 20 needs 60000 bytes. A change
    // of the width or the pixel layout above has to change this too.
    std::vector<unsigned char> pixels(static_cast<std::size_t>(3000 * height));
    for ([[maybe_unused]] auto _ : state)
        ramp.Convert(profile, pixels.data());
}
BENCHMARK(ConvertRamp)->Arg(1)->Arg(20)->Arg(100)->Unit(benchmark::kMicrosecond);

} // namespace
