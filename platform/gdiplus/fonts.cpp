#include "platform/base/fonts.h"
#include "platform/gdiplus/font_files.h"
#include "platform/gdiplus/gdiplus_internal.h"

#include <glib.h>

#include <map>

namespace Gdiplus {
namespace {

constexpr REAL kLargestFont = 10000;

// Another family stands in for a missing one, under its own names. A face such as a condensed one
// may be known as a family of its own and as a part of a larger one.
bool IsOf(FontFile const& file, std::string const& family)
{
    FcChar8* name = nullptr;
    // A file can list several names, so the index runs on until fontconfig has no more.
    for (int i = 0; FcPatternGetString(file.get(), FC_FAMILY, i, &name) == FcResultMatch; ++i) {
        if (g_ascii_strcasecmp(reinterpret_cast<char const*>(name), family.c_str()) == 0)
            return true;
    }
    return false;
}

// Families are found by name again and again, and stay.
GpFontFamily* FindFamily(std::string const& name)
{
    static std::mutex mutex;
    static auto& families = *new std::map<std::string, std::unique_ptr<GpFontFamily>>;

    std::lock_guard const lock(mutex);
    // A name without a family of its own keeps a null entry. Misses are thus remembered too, and
    // asking again costs only the lookup.
    auto const [entry, isNew] = families.try_emplace(name);
    if (isNew) {
        auto family = std::make_unique<GpFontFamily>(name);
        // GetStyle takes the family's lock while the map's is held. Nothing that GetStyle calls
        // may come back here, or it would wait for itself.
        if (family->GetStyle(FontStyleRegular).isOwn)
            entry->second = std::move(family);
    }
    return entry->second.get();
}

// A new hb_font is scaled to the em of its face, so the extents arrive in the file's units.
// Descenders are negative there and lose their sign here: 1900 and -500 without a gap give ascent
// 1900, descent 500 and spacing 2400.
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

auto GpFontFamily::GetStyle(INT style) const -> Style
{
    constexpr double kAnySize = 16;
    std::lock_guard const lock(mMutex);
    // Bold is 1 and italic 2, so the index is 0 to 3. Other bits fall away: bold and underlined,
    // 5, shares entry 1.
    auto& kept = mStyles[style & FontStyleBoldItalic];
    if (kept)
        return *kept;
    auto const file = FindFontFile(*this, style, kAnySize);
    auto* const face = GetFace(file);
    Style const found{file && IsOf(file, name), ReadMetrics(face)};
    // Metrics of the empty face are handed out but not kept, so that a file that opens later still
    // gets its true ones.
    if (face != hb_face_get_empty())
        kept = found;
    return found;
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

// Families are shared by all who asked for the name, so giving one back must leave it alone.
Status GdipDeleteFontFamily(GpFontFamily*)
{
    return Ok;
}

Status GdipCreateFont(GpFontFamily const* family, REAL emSize, INT style, Unit, GpFont** font)
{
    // Written as a negation so that a size that is no number is refused too.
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
