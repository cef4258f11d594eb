#include "platform/gdiplus/typesetter.h"

#include "platform/base/text.h"
#include "platform/gdiplus/gdiplus_internal.h"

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

using FontDescriptionPtr =
    std::unique_ptr<PangoFontDescription, Releaser<pango_font_description_free>>;

FontDescriptionPtr DescribeFont(TextLook const& look)
{
    FontDescriptionPtr description(pango_font_description_new());
    pango_font_description_set_family_static(description.get(), look.family->name.c_str());
    // Whatever is left out would come from the font that was last in use.
    pango_font_description_set_weight(
        description.get(), look.style & FontStyleBold ? PANGO_WEIGHT_BOLD : PANGO_WEIGHT_NORMAL);
    pango_font_description_set_style(
        description.get(), look.style & FontStyleItalic ? PANGO_STYLE_ITALIC : PANGO_STYLE_NORMAL);
    pango_font_description_set_absolute_size(description.get(), look.size);
    return description;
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

PangoRectangle ToPixels(cairo_text_extents_t const& extents)
{
    auto const left = std::floor(extents.x_bearing), top = std::floor(extents.y_bearing);
    auto const right = std::ceil(extents.x_bearing + extents.width);
    auto const bottom = std::ceil(extents.y_bearing + extents.height);
    return {static_cast<int>(left), static_cast<int>(top), static_cast<int>(right - left),
        static_cast<int>(bottom - top)};
}

// The ink is given in pixels. Answers the bytes it took.
template <class Show> std::size_t DrawLine(SetLine& set, PangoRectangle ink, Show const& show)
{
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
    cairo_translate(context.get(), -ink.x, -ink.y);
    cairo_move_to(context.get(), 0, 0);
    show(context.get());
    return std::size_t(ink.width) * ink.height;
}

} // namespace

FontOptions MakeFontOptions(bool smooth, bool proportional)
{
    FontOptions options(cairo_font_options_create());
    cairo_font_options_set_antialias(
        options.get(), smooth ? CAIRO_ANTIALIAS_GRAY : CAIRO_ANTIALIAS_NONE);
    cairo_font_options_set_hint_style(options.get(), CAIRO_HINT_STYLE_SLIGHT);
    cairo_font_options_set_hint_metrics(
        options.get(), proportional ? CAIRO_HINT_METRICS_OFF : CAIRO_HINT_METRICS_ON);
    return options;
}

Typesetter& Typesetter::OfThread()
{
    thread_local Typesetter typesetter;
    return typesetter;
}

PangoLayout* Typesetter::GetLayout(TextLook const& look)
{
    auto& layout = mLayouts[look.smooth][look.proportional];
    if (layout)
        return layout.get();

    ObjectPtr<PangoContext> const context(
        pango_font_map_create_context(pango_cairo_font_map_get_default()));
    pango_cairo_context_set_font_options(
        context.get(), MakeFontOptions(look.smooth, look.proportional).get());
    pango_context_set_round_glyph_positions(context.get(), !look.proportional);
    pango_context_set_base_dir(context.get(), PANGO_DIRECTION_LTR);
    layout.reset(pango_layout_new(context.get()));
    // Whatever the script: a Hebrew label, too, begins at the left and ends with its full stop.
    pango_layout_set_auto_dir(layout.get(), FALSE);
    pango_layout_set_wrap(layout.get(), PANGO_WRAP_WORD_CHAR);
    std::unique_ptr<PangoAttrList, Releaser<pango_attr_list_unref>> const plainBreaks(
        pango_attr_list_new());
    pango_attr_list_insert(plainBreaks.get(), pango_attr_insert_hyphens_new(FALSE));
    pango_layout_set_attributes(layout.get(), plainBreaks.get());
    return layout.get();
}

RowFont& Typesetter::FindRowFont(TextLook const& look)
{
    constexpr std::size_t kMostFonts = 32;

    auto const found = std::find_if(
        mRowFonts.begin(), mRowFonts.end(), [&](RowFont const& font) { return font.IsFor(look); });
    if (found != mRowFonts.end())
        return *found;
    if (mRowFonts.size() == kMostFonts)
        mRowFonts.erase(mRowFonts.begin());
    return mRowFonts.emplace_back(look);
}

PangoLayout* Typesetter::LayOut(KeptText const& kept)
{
    auto const& look = kept.look;
    auto* const layout = GetLayout(look);
    if (std::exchange(mLaidOut, &kept) == &kept)
        return layout;
    pango_layout_set_font_description(layout, DescribeFont(look).get());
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
        } else if (look.wrapWidth == 0 && (kept.row = FindRowFont(look).Set(kept.text))) {
            kept.lines.push_back({kept.row->width, kept.row->blanks});
        } else {
            for (auto* line = pango_layout_get_lines_readonly(LayOut(kept)); line;
                 line = line->next)
                kept.lines.push_back(MeasureLine(static_cast<PangoLayoutLine*>(line->data)));
        }
        constexpr std::size_t kBytesOfLetter = sizeof(wchar_t) + sizeof(cairo_glyph_t);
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
    if (auto const row = std::exchange(kept.row, {})) {
        auto const count = static_cast<int>(row->letters.size());
        cairo_text_extents_t extents;
        cairo_scaled_font_glyph_extents(row->font.get(), row->letters.data(), count, &extents);
        Count(kept, DrawLine(kept.lines.front(), ToPixels(extents), [&](cairo_t* context) {
            cairo_set_scaled_font(context, row->font.get());
            cairo_show_glyphs(context, row->letters.data(), count);
        }));
        return kept.lines;
    }
    PangoRectangle ink;
    auto* next = pango_layout_get_lines_readonly(LayOut(kept));
    for (auto& set : kept.lines) {
        auto* const line = static_cast<PangoLayoutLine*>(next->data);
        pango_layout_line_get_extents(line, &ink, nullptr);
        pango_extents_to_pixels(&ink, nullptr);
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
