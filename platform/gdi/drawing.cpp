#include "platform/gdi/drawing.h"

#include "platform/base/fonts.h"
#include "zylui/platform/desktop/settings.h"

#include <algorithm>
#include <cmath>
#include <cwchar>

namespace platform {

int ToPixels(int units)
{
    return static_cast<int>(std::lround(units * GetSystemSettings().interfaceScale));
}

int GetLineWidth()
{
    return std::max(static_cast<int>(GetSystemSettings().interfaceScale), 1);
}

LOGFONTW GetSystemFont()
{
    LOGFONTW font = {};
    font.lfHeight = -ToPixels(kFontSize);
    font.lfWeight = FW_NORMAL;
    std::wcscpy(font.lfFaceName, kInterfaceFont);
    return font;
}

Cairo OpenCairo(HDC handle)
{
    auto const dc = Find<DeviceContext>(handle);
    Cairo cairo(cairo_create(dc->pixels.get()));
    for (auto const& part : dc->GetClip().GetRects())
        cairo_rectangle(cairo.get(), part.left, part.top, GetWidth(part), GetHeight(part));
    cairo_clip(cairo.get());
    cairo_translate(cairo.get(), dc->GetOrigin().x, dc->GetOrigin().y);
    return cairo;
}

void SetColour(cairo_t* cairo, Colour const& colour)
{
    cairo_set_source_rgb(cairo, colour.red, colour.green, colour.blue);
}

void FillRect(cairo_t* cairo, RECT const& rect, Colour const& colour)
{
    SetColour(cairo, colour);
    cairo_rectangle(cairo, rect.left, rect.top, GetWidth(rect), GetHeight(rect));
    cairo_fill(cairo);
}

void FillPaper(cairo_t* cairo, RECT const& area, FrameLook const& look)
{
    auto const paper = Shrink(area, GetLineWidth());
    FillRect(cairo, paper, look.GetPaper());
    auto const line = look.GetShade(0.25);
    FillRect(cairo, {area.left, area.top, area.right, paper.top}, line);
    FillRect(cairo, {area.left, paper.top, paper.left, paper.bottom}, line);
    FillRect(cairo, {paper.right, paper.top, area.right, paper.bottom}, line);
    FillRect(cairo, {area.left, paper.bottom, area.right, area.bottom}, line);
}

} // namespace platform
