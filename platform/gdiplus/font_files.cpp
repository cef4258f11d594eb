/*
 * Asks fontconfig for the font file that fits a family, style and size best, and opens it for
 * HarfBuzz. FindFontFile gives a pattern that the other functions read: single settings, or
 * through GetFace the path and index of a face. Faces are kept in one locked map for the life of
 * the process, so equal files share one.
 */
#include "platform/gdiplus/font_files.h"

#include "platform/gdiplus/gdiplus_internal.h"

#include <map>
#include <mutex>

namespace Gdiplus {

FontFile FindFontFile(GpFontFamily const& family, int style, double size)
{
    FontFile const wish(FcPatternCreate());
    auto* const pattern = wish.get();
    FcPatternAddString(pattern, FC_FAMILY, reinterpret_cast<FcChar8 const*>(family.name.c_str()));
    FcPatternAddInteger(
        pattern, FC_WEIGHT, style & FontStyleBold ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR);
    FcPatternAddInteger(
        pattern, FC_SLANT, style & FontStyleItalic ? FC_SLANT_ITALIC : FC_SLANT_ROMAN);
    FcPatternAddInteger(pattern, FC_WIDTH, FC_WIDTH_NORMAL);
    FcPatternAddDouble(pattern, FC_PIXEL_SIZE, size);
    // The user's rules must come before the defaults, which fill only what is still unset.
    // FcFontMatch needs both done.
    FcConfigSubstitute(nullptr, pattern, FcMatchPattern);
    FcDefaultSubstitute(pattern);
    FcResult result;
    return FontFile(FcFontMatch(nullptr, pattern, &result));
}

bool Has(FontFile const& file, char const* property, bool byDefault)
{
    // Fontconfig leaves the value alone when the property is missing, so the default comes
    // through.
    FcBool value = byDefault;
    FcPatternGetBool(file.get(), property, 0, &value);
    return value != FcFalse;
}

int GetStripes(FontFile const& file)
{
    int stripes = FC_RGBA_NONE;
    // Newer versions draw all letters grey that are asked for so, whatever the user's settings say.
    if (cairo_version() < CAIRO_VERSION_ENCODE(1, 18, 0))
        FcPatternGetInteger(file.get(), FC_RGBA, 0, &stripes);
    return stripes;
}

hb_face_t* GetFace(FontFile const& file)
{
    static std::mutex mutex;
    static auto& faces = *new std::map<std::pair<std::string, int>, hb_face_t*>;

    FcChar8* name = nullptr;
    int index = 0;
    if (!file || FcPatternGetString(file.get(), FC_FILE, 0, &name) != FcResultMatch)
        return hb_face_get_empty();
    FcPatternGetInteger(file.get(), FC_INDEX, 0, &index);

    std::lock_guard const lock(mutex);
    auto& face = faces[{reinterpret_cast<char const*>(name), index}];
    // A file that failed to open leaves a null entry, so the next call tries it again.
    if (!face) {
        std::unique_ptr<hb_blob_t, Releaser<hb_blob_destroy>> const bytes(
            hb_blob_create_from_file_or_fail(reinterpret_cast<char const*>(name)));
        if (!bytes)
            return hb_face_get_empty();
        // The face takes its own reference to the blob; bytes may drop its one.
        face = hb_face_create(bytes.get(), static_cast<unsigned>(index));
    }
    return face;
}

} // namespace Gdiplus
