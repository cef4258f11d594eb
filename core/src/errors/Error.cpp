/*
 * Builds the errors of the program and throws them. The message is localized and filled in when
 * the error is thrown, so what() gives finished UTF-8 text, while the error also keeps the key as
 * it was passed.
 */
#include "zylcore/errors/Error.h"

#include "zylcore/localization/Localizer.h"
#include "zylcore/text/Text.h"

namespace zylcore::config {

Error::Error(ErrorLevel level, UTF8String const& key, ULong32 category, Long32 code, bool report,
    UTF8String const& message)
    : std::runtime_error(message)
    , mKey(key)
    , mLevel(level)
    , mCategory(category)
    , mCode(code)
    , mReport(report)
{
}

void ThrowError(ErrorLevel level, char const* key, ULong32 category, Long32 code, bool report,
    ReplacementValue const& r0, ReplacementValue const& r1, ReplacementValue const& r2,
    ReplacementValue const& r3)
{
    // Localizing comes before the values are put in, so a path that happens to hold a mark such as
    // "#{endl}" is not changed by the localizer.
    auto const message = utility::ReplaceInString(Localizer::Get().Localize(key),
        {r0.GetText(), r1.GetText(), r2.GetText(), r3.GetText()}, L'^');
    throw Error(level, key, category, code, report, utility::UTF16to8(message));
}

} // namespace zylcore::config
