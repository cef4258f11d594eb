// Cursors and icons: those that the desktop has itself, and pictures with a hot spot.

#include "platform/base/rects.h"
#include "platform/gdi/drawing.h"
#include "zylui/platform/desktop/desktop.h"
#include "zylui/platform/user/user.h"

#include <algorithm>
#include <map>
#include <utility>

namespace platform {
namespace {

constexpr int kStockSize = 32;

struct Cursor : HandleObject {
    UINT stock = 0; // the number of the desktop's own, which have no picture here
    std::shared_ptr<BitmapObject> mask;
    std::shared_ptr<BitmapObject> colour; // its alpha says where the cursor shows, if it has any
    POINT hotSpot = {};
    bool isIcon = false;
};

int showCount = 0;

HCURSOR& GetCurrent()
{
    static HCURSOR cursor = LoadCursorW(nullptr, IDC_ARROW);
    return cursor;
}

SIZE GetSize(cairo_surface_t* pixels)
{
    return {cairo_image_surface_get_width(pixels), cairo_image_surface_get_height(pixels)};
}

DWORD MultiplyByAlpha(DWORD pixel)
{
    DWORD const alpha = pixel >> 24;
    auto const channel = [=](int shift) {
        return ((pixel >> shift & 0xFF) * alpha + 127) / 255 << shift;
    };
    return alpha << 24 | channel(16) | channel(8) | channel(0);
}

bool HasAlpha(cairo_surface_t* pixels)
{
    auto const [width, height] = GetSize(pixels);
    for (int y = 0; y < height; ++y) {
        auto const* const row = GetRow(pixels, y);
        if (std::any_of(row, row + width, [](DWORD pixel) { return pixel >> 24 != 0; }))
            return true;
    }
    return false;
}

Pixels MakePicture(Cursor const& cursor)
{
    auto* const source = cursor.colour->pixels.get();
    auto const [width, height] = GetSize(source);
    Pixels picture(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
    bool const hasAlpha = HasAlpha(source);
    for (int y = 0; y < height; ++y) {
        auto const* const colors = GetRow(source, y);
        auto* const target = GetRow(picture.get(), y);
        if (hasAlpha)
            std::transform(colors, colors + width, target, MultiplyByAlpha);
        else
            std::transform(colors, colors + width, GetRow(cursor.mask->pixels.get(), y), target,
                [](DWORD color, DWORD isOut) { return isOut & 0xFFFFFF ? 0 : 0xFF000000 | color; });
    }
    cairo_surface_mark_dirty(picture.get());
    return picture;
}

void Show()
{
    auto& desktop = Desktop::Get();
    auto const cursor = showCount >= 0 ? Find<Cursor>(GetCurrent()) : nullptr;
    if (!cursor) {
        desktop.SetCursor({}, {});
    } else if (cursor->stock) {
        desktop.SetStockCursor(cursor->stock);
    } else {
        auto const picture = MakePicture(*cursor);
        auto const [width, height] = GetSize(picture.get());
        desktop.SetCursor({cairo_image_surface_get_data(picture.get()), width, height,
                              cairo_image_surface_get_stride(picture.get())},
            cursor->hotSpot);
    }
}

} // namespace
} // namespace platform

using namespace platform;

HCURSOR LoadCursorW(HINSTANCE module, LPCWSTR name)
{
    if (module)
        return nullptr; // modules have no cursors
    static std::map<LPCWSTR, HCURSOR> loaded;
    auto& handle = loaded[name];
    if (!handle) {
        auto const cursor = std::make_shared<Cursor>();
        cursor->stock = static_cast<UINT>(reinterpret_cast<std::uintptr_t>(name));
        handle = MakeHandle<HCURSOR>(cursor);
    }
    return handle;
}

HCURSOR SetCursor(HCURSOR cursor)
{
    auto const previous = std::exchange(GetCurrent(), cursor);
    if (previous != cursor)
        Show();
    return previous;
}

HCURSOR GetCursor()
{
    return GetCurrent();
}

int ShowCursor(BOOL show)
{
    bool const wasShown = showCount >= 0;
    showCount += show ? 1 : -1;
    if (wasShown != (showCount >= 0))
        Show();
    return showCount;
}

BOOL GetCursorInfo(CURSORINFO* info)
{
    if (info->cbSize != sizeof *info)
        return FALSE;
    info->flags = showCount >= 0 ? CURSOR_SHOWING : 0;
    info->hCursor = GetCurrent();
    return GetCursorPos(&info->ptScreenPos);
}

BOOL GetIconInfo(HICON icon, ICONINFO* info)
{
    auto const cursor = Find<Cursor>(icon);
    if (!cursor)
        return FALSE;
    *info = {cursor->isIcon, static_cast<DWORD>(cursor->hotSpot.x),
        static_cast<DWORD>(cursor->hotSpot.y), nullptr, nullptr};
    if (cursor->stock) {
        info->hbmMask = CreateBitmap(kStockSize, 2 * kStockSize, 1, 1, nullptr);
    } else {
        info->hbmMask = MakeHandle<HBITMAP>(cursor->mask);
        info->hbmColor = MakeHandle<HBITMAP>(cursor->colour);
    }
    return TRUE;
}

HICON CreateIconIndirect(ICONINFO* info)
{
    auto const cursor = std::make_shared<Cursor>();
    cursor->mask = Find<BitmapObject>(info->hbmMask);
    cursor->colour = Find<BitmapObject>(info->hbmColor);
    cursor->hotSpot = {static_cast<LONG>(info->xHotspot), static_cast<LONG>(info->yHotspot)};
    cursor->isIcon = info->fIcon;
    if (!cursor->mask || !cursor->colour)
        return nullptr;
    auto const maskSize = GetSize(cursor->mask->pixels.get());
    auto const size = GetSize(cursor->colour->pixels.get());
    bool const fits = maskSize.cx == size.cx && maskSize.cy == size.cy;
    return fits ? MakeHandle<HICON>(cursor) : nullptr;
}

BOOL DestroyIcon(HICON icon)
{
    auto const cursor = Find<Cursor>(icon);
    return cursor && (cursor->stock || RemoveHandle(icon));
}

BOOL DestroyCursor(HCURSOR cursor)
{
    return DestroyIcon(cursor);
}

BOOL DrawIconEx(HDC dc, int x, int y, HICON icon, int width, int height, UINT, HBRUSH, UINT)
{
    auto const cursor = Find<Cursor>(icon);
    if (!cursor || cursor->stock || !Find<DeviceContext>(dc))
        return FALSE;
    auto const cairo = OpenCairo(dc);
    auto const picture = MakePicture(*cursor);
    auto const size = GetSize(picture.get());
    cairo_translate(cairo.get(), x, y);
    cairo_scale(
        cairo.get(), width ? double(width) / size.cx : 1, height ? double(height) / size.cy : 1);
    if (auto* const colors = cursor->colour->pixels.get(); HasAlpha(colors)) {
        cairo_set_source_surface(cairo.get(), picture.get(), 0, 0);
        cairo_paint(cairo.get());
    } else {
        // The system leaves no alpha where it draws such an icon, and no soft edges.
        std::unique_ptr<cairo_pattern_t, Releaser<cairo_pattern_destroy>> const mask(
            cairo_pattern_create_for_surface(picture.get()));
        cairo_pattern_set_filter(mask.get(), CAIRO_FILTER_NEAREST);
        cairo_set_source_surface(cairo.get(), colors, 0, 0);
        cairo_pattern_set_filter(cairo_get_source(cairo.get()), CAIRO_FILTER_NEAREST);
        cairo_set_operator(cairo.get(), CAIRO_OPERATOR_SOURCE);
        cairo_mask(cairo.get(), mask.get());
    }
    return TRUE;
}
