// What of a window has to be painted, and the pixels that it paints into.

#include "platform/user/window_internal.h"

#include <sys/mman.h>

#include <algorithm>
#include <cstring>
#include <new>

namespace platform {
namespace {

std::vector<HWND> unpainted; // every window with something to paint

// From a window's client coordinates to its parent's.
POINT GetOffset(Window const& window)
{
    return GetOrigin(window.bounds) + GetOrigin(window.client);
}

void Cover(Region& visible, Window const& above)
{
    if (above.Is(WS_VISIBLE) && visible.Overlaps(above.bounds))
        visible.Subtract(GetCovered(above));
}

// What can be seen of a part of a window's client area, on the pixels of its top-level window.
Region GetVisible(Window const& window, Region visible)
{
    if (!IsShown(window))
        return {}; // nor may it lie in any top-level window
    visible.Intersect(GetClientArea(window));
    if (window.Is(WS_CLIPCHILDREN)) {
        for (auto const* const child : window.children)
            Cover(visible, *child);
    }
    auto const* inner = &window;
    for (; !IsTopLevel(*inner); inner = inner->parent) {
        visible.Move(GetOffset(*inner));
        visible.Intersect(GetClientArea(*inner->parent));
        if (inner->shape)
            visible.Intersect(GetCovered(*inner));
        if (!inner->Is(WS_CLIPSIBLINGS))
            continue;
        for (auto const* const sibling : inner->parent->children) {
            if (sibling == inner)
                break;
            Cover(visible, *sibling);
        }
    }
    visible.Move(GetOrigin(inner->client));
    return visible;
}

Region GetVisible(Window const& window)
{
    return GetVisible(window, GetClientArea(window));
}

// Memory for a window's pixels. The first touch of each page costs more than painting it does, so a
// large window asks the system for large pages.
class PixelMemory {
public:
    explicit PixelMemory(std::size_t size)
        : mSize(std::max(size, (size + kLargePage / 2) / kLargePage * kLargePage) + kLargePage)
        , mStart(mmap(nullptr, mSize, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0))
    {
        if (mStart == MAP_FAILED)
            throw std::bad_alloc();
        madvise(GetBytes(), mSize - kLargePage, MADV_HUGEPAGE); // fails where there are none
    }
    PixelMemory(PixelMemory const&) = delete;
    PixelMemory& operator=(PixelMemory const&) = delete;
    ~PixelMemory() { munmap(mStart, mSize); }

    std::size_t GetSize() const { return mSize - kLargePage; }
    unsigned char* GetBytes() const // at the start of a large page
    {
        auto const start = reinterpret_cast<std::uintptr_t>(mStart);
        return reinterpret_cast<unsigned char*>((start + kLargePage - 1) / kLargePage * kLargePage);
    }

private:
    static constexpr std::size_t kLargePage = 2 << 20;

    std::size_t mSize;
    void* mStart;
};

// Menus come and go. Each takes what the last one left.
std::unique_ptr<PixelMemory>& GetSpareMemory()
{
    static auto& spare = *new std::unique_ptr<PixelMemory>;
    return spare;
}

std::unique_ptr<PixelMemory> TakeMemory(std::size_t size)
{
    auto& spare = GetSpareMemory();
    if (!spare || spare->GetSize() < size)
        return std::make_unique<PixelMemory>(size);
    std::memset(spare->GetBytes(), 0, size);
    return std::move(spare);
}

void LeaveMemory(std::unique_ptr<PixelMemory> memory)
{
    constexpr std::size_t kMostSpareBytes = 4 << 20;
    if (memory->GetSize() <= kMostSpareBytes)
        GetSpareMemory() = std::move(memory);
}

Pixels MakePixels(cairo_format_t format, int width, int height)
{
    auto const stride = cairo_format_stride_for_width(format, width); // none for too wide ones
    auto memory = TakeMemory(std::size_t(std::max(stride, 0)) * height);
    Pixels pixels(
        cairo_image_surface_create_for_data(memory->GetBytes(), format, width, height, stride));
    static cairo_user_data_key_t const owned{};
    auto const destroy = [](void* done) {
        LeaveMemory(std::unique_ptr<PixelMemory>(static_cast<PixelMemory*>(done)));
    };
    if (cairo_surface_set_user_data(pixels.get(), &owned, memory.get(), destroy)
        == CAIRO_STATUS_SUCCESS)
        memory.release();
    return pixels;
}

// Once a window grows, its pixels are a little larger, so that a dragged border does not ask for
// new ones at every step.
cairo_surface_t* GetPixels(Window& top)
{
    constexpr int kStep = 256;
    auto const size = GetSize(top.bounds);
    auto* const old = top.pixels.get();
    if (old && cairo_image_surface_get_width(old) >= size.cx
        && cairo_image_surface_get_height(old) >= size.cy)
        return old;

    auto const format = top.hasPicture ? CAIRO_FORMAT_ARGB32 : CAIRO_FORMAT_RGB24;
    auto const roundUp = [&](int length) {
        return old ? (length + kStep - 1) / kStep * kStep : length;
    };
    auto larger = MakePixels(format, roundUp(size.cx), roundUp(size.cy));
    if (old) {
        Cairo const cairo(cairo_create(larger.get()));
        cairo_set_source_surface(cairo.get(), old, 0, 0);
        cairo_paint(cairo.get());
    }
    top.pixels = std::move(larger);
    return top.pixels.get();
}

// A box around what there is of a window's client area. Children have no frame.
RECT GetPaintable(Window const& window)
{
    auto const area = GetClientArea(window);
    return window.shape ? Intersect(area, window.shape->GetBox()) : area;
}

// For drawing into what can be seen of a part of a window.
std::shared_ptr<DeviceContext> MakeDC(Window& window, Region const& part)
{
    auto& top = GetTopLevel(window);
    auto dc = std::make_shared<DeviceContext>();
    dc->window = window.handle;
    dc->pixels.reset(cairo_surface_reference(GetPixels(top)));
    dc->origin = GetClientOrigin(window) - GetOrigin(top.bounds);
    if (!top.hasPicture)
        dc->visible = GetVisible(window, part);
    return dc;
}

void WaitForPaint(Window& window)
{
    if (window.update.IsEmpty())
        unpainted.push_back(window.handle);
}

void Mark(Window& window, RECT const& area, bool erase)
{
    WaitForPaint(window);
    window.update.Add(area);
    window.erase |= erase;
}

void Validate(Window& window, Region const& painted)
{
    if (window.update.IsEmpty())
        return;
    window.update.Subtract(painted);
    if (window.update.IsEmpty())
        unpainted.erase(std::find(unpainted.begin(), unpainted.end(), window.handle));
}

void PaintFrame(Window& window)
{
    auto const whole = MakeRect({0, 0}, GetSize(window.bounds));
    Region frame = whole;
    frame.Subtract(window.client);
    if (frame.IsEmpty())
        return;

    Cairo const cairo(cairo_create(GetPixels(window)));
    for (auto const& side : frame.GetRects())
        cairo_rectangle(cairo.get(), side.left, side.top, GetWidth(side), GetHeight(side));
    cairo_clip(cairo.get());
    DrawFrame(window, cairo.get());
    window.changed.Add(frame);
}

Pixels ClearColour(cairo_surface_t* pixels, SIZE size, DWORD colour)
{
    Pixels cleared(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, size.cx, size.cy));
    for (int y = 0; y < size.cy; ++y) {
        auto const* const row = GetRow(pixels, y);
        std::transform(row, row + size.cx, GetRow(cleared.get(), y),
            [=](DWORD pixel) { return (pixel & 0xFFFFFF) == colour ? 0 : pixel | 0xFF000000; });
    }
    return cleared;
}

void PresentPixels(Window& window)
{
    auto const size = GetSize(window.bounds);
    auto changed = std::exchange(window.changed, {});
    changed.Intersect(MakeRect({0, 0}, size)); // a child may have painted while it moved here
    auto const rects = changed.GetRects();
    auto* const pixels = GetPixels(window);
    cairo_surface_flush(pixels);
    FlipUnderOverlay(pixels, GetOrigin(window.bounds), changed);
    bool const hasClear = window.clearColour && window.IsEx(WS_EX_LAYERED);
    auto const cleared = hasClear ? ClearColour(pixels, size, *window.clearColour) : nullptr;
    auto* const shown = cleared ? cleared.get() : pixels;
    Desktop::Get().Present(window.surface,
        {cairo_image_surface_get_data(shown), size.cx, size.cy,
            cairo_image_surface_get_stride(shown)},
        rects.data(), rects.size());
    FlipUnderOverlay(pixels, GetOrigin(window.bounds), changed);
}

RECT GetAllScreens()
{
    Region all;
    for (auto const& screen : Desktop::Get().GetScreens())
        all.Add(screen.bounds);
    return all.GetBox();
}

void PresentUnderOverlay(Region const& changed)
{
    for (auto* const window : GetRoot().children) {
        auto part = changed;
        part.Move(POINT{} - GetOrigin(window->bounds));
        part.Intersect(MakeRect({0, 0}, GetSize(window->bounds)));
        window->changed.Add(part);
    }
    Present();
}

void PaintNow(Window& window)
{
    if (!window.update.IsEmpty() && IsShown(window))
        Send(window, WM_PAINT, 0, 0);
    for (auto const& child : Hold(window.children)) {
        if (child->handle)
            PaintNow(*child);
    }
}

} // namespace

void Invalidate(Window& window, RECT const& clientArea, bool erase)
{
    auto const area = Intersect(clientArea, GetPaintable(window));
    if (IsEmpty(area) || !window.Is(WS_VISIBLE))
        return;
    Mark(window, area, erase);
    for (auto* const child : window.children)
        Invalidate(*child, area - GetOffset(*child), erase);
}

void AskToPaint(Window& window)
{
    if (!IsShown(window))
        return;
    WaitForPaint(window);
    window.update.LetGrow();
}

bool MovePicture(Window& window, RECT const& clientArea, POINT by)
{
    auto& top = GetTopLevel(window);
    auto const toPixels = GetClientOrigin(window) - GetOrigin(top.bounds);
    auto const area = clientArea + toPixels, moved = Intersect(area, area + by);
    Region hidden = area;
    hidden.Subtract(GetVisible(window));
    if (IsEmpty(moved) || top.hasPicture || !hidden.IsEmpty())
        return false;

    auto* const pixels = GetPixels(top);
    cairo_surface_flush(pixels);
    auto const rowBytes = std::size_t(GetWidth(moved)) * sizeof(DWORD);
    for (int i = 0; i < GetHeight(moved); ++i) {
        int const to = by.y > 0 ? moved.bottom - 1 - i : moved.top + i;
        std::memmove(GetRow(pixels, to) + moved.left, GetRow(pixels, to - by.y) + moved.left - by.x,
            rowBytes);
    }
    cairo_surface_mark_dirty(pixels);
    top.changed.Add(area);

    Region due = window.update.Get(), left = clientArea;
    due.Intersect(clientArea);
    due.Move(by);
    due.Intersect(clientArea);
    left.Subtract(moved - toPixels);
    due.Add(left);
    Validate(window, clientArea);
    due.ForEachRect([&](RECT const& part) { Mark(window, part, /*erase=*/false); });
    return true;
}

void InvalidateFrame(Window& window)
{
    window.frameChanged = true;
}

void PresentAgain(Window& window)
{
    InvalidateFrame(window);
    window.changed.Add(window.client);
}

bool FindPaint(MessageFilter const& filter, MSG& message)
{
    for (auto place = unpainted.begin(); place != unpainted.end();) {
        auto const window = FindWindow(*place);
        if (!window || !IsShown(*window)) {
            if (window)
                window->update.Clear();
            place = unpainted.erase(place);
            continue;
        }
        // Parents that may paint over their children paint first. The others must not hold them up,
        // since there may be something new to paint in them all the time.
        auto const* first = window.get();
        for (auto const* parent = first->parent; parent; parent = parent->parent)
            first = parent->update.IsEmpty() || parent->Is(WS_CLIPCHILDREN) ? first : parent;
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
        if (!window->changed.IsEmpty())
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
    auto const all = GetPaintable(*window);
    auto const part = area ? Intersect(*area, all) : all;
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

int GetUpdateRgn(HWND handle, HRGN target, BOOL)
{
    auto const window = FindWindow(handle);
    auto const object = Find<RegionObject>(target);
    if (!window || !object)
        return ERROR;
    object->region = window->update.Get();
    return object->region.GetComplexity();
}

HDC BeginPaint(HWND handle, PAINTSTRUCT* paint)
{
    *paint = {};
    auto const window = FindWindow(handle);
    if (!window)
        return nullptr;

    // What becomes invalid while the background is erased belongs to the next paint.
    auto const painted = window->update.Get();
    auto const dc = MakeDC(*window, painted);
    paint->hdc = MakeHandle<HDC>(dc);
    paint->rcPaint = painted.GetBox();
    if (std::exchange(window->erase, false))
        paint->fErase = !Send(*window, WM_ERASEBKGND, reinterpret_cast<WPARAM>(paint->hdc), 0);
    if (window->handle)
        Validate(*window, painted);
    return paint->hdc;
}

BOOL EndPaint(HWND handle, PAINTSTRUCT const* paint)
{
    return ReleaseDC(handle, paint->hdc);
}

HDC GetDC(HWND handle)
{
    auto const window = FindWindow(handle);
    if (!handle || window.get() == &GetRoot())
        return MakeScreenDC(GetAllScreens(), PresentUnderOverlay);
    return window ? MakeHandle<HDC>(MakeDC(*window, GetClientArea(*window))) : nullptr;
}

HDC GetWindowDC(HWND handle)
{
    return handle == GetDesktopWindow() ? GetDC(handle) : nullptr;
}

int ReleaseDC(HWND handle, HDC dcHandle)
{
    auto const dc = Find<DeviceContext>(dcHandle);
    if (!dc)
        return FALSE;
    if (auto const window = FindWindow(handle); window && !dc->drawn)
        GetTopLevel(*window).changed.Add(dc->visible);
    RemoveHandle(dcHandle);
    return TRUE;
}
