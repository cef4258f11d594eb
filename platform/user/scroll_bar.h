#pragma once

#include "platform/gdi/drawing.h"

#include <algorithm>

namespace platform {

// A scroll bar as it stands at the moment. All lengths but the place are in the unit that is
// scrolled.
struct ScrollBar {
    static int GetThickness() { return ToPixels(14); }

    RECT place = {0, 0, 0, 0}; // empty: there is none
    bool isVertical = true;
    int total = 0, shown = 0, position = 0;

    RECT GetThumb() const
    {
        int const shortest = ToPixels(20);
        if (total <= shown)
            return {0, 0, 0, 0};
        int const track = GetTrack();
        int const length = std::min(std::max(track * shown / total, shortest), track);
        int const start = (track - length) * position / (total - shown);
        return isVertical
            ? RECT{place.left, place.top + start, place.right, place.top + start + length}
            : RECT{place.left + start, place.top, place.left + start + length, place.bottom};
    }

    // How far to scroll when the thumb was dragged by some pixels.
    int GetDragged(int pixels) const
    {
        auto const thumb = GetThumb();
        int const room = GetTrack() - (isVertical ? GetHeight(thumb) : GetWidth(thumb));
        return room > 0 ? pixels * (total - shown) / room : 0;
    }

    // A shade of the text's colour suits light and dark backgrounds.
    void Draw(cairo_t* cairo, Colour const& text) const
    {
        auto const shade = [&](RECT const& rect, double strength) {
            if (IsEmpty(rect)) // the thumb of a very short one
                return;
            cairo_set_source_rgba(cairo, text.red, text.green, text.blue, strength);
            cairo_rectangle(cairo, rect.left, rect.top, GetWidth(rect), GetHeight(rect));
            cairo_fill(cairo);
        };
        auto const thumb = GetThumb();
        if (IsEmpty(thumb))
            return; // all is in view
        shade(place, 0.06);
        shade(Shrink(thumb, ToPixels(3)), 0.3);
    }

private:
    int GetTrack() const { return isVertical ? GetHeight(place) : GetWidth(place); }
};

} // namespace platform
