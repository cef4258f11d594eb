#include "zylui/themes/DefaultTheme.h"

#include "zylui/themes/Theme.h"

namespace zylui::ui {

drawbot::ColorRGBA const& GetColor(UI_Color id)
{
    return Theme::Get().GetColor(id);
}

UTF16String const& GetFontName(unsigned long long id)
{
    return Theme::Get().GetFontName(id);
}

float GetFontSize(unsigned long long id)
{
    return Theme::Get().GetFontSize(id);
}

IconType GetIconType()
{
    return Theme::Get().GetIconType();
}

void InstallThemeChangedFunction(boost::shared_ptr<boost::function<void()>> function)
{
    Theme::Get().InstallThemeChangedFunction(function);
}

unsigned long long GetThemeChangeCount()
{
    return Theme::Get().GetThemeChangeCount();
}

zylcore::utility::ImmutableString const& GetDefaultThemeName()
{
    static auto const name = zylcore::utility::ImmutableString::CreateStatic("DefaultWimbrelTheme");
    return name;
}

float GetDefaultBrightness()
{
    return 0.25f;
}

unsigned long long GetDefaultFontSizeScheme()
{
    return 1;
}

} // namespace zylui::ui
