#include "platform/base/fonts.h"
#include "platform/gdi/drawing.h"
#include "platform/gdiplus/gdiplus_internal.h"
#include "platform/gdiplus/typesetter.h"

#include <hb-ot.h>
#include <pango/pangocairo.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <utility>

namespace platform {
namespace {

using LayoutPtr = std::unique_ptr<PangoLayout, Releaser<g_object_unref>>;
using ContextPtr = std::unique_ptr<PangoContext, Releaser<g_object_unref>>;

// Held by whoever needs fonts: cairo opens their files in all threads at once, which spoils its
// memory.
std::mutex fontsInUse;

// Without any font no text has a size, and no window is of use. Only bare containers have none.
void EndWithoutFonts(PangoContext* context)
{
    std::unique_ptr<PangoFontDescription, Releaser<pango_font_description_free>> const any(
        pango_font_description_from_string("Sans 12"));
    std::unique_ptr<PangoFont, Releaser<g_object_unref>> const font(
        pango_context_load_font(context, any.get()));
    if (font)
        return;
    std::fputs("There is no font. Install one, such as fonts-roboto-unhinted.\n", stderr);
    std::exit(EXIT_FAILURE);
}

// As simple texts are drawn without Pango, so that letters stay the same when a text changes.
ContextPtr MakeContext(bool smooth, bool proportional)
{
    std::unique_ptr<cairo_font_options_t, Releaser<cairo_font_options_destroy>> const options(
        cairo_font_options_create());
    cairo_font_options_set_antialias(
        options.get(), smooth ? CAIRO_ANTIALIAS_GRAY : CAIRO_ANTIALIAS_NONE);
    cairo_font_options_set_hint_style(options.get(), CAIRO_HINT_STYLE_SLIGHT);
    cairo_font_options_set_hint_metrics(
        options.get(), proportional ? CAIRO_HINT_METRICS_OFF : CAIRO_HINT_METRICS_ON);

    ContextPtr context(pango_font_map_create_context(pango_cairo_font_map_get_default()));
    pango_cairo_context_set_font_options(context.get(), options.get());
    pango_context_set_round_glyph_positions(context.get(), !proportional);
    // Of paragraphs without any letter that tells.
    pango_context_set_base_dir(context.get(), PANGO_DIRECTION_LTR);
    [[maybe_unused]] static bool const hasFont = (EndWithoutFonts(context.get()), true);
    return context;
}

LayoutPtr MakeLayout(ContextPtr const& context)
{
    LayoutPtr layout(pango_layout_new(context.get()));
    pango_layout_set_wrap(layout.get(), PANGO_WRAP_WORD_CHAR);
    return layout;
}

void SetFont(LayoutPtr const& layout, std::string const& family, bool bold, bool italic, int size)
{
    std::unique_ptr<PangoFontDescription, Releaser<pango_font_description_free>> const font(
        pango_font_description_new());
    pango_font_description_set_family(font.get(), family.c_str());
    // Whatever is left out would come from the font that was last in use.
    pango_font_description_set_weight(font.get(), bold ? PANGO_WEIGHT_BOLD : PANGO_WEIGHT_NORMAL);
    pango_font_description_set_style(font.get(), italic ? PANGO_STYLE_ITALIC : PANGO_STYLE_NORMAL);
    pango_font_description_set_absolute_size(font.get(), size);
    pango_layout_set_font_description(layout.get(), font.get());
}

using Attributes = std::unique_ptr<PangoAttrList, Releaser<pango_attr_list_unref>>;

// Pango ends the program where it breaks a line within what readers see as one character, such as a
// blank and its accent, or a letter and a skin tone.
void KeepCharactersWhole(std::string const& text, Attributes const& list)
{
    auto const size = static_cast<int>(text.size());
    std::vector<PangoLogAttr> places(
        static_cast<std::size_t>(g_utf8_strlen(text.data(), size)) + 1);
    pango_get_log_attrs(text.data(), size, /*level=*/-1, pango_language_get_default(),
        places.data(), static_cast<int>(places.size()));
    auto const* last = text.data();
    for (std::size_t i = 1; i + 1 < places.size(); ++i) {
        auto const* const next = g_utf8_next_char(last);
        if (places[i].is_line_break && !places[i].is_cursor_position) {
            auto* const whole = pango_attr_allow_breaks_new(FALSE);
            whole->start_index = static_cast<guint>(last - text.data());
            whole->end_index = static_cast<guint>(g_utf8_next_char(next) - text.data());
            pango_attr_list_insert(list.get(), whole);
        }
        last = next;
    }
}

// Words that are broken get no hyphen, which would look like a part of them.
void SetText(LayoutPtr const& layout, std::wstring_view text)
{
    constexpr wchar_t kFirstMark = 0x300;
    Attributes const list(pango_attr_list_new());
    pango_attr_list_insert(list.get(), pango_attr_insert_hyphens_new(FALSE));
    auto const bytes = ToUtf8(text);
    if (std::any_of(text.begin(), text.end(), [](wchar_t c) { return c >= kFirstMark; }))
        KeepCharactersWhole(bytes, list);
    pango_layout_set_attributes(layout.get(), list.get());
    pango_layout_set_text(layout.get(), bytes.data(), static_cast<int>(bytes.size()));
}

// At which side lines begin, unless their first letter decides
void SetStart(LayoutPtr const& layout, std::optional<bool> atRight)
{
    pango_layout_set_auto_dir(layout.get(), !atRight);
    pango_context_set_base_dir(pango_layout_get_context(layout.get()),
        atRight.value_or(false) ? PANGO_DIRECTION_RTL : PANGO_DIRECTION_LTR);
}

bool BeginsAtRight(PangoLayoutLine const* line)
{
    return line->resolved_dir == PANGO_DIRECTION_RTL;
}

// Pango would lift the letters behind Chinese ones, but not those before them.
void PutOnOneBaseline(PangoLayoutLine const* line)
{
    bool wasLifted = false;
    for (auto* run = line->runs; run; run = run->next)
        wasLifted |= std::exchange(static_cast<PangoLayoutRun*>(run->data)->y_offset, 0) != 0;
    if (wasLifted)
        pango_layout_get_lines(line->layout); // forgets where their ink was
}

// The lines of a font are as high, and have their baseline, as if it had all letters itself: a text
// stays where it is when letters of other fonts join it.
class PangoLabel : public Label {
public:
    PangoLabel(std::wstring_view text, LOGFONTW const& font, Writing writing)
        : mLayout(MakeLayout(MakeContext(/*smooth=*/true, /*proportional=*/false)))
    {
        SetFont(mLayout, GetFontFamily(font.lfFaceName), font.lfWeight >= FW_BOLD, font.lfItalic,
            std::abs(font.lfHeight) * PANGO_SCALE);
        if (writing != Writing::ByFirstLetter)
            SetStart(mLayout, writing == Writing::FromRight);
        SetText(mLayout, text);
    }

    void SetWidth(int width) override
    {
        pango_layout_set_width(mLayout.get(), width * PANGO_SCALE);
    }

    void Shorten(int width) override
    {
        SetWidth(width);
        pango_layout_set_ellipsize(mLayout.get(), PANGO_ELLIPSIZE_END);
        pango_layout_set_single_paragraph_mode(mLayout.get(), TRUE);
    }

    void Underline(std::wstring_view before) override
    {
        auto* const line = pango_attr_underline_new(PANGO_UNDERLINE_SINGLE);
        line->start_index = static_cast<guint>(ToUtf8(before).size());
        line->end_index = line->start_index + 1; // all bytes of a character count as one
        auto* const list = pango_layout_get_attributes(mLayout.get());
        pango_attr_list_insert(list, line);
        pango_layout_set_attributes(mLayout.get(), list);
    }

    SIZE GetSize() const override
    {
        std::lock_guard const lock(fontsInUse);
        if (mLine)
            return {GetWidth(mLine), GetLineBounds().height};
        SIZE size;
        pango_layout_get_pixel_size(mLayout.get(), &size.cx, &size.cy);
        size.cy = pango_layout_get_line_count(mLayout.get()) * GetLineBounds().height;
        return size;
    }

    bool FitsInto(int height) const override
    {
        std::lock_guard const lock(fontsInUse);
        auto* const line = GetLine();
        PutOnOneBaseline(line);
        PangoRectangle ink;
        pango_layout_line_get_pixel_extents(line, &ink, nullptr);
        auto const top = GetLineBounds().y;
        return ink.y >= top && ink.y + ink.height <= top + height;
    }

    std::vector<Line> GetLines() const override
    {
        std::lock_guard const lock(fontsInUse);
        std::vector<Line> lines;
        for (auto* each = pango_layout_get_lines_readonly(mLayout.get()); each; each = each->next) {
            auto* const line = static_cast<PangoLayoutLine*>(each->data);
            auto const end = line->start_index + line->length;
            lines.push_back({GetPlace(line->start_index), GetPlace(end), GetWidth(line)});
        }
        return lines;
    }

    void Draw(cairo_t* cairo, POINT position, Colour const& colour) const override
    {
        std::lock_guard const lock(fontsInUse);
        SetColour(cairo, colour);
        auto const bounds = GetLineBounds();
        POINT start = {position.x, position.y - bounds.y};
        if (mLine)
            return Draw(cairo, mLine, start);
        PangoRectangle all;
        pango_layout_get_pixel_extents(mLayout.get(), nullptr, &all);
        for (auto* each = pango_layout_get_lines_readonly(mLayout.get()); each; each = each->next) {
            auto* const line = static_cast<PangoLayoutLine*>(each->data);
            start.x = position.x + (BeginsAtRight(line) ? all.width - GetWidth(line) : 0);
            Draw(cairo, line, start);
            start.y += bounds.height;
        }
    }

    void Choose(std::size_t line) override
    {
        std::lock_guard const lock(fontsInUse);
        int const last = pango_layout_get_line_count(mLayout.get()) - 1;
        mLine =
            pango_layout_get_line_readonly(mLayout.get(), std::min(static_cast<int>(line), last));
    }

    int GetX(Gap const& gap) const override
    {
        std::lock_guard const lock(fontsInUse);
        auto* const line = GetLine();
        bool const isBehind = gap.side != Gap::BeforeNext;
        if (gap.place == (isBehind ? 0 : GetLength(line))) // the line's edge
            return isBehind == BeginsAtRight(line) ? GetWidth(line) : 0;
        auto const character = GetByte(gap.place - isBehind);
        for (auto const& run : GetRuns(line)) {
            if (character >= run.start && character < run.end)
                return FindX(line, run, GetByte(gap.place));
        }
        return 0;
    }

    std::size_t FindCharacter(int x) const override
    {
        std::lock_guard const lock(fontsInUse);
        int byte = 0, isBehind = 0;
        pango_layout_line_x_to_index(GetLine(), x * PANGO_SCALE, &byte, &isBehind);
        return GetPlace(byte);
    }

    Gap GetGap(std::size_t place) const override
    {
        std::lock_guard const lock(fontsInUse);
        auto* const line = GetLine();
        bool const isBehindLast = place < GetLength(line)
            && pango_layout_get_direction(mLayout.get(), GetByte(place - 1)) == line->resolved_dir;
        return {place, isBehindLast ? Gap::BehindLast : Gap::BeforeNext};
    }

    std::optional<std::size_t> FindBeside(std::size_t place, bool right) const override
    {
        std::lock_guard const lock(fontsInUse);
        int byte = 0, behind = 0;
        pango_layout_move_cursor_visually(
            mLayout.get(), /*strong=*/TRUE, GetByte(place), 0, right ? 1 : -1, &byte, &behind);
        auto const* const line = GetLine();
        if (byte < line->start_index || byte > line->start_index + line->length)
            return {};
        return GetPlace(byte) + static_cast<std::size_t>(behind);
    }

    std::vector<std::pair<int, int>> GetReach(std::size_t start, std::size_t end) const override
    {
        std::lock_guard const lock(fontsInUse);
        auto* const line = GetLine();
        auto const first = GetByte(start), next = GetByte(end);
        std::vector<std::pair<int, int>> reach;
        for (auto const& run : GetRuns(line)) {
            if (first >= run.end || next <= run.start)
                continue;
            reach.push_back(std::minmax({FindX(line, run, std::max(first, run.start)),
                FindX(line, run, std::min(next, run.end))}));
        }
        return reach;
    }

private:
    // In pixels, seen from the baseline
    PangoRectangle GetLineBounds() const
    {
        std::unique_ptr<PangoFont, Releaser<g_object_unref>> const font(
            pango_context_load_font(pango_layout_get_context(mLayout.get()),
                pango_layout_get_font_description(mLayout.get())));
        PangoRectangle bounds;
        pango_font_get_glyph_extents(font.get(), PANGO_GLYPH_EMPTY, nullptr, &bounds);
        pango_extents_to_pixels(nullptr, &bounds);
        return bounds;
    }

    static int GetWidth(PangoLayoutLine* line)
    {
        PangoRectangle extents;
        pango_layout_line_get_pixel_extents(line, nullptr, &extents);
        return extents.width;
    }

    static void Draw(cairo_t* cairo, PangoLayoutLine* line, POINT baseline)
    {
        PutOnOneBaseline(line);
        cairo_move_to(cairo, baseline.x, baseline.y);
        pango_cairo_show_layout_line(cairo, line);
    }

    PangoLayoutLine* GetLine() const
    {
        return mLine ? mLine : pango_layout_get_line_readonly(mLayout.get(), 0);
    }
    std::size_t GetLength(PangoLayoutLine const* line) const
    {
        return GetPlace(line->start_index + line->length);
    }

    // A part of a line in one font and direction
    struct Run {
        int start, end; // in bytes
        int startX, endX;
    };
    static std::vector<Run> GetRuns(PangoLayoutLine const* line)
    {
        std::vector<Run> runs;
        int left = 0;
        for (auto* each = line->runs; each; each = each->next) {
            auto const* const run = static_cast<PangoLayoutRun*>(each->data);
            int const start = run->item->offset, end = start + run->item->length;
            int const right = left + pango_glyph_string_get_width(run->glyphs);
            bool const runsRight = run->item->analysis.level % 2 == 0;
            runs.push_back({start, end, runsRight ? left : right, runsRight ? right : left});
            left = right;
        }
        return runs;
    }

    // Asked where a character ends, Pango may leave out its last sign, such as a vowel beside it.
    static int FindX(PangoLayoutLine* line, Run const& run, int byte)
    {
        int x = run.endX;
        if (byte < run.end)
            pango_layout_line_index_to_x(line, byte, /*trailing=*/FALSE, &x);
        return PANGO_PIXELS(x);
    }

    // Where the places of the text, or of its chosen line, begin
    char const* GetStart() const
    {
        return pango_layout_get_text(mLayout.get()) + (mLine ? mLine->start_index : 0);
    }
    int GetByte(std::size_t place) const
    {
        auto const* byte = GetStart();
        for (; place > 0 && *byte; --place)
            byte = g_utf8_next_char(byte);
        return static_cast<int>(byte - pango_layout_get_text(mLayout.get()));
    }
    std::size_t GetPlace(int byte) const
    {
        return static_cast<std::size_t>(
            g_utf8_pointer_to_offset(GetStart(), pango_layout_get_text(mLayout.get()) + byte));
    }

    LayoutPtr mLayout;
    PangoLayoutLine* mLine = nullptr; // the chosen one
};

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

Gdiplus::SetLine MeasureLine(PangoLayoutLine* line)
{
    PangoRectangle extents;
    pango_layout_line_get_extents(line, nullptr, &extents);
    auto const whole = PANGO_PIXELS(extents.width);
    auto const hasColors = HasColors(line);
    bool const beginsAtRight = BeginsAtRight(line);

    auto const* const text = pango_layout_get_text(line->layout);
    auto const length =
        static_cast<std::size_t>(g_utf8_strlen(text + line->start_index, line->length));
    auto const end = line->start_index + line->length;
    auto inkEnd = end;
    while (inkEnd > line->start_index && (text[inkEnd - 1] == ' ' || text[inkEnd - 1] == '\t'))
        --inkEnd;
    if (inkEnd == end)
        return {whole, 0, length, hasColors, beginsAtRight};

    int* ranges = nullptr;
    int count = 0;
    pango_layout_line_get_x_ranges(line, inkEnd, end, &ranges, &count);
    int blanks = 0;
    for (int i = 0; i < count; ++i)
        blanks += ranges[2 * i + 1] - ranges[2 * i];
    g_free(ranges);
    int const width = PANGO_PIXELS(extents.width - blanks);
    return {width, whole - width, length, hasColors, beginsAtRight};
}

// A line is placed by its letters. Blanks at its end go beyond them, to the left as well.
int GetLettersStart(PangoLayoutLine* line)
{
    return BeginsAtRight(line) ? MeasureLine(line).blanks : 0;
}

class PangoTextLayout : public Gdiplus::TextLayout {
public:
    void Set(Gdiplus::TextLook const& look) override
    {
        std::lock_guard const lock(fontsInUse);
        static_assert(Gdiplus::kUnitsInPixel == PANGO_SCALE);
        auto const& layout = GetLayout(look);
        SetFont(layout, look.family->name, look.style & Gdiplus::FontStyleBold,
            look.style & Gdiplus::FontStyleItalic, look.size);
        pango_layout_set_width(
            layout.get(), look.wrapWidth > 0 ? look.wrapWidth * PANGO_SCALE : -1);
        SetStart(layout, look.beginsAtRight);
        SetText(layout, look.text);
        mLines.clear();
        for (auto* line = pango_layout_get_lines_readonly(layout.get()); line; line = line->next) {
            mLines.push_back(static_cast<PangoLayoutLine*>(line->data));
            PutOnOneBaseline(mLines.back());
        }
    }

    std::vector<Gdiplus::SetLine> Measure() const override
    {
        std::lock_guard const lock(fontsInUse);
        std::vector<Gdiplus::SetLine> lines;
        for (auto* const line : mLines)
            lines.push_back(MeasureLine(line));
        return lines;
    }

    RECT GetInk(std::size_t line) const override
    {
        std::lock_guard const lock(fontsInUse);
        PangoRectangle ink;
        pango_layout_line_get_extents(mLines[line], &ink, nullptr);
        pango_extents_to_pixels(&ink, nullptr);
        return MakeRect({ink.x - GetLettersStart(mLines[line]), ink.y}, {ink.width, ink.height});
    }

    void Show(std::size_t line, cairo_t* context) const override
    {
        std::lock_guard const lock(fontsInUse);
        cairo_rel_move_to(context, -GetLettersStart(mLines[line]), 0);
        pango_cairo_show_layout_line(context, mLines[line]);
    }

private:
    LayoutPtr const& GetLayout(Gdiplus::TextLook const& look)
    {
        auto& layout = mLayouts[look.smooth][look.proportional];
        if (!layout)
            layout = MakeLayout(MakeContext(look.smooth, look.proportional));
        return layout;
    }

    LayoutPtr mLayouts[2][2]; // with soft edges, with proportional distances
    std::vector<PangoLayoutLine*> mLines; // of the text
};

} // namespace

Label* MakePangoLabel(std::wstring_view text, LOGFONTW const& font, Writing writing)
{
    return new PangoLabel(text, font, writing);
}

} // namespace platform

Gdiplus::TextLayout* Gdiplus::MakePangoLayout()
{
    return new platform::PangoTextLayout;
}
