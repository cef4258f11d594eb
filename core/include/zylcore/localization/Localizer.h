#pragma once

#include "zylcore/Export.h"
#include "zylcore/Types.h"

#include <map>

namespace zylcore::config {

// Gives the user's text for a key such as "$$$/zylui/dialogs/OK=OK", which carries its English text
// after the first "=".
class ZYLCORE_API Localizer {
public:
    static Localizer& Get();

    // A text that is no key comes back as it is.
    UTF16String Localize(UTF8String const& text) const;

    // The host's translations by key, without the English text. Give them before the first window.
    // For a list of the library's keys, search its sources for "$$$/".
    void SetTexts(std::map<UTF8String, UTF16String> texts);

private:
    std::map<UTF8String, UTF16String> mTexts;
};

} // namespace zylcore::config
