// What a form costs at least: its texts measured by Pango, and its pixels painted by cairo.

#include "FormTexts.h"
#include "Shapes.h"

#include <benchmark/benchmark.h>

#include <array>
#include <vector>

namespace {

using Surface = std::unique_ptr<cairo_surface_t, platform::Releaser<cairo_surface_destroy>>;

// In pixels, not points, because it is set as an absolute size.
constexpr int kLabelSize = 11;
constexpr int kMarkSize = 14;
// The mark and a gap of 3, so texts start 17 pixels from the mark's left edge.
constexpr int kLabelX = kMarkSize + 3;

Layout MakeLabel(cairo_t* cairo, std::wstring const& text)
{
    // Copies each wide character into one byte, which yields valid UTF-8 only for ASCII texts.
    Layout layout = MakeLayout(cairo, std::string(text.begin(), text.end()));
    auto* const font = pango_font_description_from_string("Roboto");
    pango_font_description_set_absolute_size(font, kLabelSize * PANGO_SCALE);
    pango_layout_set_font_description(layout.get(), font);
    // The layout has taken its own copy of the description, so this one can go.
    pango_font_description_free(font);
    return layout;
}

// With all that is painted again and again kept ready: the layouts, and pictures of the marks.
class BareForm {
public:
    BareForm()
    {
        for (int row = 0; row < kRows; ++row) {
            RowTexts const texts(row);
            // The order label, box, radio, button is the one that Paint unpacks.
            mLabels.push_back(
                {MakeLabel(mCairo.get(), texts.label), MakeLabel(mCairo.get(), texts.box),
                    MakeLabel(mCairo.get(), texts.radio), MakeLabel(mCairo.get(), texts.button)});
        }
        // This context is needed only to fill the picture; the surface keeps the pixels after it
        // is gone.
        Cairo const mark(cairo_create(mMark.get()));
        cairo_set_source_rgba(mark.get(), 0.5, 0.5, 0.5, 0.5);
        cairo_paint(mark.get());
    }

    void Paint()
    {
        for (int row = 0; row < kRows; ++row) {
            double const y = row * kRowHeight;
            auto const& [label, box, radio, button] = mLabels[std::size_t(row)];
            DrawText(label.get(), GetColumnX(0) + 1, y, 0.1);
            DrawMark(GetColumnX(1), y);
            DrawText(box.get(), GetColumnX(1) + kLabelX, y, 0.1);
            DrawMark(GetColumnX(2), y);
            DrawText(radio.get(), GetColumnX(2) + kLabelX, y, 0.1);
            DrawButton(button.get(), GetColumnX(3), y);
        }
    }

private:
    void DrawText(PangoLayout* text, double x, double y, double grey)
    {
        // Set for each text, since marks and buttons leave another source behind in the shared
        // context.
        cairo_set_source_rgb(mCairo.get(), grey, grey, grey);
        cairo_move_to(mCairo.get(), x, y + 3);
        pango_cairo_show_layout(mCairo.get(), text);
    }

    void DrawMark(double x, double y)
    {
        // The source is transparent outside the picture, so painting everywhere changes only the
        // 14 by 14 pixels at x, y.
        cairo_set_source_surface(mCairo.get(), mMark.get(), x, y);
        cairo_paint(mCairo.get());
    }

    void DrawButton(PangoLayout* text, double x, double y)
    {
        int textWidth = 0, textHeight = 0;
        pango_layout_get_pixel_size(text, &textWidth, &textHeight);
        // Leaves 11 pixels on either side of the text, which is why it is drawn at x + 11: a text
        // 40 wide gives a button 62 wide.
        double const width = textWidth + 22;

        // Runs over just the height of the rectangle filled below, so the first and last shades
        // meet its edges.
        auto* const shades = cairo_pattern_create_linear(0, y + 1, 0, y + kControlHeight - 1);
        cairo_pattern_add_color_stop_rgb(shades, 0, 0.95, 0.95, 0.95);
        cairo_pattern_add_color_stop_rgb(shades, 0.4, 0.9, 0.9, 0.9);
        cairo_pattern_add_color_stop_rgb(shades, 1, 0.8, 0.8, 0.8);
        cairo_set_source(mCairo.get(), shades);
        // The context holds its own reference by now.
        cairo_pattern_destroy(shades);
        cairo_rectangle(mCairo.get(), x + 1, y + 1, width - 2, kControlHeight - 2);
        cairo_fill(mCairo.get());

        cairo_set_source_rgb(mCairo.get(), 0.4, 0.4, 0.4);
        cairo_set_line_width(mCairo.get(), 1);
        // A line of width 1 is centred on its path, so the half pixel makes it cover whole pixels:
        // with x at 10 it fills 10 to 11 instead of blurring over two columns.
        cairo_rectangle(mCairo.get(), x + 0.5, y + 0.5, width - 1, kControlHeight - 1);
        cairo_stroke(mCairo.get());

        // White and one pixel lower; it has to come first so that the dark text covers it.
        DrawText(text, x + 11, y + 1, 1); // its shadow
        DrawText(text, x + 11, y, 0.1);
    }

    // Members are initialized in this order: the context needs its surface, and the layouts, which
    // are made from the context, are released before it.
    Surface const mSurface{cairo_image_surface_create(CAIRO_FORMAT_ARGB32, kWidth, kHeight)};
    Surface const mMark{cairo_image_surface_create(CAIRO_FORMAT_ARGB32, kMarkSize, kMarkSize)};
    Cairo const mCairo{cairo_create(mSurface.get())};
    std::vector<std::array<Layout, 4>> mLabels;
};

void PaintFormByCairo(benchmark::State& state)
{
    BareForm form;
    for ([[maybe_unused]] auto _ : state)
        form.Paint();
}
BENCHMARK(PaintFormByCairo)->Unit(benchmark::kMicrosecond);

void MeasureNewFormByPango(benchmark::State& state)
{
    // One pixel will do, as nothing is painted and the context only serves the measuring.
    Surface const surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, 1, 1));
    Cairo const cairo(cairo_create(surface.get()));
    // One layout serves all texts and keeps its font when the text changes.
    Layout const layout = MakeLabel(cairo.get(), L"");
    for ([[maybe_unused]] auto _ : state) {
        // Asked for in each pass, so the rows are numbered from whatever it returns then.
        int const first = GetFirstNumber(Texts::kNew);
        for (int row = 0; row < kRows; ++row) {
            RowTexts const texts(first + row);
            for (std::wstring const* const text :
                {&texts.label, &texts.box, &texts.radio, &texts.button}) {
                std::string const bytes(text->begin(), text->end());
                int width = 0, height = 0;
                pango_layout_set_text(layout.get(), bytes.data(), int(bytes.size()));
                // The new text has discarded the former result, so this call makes Pango lay it
                // out.
                pango_layout_get_pixel_size(layout.get(), &width, &height);
                benchmark::DoNotOptimize(width);
            }
        }
    }
}
BENCHMARK(MeasureNewFormByPango)->Unit(benchmark::kMicrosecond);

} // namespace
