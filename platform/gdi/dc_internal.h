#pragma once

// The records behind the handles of this room, by which the other rooms draw through them.

#include "platform/base/handles.h"
#include "platform/gdi/gdi.h"
#include "platform/gdi/regions.h"

#include <cairo.h>

#include <memory>
#include <optional>
#include <vector>

namespace Gdiplus {
struct GpFontFamily;
}

namespace platform {

struct DeletePixels {
    void operator()(cairo_surface_t* pixels) const { cairo_surface_destroy(pixels); }
};
using Pixels = std::unique_ptr<cairo_surface_t, DeletePixels>;

// What DeleteObject ends.
struct GdiObject : HandleObject {
    HGDIOBJ handle = nullptr;
};

template <class Handle, class Object> Handle MakeObject(std::shared_ptr<Object> object)
{
    auto& handle = object->handle;
    handle = AddHandle(std::move(object));
    return static_cast<Handle>(handle);
}

// The record behind an HRGN.
struct RegionObject : GdiObject {
    explicit RegionObject(Region const& given)
        : region(given)
    {
    }
    Region region;
};

// The record behind an HBITMAP. Every pixel takes 32 bits, also of a black and white bitmap.
struct BitmapObject : GdiObject {
    BitmapObject(Pixels given, WORD bits)
        : pixels(std::move(given))
        , bitsPerPixel(bits)
    {
    }
    Pixels pixels;
    WORD bitsPerPixel; // as callers are told
    bool selected = false; // into a DC
};

struct BrushObject : GdiObject {
    std::optional<COLORREF> color; // none leaves the pixels alone
};

struct PenObject : GdiObject {
    COLORREF color = 0;
    int width = 1;
};

struct FontObject : GdiObject {
    Gdiplus::GpFontFamily const* family = nullptr;
    int style = 0; // as the room gdiplus counts styles
    int size = 0; // of the em, in pixels
};

// The record behind an HDC.
struct DeviceContext : HandleObject {
    Pixels pixels;
    POINT origin = {}; // of the caller's coordinates, on the pixels
    Region visible; // the only pixels it may change

    // What SaveDC keeps. Objects not selected yet are null and stand for the system's own.
    struct State {
        std::shared_ptr<BrushObject> brush;
        std::shared_ptr<PenObject> pen;
        std::shared_ptr<FontObject> font;
        std::optional<Region> clip; // in the caller's coordinates
        COLORREF textColor = 0;
        COLORREF backColor = 0xFFFFFF;
        int operation = R2_COPYPEN;
        POINT position = {};
    } state;
    std::vector<State> saved;

    // Only of a DC in memory, which draws on the bitmap that is selected into it.
    bool inMemory = false;
    std::shared_ptr<BitmapObject> bitmap;

    // Told at once what was drawn, on the pixels; null for all but the screen's DC.
    void (*drawn)(Region const& changed) = nullptr;

    // The pixels that a drawing may change now.
    Region GetClip() const;
};

} // namespace platform
