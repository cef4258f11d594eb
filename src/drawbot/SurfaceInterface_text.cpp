#include "WritingDirection.h"
#include "zylcore/text/Text.h"
#include "zylcore/values/Math.h"
#include "zylui/drawbot/FontInterface.h"
#include "zylui/drawbot/PathP.h"
#include "zylui/drawbot/ScSaveSurfaceState.h"
#include "zylui/drawbot/SurfaceInterface.h"
#include "zylui/drawbot/TruncateString.h"

#include <algorithm>
#include <cwchar>

namespace zylui::drawbot {

using zylcore::geom::RoundToInt;

namespace {

// Draws the line under the characters from the first to the last, a little below the baseline.
void Underline(SurfaceInterface& surface, FontInterface const& font, PenInterface const& pen,
    wchar_t const* text, PointT<float> const& point, TextAlignment alignment, Long32 first,
    Long32 last)
{
    auto const measure = [&](wchar_t const* part) {
        return surface.MeasureStringWidth(font, part, -1);
    };
    // Measured widths may have free space at both ends, but none between two letters.
    UTF16String const run(text + first, static_cast<std::size_t>(last - first + 1));
    float const width = measure((run + run).c_str()) - measure(run.c_str());
    float const freeSpace = measure(run.c_str()) - width;

    float const fullWidth = measure(text);
    float left = point.x + freeSpace / 2;
    if (alignment == kTextCenter)
        left -= fullWidth / 2;
    else if (alignment == kTextRight)
        left -= fullWidth;
    // Each is measured by what remains without it, since letters may overlap.
    UTF16String part = text;
    auto place = static_cast<std::size_t>(first);
    bool const beginsAtRight = BeginsAtRight(part),
               runsFromRight = IsWrittenFromTheRight(*run.c_str());
    if (beginsAtRight != runsFromRight) {
        auto const [start, end] = FindPartLike(part, place);
        left += fullWidth - measure(beginsAtRight ? part.substr(0, end).c_str() : text + start);
        part = part.substr(start, end - start);
        place -= start;
    }
    float const rest = measure(part.c_str() + place);
    left += runsFromRight ? rest - measure(run.c_str()) : measure(part.c_str()) - rest;

    PointT<Long32> const start(RoundToInt(left), RoundToInt(point.y + 2));
    PathP path(surface.GetSupplier());
    path->MoveTo(start);
    path->LineTo(PointT<Long32>(start.x + RoundToInt(width), start.y));
    path->ClosePath();

    ScSaveSurfaceState const saved(&surface);
    surface.SetAntiAliasPolicy(kAntiAliasNone);
    surface.StrokePath(pen, path);
}

} // namespace

void SurfaceInterface::DrawString(BrushInterface const& brush, FontInterface const& font,
    wchar_t const* text, PointT<float> const& point, TextAlignment alignment,
    TextTruncation truncation, float width)
{
    if (!text)
        return;
    if (truncation == kTruncateNone || FitsIntoWidth_(font, text, width))
        DrawStringImpl(brush, font, text, point, alignment);
    else
        DrawStringImpl(
            brush, font, TruncateString(font, text, truncation, width).c_str(), point, alignment);
}

void SurfaceInterface::DrawMultiLineString(BrushInterface const& brush, FontInterface const& font,
    wchar_t const* text, RectT<float> const& rect, TextAlignment alignment)
{
    DrawMultiLineStringImpl(brush, font, text, rect, alignment);
}

void SurfaceInterface::DrawStringWithUnderline(BrushInterface const& brush,
    FontInterface const& font, PenInterface const& pen, wchar_t const* text,
    PointT<float> const& point, TextAlignment alignment, TextTruncation truncation, float width,
    Long32 underlineStart, Long32 underlineEnd)
{
    if (!text || !*text || underlineStart < 0 || underlineEnd < underlineStart)
        return;
    if (width != 0 && static_cast<float>(underlineEnd) > width)
        return;

    Long32 last = std::min(underlineEnd, static_cast<Long32>(std::wcslen(text)) - 1);
    UTF16String truncated;
    if (width != 0 && truncation != kTruncateNone) {
        truncated = TruncateString(font, text, truncation, width);
        // The dots that stand in for characters are never underlined.
        auto const cut = std::mismatch(truncated.begin(), truncated.end(), text).first;
        last = std::min(last, static_cast<Long32>(cut - truncated.begin()) - 1);
        text = truncated.c_str();
    }

    if (underlineStart <= last)
        Underline(*this, font, pen, text, point, alignment, underlineStart, last);
    DrawStringImpl(brush, font, text, point, alignment);
}

float SurfaceInterface::MeasureMaximumMultiLineStringWidth(
    FontInterface const& font, UTF16String const& text) const
{
    UTF16String const separator = zylcore::utility::GetLineEnding(0);
    float widest = 0;
    for (std::size_t start = 0; start < text.size();) {
        std::size_t const end = std::min(text.find(separator, start), text.size());
        if (end > start) {
            float const width =
                MeasureStringWidth(font, text.c_str() + start, static_cast<Long32>(end - start));
            widest = std::max(widest, width);
        }
        start = end + separator.size();
    }
    return widest;
}

} // namespace zylui::drawbot
