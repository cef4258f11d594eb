#include "platform/gdi/drawing.h"

#include <algorithm>
#include <utility>

namespace platform {
namespace {

template <class Handle, class Object> Handle MakeStock(std::shared_ptr<Object> object)
{
    object->isStock = true;
    return MakeHandle<Handle>(std::move(object));
}

StockObjects MakeStockObjects()
{
    return {
        MakeStock<HBITMAP>(std::make_shared<BitmapObject>(
            Pixels(cairo_image_surface_create(CAIRO_FORMAT_RGB24, 1, 1)), WORD{1})),
        MakeStock<HBRUSH>(std::make_shared<BrushObject>(0xFFFFFF)),
        MakeStock<HBRUSH>(std::make_shared<BrushObject>(std::nullopt)),
        MakeStock<HPEN>(std::make_shared<PenObject>(0, 1)),
        MakeStock<HFONT>(std::make_shared<FontObject>(GetSystemFont())),
    };
}

HGDIOBJ SelectBitmap(DeviceContext& dc, HGDIOBJ handle, BitmapObject& bitmap)
{
    if (!dc.bitmap || bitmap.isSelected)
        return nullptr;
    if (auto const old = Find<BitmapObject>(dc.bitmap))
        old->isSelected = false;
    bitmap.isSelected = !bitmap.isStock;

    auto* const pixels = bitmap.pixels.get();
    dc.pixels.reset(cairo_surface_reference(pixels));
    dc.visible =
        RECT{0, 0, cairo_image_surface_get_width(pixels), cairo_image_surface_get_height(pixels)};
    return std::exchange(dc.bitmap, handle);
}

} // namespace

StockObjects const& GetStockObjects()
{
    static auto const objects = MakeStockObjects();
    return objects;
}

} // namespace platform

using namespace platform;

HGDIOBJ SelectObject(HDC handle, HGDIOBJ object)
{
    auto const dc = Find<DeviceContext>(handle);
    auto const found = Find<GdiObject>(object);
    if (!dc || !found)
        return nullptr;
    if (auto* const bitmap = dynamic_cast<BitmapObject*>(found.get()))
        return SelectBitmap(*dc, object, *bitmap);
    if (dynamic_cast<BrushObject*>(found.get()))
        return std::exchange(dc->state.brush, object);
    if (dynamic_cast<PenObject*>(found.get()))
        return std::exchange(dc->state.pen, object);
    if (dynamic_cast<FontObject*>(found.get()))
        return std::exchange(dc->state.font, object);
    return nullptr;
}

HGDIOBJ GetStockObject(int number)
{
    return number == NULL_BRUSH ? GetStockObjects().noBrush : nullptr;
}

BOOL DeleteObject(HGDIOBJ object)
{
    auto const found = Find<GdiObject>(object);
    return found && (found->isStock || RemoveHandle(object));
}

HBRUSH CreateSolidBrush(COLORREF color)
{
    return MakeHandle<HBRUSH>(std::make_shared<BrushObject>(color));
}

HPEN ExtCreatePen(DWORD style, DWORD width, LOGBRUSH const* brush, DWORD, DWORD const*)
{
    if (style != (PS_GEOMETRIC | PS_SOLID) || brush->lbStyle != BS_SOLID)
        return nullptr;
    return MakeHandle<HPEN>(
        std::make_shared<PenObject>(brush->lbColor, std::max(1, static_cast<int>(width))));
}
