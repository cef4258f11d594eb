#include "zylui/themes/ThemeOwner.h"

#include "zylui/themes/DefaultTheme.h"
#include "zylui/themes/Theme.h"

namespace zylui::ui {

ThemeOwner::ThemeOwner()
    : mThemeName(GetDefaultThemeName())
    , mSharedSupplier(Callback([this] { return GetTheme(); }))
{
}

void ThemeOwner::SetThemeName(zylcore::utility::ImmutableString const& name, bool)
{
    mThemeName = name;
    mActiveThemeOwner = true;
}

boost::intrusive_ptr<Theme> ThemeOwner::GetTheme() const
{
    auto const theme = Theme::GetTheme(mThemeName);
    return theme ? theme : Theme::GetTheme(GetDefaultThemeName());
}

} // namespace zylui::ui
