#include "text/Unicode.h"

#include "platform/base/locale.h"

#include <memory>
#include <unicode/dcfmtsym.h>
#include <unicode/normalizer2.h>
#include <unicode/numsys.h>
#include <unicode/uchar.h>

namespace zylcore::utility {
namespace {

template <UChar32 (*convert)(UChar32)> wchar_t Convert(wchar_t unit)
{
    return static_cast<wchar_t>(convert(static_cast<UChar32>(unit)));
}

template <UBool (*ask)(UChar32)> bool Ask(wchar_t unit)
{
    return ask(static_cast<UChar32>(unit));
}

// By way of the small letter, as the dotted capital I of Turkish has no other way to "i".
UChar32 Fold(UChar32 unit)
{
    return u_foldCase(u_tolower(unit), U_FOLD_CASE_DEFAULT);
}

wchar_t Join(wchar_t letter, wchar_t accent)
{
    UErrorCode status = U_ZERO_ERROR;
    auto const* const forms = icu::Normalizer2::getNFCInstance(status);
    auto const both = U_FAILURE(status)
        ? U_SENTINEL
        : forms->composePair(static_cast<UChar32>(letter), static_cast<UChar32>(accent));
    return both < 0 ? L'\0' : static_cast<wchar_t>(both);
}

// People may choose other formats than those of their language.
icu::Locale GetNumberLocale()
{
    auto const* const name = platform::GetLocaleName("LC_NUMERIC");
    return name ? icu::Locale::createCanonical(name) : icu::Locale::getDefault();
}

// The one beside Latin digits, which are the only ones that are written.
NumberPunctuation ReadUserPunctuation()
{
    using Symbols = icu::DecimalFormatSymbols;
    UErrorCode status = U_ZERO_ERROR;
    std::unique_ptr<icu::NumberingSystem const> const latin(
        icu::NumberingSystem::createInstanceByName("latn", status));
    if (U_FAILURE(status))
        return {};
    Symbols const symbols(GetNumberLocale(), *latin, status);
    if (U_FAILURE(status))
        return {};
    return {static_cast<wchar_t>(symbols.getSymbol(Symbols::kDecimalSeparatorSymbol).char32At(0)),
        static_cast<wchar_t>(symbols.getSymbol(Symbols::kGroupingSeparatorSymbol).char32At(0))};
}

constexpr Unicode kUnicode{Convert<u_tolower>, Convert<u_toupper>, Convert<u_totitle>,
    Convert<Fold>, Join, Ask<u_isalpha>, Ask<u_isUWhiteSpace>, ReadUserPunctuation};

} // namespace

extern "C" Unicode const* GetUnicodeTables()
{
    return &kUnicode;
}

} // namespace zylcore::utility
