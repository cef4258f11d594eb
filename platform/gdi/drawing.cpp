#include "platform/gdi/drawing.h"

#include "platform/base/fonts.h"
#include "platform/base/parts.h"
#include "platform/desktop/settings.h"

#include <algorithm>
#include <cmath>
#include <cwchar>

namespace platform {
namespace {

constexpr int kFontSize = 12;

// What callers get where the part that sets texts is missing.
class NoLabel : public Label {
public:
    explicit NoLabel(std::size_t length)
        : mLength(length)
    {
    }

    void SetWidth(int) override { }
    void Shorten(int) override { }
    void Underline(std::wstring_view) override { }
    SIZE GetSize() const override { return {0, kFontSize}; }
    std::vector<Line> GetLines() const override { return {{0, mLength, 0}}; }
    int GetX(std::size_t) const override { return 0; }
    std::size_t FindPlace(int) const override { return 0; }
    std::vector<std::pair<int, int>> GetReach(std::size_t, std::size_t) const override
    {
        return {};
    }
    void Draw(cairo_t*, POINT, Colour const&) const override { }

private:
    std::size_t mLength;
};

} // namespace

int ToPixels(int units)
{
    return static_cast<int>(std::lround(units * GetSystemSettings().interfaceScale));
}

int GetLineWidth()
{
    return std::max(ToPixels(1), 1);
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

std::unique_ptr<Label> MakeLabel(std::wstring_view text, HFONT handle)
{
    static auto* const make =
        LoadFunction<decltype(MakePangoLabel)>("libplatform_texts.so", "MakePangoLabel");
    auto const object = Find<FontObject>(handle);
    auto font = object ? object->description : GetSystemFont();
    if (!font.lfHeight)
        font.lfHeight = kFontSize;
    if (make)
        return std::unique_ptr<Label>(make(text, font));
    return std::make_unique<NoLabel>(text.size());
}

} // namespace platform
