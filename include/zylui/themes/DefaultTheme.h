#pragma once

#include "zylui/themes/Theme.h"

namespace zylui::ui {

// The default theme, for code that has no node at hand. Nodes ask their ThemeClient side.
inline drawbot::ColorRGBA const& GetColor(UI_Color id)
{
    return Theme::Get().GetColor(id);
}
// The one to paint with, for painters that may be given none
inline Theme const& ThemeOrDefault(boost::intrusive_ptr<Theme> const& theme)
{
    return theme ? *theme : Theme::Get();
}
inline UTF16String const& GetFontName(unsigned long long id)
{
    return Theme::Get().GetFontName(id);
}
inline float GetFontSize(unsigned long long id)
{
    return Theme::Get().GetFontSize(id);
}
inline IconType GetIconType()
{
    return Theme::Get().GetIconType();
}
inline void InstallThemeChangedFunction(Theme::ThemeChangedFunction function)
{
    Theme::Get().InstallThemeChangedFunction(function);
}
inline unsigned long long GetThemeChangeCount()
{
    return Theme::Get().GetThemeChangeCount();
}

// What it starts from.
ZYLUI_API zylcore::utility::ImmutableString const& GetDefaultThemeName();
constexpr float GetDefaultBrightness()
{
    return 0.25f;
}
constexpr unsigned long long GetDefaultFontSizeScheme()
{
    return 1;
}

} // namespace zylui::ui
