#include "platform/gdi/drawing.h"

#include "platform/base/fonts.h"
#include "platform/desktop/settings.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cwchar>

namespace platform {
namespace {

constexpr int kFontSize = 12;

using FontDescription =
    std::unique_ptr<PangoFontDescription, Releaser<pango_font_description_free>>;

FontDescription Describe(HFONT handle)
{
    auto const object = Find<FontObject>(handle);
    auto const font = object ? object->description : GetSystemFont();
    auto const size = font.lfHeight ? std::abs(font.lfHeight) : kFontSize;
    FontDescription description(pango_font_description_new());
    pango_font_description_set_family(description.get(), GetFontFamily(font.lfFaceName).c_str());
    pango_font_description_set_absolute_size(description.get(), size * PANGO_SCALE);
    if (font.lfWeight >= FW_BOLD)
        pango_font_description_set_weight(description.get(), PANGO_WEIGHT_BOLD);
    if (font.lfItalic)
        pango_font_description_set_style(description.get(), PANGO_STYLE_ITALIC);
    return description;
}

} // namespace

int ToPixels(int units)
{
    return static_cast<int>(std::lround(units * GetSystemSettings().interfaceScale));
}

int GetLineWidth()
{
    return std::max(ToPixels(1), 1);
}

LOGFONTW GetSystemFont()
{
    LOGFONTW font = {};
    font.lfHeight = -ToPixels(kFontSize);
    font.lfWeight = FW_NORMAL;
    std::wcscpy(font.lfFaceName, kInterfaceFont);
    return font;
}

Cairo OpenCairo(HDC handle)
{
    auto const dc = Find<DeviceContext>(handle);
    Cairo cairo(cairo_create(dc->pixels.get()));
    for (auto const& part : dc->GetClip().GetRects())
        cairo_rectangle(cairo.get(), part.left, part.top, GetWidth(part), GetHeight(part));
    cairo_clip(cairo.get());
    cairo_translate(cairo.get(), dc->GetOrigin().x, dc->GetOrigin().y);
    return cairo;
}

void SetColour(cairo_t* cairo, Colour const& colour)
{
    cairo_set_source_rgb(cairo, colour.red, colour.green, colour.blue);
}

void FillRect(cairo_t* cairo, RECT const& rect, Colour const& colour)
{
    SetColour(cairo, colour);
    cairo_rectangle(cairo, rect.left, rect.top, GetWidth(rect), GetHeight(rect));
    cairo_fill(cairo);
}

Label::Label(std::wstring_view text, HFONT font)
{
    thread_local std::unique_ptr<PangoContext, Releaser<g_object_unref>> const context(
        pango_font_map_create_context(pango_cairo_font_map_get_default()));
    pango_context_set_base_dir(context.get(), PANGO_DIRECTION_LTR);
    mLayout.reset(pango_layout_new(context.get()));
    pango_layout_set_auto_dir(mLayout.get(), FALSE);
    pango_layout_set_font_description(mLayout.get(), Describe(font).get());
    auto const bytes = ToUtf8(text);
    pango_layout_set_text(mLayout.get(), bytes.data(), static_cast<int>(bytes.size()));
}

void Label::SetWidth(int width)
{
    pango_layout_set_width(mLayout.get(), width * PANGO_SCALE);
    pango_layout_set_wrap(mLayout.get(), PANGO_WRAP_WORD_CHAR);
}

void Label::Shorten(int width)
{
    pango_layout_set_width(mLayout.get(), width * PANGO_SCALE);
    pango_layout_set_ellipsize(mLayout.get(), PANGO_ELLIPSIZE_END);
    pango_layout_set_single_paragraph_mode(mLayout.get(), TRUE);
}

void Label::Underline(std::wstring_view before)
{
    auto* const line = pango_attr_underline_new(PANGO_UNDERLINE_SINGLE);
    line->start_index = static_cast<guint>(ToUtf8(before).size());
    line->end_index = line->start_index + 1; // all bytes of a character count as one
    auto* const attributes = pango_attr_list_new();
    pango_attr_list_insert(attributes, line);
    pango_layout_set_attributes(mLayout.get(), attributes);
    pango_attr_list_unref(attributes);
}

SIZE Label::GetSize() const
{
    SIZE size;
    pango_layout_get_pixel_size(mLayout.get(), &size.cx, &size.cy);
    return size;
}

std::vector<Label::Line> Label::GetLines() const
{
    std::vector<Line> lines;
    auto const* const text = pango_layout_get_text(mLayout.get());
    auto const toPlace = [=](int byte) {
        return static_cast<std::size_t>(g_utf8_pointer_to_offset(text, text + byte));
    };
    for (auto* each = pango_layout_get_lines_readonly(mLayout.get()); each; each = each->next) {
        auto* const line = static_cast<PangoLayoutLine*>(each->data);
        PangoRectangle extents;
        pango_layout_line_get_pixel_extents(line, nullptr, &extents);
        lines.push_back(
            {toPlace(line->start_index), toPlace(line->start_index + line->length), extents.width});
    }
    return lines;
}

int Label::GetByte(std::size_t place) const
{
    auto const* const text = pango_layout_get_text(mLayout.get());
    return static_cast<int>(g_utf8_offset_to_pointer(text, static_cast<glong>(place)) - text);
}

int Label::GetX(std::size_t place) const
{
    PangoRectangle position;
    pango_layout_index_to_pos(mLayout.get(), GetByte(place), &position);
    return PANGO_PIXELS(position.x);
}

std::vector<std::pair<int, int>> Label::GetReach(std::size_t start, std::size_t end) const
{
    int* ends = nullptr;
    int count = 0;
    pango_layout_line_get_x_ranges(pango_layout_get_line_readonly(mLayout.get(), 0), GetByte(start),
        GetByte(end), &ends, &count);
    std::vector<std::pair<int, int>> reach;
    for (int i = 0; i < 2 * count; i += 2)
        reach.emplace_back(PANGO_PIXELS(ends[i]), PANGO_PIXELS(ends[i + 1]));
    g_free(ends);
    return reach;
}

std::size_t Label::FindPlace(int x) const
{
    int byte = 0, isBehind = 0;
    pango_layout_xy_to_index(mLayout.get(), x * PANGO_SCALE, 0, &byte, &isBehind);
    auto const* const text = pango_layout_get_text(mLayout.get());
    return static_cast<std::size_t>(g_utf8_pointer_to_offset(text, text + byte) + isBehind);
}

void Label::Draw(cairo_t* cairo, POINT position, Colour const& colour) const
{
    SetColour(cairo, colour);
    cairo_move_to(cairo, position.x, position.y);
    pango_cairo_show_layout(cairo, mLayout.get());
}

} // namespace platform
