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
    wchar_t const* text, Long32 length, PointT<float> const& point, TextAlignment alignment,
    Long32 first, Long32 last)
{
    auto const measure = [&](Long32 from, Long32 count) {
        return surface.MeasureStringWidth(font, text + from, count);
    };
    float const fullWidth = measure(0, -1);
    float left = point.x;
    if (alignment == kTextCenter)
        left -= fullWidth / 2;
    else if (alignment == kTextRight)
        left -= fullWidth;

    // What stands before or after the run is measured too, since letters may overlap.
    float width;
    if (first > 0) {
        left += fullWidth - measure(first, -1);
        width = measure(first, last - first + 1);
    } else {
        width = last + 1 < length ? fullWidth - measure(last + 1, -1) : fullWidth;
    }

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
    if (truncation == kTruncateNone || FitsIntoWidth(font, text, width))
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

    auto length = static_cast<Long32>(std::wcslen(text));
    Long32 last = std::min(underlineEnd, length - 1);
    UTF16String truncated;
    if (width != 0 && truncation != kTruncateNone) {
        truncated = TruncateString(font, text, truncation, width);
        // The dots that stand in for characters are never underlined.
        auto const cut = std::mismatch(truncated.begin(), truncated.end(), text).first;
        last = std::min(last, static_cast<Long32>(cut - truncated.begin()) - 1);
        text = truncated.c_str();
        length = static_cast<Long32>(truncated.size());
    }

    if (underlineStart <= last)
        Underline(*this, font, pen, text, length, point, alignment, underlineStart, last);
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
