/*
 * Creates GDI+ fonts, measures text with them and chooses how text is smoothed. Fonts and recent
 * widths are kept per thread, so looking them up takes no lock, while the graphics object of a
 * MeasuringContext can serve several threads and is guarded by its mutex. A width is looked up
 * first, and measured at the current screen scale only if it is not there. The cache of a thread
 * goes when the thread ends, or when the last context is destroyed on it.
 */
#include "GdiplusText.h"

#include "Surroundings.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/drawbot/GdiplusConversions.h"

#include <atomic>
#include <cmath>
#include <map>
#include <tuple>
#include <unordered_map>

namespace zylui::drawbot {

using namespace Gdiplus;

namespace {

std::atomic<int> measuringContexts{0};
// Numbers are not reused, so a width kept for a font that is gone cannot be taken for that of a
// newer one.
std::atomic<unsigned long long> lastSerial{0};

struct KeptWidth {
    // Different texts can share a hash, so everything the width depends on is compared before it
    // is used.
    bool BelongsTo(SharedFont const& font, PointT<float> const& scaleNow, bool wantsExact,
        std::wstring_view wanted) const
    {
        return serial == font.serial && scale == scaleNow && exact == wantsExact && text == wanted;
    }

    unsigned long long serial; // of the font
    PointT<float> scale; // of the interface
    bool exact;
    std::wstring text;
    float width;
};

struct ThreadCache {
    // By family, style and size
    std::map<std::tuple<std::wstring, FontStyle, float>, std::shared_ptr<SharedFont const>,
        std::less<>>
        fonts;
    std::unordered_map<std::size_t, KeptWidth> widths; // by a hash of all that they depend on
};

// A plain pointer, since the last supplier may go after the objects that belong to its thread.
thread_local ThreadCache* threadCache = nullptr;

void DiscardThreadCache()
{
    delete std::exchange(threadCache, nullptr);
}

ThreadCache& GetThreadCache()
{
    if (!threadCache) {
        // Registered once per thread. That is enough even if the cache is discarded and made
        // again, because the function looks at the pointer only when it runs.
        thread_local zylcore::utility::ScAtEnd const endOfThread(DiscardThreadCache);
        threadCache = new ThreadCache;
    }
    return *threadCache;
}

// Every third entry goes, so that those in use are mostly still there.
template <class Map> void TrimWhenFull(Map& map)
{
    constexpr std::size_t kMostEntries = 4096; // more than the labels of a large form
    // Callers trim before they insert, so a map can reach 4097 entries. The next call then removes
    // 1366 of them and leaves 2731.
    if (map.size() <= kMostEntries)
        return;
    int position = 0;
    for (auto entry = map.begin(); entry != map.end();)
        entry = position++ % 3 == 0 ? map.erase(entry) : std::next(entry);
}

FontStyle GetFontStyle(std::wstring_view name)
{
    if (name == L"Bold")
        return FontStyleBold;
    if (name == L"Italic")
        return FontStyleItalic;
    if (name == L"Bold Italic")
        return FontStyleBoldItalic;
    // Unknown and empty names count as regular, and case matters above.
    return FontStyleRegular;
}

[[noreturn]] void RaiseUnableToCreateFont(std::wstring_view family, std::wstring_view style)
{
    RaiseDrawingError(
        kUnableToCreateFont.key, kUnableToCreateFont.code, UTF16String(family), UTF16String(style));
}

float MeasureAnew(
    Graphics const& graphics, SharedFont const& font, std::wstring_view text, bool exact)
{
    StringFormat format(StringFormat::GenericTypographic());
    if (exact)
        format.SetFormatFlags(kExactFormatFlags);
    RectF bounds;
    CheckDrawingStatus(graphics.MeasureString(
        text.data(), static_cast<INT>(text.size()), &font.font, {}, &format, &bounds));
    // The overhang is added once for each end: a font of size 24 has 2, so the width grows by 4.
    return exact ? bounds.Width + 2 * font.overhang : bounds.Width;
}

} // namespace

SharedFont::SharedFont(wchar_t const* familyName, FontStyle style, float emSize)
    : font(familyName, emSize, style, UnitPixel)
    , size(emSize)
    , overhang(std::round(emSize / 12))
    , serial(++lastSerial)
{
    FontFamily family;
    CheckDrawingStatus(font.GetLastStatus());
    CheckDrawingStatus(font.GetFamily(&family));
    auto const emHeight = static_cast<float>(family.GetEmHeight(style));
    // Metrics come in design units of the font. With 2048 units to the em, an ascent of 1536 at
    // size 20 becomes 15 pixels.
    auto const toPixels = [&](float designUnits) { return size * designUnits / emHeight; };
    ascent = toPixels(family.GetCellAscent(style));
    descent = toPixels(family.GetCellDescent(style));
    leading = toPixels(family.GetLineSpacing(style)) - (ascent + descent);
}

std::shared_ptr<SharedFont const> GetSharedFont(
    wchar_t const* familyName, wchar_t const* styleName, float size)
{
    std::wstring_view const family = familyName ? familyName : L"";
    std::wstring_view const style = styleName ? styleName : L"";
    if (!(size > 0)) // not-a-number would upset the order of the cache
        RaiseUnableToCreateFont(family, style);

    auto& fonts = GetThreadCache().fonts;
    // The key only views the caller's family name; a copy is made when a new font is stored.
    auto const key = std::make_tuple(family, GetFontStyle(style), size);
    auto const found = fonts.find(key);
    if (found != fonts.end())
        return found->second;
    try {
        auto font = std::make_shared<SharedFont const>(familyName, std::get<1>(key), size);
        // The font already exists here, so a failure to create it leaves the cache as it was.
        // Trimmed fonts live on while others still share them.
        TrimWhenFull(fonts);
        fonts.emplace(key, font);
        return font;
    } catch (zylcore::config::Error const&) {
        RaiseUnableToCreateFont(family, style);
    }
}

MeasuringContext::MeasuringContext()
    : mBitmap(4, 4, PixelFormat24bppRGB)
    , mGraphics(&mBitmap)
{
    CheckDrawingStatus(mBitmap.GetLastStatus(), kUnableToCreateImageBuffer);
    CheckDrawingStatus(mGraphics.GetLastStatus(), kUnableToCreateImageBuffer);
    CheckDrawingStatus(
        mGraphics.SetTextRenderingHint(GetTextRenderingHint(kAntiAliasNormal, kTextAsSystem)));
    // Counted last, since the destructor does not run for a context whose constructor throws.
    ++measuringContexts;
}

MeasuringContext::~MeasuringContext()
{
    // Only the cache of the calling thread can be reached from here.
    if (--measuringContexts == 0)
        DiscardThreadCache();
}

float MeasuringContext::MeasureWidth(SharedFont const& font, std::wstring_view text, bool exact)
{
    if (text.empty())
        return 0;
    // Measures follow the screen, whose scale changes how letters are fitted to its pixels.
    PointT<float> const scale = Surroundings::Get().GetScale();
    std::size_t hash = std::hash<std::wstring_view>()(text);
    for (std::size_t const part : {std::size_t(font.serial * 2 + exact),
             std::hash<float>()(scale.x), std::hash<float>()(scale.y)})
        hash = (hash ^ part) * 0x9E3779B97F4A7C15;

    auto& widths = GetThreadCache().widths;
    auto const found = widths.find(hash);
    if (found != widths.end() && found->second.BelongsTo(font, scale, exact, text))
        return found->second.width;

    std::unique_lock lock(mMutex);
    // Scale and measurement stay under one lock, or another thread could change the scale in
    // between. The cache below belongs to this thread and needs none.
    ApplyScale(scale);
    float const width = MeasureAnew(mGraphics, font, text, exact);
    lock.unlock();
    constexpr std::size_t kLongestLabel = 256; // longer texts would fill the memory
    if (text.size() <= kLongestLabel) {
        TrimWhenFull(widths);
        // If two texts share a hash, the later one replaces the earlier.
        widths[hash] = {font.serial, scale, exact, std::wstring(text), width};
    }
    return width;
}

// Call this with mMutex held. The matrix is replaced, not multiplied, so scales do not add up.
void MeasuringContext::ApplyScale(PointT<float> const& scale)
{
    Matrix const matrix(scale.x, 0, 0, scale.y, 0, 0);
    CheckDrawingStatus(mGraphics.SetTransform(&matrix));
}

float MeasuringContext::MeasureHeight(SharedFont const& font, std::wstring_view text, float width)
{
    if (text.empty())
        return 0;
    std::lock_guard const lock(mMutex);
    ApplyScale(Surroundings::Get().GetScale());
    RectF bounds;
    CheckDrawingStatus(mGraphics.MeasureString(text.data(), static_cast<INT>(text.size()),
        &font.font, {0, 0, width, 0}, nullptr, &bounds));
    return bounds.Height;
}

bool IsClearTypeOn()
{
    BOOL smooth = FALSE;
    UINT type = 0;
    return SystemParametersInfoW(SPI_GETFONTSMOOTHING, 0, &smooth, 0) && smooth
        && SystemParametersInfoW(SPI_GETFONTSMOOTHINGTYPE, 0, &type, 0)
        && type == FE_FONTSMOOTHINGCLEARTYPE;
}

TextRenderingHint GetTextRenderingHint(AntiAliasPolicy antiAlias, TextDisplayPolicy textDisplay)
{
    if (antiAlias == kAntiAliasNone)
        return TextRenderingHintSingleBitPerPixelGridFit;
    // Without ClearType, text that follows the system gets grey smoothing fitted to the pixel
    // grid.
    if (textDisplay == kTextAsSystem && IsClearTypeOn())
        return TextRenderingHintClearTypeGridFit;
    return textDisplay == kTextSmooth ? TextRenderingHintAntiAlias
                                      : TextRenderingHintAntiAliasGridFit;
}

} // namespace zylui::drawbot
