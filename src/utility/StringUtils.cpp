/*
 * Small helpers for text: looking up a localized string, trimming blanks in place and comparing
 * without regard to ASCII case.
 */
#include "zylui/utility/StringUtils.h"

#include "zylcore/localization/Localizer.h"

#include <algorithm>

namespace zylui::utility {

UTF16String LocalizeString(UTF8String const& key)
{
    return zylcore::config::Localizer::Get().Localize(key);
}

void TrimSpacesAndTabs(UTF16String& text)
{
    constexpr auto kBlanks = L" \t";
    text.erase(0, text.find_first_not_of(kBlanks));
    // In text of blanks only, the line above has erased everything; npos + 1 is then 0, which is a
    // valid position.
    text.erase(text.find_last_not_of(kBlanks) + 1);
}

bool EqualsIgnoreCase(UTF16String const& a, UTF16String const& b)
{
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), AsciiCaseInsensitiveEqual());
}

} // namespace zylui::utility
