#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/drawbot/ColorRGBA.h"
#include "zylui/themes/ThemeColors.h"
#include "zylui/themes/ThemeSupplier.h"

#include <map>

namespace zylui::ui {

// Flags of UI_ThemeUpdated.
enum ThemeUpdate : ULong32 {
    kThemeLookChanged = 1,
    kThemeUpdateChildren = 2,
};

// Draws with a theme, in which it can replace single colours and font sizes for itself. Colours and
// fonts are asked for by number. Of the controls, texts, hot texts and fields are painted with such
// colours; buttons and others have UI_ColorChangeSupport for that.
class ZYLUI_API ThemeClient {
public:
    ThemeClient();
    virtual ~ThemeClient();
    ThemeClient(ThemeClient const&) = delete;
    ThemeClient& operator=(ThemeClient const&) = delete;

    virtual void UI_SetThemeSupplier(ThemeSupplier supplier);

    virtual void SetCustomThemeColor(UI_Color id, drawbot::ColorRGBA const color);
    virtual void ClearCustomThemeColor(UI_Color id);
    virtual void SetCustomFontSize(unsigned long long id, float size);
    virtual void ClearCustomFontSize(unsigned long long id);

    virtual drawbot::ColorRGBA const& GetThemeColor(UI_Color id) const;
    virtual UTF16String const& GetThemeFontName(unsigned long long id) const;
    virtual float GetThemeFontSize(unsigned long long id) const;

    // Back to the default theme
    virtual void UI_ResetThemeSupplier() { UI_SetThemeSupplier(mDefaultSupplier); }
    virtual boost::intrusive_ptr<Theme> UI_GetCurrentTheme() const;
    virtual void UI_ThemeUpdated(Flags<ULong32> /*flags*/) { } // ThemeUpdate

    ThemeSupplier UI_GetThemeSupplier() const { return mThemeSupplier; }

private:
    virtual boost::intrusive_ptr<Theme> UI_DefaultThemeSupplier() const;

    ThemeSupplier mThemeSupplier;
    std::map<UI_Color, drawbot::ColorRGBA> mCustomColors;
    std::map<unsigned long long, float> mCustomFontSizes;
    ThemeSupplier const mDefaultSupplier;
};

} // namespace zylui::ui
