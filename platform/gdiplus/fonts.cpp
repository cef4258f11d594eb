#include "platform/base/fonts.h"
#include "platform/gdiplus/font_files.h"
#include "platform/gdiplus/gdiplus_internal.h"

#include <glib.h>
#include <hb-ot.h>

#include <algorithm>
#include <map>

namespace Gdiplus {
namespace {

constexpr REAL kLargestFont = 10000;

// Another family stands in for a missing one, under its own names. A face such as a condensed one
// may be known as a family of its own and as a part of a larger one.
bool IsInstalled(GpFontFamily const& family)
{
    auto* const face = family.GetStyle(FontStyleRegular).face;
    unsigned count = 0;
    auto const* const names = hb_ot_name_list_names(face, &count);
    return std::any_of(names, names + count, [&](hb_ot_name_entry_t const& entry) {
        if (entry.name_id != HB_OT_NAME_ID_FONT_FAMILY
            && entry.name_id != HB_OT_NAME_ID_TYPOGRAPHIC_FAMILY)
            return false;
        char name[256];
        unsigned size = sizeof name;
        hb_ot_name_get_utf8(face, entry.name_id, entry.language, &size, name);
        return g_ascii_strcasecmp(name, family.name.c_str()) == 0;
    });
}

// Families are found by name again and again, and stay.
GpFontFamily* FindFamily(std::string const& name)
{
    static std::mutex mutex;
    static auto& families = *new std::map<std::string, std::unique_ptr<GpFontFamily>>;

    std::lock_guard const lock(mutex);
    auto const [entry, isNew] = families.try_emplace(name);
    if (isNew) {
        auto family = std::make_unique<GpFontFamily>(name);
        if (IsInstalled(*family))
            entry->second = std::move(family);
    }
    return entry->second.get();
}

FontMetrics ReadMetrics(hb_face_t* face)
{
    std::unique_ptr<hb_font_t, Releaser<hb_font_destroy>> const unscaled(hb_font_create(face));
    hb_font_extents_t extents{};
    hb_font_get_h_extents(unscaled.get(), &extents);
    auto const convert = [](int value) { return static_cast<UINT16>(std::abs(value)); };
    return {convert(hb_face_get_upem(face)), convert(extents.ascender), convert(extents.descender),
        convert(extents.ascender - extents.descender + extents.line_gap)};
}

} // namespace

auto GpFontFamily::GetStyle(INT style) const -> Style const&
{
    auto& wanted = mStyles[style & FontStyleBoldItalic];
    std::call_once(wanted.found, [&] {
        constexpr double kAnySize = 16;
        wanted.face = GetFace(FindFontFile(*this, style, kAnySize));
        wanted.metrics = ReadMetrics(wanted.face);
    });
    return wanted;
}

namespace DllExports {

Status GdipCreateFontFamilyFromName(
    WCHAR const* name, GpFontCollection* collection, GpFontFamily** family)
{
    if (!name || collection)
        return InvalidParameter;
    *family = FindFamily(platform::GetFontFamily(name));
    return *family ? Ok : FontFamilyNotFound;
}

Status GdipGetGenericFontFamilySansSerif(GpFontFamily** family)
{
    // Always the same, so that text comes out alike on all machines that have it.
    static auto& generic = *new GpFontFamily("DejaVu Sans");
    *family = &generic;
    return Ok;
}

Status GdipDeleteFontFamily(GpFontFamily*)
{
    return Ok;
}

Status GdipCreateFont(GpFontFamily const* family, REAL emSize, INT style, Unit, GpFont** font)
{
    if (!family || !(emSize > 0 && emSize <= kLargestFont))
        return InvalidParameter;
    *font = new GpFont{family, emSize, style};
    return Ok;
}

Status GdipDeleteFont(GpFont* font)
{
    delete font;
    return Ok;
}

Status GdipGetFamily(GpFont* font, GpFontFamily** family)
{
    return Use(font, [&](GpFont& f) { *family = const_cast<GpFontFamily*>(f.family); });
}

Status GdipGetFontStyle(GpFont* font, INT* style)
{
    return Use(font, [&](GpFont& f) { *style = f.style; });
}

Status GdipGetFontSize(GpFont* font, REAL* size)
{
    return Use(font, [&](GpFont& f) { *size = f.size; });
}

Status GdipGetEmHeight(GpFontFamily const* family, INT style, UINT16* height)
{
    return Use(family, [&](GpFontFamily const& f) { *height = f.GetMetrics(style).emHeight; });
}

Status GdipGetCellAscent(GpFontFamily const* family, INT style, UINT16* ascent)
{
    return Use(family, [&](GpFontFamily const& f) { *ascent = f.GetMetrics(style).ascent; });
}

Status GdipGetCellDescent(GpFontFamily const* family, INT style, UINT16* descent)
{
    return Use(family, [&](GpFontFamily const& f) { *descent = f.GetMetrics(style).descent; });
}

Status GdipGetLineSpacing(GpFontFamily const* family, INT style, UINT16* spacing)
{
    return Use(family, [&](GpFontFamily const& f) { *spacing = f.GetMetrics(style).lineSpacing; });
}

} // namespace DllExports
} // namespace Gdiplus
