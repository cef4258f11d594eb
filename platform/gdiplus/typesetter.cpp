#include "platform/gdiplus/typesetter.h"

#include "platform/base/text.h"

#include <hb-ot.h>

#include <utility>

namespace Gdiplus {
namespace {

// Of each half of the kept texts: room for about two thousand drawn labels.
constexpr std::size_t kMostKeptBytes = 4 << 20;

bool operator==(TextLook const& a, TextLook const& b)
{
    return a.family == b.family && a.style == b.style && a.size == b.size
        && a.wrapWidth == b.wrapWidth && a.smooth == b.smooth && a.proportional == b.proportional
        && a.text == b.text;
}

std::size_t GetHash(TextLook const& look)
{
    auto hash = std::hash<std::wstring_view>()(look.text);
    auto const family = reinterpret_cast<std::size_t>(look.family);
    for (auto const value : {family, std::size_t(look.size), std::size_t(look.wrapWidth),
             std::size_t(look.style * 4 + look.smooth * 2 + look.proportional)})
        hash = (hash ^ value) * 0x9E3779B97F4A7C15;
    return hash;
}

// Letters of European languages: each stands for itself.
bool IsSimple(std::wstring_view text)
{
    constexpr wchar_t kSoftHyphen = 0xAD;
    return std::all_of(text.begin(), text.end(), [](wchar_t c) {
        return (c >= L' ' && c <= L'~') || (c >= 0xA0 && c < 0x250 && c != kSoftHyphen)
            || (c >= 0x1E00 && c < 0x1F00) || (c >= 0x2010 && c < 0x2028);
    });
}

SetLine MeasureRow(PangoGlyphString const& row, std::wstring_view text)
{
    auto const count = static_cast<std::size_t>(row.num_glyphs);
    auto const blanks = std::min(count, text.size() - (text.find_last_not_of(L' ') + 1));
    auto const measure = [&](std::size_t from, std::size_t to) {
        long long width = 0; // Pango's own numbers end at two million pixels
        for (auto i = from; i < to; ++i)
            width += row.glyphs[i].geometry.width;
        return static_cast<int>((width + PANGO_SCALE / 2) / PANGO_SCALE);
    };
    return {measure(0, count - blanks), measure(count - blanks, count)};
}

bool HasColors(PangoLayoutLine const* line)
{
    for (auto const* run = line->runs; run; run = run->next) {
        auto* const font = static_cast<PangoGlyphItem*>(run->data)->item->analysis.font;
        auto* const face = hb_font_get_face(pango_font_get_hb_font(font));
        if (hb_ot_color_has_png(face) || hb_ot_color_has_layers(face))
            return true;
    }
    return false;
}

SetLine MeasureLine(PangoLayoutLine* line)
{
    PangoRectangle extents;
    pango_layout_line_get_extents(line, nullptr, &extents);
    auto const whole = PANGO_PIXELS(extents.width);
    auto const hasColors = HasColors(line);

    auto const* const text = pango_layout_get_text(line->layout);
    auto const end = line->start_index + line->length;
    auto inkEnd = end;
    while (inkEnd > line->start_index && (text[inkEnd - 1] == ' ' || text[inkEnd - 1] == '\t'))
        --inkEnd;
    if (inkEnd == end)
        return {whole, 0, hasColors};

    int* ranges = nullptr;
    int count = 0;
    pango_layout_line_get_x_ranges(line, line->start_index, inkEnd, &ranges, &count);
    int width = 0;
    for (int i = 0; i < count; ++i)
        width += ranges[2 * i + 1] - ranges[2 * i];
    g_free(ranges);
    return {PANGO_PIXELS(width), whole - PANGO_PIXELS(width), hasColors};
}

// Answers the bytes it took.
template <class Show> std::size_t DrawLine(SetLine& set, PangoRectangle ink, Show const& show)
{
    pango_extents_to_pixels(&ink, nullptr);
    if (ink.width <= 0 || ink.height <= 0)
        return 0;
    set.left = ink.x;
    set.top = ink.y;
    set.mask.reset(pixman_image_create_bits(PIXMAN_a8, ink.width, ink.height, nullptr, 0));

    auto* const mask = set.mask.get();
    SurfacePtr const surface(
        cairo_image_surface_create_for_data(reinterpret_cast<BYTE*>(pixman_image_get_data(mask)),
            CAIRO_FORMAT_A8, ink.width, ink.height, pixman_image_get_stride(mask)));
    ContextPtr const context(cairo_create(surface.get()));
    // Adding is the one operation that is fast on coverage.
    cairo_set_operator(context.get(), CAIRO_OPERATOR_ADD);
    cairo_move_to(context.get(), -ink.x, -ink.y);
    show(context.get());
    return std::size_t(ink.width) * ink.height;
}

} // namespace

Typesetter& Typesetter::OfThread()
{
    thread_local Typesetter typesetter;
    return typesetter;
}

Typesetter::Typesetter()
{
    std::unique_ptr<PangoAttrList, Releaser<pango_attr_list_unref>> const plainBreaks(
        pango_attr_list_new());
    pango_attr_list_insert(plainBreaks.get(), pango_attr_insert_hyphens_new(FALSE));
    for (int i = 0; i < 4; ++i) {
        bool const smooth = i & 2, proportional = i & 1;
        ObjectPtr<PangoContext> const context(
            pango_font_map_create_context(pango_cairo_font_map_get_default()));
        std::unique_ptr<cairo_font_options_t, Releaser<cairo_font_options_destroy>> const options(
            cairo_font_options_create());
        cairo_font_options_set_antialias(
            options.get(), smooth ? CAIRO_ANTIALIAS_GRAY : CAIRO_ANTIALIAS_NONE);
        cairo_font_options_set_hint_style(options.get(), CAIRO_HINT_STYLE_SLIGHT);
        cairo_font_options_set_hint_metrics(
            options.get(), proportional ? CAIRO_HINT_METRICS_OFF : CAIRO_HINT_METRICS_ON);
        pango_context_set_round_glyph_positions(context.get(), !proportional);
        pango_cairo_context_set_font_options(context.get(), options.get());
        pango_context_set_base_dir(context.get(), PANGO_DIRECTION_LTR);
        auto& layout = mLayouts[smooth][proportional];
        layout.reset(pango_layout_new(context.get()));
        // Whatever the script: a Hebrew label, too, begins at the left and ends with its full stop.
        pango_layout_set_auto_dir(layout.get(), FALSE);
        pango_layout_set_wrap(layout.get(), PANGO_WRAP_WORD_CHAR);
        pango_layout_set_attributes(layout.get(), plainBreaks.get());
    }
}

bool Typesetter::SetInRow(KeptText& kept)
{
    if (kept.look.wrapWidth > 0 || !IsSimple(kept.text))
        return false;
    auto const& analysis = FindRowFont(kept.look);
    auto const text = platform::ToUtf8(kept.text);
    kept.row.reset(pango_glyph_string_new());
    pango_shape_with_flags(text.data(), static_cast<int>(text.size()), nullptr, 0, &analysis,
        kept.row.get(), kept.look.proportional ? PANGO_SHAPE_NONE : PANGO_SHAPE_ROUND_POSITIONS);
    auto const isThere = [](PangoGlyphInfo const& info) {
        return (info.glyph & PANGO_GLYPH_UNKNOWN_FLAG) == 0;
    };
    auto const* const glyphs = kept.row->glyphs;
    if (!std::all_of(glyphs, glyphs + kept.row->num_glyphs, isThere)) {
        kept.row.reset();
        return false;
    }
    kept.rowFont.reset(PANGO_FONT(g_object_ref(analysis.font)));
    return true;
}

PangoAnalysis& Typesetter::FindRowFont(TextLook const& look)
{
    constexpr std::size_t kMostFonts = 32;

    auto const isWanted = [&](RowFont const& font) {
        return font.family == look.family && font.style == look.style && font.size == look.size
            && font.smooth == look.smooth && font.proportional == look.proportional;
    };
    auto const found = std::find_if(mRowFonts.begin(), mRowFonts.end(), isWanted);
    if (found != mRowFonts.end())
        return found->sample->analysis;

    if (mRowFonts.size() == kMostFonts)
        mRowFonts.erase(mRowFonts.begin());
    auto* const context = pango_layout_get_context(GetLayout(look));
    pango_context_set_font_description(
        context, DescribeFont(*look.family, look.style, look.size).get());
    auto* const items = pango_itemize(context, "x", 0, 1, nullptr, nullptr);
    mRowFonts.push_back({look.family, look.style, look.size, look.smooth, look.proportional, {}});
    mRowFonts.back().sample.reset(static_cast<PangoItem*>(items->data));
    g_list_free(items);
    return mRowFonts.back().sample->analysis;
}

PangoLayout* Typesetter::LayOut(KeptText const& kept)
{
    auto const& look = kept.look;
    auto* const layout = GetLayout(look);
    if (std::exchange(mLaidOut, &kept) == &kept)
        return layout;
    pango_layout_set_font_description(
        layout, DescribeFont(*look.family, look.style, look.size).get());
    pango_layout_set_width(layout, look.wrapWidth > 0 ? look.wrapWidth * PANGO_SCALE : -1);
    auto const text = platform::ToUtf8(look.text);
    pango_layout_set_text(layout, text.data(), static_cast<int>(text.size()));
    return layout;
}

Typesetter::KeptText& Typesetter::Find(TextLook const& look)
{
    auto const hash = GetHash(look);
    auto found = mLatest.find(hash);
    if (found == mLatest.end()) {
        if (mLatestBytes > kMostKeptBytes) {
            mOlder = std::exchange(mLatest, {});
            mLatestBytes = 0;
        }
        auto older = mOlder.extract(hash);
        found = older ? mLatest.insert(std::move(older)).position : mLatest.try_emplace(hash).first;
        mLatestBytes += found->second.bytes;
    }

    auto& kept = found->second;
    if (!(kept.look == look)) {
        kept = {};
        kept.text = look.text;
        kept.look = look;
        kept.look.text = kept.text;
        mLaidOut = nullptr; // an older text may have had this place
        if (kept.text.empty()) {
            kept.lines.push_back({0, 0});
            kept.drawn = true;
        } else if (SetInRow(kept)) {
            kept.lines.push_back(MeasureRow(*kept.row, kept.text));
        } else {
            for (auto* line = pango_layout_get_lines_readonly(LayOut(kept)); line;
                 line = line->next)
                kept.lines.push_back(MeasureLine(static_cast<PangoLayoutLine*>(line->data)));
        }
        constexpr std::size_t kBytesOfLetter = sizeof(wchar_t) + sizeof(PangoGlyphInfo);
        Count(kept, sizeof kept + look.text.size() * kBytesOfLetter);
    }
    return kept;
}

void Typesetter::Count(KeptText& kept, std::size_t bytes)
{
    kept.bytes += bytes;
    mLatestBytes += bytes;
}

std::vector<SetLine> const& Typesetter::Measure(TextLook const& look)
{
    return Find(look).lines;
}

std::vector<SetLine> const& Typesetter::Draw(TextLook const& look)
{
    auto& kept = Find(look);
    if (std::exchange(kept.drawn, true))
        return kept.lines;
    PangoRectangle ink;
    if (auto const row = std::move(kept.row)) {
        auto const font = std::move(kept.rowFont);
        pango_glyph_string_extents(row.get(), font.get(), &ink, nullptr);
        Count(kept, DrawLine(kept.lines.front(), ink, [&](cairo_t* context) {
            pango_cairo_show_glyph_string(context, font.get(), row.get());
        }));
        return kept.lines;
    }
    auto* next = pango_layout_get_lines_readonly(LayOut(kept));
    for (auto& set : kept.lines) {
        auto* const line = static_cast<PangoLayoutLine*>(next->data);
        pango_layout_line_get_extents(line, &ink, nullptr);
        Count(kept, DrawLine(set, ink, [&](cairo_t* context) {
            pango_cairo_show_layout_line(context, line);
        }));
        next = next->next;
    }
    return kept.lines;
}

PangoLayout* Typesetter::LayOut(TextLook const& look)
{
    return LayOut(Find(look));
}

} // namespace Gdiplus
