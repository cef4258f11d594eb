#include "platform/gdi/dc_internal.h"

#include <algorithm>
#include <utility>

namespace platform {
namespace {

struct Overlay {
    Pixels bits;
    RECT screens = {};
    RECT used = {}; // holds all bits that are set
    PresentScreen present = nullptr;
};

Overlay& GetOverlay()
{
    static auto& overlay = *new Overlay;
    return overlay;
}

bool IsBlank(cairo_surface_t* bits, RECT const& area)
{
    for (int y = area.top; y < area.bottom; ++y) {
        auto const* const row = GetRow(bits, y);
        if (std::any_of(row + area.left, row + area.right, [](DWORD pixel) { return pixel; }))
            return false;
    }
    return true;
}

void OnDrawn(Region const& changed)
{
    auto& overlay = GetOverlay();
    auto all = changed;
    all.Add(overlay.used);
    overlay.used = all.GetBox();
    if (IsBlank(overlay.bits.get(), overlay.used))
        overlay.used = {};

    auto onScreen = changed;
    onScreen.Move(GetOrigin(overlay.screens));
    overlay.present(onScreen);
}

} // namespace

HDC MakeScreenDC(RECT const& screens, PresentScreen present)
{
    auto& overlay = GetOverlay();
    if (!AreSame(overlay.screens, screens)) {
        overlay.bits.reset(
            cairo_image_surface_create(CAIRO_FORMAT_RGB24, GetWidth(screens), GetHeight(screens)));
        overlay.screens = screens;
        overlay.used = {};
    }
    overlay.present = present;

    auto const dc = std::make_shared<DeviceContext>();
    dc->pixels.reset(cairo_surface_reference(overlay.bits.get()));
    dc->origin = POINT{} - GetOrigin(screens);
    dc->visible = MakeRect({0, 0}, GetSize(screens));
    dc->drawn = OnDrawn;
    return MakeHandle<HDC>(dc);
}

void FlipUnderOverlay(cairo_surface_t* pixels, POINT corner, Region const& within)
{
    auto& overlay = GetOverlay();
    if (IsEmpty(overlay.used))
        return;
    auto const offset = corner - GetOrigin(overlay.screens);
    auto flipped = within;
    flipped.Intersect(overlay.used - offset);
    flipped.ForEachRect([&](RECT const& rect) {
        for (int y = rect.top; y < rect.bottom; ++y) {
            auto* const row = GetRow(pixels, y);
            auto const* const bits = GetRow(overlay.bits.get(), y + offset.y) + offset.x;
            for (int x = rect.left; x < rect.right; ++x)
                row[x] ^= bits[x];
        }
    });
}

} // namespace platform
