#pragma once

#include "zylcore/text/ImmutableString.h"
#include "zylui/Export.h"

#include <boost/any.hpp>
#include <boost/intrusive_ptr.hpp>

#include <map>

namespace zylui::ui {

class OS_Preferences;

// Named switches by which a host changes how the library behaves. Each place that reads one brings
// its own default; the keys stand in CustomSettings.h.
class ZYLUI_API CustomSettingsManager {
public:
    CustomSettingsManager();
    ~CustomSettingsManager();
    CustomSettingsManager(CustomSettingsManager const&) = delete;
    CustomSettingsManager& operator=(CustomSettingsManager const&) = delete;

    // Reads the settings that come from the system again.
    void ReloadOSPreferences() const;

    // A stored value of another type than T raises boost::bad_any_cast.
    template <class T>
    T GetCustomSetting(zylcore::utility::ImmutableString const& key, T const& defaultValue,
        bool reloadOSPreferences = false) const
    {
        if (reloadOSPreferences)
            ReloadOSPreferences();
        auto const found = mSettings.find(key);
        return found == mSettings.end() ? defaultValue : boost::any_cast<T>(found->second);
    }

    void SetCustomSetting(zylcore::utility::ImmutableString const& key, boost::any const& value);

private:
    mutable std::map<zylcore::utility::ImmutableString, boost::any> mSettings;
    boost::intrusive_ptr<OS_Preferences> mOSPreferences;
};

} // namespace zylui::ui
