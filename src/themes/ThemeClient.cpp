#include "zylui/themes/ThemeClient.h"

#include "SupplyDefaultTheme.h"
#include "zylcore/errors/Error.h"
#include "zylui/themes/DefaultTheme.h"

namespace zylui::ui {

namespace {

// Answers whether the map did not hold the very value before.
template <class Map>
bool Store(Map& map, unsigned long long id, typename Map::mapped_type const& value)
{
    auto const [entry, isNew] = map.emplace(id, value);
    if (!isNew && entry->second == value)
        return false;
    entry->second = value;
    return true;
}

} // namespace

ThemeClient::ThemeClient()
    : mDefaultSupplier(Callback([this] { return UI_DefaultThemeSupplier(); }))
{
    ThemeClient::UI_ResetThemeSupplier();
}

ThemeClient::~ThemeClient()
{
    *mDefaultSupplier = SupplyDefaultTheme;
}

void ThemeClient::UI_SetThemeSupplier(ThemeSupplier supplier)
{
    mThemeSupplier = supplier;
    UI_ThemeUpdated(Flags<ULong32>(kThemeLookChanged));
}

void ThemeClient::SetCustomThemeColor(UI_Color id, drawbot::ColorRGBA const color)
{
    if (Store(mCustomColors, id, color))
        UI_ThemeUpdated(Flags<ULong32>(kThemeLookChanged));
}

void ThemeClient::ClearCustomThemeColor(UI_Color id)
{
    mCustomColors.erase(id);
    UI_ThemeUpdated(Flags<ULong32>(kThemeLookChanged));
}

// What is no size shows no text, like 0.
void ThemeClient::SetCustomFontSize(unsigned long long id, float size)
{
    if (Store(mCustomFontSizes, id, size > 0 ? size : 0))
        UI_ThemeUpdated(Flags<ULong32>(kThemeLookChanged));
}

void ThemeClient::ClearCustomFontSize(unsigned long long id)
{
    mCustomFontSizes.erase(id);
    UI_ThemeUpdated(Flags<ULong32>(kThemeLookChanged));
}

drawbot::ColorRGBA const& ThemeClient::GetThemeColor(UI_Color id) const
{
    auto const custom = mCustomColors.find(id);
    return custom != mCustomColors.end() ? custom->second : UI_GetCurrentTheme()->GetColor(id);
}

UTF16String const& ThemeClient::GetThemeFontName(unsigned long long id) const
{
    return UI_GetCurrentTheme()->GetFontName(id);
}

float ThemeClient::GetThemeFontSize(unsigned long long id) const
{
    auto const custom = mCustomFontSizes.find(id);
    return custom != mCustomFontSizes.end() ? custom->second
                                            : UI_GetCurrentTheme()->GetFontSize(id);
}

boost::intrusive_ptr<Theme> ThemeClient::UI_GetCurrentTheme() const
{
    boost::intrusive_ptr<Theme> theme;
    if (mThemeSupplier && *mThemeSupplier)
        theme = (*mThemeSupplier)();
    if (!theme)
        zylcore::config::ThrowError(zylcore::config::ErrorLevel::kFault,
            "$$$/zylui/ui/Error/ThemeSupplierAbsent=ThemeSupplier is empty", 103, 8, true);
    return theme;
}

boost::intrusive_ptr<Theme> ThemeClient::UI_DefaultThemeSupplier() const
{
    return SupplyDefaultTheme();
}

boost::intrusive_ptr<Theme> SupplyDefaultTheme()
{
    return Theme::GetTheme(GetDefaultThemeName());
}

} // namespace zylui::ui
