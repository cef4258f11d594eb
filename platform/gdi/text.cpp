#include "platform/gdi/drawing.h"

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
    if (!dc)
        return FALSE;
    std::wstring_view const view(text, static_cast<std::size_t>(length));
    *size = MakeLabel(view, static_cast<HFONT>(dc->state.font))->GetSize();
    return TRUE;
}
