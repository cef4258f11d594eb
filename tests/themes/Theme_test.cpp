#include "zylui/themes/Theme.h"

#include "support/Picture.h"
#include "zylui/platform/testing/testdesk.h"
#include "zylui/themes/DefaultTheme.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

namespace zylui::ui {
namespace {

using drawbot::ColorRGBA;
using drawbot::kRed;
using zylcore::utility::ImmutableString;

class ThemeTest : public ::testing::Test {
protected:
    ~ThemeTest() override { Theme::Terminate(); }
};

double GetLuminance(ColorRGBA const& color)
{
    auto const linear = [](double value) {
        return value <= 0.04045 ? value / 12.92 : std::pow((value + 0.055) / 1.055, 2.4);
    };
    return 0.2126 * linear(color.GetRed()) + 0.7152 * linear(color.GetGreen())
        + 0.0722 * linear(color.GetBlue());
}

TEST_F(ThemeTest, IsThereOnFirstUse)
{
    EXPECT_EQ(GetColor(kColorText), ColorRGBA(0.15f, 1));
    EXPECT_EQ(GetIconType(), kIconsForLightTheme);
    EXPECT_EQ(std::distance(Theme::ThemeRegistryBegin(), Theme::ThemeRegistryEnd()), 1);
}

TEST_F(ThemeTest, HostsMayRegisterTheirsFirst)
{
    auto const name = ImmutableString::CreateStatic("Midnight");
    boost::intrusive_ptr<Theme> const theme(new Theme(0, 0));
    EXPECT_FALSE(Theme::RegisterTheme(name, nullptr));
    EXPECT_TRUE(Theme::RegisterTheme(name, theme));
    EXPECT_FALSE(Theme::RegisterTheme(name, theme));

    EXPECT_EQ(theme->GetFontSize(2), 11); // though it was made for none
    EXPECT_EQ(Theme::Get().GetColor(kColorText), ColorRGBA(0.15f, 1));
    EXPECT_EQ(Theme::GetTheme(name), theme);
    EXPECT_EQ(Theme::GetThemeName(theme), name);
    Theme::Terminate();
    EXPECT_TRUE(Theme::GetThemeName(theme).IsEmpty());
    EXPECT_FALSE(Theme::GetTheme(name));
}

TEST_F(ThemeTest, UpdateRestoresItsOwnColorsOnly)
{
    Theme theme(kThemeColorCount, 3);
    theme.SetColor(kColorField, kRed);
    theme.SetColor(500, kRed);
    theme.SetBrightness(0.9f);
    EXPECT_EQ(theme.GetColor(kColorField), ColorRGBA(1, 1));
    EXPECT_EQ(theme.GetColor(500), kRed);
    EXPECT_EQ(theme.GetBrightness(), 0.9f);
    EXPECT_FALSE(theme.HasColor(501));
}

TEST_F(ThemeTest, FontsItLacksLookLikeTheFirst)
{
    Theme theme(kThemeColorCount, 3);
    theme.SetFontName(0, L"Sans");
    theme.SetFontSize(0, 14);
    theme.SetFontName(3, L"Serif");
    theme.SetFontSize(3, 20);
    EXPECT_EQ(theme.GetFontName(3), L"Sans");
    EXPECT_EQ(theme.GetFontSize(3), 14);
    EXPECT_EQ(theme.GetFontSize(2), 11);
}

TEST_F(ThemeTest, ACloneHasListenersOfItsOwn)
{
    int calls = 0;
    boost::shared_ptr<boost::function<void()>> const listener(
        new boost::function<void()>([&] { ++calls; }));
    Theme theme(kThemeColorCount, 3);
    theme.SetColor(kColorField, kRed);
    theme.InstallThemeChangedFunction(listener);
    theme.NotifyThemeChanged();
    auto const clone = theme.Clone();
    clone->NotifyThemeChanged();
    clone->NotifyThemeChanged();
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(theme.GetThemeChangeCount(), 1u);
    EXPECT_EQ(clone->GetThemeChangeCount(), 2u);
    EXPECT_EQ(clone->GetColor(kColorField), kRed);
}

TEST_F(ThemeTest, ListenersFollowTheDefaultTheme)
{
    int calls = 0;
    boost::shared_ptr<boost::function<void()>> const listener(
        new boost::function<void()>([&] { ++calls; }));
    InstallThemeChangedFunction(listener);
    boost::intrusive_ptr<Theme> const first(&Theme::Get()), second(new Theme(kThemeColorCount, 3));
    for (auto const& theme : {second, first, second}) {
        Theme::Terminate();
        Theme::Initialize(theme);
        calls = 0;
        Theme::Get().NotifyThemeChanged();
        EXPECT_EQ(calls, 1);
    }
    listener->clear();
}

TEST_F(ThemeTest, OldSystemsMayAskForTheChineseFont)
{
    platform::TestDesk desk;
    auto const name = L"Software\\Orrivan\\Common\\Settings\\GB18030 UI Support";
    struct {
        char const* name;
        DWORD version;
        std::u16string setting;
        wchar_t const* font;
    } const cases[] = {
        {"old and asked for", 5, u"TRUE", L"SimSun-18030"},
        {"written otherwise", 5, u"true", L"Tahoma"},
        {"newer system", 6, u"TRUE", L"Tahoma"},
    };
    for (auto const& c : cases) {
        desk.settings.majorVersion = c.version;
        auto const* const bytes = reinterpret_cast<BYTE const*>(c.setting.c_str());
        desk.settings.registry[name].assign(bytes, bytes + 10);
        EXPECT_EQ(Theme(kThemeColorCount, 3).GetFontName(1), c.font) << c.name;
    }
}

// Text must be readable on whatever the controls put behind it.
TEST_F(ThemeTest, TextStandsOutFromItsBackground)
{
    struct {
        char const* name;
        UI_Color text, background;
    } const cases[] = {
        {"label on the window", kColorText, kColorWindow},
        {"button, darker end", kColorButtonLabel, kColorButtonFace},
        {"button under the pointer", kColorButtonLabelRollover, kColorButtonFaceRollover},
        {"pressed button", kColorButtonLabelDown, kColorButtonFaceDown},
        {"chosen button", kColorButtonLabel, kColorChosenFace},
        {"text field", kColorFieldText, kColorField},
        {"hot text on the window", kColorHotText, kColorWindow},
        {"hot text under the pointer", kColorHotText + 1, kColorWindow},
        {"list item", kColorListText, kColorList},
        {"selected list item", kColorListTextSelected, kColorListSelection},
        {"highlighted list item", kColorListTextHighlighted, kColorListHighlight},
        {"tree row", kColorText, kColorTreeSelection},
        {"header title", kColorHeaderTitle, kColorHeader},
        {"front tab", kColorText, kColorTab + 1},
        {"section header", kColorText, kColorSectionHeader},
        {"custom field", kColorCustomText, kColorCustomField},
        {"custom button", kColorCustomText, kColorCustomFace + 1},
        {"chosen custom button", kColorCustomText, kColorCustomChosenFace + 1},
    };
    for (auto const& c : cases) {
        auto const text = GetLuminance(GetColor(c.text));
        auto const background = GetLuminance(GetColor(c.background));
        auto const contrast =
            (std::max(text, background) + 0.05) / (std::min(text, background) + 0.05);
        EXPECT_GE(contrast, 4.5) << c.name;
    }
}

} // namespace
} // namespace zylui::ui
