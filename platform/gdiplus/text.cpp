#include "platform/gdiplus/gdiplus_internal.h"
#include "platform/gdiplus/typesetter.h"
#include "zylui/platform/desktop/settings.h"

#include <cwchar>

namespace Gdiplus {
namespace {

// The pictures of larger texts are not worth their memory.
constexpr double kMostKeptPixels = 100000;

// In pixels.
constexpr double kSmallestFont = 1;
constexpr double kLargestSetFont = 2000;
constexpr int kSizesInPixel = 8; // that letters come in

GpStringFormat genericDefault{false};
GpStringFormat genericTypographic{true};

// Pango keeps a font of every size for good, and zooming goes through many.
int ToFontSize(double pixels)
{
    auto const size = std::round(pixels * kSizesInPixel) / kSizesInPixel;
    return static_cast<int>(std::clamp(size, kSmallestFont, kLargestSetFont) * kUnitsInPixel);
}

struct TextBox {
    std::wstring_view text;
    GpFont const& font;
    RectF layout;
    GpStringFormat const& format;
};

// A text as it is set for one target: in the target's pixels while that is upright, so that letters
// stand sharp and equally far apart, else in world units.
class PlacedText {
public:
    PlacedText(GpGraphics const& graphics, TextBox const& box);

    bool IsUpright() const { return mIsUpright; }
    bool IsSmall() const { return 1.0 * mWidest * mLook.size < kMostKeptPixels * kUnitsInPixel; }
    bool HasColors() const { return mHasColors; } // of its own
    double GetSize() const { return double(mLook.size) / kUnitsInPixel; } // of the em

    // Hands over the look of each paragraph in sight, and the number of its first line.
    template <class Visitor> void ForEachParagraph(Visitor const& visit) const
    {
        for (auto const& paragraph : mParagraphs) {
            if (IsInSight(paragraph))
                visit(paragraph.look, paragraph.firstLine);
        }
    }

    // Where the baseline of a line starts, in the units that the text is set in.
    std::pair<double, double> GetStart(std::size_t number, SetLine const& line) const;

    // In world units.
    double GetWidth() const { return mWidest / mScale + 2 * mMargin; }
    double GetHeight() const { return static_cast<double>(mLineCount) * mLineHeight; }
    std::size_t GetLineCount() const { return mLineCount; }

private:
    struct Paragraph {
        TextLook look;
        std::size_t firstLine;
        std::size_t lineCount;
    };

    bool IsInSight(Paragraph const& paragraph) const;
    void AddParagraph(std::wstring_view text);
    void AddLine(TextLook look, double room);
    void AddLines(TextLook const& look, std::vector<SetLine> const& lines);
    std::vector<SetLine> const& Wrap(TextLook& look, double scale) const;
    double GetRoom() const { return mBox.layout.Width - 2 * mMargin; } // for a line
    int GetWidth(std::vector<SetLine> const& lines) const;
    int GetWidth(SetLine const& line) const
    {
        return line.width + (mBox.format.countsBlanks ? line.blanks : 0);
    }

    TextBox const& mBox;
    TextLook mLook;
    RECT mClip;
    cairo_matrix_t mMatrix;
    bool mIsUpright;
    double mScale; // from world units to those of the text
    double mMargin; // free at both ends of a line
    double mAscent;
    double mLineHeight;
    std::vector<Paragraph> mParagraphs;
    int mWidest = 0;
    std::size_t mLineCount = 0;
    bool mHasColors = false;
};

PlacedText::PlacedText(GpGraphics const& graphics, TextBox const& box)
    : mBox(box)
    , mClip(graphics.state.clip.GetBox())
    , mMatrix(graphics.GetShapeMatrix(true))
{
    auto const& m = mMatrix;
    mIsUpright = m.xy == 0 && m.yx == 0 && m.xx > 0 && std::abs(m.yy / m.xx - 1) < 0.001;
    mScale = mIsUpright ? m.xx : 1;

    auto const& font = box.font;
    auto const& metrics = font.family->GetMetrics(font.style);
    auto const unit = double{font.size} / metrics.emHeight;
    mMargin = box.format.typographic ? 0 : font.size / 6.0;
    mAscent = unit * metrics.ascent;
    mLineHeight = unit * metrics.lineSpacing;

    auto const hint = graphics.state.textHint;
    mLook = {box.text, font.family, font.style, ToFontSize(font.size * mScale), 0,
        hint != TextRenderingHintSingleBitPerPixelGridFit, hint == TextRenderingHintAntiAlias};

    // Each paragraph is set for itself, since Pango's time grows with the square of the lines.
    constexpr wchar_t kEnds[] = L"\r\n\u2029";
    auto rest = box.text;
    for (auto end = rest.find_first_of(kEnds); end != rest.npos; end = rest.find_first_of(kEnds)) {
        AddParagraph(rest.substr(0, end));
        rest.remove_prefix(end + (rest.substr(end, 2) == L"\r\n" ? 2 : 1));
    }
    AddParagraph(rest);
}

void PlacedText::AddParagraph(std::wstring_view text)
{
    auto look = mLook;
    look.text = text;
    if (mBox.layout.Width <= 0)
        return AddLines(look, Typesetter::OfThread().Measure(look));

    // Callers measure texts as they look at the scale of the interface. In a zoomed view the lines
    // end where they did then, or there would be more of them.
    auto measured = look;
    auto const scale = platform::GetSystemSettings().interfaceScale;
    measured.size = ToFontSize(mBox.font.size * scale);
    measured.smooth = true;
    measured.proportional = false;
    auto const& lines = Wrap(measured, scale);
    if (measured.size == look.size && look.smooth && !look.proportional)
        return AddLines(measured, lines);
    std::vector<std::pair<TextLook, double>> parts;
    for (auto const& line : lines) {
        look.text = text.substr(0, line.length);
        look.beginsAtRight = line.beginsAtRight;
        parts.emplace_back(look, std::max(GetRoom(), GetWidth(line) / scale) * mScale);
        text.remove_prefix(line.length);
    }
    for (auto const& [part, room] : parts)
        AddLine(part, room);
}

// Letters of another scale may be a little wider altogether. They are made smaller then.
void PlacedText::AddLine(TextLook look, double room)
{
    auto const* lines = &Typesetter::OfThread().Measure(look);
    if (auto const width = GetWidth(*lines); width > room) {
        constexpr int kStep = kUnitsInPixel / kSizesInPixel;
        look.size = std::max(1, static_cast<int>(look.size * room / width) / kStep) * kStep;
        lines = &Typesetter::OfThread().Measure(look);
    }
    AddLines(look, *lines);
}

// Limits the lines to the layout's width when they are longer.
std::vector<SetLine> const& PlacedText::Wrap(TextLook& look, double scale) const
{
    auto const& lines = Typesetter::OfThread().Measure(look);
    auto const room = GetRoom() * scale + 0.01;
    if (GetWidth(lines) <= room)
        return lines;
    look.wrapWidth = std::max(1, static_cast<int>(room));
    return Typesetter::OfThread().Measure(look);
}

void PlacedText::AddLines(TextLook const& look, std::vector<SetLine> const& lines)
{
    mParagraphs.push_back({look, mLineCount, lines.size()});
    mLineCount += lines.size();
    mWidest = std::max(mWidest, GetWidth(lines));
    mHasColors = mHasColors
        || std::any_of(lines.begin(), lines.end(), [](auto const& line) { return line.hasColors; });
}

bool PlacedText::IsInSight(Paragraph const& paragraph) const
{
    auto const reach = 2 * GetSize(); // of letters with all their accents
    auto const lastLine = paragraph.firstLine + paragraph.lineCount - 1;
    return !mIsUpright
        || (GetStart(paragraph.firstLine, {}).second - reach < mClip.bottom
            && GetStart(lastLine, {}).second + reach > mClip.top);
}

int PlacedText::GetWidth(std::vector<SetLine> const& lines) const
{
    int widest = 0;
    for (auto const& line : lines)
        widest = std::max(widest, GetWidth(line));
    return widest;
}

std::pair<double, double> PlacedText::GetStart(std::size_t number, SetLine const& line) const
{
    auto const width = GetWidth(line) / mScale;
    auto x = mBox.layout.X + mMargin;
    if (mBox.format.alignment == StringAlignmentCenter)
        x = mBox.layout.X + (mBox.layout.Width - width) / 2;
    else if (mBox.format.alignment == StringAlignmentFar
        || (line.beginsAtRight && mBox.layout.Width > 0))
        x = mBox.layout.X + (mBox.layout.Width - mMargin - width);
    auto const y = mBox.layout.Y + mAscent;
    auto const below = static_cast<double>(number) * mLineHeight;
    if (!mIsUpright)
        return {x, y + below};
    return {RoundToPixel(mMatrix.xx * x + mMatrix.x0),
        RoundToPixel(mMatrix.yy * y + mMatrix.y0) + RoundToPixel(below * mScale)};
}

void DrawKept(GpGraphics& graphics, PlacedText const& text, ARGB color)
{
    auto const value = ToPixmanColor(color);
    PixmanPtr const ink(pixman_image_create_solid_fill(&value));
    text.ForEachParagraph([&](TextLook const& look, std::size_t firstLine) {
        auto const& lines = Typesetter::OfThread().Draw(look);
        for (std::size_t i = 0; i < lines.size(); ++i) {
            auto* const mask = lines[i].coverage.mask.get();
            if (!mask)
                continue;
            auto const [x, y] = text.GetStart(firstLine + i, lines[i]);
            POINT const corner{static_cast<int>(x) + lines[i].coverage.left,
                static_cast<int>(y) + lines[i].coverage.top};
            SIZE const size{pixman_image_get_width(mask), pixman_image_get_height(mask)};
            graphics.Composite(PIXMAN_OP_OVER, ink.get(), mask, platform::MakeRect(corner, size));
        }
    });
}

// FreeType refuses letters that a turned target squeezes to nothing or blows up.
bool IsLegible(double size, cairo_matrix_t const& m)
{
    auto const [least, most] = std::minmax({std::hypot(m.xx, m.yx), std::hypot(m.xy, m.yy)});
    return size * least >= kSmallestFont && size * most <= kLargestSetFont;
}

Status DrawAnew(GpGraphics& graphics, PlacedText const& text, GpBrush const& brush)
{
    auto const m = graphics.GetShapeMatrix(true);
    if (!text.IsUpright() && !IsLegible(text.GetSize(), m))
        return Ok;

    auto* const cairo = graphics.BeginCairo(m);
    brush.ApplyTo(cairo);
    if (text.IsUpright())
        cairo_identity_matrix(cairo);

    auto& typesetter = Typesetter::OfThread();
    text.ForEachParagraph([&](TextLook const& look, std::size_t firstLine) {
        auto const& lines = typesetter.Measure(look);
        auto const* const layout = typesetter.LayOut(look);
        for (std::size_t i = 0; layout && i < lines.size(); ++i) {
            auto const [x, y] = text.GetStart(firstLine + i, lines[i]);
            cairo_move_to(cairo, x, y);
            layout->Show(i, cairo);
        }
    });
    cairo_new_path(cairo);
    return graphics.EndCairo();
}

// A text ends at its zero, even if the count says more.
std::wstring_view GetText(WCHAR const* text, INT length)
{
    return {text, length < 0 ? std::wcslen(text) : wcsnlen(text, length)};
}

} // namespace

namespace DllExports {

Status GdipStringFormatGetGenericDefault(GpStringFormat** format)
{
    *format = &genericDefault;
    return Ok;
}

Status GdipStringFormatGetGenericTypographic(GpStringFormat** format)
{
    *format = &genericTypographic;
    return Ok;
}

Status GdipCloneStringFormat(GpStringFormat const* format, GpStringFormat** clone)
{
    return Use(format, [&](GpStringFormat const& f) { *clone = new GpStringFormat(f); });
}

Status GdipDeleteStringFormat(GpStringFormat* format)
{
    if (format != &genericDefault && format != &genericTypographic)
        delete format;
    return Ok;
}

Status GdipSetStringFormatAlign(GpStringFormat* format, StringAlignment alignment)
{
    return Use(format, [&](GpStringFormat& f) { f.alignment = alignment; });
}

// No text is cut to its box here, nor moved into it.
Status GdipSetStringFormatFlags(GpStringFormat* format, INT flags)
{
    return Use(format, [&](GpStringFormat& f) {
        f.countsBlanks = (flags & StringFormatFlagsMeasureTrailingSpaces) != 0;
    });
}

Status GdipMeasureString(GpGraphics* graphics, WCHAR const* text, INT length, GpFont const* font,
    RectF const* layout, GpStringFormat const* format, RectF* bounds, INT* charactersFitted,
    INT* linesFilled)
{
    if (!text || !font)
        return InvalidParameter;
    return Use(graphics, [&](GpGraphics& g) {
        TextBox const box{GetText(text, length), *font, *layout, format ? *format : genericDefault};
        *bounds = {layout->X, layout->Y, 0, 0};
        if (box.text.empty())
            return;
        PlacedText const placed(g, box);
        bounds->Width = static_cast<REAL>(placed.GetWidth());
        bounds->Height = static_cast<REAL>(placed.GetHeight());
        if (charactersFitted)
            *charactersFitted = static_cast<INT>(box.text.size());
        if (linesFilled)
            *linesFilled = static_cast<INT>(placed.GetLineCount());
    });
}

Status GdipDrawString(GpGraphics* graphics, WCHAR const* text, INT length, GpFont const* font,
    RectF const* layout, GpStringFormat const* format, GpBrush const* brush)
{
    if (!text || !font || !brush)
        return InvalidParameter;
    return Use(graphics, [&](GpGraphics& g) {
        TextBox const box{GetText(text, length), *font, *layout, format ? *format : genericDefault};
        if (box.text.empty() || g.state.clip.IsEmpty())
            return Ok;
        PlacedText const placed(g, box);
        if (!placed.IsUpright() || !placed.IsSmall() || placed.HasColors() || brush->gradient)
            return DrawAnew(g, placed, *brush);
        DrawKept(g, placed, brush->color);
        return Ok;
    });
}

} // namespace DllExports
} // namespace Gdiplus
