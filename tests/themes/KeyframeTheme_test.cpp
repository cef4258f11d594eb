#include "zylui/themes/KeyframeThemeEditor.h"
#include "zylui/themes/KeyframeThemeParser.h"

#include <boost/make_shared.hpp>
#include <gtest/gtest.h>

#include <locale>

namespace zylui::ui {
namespace {

using drawbot::ColorRGBA;
using KeyValue = KeyframeThemeEditor::KeyValue;

class KeyframeThemeTest : public ::testing::Test {
protected:
    void Read(char const* text)
    {
        zylcore::xml::Parser(boost::make_shared<KeyframeThemeParser>(theme)).Parse(text);
    }

    void ExpectColor(unsigned long long id, ColorRGBA const& expected)
    {
        auto const& color = theme.GetColor(id);
        EXPECT_NEAR(color.GetRed(), expected.GetRed(), 1e-4);
        EXPECT_NEAR(color.GetGreen(), expected.GetGreen(), 1e-4);
        EXPECT_NEAR(color.GetBlue(), expected.GetBlue(), 1e-4);
        EXPECT_NEAR(color.GetAlpha(), expected.GetAlpha(), 1e-4);
    }

    KeyframeThemeEditor theme;
};

TEST_F(KeyframeThemeTest, ColorsFollowTheBrightness)
{
    KeyframeThemeEditor::ColorTrack const blend = {
        {0, {0, 0, 0.2f, 1, false}}, {1, {0, 0, 0.9f, 0.5f, false}}};
    KeyframeThemeEditor::ColorTrack const hold = {
        {0, {0, 0, 0.2f, 1, true}}, {1, {0, 0, 0.9f, 1, false}}};
    KeyframeThemeEditor::ColorTrack const hues = {
        {0, {0, 1, 0.5f, 1, false}}, {1, {120, 1, 1, 1, false}}};
    struct {
        char const* name;
        KeyframeThemeEditor::ColorTrack track;
        float brightness;
        ColorRGBA color;
    } const cases[] = {
        {"between two keys", blend, 0.5f, {0.55f, 0.75f}},
        {"before the first", blend, -0.5f, {0.2f, 1}},
        {"past the last", blend, 2, {0.9f, 0.5f}},
        {"held", hold, 0.5f, {0.2f, 1}},
        {"held up to the next", hold, 1, {0.9f, 1}},
        {"hue follows the blended value", hues, 0, {0.5f, 0.5f, 0, 1}},
        {"hue beyond the circle", {{0, {480, 1, 1, 1, false}}}, 0, {0, 1, 0, 1}},
        {"hue below the circle", {{0, {-120, 1, 1, 1, false}}}, 0, {0, 0, 1, 1}},
        {"huge hue without saturation", {{0, {1e30f, 0, 1, 1, false}}}, 0, {1, 1}},
        {"no keys, so the default", {}, 0, {1, 1}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        theme.SetColorTrack(2, c.track);
        theme.SetBrightness(c.brightness);
        ExpectColor(2, c.color);
    }
}

TEST_F(KeyframeThemeTest, IndependentColorsKeepTheirDefault)
{
    theme.SetColorKeyValue(2, 0, KeyValue());
    theme.SetIndependent(2, true);
    theme.Update();
    ExpectColor(2, ColorRGBA(1, 1));
    theme.SetIndependent(2, false);
    theme.Clone()->Update();
    ExpectColor(2, ColorRGBA(1, 1));
    theme.SetTinting(ColorRGBA(1, 0, 0, 1));
    ExpectColor(2, ColorRGBA(0, 1));
}

TEST_F(KeyframeThemeTest, FindsTheBrightnessOfAColor)
{
    theme.SetColorTrack(7, {{0, {0, 0, 0.2f, 1, false}}, {1, {0, 0, 0.9f, 1, false}}});
    EXPECT_NEAR(theme.GetSourceBrightness(7, ColorRGBA(0.55f, 1)), 0.5f, 1e-4);
    EXPECT_EQ(theme.GetSourceBrightness(7, ColorRGBA(1, 1)), 1);
    EXPECT_EQ(theme.GetSourceBrightness(7, ColorRGBA(0, 1)), 0);
    EXPECT_EQ(theme.GetSourceBrightness(8, ColorRGBA(1, 1)), 0.25f);
}

TEST_F(KeyframeThemeTest, ReadsItsXMLForm)
{
    Read("<ThemeColors>"
         "<Theme t='0.25'><KeyFrame name='282' v='0.15' hold='true'/></Theme>"
         "<Theme t='0.75'><KeyFrame name='282' v='0.8' t='9'/></Theme>"
         "<KeyFrame name='2' t='0' v='1' h='240' s='1' a='0.5' hold='TRUE'/>"
         "</ThemeColors>");
    ExpectColor(282, ColorRGBA(0.15f, 1));
    ExpectColor(2, ColorRGBA(0, 0, 1, 0.5f));
    EXPECT_FALSE(theme.GetColorTrack(2).at(0).hold);
    theme.SetBrightness(0.75f);
    ExpectColor(282, ColorRGBA(0.8f, 1));
    EXPECT_EQ(theme.GetIconType(), kIconsForDarkTheme);

    Read("<Theme><KeyFrame name='282' v='0.4'/></Theme>");
    EXPECT_EQ(theme.GetColorTrack(282).size(), 1u);
    ExpectColor(2, ColorRGBA(0, 0, 1, 0.5f));
}

TEST_F(KeyframeThemeTest, ADocumentThatBreaksOffChangesNothing)
{
    auto const parser = boost::make_shared<KeyframeThemeParser>(theme);
    EXPECT_ANY_THROW(zylcore::xml::Parser(parser).Parse(
        "<ThemeColors><Theme t='1'><KeyFrame name='2' v='0'/><FontSize name='0' size='9' "));
    theme.Update();
    ExpectColor(2, ColorRGBA(1, 1));

    zylcore::xml::Parser(parser).Parse("<Theme><KeyFrame name='3' v='0'/></Theme>");
    ExpectColor(2, ColorRGBA(1, 1));
    EXPECT_EQ(theme.GetColorTrack(3).count(0), 1u); // not where the other one stopped
}

// Such as one that reads a second key from the same element
TEST_F(KeyframeThemeTest, ASubclassOfItsParserMayAddKeys)
{
    struct Parser : KeyframeThemeParser {
        explicit Parser(KeyframeThemeEditor& editor)
            : KeyframeThemeParser(editor)
            , theme(editor)
        {
        }
        void StartElement(
            UTF16String const& name, std::map<UTF16String, UTF16String> const& attributes) override
        {
            KeyframeThemeParser::StartElement(name, attributes);
            theme.SetColorKeyValue(7, 1, KeyValue());
        }
        KeyframeThemeEditor& theme;
    };
    for (int i = 0; i < 2; ++i) { // also when it is read again
        zylcore::xml::Parser(boost::make_shared<Parser>(theme))
            .Parse("<KeyFrame name='7' t='0' v='0.2'/>");
        EXPECT_EQ(theme.GetColorTrack(7).size(), 2u);
    }
}

TEST_F(KeyframeThemeTest, ReadsNumbersAlikeInEveryCountry)
{
    struct Comma : std::numpunct<wchar_t> {
        wchar_t do_decimal_point() const override { return L','; }
    };
    auto const previous = std::locale::global(std::locale(std::locale(), new Comma));
    Read("<KeyFrame name='282' t='0' v='0.5'/>");
    std::locale::global(previous);
    ExpectColor(282, ColorRGBA(0.5f, 1));
}

TEST_F(KeyframeThemeTest, SkipsWhatItCannotRead)
{
    theme.SetColorKeyValue(2, 0, KeyValue());
    Read("<ThemeColors>"
         "<KeyFrame name='2' t='0'/><KeyFrame name='2' v='1'/><KeyFrame name='2' t='x' v='1'/>"
         "<KeyFrame name='x' t='0' v='1'/><KeyFrame name='-1' t='0' v='1'/>"
         "<KeyFrame t='0' v='1'/><keyframe name='3' t='0' v='1'/>"
         "</ThemeColors>");
    EXPECT_TRUE(theme.GetColorTrack(2).empty()) << "it is named, if only in vain";
    for (auto const id : {0ull, 3ull, ~0ull})
        EXPECT_FALSE(theme.HasColor(id)) << id;
}

TEST_F(KeyframeThemeTest, FontSizesFollowTheScheme)
{
    Read("<ThemeFonts><FontSize name='0' size='13' scheme='2'/>"
         "<FontSize name='3' size='20' scheme='2'/><FontSize name='1' size='9'/></ThemeFonts>");
    EXPECT_EQ(theme.GetFontSize(0), 11);
    theme.SetFontSizeScheme(2);
    EXPECT_EQ(theme.GetFontSize(0), 13);
    EXPECT_EQ(theme.GetFontSize(1), 11);
    theme.SetFontSizeScheme(1);
    EXPECT_EQ(theme.GetFontSize(0), 13);
}

} // namespace
} // namespace zylui::ui
