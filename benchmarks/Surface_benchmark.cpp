// Drawing on the surfaces of the library beside the same work done by cairo alone.

#include "zylui/drawbot/CacheInterface.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/OSSupplier.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/utility/StartupShutdownGdiPlus.h"

#include <benchmark/benchmark.h>
#include <cairo.h>

using namespace zylui;
using namespace zylui::drawbot;

namespace {

// The grid of GetX and GetY ends at 990, so shapes of 8 pixels end at 998 and stay inside a
// surface of this side.
constexpr int kSide = 1000;

// Hands out one supplier, made by the first call. The static pointer owns it, so callers must not
// release it.
SupplierInterface* GetSupplier()
{
    // Has to stand before the supplier: statics go in the reverse order of their making, so the
    // supplier is released while GDI+ is still up.
    static utility::StartupShutdownGdiPlus const gdiplus;
    static boost::intrusive_ptr<SupplierInterface> const supplier(NewOSSupplier());
    return supplier.get();
}

// Owns both handles and frees them in the destructor, so an object must not be copied.
struct Cairo {
    explicit Cairo(int side = kSide)
        : surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, side, side))
        , context(cairo_create(surface))
    {
    }
    ~Cairo()
    {
        cairo_destroy(context);
        cairo_surface_destroy(surface);
    }

    // Must be declared before the context, since members are initialized in this order and
    // cairo_create reads the surface.
    cairo_surface_t* surface;
    cairo_t* context;
};

// Places in rows of 100, 10 pixels apart
float GetX(int i)
{
    return static_cast<float>(i % 100 * 10);
}
float GetY(int i)
{
    // Place 250 is in column 50 and row 2, at x 500 and y 20. After 10000 places the second
    // remainder starts again at the top.
    return static_cast<float>(i / 100 % 100 * 10);
}

// One pass covers the whole grid, so the time shown is for 10000 rectangles, not for one.
void PaintRects(benchmark::State& state)
{
    SurfaceP surface(GetSupplier(), kSide, kSide, false);
    for (auto _ : state) {
        for (int i = 0; i < 10000; ++i)
            surface->PaintRect(ColorRGBA(0.5f, 1), {GetX(i), GetY(i), 8, 8});
    }
}
BENCHMARK(PaintRects)->Unit(benchmark::kMicrosecond);

void PaintRectsByCairo(benchmark::State& state)
{
    Cairo const cairo;
    cairo_set_antialias(cairo.context, CAIRO_ANTIALIAS_NONE);
    for (auto _ : state) {
        for (int i = 0; i < 10000; ++i) {
            cairo_set_source_rgba(cairo.context, 0.5, 0.5, 0.5, 1);
            cairo_rectangle(cairo.context, GetX(i), GetY(i), 8, 8);
            // Filling also empties the path. If it were kept, each fill would go over the
            // rectangles before it again.
            cairo_fill(cairo.context);
        }
    }
}
BENCHMARK(PaintRectsByCairo)->Unit(benchmark::kMicrosecond);

void FillPaths(benchmark::State& state)
{
    SurfaceP surface(GetSupplier(), kSide, kSide, false);
    surface->SetAntiAliasPolicy(kAntiAliasNormal);
    BrushP const brush(GetSupplier(), ColorRGBA(0.5f, 1));
    for (auto _ : state) {
        for (int i = 0; i < 10000; ++i) {
            PathP path(GetSupplier());
            path->MoveTo(PointT<float>(GetX(i) + 4, GetY(i) + 4));
            // Three quarters of a circle around the point moved to, so that closing gives a pie
            // with one quarter cut out.
            path->AddArc({GetX(i) + 4, GetY(i) + 4}, 4, 0, 270);
            path->ClosePath();
            surface->FillPath(brush, path, kFillWinding);
        }
    }
}
BENCHMARK(FillPaths)->Unit(benchmark::kMicrosecond);

void FillPathsByCairo(benchmark::State& state)
{
    Cairo const cairo;
    for (auto _ : state) {
        for (int i = 0; i < 10000; ++i) {
            cairo_set_source_rgba(cairo.context, 0.5, 0.5, 0.5, 1);
            cairo_move_to(cairo.context, GetX(i) + 4, GetY(i) + 4);
            // cairo joins the current point, the centre, to the start of the arc. Its angles are
            // in radians: 4.712 is about 270 degrees.
            cairo_arc(cairo.context, GetX(i) + 4, GetY(i) + 4, 4, 0, 4.712);
            cairo_close_path(cairo.context);
            cairo_fill(cairo.context);
        }
    }
}
BENCHMARK(FillPathsByCairo)->Unit(benchmark::kMicrosecond);

void ShadeButtons(benchmark::State& state)
{
    SurfaceP surface(GetSupplier(), kSide, kSide, false);
    for (auto _ : state) {
        for (int i = 0; i < 1000; ++i) {
            PathP path(GetSupplier());
            path->AddRect(RectT<float>(GetX(i), GetY(i), 8, 8));
            // Runs straight down the 8 pixels of its row. The 1000 places fill ten rows, but each
            // place gets a new shader.
            LinearShaderP const shader(GetSupplier(), {0, GetY(i)}, {0, GetY(i) + 8},
                ColorRGBA(0.8f, 1), ColorRGBA(0.4f, 1));
            surface->ShadePath(shader, path, kFillWinding);
        }
    }
}
BENCHMARK(ShadeButtons)->Unit(benchmark::kMicrosecond);

void ShadeButtonsByCairo(benchmark::State& state)
{
    Cairo const cairo;
    cairo_set_antialias(cairo.context, CAIRO_ANTIALIAS_NONE);
    for (auto _ : state) {
        for (int i = 0; i < 1000; ++i) {
            auto* const pattern = cairo_pattern_create_linear(0, GetY(i), 0, GetY(i) + 8);
            cairo_pattern_add_color_stop_rgba(pattern, 0, 0.8, 0.8, 0.8, 1);
            cairo_pattern_add_color_stop_rgba(pattern, 1, 0.4, 0.4, 0.4, 1);
            cairo_set_source(cairo.context, pattern);
            // The context holds its own reference to its source, so this gives up just the one
            // from creation. Without it each pass would leak 1000 patterns.
            cairo_pattern_destroy(pattern);
            cairo_rectangle(cairo.context, GetX(i), GetY(i), 8, 8);
            cairo_fill(cairo.context);
        }
    }
}
BENCHMARK(ShadeButtonsByCairo)->Unit(benchmark::kMicrosecond);

void SaveState(benchmark::State& state)
{
    SurfaceP surface(GetSupplier(), kSide, kSide, false);
    // The saved state ends with each pass, so its destructor is timed along with its constructor.
    for (auto _ : state)
        ScSaveSurfaceState const saved(surface.GetMutableImpl());
}
BENCHMARK(SaveState);

void SaveStateByCairo(benchmark::State& state)
{
    Cairo const cairo;
    for (auto _ : state) {
        cairo_save(cairo.context);
        cairo_restore(cairo.context);
    }
}
BENCHMARK(SaveStateByCairo);

// Gives 500 labels with 50 different texts: numbers 0, 50 and 100 all read "Label 0 x".
std::vector<UTF16String> MakeLabels()
{
    std::vector<UTF16String> labels;
    for (int i = 0; i < 500; ++i)
        labels.push_back(L"Label " + std::to_wstring(i % 50) + L" x");
    return labels;
}

void MeasureRepeatedLabel(benchmark::State& state)
{
    FontP const font(GetSupplier(), L"DejaVu Sans", nullptr, 12);
    auto const labels = MakeLabels();
    std::size_t i = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(font->MeasureStringWidth(labels[i++ % 500].c_str(), -1));
}
BENCHMARK(MeasureRepeatedLabel);

// Makes its font and brush once per call, so they are part of each pass of DrawStrings. There must
// be at least 500 labels.
void DrawAll(SurfaceInterface& surface, std::vector<UTF16String> const& labels)
{
    FontP const font(GetSupplier(), L"DejaVu Sans", nullptr, 12);
    BrushP const brush(GetSupplier(), ColorRGBA(0, 1));
    for (int i = 0; i < 500; ++i) {
        // Ten columns and 50 rows: label 499 starts at x 900 and y 995, still on the surface.
        surface.DrawString(brush, font, labels[i].c_str(),
            {static_cast<float>(i % 10 * 100), static_cast<float>(i / 10 * 20 + 15)}, kTextLeft,
            kTruncateNone, 0);
    }
}

void DrawStrings(benchmark::State& state)
{
    SurfaceP surface(GetSupplier(), kSide, kSide, false);
    surface->SetAntiAliasPolicy(kAntiAliasNormal);
    auto const labels = MakeLabels();
    for (auto _ : state)
        DrawAll(*surface.GetMutableImpl(), labels);
}
BENCHMARK(DrawStrings)->Unit(benchmark::kMicrosecond);

// With glyphs that were looked up before
void DrawStringsByCairo(benchmark::State& state)
{
    Cairo const cairo;
    cairo_select_font_face(
        cairo.context, "DejaVu Sans", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_NORMAL);
    cairo_set_font_size(cairo.context, 12);
    std::vector<std::vector<cairo_glyph_t>> labels;
    for (int i = 0; i < 500; ++i) {
        UTF16String const label = MakeLabels()[i];
        // Narrows each unit to one char, which keeps the text because the labels are plain ASCII.
        std::string const text(label.begin(), label.end());
        cairo_glyph_t* glyphs = nullptr;
        int count = 0;
        // With glyphs null, cairo allocates the array itself. The position goes into the glyphs,
        // so showing them needs no move. The scaled font depends on the face and size, so those
        // are set first.
        cairo_scaled_font_text_to_glyphs(cairo_get_scaled_font(cairo.context), i % 10 * 100,
            i / 10 * 20 + 15, text.c_str(), -1, &glyphs, &count, nullptr, nullptr, nullptr);
        labels.emplace_back(glyphs, glyphs + count);
        cairo_glyph_free(glyphs);
    }
    for (auto _ : state) {
        for (auto const& glyphs : labels)
            cairo_show_glyphs(cairo.context, glyphs.data(), static_cast<int>(glyphs.size()));
    }
}
BENCHMARK(DrawStringsByCairo)->Unit(benchmark::kMicrosecond);

void DrawStringsFromCache(benchmark::State& state)
{
    SurfaceP surface(GetSupplier(), kSide, kSide, false);
    auto const cache = surface->PushCacheStack({0, 0, kSide, kSide}, kCacheDefault);
    // Drawn once, before the loop, so the passes time DrawCache alone.
    DrawAll(*cache->GetSurface(), MakeLabels());
    for (auto _ : state)
        surface->DrawCache(*cache);
}
BENCHMARK(DrawStringsFromCache)->Unit(benchmark::kMicrosecond);

void DrawIcons(benchmark::State& state)
{
    SurfaceP surface(GetSupplier(), kSide, kSide, false);
    SurfaceP icon(GetSupplier(), 16, 16, false);
    // Half transparent and wider than the 10 pixel step, so neighbours in a row overlap by 6
    // pixels and have to be blended.
    icon->PaintRect(ColorRGBA(1, 0, 0, 0.5f), {0, 0, 16, 16});
    auto const image = icon->GetSurfaceImage();
    for (auto _ : state) {
        for (int i = 0; i < 1000; ++i)
            surface->DrawImage(*image, {GetX(i), GetY(i)}, 1);
    }
}
BENCHMARK(DrawIcons)->Unit(benchmark::kMicrosecond);

void DrawIconsByCairo(benchmark::State& state)
{
    Cairo const cairo;
    Cairo const icon(16);
    cairo_set_source_rgba(icon.context, 1, 0, 0, 0.5);
    cairo_paint(icon.context);
    for (auto _ : state) {
        for (int i = 0; i < 1000; ++i) {
            // Puts the icon's corner at the place. Outside its 16 by 16 pixels the source is
            // transparent, so painting without a clip changes nothing else.
            cairo_set_source_surface(cairo.context, icon.surface, GetX(i), GetY(i));
            cairo_paint(cairo.context);
        }
    }
}
BENCHMARK(DrawIconsByCairo)->Unit(benchmark::kMicrosecond);

} // namespace
