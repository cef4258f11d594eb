/*
 * Draws fills, outlines, gradients and text through the surface and supplier of a Drawbot. Shapes
 * are first formed as a path, which then goes to FillPath, StrokePath or HandleGradient, where the
 * brush, pen or shader for that one call is made. Gradients all end in the HandleGradient that
 * takes arrays, which fills with one mixed colour if shaders are off. Text goes through DrawLine,
 * which finds its baseline. No state is kept here, but some functions leave a clip or transform on
 * the surface.
 */
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/themes/DefaultTheme.h"

#include "ScDrawNear.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/themes/Theme.h"

#include <cmath>
#include <cwchar>
#include <limits>

namespace zylui::utils {

using namespace drawbot;

namespace {

// Stands in for a gradient where those are switched off.
void FillWithMix(Drawbot* drawbot, PathP const& path, ColorRGBA const& first, ColorRGBA const& last)
{
    FillPath(drawbot, path, InterpolateColor(first, last, ui::Theme::Get().GetBrightness()));
}

// Hangs the text on the middle, right or left of the rectangle, as the alignment asks. The offset
// is added to the baseline alone, so a shadow moves up or down but not sideways.
void DrawLine(Drawbot* drawbot, FontP const& font, ColorRGBA const& color, wchar_t const* text,
    RectT<float> rect, float offset, TextAlignment alignment, TextTruncation truncation,
    bool allowMnemonics, bool displayMnemonics, std::size_t mnemonicLocation)
{
    ScDrawNear const near(drawbot->GetSurface(), rect);
    SupplierInterface const* const supplier = drawbot->GetSupplier();
    BrushP const brush(supplier, color);
    PointT<float> const anchor(alignment == kTextCenter ? rect.GetCenter().x
            : alignment == kTextRight                   ? rect.Right()
                                                        : rect.Left(),
        GetFontBaseline(font, rect) + offset);
    if (allowMnemonics) {
        DrawStringWithOptionalUnderline(drawbot, brush, font, PenP(supplier, color, 1), text,
            anchor, alignment, truncation, rect.Width(), displayMnemonics, mnemonicLocation);
    } else {
        drawbot->GetSurface()->DrawString(
            brush, font, text, anchor, alignment, truncation, rect.Width());
    }
}

} // namespace

// Needs at least one corner, since the first is read before the loop.
void FormPolygon(PathP& path, std::initializer_list<PointT<float>> const& corners)
{
    path->MoveTo(*corners.begin());
    for (auto corner = corners.begin() + 1; corner != corners.end(); ++corner)
        path->LineTo(*corner);
    path->ClosePath();
}

void FormRect(PathP& path, RectT<float> const& rect)
{
    FormPolygon(
        path, {rect.GetOrigin(), rect.GetTopRight(), rect.GetBottomRight(), rect.GetBottomLeft()});
}

// A corner is round only if both edges that meet in it are set: with all but bottom set, the upper
// two are round and the lower two square. Negative radii give a plain rectangle.
void FormRoundedRect(
    PathP& path, RectT<float> const& rect, float radius, FourEdgeTupleT<bool> const& corners)
{
    if (radius < std::numeric_limits<float>::epsilon()) {
        FormRect(path, rect);
        return;
    }

    float const left = rect.Left();
    float const top = rect.Top();
    float const right = rect.Right();
    float const bottom = rect.Bottom();
    auto const addCorner = [&](bool isRound, PointT<float> const& corner,
                               PointT<float> const& start, PointT<float> const& center,
                               float angle) {
        path->LineTo(isRound ? start : corner);
        if (isRound)
            path->AddArc(center, radius, angle, 90);
    };
    bool const isBottomLeftRound = corners.bottom && corners.left;
    // This has to be where the last corner ends. A round lower left one stops at 180 degrees,
    // which is a radius above the corner.
    path->MoveTo(PointT<float>(left, isBottomLeftRound ? bottom - radius : bottom));
    addCorner(corners.top && corners.left, {left, top}, {left, top + radius},
        {left + radius, top + radius}, 180);
    addCorner(corners.top && corners.right, {right, top}, {right - radius, top},
        {right - radius, top + radius}, 270);
    addCorner(corners.bottom && corners.right, {right, bottom}, {right, bottom - radius},
        {right - radius, bottom - radius}, 0);
    addCorner(isBottomLeftRound, {left, bottom}, {left + radius, bottom},
        {left + radius, bottom - radius}, 90);
    path->ClosePath();
}

// Moves the sides onto pixel borders and gives the length that a line width of 1 should have to
// cover whole pixels. At a scale of 2.5 that is 2 / 2.5, or two pixels.
PixelFit FitToPixels(SurfaceInterface const* surface, RectT<float> const& rect)
{
    MatrixT<float> m(true);
    surface->GetTransform(&m);
    float const scale = m[0][0];
    // Rotated, skewed, mirrored or unevenly scaled surfaces have no fit. The negated comparison
    // turns not-a-number away as well.
    if (!(scale >= 0.5f) || m[1][1] != scale || m[0][1] != 0 || m[1][0] != 0)
        return {rect, 1};

    // What lies in the middle of a pixel moves inward, so that opposite sides stay alike.
    constexpr float kNoise = 0.01f;
    // At a scale of 1.5 and no origin, a left side at 3 lies at 4.5 and moves to pixel 5, while a
    // right side there moves to 4. The noise makes places that rounding errors put beside 4.5 go
    // the same way.
    auto const fitStart = [&](float place, float origin) {
        return (std::floor(place * scale + origin + 0.5f + kNoise) - origin) / scale;
    };
    auto const fitEnd = [&](float place, float origin) {
        return (std::ceil(place * scale + origin - 0.5f - kNoise) - origin) / scale;
    };
    PointT<float> const start(fitStart(rect.Left(), m[2][0]), fitStart(rect.Top(), m[2][1]));
    PointT<float> const end(fitEnd(rect.Right(), m[2][0]), fitEnd(rect.Bottom(), m[2][1]));
    // The lower limit keeps a line one pixel wide on small scales: at 0.5 the unit is 2.
    return {{start, end - start}, std::max(1.f, std::floor(scale + kNoise)) / scale};
}

void FillPath(Drawbot* drawbot, PathP const& path, ColorRGBA const& color)
{
    drawbot->GetSurface()->FillPath(BrushP(drawbot->GetSupplier(), color), path, kFillWinding);
}

void StrokePath(Drawbot* drawbot, PathP const& path, ColorRGBA const& color, float width)
{
    drawbot->GetSurface()->StrokePath(PenP(drawbot->GetSupplier(), color, width), path);
}

void DrawRect(Drawbot* drawbot, RectT<float> const& rect, ColorRGBA const& color)
{
    DrawRoundedFill(drawbot, rect, color, /*radius=*/0, kAllEdges);
}

void DrawRoundedFill(Drawbot* drawbot, RectT<float> const& rect, ColorRGBA const& color,
    float radius, FourEdgeTupleT<bool> const& corners)
{
    PathP path(drawbot->GetSupplier());
    FormRoundedRect(path, rect, radius, corners);
    FillPath(drawbot, path, color);
}

// Moving the path inward by half the stroke keeps the whole stroke within the fitted rectangle.
// For a width of 1 at a scale of 1.5, the stroke is 2/3 wide, the inset 1/3, and each side covers
// one pixel.
void DrawOutline(Drawbot* drawbot, RectT<float> const& rect, ColorRGBA const& color, float radius,
    FourEdgeTupleT<bool> const& corners, float width)
{
    RectT<float> frame = rect;
    ScDrawNear const near(drawbot->GetSurface(), frame);
    auto const [outside, unit] = FitToPixels(drawbot->GetSurface(), frame);
    // Fitting can close a thin rectangle: at a scale of 1, sides at 0.6 and 1.4 both land on 1.
    if (outside.IsEmpty())
        return;
    PathP path(drawbot->GetSupplier());
    FormRoundedRect(path, InsetRect(outside, width * unit / 2), radius, corners);
    StrokePath(drawbot, path, color, width * unit);
}

void DrawLineRect(Drawbot* drawbot, RectT<float> const& rect, ColorRGBA const& color)
{
    RectT<float> line = rect;
    ScDrawNear const near(drawbot->GetSurface(), line);
    float const y = line.GetCenter().y;
    PathP path(drawbot->GetSupplier());
    path->MoveTo(PointT<float>(line.Left(), y));
    path->LineTo(PointT<float>(line.Right(), y));
    StrokePath(drawbot, path, color, rect.Height());
}

// The clip outlasts the call, so callers save the surface's state first if they need it back, as
// KeptPicture::Draw does.
void ClipToRect(RectT<float> const& rect, Drawbot* drawbot)
{
    PathP path(drawbot->GetSupplier());
    path->AddRect(rect);
    drawbot->GetSurface()->Clip(path, kFillWinding);
}

void HandleGradient(Drawbot* drawbot, PathP const& path, PointT<float> const& start,
    PointT<float> const& end, ColorRGBA const& first, ColorRGBA const& second)
{
    ColorRGBA const colors[] = {first, second};
    float const positions[] = {0, 1};
    HandleGradient(drawbot, path, start, end, colors, positions, 2);
}

// Both arrays need count entries, and count must be at least 1 because the last colour is read.
// Without shaders, the points, positions and inner colours have no effect.
void HandleGradient(Drawbot* drawbot, PathP const& path, PointT<float> const& start,
    PointT<float> const& end, ColorRGBA const* colors, float const* positions, int count)
{
    SupplierInterface const* const supplier = drawbot->GetSupplier();
    if (supplier->GetShadersEnabled()) {
        LinearShaderP const shader(supplier, start, end, colors, positions, count);
        drawbot->GetSurface()->ShadePath(shader, path, kFillWinding);
    } else {
        FillWithMix(drawbot, path, colors[0], colors[count - 1]);
    }
}

void FillPathWithGradient(Drawbot* drawbot, RectT<float> const& rect, PathP const& path,
    ColorRGBA const& first, ColorRGBA const& second, float middle, int angle)
{
    bool const isEmpty = zylcore::geom::LessOrNearlyEqual(rect.Width(), 0.f, 1e-12f)
        || zylcore::geom::LessOrNearlyEqual(rect.Height(), 0.f, 1e-12f);
    // Without height, a gradient at 90 degrees would start and end in the same point. The flat
    // fill needs no such line and goes ahead.
    if (isEmpty && drawbot->GetSupplier()->GetShadersEnabled())
        return;

    // The first colour lies at the start: 0 runs from left to right, 90 from bottom to top, 180
    // from right to left, 270 or -90 from top to bottom. The angle has to be one of these.
    PointT<float> start, end;
    if (angle == 90) {
        start = rect.GetBottomLeft();
        end = rect.GetOrigin();
    } else if (angle == -90 || angle == 270) {
        start = rect.GetOrigin();
        end = rect.GetBottomLeft();
    } else if (angle == 0) {
        start = rect.GetOrigin();
        end = rect.GetTopRight();
    } else if (angle == 180) {
        start = rect.GetTopRight();
        end = rect.GetOrigin();
    }
    // The even mix sits at middle, between 0 and 1. With 0.25, half of the change is done after
    // the first quarter of the way.
    ColorRGBA const colors[] = {first, InterpolateColor(first, second, 0.5f), second};
    float const positions[] = {0, middle, 1};
    HandleGradient(drawbot, path, start, end, colors, positions, 3);
}

void DrawGradient(Drawbot* drawbot, RectT<float> const& rect, ColorRGBA const& first,
    ColorRGBA const& second, float middle, int angle)
{
    DrawRoundedGradient(drawbot, rect, /*radius=*/0, first, second, middle, angle);
}

void DrawRoundedGradient(Drawbot* drawbot, RectT<float> const& rect, float radius,
    ColorRGBA const& first, ColorRGBA const& second, float middle, int angle,
    FourEdgeTupleT<bool> const& corners)
{
    PathP path(drawbot->GetSupplier());
    FormRoundedRect(path, rect, radius, corners);
    FillPathWithGradient(drawbot, rect, path, first, second, middle, angle);
}

// The two mnemonic flags come in the opposite order to DrawTextWithShadow and DrawLine. All are
// bools, so a swap would compile unnoticed.
void DrawString(Drawbot* drawbot, UTF16String const& fontName, ColorRGBA const& color,
    wchar_t const* text, RectT<float> const& rect, float fontSize, TextAlignment alignment,
    TextTruncation truncation, bool displayMnemonics, bool allowMnemonics,
    std::size_t mnemonicLocation, wchar_t const* fontStyle)
{
    if (!text || fontSize == 0)
        return;
    FontP const font(drawbot->GetSupplier(), fontName.c_str(), fontStyle, fontSize);
    DrawLine(drawbot, font, color, text, rect, 0, alignment, truncation, allowMnemonics,
        displayMnemonics, mnemonicLocation);
}

void DrawTextWithShadow(Drawbot* drawbot, UTF16String const& fontName, ColorRGBA const& color,
    ColorRGBA const& shadowColor, wchar_t const* text, RectT<float> const& rect, float fontSize,
    float shadowOffset, TextAlignment alignment, TextTruncation truncation, bool allowMnemonics,
    bool displayMnemonics, std::size_t mnemonicLocation, wchar_t const* fontStyle)
{
    if (!text || fontSize == 0)
        return;
    FontP const font(drawbot->GetSupplier(), fontName.c_str(), fontStyle, fontSize);
    // The shadow comes first so that the text covers it where they overlap.
    DrawLine(drawbot, font, shadowColor, text, rect, shadowOffset, alignment, truncation,
        allowMnemonics, displayMnemonics, mnemonicLocation);
    DrawLine(drawbot, font, color, text, rect, 0, alignment, truncation, allowMnemonics,
        displayMnemonics, mnemonicLocation);
}

void DrawStringWithOptionalUnderline(Drawbot* drawbot, BrushInterface const& brush,
    FontInterface const& font, PenInterface const& pen, wchar_t const* text,
    PointT<float> const& point, TextAlignment alignment, TextTruncation truncation, float width,
    bool displayMnemonics, std::size_t mnemonicLocation)
{
    if (!text)
        return;
    SurfaceInterface* const surface = drawbot->GetSurface();
    // A location at or past the end gives plain text. Passing the same index twice underlines a
    // single letter.
    if (displayMnemonics && mnemonicLocation < std::wcslen(text)) { // labels are translated
        auto const letter = static_cast<Long32>(mnemonicLocation);
        surface->DrawStringWithUnderline(
            brush, font, pen, text, point, alignment, truncation, width, letter, letter);
    } else {
        surface->DrawString(brush, font, text, point, alignment, truncation, width);
    }
}

// The strip is as thick as the radius, and both ends bend back to the side of the origin. With a
// radius of 4 and a length of 20, it lies between x + 4 and x + 8, is straight from y + 4 to y +
// 16, and its tips reach x.
void FillRoundedBar(Drawbot* drawbot, PointT<float> const& origin, float radius, float length,
    bool unrotated, bool mirrored, ColorRGBA const& color)
{
    float const x = origin.x;
    float const y = origin.y;
    float const right = x + 2 * radius;
    float const bottom = y + length;
    PathP path(drawbot->GetSupplier());
    path->MoveTo(origin);
    path->LineTo(PointT<float>(x + radius, y));
    path->AddArc({x + radius, y + radius}, radius, 270, 90);
    path->LineTo(PointT<float>(right, bottom - radius));
    path->AddArc({x + radius, bottom - radius}, radius, 0, 90);
    path->LineTo(PointT<float>(x, bottom));
    path->AddArc({x, bottom - radius}, radius, 90, -90);
    path->LineTo(PointT<float>(x + radius, bottom - radius));
    path->LineTo(PointT<float>(x + radius, y + radius));
    path->AddArc({x, y + radius}, radius, 0, -90);
    path->ClosePath();

    MatrixT<float> matrix(true);
    if (!unrotated)
        matrix.Rotate(90, origin);
    // Once turned, the strip lies flat, so the mirroring goes up and down. Either way it changes
    // the side that the ends bend to.
    if (mirrored)
        matrix.Scale(unrotated ? -1.f : 1.f, unrotated ? 1.f : -1.f, x, y);
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->Transform(matrix);
    FillPath(drawbot, path, color);
}

// Forms the arrow in a unit square and lets the matrix turn and stretch it into the rectangle.
// Vertical arrows point down, or up if flipped; the others point right, or left if flipped.
void DrawArrowGlyph(bool alternateLook, bool vertical, bool flipped, RectT<float> const& rect,
    Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> const& theme)
{
    ui::Theme const& look = ui::ThemeOrDefault(theme);
    if (rect.IsEmpty())
        return;

    // The arrow points down in a square with sides of 1.
    MatrixT<float> matrix(true);
    if (flipped)
        matrix.Scale(1, -1, 0, 0).Translate(0, 1);
    // The turn takes the tip from (0.5, 0.73) to (0.73, -0.5), and the translation brings it back
    // into the square at (0.73, 0.5).
    if (!vertical)
        matrix.Rotate(-90, 0, 0).Translate(0, 1);
    matrix.Scale(rect.Width(), rect.Height(), 0, 0).Translate(rect.GetOrigin());
    drawbot->GetSurface()->Transform(matrix);

    auto const form = [&](PointT<float> const& offset) {
        PathP path(drawbot->GetSupplier());
        FormPolygon(path,
            {PointT<float>(0.18f, 0.4f) + offset, PointT<float>(0.82f, 0.4f) + offset,
                PointT<float>(0.5f, 0.73f) + offset});
        return path;
    };

    // The offset is added before the matrix applies, so it has to differ by direction for the
    // shadow to fall to the same side on the screen. A positive sign puts it below in each case.
    float const sign = look.GetTextShadowOffset();
    PointT<float> const shadowOffset = !vertical ? PointT<float>(-sign / 12, 0)
        : flipped                                ? PointT<float>(0, -sign / 15)
                                                 : PointT<float>(0, sign / 15);
    FillPath(drawbot, form(shadowOffset),
        look.GetColor(
            alternateLook ? ui::kColorArrowGlyphShadowDimmed : ui::kColorArrowGlyphShadow));
    // The colour of the base is fetched as tip + 1, so it has to follow its tip colour directly in
    // the enumeration.
    ui::UI_Color const tip = alternateLook ? ui::kColorArrowGlyphDimmed : ui::kColorArrowGlyph;
    HandleGradient(drawbot, form({0, 0}), {0.5f, 0.73f}, {0.5f, 0.4f}, look.GetColor(tip),
        look.GetColor(tip + 1));
}

} // namespace zylui::utils
