/*
 * Collects figures in cairo's own form, where a header that tells type and length is followed by
 * its points. A path that is a single rectangle is held in a field of its own instead, with no
 * pieces, and Add unfolds it as soon as anything follows. Join starts a figure or continues the
 * open one, and the exported functions build lines, curves and arcs on Join and Add. AppendTo
 * finally checks where the path would lie and hands it to a cairo context.
 */
#include "platform/gdiplus/gdiplus_internal.h"

#include <cmath>

namespace Gdiplus {
namespace {

constexpr double kPi = 3.14159265358979323846;

// Goes clockwise from the upper left, the order that Close recognizes as a rectangle.
void AddCorners(GpPath& path, RectF const& rect)
{
    auto const right = rect.X + rect.Width;
    auto const bottom = rect.Y + rect.Height;
    path.Add(CAIRO_PATH_MOVE_TO, {{rect.X, rect.Y}});
    path.Add(CAIRO_PATH_LINE_TO, {{right, rect.Y}});
    path.Add(CAIRO_PATH_LINE_TO, {{right, bottom}});
    path.Add(CAIRO_PATH_LINE_TO, {{rect.X, bottom}});
    path.Add(CAIRO_PATH_CLOSE_PATH, {});
}

struct Direction {
    double x, y;
};

Direction LookTo(double degrees)
{
    constexpr Direction kQuarters[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}}; // as most arcs end
    // Quarter turns come from the list, since cos and sin of them miss 0 by a hair. The limit
    // keeps the cast within int. The last two bits also serve negative angles: -90 is quarter -1,
    // which picks entry 3, and 450 is quarter 5, which picks entry 1.
    if (std::abs(degrees) <= 720) {
        auto const quarter = static_cast<int>(degrees / 90);
        if (quarter * 90 == degrees)
            return kQuarters[quarter & 3];
    }
    auto const angle = degrees * kPi / 180;
    return {std::cos(angle), std::sin(angle)};
}

// How far the handles of a curve reach along its tangents, for a radius of 1
double GetHandleLength(double degrees)
{
    // A quarter turn gives 4 / 3 * tan(22.5 degrees), about 0.5523. Turning the other way gives a
    // negative length, so the handles point backwards along the tangent.
    auto const find = [](double turn) { return 4.0 / 3 * std::tan(turn / 4 * kPi / 180); };
    static double const quarter = find(90); // as in all round corners
    return std::abs(degrees) == 90 ? std::copysign(quarter, degrees) : find(degrees);
}

// Clockwise in degrees, in curves of a quarter turn at most.
void AddArc(GpPath& path, RectF const& bounds, double start, double sweep)
{
    auto const radiusX = bounds.Width / 2.0;
    auto const radiusY = bounds.Height / 2.0;
    // Counts in radii from the corner of the bounds, hence the 1 for the centre. In bounds of 20
    // by 10 at the origin, the direction (0, 1) comes to (10, 10), the lowest point. The tangent
    // moves the point at a right angle to its direction, which yields the handles.
    auto const pointAt = [&](Direction const& direction, double tangent) {
        auto const x = 1 + direction.x - tangent * direction.y;
        auto const y = 1 + direction.y + tangent * direction.x;
        return PointF{
            static_cast<REAL>(bounds.X + radiusX * x), static_cast<REAL>(bounds.Y + radiusY * y)};
    };

    // A sweep of 200 degrees makes 3 pieces of about 66.7 each. A sweep of 0 still makes one, so
    // step is never divided by zero.
    auto const pieces = std::max(1.0, std::ceil(std::abs(sweep) / 90));
    auto const step = sweep / pieces;
    auto const handle = GetHandleLength(step);
    auto from = LookTo(start);
    path.Join(pointAt(from, 0));
    for (int i = 1; i <= pieces; ++i) {
        // Reckoned from the start each time, so that rounding does not add up over the pieces.
        auto const to = LookTo(start + i * step);
        path.Add(
            CAIRO_PATH_CURVE_TO, {pointAt(from, handle), pointAt(to, -handle), pointAt(to, 0)});
        from = to;
    }
}

} // namespace

void GpPath::Add(cairo_path_data_type_t type, std::initializer_list<PointF> points)
{
    // The rectangle is taken out before its corners are added, because AddCorners calls Add again
    // and must find none then.
    if (auto const first = std::exchange(rectangle, std::nullopt))
        AddCorners(*this, *first);
    auto const start = data.size();
    // The new items are left unset here and filled right below. A curve takes 4 of them: its
    // header and three points.
    data.resize(start + 1 + points.size(), boost::container::default_init);
    auto* item = &data[start];
    item->header = {type, static_cast<int>(points.size()) + 1};
    for (auto const& point : points)
        (++item)->point = {point.X, point.Y};
    // Closing brings no point, so the last one stays what it was.
    if (points.size() > 0)
        last = *std::prev(points.end());
}

void GpPath::AddRectangle(RectF const& rect)
{
    open = false;
    // A last point means that the path already has something in it. The short form holds just one
    // rectangle, so this one goes in as pieces.
    if (last) {
        AddCorners(*this, rect);
        return;
    }
    rectangle = rect;
    // The same point that AddCorners would leave behind, so callers see no difference between the
    // two forms.
    last = PointF{rect.X, rect.Y + rect.Height};
}

void GpPath::Close()
{
    // Without an open figure nothing happens, so closing twice adds no second piece.
    if (!std::exchange(open, false))
        return;
    Add(CAIRO_PATH_CLOSE_PATH, {});

    // Finds out whether the lines drawn make up an upright rectangle, which then takes the short
    // form. Four pieces with a point and the closing one come to 9 items, with headers at 0, 2, 4,
    // 6 and 8 and corners at 1, 3, 5 and 7.
    constexpr cairo_path_data_type_t sides[] = {CAIRO_PATH_MOVE_TO, CAIRO_PATH_LINE_TO,
        CAIRO_PATH_LINE_TO, CAIRO_PATH_LINE_TO, CAIRO_PATH_CLOSE_PATH};
    constexpr std::size_t size = 2 * std::size(sides) - 1; // all but the last have a point
    if (data.size() != size)
        return;
    for (std::size_t i = 0; i < std::size(sides); ++i) {
        // Stops at the first piece that differs. Only while all earlier ones match is item 2 * i
        // sure to be a header.
        if (data[2 * i].header.type != sides[i])
            return;
    }
    auto const& topLeft = data[1].point;
    auto const& topRight = data[3].point;
    auto const& bottomRight = data[5].point;
    auto const& bottomLeft = data[7].point;
    if (topLeft.y != topRight.y || topRight.x != bottomRight.x || bottomRight.y != bottomLeft.y
        || bottomLeft.x != topLeft.x || !(topLeft.x <= topRight.x && topLeft.y <= bottomLeft.y))
        return;
    // The bounds must be read before the pieces are cleared, and the corners above refer to them
    // too.
    auto const [least, greatest] = GetBounds();
    rectangle = {least.X, least.Y, greatest.X - least.X, greatest.Y - least.Y};
    data.clear();
}

void GpPath::Join(PointF const& point)
{
    if (!open)
        Add(CAIRO_PATH_MOVE_TO, {point});
    else if (last->X != point.X || last->Y != point.Y)
        Add(CAIRO_PATH_LINE_TO, {point});
    open = true;
}

std::pair<PointF, PointF> GpPath::GetBounds() const
{
    if (rectangle)
        return {{rectangle->X, rectangle->Y},
            {rectangle->X + rectangle->Width, rectangle->Y + rectangle->Height}};
    // Without any points the bounds stay inside out. Handles of curves count like other points, so
    // the bounds may be wider than the curve but not narrower.
    PointF least{INFINITY, INFINITY}, greatest{-INFINITY, -INFINITY};
    for (auto const *item = data.data(), *end = item + data.size(); item != end;) {
        auto const* const behind = item + item->header.length;
        while (++item != behind) {
            auto const x = static_cast<REAL>(item->point.x), y = static_cast<REAL>(item->point.y);
            // A single point that is not finite makes the bounds endless. So does a sum that
            // overflows, and AppendTo then refuses the path.
            if (!std::isfinite(x + y))
                return {{-INFINITY, -INFINITY}, {INFINITY, INFINITY}};
            least = {std::min(x, least.X), std::min(y, least.Y)};
            greatest = {std::max(x, greatest.X), std::max(y, greatest.Y)};
        }
    }
    return {least, greatest};
}

bool GpPath::AppendTo(cairo_t* context, bool filled) const
{
    // An empty path counts as success and leaves the context as it is.
    if (!rectangle && data.empty())
        return true;
    auto const [corner, opposite] = GetBounds();
    cairo_matrix_t m;
    cairo_get_matrix(context, &m);
    // All four corners are taken through the matrix, since it may turn the path and any of them
    // can end up farthest out. One that lands nowhere finite makes the call fail before anything
    // has been changed.
    double farthest = 0;
    for (double x : {corner.X, opposite.X}) {
        for (double y : {corner.Y, opposite.Y}) {
            double pixelX = x;
            double pixelY = y;
            cairo_matrix_transform_point(&m, &pixelX, &pixelY);
            farthest = std::max(std::abs(pixelX) + std::abs(pixelY), farthest);
            if (!std::isfinite(pixelX + pixelY))
                return false;
        }
    }
    cairo_set_fill_rule(
        context, mode == FillModeWinding ? CAIRO_FILL_RULE_WINDING : CAIRO_FILL_RULE_EVEN_ODD);
    // A rectangle has no pieces of its own, so it is unfolded into a path that lasts for this
    // call.
    if (farthest >= kFarthestExactPixel) {
        GpPath corners;
        if (rectangle)
            AddCorners(corners, *rectangle);
        (rectangle ? corners : *this).AppendNearParts(context, filled);
        return true;
    }

    if (rectangle) {
        cairo_rectangle(context, corner.X, corner.Y, rectangle->Width, rectangle->Height);
        return true;
    }
    // Cairo's struct wants a pointer that is not const, but appending merely reads the pieces and
    // copies them. The count includes headers as well as points.
    cairo_path_t const path{CAIRO_STATUS_SUCCESS, const_cast<cairo_path_data_t*>(data.data()),
        static_cast<int>(data.size())};
    cairo_append_path(context, &path);
    return true;
}

void GpPath::Prolong(double length)
{
    // Moves an end away from its neighbour: with the neighbour at (4, 0), an end at (10, 0) and a
    // length of 2 it comes to (12, 0). If both coincide there is no direction, and the end stays.
    auto const pull = [&](cairo_path_data_t& end, cairo_path_data_t const& neighbour) {
        auto const x = end.point.x - neighbour.point.x;
        auto const y = end.point.y - neighbour.point.y;
        if (auto const distance = std::hypot(x, y); distance > 0) {
            end.point.x += x / distance * length;
            end.point.y += y / distance * length;
        }
    };

    // Each round takes one figure. It starts with a move of two items, and the inner loop stops at
    // the next move or at the end of the data.
    for (std::size_t next = 0; next < data.size();) {
        auto const start = next;
        auto lastPiece = start;
        for (next += 2; next < data.size(); next += data[next].header.length) {
            if (data[next].header.type == CAIRO_PATH_MOVE_TO)
                break;
            lastPiece = next;
        }
        // A lone point and a closed figure have no ends to pull.
        if (lastPiece == start || data[lastPiece].header.type == CAIRO_PATH_CLOSE_PATH)
            continue;
        auto const isLine = data[lastPiece].header.type == CAIRO_PATH_LINE_TO;
        pull(data[start + 1], data[start + 3]);
        // The neighbour of the last point is its second handle in a curve, directly before it. In
        // a line it is the end of the previous piece, with this one's header in between.
        pull(data[next - 1], data[next - (isLine ? 3 : 2)]);
    }
}

namespace DllExports {

Status GdipCreatePath(FillMode mode, GpPath** path)
{
    *path = new GpPath; // braces would first fill the room for its pieces with zeros
    (*path)->mode = mode;
    return Ok;
}

Status GdipDeletePath(GpPath* path)
{
    delete path;
    return Ok;
}

Status GdipSetPathFillMode(GpPath* path, FillMode mode)
{
    return Use(path, [&](GpPath& p) { p.mode = mode; });
}

Status GdipStartPathFigure(GpPath* path)
{
    return Use(path, [](GpPath& p) { p.open = false; });
}

Status GdipClosePathFigure(GpPath* path)
{
    return Use(path, [](GpPath& p) { p.Close(); });
}

Status GdipAddPathLine(GpPath* path, REAL x1, REAL y1, REAL x2, REAL y2)
{
    return Use(path, [&](GpPath& p) {
        p.Join({x1, y1});
        p.Add(CAIRO_PATH_LINE_TO, {{x2, y2}});
    });
}

Status GdipAddPathBezier(
    GpPath* path, REAL x1, REAL y1, REAL x2, REAL y2, REAL x3, REAL y3, REAL x4, REAL y4)
{
    return Use(path, [&](GpPath& p) {
        p.Join({x1, y1});
        p.Add(CAIRO_PATH_CURVE_TO, {{x2, y2}, {x3, y3}, {x4, y4}});
    });
}

Status GdipAddPathRectangle(GpPath* path, REAL x, REAL y, REAL width, REAL height)
{
    return Use(path, [&](GpPath& p) { p.AddRectangle({x, y, width, height}); });
}

Status GdipAddPathArc(
    GpPath* path, REAL x, REAL y, REAL width, REAL height, REAL startAngle, REAL sweepAngle)
{
    return Use(path, [&](GpPath& p) {
        // More than a full turn is cut to one, in either direction.
        AddArc(p, {x, y, width, height}, startAngle, std::clamp(sweepAngle, -360.f, 360.f));
    });
}

Status GdipAddPathEllipse(GpPath* path, REAL x, REAL y, REAL width, REAL height)
{
    return Use(path, [&](GpPath& p) {
        // The ellipse is a figure of its own: this keeps AddArc from joining it to what came
        // before. AddArc leaves the figure open, so that is undone again after closing.
        p.open = false;
        AddArc(p, {x, y, width, height}, 0, 360);
        p.Add(CAIRO_PATH_CLOSE_PATH, {});
        p.open = false;
    });
}

Status GdipGetPathLastPoint(GpPath* path, PointF* point)
{
    return Use(path, [&](GpPath& p) {
        if (!p.last)
            return InvalidParameter;
        *point = *p.last;
        return Ok;
    });
}

} // namespace DllExports
} // namespace Gdiplus
