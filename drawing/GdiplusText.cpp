/*
 * Creates GDI+ fonts and measures texts with them, keeping both fonts and widths in a cache for
 * each thread. A width that is not in the cache is measured under the lock of the
 * MeasuringContext, with the scale of the interface. Exact widths are found by drawing the padded
 * end of the text into a bitmap and looking for its last column of ink. The number of living
 * contexts decides when a cache is dropped early; otherwise it goes with its thread.
 */
#include "GdiplusText.h"

#include "zylui/drawbot/GdiplusConversions.h"
#include "zylui/ui/UI_NodeManager.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cwctype>
#include <map>
#include <tuple>
#include <vector>

namespace zylui::drawbot {

using namespace Gdiplus;

namespace {

// Counts the contexts of all threads, while the caches belong to single threads. The last context
// can thus drop just the cache of the thread that destroys it.
std::atomic<int> measuringContexts{0};
std::atomic<unsigned long long> lastSerial{0};

struct ThreadCache {
    // By family, style and size
    std::map<std::tuple<std::wstring, FontStyle, float>, std::shared_ptr<SharedFont const>,
        std::less<>>
        fonts;
    // By the hash of the text, the font's serial number, exactness and the text itself. The hash
    // comes first because labels often begin alike.
    std::map<std::tuple<std::size_t, unsigned long long, bool, std::wstring>, float, std::less<>>
        widths;
};

// A plain pointer, since the last supplier may go after the objects that belong to its thread.
thread_local ThreadCache* threadCache = nullptr;

void DropThreadCache()
{
    // The pointer is null before the cache is deleted. Both the last context and the end of the
    // thread come here, and whichever is second deletes nothing.
    delete std::exchange(threadCache, nullptr);
}

ThreadCache& GetThreadCache()
{
    struct EndOfThread {
        ~EndOfThread() { DropThreadCache(); }
    };
    if (!threadCache) {
        // Constructed when the thread makes its first cache, which registers the clean-up for the
        // end of the thread. A later cache of the same thread is covered by the same object.
        thread_local EndOfThread const endOfThread;
        threadCache = new ThreadCache;
    }
    return *threadCache;
}

// Every third entry goes, so that those in use are mostly still there.
template <class Map> void TrimWhenFull(Map& map)
{
    constexpr std::size_t kMostEntries = 4096; // more than the labels of a large form
    if (map.size() <= kMostEntries)
        return;
    // With 4097 entries, those at 0, 3, 6 and so on go: 1366 are erased and 2731 stay. The widths
    // are sorted by hash, so the choice has nothing to do with their age.
    int position = 0;
    for (auto entry = map.begin(); entry != map.end();)
        entry = position++ % 3 == 0 ? map.erase(entry) : std::next(entry);
}

FontStyle GetFontStyle(std::wstring_view name)
{
    // The names are compared exactly, with their case. Any other name, the empty one included,
    // gives the regular style and no error.
    if (name == L"Bold")
        return FontStyleBold;
    if (name == L"Italic")
        return FontStyleItalic;
    if (name == L"Bold Italic")
        return FontStyleBoldItalic;
    return FontStyleRegular;
}

[[noreturn]] void RaiseUnableToCreateFont(std::wstring_view family, std::wstring_view style)
{
    RaiseDrawingError(
        kUnableToCreateFont.key, kUnableToCreateFont.code, UTF16String(family), UTF16String(style));
}

// Only digits, with signs and punctuation around them.
bool IsShortNumber(std::wstring_view text)
{
    constexpr std::size_t kLongest = 11;
    auto const isDigit = [](wchar_t c) { return c >= L'0' && c <= L'9'; };
    auto const belongsToNumbers = [&](wchar_t c) {
        bool const isMathOrWideForm = (c >= 0x2200 && c <= 0x22FF) || (c >= 0xFF00 && c <= 0xFF1F);
        return isDigit(c) || isMathOrWideForm || (c < 0xFF && std::iswpunct(c));
    };
    // "-12.50" passes. "12 kg" fails for its letters, "1 000" for its blank, "--" for want of a
    // digit, and a number of 12 characters for its length.
    return text.size() <= kLongest && std::all_of(text.begin(), text.end(), belongsToNumbers)
        && std::any_of(text.begin(), text.end(), isDigit);
}

bool HasBreakInside(std::wstring_view text)
{
    std::size_t const first = text.find_first_of(L"\r\n");
    // A single break at the very end does not count, be it one character or the pair "\r\n":
    // "ab\n" and "ab\r\n" give false, "a\nb" gives true.
    if (first == text.npos || first + 1 == text.size())
        return false;
    return first + 2 != text.size() || text.back() != L'\n';
}

// Measures follow the screen, whose scale changes how letters are fitted to its pixels.
PointT<float> GetInterfaceScale()
{
    ui::UI_NodeManager const* const manager = ui::UI_NodeManager::GetConst();
    return manager ? manager->GetScaleMatrix().GetScale() : PointT<float>(1, 1);
}

// The columns up to the last one with ink in it.
int GetInkWidth(std::vector<ARGB> const& pixels, int width)
{
    constexpr ARGB kColor = 0xFFFFFF;
    for (int x = width; x > 0; --x) {
        // Walks down one column, from the right edge to the left. With a width of 4, x = 4 looks
        // at pixels 3, 7, 11 and so on. The mask leaves out the top byte, which holds no colour.
        for (std::size_t i = x - 1; i < pixels.size(); i += width) {
            if (pixels[i] & kColor)
                return x;
        }
    }
    return 0;
}

// GDI+ lays texts out in boxes that are a little too wide or too narrow. So the end of the text is
// drawn, at the scale of the screen, to see how far the last letter reaches.
float MeasureInk(SharedFont const& font, std::wstring_view text, std::wstring const& padded,
    float layoutWidth, PointT<float> scale)
{
    constexpr float kMostLetters = 4096; // the error grows with their number

    float const em = std::floor(font.size);
    float const error = std::min(static_cast<float>(text.size()), kMostLetters) * scale.x;
    // Room for one em of text and for an error of one unit per letter. At size 12, scale 1 and 20
    // letters that is 20 + 2 + 12 = 34 pixels, more than the 18 of the second bound, which serves
    // short texts.
    auto const width = static_cast<int>(
        std::max(std::ceil(error) + 2 + em, std::floor(font.size * 1.5f * scale.x)));
    auto const height = static_cast<int>(std::ceil((font.ascent + font.descent) * scale.y));
    // The bitmap draws straight into this buffer, so the buffer has to be declared first and
    // outlive it. It starts out black, and ink is whatever is not.
    std::vector<ARGB> pixels(static_cast<std::size_t>(width) * height);
    Bitmap bitmap(
        width, height, width * 4, PixelFormat32bppRGB, reinterpret_cast<BYTE*>(pixels.data()));
    Graphics graphics(&bitmap);
    Matrix const matrix(scale.x, 0, 0, scale.y, 0, 0);
    graphics.SetTransform(&matrix);
    graphics.SetTextRenderingHint(GetTextRenderingHint(kAntiAliasNormal, kTextAsSystem));

    // Shifts a long text to the left until its laid-out end lies one em inside the bitmap. With an
    // em of 12 and a layout width of 100, left is -88; ink up to column 13 then gives 13 + 88 =
    // 101. Texts narrower than an em stay at 0.
    float const left = std::min(em - layoutWidth, 0.f);
    SolidBrush const white(Color(255, 255, 255, 255));
    Status const status = graphics.DrawString(padded.c_str(), static_cast<INT>(padded.size()),
        &font.font, {left, 0, kEndless, kEndless}, nullptr, &white);
    if (status != Ok)
        return layoutWidth;
    // Drawing may still be pending, and the pixels are read directly in the next step.
    graphics.Flush();
    return std::ceil(static_cast<float>(GetInkWidth(pixels, width)) / scale.x) - left;
}

float MeasureAnew(Graphics const& graphics, SharedFont const& font, std::wstring_view text,
    bool exact, PointT<float> scale)
{
    RectF bounds;
    Status const status = graphics.MeasureString(text.data(), static_cast<INT>(text.size()),
        &font.font, {}, StringFormat::GenericTypographic(), &bounds);
    CheckDrawingStatus(status);
    std::wstring const padded = exact ? PadForSingleLine(text) : std::wstring();
    // Inexact widths end here, as do those of texts that PadForSingleLine leaves alone.
    if (padded.empty())
        return bounds.Width;

    float width = MeasureInk(font, text, padded, bounds.Width, scale);
    // Blanks at the end leave no ink, so their width is measured between two letters. For "ab  "
    // it is the width of "x  x" less that of "xx". Neither of these ends in a blank, so the
    // recursion stops there. For a text of blanks alone, npos + 1 wraps to 0 and all of them
    // count.
    std::size_t const blanks = text.size() - (text.find_last_not_of(L' ') + 1);
    if (blanks > 0) {
        width += MeasureAnew(graphics, font, L"x" + std::wstring(blanks, L' ') + L"x", exact, scale)
            - MeasureAnew(graphics, font, L"xx", exact, scale);
    }
    return width;
}

} // namespace

SharedFont::SharedFont(wchar_t const* familyName, FontStyle style, float emSize)
    : font(familyName, emSize, style, UnitPixel)
    , size(emSize)
    , serial(++lastSerial)
{
    FontFamily family;
    CheckDrawingStatus(font.GetLastStatus());
    CheckDrawingStatus(font.GetFamily(&family));
    auto const emHeight = static_cast<float>(family.GetEmHeight(style));
    // Font families give their measures in design units. At size 12, an ascent of 1536 units in an
    // em of 2048 makes 9 pixels.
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
    // The key holds a view of the name, and std::less<> compares it with the stored strings, so a
    // hit copies no text.
    auto const key = std::make_tuple(family, GetFontStyle(style), size);
    auto const found = fonts.find(key);
    if (found != fonts.end())
        return found->second;
    try {
        auto font = std::make_shared<SharedFont const>(familyName, std::get<1>(key), size);
        fonts.emplace(key, font);
        return font;
    } catch (zylcore::config::Error const&) {
        // Replaces the GDI+ error by one that names the font. Nothing was stored, so the next
        // request tries again.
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
    // Counted last: if a check above throws, the destructor does not run and could not take the
    // number back.
    ++measuringContexts;
}

MeasuringContext::~MeasuringContext()
{
    if (--measuringContexts == 0)
        DropThreadCache();
}

float MeasuringContext::MeasureWidth(SharedFont const& font, std::wstring_view text, bool exact)
{
    if (text.empty())
        return 0;
    auto& widths = GetThreadCache().widths;
    auto const key =
        std::make_tuple(std::hash<std::wstring_view>()(text), font.serial, exact, text);
    auto const found = widths.find(key);
    if (found != widths.end())
        return found->second;

    // The lock guards mGraphics, which threads may share. The widths belong to this thread and
    // need none, so it is released before they are changed.
    std::unique_lock lock(mMutex);
    float const width = MeasureAnew(mGraphics, font, text, exact, ApplyInterfaceScale());
    lock.unlock();
    // Trimmed before the new width goes in, so that this one cannot be among those erased.
    TrimWhenFull(widths);
    widths.emplace(key, width);
    return width;
}

PointT<float> MeasuringContext::ApplyInterfaceScale()
{
    PointT<float> const scale = GetInterfaceScale();
    Matrix const matrix(scale.x, 0, 0, scale.y, 0, 0);
    // Changes the shared mGraphics, so callers must hold mMutex until they have measured.
    CheckDrawingStatus(mGraphics.SetTransform(&matrix));
    return scale;
}

float MeasuringContext::MeasureHeight(SharedFont const& font, std::wstring_view text, float width)
{
    if (text.empty())
        return 0;
    std::lock_guard const lock(mMutex);
    ApplyInterfaceScale();
    RectF bounds;
    // The text wraps at the given width. A height of 0 sets no limit, so the full height comes
    // back.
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
    // Comes first, so that no anti-aliasing wins over any way of displaying text.
    if (antiAlias == kAntiAliasNone)
        return TextRenderingHintSingleBitPerPixelGridFit;
    if (textDisplay == kTextAsSystem && IsClearTypeOn())
        return TextRenderingHintClearTypeGridFit;
    return textDisplay == kTextSmooth ? TextRenderingHintAntiAlias
                                      : TextRenderingHintAntiAliasGridFit;
}

std::wstring PadForSingleLine(std::wstring_view text)
{
    constexpr std::size_t kFewestBlanks = 5;
    if (HasBreakInside(text) || IsShortNumber(text))
        return {};
    std::wstring padded(text);
    // "Save" gets five blanks and a full stop, a text of eight letters gets eight blanks. The gap
    // grows with the text because MeasureInk must not find the full stop inside its bitmap.
    padded.append(std::max(text.size(), kFewestBlanks), L' ').push_back(L'.');
    return padded;
}

} // namespace zylui::drawbot
