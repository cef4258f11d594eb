// Lines and rectangles. Every pixel lies inside or outside; there are no soft edges.

#include "platform/gdi/drawing.h"

#include <algorithm>
#include <utility>

namespace platform {
namespace {

constexpr COLORREF kWhite = 0xFFFFFF;

// Colours what the DC may change of the pixels.
void Paint(DeviceContext& dc, Region pixels, COLORREF color, int operation = R2_COPYPEN)
{
    pixels.Intersect(dc.GetClip());
    if (pixels.IsEmpty())
        return;

    auto* const target = dc.pixels.get();
    auto const value = 0xFF000000 | ToRgb(color);
    bool const flips = operation == R2_NOTXORPEN;
    cairo_surface_flush(target);
    pixels.ForEachRect([&](RECT const& rect) {
        for (int y = rect.top; y < rect.bottom; ++y) {
            auto* const row = GetRow(target, y);
            if (flips)
                std::for_each(row + rect.left, row + rect.right, [&](DWORD& p) { p ^= ~value; });
            else
                std::fill(row + rect.left, row + rect.right, value);
        }
    });
    cairo_surface_mark_dirty(target);
    if (dc.drawn)
        dc.drawn(pixels);
}

enum class Path { Lines, Curves };

// The pixels under a pen that passes through the points, as far as they lie in the area.
Region GetStroke(std::vector<POINT> const& points, Path path, int width, RECT const& area)
{
    auto const byX = [](POINT a, POINT b) { return a.x < b.x; };
    auto const byY = [](POINT a, POINT b) { return a.y < b.y; };
    auto const [left, right] = std::minmax_element(points.begin(), points.end(), byX);
    auto const [top, bottom] = std::minmax_element(points.begin(), points.end(), byY);
    auto const bounds = Intersect(
        area, {left->x - width, top->y - width, right->x + width + 1, bottom->y + width + 1});
    if (IsEmpty(bounds))
        return {};

    Pixels const bits(
        cairo_image_surface_create(CAIRO_FORMAT_A1, GetWidth(bounds), GetHeight(bounds)));
    Cairo const context(cairo_create(bits.get()));
    auto* const cairo = context.get();
    cairo_translate(cairo, 0.5 - bounds.left, 0.5 - bounds.top); // pixels are hit at their centre
    cairo_move_to(cairo, points[0].x, points[0].y);
    if (path == Path::Lines) {
        for (auto const& point : points)
            cairo_line_to(cairo, point.x, point.y);
    } else {
        for (auto const* p = &points[1]; p < points.data() + points.size(); p += 3)
            cairo_curve_to(cairo, p[0].x, p[0].y, p[1].x, p[1].y, p[2].x, p[2].y);
    }
    cairo_set_antialias(cairo, CAIRO_ANTIALIAS_NONE);
    cairo_set_line_width(cairo, width);
    cairo_set_line_cap(cairo, CAIRO_LINE_CAP_ROUND);
    cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
    cairo_stroke(cairo);

    Region stroke(bits.get());
    stroke.Move(GetOrigin(bounds));
    return stroke;
}

void Stroke(DeviceContext& dc, std::vector<POINT> points, Path path)
{
    auto const pen = Find<PenObject>(dc.state.pen);
    if (!pen)
        return;
    for (auto& point : points)
        point = point + dc.GetOrigin();
    Paint(dc, GetStroke(points, path, pen->width, dc.GetClip().GetBox()), pen->color,
        dc.state.operation);
}

} // namespace
} // namespace platform

using namespace platform;

int SetROP2(HDC handle, int operation)
{
    auto const dc = Find<DeviceContext>(handle);
    if (!dc || (operation != R2_NOTXORPEN && operation != R2_COPYPEN))
        return 0;
    return std::exchange(dc->state.operation, operation);
}

BOOL MoveToEx(HDC handle, int x, int y, POINT* previous)
{
    auto const dc = Find<DeviceContext>(handle);
    if (!dc)
        return FALSE;
    auto const old = std::exchange(dc->state.position, {x, y});
    if (previous)
        *previous = old;
    return TRUE;
}

BOOL LineTo(HDC handle, int x, int y)
{
    auto const dc = Find<DeviceContext>(handle);
    if (!dc)
        return FALSE;
    Stroke(*dc, {dc->state.position, {x, y}}, Path::Lines);
    dc->state.position = {x, y};
    return TRUE;
}

BOOL PolyBezier(HDC handle, POINT const* points, DWORD count)
{
    auto const dc = Find<DeviceContext>(handle);
    if (!dc || count < 4 || count % 3 != 1)
        return FALSE;
    Stroke(*dc, {points, points + count}, Path::Curves);
    return TRUE;
}

BOOL Rectangle(HDC handle, int left, int top, int right, int bottom)
{
    auto const dc = Find<DeviceContext>(handle);
    if (!dc)
        return FALSE;
    auto const brush = Find<BrushObject>(dc->state.brush);
    if (brush && brush->color)
        Paint(*dc, RECT{left, top, right, bottom} + dc->GetOrigin(), *brush->color);
    --right;
    --bottom;
    Stroke(*dc, {{left, top}, {right, top}, {right, bottom}, {left, bottom}, {left, top}},
        Path::Lines);
    return TRUE;
}

BOOL PatBlt(HDC handle, int x, int y, int width, int height, DWORD operation)
{
    auto const dc = Find<DeviceContext>(handle);
    if (!dc || operation != WHITENESS)
        return FALSE;
    Paint(*dc, MakeRect(POINT{x, y} + dc->GetOrigin(), {width, height}), kWhite);
    return TRUE;
}
