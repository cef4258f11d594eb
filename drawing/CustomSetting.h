#pragma once

#include "zylui/ui/CustomSettings.h"
#include "zylui/ui/CustomSettingsManager.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::drawbot {

template <class T> T GetSetting(ui::SettingKey& key, T const& defaultValue)
{
    ui::UI_NodeManager const* const manager = ui::UI_NodeManager::GetConst();
    auto const* const settings = manager ? manager->GetCustomSettingsManager() : nullptr;
    return settings ? settings->GetCustomSetting(key, defaultValue) : defaultValue;
}

// For switches that are off unless the host turns them on.
inline bool IsSettingOn(ui::SettingKey& key)
{
    return GetSetting(key, false);
}

} // namespace zylui::drawbot
