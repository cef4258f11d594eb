#include "platform/gdi/dc_internal.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <new>
#include <utility>

namespace platform {
namespace {

constexpr int kMostPixels = 32767; // in a row or column

SIZE GetSize(cairo_surface_t* pixels)
{
    return {cairo_image_surface_get_width(pixels), cairo_image_surface_get_height(pixels)};
}

bool IsPossible(int width, int height)
{
    return width > 0 && width <= kMostPixels && height > 0 && height <= kMostPixels;
}

HBITMAP MakeBitmap(Pixels pixels, WORD bitsPerPixel, void* memory = nullptr)
{
    if (cairo_surface_status(pixels.get()) != CAIRO_STATUS_SUCCESS)
        return nullptr;
    return MakeHandle<HBITMAP>(
        std::make_shared<BitmapObject>(std::move(pixels), bitsPerPixel, memory));
}

int GetBytesPerRow(int width, int bitsPerPixel)
{
    return (width * bitsPerPixel + 15) / 16 * 2;
}

std::pair<BYTE const*, BYTE const*> GetMemory(cairo_surface_t* pixels)
{
    auto const* const first = cairo_image_surface_get_data(pixels);
    auto const stride = std::ptrdiff_t(cairo_image_surface_get_stride(pixels));
    auto const rows = stride * cairo_image_surface_get_height(pixels);
    if (stride < 0) // upside down
        return {first + rows - stride, first - stride};
    return {first, first + rows};
}

} // namespace

Pixels CopyIfShared(cairo_surface_t* picture, cairo_surface_t* target)
{
    auto const [start, end] = GetMemory(picture);
    auto const [targetStart, targetEnd] = GetMemory(target);
    if (end <= targetStart || targetEnd <= start)
        return nullptr;
    auto const [width, height] = GetSize(picture);
    Pixels copy(cairo_image_surface_create(cairo_image_surface_get_format(picture), width, height));
    if (cairo_surface_status(copy.get()) != CAIRO_STATUS_SUCCESS)
        throw std::bad_alloc();
    cairo_surface_flush(picture);
    for (int y = 0; y < height; ++y)
        std::copy_n(GetRow(picture, y), width, GetRow(copy.get(), y));
    cairo_surface_mark_dirty(copy.get());
    return copy;
}

} // namespace platform

using namespace platform;

HBITMAP CreateCompatibleBitmap(HDC, int width, int height)
{
    if (!IsPossible(width, height))
        return nullptr;
    return MakeBitmap(Pixels(cairo_image_surface_create(CAIRO_FORMAT_RGB24, width, height)), 32);
}

HBITMAP CreateBitmap(int width, int height, UINT planes, UINT bitsPerPixel, void const* bits)
{
    if (!IsPossible(width, height) || planes != 1 || bitsPerPixel != 1)
        return nullptr;
    Pixels pixels(cairo_image_surface_create(CAIRO_FORMAT_RGB24, width, height));
    if (bits && cairo_surface_status(pixels.get()) == CAIRO_STATUS_SUCCESS) {
        auto const* source = static_cast<BYTE const*>(bits);
        for (int y = 0; y < height; ++y, source += GetBytesPerRow(width, 1)) {
            auto* const row = GetRow(pixels.get(), y);
            for (int x = 0; x < width; ++x)
                row[x] = source[x / 8] & 0x80 >> x % 8 ? 0xFFFFFF : 0;
        }
        cairo_surface_mark_dirty(pixels.get());
    }
    return MakeBitmap(std::move(pixels), 1);
}

HBITMAP CreateDIBSection(HDC, BITMAPINFO const* info, UINT, void** bits, HANDLE, DWORD)
{
    auto const& header = info->bmiHeader;
    bool const fromTop = header.biHeight < 0;
    auto const width = header.biWidth;
    auto const height = fromTop ? -std::max(header.biHeight, -kMostPixels - 1) : header.biHeight;
    if (!IsPossible(width, height) || header.biPlanes != 1 || header.biBitCount != 32)
        return nullptr;

    auto const stride = width * 4;
    auto* const memory =
        static_cast<BYTE*>(std::calloc(static_cast<std::size_t>(height), std::size_t(stride)));
    if (!memory)
        return nullptr;
    auto* const firstRow = fromTop ? memory : memory + std::ptrdiff_t(height - 1) * stride;
    Pixels pixels(cairo_image_surface_create_for_data(
        firstRow, CAIRO_FORMAT_ARGB32, width, height, fromTop ? stride : -stride));
    static cairo_user_data_key_t const kMemory = {};
    cairo_surface_set_user_data(pixels.get(), &kMemory, memory, std::free);
    *bits = memory;
    return MakeBitmap(std::move(pixels), 32, memory);
}

int GetObjectW(HGDIOBJ object, int size, void* description)
{
    auto const bitmap = Find<BitmapObject>(object);
    if (!bitmap || size < int{sizeof(BITMAP)})
        return 0;
    auto const [width, height] = GetSize(bitmap->pixels.get());
    BITMAP const result = {0, width, height, GetBytesPerRow(width, bitmap->bitsPerPixel), 1,
        bitmap->bitsPerPixel, bitmap->memory};
    std::memcpy(description, &result, sizeof result);
    return sizeof result;
}

int GetDIBits(HDC, HBITMAP handle, UINT first, UINT count, void* bits, BITMAPINFO* info, UINT)
{
    auto const bitmap = Find<BitmapObject>(handle);
    auto const& header = info->bmiHeader;
    if (!bitmap || first || !bits || header.biBitCount != 32 || header.biWidth <= 0)
        return 0;

    auto* const pixels = bitmap->pixels.get();
    auto const [width, height] = GetSize(pixels);
    auto const rows = static_cast<int>(std::min<UINT>(count, static_cast<UINT>(height)));
    auto* target = static_cast<DWORD*>(bits);
    cairo_surface_flush(pixels);
    for (int row = 0; row < rows; ++row, target += header.biWidth) {
        auto const* const source = GetRow(pixels, header.biHeight < 0 ? row : height - 1 - row);
        std::copy_n(source, std::min(width, header.biWidth), target);
    }
    return rows;
}

BOOL BitBlt(HDC targetHandle, int x, int y, int width, int height, HDC sourceHandle, int sourceX,
    int sourceY, DWORD operation)
{
    auto const target = Find<DeviceContext>(targetHandle);
    auto const source = Find<DeviceContext>(sourceHandle);
    if (!target || !source || !target->pixels || !source->pixels || operation != SRCCOPY)
        return FALSE;

    auto* const to = target->pixels.get();
    auto const copy = CopyIfShared(source->pixels.get(), to);
    auto* const from = copy ? copy.get() : source->pixels.get();
    auto const corner = POINT{x, y} + target->GetOrigin();
    auto const offset = POINT{sourceX, sourceY} + source->GetOrigin() - corner;
    auto copied = target->GetClip();
    copied.Intersect(Intersect(
        MakeRect(corner, {width, height}), MakeRect(POINT{-offset.x, -offset.y}, GetSize(from))));

    cairo_surface_flush(from);
    cairo_surface_flush(to);
    copied.ForEachRect([&](RECT const& rect) {
        for (int row = rect.top; row < rect.bottom; ++row)
            std::copy_n(GetRow(from, row + offset.y) + rect.left + offset.x, GetWidth(rect),
                GetRow(to, row) + rect.left);
    });
    cairo_surface_mark_dirty(to);
    return TRUE;
}
