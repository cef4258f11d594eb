#pragma once

#include "zylui/ui/CustomSettings.h"
#include "zylui/ui/CustomSettingsManager.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::ui {

// What the host has set, else the default.
template <class T> T GetCustomSetting(SettingKey& key, T const& defaultValue)
{
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    auto const* const settings = manager ? manager->GetCustomSettingsManager() : nullptr;
    return settings ? settings->GetCustomSetting(key, defaultValue) : defaultValue;
}

} // namespace zylui::ui
