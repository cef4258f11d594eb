#include "platform/gdiplus/gdiplus_internal.h"

#include <algorithm>

namespace Gdiplus {
namespace {

void AddStop(cairo_pattern_t* gradient, double position, ARGB color)
{
    Channels const c(color);
    cairo_pattern_add_color_stop_rgba(gradient, position, c.red, c.green, c.blue, c.alpha);
}

// From there on cairo mixes colours that are not quite right.
constexpr double kFarthestGradient = 1 << 14;

// The same colours at the same pixels, for a matrix without its shift
PatternPtr Shift(cairo_pattern_t* gradient, cairo_matrix_t const& matrix)
{
    cairo_matrix_t inverse = matrix;
    inverse.x0 = inverse.y0 = 0;
    cairo_matrix_invert(&inverse);
    double x = matrix.x0, y = matrix.y0;
    cairo_matrix_transform_distance(&inverse, &x, &y);

    double x1 = 0, y1 = 0, r1 = 0, x2 = 0, y2 = 0, r2 = 0;
    bool const isLine =
        cairo_pattern_get_linear_points(gradient, &x1, &y1, &x2, &y2) == CAIRO_STATUS_SUCCESS;
    if (!isLine)
        cairo_pattern_get_radial_circles(gradient, &x1, &y1, &r1, &x2, &y2, &r2);
    PatternPtr shifted(isLine
            ? cairo_pattern_create_linear(x1 + x, y1 + y, x2 + x, y2 + y)
            : cairo_pattern_create_radial(x1 + x, y1 + y, r1, x2 + x, y2 + y, r2));
    cairo_pattern_set_extend(shifted.get(), cairo_pattern_get_extend(gradient));
    int count = 0;
    cairo_pattern_get_color_stop_count(gradient, &count);
    for (int i = 0; i < count; ++i) {
        double position = 0, red = 0, green = 0, blue = 0, alpha = 0;
        cairo_pattern_get_color_stop_rgba(gradient, i, &position, &red, &green, &blue, &alpha);
        cairo_pattern_add_color_stop_rgba(shifted.get(), position, red, green, blue, alpha);
    }
    return shifted;
}

// Cairo cannot take colours back.
bool HasColors(cairo_pattern_t* gradient)
{
    int count = 0;
    cairo_pattern_get_color_stop_count(gradient, &count);
    return count > 0;
}

// Whether the shape ends with the gradient, or within half a pixel of that.
bool EndsWith(cairo_pattern_t* gradient, GpPath const& shape, cairo_matrix_t const& matrix)
{
    double x1 = 0, y1 = 0, x2 = 0, y2 = 0;
    cairo_pattern_get_linear_points(gradient, &x1, &y1, &x2, &y2);
    auto const dx = x2 - x1, dy = y2 - y1;
    auto const length = std::hypot(dx, dy);
    auto const pixel = 1 / std::sqrt(std::abs(matrix.xx * matrix.yy - matrix.xy * matrix.yx));
    auto const [least, greatest] = shape.GetBounds();
    for (double const x : {least.X, greatest.X}) {
        for (double const y : {least.Y, greatest.Y}) {
            auto const place = ((x - x1) * dx + (y - y1) * dy) / length;
            if (!(place >= -pixel / 2 && place <= length + pixel / 2))
                return false;
        }
    }
    return true;
}

} // namespace

void GpBrush::ApplyTo(cairo_t* context, GpPath const* shape) const
{
    if (!gradient) {
        Channels const c(color);
        cairo_set_source_rgba(context, c.red, c.green, c.blue, c.alpha);
        return;
    }
    cairo_matrix_t matrix;
    cairo_get_matrix(context, &matrix);
    Prepare(matrix, shape);
    if (SuitsPatterns(matrix, kFarthestGradient)) {
        cairo_set_source(context, gradient.get());
        return;
    }
    cairo_matrix_t unshifted = matrix;
    unshifted.x0 = unshifted.y0 = 0;
    if (!SuitsPatterns(unshifted)) {
        cairo_set_source_rgba(context, 0, 0, 0, 0);
        return;
    }
    cairo_set_matrix(context, &unshifted);
    cairo_set_source(context, Shift(gradient.get(), matrix).get());
    cairo_set_matrix(context, &matrix);
}

void GpBrush::Prepare(cairo_matrix_t const& matrix, GpPath const* shape) const
{
    if (!HasColors(gradient.get())) {
        AddStop(gradient.get(), 0, color);
        AddStop(gradient.get(), 1, lastColor);
    }
    // A line begins anew behind its end. Pixels that the end runs through show nothing of that.
    if (cairo_pattern_get_type(gradient.get()) == CAIRO_PATTERN_TYPE_LINEAR) {
        bool const ends = shape && EndsWith(gradient.get(), *shape, matrix);
        cairo_pattern_set_extend(gradient.get(), ends ? CAIRO_EXTEND_PAD : CAIRO_EXTEND_REPEAT);
    }
}

std::optional<RowColors> RowColors::Make(
    GpBrush const& brush, cairo_matrix_t const& matrix, GpPath const& shape)
{
    double x1, y1, x2, y2;
    auto* const gradient = brush.gradient.get();
    if (!gradient || !SuitsPatterns(matrix, INFINITY) || matrix.xy != 0 || matrix.yx != 0
        || cairo_pattern_get_linear_points(gradient, &x1, &y1, &x2, &y2) != CAIRO_STATUS_SUCCESS
        || x1 != x2 || y1 == y2)
        return {};

    brush.Prepare(matrix, &shape);
    int count = 0;
    cairo_pattern_get_color_stop_count(gradient, &count);
    RowColors colors;
    colors.mStart = matrix.yy * y1 + matrix.y0 - 0.5; // rows are seen at their middle
    colors.mLength = matrix.yy * (y2 - y1);
    colors.mRepeats = cairo_pattern_get_extend(gradient) == CAIRO_EXTEND_REPEAT;
    colors.mStops.resize(static_cast<std::size_t>(count));
    for (int i = 0; i < count; ++i) {
        auto& [position, c] = colors.mStops[static_cast<std::size_t>(i)];
        double alpha;
        cairo_pattern_get_color_stop_rgba(gradient, i, &position, &c[0], &c[1], &c[2], &alpha);
        if (alpha != 1)
            return {};
    }
    return colors;
}

bool RowColors::AreSame() const
{
    return std::all_of(mStops.begin(), mStops.end(), [&](Stop const& stop) {
        return std::equal(stop.channels, std::end(stop.channels), mStops.front().channels);
    });
}

pixman_color_t RowColors::At(int row, Precision precision) const
{
    constexpr double kUnits = 0x10000; // in which cairo counts its way

    auto position = (row - mStart) / mLength;
    if (precision == kAsCairo)
        position = std::floor(position * kUnits) / kUnits;
    position = mRepeats ? position - std::floor(position) : std::clamp(position, 0.0, 1.0);
    auto const isBehind = [&](Stop const& stop) { return stop.position > position; };
    auto const next = std::find_if(mStops.begin() + 1, mStops.end() - 1, isBehind);
    auto const& from = *std::prev(next);
    auto const part = (position - from.position) / (next->position - from.position);
    auto const half = precision == kAsCairo ? 0.50001 : 0.5; // goes up, though it be a hair less
    auto const mix = [&](int i) {
        auto const value = from.channels[i] + part * (next->channels[i] - from.channels[i]);
        return static_cast<std::uint16_t>(static_cast<int>(value * 255 + half) * 0x101);
    };
    return {mix(0), mix(1), mix(2), 0xFFFF};
}

void GpPen::ApplyTo(cairo_t* context, double lineWidth) const
{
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
    for (auto& length : lengths)
        length *= lineWidth;
    cairo_set_dash(context, lengths.data(), static_cast<int>(lengths.size()), 0);
}

namespace DllExports {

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

Status GdipCreateLineBrush(PointF const* start, PointF const* end, ARGB startColor, ARGB endColor,
    WrapMode, GpLineGradient** brush)
{
    PatternPtr gradient(cairo_pattern_create_linear(start->X, start->Y, end->X, end->Y));
    *brush = new GpBrush{startColor, endColor, std::move(gradient)};
    return Ok;
}

Status GdipSetLinePresetBlend(
    GpLineGradient* brush, ARGB const* colors, REAL const* positions, INT count)
{
    return Use(brush, [&](GpBrush& b) {
        if (!colors || !positions || count < 2 || positions[0] != 0 || positions[count - 1] != 1
            || !std::is_sorted(positions, positions + count))
            return InvalidParameter;
        if (!b.gradient || HasColors(b.gradient.get()))
            return NotImplemented;
        if (std::equal(colors + 1, colors + count, colors)) { // all the same: filled more quickly
            b.color = *colors;
            b.gradient = nullptr;
            return Ok;
        }
        for (INT i = 0; i < count; ++i)
            AddStop(b.gradient.get(), positions[i], colors[i]);
        return Ok;
    });
}

// The path is always a circle.
Status GdipCreatePathGradientFromPath(GpPath const* path, GpPathGradient** brush)
{
    return Use(path, [&](GpPath const& p) {
        auto const radius = (p.greatest.X - p.least.X) / 2.0;
        auto const x = p.least.X + radius;
        auto const y = (p.least.Y + p.greatest.Y) / 2.0;
        if (!std::isfinite(x + y))
            return InvalidParameter;
        PatternPtr gradient(cairo_pattern_create_radial(x, y, 0, x, y, radius));
        cairo_pattern_set_extend(gradient.get(), CAIRO_EXTEND_NONE);
        *brush = new GpBrush{0, 0, std::move(gradient)};
        return Ok;
    });
}

Status GdipSetPathGradientCenterColor(GpPathGradient* brush, ARGB color)
{
    return Use(brush, [&](GpBrush& b) {
        if (HasColors(b.gradient.get()))
            return NotImplemented;
        b.color = color;
        return Ok;
    });
}

Status GdipSetPathGradientSurroundColorsWithCount(
    GpPathGradient* brush, ARGB const* colors, INT* count)
{
    return Use(brush, [&](GpBrush& b) {
        if (!colors || !count || *count != 1)
            return InvalidParameter;
        if (HasColors(b.gradient.get()))
            return NotImplemented;
        b.lastColor = *colors;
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
