/*
 * Draws the letters of one font at one size with FreeType and joins them into a mask for a run of
 * text. Find draws a glyph when it is first asked for and keeps it; GetInk reads the kept boxes to
 * size the mask, and Draw then adds up their coverage in it. LentFace hands out the shared
 * FreeType faces under one lock for the process. The kept letters have no lock, so one Letters
 * object must not be used by two threads at once.
 */
#include "platform/gdiplus/letters.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <climits>
#include <map>
#include <mutex>

namespace Gdiplus {
namespace {

constexpr std::size_t kMostBytes = 1 << 18;
constexpr double kFreeTypeUnits = 64; // in a pixel

// What the user's settings and the wanted look come to
int GetDrawingFlags(FontFile const& file, bool smooth)
{
    // Stays at slight if the pattern names no style.
    int hints = FC_HINT_SLIGHT;
    FcPatternGetInteger(file.get(), FC_HINT_STYLE, 0, &hints);
    bool const maySmooth = Has(file, FC_ANTIALIAS, true);
    // As in texts that cairo draws, hard edges take hints in any case, and letters that are stored
    // as pictures count as hinted.
    bool const hasHints = !maySmooth || (Has(file, FC_HINTING, true) && hints != FC_HINT_NONE);
    // The target chosen here also decides how letters are rendered: Draw reads it back from the
    // flags.
    return (smooth && maySmooth ? FT_LOAD_TARGET_LIGHT : FT_LOAD_TARGET_MONO)
        | (hasHints ? 0 : FT_LOAD_NO_HINTING)
        | (Has(file, FC_AUTOHINT) ? FT_LOAD_FORCE_AUTOHINT : 0)
        | (hasHints && Has(file, FC_EMBEDDED_BITMAP, true) ? 0 : FT_LOAD_NO_BITMAP);
}

// Lends a file's face at one size. FreeType serves one thread at a time.
class LentFace {
public:
    LentFace(hb_face_t* file, double size)
        : mLock(sMutex)
        , mFace(Find(file))
    {
        // Without a resolution FreeType counts 72 dots to the inch, so a point is a pixel: a size
        // of 12.5 becomes 800 units. The size is set at each lending, since the face is shared and
        // may have been left at another one.
        auto const units = std::lround(size * kFreeTypeUnits);
        if (mFace && FT_Set_Char_Size(mFace, units, units, 0, 0) != 0)
            mFace = nullptr;
    }

    explicit operator bool() const { return mFace; }
    FT_Face operator->() const { return mFace; }
    FT_Face Get() const { return mFace; }

private:
    static FT_Face Find(hb_face_t* file)
    {
        // Library and map are made at the first call and never freed. They are reached just from
        // the constructor, which holds the lock by then.
        static FT_Library const library = [] {
            FT_Library made = nullptr;
            FT_Init_FreeType(&made);
            return made;
        }();
        static auto& faces = *new std::map<hb_face_t*, FT_Face>;

        // A new entry starts as null and stays so if FreeType cannot read the file, which
        // therefore is not tried again. The key is the address of the file's face, so that must
        // stay alive and in place.
        auto const [face, isNew] = faces.try_emplace(file);
        if (isNew) {
            std::unique_ptr<hb_blob_t, Releaser<hb_blob_destroy>> const bytes(
                hb_face_reference_blob(file)); // that the file keeps as well
            unsigned size = 0;
            // FreeType reads from these bytes for as long as the face exists and makes no copy of
            // them.
            auto const* const data = hb_blob_get_data(bytes.get(), &size);
            FT_New_Memory_Face(library, reinterpret_cast<FT_Byte const*>(data), size,
                hb_face_get_index(file), &face->second);
        }
        return face->second;
    }

    static inline std::mutex sMutex;

    // Must stay declared before the face: members are set up in this order, and Find may touch the
    // map only under the lock. It is held until the object goes, so a thread must not make a
    // second one meanwhile.
    std::lock_guard<std::mutex> mLock;
    FT_Face mFace;
};

} // namespace

Letters::Letters(FontFile const& file, double size, bool smooth)
    : mFile(GetFace(file))
    , mSize(size)
    , mFlags(GetDrawingFlags(file, smooth))
    , mIsForStripes(GetStripes(file) == FC_RGBA_RGB || GetStripes(file) == FC_RGBA_BGR)
{
    // FreeType gives the descender as negative below the baseline, so it is turned round: 704 and
    // -192 become an ascent of 11 and a descent of 3. Without a face both stay 0.
    if (LentFace const face(mFile, size); face) {
        auto const& metrics = face->size->metrics;
        mAscent = static_cast<int>(std::lround(metrics.ascender / kFreeTypeUnits));
        mDescent = static_cast<int>(std::lround(-metrics.descender / kFreeTypeUnits));
    }
}

RECT Letters::GetInk(PlacedLetter const* first, PlacedLetter const* end)
{
    // Begins inside out, so that the first letter with ink sets all four sides. If there are only
    // blanks it stays that way, with left beyond right, which Draw takes as nothing to draw.
    RECT ink{INT_MAX, INT_MAX, INT_MIN, INT_MIN};
    for (auto const* place = first; place != end; ++place) {
        auto const& letter = Find(place->glyph);
        if (letter.coverage.empty())
            continue;
        auto const x = place->x + letter.left, y = place->y + letter.top;
        ink = {std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x + letter.width),
            std::max(ink.bottom, y + letter.height)};
    }
    return ink;
}

Coverage Letters::Draw(PlacedLetter const* first, PlacedLetter const* end)
{
    // Cleared just here, before any letter is looked up, so that those drawn for GetInk are still
    // there for the copying below. A single call may therefore go beyond the limit.
    if (mBytes > kMostBytes) {
        mDrawn.clear();
        mBytes = 0;
    }

    auto const ink = GetInk(first, end);
    if (ink.left >= ink.right)
        return {};

    // Pixman makes the room itself and fills it with zeros, on which the sums below rely.
    PixmanPtr mask(pixman_image_create_bits(
        PIXMAN_a8, platform::GetWidth(ink), platform::GetHeight(ink), nullptr, 0));
    // In bytes, and possibly more than the width, as pixman rounds rows up.
    auto const stride = pixman_image_get_stride(mask.get());
    auto* const corner = reinterpret_cast<BYTE*>(pixman_image_get_data(mask.get()));
    for (auto const* place = first; place != end; ++place) {
        auto const& letter = Find(place->glyph);
        auto const* from = letter.coverage.data();
        auto* to =
            corner + (place->y + letter.top - ink.top) * stride + place->x + letter.left - ink.left;
        for (int row = 0; row < letter.height; ++row, from += letter.width, to += stride) {
            // Letters may overlap, so coverage is added and stops at full: 200 and 100 give 255.
            // Taking the bytes as int keeps the sum from wrapping.
            std::transform(from, from + letter.width, to, to,
                [](int a, int b) { return static_cast<BYTE>(std::min(a + b, 255)); });
        }
    }
    return {std::move(mask), ink.left, ink.top};
}

auto Letters::Find(unsigned glyph) -> Letter const&
{
    // A glyph that cannot be drawn is kept too, as a letter without coverage. The reference
    // returned stays good while other letters are added, until Draw clears the map.
    auto const [letter, isNew] = mDrawn.try_emplace(glyph);
    if (isNew) {
        letter->second = Draw(glyph);
        mBytes += sizeof *letter + letter->second.coverage.size();
    }
    return letter->second;
}

auto Letters::Draw(unsigned glyph) const -> Letter
{
    LentFace const face(mFile, mSize);
    if (!face || FT_Load_Glyph(face.Get(), glyph, mFlags) != 0)
        return {};
    // The second loading fills the same slot, so this reference then shows the outline.
    auto& slot = *face->glyph;
    // Some fonts bring small letters as pictures with fewer greys. Their outlines do as well.
    if (slot.format == FT_GLYPH_FORMAT_BITMAP && slot.bitmap.pixel_mode > FT_PIXEL_MODE_GRAY
        && FT_Load_Glyph(face.Get(), glyph, mFlags | FT_LOAD_NO_BITMAP) != 0)
        return {};
    auto const mode = FT_LOAD_TARGET_MODE(mFlags);
    FT_Render_Glyph(
        &slot, mode == FT_RENDER_MODE_LIGHT && mIsForStripes ? FT_RENDER_MODE_LCD : mode);

    auto const& bitmap = slot.bitmap;
    bool const hasStripes = bitmap.pixel_mode == FT_PIXEL_MODE_LCD;
    bool const hasBits = bitmap.pixel_mode == FT_PIXEL_MODE_MONO;
    // With stripes FreeType gives three bytes to a pixel, so 30 columns make a letter 10 wide.
    auto const width = static_cast<int>(bitmap.width) / (hasStripes ? 3 : 1);
    auto const height = static_cast<int>(bitmap.rows);
    // FreeType counts the top upwards from the baseline, whereas y grows downwards here: 9 becomes
    // -9.
    Letter letter{slot.bitmap_left, -slot.bitmap_top, width, height, {}};
    letter.coverage.reserve(std::size_t(width) * height);
    auto const* row = bitmap.buffer;
    // Rows lie a pitch apart, which can be more than their pixels need; the coverage is packed
    // without such gaps.
    for (int y = 0; y < height; ++y, row += bitmap.pitch) {
        for (int x = 0; x < width; ++x) {
            // Eight pixels share a byte, the leftmost in the highest bit: x = 10 is byte 1, bit
            // 0x20. With stripes, pixel 2 takes byte 7, the middle one of its three.
            if (hasBits)
                letter.coverage.push_back(row[x / 8] & 0x80 >> x % 8 ? 0xFF : 0);
            else
                letter.coverage.push_back(hasStripes ? row[3 * x + 1] : row[x]);
        }
    }
    return letter;
}

} // namespace Gdiplus
