/*
 * Looks up preferences by key; on Windows the mnemonics setting comes from the system's keyboard
 * cues.
 */
#include "zylui/ui/OS_Preferences.h"

#include "zylui/platform/platform.h"
#include "zylui/ui/CustomSettings.h"

namespace zylui::ui {

bool OS_Preferences::Get(char const* key, boost::any& value)
{
    return Get(zylcore::utility::ImmutableString::CreateDynamic(key), value);
}

bool OS_Preferences_WIN::Get(zylcore::utility::ImmutableString const& key, boost::any& value)
{
    BOOL showsCues = FALSE;
    // For other keys, or if the system call fails, value stays untouched.
    if (key != MNEMONICS_ALWAYS_ON || !SystemParametersInfoW(SPI_GETKEYBOARDCUES, 0, &showsCues, 0))
        return false;
    value = showsCues != FALSE;
    return true;
}

} // namespace zylui::ui
