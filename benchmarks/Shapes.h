/*
 * Builds rounded rectangles as Gdiplus paths and as cairo paths, and makes a font for the one and
 * a Pango layout for the other, with the same corners, typeface and size. Change a shape or size
 * on both sides, or the two no longer draw alike. GDI+ has to be started before its other objects
 * are made and shut down after they are gone, so a StartedDrawing must outlive them.
 */
#pragma once

// The same shapes and texts twice: through the platform layer and by the bare libraries.

#include "platform/base/releaser.h"
#include "zylui/platform/platform.h"

#include <pango/pangocairo.h>

#include <cmath>
#include <memory>
#include <string>

constexpr float kRadius = 3; // of corners
constexpr int kFontSize = 12;

inline void AddRoundedRectangle(Gdiplus::GraphicsPath& path, Gdiplus::RectF const& rect)
{
    constexpr auto kAcross = 2 * kRadius;
    auto const right = rect.X + rect.Width - kAcross;
    auto const bottom = rect.Y + rect.Height - kAcross;
    // GDI+ takes the box around the full circle, and angles in degrees. It joins one arc to the
    // next by a line, so the four corners, clockwise from the top right, also give the sides.
    path.AddArc({right, rect.Y, kAcross, kAcross}, -90, 90);
    path.AddArc({right, bottom, kAcross, kAcross}, 0, 90);
    path.AddArc({rect.X, bottom, kAcross, kAcross}, 90, 90);
    path.AddArc({rect.X, rect.Y, kAcross, kAcross}, 180, 90);
    path.CloseFigure();
}

inline void AddRoundedRectangle(cairo_t* cairo, Gdiplus::RectF const& rect)
{
    auto const left = rect.X + kRadius, right = rect.X + rect.Width - kRadius;
    auto const top = rect.Y + kRadius, bottom = rect.Y + rect.Height - kRadius;
    // cairo takes the centre of the circle and angles in radians. It draws a line from any current
    // point to the start of an arc, so the caller should begin with a fresh path.
    cairo_arc(cairo, right, top, kRadius, -M_PI_2, 0);
    cairo_arc(cairo, right, bottom, kRadius, 0, M_PI_2);
    cairo_arc(cairo, left, bottom, kRadius, M_PI_2, M_PI);
    cairo_arc(cairo, left, top, kRadius, M_PI, 3 * M_PI_2);
    cairo_close_path(cairo);
}

inline Gdiplus::Font MakeFont()
{
    return {L"DejaVu Sans", kFontSize, Gdiplus::FontStyleRegular, Gdiplus::UnitPixel};
}

using Cairo = std::unique_ptr<cairo_t, platform::Releaser<cairo_destroy>>;
using Layout = std::unique_ptr<PangoLayout, platform::Releaser<g_object_unref>>;

inline Layout MakeLayout(cairo_t* cairo, std::string const& text)
{
    Layout layout(pango_cairo_create_layout(cairo));
    auto* const font = pango_font_description_from_string("DejaVu Sans");
    // An absolute size is in device units, so it does not change with the resolution as points
    // would.
    pango_font_description_set_absolute_size(font, kFontSize * PANGO_SCALE);
    pango_layout_set_font_description(layout.get(), font);
    // The layout has its own copy by now.
    pango_font_description_free(font);
    pango_layout_set_text(layout.get(), text.data(), int(text.size()));
    return layout;
}

// As a host starts GDI+.
class StartedDrawing {
public:
    StartedDrawing()
    {
        Gdiplus::GdiplusStartupInput const input;
        Gdiplus::GdiplusStartup(&mToken, &input, nullptr);
    }
    ~StartedDrawing() { Gdiplus::GdiplusShutdown(mToken); }
    StartedDrawing(StartedDrawing const&) = delete;
    StartedDrawing& operator=(StartedDrawing const&) = delete;

private:
    ULONG_PTR mToken = 0;
};

// As the system draws: with soft edges, and pixel edges on whole coordinates.
inline void SetModes(Gdiplus::Graphics& graphics)
{
    graphics.SetSmoothingMode(Gdiplus::SmoothingModeAntiAlias);
    graphics.SetTextRenderingHint(Gdiplus::TextRenderingHintAntiAliasGridFit);
    graphics.TranslateTransform(-0.5F, -0.5F);
}
