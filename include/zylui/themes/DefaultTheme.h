#pragma once

#include "zylcore/text/ImmutableString.h"
#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/themes/ThemeColors.h"

#include <boost/function.hpp>
#include <boost/shared_ptr.hpp>

namespace zylui::drawbot {
class ColorRGBA;
}

namespace zylui::ui {

enum IconType : int;

// The default theme, for code that has no node at hand. Nodes ask their ThemeClient side.
ZYLUI_API drawbot::ColorRGBA const& GetColor(UI_Color id);
ZYLUI_API UTF16String const& GetFontName(unsigned long long id);
ZYLUI_API float GetFontSize(unsigned long long id);
ZYLUI_API IconType GetIconType();
ZYLUI_API void InstallThemeChangedFunction(boost::shared_ptr<boost::function<void()>> function);
ZYLUI_API unsigned long long GetThemeChangeCount();

// What it starts from.
ZYLUI_API zylcore::utility::ImmutableString const& GetDefaultThemeName();
ZYLUI_API float GetDefaultBrightness();
ZYLUI_API unsigned long long GetDefaultFontSizeScheme();

} // namespace zylui::ui
