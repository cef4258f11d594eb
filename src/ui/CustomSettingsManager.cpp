#include "zylui/ui/CustomSettingsManager.h"

#include "zylui/ui/CustomSettings.h"
#include "zylui/ui/OS_Preferences.h"

namespace zylui::ui {

CustomSettingsManager::CustomSettingsManager()
    : mOSPreferences(new OS_Preferences_WIN)
{
    ReloadOSPreferences();
}

CustomSettingsManager::~CustomSettingsManager() = default;

void CustomSettingsManager::ReloadOSPreferences() const
{
    for (SettingKey& key : {SCROLLBAR_ARROW_TOGETHER, MNEMONICS_ALWAYS_ON}) {
        boost::any value;
        if (mOSPreferences->Get(key, value))
            mSettings[key] = value;
    }
}

void CustomSettingsManager::SetCustomSetting(
    zylcore::utility::ImmutableString const& key, boost::any const& value)
{
    mSettings[key] = value;
}

} // namespace zylui::ui
