/*
 * Draws rectangles, rounded shapes, waveforms and labels through GDI+ and again through cairo and
 * Pango, so that the two can be compared pair by pair. Places, texts and curves are computed from
 * plain numbers, which gives both sides equal input. Sheet and MakeCairo set up surfaces of the
 * same size and colour before the timed loops begin.
 */
#include "Shapes.h"

#include <benchmark/benchmark.h>

#include <cmath>
#include <vector>

namespace {

constexpr int kWidth = 1920;
constexpr int kHeight = 1080;
constexpr int kShapes = 10'000;
constexpr int kClips = 100;
constexpr int kLabels = 500;

// Scatters the shapes by steps of 17 and 31 that wrap around: number 200 gives 3400 % 1820 = 1580
// and 6200 % 1050 = 950. The margins of 100 and 30 leave room for waveforms and labels, which
// begin at the same places.
Gdiplus::RectF GetPlace(int number)
{
    return {float(number * 17 % (kWidth - 100)), float(number * 31 % (kHeight - 30)), 16, 16};
}

std::string GetLabel(int number)
{
    return "Layer " + std::to_string(number);
}

std::vector<std::wstring> GetLabels()
{
    std::vector<std::wstring> labels;
    for (int i = 0; i < kLabels; ++i) {
        auto const label = GetLabel(i);
        // Widens character by character, which suits these ASCII labels.
        labels.emplace_back(label.begin(), label.end());
    }
    return labels;
}

// Members are constructed in order: GDI+ starts before any of its objects is made, and the bitmap
// exists before the graphics that draw on it. They are destroyed the other way round.
struct Sheet {
    Sheet() { SetModes(graphics); }

    StartedDrawing started;
    Gdiplus::Bitmap bitmap{kWidth, kHeight, Gdiplus::PixelFormat32bppPARGB};
    Gdiplus::Graphics graphics{&bitmap};
    Gdiplus::SolidBrush brush{Gdiplus::Color(255, 51, 102, 153)};
};

Cairo MakeCairo()
{
    auto* const surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, kWidth, kHeight);
    Cairo cairo(cairo_create(surface));
    // The context holds its own reference, so the surface now lives exactly as long as the
    // context.
    cairo_surface_destroy(surface);
    // The colour of the GDI+ brush as fractions: 51 / 255 is 0.2.
    cairo_set_source_rgb(cairo.get(), 0.2, 0.4, 0.6);
    return cairo;
}

void FillRectangles(benchmark::State& state)
{
    Sheet sheet;
    for ([[maybe_unused]] auto _ : state)
        for (int i = 0; i < kShapes; ++i)
            sheet.graphics.FillRectangle(&sheet.brush, GetPlace(i));
}
BENCHMARK(FillRectangles)->Unit(benchmark::kMicrosecond);

void FillRectanglesByCairo(benchmark::State& state)
{
    auto const cairo = MakeCairo();
    for ([[maybe_unused]] auto _ : state) {
        for (int i = 0; i < kShapes; ++i) {
            auto const place = GetPlace(i);
            cairo_rectangle(cairo.get(), place.X, place.Y, place.Width, place.Height);
            // Filling also clears the path, so each rectangle is filled by itself, as on the GDI+
            // side.
            cairo_fill(cairo.get());
        }
    }
}
BENCHMARK(FillRectanglesByCairo)->Unit(benchmark::kMicrosecond);

void FillRoundedPaths(benchmark::State& state)
{
    Sheet sheet;
    for ([[maybe_unused]] auto _ : state) {
        for (int i = 0; i < kShapes; ++i) {
            // A new path for each shape, because FillPath leaves the old one as it was and further
            // shapes would pile up in it.
            Gdiplus::GraphicsPath path;
            AddRoundedRectangle(path, GetPlace(i));
            sheet.graphics.FillPath(&sheet.brush, &path);
        }
    }
}
BENCHMARK(FillRoundedPaths)->Unit(benchmark::kMicrosecond);

void FillRoundedPathsByCairo(benchmark::State& state)
{
    auto const cairo = MakeCairo();
    for ([[maybe_unused]] auto _ : state) {
        for (int i = 0; i < kShapes; ++i) {
            AddRoundedRectangle(cairo.get(), GetPlace(i));
            cairo_fill(cairo.get());
        }
    }
}
BENCHMARK(FillRoundedPathsByCairo)->Unit(benchmark::kMicrosecond);

// Of a clip in a timeline while people zoom: it is another one in each picture.
std::vector<Gdiplus::PointF> GetWaveform(int clip, int picture)
{
    // With points 2 apart and both ends included, a waveform has 51 points.
    constexpr int kLength = 100, kAmplitude = 20;

    std::vector<Gdiplus::PointF> points;
    auto const place = GetPlace(clip);
    for (int x = 0; x <= kLength; x += 2) {
        // The clip shifts the wave and the picture squeezes it: clip 3 in picture 500 at x 10
        // gives sin(13 * 1.5), about 0.61, so the point lies about 12 below the clip's place.
        auto const level = std::sin(float(x + clip) * (1 + float(picture) / 1000));
        points.push_back({place.X + float(x), place.Y + kAmplitude * level});
    }
    return points;
}

void FillWaveforms(benchmark::State& state)
{
    Sheet sheet;
    int picture = 0;
    for ([[maybe_unused]] auto _ : state) {
        // Counts on with each pass, so no pass repeats the outlines of the one before.
        ++picture;
        for (int clip = 0; clip < kClips; ++clip) {
            auto const points = GetWaveform(clip, picture);
            Gdiplus::GraphicsPath path;
            // Starts at 1 because each line also needs the point before it: 51 points make 50
            // lines.
            for (std::size_t i = 1; i < points.size(); ++i)
                path.AddLine(points[i - 1], points[i]);
            path.CloseFigure();
            sheet.graphics.FillPath(&sheet.brush, &path);
        }
    }
}
BENCHMARK(FillWaveforms)->Unit(benchmark::kMicrosecond);

void FillWaveformsByCairo(benchmark::State& state)
{
    auto const cairo = MakeCairo();
    int picture = 0;
    for ([[maybe_unused]] auto _ : state) {
        ++picture;
        for (int clip = 0; clip < kClips; ++clip) {
            // Without a current point the first cairo_line_to only moves there, so no separate
            // start is needed.
            for (auto const& point : GetWaveform(clip, picture))
                cairo_line_to(cairo.get(), point.X, point.Y);
            cairo_close_path(cairo.get());
            cairo_fill(cairo.get());
        }
    }
}
BENCHMARK(FillWaveformsByCairo)->Unit(benchmark::kMicrosecond);

// One line with an upright piece in each column, of which a step of the playhead shows two strips
constexpr int kColumns = 900, kStep = 40;

// The two ends of a column lie equally far from 150, at most 140 away, so they stay between 10 and
// 290 and fit the clip height of 300.
Gdiplus::PointF GetPeak(int column, bool isLow)
{
    auto const level = std::sin(float(column) * 0.05F) * 140;
    return {float(column), 150 + (isLow ? level : -level)};
}

void StepOverWaveform(benchmark::State& state)
{
    Sheet sheet;
    Gdiplus::Pen const pen(Gdiplus::Color(255, 51, 102, 153), 1);
    int place = 0;
    for ([[maybe_unused]] auto _ : state) {
        // Wraps at 860, so 840 is followed by 20, and the second strip at place + 40 stays within
        // the 900 columns.
        place = (place + kStep) % (kColumns - kStep);
        for (int const x : {place, place + kStep}) {
            Gdiplus::GraphicsPath path;
            // Each step adds a slope from the former column's low end to this one's high end, then
            // the upright piece. Column 0 needs none, since both its ends are at 150.
            for (int column = 1; column < kColumns; ++column) {
                path.AddLine(GetPeak(column - 1, true), GetPeak(column, false));
                path.AddLine(GetPeak(column, false), GetPeak(column, true));
            }
            // Replaces the former clip, so nothing has to be reset between the strips.
            sheet.graphics.SetClip({x, 0, 2, 300});
            sheet.graphics.DrawPath(&pen, &path);
        }
    }
}
BENCHMARK(StepOverWaveform)->Unit(benchmark::kMicrosecond);

void StepOverWaveformByCairo(benchmark::State& state)
{
    auto const cairo = MakeCairo();
    cairo_set_line_width(cairo.get(), 1);
    int place = 0;
    for ([[maybe_unused]] auto _ : state) {
        place = (place + kStep) % (kColumns - kStep);
        for (int const x : {place, place + kStep}) {
            // cairo_clip can only narrow the present clip, so without this reset the second strip
            // would be empty.
            cairo_reset_clip(cairo.get());
            cairo_rectangle(cairo.get(), x, 0, 2, 300);
            // Also clears the rectangle from the path, which would otherwise be stroked along with
            // the waveform.
            cairo_clip(cairo.get());
            for (int column = 0; column < kColumns; ++column) {
                for (bool const isLow : {false, true}) {
                    auto const point = GetPeak(column, isLow);
                    cairo_line_to(cairo.get(), point.X, point.Y);
                }
            }
            cairo_stroke(cairo.get());
        }
    }
}
BENCHMARK(StepOverWaveformByCairo)->Unit(benchmark::kMicrosecond);

void DrawLabels(benchmark::State& state)
{
    Sheet sheet;
    auto const font = MakeFont();
    auto const labels = GetLabels();
    for ([[maybe_unused]] auto _ : state) {
        for (int i = 0; i < kLabels; ++i) {
            auto const& label = labels[std::size_t(i)];
            auto const place = GetPlace(i);
            // A width and height of 0 leave the text unbounded, so it is neither wrapped nor cut.
            sheet.graphics.DrawString(label.c_str(), int(label.size()), &font,
                {place.X, place.Y, 0, 0}, Gdiplus::StringFormat::GenericTypographic(),
                &sheet.brush);
        }
    }
}
BENCHMARK(DrawLabels)->Unit(benchmark::kMicrosecond);

void DrawKeptLayoutsByPango(benchmark::State& state)
{
    auto const cairo = MakeCairo();
    // Made once and kept, so the passes only show them, whereas DrawString is handed the bare text
    // each time.
    std::vector<Layout> layouts;
    for (int i = 0; i < kLabels; ++i)
        layouts.push_back(MakeLayout(cairo.get(), GetLabel(i)));
    for ([[maybe_unused]] auto _ : state) {
        for (int i = 0; i < kLabels; ++i) {
            auto const place = GetPlace(i);
            // Pango puts the layout's top left corner at the current point.
            cairo_move_to(cairo.get(), place.X, place.Y);
            pango_cairo_show_layout(cairo.get(), layouts[std::size_t(i)].get());
        }
    }
}
BENCHMARK(DrawKeptLayoutsByPango)->Unit(benchmark::kMicrosecond);

void MeasureLabels(benchmark::State& state)
{
    Sheet const sheet;
    auto const font = MakeFont();
    auto const labels = GetLabels();
    for ([[maybe_unused]] auto _ : state) {
        for (auto const& label : labels) {
            Gdiplus::RectF bounds;
            sheet.graphics.MeasureString(label.c_str(), int(label.size()), &font, {0, 0, 0, 0},
                Gdiplus::StringFormat::GenericTypographic(), &bounds);
            benchmark::DoNotOptimize(bounds);
        }
    }
}
BENCHMARK(MeasureLabels)->Unit(benchmark::kMicrosecond);

void MeasureLabelsByPango(benchmark::State& state)
{
    auto const cairo = MakeCairo();
    // One layout takes all the labels in turn; each new text discards the former result, so every
    // size is measured afresh.
    auto const layout = MakeLayout(cairo.get(), "");
    std::vector<std::string> labels;
    for (int i = 0; i < kLabels; ++i)
        labels.push_back(GetLabel(i));
    for ([[maybe_unused]] auto _ : state) {
        for (auto const& label : labels) {
            int width = 0, height = 0;
            pango_layout_set_text(layout.get(), label.data(), int(label.size()));
            pango_layout_get_pixel_size(layout.get(), &width, &height);
            // Keeps the compiler from treating the result as unused.
            benchmark::DoNotOptimize(width);
        }
    }
}
BENCHMARK(MeasureLabelsByPango)->Unit(benchmark::kMicrosecond);

} // namespace
