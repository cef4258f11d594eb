#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

#include <string>

namespace zylui::utility {

// The user's text for a key such as "$$$/zylui/dialogs/OK=OK".
ZYLUI_API UTF16String LocalizeString(UTF8String const& key);

// For literals that make a UTF8String.
inline char const* AsUTF8Chars(char const* text)
{
    return text;
}

ZYLUI_API void TrimSpacesAndTabs(UTF16String& text); // at both ends

// Letters beyond A to Z stay as they are, and are equal only to themselves.
constexpr wchar_t ToLowerAscii(wchar_t unit)
{
    return unit >= L'A' && unit <= L'Z' ? static_cast<wchar_t>(unit + 32) : unit;
}
struct AsciiCaseInsensitiveEqual {
    bool operator()(wchar_t a, wchar_t b) const { return ToLowerAscii(a) == ToLowerAscii(b); }
};
ZYLUI_API bool EqualsIgnoreCase(UTF16String const& a, UTF16String const& b);

inline UTF16String NumberToUTF16String(ULong32 number)
{
    return std::to_wstring(number);
}

inline UTF16String GetDegreeSymbol()
{
    return L"\u00B0";
}
inline UTF16String GetDoubleAngleQuotationSymbol_Right()
{
    return L"\u00BB";
}
inline UTF16String GetSmallTriangleSymbol_BlackDown()
{
    return L"\u25BE";
}

} // namespace zylui::utility
