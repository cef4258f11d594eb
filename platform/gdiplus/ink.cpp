/*
 * Turns brushes and pens into cairo sources and stroke settings, and makes, changes and frees them
 * for callers through flat functions that return a Status. A brush is one colour or a gradient:
 * ApplyTo sets the colour directly or builds a new pattern from the gradient's stops. RowColors
 * works out the colours of opaque gradients that change from row to row without cairo, and both
 * ask EndsWith whether the gradient has to repeat. The stops lie in order from position 0 to 1,
 * and both the search in At and the setters for circles build on that.
 */
#include "platform/gdiplus/gdiplus_internal.h"

#include <algorithm>

namespace Gdiplus {
namespace {

// From there on cairo mixes colours that are not quite right.
constexpr double kFarthestGradient = 1 << 14;

// Whether the shape ends with the gradient, or within half a pixel of that. A line begins anew
// behind its end; pixels that the end runs through show nothing of that.
bool EndsWith(GpBrush::Gradient const& gradient, GpPath const& shape, cairo_matrix_t const& matrix)
{
    // Each corner of the bounds is projected onto the gradient's line, which gives its distance
    // from the start. For a gradient from (0, 0) to (0, 10), the corner (5, 10) comes to 10 * 10 /
    // 10 = 10, just at the end.
    auto const dx = gradient.x2 - gradient.x1, dy = gradient.y2 - gradient.y1;
    auto const length = std::hypot(dx, dy);
    // The side of a pixel in the shape's own units, from the area that the matrix gives to a unit
    // square. At a scale of 2 the area is 4 and the pixel 0.5, so that places from -0.25 to length
    // + 0.25 still count as inside.
    auto const pixel = 1 / std::sqrt(std::abs(matrix.xx * matrix.yy - matrix.xy * matrix.yx));
    auto const [least, greatest] = shape.GetBounds();
    for (double const x : {least.X, greatest.X}) {
        for (double const y : {least.Y, greatest.Y}) {
            auto const place = ((x - gradient.x1) * dx + (y - gradient.y1) * dy) / length;
            // Asked in this negated form, a place that is not a number also answers false, as when
            // start and end coincide and 0 is divided by 0.
            if (!(place >= -pixel / 2 && place <= length + pixel / 2))
                return false;
        }
    }
    return true;
}

PatternPtr MakePattern(GpBrush::Gradient const& gradient, double shiftX, double shiftY)
{
    auto const x1 = gradient.x1 + shiftX, y1 = gradient.y1 + shiftY;
    auto const x2 = gradient.x2 + shiftX, y2 = gradient.y2 + shiftY;
    // A circle grows from radius 0 to the full one, so the stop at 0 is the colour of its centre
    // and the stop at 1 that of its rim.
    PatternPtr pattern(gradient.radius
            ? cairo_pattern_create_radial(x1, y1, 0, x2, y2, *gradient.radius)
            : cairo_pattern_create_linear(x1, y1, x2, y2));
    for (auto const& [position, c] : gradient.stops)
        cairo_pattern_add_color_stop_rgba(pattern.get(), position, c.red, c.green, c.blue, c.alpha);
    return pattern;
}

} // namespace

void GpBrush::ApplyTo(cairo_t* context, GpPath const* shape) const
{
    // Colour and gradient exclude each other here: as long as there is a gradient, the brush's own
    // colour is not looked at.
    if (!gradient) {
        Channels const c(color);
        cairo_set_source_rgba(context, c.red, c.green, c.blue, c.alpha);
        return;
    }
    cairo_matrix_t matrix;
    cairo_get_matrix(context, &matrix);
    // Far out, the same colours come to the same pixels by a matrix without its shift.
    auto near = matrix;
    double x = 0, y = 0;
    // The shift moves from the matrix into the gradient's points. With a scale of 2 and a shift of
    // 40000, x becomes 20000; a gradient from 0 to 10 then goes from 20000 to 20010, which the
    // scale alone takes to 40000 to 40020, the same pixels as before.
    if (!SuitsPatterns(matrix, kFarthestGradient)) {
        near.x0 = near.y0 = 0;
        // Where even the matrix without its shift does not suit, the source becomes fully
        // transparent. The test stands before the inversion, so that just a matrix that passed it
        // gets inverted.
        if (!SuitsPatterns(near)) {
            cairo_set_source_rgba(context, 0, 0, 0, 0);
            return;
        }
        auto inverse = near;
        cairo_matrix_invert(&inverse);
        x = matrix.x0;
        y = matrix.y0;
        cairo_matrix_transform_distance(&inverse, &x, &y);
    }
    auto const pattern = MakePattern(*gradient, x, y);
    // Outside a circle nothing is painted. A line repeats unless the shape is known to end with
    // it; then the last colour goes on, so that pixels at the very edge do not take the first one
    // again. Without a shape it repeats.
    cairo_pattern_set_extend(pattern.get(),
        gradient->radius                                   ? CAIRO_EXTEND_NONE
            : shape && EndsWith(*gradient, *shape, matrix) ? CAIRO_EXTEND_PAD
                                                           : CAIRO_EXTEND_REPEAT);
    // Cairo ties a pattern to the matrix that holds when the source is set. So the near matrix is
    // in force for that one call, and the caller gets the former matrix back for its paths.
    cairo_set_matrix(context, &near);
    cairo_set_source(context, pattern.get());
    cairo_set_matrix(context, &matrix);
}

std::optional<RowColors> RowColors::Make(
    GpBrush const& brush, cairo_matrix_t const& matrix, GpPath const& shape)
{
    auto const& gradient = brush.gradient;
    // A colour may depend on the row alone: the gradient must run straight up or down, and the
    // matrix must neither turn nor slant it. Equal y values are refused as well, since At divides
    // by the length.
    if (!gradient || gradient->radius || gradient->x1 != gradient->x2
        || gradient->y1 == gradient->y2 || matrix.xy != 0 || matrix.yx != 0
        || !SuitsPatterns(matrix, INFINITY))
        return {};
    auto const isOpaque = [](auto const& stop) { return stop.color.alpha == 1; };
    // At puts full alpha into each colour it returns, so a single stop that lets something through
    // rules this way out.
    if (!std::all_of(gradient->stops.begin(), gradient->stops.end(), isOpaque))
        return {};

    RowColors colors;
    // Borrowed from the brush, which must outlive the result and keep its stops unchanged
    // meanwhile.
    colors.mStops = &gradient->stops;
    // For a gradient from 0 to 10 without scale or shift, the start is -0.5 and the length 10: row
    // 0 lies at 0.05 and row 9 at 0.95.
    colors.mStart = matrix.yy * gradient->y1 + matrix.y0 - 0.5; // rows are seen at their middle
    // Negative where the gradient runs upwards on the screen. The division in At still gives 0 at
    // its start and 1 at its end.
    colors.mLength = matrix.yy * (gradient->y2 - gradient->y1);
    colors.mRepeats = !EndsWith(*gradient, shape, matrix);
    return colors;
}

bool RowColors::AreSame() const
{
    return std::all_of(mStops->begin(), mStops->end(),
        [&](auto const& stop) { return stop.color == mStops->front().color; });
}

DWORD RowColors::At(int row, Precision precision) const
{
    constexpr double kUnits = 0x10000; // in which cairo counts its way

    auto position = (row - mStart) / mLength;
    // Drops what is finer than cairo's steps: 0.3 * 65536 is 19660.8, which becomes 19660 / 65536.
    if (precision == kAsCairo)
        position = std::floor(position * kUnits) / kUnits;
    // Repeating keeps the part behind the point, also for rows before the start: 1.25 becomes 0.25
    // and -0.25 becomes 0.75.
    position = mRepeats ? position - std::floor(position) : std::clamp(position, 0.0, 1.0);
    auto const isBehind = [&](auto const& stop) { return stop.position > position; };
    // The first and last stops are left out of the search, so there is a stop on both sides of any
    // result. With stops at 0, 0.5 and 1, the position 0.6 finds no later stop in between and ends
    // at the last one, with 0.5 before it and a part of 0.2. This needs at least two stops.
    auto const next = std::find_if(mStops->begin() + 1, mStops->end() - 1, isBehind);
    auto const& from = *std::prev(next);
    auto const way = next->position - from.position; // none where two colours share the end
    auto const part = way > 0 ? (position - from.position) / way : 1;
    // The cast in mix cuts off the fraction, so this addition makes it round. Halfway from black
    // to white is 127.5, which becomes 128; as cairo does it, 127.499995 becomes 128 too.
    auto const half = precision == kAsCairo ? 0.50001 : 0.5; // goes up, though it be a hair less
    auto const mix = [&](double first, double second) {
        return static_cast<int>((first + part * (second - first)) * 255 + half);
    };
    return 0xFF000000 | mix(from.color.red, next->color.red) << 16
        | mix(from.color.green, next->color.green) << 8 | mix(from.color.blue, next->color.blue);
}

void GpPen::ApplyTo(cairo_t* context, double lineWidth) const
{
    // The pen's join and cap are indices into these lists, so their order has to stay: 0 is miter
    // and butt, 1 is bevel and square, 2 is round.
    static constexpr cairo_line_join_t joins[] = {
        CAIRO_LINE_JOIN_MITER, CAIRO_LINE_JOIN_BEVEL, CAIRO_LINE_JOIN_ROUND};
    static constexpr cairo_line_cap_t caps[] = {
        CAIRO_LINE_CAP_BUTT, CAIRO_LINE_CAP_SQUARE, CAIRO_LINE_CAP_ROUND};

    GpBrush{color}.ApplyTo(context);
    cairo_set_line_width(context, lineWidth);
    cairo_set_miter_limit(context, miterLimit);
    cairo_set_line_join(context, joins[join]);
    // Cairo would put the caps on each dash.
    cairo_set_line_cap(context, dashes.empty() ? caps[cap] : CAIRO_LINE_CAP_BUTT);
    std::vector<double> lengths(dashes.begin(), dashes.end());
    // Dashes are stored as multiples of the line width: 3 and 1 come to 6 and 2 at a width of 2.
    for (auto& length : lengths)
        length *= lineWidth;
    // A count of 0 turns dashes off, so a pen without them also clears those that an earlier pen
    // left in the context.
    cairo_set_dash(context, lengths.data(), static_cast<int>(lengths.size()), 0);
}

namespace DllExports {

// The unit has no effect; the width is stored as given. The caller owns the pen until
// GdipDeletePen.
Status GdipCreatePen1(ARGB color, REAL width, Unit, GpPen** pen)
{
    *pen = new GpPen{color, width};
    return Ok;
}

Status GdipDeletePen(GpPen* pen)
{
    delete pen;
    return Ok;
}

Status GdipSetPenWidth(GpPen* pen, REAL width)
{
    return Use(pen, [&](GpPen& p) { p.width = width; });
}

Status GdipGetPenWidth(GpPen* pen, REAL* width)
{
    return Use(pen, [&](GpPen& p) { *width = p.width; });
}

Status GdipSetPenMiterLimit(GpPen* pen, REAL limit)
{
    return Use(pen, [&](GpPen& p) { p.miterLimit = limit; });
}

Status GdipGetPenMiterLimit(GpPen* pen, REAL* limit)
{
    return Use(pen, [&](GpPen& p) { *limit = p.miterLimit; });
}

Status GdipSetPenLineJoin(GpPen* pen, LineJoin join)
{
    return Use(pen, [&](GpPen& p) { p.join = join; });
}

Status GdipGetPenLineJoin(GpPen* pen, LineJoin* join)
{
    return Use(pen, [&](GpPen& p) { *join = p.join; });
}

// The cap for dashes is ignored, as ApplyTo gives dashed lines butt ends.
Status GdipSetPenLineCap197819(GpPen* pen, LineCap start, LineCap end, DashCap)
{
    return Use(pen, [&](GpPen& p) {
        if (start != end) // no caller asks for it, and cairo has one cap for both
            return NotImplemented;
        p.cap = start;
        return Ok;
    });
}

Status GdipGetPenStartCap(GpPen* pen, LineCap* cap)
{
    return Use(pen, [&](GpPen& p) { *cap = p.cap; });
}

Status GdipSetPenDashArray(GpPen* pen, REAL const* dashes, INT count)
{
    return Use(pen, [&](GpPen& p) {
        // Zero, negative and endless lengths fail, and so does a value that is not a number. The
        // check runs before the assignment, so a refused call leaves the former dashes in place.
        auto const isLength = [](REAL dash) { return dash > 0 && std::isfinite(dash); };
        if (!dashes || count <= 0 || !std::all_of(dashes, dashes + count, isLength))
            return InvalidParameter;
        p.dashes.assign(dashes, dashes + count);
        return Ok;
    });
}

Status GdipGetPenDashArray(GpPen* pen, REAL* dashes, INT count)
{
    return Use(pen, [&](GpPen& p) {
        // Fewer dashes than the pen has may be asked for, and the first ones are returned. More
        // than GdipGetPenDashCount tells is an error.
        if (!dashes || count <= 0 || static_cast<std::size_t>(count) > p.dashes.size())
            return InvalidParameter;
        std::copy_n(p.dashes.begin(), count, dashes);
        return Ok;
    });
}

Status GdipGetPenDashCount(GpPen* pen, INT* count)
{
    return Use(pen, [&](GpPen& p) { *count = static_cast<INT>(p.dashes.size()); });
}

Status GdipCreateSolidFill(ARGB color, GpSolidFill** brush)
{
    *brush = new GpBrush{color};
    return Ok;
}

Status GdipSetSolidFillColor(GpSolidFill* brush, ARGB color)
{
    if (!brush)
        return InvalidParameter;
    brush->color = color;
    return Ok;
}

// The wrap mode is ignored, since ApplyTo chooses by the shape how the gradient goes on.
Status GdipCreateLineBrush(PointF const* start, PointF const* end, ARGB startColor, ARGB endColor,
    WrapMode, GpLineGradient** brush)
{
    *brush = new GpBrush{startColor,
        GpBrush::Gradient{start->X, start->Y, end->X, end->Y, std::nullopt,
            {{0, Channels(startColor)}, {1, Channels(endColor)}}}};
    return Ok;
}

Status GdipSetLinePresetBlend(
    GpLineGradient* brush, ARGB const* colors, REAL const* positions, INT count)
{
    return Use(brush, [&](GpBrush& b) {
        // The positions must start at exactly 0, end at exactly 1 and never fall. Equal neighbours
        // are allowed and make a hard edge between two colours.
        if (!colors || !positions || count < 2 || positions[0] != 0 || positions[count - 1] != 1
            || !std::is_sorted(positions, positions + count))
            return InvalidParameter;
        if (!b.gradient)
            return NotImplemented;
        // Compares each colour with the one before it. Without its gradient the brush is a solid
        // one from then on, for ApplyTo as for RowColors.
        if (std::equal(colors + 1, colors + count, colors)) { // all the same: filled more quickly
            b.color = *colors;
            b.gradient.reset();
            return Ok;
        }
        b.gradient->stops.clear();
        b.gradient->stops.reserve(static_cast<std::size_t>(count));
        for (INT i = 0; i < count; ++i)
            b.gradient->stops.push_back({positions[i], Channels(colors[i])});
        return Ok;
    });
}

// The path is always a circle.
Status GdipCreatePathGradientFromPath(GpPath const* path, GpPathGradient** brush)
{
    return Use(path, [&](GpPath const& p) {
        // Bounds from 10 to 30 give a radius of 10 and a centre at 20. An empty path has bounds of
        // infinity the wrong way round, so its centre is not a number and the call fails. Both
        // stops begin transparent, until the two setters below give them colours.
        auto const [least, greatest] = p.GetBounds();
        auto const radius = (greatest.X - least.X) / 2.0;
        auto const x = least.X + radius;
        auto const y = (least.Y + greatest.Y) / 2.0;
        if (!std::isfinite(x + y))
            return InvalidParameter;
        *brush = new GpBrush{
            0, GpBrush::Gradient{x, y, x, y, radius, {{0, Channels(0)}, {1, Channels(0)}}}};
        return Ok;
    });
}

Status GdipSetPathGradientCenterColor(GpPathGradient* brush, ARGB color)
{
    return Use(brush, [&](GpBrush& b) { b.gradient->stops.front().color = Channels(color); });
}

Status GdipSetPathGradientSurroundColorsWithCount(
    GpPathGradient* brush, ARGB const* colors, INT* count)
{
    return Use(brush, [&](GpBrush& b) {
        // The rim is a single stop, so exactly one colour can be taken for it.
        if (!colors || !count || *count != 1)
            return InvalidParameter;
        b.gradient->stops.back().color = Channels(*colors);
        return Ok;
    });
}

Status GdipDeleteBrush(GpBrush* brush)
{
    delete brush;
    return Ok;
}

} // namespace DllExports
} // namespace Gdiplus
