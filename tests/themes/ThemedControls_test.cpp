#include "support/ControlTest.h"
#include "zylui/controls/UI_Divider.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/themes/KeyframeThemeEditor.h"
#include "zylui/themes/KeyframeThemeParser.h"

#include <cstdlib>

namespace zylui::controls {
namespace {

class ThemedControlsTest : public ControlTest {
protected:
    ~ThemedControlsTest() override { ui::Theme::Terminate(); }
};

TEST_F(ThemedControlsTest, FollowTheBrightnessOfAThemeReadFromXML)
{
    boost::intrusive_ptr<ui::KeyframeThemeEditor> const theme(new ui::KeyframeThemeEditor);
    zylcore::xml::Parser(boost::make_shared<ui::KeyframeThemeParser>(*theme))
        .Parse("<ThemeColors>"
               "<Theme t='0'><KeyFrame name='277' v='0.2'/><KeyFrame name='183' v='0.4'/></Theme>"
               "<Theme t='1'><KeyFrame name='277' v='1'/><KeyFrame name='183' v='0.6'/></Theme>"
               "</ThemeColors>");
    auto const divider = Show(new UI_Divider, {10, 10, 50, 2});
    ui::Theme::Initialize(theme);

    struct {
        float brightness;
        unsigned window, line;
    } const cases[] = {{0, 0xFF333333, 0xFF666666}, {1, 0xFFFFFFFF, 0xFF999999}};
    for (auto const& c : cases) {
        theme->SetBrightness(c.brightness);
        content->UI_InvalidateAll();
        auto const shot = desk.GetScreenshot(window.GetPlatformWindow());
        auto const at = [&](PointT<float> const& point) {
            auto const onScreen = OnScreen(*divider, point);
            auto const inWindow = OnScreen(*content, {0, 0});
            return shot.At(onScreen.x - inWindow.x, onScreen.y - inWindow.y);
        };
        EXPECT_EQ(at({20, 0}), c.line) << c.brightness;
        EXPECT_EQ(at({20, 20}), c.window) << c.brightness;
    }
}

boost::intrusive_ptr<ui::OS_Window> mainWindow;

// Programs keep their window in a global variable, and it lives until their very end.
TEST(ProcessEndTest, FieldsMayOutliveTheProgramAroundThem)
{
    auto const run = [] {
        platform::TestDesk desk;
        utility::StartupShutdownGdiPlus const gdiplus;
        ui::TestNodeManager manager;
        mainWindow = new ui::TestWindow;
        boost::intrusive_ptr<TestContent> const view(new TestContent);
        mainWindow->ChildPushBack(view);
        view->UI_Show(true);
        boost::intrusive_ptr<UI_TextEdit> const field(new UI_TextEdit);
        view->ChildPushBack(field);
        field->UI_Show(true);
        mainWindow->UI_Show(true);
        mainWindow->UI_Activate();
        field->UI_GainKeyboardFocus(ui::kFocusRestored); // people are still in it
        desk.Run();
    };
    EXPECT_EXIT((run(), std::exit(0)), testing::ExitedWithCode(0), "");
}

} // namespace
} // namespace zylui::controls
