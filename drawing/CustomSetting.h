#pragma once

#include "zylui/ui/CustomSettings.h"
#include "zylui/ui/CustomSettingsManager.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::drawbot {

// For switches that are off unless the host turns them on.
inline bool IsSettingOn(ui::SettingKey& key)
{
    ui::UI_NodeManager const* const manager = ui::UI_NodeManager::GetConst();
    return manager && manager->GetCustomSettingsManager()->GetCustomSetting(key, false);
}

} // namespace zylui::drawbot
