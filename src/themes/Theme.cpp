#include "zylui/themes/Theme.h"

#include "themes/DefaultColors.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/platform/platform.h"
#include "zylui/themes/DefaultTheme.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace zylui::ui {

using drawbot::ColorRGBA;
using zylcore::utility::ImmutableString;

namespace {

// Every theme has the three fonts that controls ask for.
constexpr unsigned long long kLeastFontCount = 3;
constexpr wchar_t kInterfaceFont[] = L"Tahoma";
constexpr wchar_t kChineseFont[] = L"SimSun-18030";

Theme::ThemeRegistry& GetRegistry()
{
    static auto& registry = *new Theme::ThemeRegistry; // windows may die while the process ends
    return registry;
}

// Those of the default theme, between it and its successor
std::vector<Theme::ThemeChangedFunction>& GetWaitingListeners()
{
    static auto& listeners = *new std::vector<Theme::ThemeChangedFunction>;
    return listeners;
}

// A setting that asks for a font with all characters of the Chinese standard GB 18030, which
// systems older than version 6 do not fall back to by themselves.
bool WantsChineseFont()
{
    HKEY key = nullptr;
    if (RegOpenKeyExW(HKEY_CURRENT_USER, L"Software\\Orrivan\\Common\\Settings", 0, KEY_READ, &key)
        != 0)
        return false;
    char16_t value[5] = {};
    DWORD size = sizeof value;
    auto const read = RegQueryValueExW(
        key, L"GB18030 UI Support", nullptr, nullptr, reinterpret_cast<BYTE*>(value), &size);
    RegCloseKey(key);
    return read == 0 && size == sizeof value && std::memcmp(value, u"TRUE", sizeof value) == 0;
}

wchar_t const* ChooseFontName()
{
    OSVERSIONINFOW version = {};
    version.dwOSVersionInfoSize = sizeof version;
    bool const isOld =
        GetVersionExW(&version) && version.dwPlatformId == 2 && version.dwMajorVersion < 6;
    if (!isOld || !WantsChineseFont())
        return kInterfaceFont;
    Gdiplus::Font const font(kChineseFont, 11, Gdiplus::FontStyleRegular, Gdiplus::UnitPixel);
    return font.IsAvailable() ? kChineseFont : kInterfaceFont;
}

} // namespace

ImmutableString const& GetDefaultThemeName()
{
    static auto const name = ImmutableString::CreateStatic("DefaultWimbrelTheme");
    return name;
}

Theme::Theme(unsigned long long, unsigned long long fontCount)
    : mFontNames(std::max(fontCount, kLeastFontCount), kInterfaceFont)
    , mFontSizes(mFontNames.size(), 11.0f)
    , mBrightness(GetDefaultBrightness())
    , mTint(0, 1)
    , mFontSizeScheme(GetDefaultFontSizeScheme())
{
    Theme::DoSetBrightness(mBrightness);
    DoSetFontNames();
}

Theme::Theme(Theme const& other)
    : RefCountedObject(other)
    , mFontNames(other.mFontNames)
    , mFontSizes(other.mFontSizes)
    , mColors(other.mColors)
    , mOtherColors(other.mOtherColors)
    , mBrightness(other.mBrightness)
    , mTint(other.mTint)
    , mFontSizeScheme(other.mFontSizeScheme)
{
}

Theme::~Theme() = default;

void Theme::Initialize(boost::intrusive_ptr<Theme> defaultTheme)
{
    Terminate();
    RegisterTheme(GetDefaultThemeName(), defaultTheme);
}

void Theme::Terminate()
{
    auto& registry = GetRegistry();
    auto const last = registry.find(GetDefaultThemeName());
    if (last != registry.end()) {
        auto const& listeners = last->second->mChangedFunctions;
        GetWaitingListeners().assign(listeners.begin(), listeners.end());
    }
    registry.clear();
}

bool Theme::RegisterTheme(ImmutableString const& name, boost::intrusive_ptr<Theme> theme)
{
    if (!theme || !GetRegistry().emplace(name, theme).second)
        return false;
    if (name == GetDefaultThemeName()) {
        auto const& known = theme->mChangedFunctions; // of a theme that is back
        for (auto const& listener : std::exchange(GetWaitingListeners(), {})) {
            if (*listener && std::find(known.begin(), known.end(), listener) == known.end())
                theme->InstallThemeChangedFunction(listener);
        }
    }
    return true;
}

boost::intrusive_ptr<Theme> Theme::GetTheme(ImmutableString const& name, bool)
{
    auto& registry = GetRegistry();
    // Every colour that is painted comes by here. There are few themes, and names are equal when
    // their pointers are, which is quicker than to go by the order of their texts.
    auto const found = std::find_if(
        registry.begin(), registry.end(), [&](auto const& entry) { return entry.first == name; });
    if (found != registry.end())
        return found->second;
    // Other themes may have been registered before anybody needed the default one.
    if (!registry.count(GetDefaultThemeName()))
        RegisterTheme(GetDefaultThemeName(), new Theme(kNamedColorCount, kLeastFontCount));
    return name == GetDefaultThemeName() ? registry[name] : nullptr;
}

ImmutableString Theme::GetThemeName(boost::intrusive_ptr<Theme> theme, bool)
{
    auto const& registry = GetRegistry();
    auto const found = std::find_if(
        registry.begin(), registry.end(), [&](auto const& entry) { return entry.second == theme; });
    return found == registry.end() ? ImmutableString() : found->first;
}

Theme::ThemeRegistry::const_iterator Theme::ThemeRegistryBegin()
{
    return GetRegistry().begin();
}

Theme::ThemeRegistry::const_iterator Theme::ThemeRegistryEnd()
{
    return GetRegistry().end();
}

Theme& Theme::Get()
{
    return *GetTheme(GetDefaultThemeName());
}

// A host's class may know its colours, and have no Clone() of its own. So it is asked itself, and
// is then as before.
boost::intrusive_ptr<Theme> Theme::CloneAt_(float brightness)
{
    Theme before(*this);
    float const ownBrightness = GetBrightness();
    zylcore::utility::ScAtEnd const putBack([&] {
        SetBrightness(ownBrightness);
        mColors.swap(before.mColors);
        mOtherColors.swap(before.mOtherColors);
    });
    SetBrightness(brightness);
    return Clone();
}

bool Theme::HasColor(UI_Color id) const
{
    return GetColorPlace(id) < kNamedColorCount || mOtherColors.count(id);
}

ColorRGBA const& Theme::GetColor(UI_Color id) const
{
    auto const place = GetColorPlace(id);
    if (place < kNamedColorCount)
        return mColors[place];
    static constexpr ColorRGBA unknown(0, 1);
    auto const found = mOtherColors.find(id);
    return found == mOtherColors.end() ? unknown : found->second;
}

void Theme::SetColor(UI_Color id, ColorRGBA const& color)
{
    auto const place = GetColorPlace(id);
    if (place < kNamedColorCount)
        mColors[place] = color;
    else
        mOtherColors.insert_or_assign(id, color);
}

UTF16String const& Theme::GetFontName(unsigned long long id) const
{
    return mFontNames[id < mFontNames.size() ? id : 0];
}

void Theme::SetFontName(unsigned long long id, UTF16String const& name)
{
    if (id < mFontNames.size())
        mFontNames[id] = name;
}

float Theme::GetFontSize(unsigned long long id) const
{
    return mFontSizes[id < mFontSizes.size() ? id : 0];
}

void Theme::SetFontSize(unsigned long long id, float size)
{
    if (id < mFontSizes.size())
        mFontSizes[id] = size;
}

void Theme::InstallThemeChangedFunction(ThemeChangedFunction function)
{
    mChangedFunctions.Add(function);
}

void Theme::NotifyThemeChanged() const
{
    ++mChangeCount;
    mChangedFunctions.Tell();
}

IconType Theme::GetIconType() const
{
    auto const& text = GetColor(kColorText);
    auto const sum = double{text.GetRed()} + text.GetGreen() + text.GetBlue();
    return sum / 3 > 0.5 ? kIconsForDarkTheme : kIconsForLightTheme;
}

// The default colours are the same at every brightness; themes that follow it override this.
void Theme::DoSetBrightness(float brightness)
{
    mBrightness = brightness;
    mColors = GetDefaultColors();
}

void Theme::DoSetFontNames()
{
    std::fill_n(mFontNames.begin(), kLeastFontCount, ChooseFontName());
}

} // namespace zylui::ui
