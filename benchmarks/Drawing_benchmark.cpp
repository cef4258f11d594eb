#include "platform/platform.h"

#include <benchmark/benchmark.h>
#include <pango/pangocairo.h>

#include <cmath>
#include <memory>
#include <string>
#include <vector>

namespace {

constexpr int kWidth = 1920;
constexpr int kHeight = 1080;
constexpr int kShapes = 10'000;
constexpr float kSide = 16; // of a shape
constexpr float kRadius = 3; // of its corners
constexpr int kLabels = 500;
constexpr int kFontSize = 12;
constexpr wchar_t kFont[] = L"DejaVu Sans";

Gdiplus::PointF GetPlace(int number)
{
    return {float(number * 17 % (kWidth - 100)), float(number * 31 % (kHeight - 30))};
}

// Draws as the system does: with soft edges, and pixel edges on whole coordinates.
class Sheet {
public:
    Sheet()
    {
        mGraphics.SetSmoothingMode(Gdiplus::SmoothingModeAntiAlias);
        mGraphics.SetTextRenderingHint(Gdiplus::TextRenderingHintAntiAliasGridFit);
        mGraphics.TranslateTransform(-0.5F, -0.5F);
    }
    Gdiplus::Graphics* operator->() { return &mGraphics; }

private:
    struct StartedDrawing {
        StartedDrawing()
        {
            Gdiplus::GdiplusStartupInput const input;
            Gdiplus::GdiplusStartup(&token, &input, nullptr);
        }
        ~StartedDrawing() { Gdiplus::GdiplusShutdown(token); }
        ULONG_PTR token = 0;
    };

    StartedDrawing mStarted;
    Gdiplus::Bitmap mBitmap{kWidth, kHeight, Gdiplus::PixelFormat32bppPARGB};
    Gdiplus::Graphics mGraphics{&mBitmap};
};

template <auto Release> struct Releaser {
    template <class Object> void operator()(Object* object) const { Release(object); }
};
using Cairo = std::unique_ptr<cairo_t, Releaser<cairo_destroy>>;
using Layout = std::unique_ptr<PangoLayout, Releaser<g_object_unref>>;

Cairo MakeCairo()
{
    auto* const surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, kWidth, kHeight);
    Cairo cairo(cairo_create(surface));
    cairo_surface_destroy(surface);
    cairo_set_source_rgb(cairo.get(), 0.2, 0.4, 0.6);
    return cairo;
}

Layout MakeLayout(cairo_t* cairo)
{
    Layout layout(pango_cairo_create_layout(cairo));
    auto* const font = pango_font_description_from_string("DejaVu Sans");
    pango_font_description_set_absolute_size(font, kFontSize * PANGO_SCALE);
    pango_layout_set_font_description(layout.get(), font);
    pango_font_description_free(font);
    return layout;
}

std::string GetLabel(int number)
{
    return "Layer " + std::to_string(number);
}

std::vector<std::wstring> GetLabels()
{
    std::vector<std::wstring> labels;
    for (int i = 0; i < kLabels; ++i)
        labels.push_back(L"Layer " + std::to_wstring(i));
    return labels;
}

void FillRectangles(benchmark::State& state)
{
    Sheet sheet;
    Gdiplus::SolidBrush const brush(Gdiplus::Color(255, 51, 102, 153));
    for ([[maybe_unused]] auto _ : state) {
        for (int i = 0; i < kShapes; ++i) {
            auto const place = GetPlace(i);
            sheet->FillRectangle(&brush, {place.X, place.Y, kSide, kSide});
        }
    }
}
BENCHMARK(FillRectangles)->Unit(benchmark::kMicrosecond);

void FillRectanglesByCairo(benchmark::State& state)
{
    auto const cairo = MakeCairo();
    for ([[maybe_unused]] auto _ : state) {
        for (int i = 0; i < kShapes; ++i) {
            auto const place = GetPlace(i);
            cairo_rectangle(cairo.get(), place.X, place.Y, kSide, kSide);
            cairo_fill(cairo.get());
        }
    }
}
BENCHMARK(FillRectanglesByCairo)->Unit(benchmark::kMicrosecond);

void FillRoundedPaths(benchmark::State& state)
{
    constexpr auto kFar = kSide - 2 * kRadius;
    Sheet sheet;
    Gdiplus::SolidBrush const brush(Gdiplus::Color(255, 51, 102, 153));
    for ([[maybe_unused]] auto _ : state) {
        for (int i = 0; i < kShapes; ++i) {
            auto const [x, y] = GetPlace(i);
            Gdiplus::GraphicsPath path;
            path.AddArc({x + kFar, y, 2 * kRadius, 2 * kRadius}, -90, 90);
            path.AddArc({x + kFar, y + kFar, 2 * kRadius, 2 * kRadius}, 0, 90);
            path.AddArc({x, y + kFar, 2 * kRadius, 2 * kRadius}, 90, 90);
            path.AddArc({x, y, 2 * kRadius, 2 * kRadius}, 180, 90);
            path.CloseFigure();
            sheet->FillPath(&brush, &path);
        }
    }
}
BENCHMARK(FillRoundedPaths)->Unit(benchmark::kMicrosecond);

void FillRoundedPathsByCairo(benchmark::State& state)
{
    constexpr auto kNear = kRadius, kFar = kSide - kRadius;
    auto const cairo = MakeCairo();
    for ([[maybe_unused]] auto _ : state) {
        for (int i = 0; i < kShapes; ++i) {
            auto const [x, y] = GetPlace(i);
            cairo_arc(cairo.get(), x + kFar, y + kNear, kRadius, -M_PI_2, 0);
            cairo_arc(cairo.get(), x + kFar, y + kFar, kRadius, 0, M_PI_2);
            cairo_arc(cairo.get(), x + kNear, y + kFar, kRadius, M_PI_2, M_PI);
            cairo_arc(cairo.get(), x + kNear, y + kNear, kRadius, M_PI, 3 * M_PI_2);
            cairo_close_path(cairo.get());
            cairo_fill(cairo.get());
        }
    }
}
BENCHMARK(FillRoundedPathsByCairo)->Unit(benchmark::kMicrosecond);

void DrawLabels(benchmark::State& state)
{
    Sheet sheet;
    auto const labels = GetLabels();
    Gdiplus::SolidBrush const brush(Gdiplus::Color(255, 51, 102, 153));
    Gdiplus::Font const font(kFont, kFontSize, Gdiplus::FontStyleRegular, Gdiplus::UnitPixel);
    for ([[maybe_unused]] auto _ : state) {
        for (int i = 0; i < kLabels; ++i) {
            auto const& label = labels[std::size_t(i)];
            auto const place = GetPlace(i);
            sheet->DrawString(label.c_str(), int(label.size()), &font, {place.X, place.Y, 0, 0},
                Gdiplus::StringFormat::GenericTypographic(), &brush);
        }
    }
}
BENCHMARK(DrawLabels)->Unit(benchmark::kMicrosecond);

void DrawKeptLayoutsByPango(benchmark::State& state)
{
    auto const cairo = MakeCairo();
    std::vector<Layout> layouts;
    for (int i = 0; i < kLabels; ++i) {
        layouts.push_back(MakeLayout(cairo.get()));
        pango_layout_set_text(layouts.back().get(), GetLabel(i).c_str(), -1);
    }
    for ([[maybe_unused]] auto _ : state) {
        for (int i = 0; i < kLabels; ++i) {
            auto const place = GetPlace(i);
            cairo_move_to(cairo.get(), place.X, place.Y);
            pango_cairo_show_layout(cairo.get(), layouts[std::size_t(i)].get());
        }
    }
}
BENCHMARK(DrawKeptLayoutsByPango)->Unit(benchmark::kMicrosecond);

void MeasureLabels(benchmark::State& state)
{
    Sheet sheet;
    auto const labels = GetLabels();
    Gdiplus::Font const font(kFont, kFontSize, Gdiplus::FontStyleRegular, Gdiplus::UnitPixel);
    for ([[maybe_unused]] auto _ : state) {
        for (auto const& label : labels) {
            Gdiplus::RectF bounds;
            sheet->MeasureString(label.c_str(), int(label.size()), &font, {0, 0, 0, 0},
                Gdiplus::StringFormat::GenericTypographic(), &bounds);
            benchmark::DoNotOptimize(bounds);
        }
    }
}
BENCHMARK(MeasureLabels)->Unit(benchmark::kMicrosecond);

void MeasureLabelsByPango(benchmark::State& state)
{
    auto const cairo = MakeCairo();
    auto const layout = MakeLayout(cairo.get());
    std::vector<std::string> labels;
    for (int i = 0; i < kLabels; ++i)
        labels.push_back(GetLabel(i));
    for ([[maybe_unused]] auto _ : state) {
        for (auto const& label : labels) {
            int width = 0, height = 0;
            pango_layout_set_text(layout.get(), label.data(), int(label.size()));
            pango_layout_get_pixel_size(layout.get(), &width, &height);
            benchmark::DoNotOptimize(width);
        }
    }
}
BENCHMARK(MeasureLabelsByPango)->Unit(benchmark::kMicrosecond);

} // namespace
