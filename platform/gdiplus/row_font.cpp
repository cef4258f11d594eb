#include "platform/gdiplus/row_font.h"

#include "platform/gdiplus/typesetter.h"

#include <hb-ot.h>

#include <algorithm>

namespace Gdiplus {
namespace {

// Letters and signs of European languages: each stands for itself.
bool IsSimple(std::wstring_view text)
{
    constexpr wchar_t kSoftHyphen = 0xAD, kEuro = 0x20AC, kInfinity = 0x221E;
    return std::all_of(text.begin(), text.end(), [](wchar_t c) {
        return (c >= L' ' && c <= L'~') || (c >= 0xA0 && c < 0x250 && c != kSoftHyphen)
            || (c >= 0x1E00 && c < 0x1F00) || (c >= 0x2010 && c < 0x2028) || c == kEuro
            || c == kInfinity;
    });
}

constexpr long long Round(long long units) // to whole pixels
{
    return (units + kUnitsInPixel / 2) & -kUnitsInPixel;
}

// Slanted or made bold because the family has no such face, one of many in its file, in colours or
// in pixels; or the user wants other shapes, or letters for a screen that stands on its side
bool NeedsPango(FontFile const& file)
{
    auto const isSet = [&](char const* property) {
        FcValue value;
        return FcPatternGet(file.get(), property, 0, &value) == FcResultMatch;
    };
    int const stripes = GetStripes(file);
    return isSet(FC_MATRIX) || Has(file, FC_EMBOLDEN) || Has(file, FC_VARIABLE)
        || Has(file, FC_COLOR) || !Has(file, FC_SCALABLE, true) || isSet(FC_FONT_FEATURES)
        || stripes == FC_RGBA_VRGB || stripes == FC_RGBA_VBGR;
}

} // namespace

RowFont::RowFont(TextLook const& look)
    : mFamily(look.family)
    , mStyle(look.style)
    , mSize(look.size)
    , mSmooth(look.smooth)
    , mProportional(look.proportional)
{
    auto const size = double(look.size) / kUnitsInPixel;
    auto const file = FindFontFile(*look.family, look.style, size);
    if (!file || NeedsPango(file))
        return;

    auto* const face = GetFace(file);
    if (face == hb_face_get_empty()) {
        mFamily = nullptr; // the next text looks for the font again
        return;
    }
    mFont = std::make_shared<Letters>(file, size, look.smooth);
    mShapes.reset(hb_font_create(face));
    hb_font_set_scale(mShapes.get(), look.size, look.size);
    mBuffer.reset(hb_buffer_create());
}

bool RowFont::IsFor(TextLook const& look) const
{
    return mFamily == look.family && mStyle == look.style && mSize == look.size
        && mSmooth == look.smooth && mProportional == look.proportional;
}

std::optional<LetterRow> RowFont::Set(std::wstring_view text)
{
    if (!mFont || !IsSimple(text))
        return {};

    auto* const buffer = mBuffer.get();
    auto const length = static_cast<int>(text.size());
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf32(
        buffer, reinterpret_cast<std::uint32_t const*>(text.data()), length, 0, length);
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, HB_SCRIPT_LATIN);
    hb_buffer_set_language(buffer, hb_language_get_default());
    hb_shape(mShapes.get(), buffer, nullptr, 0);

    unsigned count = 0;
    auto const* const glyphs = hb_buffer_get_glyph_infos(buffer, &count);
    auto const* const places = hb_buffer_get_glyph_positions(buffer, &count);
    auto const fit = [&](int units) { return mProportional ? units : Round(units); };
    auto const inPixels = [](long long units) {
        return static_cast<int>(Round(units) / kUnitsInPixel);
    };
    auto const blanks = text.size() - (text.find_last_not_of(L' ') + 1);
    std::vector<PlacedLetter> letters(count);
    long long x = 0; // Pango's own numbers end at two million pixels
    long long inkEnd = 0;
    bool hasOneForEach = count == text.size();
    for (unsigned i = 0; i < count; ++i) {
        constexpr hb_codepoint_t kMissing = 0;
        if (glyphs[i].codepoint == kMissing)
            return {};
        letters[i] = {glyphs[i].codepoint, inPixels(x + fit(places[i].x_offset)),
            inPixels(-places[i].y_offset)};
        x += fit(places[i].x_advance);
        hasOneForEach = hasOneForEach && glyphs[i].cluster == i;
        if (i + blanks < count)
            inkEnd = x;
    }
    return LetterRow{std::move(letters), inPixels(inkEnd), inPixels(x - inkEnd), mFont,
        hasOneForEach, hasOneForEach ? std::vector<int>() : FindPlaces(text.size())};
}

// Those that are joined, such as f and i, each have the same part of their letter, as Pango sees it
// where the font says nothing else.
std::vector<int> RowFont::FindPlaces(std::size_t length) const
{
    unsigned count = 0;
    auto const* const glyphs = hb_buffer_get_glyph_infos(mBuffer.get(), &count);
    auto const* const advances = hb_buffer_get_glyph_positions(mBuffer.get(), &count);
    std::vector<int> places;
    long long x = 0;
    for (unsigned i = 0; i < count; ++i) {
        auto const next = i + 1 < count ? glyphs[i + 1].cluster : static_cast<unsigned>(length);
        auto const joined = static_cast<int>(next - glyphs[i].cluster);
        if (glyphs[i].cluster != places.size() || next <= glyphs[i].cluster
            || (joined > 1
                && hb_ot_layout_get_ligature_carets(mShapes.get(), HB_DIRECTION_LTR,
                    glyphs[i].codepoint, 0, nullptr, nullptr)))
            return {};
        auto const width = mProportional ? advances[i].x_advance : Round(advances[i].x_advance);
        for (int part = 0; part < joined; ++part)
            places.push_back(static_cast<int>(Round(x + width * part / joined) / kUnitsInPixel));
        x += width;
    }
    return places;
}

} // namespace Gdiplus
