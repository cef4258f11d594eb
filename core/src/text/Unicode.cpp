/*
 * Answers questions about single units, ASCII ones by plain arithmetic and others through a table
 * of functions from a library of its own. GetTables supplies that table, or a fallback that
 * changes nothing and denies everything if it can't be had.
 */
#include "Unicode.h"

#include "platform/base/parts.h"

namespace zylcore::utility {
namespace {

constexpr bool IsAscii(wchar_t unit)
{
    // The lower bound matters where wchar_t is signed.
    return unit >= 0 && unit < 0x80;
}

constexpr bool IsWithin(wchar_t unit, wchar_t first, wchar_t last)
{
    return unit >= first && unit <= last;
}

constexpr wchar_t ToLowerAscii(wchar_t unit)
{
    return IsWithin(unit, L'A', L'Z') ? unit + (L'a' - L'A') : unit;
}

constexpr wchar_t ToUpperAscii(wchar_t unit)
{
    return IsWithin(unit, L'a', L'z') ? unit - (L'a' - L'A') : unit;
}

// Without the tables, foreign letters stay as they are.
Unicode const& GetTables()
{
    // Set up by the first call that needs it, which text in ASCII alone doesn't cause through the
    // functions for letters and spaces.
    static platform::PartFunction<decltype(GetUnicodeTables)> load{
        "libzylcore_unicode.so", "GetUnicodeTables"};
    static constexpr auto keep = [](wchar_t unit) { return unit; };
    static constexpr auto deny = [](wchar_t) { return false; };
    // The order has to match the members of Unicode, as several share a type and a swap would
    // still compile.
    static Unicode const none{keep, keep, keep, keep, [](wchar_t, wchar_t) { return L'\0'; }, deny,
        deny, [] { return NumberPunctuation(); }};
    return load ? *load() : none;
}

} // namespace

wchar_t ToLower(wchar_t unit)
{
    return IsAscii(unit) ? ToLowerAscii(unit) : GetTables().toLower(unit);
}

wchar_t ToUpper(wchar_t unit)
{
    return IsAscii(unit) ? ToUpperAscii(unit) : GetTables().toUpper(unit);
}

wchar_t ToTitle(wchar_t unit)
{
    // Upper and title case differ only outside ASCII, as for U+01C6, whose title form is U+01C5.
    return IsAscii(unit) ? ToUpperAscii(unit) : GetTables().toTitle(unit);
}

wchar_t Fold(wchar_t unit)
{
    return IsAscii(unit) ? ToLowerAscii(unit) : GetTables().fold(unit);
}

wchar_t Join(wchar_t letter, wchar_t accent)
{
    // Combining accents start at U+0300, so lower units are turned away without the tables.
    constexpr wchar_t kFirstAccent = 0x300;
    return accent < kFirstAccent ? L'\0' : GetTables().join(letter, accent);
}

bool IsLetter(wchar_t unit)
{
    return IsAscii(unit) ? IsWithin(ToLowerAscii(unit), L'a', L'z') : GetTables().isLetter(unit);
}

bool IsWhiteSpace(wchar_t unit)
{
    // The range from tab to carriage return also covers line feed, vertical tab and form feed.
    return IsAscii(unit) ? unit == L' ' || IsWithin(unit, L'\t', L'\r')
                         : GetTables().isWhiteSpace(unit);
}

NumberPunctuation ReadUserPunctuation()
{
    return GetTables().readUserPunctuation();
}

} // namespace zylcore::utility
