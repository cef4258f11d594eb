#include "platform/gdi/dc_internal.h"
#include "platform/gdiplus/gdiplus_internal.h"
#include "platform/gdiplus/typesetter.h"

#include <cstdlib>

namespace platform {
namespace {

constexpr int kDefaultSize = 12;

Gdiplus::GpFontFamily const& FindFamily(wchar_t const* name)
{
    Gdiplus::GpFontFamily* family = nullptr;
    if (!*name
        || Gdiplus::DllExports::GdipCreateFontFamilyFromName(name, nullptr, &family) != Gdiplus::Ok)
        Gdiplus::DllExports::GdipGetGenericFontFamilySansSerif(&family);
    return *family;
}

// Of the em.
double GetSize(LOGFONTW const& font, Gdiplus::FontMetrics const& metrics)
{
    if (font.lfHeight > 0)
        return double(font.lfHeight) * metrics.emHeight / (metrics.ascent + metrics.descent);
    return font.lfHeight ? -font.lfHeight : kDefaultSize;
}

Gdiplus::TextLook GetLook(LOGFONTW const& font, std::wstring_view text)
{
    auto const& family = FindFamily(font.lfFaceName);
    auto const style = (font.lfWeight >= FW_BOLD ? Gdiplus::FontStyleBold : 0)
        | (font.lfItalic ? Gdiplus::FontStyleItalic : 0);
    auto const size = GetSize(font, family.GetMetrics(style));
    return {text, &family, style, pango_units_from_double(size), /*wrapWidth=*/0, /*smooth=*/true};
}

} // namespace
} // namespace platform

using namespace platform;

HFONT CreateFontIndirectW(LOGFONTW const* font)
{
    return MakeHandle<HFONT>(std::make_shared<FontObject>(*font));
}

HFONT CreateFontIndirectExW(ENUMLOGFONTEXDVW const* font)
{
    return CreateFontIndirectW(&font->elfEnumLogfontEx.elfLogFont);
}

BOOL GetTextExtentPoint32W(HDC handle, LPCWSTR text, int length, SIZE* size)
{
    auto const dc = Find<DeviceContext>(handle);
    auto const font = dc ? Find<FontObject>(dc->state.font) : nullptr;
    if (!font)
        return FALSE;
    std::wstring_view const view(text, static_cast<std::size_t>(length));
    auto* const layout = Gdiplus::Typesetter::OfThread().LayOut(GetLook(font->description, view));
    pango_layout_get_pixel_size(layout, &size->cx, &size->cy);
    return TRUE;
}
