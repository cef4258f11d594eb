#include "platform/gdiplus/gdiplus_internal.h"

namespace Gdiplus {
namespace {

struct Point {
    double x, y;
};

// The corners of a path, in pixels. Curves become as many lines as their bend needs.
class Figure {
public:
    explicit Figure(cairo_matrix_t const& matrix)
        : mMatrix(matrix)
    {
    }

    void AddLine(cairo_path_data_t const& end) { points.push_back(ToPixels(end)); }
    void AddCurve(cairo_path_data_t const& handle1, cairo_path_data_t const& handle2,
        cairo_path_data_t const& end)
    {
        constexpr double kPiecesAtMost = 10000;

        Point const a = points.back(), b = ToPixels(handle1), c = ToPixels(handle2),
                    d = ToPixels(end);
        auto const bend = std::max(std::hypot(a.x - 2 * b.x + c.x, a.y - 2 * b.y + c.y),
            std::hypot(b.x - 2 * c.x + d.x, b.y - 2 * c.y + d.y));
        auto const pieces = std::min(kPiecesAtMost, std::ceil(std::sqrt(8 * bend)) + 1);
        for (int i = 1; i <= pieces; ++i) {
            auto const t = i / pieces;
            auto const s = 1 - t;
            auto const mix = [&](double p, double q, double r, double u) {
                return s * s * s * p + 3 * s * s * t * q + 3 * s * t * t * r + t * t * t * u;
            };
            points.push_back({mix(a.x, b.x, c.x, d.x), mix(a.y, b.y, c.y, d.y)});
        }
    }

    // Leads what lies beyond the limit along it.
    void Cut(double limit, bool closed)
    {
        for (auto const axis : {&Point::x, &Point::y}) {
            for (auto const side : {-1, 1})
                Cut(axis, side, limit, closed);
        }
    }

    std::vector<Point> points;

private:
    Point ToPixels(cairo_path_data_t const& item) const
    {
        Point point{item.point.x, item.point.y};
        cairo_matrix_transform_point(&mMatrix, &point.x, &point.y);
        return point;
    }

    void Cut(double Point::*axis, int side, double limit, bool closed)
    {
        std::vector<Point> kept;
        auto const getExcess = [&](Point const& point) { return point.*axis * side - limit; };
        for (std::size_t i = 0; i < points.size(); ++i) {
            auto const& end = points[i];
            auto const excess = getExcess(end);
            if (i > 0 || closed) {
                auto const& start = i > 0 ? points[i - 1] : points.back();
                auto const before = getExcess(start);
                if ((before > 0) != (excess > 0)) {
                    auto const part = before / (before - excess);
                    kept.push_back(
                        {start.x + part * (end.x - start.x), start.y + part * (end.y - start.y)});
                    kept.back().*axis = side * limit; // exactly, from however far
                }
            }
            if (excess <= 0)
                kept.push_back(end);
        }
        points = std::move(kept);
    }

    cairo_matrix_t const& mMatrix;
};

} // namespace

void GpPath::AppendNearParts(cairo_t* context, bool filled) const
{
    constexpr double kLimit = kFarthestExactPixel;

    cairo_matrix_t matrix;
    cairo_get_matrix(context, &matrix);
    cairo_identity_matrix(context);
    Figure figure(matrix);
    auto const finish = [&](bool closed) {
        figure.Cut(kLimit, closed || filled);
        for (auto const& point : figure.points)
            cairo_line_to(context, point.x, point.y);
        if (closed && !figure.points.empty())
            cairo_close_path(context);
        cairo_new_sub_path(context);
        figure.points.clear();
    };

    for (std::size_t i = 0; i < data.size(); i += data[i].header.length) {
        switch (data[i].header.type) {
        case CAIRO_PATH_MOVE_TO:
            finish(false);
            figure.AddLine(data[i + 1]);
            break;
        case CAIRO_PATH_LINE_TO:
            figure.AddLine(data[i + 1]);
            break;
        case CAIRO_PATH_CURVE_TO:
            figure.AddCurve(data[i + 1], data[i + 2], data[i + 3]);
            break;
        case CAIRO_PATH_CLOSE_PATH:
            finish(true);
            break;
        }
    }
    finish(false);
    cairo_set_matrix(context, &matrix);
}

} // namespace Gdiplus
