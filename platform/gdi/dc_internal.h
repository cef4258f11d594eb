#pragma once

// The records behind the handles of this room, by which the other rooms draw through them.

#include "platform/base/handles.h"
#include "platform/base/releaser.h"
#include "platform/gdi/regions.h"
#include "zylui/platform/gdi/gdi.h"

#include <cairo.h>

#include <memory>
#include <optional>
#include <vector>

namespace platform {

using Cairo = std::unique_ptr<cairo_t, Releaser<cairo_destroy>>;
using Pixels = std::unique_ptr<cairo_surface_t, Releaser<cairo_surface_destroy>>; // 32 bits each

// What DeleteObject ends.
struct GdiObject : HandleObject {
    bool isStock = false; // stays
};

// The record behind an HRGN.
struct RegionObject : GdiObject {
    explicit RegionObject(Region const& given)
        : region(given)
    {
    }
    Region region;
};

// The record behind an HBITMAP.
struct BitmapObject : GdiObject {
    BitmapObject(Pixels given, WORD bits, void* lent = nullptr)
        : pixels(std::move(given))
        , bitsPerPixel(bits)
        , memory(lent)
    {
    }
    Pixels pixels;
    WORD bitsPerPixel; // as callers are told
    void* memory; // of a DIB section; callers write it behind the surface's back
    bool isSelected = false; // into a DC
};

struct BrushObject : GdiObject {
    explicit BrushObject(std::optional<COLORREF> given)
        : color(given)
    {
    }
    std::optional<COLORREF> color; // none leaves the pixels alone
};

struct PenObject : GdiObject {
    PenObject(COLORREF givenColor, int givenWidth)
        : color(givenColor)
        , width(givenWidth)
    {
    }
    COLORREF color;
    int width;
};

struct FontObject : GdiObject {
    explicit FontObject(LOGFONTW const& given)
        : description(given)
    {
    }
    LOGFONTW description;
};

// What a new DC draws with.
struct StockObjects {
    HBITMAP bitmap;
    HBRUSH brush, noBrush;
    HPEN pen;
    HFONT font;
};
StockObjects const& GetStockObjects();

// The record behind an HDC.
struct DeviceContext : HandleObject {
    HWND window = nullptr; // that lent it
    Pixels pixels;
    POINT origin = {}; // of its device coordinates, on the pixels
    Region visible; // the only pixels it may change

    // What SaveDC keeps.
    struct State {
        HGDIOBJ brush = GetStockObjects().brush;
        HGDIOBJ pen = GetStockObjects().pen;
        HGDIOBJ font = GetStockObjects().font;
        std::optional<Region> clip; // in device coordinates
        POINT viewport = {}; // where the caller's coordinates begin in them
        COLORREF textColor = 0;
        COLORREF backColor = 0xFFFFFF;
        int operation = R2_COPYPEN;
        POINT position = {};
    } state;
    std::vector<State> saved;

    HGDIOBJ bitmap = nullptr; // that it draws on; only of a DC in memory

    // Is told at once which pixels changed; null for all but the screen's DC.
    void (*drawn)(Region const& changed) = nullptr;

    Region GetClip() const; // the pixels that a drawing may change now
    POINT GetOrigin() const; // of the caller's coordinates, on the pixels
};

inline DWORD* GetRow(cairo_surface_t* pixels, int y)
{
    return reinterpret_cast<DWORD*>(cairo_image_surface_get_data(pixels)
        + std::ptrdiff_t(y) * cairo_image_surface_get_stride(pixels));
}

// A picture that is drawn onto itself, or onto another one in the same memory, is read from a copy.
// Null for any other.
Pixels CopyIfShared(cairo_surface_t* picture, cairo_surface_t* target);

// The screen's DC draws on a picture that lies over all windows: its bits are flipped in what they
// show.
using PresentScreen = void (*)(Region const& changed); // shows all windows there at once
HDC MakeScreenDC(RECT const& screens, PresentScreen present);
// Flips them in a window's pixels, whose corner is given on the screen. A second time undoes it.
void FlipUnderOverlay(cairo_surface_t* pixels, POINT corner, Region const& within);

} // namespace platform
