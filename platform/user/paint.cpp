// What of a window has to be painted, and the pixels that it paints into.

#include "platform/user/window_internal.h"

#include <algorithm>

namespace platform {
namespace {

std::vector<HWND> unpainted; // have, or had, something to paint

// From a window's client coordinates to its parent's.
POINT GetOffset(Window const& window)
{
    return GetOrigin(window.bounds) + GetOrigin(window.client);
}

cairo_rectangle_int_t ToCairo(RECT const& rect)
{
    return {rect.left, rect.top, GetWidth(rect), GetHeight(rect)};
}

Region MakeRegion(RECT const& rect)
{
    auto const area = ToCairo(rect);
    return Region(cairo_region_create_rectangle(&area));
}

void Add(Region& region, cairo_region_t const* added)
{
    if (!region)
        region.reset(cairo_region_create());
    cairo_region_union(region.get(), added);
}

void Subtract(Region const& region, RECT const& rect)
{
    auto const area = ToCairo(rect);
    cairo_region_subtract_rectangle(region.get(), &area);
}

// What can be seen of a window's client area, in the coordinates of its top-level window's pixels.
Region GetVisible(Window const& window)
{
    auto visible = MakeRegion(IsShown(window) ? GetClientArea(window) : RECT{});
    if (window.Is(WS_CLIPCHILDREN)) {
        for (auto const* const child : window.children) {
            if (child->Is(WS_VISIBLE))
                Subtract(visible, child->bounds);
        }
    }
    auto const* inner = &window;
    for (; !IsTopLevel(*inner); inner = inner->parent) {
        auto const offset = GetOffset(*inner);
        cairo_region_translate(visible.get(), offset.x, offset.y);
        auto const area = ToCairo(GetClientArea(*inner->parent));
        cairo_region_intersect_rectangle(visible.get(), &area);
        if (!inner->Is(WS_CLIPSIBLINGS))
            continue;
        for (auto const* const sibling : inner->parent->children) {
            if (sibling == inner)
                break;
            if (sibling->Is(WS_VISIBLE))
                Subtract(visible, sibling->bounds);
        }
    }
    cairo_region_translate(visible.get(), inner->client.left, inner->client.top);
    return visible;
}

// Made large enough for the window to grow a little, so that a dragged border does not ask for new
// ones at every step.
cairo_surface_t* GetPixels(Window& top)
{
    constexpr int kStep = 256;
    auto const size = GetSize(top.bounds);
    auto* const old = top.pixels.get();
    if (old && cairo_image_surface_get_width(old) >= size.cx
        && cairo_image_surface_get_height(old) >= size.cy)
        return old;

    auto const roundUp = [](int length) { return (length + kStep - 1) / kStep * kStep; };
    Pixels larger(
        cairo_image_surface_create(CAIRO_FORMAT_RGB24, roundUp(size.cx), roundUp(size.cy)));
    if (old) {
        auto* const cairo = cairo_create(larger.get());
        cairo_set_source_surface(cairo, old, 0, 0);
        cairo_paint(cairo);
        cairo_destroy(cairo);
    }
    top.pixels = std::move(larger);
    return top.pixels.get();
}

// A DC that draws into what can be seen of a window. The second region, in client coordinates,
// limits it further.
HDC OpenDC(Window& window, cairo_region_t const* limit)
{
    auto& top = GetTopLevel(window);
    auto const origin = GetClientOrigin(window) - GetOrigin(top.bounds);
    auto clip = GetVisible(window);
    if (limit) {
        cairo_region_translate(clip.get(), -origin.x, -origin.y);
        cairo_region_intersect(clip.get(), limit);
        cairo_region_translate(clip.get(), origin.x, origin.y);
    }
    auto dc = std::make_shared<DeviceContext>();
    dc->pixels.reset(cairo_surface_reference(GetPixels(top)));
    dc->origin = origin;
    dc->visible = std::move(clip);
    return MakeHandle<HDC>(dc);
}

void CloseDC(Window& window, HDC handle)
{
    auto const dc = Find<DeviceContext>(handle);
    if (!dc)
        return;
    Add(GetTopLevel(window).changed, dc->visible.get());
    RemoveHandle(handle);
}

void Mark(Window& window, RECT const& area, bool erase)
{
    if (!window.update)
        unpainted.push_back(window.handle);
    Add(window.update, MakeRegion(area).get());
    window.erase |= erase;
}

void Validate(Window& window, cairo_region_t const* painted)
{
    if (!window.update)
        return;
    cairo_region_subtract(window.update.get(), painted);
    if (!cairo_region_is_empty(window.update.get()))
        return;
    window.update.reset();
    unpainted.erase(std::find(unpainted.begin(), unpainted.end(), window.handle));
}

void PaintFrame(Window& window)
{
    auto const whole = MakeRect({0, 0}, GetSize(window.bounds));
    auto const frame = MakeRegion(whole);
    Subtract(frame, window.client);
    if (cairo_region_is_empty(frame.get()))
        return;

    auto* const cairo = cairo_create(GetPixels(window));
    cairo_set_fill_rule(cairo, CAIRO_FILL_RULE_EVEN_ODD);
    for (auto const& edge : {whole, window.client})
        cairo_rectangle(cairo, edge.left, edge.top, GetWidth(edge), GetHeight(edge));
    cairo_clip(cairo);
    DrawFrame(window, cairo);
    cairo_destroy(cairo);
    Add(window.changed, frame.get());
}

void PresentPixels(Window& window)
{
    auto const changed = std::exchange(window.changed, nullptr);
    std::vector<RECT> rects(static_cast<std::size_t>(cairo_region_num_rectangles(changed.get())));
    for (std::size_t i = 0; i < rects.size(); ++i) {
        cairo_rectangle_int_t area;
        cairo_region_get_rectangle(changed.get(), static_cast<int>(i), &area);
        rects[i] = MakeRect({area.x, area.y}, {area.width, area.height});
    }
    auto* const pixels = GetPixels(window);
    cairo_surface_flush(pixels);
    auto const size = GetSize(window.bounds);
    Desktop::Get().Present(window.surface,
        {cairo_image_surface_get_data(pixels), size.cx, size.cy,
            cairo_image_surface_get_stride(pixels)},
        rects.data(), rects.size());
}

void PaintNow(Window& window)
{
    if (window.update && IsShown(window))
        Send(window, WM_PAINT, 0, 0);
    for (auto const& child : Hold(window.children)) {
        if (child->handle)
            PaintNow(*child);
    }
}

} // namespace

void Invalidate(Window& window, RECT const& clientArea, bool erase)
{
    auto const area = Intersect(clientArea, GetClientArea(window));
    if (IsEmpty(area) || !window.Is(WS_VISIBLE))
        return;
    Mark(window, area, erase);
    for (auto* const child : window.children)
        Invalidate(*child, area - GetOffset(*child), erase);
}

void InvalidateFrame(Window& window)
{
    window.frameChanged = true;
}

void PresentAgain(Window& window)
{
    InvalidateFrame(window);
    Add(window.changed, MakeRegion(window.client).get());
}

bool TakePaint(MessageFilter const& filter, MSG& message)
{
    for (auto place = unpainted.begin(); place != unpainted.end();) {
        auto const window = FindWindow(*place);
        if (!window || !IsShown(*window)) {
            if (window)
                window->update.reset();
            place = unpainted.erase(place);
            continue;
        }
        // Parents paint first, since they may paint over their children.
        auto const* first = window.get();
        for (auto const* parent = first->parent; parent; parent = parent->parent)
            first = parent->update ? parent : first;
        message = {first->handle, WM_PAINT, 0, 0, Desktop::Get().Ticks(), {}};
        if (filter.Accepts(message))
            return true;
        ++place;
    }
    return false;
}

void Present()
{
    for (auto* const window : GetRoot().children) {
        if (!window->surface || !window->Is(WS_VISIBLE) || window->Is(WS_MINIMIZE))
            continue;
        if (std::exchange(window->frameChanged, false))
            PaintFrame(*window);
        if (window->changed)
            PresentPixels(*window);
    }
}

} // namespace platform

using namespace platform;

BOOL InvalidateRect(HWND handle, RECT const* area, BOOL erase)
{
    auto const window = FindWindow(handle);
    if (!window)
        return FALSE;
    auto const client = GetClientArea(*window);
    auto const part = area ? Intersect(*area, client) : client;
    if (!IsShown(*window) || IsEmpty(part))
        return TRUE;
    if (window->Is(WS_CLIPCHILDREN))
        Mark(*window, part, erase);
    else
        Invalidate(*window, part, erase);
    return TRUE;
}

BOOL UpdateWindow(HWND handle)
{
    auto const window = FindWindow(handle);
    if (!window)
        return FALSE;
    PaintNow(*window);
    Present();
    return TRUE;
}

HDC BeginPaint(HWND handle, PAINTSTRUCT* paint)
{
    *paint = {};
    auto const window = FindWindow(handle);
    if (!window)
        return nullptr;

    // Whatever becomes invalid while the background is erased is not part of this paint.
    Region const painted(
        window->update ? cairo_region_copy(window->update.get()) : cairo_region_create());
    paint->hdc = OpenDC(*window, painted.get());
    cairo_rectangle_int_t box;
    cairo_region_get_extents(painted.get(), &box);
    paint->rcPaint = MakeRect({box.x, box.y}, {box.width, box.height});
    if (std::exchange(window->erase, false))
        paint->fErase = !Send(*window, WM_ERASEBKGND, reinterpret_cast<WPARAM>(paint->hdc), 0);
    Validate(*window, painted.get());
    return paint->hdc;
}

BOOL EndPaint(HWND handle, PAINTSTRUCT const* paint)
{
    return ReleaseDC(handle, paint->hdc);
}

HDC GetDC(HWND handle)
{
    auto const window = FindWindow(handle);
    return window ? OpenDC(*window, nullptr) : nullptr;
}

int ReleaseDC(HWND handle, HDC dc)
{
    auto const window = FindWindow(handle);
    if (!window)
        return FALSE;
    CloseDC(*window, dc);
    return TRUE;
}
