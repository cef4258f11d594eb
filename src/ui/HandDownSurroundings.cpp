#include "HandDownSurroundings.h"

#include "CustomSetting.h"
#include "drawbot/Surroundings.h"
#ifndef _WIN32 // which has windows of its own for files and colours
#include "dialogs/FileWindow.h"
#include "panels/ColorWindow.h"
#include "zylcore/numbers/Numbers.h"
#include "zylui/platform/desktop/settings.h"
#endif
#include "zylcore/localization/Localizer.h"
#include "zylui/ui/OS_MonitorInfo.h"

#include <stdexcept>

namespace zylui::ui {

namespace {

class ProgramSurroundings final : public drawbot::Surroundings {
public:
    PointT<float> GetScale() const override
    {
        UI_NodeManager const* const manager = UI_NodeManager::GetConst();
        return manager ? manager->GetScaleMatrix().GetScale() : Surroundings::GetScale();
    }
    std::vector<Monitor> GetMonitors() const override
    {
        utility::OS_MonitorInfo const info(/*useFullMonitorArea=*/true);
        std::vector<Monitor> monitors(info.GetMonitorCount());
        for (ULong32 i = 0; i < monitors.size(); ++i) {
            auto& [rect, id] = monitors[i];
            if (!info.GetMonitorRect(i, rect))
                throw std::runtime_error("Bug in MonitorInfo");
            id = info.GetMonitorIDFromRect(rect);
        }
        return monitors;
    }
    void const* GetNearestMonitor(RectT<Long32> const& rect) const override
    {
        return utility::OS_MonitorInfo(/*useFullMonitorArea=*/true).GetMonitorIDFromRect(rect);
    }
    drawbot::SupplierInterface const* GetSupplier() const override
    {
        UI_NodeManager const* const manager = UI_NodeManager::GetConst();
        return manager ? manager->GetOSDrawSupplier() : nullptr;
    }
    utility::ResourceManager const* GetResources() const override
    {
        UI_NodeManager const* const manager = UI_NodeManager::GetConst();
        return manager ? manager->GetResourceManager() : nullptr;
    }

    bool PlacesTextsByFont() const override
    {
        return GetCustomSetting(LEGACY_FONT_DEPENDENT_BASELINE_CALCULATION, false);
    }
    bool MarksScaledImages() const override
    {
        return GetCustomSetting(HIGHLIGHT_SCALED_IMAGE_DRAWING, false);
    }
    bool Loads3To2Images() const override { return GetCustomSetting(LOAD_3TO2X_IMAGES, false); }
    bool Loads2xImages() const override { return GetCustomSetting(LOAD_2X_IMAGES, false); }
};

ProgramSurroundings const programSurroundings;

} // namespace

void HandDownSurroundings()
{
    drawbot::Surroundings::Set(programSurroundings);
    platform::SetTranslator(
        [](std::string const& key) { return zylcore::config::Localizer::Get().Localize(key); });
#ifndef _WIN32
    platform::SetSystemDialogs({dialogs::ChooseFile, sharedui::ChooseColor});
    platform::SetDecimalPoint(zylcore::utility::GetUserPunctuation().decimal);
#endif
}

} // namespace zylui::ui
