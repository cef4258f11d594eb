/*
 * Tells ASCII digits, and spaces or tabs, from all other units.
 */
#pragma once

namespace zylcore::utility {

constexpr bool IsDigit(wchar_t unit)
{
    return unit >= L'0' && unit <= L'9';
}

constexpr bool IsBlank(wchar_t unit)
{
    return unit == L' ' || unit == L'\t';
}

} // namespace zylcore::utility
